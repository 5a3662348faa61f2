import type { Shift } from './formula'
import { attr, walk } from './xml'

// What the styles of an OpenDocument text say. A span names a style, that one may have a parent, and the first up the
// chain that says anything decides.

/** Only what is stated stands here; a colour that is null takes one away. */
export interface Said {
  b?: boolean
  i?: boolean
  u?: boolean
  d?: boolean
  c?: string | null
  m?: string | null
  shift?: Shift | null
  size?: number | null
  face?: string | null
  /** A line under the paragraph, which makes an empty one a rule. */
  ruled?: boolean
}

interface Style {
  parent: string | null
  display: string
  /** The author's direct formatting, not a style of the template. */
  auto: boolean
  align: string | null
  said: Said
}

export interface OdtStyles {
  /** What a style and its parents say, those of its family before any. */
  of(family: 'text' | 'paragraph', name: string | null): Said
  /** What was set at the paragraph itself: a word processor writes the marks of a whole paragraph there, and no span. */
  ownOf(name: string | null): Said
  /** The alignment that was set at the paragraph itself. */
  alignOf(name: string | null): string | null
  /** The name of the template's style that a paragraph stands in. */
  labelOf(name: string | null): string
  /** What stands in front of the headings of a level, its number written `%` and the level; '' for nothing. */
  numberOf(level: number): string
}

const COLOUR = /^#[0-9a-f]{6}$/i
const colourOf = (value: string): string | null => COLOUR.test(value) ? value.toUpperCase() : null
const DEEPEST = 32

function takeText(said: Said, tag: string): void {
  const take = <K extends keyof Said>(key: K, name: string, read: (value: string) => Said[K]) => {
    const value = attr(tag, name)
    if (value !== null) said[key] = read(value)
  }
  take('b', 'fo:font-weight', value => value === 'bold' || Number(value) >= 700)
  take('i', 'fo:font-style', value => value === 'italic' || value === 'oblique')
  take('d', 'style:text-line-through-style', value => value !== 'none')
  take('u', 'style:text-underline-style', value => value !== 'none')
  // Black is the book's own ink.
  take('c', 'fo:color', value => value === '#000000' ? null : colourOf(value))
  take('m', 'fo:background-color', colourOf)
  // A word, or how far from the line in percent.
  take('shift', 'style:text-position', value => /^(?:super|[1-9])/.test(value) ? 'sup' : /^(?:sub|-)/.test(value) ? 'sub' : null)
  take('size', 'fo:font-size', value => /^[\d.]+pt$/.test(value) ? parseFloat(value) : null)
  take('face', attr(tag, 'fo:font-family') === null ? 'style:font-name' : 'fo:font-family', value => value.replace(/^['"]|['"]$/g, ''))
}

/** The styles of both files; where both name one, that of the later counts. */
export function odtStyles(...sources: string[]): OdtStyles {
  const styles = new Map<string, Style>()
  const numbers: string[] = []
  for (const source of sources) {
    let auto = false
    let style: Style | null = null
    // The styles stand in front of the text, which has none.
    walk(source.slice(0, /<office:body[\s>]/.exec(source)?.index), {
      open(name, tag) {
        if (name === 'office:automatic-styles') auto = true
        else if (name === 'text:outline-level-style') {
          const level = attr(tag, 'text:level') ?? ''
          if (attr(tag, 'style:num-format')) numbers[Number(level)] = `${attr(tag, 'style:num-prefix') ?? ''}%${level}${attr(tag, 'style:num-suffix') ?? ''}`
        }
        else if (name === 'style:style' || name === 'style:default-style') {
          const own = name === 'style:style' ? attr(tag, 'style:name') : ''
          style = { parent: attr(tag, 'style:parent-style-name'), display: attr(tag, 'style:display-name') ?? '', auto, align: null, said: {} }
          if (own !== null) styles.set(`${attr(tag, 'style:family')}:${own}`, style)
        } else if (style && name === 'style:text-properties') takeText(style.said, tag)
        else if (style && name === 'style:paragraph-properties') {
          style.align ??= attr(tag, 'fo:text-align')
          const line = attr(tag, 'fo:border-bottom')
          if (line !== null) style.said.ruled = line !== 'none'
        }
      },
      close(name) {
        if (name === 'office:automatic-styles') auto = false
        if (name === 'style:style' || name === 'style:default-style') style = null
      },
      text() {},
    })
  }

  const chain = (family: string, name: string | null): Style[] => {
    const found: Style[] = []
    for (let next = name; next && found.length < DEEPEST;) {
      const style = styles.get(`${family}:${next}`)
      if (!style) break
      found.push(style)
      next = style.parent
    }
    return found
  }
  const known = new Map<string, Said>()
  return {
    numberOf: level => numbers[level] ?? '',
    of(family, name) {
      const key = `${family}:${name ?? ''}`
      const kept = known.get(key)
      if (kept) return kept
      const said: Said = Object.assign({}, styles.get(`${family}:`)?.said, ...chain(family, name).reverse().map(style => style.said))
      known.set(key, said)
      return said
    },
    ownOf(name) {
      const style = styles.get(`paragraph:${name}`)
      return style?.auto ? style.said : {}
    },
    alignOf(name) {
      const style = styles.get(`paragraph:${name}`)
      return style?.auto ? style.align : null
    },
    labelOf(name) {
      let label = name ?? ''
      for (const style of chain('paragraph', name)) {
        if (!style.auto) return (label + style.display).replace(/_20_|\s/g, '')
        label = style.parent ?? ''
      }
      return label.replace(/_20_|\s/g, '')
    },
  }
}

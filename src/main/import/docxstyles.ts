import type { Shift } from './formula'
import { attr, markupText, walk } from './xml'

// What the properties of a WordprocessingML run or style say, and what a chain of styles makes of it. What a level does
// not say, the next one may; what it does say ends the question, an "off" too.

const NAMESPACE = /\sxmlns:([\w.-]+)="http:\/\/(?:schemas\.openxmlformats\.org\/wordprocessingml\/2006|purl\.oclc\.org\/ooxml\/wordprocessingml)\/main"/
/** The text of a part under the names that every word processor uses. Scripts that rewrite a document choose others. */
export function wordText(part: Uint8Array | undefined): string {
  const source = markupText(part)
  const own = NAMESPACE.exec(source.slice(0, 10_000))?.[1] ?? 'w'
  return own === 'w' ? source : source.replace(/(<\/?|\s)([\w.-]+):(?=\w)/g, (whole, before: string, prefix) => prefix === own ? `${before}w:` : whole)
}

/** Only what is stated stands here. */
export interface Props {
  b?: boolean
  i?: boolean
  u?: boolean
  strike?: boolean
  dstrike?: boolean
  size?: number | null
  face?: string | null
  /** Null is the book's own ink. */
  c?: string | null
  m?: string | null
  /** Raised or lowered; null for neither. */
  shift?: Shift | null
  /** The list that a style puts its paragraphs into; '0' is none. */
  list?: string | null
  /** The character style it names. */
  style?: string
}

export interface Styles {
  /** What a style and all it is based on say. */
  of(id: string | undefined): Props
  defaults: Props
  /** The heading level of a style that states one itself, or that is one of the headings every word processor has. */
  level(id: string | undefined): number | undefined
}

const HIGHLIGHTS: Readonly<Record<string, string>> = {
  yellow: '#FFFF00', green: '#00FF00', cyan: '#00FFFF', magenta: '#FF00FF', blue: '#0000FF', red: '#FF0000',
  darkBlue: '#000080', darkCyan: '#008080', darkGreen: '#008000', darkMagenta: '#800080', darkRed: '#800000', darkYellow: '#808000',
  darkGray: '#808080', lightGray: '#C0C0C0', black: '#000000', white: '#FFFFFF',
}
const DIGITS = /^[0-9a-f]{6}$/i

const hexOf = (value: string | null): string | null => value && DIGITS.test(value) ? `#${value.toUpperCase()}` : null
const flag = (tag: string): boolean => ['1', 'true', 'on', null].includes(attr(tag, 'w:val'))

/** Takes over what one element in a list of run properties says; the first of a name counts. */
export function takeProp(props: Props, name: string, tag: string): void {
  switch (name) {
    case 'w:b': props.b ??= flag(tag); break
    case 'w:i': props.i ??= flag(tag); break
    case 'w:strike': props.strike ??= flag(tag); break
    case 'w:dstrike': props.dstrike ??= flag(tag); break
    case 'w:u': props.u ??= attr(tag, 'w:val') !== 'none'; break
    case 'w:vertAlign': if (props.shift === undefined) props.shift = ({ superscript: 'sup', subscript: 'sub' } as const)[attr(tag, 'w:val') ?? ''] ?? null; break
    case 'w:rStyle': props.style ??= attr(tag, 'w:val') ?? undefined; break
    // The format counts in half points.
    case 'w:sz': if (props.size === undefined) props.size = Number(/\d+/.exec(attr(tag, 'w:val') ?? '')?.[0] ?? 0) / 2 || null; break
    case 'w:rFonts': if (props.face === undefined) props.face = attr(tag, 'w:ascii'); break
    // Black is the book's own ink: taken along, it would never follow a theme.
    case 'w:color': if (props.c === undefined) props.c = inkOf(attr(tag, 'w:val')); break
    // A highlight goes before a shading, wherever it stands.
    case 'w:highlight': if (attr(tag, 'w:val') !== null) props.m = HIGHLIGHTS[attr(tag, 'w:val')!] ?? null; break
    case 'w:shd': if (props.m === undefined) props.m = hexOf(attr(tag, 'w:fill')); break
  }
}

const inkOf = (value: string | null): string | null => {
  const ink = hexOf(value)
  return ink === '#000000' ? null : ink
}

/** A heading level from 1, by what an element says of its place in the outline; null for body text. */
export function levelOf(tag: string): number | null | undefined {
  const value = attr(tag, 'w:val')
  if (value === null || !/^\d+$/.test(value)) return undefined
  return Number(value) <= 8 ? Number(value) + 1 : null
}

interface Style { props: Props; based: string | null; level?: number | null; named?: number }
/** The longest chain of styles that is followed; a loop ends here too. */
const DEEPEST = 32

export function stylesOf(part: Uint8Array | undefined): Styles {
  const styles = new Map<string, Style>()
  const defaults: Props = {}
  let style: Style | null = null
  let into: Props | null = null
  let skipped = 0
  walk(wordText(part), {
    open(name, tag) {
      // The parts of a table style, and what a property was before it was changed.
      if (skipped || name === 'w:tblStylePr' || name === 'w:rPrChange' || name === 'w:pPrChange') { skipped++; return }
      if (name === 'w:style') {
        style = { props: {}, based: null }
        const id = attr(tag, 'w:styleId')
        if (id !== null) styles.set(id, style)
      } else if (name === 'w:rPrDefault') into = defaults
      else if (name === 'w:rPr' && style) into = style.props
      else if (name === 'w:basedOn' && style) style.based = attr(tag, 'w:val')
      // Some programs leave the level to the name, which is the same in every language.
      else if (name === 'w:name' && style) style.named = Number(/^heading ([1-9])$/i.exec(attr(tag, 'w:val') ?? '')?.[1]) || undefined
      else if (name === 'w:numId' && style) style.props.list = attr(tag, 'w:val')
      else if (name === 'w:outlineLvl' && style) style.level ??= levelOf(tag)
      else if (into) takeProp(into, name, tag)
    },
    close(name) {
      if (skipped) { skipped--; return }
      if (name === 'w:style') style = null
      if (name === 'w:rPr' || name === 'w:rPrDefault') into = null
    },
    text() {},
  })

  const chains = new Map<string, Props>()
  const of = (id: string | undefined): Props => {
    if (id === undefined) return {}
    const known = chains.get(id)
    if (known) return known
    const chain: Props[] = []
    for (let next: string | null = id; next !== null && chain.length < DEEPEST;) {
      const found = styles.get(next)
      if (!found) break
      chain.unshift(found.props)
      next = found.based
    }
    const all: Props = Object.assign({}, ...chain)
    chains.set(id, all)
    return all
  }
  const level = (id: string | undefined): number | undefined => {
    const { level, named } = styles.get(id ?? '') ?? {}
    return level === undefined ? named : level ?? undefined
  }
  return { of, defaults, level }
}

/** What a list writes in front of a paragraph of each level, with `%` and a level for a number; nothing where it has a mere sign. */
export function listForms(part: Uint8Array | undefined): (list: string, level: number) => string {
  const forms = new Map<string, string[]>()
  const lists = new Map<string, string>()
  let form: string[] = []
  let level = 0
  let list = ''
  let counts = true
  walk(wordText(part), {
    open(name, tag) {
      const value = attr(tag, 'w:val') ?? ''
      if (name === 'w:abstractNum') forms.set(attr(tag, 'w:abstractNumId') ?? '', form = [])
      else if (name === 'w:lvl') { level = Number(attr(tag, 'w:ilvl')) || 0; counts = true }
      else if (name === 'w:numFmt') counts = value !== 'bullet' && value !== 'none'
      else if (name === 'w:lvlText' && counts) form[level] ??= value
      else if (name === 'w:num') list = attr(tag, 'w:numId') ?? ''
      else if (name === 'w:abstractNumId') lists.set(list, value)
    },
    close() {},
    text() {},
  })
  return (list, level) => forms.get(lists.get(list) ?? '')?.[level - 1] ?? ''
}

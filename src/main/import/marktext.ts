import { ANCHOR, SOFT, type Run } from '../../common/editor'
import type { Drops } from '../../common/importing'
import { emphasised, signsAt, type Piece } from './emphasis'
import { shifted } from './formula'
import { decoded, XML_ENTITIES } from './xml'

// Markdown inside a paragraph. One place is kept and every pattern is tried there alone: a chapter may come as one
// paragraph, and copying its rest at every sign would never end.

const ENTITIES = { ...XML_ENTITIES, nbsp: '\u00A0' }

// Bounded, so that a row of opening brackets does not cost its square.
const PLAIN = /[^\\`!\[\]<*_~^&]+/y
const ESCAPE = /\\([!-/:-@[-`{-~])/y
const REFERENCE = /&(?:#\d{1,7}|#[xX][0-9a-fA-F]{1,6}|[a-z]{2,4});/y
// Some converters set attributes in braces behind a picture or a passage.
const PICTURE = /!\[[^\]]{0,2000}\](?:\([^)]{0,4000}\)(?:\{[^{}]{0,400}\})?|\[[^\]]{0,200}\])/y
const NOTE = /\[\^([^\]]{1,200})\]/y
/** What stands in the brackets of a link; a picture has brackets of its own. */
const INNER = '((?:[^[\\]]|\\[[^\\]]{0,200}\\]){0,2000})'
const LINK = new RegExp(`\\[${INNER}\\]\\(\\s{0,9}<?([^\\s>)]{0,4000})>?(?:\\s{1,9}"[^"]{0,2000}")?\\s{0,9}\\)`, 'y')
const STYLED = new RegExp(`\\[${INNER}\\]\\{[.#][^{}]{0,400}\\}`, 'y')
const LABELLED = new RegExp(`!?\\[${INNER}\\](?:\\[([^\\]]{0,200})\\])?`, 'y')
const ADDRESS = /<((?:https?|ftp|mailto):[^\s>]{0,4000})>/y
/** A raised or lowered figure, as a tag or as some converters write it. Other words in such a tag have signs of their own. */
const SHIFTED = /<(su[pb])>([\dn+\u2212=()-]{1,20})<\/\1>|(\^|~)([\dn+\u2212-]{1,9})\3/iy
const BREAK = /<br\s{0,9}\/?>/iy
const ELEMENTS = `a abbr address article aside b big blockquote body br caption center cite code col colgroup dd del details dfn div dl dt em figcaption
  figure font footer h[1-6] head header hr html i iframe img ins kbd li link main mark meta nav ol p picture pre q s samp script section small source
  span strike strong style sub summary sup table tbody td tfoot th thead title tr tt u ul var video wbr`.replace(/\s+/g, '|')
/** Only what a web page knows as a tag: thoughts and calls stand in such brackets, too. */
const TAG = new RegExp(`</?(?:${ELEMENTS})(?:\\s{1,9}[\\w:-]{1,50}=(?:"[^"]{0,4000}"|'[^']{0,4000}'|[^\\s"'>]{1,400})){0,50}\\s{0,9}/?>`, 'iy')

const ROW = /([*_~])\1*/y
const BLANKS = /[ \t\n]+/y
/** The tags that part what stands on both sides of them. */
const PARTS = /^<\/?(?:address|article|blockquote|caption|center|d[dlt]|div|fig\w+|footer|h[1-6r]|header|li|main|nav|[ou]l|p|pre|section|t(?:able|body|[dhr]|foot|head))\b/i

/** What a text says elsewhere for its paragraphs. */
export interface Beside {
  /** Its notes come along: an anchor carries the name that its reference gives. Without them a reference counts as one that does not. */
  notes?: boolean
  /** The addresses that the text names in one place and points at in others, by `labelOf`. */
  addresses?: ReadonlyMap<string, string>
}
export const labelOf = (said: string): string => said.trim().replace(/\s+/g, ' ').toLowerCase()

/** The runs of a paragraph. */
export function markRuns(text: string, drops: Drops, { notes = false, addresses = new Map() }: Beside = {}): Run[] {
  const pieces: Piece[] = []
  let buffer = ''
  let at = 0
  /** How long the text was when a tag last parted it. */
  let parted = -1
  /** Signs that do not come any more from here on. */
  const gone = new Set<string>()
  /** Where each closing sign stands next. */
  const nexts = new Map<string, number>()
  const ahead = (sign: string): boolean => {
    if ((nexts.get(sign) ?? -1) < at) {
      const next = text.indexOf(sign, at)
      nexts.set(sign, next < 0 ? Infinity : next)
    }
    return nexts.get(sign)! < Infinity
  }
  const flush = () => {
    if (buffer) pieces.push({ t: buffer })
    buffer = ''
    parted = -1
  }
  const take = (pattern: RegExp) => {
    pattern.lastIndex = at
    const found = pattern.exec(text)
    if (found) at = pattern.lastIndex
    return found
  }
  /** What a name in brackets stands for. */
  const named = (): [said: string, address: string] | null => {
    const from = at
    const found = addresses.size && ahead(']') ? take(LABELLED) : null
    const address = found ? addresses.get(labelOf(found[2] || found[1])) : undefined
    if (found && address !== undefined) return [found[1], address]
    at = from
    return null
  }
  /** Where the brackets of links end, where the text goes on behind them, and what is said in their place. */
  const ends = new Map<number, { to: number; said: string }>()
  /** Goes into the brackets that begin at a place: what stands in them has marks of its own. */
  const enter = (from: number, inner: string, address = '') => {
    ends.set(from + 1 + inner.length, { to: at, said: inner.startsWith('![') ? '' : addressed(inner, address) })
    at = from + 1
  }

  while (at < text.length) {
    const plain = take(PLAIN)
    if (plain) { buffer += plain[0]; continue }
    const sign = text[at]
    let found: RegExpExecArray | null = null
    const from = at
    if ('<^~'.includes(sign) && (found = take(SHIFTED))) {
      const [, tag, within, , figure] = found
      buffer += shifted(within ?? figure, tag ? tag.toLowerCase() as 'sup' | 'sub' : sign === '^' ? 'sup' : 'sub')
      continue
    }
    if (sign === '\\') {
      if ((found = take(ESCAPE))) { buffer += found[1]; continue }
    } else if (sign === '&') {
      if ((found = take(REFERENCE))) { buffer += found[0] === '&#0;' ? '\uFFFD' : decoded(found[0], ENTITIES); continue }
    } else if (sign === '`') {
      const [fence] = /`+/.exec(text.slice(at, at + 200))!
      const end = gone.has(fence) ? -1 : text.indexOf(fence, at + fence.length)
      if (end >= 0) {
        const code = text.slice(at + fence.length, end)
        buffer += /^ .* $/s.test(code) && code.trim() ? code.slice(1, -1) : code
        at = end + fence.length
        continue
      }
      gone.add(fence)
      buffer += fence
      at += fence.length
      continue
    } else if (sign === '!') {
      if (ahead(']') && take(PICTURE) || named()) { drops.images++; continue }
    } else if (sign === '[') {
      if (ahead(']') && (found = take(NOTE))) {
        if (notes) { flush(); pieces.push({ t: ANCHOR, o: found[1] }) } else drops.notes++
        continue
      }
      if (ahead(')') && (found = take(LINK))) { enter(from, found[1], found[2]); continue }
      if (ahead(']') && (found = take(STYLED))) { enter(from, found[1]); continue }
      const link = named()
      if (link) { enter(from, ...link); continue }
    } else if (sign === ']') {
      const end = ends.get(at)
      if (end) { buffer += end.said; at = end.to; continue }
    } else if (sign === '<') {
      if ((found = take(ADDRESS))) { buffer += found[1]; continue }
      if (text.startsWith('<!--', at)) {
        const end = gone.has('-->') ? -1 : text.indexOf('-->', at + 4)
        if (end >= 0) { at = end + 3; continue }
        gone.add('-->')
      }
      if (take(BREAK)) { buffer += SOFT; continue }
      if (ahead('>') && (found = take(TAG))) {
        if (/^<img\b/i.test(found[0])) drops.images++
        if (/^<table\b/i.test(found[0])) drops.tables++
        if (PARTS.test(found[0])) {
          if (buffer || pieces.length) parted = (buffer += SOFT).length
          // Between two tags they are the markup's own.
          take(BLANKS)
        }
        continue
      }
    } else if (sign !== '^') {
      const signs = take(ROW)![0]
      flush()
      pieces.push(signsAt(text, from, signs))
      continue
    }
    buffer += sign
    at++
  }
  if (buffer.length === parted) buffer = buffer.replace(/\u2028+$/, '')
  flush()
  const runs = emphasised(pieces)
  return runs.length ? runs : [{ t: '' }]
}

/** What is left of a link behind its words: a chapter has none, but an address in the text is made one again. */
function addressed(said: string, address: string): string {
  const words = said.trim()
  if (!address || address[0] === '#' || address === words || address === `mailto:${words}`) return ''
  return words ? ` (${address})` : address
}

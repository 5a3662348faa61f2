import { ANCHOR, SOFT, type Run } from '../../common/editor'
import type { Drops } from '../../common/importing'
import { decoded, XML_ENTITIES } from './xml'

// Markdown inside a paragraph. One place is kept and every pattern is tried there alone: a chapter may come as one
// paragraph, and copying its rest at every sign would never end.

type Marks = Pick<Run, 'b' | 'i' | 'd'>
const DELIMITERS: readonly [sign: string, marks: readonly (keyof Marks)[]][] = [
  ['***', ['b', 'i']], ['___', ['b', 'i']], ['**', ['b']], ['__', ['b']], ['~~', ['d']], ['*', ['i']], ['_', ['i']],
]
const ENTITIES = { ...XML_ENTITIES, nbsp: '\u00A0' }

// Bounded, so that a row of opening brackets does not cost its square.
const PLAIN = /[^\\`!\[<*_~&]+/y
const ESCAPE = /\\([!-/:-@[-`{-~])/y
const REFERENCE = /&(?:#\d{1,7}|#[xX][0-9a-fA-F]{1,6}|[a-z]{2,4});/y
// Some converters set attributes in braces behind a picture or a passage.
const PICTURE = /!\[[^\]]{0,2000}\](?:\([^)]{0,4000}\)(?:\{[^{}]{0,400}\})?|\[[^\]]{0,200}\])/y
const NOTE = /\[\^([^\]]{1,200})\]/y
const LINK = /\[([^\]]{0,2000})\]\(\s{0,9}<?([^\s>)]{0,4000})>?(?:\s{1,9}"[^"]{0,2000}")?\s{0,9}\)/y
const LABELLED = /\[([^\]]{0,2000})\](?:\[[^\]]{0,200}\]|\{[.#][^{}]{0,400}\})/y
const ADDRESS = /<((?:https?|ftp|mailto):[^\s>]{0,4000})>/y
const BREAK = /<br\s{0,9}\/?>/iy
const ELEMENTS = `a abbr address article aside b big blockquote body br caption center cite code col colgroup dd del details dfn div dl dt em figcaption
  figure font footer h[1-6] head header hr html i iframe img ins kbd li link main mark meta nav ol p picture pre q s samp script section small source
  span strike strong style sub summary sup table tbody td tfoot th thead title tr tt u ul var video wbr`.replace(/\s+/g, '|')
/** Only what a web page knows as a tag: thoughts and calls stand in such brackets, too. */
const TAG = new RegExp(`</?(?:${ELEMENTS})(?:\\s{1,9}[\\w:-]{1,50}=(?:"[^"]{0,4000}"|'[^']{0,4000}'|[^\\s"'>]{1,400})){0,50}\\s{0,9}/?>`, 'iy')

const BLANKS = /[ \t\n]+/y
/** The tags that part what stands on both sides of them. */
const PARTS = /^<\/?(?:address|article|blockquote|caption|center|d[dlt]|div|fig\w+|footer|h[1-6r]|header|li|main|nav|[ou]l|p|pre|section|t(?:able|body|[dhr]|foot|head))\b/i

/**
 * The runs of a paragraph. A note's anchor carries the name that its reference gives; without `notes` a reference counts
 * as one that does not come along.
 */
export function markRuns(text: string, drops: Drops, notes = false): Run[] {
  const runs: Run[] = []
  /** The signs that each mark was begun with: one ends at its like. */
  const begun: Record<keyof Marks, string[]> = { b: [], i: [], d: [] }
  let buffer = ''
  let at = 0
  /** How long the text was when a tag last parted it. */
  let parted = -1
  /** Signs that do not close any more from here on. */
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
    const { b, i, d } = begun
    if (buffer) runs.push({ t: buffer, ...b.length && { b: true as const }, ...i.length && { i: true as const }, ...d.length && { d: true as const } })
    buffer = ''
    parted = -1
  }
  const take = (pattern: RegExp) => {
    pattern.lastIndex = at
    const found = pattern.exec(text)
    if (found) at = pattern.lastIndex
    return found
  }
  /** Whether a sign can end a passage: it stands behind no blank, and an underscore not within a word. */
  const ends = (sign: string, from: number): boolean => /\S/.test(text[from - 1] ?? ' ') && !(sign[0] === '_' && /[\p{L}\p{N}]/u.test(text[from + sign.length] ?? ''))
  /** Whether the sign stands further on where it can. */
  const closes = (sign: string, from: number): boolean => {
    if (gone.has(sign)) return false
    for (let next = text.indexOf(sign, from); next >= 0; next = text.indexOf(sign, next + 1)) if (next > from && ends(sign, next)) return true
    gone.add(sign)
    return false
  }

  while (at < text.length) {
    const plain = take(PLAIN)
    if (plain) { buffer += plain[0]; continue }
    const sign = text[at]
    let found: RegExpExecArray | null = null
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
      if (ahead(']') && take(PICTURE)) { drops.images++; continue }
    } else if (sign === '[') {
      if (ahead(']') && (found = take(NOTE))) {
        if (notes) { flush(); runs.push({ t: ANCHOR, o: found[1] }) } else drops.notes++
        continue
      }
      if (ahead(')') && (found = take(LINK))) { buffer += linked(found[1], found[2]); continue }
      if (ahead(']') && (found = take(LABELLED))) { buffer += found[1]; continue }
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
          if (buffer || runs.length) parted = (buffer += SOFT).length
          // Between two tags they are the markup's own.
          take(BLANKS)
        }
        continue
      }
    } else {
      const here = DELIMITERS.filter(([one]) => text.startsWith(one, at))
      if (here.length) {
        const [row] = /^(.)\1{0,8}/s.exec(text.slice(at, at + 9))!
        const leads = /\S/.test(text[at + row.length] ?? ' ') && !(sign === '_' && /[\p{L}\p{N}]/u.test(text[at - 1] ?? ''))
        const shuts = (names: readonly (keyof Marks)[], mark: string) => names.every(name => begun[name].at(-1) === sign) && ends(mark, at)
        // Three at once may end one after the other.
        const taken = here.slice(0, here[0][0].length === 3 ? 3 : 1).find(([mark, names]) => shuts(names, mark) || leads && closes(mark, at + mark.length))
        const [mark, names] = taken ?? here[0]
        if (taken) {
          flush()
          const isEnd = shuts(names, mark)
          for (const name of names) if (isEnd) begun[name].pop(); else begun[name].push(sign)
        } else buffer += mark
        at += mark.length
        continue
      }
    }
    buffer += sign
    at++
  }
  if (buffer.length === parted) buffer = buffer.replace(/\u2028+$/, '')
  flush()
  return runs.length ? runs : [{ t: '' }]
}

/** What is left of a link: a chapter has none, but an address in the text is made one again. */
function linked(said: string, address: string): string {
  const words = said.trim()
  if (!address || address === words || address === `mailto:${words}`) return words || address
  return words ? `${words} (${address})` : address
}

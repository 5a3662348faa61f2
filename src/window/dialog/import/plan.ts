import type { ImportAsked } from '../../../common/dialogs'
import { beginnings, type FilePreview, type LookRule, type OutlineAnswer, type OutlineEntry, type SaidSettings } from '../../../common/importing'
import { lookRows, type Deviations, type HeadingLook } from '../../../common/typeset'

// What the author decides about an import, and what follows from it. Nothing here draws.

export interface Choices {
  by: 'style' | 'look'
  rule: LookRule
  split: boolean
  settings: boolean
  /** The heading level that parts chapters. */
  level: number
  /** The beginnings that stay out, by their paragraph; -1 is the text in front of the first. */
  skip: Set<number>
  title: string
  inSection: boolean
  section: string
  /** `end`, `behind`, or `in:` and a section's id. */
  where: string
  /** What the rule finds, as last answered. */
  found: OutlineAnswer
}

export const NOTHING_FOUND: OutlineAnswer = { outline: [], levels: [], numbered: false }

/** The one document, where there is only one. */
export const single = ({ files }: ImportAsked): FilePreview | null => files.length === 1 ? files[0] : null

export function firstChoices(spec: ImportAsked): Choices {
  const file = single(spec)
  const split = Boolean(file?.outline.length)
  return {
    by: 'style', rule: { size: null, b: false, i: false, u: false }, split, settings: true, level: file?.levels[0] ?? 1, skip: new Set(),
    title: file?.title ?? '', inSection: !file || split, section: (file ? file.title : spec.folder) ?? '', where: 'end', found: NOTHING_FOUND,
  }
}

/** The headings that part the document now. */
export function headings(spec: ImportAsked, { by, level, found }: Choices): OutlineEntry[] {
  const outline = by === 'look' ? found.outline : single(spec)?.outline ?? []
  return beginnings(outline, by === 'look' ? 1 : level)
}

/** A chapter that is going to be. One with a key can be left out. */
export interface Coming { title: string; words?: number; key?: number; look?: HeadingLook | null; numberLook?: HeadingLook | null }

export function coming(spec: ImportAsked, choices: Choices, untitled: string): Coming[] {
  const file = single(spec)
  if (!file) return spec.files.flatMap(whole)
  const own = choices.title.trim() || untitled
  if (!choices.split) return [{ title: own, words: file.words }]
  const starts = headings(spec, choices)
  const list: Coming[] = starts.map(({ at, title, look, numberLook }) => ({ title, key: at, look, numberLook }))
  return list.length && (starts[0].from ?? starts[0].at) !== 0 ? [{ title: own, key: -1 }, ...list] : list
}

/** One document among several: a book brings its own chapters, any other is one. */
function whole({ path, from, title, words, outline }: FilePreview): Coming[] {
  return outline.length > 1 && (from || /\.epub$/i.test(path)) ? outline.map(({ title, look }) => ({ title, look })) : [{ title, words, look: outline[0]?.look }]
}

/** How many chapters come in if the document is cut. */
export const comingCount = (spec: ImportAsked, choices: Choices): number =>
  coming(spec, { ...choices, split: true }, '').filter(({ key }) => !choices.skip.has(key!)).length

/** What the volume can take over from the documents. */
export interface Offer extends SaidSettings { chapterHead?: 'both'; head?: Deviations; count?: Deviations }

/** The offer, and whether a package makes it; null where the documents say nothing. */
export function offerOf(spec: ImportAsked, choices: Choices, faceOf: (family: string) => string | null): { offer: Offer; said: boolean } | null {
  // Several packages are asked about once, with the first that says anything.
  const said = spec.files.find(({ settings }) => settings && Object.keys(settings).length)?.settings
  const list = coming(spec, choices, '').filter(({ key }) => key === undefined || !choices.skip.has(key))
  const numbered = !spec.binder && choices.by === 'look' && choices.split && choices.found.numbered
  const head = lookRows(list.find(({ look }) => look)?.look, faceOf, 'head')
  const count = numbered ? lookRows(list.find(({ numberLook }) => numberLook)?.numberLook, faceOf, 'count') : null
  if (!said && !numbered && !head) return null
  return { offer: { ...said, ...numbered && { chapterHead: 'both' as const }, ...head && { head }, ...count && { count } }, said: Boolean(said) }
}

/** Whether the plan makes any chapter. */
export function makesAny(spec: ImportAsked, choices: Choices): boolean {
  if (!single(spec)) return true
  if (!choices.split) return choices.title.trim() !== ''
  return coming(spec, choices, '').some(({ key }) => !choices.skip.has(key!))
}

export function planOf(spec: ImportAsked, choices: Choices, faceOf: (family: string) => string | null, untitled: string) {
  const { by, rule, split, level, skip, title, where, inSection, section, settings } = choices
  return {
    split, level, rule: by === 'look' ? rule : null, skip: split ? [...skip] : [], title: title.trim(), where,
    section: inSection ? section.trim() || untitled : null,
    settings: settings ? offerOf(spec, choices, faceOf)?.offer ?? null : null,
  }
}

// Footnotes, citations and elements. Each exists twice, as an entry of its list and as one anchor character in the
// text whose mark names the entry; here both come into being together and are found again.
import { ANCHOR, FOOT, FOOT_KIND, elementIdOf, elementKeyOf, type Doc, type ElementEntry, type Footnote, type Json, type Place } from './doc'
import { insert } from './edits'
import { footOrder } from './numbering'
import { cleanCite, cleanElement } from './sieves'

/** An entry's id and the place behind its anchor. */
export interface Laid { id: string, place: Place }

/** Lays an empty footnote at a place. */
export function footAdd(doc: Doc, place: Place, id: string = crypto.randomUUID()): Laid {
  return layFootnote(doc, place, { id, runs: [{ t: '' }] })
}

/** Lays a citation of a source at a place; its spot is set afterwards. */
export function citeAdd(doc: Doc, place: Place, source: string): Laid {
  return layFootnote(doc, place, { id: crypto.randomUUID(), cite: { source } })
}

function layFootnote(doc: Doc, place: Place, entry: Footnote): Laid {
  doc.footnotes ??= []
  doc.footnotes.push(entry)
  return { id: entry.id, place: insert(doc, place, ANCHOR, { [FOOT]: entry.id }) }
}

/**
 * Changes a citation; true only where it says something else afterwards. A source or switch left out stays,
 * a page left out is taken off.
 */
export function citeSet(doc: Doc, id: string, source?: string | null, page?: string | null, paraphrase?: boolean | null): boolean {
  const entry = footOf(doc, id)
  if (!entry?.cite) return false
  const old = entry.cite
  const cite = cleanCite({ source: source ?? old.source, page, paraphrase: paraphrase ?? old.paraphrase })
  if (!cite) return false
  if (cite.source === old.source && (cite.page ?? '') === (old.page ?? '') && !cite.paraphrase === !old.paraphrase) return false
  entry.cite = cite
  return true
}

export function footOf(doc: Doc, id: string): Footnote | null {
  return doc.footnotes?.find(entry => entry.id === id) ?? null
}

/** Lays an element at a place, or changes nothing and answers null where its entry is refused. `alt` is what its kind calls it. */
export function elementAdd(doc: Doc, place: Place, kind: string, data?: Json, alt = '', id: string = crypto.randomUUID()): Laid | null {
  const entry = cleanElement({ id, kind, data, alt }, new Set(doc.elements?.map(element => element.id)))
  if (!entry) return null
  doc.elements ??= []
  doc.elements.push(entry)
  return { id, place: insert(doc, place, ANCHOR, { [kind]: id }) }
}

export function elementOf(doc: Doc | null | undefined, id: string): ElementEntry | null {
  return doc?.elements?.find(entry => entry.id === id) ?? null
}

/** What the character behind an offset anchors; a citation is a footnote here. */
export function elementAt(doc: Doc | null | undefined, index: number, offset: number): { id: string, kind: string } | null {
  let end = 0
  for (const run of doc?.blocks?.[index]?.runs ?? []) {
    const start = end
    end += run.t.length
    if (offset < start || offset >= end) continue
    const kind = elementKeyOf(run)
    if (kind) return { id: elementIdOf(run) as string, kind }
    return run.o && run.t === ANCHOR ? { id: run.o, kind: FOOT_KIND } : null
  }
  return null
}

/** Every anchor of an element kind, in reading order. */
export function elementsAt(doc: Doc | null | undefined, kind: string): { id: string, at: Place }[] {
  const found: { id: string, at: Place }[] = []
  doc?.blocks?.forEach((block, index) => {
    let offset = 0
    for (const run of block.runs) {
      if (elementKeyOf(run) === kind) found.push({ id: elementIdOf(run) as string, at: [index, offset] })
      offset += run.t.length
    }
  })
  return found
}

/**
 * How often each source is cited in the text, in the order in which they come up there. A citation whose anchor was cut out
 * counts no more, though its entry stays for an undo.
 */
export function citedIn(doc: Doc | null | undefined): Map<string, number> {
  const anchored = footOrder(doc?.blocks)
  const cites = (doc?.footnotes ?? []).flatMap(({ id, cite }) => cite?.source && anchored.has(id) ? { at: anchored.get(id)!, source: cite.source } : [])
  const counts = new Map<string, number>()
  for (const { source } of cites.sort((a, b) => a.at - b.at)) counts.set(source, (counts.get(source) ?? 0) + 1)
  return counts
}

function citeIds(doc: Doc | null | undefined): Set<string> {
  return new Set((doc?.footnotes ?? []).filter(entry => entry.cite).map(entry => entry.id))
}

/** The number of each footnote. `cited` says whether the citation style sets references at the foot; else they take no number. */
export function footOrderOf(doc: Doc | null | undefined, cited: boolean): Map<string, number> {
  return footOrder(doc?.blocks, cited ? null : citeIds(doc))
}

import type { Doc } from './doc'

// What has changed in a chapter since it was last looked at, as stretches of its lists. Both states are plain records.

const LISTS = ['blocks', 'notes', 'textures', 'footnotes', 'elements'] as const satisfies readonly (keyof Doc)[]
type Lists = Partial<Record<typeof LISTS[number], unknown[]>>

/** A stretch of one of the lists that is another now. */
export interface Change { list: typeof LISTS[number]; at: number; removed: number; laid: unknown[] }

/** Whether two plain values say the same. Whole chapters are compared with it at a keystroke. */
export function sameData(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false
  if (Array.isArray(one)) {
    if (!Array.isArray(other) || one.length !== other.length) return false
    for (let at = 0; at < one.length; at++) if (!sameData(one[at], other[at])) return false
    return true
  }
  let more = 0
  for (const key in one) {
    if (!(key in other) || !sameData((one as Record<string, unknown>)[key], (other as Record<string, unknown>)[key])) return false
    more++
  }
  for (const _ in other) more--
  return more === 0
}

/** A plain value of its own with the same content. Texts are shared, so copying even a long chapter takes a moment only. */
export function copyData<T>(value: T): T {
  if (typeof value !== 'object' || !value) return value
  if (Array.isArray(value)) return value.map(copyData) as T
  const copy = { ...value }
  for (const key in copy) if (typeof copy[key] === 'object') copy[key] = copyData(copy[key])
  return copy
}

/** So many paragraphs at the chapter's head and so many at its end that a change left as they were. */
export type Untouched = readonly [head: number, end: number]

/**
 * What leads from one state to the other: of each list no more than so many entries at once, so there may be more to follow. Whoever
 * knows which paragraphs are untouched spares them the look.
 */
export function changesIn(before: Lists, now: Lists, most: number, untouched: Untouched = [0, 0]): { changes: Change[]; more: boolean } {
  let more = false
  const changes = LISTS.flatMap((list): Change | Change[] => {
    const [was, is] = [before[list] ?? [], now[list] ?? []]
    const shorter = Math.min(was.length, is.length)
    const [head, end] = list === 'blocks' ? untouched : [0, 0]
    let at = Math.min(head, shorter)
    while (at < shorter && sameData(was[at], is[at])) at++
    let behind = Math.min(end, shorter - at)
    while (behind < shorter - at && sameData(was.at(-1 - behind), is.at(-1 - behind))) behind++
    const removed = was.length - at - behind
    const laid = is.slice(at, is.length - behind)
    if (!removed && !laid.length) return []
    if (laid.length <= most) return { list, at, removed, laid }
    more = true
    // A state that still lacks the end gets on with it, though what it has goes on changing.
    let stop = was.length
    while (stop > at && sameData(was[stop - 1], is[stop - 1])) stop--
    const anew = { list, at, removed: stop - at, laid: is.slice(at, stop) }
    if (is.length <= was.length || stop - at >= most) return { list, at, removed, laid: laid.slice(0, most) }
    const next = { list, at: was.length, removed: 0, laid: is.slice(was.length, was.length + most - (stop - at)) }
    return stop > at ? [anew, next] : next
  })
  return { changes, more }
}

/** Takes the changes over into a state that stands where they began. */
export function takeChanges(state: Lists, changes: readonly Change[]): void {
  for (const { list, at, removed, laid } of changes) (state[list] ??= []).splice(at, removed, ...laid)
}

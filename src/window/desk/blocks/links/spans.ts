import { CELL, type Block, type Place } from '../../../../common/editor'
import { desk } from '../../state'

// A link to another chapter: neighbouring runs that name the same one. Its words are the chapter's title, or the author's own.
// It is one thing: the caret stands in front of it and behind it and never types inside. In a table each cell has its own.

export interface LinkSpan {
  /** The chapter it leads to. */
  id: string
  /** It stays out of every export. */
  omit: boolean
  /** From its first character to behind its last. */
  at: number
  past: number
}
/** A link in the chapter in force. */
export interface LinkHere extends LinkSpan { from: Place; to: Place }

/** The links of a paragraph, in order. */
export function linkSpans(block: Block | null | undefined): LinkSpan[] {
  const spans: LinkSpan[] = []
  let past = 0
  for (const { t, j: id, x } of block?.runs ?? []) {
    for (const [cell, words] of t.split(CELL).entries()) {
      const at = past + (cell && 1)
      past = at + words.length
      if (!id || !words) continue
      const last = spans.at(-1)
      if (last?.id === id && last.past === at) last.past = past
      else spans.push({ id, omit: x === true, at, past })
    }
  }
  return spans
}

/** The link to this chapter that reaches a place. Where two meet, the place alone could not tell which. */
export function linkSpan([index, offset]: Place, id: string): LinkHere | null {
  const span = linkSpans(desk.view.openDoc?.blocks[index]).find(one => one.id === id && one.at <= offset && offset <= one.past)
  return span ? { ...span, from: [index, span.at], to: [index, span.past] } : null
}

/** The link a place lies strictly inside of. */
export const linkAround = ([index, offset]: Place) => linkSpans(desk.view.openDoc?.blocks[index]).find(({ at, past }) => at < offset && offset < past)

/** The place itself, or behind the link it lies inside of: what is laid into a text parts no link. */
export const behindLink = (place: Place): Place => [place[0], linkAround(place)?.past ?? place[1]]

/** What an edit between two places has to take: a wider stretch, nothing at all (false), or what it was about (null). */
export function linkAtom(a: Place, b: Place): [a: Place, b: Place] | false | null {
  const first = linkAround(a)
  if (a[0] === b[0] && a[1] === b[1]) return first ? false : null
  const last = linkAround(b)
  return first || last ? [[a[0], first?.at ?? a[1]], [b[0], last?.past ?? b[1]]] : null
}

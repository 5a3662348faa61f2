import { blockText, type Doc, type Json, type Place } from './editor'
import type { Row } from './row'

// What add-ons write into the open chapter: said in their pages, held to its form in the main process, written by the working
// window.

/** A stretch of the open chapter as an add-on names it; `seen` is the text of its paragraphs as it read them. */
export type SeenStretch = { chapter: string; from: Place; to: Place; seen: string }

/** The text of the paragraphs from that of one place to that of another. */
export const spotSeen = ({ blocks }: Doc, from: Place, to: Place): string => blocks.slice(from[0], to[0] + 1).map(blockText).join('\n')

/** A change as the main process lets it through. An element without a spot goes to the caret. */
export type EditChange =
  | { act: 'insert'; spot: SeenStretch; text: string }
  | { act: 'element'; /** Without the add-on's id. */ kind: string; data: Record<string, Json>; spot: SeenStretch | null }
  | { act: 'update'; element: { chapter: string; id: string; kind: string }; data: Record<string, Json> }

/**
 * Has an add-on's function say what it wants to write, and answers it as one list in the order it was said. The function may
 * wait between two changes. `call` is the call that a refusal names.
 */
export async function recordEdits(call: string, write: unknown): Promise<Row[]> {
  if (typeof write !== 'function') throw new TypeError(`${call} wants a function that writes, as edit((e) => e.insert(spot, 'Text'))`)
  const changes: Row[] = []
  let open = true
  const say = (change: Row): void => {
    if (!open) throw new Error(`${call}: this change came after the function returned — say every change inside it`)
    changes.push(change)
  }
  try {
    await write({
      insert: (spot: unknown, text: unknown) => say({ act: 'insert', spot, text }),
      element: (kind: unknown, data: unknown, spot?: unknown) => say({ act: 'element', kind, data, spot }),
      update: (element: unknown, data: unknown) => say({ act: 'update', element, data }),
    })
  } finally {
    open = false
  }
  return changes
}

import { compare } from '../../../common/editor'
import { contextMenu, type Told } from '../../page/addedrows'
import type { FloatingItem } from '../../page/floating'
import { hostUnder, placeOfHost } from '../blocks'
import { desk } from '../state'
import { toolRange } from '../tools'
import { lineOf } from '../writing'

// What add-ons lay into the menu over the sheets depends on what lies there: an element, a passage that is held, the bare text
// or the desk beside the paper. They are told places of the chapter and never its text.

function elementUnder(node: Element): Told | null {
  // A grip belongs to the picture whose line it hangs in.
  const host = hostUnder({ target: node.closest('.grip')?.parentElement ?? node })
  const kind = host?.dataset.kind
  if (!host || !kind) return null
  const at = placeOfHost(host)
  const id = host.dataset.element
  return { kind, ...at && { at }, ...id && { id } }
}

const here = (): Told => desk.view.openDoc ? { chapter: desk.view.shownDocId } : {}

type Rows = readonly FloatingItem[]

/** The menu of a thing on the paper; a link is no element and has its own rows alone. */
export function overElement(node: Element, rows: Rows): Rows {
  const element = elementUnder(node)
  return element ? contextMenu(`element:${element.kind}`, { ...here(), element }, rows) : rows
}

/** The menu of a table's cell. The element is the table. */
export const overCell = (node: Element, rows: Rows): Rows =>
  contextMenu('element:table', { ...here(), element: { kind: 'table', at: [Number(lineOf(node)!.dataset.block), 0] } }, rows)

/** The menu of the sheets themselves. */
export function overSheets(node: Element, rows: Rows): Rows {
  if (elementUnder(node)) return overElement(node, rows)
  if (!desk.view.stack.contains(node)) return contextMenu('desk', here(), rows)
  const range = toolRange()
  const passage = range !== null && compare(...range) !== 0
  return contextMenu(passage ? 'selection' : 'sheet', { ...here(), ...range && { from: range[0], to: range[1] } }, rows)
}

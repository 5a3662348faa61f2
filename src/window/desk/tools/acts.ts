import { TOOLS, type ToolId } from '../../../common/toolbar'
import { stepZoom } from '../../../common/zoom'
import { scaleOf } from '../../working'
import { isFilled, rooms } from '../rooms'
import { zoomSheet } from '../sheets'
import { placeOf, redoText, undoText } from '../writing'
import { alignTo, formatTo, formTo, insertThing } from './commands'

// What a tool that is a plain button does. A list, a field and a colour open something instead.

/** The step belongs to the place where the focus stands, as with the undo keys. */
const step = (tree: 'doUndo' | 'doRedo', text: () => void) => () => placeOf(document.activeElement) === 'tree' ? rooms.tree[tree]() : text()
const zoom = (way: 1 | -1) => () => zoomSheet(stepZoom(scaleOf(true), way))
const insert = (id: string) => () => insertThing(id)

const OWN: Partial<Record<ToolId, () => unknown>> = {
  undo: step('doUndo', undoText), redo: step('doRedo', redoText),
  rule: insert('rule'), image: insert('image'), chapterlink: insert('chapterlink'), footnote: insert('footnote'), source: insert('source'),
  zoomIn: zoom(1), zoomOut: zoom(-1),
  tree: () => rooms.tree.command('tree'), newChapter: () => rooms.tree.command('newChapter'), newSection: () => rooms.tree.command('newSection'),
}

/** Carries a tool out; a tool without a deed of its own answers undefined. */
export function actOf(id: ToolId): (() => unknown) | undefined {
  const { kind, mark, align, form } = TOOLS[id] as { kind: string; mark?: 'b' | 'i' | 'u' | 'd'; align?: 'left' | 'center' | 'right' | 'justify'; form?: 'text' }
  if (kind === 'mark') return () => formatTo(mark!)
  if (align) return () => alignTo(align)
  if (form) return () => formTo(form)
  return OWN[id]
}

const NOTED: ReadonlySet<ToolId> = new Set<ToolId>(['footnote', 'source'])
const OPENS: ReadonlySet<ToolId> = new Set<ToolId>(['font', 'size', 'leading', 'ink', 'marker', 'sheetColumns', 'sep'])

/** Whether this build can do what the tool says: what leads nowhere is not shown. */
export const isOffered = (id: ToolId): boolean => OPENS.has(id) || (Boolean(actOf(id)) && (!NOTED.has(id) || isFilled('notes')))

import type { PanelsAsked } from '../../../common/dialogs'
import { panelsFrom, panelText, railNow, railShown, type Panel } from '../../../common/panels'
import { stepsOf } from '../../../common/steps'
import { t } from '../../page'

// The rail as it is being laid. Nothing is written before the dialog is answered, and every change can be taken back until then.

export let all: ReadonlyMap<string, Panel> = panelsFrom()
/** What the add-ons are called that bring panels. */
export let makers: Readonly<Record<string, string>> = {}
/** The ids of the rail, from top to bottom; never changed in place. */
export let row: readonly string[] = []
/** The panel whose description is shown. */
export let reading: string | null = null

export const nameOf = (id: string): string => panelText(all.get(id)!, 'label', t)
export const aboutOf = (id: string): string => panelText(all.get(id)!, 'about', t)

const painters: (() => void)[] = []
/** Draws a part of the dialog again after every change. */
export const onChange = (paint: () => void): void => { painters.push(paint) }
export const paintAll = (): void => painters.forEach(paint => paint())

export const steps = stepsOf<readonly string[]>(step => {
  const now = row
  row = step
  return now
})

/** Lays the rail anew, as one step where anything moved. */
export function lay(next: readonly string[]): void {
  if (next.join(' ') !== row.join(' ')) {
    steps.push(row)
    row = next
  }
  paintAll()
}
export const reset = (): void => lay(railNow(null, all))

export function walk(way: 'undo' | 'redo'): void {
  if (steps[way]() !== false) paintAll()
}

/** Shows what a panel is. That is a look and no change. */
export function read(id: string): void {
  if (id === reading) return
  reading = id
  paintAll()
}

export function begin({ panels, extra = {}, addons = {} }: PanelsAsked): void {
  makers = addons
  all = new Map([...panelsFrom(), ...Object.entries(extra)])
  row = railShown(panels, all)
}

/**
 * A panel let go at a gap of the rail, the gap behind the last being the rail's length. One out of the list has no place it
 * came from; beside the rail there is no gap, and the panel leaves.
 */
export function carried(rail: readonly string[], id: string, from: number | null, to: number | null): readonly string[] {
  const left = from === null ? rail : rail.toSpliced(from, 1)
  if (to === null) return left
  return left.toSpliced(from !== null && to > from ? to - 1 : to, 0, id)
}

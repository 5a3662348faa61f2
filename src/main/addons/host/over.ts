import { isRow } from '../../../common/row'
import type { Hole, Page, Window } from '../../shell/contract'
import { windowOf } from '../../windows/desktop'
import { standing, type Surface } from './identity'

// A surface lies over all that its window's page draws. So the page says where its menus and tooltips stand, and there every
// surface is cut open.

const opened = new WeakMap<Window, Hole[]>()

export function cutOpen({ view, parent }: Surface): void {
  view.cutOut(opened.get(parent) ?? [])
}

const SIDES = ['x', 'y', 'width', 'height', 'round'] as const

/** A window's page tells where something stands over its surfaces, in its own points. */
export function over(from: Page, boxes: unknown): void {
  const window = windowOf(from)
  if (!window || !Array.isArray(boxes) || !boxes.every(box => isRow(box) && SIDES.every(side => Number.isFinite(box[side])))) return
  const zoom = from.zoom()
  opened.set(window, boxes.map(box => Object.fromEntries(SIDES.map(side => [side, box[side] * zoom])) as unknown as Hole))
  for (const surface of standing()) if (surface.parent === window) cutOpen(surface)
}

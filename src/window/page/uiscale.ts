import { clampZoom, zoomBy } from '../../common/zoom'
import { api } from './api'

export type ZoomWay = 'in' | 'out' | 'reset'

/** The interface's scale that is on its way into the settings, and how often one went. */
let coming: number | null = null
let turns = 0

/**
 * Leads the interface's scale a step on from the one that is `stored`. A key that is held repeats faster than the settings
 * follow, so each step counts from the one before.
 */
export async function zoomInterface(way: ZoomWay, stored: number, write: (scale: number) => Promise<unknown> = scale => api.settings.set('uiScale', scale)): Promise<void> {
  const now = coming ?? clampZoom(stored)
  const scale = zoomBy(now, way)
  if (scale === now) return
  const turn = ++turns
  coming = scale
  try { await write(scale) } finally { if (turn === turns) coming = null }
}

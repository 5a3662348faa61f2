import type { DialogSpec } from '../../common/records'
import { zoomFactor } from '../../common/zoom'
import type { Window } from '../shell/contract'
import { tellPage } from './desktop'
import { openChild, sizeOverParent } from './dialogs'
import { FLUSH_LIMIT } from './flush'

const SIZE = { width: 860, height: 580 }

/** There is one settings window at most, whichever window asked for it. */
let standing: Window | null = null
let factor = 1

const size = () => ({ width: Math.round(SIZE.width * factor), height: Math.round(SIZE.height * factor) })

/** Opens the settings over a window; settles once they have closed, or at once where they stand already. */
export async function openSettings(parent: Window, spec: DialogSpec, scale: number, ground: string): Promise<null> {
  if (standing?.live) {
    standing.forward()
    return null
  }
  factor = zoomFactor(scale)
  const { child, answer } = openChild(parent, spec, {
    page: 'settings', path: '/settings.html', size: SIZE, factor, ground, windowed: false, stuck: 'The settings window does not come up:',
  })
  const { window } = child
  standing = window
  window.page.on('loaded', () => {
    sizeOverParent(window, size())
    child.placed = true
    window.show()
    window.forward()
  })
  // The page writes the field that is being typed in, and closes itself then.
  window.onClose(keep => {
    if (child.answered || !child.placed || !window.page.live) return
    keep()
    tellPage(window.page, 'window.onFlush', 'close')
    setTimeout(() => { if (window.live) window.end() }, FLUSH_LIMIT).unref()
  })
  await answer
  if (standing === window) standing = null
  return null
}

export const closeSettings = (): void => standing?.close()

/** Follows a new interface scale. The same scale again leaves the window where the author has put it. */
export function rescale(scale: number): void {
  if (!standing?.live || zoomFactor(scale) === factor) return
  factor = zoomFactor(scale)
  standing.page.setZoom(factor)
  sizeOverParent(standing, size())
}

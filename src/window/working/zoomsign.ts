import { ZOOM_DEFAULT } from '../../common/zoom'
import { api, run, t } from '../page'
import { settings } from './state'

// Two scales: the whole interface, and the paper alone. The mark says a paper that is not at 100 %, as long as it is
// not; the sign answers a zoom and goes.

const SIGN_MS = 1000
let shown: { ui: number; sheet: number } | null = null
let timer: ReturnType<typeof setTimeout> | undefined

/** The paper's scale in force, or the interface's. */
export const scaleOf = (sheet: boolean): number => (sheet ? settings.sheetScale : settings.uiScale) ?? ZOOM_DEFAULT

/** Paints both, and tells the main process the interface's scale, which every window takes. */
export function paintZoom(): void {
  const now = { ui: scaleOf(false), sheet: scaleOf(true) }
  const mark = document.getElementById('zoomtag')!
  mark.hidden = now.sheet === ZOOM_DEFAULT
  mark.textContent = t('zoom.value', { value: now.sheet })
  // The paper is asked first: a press on the mark moves it.
  if (shown && now.sheet !== shown.sheet) showZoomSign(now.sheet)
  else if (shown && now.ui !== shown.ui) showZoomSign(now.ui)
  shown = now
  void run('Zoom', api.zoom(now.ui))
}

function showZoomSign(scale: number): void {
  const sign = document.getElementById('zoomsign')!
  sign.textContent = t('zoom.value', { value: scale })
  // Hidden and shown within one frame, so that its motion begins anew at every step.
  sign.hidden = true
  void sign.offsetWidth
  sign.hidden = false
  clearTimeout(timer)
  timer = setTimeout(() => { sign.hidden = true }, SIGN_MS)
}

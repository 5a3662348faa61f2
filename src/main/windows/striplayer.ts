import type { StripPicture } from '../../common/records'
import type { Frame, Page, Rect, Window } from '../shell/contract'
import { desktop, sealed, tellPage, windowOf } from './desktop'

// A surface of an add-on lies above all that a page draws, its message strip included. Where a visible surface covers
// the strip, a transparent layer above the surfaces shows a picture of it. The strip itself stays in the page with its
// clocks and its answers, and steps back only once the picture has been painted.

interface Layered {
  picture: StripPicture | null
  layer: Frame | null
  ready: boolean
  /** Whether the layer lies over the window. */
  laid: boolean
  /** Whether the picture is meant to stand now, and whether the window was told that it does. */
  wanted: boolean
  lifted: boolean
  /** The strip's turn for which a layer was last built again after its page died. */
  rebuilt: number | null
}

const layers = new Map<Window, Layered>()
/** Every surface that hangs in a window, the layer included, in the order they were hung. */
const views = new Map<Window, Set<Frame>>()

/** Watches which surfaces hang in which window. Called once, before the first window is built. */
export function watchViews(): void {
  desktop().onFrame(frame => {
    const { owner } = frame
    if (!owner || desktop().windows().includes(frame as Window)) return
    const hung = views.get(owner) ?? new Set()
    views.set(owner, hung.add(frame))
    frame.on('ended', () => hung.delete(frame))
  })
}

/** Where the layer and the strip in it lie: the layer on whole pixels around strip and shadow, the strip to the fraction. */
export function measure({ rect, reach }: StripPicture, factor: number) {
  const x = Math.floor((rect.x - reach.left) * factor)
  const y = Math.floor((rect.y - reach.top) * factor)
  return {
    bounds: {
      x, y,
      width: Math.ceil((rect.x + rect.width + reach.right) * factor) - x,
      height: Math.ceil((rect.y + rect.height + reach.bottom) * factor) - y,
    },
    strip: { x: rect.x * factor, y: rect.y * factor, width: rect.width * factor, height: rect.height * factor },
    place: { left: rect.x - x / factor, top: rect.y - y / factor, width: rect.width },
  }
}

const meet = (a: Rect, b: Rect) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height

const covered = (window: Window, layer: Frame | null, strip: Rect) =>
  [...views.get(window) ?? []].some(view => view !== layer && view.live && view.visible() && meet(view.bounds(), strip))

function tell(window: Window, record: Layered, on: boolean): void {
  record.lifted = on
  tellPage(window.page, 'strip.onLifted', on)
}

/** Lays, moves or takes away a window's layer. Called whenever its strip or one of its surfaces changed. */
export function restrip(window: Window): void {
  const record = layers.get(window)
  if (!record || !window.live) return
  const { picture } = record
  const factor = window.page.zoom()
  const measured = picture && measure(picture, factor)
  record.wanted = Boolean(picture && measured && !picture.veiled && covered(window, record.layer, measured.strip))

  if (record.wanted && picture && measured) {
    const layer = layerOf(window, record)
    if (!record.ready) return
    layer.page.setZoom(factor)
    layer.place(measured.bounds)
    layer.raise()
    layer.show()
    record.laid = true
    const { turn, root, mode, node } = picture
    tellPage(layer.page, 'strip.onPaint', { turn, root, mode, node, place: measured.place })
    return
  }
  if (record.lifted) tell(window, record, false)
  if (record.laid) {
    record.laid = false
    record.layer?.hide()
    tellPage(record.layer?.page, 'strip.onPaint', null)
  }
}

/** A window's layer, built the first time a strip lies under a surface. */
function layerOf(window: Window, record: Layered): Frame {
  if (record.layer) return record.layer
  const layer = desktop().view(window, sealed('strip', ''))
  record.layer = layer
  record.ready = false
  layer.page.on('keys', taken => {
    if (taken) setImmediate(() => { if (window.live) window.page.giveKeys() })
  })
  layer.page.on('gone', () => {
    if (record.layer !== layer) return
    record.layer = null
    record.ready = record.laid = false
    if (record.lifted) tell(window, record, false)
    layer.end()
    // Built again at most once a strip, so that a page that dies on its way up does not build layers without end.
    if (record.picture && record.picture.turn !== record.rebuilt) {
      record.rebuilt = record.picture.turn
      restrip(window)
    }
  })
  void layer.page.load('/strip.html').then(
    () => { record.ready = true; restrip(window) },
    (reason: Error) => console.error('the strip layer did not load:', reason.message))
  return layer
}

const SIDES = { rect: ['x', 'y', 'width', 'height'], reach: ['top', 'right', 'bottom', 'left'] } as const

function readable(picture: unknown): StripPicture | null {
  if (typeof picture !== 'object' || picture === null) return null
  const given = picture as Record<string, unknown>
  for (const [name, sides] of Object.entries(SIDES)) {
    const box = given[name]
    if (typeof box !== 'object' || box === null || Object.keys(box).length !== 4) return null
    if (!sides.every(side => Number.isFinite((box as Record<string, unknown>)[side]))) return null
  }
  return picture as StripPicture
}

/** The doors of the strip: a window's own page sends pictures, a layer's page what happens on it. */
export const stripDoors = {
  mirror(from: Page, picture: unknown): void {
    const window = windowOf(from)
    if (!window) return
    let record = layers.get(window)
    if (!record) {
      layers.set(window, record = { picture: null, layer: null, ready: false, laid: false, wanted: false, lifted: false, rebuilt: null })
      window.on('ended', () => { layers.delete(window); views.delete(window) })
    }
    record.picture = readable(picture)
    restrip(window)
  },
  painted(from: Page): void {
    for (const [window, record] of layers) {
      if (record.layer?.page === from && record.wanted && !record.lifted) tell(window, record, true)
    }
  },
  elsewhere(from: Page): void {
    for (const [window, record] of layers) if (record.layer?.page === from) clickedIn(window)
  },
  pressed(from: Page, turn: unknown, which: unknown): void {
    if (!Number.isInteger(turn) || (which !== 'strip' && !Number.isInteger(which))) return
    for (const [window, record] of layers) {
      if (record.layer?.page === from && record.lifted) tellPage(window.page, 'strip.onPress', turn as number, which as 'strip' | number)
    }
  },
}

/** The author clicked into a surface: for the strip, the next click fell elsewhere. */
export function clickedIn(window: Window): void {
  tellPage(window.page, 'strip.onElsewhere')
}

import type { DialogSpec } from '../../common/records'
import type { Plain } from '../../common/port'
import { BOOK_WIDTH, DIALOG_MIN_HEIGHT, DIALOG_MIN_WIDTH, DIALOG_WIDTH, zoomFactor } from '../../common/zoom'
import * as settings from '../settings'
import type { Page, Size, Window } from '../shell/contract'
import { within, workArea } from './aside'
import { desktop, sealed, tellPage, windowOf } from './desktop'
import { underPicker } from './pickers'
import { onWork } from './work'

// Every question of the program stands in a window of its own over the window that asked, its parent, which lays a veil
// over itself while it stands. All sizes here are points; a window is sized in pixels, points times the zoom factor.

const HEIGHT_UNTIL_MEASURED = 200
/** The import dialog's height, whatever its page measures, so that a redraw never moves the window. */
const IMPORT_HEIGHT = 600
/** How long the page of a new dialog may be silent before it says how high it is. */
const HEIGHT_WAIT = 8000
const WINDOWED = new Set(['book'])
const FLOOR = {
  plain: { width: BOOK_WIDTH, height: DIALOG_MIN_HEIGHT },
  wide: { width: DIALOG_MIN_WIDTH, height: DIALOG_MIN_HEIGHT },
}
const ALL = { resize: true, minimise: true, maximise: true }
const NONE = { resize: false, minimise: false, maximise: false }

interface Child {
  spec: DialogSpec
  parent: Window
  window: Window
  settle(answer: Plain): void
  answered: boolean
  windowed: boolean
  /** Whether the first height report has sized, centred and shown it. */
  placed: boolean
  /** Whether the volume dialog stands in its wide view. */
  wide: boolean
  /** The size it had when the wide view was last entered. */
  plain: Size | null
  /** The size its content asks for, in pixels; it gets as much of it as there is room. */
  wanted: Size
  /** Whether it now counts among those that lay the parent's veil. */
  veils: boolean
  /** Its page no longer answers. */
  deaf: boolean
  /** Its page is at work, or has got where it was waited for. */
  works(): void
}

/** The standing child windows, dialogs and the settings window alike, by their page. */
const children = new Map<Page, Child>()
/** How many child windows now lay a veil over a window. */
const veils = new WeakMap<Window, number>()

export const specOf = (page: Page): DialogSpec | null => children.get(page)?.spec ?? null
export const veiled = (window: Window): boolean => (veils.get(window) ?? 0) > 0

const veilHearers: ((window: Window) => void)[] = []
/** Hears of each window over which a veil comes, stays for one more dialog, or goes. */
export const onVeil = (fn: (window: Window) => void): void => { veilHearers.push(fn) }

function veil(child: Child, on: boolean): void {
  if (child.veils === on) return
  child.veils = on
  const { parent } = child
  if (!parent.live) return
  const count = Math.max(0, (veils.get(parent) ?? 0) + (on ? 1 : -1))
  veils.set(parent, count)
  tellPage(parent.page, 'window.onVeil', count > 0)
  for (const fn of veilHearers) fn(parent)
}

/** Brings a window forward with the keyboard, or what stands over it: under a veil no key is heard. */
function bringForward(window: Window): void {
  const over = [...children.values()].findLast(child => child.parent === window && child.veils && child.placed)
  if (over) bringForward(over.window)
  else window.forward()
}

const pixels = (size: Size, factor: number): Size => ({ width: Math.round(size.width * factor), height: Math.round(size.height * factor) })

/** A size in pixels that never exceeds the room there is. */
function fitting(size: Size): Size {
  const area = workArea()
  return { width: Math.min(size.width, area.width), height: Math.min(size.height, area.height) }
}

/** Whether a window may be minimised and maximised: a main window, and the volume dialog in its wide view. */
export function canChange(window: Window): boolean {
  const child = children.get(window.page)
  return !child || child.windowed && child.wide
}

/** Gives a child window a size and lays it over the middle of its parent, inside the work area. */
export function sizeOverParent(window: Window, { width, height }: Size): void {
  const over = window.owner?.live ? window.owner.bounds() : workArea()
  const rect = {
    x: Math.round(over.x + (over.width - width) / 2),
    y: Math.round(over.y + (over.height - height) / 2),
    width, height,
  }
  const child = children.get(window.page)
  if (child) child.wanted = { width, height }
  window.place(within(rect, workArea()))
}

/** The room has changed, or what a child window asks of it: one that would reach out is cut down, and grows again with the room. */
function refit(child: Child): void {
  const { window, wanted } = child
  if (!child.placed || window.state() !== 'normal') return
  window.place(within({ ...window.bounds(), ...(child.wide ? {} : wanted) }, workArea()))
}

export interface ChildOptions {
  page: string
  path: string
  size: Size
  factor: number
  ground: string
  windowed: boolean
  /** What the log says when the window cannot come up. */
  stuck: string
}

/** Builds a child window over its parent, hidden and veiling it; the promise settles when the window has ended. */
export function openChild(parent: Window, spec: DialogSpec, options: ChildOptions): { child: Child; answer: Promise<Plain> } {
  const { factor, windowed } = options
  const window = desktop().window({
    ...sealed(options.page, options.ground),
    owner: parent,
    size: pixels(options.size, factor),
    ...(windowed ? { least: fitting(pixels(FLOOR.plain, factor)) } : {}),
    abilities: windowed ? ALL : NONE,
  })
  const { page } = window
  let settle!: (answer: Plain) => void
  const answer = new Promise<Plain>(done => { settle = done })
  const child: Child = { spec, parent, window, settle, answered: false, windowed, placed: false, wide: false, plain: null, wanted: pixels(options.size, factor), veils: false, deaf: false, works: () => {} }
  children.set(page, child)

  const giveUp = (reason: string) => {
    if (!window.live) return
    console.error(options.stuck, reason)
    window.end()
  }
  page.on('line', (level, text) => {
    if (level === 'error' || level === 'warning') console.error(`[${options.page}]`, text)
  })
  page.on('gone', giveUp)
  page.on('stuck', () => {
    // Once it stands it holds what the author typed, and may only be slow.
    if (child.placed) child.deaf = true
    else giveUp('unresponsive')
  })
  page.setZoom(factor)
  void page.load(options.path).catch((reason: Error) => giveUp(reason.message))

  veil(child, true)
  const off = parent.on('placed', () => {
    const { width, height } = window.bounds()
    const cut = !child.wide && (width < child.wanted.width || height < child.wanted.height)
    if (cut && child.placed) sizeOverParent(window, child.wanted)
    else refit(child)
  })
  // A page may give the focus to something of its own while it is veiled, and with it goes the keyboard.
  const keepKeys = parent.page.on('keys', taken => { if (taken && child.veils && child.placed) bringForward(parent) })
  window.on('ended', () => {
    off()
    keepKeys()
    children.delete(page)
    veil(child, false)
    if (!child.answered) settle(null)
    if (parent.live && parent.visible() && parent.state() !== 'minimised') bringForward(parent)
  })
  return { child, answer }
}

/** Asks the author something; answers what the dialog's page answered, or null where it closed without an answer. */
export function openDialog(parent: Window, spec: DialogSpec, scale: number, ground: string): Promise<Plain> {
  const { child, answer } = openChild(parent, spec, {
    page: 'dialog', path: '/dialog.html', size: { width: DIALOG_WIDTH, height: spec.kind === 'import' ? IMPORT_HEIGHT : HEIGHT_UNTIL_MEASURED },
    factor: zoomFactor(scale), ground, windowed: WINDOWED.has(spec.kind), stuck: 'Dialog does not come up:',
  })
  const { window } = child
  let wait: NodeJS.Timeout | undefined
  child.works = () => {
    clearTimeout(wait)
    if (!child.placed && window.live) wait = setTimeout(giveUp, HEIGHT_WAIT)
  }
  const giveUp = () => {
    console.error('Dialog does not come up:', 'no height reported')
    window.end()
  }
  child.works()
  window.on('ended', child.works)
  if (child.windowed) {
    window.onState(state => {
      veil(child, state !== 'minimised')
      tellPage(window.page, 'window.onState', state === 'maximised')
    })
    window.onClose(() => { if (child.wide) keepWideSize(child) })
  }
  return answer
}

onWork(page => children.get(page)?.works())

/** A dialog's page has measured its content. */
export function ready(from: Page, height: unknown, width: unknown): void {
  const child = children.get(from)
  if (!child?.window.live || (child.windowed && child.placed && child.wide)) return
  const { window } = child
  const factor = from.zoom()
  const points = child.spec.kind === 'import' ? IMPORT_HEIGHT : Number(height) || HEIGHT_UNTIL_MEASURED
  // One pixel more than measured: a page may lay out a fraction of a pixel taller than it says.
  const size = { width: Math.round((Number(width) || DIALOG_WIDTH) * factor), height: Math.ceil(points * factor) + 1 }

  // A window whose height follows its content stays where it is, unless its foot would leave the room. Only a new width
  // brings it back over its parent.
  if (child.placed && child.wanted.width === size.width) {
    child.wanted = size
    return refit(child)
  }
  sizeOverParent(window, size)
  if (child.placed) return
  child.placed = true
  child.works()
  window.show()
  window.forward()
  if (child.windowed) window.allow(child.wide ? ALL : NONE)
}

/** The volume dialog changes between its first view and the wide one, which is a window with a size of its own. */
export function sizing(from: Page, wide: unknown): void {
  const child = children.get(from)
  if (!child?.windowed || !child.window.live) return
  const { window } = child
  const factor = from.zoom()
  const was = child.wide
  if (was && !wide) keepWideSize(child)
  child.wide = Boolean(wide)
  if (!child.placed || was === child.wide) return

  const least = fitting(pixels(FLOOR[child.wide ? 'wide' : 'plain'], factor))
  if (child.wide) {
    const { width, height } = window.bounds()
    child.plain = { width, height }
    window.allow(ALL, least)
    const kept = settings.all().dialogSize
    sizeOverParent(window, pixels(kept, factor))
    if (kept.maximized) window.set('maximised')
  } else {
    if (window.state() === 'maximised') window.set('normal')
    window.allow(ALL, least)
    sizeOverParent(window, child.plain ?? window.bounds())
    window.allow(NONE, least)
  }
}

function keepWideSize({ window }: Child): void {
  if (!window.live) return
  const factor = window.page.zoom()
  const bounds = window.normalBounds()
  const size = { width: Math.round(bounds.width / factor), height: Math.round(bounds.height / factor) }
  if (size.width < FLOOR.wide.width || size.height < FLOOR.wide.height) return
  settings.set('dialogSize', { ...size, maximized: window.state() === 'maximised' })
}

/** A child's page answers: its opener gets it, and the window goes. */
export function done(from: Page, answer: Plain): void {
  const child = children.get(from)
  if (!child) return
  child.answered = true
  child.settle(answer === undefined ? null : answer)
  child.window.close()
}

/** Closes every child of a window that steps aside: a question belongs over the window that asked it. */
export function stepAside(window: Window): void {
  for (const child of [...children.values()]) if (child.parent === window) child.window.close()
}

/** A click on a window's veil closes what stands over it, unless a question or picker stands over that in turn or it was not seen yet. */
export function veilClick(from: Page): void {
  const window = windowOf(from)
  for (const child of children.values()) {
    if (child.parent !== window || !child.placed || veiled(child.window) || underPicker(child.window)) continue
    if (child.deaf) child.window.end()
    else tellPage(child.window.page, 'window.onVeilClick')
  }
}

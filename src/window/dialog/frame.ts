import { DEFAULTS, type Settings } from '../../common/settings'
import { clamp } from '../../common/number'
import type { Contribution } from '../../common/records'
import type { Plain } from '../../common/port'
import { DIALOG_WIDTH, zoomFactor } from '../../common/zoom'
import { api } from '../page'

// What every kind of dialog stands in: the page's fixed parts, what the page holds, its one answer and its size.

const part = <Part extends HTMLElement = HTMLElement>(name: string) => document.querySelector<Part>(`.dlg-${name}`)!

/** From top to bottom: the heading, the column a kind fills, the line for a failed write, and the row of buttons. */
export const title = part('title')
export const content = part('content')
export const faultLine = part('fault')
export const buttonRow = part('buttons')
const body = part('body')

/** What the page holds for the one dialog it draws. */
export const dialog = {
  /** Which dialog it is. */
  kind: '',
  /** As they were when it opened; only the theme follows later changes. */
  settings: DEFAULTS as Settings,
  /** What Enter presses. */
  confirmButton: null as HTMLButtonElement | null,
  /** Set while the dialog carries something out and may not be clicked away; never cleared. */
  sealed: false,
  /** The width the kind asks for, where it shows something one has to look at. */
  width: null as number | null,
  /** Whether a grammar lies on this machine, and every check there is; read for the volume dialog alone. */
  grammarHere: true,
  checksHere: null as Contribution[] | null,
}

/** The dialog's one answer; the window closes on it. */
export const answer = (value: Plain = null): void => api.dialog.done(value)

/** Goes without an answer, by Escape, the cross or a click beside the window. */
export function dismiss(): void {
  if (dialog.sealed) return
  // What is written as its field is left is written now: a press beside the window takes the focus from no field.
  ;(document.activeElement as HTMLElement | null)?.blur()
  answer()
}

/** How high a dialog can stand in the program's window, in its own pixels. Its own has no height yet to ask for. */
export const windowRoom = (): number => outerHeight / zoomFactor(dialog.settings.uiScale)

/** Holds a list that rolls by itself so low that what stands around it fits the program's window, too: one thing rolls, not two. */
export function holdLow(list: HTMLElement, { least, most, around }: { least: number; most: number; around: number }): void {
  list.style.maxHeight = `${clamp(windowRoom() - around, least, most)}px`
}

let laidOut = false

/** How often, every 10 ms, the page looks whether it has its width. */
const LOOKS = 100

/** The page is drawn and worded; from here on its height is told. */
export function lay(): void {
  document.body.classList.remove('starting')
  let looks = 0
  const tell = () => {
    // On a busy machine it is drawn before its window has a size, or the interface's zoom, and would be measured too low.
    if (Math.abs(innerWidth - DIALOG_WIDTH) > 1 && ++looks < LOOKS) return void setTimeout(tell, 10)
    laidOut = true
    fitHeight()
  }
  tell()
}

/**
 * Measures the content and has the window take its height; called after every change that may alter it. The
 * document's own height would not do: it is never less than the window's.
 */
export function fitHeight(): void {
  if (!laidOut) return
  const height = Math.ceil(body.getBoundingClientRect().bottom + window.scrollY)
  if (dialog.width === null) api.dialog.ready(height)
  else api.dialog.ready(height, dialog.width)
}

/**
 * Asks for a window of this width. The first height is measured in it already, and from then on the page is as wide as its
 * window, which on a small screen is less.
 */
export function askWidth(width: number): void {
  dialog.width = width
  body.style.width = `${width}px`
  window.addEventListener('resize', () => {
    body.style.width = ''
    fitHeight()
  }, { once: true })
}

/**
 * The first focus, given once the page has been measured. The window has not its height yet, and must not open rolled down.
 * Until it stands the keyboard is another window's: taken from there now and given here again, it would lose a letter.
 */
export function focusLater(element: HTMLElement): void {
  let tries = 0
  const take = () => {
    if (!document.hasFocus()) return
    if (!tries++ || document.activeElement === document.body) element.focus({ preventScroll: true })
    // While the keyboard is still on its way here, Chromium may leave the element without it and say nothing.
    if (document.activeElement !== document.body) window.removeEventListener('focus', take)
    else if (tries < 40) setTimeout(take, 50)
  }
  window.addEventListener('focus', take)
  setTimeout(take)
}

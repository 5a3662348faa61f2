import { atRest, keepWhile } from '../atrest'
import type { OnPick } from './items'
import { focusStop } from './stops'

// The one list that stands in a page, and every way it ends. It may have a child list beside one of its entries, and
// that child one of its own.

interface Branch { box: HTMLElement; head: HTMLElement }

export interface Standing {
  box: HTMLElement
  /** The child list and its own child, where they stand. */
  branches: Branch[]
  /** Ends every watcher of the list at once. */
  watch: AbortController
  /** What had the focus when the list opened. */
  back: Element | null
  x: number
  y: number
  over?: number
  onPick?: OnPick
  around?: (act: () => unknown) => unknown
  onClose?: () => void
  lead?: HTMLElement | null
  anchor?: Element | null
  many: boolean
  /** The marked entry of a led list. */
  at: number
  /** Has what rolls by itself leave the list standing, until it has come to rest. */
  steady?: () => void
}

export let standing: Standing | null = null
// What a list was opened from must still be there for the entry picked, and for the focus to go back to.
keepWhile(() => standing !== null)
let holds = false
/** The one submenu about to open; the pointer is over one row at a time. */
let wait: ReturnType<typeof setTimeout> | undefined

export const stand = (list: Standing): void => { standing = list }

/** Whether any list stands. */
export const floatingStands = (): boolean => Boolean(standing)
/** Whether a list stands that leaves the focus in the text and is led from there. */
export const floatingLeads = (): boolean => Boolean(standing?.lead)
/** To be called before the page itself lays anew what may lie around a list: where that rolls, the list stays where it is. */
export const steadyFloating = (): void => standing?.steady?.()
/** Whether the standing list is the one this control opened. */
export const floatingOn = (control: Element | null | undefined): boolean => Boolean(control && standing?.anchor === control)
/** What had the focus when the list opened, if it is still in the page. */
export const floatingBack = (): Element | null => standing?.back?.isConnected ? standing.back : null
/** Whether the list is carrying out an action of its own, which must not scroll. */
export const floatingHolds = (): boolean => holds

/** Runs an action that may repaint the page and so take the focus from the list, without the list closing for it. */
export function holdFloating(action: () => void): void {
  holds = true
  try { action() } finally { holds = false }
}

/** Whether a place in the page belongs to the list: its boxes and the control it hangs under. */
export const inList = (place: EventTarget | null): boolean => place instanceof Node && Boolean(standing) &&
  [standing!.box, ...standing!.branches.map(branch => branch.box), standing!.anchor].some(part => part?.contains(place))

/** Starts the wait for a submenu unless one runs. */
export function waitFor(act: () => void, milliseconds: number): void {
  wait ??= setTimeout(() => { wait = undefined; act() }, milliseconds)
}
export function stopWaiting(): void {
  clearTimeout(wait)
  wait = undefined
}

/** Closes the child list, or from `level` 1 on only the child's own; the focus never goes down with them. */
export function closeChild(level = 0): void {
  stopWaiting()
  for (const { box, head } of standing?.branches.splice(level).reverse() ?? []) {
    head.setAttribute('aria-expanded', 'false')
    if (box.contains(document.activeElement)) focusStop(head)
    box.remove()
  }
}

/** Closes the standing list and answers whether there was one. */
export function closeFloating(): boolean {
  if (!standing) return false
  const list = standing
  stopWaiting()
  standing = null
  atRest()
  list.watch.abort()
  for (const { box } of [...list.branches, list]) box.remove()
  if (list.lead) list.lead.removeAttribute('aria-activedescendant')
  else if (list.back?.isConnected && list.back instanceof HTMLElement) list.back.focus({ preventScroll: true })
  list.onClose?.()
  return true
}

/** The focus has left a box of the list: it closes, unless the whole window lost it or the list itself is acting. */
export function onFocusLeft({ relatedTarget }: FocusEvent): void {
  if (holds || !standing || inList(relatedTarget ?? document.activeElement)) return
  closeFloating()
}

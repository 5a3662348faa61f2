import { tellAll } from '../page'
import { rooms } from './rooms'
import { desk, type Half, type View } from './state'
import './frame'

// Looking chapters on the paper up, working in one that is not in force, and hearing what happens on any of them.
// Work that draws or measures in another chapter goes through `withView`, work that has waited through `atHome`; both
// stand in `sheets`.

/** The half a view stands in. One that is still being made belongs to the half in force. */
export const halfOf = (view: View): Half => desk.halves.find(half => half.viewNow === view || half.paperViews.includes(view)) ?? desk.half

/** Every chapter on the paper, left half first, top to bottom. */
export const everyView = (): View[] => desk.halves.flatMap(half => half.paperViews)

/** Whether a view still stands on a paper. */
export const standing = (view: View): boolean => everyView().includes(view)

/** The view of the half in force that shows this chapter. */
export const viewOfId = (chapter: string | null | undefined): View | null => chapter ? desk.half.paperViews.find(view => view.shownId === chapter) ?? null : null
/** The view that shows it in either half. */
export const viewAnywhere = (chapter: string | null | undefined): View | null => chapter ? everyView().find(view => view.shownId === chapter) ?? null : null
export const inOtherHalf = (chapter: string): boolean => viewAnywhere(chapter) !== null && viewOfId(chapter) === null
export const onPaperNow = (chapter: string): boolean => viewOfId(chapter) !== null

/** Does something in another half. For work that waits for nothing. */
export function inPane<T>(half: Half, work: () => T): T {
  const now = desk.half
  desk.half = half
  try {
    return work()
  } finally {
    desk.half = now
  }
}

/** Does something in another chapter, in whichever half it stands. For work that waits for nothing. */
export function inView<T>(view: View, work: () => T): T {
  const half = halfOf(view)
  const now = half.viewNow
  return inPane(half, () => {
    desk.view = view
    try {
      return work()
    } finally {
      half.viewNow = now
    }
  })
}

/** Does something in every half. */
export function eachPane(work: () => void): void {
  for (const half of desk.halves) inPane(half, work)
}

/** Does something in every chapter of the half in force. */
export function allStacks(work: () => void): void {
  for (const view of desk.half.paperViews) inView(view, work)
}

type Listener = [type: string, heard: (event: Event) => unknown, options?: AddEventListenerOptions | boolean]
type Typed<Type extends keyof HTMLElementEventMap> = (event: HTMLElementEventMap[Type]) => unknown

const stackHandlers: Listener[] = []
const deskHandlers: Listener[] = []
const noteHandlers: Listener[] = []

const lay = (listeners: readonly Listener[], element: HTMLElement) => {
  for (const [type, heard, options] of listeners) element.addEventListener(type, heard, options)
}

/** Gives a stack, a desk or a note layer made later everything that listens on the first. */
export const layStackHandlers = (stack: HTMLElement) => lay(stackHandlers, stack)
export const layDeskHandlers = (half: Half) => {
  lay(deskHandlers, half.desk)
  lay(noteHandlers, half.noteLayer)
}

/** Who hears each type of event on the text, in either phase. */
const heardOn = new Map<string, ((event: Event) => unknown)[]>()

/** Listens on the text of every chapter, those shown later included. The chapter is in force when the handler runs. */
export function onStack<Type extends keyof HTMLElementEventMap>(type: Type, handler: Typed<Type>, capture = false): void {
  const key = `${type} ${capture}`
  const handlers = heardOn.get(key) ?? []
  handlers.push(handler as (event: Event) => unknown)
  if (heardOn.has(key)) return
  heardOn.set(key, handlers)
  const heard = (event: Event) => {
    const stack = event.currentTarget as HTMLElement
    tellAll(handlers, event, () => rooms.chapters.enterStack(stack, type))
  }
  stackHandlers.push([type, heard, capture])
  for (const { stack } of everyView()) stack.addEventListener(type, heard, capture)
}

function onHalf<Type extends keyof HTMLElementEventMap>(
  listeners: Listener[], elementOf: (half: Half) => HTMLElement, type: Type, handler: Typed<Type>, options?: AddEventListenerOptions | boolean,
): void {
  const heard = (event: Event) => {
    if (rooms.chapters.enterHalf(event.currentTarget as HTMLElement, type)) return handler(event as HTMLElementEventMap[Type])
  }
  listeners.push([type, heard, options])
  for (const half of desk.halves) elementOf(half).addEventListener(type, heard, options)
}

/**
 * Listens on the desk, or on the note layer, of every half. The handler runs for the half in force alone; a press, a menu
 * or a key in the other one puts that in force first.
 */
export const onDesk = <Type extends keyof HTMLElementEventMap>(type: Type, handler: Typed<Type>, options?: AddEventListenerOptions | boolean): void =>
  onHalf(deskHandlers, half => half.desk, type, handler, options)
export const onNotes = <Type extends keyof HTMLElementEventMap>(type: Type, handler: Typed<Type>, options?: AddEventListenerOptions | boolean): void =>
  onHalf(noteHandlers, half => half.noteLayer, type, handler, options)

// To be called by the browser takes longer than what most listeners do at a letter. So it knows one of them for each type of event,
// and that one calls the rest.

type Handler = (event: Event) => unknown

/** Calls all who hear an event, in the order in which they began to. One that fails takes none of the others along. */
export function tellAll(handlers: readonly Handler[], event: Event, before?: () => void): void {
  for (const handler of handlers) {
    before?.()
    try {
      handler(event)
    } catch (fault) {
      reportError(fault)
    }
  }
}

const heard = new Map<string, Handler[]>()

function hear(target: EventTarget, type: string, handler: Handler, capture: boolean): void {
  const key = `${target === document} ${type} ${capture}`
  const handlers = heard.get(key)
  if (handlers) return void handlers.push(handler)
  const all = [handler]
  heard.set(key, all)
  target.addEventListener(type, event => tellAll(all, event), capture)
}

/** Listens to a key anywhere on the page. Whoever stops it keeps it from the text and what lies around it, not from others who listen here. */
export const onKey = (handler: (event: KeyboardEvent) => unknown, capture = false): void => hear(window, 'keydown', handler as Handler, capture)

/** Listens to every change of the selection. The browser tells of it a task later. */
export const onSelection = (handler: () => unknown): void => hear(document, 'selectionchange', handler, false)

// The other end of a page's wires, in the world of the page's own scripts or in an add-on's: it turns what is
// offered there into globals, before a line of that world runs.
import type { Roads } from '../../../common/port'
import { leash, type Leash } from './leash'
import { joinWire } from './wire'

/** What the layer hands this script; the text around it declares it. */
declare const setup: { wire: [string, string]; hooks: boolean }

const hooks = new Map<string, Function>()
let held: Leash | null = null
const wire = joinWire(setup.wire[0], setup.wire[1], (name, members) => {
  if ('roads' in members) {
    let made: object
    // The page's first frame need not wait for them.
    return Object.defineProperty(globalThis, name, { get: () => made ??= frozen(along(members)), enumerable: true })
  }
  const value = setup.hooks ? { register, ...bound(members) } : members
  Object.defineProperty(globalThis, name, { value: frozen(value), configurable: setup.hooks, enumerable: true })
  if (!setup.hooks || held) return
  // Only now is it certain that the other side listens, and that the wire's own ends stand and are never let go.
  held = leash(how => wire.offer(how, null))
  wire.offer('world', { call, rest: held.rest, wake: held.wake })
})

/** Makes the members of a global that was offered by its roads. */
function along({ members, roads, later, own }: Roads): object {
  const made: Record<string, any> = {}
  const lay = (name: string, member: unknown) => {
    const [family, rest] = name.split('.') as [string, string?]
    if (rest) (made[family] ??= {})[rest] = member
    else made[family] = member
  }
  for (const [road, call] of Object.entries(later)) {
    const calls: unknown[][] = []
    roads = { ...roads, [road]: (...args) => { if (calls.push(args) === 1) queueMicrotask(() => call(calls.splice(0))) } }
  }
  for (const [road, names] of Object.entries(members)) for (const name of names.split(' ')) lay(name, (...args: unknown[]) => roads[road]!(name, ...args))
  for (const [name, member] of Object.entries(own)) lay(name, member)
  return made
}

/** What is offered to an add-on, with every answer that is yet to come tied to the run that asked. */
function bound(value: any): any {
  if (typeof value === 'function') {
    return (...args: unknown[]) => {
      const answer = value(...args)
      return answer instanceof Promise ? held!.answer(answer) : answer
    }
  }
  if (!value || Object.getPrototypeOf(value) !== Object.prototype) return value
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, bound(member)]))
}

/** Lays a function that the page's side can call by its name. */
function register(hook: unknown, fn: unknown): void {
  if (typeof hook === 'string' && typeof fn === 'function') hooks.set(hook, fn)
}

function call(hook: string, args: unknown[], box?: object): { ok: boolean; value: unknown } {
  const fn = hooks.get(hook)
  if (!fn) return { ok: false, value: undefined }
  try { return { ok: true, value: box ? fn(box, ...args) : fn(...args) } }
  catch (fault) { return { ok: false, value: fault instanceof Error ? fault : new Error(String(fault)) } }
}

function frozen<T>(value: T): T {
  // Bytes cannot be frozen.
  if (ArrayBuffer.isView(value)) return value
  if (value && typeof value === 'object') Object.values(value).forEach(frozen)
  return Object.freeze(value)
}

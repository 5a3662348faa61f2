/**
 * Two worlds of one page share its nodes and nothing else. A wire joins two of them by events on a node that only these
 * two hold, so that each can call the other at once, within the same turn.
 *
 * An event's detail is copied from one world to the other, but a single function in it makes all of it null.
 * So functions, promises and errors stay where they are and numbers cross; page elements and dropped files
 * cross as the related target and the data of an event of their own, since only those keep their identity.
 *
 * The first to speak hands the other that node by an event on the document, whose name only the two know. Later the name is
 * worth nothing: Chromium tells every world the names of events that took long.
 */
export interface Wire {
  /** Hands the other side a value under a name. */
  offer(name: string, value: unknown): void
}

/** `way` leads from the node that crosses to the one that is meant. */
type Mark = [path: string[], kind: 'function' | 'promise' | 'node' | 'file', at: number, way?: number[][]]
interface Parcel { value: unknown; marks: Mark[] }
type Message =
  | { act: 'offer'; name: string; parcel: Parcel }
  | { act: 'call'; at: number; parcel: Parcel }
  | { act: 'reply'; parcel: Parcel }
  | { act: 'fault'; parcel: Parcel }
  | { act: 'settle'; at: number; kept: boolean; parcel: Parcel }

const FAULTS: Record<string, ErrorConstructor> = { TypeError, RangeError, SyntaxError }

/** `here` and `there` are the two ends' names; `offered` hears what the other side offers. */
export function joinWire(here: string, there: string, offered: (name: string, value: any) => void): Wire {
  // What the other side may call, by the number on the ticket it was handed. The ticket is a node, which both worlds see:
  // it holds its function for as long as anything on the other side can call it, and no longer.
  const functions = new Map<number, WeakRef<Function>>()
  const tickets = new WeakMap<Function, Comment>()
  const held = new WeakMap<Comment, Function>()
  const gone = new FinalizationRegistry<number>(at => functions.delete(at))
  let serial = 0
  // What the other side handed over: its functions, so that the same one stays the same, and its promises.
  const proxies = new WeakMap<Comment, Function>()
  const waiting = new Map<number, { done(value: unknown): void; failed(fault: unknown): void }>()
  let promises = 0
  let carried: unknown[] = []
  let reply: Message | null = null

  let line: Node | null = null
  const take = (node: Node) => {
    line = node
    node.addEventListener(here, hear)
    document.removeEventListener(here, meet)
    return node
  }
  const meet = (event: Event) => { take((event as MouseEvent).relatedTarget as Node) }
  const send = (event: Event) => {
    if (!line) {
      take(document.createComment(''))
      document.dispatchEvent(new MouseEvent(there, { relatedTarget: line }))
    }
    line!.dispatchEvent(event)
  }
  document.addEventListener(here, meet)

  const say = (message: Message) => send(new CustomEvent(there, { detail: message }))

  const parcelOf = (value: unknown): Parcel => {
    const marks: Mark[] = []
    let things = 0
    const carry = (event: Event) => { send(event); return things++ }
    // Functions come in hundreds, so they cross together, after all else.
    const called = new Map<Comment, number>()
    const numberOf = (ticket: Comment) => {
      if (!called.has(ticket)) called.set(ticket, called.size)
      return called.get(ticket)!
    }
    const trail: string[] = []
    const around = new Set<object>()
    const mark = (kind: Mark[1], at: number, way?: number[][]) => { marks.push([[...trail], kind, at, way]); return null }
    const strip = (part: unknown): unknown => {
      if (typeof part === 'function') return mark('function', numberOf(ticketOf(part)))
      if (part === null || typeof part !== 'object') return part
      if (part instanceof Promise) return mark('promise', promised(part))
      if (part instanceof Node) {
        const [outer, way] = wayInto(part)
        return mark('node', carry(new MouseEvent(there, { relatedTarget: outer })), way)
      }
      if (part instanceof File) {
        const dataTransfer = new DataTransfer()
        dataTransfer.items.add(part)
        return mark('file', carry(new DragEvent(there, { dataTransfer })))
      }
      const kind = Object.getPrototypeOf(part)
      const list = Array.isArray(part)
      if (!list && kind !== Object.prototype && kind !== null) return part
      // What holds itself can be copied as it is.
      if (around.has(part)) return part
      around.add(part)
      // Most values hold nothing to strip and go as they are; a copy is made at the first that does.
      let copy: any = null
      for (const key of Object.keys(part)) {
        const item = (part as any)[key]
        trail.push(key)
        const bare = strip(item)
        trail.pop()
        if (bare !== item) (copy ??= list ? [...part] : { ...part })[key] = bare
      }
      around.delete(part)
      return copy ?? part
    }
    const bare = strip([value])
    if (called.size) {
      const bundle = document.createElement('i')
      bundle.append(...called.keys())
      send(new FocusEvent(there, { relatedTarget: bundle }))
      for (const one of marks) if (one[1] === 'function') one[2] += things
    }
    return { value: bare, marks }
  }

  const open = ({ value, marks }: Parcel, things: unknown[]): any => {
    const root = value as any
    for (const [path, kind, at, way] of marks) {
      let holder = root
      for (const key of path.slice(0, -1)) holder = own(holder, key)
      own(holder, path.at(-1)!)
      holder[path.at(-1)!] = kind === 'function' ? proxyOf(things[at] as Comment)
        : kind === 'promise' ? new Promise((done, failed) => waiting.set(at, { done, failed }))
        : way ? inside(things[at], way) : things[at]
    }
    return root[0]
  }

  const ticketOf = (fn: Function) => {
    const known = tickets.get(fn)
    if (known) return known
    const ticket = new Comment(String(++serial))
    functions.set(serial, new WeakRef(fn))
    tickets.set(fn, ticket)
    held.set(ticket, fn)
    gone.register(fn, serial)
    return ticket
  }

  const proxyOf = (ticket: Comment) => {
    const known = proxies.get(ticket)
    if (known) return known
    const proxy = (...args: unknown[]) => {
      const outer = reply
      reply = null
      say({ act: 'call', at: Number(ticket.data), parcel: parcelOf(args) })
      const answer = reply as Message | null
      const things = carried
      carried = []
      reply = outer
      // A detail that cannot be copied arrives as null, and nobody answers it.
      if (!answer || !('parcel' in answer)) throw new TypeError('only plain data, functions and page elements can be passed here')
      const value = open(answer.parcel, things)
      if (answer.act === 'fault') throw faultOf(value)
      return value
    }
    proxies.set(ticket, proxy)
    return proxy
  }

  const promised = (promise: Promise<unknown>) => {
    const at = ++promises
    const settle = (kept: boolean) => (value: unknown) => {
      try { say({ act: 'settle', at, kept, parcel: parcelOf(kept ? value : wordsOf(value)) }) }
      catch (fault) { say({ act: 'settle', at, kept: false, parcel: parcelOf(wordsOf(fault)) }) }
    }
    promise.then(settle(true), settle(false))
    return at
  }

  function hear(event: Event): void {
    // Things come ahead of the message that counts them.
    if (event instanceof DragEvent) { carried.push(event.dataTransfer?.files[0] ?? null); return }
    if (event instanceof MouseEvent) { carried.push(event.relatedTarget); return }
    if (event instanceof FocusEvent) {
      const bundle = event.relatedTarget as Element | null
      carried.push(...bundle?.childNodes ?? [])
      // Together they would hold each other's functions.
      bundle?.replaceChildren()
      return
    }
    const message = (event as CustomEvent).detail as Message | null
    if (!message) { carried = []; return }
    if (message.act === 'reply' || message.act === 'fault') { reply = message; return }
    const things = carried
    carried = []
    if (message.act === 'offer') return offered(message.name, open(message.parcel, things))
    if (message.act === 'settle') {
      const call = waiting.get(message.at)
      waiting.delete(message.at)
      const value = open(message.parcel, things)
      if (message.kept) call?.done(value)
      else call?.failed(faultOf(value))
      return
    }
    let answer: Message
    try { answer = { act: 'reply', parcel: parcelOf(functions.get(message.at)!.deref()!(...open(message.parcel, things))) } }
    catch (fault) { answer = { act: 'fault', parcel: parcelOf(wordsOf(fault)) } }
    say(answer)
  }

  return { offer: (name, value) => say({ act: 'offer', name, parcel: parcelOf(value) }) }
}

/** An event names no node in a shadow tree, only the tree's host. So the way from there goes along. */
function wayInto(node: Node): [outer: Node, way: number[][] | undefined] {
  const way: number[][] = []
  let outer = node
  for (let root = outer.getRootNode(); root instanceof ShadowRoot; root = outer.getRootNode()) {
    const steps: number[] = []
    for (let at = outer; at !== root; at = at.parentNode!) steps.unshift([...at.parentNode!.childNodes].indexOf(at as ChildNode))
    way.unshift(steps)
    outer = root.host
  }
  return [outer, way.length ? way : undefined]
}
const inside = (outer: unknown, way: number[][]): Node | null | undefined =>
  way.reduce<Node | null | undefined>((host, steps) => steps.reduce<Node | null | undefined>((node, at) => node?.childNodes[at], (host as Element | null)?.shadowRoot), outer as Node)

/** The other side writes the paths: one that led out of the value would reach this world's own prototypes. */
function own(holder: any, key: string): unknown {
  if (!Object.hasOwn(holder, key)) throw new TypeError('a path that is not in the value')
  return holder[key]
}

interface Words { name: string; message: string; stack: string }

function wordsOf(fault: any): Words {
  return { name: String(fault?.name ?? 'Error'), message: String(fault?.message ?? fault), stack: String(fault?.stack ?? '') }
}

function faultOf({ name, message, stack }: Words): Error {
  const fault = new (FAULTS[name] ?? Error)(message)
  if (stack) fault.stack = stack
  return fault
}

// The main process's end inside a page: a world of its own beside the page's scripts, with the one binding that
// reaches out. It hands the page script its port, keeps the page where it is, and tells what happens to it.
import type { Hooks, Plain, Port } from '../../../common/port'
import { inPieces, joining } from '../pieces'
import { pack, unpack } from '../plain'
import { followBar } from './bar'
import { followDrops } from './drops'
import { followFocus } from './focus'
import { holdKeys } from './keys'
import { refuse } from './refusals'
import { followPace } from './pace'
import { followScheme } from './scheme'
import { joinWire, type Wire } from './wire'

/** What the layer hands this script; the text around it declares it. */
declare const setup: {
  script: (port: Port) => void
  given: string             // packed
  binding: string           // the name of the function that reaches the main process
  wire: [string, string]    // the ends of the wire to the page's own world
  depth: number             // how many pages stand around this one
  pieces: boolean           // whether long messages go in pieces
  bar: boolean              // whether the page draws the bar of a window that can be moved
}

let depth = 0
for (let at: Window = window; at !== at.parent; at = at.parent) depth++

refuse()
// A frame inside the page is refused the same things and is handed nothing.
if (depth === setup.depth) open()

interface Joined { wire: Wire | null; offers: [string, object][]; hooks: Hooks }

function open(): void {
  const out = (window as any)[setup.binding] as (text: string) => void
  const sign = (name: string, ...args: unknown[]) => out(pack(['sign', name, ...args]))
  let arrived = () => {}
  const send = inPieces(text => {
    out(text)
    return new Promise<void>(done => { arrived = done })
  })
  /** Packs a message, which fails where it cannot be copied, and answers what sends it. */
  const packed = (...message: unknown[]) => {
    const apart: Uint8Array[] = []
    const text = pack(message, setup.pieces ? apart : undefined)
    return () => setup.pieces ? send({ text, apart }) : out(text)
  }
  const join = joining()

  const asked = new Map<number, { done(value: Plain): void; failed(fault: Error): void }>()
  const hearing = new Map<string, ((...args: Plain[]) => void)[]>()
  let serial = 0
  const ask = (...question: unknown[]) => new Promise<Plain>((done, failed) => {
    const id = ++serial
    const go = packed('ask', id, ...question)
    asked.set(id, { done, failed })
    go()
  })

  /** Whether the pointer is over this page. Chromium does not always tell a page that it has gone to another. */
  let pointed = false
  let dropped: File[] = []
  const held = holdKeys(combination => sign('key', combination))
  const filePath = followDrops(async files => {
    dropped = files
    return await ask('paths', files.length) as string[]
  })
  const worlds = new Map<string, Joined>()

  // A page that stands still within an add-on's script is handed its messages all the same. Where that script is ended, every
  // promise that was to go on after it is lost. So what goes on with a message beside such a script has a turn of its own.
  const turns = new MessageChannel()
  const due: (() => void)[] = []
  turns.port1.onmessage = () => due.shift()!()
  const inOwnTurn = (go: () => void) => {
    if (!worlds.size) return go()
    due.push(go)
    turns.port2.postMessage(null)
  }

  // The main process calls these two by name.
  Object.assign(window, {
    take(piece: string | Uint8Array) {
      const whole = join(piece)
      if (whole === null) return
      const [act, ...rest] = unpack(whole.text, whole.apart) as [string, ...any[]]
      if (act === 'more') arrived()
      else if (act === 'send') inOwnTurn(() => hand(rest[0], rest.slice(1)))
      else if (act === 'hold') held(rest[0])
      else if (act === 'left') {
        pointed = false
        document.documentElement?.dispatchEvent(new PointerEvent('pointerleave'))
      }
      else if (act === 'world') meet(rest[0], rest[1])
      else if (act === 'rest') worldOf(rest[0]).hooks.rest()
      else if (act === 'answer') inOwnTurn(() => {
        const call = asked.get(rest[0])
        asked.delete(rest[0])
        if (rest[1]) call?.done(rest[2])
        // Its stack would name lines of this script only, and stand in an add-on's log.
        else call?.failed(Object.assign(new Error(rest[2]), { stack: `Error: ${rest[2]}` }))
      })
    },
    droppedFile: (at: number) => dropped[at],
  })

  const page = joinWire(setup.wire[0], setup.wire[1], () => {})
  const port: Port = {
    given: unpack(setup.given),
    ask: (kind, ...args) => ask('door', kind, ...args),
    tell: (kind, ...args) => packed('tell', kind, ...args)(),
    hear(kind, fn) {
      hearing.set(kind, [...hearing.get(kind) ?? [], fn])
      for (const args of early.get(kind)?.splice(0) ?? []) fn(...args)
    },
    filePath,
    offer: (name, members) => page.offer(name, members),
    join(world, name, members) {
      const joined = worldOf(world)
      if (joined.wire) joined.wire.offer(name, members)
      else joined.offers.push([name, members])
      return { call: (hook, args, box) => joined.hooks.call(hook, args, box), rest: () => joined.hooks.rest(), wake: () => joined.hooks.wake() }
    },
  }

  // What arrives while the page is still loading waits for the script that is going to hear it.
  const early = new Map<string, Plain[][]>()
  let loading = true
  function hand(kind: string, args: Plain[]): void {
    const fns = hearing.get(kind)
    if (fns) for (const fn of fns) fn(...args)
    else if (loading) early.set(kind, [...early.get(kind) ?? [], args])
  }

  // A world is joined by name, whether it stands already or comes later.
  function worldOf(name: string): Joined {
    const known = worlds.get(name)
    if (known) return known
    const made: Joined = { wire: null, offers: [], hooks: { call: () => ({ ok: false, value: undefined }), rest() {}, wake() {} } }
    worlds.set(name, made)
    return made
  }
  function meet(name: string, [here, there]: [string, string]): void {
    const joined = worldOf(name)
    joined.wire = joinWire(here, there, (offered, hooks) => offered === 'world' ? joined.hooks = hooks : sign('bothers', name, offered))
    for (const [offered, members] of joined.offers.splice(0)) joined.wire.offer(offered, members)
  }

  followPace(() => { if (worlds.size) sign('slow') })
  followFocus((taken, tabbed) => sign('keys', taken, tabbed ?? false), () => sign('tab'))
  window.addEventListener('pointermove', event => {
    if (pointed || !event.isTrusted) return
    pointed = true
    sign('pointer')
  }, true)
  window.addEventListener('mouseup', event => { if (event.isTrusted) sign('released', event.button) }, true)
  window.addEventListener('load', () => {
    loading = false
    early.clear()
    sign('loaded')
  })
  // The second frame begins once the first has been drawn. An author who saw a page before its script has run would press in vain.
  const ran = new Promise<unknown>(done => {
    if (document.readyState !== 'loading') done(null)
    document.addEventListener('load', event => { if (event.target instanceof HTMLScriptElement) done(event) }, true)
    document.addEventListener('DOMContentLoaded', done)
  })
  requestAnimationFrame(() => requestAnimationFrame(() => void ran.then(() => sign('painted'))))
  followScheme(scheme => sign('scheme', scheme))
  if (setup.bar) followBar((...press) => sign('bar', ...press))
  document.addEventListener('readystatechange', () => document.documentElement?.setAttribute('spellcheck', 'false'), { once: true })

  setup.script(port)
}

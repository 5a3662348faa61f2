// The process of one add-on's code that needs no window. It loads the add-on's `worker.js`, answers the program's calls by
// the functions that were laid there, and reaches the disk and the network only by asking the program.
import { randomUUID } from 'node:crypto'
import { format } from 'node:util'
import { isItemName } from '../common/addons'
import { carried } from '../common/plaindata'
import type { Plain } from '../common/port'
import { messageOf } from '../common/records'
import { isRow, type Row } from '../common/row'
import { closeFence } from '../worker/fence'
import { consoleMore } from './console'
import { asBytes, bufferOf, fetching } from './fetching'
import { loader } from './loading'
import { uncopied } from './offering'
import { fitting, paced } from './pace'

type Fn = (...args: any[]) => unknown
const { post, onMessage, onFault, compile } = closeFence()
const inTurn = paced()
const fits = fitting()
const soon = setImmediate
const say = (message: object): void => post(carried(message).copy as Plain)

// Calls out: the program answers each by its number.
const replies = new Map<number, { done(value: unknown): void; failed(fault: Error): void }>()
let asked = 0
const send = (act: string, args: unknown[]): Promise<any> => new Promise((done, failed) => {
  const id = ++asked
  replies.set(id, { done, failed })
  post({ kind: 'ask', id, act, args } as Plain)
})
const ask = (act: string, ...given: unknown[]): Promise<any> => new Promise((done, failed) => {
  const { copy, size } = carried(given)
  const go = () => { fits(size, () => send(act, copy)).then(done, failed) }
  // What is laid while the file loads has to be asked before the program hears that it has loaded.
  if (loading && size < MOST_LINE) go()
  else inTurn(go, size)
})

/** The log keeps no more of a line than this. */
const MOST_LINE = 5000
const line = (level: string) => (...parts: unknown[]) => {
  const text = format(...parts).slice(0, MOST_LINE)
  inTurn(() => say({ kind: 'log', level, text }))
}
const log = Object.freeze({ debug: line('debug'), info: line('info'), warn: line('warn'), error: line('error') })

/** What the add-on laid, by the kind of call that reaches it. */
const laid = { call: new Map<string, Fn>(), check: new Map<string, Fn>(), provide: new Map<string, Fn>(), export: new Map<string, Row>(), format: new Map<string, Row>(), import: new Map<string, Row>() }
type Kind = keyof typeof laid

/** A description as it can cross: what is called here is only said to be there. */
const crossing = (description: unknown, called: string): unknown => isRow(description)
  ? Object.fromEntries(Object.entries(description).map(([key, value]) => [key, key === called ? typeof value === 'function' : typeof value === 'function' ? null : value]))
  : description

/** Holds something before the program is asked, so that it stands at the first call; a refusal puts back what was there. */
async function hold<T>(table: Map<string, T>, name: unknown, thing: T | null, asking: () => Promise<unknown>): Promise<void> {
  if (thing === null || typeof name !== 'string') return void await asking()
  const before = table.get(name)
  table.set(name, thing)
  try {
    await asking()
  } catch (fault) {
    if (table.get(name) === thing) {
      if (before === undefined) table.delete(name)
      else table.set(name, before)
    }
    throw fault
  }
}

/** A format is held only once the program has laid it, and as it was then. */
async function layFormat(act: string, table: Map<string, Row>, description: unknown, key: string, called: string): Promise<void> {
  const held = isRow(description) ? { ...description } : {}
  await ask(act, crossing(description, called))
  table.set(String(held[key]), held)
}

function serve(name: unknown, fn: unknown): () => void {
  if (typeof name !== 'string' || !isItemName(name)) throw new TypeError(`addon.serve() wants a name of a-z, 0-9 and "-", 2 to 64 characters, not ${JSON.stringify(name)}`)
  if (typeof fn !== 'function') throw new TypeError(`addon.serve("${name}") wants the function that answers`)
  laid.call.set(name, fn as Fn)
  return () => { if (laid.call.get(name) === fn) laid.call.delete(name) }
}

async function provide(name: unknown, fn: unknown): Promise<() => void> {
  if (typeof fn !== 'function') throw new TypeError('addon.provide() wants the function that answers, of one query')
  await hold(laid.provide, name, fn as Fn, () => ask('provideAdd', name))
  return () => {
    if (laid.provide.get(name as string) !== fn) return
    laid.provide.delete(name as string)
    ask('provideRemove', name).catch(() => {})
  }
}

async function use(id: unknown): Promise<object | null> {
  const offer = await ask('use', id)
  return offer && Object.freeze({
    version: offer.version,
    async call(name: unknown, query: unknown) {
      const why = uncopied(query)
      if (why) throw new TypeError(`use(): the query is not plain data: ${why}`)
      return ask('useCall', id, name, query)
    },
  })
}

const { read, write, net, hearProgress } = fetching(ask, randomUUID)

const asks = (act: string) => (...args: unknown[]) => ask(act, ...args)
const addon = Object.freeze({
  serve, provide, use, log,
  files: Object.freeze({ read, write, list: asks('filesList'), remove: asks('filesRemove') }),
  net: Object.freeze(net),
  writing: Object.freeze({
    checks: Object.freeze({
      add: (description: unknown) => {
        const { id, check } = isRow(description) ? description : {} as Row
        return hold(laid.check, id, typeof check === 'function' ? check as Fn : null, () => ask('checksAdd', crossing(description, 'check')))
      },
    }),
    exports: Object.freeze({
      element: (kind: unknown, writers: unknown) => hold(laid.export, kind, isRow(writers) ? { ...writers } : null, () =>
        ask('exportsAdd', typeof kind === 'string' ? kind : null, isRow(writers) ? Object.fromEntries(Object.entries(writers).map(([name, writer]) => [name, typeof writer === 'function'])) : null)),
      format: (description: unknown) => layFormat('formatsAdd', laid.format, description, 'id', 'write'),
    }),
    imports: Object.freeze({ format: (description: unknown) => layFormat('importsAdd', laid.import, description, 'ext', 'read') }),
  }),
})

/** Every element of an export on its own: one that fails costs the others nothing. */
const exportAll = (wanted: string) => (elements: { kind: string; data: unknown }[]) => Promise.all(elements.map(async ({ kind, data }) => {
  const writers = laid.export.get(kind)
  if (typeof writers?.[wanted] !== 'function') return { error: `no ${wanted} for "${kind}" was laid` }
  try {
    const piece = await (writers as Record<string, Fn>)[wanted](data)
    return typeof piece === 'string' ? { piece } : { error: `${wanted}() answered no string` }
  } catch (fault) {
    return { error: messageOf(fault) }
  }
}))

/** The function that answers a call, or why there is none. */
function answering(kind: Kind, name: string): Fn | string {
  if (kind === 'export') return exportAll(name)
  if (kind === 'provide') return laid.provide.get(name) ?? (() => null)
  if (kind === 'format') return formatted(laid.format.get(name), 'write') ?? `worker.js lays no format "${name}"`
  if (kind === 'import') return formatted(laid.import.get(name), 'read') ?? `worker.js lays no import ".${name}"`
  if (kind === 'check') return laid.check.get(name) ?? `worker.js lays no check "${name}"`
  return laid.call.get(name) ?? `worker.call(): nothing in worker.js serves "${name}"`
}
const formatted = (held: Row | undefined, called: string): Fn | undefined => held && (what => (held as Record<string, Fn>)[called](bufferOf(what)))

/** Why `worker.js` did not load; null once it has. */
let broken: string | null = 'it was not started'
let loading = false

/** The long lists that come item by item in front of the call they belong to. */
const lists = new Map<unknown, Record<string, unknown[]>>()
function hearItem({ id, key, item }: Row): void {
  if (!lists.has(id)) lists.set(id, {})
  const own = lists.get(id)!
  ;(own[key as string] ??= []).push(item)
}

async function answer(kind: Kind, { id, name, args: given }: Row): Promise<void> {
  const args = Array.isArray(given) ? given : []
  if (lists.has(id)) args[0] = { ...args[0], ...lists.get(id) }
  lists.delete(id)
  const failed = (error: string) => say({ kind: 'answer', id, error: error.slice(0, MOST_LINE) })
  if (broken !== null) return failed(`worker.call(): worker.js did not load: ${broken}`)
  // The program's answer to what was laid may have come together with this call, and whoever waits for it goes on first.
  await new Promise<void>(go => { soon(go) })
  const fn = answering(kind, name as string)
  if (typeof fn === 'string') return failed(fn)
  say({ kind: 'begun', id })
  let value: unknown
  try {
    value = await fn(...args)
  } catch (fault) {
    return failed(messageOf(fault))
  }
  const what = kind === 'provide' ? `provide("${name}") answered what cannot be copied` : `worker.call(): the answer of "${name}" cannot be copied`
  const why = kind === 'provide' ? uncopied(value) : null
  if (why) return failed(`${what}: ${why}`)
  try {
    say({ kind: 'answer', id, value: kind === 'format' ? asBytes(value) : value })
  } catch (fault) {
    failed(`${what}: ${messageOf(fault)}`)
  }
}

function start({ root, entry, origin }: Row): void {
  nameOnly(String(origin))
  loading = true
  try {
    loader(String(root), String(origin), addon, compile)(String(entry))
    broken = null
  } catch (fault) {
    broken = messageOf(fault)
    log.error(`worker.js did not load: ${(fault as Error)?.stack ?? broken}`)
  }
  loading = false
  say({ kind: 'started' })
}

/** A stack trace names the add-on's own files, and no folder of the author's. */
function nameOnly(origin: string): void {
  const written = (fault: Error, sites: NodeJS.CallSite[]) => {
    let text = `${fault}`
    for (const site of sites) if (site.getFileName()?.startsWith(origin)) text += `\n    at ${site}`
    return text
  }
  Object.defineProperty(Error, 'prepareStackTrace', { value: written, writable: false, configurable: false })
  Object.defineProperty(globalThis, 'Error', { value: Error, writable: false, configurable: false })
}

// The runtime's own carries the streams of this process. Code that was written for any console has to load with this one.
Object.defineProperty(globalThis, 'console', { value: Object.freeze({ ...log, log: log.info, ...consoleMore(log) }), writable: false, configurable: false })

onFault(fault => log.error((fault as Error)?.stack ?? fault))

onMessage(message => {
  if (!isRow(message)) return
  if (message.kind === 'start') start(message)
  else if (message.kind === 'reply') {
    const waiting = replies.get(message.id as number)
    replies.delete(message.id as number)
    if ('error' in message) waiting?.failed(new Error(String(message.error)))
    else waiting?.done(message.value)
  } else if (message.kind === 'tell') {
    if (message.channel === 'progress') hearProgress(message.payload as Parameters<typeof hearProgress>[0])
  } else if (message.kind === 'item') hearItem(message)
  else if (Object.hasOwn(laid, String(message.kind))) void answer(message.kind as Kind, message)
})

import type { Hooks as World, Plain, Port } from '../../common/port'
import { recordEdits } from '../../common/addonedits'
import { carried } from '../../common/plaindata'
import { messageOf } from '../../common/records'
import { isRow, type Row } from '../../common/row'
import { sparing } from '../../common/sparing'

// The scripts of add-ons that run beside the text, each in a world of its own: it shares the page's document and sees nothing
// of the program but `host`. What the program shows of it the main process holds; every function stays there, as a hook, and
// is called from here at once.

type Fn = (...args: any[]) => unknown
type Hooks = Map<string, Fn>
interface Running { hooks: Hooks; defining: Set<Promise<unknown>> | null }

/** Each row's call, the form it wants, and what its hooks begin with. */
const ROWS = {
  context: ['{ on, id, label, icon, run }', 'context'],
  menu: ['{ menu, id, label, icon, run }', 'menu'],
  tools: ['{ id, label, icon, group, run }', 'tool'],
  inserts: ['{ id, label, icon, also, run }', 'insert'],
} as const

/** What can cross to the main process: a function is described as nothing. */
const bare = (given: Row): Row => Object.fromEntries(Object.entries(given).map(([key, value]) => [key, typeof value === 'function' ? null : value]))
const isFn = (value: unknown): value is Fn => typeof value === 'function'
const stackOf = (fault: unknown): string => fault instanceof Error ? String(fault.stack) : ''
/** The most refusals remembered. Their scripts hand them on at once or never. */
const MOST_REFUSED = 100
/** How many questions and lines go to the program within a second, and how long a line is: their way is that of the author's words, too. */
const MOST_ASKS = 1000
const MOST_LINES = 500
const MOST_LINE = 5000
/** The hooks that the author calls with a press. */
const PRESSED = /^(?:key|notice):|:(?:run|click)$/
/** An add-on whose field the author closed opens none for so long, in ms, unless they press something of its: it would take the next keys, too. */
const REST_MS = 30_000
/** How long a function may take that is asked while a menu opens or the bar is read, in ms. One that does not keep to it is asked no more. */
const MOST_ASKED = 1000
const isPromise = (value: unknown): value is Promise<unknown> => value instanceof Promise

/** Strips a row of its functions, which go into `hooks`; answers what can cross. */
function stripped(call: string, row: Row, key: string, hooks: Hooks, list = false): Row {
  const { run, when, checked, active, items, ...rest } = row
  const said = bare(rest)
  const wrong = (why: string) => new TypeError(`${call}${why}`)
  if (active !== undefined) said.active = isFn(active) ? 'ask' : active
  if (isFn(active)) hooks.set(`${key}:active`, active)
  if (when !== undefined && !isFn(when)) throw wrong(': when is a function of the context the menu opened over')
  if (checked !== undefined && typeof checked !== 'boolean' && !isFn(checked)) throw wrong(': checked is true, false or a function of the context the menu opened over')
  if (list && run !== undefined) throw wrong(': an entry with items has no run of its own, each item has one')
  if (!list && !isFn(run)) throw wrong(' wants run, the function the entry calls')
  if (isFn(run)) hooks.set(`${key}:run`, run)
  if (when) {
    hooks.set(`${key}:when`, when)
    said.when = true
  }
  if (checked !== undefined) said.checked = isFn(checked) ? 'ask' : checked
  if (isFn(checked)) hooks.set(`${key}:checked`, checked)
  if (items !== undefined) said.items = Array.isArray(items) ? items.map((item: unknown) => isRow(item) ? stripped(call, item, `${key}/${item.id}`, hooks) : item) : null
  return said
}

/** The `editor` family of the bridge, as far as it is answered in the page. */
export function editorWorlds(port: Port) {
  const editors = new Map<string, Running>()
  const worlds = new Map<string, World>()
  /** Functions that failed when they were asked. They are asked again once their add-on lays them anew. */
  const silenced = new WeakSet<Fn>()
  /** Those that took too long once: that may have been the machine's doing. */
  const slow = new WeakSet<Fn>()
  /**
   * What members of `host` refused with, by the errors' stacks: an error that went through a script comes back as another
   * with the same words.
   */
  const refused = new Set<string>()
  const heard = { fault: [] as Fn[], kind: [] as Fn[], gone: [] as Fn[], ended: [] as Fn[] }
  let askAtCaret: Fn | null = null
  let fields = 0
  const closed = new Map<string, number>()
  /** The add-ons that are at what the author pressed. To pass over a question then is an answer, and one more may come. */
  const pressed = new Set<string>()

  const lines = sparing(MOST_LINES)
  const asks = new Map<string, () => boolean>()
  const ask = async (name: string, what: string, ...args: unknown[]): Promise<any> => {
    if (!asks.has(name)) asks.set(name, sparing(MOST_ASKS))
    if (!asks.get(name)!()) throw new Error(`editor.js asks for more than ${MOST_ASKS} things in a second`)
    return port.ask('world.ask', name, what, ...carried(args).copy as Plain[])
  }
  const log = (name: string, level: unknown, text: unknown): void => {
    if (lines()) port.tell('world.log', name, String(level), String(text).slice(0, MOST_LINE))
  }

  /** What a script threw itself while a member of `host` ran its function. */
  const thrown = new WeakSet<object>()

  function refuse(error: object): never {
    if (thrown.has(error)) throw error
    const stack = stackOf(error)
    refused.delete(stack)
    refused.add(stack)
    if (refused.size > MOST_REFUSED) refused.delete(refused.values().next().value!)
    throw error
  }

  /** The members of `host`, with what they refuse remembered. */
  const refusing = (members: object): object => Object.fromEntries(Object.entries(members).map(([key, member]) => [key, !isFn(member) ? refusing(member) : (...args: unknown[]) => {
    const answer = member(...args)
    return isPromise(answer) ? answer.catch(refuse) : answer
  }]))

  function drop(name: string): void {
    closed.delete(name)
    if (!editors.delete(name)) return
    worlds.get(name)?.rest()
    for (const fn of heard.gone) fn(name)
  }

  /** A function that throws is its add-on's fault and never the text's: the add-on is switched off. */
  function fault(name: string, error: unknown): void {
    drop(name)
    void port.ask('world.fault', name, error instanceof Error ? error.stack ?? error.message : String(error))
    for (const fn of heard.fault) fn(name)
  }

  function call(name: string, hook: string, ...args: unknown[]): unknown {
    const fn = editors.get(name)?.hooks.get(hook)
    if (!fn) return undefined
    const press = PRESSED.test(hook)
    if (press) closed.delete(name)
    try {
      const answer = fn(...args)
      if (!isPromise(answer)) return answer
      if (press) pressed.add(name)
      return answer.catch(error => {
        if (!refused.has(stackOf(error))) return fault(name, error)
        log(name, 'warn', `${hook} ended in a refusal: ${messageOf(error)}`)
      }).finally(() => { if (press) pressed.delete(name) })
    } catch (error) {
      return fault(name, error)
    }
  }

  /** Asks a function while a menu opens, the bar is read or a search sieves: nobody can wait for it, and it may fail. */
  function asked(name: string, hook: string, ...args: unknown[]): { ok: true; value: boolean } | { ok: false } {
    const [of] = hook.split(':')
    const fn = editors.get(name)?.hooks.get(hook)
    const lost = (): { ok: false } => {
      if (of === 'finds') port.tell('world.filterFailed', name, hook.split(':')[1])
      return { ok: false }
    }
    if (!fn || silenced.has(fn)) return lost()
    const began = performance.now()
    try {
      const answer = fn(...args)
      if (performance.now() - began > MOST_ASKED) {
        if (slow.has(fn)) {
          silenced.add(fn)
          throw new Error(`it took more than ${MOST_ASKED} ms again`)
        }
        slow.add(fn)
      }
      if (!isPromise(answer)) return { ok: true, value: Boolean(answer) }
      answer.catch(() => {})
      throw new Error(`it answered a promise, and it is asked ${of === 'tool' ? 'as the bar is read' : of === 'finds' ? 'for each run while the search sieves' : 'while the menu opens'}`)
    } catch (error) {
      const left = of === 'tool' ? 'its tool stands unpressed until it is laid anew' : of === 'finds' ? 'its filter is switched off until it is laid anew' : 'its entry is not shown'
      log(name, 'warn', `${hook} threw, so ${left}: ${messageOf(error)}`)
      if (of === 'tool' || of === 'finds') silenced.add(fn)
      return lost()
    }
  }

  /** Lays hooks in place of those that begin alike, where the add-on still runs. */
  function lay(name: string, hooks: Hooks, before: (hook: string) => boolean = () => false): void {
    const standing = editors.get(name)?.hooks
    if (!standing) return
    for (const hook of [...standing.keys()]) if (before(hook)) standing.delete(hook)
    for (const [hook, fn] of hooks) {
      standing.set(hook, fn)
      silenced.delete(fn)
    }
  }

  function rows(name: string, point: keyof typeof ROWS) {
    const [form, prefix] = ROWS[point]
    const said = `host.${point}.add()`
    return async (given: unknown): Promise<void> => {
      if (!isRow(given)) throw new TypeError(`${said} wants an entry: ${form}`)
      const hooks: Hooks = new Map()
      const key = `${prefix}:${given.id}`
      await ask(name, point, stripped(said, given, key, hooks, given.items !== undefined))
      const run = hooks.get(`${key}:run`)
      if (point === 'menu' && given.key !== undefined && run) hooks.set(`key:${given.id}`, () => run({ menu: given.menu }))
      lay(name, hooks, hook => hook.startsWith(`${key}:`) || hook.startsWith(`${key}/`))
    }
  }

  async function define(name: string, kind: unknown, spec: unknown): Promise<void> {
    const wants = (what: string) => new TypeError(`host.elements.define()${what}`)
    if (!isRow(spec)) throw wants(' wants the name of a kind and the kind: { stand, data, draw, text, click }')
    const { draw, text, click, ...shape } = spec
    if (!isFn(draw)) throw wants(' wants draw, the function that draws an element into its box')
    if (!isFn(text)) throw wants(' wants text, the function that names an element in words')
    if (click !== undefined && !isFn(click)) throw wants(': click is a function of the element clicked')
    const hooks = editors.get(name)?.hooks
    if (!hooks) return
    const key = `element:${kind}`
    if (hooks.has(`${key}:draw`)) throw new Error(`host.elements.define(): "${kind}" is defined already`)
    hooks.set(`${key}:draw`, draw)
    try {
      const form = await ask(name, 'element', kind, bare(shape))
      if (editors.get(name)?.hooks !== hooks) return
      hooks.set(`${key}:text`, data => {
        const said = text(data)
        if (typeof said !== 'string') throw new TypeError(`host.elements.define(): text() of "${kind}" answered no string`)
        return said
      })
      if (click) hooks.set(`${key}:click`, click)
      for (const fn of heard.kind) fn(name, kind, { ...form, click: click !== undefined })
    } catch (error) {
      for (const hook of ['draw', 'text', 'click']) hooks.delete(`${key}:${hook}`)
      throw error
    }
  }

  async function askField(name: string, field: unknown = {}): Promise<unknown> {
    const { preview, ...more } = isRow(field) ? field : {} as Row
    const hooks = editors.get(name)?.hooks
    const shown = await ask(name, 'field', isRow(field) ? { ...bare(more), ...preview === undefined ? {} : { preview: isFn(preview) } } : null)
    if (!hooks || editors.get(name)?.hooks !== hooks) return null
    let warned = false
    let calls = 0
    const failed = (box: unknown, call: number) => (error: unknown) => {
      // What a later call has drawn stays.
      if (call === calls && box instanceof Element) box.replaceChildren()
      if (!warned) log(name, 'warn', `ask(): preview threw, so it stands empty: ${messageOf(error)}`)
      warned = true
    }
    const draw = isFn(preview) ? (value: unknown, box: unknown) => {
      const lost = failed(box, ++calls)
      try {
        const answer = preview(value, box)
        if (isPromise(answer)) answer.catch(lost)
      } catch (error) {
        lost(error)
      }
    } : null
    try {
      if (!askAtCaret) throw new Error('ask(): this window has no caret to ask at')
      if (performance.now() - (closed.get(name) ?? -Infinity) < REST_MS) throw new Error('ask(): the author has just closed one')
      const mine = ++fields
      const said = await askAtCaret(name, shown, draw)
      // One that gave way to another field was closed by that.
      if (said === null && mine === fields && !pressed.delete(name)) closed.set(name, performance.now())
      return said
    } catch (error) {
      // The main process has written down only what it refused itself.
      log(name, 'error', messageOf(error))
      throw error
    }
  }

  /** All that a script sees of the program. Its functions act for this add-on, whatever they are handed. */
  const hostOf = (name: string) => ({
    register: (hook: unknown, fn: unknown) => { if (typeof hook === 'string' && isFn(fn)) lay(name, new Map([[hook, fn]])) },
    log: (level: unknown, text: unknown) => log(name, level, text),
    keys: {
      async add(shortcut: unknown): Promise<void> {
        const { run, ...described } = isRow(shortcut) ? shortcut : {} as Row
        if (!isFn(run)) throw new TypeError('host.keys.add() wants run, the function the shortcut calls')
        await ask(name, 'keys', bare(described))
        lay(name, new Map([[`key:${described.id}`, () => run()]]))
      },
    },
    async notify(notice: unknown): Promise<void> {
      const { action, ...line } = isRow(notice) ? notice : {} as Row
      const run = isRow(action) ? action.run : undefined
      if (action !== undefined && !isFn(run)) throw new TypeError('host.notify() wants action.run, the function its button calls')
      const { run: _run, ...button } = isRow(action) ? action : {} as Row
      await ask(name, 'notify', isRow(notice) ? { ...bare(line), ...action === undefined ? {} : { action: bare(button) } } : null)
      lay(name, new Map(isFn(run) ? [['notice:', () => run()]] : []), hook => hook === 'notice:')
    },
    context: { add: rows(name, 'context') }, menu: { add: rows(name, 'menu') }, tools: { add: rows(name, 'tools') }, inserts: { add: rows(name, 'inserts') },
    elements: {
      define(kind: unknown, spec: unknown): Promise<void> {
        const defined = define(name, kind, spec)
        editors.get(name)?.defining?.add(defined.catch(() => {}))
        return defined
      },
    },
    finds: {
      async filter(filter: unknown): Promise<void> {
        const { match, ...described } = isRow(filter) ? filter : {} as Row
        const laid = await ask(name, 'finds', isRow(filter) ? { ...bare(described), match: isFn(match) } : null)
        if (laid && isFn(match)) lay(name, new Map([[`finds:${described.id}:match`, match]]))
      },
    },
    async edit(write: unknown): Promise<void> {
      const changes = await recordEdits('host.edit()', isFn(write) ? async (recorder: unknown) => {
        try {
          await write(recorder)
        } catch (error) {
          thrown.add(error as object)
          throw error
        }
      } : write)
      await ask(name, 'edit', changes)
    },
    ask: (field?: unknown) => askField(name, field),
  })

  async function load(name: string): Promise<boolean> {
    if (!await ask(name, 'brings')) return false
    drop(name)
    const running: Running = { hooks: new Map(), defining: new Set() }
    editors.set(name, running)
    if (!worlds.has(name)) worlds.set(name, port.join(name, 'host', refusing(hostOf(name))))
    worlds.get(name)!.wake()
    try {
      // It went between the two questions, as a file does that is being saved.
      if (!await ask(name, 'run')) {
        if (editors.get(name) === running) drop(name)
        return false
      }
    } catch (error) {
      if (editors.get(name) === running) fault(name, error)
      return false
    }
    await Promise.all(running.defining!)
    running.defining = null
    if (editors.get(name) === running) return true
    // It went while its script was on the way, and a world that is new then was not there to be told.
    worlds.get(name)!.rest()
    return false
  }

  const loads = new Map<string, Promise<unknown>>()
  /** One load after the other: two scripts of one add-on at once would both hear the author's keys. */
  function loadInTurn(name: string): Promise<boolean> {
    const mine = (loads.get(name) ?? Promise.resolve()).then(() => load(name))
    loads.set(name, mine.catch(() => {}))
    return mine
  }

  port.hear('world.pressed', name => void call(String(name), 'notice:'))
  port.hear('world.ended', name => {
    drop(String(name))
    for (const fn of heard.ended) fn()
  })

  return {
    running: () => [...editors.keys()],
    load: loadInTurn, drop, call, ask: asked,
    onFault: (fn: Fn) => { heard.fault.push(fn) },
    onKind: (fn: Fn) => { heard.kind.push(fn) },
    onGone: (fn: Fn) => { heard.gone.push(fn) },
    onEnded: (fn: Fn) => { heard.ended.push(fn) },
    shut: () => port.tell('world.shut'),
    onAsk: (fn: Fn) => { askAtCaret = fn },
  }
}

import { carried } from '../common/plaindata'
import type { Plain, Port } from '../common/port'
import { keeping } from './keeping'
import { layings } from './laying'
import { notifying } from './notifying'
import { offering, using } from './offering'
import { fitting, paced } from './pace'
import { hearing, type Road } from './road'
import { toText } from './saying'
import { views } from './views'
import { writing } from './writing'

// Runs beside every page of an add-on, before the page's own scripts, and gives it `addon`: all that its code sees of the
// program. No call names the add-on or its surface; the program knows both by the page.

/** Handed in by the desktop layer; see `Port`. */
declare const port: Port

type Kind = 'workspace' | 'panel' | 'dialog' | 'overlay'
/** `entry` is the one script the page runs, `data` what an overlay was laid with. */
const { kind, entry, lang, theme, data } = port.given as { kind: Kind; entry: string; lang: string; theme: Plain; data: Plain }

const inTurn = paced()
const fits = fitting()
const listeners = new Map<string, Set<{ fn: (...what: Plain[]) => void }>>()

/** A member that asks the program, by the name of the door that answers it. */
const ask = (door: string) => (...args: Plain[]): Promise<Plain> =>
  new Promise((done, failed) => {
    const { copy, size } = carried(args)
    inTurn(() => { fits(size, () => port.ask(`host.${door}`, ...copy)).then(done, failed) }, size)
  })

/** A function is held as often as it is given, and each time let go by itself. One that throws costs the others nothing. */
function listen(message: string, fn: (...what: Plain[]) => void): () => void {
  const one = { fn }
  const held = listeners.get(message) ?? new Set()
  if (!listeners.has(message)) port.hear(message, (...what) => { for (const { fn } of [...held]) sayFault(() => fn(...what)) })
  listeners.set(message, held.add(one))
  return () => { held.delete(one) }
}

/** When the author last pressed something elsewhere that this page laid; for a while it counts as a press in here. */
let pressedOutside = -Infinity
const PRESS_MS = 5000
const isPressing = () => navigator.userActivation.isActive || performance.now() - pressedOutside < PRESS_MS

const openDialog = ask('dialog')
/** What stands over the author's work comes only at the author's own hand. */
function dialog(description: Plain): Promise<Plain> {
  if (!isPressing()) throw new Error('addon.dialog() only opens while the author is pressing something — not on a timer and not on start')
  return openDialog(description)
}

/** The log keeps no more of a line than this. */
const MOST_LINE = 5000
const line = (level: string) => (...parts: unknown[]) => { inTurn(() => port.tell('host.log', level, parts.map(toText).join(' ').slice(0, MOST_LINE))) }
const log = { debug: line('debug'), info: line('info'), warn: line('warn'), error: line('error') }

/** Runs code of the add-on's that nobody waits for; where it fails, its log says so. */
async function sayFault(work: () => unknown): Promise<void> {
  try {
    await work()
  } catch (fault) {
    reportError(fault)
  }
}

/** Calls what the add-on laid for a press of the author's. */
function press(fn: ((...args: Plain[]) => unknown) | undefined, ...args: Plain[]): Promise<void> {
  pressedOutside = performance.now()
  return sayFault(() => fn?.(...args))
}

const road: Road = { ask, hear: port.hear, listen, press: (fn, ...args) => void press(fn, ...args), isPressing, log }
const on = (name: string, what: string) => hearing(road, name, `addon.on${name[0]!.toUpperCase()}${name.slice(1)}() wants a function of one ${what}`)

const shown = { lang, theme, log, views: views({ lang, theme, listen }) }
const asking = () => ({ ...keeping(road), use: using(ask), onLang: on('lang', 'language code'), onTheme: on('theme', 'theme') })

/** What only a surface in the working window has: a dialog veils the places into which this lays something. */
function working() {
  const { writing: rows, ...laying } = layings(road)
  return {
    overlay: ask('overlay'), dialog, provide: offering(ask, port.hear), notify: notifying(ask('notify'), port.hear, fn => void press(fn)),
    ...laying, writing: writing(road, rows),
  }
}

/** The members in the order in which `addon` holds them. */
const ORDER = ['lang', 'log', 'theme', 'workspace', 'overlay', 'dialog', 'views', 'store', 'files', 'net', 'worker', 'provide', 'use', 'keys', 'menu', 'notify',
  'onLang', 'settings', 'onSettings', 'onTheme', 'onFrame', 'writing', 'onButton', 'close']
const inOrder = (members: Record<string, unknown>) => Object.fromEntries(ORDER.filter(name => name in members).map(name => [name, members[name]]))

const MEMBERS: Record<Kind, () => object> = {
  workspace: () => inOrder({ ...shown, ...asking(), ...working(), workspace: ask('workspace'), onFrame: on('frame', 'id') }),
  panel: () => inOrder({ ...shown, ...asking(), ...working() }),
  dialog: () => inOrder({ ...shown, ...asking(), writing: writing(road, null), onButton: on('button', 'id'), close: ask('close') }),
  overlay: () => ({ lang, theme, views: shown.views, log, overlayData: data, close: ask('done') }),
}
port.offer('addon', MEMBERS[kind]())

// Escape ends a dialog, unless something in its form took the key first.
if (kind === 'dialog') {
  const close = ask('close')
  window.addEventListener('keydown', event => {
    if (event.key === 'Escape' && event.isTrusted && !event.defaultPrevented && !event.isComposing) void close(null)
  })
}

// Only here is it seen whether the author pressed into the page, or the page took the keyboard by itself.
let pressed = -Infinity
window.addEventListener('pointerdown', event => { if (event.isTrusted) pressed = performance.now() }, true)
window.addEventListener('focus', event => { if (event.target === window && performance.now() - pressed > 1000) port.tell('host.grabbed') }, true)

window.addEventListener('error', event => {
  if (event.target instanceof HTMLScriptElement) console.error(`this addon has no ${entry} at the root of its folder, so its surface stays empty`)
}, true)

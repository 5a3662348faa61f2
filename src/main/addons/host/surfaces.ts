import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { derive, themeOf, type Mode, type Tokens } from '../../../common/colours'
import type { Plain } from '../../../common/port'
import { sparing } from '../../../common/sparing'
import { zoomFactor } from '../../../common/zoom'
import { HOME } from '../../place'
import * as settings from '../../settings'
import type { Frame, Off, Page, Rect, Window } from '../../shell/contract'
import { desktop, tellPage } from '../../windows/desktop'
import { onVeil, veilClick, veiled } from '../../windows/dialogs'
import { clickedIn, restrip } from '../../windows/striplayer'
import { usable, type LEVELS } from '../packages'
import { allows, mustHave, note, runs, sources } from './acts'
import { frame, spoken } from './described'
import { surfaceDoor } from './doors'
import { watchDrawing } from './drawing'
import { tellPoints } from './following'
import { KINDS, standing, surfaces, type Kind, type Surface } from './identity'
import { guardKeys } from './keyboard'
import { cutOpen } from './over'
import { markBuilt, SHELLS } from './pages'
import { sendPress } from './pressing'
import { tellLast } from './turns'

// The places where add-ons draw. A surface is a page of its own laid over a window, built when somebody first wants to see
// it, and then only moved, hidden and shown again until its add-on or its window goes.

/** The author's colours, worked out for the mode that is shown now; null where there is no theme at all. */
export function painting(): Tokens & { mode: Mode } | null {
  const { theme, mode } = settings.all()
  const palette = themeOf(settings.palettesNow(), theme)
  const shown = mode === 'auto' ? desktop().system.dark() ? 'dark' : 'light' : mode
  return palette && { ...derive(palette, shown), mode: shown }
}

export const scaling = (): number => zoomFactor(settings.all().uiScale)
export const speaking = (): string => settings.all().lang

/** A rectangle of a page's, made safe to place a surface in. */
export function rect(value: unknown): Rect {
  if (typeof value !== 'object' || value === null) throw new TypeError('the surface was given no rectangle')
  const side = (name: keyof Rect): number => {
    const given = (value as Record<string, unknown>)[name]
    if (typeof given !== 'number' || !Number.isFinite(given)) throw new TypeError(`the surface was given a rectangle with ${String(given)} in it`)
    return Math.round(given)
  }
  const [x, y, width, height] = [side('x'), side('y'), side('width'), side('height')]
  return { x, y, width: Math.max(0, width), height: Math.max(0, height) }
}

/** Why an add-on may not have a surface of this kind, or null where it may. */
export function barred(kind: Kind, id: string): string | null {
  if (kind === 'workspace') return allows(id, 'workspace') ? null : `addon "${id}" has no "workspace" in needs`
  if (kind === 'panel') return sources.panelOf(id) ? null : `addon "${id}" is switched off or names no "panel" in its manifest`
  return runs(id) ? null : `addon "${id}" is switched off`
}

let script = ''
const pageScript = () => script ||= readFileSync(join(HOME, 'scripts/surface.js'), 'utf8')

interface Hanging {
  /** What the page finds besides language and colours. */
  given?: Plain
  /** The kind's own rules, hung before its page loads; answers what takes them off. */
  rules?: (surface: Surface) => Off
  /** It is built out of sight. */
  away?: boolean
}

/** Lays an add-on's surface over a window, or puts the one that stands there in its place. The one road for every kind. */
export async function hang(kind: Kind, parent: Window | null, id: string, place: unknown, { given = null, rules = () => () => {}, away = false }: Hanging = {}): Promise<Frame> {
  const bounds = rect(place)
  if (!parent?.live) throw new TypeError('the surface was given no standing window to hang in')
  const old = surfaces[kind].get(id)
  if (old && old.view.page.live && old.parent === parent && barred(kind, id) === null) {
    old.away = away
    old.view.page.setZoom(scaling())
    old.view.place(bounds)
    appear(old)
    return old.view
  }
  if (old) unhang(old)
  if (!usable(id)) throw new Error(`"${id}" is not the id of an addon`)
  const fault = barred(kind, id)
  if (fault) throw new Error(fault)

  const view = desktop().view(parent, { name: id, script: pageScript(), given: { kind, entry: SHELLS[kind].entry, lang: speaking(), theme: painting(), data: given } })
  markBuilt(view.page)
  // Its page is served only while it stands here, and the first thing it asks for is its shell.
  const surface: Surface = { id, kind, view, parent, frame: null, away, given: -Infinity, off: () => {} }
  surfaces[kind].set(id, surface)
  // A window that goes takes along what hangs in it.
  view.on('ended', () => unhang(surface))
  listen(surface)
  try {
    const offs = [guardKeys(surface, unhang), rules(surface)]
    surface.off = () => { for (const off of offs) off() }
    stepBack(surface)
    cutOpen(surface)
    tellPoints('built', id, kind)
    view.page.setZoom(scaling())
    view.place(bounds)
    // The place of a workspace stands only once its page does; till then the author sees another view.
    if (kind !== 'workspace') appear(surface)
    await loaded(surface)
    if (kind === 'workspace') appear(surface)
  } catch (reason) {
    unhang(surface)
    throw reason
  }
  return view
}

const inSight = () => standing(KINDS).filter(({ view }) => view.visible())
const draws = watchDrawing({
  stands: () => inSight().length > 0,
  end() {
    for (const surface of inSight()) {
      note(surface.id, 'error', surface.kind, 'this surface was taken down: while it was to be seen, the window was drawn at a crawl')
      unhang(surface)
    }
  },
})

/** Brings a surface into sight, unless it is wanted out of it. */
function appear(surface: Surface): void {
  const { kind, view, parent, away } = surface
  if (away || !view.live) return
  const comes = !view.visible()
  view.show()
  draws()
  restrip(parent)
  // A form has the keyboard before its page runs. Given later, it would leave the field that is typed into for a moment.
  if (comes && kind === 'dialog') return giveKeys(surface)
  // The author has gone into a workspace, and what they type is meant for it.
  if (!comes || kind !== 'workspace' || !view.bounds().width) return
  if (parent.page.hasKeys() && !veiled(parent)) giveKeys(surface)
  else keysAfter(surface)
}

/** Gives a surface the keyboard once it has come back to the window: after a dialog, or as the program comes up. */
export function keysAfter(surface: Surface): void {
  const { view, parent } = surface
  const off = parent.page.on('keys', taken => {
    if (!taken || veiled(parent)) return
    off()
    if (view.live && view.visible()) giveKeys(surface)
  })
}

function giveKeys(surface: Surface): void {
  surface.given = performance.now()
  surface.view.page.giveKeys()
}

/** Settles once the page stands. One that hangs in its own code stands, too: nobody may wait for it. */
const loaded = ({ view: { page }, kind }: Surface): Promise<void> => new Promise((done, failed) => {
  page.on('stuck', done)
  page.load(`/${SHELLS[kind].path}`).then(done, failed)
})

/** A page draws its veil below its surfaces. So each gets a part of it, where a press counts as one on the veil. */
function stepBack({ kind, parent, view }: Surface): void {
  if (kind === 'overlay') return
  if (veiled(parent)) view.cover(() => veilClick(parent.page), painting()?.veil)
  else view.cover(null)
}
onVeil(window => {
  for (const surface of standing()) {
    if (surface.parent !== window) continue
    stepBack(surface)
    if (veiled(window) && surface.view.page.hasKeys()) keysAfter(surface)
  }
})

const LEVEL_OF: Record<string, (typeof LEVELS)[number]> = { debug: 'debug', verbose: 'debug', warning: 'warn', error: 'error' }

function listen(surface: Surface): void {
  const { id, kind, parent, view } = surface
  const { page } = view
  const hears = sparing(MOST_LINES)
  page.on('line', (level, text, source, at) => {
    if (hears()) note(id, LEVEL_OF[level] ?? 'info', kind, source ? `${text} (${[source, at ?? []].flat().join(':')})` : text)
  })
  page.on('stuck', () => note(id, 'warn', kind, 'this surface does not answer'))
  page.on('gone', reason => {
    note(id, 'error', kind, `the renderer of this surface is gone: ${reason || 'unknown'}`)
    tellPoints('gone', page, id)
    // This one lives, and goes on asking more than this process can hear.
    if (reason === 'flooded') unhang(surface)
  })
  if (kind !== 'workspace' && kind !== 'panel') return
  // One that is built out of sight takes the keyboard as it loads, and what the author types would go nowhere.
  page.on('keys', taken => {
    if (taken) setImmediate(() => { if (!view.visible() || view.bounds().width === 0 || veiled(parent)) parent.page.giveKeys(true) })
  })
  page.on('released', button => { if (button === 0) clickedIn(parent) })
}

/** How many lines of one surface are kept within a second: a log is written into a file. */
const MOST_LINES = 500

/** Takes a surface down, and with it what is answered in its page. False where it stands no longer. */
export function unhang(surface: Surface): boolean {
  const { id, kind, view, parent } = surface
  if (surfaces[kind].get(id) !== surface) return false
  surfaces[kind].delete(id)
  surface.off()
  view.end()
  if (parent.live) restrip(parent)
  tellPoints('gone', view.page, id)
  return true
}

export const show = (window: Window | null, id: string, place: unknown): Promise<Frame> => hang('workspace', window, id, place)
export const showPanel = (window: Window | null, id: string, place: unknown): Promise<Frame> => hang('panel', window, id, place)

/** Puts a surface out of sight; its page goes on. False where none stands. */
export function hide(kind: 'workspace' | 'panel', id: string, asking: Window | null): boolean {
  const surface = surfaces[kind].get(id)
  if (!surface) return false
  const { view, parent } = surface
  if (asking !== parent) throw new Error(`addon:hide did not come from the window the surface of "${id}" hangs in`)
  surface.away = true
  view.hide()
  restrip(parent)
  return true
}

/** What an add-on's workspace last said of the frame around it, in the author's language. */
export const shown = (id: string) => spoken(surfaces.workspace.get(id)?.frame ?? null, speaking())

/** Says the frame around a workspace to the window it hangs in. */
export function sayFrame({ id, frame, parent }: Surface): void {
  const said = spoken(frame, speaking())
  if (said && parent.live) tellPage(parent.page, 'addon.onFrame', id, said)
}

surfaceDoor('workspace', ['workspace'], (from, description) => {
  mustHave(from.id, 'workspace')
  from.frame = frame(description)
  tellLast(`frame of ${from.id}`, () => { if (from.view.live) sayFrame(from) })
})

/** The author pressed an entry of the frame around a workspace. */
export function pickFrame(from: Page, id: unknown, entry: unknown): void {
  const surface = surfaces.workspace.get(id as string)
  if (!surface?.parent.live || surface.parent.page !== from) throw new Error(`addon:pick did not come from the window the surface of "${id}" hangs in`)
  const { sidebar = [], buttons = [] } = surface.frame ?? {}
  if (![...sidebar, ...buttons].some(one => one.id === entry)) throw new Error(`"${entry}" is not an id addon "${id}" put in its workspace`)
  sendPress(surface.view.page, 'frame', entry as string)
}

/** Opens the developer tools on a surface of an add-on; false where none stands. */
export function devtools(id: string): boolean {
  const surface = standing().find(one => one.id === id)
  void surface?.view.page.tools()
  return surface !== undefined
}

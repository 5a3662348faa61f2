import { statSync } from 'node:fs'
import { sep } from 'node:path'
import { LANGUAGE, LANGUAGES } from '../../common/volume'
import { behind, type Progress } from '../doors/behind'
import { HOME } from '../place'
import * as settings from '../settings'
import { broadcast, desktop } from '../windows/desktop'
import { firstLangs, gaps, weightOf } from './languages'

// The roads of the language packages. None of them holds up a window, and each that fails ends in one log line.

let grumbled = false
/** Whether the check was on when the switch was last followed. */
let wasOn = false
/** The author switched the check off while a download ran: its end does not switch it on again. */
let refused = false

/** Starts or stops the grammar check after its switch. Nobody waits on it. */
export function syncGrammar(): void {
  const on = settings.all().grammar
  if (wasOn && !on) refused = true
  wasOn = on
  if (process.env.CALVENOR_GRAMMAR === 'off') return
  if (!on) return behind.grammar.stop()
  behind.grammar.start(LANGUAGE, {
    ready: () => broadcast('grammar.onReady'),
    failed() {
      if (!grumbled) broadcast('grammar.onFailed')
      grumbled = true
    },
  })
}

/**
 * The download under way. One that was `told` reports its end to the windows; one the author `asked` for switches the
 * check on when it arrives.
 */
let running: { tags: string[]; told: boolean; asked: boolean; seen?: boolean; end: Promise<unknown> } | null = null

/** Whether a download is under way whose end the windows will hear of. One that goes on in silence keeps nobody waiting. */
export const fetching = (): boolean => behind.packages.busy() && Boolean(running?.asked || running?.seen)

async function download(tags: string[], asked: boolean, tell?: (step: Progress) => void): Promise<{ arrived: boolean; asked: boolean }> {
  const load = behind.packages.load(settings.folder(), tags, tell)
  const own = running = { tags, told: Boolean(tell), asked, end: load }
  try {
    return { arrived: 'done' in await load, asked: own.asked }
  } finally {
    running = null
  }
}

/**
 * Fetches language packages with every window told of it, and settles when they are there or not. One download runs
 * at a time: what the author `asked` for joins or awaits it, anything else tries again at the next start, and says
 * nothing where it gets nowhere.
 */
export async function fetchGrammar(tags: string[] = firstLangs(), asked = false): Promise<void> {
  if (!tags.length || !behind.packages.offers()) return syncGrammar()
  while (running) {
    if (!asked) return
    const { told, tags: coming, end } = running
    const joins = told && tags.every(tag => coming.includes(tag))
    if (joins) {
      running.asked = true
      refused = false
    }
    await end
    if (joins) return
  }
  wasOn = settings.all().grammar
  refused = false
  let seen = asked
  const fetched = await download(tags, asked, step => {
    seen ||= step.transferred > 0
    if (running) running.seen = seen
    if (seen) broadcast('grammar.onLoading', step)
  })
  // Written before the news goes out, so that a row redrawn on that news reads the new value.
  if (fetched.arrived && fetched.asked && !refused && !settings.all().grammar && settings.set('grammar', true)) {
    broadcast('settings.onChanged', settings.all())
  }
  if (fetched.arrived || fetched.asked || seen) broadcast('grammar.onLoaded', fetched.arrived)
  if (fetched.arrived) syncGrammar()
}

/** The silent errands of every start: newer word lists, and newer packages where the check is on. */
export function freshen(): void {
  if (process.env.CALVENOR_SETUP === 'off') return
  const tags = firstLangs()
  behind.packages.loadLexicons(settings.folder(), tags).catch(error => console.error('[lexicon] the fetch stumbled:', error))
  if (settings.all().grammar) refresh(tags).catch(error => console.error('[lang] the refresh stumbled:', error))
}

async function refresh(tags: string[]): Promise<void> {
  const stale = await behind.packages.stale(settings.folder(), tags)
  if (stale.length && !running) await download(stale, false)
}

/** A machine that was offline at its first start asks again until it has its languages. */
export function catchUp(): void {
  const { setupDone, grammar } = settings.all()
  const missing = setupDone && grammar ? gaps(firstLangs()) : []
  if (missing.length) fetchGrammar(missing).catch(error => console.error('The catch-up stumbled:', error))
}

/** What the program ships is part of it, and no server may be there to bring it back. */
const isShipped = (file: string) => file.startsWith(HOME + sep)

/** Every language with what lies here of it, or what fetching it would weigh. */
export const packs = () => LANGUAGES.map(tag => {
  const file = behind.packages.where(tag)
  return {
    tag, there: file !== null, weight: file ? millionsIn(file) : weightOf(tag),
    ...file && !isShipped(file) && behind.packages.offers() && { fetched: true as const },
  }
})

function millionsIn(file: string): number {
  return Math.round((statSync(file, { throwIfNoEntry: false })?.size ?? 0) / 1e5) / 10
}

/** Throws a package away. It goes to the bin: somebody waited for it. */
export async function dropPack(tag: unknown): Promise<{ done: true } | { error: string }> {
  const file = typeof tag === 'string' ? behind.packages.where(tag) : null
  if (typeof tag !== 'string' || !file) return { done: true }
  if (isShipped(file)) return { error: 'it is part of the program' }
  try {
    await desktop().system.bin(file)
  } catch (error) {
    const { message } = error as Error
    console.error(`[lang] ${tag} stays: ${message}`)
    return { error: message }
  }
  behind.packages.forget(tag)
  behind.spelling.forgetPack(tag)
  broadcast('grammar.onLoaded', true)
  return { done: true }
}

import type { UpdateOffer } from '../../common/records'
import { behind, type Updater } from '../doors/behind'
import { BUILD } from '../place'
import * as settings from '../settings'
import type { Page, Window } from '../shell/contract'
import { broadcast, windowOf } from '../windows/desktop'
import { openDialog } from '../windows/dialogs'
import { readyToInstall, reopen } from '../windows/flush'
import { backdrop } from '../windows/backdrop'
import { frontWindow } from '../windows/pair'

// The program's own next versions. Only an installed program has an updater; a working copy never looks.

/** An offer this soon after the first look is a dialog; a later one would come up over a sentence half written. */
const START_WINDOW = 10_000
/** Between two looks while the program runs, in ms. */
const ASK_AGAIN = Number(process.env.CALVENOR_UPDATE_EVERY) > 0 ? Number(process.env.CALVENOR_UPDATE_EVERY) : 30 * 60_000
const UNPACKAGED = 'no updater in an unpackaged Calvenor'

let updater: Updater | null = null
let asked = 0
/**
 * The offer last found: the strip's button and the settings open the dialog out of it long after it came. It is held
 * from the moment of the find, so that who asks at once only waits for its size.
 */
let offered: Promise<UpdateOffer> | null = null
/** Every version is said once a run, however often the clock brings it back. */
let announced: string | null = null

/** The reason of a failure in one line; an updater hangs whole answers of a server off some of its messages. */
export function why(error: unknown): string {
  const message = String((error as Error | null)?.message ?? error ?? '')
  return message.split(/[\r\n]/)[0].trim().slice(0, 200) || 'unknown'
}

const log = (error: unknown) => console.error(`[update] ${why(error)}`)

/** Makes the updater, looks once and then again and again. Does nothing in a working copy. */
export async function askUpdate(): Promise<void> {
  updater = behind.updater?.() ?? null
  if (!updater) return
  updater.hear({
    failed: log,
    progress: progress => broadcast('update.onProgress', progress),
    found: version => void offerUpdate(version).catch(log),
    downloaded: () => void install(),
  })
  asked = Date.now()
  setInterval(look, ASK_AGAIN).unref()
  await look()
}

async function look(): Promise<void> {
  try { await updater?.look() } catch (error) { log(error) }
}

/** Says a newer version once: in a dialog while the program has just started, later in the strip. */
async function offerUpdate(version: string): Promise<void> {
  offered = offerOf(version)
  if (announced === version) return
  announced = version
  const offer = await offered
  const over = frontWindow()
  if (Date.now() - asked > START_WINDOW || !over) return broadcast('update.onReady', offer)
  await ask(over, offer)
}

async function offerOf(version: string): Promise<UpdateOffer> {
  const { canInstall, page } = updater!
  return { kind: 'update', version, current: BUILD.version, size: canInstall ? await patchSize() : null, manual: !canInstall, page }
}

async function patchSize(): Promise<number | null> {
  try {
    return await updater!.patchSize()
  } catch (error) {
    log(error)
    return null
  }
}

async function ask(over: Window, offer: UpdateOffer & { start?: boolean }): Promise<void> {
  const answer = await openDialog(over, { ...offer }, settings.all().uiScale, backdrop()) as { failed?: boolean; why?: string } | null
  if (answer?.failed) broadcast('update.onBroke', answer.why ?? '')
}

/** Opens the offer over the window that asks; with `start` the dialog begins at once. */
export async function go(from: Page, start = true): Promise<void> {
  const over = windowOf(from)
  if (offered && over) await ask(over, { ...await offered, start })
}

/** Looks because the author asked, and says so where there is nothing new. */
export async function check(): Promise<{ has: boolean; version: string | null } | { failed: true; why: string }> {
  if (!updater) return { failed: true, why: UNPACKAGED }
  try {
    return await updater.look() ?? { failed: true, why: 'the updater refused to look on this installation' }
  } catch (error) {
    log(error)
    return { failed: true, why: why(error) }
  }
}

/** Downloads the offered version; the end of the download leads to the install. */
export async function run(): Promise<{ ok: true } | { ok: false; why: string }> {
  if (!updater) return { ok: false, why: UNPACKAGED }
  try {
    await updater.download()
    return { ok: true }
  } catch (error) {
    log(error)
    return { ok: false, why: why(error) }
  }
}

/** The text is written first; only then the program ends and installs. */
async function install(): Promise<void> {
  const written = await readyToInstall()
  if (written !== null) broadcast('update.onWritten', written)
  if (written === false) return
  try {
    await updater!.install()
  } catch (error) {
    reopen()
    broadcast('update.onBroke', why(error))
  }
}

import type { Plain } from '../../../common/port'
import { zoomFactor } from '../../../common/zoom'
import { OF_MANIFESTS } from '../packages'
import { drop as dropEntries, dropAdded } from '../services/register'
import { closeDialog } from './dialogs'
import { forgetHearers } from './events'
import { tellPoints } from './following'
import { KINDS, standing, surfaces } from './identity'
import { unlay } from './overlays'
import { hang, painting, sayFrame, speaking, unhang } from './surfaces'
import { stopWorker, stopWorkers, tellWorker } from './workers'

// What reaches standing add-ons when something moves under them, and what goes when an add-on's code goes.

/** What ends the network calls an add-on has on the line. */
const stops = new Map<string, AbortController>()

/** The signal a network call of an add-on has to follow from its start. */
export function stopping(id: string): AbortSignal {
  const stop = stops.get(id) ?? new AbortController()
  stops.set(id, stop)
  return stop.signal
}

function stop(id: string): void {
  stops.get(id)?.abort()
  stops.delete(id)
}

/** Takes down everything of an add-on that stands or runs. The permission is gone by then, so nothing of it comes back. */
export function drop(id: string): boolean {
  const stood = KINDS.flatMap(kind => surfaces[kind].get(id) ?? [])
  for (const surface of stood) unhang(surface)
  closeDialog(id)
  dropEntries(id)
  tellPoints('dropped', id)
  stop(id)
  stopWorker(id)
  return stood.length > 0
}

/** Builds every standing surface anew and has every worker process start again at its next call. */
export async function reload(): Promise<void> {
  // All in one turn: an old page that still stood while a new one loads could begin what nothing would end.
  dropAdded(OF_MANIFESTS)
  forgetHearers()
  unlay()
  const stood = standing().filter(({ parent }) => parent.live)
    .map(surface => ({ ...surface, bounds: surface.view.bounds() }))
  for (const { kind, id } of stood) unhang(surfaces[kind].get(id)!)
  for (const id of [...stops.keys()]) stop(id)
  stopWorkers()
  tellPoints('begun')

  for (const { kind, id, parent, bounds, away } of stood) {
    try {
      await hang(kind, parent, id, bounds, { away })
    } catch (reason) {
      console.error(`addon "${id}" could not be built again: ${(reason as Error).message}`)
    }
  }
}

const tellAll = (message: string, ...what: Plain[]): void => { for (const { view } of standing()) view.page.send(message, ...what) }

/** The language in which the windows last heard what add-ons call their things. */
let spokenIn: string | null = null

/** A setting was written: the language or the colours may be others now. */
export function respeak(): void {
  const lang = speaking()
  tellAll('lang', lang)
  for (const surface of standing(['workspace'])) sayFrame(surface)
  repaint()
  tellPoints('set')
  if (lang === spokenIn) return
  spokenIn = lang
  tellPoints('spoken')
}

/** The colours may be others. Without any theme the surfaces keep what they have. */
export function repaint(): void {
  const theme = painting()
  if (theme) tellAll('theme', theme)
}

/** The author is in another volume. Which one, the add-ons are not told. */
export function rebook(): void {
  tellAll('book')
  tellPoints('entered')
}

/** One point of a surface stays one point of the program. */
export function rescale(scale: number): void {
  for (const { view } of standing(KINDS)) view.page.setZoom(zoomFactor(scale))
}

/** Tells all surfaces of an add-on, and its worker; false where no surface is left to hear it. */
export function tell(id: string, message: string, what: Plain): boolean {
  tellWorker(id, message, what)
  const hearing = standing().filter(surface => surface.id === id)
  for (const { view } of hearing) view.page.send(message, what)
  return hearing.length > 0
}

import { join } from 'node:path'
import { followTargets, type Browser } from './browser'
import { localFiles } from './bytes'
import { callChromium, type Called } from './call'
import type { Frame, Shell, ShellOptions } from './contract'
import { openDoors } from './doors'
import { openDriving } from './driving'
import { watchEnding } from './ending'
import { listeners } from './events'
import { openFrames, type FramePage, type Frames } from './frames'
import { lending } from './lending'
import { openPage, storeOf, type HeldPage } from './page'
import { openPapers } from './paper'
import { layStage } from './stage'
import { openSystem } from './system'
import { systemFolder } from './system/machine'
import { openPicker } from './system/picker'
import { startWorker } from './worker'

export type * from './contract'
export { Running } from './instance'

/** Starts Chromium and answers once the stage stands; rejects where another instance holds the data folder. */
export async function openShell(options: ShellOptions, leave?: (code: number) => void): Promise<Shell> {
  const shell = layShell(options, await callChromium(options), leave)
  await shell.stands
  return shell
}

/**
 * The layer on a Chromium that is still on its way up: windows may be built and loaded at once, and come up with it. `leave`
 * ends the process once everything is closed.
 */
export function layShell(options: ShellOptions, { chromium, onForward, giveBack }: Called, leave: (code: number) => void = process.exit): Shell {
  const { data, quiet, place, serve } = options
  onForward(() => frames?.front()?.forward())
  const doors = openDoors()
  const files = localFiles()
  const lend = lending(join(data, 'lent'))

  // Who asks for a byte is known by the session the request came over. A frame's very first request comes over the
  // stage's, since the frame has no process of its own yet; it then goes by the frame's id.
  const sessions = new Map<string, HeldPage>()
  const frameIds = new Map<string, HeldPage>()
  let frames: Frames | null = null
  let first: { target: string; session: string } | null = null
  let found: (first: { target: string; session: string }) => void
  const window = new Promise<{ target: string; session: string }>(done => { found = done })

  const browser = followTargets(chromium.pipe, {
    target({ targetId, type, url }, session) {
      if (type === 'page') {
        if (first) return url.startsWith('devtools://')
        found(first = { target: targetId, session })
        return true
      }
      const held = frameIds.get(targetId)
      if (held) { sessions.set(session, held); held.attach(browser, session, targetId) }
      return true
    },
    request(session, request) {
      const held = sessions.get(session) ?? frameIds.get(request.frameId)
      void held?.request(browser, session, request)
      return held !== undefined
    },
  })

  const lost = new Promise<never>((_, failed) => chromium.pipe.onEnd(() => failed(new Error('Chromium ended before it had come up.'))))
  lost.catch(() => {})
  const stage = layStage(quiet ? undefined : place)
  stage.on('frame', (id, frameId) => { const held = frames?.held(id); if (held) frameIds.set(frameId, held) })

  const news = listeners<{ frame: [Frame] }>()
  const announce = (frame: Frame) => {
    frame.on('ended', () => {
      for (const known of [sessions, frameIds]) for (const [id, held] of known) if (held.page === frame.page) known.delete(id)
    })
    news.emit('frame', frame)
  }
  const page: FramePage = parts => openPage({
    ...parts, doors, lend, localFile: files.answer, serve: async (from, path) => picker.serve(from, path) ?? serve(from, path),
  })
  frames = openFrames(stage, page, announce)
  const papers = openPapers(join(data, 'paper'), page, announce)
  const picker = openPicker(frames, doors, () => systemFolder('documents'))
  const system = openSystem({
    stage, picker, data, quiet,
    grantClipboard: () => browser.send('Browser.grantPermissions', { origin: 'file:///', permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'] }),
  })

  const standing = () => [...papers.standing(), ...frames!.standing()]
  const ending = watchEnding({
    chromium, stage, leave, front: frames.front, windows: () => shell.windows(),
    losePages: reason => { for (const { held } of standing()) held.lose(reason) },
    putAway: () => papers.end().then(giveBack),
  })

  const comeUp = async () => {
    const { target, session } = await Promise.race([window, lost])
    await Promise.race([stage.stand(browser, target, session), lost])
    void warnOfAge(browser)
    if (quiet) drive(session)
  }
  // An end that is under way leaves by itself, once all is put away.
  const stands = comeUp().catch(fault => ending.under() ? new Promise<never>(() => {}) : Promise.reject(fault))
  const shell: Shell = {
    stands,
    window: options => options.paper ? papers.window(options) : frames!.window(options),
    view: frames.view,
    windows: () => [...frames!.windows(), ...papers.standing().map(({ frame }) => frame)],
    onFrame: fn => news.on('frame', fn),
    answer: doors.answer,
    hear: doors.hear,
    displays() {
      const { width, height, scale } = stage.space()
      const area = { x: 0, y: 0, width, height }
      return [{ id: 1, primary: true, bounds: area, workArea: area, scale }]
    },
    drawn: stage.drawn,
    drawing: async () => {
      const { processInfo = [] } = await browser.send('SystemInfo.getProcessInfo').catch(() => ({}))
      const { id, cpuTime = 0 } = processInfo.find(({ type }: { type: string }) => type === 'GPU') ?? {}
      return { worked: cpuTime * 1000, again: () => { try { if (id) process.kill(id, 'SIGKILL') } catch { /* It has ended already. */ } } }
    },
    fileAddress: files.address,
    forget: async name => browser.send('Storage.clearDataForStorageKey', { storageKey: storeOf(name), storageTypes: 'all' }, (await window).session),
    worker: startWorker,
    system,
    onQuit: ending.onQuit,
    quit: ending.quit,
  }
  stands.catch(() => {})
  const drive = (session: string) => openDriving(shell, {
    pages: async () => standing().map(({ held: { name, page }, painted, shown, covered, holes, bounds }) => ({ id: page.id, name, painted, shown, covered, holes, zoom: page.zoom(), bounds })),
    order: (id, method, params) => {
      if (!id) return browser.send(method, params, session)
      const one = standing().find(({ held }) => held.page.id === id)
      return one ? one.held.send(method, params) : Promise.reject(new Error(`no page ${id}`))
    },
    asked: async () => shell.system.asked,
    end: () => ending.end(0),
  })
  return shell
}

const TRIED = 156

/** Chromium is the author's own. One that is older than any this program was tried with may lack what it needs. */
async function warnOfAge(browser: Browser): Promise<void> {
  const { product } = await browser.send('Browser.getVersion').catch(() => ({ product: '' }))
  const version = Number(/\/(\d+)/.exec(product)?.[1] ?? TRIED)
  if (version < TRIED) console.warn(`Chromium ${version} is older than ${TRIED}, the oldest this program was tried with.`)
}

import { join } from 'node:path'
import { followTargets } from './browser'
import { localFiles } from './bytes'
import { startChromium } from './chromium'
import type { Frame, Shell, ShellOptions } from './contract'
import { openDoors } from './doors'
import { openDriving } from './driving'
import { listeners } from './events'
import { openFrames, type FramePage, type Frames } from './frames'
import { holdFolder } from './instance'
import { openPage, type HeldPage } from './page'
import { openPapers } from './paper'
import { openStage, stagePage, type Stage } from './stage'
import { openSystem } from './system'
import { systemFolder } from './system/machine'
import { openPicker } from './system/picker'
import { startWorker } from './worker'

export type * from './contract'

/**
 * Starts Chromium and the stage; rejects where another instance holds the data folder. `leave` ends the process
 * once everything is closed.
 */
export async function openShell(options: ShellOptions, leave: (code: number) => void = process.exit): Promise<Shell> {
  const { data, quiet, title, icon, ground, place, serve } = options
  const giveBack = await holdFolder(data, () => frames?.front()?.forward())
  const doors = openDoors()
  const files = localFiles()
  const quits = listeners<{ quit: [hold: () => void] }>()
  const chromium = startChromium(join(data, 'browser'), quiet, stagePage(title, icon, ground), '--class=calvenor-writing',
    ...(place ? [`--window-size=${place.width},${place.height}`] : []))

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
  const { target, session } = await Promise.race([window, lost])
  const stage: Stage = await Promise.race([openStage(browser, target, session, place?.maximised === true && !quiet), lost])
  stage.on('frame', (id, frameId) => { const held = frames?.held(id); if (held) frameIds.set(frameId, held) })
  const news = listeners<{ frame: [Frame] }>()
  const announce = (frame: Frame) => news.emit('frame', frame)
  const page: FramePage = parts => openPage({
    ...parts, doors, localFile: files.answer, serve: async (from, path) => picker.serve(from, path) ?? serve(from, path),
  })
  frames = openFrames(stage, page, announce)
  const papers = openPapers(join(data, 'paper'), page, announce)
  const picker = openPicker(frames, doors, owner => frames!.language(owner), () => systemFolder('documents'))
  const system = openSystem({
    stage, picker, data, quiet,
    grantClipboard: () => browser.send('Browser.grantPermissions', { origin: 'file:///', permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'] }),
  })

  let leaving = false
  const end = async (code: number) => {
    if (leaving) return
    leaving = true
    await Promise.all([chromium.end(), papers.end()])
    giveBack()
    leave(code)
  }
  const quit = () => {
    let held = false
    if (!leaving) quits.emit('quit', () => { held = true })
    if (held || leaving) return
    // The oldest is asked first. Each window may keep itself, and the program with it.
    for (const window of shell.windows().sort((a, b) => a.page.id - b.page.id)) {
      if (window.live) window.close()
      if (window.live) return
    }
    void end(0)
  }
  stage.on('close', () => {
    const front = frames!.front()
    if (front) front.close()
    else quit()
  })
  // Without the stage no page is left, whether the whole of Chromium went or only that.
  const fall = () => {
    if (leaving) return
    console.error('Chromium is gone, and the program ends with it.')
    for (const { held } of frames!.standing()) held.lose('Chromium is gone')
    quits.emit('quit', () => {})
    void end(1)
  }
  chromium.pipe.onEnd(fall)
  stage.on('gone', fall)
  // A logout, a key in the terminal: asked like any quit.
  for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) process.on(signal, quit)

  const shell: Shell = {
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
    fileAddress: files.address,
    worker: startWorker,
    system,
    onQuit: fn => quits.on('quit', fn),
    quit,
  }
  const standing = () => [...papers.standing(), ...frames!.standing()]
  if (quiet) openDriving(shell, {
    pages: async () => standing().map(({ held: { name, page }, painted, shown, covered, bounds }) => ({ id: page.id, name, painted, shown, covered, zoom: page.zoom(), bounds })),
    order: (id, method, params) => {
      if (!id) return browser.send(method, params, session)
      const one = standing().find(({ held }) => held.page.id === id)
      return one ? one.held.send(method, params) : Promise.reject(new Error(`no page ${id}`))
    },
    asked: async () => shell.system.asked,
    end: () => end(0),
  })
  return shell
}

import { rmSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { followTargets, type Browser } from './browser'
import { startChromium, type Chromium } from './chromium'
import type { FrameEvents, Size, Window, WindowOptions } from './contract'
import { listeners } from './events'
import type { FramePage, Standing } from './frames'
import type { HeldPage } from './page'

const IDLE_MS = 60_000

export interface Papers {
  window(options: WindowOptions): Window
  standing(): (Standing & { frame: Window })[]
  end(): Promise<void>
}

/** Reads what a page has printed. Until then it lies in a file of Chromium's that has no name and goes with the page. */
async function* readOut(held: HeldPage, handle: string): AsyncGenerator<Buffer, void> {
  for (let end = false; !end;) {
    const part = await held.send('IO.read', { handle, size: 1 << 20 })
    yield Buffer.from(part.data, part.base64Encoded ? 'base64' : 'utf8')
    end = part.eof
  }
  void held.send('IO.close', { handle }).catch(() => {})
}

/**
 * Windows that are never shown and can be printed. Chromium prints only whole pages, not the frames of the stage, so
 * they stand in a second, headless one. It starts with the first of them and goes a minute after the last, with all it
 * kept below `folder`.
 */
export function openPapers(folder: string, openPage: FramePage, announce: (frame: Window) => void): Papers {
  const papers = new Map<Window, HeldPage>()
  let running: { chromium: Chromium; profile: string; browser: Browser; targets: Map<string, HeldPage>; making: Promise<unknown> } | null = null
  let idle: NodeJS.Timeout | null = null
  let started = 0

  const start = () => {
    if (idle) clearTimeout(idle)
    if (running) return running
    // What a run that was killed left behind.
    if (!started) rmSync(folder, { recursive: true, force: true })
    // One may start while the last is still ending, and two cannot share a profile.
    const profile = join(folder, String(++started))
    const chromium = startChromium(profile, true, '')
    const targets = new Map<string, HeldPage>()
    const sessions = new Map<string, HeldPage>()
    const browser = followTargets(chromium.pipe, {
      async target({ targetId, type }, session) {
        if (type !== 'page') return true
        // A page comes up before the order that made it has been answered.
        await state.making
        const held = targets.get(targetId)
        if (held) { sessions.set(session, held); held.attach(browser, session, targetId) }
        return held !== undefined || sessions.size === 0
      },
      request(session, request) {
        void sessions.get(session)?.request(browser, session, request)
        return sessions.has(session)
      },
    })
    const state = running = { chromium, profile, browser, targets, making: Promise.resolve() as Promise<unknown> }
    chromium.pipe.onEnd(() => {
      if (running === state) running = null
      for (const held of targets.values()) held.lose('Chromium is gone')
    })
    return state
  }
  const stop = async () => {
    if (!running) return
    const { chromium, profile } = running
    running = null
    await chromium.end()
    await rm(profile, { recursive: true, force: true }).catch(() => {})
  }

  return {
    window({ size, ...options }) {
      const state = start()
      const { browser } = state
      const events = listeners<FrameEvents & { close: [keep: () => void]; state: ['normal'] }>()
      let target = ''
      let space = size
      let zoom = 1
      const layOut = () => held.send('Emulation.setDeviceMetricsOverride', {
        width: Math.round(space.width / zoom), height: Math.round(space.height / zoom), deviceScaleFactor: zoom, mobile: false,
      }).catch(() => {})
      const made = state.making = state.making.then(async () => {
        target = (await browser.send('Target.createTarget', { url: 'about:blank' })).targetId
        state.targets.set(target, held)
      }).catch(() => held.lose('Chromium is gone'))
      // Its first load moves the page into another process, which takes along only what the first has confirmed.
      const ready = made.then(() => held.attached).then(() => held.send('Runtime.evaluate', { expression: '1' })).then(() => layOut())

      const held = openPage({
        ...options, bar: false, depth: 0, frame: () => window,
        ground: {
          go: address => { ready.then(() => held.send('Page.navigate', { url: address })).catch(() => {}) },
          zoom: factor => { zoom = factor; ready.then(layOut).catch(() => {}) },
          giveKeys() {},
          tools: async () => false,
          async print(paper: Size) {
            const { stream } = await held.send('Page.printToPDF', {
              paperWidth: paper.width, paperHeight: paper.height, marginTop: 0, marginBottom: 0, marginLeft: 0, marginRight: 0,
              printBackground: true, generateTaggedPDF: true, generateDocumentOutline: true, transferMode: 'ReturnAsStream',
            })
            return readOut(held, stream)
          },
        },
      })
      const end = () => {
        if (!papers.delete(window)) return
        held.end()
        void made.then(() => browser.send('Target.closeTarget', { targetId: target })).catch(() => {})
        events.emit('ended')
        if (!papers.size) idle = setTimeout(stop, IDLE_MS).unref()
      }
      const window: Window = {
        page: held.page, owner: null,
        get live() { return papers.has(window) },
        bounds: () => ({ x: 0, y: 0, ...space }),
        normalBounds: () => ({ x: 0, y: 0, ...space }),
        place({ width = space.width, height = space.height }) { space = { width, height }; ready.then(layOut).catch(() => {}) },
        visible: () => false,
        show() {}, hide() {}, raise() {}, cover() {}, cutOut() {}, set() {}, allow() {}, forward() {}, ground() {}, title() {},
        state: () => 'normal',
        end,
        close() {
          let kept = false
          events.emit('close', () => { kept = true })
          if (!kept) end()
        },
        on: (event, fn) => events.on(event, fn as any),
        onClose: fn => events.on('close', fn),
        onState: fn => events.on('state', fn),
      }
      papers.set(window, held)
      announce(window)
      return window
    },
    standing: () => [...papers].map(([frame, held]) => ({ frame, held, painted: true, shown: false, covered: false, holes: [], bounds: frame.bounds() })),
    async end() {
      if (idle) clearTimeout(idle)
      for (const window of [...papers.keys()]) window.end()
      await stop()
    },
  }
}

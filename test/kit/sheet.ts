import { build } from 'esbuild'
import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import { BUILD, HOME } from '../../src/main/place'
import { findChromium } from '../../src/main/shell/chromium'
import { layHyphens } from '../../src/main/shell/hyphens'
import { pipeOf } from '../../src/main/shell/pipe'

const TYPES: Record<string, string> = { '.html': 'text/html; charset=utf-8', '.js': 'text/javascript', '.css': 'text/css', '.woff2': 'font/woff2', '.png': 'image/png', '.jpg': 'image/jpeg', '.json': 'application/json', '.svg': 'image/svg+xml' }

/**
 * A real page without the program around it, for what draws and measures: an empty document that has loaded
 * the shipped typefaces and one script, or none. `script` is a path from the checkout's root; what it puts on
 * `window` is reached by `run`.
 */
export interface Sheet {
  /** Runs a function in the page with plain arguments and answers its (awaited) plain value. */
  run<A extends unknown[], R>(fn: (...args: A) => R, ...args: A): Promise<Awaited<R>>
  press(key: string, text?: string, modifiers?: number): Promise<void>
  click(x: number, y: number, clicks?: number): Promise<void>
  type(text: string): Promise<void>
  /** A PNG of the page, written to `file`. */
  picture(file: string, clip?: { x: number; y: number; width: number; height: number }): Promise<void>
  /** Gives the page another size, or the one it was opened with, and waits until it has it. */
  resize(width?: number, height?: number): Promise<void>
  /** A raw order of the debugging protocol to the page. */
  order(method: string, params?: object): Promise<any>
  /** Hears every event of the protocol from now on. */
  onEvent(heard: (method: string, params: any) => void): void
  lines: string[]
  close(): Promise<void>
}

export async function openSheet(script: string | null, size = { width: 1200, height: 900 }, body = ''): Promise<Sheet> {
  const bundle = script === null ? null : await build({
    entryPoints: [join(BUILD.root, script)], bundle: true, write: false, format: 'iife', target: 'chrome120',
    outdir: '/', external: ['/fonts/*', '/assets/*'], sourcemap: 'inline', absWorkingDir: BUILD.root, logLevel: 'warning',
  })
  const made = (ending: string) => bundle?.outputFiles.find(file => file.path.endsWith(ending))?.text ?? ''
  const page = `<!doctype html><html lang="de"><meta charset="utf-8"><link rel="stylesheet" href="/fonts/faces.css"><link rel="stylesheet" href="/sheet.css"><body>${body}<script src="/sheet.js"></script></body></html>`

  const program = findChromium()
  if (!program) throw new Error('no Chromium on this machine')
  const data = mkdtempSync(join(tmpdir(), 'calvenor-sheet-'))
  layHyphens(data)
  const chromium = spawn(program, [
    '--headless=new', '--remote-debugging-pipe', `--user-data-dir=${data}`, '--no-first-run', '--disable-gpu', '--disable-extensions',
    '--disable-background-networking', '--disable-sync', '--host-resolver-rules=MAP * ~NOTFOUND',
    `--window-size=${size.width},${size.height}`, '--hide-scrollbars',
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []), 'about:blank',
  ], { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] })
  const pipe = pipeOf(chromium)
  const lines: string[] = []

  // The page Chromium opens by itself may be replaced a moment later, and its session with it.
  const { targetId } = await pipe.send('Target.createTarget', { url: 'about:blank' })
  const { sessionId } = await pipe.send('Target.attachToTarget', { targetId, flatten: true })
  const order = (method: string, params: object = {}) => pipe.send(method, params, sessionId)

  const measured = (its: typeof size) => order('Emulation.setDeviceMetricsOverride', { ...its, deviceScaleFactor: 1, mobile: false })

  const loaded = new Promise<void>(done => pipe.onEvent((method, params) => {
    if (method === 'Page.loadEventFired') done()
    if (method === 'Runtime.consoleAPICalled') lines.push(params.args.map((arg: any) => arg.value ?? arg.description).join(' '))
    if (method === 'Runtime.exceptionThrown') lines.push(params.exceptionDetails.exception?.description ?? params.exceptionDetails.text)
    if (method === 'Fetch.requestPaused') {
      const path = decodeURIComponent(new URL(params.request.url).pathname)
      const file = join(HOME, path)
      const bytes = path === '/' ? page : path === '/sheet.js' ? made('.js') : path === '/sheet.css' ? made('.css') : existsSync(file) ? readFileSync(file) : null
      if (bytes === null) order('Fetch.fulfillRequest', { requestId: params.requestId, responseCode: 404 }).catch(() => {})
      else order('Fetch.fulfillRequest', {
        requestId: params.requestId, responseCode: 200, body: Buffer.from(bytes).toString('base64'),
        responseHeaders: [{ name: 'Content-Type', value: path === '/' ? TYPES['.html'] : TYPES[extname(path)] ?? 'application/octet-stream' }],
      }).catch(() => {})
    }
  }))
  await Promise.all([order('Runtime.enable'), order('Page.enable'), order('Fetch.enable', { patterns: [{ urlPattern: 'http://sheet.localhost/*' }] }),
    measured(size)])
  await order('Page.navigate', { url: 'http://sheet.localhost/' })
  await loaded

  const run: Sheet['run'] = async (fn, ...args) => {
    const { result, exceptionDetails } = await order('Runtime.evaluate', {
      expression: `(${fn})(...${JSON.stringify(args)})`, awaitPromise: true, returnByValue: true, userGesture: true,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }
  return {
    run, order, lines, onEvent: pipe.onEvent,
    async press(key, text, modifiers = 0) {
      const base = { key, modifiers, code: key.length === 1 ? `Key${key.toUpperCase()}` : key, windowsVirtualKeyCode: KEYS[key] ?? key.toUpperCase().charCodeAt(0) }
      await order('Input.dispatchKeyEvent', { ...base, type: text ? 'keyDown' : 'rawKeyDown', text })
      await order('Input.dispatchKeyEvent', { ...base, type: 'keyUp' })
    },
    async click(x, y, clicks = 1) {
      for (let count = 1; count <= clicks; count++) {
        for (const type of ['mousePressed', 'mouseReleased']) await order('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: count })
      }
    },
    async type(text) { for (const letter of text) await order('Input.dispatchKeyEvent', { type: 'char', text: letter }) },
    async resize(width = size.width, height = size.height) {
      await measured({ width, height })
      // The order is answered before the page has heard of it, and a press would still meet what lay elsewhere.
      await run(async (width, height) => {
        while (innerWidth !== width || innerHeight !== height) await new Promise(done => setTimeout(done, 5))
        await new Promise(done => requestAnimationFrame(() => setTimeout(done)))
      }, width, height)
    },
    async picture(file, clip) {
      const { data } = await order('Page.captureScreenshot', { format: 'png', ...(clip ? { clip: { ...clip, scale: 1 }, captureBeyondViewport: true } : {}) })
      writeFileSync(file, Buffer.from(data, 'base64'))
    },
    async close() {
      const gone = new Promise(done => chromium.once('exit', done))
      await pipe.send('Browser.close').catch(() => {})
      await Promise.race([gone, new Promise(done => setTimeout(done, 2000))])
      if (chromium.exitCode === null) { chromium.kill('SIGKILL'); await gone }
      rmSync(data, { recursive: true, force: true, maxRetries: 5, retryDelay: 50 })
    },
  }
}

/** Windows virtual key codes of the named keys a test presses. */
export const KEYS: Record<string, number> = {
  Backspace: 8, Tab: 9, Enter: 13, Escape: 27, ' ': 32, PageUp: 33, PageDown: 34, End: 35, Home: 36,
  ArrowLeft: 37, ArrowUp: 38, ArrowRight: 39, ArrowDown: 40, Delete: 46, F1: 112, F2: 113, F3: 114, F6: 117, F10: 121, F11: 122, ContextMenu: 93,
}

import { fork } from 'node:child_process'
import { mkdirSync, readlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { TestContext } from 'node:test'
import { HOME } from '../../src/main/place'
import type { Driving, Question, Reply, SeenPage } from '../../src/main/shell/driving'
import { clearAway, newFolder } from './folders'
import { handsOn, until, type Hands } from './hands'

/** The real program in a process of its own, without a screen, as an author would find it on a machine of their own. */
export interface Program {
  pid: number
  /** The user-data folder; start again on it to see what the program kept. */
  data: string
  /** The page of this name, the shown and newest one first: `working`, `chooser`, `dialog`, `settings`, an add-on's id. */
  page(name: string): Hands
  pages(): Promise<SeenPage[]>
  /** Waits until the page of this name is on the screen, or is gone from it. */
  shown(name: string): Promise<void>
  gone(name: string): Promise<void>
  /** Chooses a path in the file picker that stands. */
  pick(path: string): Promise<void>
  /** A picture of everything on the screen. */
  picture(file: string): Promise<void>
  /** An order of the debugging protocol to the page on which all windows lie. */
  stage(method: string, params?: object): Promise<any>
  /** What the program asked of the desktop: folders and addresses to open, files to show. */
  asked(): Promise<{ act: string; target: unknown }[]>
  /** All the main process has printed so far. */
  log(): string
  /** The program's end, by itself or by `stop`: its exit code. */
  ended: Promise<number | null>
  /** Closes the program as its author would, keeping the data folder. */
  quit(): Promise<void>
  /** Breaks off the road to the program, as it breaks where the process that drives it dies. */
  leave(): void
  /** Ends the program however it stands and removes what it left. */
  stop(): Promise<void>
}

export interface ProgramOptions {
  data?: string
  env?: Record<string, string>
  /** Node's own flags; by default stack traces name the source's lines, which costs the start a little. */
  flags?: string[]
}

// Each running program's own folders. One may run on the data of another that has stopped, so a home goes with the last
// program that lives in it.
const running = new Map<Program, string[]>()
const homes = new Set<string>()

/** Whether a Chromium that lost its program is still closing: it writes until its end. */
function isClosing(data: string): boolean {
  try { return process.kill(Number(readlinkSync(join(data, 'browser/SingletonLock')).split('-').at(-1)), 0) } catch { return false }
}

/**
 * Starts the program built beside the tests. It begins with an empty user-data folder, past its first start and
 * without a grammar engine unless `env` says otherwise. Given a test, it stops with it.
 */
export async function startProgram(t: TestContext | null, { data, env = {}, flags = ['--enable-source-maps'] }: ProgramOptions = {}): Promise<Program> {
  const home = newFolder('program')
  const folder = data ?? join(home, 'data')
  for (const one of [folder, join(home, 'tmp')]) mkdirSync(one, { recursive: true })
  const child = fork(join(HOME, 'main.cjs'), [], {
    execArgv: flags, stdio: ['ignore', 'pipe', 'pipe', 'ipc'], serialization: 'advanced',
    env: {
      ...process.env, CALVENOR_CHECK: 'on', CALVENOR_SETUP: 'off', CALVENOR_GRAMMAR: 'off', CALVENOR_CHOOSER: 'on', CALVENOR_DATA: folder,
      // Everything the system keeps for a user lies in a folder that goes with this run, the recycle bin too.
      HOME: home, TMPDIR: join(home, 'tmp'), XDG_DATA_HOME: join(home, 'share'), XDG_CONFIG_HOME: join(home, 'config'), XDG_CACHE_HOME: process.env.XDG_CACHE_HOME ?? join(process.env.HOME ?? home, '.cache'), ...env,
    },
  })
  let log = ''
  for (const stream of [child.stdout!, child.stderr!]) stream.setEncoding('utf8').on('data', text => { log += text })
  let over = false
  const ended = new Promise<number | null>(done => child.once('exit', code => { over = true; done(code) }))

  const waiting = new Map<number, { done(value: any): void; failed(fault: Error): void }>()
  let serial = 0
  child.on('message', (reply: Reply) => {
    const call = waiting.get(reply.driven)
    waiting.delete(reply.driven)
    if (reply.fault === undefined) call?.done(reply.value)
    else call?.failed(new Error(reply.fault))
  })
  void ended.then(() => { for (const call of waiting.values()) call.failed(new Error(`the program is gone\n${log}`)) })
  const call = (name: keyof Driving) => (...args: unknown[]) => new Promise<any>((done, failed) => {
    if (over || !child.connected) return failed(new Error(`the program is gone\n${log}`))
    const drive = ++serial
    waiting.set(drive, { done, failed })
    // One that was killed a moment ago may still look connected.
    child.send({ drive, call: name, args } satisfies Question, fault => { if (fault) failed(new Error(`the program is gone\n${log}`)) })
  })
  const road: Driving = { pages: call('pages'), order: call('order'), asked: call('asked'), end: call('end') }

  const find = (name: string) => (pages: SeenPage[]) => {
    const named = pages.filter(page => page.name === name)
    return named.findLast(page => page.shown) ?? named.at(-1)
  }
  const program: Program = {
    pid: child.pid!, data: folder,
    page: name => handsOn(road, `the page "${name}"`, find(name)),
    pages: road.pages,
    async shown(name) { await until(`"${name}" on the screen\n${log}`, async () => find(name)(await road.pages())?.shown) },
    async gone(name) { await until(`the end of "${name}"`, async () => !find(name)(await road.pages())?.shown) },
    async pick(path) {
      const picker = program.page('picker')
      await picker.waitFor(() => document.querySelector('#name'))
      await picker.run(wanted => { document.querySelector<HTMLInputElement>('#name')!.value = wanted }, path)
      await picker.click('#choose')
      await program.gone('picker')
    },
    async picture(file) {
      const { data: bytes } = await road.order(0, 'Page.captureScreenshot', { format: 'png' })
      writeFileSync(file, Buffer.from(bytes, 'base64'))
    },
    stage: (method, params) => road.order(0, method, params),
    asked: road.asked as Program['asked'],
    log: () => log,
    ended,
    async quit() {
      // The close of the system's own frame, which the page may hold back as before any author.
      const press = () => road.order(0, 'Page.close').catch(() => {})
      // Chromium now and then loses an order to close, and nobody is asked. An author presses again.
      const again = setInterval(press, 10_000)
      void press()
      await ended
      clearInterval(again)
    },
    leave() { child.disconnect() },
    async stop() {
      road.end().catch(() => {})
      const late = setTimeout(() => child.kill('SIGKILL'), 10_000)
      await ended
      clearTimeout(late)
      running.delete(program)
      for (const one of homes) {
        if ([...running.values()].flat().some(folder => folder.startsWith(one))) continue
        homes.delete(one)
        await until('the end of Chromium', () => !isClosing(join(one, 'data')))
        await clearAway(one)
      }
    },
  }
  running.set(program, [home, folder])
  homes.add(home)
  t?.after(program.stop)
  return program
}

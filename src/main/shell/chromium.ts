import { spawn } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { layHyphens } from './hyphens'
import { pipeOf, type Pipe } from './pipe'

const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** The Chromium of this machine: the one `CALVENOR_CHROMIUM` names, else the first on the path, else null. */
export function findChromium(): string | null {
  if (process.env.CALVENOR_CHROMIUM) return process.env.CALVENOR_CHROMIUM
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of BROWSERS) {
      const file = join(folder, process.platform === 'win32' ? `${name}.exe` : name)
      if (existsSync(file)) return file
    }
  }
  return null
}

export interface Chromium {
  pipe: Pipe
  /** Lets it close by itself, and ends it where it does not. */
  end(): Promise<void>
}

const FLAGS = [
  '--remote-debugging-pipe', '--no-first-run', '--no-default-browser-check', '--disable-extensions', '--disable-sync',
  '--disable-background-networking', '--hide-crash-restore-bubble', '--password-store=basic',
  '--use-mock-keychain', '--disable-features=Translate,WebGPUService', '--disable-background-timer-throttling', '--disable-renderer-backgrounding',
  '--disable-backgrounding-occluded-windows',
  // What one page has the graphics card reckon holds up the drawing of all, and after a minute of it Chromium ends, the program with
  // it. None needs more than two dimensions.
  '--disable-3d-apis',
  // What pages ask for is answered here. These two close the roads that pass by: sockets and peer connections.
  '--host-resolver-rules=MAP * ~NOTFOUND', '--webrtc-ip-handling-policy=disable_non_proxied_udp',
  // What pages may store, in bytes. Each add-on gets three quarters of it, as much as its folder holds; Chromium's own measure is
  // most of the disk, and a full disk is a manuscript that cannot be saved.
  '--enable-features=StorageQuotaSettings:PoolSizeBytes/1430000000',
]

/** Lays the preferences of a new profile, and takes out of an old one's what the author cannot reach any more. */
function layPreferences(folder: string): void {
  const file = join(folder, 'Preferences')
  if (!existsSync(file)) {
    mkdirSync(folder, { recursive: true })
    return writeFileSync(file, JSON.stringify({ browser: { enable_spellchecking: false } }))
  }
  // A zoom key struck before the first page hears it is Chromium's own, which keeps its zoom for ever.
  const text = readFileSync(file, 'utf8')
  if (!text.includes('"per_host_zoom_levels"')) return
  try {
    const held = JSON.parse(text)
    delete held.partition?.per_host_zoom_levels
    writeFileSync(file, JSON.stringify(held))
  } catch { /* Chromium lays a broken one anew. */ }
}

/** Starts Chromium on a profile of its own, headless or not, with one app window that shows the given document. */
export function startChromium(profile: string, headless: boolean, document: string, ...more: string[]): Chromium {
  const program = findChromium()
  if (!program) throw new Error('Calvenor Writing needs Chromium: install it, or name it in CALVENOR_CHROMIUM.')
  // A bare name is looked for on the path by the system itself.
  if (/[\\/]/.test(program) && !existsSync(program)) throw new Error(`There is no Chromium at ${program}, which CALVENOR_CHROMIUM names.`)
  layPreferences(join(profile, 'Default'))
  layHyphens(profile)
  // Its sockets and temporary files lie in the profile, so a Chromium that was ended leaves nothing elsewhere. A path
  // that is too long for a socket stays with the system's own folder.
  const temporary = join(profile, 'tmp')
  rmSync(temporary, { recursive: true, force: true })
  mkdirSync(temporary)
  const first = join(temporary, 'first.html')
  writeFileSync(first, document)
  const child = spawn(program, [
    ...FLAGS, `--user-data-dir=${profile}`, ...(headless ? ['--headless=new', '--screen-info={1440x900}'] : []),
    // The second keeps a warning bar off the window.
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []), ...more, `--app=${pathToFileURL(first)}`,
  ], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    env: { ...process.env, ...(temporary.length < 60 ? { TMPDIR: temporary } : {}) },
    // A key that interrupts this process in a terminal must not reach Chromium, which would take unsaved text along.
    detached: process.platform !== 'win32',
  })
  const pipe = pipeOf(child)
  const gone = new Promise<void>(done => { child.once('exit', () => done()); child.once('error', () => done()) })
  // Its helpers outlive it for a moment and still write into the profile.
  const helpers = async () => {
    if (process.platform === 'win32' || !child.pid) return
    for (let waited = 0; groupRuns(child.pid); waited += 20) {
      if (waited >= 2000) { try { process.kill(-child.pid, 'SIGKILL') } catch { /* just gone */ } return }
      await new Promise(done => setTimeout(done, 20))
    }
  }
  return {
    pipe,
    async end() {
      pipe.send('Browser.close').catch(() => {})
      const late = setTimeout(() => child.kill('SIGKILL'), 2000)
      await gone
      clearTimeout(late)
      await helpers()
    },
  }
}

/**
 * Whether a process of the group still runs. One that has ended stays in it until the system has put it away, which
 * takes its time in some places and never happens in others, so on Linux each one's state is read.
 */
function groupRuns(group: number): boolean {
  try { process.kill(-group, 0) } catch { return false }
  if (process.platform !== 'linux') return true
  return readdirSync('/proc').some(name => {
    if (!/^\d/.test(name)) return false
    try {
      // The name before these fields may hold anything, a bracket too.
      const stat = readFileSync(`/proc/${name}/stat`, 'utf8')
      const [state, , itsGroup] = stat.slice(stat.lastIndexOf(')') + 2).split(' ')
      return Number(itsGroup) === group && state !== 'Z' && state !== 'X'
    } catch { return false }
  })
}

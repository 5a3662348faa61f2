import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { minimumSize } from '../common/zoom'
import { makeFolder } from './files/whole'
import { HOME } from './place'
import { callChromium, type Calling } from './shell/call'
import { Running } from './shell/instance'
import { quiet } from './windows/aside'
import { firstLook } from './windows/firstlook'

// The program's first script. Chromium takes longest at a start, so this one only calls it, and all else is read while it comes up.
// It is built by itself, in the older form of a module, which Node reads sooner: what it imports is not shared with the rest.

// The author's last sentences stand in a window until they are saved. A fault in this process must not take them along.
process.on('uncaughtException', fault => console.error('Something failed unseen:', fault))
process.on('unhandledRejection', fault => console.error('Something failed unseen:', fault))

// Each question to a drive that no longer answers keeps one of Node's threads, and there are four.
process.env.UV_THREADPOOL_SIZE ??= '16'

const rest = () => import('./start.js')

/** Where the program keeps what belongs to no project: settings, the list of projects, typefaces, packages. */
function userData(): string {
  const name = 'Calvenor Writing'
  if (process.env.CALVENOR_DATA) return process.env.CALVENOR_DATA
  if (process.platform === 'win32') return join(process.env.APPDATA ?? homedir(), name)
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support', name)
  return join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), name)
}

async function begin(): Promise<void> {
  const data = userData()
  makeFolder(data)
  const { ground, windowSize } = firstLook(data) ?? (await rest()).look(data)
  const least = minimumSize()
  const calling: Calling = {
    data, quiet: quiet(), title: 'Calvenor Writing', icon: readFileSync(join(HOME, 'assets/icon.png')), ground,
    // Smaller it never is, and a window that grows while its first page loads costs that page time.
    place: { width: Math.max(windowSize.width, least.width), height: Math.max(windowSize.height, least.height), maximised: windowSize.maximized },
  }
  const called = await callChromium(calling)
  await (await rest()).start(calling, called)
}

begin().catch((reason: Error) => {
  // A second start only calls the first one forward.
  if (reason instanceof Running) process.exit(0)
  console.error('The start stumbled:', reason.stack ?? reason)
  process.exit(1)
})

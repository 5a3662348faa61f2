// Gets a new machine ready with plain Node: the packages by the lock file, and Chromium through the
// system's package manager where that may be used. Says in one line what to install where it may not.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))

const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** The Chromium of this machine: the one the setting names, else the first found on the path, else null. */
export function findChromium() {
  if (process.env.CALVENOR_CHROMIUM) return process.env.CALVENOR_CHROMIUM
  for (const folder of (process.env.PATH ?? '').split(delimiter)) {
    for (const name of BROWSERS) {
      const file = join(folder, process.platform === 'win32' ? `${name}.exe` : name)
      if (existsSync(file)) return file
    }
  }
  return null
}

function run(command, args, quiet = false) {
  return spawnSync(command, args, { cwd: ROOT, stdio: quiet ? 'ignore' : ['ignore', 'ignore', 'inherit'], shell: process.platform === 'win32', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }).status === 0
}

export async function ready() {
  const lock = readFileSync(join(ROOT, 'package-lock.json'), 'utf8')
  const mark = join(ROOT, 'node_modules/.ready')
  if (!existsSync(mark) || readFileSync(mark, 'utf8') !== lock) {
    // npm writes its own list of them last, so a broken-off installation has none.
    if (!existsSync(join(ROOT, 'node_modules/.package-lock.json')) || existsSync(mark)) {
      console.log('installing the packages')
      if (!run('npm', ['ci', '--no-fund', '--no-audit'])) { console.error('The packages could not be installed: npm ci failed.'); process.exit(1) }
    }
    writeFileSync(mark, lock)
  }
  if (!findChromium()) {
    const mayInstall = process.platform === 'linux' && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
    if (mayInstall) {
      console.log('installing Chromium')
      run('apt-get', ['update', '-qq'], true)
      run('apt-get', ['install', '-y', '-qq', 'chromium'], true)
    }
    if (!findChromium()) { console.error('Calvenor Writing needs Chromium: install it, or name it in CALVENOR_CHROMIUM.'); process.exit(1) }
  }
}

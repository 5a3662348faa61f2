import { execFile } from 'node:child_process'
import { lstat } from 'node:fs/promises'
import { homedir, tmpdir } from 'node:os'
import { dirname, relative, isAbsolute, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'

const lies = (file: string, folder: string) => {
  const way = relative(folder, file)
  return way !== '' && !way.startsWith('..') && !isAbsolute(way)
}

/** Moves a file or folder to the system's recycle bin. */
export async function toBin(path: string): Promise<void> {
  // The package below passes over what is not there without a word.
  await lstat(path)
  const { default: trash } = await import('trash')
  await trash(path, { glob: false })
}

/** Whether an unattended run may really throw this away: only what lies where such runs make their files. */
export const mayBin = (path: string, data: string): boolean =>
  [data, tmpdir()].some(folder => lies(resolve(path), resolve(folder))) && resolve(path) !== homedir()

/** Opens a folder or an address with the program the system has for it. */
export async function openOutside(target: string): Promise<void> {
  const { default: open } = await import('open')
  const child = await open(target)
  child.on('error', fault => console.error(`"${target}" does not open:`, fault.message))
}

/** Shows a file selected in its folder, or at least the folder. */
export async function revealFile(file: string): Promise<void> {
  if (process.platform === 'darwin') return run('open', '-R', file)
  // Explorer answers with a code that says nothing.
  if (process.platform === 'win32') return run('explorer.exe', `/select,${file}`).catch(() => {})
  const shown = run('gdbus', 'call', '--session', '--dest', 'org.freedesktop.FileManager1', '--object-path', '/org/freedesktop/FileManager1',
    '--method', 'org.freedesktop.FileManager1.ShowItems', `["${pathToFileURL(file).href}"]`, '')
  return shown.catch(() => openOutside(dirname(file)))
}

const run = (program: string, ...args: string[]) => new Promise<void>((done, failed) => {
  execFile(program, args, { timeout: 10_000 }, fault => fault ? failed(fault) : done())
})

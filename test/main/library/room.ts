import { mkdtempSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { failed, type Or } from '../../../src/common/records'
import { createBook, createProject, openLibrary } from '../../../src/main/library'

/** A fresh library below a temporary folder, with a recycle bin one can look into. */
export function openRoom(): { root: string; binned(): string[]; refuseBin(refuse: boolean): void } {
  const root = mkdtempSync(join(tmpdir(), 'calvenor-library-'))
  process.on('exit', () => rmSync(root, { recursive: true, force: true }))
  const bin = join(root, 'bin')
  mkdirSync(bin)
  let refused = false
  let count = 0
  openLibrary({
    data: join(root, 'data'),
    system: {
      async bin(path) {
        await new Promise(done => setTimeout(done, 5))
        if (refused) throw new Error('the bin is full')
        renameSync(path, join(bin, `${++count} ${basename(path)}`))
      },
      picture: async () => null,
    },
    address: path => `/~file/${encodeURIComponent(path)}`,
  })
  return {
    root,
    binned: () => readdirSync(bin).map(name => name.replace(/^\d+ /, '')).sort(),
    refuseBin: refuse => { refused = refuse },
  }
}

/** The answer of a call that must not be refused. */
export function fine<T>(answer: Or<T>): T {
  if (failed(answer)) throw new Error(`refused: ${JSON.stringify(answer)}`)
  return answer
}

export const codeOf = (answer: unknown): string | undefined => failed(answer) ? answer.error.code : undefined

export const json = (...path: string[]): any => JSON.parse(readFileSync(join(...path), 'utf8'))

/** Writes a file the way another device does: its time is another one afterwards. */
export function fromOutside(file: string, value: unknown): void {
  writeFileSync(file, typeof value === 'string' ? value : JSON.stringify(value))
  const later = new Date(Date.now() + 5000)
  utimesSync(file, later, later)
}

/** A project with one volume in it. */
export function volume(root: string, name = 'Roman'): { project: string; book: string } {
  const project = fine(createProject({ name, author: 'A. Thor', parent: join(root, 'work') })).dir
  return { project, book: fine(createBook(project, 'Band eins')).dir }
}

export const docOf = (...paragraphs: string[]) => ({ blocks: paragraphs.map(t => ({ runs: [{ t }] })), notes: [], textures: [], footnotes: [] })

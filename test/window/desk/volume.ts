import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { TestContext } from 'node:test'
import type { Doc } from '../../../src/common/editor'
import { until, type Hands } from '../../kit/hands'
import { startProgram, type Program, type ProgramOptions } from '../../kit/program'

/** A chapter of plain paragraphs. */
export const chapter = (...paragraphs: string[]): Doc => ({ blocks: paragraphs.map(t => ({ runs: [{ t }] })), notes: [], textures: [], footnotes: [] })

/** Waits until these words of what was typed are on the disk: in the volume, or where the program keeps what it was told of. */
export async function known({ data }: Program, dir: string, ...words: string[]): Promise<void> {
  const folder = join(dir, 'manuscript')
  await until(`${words} on the disk`, () => {
    const text = [join(data, 'typed.jsonl'), ...existsSync(folder) ? readdirSync(folder).map(name => join(folder, name)) : []]
      .map(file => statSync(file, { throwIfNoEntry: false })?.isFile() ? readFileSync(file, 'utf8') : '').join('')
    return words.every(one => text.includes(one))
  })
}

export interface Opened { program: Program; page: Hands; dir: string; ids: string[] }

/** Starts the program with a book of these chapters open on the desk. */
export async function openBook(t: TestContext | null, chapters: readonly Doc[], { halves = [], ...options }: ProgramOptions & { halves?: [left: number, right: number] | [] } = {}): Promise<Opened> {
  const program = await startProgram(t, options)
  const chooser = program.page('chooser')
  await program.shown('chooser')
  const { dir, ids } = await chooser.run(async (parent, docs, halves) => {
    const { api } = window as any
    const project = await api.library.create({ name: 'Winter', author: 'A', parent })
    const { dir } = await api.books.create(project.dir, 'Snow', 'book')
    const ids: string[] = []
    for (const doc of docs) ids.push((await api.manuscript.create(dir, doc)).id)
    const read = await api.manuscript.read(dir)
    const tree = ids.map((id, at) => ({ type: 'chapter', id, title: `Chapter ${at + 1}` }))
    await api.manuscript.write(dir, tree, ids[halves[0] ?? 0], halves.map(at => ids[at]), { tree: read.tree, mtime: read.mtime })
    await api.settings.set('lang', 'en')
    api.library.pick(project.dir)
    return { dir, ids }
  }, join(program.data, 'books'), chapters as Doc[], halves as number[])
  await program.shown('working')
  const page = program.page('working')
  // In one go: a tile may be painted anew between a pointer's press and its release.
  await page.waitFor(() => {
    const tile = document.querySelector<HTMLElement>(':root[lang=en] body:not(.starting) [data-book]')
    tile?.click()
    return tile
  })
  await page.waitFor(() => document.querySelector('.stack p[data-block]'))
  return { program, page, dir, ids }
}

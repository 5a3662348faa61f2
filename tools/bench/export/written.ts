// A novel of 100,000 words on its way out of a volume: read from the disk, written as one file and put down beside it. And
// what pandoc takes to write the same text in the same format, where it is installed.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { countWords, text, type Block, type Doc } from '../../../src/common/editor'
import type { ExportFormat } from '../../../src/common/export'
import { gate } from '../../../src/main/export/chapters'
import { BUILT } from '../../../src/main/export/formats'
import { picturesOf } from '../../../src/main/export/pictures'
import { createBook, createProject, openLibrary, writeChapter, writeTree } from '../../../src/main/library'
import { load } from '../../../src/main/settings'
import { figure, median } from '../../../test/kit/figure'

const WORDS = 'the old man walked slowly over bridge and looked for long into dark water while snow fell on town where nobody had waited since morning'.split(' ')

/** A chapter whose sentences differ, for what repeats itself packs in no time. */
function chapter(seed: number): Doc {
  let state = seed
  const word = () => WORDS[(state = (state * 48271) % 2147483647) % WORDS.length]
  const sentence = (length: number) => `${Array.from({ length }, word).join(' ')}. `
  const blocks = Array.from({ length: 40 }, (_, at): Block => ({ runs: [{ t: sentence(12) }, { t: sentence(9), i: true }, { t: sentence(46) }, ...at % 10 ? [] : [{ t: '\uFFFC', o: `n${at}` }]] }))
  return { blocks, notes: [], textures: [], footnotes: [0, 10, 20, 30].map(at => ({ id: `n${at}`, runs: [{ t: sentence(10) }] })) }
}

/** The answer of a step that must not be refused. */
export function fine<T extends object>(answer: T): Exclude<T, { error: unknown }> {
  if ('error' in answer) throw new Error(JSON.stringify(answer.error))
  return answer as Exclude<T, { error: unknown }>
}

/** Lays a volume so many times as long as the novel into a project, and answers its folder. */
export function layNovel(project: string, title: string, times: number): string {
  const { dir } = fine(createBook(project, title))
  const docs = Array.from({ length: 38 * times }, (_, at) => chapter(at + 1))
  if (docs.reduce((sum, doc) => sum + countWords(text(doc)), 0) < 100_000 * times) throw new Error('the novel is too short')
  fine(writeTree(dir, docs.map((_, at) => ({ type: 'chapter', id: `c${at}`, title: `Chapter ${at + 1}` }))))
  docs.forEach((doc, at) => fine(writeChapter(dir, `c${at}`, doc, 0)))
  return dir
}

/** Lays the novel, or one so many times as long, into a project below a folder that goes with this process. */
export function novel(times = 1): { root: string; project: string; dir: string } {
  const root = mkdtempSync(join(tmpdir(), 'calvenor-bench-'))
  process.on('exit', () => rmSync(root, { recursive: true, force: true }))
  openLibrary({ data: join(root, 'data'), system: { bin: async () => {}, picture: async () => null }, address: path => path })
  load(join(root, 'data'))
  const project = fine(createProject({ name: 'Bench', author: 'A', parent: root })).dir
  return { root, project, dir: layNovel(project, 'Novel', times) }
}

export async function measure(format: ExportFormat): Promise<void> {
  const { root, dir } = novel()
  const write = async (as: ExportFormat, file: string) => {
    const plan = { format: as, chapters: null }
    const { chapters, book } = fine(await gate(dir, plan))
    writeFileSync(file, BUILT[as]({ chapters, book, plan, pictures: picturesOf(dir, chapters, new Set()) }))
  }
  const source = join(root, 'novel.md')
  await write('md', source)
  const times: number[] = []
  const pandoc: number[] = []
  for (let round = 0; round < 7; round++) {
    const start = performance.now()
    await write(format, join(root, `novel.${format}`))
    times.push(performance.now() - start)
    const begun = performance.now()
    if (spawnSync('pandoc', [source, '-o', join(root, `theirs.${format}`)]).status === 0) pandoc.push(performance.now() - begun)
  }
  figure(`export-${format}`, median(times), 'ms')
  if (pandoc.length) figure(`export-${format}-pandoc`, median(pandoc), 'ms')
  if (process.env.BENCH_ALL) console.log(times.map(Math.round).join(' '), '|', pandoc.map(Math.round).join(' '))
}

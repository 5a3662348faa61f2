// Prints what a document costs on its way into a volume, from the author's pick to the last chapter on the disk, and what
// pandoc takes to read the same file, where it is installed: `import <median> ms`. Without a file it is a novel of 100,000 words.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { layGround } from '../../src/main/addons/packages/ground'
import { zip } from '../../src/main/files'
import { endReading, preview, run } from '../../src/main/import'
import { createBook, createProject, openLibrary } from '../../src/main/library'
import { load } from '../../src/main/settings'
import { figure, median } from '../../test/kit/figure'

const root = mkdtempSync(join(tmpdir(), 'calvenor-bench-'))
process.on('exit', () => rmSync(root, { recursive: true, force: true }))
openLibrary({ data: join(root, 'data'), system: { bin: async () => {}, picture: async () => null }, address: path => path })
load(join(root, 'data'))
// Add-ons may bring readers, so the import looks for some.
layGround({ data: join(root, 'data'), version: '1.0.0', speaking: () => 'en', bin: async () => {}, address: path => path })

function novel(): string {
  const run = (text: string, props = '') => `<w:r><w:rPr>${props}</w:rPr><w:t xml:space="preserve">${text}</w:t></w:r>`
  const paragraph = run('The old man walked slowly over the bridge and looked for long into the ') + run('dark', '<w:i/>') + run(' water. '.padEnd(8 + 5 * 70, 'and the snow fell over the town, '))
  const chapter = `<w:p><w:pPr><w:outlineLvl w:val="0"/></w:pPr>${run('A chapter')}</w:p>${`<w:p>${paragraph}</w:p>`.repeat(30)}`
  const file = join(root, 'novel.docx')
  writeFileSync(file, zip([{ name: 'word/document.xml', data: `<w:document><w:body>${chapter.repeat(38)}</w:body></w:document>` }]))
  return file
}

/** The answer of a step that must not be refused. */
function fine<T extends object>(answer: T): T {
  if ('error' in answer) throw new Error(JSON.stringify(answer.error))
  return answer
}

const file = process.argv[2] ?? novel()
const project = fine(createProject({ name: 'Bench', author: '', parent: root })) as { dir: string }
const times: number[] = []
const pandoc: number[] = []
for (let round = 0; round < 5; round++) {
  const book = fine(createBook(project.dir, `Volume ${round}`)) as { dir: string }
  const start = performance.now()
  const seen = fine(await preview([file]))
  fine(await run(book.dir, [file], { split: true, title: 'Novel' }))
  times.push(performance.now() - start)
  await endReading()
  if (!process.argv[2] && 'files' in seen && seen.files[0].words < 100_000) throw new Error('the novel is too short')
  const begun = performance.now()
  if (spawnSync('pandoc', [file, '-t', 'native', '-o', join(root, 'read')]).status === 0) pandoc.push(performance.now() - begun)
}
figure('import', median(times), 'ms')
if (pandoc.length) figure('import-pandoc', median(pandoc), 'ms')

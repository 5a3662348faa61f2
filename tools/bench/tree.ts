// Prints what opening a volume of 300 chapters and a million words costs the main process: `tree <median> ms`.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { countWords } from '../../src/common/editor'
import { failed, type Or } from '../../src/common/records'
import { addChapters, createBook, createProject, openLibrary, readChapter, readTree, seconds, writeTree } from '../../src/main/library'

/**
 * Unwraps an answer or throws its error code, so a failed step ends the run instead of being timed
 * as a quick one.
 */
function fine<T>(answer: Or<T>): T {
  if (failed(answer)) throw new Error(answer.error.code)
  return answer
}

const root = mkdtempSync(join(tmpdir(), 'calvenor-bench-'))
// An exit handler can only do synchronous work, hence `rmSync`; it also runs when `fine` throws.
process.on('exit', () => rmSync(root, { recursive: true, force: true }))
openLibrary({ data: join(root, 'data'), system: { bin: async () => {}, picture: async () => null }, address: path => path })

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
const blocks = Array.from({ length: 50 }, () => ({ runs: [{ t: SENTENCE.repeat(5).trim() }] }))
// 300 chapters of 50 paragraphs with 5 sentences each make 75,000 sentences; at 16 words apiece
// that is 1,200,000 words.
if (300 * 50 * 5 * countWords(SENTENCE) < 1_000_000) throw new Error('the volume is too short')

const project = fine(createProject({ name: 'Bench', author: '', parent: root })).dir
const book = fine(createBook(project, 'Volume')).dir
const parts = Array.from({ length: 30 }, (_, part) => ({
  type: 'section', title: `Part ${part + 1}`,
  items: Array.from({ length: 10 }, (_, chapter) => ({ type: 'chapter', title: `Chapter ${chapter + 1}`, blocks, notes: [] })),
}))
const { made } = fine(addChapters(book, parts))
/**
 * The first write returns the tree with the chapters' ids; index 15 picks the first chapter of
 * Part 16, the 151st of 300. The second write stores it as the open one, which `readTree` hands to
 * `readChapter` below.
 */
const open = fine(writeTree(book, made, null)).tree.map(part => part.type === 'section' ? part.items[0].id : part.id)[15]
fine(writeTree(book, made, open))

const times: number[] = []
for (let run = 0; run < 51; run++) {
  const start = performance.now()
  const read = fine(readTree(book))
  fine(seconds(book))
  fine(readChapter(book, read.open))
  times.push(performance.now() - start)
}
times.sort((a, b) => a - b)
// Of 51 sorted times, index 25 has 25 on either side.
console.log(`tree ${times[times.length >> 1].toFixed(2)} ms`)

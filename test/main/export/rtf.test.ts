/*
 * Pins what the RTF writer produces, from single paragraphs to a whole book. The small cases wrap
 * their blocks in one chapter, write it and cut away what surrounds the body, so they state only
 * the code of the paragraph in question. The last test goes the other way and feeds a complete
 * file to the project's own RTF reader.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { SOFT, type Block, type Footnote, type Run } from '../../../src/common/editor'
import { rtf } from '../../../src/main/export/formats/rtf'
import type { OutChapter, Writing } from '../../../src/main/export/formats/shared'
import { readRtf } from '../../../src/main/import/rtf'
import { PNG, WEBP, everything } from './everything'

const block = (runs: string | Run[], shape: Partial<Block> = {}): Block => ({ ...shape, runs: typeof runs === 'string' ? [{ t: runs }] : runs })
/**
 * The number 2 is what the numbered heading in the first test builds on, giving 2.1.
 */
const chapter = (blocks: Block[], footnotes: Footnote[] = []): OutChapter => ({
  id: 'k', title: 'K', number: 2, unnumbered: false, role: null, titled: false, arabic: false, doc: { blocks, footnotes, notes: [], textures: [] },
})
const note = (id: string): Run => ({ t: '\uFFFC', o: id })
/**
 * Quotes have no rule at their side unless a case says so. A book in more replaces this one whole,
 * which is why such cases repeat the author.
 */
const written = (blocks: Block[], more: Partial<Writing> = {}, footnotes: Footnote[] = []) =>
  rtf({ chapters: [chapter(blocks, footnotes)], book: { author: '', typeset: { quoteRule: 0 } }, plan: null, pictures: [], ...more })
/**
 * The title's end, from the space before K to the line break, is 8 characters long. The last two
 * characters close the document and are cut off as well.
 */
const bodyOf = (text: string) => text.slice(text.indexOf(' K}\\par\n') + 8, -2)

test('each paragraph is written as its kind', () => {
  const numbered = { book: { author: '', typeset: { outlineHeads: true } } }
  // RTF takes characters as signed 16-bit numbers, so U+D55C, 54620, becomes 54620 - 65536 =
  // -10916. The emoji needs two of them, and the half pair at the end is dropped. The question
  // mark is what a reader without Unicode shows. Lengths are in twentieths of a point: a list at
  // depth 2 is indented 3 times 360, and a rule of 1.5 points is 30 wide.
  const cases: [block: Block, body: string, more?: Partial<Writing>][] = [
    [block([{ t: 'Tür', b: true }, { t: `a{b}\\c\t\u000B${SOFT}` }, { t: '', i: true }]), '\\pard\\ql\\sl360\\slmult1 {\\b T\\u252?r}a\\{b\\}\\\\c\\tab \\line \\par'],
    [block('☐\uD55C\u{1F600}\uD83D'), '\\pard\\ql\\sl360\\slmult1 \\u9744?\\u-10916?\\u-10179?\\u-8704?\\par'],
    [block('Schiff\u00ADfahrt U\u2011Boot'), '\\pard\\ql\\sl360\\slmult1 Schiff\\-fahrt U\\_Boot\\par'],
    [block('Intro', { form: 'h1' }), '\\pard\\ql\\outlinelevel1\\keepn\\sb360\\sa120 {\\b\\fs28 2.1 Intro}\\par', numbered],
    [block('a', { form: 'ul', depth: 2 }), '\\pard\\ql\\li1080\\fi-360\\sl360\\slmult1 \\u9642?\\tab a\\par'],
    [block('a', { form: 'todo', done: true }), '\\pard\\ql\\li360\\fi-360\\sl360\\slmult1 \\u9745?\\tab a\\par'],
    [block('a', { form: 'quote' }), '\\pard\\qj\\li440\\ri440\\fi0\\sb140\\sa140\\sl240\\slmult1 {\\fs20 a}\\par', { plan: { form: 'book' } }],
    [block('a', { form: 'quote' }), '\\pard\\ql\\brdrl\\brdrs\\brdrw30\\brsp120\\li480\\ri480\\fi0\\sb140\\sa140\\sl240\\slmult1 {\\fs22 a}\\par', { book: { author: '', typeset: { quoteRule: 1.5 } } }],
    [block(`a${SOFT}b`), '\\pard\\ql\\sl340\\slmult1 a\\line b\\par', { plan: { form: 'book' } }],
    [block('', { rule: true }), '\\pard\\ql\\brdrb\\brdrs\\brdrw10\\brsp120\\sl360\\slmult1 \\par'],
    [block('', { image: WEBP, source: 'Wer' }), '\\pard\\ql\\li0\\ri0\\sb60 {\\fs20 Wer}\\par', { pictures: everything().pictures }],
    [block('', { image: 'gone.png' }), '\\pard\\par'],
  ]
  for (const [one, body, more] of cases) assert.equal(bodyOf(written([one], more)), body)
})

test('the colour table has what the runs point at, from the notes too', () => {
  assert.match(written([block('a')]), /\n\{\\colortbl;\}\n/)
  // Colours are numbered from 1 as they first appear, and a repeated one keeps its number. "red"
  // is not a hex value and gets none. The second reference to the same note becomes a
  // cross-reference to the first, and the one without a footnote leaves nothing.
  const text = written([block([{ t: 'a', c: '#A8342A', m: '#FFFFFF', b: true }, note('n'), { t: 'b', c: '#A8342A' }, { t: 'c', c: 'red' }, note('n'), note('gone')])], {}, [{ id: 'n', runs: [{ t: 'See', c: '#000001' }] }])
  assert.match(text, /\{\\colortbl;\\red168\\green52\\blue42;\\red255\\green255\\blue255;\\red0\\green0\\blue1;\}/)
  assert.ok(text.includes('{\\b\\cf1\\highlight2 a}{\\*\\bkmkstart note1}{\\super\\chftn}{\\footnote \\pard\\plain\\fs20{\\super\\chftn} {\\cf3 See}}{\\*\\bkmkend note1}{\\cf1 b}c{\\field{\\*\\fldinst {NOTEREF note1 \\\\f \\\\h}}{\\fldrslt {\\super 1}}}\\par'))
})

test('tables reach from edge to edge, and a short row is filled', () => {
  // Four cells in three columns make a second row with two empty ones. Each row spans 9026, so the
  // edges are its thirds, rounded. The alignments go by cell and not by column, so the fourth
  // centres y.
  const text = written([block('Name\u001F\u001Fx\u001Fy', { form: 'table', cols: 3, aligns: ['', '', '', 'center'] })])
  assert.deepEqual(Array.from(text.matchAll(/\\cellx(\d+)/g), ([, edge]) => Number(edge)), [3009, 6017, 9026, 3009, 6017, 9026])
  assert.match(text, /\\pard\\intbl\\ql \{\\b Name\}\\cell.*\n.*\\pard\\intbl\\qc y\\cell\\pard\\intbl\\ql \\cell\\pard\\intbl\\ql \\cell\\row\n\\pard\\par/)
})

test('a picture lies in the file with its line beneath', () => {
  const { pictures } = everything()
  // Half of the width 9026 is 4513, and at 60 by 40 pixels the height is 4513 * 40 / 60, rounded
  // to 3009. The 4513 left over are split into 2257 and 2256, which puts the line right under the
  // picture.
  const text = bodyOf(written([block('', { image: PNG, width: 50, align: 'center', source: 'Wer' })], { pictures }))
  assert.match(text, /^\\pard\\qc\\keepn\{\\pict\\pngblip\\picw60\\pich40\\picwgoal4513\\pichgoal3009 89504e47[\da-f]+\}\\par\n\\pard\\ql\\li2257\\ri2256\\sb60 \{\\fs20 Wer\}\\par$/)
})

test('a book that has everything is plain ASCII in closed groups, and reads back', () => {
  const { chapters, book, pictures } = everything()
  const text = rtf({ chapters, book, pictures, plan: { titlePage: true } })
  assert.doesNotMatch(text, /[^\n -~]/)
  assert.equal(text.match(/\\pagebb\\/g)?.length, chapters.length - 1)
  let depth = 0
  // A backslash is matched together with the character after it, so escaped braces are not
  // counted. The depth may reach 0 only at the last character, which means that one group holds
  // the whole file.
  for (const { 0: sign, index } of text.matchAll(/\\[^]|[{}]/g)) {
    depth += sign === '{' ? 1 : sign === '}' ? -1 : 0
    assert.equal(depth === 0, index === text.length - 1)
  }
  const read = readRtf(Buffer.from(text))
  assert.ok(!('error' in read))
  // The runs are joined without a gap, so words are found even where a change of style splits
  // them.
  const said = read.doc.blocks.map(({ runs }) => runs.map(({ t }) => t).join('')).join('\n')
  for (const words of ['Γλώσσες 언어 🌍', 'Salt & <Harbour>', '{braces}, \\backslash, <tags>', 'عربية', 'v = s/t', 'Weir, Ann: Harbours, 2021.']) assert.ok(said.includes(words), words)
  assert.doesNotMatch(said, /left out/)
})

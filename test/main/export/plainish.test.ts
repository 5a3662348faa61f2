/*
 * Pins the exact text that the Markdown and plain-text writers produce, and the file names given
 * to chapters. Small helpers build the least chapter and writing the exporters accept, and the
 * tests run lists of input and expected output through them. Nothing is shared that a test
 * changes, so each test can run alone. Since whole strings are compared, a change in spacing or
 * blank lines fails as surely as one in wording.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { SOFT, type Block, type Footnote, type Run } from '../../../src/common/editor'
import { fileName, markdown } from '../../../src/main/export/formats/markdown'
import { plain } from '../../../src/main/export/formats/plain'
import type { OutChapter, Writing } from '../../../src/main/export/formats/shared'

/**
 * A bare string becomes a single run without marks. The runs are set after the shape is spread, so
 * they win over runs in the shape.
 */
const block = (runs: string | Run[], shape: Partial<Block> = {}): Block => ({ ...shape, runs: typeof runs === 'string' ? [{ t: runs }] : runs })
/**
 * The title doubles as the id, so chapters in one writing need different titles to have different
 * ids.
 */
const chapter = (title: string, blocks: Block[], footnotes: Footnote[] = [], number = 1): OutChapter => ({
  id: title, title, number, unnumbered: false, role: null, titled: false, arabic: false, doc: { blocks, footnotes, notes: [], textures: [] },
})
/**
 * What a test passes in more replaces these defaults whole; a given book is not merged with
 * anything.
 */
const writing = (chapters: OutChapter[], more: Partial<Writing> = {}): Writing => ({ chapters, book: null, plan: null, pictures: [], ...more })
/**
 * The id has to match a footnote of the same chapter for its text to be found.
 */
const note = (id: string): Run => ({ t: '\uFFFC', o: id })
const outline = { author: '', title: 'Gezeiten', typeset: { outlineHeads: true, outlineFigures: true } }

test('each kind of paragraph is written as Markdown and as plain text say it', () => {
  // An inner list counts for itself and the outer one goes on after it, so "drei" is 2. Markdown
  // indents from the depth at which the list begins, while plain text keeps the true depth. Table
  // cells are cut into rows by the number of columns: three cells in two columns leave the last
  // one empty. In plain text a column is as wide as its longest cell plus two spaces, so "Name" is
  // followed by three spaces to match "Ann|a". A space at the end of a marked run moves outside
  // its signs.
  const cases: [blocks: Block[], md: string, txt: string][] = [
    [[block('eins', { form: 'ol' }), block('zwei', { form: 'ol', depth: 1 }), block('drei', { form: 'ol' })], '1. eins\n   1. zwei\n2. drei', '1. eins\n  a) zwei\n2. drei'],
    [[block('a', { form: 'ul' }), block('b', { form: 'todo', done: true, depth: 1 }), block('c', { form: 'ul', depth: 2 })], '- a\n  - [x] b\n    - c', '• a\n  [x] b\n    ▪ c'],
    // A list may begin further in than it goes on.
    [[block('a', { form: 'ol', depth: 1 }), block('b', { form: 'ol', depth: 1 }), block('c', { form: 'ol', depth: 2 }), block('d', { form: 'ol' })],
      '1. a\n2. b\n   1. c\n1. d', '  a) a\n  b) b\n    i. c\n1. d'],
    [[block(`eins${SOFT}zwei`, { form: 'quote' })], '> eins  \n> zwei', '    eins\n    zwei'],
    [[block(`Auf${SOFT}und ab`, { form: 'h2' })], '### Auf und ab', 'Auf\nund ab'],
    [[block([{ t: 'Das ' }, { t: 'Wort ', b: true, i: true, d: true }, { t: 'steht.' }])], 'Das ***~~Wort~~*** steht.', 'Das Wort steht.'],
    [[block('Name\u001FAlter\u001FAnn|a\u001F7', { form: 'table', cols: 2, source: 'Wer' })], 'Wer\n\n| Name | Alter |\n| --- | --- |\n| Ann\\|a | 7 |', 'Wer\n\nName   Alter\nAnn|a  7'],
    [[block('a\u001Fb\u001Fc', { form: 'table', cols: 2 })], '| a | b |\n| --- | --- |\n| c |  |', 'a  b\nc'],
    [[block('', { image: 'meer.png', source: 'Foto: A' })], '![](file:///%29/meer.png)  \nFoto: A', 'Foto: A'],
    [[block('', { image: 'weg.png' }), block('', { rule: true })], '---', '---'],
  ]
  // The closing bracket in the address would end the Markdown link early, so %29 is expected. The
  // other picture, weg.png, is not listed here and has no line of its own, so it leaves no trace
  // in the output.
  const pictures = [{ name: 'meer.png', href: 'file:///)/meer.png', extension: '.png', data: new Uint8Array(), wide: 0, high: 0 }]
  for (const [blocks, md, txt] of cases) {
    // Plain text gets no pictures at all, yet the line beneath one is still expected.
    assert.equal(markdown(writing([chapter('K', blocks)], { pictures })), `# K\n\n${md}\n`)
    assert.equal(plain(writing([chapter('K', blocks)])), `K\n\n${txt}\n`)
  }
})

test('what the author wrote is never read as a sign of Markdown', () => {
  // A sign is escaped only where it could be read as Markdown: the underscores of snake_case stay
  // as they are, those around _x_ do not. A number with a full stop matters at the start of a
  // line, also after a soft break, but not within one. Spaces that begin a line are dropped, as
  // four of them would make it code. A colon after a note at the start would turn it into a note's
  // definition.
  const cases: [runs: string | Run[], md: string][] = [
    ['5 * 3 <tags> \\a snake_case _x_ AT&T &amp; [a](b) $5 | ~', '5 \\* 3 \\<tags> \\\\a snake_case \\_x\\_ AT&T \\&amp; \\[a](b) \\$5 \\| \\~'],
    [`- Hallo${SOFT}1. Mai${SOFT}z. B.${SOFT}# 4${SOFT}---`, '\\- Hallo  \n1\\. Mai  \nz\\. B.  \n\\# 4  \n\\---'],
    ['    Set in – 3. Mai, #4', 'Set in – 3. Mai, #4'],
    [[{ t: `Du${SOFT}  - ich${SOFT}${SOFT}    wir${SOFT}` }, { t: ' # ihr', i: true }], 'Du  \n\\- ich  \n  \nwir  \n*# ihr*'],
    [[{ t: `Du${SOFT}` }, { t: ' > ihr' }], 'Du  \n\\> ihr'],
    // Marks that go on are not written anew, for asterisks side by side are read as others.
    [[{ t: 'Er: "', i: true }, { t: 'Nein', i: true, b: true }, { t: '!" ', i: true, c: '#112233' }, { t: 'Ja', d: true }], '*Er: "**Nein**!"* ~~Ja~~'],
    [[{ t: 'a', b: true, i: true }, { t: 'b', i: true }, note('a'), { t: 'c', i: true }], '***a**b*[^1]*c*'],
    // An asterisk between a letter and a dash or quotation mark would be one of the author's.
    [[{ t: 'No—', i: true }, { t: 'she said' }, { t: '“so”', b: true, i: true }, { t: ', ' }, { t: '(yes)', i: true }], '*No*—she said“***so”***, *(yes)*'],
    // Between a letter and another sign, too.
    [[{ t: 'con' }, { t: 'ver', i: true, d: true }, { t: 'sion ' }, { t: 'un', b: true }, { t: 'ju', b: true, d: true }, { t: 'st', b: true }], 'con~~ver~~sion **un~~ju~~st**'],
    [[{ t: 'a' }, { t: '–', i: true }, { t: 'b' }], 'a–b'],
    [[note('a'), { t: ': b' }], '[^1]\\: b'],
    // Where the signs of several marks would run into one another, those of whole words are left.
    [[{ t: 'Er ', i: true }, { t: 'kam (', b: true, i: true }, { t: ')so weiter', b: true }, { t: ' @', i: true }], '*Er **kam*** **()so weiter** *\\@*'],
  ]
  // The title already follows a heading sign, so a # at its start needs no escape. The next check
  // covers those at the end, which Markdown would take as closing the heading and drop.
  for (const [runs, md] of cases) assert.equal(markdown(writing([chapter('#1 <K>', [block(runs)])])), `# #1 \\<K>\n\n${md}\n`)
  assert.equal(markdown(writing([chapter('Room ##', [block('In C#', { form: 'h1' }), block('# {#a}', { form: 'h2' })])])), '# Room \\#\\#\n\n## In C\\#\n\n### \\# \\{#a}\n')
})

test('notes of several chapters keep apart, and headings and figures wear the numbers of the paper', () => {
  // Both chapters get the same blocks and the same note id, so only the chapter number can keep
  // their notes apart.
  const blocks = [block([{ t: 'Wort' }, note('a'), { t: '.' }]), block('Kopf', { form: 'h1' }), block('', { image: 'x.png', source: 'Quelle' })]
  const chapters = [1, 2].map(at => chapter(`K${at}`, blocks, [{ id: 'a', runs: [{ t: `Note${SOFT}${at}` }] }], at))
  const both = markdown(writing(chapters, { book: outline }))
  // The book's title takes the top level, which moves chapters and headings down by one. The
  // second line of a note is indented by four spaces to stay part of it.
  assert.match(both, /^# Gezeiten\n\n## K1\n\nWort\[\^1-1\]\.\n\n### 1\.1 Kopf\n\nFig\. 1\.1: Quelle\n\n\[\^1-1\]: Note {2}\n {4}1\n\n## K2\n/)
  assert.match(both, /\[\^2-1\]: Note {2}\n {4}2\n$/)
  // With one chapter there is nothing to keep apart, so the number of the chapter falls away.
  assert.match(markdown(writing(chapters.slice(0, 1))), /Wort\[\^1\]\./)
  // The plan's own word replaces "Fig.". Plain text leaves out both the sign of a note and its
  // text.
  const text = plain(writing(chapters, { book: outline, plan: { figureWord: 'Abb.' } }))
  assert.match(text, /\nWort\.\n\n1\.1 Kopf\n\nAbb\. 1\.1: Quelle\n\nK2\n/)
  assert.doesNotMatch(text, /Note/)
})

test('an element goes as its words, in a note too', () => {
  const element = { t: '\uFFFC', formula: 'f' } as Run
  // The same element stands in the text and, in bold, in the note, so both ways of writing it are
  // seen in one output.
  const one = chapter('K', [block([element, { t: ' gilt' }, note('a')])], [{ id: 'a', runs: [{ t: 'siehe ' }, { ...element, b: true }] }])
  one.doc.elements = [{ id: 'f', kind: 'formula', alt: 'a²' }]
  assert.equal(markdown(writing([one])), '# K\n\na² gilt[^1]\n\n[^1]: siehe **a²**\n')
  // The pieces hold ready markup by element id, here for the one chapter. It is used in the text,
  // while the note keeps the words.
  assert.equal(markdown(writing([one], { pieces: [{ f: '$a^2$' }] })), '# K\n\n$a^2$ gilt[^1]\n\n[^1]: siehe **a²**\n')
  // Without words it is still there, in a table's cell too.
  const wordless = chapter('K', [block([{ t: 'a\u001F' }, element], { form: 'table' })])
  wordless.doc.elements = [{ id: 'f', kind: 'formula' }]
  assert.match(markdown(writing([wordless], { pieces: [{ f: '$a^2$' }] })), /\| a \| \$a\^2\$ \|/)
})

test('a chapter gives its file a name every system takes', () => {
  // The position counts from 0 and is written from 1 with at least two digits: 2 gives 03 and 99
  // gives 100. A title that is missing or has only dots falls back to "Dokument". The long one is
  // cut between whole characters: 3 bytes for "01 ", 57 times 4, 3 for the last syllable and 3 for
  // ".md" make 237.
  const cases: [title: string | null, at: number, extension: string, name: string][] = [
    ['Kapitel 1: Der Sturm?', 2, 'md', '03 Kapitel 1 Der Sturm.md'], ['...', 0, 'txt', '01 Dokument.txt'], [null, 99, 'txt', '100 Dokument.txt'],
    // No disk takes a name of more than 255 bytes.
    ['긴 '.repeat(90), 0, 'md', `01 ${'긴 '.repeat(57)}긴.md`],
  ]
  for (const [title, at, extension, name] of cases) assert.equal(fileName(title, at, extension), name)
})

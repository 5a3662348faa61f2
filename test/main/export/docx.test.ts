/*
 * Unzips what the docx writer returns and matches regular expressions against the XML of its
 * parts, so the tests pin exact markup, ids and sizes. Most tests build a writing from a few
 * blocks and pass it through partsOf, or through bodyOf when only the document body matters. The
 * full sample book serves where references between parts, or the way back through the docx reader,
 * are checked. No test leaves anything behind for another, so their order is free. One test also
 * looks at the rtf writer, for title, author and language.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { SOFT, text, type Block, type Footnote, type Run } from '../../../src/common/editor'
import { docx } from '../../../src/main/export/formats/docx'
import { rtf } from '../../../src/main/export/formats/rtf'
import { spokenChapters, type OutChapter, type Writing } from '../../../src/main/export/formats/shared'
import { unzip } from '../../../src/main/files'
import { readDocx } from '../../../src/main/import/docx'
import { JPEG, PNG, everything } from './everything'
import { wellFormed } from './wellformed'

/**
 * A plain string becomes one run without marks, so block('a') is { runs: [{ t: 'a' }] }. The runs
 * come after the spread and therefore win over any in the shape.
 */
const block = (runs: string | Run[], shape: Partial<Block> = {}): Block => ({ ...shape, runs: typeof runs === 'string' ? [{ t: runs }] : runs })
/**
 * The title doubles as the id. That is why a run with j: 'K' finds the default chapter, and why
 * two chapters made without a title share one id.
 */
const chapter = (blocks: Block[], footnotes: Footnote[] = [], title = 'K'): OutChapter => ({
  id: title, title, number: 1, unnumbered: false, role: null, titled: false, arabic: false, doc: { blocks, footnotes, notes: [], textures: [] },
})
/**
 * The text of an anchor is the single character U+FFFC; which note it means is told by o alone,
 * looked up among the footnotes of its own chapter.
 */
const note = (id: string): Run => ({ t: '\uFFFC', o: id })

/**
 * What a test passes in wins over the empty defaults. Each part is decoded as UTF-8, pictures too,
 * so for those only the name in the map is of use.
 */
function partsOf(writing: Partial<Writing>): Map<string, string> {
  const read = unzip(docx({ chapters: [], book: null, plan: null, pictures: [], ...writing }))
  assert.ok('files' in read)
  return new Map([...read.files].map(([name, data]) => [name, Buffer.from(data).toString()]))
}
/**
 * The s flag lets the dot run over line breaks. If there were no body, exec would give null and
 * the index would throw, which fails the test as well.
 */
const bodyOf = (writing: Partial<Writing>) => /<w:body>(.*)<\/w:body>/s.exec(partsOf(writing).get('word/document.xml')!)![1]
/**
 * Gives the first capture group of every match, in order and with duplicates kept. The expression
 * needs the g flag, since matchAll throws without it.
 */
const all = (text: string, what: RegExp) => Array.from(text.matchAll(what), ([, found]) => found)

test('a book that has everything makes a sound package', () => {
  const { chapters, book, pictures } = everything()
  for (const form of ['edit', 'book'] as const) {
    const parts = partsOf({ chapters, book, pictures, plan: { form, titlePage: true, contents: true } })
    for (const [name, text] of parts) if (/\.(?:xml|rels)$/.test(name)) wellFormed(text, name)
    const [types, relations, document, styles, numbering, notes] = ['[Content_Types].xml', 'word/_rels/document.xml.rels', 'word/document.xml', 'word/styles.xml', 'word/numbering.xml', 'word/footnotes.xml']
      .map(name => parts.get(name)!)
    // What one part names, the other has.
    const known = (named: string[], there: string[]) => { assert.ok(named.length); for (const name of named) assert.ok(there.includes(name), name) }
    // Targets are written relative to word/, hence the prefix before they are compared with the
    // names in the package. As known also refuses an empty list, an expression that no longer
    // matches anything fails here instead of passing unnoticed.
    known(all(relations, /Target="([^"]+)"/g).map(name => `word/${name}`), [...parts.keys()])
    known(all(document, /r:embed="([^"]+)"/g), all(relations, /Id="([^"]+)"/g))
    known(all(document + notes, /<w:[pr]Style w:val="([^"]+)"/g), all(styles, /w:styleId="([^"]+)"/g))
    known(all(document, /<w:numId w:val="(\d+)"/g), all(numbering, /<w:num w:numId="(\d+)"/g))
    // Links to chapters and repeated note numbers both go by bookmark name, so each name used
    // needs a bookmarkStart in the same document.
    known(all(document, /(?:w:anchor="|NOTEREF )(\w+)/g), all(document, /<w:bookmarkStart [^>]*w:name="(\w+)"/g))
    known([...parts.keys()].flatMap(name => all(name, /\.(\w+)$/g)), all(types, /Extension="(\w+)"/g))
    // Each note is pointed at once and in its order, for there are readers that go by the order alone.
    assert.deepEqual(all(document, /<w:footnoteReference w:id="(\d+)"/g), all(notes, /<w:footnote w:id="(\d+)"/g))
    // These are traces of what must not get out: a bare anchor character, the run marked as left
    // out, and the note and chapter whose texts begin with "Nobody reads".
    assert.doesNotMatch(document + notes, /\uFFFC|left out|Nobody reads/)
  }
})

test('the contents stand once, where an empty document keeps their place', () => {
  // Takes the first word of each text and field instruction, so empty paragraphs add nothing and
  // the order of the words shows where the contents landed.
  const order = (title: string) => all(bodyOf({ chapters: ['Cover', title, 'One'].map(title => chapter([block('')], [], title)), plan: { contents: true } }), /<w:(?:t|instrText)[^>]*>\s*(\w+)/g)
  assert.deepEqual(order('Inhaltsverzeichnis'), ['Cover', 'Inhaltsverzeichnis', 'TOC', 'Update', 'One'])
  // No title here is taken for that of the contents, so they go to the front under a heading of
  // their own.
  assert.deepEqual(order('Foreword'), ['Contents', 'TOC', 'Update', 'Cover', 'Foreword', 'One'])
})

test('what an author wrote comes back out of the document, in its order', () => {
  const { chapters, pictures } = everything()
  const read = readDocx(docx({ chapters, book: null, plan: null, pictures }))
  assert.ok(!('error' in read))
  const bare = (text: string) => text.replace(/[\0-\x08\x0B\uFFFC\uFFFF\uD800]/gu, '')
  // A second anchor of one note comes back as its number.
  const lines = text(read.doc).split('\n').map(line => bare(line).replace('once more2.', 'once more.').replace(/^[☑☐] /, ''))
  // The search goes on behind the last hit. Extra lines in between are allowed, but a line out of
  // order, or one written once where the author has it twice, is not found.
  let at = 0
  for (const { title, doc } of spokenChapters(chapters)) {
    // Each block is put into a copy of its document, so that its text is taken with the notes and
    // elements of that document at hand. Empty pieces are dropped, as from a chapter without a
    // title.
    for (const line of [title, ...doc.blocks.flatMap(block => text({ ...doc, blocks: [block] }).split('\u001F'))].map(bare).filter(Boolean)) {
      const found = lines.indexOf(line, at)
      assert.ok(found >= 0, line)
      at = found + 1
    }
  }
})

test('each paragraph is written as its kind', () => {
  const left = '<w:jc w:val="left"/>'
  const run = (text: string, marks = '') => `<w:r>${marks && `<w:rPr>${marks}</w:rPr>`}<w:t xml:space="preserve">${text}</w:t></w:r>`
  const both = '<w:jc w:val="both"/>'
  const rule = '<w:pBdr><w:bottom w:val="single" w:sz="6" w:space="6" w:color="auto"/></w:pBdr>'
  const cases: [block: Block, edit: string, book?: string][] = [
    [block([{ t: 'a', b: true, i: true, d: true, u: true, l: 'de-DE' }, { t: `b${SOFT}`, l: 'deu' }]),
      `${run('a', '<w:b/><w:i/><w:strike/><w:lang w:val="de-DE"/>')}<w:r><w:t xml:space="preserve">b</w:t><w:br/><w:t xml:space="preserve"></w:t></w:r>`],
    [block('a\u00ADb\u2011c'), run('a').replace('</w:r>', '<w:softHyphen/><w:t xml:space="preserve">b</w:t><w:noBreakHyphen/><w:t xml:space="preserve">c</w:t></w:r>')],
    [block('a', { align: 'left' }), run('a'), `<w:pPr>${left}</w:pPr>${run('a')}`],
    [block('a', { align: 'justify' }), `<w:pPr>${both}</w:pPr>${run('a')}`, `<w:pPr>${both}</w:pPr>${run('a')}`],
    [block('', { rule: true }), `<w:pPr>${rule}</w:pPr>${run('')}`, `<w:pPr>${rule}${both}</w:pPr>${run('')}`],
    [block('a', { form: 'h2', align: 'center' }), `<w:pPr><w:pStyle w:val="Heading3"/>${left}</w:pPr>${run('a')}`],
    [block('a', { form: 'todo', done: true, depth: 2 }), `<w:pPr><w:ind w:left="1080" w:hanging="360"/>${left}</w:pPr>${run('☑ ')}${run('a')}`],
    [block('a', { form: 'ul', depth: 9 }), `<w:pPr><w:numPr><w:ilvl w:val="4"/><w:numId w:val="1"/></w:numPr>${left}</w:pPr>${run('a')}`],
    [block('a', { form: 'quote' }), `<w:pPr><w:pStyle w:val="Quote"/></w:pPr>${run('a')}`],
    [block([{ t: 'a', j: 'K' }, { t: 'b', j: 'gone' }]), `<w:hyperlink w:anchor="ch1">${run('a')}</w:hyperlink>${run('b')}`],
  ]
  for (const [one, edit, book] of cases) {
    // The expected text starts with the end of a paragraph before it, so the block must be the
    // last paragraph and match from its very first tag.
    assert.ok(bodyOf({ chapters: [chapter([one])] }).endsWith(`</w:p><w:p>${edit}</w:p>`), edit)
    if (book) assert.ok(bodyOf({ chapters: [chapter([one])], plan: { form: 'book' } }).endsWith(`</w:p><w:p>${book}</w:p>`), book)
  }
})

test('every list counts from one, and where a point stands further out than all before it', () => {
  const points = (...depths: number[]) => depths.map(depth => block('x', { form: 'ol', depth }))
  const parts = partsOf({ chapters: [chapter([...points(0, 1, 0), block('a'), ...points(0)]), chapter([...points(2, 0, 0, 2, 1, 0)])] })
  // In the second chapter depth 2 opens list 4, and the 0 further out opens 5, which also takes
  // the next 0 and 2. The 1 after them gets list 6, and the last 0 list 7.
  assert.deepEqual(all(parts.get('word/document.xml')!, /<w:numId w:val="(\d+)"/g).map(Number), [2, 2, 2, 3, 4, 5, 5, 5, 6, 7])
  // The first piece is what precedes the first list and the second is list 1, which the bullets
  // use. Lists 2 to 7 remain.
  const nums = parts.get('word/numbering.xml')!.split('<w:num ').slice(2)
  const anew = nums.map(num => all(num, /<w:startOverride w:val="(\d+)"/g).join(''))
  // One digit for each of the five levels. List 7 starts its outer level at 3, because two points
  // of that level were already counted in list 5.
  assert.deepEqual(anew, ['11111', '11111', '11111', '11111', '11111', '31111'])
})

test('notes are counted through the book, and a second anchor points at the first', () => {
  const parts = partsOf({ chapters: [
    chapter([block([note('a'), note('b'), note('a')])], [{ id: 'a', runs: [{ t: 'eins' }] }, { id: 'b', runs: [{ t: 'zwei', j: 'K' }] }, { id: 'c', runs: [{ t: 'nie' }] }]),
    chapter([block([note('a'), note('none')])], [{ id: 'a', runs: [{ t: 'drei' }] }]),
  ] })
  const document = parts.get('word/document.xml')!
  // Note ids start at 2, though the first note shows as 1. The second anchor of 'a' adds no
  // reference, nor does 'none', which has no note. The 'a' of the second chapter is a note of its
  // own and gets 4.
  assert.deepEqual(all(document, /<w:footnoteReference w:id="(\d+)"/g), ['2', '3', '4'])
  assert.match(document, /w:name="note2"\/>.*NOTEREF note2 .*<w:t>1<\/w:t>/)
  assert.deepEqual(all(parts.get('word/footnotes.xml')!, /preserve">([^<]+)</g).filter(text => text !== ' '), ['eins', 'zwei', 'drei'])
})

test('pictures stand in their size, with their line beneath', () => {
  const { pictures } = everything()
  // Of four pictures three get a size, as the file of one is gone. At 50 percent the width is
  // 2865755, half of the full 5731510.
  const shown = bodyOf({ pictures, book: { author: '' }, chapters: [chapter([
    block('', { image: PNG, width: 50, align: 'center', source: 'Wer' }), block('', { image: JPEG, ratio: '2:1' }), block('', { image: 'gone.png' }), block('', { image: PNG, ratio: '1:4' }),
  ])] })
  // One that would be taller than the sheet is smaller.
  assert.deepEqual(all(shown, /<wp:extent cx="(\d+)"/g), ['2865755', '5731510', '1984375'])
  // The line beneath is as wide as its picture: the sheet has 9026 twentieths of a point, the
  // picture half, and the other 4513 are shared out as 2257 and 2256.
  assert.match(shown, /<w:keepNext\/><w:jc w:val="center"\/>.*<w:ind w:left="2257" w:right="2256"\/>.*Wer.*<w:p\/>/)
})

test('a heading stands on the page of what follows, and a table on that of its line', () => {
  const parts = partsOf({ chapters: [chapter([block('a', { form: 'table', cols: 1, source: 'Wer' })])] })
  assert.equal(all(parts.get('word/styles.xml')!, /heading (\d)"\/><w:pPr><w:keepNext\/>/g).join(), '1,2,3,4')
  // The lookahead stops at the end of the paragraph, so keepNext has to belong to the very
  // paragraph that holds the line.
  assert.match(parts.get('word/document.xml')!, /<w:pPr><w:keepNext\/><\/w:pPr>(?:(?!<\/w:p>).)*Wer/)
})

test('a quotation has the bar of the volume, in points', () => {
  // Border widths in a docx count eighths of a point: 1.5 gives 12, and the default of 16 is 2
  // points. At 0 there is no border to find, hence undefined.
  const bar = (quoteRule?: number) => /<w:left w:val="single" w:sz="(\d+)"/.exec(partsOf({ book: { author: '', typeset: quoteRule === undefined ? {} : { quoteRule } } }).get('word/styles.xml')!)?.[1]
  assert.deepEqual([bar(), bar(1.5), bar(12), bar(0)], ['16', '12', '96', undefined])
})

test('a file for a word processor says whose book it is, and in which language', () => {
  const writing = { chapters: [], plan: null, pictures: [], book: { title: 'Tür & Tor', author: 'Ada', languages: ['en-US'] } }
  const parts = partsOf(writing)
  assert.match(parts.get('docProps/core.xml')!, /<dc:title>Tür &amp; Tor<\/dc:title><dc:creator>Ada<\/dc:creator><dc:language>en-US</)
  assert.match(parts.get('word/styles.xml')!, /<w:lang w:val="en-US"\/><\/w:rPr><\/w:rPrDefault>/)
  // RTF writes ü as its code 252 with a question mark for old readers, and leaves the & as it is,
  // where XML has to escape it. 1033 is the language number of en-US.
  assert.match(rtf(writing), /\\deflang1033.*\{\\info\{\\title T\\u252\?r & Tor\}\{\\author Ada\}\}\n\\f0\\fs24\\lang1033\n/s)
})

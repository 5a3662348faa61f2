/*
 * Tests how an imported document becomes chapters: outlineBy finds beginnings by their look, and
 * chapters cuts by a plan that may name a level, a title and blocks to skip. Small Word,
 * OpenDocument, RTF, Markdown and EPUB files are built in memory, read through taken, cut, and
 * compared as titles followed by the lines of each chapter. In those lines a heading shows as [h1]
 * to [h3], a footnote mark as ¤ with its text, a line break as a slash. Cutting leaves the
 * document itself unchanged, so one reading can serve several plans.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { LookRule } from '../../../src/common/importing'
import { chapters } from '../../../src/main/import/cut'
import { outlineBy } from '../../../src/main/import/looks'
import { docx, epub, lines, odt, packed, taken, told } from './made'

/** A Word document of paragraphs, each written as its size, its features and its text: `14b Title`. */
const looking = (...paragraphs: string[]) => taken('a.docx', docx(paragraphs.map(paragraph => {
  const [, size, b, i, u, text] = /^(\d*)(b?)(i?)(u?) (.*)$/.exec(paragraph)!
  // Word gives sizes in half points, so 14 is written as 28.
  const props = `${size && `<w:sz w:val="${Number(size) * 2}"/>`}${b && '<w:b/>'}${i && '<w:i/>'}${u && '<w:u w:val="single"/>'}`
  return `<w:p><w:r><w:rPr>${props}</w:rPr><w:t>${text}</w:t></w:r></w:p>`
}).join('')))
/**
 * A rule starts without any demand; with none added, as in the second case below, it finds no
 * beginnings at all.
 */
const rule = (more: Partial<LookRule>): LookRule => ({ size: null, b: false, i: false, u: false, ...more })

test('beginnings are found by what paragraphs look like, a number straight above with them', () => {
  // "0+2 Spuren #" means block 0, two blocks long, with a number above the title. A number is
  // joined to the title straight below it, but not to another number or across an empty paragraph.
  for (const [paragraphs, asked, ...wanted] of [
    [['14 A', '12 x', '16 B', '12 x', '14 C'], { size: 14 }, '0+1 A', '2+1 B', '4+1 C'],
    [['14 A', '12 x'], {}],
    [['20 1', 'b Spuren', ' x'], { b: true }, '0+2 Spuren #'],
    [['b 1', 'b Spuren', ' x', 'b IV'], { b: true }, '0+2 Spuren #', '3+1 IV'],
    [['20 2', 'b 3', ' x', '20 2', ' ', 'b Weg'], { b: true }, '1+1 3', '5+1 Weg'],
    [['bu T', 'b x'], { b: true, u: true }, '0+1 T'],
  ] as [string[], Partial<LookRule>, ...string[]][]) {
    const { outline, numbered } = outlineBy(looking(...paragraphs), rule(asked))
    assert.deepEqual(outline.map(one => `${one.at}+${one.span} ${one.title}${one.numbered ? ' #' : ''}`), wanted, String(paragraphs))
    assert.equal(numbered, wanted.some(one => one.endsWith('#')))
  }
})

test('a document is cut at its headings, and nothing of it is lost unasked', () => {
  // Outline levels count from 0 in the file, so 0 is a heading of the first sort.
  const heading = (text: string, note = '') => `<w:p><w:pPr><w:outlineLvl w:val="0"/></w:pPr><w:r><w:t>${text}</w:t>${note && `<w:footnoteReference w:id="${note}"/>`}</w:r></w:p>`
  const text = (inner: string) => `<w:p><w:r><w:t>${inner}</w:t></w:r></w:p>`
  const notes = `<w:footnotes>${[1, 2].map(id => `<w:footnote w:id="${id}"><w:p><w:r><w:t>n${id}</w:t></w:r></w:p></w:footnote>`).join('')}</w:footnotes>`
  // The text closes and reopens its element to place breaks: two in a row part paragraphs, a
  // single one stays within its paragraph, and the one at the end goes.
  const found = taken('a.docx', docx([text('front'), text(' '), heading('One', '1'), heading('Two', '2'), text('a</w:t><w:br/><w:br/><w:t>b</w:t><w:br/><w:t>c</w:t><w:br/><w:t>')].join(''), { 'word/footnotes.xml': notes }))
  const cut = (plan: unknown) => chapters(found, plan).map(({ title, doc }) => [title, ...lines({ doc })])
  // A title cannot hold a footnote, so the mark moves to the start of the first paragraph; "One"
  // has no text and gets a paragraph for its mark alone.
  assert.deepEqual(cut({ split: true, title: 'Front' }), [['Front', 'front'], ['One', '¤(n1)'], ['Two', '¤(n2)a', 'b/c']])
  // Skipping goes by block: -1 is the text ahead of the first heading, and 3 is "Two", counted
  // from 0 with the blank paragraph included.
  assert.deepEqual(cut({ split: true, skip: [-1, 3] }), [['One', '¤(n1)']])
  assert.deepEqual(cut({ split: false, title: 'All' }), [['All', 'front', '[h1]One¤(n1)', '[h1]Two¤(n2)', 'a', 'b/c']])
  assert.deepEqual(cut(null), cut({ title: '' }))
  // The document itself is as it was: it may be cut again by another plan.
  assert.equal(lines(found).length, 5)
  const ids = chapters(found, { split: true }).flatMap(({ doc }) => doc.footnotes.map(({ id }) => id))
  // Two ids from the cut chapters and one from a second document make three: reading the same note
  // again has to give it a new id.
  assert.equal(new Set([...ids, ...taken('a.docx', docx(heading('One', '1'), { 'word/footnotes.xml': notes })).doc.footnotes.map(({ id }) => id)]).size, 3, 'no two documents share the id of a note')
})

test('the headings under a chapter come along, the first below its title as the first sort', () => {
  const levels = [1, 2, 3, 4, 2]
  const word = levels.map(level => `<w:p><w:pPr><w:outlineLvl w:val="${level - 1}"/></w:pPr><w:r><w:t>${level}</w:t></w:r></w:p>`).join('')
  const office = levels.map(level => `<text:h text:outline-level="${level}">${level}</text:h>`).join('')
  const rich = levels.map(level => `\\pard\\outlinelevel${level - 1} ${level}\\par`).join('')
  for (const found of [taken('a.docx', docx(word)), taken('a.odt', odt(office)), taken('a.rtf', `{\\rtf1 ${rich}}`), taken('a.md', levels.map(level => `${'#'.repeat(level)} ${level}\n`).join(''))]) {
    const cut = (plan: unknown) => chapters(found, plan).map(({ title, doc }) => [title, ...lines({ doc })])
    // Cut at level 1, the headings below move up by one, so 2 becomes the first sort and 4 the
    // third.
    assert.deepEqual(cut({ split: true }), [['1', '[h1]2', '[h2]3', '[h3]4', '[h1]2']])
    // Cut at level 2, the heading of level 1 in front goes into the first chapter; the last
    // chapter has no text and still gets one empty paragraph.
    assert.deepEqual(cut({ split: true, level: 2, title: 'Front' }), [['2', '[h1]1', '[h1]3', '[h2]4'], ['2', '']])
    // Uncut, the levels stay as they are, but there are three sorts, so level 4 becomes the third.
    assert.deepEqual(cut({ title: 'All' }), [['All', '[h1]1', '[h2]2', '[h3]3', '[h3]4', '[h2]2']])
  }
})

test('the title of a part begins the chapter that follows, and no empty chapter stands in front', () => {
  const cut = (text: string) => chapters(taken('a.md', text), { split: true, level: 2, title: 'Front' }).map(({ title, doc }) => [title, ...lines({ doc })])
  // "I" and "II" have no text of their own and open the chapter after them, whereas "III" has no
  // chapter after it and stays at the end of B.
  assert.deepEqual(cut('# I\n\n## A[^1]\n\na\n\n# II\n\n### x\n\n## B\n\nb\n\n# III\n\nc\n\n[^1]: n'), [['A', '[h1]I', '¤(n)a', '[h1]II', '[h1]x'], ['B', 'b', '[h1]III', 'c']])
  // Here "I" has text of its own, so it becomes a chapter with the title from the plan instead of
  // moving into A.
  assert.deepEqual(cut('# I\n\nof it\n\n## A\n\na\n\n# Book\n# II\n## B'), [['Front', '[h1]I', 'of it'], ['A', 'a'], ['B', '[h1]Book', '[h1]II']])
  // Where the first chapter of a part stays out, the next one has its title.
  const parted = taken('a.md', '# I\n## A\na\n## B\nb\n# II\n## C\nc')
  // The blocks are I, A, a, B, b, II, C, c, so 1 skips A and 3 skips B.
  const without = (...skip: number[]) => chapters(parted, { split: true, level: 2, skip }).map(({ title, doc }) => [title, ...lines({ doc })])
  assert.deepEqual(without(1), [['B', '[h1]I', 'b'], ['C', '[h1]II', 'c']])
  // With A and B both left out, "I" has no chapter left and must not slip into C, which belongs to
  // "II".
  assert.deepEqual(without(1, 3), [['C', '[h1]II', 'c']])
  const head = '<w:p><w:pPr><w:outlineLvl w:val="0"/></w:pPr><w:r><w:t>A</w:t></w:r></w:p>'
  assert.deepEqual(chapters(taken('a.docx', docx(`<w:p/><w:p/>${head}<w:p/>`)), { split: true }).map(({ title }) => title), ['A'])
})

test('an e-book is cut at its files, and a rule under a heading stays a rule', () => {
  const found = taken('a.epub', epub(['<h1>A<a href="#n" epub:type="noteref">1</a></h1><hr/><p>x</p><aside id="n">N</aside>', '<p>y</p>']))
  // The mark of the heading passes over the rule, which can hold no text, into the first paragraph
  // after it. The second file has no heading and is a chapter nonetheless.
  assert.deepEqual(chapters(found, { split: true }).map(({ title, doc }) => [title, ...lines({ doc })]), [['A', '[---]', '¤(N)x'], ['c1', 'y']])
  assert.equal(told(found.doc.blocks[0].runs, found.doc), 'A¤(N)')
})

test('a blank line stays where it parts scenes, and goes where it stands between all paragraphs', () => {
  const paragraph = (said: string) => said === 'H' ? '<w:p><w:pPr><w:outlineLvl w:val="0"/></w:pPr><w:r><w:t>H</w:t></w:r></w:p>' : `<w:p><w:r><w:t>${said}</w:t></w:r></w:p>`
  // H is a heading, an underscore a blank paragraph, and any other sign a paragraph. The lines are
  // joined by spaces, so a blank line that was kept shows as two spaces.
  for (const [written, ...wanted] of [
    // Not beside a heading or a line of stars, and one for several.
    ['H__ab__cd_*_ef_H_g', 'a b  c d * e f', 'g'],
    ['a_b_c_d__e_f', 'a b c d  e f'],
    ['a_b', 'a b'],
  ]) {
    const found = taken('a.docx', docx([...written].map(one => paragraph(one === '_' ? ' ' : one)).join('')))
    assert.deepEqual(chapters(found, { split: true }).map(({ doc }) => lines({ doc }).join(' ')), wanted, written)
  }
  assert.deepEqual(chapters(taken('a.md', '- a\n- b\n- \n- c')).map(({ doc }) => lines({ doc })), [['[ul]a', '[ul]b', '[ul]c']])
  const book = taken('a.epub', epub(['<p>&nbsp;</p><p>a</p><p>b</p><p class="gap"><br/></p><p>c</p><p>d</p><p/>', '<p>e</p><ul><li><p></p></li></ul><p>f</p>']))
  // The blank paragraphs at the edges of a file and the empty list item go, while the one between
  // b and c stays to part the scenes.
  assert.deepEqual(chapters(book, { split: true }).map(({ doc }) => lines({ doc })), [['a', 'b', '', 'c', 'd'], ['e', 'f']])
})

test('a heading that shows only the number counted for it begins a chapter', () => {
  // List 7 counts "Teil 1" on its first level and "1.1" on its second; list 0 stands for no list,
  // so its paragraph gets no number.
  const numbering = `<w:numbering><w:abstractNum w:abstractNumId="4"><w:lvl w:ilvl="0"><w:numFmt w:val="decimal"/><w:lvlText w:val="Teil %1"/></w:lvl><w:lvl w:ilvl="1"><w:lvlText w:val="%1.%2"/></w:lvl></w:abstractNum>
    <w:num w:numId="7"><w:abstractNumId w:val="4"/></w:num></w:numbering>`
  const head = (level: number, list: number, text = '') => `<w:p><w:pPr><w:numPr><w:numId w:val="${list}"/></w:numPr><w:outlineLvl w:val="${level - 1}"/></w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`
  // "Nord" shows its own text but still counts as the second part, so the headings below it are
  // 2.1 and 2.2. The last one has neither text nor number and begins nothing.
  const word = docx([head(1, 7), head(2, 7), head(1, 7, 'Nord'), head(2, 7), head(2, 7), head(1, 0)].join(''), { 'word/numbering.xml': numbering })
  // The second level has an empty number format, so its bare heading shows nothing and is left
  // out; "Nord" counts again, which makes the last one "Teil 3".
  const office = packed({
    'styles.xml': '<text:outline-style><text:outline-level-style text:level="1" style:num-format="1" style:num-prefix="Teil "/><text:outline-level-style text:level="2" style:num-format=""/></text:outline-style>',
    'content.xml': '<office:text><text:h text:outline-level="1"/><text:h text:outline-level="2"/><text:h text:outline-level="1">Nord</text:h><text:h text:outline-level="1"/></office:text>',
  })
  const rich = '{\\rtf1 \\outlinelevel0{\\listtext Teil 1\\tab}\\par\\pard a\\par\\outlinelevel0{\\listtext Teil 2\\tab}Nord\\par\\pard\\outlinelevel0\\par}'
  for (const [name, bytes, ...wanted] of [
    ['a.docx', word, 'Teil 1', '1.1', 'Nord', '2.1', '2.2'], ['a.odt', office, 'Teil 1', 'Nord', 'Teil 3'], ['a.rtf', rich, 'Teil 1', 'Nord'],
  ] as [string, Uint8Array | string, ...string[]][]) {
    const found = taken(name, bytes)
    assert.deepEqual(found.outline.map(({ title }) => title), wanted, name)
    // The counted number becomes the heading's text in the document too, not just its title in the
    // outline.
    assert.equal(lines(found)[0], `[h1]${wanted[0]}`)
  }
})

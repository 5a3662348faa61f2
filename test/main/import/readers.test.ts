/*
 * Runs the import readers over fixture files and over tiny documents built in place, and compares
 * the printed result with the wanted lines. Many tests are tables whose rows hold a source and the
 * lines it must give; the source or a name serves as the message, so a failure points at its row.
 * Beside the text they check what a reader reports: the outline, counts of what was dropped, lists
 * that lost their signs, settings, a torn end and the codes of refusals. Expected strings use the
 * notation of told and lines: marks in braces, block fields in square brackets.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { chapters } from '../../../src/main/import/cut'
import { readerOf } from '../../../src/main/import/reader'
import { docx, epub, fixture, lines, odt, packed, taken } from './made'

/**
 * Properties stand in front of the content, as Word writes them, and are left out altogether when
 * none are given, so that the bare form of a paragraph or run is tested as well.
 */
const p = (inner: string, props = '') => `<w:p>${props && `<w:pPr>${props}</w:pPr>`}${inner}</w:p>`
const r = (inner: string, props = '') => `<w:r>${props && `<w:rPr>${props}</w:rPr>`}${inner}</w:r>`
const w = (text: string, props = '') => r(`<w:t>${text}</w:t>`, props)

test('the same small book comes in whole from every program that wrote it', () => {
  const said = ['Front matter „deutsch“ »französisch« ‚einfach‘ ›spitz‹ “English” ‘single’ «guillemets» 1914‑1918.', 'First printed in 1914.', 'Its second paragraph.', 'A quoted passage.', 'deeper', 'More text.', 'Last note.']
  for (const name of ['plain.docx', 'office.docx', 'plain.odt', 'office.odt', 'plain.epub', 'office.epub', 'plain.md', 'plain.rtf', 'office.rtf']) {
    const found = taken(name)
    const text = lines(found).join('\n')
    // The name is compared along with the counts only so that a failure says which file it was.
    // The picture and the table count as dropped, although the text of the table may still come
    // in.
    assert.deepEqual([name, found.drops], [name, { images: 1, tables: 1, notes: 0, comments: 0 }])
    // Sentences are looked for one by one and not compared as a whole, because the programs differ
    // in what they write around them.
    for (const sentence of said) assert.ok(text.includes(sentence), `${name}: ${sentence}\n${text}`)
    assert.match(text, /\{i italic\}, \{b bold\}, \{b,i both\}, \{d struck\}/, name)
    assert.match(text, /Line one\/Line two/, name)
    assert.ok(found.outline.some(({ title }) => title === 'First chapter'), name)
  }
})

test('tracked changes, text boxes, comments and direct formatting keep what the author sees', () => {
  const rich = ['[h1]Kapitel 3¤(First printed in 1914.)', 'Kept text,   three blanks\ta tab, Müller‑Meier.', 'Before the box, behind it.', 'In the box.', '[center]{b,c#C00000,m#FFFF00 Red} „a“ ‚b‘ »c« ›d‹ “e” ‘f’ „Größe“ — ende … 𝔉', '[quote]A quoted passage.', 'a', 'b', 'c', 'd', 'The end¤(An endnote./Its second line.).']
  for (const name of ['rich.odt', 'rich.docx']) {
    const found = taken(name)
    assert.deepEqual(lines(found), rich, name)
    assert.deepEqual(found.drops, { images: 0, tables: 1, notes: 0, comments: 1 }, name)
  }
  // Rich Text differs from the other two in its heading, which keeps its bold as a mark, and in
  // the quotation, which comes in as a plain paragraph. The remaining lines must be the same.
  assert.deepEqual(lines(taken('rich.rtf')), ['[h1]{b Kapitel 3}¤(First printed in 1914.)', ...rich.slice(1).map(line => line.replace('[quote]', ''))])
  assert.deepEqual(lines(taken('changes.docx')), ['[h1]Kapitel 3¤(First printed in 1914.)', '1914‑1918, Donau\u00ADdampf/schiff', '', 'Kept new said', 'Moved.', 'Before the box, behind it.', 'In the box.', 'Joined again.', '{b,c#C00000 Red} „a“ ‚b‘ »c« ›d‹ “e” ‘f’'])
})

test('a Word document by its styles and its own marks', () => {
  // K is a heading by its outline level 0, bold, and 28 half-points large, which makes 14. Based
  // inherits from K but must not become a heading through it. Loop is based on itself, so
  // following the chain has to end by itself. The id berschrift3 says nothing a reader could use,
  // and the name heading 3 decides. In Flat, level 9 means body text and wins over a name that
  // says heading 4.
  const styles = `<w:styles><w:style w:styleId="K"><w:pPr><w:outlineLvl w:val="0"/></w:pPr><w:rPr><w:b/><w:sz w:val="28"/></w:rPr></w:style>
    <w:style w:styleId="Based"><w:basedOn w:val="K"/></w:style><w:style w:styleId="Loop"><w:basedOn w:val="Loop"/></w:style>
    <w:style w:styleId="berschrift3"><w:name w:val="heading 3"/></w:style><w:style w:styleId="Flat"><w:name w:val="heading 4"/><w:pPr><w:outlineLvl w:val="9"/></w:pPr></w:style></w:styles>`
  const found = taken('a.docx', docx([
    p(w('One'), '<w:pStyle w:val="K"/>'), p(w('Two'), '<w:pStyle w:val="Based"/>'), p(w('Body'), '<w:pStyle w:val="K"/><w:outlineLvl w:val="9"/>'),
    p(w('Three', '<w:b w:val="0"/>'), '<w:pStyle w:val="Loop"/><w:outlineLvl w:val="1"/>'), p(w(' '), '<w:pStyle w:val="K"/>'),
    p(w('x', '<w:color w:val="000000"/><w:highlight w:val="none"/><w:shd w:fill="FFFF00"/>') + w('y', '<w:dstrike/><w:shd w:fill="ffff00"/>'), '<w:jc w:val="both"/>'),
    p(r('<w:br w:type="page"/><w:br/>') + w('&#x201C;&nbsp;&#9999999999;')),
    p(r('<w:sym w:font="Wingdings" w:char="F0E0"/><w:sym w:font="Symbol" w:char="F061"/><w:sym w:font="Own" w:char="F061"/>')), p('', '<w:pBdr><w:bottom w:val="single"/></w:pBdr>'),
    p(w('Named'), '<w:pStyle w:val="berschrift3"/>'), p(w('Flat'), '<w:pStyle w:val="Flat"/>'),
  ].join(''), { 'word/styles.xml': styles }))
  // Body has the style K, but its own level 9 takes the heading away; Three becomes [h2] by its
  // own level 1. On x, black gives no colour mark and a highlight of none wins over the yellow
  // shading, while y keeps its shading in capitals. The page break that opens a paragraph adds
  // nothing, the line break after it gives the slash. An entity XML doesn't know and a number
  // beyond Unicode stay as typed. A sign from an unknown font becomes U+FFFD, and an empty
  // paragraph with a border a divider.
  assert.deepEqual(lines(found), ['[h1]One', 'Two', 'Body', '[h2]Three', ' ', '[justify]x{d,m#FFFF00 y}', '/“&nbsp;&#9999999999;', '→α\uFFFD', '[---]', '[h3]Named', 'Flat'])
  // The at of an entry is the index of its block: Three is the fourth block and has 3. The bold of
  // the style K turns up in look and not as a mark in the text, which is why One prints without
  // braces.
  assert.deepEqual(found.outline.map(({ at, level, title, look }) => [at, level, title, look?.size, look?.b]), [[0, 1, 'One', 14, true], [3, 2, 'Three', null, false], [9, 3, 'Named', null, false]])
  assert.deepEqual(found.sizes, [{ size: 14, paragraphs: 3 }])
  // Between two words a page break must part them, so it becomes a line break; at the end of the
  // paragraph it leaves nothing.
  assert.deepEqual(lines(taken('a.docx', docx(p(w('Ende.') + r('<w:br w:type="page"/>') + w('Neu') + r('<w:br w:type="page"/>'))))), ['Ende./Neu'])
  // The main part needn't be called document.xml; the content types name it. The line break inside
  // the heading becomes a blank in the title, or the words would run together.
  const other = taken('a.docx', packed({
    '[Content_Types].xml': '<Override PartName="/word/document2.xml" ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/>',
    'word/document2.xml': `<w:document><w:body>${p(w('Kapitel 1') + r('<w:br/>') + w('Anfang'), '<w:outlineLvl w:val="0"/>')}</w:body></w:document>`,
  }))
  assert.deepEqual(other.outline.map(({ title }) => title), ['Kapitel 1 Anfang'])
  // A deleted paragraph mark joins the paragraph with the next one, so a and b give ab. The mark
  // of b is deleted too, but a table follows and stops the joining, and so does the border between
  // the cells of c and d.
  const gone = '<w:rPr><w:del w:id="1"/></w:rPr>'
  const joined = taken('a.docx', docx(`${p(w('a'), gone)}${p(w('b'), gone)}<w:tbl><w:tr><w:tc>${p(w('c'), gone)}</w:tc><w:tc>${p(w('d'))}</w:tc></w:tr></w:tbl>`))
  assert.deepEqual(lines(joined), ['ab', 'c', 'd'])
  // A field carries its instruction and the text last shown for it. NOTEREF with \f stands for the
  // note sign itself, so the anchor is repeated and the shown 1 is dropped; without \f it is a
  // mention in the text and the 1 stays. The last field of the third paragraph never ends, yet it
  // must not swallow the paragraph e.
  const field = (does: string, shown: string) => `${r('<w:fldChar w:fldCharType="begin"/>')}${r(`<w:instrText>${does}</w:instrText>`)}${r('<w:fldChar w:fldCharType="separate"/>')}${w(shown)}${r('<w:fldChar w:fldCharType="end"/>')}`
  const referred = taken('a.docx', docx([
    p(`${w('a')}<w:bookmarkStart w:id="1" w:name="n"/>${r('<w:footnoteReference w:id="2"/>')}<w:bookmarkEnd w:id="1"/>`), p(`${w('b')}${field(' NOTEREF n \\f \\h ', '1')}${w('c, see ')}${field(' NOTEREF n ', '1')}`),
    p(`<w:fldSimple w:instr="NOTEREF n \\f">${w('1')}</w:fldSimple>${w('d')}${r('<w:fldChar w:fldCharType="begin"/>')}${r('<w:instrText>NOTEREF n \\f</w:instrText>')}${r('<w:fldChar w:fldCharType="separate"/>')}`), p(w('e')),
  ].join(''), { 'word/footnotes.xml': `<w:footnote w:id="2">${p(w('N'))}</w:footnote>` }))
  assert.deepEqual(lines(referred), ['a¤(N)', 'b¤(N)c, see 1', '¤(N)d¤(N)', 'e'])
  // A drop cap is a paragraph of its own in Word, so E has to be joined with s war behind it. The
  // note has a sign typed by hand: the star goes from the text and from the start of the note, but
  // einmal in the same run stays.
  const initial = p(w('E', '<w:sz w:val="112"/>'), '<w:keepNext/><w:framePr w:dropCap="drop" w:lines="3"/>')
  const starred = r('<w:footnoteReference w:customMarkFollows="1" w:id="2"/><w:t>*</w:t><w:t> einmal</w:t>')
  assert.deepEqual(lines(taken('a.docx', docx(`${initial}${p(`${w('s war')}${starred}${w('.')}`)}`, { 'word/footnotes.xml': `<w:footnote w:id="2">${p(`${w('*')}${w(' N')}`)}</w:footnote>` }))), ['Es war¤(N) einmal.'])
  // The prefix w is only a habit, so the same document with ns0 in its place must read alike. The
  // colon in Ort: b makes sure that text isn't taken for a prefix.
  const renamed = `<w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:body>${p(w('Ort: b', '<w:b w:val="1"/>'))}</w:body></w:document>`.replace(/\bw:|:w\b/g, at => at === 'w:' ? 'ns0:' : ':ns0')
  assert.deepEqual(lines(taken('a.docx', packed({ 'word/document.xml': renamed }))), ['{b Ort: b}'])
})

test('an OpenDocument text by its spans and blanks', () => {
  const style = (name: string, said: string, parent = '') => `<style:style style:name="${name}" style:family="text" style:parent-style-name="${parent}"><style:text-properties ${said}/></style:style>`
  // Runs of blanks shrink to one and vanish at the start of a paragraph, while text:s stands for
  // real ones, here two. T2 takes bold and colour from its parent T1 and adds italic; T3 sets both
  // back inside T1. The huge count of blanks must not be carried out as it stands, and the last
  // paragraph is never closed but still counts.
  const found = taken('a.odt', odt(`<text:p>  Hello   <text:span text:style-name="T2">world</text:span> </text:p>
    <text:p><text:s text:c="2"/><text:span text:style-name="T1">red<text:span text:style-name="T3">plain</text:span></text:span><text:s text:c="999999999"/></text:p><text:p>open`,
  style('T1', 'fo:color="#cc0000" fo:font-weight="bold"') + style('T2', 'fo:font-style="italic"', 'T1') + style('T3', 'fo:color="#000000" fo:font-weight="normal"')))
  // Blanks at the end are cut off before comparing, so the test doesn't fix how many of the
  // 999999999 are kept.
  assert.deepEqual(lines(found).map(line => line.trimEnd()), ['Hello {b,i,c#CC0000 world}', '  {b,c#CC0000 red}plain', 'open'])
  // Italic from the paragraph's style reaches its text as a mark, except where a span sets it back
  // to normal. A heading with the same style stays without marks.
  const whole = taken('a.odt', odt('<text:p text:style-name="P1">A dream, <text:span text:style-name="T1">awake</text:span>.</text:p><text:h text:style-name="P1">H</text:h><text:p>On.</text:p>',
    style('T1', 'fo:font-style="normal"') + '<style:style style:name="P1" style:family="paragraph"><style:text-properties fo:font-style="italic" fo:font-size="14pt"/></style:style>'))
  assert.deepEqual(lines(whole), ['{i A dream, }awake{i .}', '[h1]H', 'On.'])
  // The picture beside the object is only the formula's stand-by and isn't counted; the picture
  // alone in the second paragraph is, which makes 1. The annotation would say the formula a second
  // time and is left out, as is the line break between the elements.
  const formula = taken('a.odt', packed({
    'content.xml': '<office:text><text:p>Es gilt <draw:frame><draw:object xlink:href="./Object 1"/><draw:image/></draw:frame>.</text:p><text:p><draw:frame><draw:image/></draw:frame></text:p></office:text>',
    'Object 1/content.xml': '<math><semantics><mrow><mi>a</mi>\n<mo>=</mo><mi>b</mi></mrow><annotation>a = b</annotation></semantics></math>',
  }))
  assert.deepEqual([lines(formula), formula.drops.images], [['Es gilt a=b.', ''], 1])
})

// A note leaves the text and hangs on its anchor, and the link back goes along with what belongs
// to it: an arrow, a raised number, or the dot and blank after a number, so that 1. Note. becomes
// Note. The ways to write a reference differ by row: a class, an epub:type or a role, with or
// without the file's name in front of the target.
test('an e-book\'s notes and their ways back, breaks and marks', () => {
  // Torn marks are read by what is open at each letter: in b a i b /b c /i the letter b has both
  // marks and c only italic. A closing tag without an opening one is passed over. In a list item
  // with two paragraphs the first takes the sign, and the second becomes a plain paragraph.
  for (const [name, markup, ...wanted] of [
    ['a converter\'s', '<p>Text<a href="#fn1" class="footnote-ref" id="r1">1</a> more.</p><section class="footnotes"><hr/><ol><li id="fn1"><p>Note.<a href="#r1" class="footnote-back">↩</a></p></li></ol></section>', 'Text¤(Note.) more.'],
    ['without a class', '<p>Text<sup id="r1"><a epub:type="noteref" href="#n1">1</a></sup></p><aside id="n1"><p><sup><a href="#r1">1</a></sup>\u00A0Note <i>it</i>.</p><p>Two.</p></aside><p>On.</p>', 'Text¤(Note {i it}./Two.)', 'On.'],
    ['a number in front', '<p>Caf&eacute;<a epub:type="noteref" href="#n1" id="r1">1</a></p><p id="n1"><a href="#r1">1</a>. Note.</p>', 'Café¤(Note.)'],
    ['the file\'s own name', '<p>Text<a epub:type="noteref" href="c0.xhtml#n1" id="r1">1</a></p><aside id="n1"><p><a href="c0.xhtml#r1">1</a> Note.</p></aside>', 'Text¤(Note.)'],
    ['only a word of the note named', '<p><span id="r1"></span><a class="footnote" href="#n1">1</a> Text</p><p><a class="footnote" id="n1" href="#r1">1</a> Note.</p><p>On.</p>', '¤(Note.) Text', 'On.'],
    ['by their roles alone', '<p>Text<a role="doc-noteref" href="#n1">1</a></p><p id="n1">Note.<a role="doc-backlink" href="#x">back</a></p>', 'Text¤(Note.)'],
    ['nothing points at it', '<p id="n1">Text<a class="footnote" href="#n1">1</a></p>', 'Text'],
    ['a box', '<p>A <span class="box">boxed</span> word</p>', 'A boxed word'],
    ['a formula', '<p><math><mi>α</mi><annotation encoding="application/x-tex">\\alpha</annotation></math></p>', 'α'],
    ['elsewhere', '<p>Text<a epub:type="noteref" href="n.xhtml#n1">1</a></p>', 'Text'],
    ['a poem', '<p>Line one<br/>\n  Line two</p>', 'Line one/Line two'],
    ['blanks on both sides of a tag', '<p>a <i>b </i> c</p>', 'a {i b }c'],
    ['torn marks', '<p><b>a<i>b</b>c</i>d</p><blockquote><p>q</p></blockquote></blockquote><p>p', '{b a}{b,i b}{i c}d', '[quote]q', 'p'],
    ['classes', '<p><span class="em">a</span><span style="color:#c00" lang="en-US">b</span><span class="task">&nbsp;&what;</span></p>', '{i a}{c#CC0000,len-US b}\u00A0&what;'],
    ['lists', '<ul class="task-list"><li class="done"><span class="box">x</span>a</li></ul><ol><li>b<ol><li><p>c</p><p>d</p></li></ol></li></ol><h3>h</h3>', '[todo ---]a', '[ol]b', '[ol 1]c', 'd', '[h2]h'],
  ]) {
    // The star in the heading points at nothing, so it disappears from text and title and counts
    // as one dropped note in every row. That is why 1 is the usual count below, and 2 where the
    // row's own reference finds no note either.
    const found = taken('a.epub', epub([`<h1>K<a href="#x" epub:type="noteref">*</a></h1>${markup}`], { css: '.em { font-style: italic }' }))
    assert.deepEqual(lines(found), ['[h1]K', ...wanted], name)
    assert.deepEqual(found.outline, [{ at: 0, level: 1, title: 'K' }], name)
    assert.equal(found.drops.notes, ['elsewhere', 'nothing points at it'].includes(name) ? 2 : 1, name)
  }
  // A heading that holds nothing but a note sign has no title, so the file's name c0 steps in, and
  // the note stays attached to it.
  const bare = taken('a.epub', epub(['<h1><a href="#n" epub:type="noteref">1</a></h1><p>x</p><p id="n">N</p>']))
  assert.deepEqual([bare.outline[0].title, lines(bare)], ['c0', ['[h1]c0¤(N)', 'x']])
  // The navigation calls it the same, but for a blank that does not break.
  const named = taken('a.epub', epub(['<p>Kapitel&nbsp;1</p><p>x</p>'], { nav: '<a href="c0.xhtml">Kapitel&nbsp;1</a>' }))
  assert.deepEqual([named.outline[0].title, lines(named)], ['Kapitel\u00A01', ['[h1]Kapitel\u00A01', 'x']])
  // The navigation glued the words together where the chapter has a line break. They still have to
  // match, so that the paragraph becomes the heading and no second one is put in front of it. The
  // block keeps the break, the title gets a blank.
  const broken = taken('a.epub', epub(['<p>Eins<br/>Der Anfang</p><p>x</p>'], { nav: '<a href="c0.xhtml">EinsDer Anfang</a>' }))
  assert.deepEqual([broken.outline[0].title, lines(broken)], ['Eins Der Anfang', ['[h1]Eins/Der Anfang', 'x']])
  // Blanks and line breaks in the title shrink to one blank, deu becomes de-DE, and 1.33 is
  // rounded to 1.35. The indent comes from the rule for p; the rule for p.a, which sets 0, must
  // not win.
  const { settings } = taken('a.epub', epub(['<p>x</p>'], { css: 'p { text-indent: 1em; line-height: 1.33 } p.a { text-indent: 0 }', title: ' Der\n Schnee ', language: 'deu' }))
  // The title is cut in front of the emoji, which is joined from three figures, so no part of it
  // is left behind.
  assert.equal(taken('a.epub', epub(['<p>x</p>'], { title: `${'a'.repeat(118)}👩‍👩‍👧 b` })).settings!.title, 'a'.repeat(118))
  assert.deepEqual(settings, { title: 'Der Schnee', language: 'de-DE', paragraphs: 'indent', lineHeight: 1.35 })
})

// A number opens a list only where it can be one: 12. Mai 1945 is a sentence. Once a bullet or a
// paragraph has come between, the items 2 and 3 keep their numbers as text. A note sign without a
// note disappears, and a note without a sign stays as a paragraph. Where two notes share the name
// 1, One gets the first and Two the second, since files put together from several carry such
// doubles.
test('Markdown as authors write it', () => {
  // Angle brackets are markup only around a known tag, so Komm her stays in its brackets. Front
  // matter with a title is dropped, but Ann: Hello. between dashes is dialogue and remains. A
  // comment sign inside backticks is text, and a comment that never closes stays as typed. A fence
  // left open runs to the end of the file. A reference is resolved only if its target looks like
  // an address, so [Ann]: Hello. is kept as a paragraph.
  for (const [text, ...wanted] of [
    ['12. Mai 1945 war alles vorbei.\n\n1. eins\n   geht weiter\n   - innen\n2. zwei\n3. drei\nlang', '12. Mai 1945 war alles vorbei.', '[ol]eins geht weiter', '[ul 1]innen', '2. zwei', '3. drei lang'],
    ['a * b ** c snake_case *it* **b** ***both*** ~~d~~ *open', 'a * b ** c snake_case {i it} {b b} {b,i both} {d d} *open'],
    ['[w](http://x.org "t") [http://x.org](http://x.org) <http://y.org> ![p](q.png) \\*x\\* `*c*` &amp; [', 'w (http://x.org) http://x.org http://y.org  *x* *c* & ['],
    ['x ![p](q.png){width="2in"}y [u]{.underline} [a]{b}', 'x y u [a]{b}'],
    ['Text[^1] and[^2].\n\n[^1]: A *note*\n    goes on.\n\n    Two.\n\nEnd.\n\n[^9]: Lone.', 'Text¤(A {i note} goes on./Two.) and.', 'End.', 'Lone.'],
    ['One<sup>[^1]</sup> <sup>*a*&amp;</sup>.\n\n[^1]: First.', 'One¤(First.) {i a}&.'],
    ['One[^1].\n\n[^1]: First.\n\nTwo[^1].\n\n[^1]: Second.', 'One¤(First.).', 'Two¤(Second.).'],
    ['*a_b* ***c**d* *e **f*** _g_h_ *i _j_ k*', '{i a_b} {b,i c}{i d} {i e }{b,i f} {i g_h} {i i j k}'],
    ['- **a  \n  b** c\n- d', '[ul]{b a/b} c', '[ul]d'],
    ['<Komm her>, <i class="x">dachte</i> <b und c> er.<br/>', '<Komm her>, dachte <b und c> er./'],
    ['Title\n===\nText\n---\n\n---\n\n#### deep ## {#deep}', '[h1]Title', '[h2]Text', '[---]', '[h3]deep'],
    ['> quoted\nplain\n\n- [x] done\n  - in\nb', '[quote]quoted', 'plain', '[todo ---]done', '[ul 1]in', 'b'],
    ['1. a  \n   b\n\tc\n   1. d\n      1. e\n\nf\n\n* g\n    * h\n\t\t* i\n* j\n\nk\n\n  - l', '[ol]a/b c', '[ol 1]d', '[ol 2]e', 'f', '[ul]g', '[ul 1]h', '[ul 2]i', '[ul]j', 'k', '[ul 1]l'],
    ['```\n*a*\n\nb', '*a*//b'],
    ['~~~ One ~~~\n\n```two``` three\n\n~~~ js\nfour\n~~~', '~~~ One ~~~', 'two three', 'four'],
    ['---\ntitle: X\nlang: de\n---\n\nText', 'Text'],
    ['---\nTitle: X\nDue Date: Y\n---\nText', 'Text'],
    ['---\nAnn: Hello.\nBen: Hi.\n\n---\n\nText', '[---]', 'Ann: Hello. Ben: Hi.', '[---]', 'Text'],
    ['1. One\n\n   More.\n\n2. Two\n3. Three', '[ol]One', 'More.', '2. Two', '3. Three'],
    ['a <!-- b\n\nc --> d\n<!--\n\n-->\ne `<!--` f\n\n`-->` <!-- g', 'a d e <!-- f', '--> <!-- g'],
    // As converters write them.
    ['*a  \n*b [x](#y)\n\na*„c“*d', '{i a/}b x', 'a{i „c“}d'],
    ['**a***b* und *c***d** *a**b*** 2*3', '{b a}{i b} und {i c}{b d} {i a}{b,i b} 2*3'],
    ['[*w* x][One], [one], [a][b] and [![p](q)](r) [*i*](s.t)\n\n[one]: <x.org> "t"\n[//]: # (no text)\n\n[Ann]: Hello.', '{i w} x (x.org), one (x.org), [a][b] and  {i i} (s.t)', '[Ann]: Hello.'],
    [`![Map](data:image/png;base64,${'iVBORw0K'.repeat(600)}) a\n\n![Map][one]\n\n[one]: <data:image/png;base64,${'iVBORw0K'.repeat(600)}>`, ' a'],
  ]) assert.deepEqual(lines(taken('a.md', text)), wanted, text)
  assert.deepEqual(taken('a.markdown', '## A\n### B').outline.map(({ level }) => level), [2, 3])
})

test('web markup within Markdown glues no words together, and its pictures are counted', () => {
  // The count of three pictures comes from one img tag, one picture by reference and one with an
  // address, whether or not their targets exist. The blanks around them stay, hence two between e
  // and j.
  const found = taken('a.md', '<table><tr><td>a</td><td>b</td></tr></table>\n\n<p align="center">c <b>d</b></p>\n<p>\n  <i>dd</i></p>\n\ne <img src="x.png"/>![f][g]![h](i) j')
  assert.deepEqual(chapters(found).flatMap(({ doc }) => lines({ doc })), ['a', 'b', 'c d', 'dd', 'e  j'])
  assert.deepEqual(found.drops, { images: 3, tables: 1, notes: 0, comments: 0 })
})

test('Markdown tables drawn with dashes come in cell by cell, and scenes between dashes whole', () => {
  // The number of tables is put in front of the lines, so one comparison shows both whether dashes
  // were taken for a table and what came out of it.
  const cells = (text: string) => { const found = taken('a.md', text); return [found.drops.tables, ...lines(found)] }
  // Cells go by the columns under the dashes, and a blank line ends a row: Der and Mann stand
  // below each other and form one cell. The upright stroke in a|b is no border here.
  assert.deepEqual(cells('  ------ -----\n  Der    Eine\n  Mann   Frau\n\n  Kind   a|b\n  ------ -----\n\nx'), [1, 'Der Mann', 'Eine Frau', 'Kind', 'a|b', 'x'])
  assert.deepEqual(cells('-----------\nKopf  Fuß\n----- -----\na     b\n\n      c\n-----------'), [1, 'Kopf', 'Fuß', 'a', 'b', 'c'])
  assert.deepEqual(cells('Kopf  Fuß\n----- -----\na     b\nc     d\n\nx'), [1, 'Kopf', 'Fuß', 'a', 'b', 'c', 'd', 'x'])
  // The dashes look like the frame of a table, but the sentence between them doesn't fit its
  // columns, so they are dividers and the count is 0.
  assert.deepEqual(cells('a\n\n--- ---\n\nEin Mann ging.\n\n--- ---\n\nb'), [0, 'a', '[---]', 'Ein Mann ging.', '[---]', 'b'])
})

test('text files in every old encoding, however their paragraphs are parted', () => {
  // The last sign is a real U+FFFD in the source. A reader that took it as proof of a wrong
  // encoding would misread correct UTF-8.
  const umlaut = 'Größe „a“ \uFFFD'
  // Bytes decide the encoding. In the Windows row that looks like UTF-8 once, DF AB would be a
  // valid pair, but the other bytes aren't, so the whole is read as Windows. One stray 96 in a
  // UTF-8 file becomes a dash and the umlauts stay. How paragraphs are parted depends on the whole
  // file: a single line break parts them in one text and makes a verse in another, and a blank
  // line beyond the usual number leaves an empty paragraph, except next to a row of stars.
  for (const [name, bytes, ...wanted] of [
    ['UTF-8', Buffer.from(umlaut), umlaut],
    ['UTF-8 with its mark', Buffer.from(`\uFEFFa\r\n\r\nb`), 'a', 'b'],
    ['little-endian', Buffer.from(`\uFEFF${umlaut}`, 'utf16le'), umlaut],
    ['big-endian', Buffer.from(`\uFEFF${umlaut}`, 'utf16le').swap16(), umlaut],
    ['little-endian without its mark', Buffer.from(umlaut, 'utf16le'), umlaut],
    ['big-endian without its mark', Buffer.from(umlaut, 'utf16le').swap16(), umlaut],
    ['Windows', Buffer.from('\x84Gr\xF6\xDFe\x93 \x81', 'latin1'), '„Größe“ \x81'],
    ['Windows that looks like UTF-8 once', Buffer.from('\xBBGr\xFC\xDFe, Spa\xDF\xAB', 'latin1'), '»Grüße, Spaß«'],
    ['UTF-8 with a foreign byte', Buffer.concat([Buffer.from('Größe „a“ '), Buffer.from([0x96]), Buffer.from(' b')]), 'Größe „a“ – b'],
    ['a paragraph a line', Buffer.from('one\ntwo\n\n\n'), 'one', 'two'],
    ['a blank line for a scene', Buffer.from(`${'a '.repeat(99)}\n${'b '.repeat(99)}\n\nc`), 'a '.repeat(99).trim(), 'b '.repeat(99).trim(), 'c'],
    ['a blank line that parts scenes', Buffer.from(`${`${'a '.repeat(99)}\n`.repeat(3)}\nb`), ...Array(3).fill('a '.repeat(99).trim()), '', 'b'],
    ['two where one is usual', Buffer.from('a\n\nb\n\nc\n\n\n* * *\n\nd\n\n\n\ne'), 'a', 'b', 'c', '* * *', 'd', '', 'e'],
    ['a poem among long paragraphs', Buffer.from(`${'a '.repeat(99)}\n\nb\nc\n\n${'d '.repeat(99)}`), 'a '.repeat(99).trim(), 'b/c', 'd '.repeat(99).trim()],
    ['blank lines', Buffer.from('one\ntwo\n \n• a\n• b\n\n---'), 'one/two', '• a', '• b', '[---]'],
  ] as [string, Buffer, ...string[]][]) assert.deepEqual(lines(taken('a.TXT', bytes)), wanted, name)
})

test('Rich Text by its groups', () => {
  // An outline level is read relative to its surroundings: \outlinelevel1 gives [h1] where no
  // higher heading exists and [h2] below a Heading 1. A note inside a note is left out of the
  // text. Boxed text comes after the paragraph it hangs on.
  for (const [text, ...wanted] of [
    ['{\\uc0\\u8220 }Wort\\u8221 ?{\\u8220}Wort', '“Wort”“Wort'],
    ['Siehe {\\field{\\*\\fldinst HYPERLINK "x"}{\\fldrslt meine Seite}} dazu.', 'Siehe meine Seite dazu.'],
    ['Siehe {\\field{\\*\\fldinst HYPERLINK "x"}{\\*\\fldrslt meine Seite}} dazu.', 'Siehe meine Seite dazu.'],
    ['Ende.\\sect\\sectd Neu\\page an{\\xe {\\v Index}}\\page\\par\\sect b', 'Ende.', 'Neu/an', 'b'],
    ['a\\emspace b\\enspace c\\zwnj d', 'a\u2003b\u2002c\u200Cd'],
    ['\\trowd a\\nestcell{\\nonesttables\\par}\\cell\\row', 'a', ''],
    ['Vor {\\deleted alt\\par alt}danach.', 'Vor danach.'],
    ["{\\b a\\b0 b}c\\'84\\'e4\\_\\~\\\\\\{", '{b a}bc„ä‑\u00A0\\{'],
    ['{\\colortbl;\\red255;\\blue300;}{\\cf2 a}{\\highlight1 b}{\\cf9 c}\\cf0 d', '{c#0000FF a}{m#FF0000 b}cd'],
    ['\\pard\\qc a\\par b\\par\\pard\\ql\\outlinelevel1 h\\par t\\par\\pard\\brdrb\\par', '[center]a', '[center]b', '[h1]h', 't', '[---]'],
    ['{\\stylesheet{Normal;}\n{\\s1\\b Heading 1;}{\\s2\\outlinelevel1 Szene;}}\\pard\\s1 A\\par b\\par\\pard\\s2 C\\par\\pard\\s1\\outlinelevel9 d', '[h1]A', 'b', '[h2]C', 'd'],
    ['{\\b a{\\super\\chftn}{\\*\\footnote\\chftn\\~\\pard\\plain {\\i x}\\par y{\\footnote z}\\par}b}', '{b a}¤({i x}/y){b b}'],
    ['\\pard\\dropcapli3\\dropcapt1 {\\fs112 E}\\par\\pard s war{\\super *{\\footnote {\\super *} N}} einmal.\\par * b', 'Es war¤(N) einmal.', '* b'],
    ['{\\shp{\\*\\shpinst{\\sp{\\sn wzName}{\\sv Form}}{\\sp{\\sn gtextUNICODE}{\\sv Im Kasten.}}}}Daneben.', 'Daneben.', 'Im Kasten.'],
    ['a{\\*\\bkmkstart n}{\\super\\chftn{\\footnote x}}{\\*\\bkmkend n}b{\\field{\\*\\fldinst {NOTEREF n \\\\f \\\\h}}{\\fldrslt {\\super 1}}}, see {\\field{\\*\\fldinst NOTEREF n}{\\fldrslt 1}}', 'a¤(x)b¤(x), see 1'],
    ['a{\\footnote x}{\\*\\annotation y}{\\pict 00}\\trowd a\\cell b\\cell\\row\\trowd c\\cell d\\cell\\row', 'a¤(x)a', 'b', 'c', 'd'],
  ]) assert.deepEqual(lines(taken('a.rtf', `{\\rtf1\\ansi ${text}}`)), wanted, text)
  assert.deepEqual(taken('a.rtf', '{\\rtf1 {\\footnote x{\\footnote z}}{\\*\\annotation y}{\\pict 00}\\trowd a\\cell\\row\\pard\\trowd\\intbl b\\cell\\row}').drops, { images: 1, tables: 1, notes: 1, comments: 1 })
  // A byte is read by the character set of its font: F8 is ř in the font with charset 238 and ø
  // once the group has closed. The nested group within the font table must not end the entry
  // early.
  assert.deepEqual(lines(taken('a.rtf', "{\\rtf1\\ansi{\\fonttbl{\\f0\\fnil\\fcharset0 A;}{\\f1\\froman\\fprq2\\fcharset238{\\*\\panose 02}B;}}Gr\\'fc\\'dfe {\\f1 Dvo\\'f8\\'e1k}\\'f8}")), ['Grüße Dvořákø'])
  assert.deepEqual(lines(taken('a.rtf', "{\\rtf1\\ansi\\ansicpg1251 \\'cc\\'e8\\'f0}")), ['Мир'])
})

test('lists that lose their signs and numbers are counted', () => {
  const listed = '<w:numPr><w:ilvl w:val="0"/><w:numId w:val="1"/></w:numPr>'
  const styles = `<w:styles><w:style w:styleId="L"><w:pPr>${listed}</w:pPr></w:style><w:style w:styleId="M"><w:basedOn w:val="L"/></w:style></w:styles>`
  // Counted are lists, not paragraphs. The first two form one, the empty one parts them, and the
  // fourth gets its number through the style M and its parent L, which makes 2. A numId of 0
  // switches the number off, and a heading with a number isn't counted.
  const word = docx([listed, listed, '', '<w:pStyle w:val="M"/>', '<w:pStyle w:val="M"/><w:numPr><w:numId w:val="0"/></w:numPr>', `${listed}<w:outlineLvl w:val="0"/>`].map(props => p(w('x'), props)).join(''), { 'word/styles.xml': styles })
  const point = (inner: string) => `<text:list><text:list-item>${inner}</text:list-item></text:list>`
  const office = odt(`${point(`<text:p>a</text:p>${point('<text:p>b</text:p>')}`)}${point('<text:h>H</text:h>')}${point('<text:p>c</text:p>')}`)
  const rich = '{\\rtf1 {\\listtext 1.}a\\par{\\listtext 2.}b\\par c\\par{\\pntext 1.}d\\par}'
  // Markdown keeps its lists as blocks, so it reports no number at all.
  assert.deepEqual([taken('a.docx', word).lists, taken('a.odt', office).lists, taken('a.rtf', rich).lists, taken('a.md', '- a\n- b').lists], [2, 2, 2, undefined])
})

test('a Rich Text document that breaks off says so', () => {
  // A document is whole once its outermost group is closed; a line break or a zero byte behind it
  // doesn't matter. In the third text the last bracket is missing.
  for (const [text, torn] of [['{\\rtf1 {\\b a}\\par b}', false], ['{\\rtf1 {\\b a}\\par b}\n\0', false], ['{\\rtf1 {\\b a}\\par b', true]] as const) assert.equal(taken('a.rtf', text).torn, torn)
})

test('a file that is something else says what it is', () => {
  // Gives undefined for a file that reads well, which the last row of the table relies on.
  const code = (name: string, bytes: Uint8Array | string) => (readerOf(name)(Buffer.from(bytes)) as { error?: { code: string } }).error?.code
  const book = readFileSync(fixture('office.docx'))
  // The chapter's name has a blank, which the encryption list writes as %20. The two have to be
  // matched for the book to count as encrypted; an entry for a font alone doesn't stop it from
  // being read.
  const locking = { 'a.opf': '<package><manifest><item id="a" href="c 1.xhtml"/></manifest><spine><itemref idref="a"/></spine></package>', 'c 1.xhtml': 'x' }
  for (const [name, bytes, wanted] of [
    ['a.docx', readFileSync(fixture('office.odt')), 'noWord'], ['a.odt', book, 'noOdt'], ['a.epub', book, 'noEpub'],
    ['a.docx', 'Once upon a time', 'noZip'], ['a.docx', Buffer.from('d0cf11e0a1b11ae1', 'hex'), 'ole'], ['a.docx', book.subarray(0, 5000), 'noZip'],
    ['a.txt', book, 'noText'], ['a.md', book, 'noText'], ['a.rtf', 'Once', 'noRtf'], ['a', 'x', 'noZip'],
    ['a.odt', packed({ mimetype: 'application/vnd.oasis.opendocument.spreadsheet', 'content.xml': '<office:text/>' }), 'noOdt'],
    ['a.odt', packed({ 'META-INF/manifest.xml': '<manifest:encryption-data/>' }), 'encrypted'],
    ['a.epub', packed({ ...locking, 'META-INF/encryption.xml': '<enc:CipherReference URI="c%201.xhtml"/>' }), 'encrypted'],
    ['a.epub', packed({ ...locking, 'META-INF/encryption.xml': '<enc:CipherReference URI="face.otf"/>' }), undefined],
  ] as [string, Uint8Array | string, string | undefined][]) assert.equal(code(name, bytes), wanted, `${name} ${wanted}`)
})

test('markup made to grow or never to end is read in passing', () => {
  const bomb = `<!DOCTYPE x [<!ENTITY a "aaaaaaaaaa"><!ENTITY b "&a;&a;&a;"><!ENTITY c SYSTEM "file:///etc/hostname">]>`
  const found = taken('a.docx', packed({ 'word/document.xml': `${bomb}<w:document><w:body>${p(w('&b;&c;'))}</w:body></w:document>` }))
  // Entities that the document declares itself are neither expanded nor fetched from a file; their
  // names stay in the text as written.
  assert.deepEqual(lines(found), ['&b;&c;'])
  const start = process.cpuUsage()
  // With 200,000 openings, a search that ran to the end of the text for each of them would take
  // some 40 billion steps. The results aren't compared, but taken throws on a refusal, so the
  // files must also be read.
  const many = 200_000
  taken('a.docx', docx('<w:p a="'.repeat(many)))
  taken('a.epub', epub(['<a x="'.repeat(many), '<!-- '.repeat(many), '<![CDATA['.repeat(many)], { css: '/* {'.repeat(many) }))
  for (const sign of ['[', '![', '*a ', '`a``', '<a ', '<!--', '&', '~~a ', '[a](']) taken('a.md', sign.repeat(many))
  taken('a.md', `|${'-'.repeat(many)}x\n---\n${'-a: b\n'.repeat(1000)}`)
  taken('a.rtf', `{\\rtf1 ${'{\\b '.repeat(many)}`)
  // The measure is processor time in microseconds, so the limit is 20 seconds for all of them
  // together, and a wait for other programs doesn't count.
  assert.ok(process.cpuUsage(start).user < 20_000_000, 'it takes no time worth naming')
})

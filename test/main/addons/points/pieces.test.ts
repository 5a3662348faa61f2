/*
 * Checks pieceFault, which reads a piece meant for one file format and gives null where it may go
 * in, or else a sentence saying what is wrong. The first test walks a table of pieces for each
 * format, paired with the fault expected. The second feeds it pieces near the greatest length,
 * built to make a slow reader visible.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { pieceFault, type ElementFormat } from '../../../../src/main/addons/points/pieces'

const SVG = 'xmlns="http://www.w3.org/2000/svg"'
/**
 * One case binds this namespace to the prefix q and spells its first letter as a character
 * reference. It is refused like r:id, so the check has to go by the decoded namespace and not by
 * the prefix.
 */
const RELATIONS = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
/**
 * Builds a Word field with each part of its instruction in a run of its own. The parts have to be
 * joined before they are judged: 'HYPER' and 'LINK' pass as HYPERLINK, while 'DDE' and 'AUTO' are
 * refused as DDEAUTO.
 */
const field = (...parts: string[]) => `<w:r><w:fldChar w:fldCharType="begin"/></w:r>${parts.map(part => `<w:r><w:instrText>${part}</w:instrText></w:r>`).join('')}<w:r><w:fldChar w:fldCharType="end"/></w:r>`

const CASES: Record<ElementFormat, [piece: unknown, fault: RegExp | null][]> = {
  text: [['a\n\tb', null], ['a\r\nb', /control character/], [7, /no string/], ['\uFFFC', /U\+FFFC/], ['a'.repeat(2 ** 21), null], ['a'.repeat(2 ** 21 + 1), /longer/]],
  markdown: [['$a^2$', null], ['\u0085', /control character/]],
  rtf: [
    ['{\\b bold}', null], ['\\b bold', /^sets \\b outside a group/], ["\\u246?\\'e9 a\\~b", null], ['\\u246', /^spells \\u246 without/], ['\\u246{}', /^spells/], ["\\u246\\'f6", null],
    ['{\\*\\mydest x}', null], ['\\*', /^sets \\\* outside/], ['{\\bin5 }', /\\bin5, which changes/], ['{\\uc0 }', /\\uc0, which/], ['a\\par', /^ends in \\par without/], ['a\\par ', null],
    ['ö', /not ASCII/], ['a}', /closes a group/], ['{a', /group open/], ['a\\', /backslash at its end/], ["\\'g0", /two hex/],
    ['{\\object\\objemb{\\*\\objdata 00}}', /\\object, which runs/], ['{\\*\\template x.dot}', /\\template, which runs/],
    ['{\\field{\\*\\fldinst{ EQ \\\\f(1;2)}}{\\fldrslt 1/2}}', null], ['{\\field{\\*\\fldinst DDEAUTO cmd}}', /a field that/], ['{\\field{\\*\\fldinst {\\*\\skipped EQ }INCLUDETEXT}}', /a field that/],
  ],
  docx: [
    [' <w:r><w:t>x &amp; &#160;</w:t></w:r>\n<w:r/>', null], ['<w:p/>', /w:p, which cannot stand/], ['x', /text outside/], ['<m:oMath><m:r><m:t>a</m:t></m:r></m:oMath>', null],
    ['<w:r><x:y/></w:r>', /prefix "x" without/], ['<w:r xmlns:x="urn:x"><x:y/></w:r>', null], ['<w:r><w:t>a</w:r>', /not the element open/], ['<w:r>', /leaves w:r open/],
    ['<w:r><w:t>&nbsp;</w:t></w:r>', /no reference/], ['<w:r><w:t>&#xFFFC;</w:t></w:r>', /may not hold, &#xFFFC;/], ['<w:r a="&#0;"/>', /^w:r: refers/], ['<w:r a="1" a="2"/>', /twice/],
    ['<w:hyperlink r:id="rId3"><w:r/></w:hyperlink>', /"r:id" to another part/], [`<w:hyperlink xmlns:q="${RELATIONS.replace('h', '&#104;')}" q:id="rId3"/>`, /another part/],
    ['<w:fldSimple w:instr=" SEQ Bild"/>', null], ['<w:fldSimple w:instr="INCLUDEPICTURE x"/>', /a field that/], ['<w:fldSimple/>', /a field that/],
    [field('HYPER', 'LINK &quot;x&quot;'), null], [field('DDE', 'AUTO c'), /a field that/], [field('EQUATION'), /a field that/],
    [`<w:r><w:fldChar w:fldCharType="begin"/></w:r>${field('QUOTE x')}`, /a field that/], ['<w:r><w:fldChar w:fldCharType="begin"/><w:instrText>EQ</w:instrText></w:r>', /field open/],
    ['<w:r><w:fldChar w:fldCharType="end"/></w:r>', /did not begin/],
    ['<w:r><w:fldChar w:fldCharType="begin"/><x:a xmlns:x="urn:x"><w:instrText>EQ</w:instrText></x:a></w:r>', /leave out/],
  ],
  html: [
    ['<span/>', /HTML reads as open/], ['<br/>', null], [`<svg ${SVG}><circle/></svg>`, null], ['<img src="data:image/png;base64,AAAA"/>', null], ['<img src="https://a.b/c.png"/>', /^img: refers in "src"/],
    ['<a href="https://a.b/">b</a>', null], ['<a href="data:text/html,x">b</a>', /refers in "href"/], ['<a href="java&#10;script:x">b</a>', /a script in "href"/],
    ['<b style="background: url(a.png)">b</b>', /fetches through/], ['<b style="background: url(data:image/png;base64,AA)">b</b>', null], ['<b style="background: u\\72l(x)">b</b>', /backslash/],
    ['<b onclick="x">b</b>', /runs or fetches/], ['<script>x</script>', /holds <script>/], ['<!-- a -->', /not well-formed/], ['<b>]]></b>', /]]>/],
    [`<svg ${SVG}><set attributeName="href" to="x"/></svg>`, /animates "href"/], [`<svg ${SVG}><rect fill="url(x.svg#a)"/></svg>`, /fetches through "fill"/],
  ],
  epub: [['<math/>', /outside its namespace/], ['<math xmlns="http://www.w3.org/1998/Math/MathML"><mi>a</mi></math>', null], ['<b epub:type="x">b</b>', null]],
}

test('a piece goes into a file only where it leaves the file sound and fetches or runs nothing', () => {
  for (const [format, cases] of Object.entries(CASES)) {
    for (const [piece, fault] of cases) {
      // The words 'it went through' take the place of null, so that a piece wrongly let in fails
      // the match with a readable message. Messages show only the first 200 characters, as some
      // pieces have over two million.
      const said = pieceFault(format as ElementFormat, piece)
      if (fault) assert.match(said ?? 'it went through', fault, `${format}: ${String(piece).slice(0, 200)}`)
      else assert.equal(said, null, `${format}: ${String(piece).slice(0, 200)}`)
    }
  }
})

test('the longest piece is read in a moment, whatever it holds', () => {
  // Rounds down so that the text stays within the limit and is not refused for its length alone:
  // '<b>' fits 699050 times, which makes 2097150 of 2097152 characters.
  const many = (text: string) => text.repeat(Math.floor(2 ** 21 / text.length))
  const started = performance.now()
  // Any verdict will do here, null or a fault; what matters is only that the call comes back in
  // time.
  for (const text of ['<b>', '<b ', '<b a="', '&#', '<b></b>', ' ']) assert.notEqual(pieceFault('html', many(text)), undefined)
  // 150,000 different attribute names on one element, at most 11 characters each and so still
  // within the limit. Looking for a name given twice must not compare each one with all the
  // others.
  assert.notEqual(pieceFault('html', `<b${Array.from({ length: 150_000 }, (_, at) => ` a${at}=""`).join('')}></b>`), undefined)
  for (const text of ['{', '\\b', "{\\field{\\*\\fldinst EQ}}"]) assert.notEqual(pieceFault('rtf', many(text)), undefined)
  // The 30 seconds cover all the calls above together, not each one.
  assert.ok(performance.now() - started < 30_000, `${performance.now() - started} ms`)
})

/*
 * Checks that formulas and raised or lowered text arrive as plain typed signs, whatever format
 * they come from. A formula is written in a short bracket notation, once for the web and once for
 * Word and Rich Text, and markup turns it into real elements or groups. The files then go through
 * taken and lines and must all give the same wanted line. The second test does this with one
 * sentence in five formats.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { docx, epub, lines, odt, taken } from './made'

/** `f(num(1) den(2))` as markup: elements in elements, and what stands alone a leaf. */
function markup(short: string, leaf: (text: string) => string, element: (name: string, inner: string) => string): string {
  // A word right in front of a bracket names an element and stays; one before a blank, a closing
  // bracket or the end is a leaf. This has to run first, as the tags added later would look like
  // leaves too.
  const inner = short.replace(/[^()\s]+(?=[\s)]|$)/g, leaf)
  for (let said = inner; ;) {
    // A pass meets only pairs without brackets inside, so f(num(r(1)) den(r(2))) is built as r,
    // then num and den, then f. What leaf and element return must hold no round brackets.
    const next = said.replace(/(\w+)\(([^()]*)\)/g, (_, name, inner) => element(name, inner))
    if (next === said) return said
    said = next
  }
}

test('a formula comes in as one types it, and says the same', () => {
  for (const [wanted, web, word] of [
    ['½', 'mfrac(1 2)', 'f(num(r(1)) den(r(2)))'],
    ['(a+b)/(2c)', 'mfrac(mrow(a + b) mrow(2 c))', 'f(num(r(a+b)) den(r(2c)))'],
    ['x²+y₁=z_n', 'msup(x 2) + msub(y 1) = msub(z n)', 'sSup(e(r(x)) sup(r(2))) r(+) sSub(e(r(y)) sub(r(1))) r(=) sSub(e(r(z)) sub(r(n)))'],
    ['³√(a+b)', 'mroot(mrow(a + b) 3)', 'rad(deg(r(3)) e(r(a+b)))'],
    ['(a+b)c', 'mfenced(mrow(a + b)) c', 'd(e(r(a+b))) r(c)'],
    ['∑_(i=1)ⁿ x^(k+1)', 'munderover(∑ mrow(i = 1) n) msup(x mrow(k + 1))', 'nary(naryPr(chr(∑)) sub(r(i=1)) sup(r(n)) e(sSup(e(r(x)) sup(r(k+1)))))'],
    ['(1 2; 3 4)', 'mfenced(mtable(mtr(mtd(1) mtd(2)) mtr(mtd(3) mtd(4))))', 'd(e(m(mr(e(r(1)) e(r(2))) mr(e(r(3)) e(r(4))))))'],
    ['sin x', 'mi(sin) x', 'func(fName(r(sin)) e(r(x)))'],
  ]) {
    const said = [`So ${wanted} is.`]
    const math = markup(web, text => `<mi>${text}</mi>`, (name, inner) => `<${name}>${inner}</${name}>`)
    // The chapter has no heading, so a line of its own stands in front of the paragraph and is cut
    // off.
    assert.deepEqual(lines(taken('a.epub', epub([`<p>So <math>${math}</math> is.</p>`]))).slice(1), said, web)
    // The sum sign goes into an attribute here, so the leaf's tags come off again.
    const omml = markup(word, text => `<m:t>${text}</m:t>`, (name, inner) => name === 'chr' ? `<m:chr m:val="${inner.replace(/<.*?>/g, '')}"/>` : `<m:${name}>${inner}</m:${name}>`)
    assert.deepEqual(lines(taken('a.docx', docx(`<w:p><w:r><w:t>So </w:t></w:r><m:oMath>${omml}</m:oMath><w:r><w:t> is.</w:t></w:r></w:p>`))), said, word)
    // ∑ is code point 8721; the \'3f behind it is the substitute a reader skips.
    const rich = markup(word, text => text.replace('∑', "\\u8721\\'3f"), (name, inner) => `{\\m${name} ${inner}}`)
    assert.deepEqual(lines(taken('a.rtf', `{\\rtf1 So {\\mmath{\\*\\moMath ${rich}}{\\mmathPict{\\pict 00}}} is.}`)), said, rich)
  }
})

test('a raised figure stays apart from the number in front of it, and a raised word reads on', () => {
  // A raised 3 behind 10 must not read as 103, while th behind 19 simply reads on.
  const parts = [['', '10'], ['sup', '3'], ['', ' m am 19'], ['sup', 'th'], ['', ', H'], ['sub', '2'], ['', 'O']]
  const joined = (write: (shift: string, text: string) => string) => parts.map(([shift, text]) => write(shift, text)).join('')
  const tagged = joined((shift, text) => shift ? `<${shift}>${text}</${shift}>` : text)
  const style = (shift: string) => `<style:style style:family="text" style:name="${shift}"><style:text-properties style:text-position="${shift === 'sup' ? 'super' : '-33%'} 58%"/></style:style>`
  for (const [name, file] of [
    ['a.epub', epub([`<p>${tagged}</p>`])], ['a.md', tagged], ['a.md', joined((shift, text) => shift && text !== 'th' ? shift === 'sup' ? `^${text}^` : `~${text}~` : text)],
    ['a.rtf', `{\\rtf1 ${joined((shift, text) => shift ? `{\\${shift === 'sup' ? 'super' : 'sub'} ${text}}` : text)}}`],
    ['a.docx', docx(`<w:p>${joined((shift, text) => `<w:r><w:rPr>${shift && `<w:vertAlign w:val="${shift === 'sup' ? 'super' : 'sub'}script"/>`}</w:rPr><w:t>${text}</w:t></w:r>`)}</w:p>`)],
    ['a.odt', odt(`<text:p>${joined((shift, text) => shift ? `<text:span text:style-name="${shift}">${text}</text:span>` : text)}</text:p>`, style('sup') + style('sub'))],
  ] as [string, Uint8Array | string][]) assert.equal(lines(taken(name, file)).at(-1), '10³ m am 19th, H₂O', name)
})

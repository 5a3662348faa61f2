/*
 * Tests what happens to text while it is typed or pasted: quotation marks, dashes, lists and scene
 * rules begun by their signs, and corrections of mistyped words. The functions under test answer
 * with a proposed replacement or null and leave the document alone, so the helpers here carry
 * proposals out. For corrections the path runs from wordTyped over fixes and pickFix to fixOf,
 * with mayBeName as a check on names and quoteMate for the other end of a quotation.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { autotype, fixOf, fixes, listTyped, mayBeName, pickFix, quoteMate, ruleTyped, typeset, wordTyped, type Doc, type Place, type Replacement } from '../../../src/common/editor'
import { chapter, marked } from './notation'

const SIGNS: Record<string, string> = { '|': '\u001F', '/': '\u2028', '@': '\uFFFC' }
const signed = (text: string) => text.replace(/[|/@]/g, sign => SIGNS[sign])

/** The first paragraph's text after a replacement. */
function carried({ blocks }: Doc, change: Replacement | null): string {
  const text = blocks[0].runs.map(run => run.t).join('')
  // Only offsets are used, so the change has to lie in the first paragraph. null leaves the text
  // as it is.
  return change ? text.slice(0, change.from[1]) + change.text + text.slice(change.to[1]) : text
}

/** A text typed key by key, each proposal carried out at once. */
function typed(text: string, on: object): string {
  let line = ''
  for (const key of text) {
    line += key
    const doc: Doc = { ...chapter(), blocks: [{ runs: [{ t: line }] }] }
    // The result is fed back, so the next key meets the marks already set and not the straight
    // ones that were typed.
    line = carried(doc, autotype(doc, [0, line.length], on))
  }
  return line
}

test('quotation marks open and close as they are typed or pasted', () => {
  // An embedded object counts as something written, so the quote behind it closes, whereas a cell
  // separator starts afresh and the quote behind it opens. After a dash it depends on whether a
  // quotation is still open in that cell. A single mark with no partner becomes an apostrophe, as
  // in ’90ern, but '68er' with its closing mark is a quotation.
  const rows: [typed: string, set: string][] = [
    ['"Komm", sagte sie. "Ja."', '„Komm“, sagte sie. „Ja.“'],
    [`("a") ["b"] {"c"} –"d"—"e"/"f"`, '(„a“) [„b“] {„c“} –„d“—„e“/„f“'],
    ['"Hallo"|"Hallo"@"', '„Hallo“|„Hallo“@“'],
    [`"'Komm', rief er", '"so"'`, '„‚Komm‘, rief er“, ‚„so“‘'],
    [`""x''`, '„“x’’'],
    [`geht's 'ja'`, 'geht’s ‚ja‘'],
    [`"Ich—" Er ging —"Nein"— "Wir –", sagte sie. 'Ich hab's—'`, '„Ich—“ Er ging —„Nein“— „Wir –“, sagte sie. ‚Ich hab’s—‘'],
    [`"Hast du 'ne Kippe?" "'Ne ganze? 's gibt 'n Rest, hab' ich dir aus den '90ern—'so'." Rock 'n' Roll`, '„Hast du ’ne Kippe?“ „’Ne ganze? ’s gibt ’n Rest, hab’ ich dir aus den ’90ern—‚so‘.“ Rock ’n’ Roll'],
    [`'Ne, lass', 'nein', die '68er' und 'n'`, '‚Ne, lass‘, ‚nein‘, die ‚68er‘ und ‚n‘'],
    [`„Ja”—"Nein"|"Ja|—"Nein"|'Ja|—'Nein'`, '„Ja”—„Nein“|„Ja|—„Nein“|‚Ja|—‚Nein‘'],
  ]
  for (const [text, set] of rows) {
    assert.equal(typed(signed(text), { quotes: true }), signed(set))
    assert.equal(typeset(signed(text), '', { quotes: true }), signed(set))
    // Pasting at any cut must give the same marks as typing, with the part already set as context.
    // Quotes are replaced one for one, so the same cut falls on the same character in both
    // strings.
    for (let cut = 1; cut < text.length; cut++) {
      assert.equal(typeset(signed(text.slice(cut)), signed(set.slice(0, cut)), { quotes: true }), signed(set.slice(cut)))
    }
  }
  const english: [typed: string, set: string][] = [
    [`"I couldn't," she said.`, '“I couldn’t,” she said.'],
    [`'He said "no", didn't he?'`, '‘He said “no”, didn’t he?’'],
    [`"Wait—" He left—"Now."`, '“Wait—” He left—“Now.”'],
    [`the boys' boat ("new")`, 'the boys’ boat (“new”)'],
    [`"'Tis rock 'n' roll of the '90s, give 'em time," he said. 'Emma, 42 men' and 'em' in '45.`, '“’Tis rock ’n’ roll of the ’90s, give ’em time,” he said. ‘Emma, 42 men’ and ‘em’ in ’45.'],
  ]
  const on = { quotes: true, lang: 'en-US' }
  for (const [text, set] of english) assert.deepEqual([typed(text, on), typeset(text, '', on)], [set, set])
  // Without the quotes option nothing is turned, null options are allowed, and typeset leaves
  // hyphens alone even with dash on.
  assert.deepEqual([typed('"a" --', {}), typeset('"a" --', '', { dash: true }), typeset('"', '', null)], ['"a" --', '"a" --', '"'])
})

// A single mark before 69 looks like an opening quote until the word is complete. Enter completes
// it from the next paragraph, so the place is [1, 0] while the replacement lies in paragraph 0.
test('Enter ends a word that has lost its beginning, too', () => {
  const doc = chapter('im Sommer ‚69', '')
  assert.equal(carried(doc, autotype(doc, [1, 0], { quotes: true })), 'im Sommer ’69')
})

test('two hyphens become a dash, three dots stay', () => {
  // The first two of three hyphens have become a dash by the time the third arrives, so the third
  // stays: b—-.
  assert.deepEqual([typed('a -- b---...', { dash: true }), typed('a--"', { dash: true, quotes: true })], ['a — b—-...', 'a—„'])
  assert.equal(autotype(chapter('a'), [7, 1], { dash: true }), null)
})

test('a lead at the head of ordinary text begins a list, and a line of dashes is a scene rule', () => {
  const on = { bullets: true, numbers: true }
  // The proposal reaches from the head of the paragraph to the caret, so text behind the caret
  // survives. A list starts only at 1., only with the blank typed, and only where its own option
  // is on.
  const leads: [line: string, on: object | null, form: string | undefined][] = [
    ['- [', on, 'ul'], ['- [text', on, 'ul'], ['1. [', on, 'ol'], ['2. [', on, undefined], ['1.[', on, undefined], ['a- [', on, undefined],
    ['- [', { numbers: true }, undefined], ['- [', null, undefined], ['h1> - [', on, undefined], ['ul> - [', on, undefined],
  ]
  for (const [line, on, form] of leads) {
    const { doc, from } = marked(line)
    assert.deepEqual(listTyped(doc, from, on), form ? { form, from: [0, 0], to: from } : null, line)
  }
  // With dashes switched on, three typed hyphens stand in the text as —-, so that form has to
  // count as well as the plain one.
  const rules: [line: string, rule: boolean][] = [['---', true], ['—-', true], ['——', true], ['—', false], ['--', false], ['- --', false], ['---a', false], ['ol> ---', false], ['', false]]
  for (const [line, rule] of rules) assert.equal(ruleTyped(chapter(line), [0, 1]), rule, line)
  assert.deepEqual([ruleTyped(chapter('---'), [1, 0]), listTyped(chapter('- '), [1, 2], on)], [false, null])
})

test('the word that a keystroke ended is found, unless it is part of something longer or stands for something', () => {
  // A hyphen, a digit or an apostrophe beside the letters means that the word may be longer, so
  // nothing is proposed. The marks j and x also rule a word out, while b and i inside it do not
  // matter. After Enter the caret is at the head of the next paragraph and the word is sought at
  // the end of the one before.
  const rows: [before: string[], word: string | null, at?: Place][] = [
    [['ein wrot [mehr'], 'wrot', [0, 4]],
    [['„wrot,['], 'wrot', [0, 1]],
    [['wrot😀['], 'wrot', [0, 0]],
    [['über|wrot|['], 'wrot', [0, 5]],
    [['ein wrot', '['], 'wrot', [0, 4]],
    [['['], null], [['wrot '], null], [['wro[t'], null], [['wrot-['], null], [['7wrot ['], null], [['  ['], null],
    // Both apostrophes are part of a word.
    [["hadn'["], null], [['hadn‘['], null], [['hadn‘t ['], null], [['hadn’t ['], null],
    [['{j=c2:ein wrot} ['], null], [['ein w{x:ro}t ['], null], [['*ein* w_ro_t ['], 'wrot', [0, 4]],
  ]
  for (const [before, word, at] of rows) {
    const { doc, from } = marked(...before)
    assert.deepEqual(wordTyped(doc, from), word && at && { word, from: at, to: [at[0], at[1] + word.length] }, before.join(' ¶ '))
  }
  assert.equal(wordTyped(chapter('a'), [5, 1]), null)
})

test('a word is corrected only where the dictionary leaves one form of it', () => {
  // A wrongly capitalised second letter is mended first, then each pair of neighbours is swapped,
  // with capitals staying in their positions. So ALso gives Also, then LAso, AsLo and ALos.
  assert.deepEqual(fixes('ALso'), ['Also', 'LAso', 'AsLo', 'ALos'])
  assert.deepEqual(fixes('nihct'), ['inhct', 'nhict', 'nicht', 'nihtc'])
  // In English a capitalised word gets no swaps, only the mended capital.
  assert.deepEqual([fixes('Thorne', 'en-US'), fixes('ALso', 'en-US')], [[], ['Also']])
  // Swapping equal letters gives nothing new, and a word all in capitals has no capital to mend.
  assert.deepEqual(['ab', 'aa', 'a', '', 'ABC'].map(word => fixes(word)), [['ba'], [], [], [], ['BAC', 'ACB']])
  // The set holds what the dictionary rejects. The typed word must be in it, and exactly one
  // candidate must be missing from it; with rwot and wrto rejected, only wort is left. Two left
  // over, or none, give null.
  const picks: [wrong: string[], fix: string | null][] = [[['wrot', 'rwot', 'wrto'], 'wort'], [['rwot', 'wrto'], null], [['wrot', 'rwot'], null], [['wrot', 'rwot', 'wort', 'wrto'], null], [[], null]]
  for (const [wrong, fix] of picks) assert.equal(pickFix('wrot', fixes('wrot'), new Set(wrong)), fix)
  // Only the part that differs is replaced: in nihct the shared ni and t stay and offsets 2 to 4
  // become ch. The bold letters take two units each, and the range must not cut one in half.
  const changes: [line: string, fix: string, from: number, to: number, text: string][] = [
    ['so ALso ', 'Also', 4, 5, 'l'], ['nihct ', 'nicht', 2, 4, 'ch'], ['𝐚𝐛c ', '𝐚c𝐛', 2, 5, 'c𝐛'],
  ]
  for (const [line, fix, from, to, text] of changes) {
    const word = wordTyped(chapter(line), [0, line.length])
    assert.deepEqual(word && fixOf(word, fix), { from: [0, from], to: [0, to], text })
  }
})

test('a name keeps its letters, a noun or the head of a sentence does not', () => {
  // The same Thorne counts as a name at the very start or after lachte, but as a noun after zwei
  // alte. A mere change of capitals or a word in small letters is no name.
  const rows: [ahead: string, word: string, fix: string, name: boolean][] = [
    ['', 'Thorne', 'Throne', true], ['„Ja“, lachte ', 'Thorne', 'Throne', true], ['zwei alte ', 'Thorne', 'Throne', false], ['Im ', 'Huas', 'Haus', false],
    ['', 'Dei', 'Die', false], ['', 'DAs', 'Das', false], ['', 'nihct', 'nicht', false],
  ]
  for (const [ahead, word, fix, name] of rows) assert.equal(mayBeName(word, fix, ahead), name, ahead + word)
})

// The mate may lie on either side of the correction. It is left alone if it is already right, if
// the correction brings both ends or no mark at all, or if it stands in another cell. Quotations
// nested in between are passed over.
test('a corrected quotation mark brings its other end along where that is flagged too', () => {
  // The first bracket is the correction, a brace flags the other end.
  const rows: [body: string, word: string, mate: string | null, lang?: string][] = [
    ['["Ja]{”}, rief er.', '„Ja', '“'],
    ['[Ja]{„} da', '„Ja', '“'],
    ['{“}Ja[!"]', '!“', '„'],
    ['{„}Ja["]', '“', null],
    ['["Ich gehe–]{”}', '„Ich gehe–', '“'],
    ['["Er sagte –]„Ja“ und ging{”}', '„Er sagte –', '“'],
    ['["Ja]”, rief er.', '„Ja', null],
    ['["Ja"]{”}', '„Ja“', null],
    ['["Ja]{”}', 'Ja', null],
    ['["Ja]|a{”}', '„Ja', null],
    ['a|["Ja]{”}', '„Ja', '“'],
    ['["]Er sagte: „so” und ging{”}', '„', '“'],
    ['["]‚„so” und ging{”}', '„', '“'],
    ['["So]{“}, he said', '“So', '”', 'en-US'],
  ]
  for (const [line, word, text, lang] of rows) {
    const find = (open: string, shut: string) => {
      // The other kind of bracket is removed first, so the offset fits the bare text. Without a
      // flagged end the list stays empty, and quoteMate must answer null.
      const plain = line.replace(open === '[' ? /[{}]/g : /[[\]]/g, '')
      const at = plain.indexOf(open)
      return at < 0 ? [] : [{ at, length: plain.indexOf(shut) - at - 1 }]
    }
    const [own] = find('[', ']')
    const finds = [own, ...find('{', '}')]
    const mate = quoteMate(signed(line.replace(/[[\]{}]/g, '')), own.at, own.length, word, finds, lang)
    assert.deepEqual(mate, text && { at: finds[1].at, text }, line)
  }
})

/*
 * Drives the find bar over one chapter: a test lays down text, presses keys and buttons, and
 * compares the tally, the lines, the selection and the marks with what that text should give. One
 * desk serves all the tests, so a test that opens the bar shuts it with Escape before the next one
 * begins. `search` is the usual start, `into` fills in the replacement and `press` strikes a
 * button. Functions handed to `desk.run` work inside the page, so whatever they need from the test
 * goes in as arguments.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Block, Run } from '../../../../src/common/editor'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

const tally = () => desk.run(() => document.querySelector('.findtally')!.textContent)
/**
 * Finds a button by its visible text or by its aria-label. A click on a disabled button would do
 * nothing and say nothing, so that case throws, and a label that no button bears fails at the read
 * of `disabled`.
 */
const press = (label: string) => desk.run(label => {
  const button = [...document.querySelectorAll<HTMLButtonElement>('.findbar button')].find(one => [one.textContent, one.getAttribute('aria-label')].includes(label))!
  if (button.disabled) throw new Error(`${label} is off`)
  button.click()
}, label)
const into = (text: string) => desk.run(text => {
  const field = document.querySelector<HTMLInputElement>('[aria-label="What it is replaced with"]')!
  field.value = text
  // Setting `value` by script raises no input event, so one is sent by hand for whoever listens on
  // the field.
  field.dispatchEvent(new Event('input'))
}, text)
/** What is selected on the sheet once the bar is shut, and the text in front of it. */
const left = async () => {
  await desk.keys('Escape')
  return desk.run(() => {
    const page = window as any
    const [from, to] = page.range()
    // The length is the difference of two offsets, so it holds only while both ends lie in the
    // same block.
    return [from, to[1] - from[1], document.activeElement === page.desk.view.stack]
  })
}
/** A chapter with the bar open on a word, and the first match counted. */
async function search(needle: string, ...blocks: (string | Partial<Block>)[]) {
  await desk.show(...blocks)
  await desk.keys(`Ctrl+f «${needle}» Enter`)
}

test('what is found, counted and gone to', async () => {
  // Four matches without regard to case: two in the first paragraph, and in the second the middle
  // of "Verärgern" and the last word. Whole words drop "Verärgern" and leave three, and with the
  // case matched as well no lower-case "ärger" stands alone.
  await search('ärger', 'Ärger und ÄRGER', 'kein Verärgern, Ärger')
  assert.equal(await tally(), '1 of 4')
  // Going back from the first match wraps round to the last.
  await desk.keys('Shift+Enter')
  assert.equal(await tally(), '4 of 4')
  await press('Whole words only')
  assert.equal(await tally(), '1 of 3')
  await press('Match case')
  assert.equal(await tally(), 'No match')
  await press('Match case')
  await press('Whole words only')
  await desk.keys('Enter Enter')
  // "ÄRGER" starts at offset 10, behind "Ärger und ", and is five letters long. It stays selected
  // with the focus on the sheets, so the word typed next takes its place.
  assert.deepEqual(await left(), [[0, 10], 5, true])
  await desk.keys('«Zorn»')
  assert.deepEqual(await desk.lines(), ['Ärger und Zorn', 'kein Verärgern, Ärger'])
})

test('each replacement goes on to the next match, also where it holds the word itself', async () => {
  await search('Anna', 'Anna und Anna')
  // The replacement contains the needle and a `$1`. The second press must pass over the "Anna"
  // inside "Annabelle", and `$1` must arrive as plain characters and not as a group of a pattern.
  await into('Annabelle $1')
  await press('Replace')
  assert.deepEqual([await tally(), await desk.lines()], ['One replaced', ['Annabelle $1 und Anna']])
  await press('Replace')
  assert.deepEqual(await desk.lines(), ['Annabelle $1 und Annabelle $1'])
  // Two replacements were pressed one by one, so they take two undos.
  await desk.keys('Escape 2*Ctrl+z')
  assert.deepEqual(await desk.lines(), ['Anna und Anna'])
})

test('an undo in between leaves no match at a place of the other text', async () => {
  await search('Anna', 'Anna und Anna')
  await into('Eva')
  await press('Replace')
  // At once, before the chapter is counted again.
  await desk.run(() => {
    (window as any).writing.undoText()
    document.querySelector<HTMLElement>('.findbar .btn')!.click()
  })
  assert.deepEqual(await desk.lines(), ['Anna und Anna'])
  await press('Replace')
  assert.deepEqual(await desk.lines(), ['Anna und Eva'])
  await desk.keys('Escape')
})

test('all are replaced as one step, in the format of what they replace, and no footnote or cell goes with them', async () => {
  // The second match lies across two runs, a plain "an" and a bold "na". The replacement takes the
  // format of the run where the match starts, so "Jo" comes out plain and joins the run " und " in
  // front of it, while the first one stays italic.
  const runs: Run[] = [{ t: 'Anna', i: true }, { t: ' und an' }, { t: 'na', b: true }]
  await search('Anna', { runs }, { form: 'table', cols: 2, runs: [{ t: 'Anna\u001FEva\u001Fb\u001FAnna' }] })
  await into('Jo')
  await press('Replace all')
  assert.deepEqual([await tally(), await desk.lines()], ['4 replaced', ['Jo und Jo', 'table Jo|Eva|b|Jo']])
  assert.deepEqual(await desk.run(() => (window as any).desk.view.openDoc.blocks[0].runs), [{ t: 'Jo', i: true }, { t: ' und Jo' }])
  assert.equal(await desk.run(() => (window as any).disagreement()), '')
  // A single undo brings back the paragraph and the table together.
  await desk.keys('Escape Ctrl+z')
  assert.deepEqual(await desk.lines(), ['Anna und anna', 'table Anna|Eva|b|Anna'])
})

test('typed marks find the set ones, and words come in with marks as they would be typed', async () => {
  // A straight apostrophe in the needle finds the curly one in the text. The replacement is set as
  // typing would set it: its apostrophe turns curly, and the pair round "da" becomes an opening
  // and a closing mark.
  await search("hab's", 'Ich hab’s. „hab’s so', 'Hab’s')
  await into(`geht's "da"`)
  await press('Replace')
  await press('Replace all')
  assert.deepEqual(await desk.lines(), ['Ich geht’s „da“. „geht’s „da“ so', 'geht’s „da“'])
  await desk.keys('Escape')
  // Here the needle is itself a set mark, and it finds the two opening marks but not the closing
  // ones. The lone straight mark that replaces them stays straight.
  await search('„', '„Ja“ „ja“')
  await into('"')
  await press('Replace all')
  assert.deepEqual(await desk.lines(), ['"Ja“ "ja“'])
  await desk.keys('Escape')
})

test('a selection over a cell wall or a footnote is no word to search for', async () => {
  await search('Anna', 'Anna')
  await desk.keys('Escape')
  // Selects a stretch of one block, opens the bar and reads the needle from the field that then
  // has the focus. Escape shuts the bar again, so the next call starts from the sheet.
  const taken = async (block: number, from: number, to: number) => {
    await desk.run((block, from, to) => { (window as any).writing.setRange([block, from], [block, to]) }, block, from, to)
    await desk.keys('Ctrl+f')
    const needle = await desk.run(() => (document.activeElement as HTMLInputElement).value)
    await desk.keys('Escape')
    return needle
  }
  await desk.run(() => (window as any).show({
    blocks: [{ runs: [{ t: 'Eva kam' }, { t: '\uFFFC', o: 'f' }, { t: ' an.' }] }, { form: 'table', cols: 2, runs: [{ t: 'ab\u001Fcd' }] }, { runs: [{ t: '' }] }],
    footnotes: [{ id: 'f', runs: [{ t: 'Spät.' }] }],
  }))
  // The first stretch takes in the footnote mark at offset 7 and the second the cell wall at
  // offset 2, so the needle stays at "Anna" from the search before. "Eva" comes last because it
  // does replace the needle.
  assert.deepEqual([await taken(0, 4, 10), await taken(1, 1, 4), await taken(0, 0, 3)], ['Anna', 'Anna', 'Eva'])
})

test('the bar follows the text, and marks only what stands on the sheets', async () => {
  await search('Anna', 'Anna und Anna', 'Eva')
  // The caret goes behind "Eva", and nine typed characters bring it to offset 12. The count that
  // follows the typing must leave it there.
  await desk.at(1, 3)
  await desk.keys('« und Anna»')
  // Turns each highlighted range into the text it covers, for the other matches and the current
  // one alike. A highlight that is not registered counts as empty.
  const marked = () => desk.run(() => [...CSS.highlights.get('find') ?? []].concat([...CSS.highlights.get('findnow') ?? []]).map(String))
  assert.deepEqual(await marked(), [])
  // The marks are gone right after the typing and come back once the chapter is counted again, so
  // the test waits for them.
  await desk.run(async () => { while (!CSS.highlights.has('find')) await new Promise(done => setTimeout(done, 20)) })
  assert.deepEqual(await marked(), ['Anna', 'Anna', 'Anna'])
  assert.deepEqual(await desk.caret(), [1, 12])
  await desk.keys('Escape')
  assert.deepEqual(await marked(), [])
})

test('a match that goes on overleaf is marked without the running head between', async () => {
  // The words carry numbers, which tells the ten characters around a page end from those elsewhere
  // in the text.
  const text = Array.from({ length: 700 }, (_, at) => `snow${at}`).join(' ')
  await desk.show(text)
  const at = await desk.run(() => (window as any).desk.view.pages[0].to[1] as number)
  // Four characters from the end of the first sheet and six from the start of the second.
  const needle = text.slice(at - 4, at + 6)
  await desk.keys('Ctrl+f')
  await desk.type(needle)
  await desk.keys('Enter')
  // The ranges are joined without anything between them. Had one run from sheet to sheet, the
  // words of the running head would stand inside the needle.
  assert.deepEqual(await desk.run(() => [document.querySelectorAll('.runhead').length > 0, [...CSS.highlights.get('findnow')!].join('')]), [true, needle])
  await desk.keys('Escape')
})

test('the next chapter is searched for the same word, and Escape leads back to where the author wrote', async () => {
  await desk.run(() => (window as any).show({ blocks: [{ runs: [{ t: 'Anna' }] }] }, { blocks: [{ runs: [{ t: 'Eva, Anna, Anna' }] }] }))
  await desk.keys('Ctrl+f «Anna» Enter')
  assert.equal(await tally(), '1 of 1')
  // The bar stays open while the chapter changes, so the same needle is counted in the new text.
  await desk.run(async () => {
    const page = window as any
    await page.click(page.tree.chapterTree[1].id)
  })
  assert.equal(await tally(), '1 of 2')
  await desk.at(0, 3)
  await desk.keys('Ctrl+f Escape «!»')
  assert.deepEqual(await desk.lines(), ['Eva!, Anna, Anna'])
})

test('a change all over a long chapter shows where the author is at once, and each sheet ends where it would poured afresh', async () => {
  // Each paragraph repeats a sentence with two matches 24 times, which makes 48 in a paragraph and
  // 10,560 in all 220.
  await search('Anna', ...Array.from({ length: 220 }, (_, at) => `${at} Anna ging, Anna kam. `.repeat(24)))
  const settled = () => desk.run(async () => {
    const { desk, sheets, disagreement } = window as any
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
    // Page ends are joined by spaces. Each reads like "12,340", without a space of its own, so
    // splitting the string again gives the number of sheets.
    return [disagreement(), desk.view.pages.map(({ to }: { to: unknown }) => String(to)).join(' ')]
  })
  const [, before] = await settled()
  assert.ok(before.split(' ').length > 40)
  await desk.keys('Escape')
  await desk.at(150, 20)
  await desk.keys('Ctrl+f')
  await into('Johann Sebastian')
  await press('Replace all')
  assert.equal(await tally(), '10,560 replaced')
  await desk.keys('Escape')
  // Two matches lie in front of offset 20, and "Johann Sebastian" is 12 characters longer than
  // "Anna", so the caret moves by 24 to 44.
  assert.deepEqual(await desk.caret(), [150, 44])
  const [wrong, ends] = await settled()
  assert.equal(wrong, '')
  await desk.run(() => {
    const { desk, sheets } = window as any
    // Drops what is known of the pages and pours the whole chapter again. The ends must equal
    // those that the replacement arrived at.
    sheets.forgetPages(desk.view.shownDocId)
    sheets.paginate(desk.view.openDoc)
  })
  assert.deepEqual(await settled(), ['', ends])

  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.caret(), [150, 20])
  assert.deepEqual(await settled(), ['', before])
  // The caret is asked for twice, at once after the undo and after the sheets have settled, since
  // the pouring must not shift it.
  assert.deepEqual(await desk.caret(), [150, 20])
  // A sentence with a three-digit number has 25 characters, and 24 of them make 600, so this range
  // reaches the very end of the chapter.
  await desk.run(() => { (window as any).writing.setRange([0, 0], [219, 600]) })
  assert.deepEqual(await desk.run(() => {
    const { tools, range, desk } = window as any
    // The selection is read before the size changes, which shows that the range set across all the
    // sheets was held in full.
    const held = range()
    tools.sizeTo(14)
    return [held, desk.view.openDoc.blocks.every((block: Block) => block.runs[0].s === 14)]
  }), [[[0, 0], [219, 600]], true])
  const [disagrees, larger] = await settled()
  assert.deepEqual([disagrees, larger.split(' ').length > before.split(' ').length], ['', true])
  await desk.keys('Ctrl+z')
  assert.deepEqual(await settled(), ['', before])
})

test('matches are marked on every sheet, also on those that are measured later or poured again', async () => {
  await desk.show('one')
  // The bar is opened on a text without a match and stays open, so the marks further on come from
  // the chapter shown later.
  await desk.keys('Ctrl+f «snow» Enter')
  const marked = () => desk.run(async () => {
    const { sheets } = window as any
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 10))
    // Only a range that still reads "snow" counts. A mark left over from nodes that a new pour
    // took away cannot fill up the number.
    return ['find', 'findnow'].flatMap(name => [...(CSS as any).highlights.get(name) ?? []]).filter(range => String(range) === 'snow').length
  })
  await desk.show(...Array.from({ length: 300 }, () => 'snow'))
  assert.equal(await marked(), 300)
  await desk.run(() => { const { sheets, desk } = window as any; sheets.paginate(desk.view.openDoc) })
  assert.equal(await marked(), 300)
})

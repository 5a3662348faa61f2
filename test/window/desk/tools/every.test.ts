/*
 * Presses the tools listed in `TOOLS` on a desk whose toolbar holds them all, and checks that each
 * does its work in a single undoable step or gives its reason for refusing. The first tests are
 * made from `PLACES`, one for each kind of selection. In them every tool gets a fresh document, is
 * pressed, gets the further choice that `THEN` holds for it, and is taken back again. Later tests
 * cover a caret inside a footnote and the tools that do not act on the text. A tool added to
 * `TOOLS` is tried without a change here, unless it asks for something after the press.
 */
import assert from 'node:assert/strict'
import { after, afterEach, before, test } from 'node:test'
import type { Place } from '../../../../src/common/editor'
import { shippedFaces } from '../../../../src/common/faces'
import { TOOLS, type ToolId } from '../../../../src/common/toolbar'
import { until } from '../../../kit/hands'
import { inaccessible } from '../../page/checkaxe'
import { openTools, type Tools } from './hands'

let desk: Tools
before(async () => {
  desk = await openTools()
  // A toolbar with every tool there is, in two rows: one would have to be rolled for each press.
  await desk.run(async (tools, faces) => {
    // This function runs in the page, so the tool ids and faces come in as arguments. What is put
    // into `answers` stands in for the program's replies, so that tools which need a source, an
    // image or a file find one.
    const { working, answers, hear } = window as any
    Object.assign(working.settings, { toolsets: [{ id: 'standard', tools }] })
    answers['sources.list'] = () => [{ id: 's', kind: 'book', key: 'Mann1901', authors: ['Mann, Thomas'], title: 'Buddenbrooks', year: '1901' }]
    answers['import.formats'] = () => [{ ext: 'docx' }]
    answers.pickWord = () => []
    answers.pickImage = () => '/snow.png'
    answers['books.image'] = () => ({ name: 'snow.png' })
    answers['export.formats'] = () => []
    answers['fonts.entries'] = () => faces
    // Comes after the faces have been put in place, since it is the news that they have changed.
    hear('fonts.onChanged')
    const style = document.head.appendChild(document.createElement('style'))
    style.textContent = '.toolbar { height: 84px !important } .toolrow { flex-wrap: wrap }'
  }, Object.keys(TOOLS), shippedFaces())
  await desk.settled()
  // Whatever was said while the desk was being set up is not to be charged to the first test.
  desk.said.length = 0
})
afterEach(() => assert.deepEqual(desk.said.splice(0), [], 'the page complained'))
after(() => desk.close())

const steps = () => desk.run(() => (window as any).writing.textUndone().length as number)
/**
 * As a string, so that two states of the document can be compared with ===.
 */
const doc = () => desk.run(() => JSON.stringify((window as any).desk.view.openDoc))
/**
 * The tip on the tool, or null when the tool has nothing to object.
 */
const reason = (id: string) => desk.run(id => document.querySelector(`.toolrow [data-tool=${id}]`)!.getAttribute('data-tip'), id)
const strip = () => desk.run(() => document.querySelector('.strip')?.textContent ?? '')

const picks = (keys: string) => () => desk.keys(keys)
const swatch = async () => {
  // A swatch leaves the picker open, so it takes Escape to go back to the text.
  await desk.clickOn('.swatch:nth-child(2)')
  await desk.keys('Escape')
}
const last = () => desk.clickOn('.floating .fl-entry:last-child')
/** What the author does after the press, for a tool that asks. */
const THEN: Partial<Record<ToolId, () => Promise<unknown>>> = {
  font: picks('Home Enter'), size: picks('End Enter'), leading: picks('End Enter'), ink: swatch, marker: swatch, newNote: picks('Home Enter'),
  chapterlink: last, source: last,
}
/**
 * `newNote` is kept whatever its group, because it writes into the text.
 */
const TEXT = (Object.keys(TOOLS) as ToolId[]).filter(id => id === 'newNote' || !['back', 'view', 'file', 'order'].includes(TOOLS[id].group))

/**
 * The id is the one that the mark in `blocksFor` points to with `o`.
 */
const FOOT = { footnotes: [{ id: 'n', runs: [{ t: 'A note.' }] }] }
/** What the tools change stands otherwise here: a heading for running text, a centred line for a justified one. */
const blocksFor = (id: ToolId) => [{
  runs: [{ t: 'one two' }, { t: '\uFFFC', o: 'n' }, { t: ' three' }], ...id === 'text' && { form: 'h1' }, ...id === 'alignJustify' && { align: 'center' },
}, { runs: [{ t: 'four' }] }]

/**
 * "one two" takes the letters 0 to 6 and the footnote's mark is letter 7, so 8 is the place right
 * behind the mark, and 4 to 8 covers "two" with it.
 */
const PLACES: Record<string, [Place, Place]> = {
  'a passage': [[0, 0], [0, 3]],
  'a bare caret': [[0, 2], [0, 2]],
  'a caret behind a footnote': [[0, 8], [0, 8]],
  'a passage that ends with a footnote': [[0, 4], [0, 8]],
}

for (const [place, range] of Object.entries(PLACES)) {
  test(`every tool acts on ${place} in one step, or says why not`, async () => {
    // Comparing the letters is enough, as both ends of every place lie in paragraph 0.
    const held = range[0][1] !== range[1][1]
    for (const id of TEXT) {
      const what = `${id} on ${place}`
      // The second chapter gives the chapter link something to point to.
      await desk.run(async (blocks, foot) => { await (window as any).show({ blocks, ...foot }, { blocks: [{ runs: [{ t: 'Other' }] }] }) }, blocksFor(id), FOOT)
      await desk.select(...range)
      const before = await doc()
      // A tool that needs a passage must say so at a bare caret, and pressing it all the same must
      // leave no step and no change.
      if (!held && TOOLS[id].hold) {
        assert.equal(await reason(id), 'Select some text first, then set it.', what)
        await desk.tool(id)
        assert.deepEqual([await steps(), await doc()], [0, before], what)
        continue
      }
      assert.equal(await reason(id), null, what)
      // The size tool opens its list from a part of its own, not from the whole tool.
      await desk.clickOn(`.toolrow [data-tool=${id}]${TOOLS[id].kind === 'size' ? ' .sizedrop' : ''}`)
      await THEN[id]?.()
      // This wait ends at the first step; the page is then left to settle before the count, so
      // that a second step coming late is caught too.
      await until(`the step of ${what}`, steps)
      await desk.settled()
      assert.equal(await steps(), 1, what)
      // At a bare caret these tools arm the next letter: there is a step to undo, yet the document
      // is still the same.
      const armed = !held && ['type', 'mark'].includes(TOOLS[id].group)
      assert.equal(await doc() === before, armed, what)
      // The note must outlive every tool, even one used on a passage that includes its mark.
      assert.match(await doc(), /A note\./, what)
      await desk.run(() => (window as any).writing.undoText())
      assert.deepEqual([await steps(), await doc()], [0, before], `${what}, taken back`)
    }
  })
}

test('in a footnote the tools of the text say that they belong there, and do nothing', async () => {
  await desk.run(async (blocks, foot) => { await (window as any).show({ blocks, ...foot }) }, blocksFor('bold'), FOOT)
  await desk.select([0, 0], [0, 3])
  // `clickOn` does not roll the page, so the footnote has to be brought into view first.
  await desk.run(() => document.querySelector('.footline')!.scrollIntoView({ block: 'center' }))
  await desk.clickOn('.footline')
  await desk.settled()
  const before = await doc()
  for (const id of TEXT.filter(id => id !== 'newNote')) {
    assert.equal(await reason(id), 'This works in the text, not in a footnote.', id)
    await desk.tool(id)
  }
  assert.deepEqual([await steps(), await doc()], [0, before])
  await desk.keys('«X»')
  // The click falls in the middle of the line, so the X may land before, within or behind the
  // words of the note.
  assert.match(await doc(), /A note\.X|XA note|A.*X.*note/, 'the author still writes in the note')
  assert.deepEqual(await inaccessible(desk), [])
  await desk.at(0, 1)
  // Behind a key the row follows a moment later.
  await until('the tools of the text', async () => await reason('bold') === null)
})

test('the tools that are not about the text do what their name says', async () => {
  await desk.show('one')
  await desk.tool('undo')
  assert.match(await strip(), /Nothing to undo/)
  const said = async (kind: string, id: ToolId) => {
    // Emptied first, so that a call made by an earlier press cannot pass for this one. A call is
    // matched by the start of its name and first argument, such as "settings.set uiScale".
    await desk.run(() => { (window as any).told.length = 0 })
    await desk.tool(id)
    return until(`${kind} after ${id}`, () => desk.run(kind => (window as any).told.find(([name, key]: string[]) => `${name} ${key}`.startsWith(kind)), kind))
  }
  await said('settings.set uiScale', 'zoomIn')
  await said('settings.set uiScale', 'zoomOut')
  await said('settings.set sidebarWidth', 'tree')
  await said('settings.set sidebarWidth', 'tree')
  await said('pickWord', 'import')
  await said('export.formats', 'export')
  await said('manuscript.create', 'newChapter')
  await said('manuscript.write', 'newSection')
  await desk.keys('Escape')
  await desk.tool('sheetColumns')
  // Home goes to the first entry and ArrowDown to the second, which stands for two columns.
  await desk.keys('Home ArrowDown Enter')
  assert.equal(await desk.run(() => (window as any).working.settings.sheetColumns), 2)
})

/*
 * Drives the row of text tools in one page that all tests here share, and checks both what the
 * tools show and what they do to the text. A test usually lays blocks with show, sets a caret or a
 * passage, presses tools or types into a field, and then reads back the runs, the range, the lit
 * tools or the count of undo steps. Places are pairs of block and offset. Settings and the folded
 * state outlive a test, so the two tests that lay toolsets of their own end with an empty list
 * again.
 */
import assert from 'node:assert/strict'
import { after, afterEach, before, test } from 'node:test'
import type { Place } from '../../../../src/common/editor'
import { until } from '../../../kit/hands'
import { inaccessible } from '../../page/checkaxe'
import { openTools, type Tools } from './hands'

let desk: Tools
before(async () => { desk = await openTools() })
// Reading with splice empties the list too, so a complaint fails the test it came up in and is not
// counted again in the next.
afterEach(() => assert.deepEqual(desk.said.splice(0), [], 'the page complained'))
after(() => desk.close())

const size = () => desk.run(() => document.querySelector<HTMLInputElement>('.toolrow .sizeinput')!.value)
/** Until nothing that was set moving moves any more. */
const moved = () => desk.run(async () => {
  // An endless animation has an end time of Infinity, and its finished promise would keep this
  // waiting for good, so only those that end are waited for.
  const ending = document.getAnimations().filter(({ effect }) => effect!.getComputedTiming().endTime !== Infinity)
  // The promise rejects when an animation is cancelled. That counts as having come to rest, hence
  // the empty catch.
  await Promise.all(ending.map(motion => motion.finished.catch(() => {})))
})

test('the tools show what holds at the caret, and nothing where the selection disagrees', async () => {
  await desk.show({ runs: [{ t: 'one ' }, { t: 'two', b: true, i: true, s: 14 }] }, { runs: [{ t: 'three', u: true }], align: 'center' })
  // From, to, the lit tools and the size field. In the first block 'one ' fills offsets 0 to 4 and
  // 'two' 4 to 7, so a caret at 6 reads bold, italic and 14. From 2 to 6 both runs are touched:
  // they share only the alignment, and the size field goes empty. From 5 into the second block
  // even the alignments differ, so nothing is lit. A run without a size of its own shows 10.
  const cases: [Place, Place, string, string][] = [
    [[0, 2], [0, 2], 'alignJustify', '10'],
    [[0, 6], [0, 6], 'bold italic alignJustify', '14'],
    [[0, 2], [0, 6], 'alignJustify', ''],
    [[1, 1], [1, 3], 'underline alignCenter', '10'],
    [[0, 5], [1, 3], '', ''],
  ]
  for (const [from, to, pressed, points] of cases) {
    await desk.select(from, to)
    assert.equal(await desk.lit(), pressed, `${from} to ${to}`)
    assert.equal(await size(), points, `${from} to ${to}`)
  }
})

test('a tool acts on the passage, keeps it selected, and undo and redo are tools too', async () => {
  await desk.show('one two')
  await desk.select([0, 4], [0, 7])
  // The second press on alignRight must neither take the alignment off nor add a step. If it did
  // add one, the two undos below would stop at the bold text instead of reaching the plain one.
  await desk.tool('bold', 'alignRight', 'alignRight')
  assert.deepEqual(await desk.blocks(), [{ runs: [{ t: 'one ' }, { t: 'two', b: true }], align: 'right' }])
  assert.deepEqual(await desk.range(), [[0, 4], [0, 7]])
  assert.equal(await desk.lit(), 'bold alignRight')
  await desk.tool('undo', 'undo')
  assert.deepEqual(await desk.blocks(), [{ runs: [{ t: 'one two' }] }])
  await desk.tool('redo')
  assert.deepEqual(await desk.runs(), [{ t: 'one ' }, { t: 'two', b: true }])
})

test('at a bare caret a tool lights for the next letter, and a step of the caret puts it out', async () => {
  await desk.show('a')
  await desk.at(0, 1)
  // With nothing selected the press changes no text. It is only held ready for the next letter,
  // and the step to the left drops it: the letter typed further down comes out italic, not bold as
  // well.
  await desk.tool('bold')
  assert.equal(await desk.lit(), 'bold alignJustify')
  await desk.keys('ArrowLeft')
  assert.equal(await desk.lit(), 'alignJustify')
  await desk.at(0, 1)
  await desk.tool('italic')
  await desk.keys('«b»')
  assert.deepEqual(await desk.runs(), [{ t: 'a' }, { t: 'b', i: true }])
})

test('a size typed into its field sets at once, never reaches the text, and gives the passage back', async () => {
  await desk.show('one two')
  await desk.select([0, 4], [0, 7])
  await desk.clickOn('.toolrow .sizeinput')
  // Guillemets enclose text to type, bare words are keys. The first typed letter replaces what
  // stood in the field, so 10 becomes 12 and not 1012. The open comma already reads as 12 and is
  // set, while the field keeps the raw '12,' so that the author can go on.
  await desk.keys('«12,»')
  assert.deepEqual(await desk.runs(), [{ t: 'one ' }, { t: 'two', s: 12 }])
  assert.equal(await size(), '12,', 'what is being typed stands')
  // The 5 completes 12,5. Enter then rewrites the field with a point and hands the selection back
  // to the text.
  await desk.keys('«5» Enter')
  assert.deepEqual(await desk.runs(), [{ t: 'one ' }, { t: 'two', s: 12.5 }])
  assert.deepEqual([await size(), await desk.range()], ['12.5', [[0, 4], [0, 7]]])
  for (const refused of ['4', '-', 'x', '']) {
    await desk.clickOn('.toolrow .sizeinput')
    // For the empty case the inner template yields nothing, so only Backspace and Escape are
    // pressed. In all four cases the last valid size has to stand in the field again.
    await desk.keys(`Backspace ${refused && `«${refused}» `}Escape`)
    assert.equal(await size(), '12.5', `"${refused}" is no size`)
  }
  await desk.at(0, 2)
  await desk.settled()
  await desk.clickOn('.toolrow .sizeinput')
  // At a bare caret the size waits for the next letter. The x typed after Enter lands in the text
  // at offset 2 and splits 'one ' into 'on' and 'e ' around a run of its own.
  await desk.keys('«11,5» Enter «x»')
  assert.deepEqual(await desk.runs(), [{ t: 'on' }, { t: 'x', s: 11.5 }, { t: 'e ' }, { t: 'two', s: 12.5 }])
  await desk.clickOn('.toolrow .sizeinput')
  await desk.keys('«10» Enter')
  assert.equal(await size(), '10')
})

test('a typed number is one step with all it passed through, and one that does not read is taken back', async () => {
  const runs = [{ t: 'one ' }, { t: 'two', s: 14 }]
  // Counts the text steps that can still be undone, which tells whether a number was stored as one
  // step, as several or not at all.
  const steps = () => desk.run(() => (window as any).writing.textUndone().length)
  const leading = '.toolrow [data-tool=leading] .sizeinput'
  await desk.run(() => { const { working } = window as any; working.settings.toolsets = [{ id: 'standard', tools: ['size', 'leading'] }]; working.paint() })
  await desk.show({ runs })
  await desk.select([0, 4], [0, 7])
  await desk.clickOn('.toolrow .sizeinput')
  // The 7 is a size and is set at once; 73 is not, so the text stays at 7 while the field goes on.
  // Enter on the unreadable number takes back the 7 as well: the run has its 14 again and no step
  // is left.
  await desk.keys('«73»')
  assert.deepEqual(await desk.runs(), [{ t: 'one ' }, { t: 'two', s: 7 }])
  await desk.keys('Enter')
  assert.deepEqual([await desk.runs(), await size(), await steps(), await desk.range()], [runs, '14', 0, [[0, 4], [0, 7]]])
  await desk.clickOn('.toolrow .sizeinput')
  await desk.keys('«12»')
  // The long pause falls in the middle of the number. Even so 12 and 12.5 must end up as one step,
  // so that a single Ctrl+z leads straight back to 14.
  await desk.run(() => new Promise(done => setTimeout(done, 1600)))
  await desk.keys('«.5» Enter')
  assert.deepEqual([await desk.runs(), await steps()], [[{ t: 'one ' }, { t: 'two', s: 12.5 }], 1])
  await desk.keys('Ctrl+z')
  assert.deepEqual(await desk.runs(), runs)
  // A press into the text leaves the field, takes the number back, and puts the caret where it was aimed at.
  await desk.select([0, 4], [0, 7])
  await desk.clickOn(leading)
  await desk.keys('«3,5»')
  assert.equal((await desk.blocks())[0].lineHeight, 3)
  // A point one pixel inside the left edge of the first paragraph, at half its height. A press
  // there puts the caret before the first letter, which is the [0, 0] expected below.
  const [x, y] = await desk.run(() => { const { left, top, height } = document.querySelector('.stack p[data-block]')!.getBoundingClientRect(); return [left + 1, top + height / 2] })
  await desk.click(x, y)
  await desk.settled()
  assert.deepEqual([(await desk.blocks())[0].lineHeight, await desk.caret(), await steps()], [undefined, [0, 0], 0])
  await desk.clickOn(leading)
  // Escape differs from Enter and from a press into the text: the 3 that was set on the way to 3,5
  // stays, and counts as a step.
  await desk.keys('«3,5» Escape')
  assert.deepEqual([(await desk.blocks())[0].lineHeight, await steps()], [3, 1], 'Escape leaves what was set')
  // Another window takes the field away while a number is typed.
  await desk.clickOn(leading)
  await desk.keys('«2»')
  // Repainting with empty toolsets removes the field before Enter, Escape or a press elsewhere
  // could end the typing.
  await desk.run(() => { const { working } = window as any; working.settings.toolsets = []; working.paint() })
  await desk.at(0, 0)
  await desk.keys('Ctrl+e «x» Ctrl+z')
  // Three steps remain: the line height 3, the line height 2 and the centring. The typed x had a
  // step of its own, which Ctrl+z took back. Had the number still been open, these would have run
  // together.
  assert.deepEqual([(await desk.blocks())[0].align, await steps()], ['center', 3], 'what follows has steps of its own')
})

test('a list under a tool is led by keyboard, sets what is picked, and closes at a second press', async () => {
  await desk.show('one two')
  await desk.select([0, 4], [0, 7])
  await desk.settled()
  await desk.run(() => document.querySelector<HTMLElement>('.toolrow .sizedrop')!.focus())
  // Enter opens the list, End goes to its last entry and Enter picks it.
  await desk.keys('Enter End Enter')
  assert.deepEqual(await desk.runs(), [{ t: 'one ' }, { t: 'two', s: 24 }])
  const open = () => desk.run(() => document.querySelectorAll('.floating').length)
  await desk.clickOn('.toolrow .sizedrop')
  // The check mark stands right before the label of the size in force, so its neighbour tells
  // which entry the list holds as chosen.
  assert.equal(await desk.run(() => document.querySelector('.floating .icon[data-icon=check] + span')!.textContent), '24')
  assert.equal(await open(), 1)
  await desk.clickOn('.toolrow .sizedrop')
  assert.equal(await open(), 0)
  await desk.clickOn('.toolrow .sizedrop')
  // Four steps down from the first entry is the size of the volume itself. Picking it removes the
  // run's own size instead of writing one, and the two runs join again.
  await desk.keys('Home 4*ArrowDown Enter')
  assert.deepEqual(await desk.runs(), [{ t: 'one two' }], 'the volume’s size is no mark')
  assert.deepEqual(await desk.range(), [[0, 4], [0, 7]])
})

test('the toolbar folds away and comes back, by its tab and by its key', async () => {
  const height = async () => {
    // Folding is animated, so a height read at once would be one from halfway.
    await moved()
    return desk.run(() => document.querySelector<HTMLElement>('.toolbar')!.offsetHeight)
  }
  assert.ok(await height() > 30)
  await desk.clickOn('.headtab')
  assert.equal(await height(), 0)
  await desk.keys('F8')
  assert.ok(await height() > 30)
})

test('whoever folds the toolbar writes on where they were', async () => {
  await desk.show('one two')
  await desk.at(0, 3)
  // The same tab twice: the first press folds the toolbar, the second brings it back. After each
  // an x is typed without a click into the text, so both letters land at the old caret only if the
  // press leaves the focus there.
  for (const pressed of ['.headtab', '.headtab']) {
    await desk.clickOn(pressed)
    await moved()
    await desk.keys('«x»')
  }
  assert.deepEqual(await desk.lines(), ['onexx two'])
})

test('the focus mode leaves the paper and the toolbar; one Escape closes a list, the next leads out', async () => {
  await desk.show('one two')
  await desk.at(0, 3)
  const seen = async () => {
    await moved()
    return desk.run(() => ['.rail', '.treecol', '.toolrow', '.sheet', '.leavefocus'].filter(part => document.querySelector<HTMLElement>(part)!.offsetWidth > 0).join(' '))
  }
  assert.equal(await seen(), '.rail .treecol .toolrow .sheet')
  await desk.keys('F11')
  assert.equal(await seen(), '.toolrow .sheet .leavefocus')
  assert.deepEqual(await inaccessible(desk), [])
  // With a list open, the first Escape belongs to the list and the focus mode must stay. Only the
  // second one leaves the mode.
  await desk.clickOn('.toolrow .sizedrop')
  await desk.keys('Escape')
  assert.equal(await seen(), '.toolrow .sheet .leavefocus')
  await desk.keys('Escape')
  assert.equal(await seen(), '.rail .treecol .toolrow .sheet')
  await desk.keys('F11')
  await desk.clickOn('.leavefocus')
  assert.equal(await seen(), '.rail .treecol .toolrow .sheet')
})

test('the toolbar speaks the language that is chosen, and can be read and reached in both, light and dark', async () => {
  await desk.show('one two')
  await desk.select([0, 4], [0, 7])
  await desk.tool('bold')
  // A tooltip that is still coming up can't be read yet.
  await desk.order('Input.dispatchMouseEvent', { type: 'mouseMoved', x: 2, y: 2 })
  for (const [lang, mode, letters, name] of [['de', 'light', 'FKUD', 'Fett'], ['en', 'dark', 'BIUS', 'Bold']] as const) {
    // Plays the message that settings have changed, with the present ones as a base so that only
    // language and mode differ. English comes last, and the add-on test below expects its labels
    // in English.
    await desk.run((lang, mode) => { (window as any).hear('settings.onChanged', { ...(window as any).working.settings, lang, mode }) }, lang, mode)
    for (const carrier of ['.toolrow', '.toolbox']) {
      const said = () => desk.run(carrier => [
        [...document.querySelectorAll(`${carrier} .tmark`)].map(mark => mark.textContent).join(''), document.querySelector(`${carrier} [data-tool=bold]`)!.getAttribute('aria-label'),
      ].join(' '), carrier)
      // The new labels need not stand at once, so the check is repeated until the letters on the
      // tools and the spoken name of bold both fit.
      await until(`${carrier} in ${lang}`, async () => await said() === `${letters} ${name}`)
    }
    assert.deepEqual(await inaccessible(desk), [], `${lang}, ${mode}`)
  }
})

test('the language of a passage is chosen at the caret', async () => {
  await desk.show('one two')
  await desk.select([0, 4], [0, 7])
  await desk.run(() => { (window as any).hear('settings.onChanged', { ...(window as any).working.settings, keys: { tongue: 'Ctrl+Shift+L' } }) })
  await desk.keys('Ctrl+Shift+L ArrowDown Enter')
  assert.deepEqual(await desk.runs(), [{ t: 'one ' }, { t: 'two', l: 'de-DE' }])
  // Without the step down, Enter takes the language off again, and the two runs become one.
  await desk.keys('Ctrl+Shift+L Enter')
  assert.deepEqual(await desk.runs(), [{ t: 'one two' }])
})

test('an add-on’s tool stands in its place while the add-on is here, and runs with the places it acts on', async () => {
  const echo = { id: 'ab.words/echo', owner: 'ab.words', name: 'echo', label: { de: 'Nachhall', en: 'Echo' }, icon: 'graphic_eq', group: 'form', hold: true, active: false, editor: false }
  // Changes what the page gets when it asks for the add-on tools, announces the change, and gives
  // the page a turn to ask again and repaint.
  const lay = (tools: object[]) => desk.run(async tools => {
    const { answers, hear } = window as any
    answers['tools.entries'] = () => tools
    hear('tools.onChanged')
    await new Promise(done => setTimeout(done))
  }, tools)
  const row = () => desk.run(() => [...document.querySelectorAll<HTMLElement>('.toolrow [data-tool]')].map(tool => tool.dataset.tool).join(' '))
  const node = '.toolrow [data-tool="ab.words/echo"]'
  const about = () => desk.run(node => ['aria-label', 'aria-pressed', 'data-tip'].map(name => document.querySelector(node)!.getAttribute(name)), node)
  // The id is put into the toolset before the tool exists. The row has to pass over it until then,
  // and set the tool between bold and italic once it is there.
  await desk.run(id => { const { working } = window as any; working.settings.toolsets = [{ id: 'standard', tools: ['bold', id, 'italic'] }]; working.paint() }, echo.id)
  await desk.show('one two')
  assert.equal(await row(), 'bold italic')
  await lay([echo])
  assert.equal(await row(), 'bold ab.words/echo italic')
  await desk.at(0, 1)
  await desk.settled()
  assert.deepEqual(await about(), ['Echo', 'false', 'Select some text first, then set it.'])
  await desk.select([0, 4], [0, 7])
  await desk.clickOn(node)
  // The newest call is wanted, since told gathers messages from the whole run. Its parts are the
  // kind, the tool's id, and the places it should act on.
  const ran = await desk.run(() => (window as any).told.findLast(([kind]: string[]) => kind === 'tools.run'))
  assert.deepEqual([ran[1], ran[2].from, ran[2].to], [echo.id, [0, 4], [0, 7]])
  // A mark on the element itself. If the changed state made the row anew, the new element would
  // lack it and the read below would fail.
  await desk.run(node => { document.querySelector<HTMLElement>(node)!.dataset.same = 'yes' }, node)
  await lay([{ ...echo, active: true }])
  assert.deepEqual(await about(), ['Echo', 'true', null])
  assert.equal(await desk.run(node => document.querySelector<HTMLElement>(node)!.dataset.same, node), 'yes', 'a pressed state lays no row anew')
  await lay([])
  assert.equal(await row(), 'bold italic')
  await desk.run(() => { const { working } = window as any; working.settings.toolsets = []; working.paint() })
})

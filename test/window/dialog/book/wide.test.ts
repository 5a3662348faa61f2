/*
 * Exercises the dialog's wide view, where rows of settings stand beside a stage that draws the
 * volume. Most tests open it afresh with `wide`, act by mouse or keyboard, and then read the rows,
 * the stage or the last `write` the bridge was told of. The page is shared through the whole run,
 * but each showing reloads it, so values, undo steps and recorded calls start anew. What is typed
 * stays in its field until Enter, Tab or a click elsewhere takes it.
 */
import { deepEqual, equal, ok } from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { until } from '../../../kit/hands'
import { inaccessible } from '../../page/checkaxe'
import { answered, click, focused, GO, of, openPage, page, press, read, retype, settled, show, UHR, undo, wide, written } from './page'

before(openPage)
after(() => page.close())

const BINDER = { ...UHR, kind: 'binder', pageFormat: 'a4', paragraphs: 'space', pageNumbers: 'right' }

/**
 * Elements that are in the document but hidden, also by `visibility`, are left out, so the lists
 * hold what an author can see.
 */
const texts = (selector: string) => page.run(wanted => [...document.querySelectorAll<HTMLElement>(wanted)].filter(found => found.checkVisibility({ visibilityProperty: true })).map(found => found.innerText), selector)
const css = (selector: string, name: string) => page.run((wanted, name) => getComputedStyle(document.querySelector(wanted)!).getPropertyValue(name), selector, name)
/**
 * A mark without the class `unset` means that the row differs from what it would be by itself.
 */
const marked = (key: string) => page.run(wanted => !document.getElementById(`ts-mark-${wanted}`)!.classList.contains('unset'), key)
/**
 * Applies the dialog and returns the typeset it wrote, or null if no row was changed. `answered`
 * is content with the first answer since the reload, so this serves once per showing.
 */
const held = async () => { await click(GO); await answered(); return (await written()).typeset }

test('each kind of volume has its own categories, and each category the cards that hold now', async () => {
  const parts = () => texts('.partname')
  const cards = () => texts('.widerows h2')
  await wide({ book: UHR }, 'chapter')
  deepEqual(await parts(), ['The page', 'The chapter', 'The text', 'The outside', 'While typing'])
  for (const [head, names] of [['title', ['The chapter heading']], ['count', ['The chapter number']], ['both', ['The chapter heading', 'The chapter number']], ['none', []]] as const) {
    await click(`#ts-chapterHead-${head}`)
    deepEqual(await cards(), ['The chapter opening', ...names, 'The opening letter'], head)
    // A number alone takes no room of its own.
    equal((await texts('.brow:has(#ts-headRoom) .rownote')).join(), head === 'count' || head === 'none' ? 'with a heading only' : '', head)
  }
  // The categories come in the order asked for. `gone` is unknown and `outside` is not for
  // binders, so two of the four remain, and `chapter` appears under the name it has for a binder.
  await wide({ make: 'binder', categories: [{ id: 'sources' }, { id: 'gone' }, { id: 'outside' }, { id: 'chapter' }] }, 'chapter')
  deepEqual([await parts(), await cards()], [['The Sources', 'The title'], ['The document opening', 'The document title']])
})

test('leaving an edited row loses neither the click nor the Tab that left it', async () => {
  await wide({ book: UHR })
  await retype('#ts-marginOuter', '30')
  // The 30 has not been taken yet when the switch is pressed. This one click must both take the
  // number and turn the switch, even if taking it draws the rows anew.
  await click('.brow:has(#ts-spread) .swx')
  deepEqual([await read('#ts-marginOuter'), await page.run(() => document.querySelector<HTMLInputElement>('#ts-spread')!.checked)], ['30', false])
  await retype('#ts-marginTop', '12,5')
  await press('Tab')
  equal(await focused(), 'ts-marginBottom')
  // Typed wherever the Tab has put the focus, without selecting anything. The 9 expected below
  // therefore also shows that the old value was replaced and not added to.
  await page.type('9')
  await retype('#ts-gutter', '3')
  // The last field is left by the very press that applies.
  deepEqual(await held(), { spread: false, marginTop: 12.5, marginBottom: 9, marginOuter: 30, gutter: 3 })
})

test('a number is read with either sign and held to its bounds; what is none changes nothing', async () => {
  await wide({ book: UHR }, undefined, { settings: { lang: 'de' } })
  // The cases build on each other: 20.237 is rounded to 20,24, and the next three cannot be read
  // as numbers, so they leave it standing. -20 and 600 are numbers and are held to the bounds 5
  // and 60.
  for (const [typed, shows] of [['12,5', '12,5'], ['20.237', '20,24'], ['1.234,5', '20,24'], ['zwölf', '20,24'], ['', '20,24'], ['-20', '5'], ['600', '60']]) {
    await retype('#ts-marginTop', typed)
    await press('Enter')
    equal(await read('#ts-marginTop'), shows, typed)
  }
  // The value stands at its upper bound, so ArrowUp leaves it at 60. ArrowDown with the modifier
  // then takes off 5, which gives 55.
  await press('ArrowUp')
  await page.press('ArrowDown', undefined, 8)
  await settled()
  equal(await read('#ts-marginTop'), '55')
  // Enter was pressed in the field again and again; it takes the number and must not apply the
  // dialog.
  deepEqual(await of('done'), [])
})

test('each change is one step back, over every category, and a row back on its default leaves the volume', async () => {
  await wide({ book: UHR }, 'text')
  await retype('#ts-bookSize', '12')
  await press('Enter')
  // What is reckoned from the type size follows it and does not count as changed.
  deepEqual([await read('#ts-indent'), await marked('indent'), await read('.brow:has(#ts-indent) .rownote')], ['5.9', false, 'as the text'])
  await click('#ts-align-left')
  await click('[data-part=page]')
  await click('#ts-runhead-book')
  deepEqual(await texts('.part:has(.partdot:not(.unset))'), ['The page', 'The text'])
  // Until it is taken, a number being typed is the field's own.
  await retype('#ts-marginTop', '3')
  // The 3 is still being typed, so this step back concerns the field alone. Both categories keep
  // their dots, which shows that no earlier change was undone.
  await undo()
  deepEqual(await texts('.part:has(.partdot:not(.unset))'), ['The page', 'The text'])
  // 20.2 is the default of this row, so taking it changes nothing and adds no step. The two steps
  // back that follow undo the running head and the alignment.
  await retype('#ts-marginTop', '20.2')
  await press('Enter')
  for (let step = 0; step < 2; step++) await undo()
  deepEqual(await texts('.part:has(.partdot:not(.unset))'), ['The text'])
  // One step forward brings back the alignment but not the running head. Hence both rows of the
  // text are marked again.
  await undo('y')
  await click('[data-part=text]')
  deepEqual([await read('#ts-bookSize'), await marked('bookSize'), await marked('align')], ['12', true, true])
  // Pressing the mark sets the row back to its default. The mark then has nothing left to undo, so
  // the focus must move on to the field, and the indent follows the type size from 5.9 back to
  // 4.9.
  await page.run(() => document.getElementById('ts-mark-bookSize')!.focus())
  await press(' ')
  deepEqual([await focused(), await read('#ts-indent')], ['ts-bookSize', '4.9'])
  await click('#ts-reset-line')
  // The alignment was the last change left. With it reset the typeset is empty, and it is written
  // as null.
  equal(await held(), null)
})

test('a title taken back beside the stage is the one that is written', async () => {
  await show({ book: UHR })
  await retype('#f-name', 'Der Schnee')
  await click('.advlink')
  await until('the stage', () => page.run(() => Boolean(document.querySelector('.stagestack > .sheet'))))
  // The title was typed in the narrow view, so the step back has to reach over the change of view
  // and also into what is written.
  await undo()
  await click(GO)
  await answered()
  equal((await written()).title, 'Die Uhr')
})

test('a drag along a slider moves the sheet at once and is one step', async () => {
  await wide({ book: UHR }, 'text')
  const [x, y, width] = await page.run(() => {
    const range = document.querySelector('.brow:has(#ts-lineHeight) [type=range]')!
    range.scrollIntoView({ block: 'center' })
    const { left, top, width, height } = range.getBoundingClientRect()
    return [left, top + height / 2, width]
  })
  // `at` is a share of the slider's width, so 0.4 lies left of the middle. `buttons: 1` tells the
  // page that the left button is still held during the moves.
  const mouse = (type: string, at: number) => page.order('Input.dispatchMouseEvent', { type, x: x + width * at, y, button: 'left', buttons: 1, clickCount: 1 })
  await mouse('mousePressed', 0.4)
  for (const at of [0.6, 0.8]) await mouse('mouseMoved', at)
  await settled()
  const high = Number(await read('#ts-lineHeight'))
  ok(high > 2.3)
  // Read before the button is released, so the sheet and the mark must follow the drag itself. A
  // reading of 2.4 gives 2.4 × 40 / 3 = 32 pixels; `toFixed` makes that `32.0000`, and the zeros
  // are cut off to match the browser's `32px`.
  deepEqual([await css('.stagestack p', 'line-height'), await marked('lineHeight')], [`${(high * 40 / 3).toFixed(4).replace(/\.?0+$/, '')}px`, true])
  await mouse('mouseReleased', 0.8)
  await settled()
  equal(await focused(), 'ts-lineHeight')
  // The press and both moves together are one step: a single undo goes back to 1.7 and not to a
  // value passed on the way.
  await undo()
  equal(await read('#ts-lineHeight'), '1.7')
})

test('a slider drawn back to where it began leaves the row as it was', async () => {
  await wide({ book: UHR })
  const slider = '.brow:has(#ts-marginTop) [type=range]'
  const [x, y, width] = await page.run(wanted => {
    const { left, top, width, height } = document.querySelector(wanted)!.getBoundingClientRect()
    return [left, top + height / 2, width]
  }, slider)
  const mouse = (type: string, x: number) => page.order('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: 1, clickCount: 1 })
  const at = () => page.run(wanted => document.querySelector<HTMLInputElement>(wanted)!.value, slider)
  const before = await at()
  // The middle of the thumb travels from 8 pixels inside one end to 8 pixels inside the other,
  // while the value runs over the 55 from 5 to 60. A value of 32.5 is half of that way and so lies
  // in the middle of the slider.
  const thumb = x + 8 + (width - 16) * (Number(before) - 5) / 55
  await mouse('mousePressed', thumb)
  await mouse('mouseMoved', x + width)
  equal(await at(), '60')
  // Which pixel gives back the old value depends on rounding, so the pointer creeps over the place
  // in half pixels. It stops at the first match, or 6 pixels past the reckoned place at the
  // latest, so that a miss fails below instead of looping on.
  let back = thumb - 6
  do await mouse('mouseMoved', back += 0.5)
  while (await at() !== before && back < thumb + 6)
  await mouse('mouseReleased', back)
  await settled()
  // The number field must show its exact 20.2 again, and nothing may be written, although the
  // slider was at 60 in between.
  deepEqual([await at(), await read('#ts-marginTop'), await held()], [before, '20.2', null])
})

test('the stage turns to the page that shows what the row at hand sets', async () => {
  const seen = () => page.run(() => document.querySelector<HTMLElement>('.viewtabs [aria-pressed=true]')!.dataset.view)
  const cases: [question: object, part: string, row: string, view: string, sight: string][] = [
    [{ book: UHR }, 'page', 'ts-marginInner', 'spread', '.gauges[data-show=inner]'],
    [{ book: UHR }, 'page', 'ts-runSize', 'following', '.runhead'],
    // On single pages both heads are offered no longer, but a volume that has them keeps them in sight.
    [{ book: { ...UHR, typeset: { runhead: 'both', spread: false } } }, 'page', 'ts-runhead-both', 'following', '.runhead'],
    [{ book: UHR }, 'text', 'ts-footSize', 'opening', '.footbox > .footline + .footline'],
    [{ book: UHR }, 'text', 'ts-tablePad', 'opening', '.form-table > .cell:nth-child(9)'],
    [{ book: UHR }, 'text', 'ts-ruleAbove', 'opening', '.rule'],
    [{ book: UHR }, 'text', 'ts-outlineDepth-3', 'opening', '.contents .crow:nth-child(4)'],
    [{ book: UHR }, 'text', 'ts-quoteRule', 'opening', '.form-quote'],
    // The heading takes most of a small page, so that the next one has to show it.
    [{ book: { ...UHR, pageFormat: 'custom', pageSize: [100, 100], typeset: { headRoom: 60 } } }, 'text', 'ts-listGap', 'following', '.point + .point'],
    [{ book: BINDER }, 'sources', 'ts-sourcesHang', 'sources', '.bibliography .bibrow:nth-child(3)'],
  ]
  for (const [question, part, row, view, sight] of cases) {
    await wide(question, part)
    // Focus alone must turn the stage; nothing is clicked or changed. Each case opens the dialog
    // anew, so no view is carried over from the one before.
    await page.run(id => document.getElementById(id)!.focus(), row)
    deepEqual([await seen(), await page.run(wanted => Boolean(document.querySelector(`.stageroom ${wanted}`)), sight)], [view, true], row)
  }
  // A page the author turns to stays, whatever it lacks.
  await wide(cases.at(-2)![0], 'text')
  // This is the small page from the cases above, where the same focus turned to `following`. The
  // author's click on `opening` must now outweigh that.
  await page.run(() => document.getElementById('ts-listGap')!.focus())
  await click('[data-view=opening]')
  equal(await seen(), 'opening')
  await wide({ book: { ...UHR, typeset: { chapterOpens: 'recto' } } }, 'chapter')
  await page.run(() => document.getElementById('ts-chapterOpens-recto')!.focus())
  deepEqual([await texts('.blankmark'), await texts('.opens .ctitle')], [['STAYS EMPTY'], ['The Stranger’s Watch']])
})

test('a paragraph’s first line stands alone at the foot of the page until it may not', async () => {
  for (const question of [{ book: UHR }, { book: BINDER }]) {
    await wide(question, 'text')
    await page.run(() => document.getElementById('ts-orphans')!.focus())
    // `innerText` breaks between paragraphs and not where a line wraps, so this is the length of
    // the last paragraph's part on the first sheet. A single line standing there is short; once
    // the switch forbids it, a longer part ends the page.
    const lines = () => page.run(() => document.querySelector<HTMLElement>('.sheet-body')!.innerText.split('\n').filter(Boolean).at(-1)!.length)
    const alone = await lines()
    await press(' ')
    ok(await lines() > alone)
  }
})

test('a search finds a row by what the trade calls it, and its field is never taken from under the typing', async () => {
  await wide({ book: UHR }, 'text', { settings: { lang: 'de' } })
  // The field itself is kept on `window`, so that it can be compared after the typing. A field
  // drawn anew with the same text would pass a look at its value, but it would have lost the
  // caret: the `R` typed after Home must land before `and`.
  await page.run(() => { const field = document.querySelector<HTMLInputElement>('#ts-find')!; Object.assign(window, { field }); field.focus() })
  await page.type('and')
  await press('Home')
  await page.type('R')
  deepEqual([await read('#ts-find'), await page.run(() => (window as any).field === document.activeElement), (await texts('mark'))[0]], ['Rand', true, 'Rand'])
  await retype('#ts-find', 'Durchschuss')
  // The label does not contain the searched word, so the row is found by another name and no part
  // of it is marked.
  deepEqual([await texts('.widerows .browname > label'), await texts('mark'), await read('.partcount')], [['Zeilenabstand'], [], '1 von 82'])
  // A change in the answer keeps the answer.
  await retype('#ts-lineHeight', '2')
  await press('Tab')
  deepEqual([await read('#ts-lineHeight'), await texts('.cardfrom')], ['2', ['Der Text →']])
  await retype('#ts-find', 'xyz')
  deepEqual([await read('.nothingfound'), await read('.partcount')], ['Darauf passt keine Einstellung.', ''])
  // The first Escape only empties the search and brings the category back. The second, with
  // nothing left to empty, closes the dialog with null.
  await press('Escape')
  deepEqual([await read('#ts-find'), (await texts('h2'))[0], await of('done')], ['', 'Die Schrift', []])
  await press('Escape')
  deepEqual(await answered(), [null])
})

test('pictures are laid when they are picked, and no step back hides what the volume keeps', async () => {
  await wide({ book: UHR }, 'outside')
  const choose = async (key: string) => { await click(`#ts-${key}`); await new Promise(done => setTimeout(done, 100)) }
  await choose('cover')
  equal(await page.run(() => document.querySelector<HTMLImageElement>('.shuttile img')!.getAttribute('src')), '/p/cover.png')
  await choose('texture')
  ok(await page.run(() => {
    const { left, right } = document.querySelector('.stageroom')!.getBoundingClientRect()
    return ['.shuttile', '.swatch'].map(part => document.querySelector(part)!.getBoundingClientRect()).every(box => box.width > 60 && box.left >= left && box.right <= right)
  }), 'the volume and its paper stand side by side on the stage')
  // Pictures are laid as soon as they are picked and are no step of their own. Going back must
  // therefore leave the button that removes them.
  await undo()
  ok((await texts('.picturebuttons')).join().includes('Remove'))
  await click('#ts-cover-remove')
  await until('the title', async () => await read('.cover-blank') === 'Die Uhr')
  await page.run(() => { (globalThis as any).api.pickImage = async () => '/no.txt' })
  await choose('texture')
  equal(await read('.dlg-fault'), 'A cover can only be JPG, PNG or WebP.')
})

test('what typing does in a volume is an exception only while it differs from the habit', async () => {
  await wide({ book: UHR }, 'typing', { settings: { dash: false, grammar: false } })
  deepEqual(await texts('.widerows .browname > label').then(words => words.at(-1)), 'Spell check')
  const row = (key: string) => page.run(wanted => document.querySelector<HTMLInputElement>(`#ts-${wanted}`)!.checked, key)
  // The habit itself is off here, so a row that is off counts as unmarked. Turning it on is the
  // exception.
  deepEqual([await row('dash'), await marked('dash')], [false, false])
  await click('.brow:has(#ts-dash) .swx')
  await click('.brow:has(#ts-quotes) .swx')
  deepEqual([await marked('dash'), await marked('quotes'), await page.run(() => [...document.querySelectorAll<HTMLElement>('.typedrow')].map(({ dataset }) => dataset.on).join())], [true, true, 'false,true,true,true,true,true'])
  // A second click brings the quotes back to the habit, so they are missing from what is written,
  // while `dash` stays as true.
  await click('.brow:has(#ts-quotes) .swx')
  await click('#ts-check-spelling')
  await click('.fl-entry[data-row=off]')
  await click(GO)
  await answered()
  const { typing, checks } = await written()
  deepEqual([typing, checks], [{ dash: true }, { spelling: false }])
})

test('the rows and the stage share the room as the author draws it', async () => {
  await wide({ book: UHR })
  await page.run(() => document.querySelector<HTMLElement>('.split')!.focus())
  const width = () => page.run(() => document.querySelector('.split')!.getAttribute('aria-valuenow'))
  // The divider begins at 540: ArrowLeft takes off 10, Home returns to the start, and ArrowRight
  // adds 10.
  for (const [key, becomes] of [['ArrowLeft', '530'], ['Home', '540'], ['ArrowRight', '550']]) {
    await press(key)
    equal(await width(), becomes)
  }
  const [x, y] = await page.run(() => { const { left, top } = document.querySelector('.split')!.getBoundingClientRect(); return [left, top + 200] })
  const mouse = (type: string, at: number) => page.order('Input.dispatchMouseEvent', { type, x: at, y, button: 'left', buttons: 1, clickCount: 1 })
  await mouse('mousePressed', x)
  for (const at of [x - 50, 200]) await mouse('mouseMoved', at)
  await mouse('mouseReleased', 200)
  await settled()
  equal(await width(), '380')
  // The pointer went on to 200, but the width is held at 380. The place passed on the way is not
  // stored; one drag leaves one entry.
  deepEqual((await of('set')).map(([, value]) => value), [530, 540, 550, 380])
})

test('in a large interface on a small screen no word lies under a control or is cut, and only the rows roll', async () => {
  const under: string[] = []
  for (const [part, width, height] of [['page', 738, 461], ['chapter', 738, 461], ['text', 738, 461], ['page', 552, 320], ['chapter', 552, 320], ['text', 552, 320]] as const) {
    await wide({ book: UHR }, part, { settings: { lang: 'de' } })
    // `wide` has just set the page to 1300 by 800, so the small size has to come after it.
    await page.resize(width, height)
    await settled()
    deepEqual(await page.run(() => document.scrollingElement!.scrollHeight), height)
    under.push(...await page.run(() => [...document.querySelectorAll('.widerows .brow')].flatMap(row => {
      // A range measures the words themselves. The label's own box may be wider than its text and
      // would report overlaps that nobody sees; one or two pixels of touching are let pass.
      const words = document.createRange()
      words.selectNodeContents(row.querySelector('.browname > :is(label, span)')!)
      const word = words.getBoundingClientRect()
      return [...row.querySelectorAll('.select, .numberbox, .ihint')].map(control => control.getBoundingClientRect())
        .some(box => box.left < word.right - 1 && box.right > word.left && box.top < word.bottom - 2 && box.bottom > word.top + 2) ? [words.toString()] : []
    })))
    under.push(...await page.run(() => [...document.querySelectorAll('.widerows .seg > button')].filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth).map(({ textContent }) => textContent!)))
    equal(await page.run(() => new Set([...document.querySelectorAll<HTMLElement>('.viewtabs > :not([hidden])')].map(({ offsetTop }) => offsetTop)).size), 1, 'the views stand in one line')
  }
  // Collected over the sizes and categories, so that a failure names the words concerned together.
  deepEqual(under, [])
})

test('the way into the wide view and back leaves the keyboard on it', async () => {
  await show({ make: 'book' })
  for (const wide of [true, false]) {
    // The link is looked up anew for each way. Afterwards the focus must be on it again, or a
    // keyboard user would have to start over from the top.
    await page.run(() => document.querySelector<HTMLElement>('.advlink')!.focus())
    await press('Enter')
    await until('the other view', () => page.run(wide => document.body.classList.contains('wide') === wide, wide))
    equal(await page.run(() => document.activeElement!.className), 'advlink')
  }
})

test('everything in the wide view can be read and reached, in both modes', async () => {
  for (const [question, mode] of [[{ book: { ...UHR, typeset: { bookSize: 7, runhead: 'both' } } }, 'light'], [{ book: BINDER }, 'dark']] as const) {
    await wide(question, undefined, { settings: { mode } })
    // The categories are read from the page and not listed here, so each kind of volume is checked
    // with those it offers.
    for (const part of await page.run(() => [...document.querySelectorAll<HTMLElement>('.part')].map(({ dataset }) => dataset.part!))) {
      await click(`[data-part=${part}]`)
      deepEqual(await inaccessible(page), [], `${part}, ${mode}`)
    }
  }
  deepEqual(page.lines, [])
})

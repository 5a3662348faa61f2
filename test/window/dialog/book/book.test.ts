/*
 * Works the volume dialog from the first key to the answer, for new books, new binders and volumes
 * that are edited. Each test puts its own question with show, which can also carry settings,
 * folders already taken and refusals to be given. The tests then act through fields and buttons,
 * and compare the rows on the screen, the calls to make and write, and the final answer. All share
 * one page, so a test that changes the window's size has to set it back.
 */
import { deepEqual, equal, ok } from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { until } from '../../../kit/hands'
import { inaccessible } from '../../page/checkaxe'
import { answered, click, focused, GO, of, openPage, page, press, read, retype, settled, show, UHR, undo, written } from './page'

before(openPage)
after(() => page.close())

/** The rows of the second card by their words, with what each holds; a marked one begins with a dot. */
const rows = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.bookgroup .brow')].map(row => {
  // The mark element can be there without a change, and then carries the class unset; only without
  // that class does the row get its dot.
  const mark = row.querySelector('.frontmark:not(.unset)') ? '• ' : ''
  // A row with two fields, such as an own size, reads "127 × 203.2". A row without fields gives an
  // empty string here, and then its pressed button or its list button is read instead.
  const held = [...row.querySelectorAll('input')].map(input => input.value).join(' × ') || row.querySelector('[aria-pressed=true], .select')!.textContent
  return `${mark}${row.querySelector('.browname')!.textContent}: ${held}`
}))
test('a book is made by keyboard alone', async () => {
  await show({ make: 'book' })
  await press('Enter')
  // Without a name Enter makes nothing.
  deepEqual(await of('make'), [])
  await page.type('Night')
  await press('Tab')
  await page.type("A story's end")
  // Over language and format to the second way a paragraph may open.
  await press('Tab', 'Tab', 'Tab', 'Tab', ' ')
  // Counting Tabs breaks as soon as a control is added or moved, so the place reached is checked
  // before going on.
  equal(await focused(), 'ts-paragraphs-space')
  await press('Tab', 'Tab', 'Tab', 'Tab', 'Tab', 'Tab', ' ')
  // Choosing Both brings up a further row for the style of the number. It has no dot, because its
  // value is still the default.
  deepEqual(await rows(), ['Print format: Large format', '• Paragraph opening: Space', 'Page number: Centre', '• Above the chapter: Both', 'The number is written: 2'])
  // Enter on a button is that button's; only from a field it confirms.
  deepEqual(await of('make'), [])
  await page.run(() => document.getElementById('f-subtitle')!.focus())
  await press('Enter')
  deepEqual(await answered(), [{ dir: '/p/books/Night' }])
  deepEqual(await of('make'), [['/p', 'Night', 'book', []]])
  const { title, subtitle, paragraphs, chapterHead } = await written()
  // The straight apostrophe typed into the subtitle is written as a curly one.
  deepEqual([title, subtitle, paragraphs, chapterHead], ['Night', 'A story’s end', 'space', 'both'])
})

test('each refusal is told at its field or above the buttons, and never makes a second volume', async () => {
  // Two sources refuse here: the folder of Uhr is already taken, while the refusals under make and
  // write are answers to the calls themselves, one for each.
  await show({ make: 'book' }, { taken: ['/p/books/Uhr'], refusals: { make: [{ code: 'exists' }], write: [{ code: 'write', message: 'No space left.' }] } })
  const fault = () => read('.brow > .fault')
  const cases = [['A:', '“:” cannot be part of a name.'], ['Uhr', 'A folder of that name is already here.'], ['Late', 'A folder of that name is already here.']]
  const height = async () => (await of('ready')).at(-1)![0]
  const low = await height()
  for (const [name, sentence] of cases) {
    await retype('#f-name', name)
    await click(GO)
    await until(sentence, async () => await fault() === sentence)
    equal(await focused(), 'f-name')
    // A fault at the field must not change the height of the dialog, whereas the one above the
    // buttons makes it taller.
    equal(await height(), low)
  }
  await retype('#f-name', 'Mine')
  await until('the fault to go', async () => await fault() === '')
  await click(GO)
  await until('the failure', async () => await read('.dlg-fault') === 'Nothing could be written. No space left.')
  ok(await height() as number > (low as number))
  // The folder for Mine was made before its writing failed, so the second press only writes again.
  await click(GO)
  deepEqual(await answered(), [{ dir: '/p/books/Mine' }])
  // Uhr is missing because it was refused before any call, and Mine stands here once although its
  // button was pressed twice.
  deepEqual((await of('make')).map(([, name]) => name), ['Late', 'Mine'])

  await show({ book: UHR }, { refusals: { write: [{ code: 'unknown' }] } })
  await click(GO)
  await until('the failure', async () => /^The folder is no longer where it was/.test(await read('.dlg-fault') ?? ''))
})

test('a press under way takes no other, whatever is done meanwhile', async () => {
  await show({ book: UHR })
  // All of this happens in one call inside the page, so the second press and the changes come
  // before the answer to the first can arrive. The new title is there because typing a good one
  // could switch the button on again.
  await page.run(go => {
    const button = document.querySelector<HTMLButtonElement>(go)!
    button.click()
    const title = document.querySelector<HTMLInputElement>('#f-name')!
    title.value = 'Other'
    title.dispatchEvent(new Event('input'))
    button.click()
    document.getElementById('ts-paragraphs-space')!.click()
  }, GO)
  await settled()
  equal(await page.run(go => document.querySelector<HTMLButtonElement>(go)!.disabled, GO), true)
  deepEqual(await answered(), [{ dir: UHR.dir }])
  equal((await of('write')).length, 1)
})

test('an edited title may be any line, and says what is wrong with it', async () => {
  await show({ book: UHR })
  const disabled = () => page.run(go => document.querySelector<HTMLButtonElement>(go)!.disabled, GO)
  // An empty title switches the button off; one undo brings the stored title back and the button
  // with it.
  await retype('#f-name', '')
  equal(await disabled(), true)
  // An empty field has nothing of its own to take back.
  await undo()
  deepEqual([await read('#f-name'), await disabled()], ['Die Uhr', false])
  await retype('#f-name', 'x'.repeat(121))
  await press('Enter')
  equal(await read('.brow > .fault'), 'The name is too long.')
  // The signs refused in a new name are allowed here, since the volume keeps its folder and only
  // its title changes. The fault goes while typing, before Enter.
  await retype('#f-name', 'What now? A: B')
  equal(await read('.brow > .fault'), '')
  await press('Enter')
  deepEqual(await answered(), [{ dir: UHR.dir }])
  equal((await written()).title, 'What now? A: B')
})

test('what leaves a field also reaches what it was left for', async () => {
  const custom = { make: 'book', last: { pageFormat: 'custom', pageSize: [118, 220] } }
  await show(custom)
  await retype('#ts-ownWidth', '150,5')
  // No key confirms the width first: the one click has to store it and also press the button it
  // falls on.
  await click('#ts-paragraphs-space')
  deepEqual((await rows()).slice(0, 3), ['• Print format: Custom size', 'Size: 150.5 × 220', '• Paragraph opening: Space'])
  await retype('#ts-ownWidth', '160')
  await press('Tab')
  equal(await focused(), 'ts-ownHeight')
  // This entry is not taken, and the field shows the 220 it had before.
  await retype('#ts-ownHeight', '1.200,5')
  await press('Enter')
  equal(await read('#ts-ownHeight'), '220')
  // A size in inches is rounded where it is shown, and stays what it is until somebody changes it.
  await show(custom)
  await click('#ts-sizeUnit-inch')
  equal(await read('#ts-ownWidth'), '4.646')
  await page.run(() => document.getElementById('ts-ownWidth')!.focus())
  // 118 mm is shown as 4.646 inches, which would turn back into about 118.01. Passing through the
  // field unchanged must therefore store nothing.
  await press('Enter', 'Tab')
  await press('ArrowUp')
  await page.run(() => document.getElementById('f-name')!.focus())
  await page.type('N')
  await press('Enter')
  await answered()
  // The width is exactly what it was. One press of the arrow in inches raised the height by about
  // 0.05 inch, from 220 to 221.3 mm.
  deepEqual((await written()).pageSize, [118, 221.3])
})

test('every change can be taken back, and typing in a field is the field’s own', async () => {
  await show({ make: 'book' })
  await page.type('Night')
  await click('#ts-paragraphs-space')
  await click('#ts-languages')
  await click('.fl-entry[data-row=de-DE]')
  // Out of the list that still stands.
  await undo()
  equal(await read('#ts-languages'), 'English (US)')
  await undo()
  equal((await rows())[1], 'Paragraph opening: Indent')
  // Both undos concern the choices in the rows; the typed name stays as it is.
  equal(await read('#f-name'), 'Night')
  // These two calls bring back the two steps undone above, first the paragraph opening and then
  // the language.
  await undo('y')
  await undo('z', 10)
  deepEqual([await read('#ts-languages'), (await rows())[1]], ['German, English (US)', '• Paragraph opening: Space'])
  await undo('z', 3)
  await click('#f-name')
  // With the focus in the title, undo is the field's own business, so the row keeps its value.
  await undo()
  equal((await rows())[1], '• Paragraph opening: Space')
  await retype('#f-name', 'Day')
  await press('Enter')
  await answered()
  deepEqual((await of('make')).map(([, name]) => name), ['Day'])
})

test('a volume always keeps a language, whatever order they were picked in', async () => {
  await show({ make: 'book', last: { languages: ['en-US'] } })
  await click('#ts-languages')
  // An entry counts as ticked when its icon has a name; the entries come in the order of the list,
  // German before English.
  const ticks = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.fl-entry')].map(entry => Boolean(entry.querySelector<HTMLElement>('.icon')!.dataset.icon)))
  // Picking the only language again does not remove it. The button names the languages in the
  // order of the list, so German comes first though it was picked last, and English can go once
  // German is there.
  for (const [picked, now, said] of [['en-US', [false, true], 'English (US)'], ['de-DE', [true, true], 'German, English (US)'], ['en-US', [true, false], 'German']] as const) {
    await click(`.fl-entry[data-row=${picked}]`)
    deepEqual([await ticks(), await read('#ts-languages')], [now, said])
  }
})

test('what an earlier volume handed on is marked, and goes back one by one or at once', async () => {
  await show({ make: 'book', last: { pageFormat: 'digest', chapterHead: 'count', countStyle: 'roman', pageNumbers: 'left' } })
  deepEqual(await rows(), ['• Print format: Digest', 'Paragraph opening: Indent', '• Page number: Inner', '• Above the chapter: Number', '• The number is written: II'])
  // The mark goes with what it marked, and the keyboard stays in the row.
  await page.run(() => document.getElementById('ts-pageNumbers-left')!.closest('.brow')!.querySelector<HTMLElement>('.frontmark')!.focus())
  await press(' ')
  deepEqual([(await rows())[2], await focused()], ['Page number: Centre', 'ts-pageNumbers-left'])
  await click('.groupreset')
  // The row for the style of the number goes as well, because the chapter now opens with its
  // heading alone.
  deepEqual(await rows(), ['Print format: Large format', 'Paragraph opening: Indent', 'Page number: Centre', 'Above the chapter: Heading'])
})

test('an own size starts from the paper that holds, and comes back with its format', async () => {
  await show({ make: 'book', last: { pageFormat: 'digest' } })
  const pick = async (format: string) => { await click('#ts-pageFormat'); await click(`.fl-entry[data-row=${format}]`) }
  await pick('custom')
  // The own size begins with the measures of the format held before, here digest.
  equal((await rows())[1], 'Size: 127 × 203.2')
  await retype('#ts-ownWidth', '130')
  await pick('trade')
  equal((await rows())[1], 'Paragraph opening: Indent')
  await pick('custom')
  // The width of 130 was kept while another format was chosen, and is not replaced by that
  // format's measures.
  equal((await rows())[1], 'Size: 130 × 203.2')
})

test('who edits a volume hears when its lines will break anew', async () => {
  const notice = () => page.run(() => { const notice = document.querySelector<HTMLElement>('.booknotice')!; return notice.hidden ? null : notice.lastChild!.textContent })
  await show({ book: UHR, pages: 1312 })
  const said = 'The line break will be recalculated, 1,312 pages today.'
  // The state is compared with the stored one, not the number of changes: going back to the indent
  // ends the notice, and the new place of the page number never raises it.
  for (const [press, hears] of [['pageNumbers-left', null], ['paragraphs-space', said], ['paragraphs-indent', null], ['chapterHead-none', said]] as const) {
    await click(`#ts-${press}`)
    equal(await notice(), hears, press)
  }
  // With no pages yet there is nothing to break anew, so the same change raises no notice.
  await show({ book: UHR, pages: 0 })
  await click('#ts-paragraphs-space')
  equal(await notice(), null)
})

test('a binder can be laid down as a paper, with its documents in the author’s language', async () => {
  await show({ make: 'binder', last: { kind: 'binder', pageFormat: 'a5', typeset: { runhead: 'chapter' } } }, { settings: { lang: 'de' } })
  const template = async (id: string) => { await click('#ts-template'); await click(`.fl-entry[data-row=${id}]`) }
  const paper = ['• Papierformat: A5', 'Absatzanfang: Abstand', 'Seitenzahl: Keine']
  deepEqual(await rows(), paper)
  await template('paper')
  deepEqual(await rows(), ['Zitierweise: Deutsch', '• Zeilenabstand: 1,75', '• Korrekturrand: 35'])
  equal(await read('.footline'), 'Greta Sommer: Kleine Geschichte der Taschenuhr, Hamburg: Kranich Verlag 2019, S. 42.')
  await template('standard')
  // Going back to the standard template returns the A5 that was carried over, although the paper
  // template had replaced it.
  deepEqual(await rows(), paper)
  // This undo restores the paper template, whose rows include the citation style that is clicked
  // next.
  await undo()
  await click('#ts-citeStyle-apa')
  equal(await page.run(() => document.querySelector<HTMLElement>('.citemark')!.dataset.cite), '(Sommer, 2019, S. 42)')
  equal(await page.run(() => document.querySelector('.citemark')!.previousSibling!.textContent), 'Marta ist Uhrmacherin, Ende vierzig.')
  await retype('#ts-lineHeight', '1,7')
  await press('Enter')
  await page.run(() => document.getElementById('f-name')!.focus())
  await page.type('Arbeit')
  await press('Enter')
  await answered()
  const [[, , kind, docs]] = await of('make') as [unknown, unknown, string, { title: string }[]][]
  deepEqual([kind, docs.length, docs[0], docs[2]], ['binder', 7, { title: 'Deckblatt', unnumbered: true }, { title: 'Einleitung', titled: true, arabic: true }])
  const { typeset, pageFormat } = await written()
  // After 1,7 was entered, no line height is written at all, though 1,75 had been marked as a
  // change before. The format is the paper template's own and not the A5 handed on.
  deepEqual([pageFormat, Object.keys(typeset as object).length, (typeset as any).citeStyle, 'lineHeight' in (typeset as object)], ['a4', 11, 'apa', false])
})

test('a fault in the title leads back from the wide view to where the title stands', async () => {
  await show({ make: 'book' }, { taken: ['/p/books/Uhr'] })
  await page.type('Uhr')
  await click('.advlink')
  await until('the wide view', async () => await read('.advlink') === 'Back')
  // In the wide view the title field does not exist, which is why a fault in it has to change the
  // view first.
  deepEqual([await read('.bartitle'), await read('#f-name')], ['New book · Advanced settings', null])
  await click(GO)
  await until('the fault', async () => await read('.brow > .fault') === 'A folder of that name is already here.')
  deepEqual([await focused(), await read('.bartitle'), await read('.advlink')], ['f-name', null, 'Advanced settings'])
  // Three reports, for the first view, the wide one and the way back, show that the view changed
  // once in each direction.
  deepEqual(await of('sizing'), [[false], [true], [false]])
})

test('the sheet stands in the measure of its paper, and ends with a sentence', async () => {
  // The sheet keeps the shape of the paper within limits: 150 × 300 stands 418 high and so 209
  // wide, while 400 × 100 is 320 wide and so 80 high.
  const cases: [question: object, width: number, height: number][] = [
    [{ make: 'book' }, 296.1, 418],
    [{ make: 'book', last: { pageFormat: 'paperback' } }, 205.5, 325.7],
    [{ make: 'binder' }, 295.6, 418],
    [{ make: 'binder', last: { pageFormat: 'a5' } }, 208.3, 295.6],
    [{ make: 'book', last: { pageFormat: 'custom', pageSize: [150, 220] } }, 261.3, 383.2],
    [{ make: 'book', last: { pageFormat: 'custom', pageSize: [150, 300] } }, 209, 418],
    [{ make: 'book', last: { pageFormat: 'custom', pageSize: [400, 100] } }, 320, 80],
  ]
  for (const [question, width, height] of cases) {
    await show(question)
    const sheet = await page.run(() => {
      const papers = document.querySelectorAll<HTMLElement>('.bookpaper')
      const [paper] = papers
      const box = paper.getBoundingClientRect()
      const { paddingTop, paddingBottom } = getComputedStyle(paper)
      const [top, bottom] = [parseFloat(paddingTop), parseFloat(paddingBottom)]
      const last = paper.lastElementChild!
      // The share says how far down the space inside the margins the last element ends: 0 is the
      // top, 1 the bottom.
      return { papers: papers.length, size: [box.width, box.height], share: (last.getBoundingClientRect().bottom - box.top - top) / (box.height - top - bottom), end: last.textContent!.slice(-1), words: last.tagName === 'P' }
    })
    equal(sheet.papers, 1)
    ok(Math.abs(sheet.size[0] - width) < 0.1 && Math.abs(sheet.size[1] - height) < 0.1, `${sheet.size} for ${width},${height}`)
    // Where the last element is no paragraph there is no sentence to judge, and only the measures
    // are checked.
    if (!sheet.words) continue
    ok(sheet.share <= 0.75 && sheet.share > 0.4, `${sheet.share}`)
    ok('.!?…”'.includes(sheet.end), sheet.end)
  }
})

test('a small screen at a large scale hides no field and cuts no word', async () => {
  await show({ make: 'book' }, { settings: { lang: 'de' } })
  for (const width of [738, 651, 554]) {
    await page.resize(width, 400)
    await settled()
    const faults = await page.run(() => [...document.querySelectorAll<HTMLElement>('.dlg-content :is(input, button:not(.unset))')].filter(control => {
      // Each control is brought to the middle of the view, and the topmost element at its centre
      // is asked for. If that is neither the control nor part of it, something covers it. Words
      // wider than the control count as cut, with one pixel left for rounding.
      control.scrollIntoView({ block: 'center' })
      const { left, top, width, height } = control.getBoundingClientRect()
      const seen = document.elementFromPoint(left + width / 2, top + height / 2)
      return !control.contains(seen) || control.scrollWidth > control.clientWidth + 1
    }).map(control => control.id))
    deepEqual(faults, [], `${width} wide`)
  }
  // The page is shared with the test that follows, which needs the usual size again.
  await page.resize(820, 700)
})

test('everything can be read and reached, in both modes', async () => {
  const custom = { last: { pageFormat: 'custom', pageSize: [150, 220], chapterHead: 'both' } }
  // Three questions in two modes make six rounds; the own size and the chapter number bring
  // further rows into the first.
  for (const question of [{ make: 'book', ...custom }, { make: 'binder' }, { book: UHR }]) for (const mode of ['light', 'dark']) {
    await show(question, { settings: { mode } })
    await page.run(() => { document.title = 'Calvenor Writing' })
    deepEqual(await inaccessible(page), [], `${JSON.stringify(question)}, ${mode}`)
  }
  deepEqual(page.lines, [])
})

/*
 * Straight marks and swapped letters are typed into newly opened books, and the tests wait until
 * the text reads as the book's languages ask. Corrections arrive some time after the keys, so
 * expected changes are waited for, while a change that must not come is given a short pause before
 * the text is read. Each test opens a book of its own and sets its languages before the first key.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { setTimeout as pause } from 'node:timers/promises'
import { until } from '../../../kit/hands'
import { underMarks } from '../checks/under'
import { chapter, openBook } from '../volume'

test('in an English book marks are English, contractions are words, names stay, and what was taken back is not done again', async t => {
  const { page, dir } = await openBook(t, [chapter('')])
  await page.run(dir => (window as any).api.books.set(dir, { languages: ['en-US'] }), dir)
  await page.click('.stack p[data-block]')
  const said = () => page.run(() => document.querySelector('.stack p[data-block]')!.textContent!.trimEnd())
  /** Types a word with its letters swapped, and waits for its correction: by then those typed before have had theirs. */
  const corrects = async () => {
    // Splitting gives one part more than there are matches, which does no harm, as only the growth
    // of the number is looked at.
    const times = async () => (await said()).split(' the boat').length
    const before = await times()
    await page.type(' teh boat')
    await page.waitFor((before: number) => document.querySelector('.stack p[data-block]')!.textContent!.split(' the boat').length > before, before)
    await pause(300)
  }
  await page.type('"I couldn\'t," said old Thorne. "Take')
  await corrects()
  assert.equal(await said(), '“I couldn’t,” said old Thorne. “Take the boat')

  await page.type('." Hsi ')
  await page.type('wrods ')
  await page.waitFor(() => document.querySelector('.stack p[data-block]')!.textContent!.includes('words'))
  // Undo takes back the correction alone: the word stands as it was typed, 'wrods'.
  await page.press('Ctrl+Z')
  await page.waitFor(() => document.querySelector('.stack p[data-block]')!.textContent!.includes('wrods'))
  // The same misspelling again, after its correction was refused. The 'teh' typed next is still
  // corrected, and once that has happened the second 'wrods' has had its chance as well.
  await page.type('and wrods of')
  await corrects()
  assert.equal(await said(), '“I couldn’t,” said old Thorne. “Take the boat.” Hsi wrods and wrods of the boat')
  await page.waitFor(() => document.querySelector('.waves path'))
  // Words left as they are still get their waves: the name and both misspellings, but not the
  // contraction.
  assert.deepEqual(await page.run(underMarks, 'waves'), ['Hsi', 'wrods', 'wrods'])

  // The same hand writes in a footnote.
  await page.type(' /foot')
  await page.press('Enter')
  await page.waitFor(() => document.activeElement?.matches('.footline'))
  await page.type('"Don\'t -- teh end of \'em."')
  await page.waitFor(() => document.querySelector('.footline')!.textContent!.includes('“Don’t — the end of ’em.”'))

  // Undo gives back what was typed, and the next letter stands behind it.
  const foot = () => page.run(() => document.querySelector('.footline')!.textContent!.trimEnd())
  await page.type(" 'Tis")
  await page.press('Ctrl+Z')
  await page.press('Ctrl+Y')
  await page.type('x')
  assert.match(await foot(), /‘Tisx$/)
  await page.press('Escape')
  await page.click('.toolrow [data-tool=newNote]')
  await page.click('.floating [data-row=newNote]')
  await page.waitFor(() => document.activeElement?.matches('.notefield'))
  await page.type('"')
  await page.press('Ctrl+Z')
  await page.type('H" "I \'em ')
  // The first mark stays straight because its setting was undone. The marks typed after it are set
  // as usual, so one undo does not switch the others off.
  assert.equal(await page.run(() => document.querySelector<HTMLTextAreaElement>('.notefield')!.value), '"H” “I ’em ')
})

test('marks that are dictated or built with a dead key are set as typed ones are, in the text and in a note', async t => {
  const { page, dir } = await openBook(t, [chapter('')])
  await page.run(dir => (window as any).api.books.set(dir, { languages: ['en-US'] }), dir)
  await page.click('.stack p[data-block]')
  const comes = async (where: string) => {
    // The whole phrase arrives in a single insertion, so its marks have to be found within the
    // text and not at a key press.
    await page.order('Input.insertText', { text: 'He said "yes", it\'s ' })
    await page.order('Input.imeSetComposition', { text: '"', selectionStart: 1, selectionEnd: 1 })
    // The insertion ends the composition, so the mark is there once. It follows a blank, and is
    // therefore expected as an opening one.
    await page.order('Input.insertText', { text: '"' })
    await page.type('so')
    await page.waitFor(where => document.querySelector(where)!.textContent!.includes('He said “yes”, it’s “so'), where)
  }
  await comes('.stack p[data-block]')
  await page.type(' /foot')
  await page.press('Enter')
  await page.waitFor(() => document.activeElement?.matches('.footline'))
  await comes('.footline')
})

test('in a book of two languages each paragraph has the marks of its own, also those typed before it showed', async t => {
  const { page, dir } = await openBook(t, [chapter('')])
  await page.run(dir => (window as any).api.books.set(dir, { languages: ['de-DE', 'en-US'] }), dir)
  await page.click('.stack p[data-block]')
  /** Types words and waits until the last paragraph reads so: the dictionaries answer while the author types on. */
  const reads = async (typed: string, set: string) => {
    await page.type(typed)
    await page.waitFor((set: string) => [...document.querySelectorAll('.stack p[data-block]')].at(-1)!.textContent!.trimEnd() === set, set)
  }
  // The sentence as a whole decides, not the words within the marks: '"Good morning", sagte er
  // leise.' gets German marks and '"Ja, ja," she said.' English ones.
  for (const [typed, set] of [
    ['"Hast du \'ne Karte?", fragte Anna. "Ja."', '„Hast du ’ne Karte?“, fragte Anna. „Ja.“'],
    ['"We\'re late," said Tom. "Don\'t wait."', '“We’re late,” said Tom. “Don’t wait.”'],
    ['"Die Hand war kalt", sagte sie.', '„Die Hand war kalt“, sagte sie.'],
    ['"Now, Tom," she said.', '“Now, Tom,” she said.'],
    ['"Good morning", sagte er leise.', '„Good morning“, sagte er leise.'],
    ['"Ja, ja," she said.', '“Ja, ja,” she said.'],
  ]) {
    await reads(typed, set)
    await page.press('Enter')
  }
  // The paragraph starts with the marks of the one before it, which was English. The blank
  // completes a second German word, and the mark already set changes with it.
  await reads('"Und nun', '“Und nun')
  await reads(' ', '„Und nun')
  await page.press('Ctrl+Z')
  // After the undo the English mark must hold, though a further German word is typed. The pause
  // gives a late change time to show itself.
  await page.type('weiter ')
  await pause(300)
  await reads('', '“Und nun weiter')

  // What is pasted speaks for itself.
  await page.press('Enter')
  await page.run(() => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', '"Komm", sagte sie.\n"Come," he said.')
    // A paste event made by hand carries its own data, so the system's clipboard is not touched.
    document.querySelector('.stack')!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await reads('', '“Come,” he said.')
  assert.match(await page.read('.stack'), /„Komm“, sagte sie/)

  // A passage keeps the marks of the language it was given.
  await page.press('Enter')
  await page.run(() => { (window as any).api.settings.set('keys', { tongue: 'Ctrl+Shift+L' }) })
  await page.type('"Gut", schrieb er mir zum Abschied aus der alten Stadt: ')
  // The shortcut is pressed anew at each try until the list of languages is open.
  await until('the languages', async () => {
    await page.press('Ctrl+Shift+L')
    return page.run(() => document.querySelector('.floating .fl-entry'))
  })
  await page.click(['.floating .fl-entry', 'English'])
  await page.type('"Yours" ')
  await pause(300)
  // Both languages stand in one paragraph: what was written before the choice keeps its German
  // marks, and what comes after has English ones, though most of the words are German.
  await reads('', '„Gut“, schrieb er mir zum Abschied aus der alten Stadt: “Yours”')
})

/*
 * Takes the whole program through an author's work, with no answers put in place of its
 * dictionaries and grammar: typing, correcting by menu and key, teaching the project words,
 * quitting and starting again. The helpers wait for the state of the page rather than for a time.
 * It is one long test in which each step needs the text and the marks left by the one before, and
 * the second start uses the same data folder, which is how it can tell what was kept.
 */
import assert from 'node:assert/strict'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { newFolder } from '../../../kit/folders'
import type { Hands } from '../../../kit/hands'
import { startProgram } from '../../../kit/program'
import { chapter, openBook } from '../volume'
import { underMarks } from './under'

const env = { CALVENOR_GRAMMAR: 'on' }

/**
 * Waits until a layer has exactly this many strokes. A path may hold several, and each begins with
 * an M.
 */
const until = (page: Hands, layer: 'waves' | 'hints', count: number) => page.waitFor((layer, count) =>
  [...document.querySelectorAll(`.${layer} path`)].reduce((sum, shape) => sum + shape.getAttribute('d')!.split('M').length - 1, 0) === count, layer, count)

/** The middle of a word on the sheets. */
const spotOf = (page: Hands, word: string): Promise<[number, number]> => page.run(word => {
  const walker = document.createTreeWalker(document.querySelector('.stack')!, NodeFilter.SHOW_TEXT)
  // Takes the first text node that has the word whole; a word spread over two nodes would not be
  // found. The place is measured anew for each click, since the text moves as it is corrected.
  while (walker.nextNode()) {
    const text = walker.currentNode as Text
    const at = text.data.indexOf(word)
    if (at < 0) continue
    const range = document.createRange()
    range.setStart(text, at)
    range.setEnd(text, at + word.length)
    const { left, top, width, height } = range.getBoundingClientRect()
    return [left + width / 2, top + height / 2] as [number, number]
  }
  throw new Error(`${word} stands nowhere`)
}, word)

/**
 * Gives null while no menu is open, which keeps waitFor waiting. A separator comes as an empty
 * string.
 */
const rows = (page: Hands) => page.waitFor(() => {
  const found = [...document.querySelectorAll<HTMLElement>('.floating .fl-note, .floating .fl-entry, .floating .fl-separator')]
  return found.length ? found.map(row => row.querySelector('.fl-label')?.textContent ?? row.textContent ?? '') : null
})
const pick = async (page: Hands, label: string) => {
  await page.waitFor(label => {
    // The label has to be equal, not just alike, so that "See" cannot choose a row that merely
    // begins with it.
    const row = [...document.querySelectorAll<HTMLElement>('.floating .fl-entry')].find(entry => entry.querySelector('.fl-label')?.textContent === label)
    row?.click()
    return row
  }, label)
}
const said = (page: Hands) => page.run(() => [...document.querySelectorAll('.stack p[data-block]')].map(line => line.textContent!.trimEnd()))

test('an author corrects a page by its marks, and what they taught the project holds after a restart', { timeout: 200_000 }, async t => {
  const data = join(newFolder('marks'), 'data')
  mkdirSync(data, { recursive: true })
  // Written before the start, so that the program skips its setup and speaks English; the rows
  // below are chosen by their English labels.
  writeFileSync(join(data, 'settings.json'), JSON.stringify({ setupDone: true, lang: 'en' }))
  const { program, page, dir } = await openBook(t, [chapter('')], { data, env })
  await page.run(dir => (window as any).api.books.set(dir, { languages: ['de-DE'] }), dir)
  await page.run(() => {
    const paged = window as any
    // Each input sets the clock back and forgets the times so far. What remains in the end is how
    // long after the last key each layer first had a mark.
    document.querySelector('.stack')!.addEventListener('beforeinput', () => { paged.struck = performance.now(); paged.came = {} })
    new MutationObserver(() => {
      for (const layer of ['waves', 'hints']) if (document.querySelector(`.${layer} path`)) paged.came[layer] ??= performance.now() - paged.struck
    }).observe(document.querySelector('.caretlayer')!, { childList: true, subtree: true })
  })
  await page.click('.stack p[data-block]')
  await page.type('Der Nebel liegt auf dem Seee. Schlumpftina geht geht heim.')
  await page.press('Enter')
  await page.type('Das Haus ist groß groß.')
  await until(page, 'waves', 2)
  await until(page, 'hints', 2)
  assert.deepEqual([await page.run(underMarks, 'waves'), await page.run(underMarks, 'hints')], [['Seee', 'Schlumpftina'], ['geht geht', 'groß groß']])
  const { waves, hints } = await page.run(() => (window as any).came)
  assert.ok(waves >= 1000 && hints >= 2000, `the marks came ${waves} and ${hints} ms after the last key`)

  // The next key takes them all away at once.
  await page.type(' ')
  assert.equal(await page.run(() => document.querySelectorAll('.waves path, .hints path').length), 0)
  await until(page, 'hints', 2)

  await page.click(await spotOf(page, 'Seee'), { button: 'right' })
  assert.ok((await rows(page)).includes('Add to the dictionary'))
  await pick(page, 'See')
  // With the full stop and the blank, "dem See. " cannot match the uncorrected "dem Seee. ".
  await page.waitFor(() => document.querySelector('.stack')!.textContent!.includes('dem See. '))
  await page.press('Ctrl+Z')
  assert.match((await said(page))[0], /dem Seee\. Schlumpftina geht geht heim/)
  await page.press('Ctrl+Y')
  assert.match((await said(page))[0], /dem See\. /)

  // The menu key asks about the word at the caret.
  await until(page, 'hints', 2)
  // A plain click sets the caret into the doubled word, which is all the menu key has to go by.
  await page.click(await spotOf(page, 'geht geht'))
  await page.press('ContextMenu')
  const [note, line, first] = await rows(page)
  // The rows are the explanation, a separator and the first correction; Enter below takes that
  // one.
  assert.ok(note.length > 10 && line === '' && first === 'geht', `${note} ${first}`)
  await page.press('Enter')
  await page.waitFor(() => document.querySelector('.stack')!.textContent!.includes('Schlumpftina geht heim'))

  await until(page, 'waves', 1)
  await page.click(await spotOf(page, 'Schlumpftina'), { button: 'right' })
  await pick(page, 'Add to the dictionary')
  await until(page, 'waves', 0)
  // Teaching a word must leave the hints alone: "groß groß" still has its mark.
  await until(page, 'hints', 1)
  await page.click(await spotOf(page, 'groß groß'), { button: 'right' })
  await pick(page, 'Stop marking this')
  await until(page, 'hints', 0)
  await page.press('End')
  await page.press('Enter')
  await page.type('I could of seen the old man at the lakee.')
  // Only German is set so far, so words of the English sentence are waved. With en-US added below,
  // "lakee" alone is left.
  await page.waitFor(() => document.querySelector('.waves path'))
  // A language more is followed where the author sits, with no key pressed.
  await page.run(dir => (window as any).api.books.set(dir, { languages: ['de-DE', 'en-US'] }), dir)
  await until(page, 'waves', 1)
  await program.quit()

  // Starts on the same data folder, so what was taught before must come from what was stored.
  const again = await startProgram(t, { data, env: { ...env, CALVENOR_CHOOSER: 'off' } })
  await again.shown('working')
  const later = again.page('working')
  // Clicks the book's tile only once the window is in English and no longer starting.
  await later.waitFor(() => {
    const tile = document.querySelector<HTMLElement>(':root[lang=en] body:not(.starting) [data-book]')
    tile?.click()
    return tile
  })
  await until(later, 'hints', 1)
  // Neither "Schlumpftina" nor "groß groß" is marked, so the learned word and the finding waved
  // through have both held.
  assert.deepEqual([await later.run(underMarks, 'waves'), await later.run(underMarks, 'hints')], [['lakee'], ['of']], 'an English paragraph is read as English')
  assert.deepEqual((await said(later)).slice(0, 2), ['Der Nebel liegt auf dem See. Schlumpftina geht heim.', 'Das Haus ist groß groß.'])
  // Nobody marked the paragraph as English: the dictionaries have found it to be.
  await later.click(await spotOf(later, 'lakee'))
  await later.press('End')
  await later.type(' "So')
  await later.press('Enter')
  await later.type('"Noo')
  await later.press('Backspace')
  await later.type('"')
  // The straight quotation marks came out curly, opening before "So" and "No" and closing at the
  // end, even though a letter was taken back in between.
  assert.deepEqual((await said(later)).slice(2), ['I could of seen the old man at the lakee. “So', '“No”'])
  // A word taken in by mistake is handed back.
  await later.click(await spotOf(later, 'Schlumpftina'), { button: 'right' })
  await pick(later, 'Remove from the dictionary')
  // "Schlumpftina" gets its wave back beside the one of "lakee".
  await until(later, 'waves', 2)

  // What is a mistake by itself is grammar in a chapter that is told in a dialect.
  await later.press('Ctrl+End')
  await later.press('Enter')
  await later.type('We was late for the train.')
  // The "of" from before and one in the new sentence.
  await until(later, 'hints', 2)
  await later.press('Enter')
  await later.type('I ain’t complaining. We never had no luck with them trains, and it ain’t the first time.')
  // Both earlier hints have to go as well, though nobody touched their paragraphs.
  await until(later, 'hints', 0)
  assert.ok(!/failed:/.test(again.log()), again.log())
})

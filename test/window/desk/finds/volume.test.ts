/*
 * Works the search over a whole book the way an author would: type a word, unfold a chapter in the
 * list, go to a place, write there, and come back to the list. Both tests open a book of their
 * own, but the steps inside a test build on each other, since each edit changes the text that
 * later counts and places rest on. Most steps end in `waitFor`, because the page answers a search,
 * a jump or an edit only after a while.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Doc } from '../../../../src/common/editor'
import { chapter, openBook } from '../volume'

test('an author finds a name in the whole book, goes from place to place while editing, and narrows the search', async t => {
  const first: Doc = {
    ...chapter('Anna rief Anna', 'Niemand kam.'),
    notes: [{ id: 'n', text: 'Wer ist Anna?', page: 0, x: 1, y: 0.1, fold: true }],
    footnotes: [{ id: 'f', runs: [{ t: 'Siehe Anna, passim.' }] }],
  }
  // Puts the mark of footnote "f" at the end of the second paragraph, so the note has its place in
  // the text.
  first.blocks[1].runs.push({ t: '\uFFFC', o: 'f' })
  const { page } = await openBook(t, [first, chapter(...Array.from({ length: 150 }, (_, at) => `${at} Wasser unter der Brücke. `.repeat(20)), 'Hier ist Anna.'), chapter('Und hier Eva.')])
  const rows = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.findslist > button')].map(row => row.innerText.replace(/^\w*expand_more\w*\s*|\s+/g, ' ').trim()))
  const click = (row: number) => page.click(`.findslist > button:nth-of-type(${row})`)
  // Holds once the selection reads `words`, its paragraph has `before` directly in front of them,
  // and the list shows a current row. The words in front tell apart places that read alike.
  const selected = (words: string, before: string) => page.waitFor((words, before) => {
    const selection = getSelection()!
    const line = selection.anchorNode?.parentElement?.closest('p')?.textContent ?? ''
    return selection.toString() === words && line.includes(before + words) && document.querySelector('.findslist [aria-current]') !== null
  }, words, before)

  /** The first key is struck while the list has the keyboard. */
  const typed = async (words: string) => {
    await page.press(words[0])
    await page.type(words.slice(1))
  }

  await page.press('Ctrl+Shift+F')
  await page.type('anna')
  // Two in the first paragraph, one in the note, one in the footnote and one at the end of the
  // second chapter. Folded, they show as one row for each of the two chapters.
  await page.waitFor(() => document.querySelector('.findstally')!.textContent === '5')
  assert.equal((await rows()).length, 2)

  // Into the text. What is typed over the first place moves the second, and the list still leads to it.
  await page.click('.findslist > button:first-child .findsfold')
  // Rows count from 1: the places in the text are 2 and 3, the note is 5 and the footnote 7.
  assert.equal((await rows()).length, 8)
  await click(2)
  await selected('Anna', '')
  // The new words contain "anna" again, inside "johanna", and push the second place from offset 10
  // to 31. The next click must lead past the nearer "anna" to the right one.
  await typed('johanna von und zu Wasser')
  await page.waitFor(() => document.querySelector('.stack')!.textContent!.includes('Wasser rief'))
  await click(3)
  await selected('Anna', 'Wasser rief ')

  // Onto the folded note, and into the footnote.
  await click(5)
  await page.waitFor(() => document.querySelector('.note.chosen .notetext')?.textContent === 'Wer ist Anna?')
  // A letter typed there is not for the word of the text that was selected before.
  await page.press('z')
  await click(7)
  await selected('Anna', 'Siehe ')
  await typed('eva')
  await page.waitFor(() => document.querySelector('.footline')!.textContent!.includes('Siehe eva, passim'))
  // Its word is gone: the list is asked for again.
  await click(7)
  // Four are left: "johanna" and "Anna" in the text, the note, and the one in the second chapter.
  await page.waitFor(() => document.querySelector('.findstally')!.textContent === '4')

  // Far down in another chapter, by key.
  await page.run(() => { document.querySelector<HTMLElement>('.findslist > button:last-child')!.focus() })
  await page.press('ArrowRight')
  await page.press('ArrowDown')
  await selected('Anna', 'Hier ist ')
  // The place lies below 150 long paragraphs, so the desk has to roll until the whole selection is
  // in view.
  assert.equal(await page.run(() => {
    const { top, bottom } = getSelection()!.getRangeAt(0).getBoundingClientRect()
    const desk = document.querySelector('.desk')!.getBoundingClientRect()
    return top > desk.top && bottom < desk.bottom
  }), true)

  // Only notes: the text's places go. Nothing at all: the panel names the filter, and takes it off.
  await page.click('.findsfunnel')
  // With text and footnotes off only the note remains, and the funnel shows 2 for the two that are
  // off.
  for (const filter of ['text', 'footnotes']) await page.click(`[data-filter=${filter}]`)
  await page.waitFor(() => document.querySelector('.findstally')!.textContent === '1')
  assert.equal(await page.read('.findsset'), '2')
  await page.click('[data-filter=notes]')
  assert.match(await page.read('.findsfoot p'), /Nothing is switched on/)
  await page.click('.findsfoot button')
  await page.waitFor(() => document.querySelector('.findstally')!.textContent === '4')
  await page.press('Ctrl+Shift+F')
  await page.type('xyz')
  await page.press('Enter')
  await page.waitFor(() => document.querySelector('.findstally')!.textContent === 'Nothing found')

  // Back to the text, where the last place is still selected.
  await page.press('Escape')
  await page.press('q')
  await page.waitFor(() => document.querySelector('.stack')!.textContent!.includes('Hier ist q.'))

  // What is typed while the other chapter is still on its way goes there, and not over what was selected before.
  await page.press('Ctrl+Shift+F')
  await page.type('niemand')
  await page.press('Enter')
  await page.waitFor(() => document.querySelector('.findstally')!.textContent === '1')
  await page.run(() => {
    const row = document.querySelector<HTMLElement>('.findslist > button')!
    row.focus()
    row.click()
    // The keys are sent in the same call as the click, before the other chapter can arrive. Key
    // events made by script insert no text by themselves, so the words appear only if the page
    // keeps them and writes them over "Niemand".
    for (const key of 'Ein Hund') document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  })
  await page.waitFor(() => document.querySelector('.stack')!.textContent!.includes('Ein Hund kam.'))
})

test('a place shows the word that was found, however narrow the column is, and its line as it reads after a replacement', async t => {
  const { page } = await openBook(t, [chapter('Am Abend ging der alte Hafenmeister langsam am Kai entlang und suchte die Laterne, die er dort im Winter verloren hatte.')])
  await page.press('Ctrl+Shift+F')
  await page.type('Laterne')
  await page.waitFor(() => document.querySelector('.findsdoc'))
  await page.click('.findsfold')
  const shows = () => page.run(() => {
    const [line, mark] = ['.findsline', '.findsline mark'].map(name => document.querySelector(name)!.getBoundingClientRect())
    // The mark has to have a height and end within its line, give or take one pixel for rounding.
    return [Math.round(document.querySelector<HTMLElement>('.annexcol')!.offsetWidth), mark.height > 0 && mark.bottom <= line.bottom + 1]
  })
  assert.deepEqual(await shows(), [220, true])
  await page.press('Ctrl+Shift+F')
  await page.press('Shift+Tab')
  // Four presses of 10 pixels each take the column from 220 to 180.
  for (let press = 0; press < 4; press++) await page.press('ArrowRight')
  await page.waitFor(() => document.querySelector<HTMLElement>('.annexcol')!.offsetWidth === 180)
  assert.deepEqual(await shows(), [180, true])

  await page.click('.findsline')
  await page.press('Escape')
  await page.press('Ctrl+F')
  await page.type('die Laterne')
  // No input event is sent here, so the words have to be read from the field when the button is
  // pressed.
  await page.run(() => { document.querySelector<HTMLInputElement>('[aria-label="What it is replaced with"]')!.value = 'seine Laterne' })
  // The count has to be in before everything is replaced.
  await page.waitFor(() => document.querySelector('.findtally')!.textContent!.includes('1'))
  await page.run(() => { [...document.querySelectorAll('button')].find(button => button.textContent === 'Replace all')!.click() })
  await page.waitFor(() => document.querySelector('.findsline')?.textContent?.includes('seine Laterne'))
  // The click brings the keyboard back to the text, so that the undo is meant for the chapter and
  // not for a field.
  await page.click('.stack p[data-block]')
  await page.press('Ctrl+Z')
  await page.waitFor(() => document.querySelector('.findsline')?.textContent?.includes('die Laterne'))
})

/*
 * Moves through the program by key presses and checks after each stretch where the focus landed.
 * `held` names the focused element, and `inText` waits until focus and selection are both in a
 * paragraph. The second test presses letters while the focus is outside the text and expects them
 * in the chapter.
 */
import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { chapter, openBook } from './volume'

test('by keyboard alone an author gets from the chapters over the tools into the text, and through the rooms and back', async t => {
  const { program, page } = await openBook(t, [chapter('It snowed.'), chapter('Still.')])
  const held = () => page.run(() => {
    const { tagName, className, dataset } = document.activeElement as HTMLElement
    // Tools are known by their `data-tool`; other elements by class, or by tag where they have
    // none.
    return dataset.tool ?? (className || tagName)
  })
  const inText = () => page.waitFor(() => document.activeElement!.matches('.stack') && getSelection()!.anchorNode?.parentElement?.closest('p[data-block]'))

  await page.click('.tnode')
  await page.press('Escape')
  await inText()

  await page.run(() => document.querySelector<HTMLElement>('.tnode[tabindex="0"]')!.focus())
  const way: string[] = []
  // Stops at the text, or after twelve presses if Tab does not lead there.
  for (let times = 0; times < 12 && !way.includes('stack'); times++) {
    await page.press('Tab')
    way.push(await page.run(() => document.activeElement!.matches('.stack') ? 'stack' : document.activeElement!.closest('.toolrow') ? 'tool' : 'other'))
  }
  // The whole row of tools is a single stop for Tab; within it the arrows move on.
  assert.equal(way.filter(stop => stop === 'tool').length, 1, way.join())
  // The text itself counts as one of the six.
  assert.ok(way.length <= 6, way.join())

  await page.run(() => document.querySelector<HTMLElement>('.toolrow [tabindex="0"]')!.focus())
  const walked = [await held()]
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowRight', 'Home', 'ArrowLeft', 'ArrowLeft']) {
    await page.press(key)
    walked.push(await held())
  }
  // Home returns to `undo`, the first tool, and ArrowLeft from there goes round to `newNote`, the
  // last.
  assert.deepEqual(walked, ['undo', 'redo', 'font', 'sizeinput', 'sizedrop', 'ink', 'undo', 'newNote', 'alignJustify'])
  await page.press('Escape')
  await inText()

  await page.press('Ctrl+2')
  assert.equal(await page.waitFor(() => document.activeElement!.closest('.pcard')?.querySelector('.pname')!.textContent), 'Snow')
  await page.press('Enter')
  await inText()
  await page.press('Ctrl+1')
  await program.shown('chooser')
  assert.equal(await program.page('chooser').waitFor(() => document.activeElement!.closest('.pcard')?.querySelector('.pname')!.textContent), 'Winter')
  await program.page('chooser').press('Enter')
  await program.shown('working')
  await inText()

  // Another project comes up with the keyboard on its shelf.
  await program.page('chooser').run(async parent => {
    // Project and book are made through the api from the chooser's page; `onShelf` then waits on
    // the working page for the card to take the focus.
    const { api } = window as any
    const { dir } = await api.library.create({ name: 'Spring', author: 'A', parent })
    await api.books.create(dir, 'Thaw', 'book')
    api.library.pick(dir)
  }, join(program.data, 'books'))
  const onShelf = (title: string) => page.waitFor(title => document.activeElement!.closest('.pcard')?.querySelector('.pname')?.textContent === title, title)
  // Focus and its ring are asked for separately, since the card has the focus in both cases and
  // just the keyboard's way shows the ring.
  const ringed = (wanted: boolean) => page.waitFor(wanted => document.activeElement!.matches(':focus-visible') === wanted, wanted)
  await onShelf('Thaw')
  await ringed(true)
  // The mouse leaves it there without a ring.
  await page.press('Ctrl+1')
  await program.shown('chooser')
  await program.page('chooser').click('[data-dir$="Winter"]')
  await onShelf('Snow')
  await ringed(false)
})

test('a letter typed where none can be written goes on in the text', async t => {
  const { page } = await openBook(t, [chapter('It snowed.'), chapter('Still.')])
  const reads = (wanted: string) => page.waitFor(wanted => document.querySelector('.stack p[data-block]')!.textContent!.trimEnd() === wanted, wanted)
  await page.click('.stack p[data-block]')
  await page.press('End')
  // Takes the focus out of the text, while the letters that follow still belong behind `snowed.`,
  // where the caret was.
  await page.press('Tab')
  for (const letter of ['o', 'n', ' ', 'i', 't']) await page.press(letter)
  await reads('It snowed.on it')
  // A chapter that was just chosen takes them as soon as it stands.
  await page.click('.tnode:nth-of-type(2)')
  // Pressed without waiting for the chapter to stand. They must come in order before `Still.`, at
  // its start.
  for (const letter of ['s', 'o']) await page.press(letter)
  await reads('soStill.')
})

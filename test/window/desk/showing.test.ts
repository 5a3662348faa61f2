/*
 * Runs the whole program against a real book folder and checks what an author meets again after
 * leaving: the scroll place, the caret, or a message about a missing chapter. The first test takes
 * a snapshot inside the page with `seen`, quits, starts a second program on the same data and
 * compares the two. The second reads the stored caret through the window's API instead of
 * restarting, and the third deletes a chapter's file while the program is running. Waits stand
 * between the steps because the page lays out and saves in its own time.
 */
import assert from 'node:assert/strict'
import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { until } from '../../kit/hands'
import { startProgram } from '../../kit/program'
import { chapter, openBook } from './volume'

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
/**
 * Each paragraph begins with its own number, so the first reads "0 The old man", which is how the
 * test knows that typing began at the head of the chapter.
 */
const long = chapter(...Array.from({ length: 260 }, (_, at) => `${at} ${SENTENCE.repeat(6)}`))

/** Where the author is: the page, and the letters before the caret. */
function seen() {
  // Handed to `page.run`, so it leans on nothing but the page's own globals.
  const { focusNode, focusOffset } = getSelection()!
  return { top: document.querySelector('.desk')!.scrollTop, sheets: document.querySelectorAll('.stack .sheet').length, before: focusNode?.textContent?.slice(0, focusOffset).slice(-6) }
}

test('an author finds every word, the page and the caret again after a restart', async t => {
  const { program, page } = await openBook(t, [chapter('One morning.'), long])
  // The short chapter fills one page, hence the 1 added below to the sheets of the long one; the
  // wait ends when the long one is laid out and counted.
  await page.click('.tnode:nth-child(2)')
  // The foot of the column counts the pages of both chapters.
  await page.waitFor(() => /(\d+) pages/.exec(document.querySelector('.bookextent')?.textContent ?? '')?.[1] === String(document.querySelectorAll('.stack .sheet').length + 1))
  // Tab leads from the tools into the text, where keys write.
  await page.run(() => document.querySelector<HTMLElement>('.headtab')!.focus())
  await page.press('Tab')
  // Keys typed before the caret stands in a paragraph would go to the tools.
  await page.waitFor(() => getSelection()!.focusNode?.parentElement?.closest('.stack p'))
  await page.type('So ')
  assert.match(await page.run(() => document.querySelector('.stack p[data-block]')!.textContent!), /^So 0 The/)
  await page.run(() => { document.querySelector('.desk')!.scrollTop = 30000 })
  // The first paragraph that lies wholly in view after the roll; until there is one the result is
  // undefined and the wait goes on. The point, 60 right and 8 down from its corner, falls in its
  // first line.
  const line = await page.waitFor(() => [...document.querySelectorAll('.stack p[data-block]')].map(line => line.getBoundingClientRect())
    .filter(({ top, bottom }) => top > 100 && bottom < innerHeight - 20).map(({ left, top }): [number, number] => [left + 60, top + 8])[0])
  await page.click(line)
  await page.type('Schnee')
  const left = await page.run(seen)
  // `seen` gives the last six letters before the caret, just the length of the word typed.
  assert.equal(left.before, 'Schnee')
  await program.quit()

  const again = await startProgram(t, { data: program.data })
  await again.shown('working')
  const back = again.page('working')
  await back.waitFor(() => document.querySelector('.stack p[data-block]') && !document.querySelector<HTMLElement>('.caret')?.hidden)
  // `sheets` is taken out because it may have grown, while the scroll place and the letters must
  // be equal to the pixel and the letter.
  const { sheets, ...found } = await back.run(seen)
  assert.deepEqual(found, { top: left.top, before: left.before })
  assert.ok(sheets >= left.sheets, 'the whole chapter stands at once')
  assert.match(await back.read('.bookextent'), /pages/)
})

test('the caret is found again where it stood last, however soon the text was left', async t => {
  const { page, dir } = await openBook(t, [chapter('One morning.'), chapter('The other.')])
  const caret = () => page.run(async dir => String((await (window as any).api.manuscript.read(dir)).tree[0].caret), dir)
  // Three ways of leaving the text, each from a caret of its own: round 1 presses Home and two
  // ArrowRights and expects "0,2". A place left over from the round before can therefore not pass.
  // The click on the other chapter comes last, since after it the paragraph clicked would no
  // longer be in the first.
  for (const [at, leave] of [() => page.click('.bookextent'), () => page.press('Ctrl+F'), () => page.click('.tnode:nth-child(2)')].entries()) {
    await page.click('.stack p[data-block]')
    for (const key of ['Home', ...'.'.repeat(at + 1)]) await page.press(key === '.' ? 'ArrowRight' : key)
    await leave()
    await until(`place ${at + 1}`, async () => await caret() === `0,${at + 1}`)
  }
})

test('a chapter whose file has gone does not pass for one that was never written in', async t => {
  const { page, dir, ids } = await openBook(t, [chapter('One morning.'), chapter('The other.')])
  await page.click('.tnode:nth-child(2)')
  await page.waitFor(() => document.querySelector('.stack p[data-block]')?.textContent === 'The other.')
  // The file goes while the other chapter is on the desk, so the program meets the loss only when
  // the author comes back.
  rmSync(join(dir, 'manuscript', `${ids[0]}.json`))
  // The message is asked for on two visits, with the healthy chapter opened in between.
  for (let times = 0; times < 2; times++) {
    await page.click('.tnode:nth-child(1)')
    await page.waitFor(() => document.querySelector('#strip:not([hidden]) .stripsaid')?.textContent?.startsWith('The file of “Chapter 1” is missing'))
    await page.run(() => document.getElementById('strip')!.click())
    await page.click('.tnode:nth-child(2)')
    await page.waitFor(() => document.querySelector('.stack p[data-block]')?.textContent === 'The other.')
  }
})

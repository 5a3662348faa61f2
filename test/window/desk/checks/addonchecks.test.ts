/*
 * Gives the desk an add-on whose worker holds two checks, types a line that both have something to
 * say about, and works through the findings from the menu. Two findings are settled by taking what
 * the check offers and the last by waving it away; after each, the marks on the page are counted
 * and compared with the words that should still have one.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openDesk } from '../../../main/addons/host/add'
import { underMarks } from './under'

const NAMES = `
  const find = (text, word, more) => [...text.matchAll(word)].map(({ 0: found, index }) => ({ from: index, to: index + found.length, ...more }))
  addon.writing.checks.add({
    id: 'names', label: { de: 'Namen', en: 'Names of the isles' },
    check: ({ text }) => [
      ...find(text, /Insel/g, { message: 'Here they say Eiland.', take: 'Eiland' }),
      ...find(text, /https?:\\/\\/\\S+/g, { message: 'No addresses', take: '' }),
    ],
  })
  addon.writing.checks.add({ id: 'very', label: 'Filler', check: ({ text }) => find(text, /sehr /g, { message: { de: 'Füllwort', en: 'Says nothing' }, take: '' }) })
`

test('an author corrects a page by the checks of an add-on, and waves one of its findings away', { timeout: 120_000 }, async t => {
  const { working, dir, picture } = await openDesk(t, { 'maps.atlas': { 'addon.json': { needs: ['writing:read'], worker: true }, 'worker.js': NAMES } })
  await working.run(dir => (window as any).api.books.set(dir, { languages: ['de-DE'] }), dir)
  // Each mark begins with an 'M' in a path, so the pieces between them, less one, give the number.
  // Once that fits, the words under the marks are compared in sorted order, and callers have to
  // name them sorted.
  const marked = (...words: string[]) => working.waitFor((count, layer) =>
    [...document.querySelectorAll(`.${layer} path`)].reduce((sum, shape) => sum + shape.getAttribute('d')!.split('M').length - 1, 0) === count, words.length, 'checkmarks')
    .then(async () => assert.deepEqual((await working.run(underMarks, 'checkmarks')).sort(), words))
  const spot = (word: string) => working.run(word => {
    const range = document.createRange()
    const walker = document.createTreeWalker(document.querySelector('.stack')!, NodeFilter.SHOW_TEXT)
    while (walker.nextNode()) {
      const at = (walker.currentNode as Text).data.indexOf(word)
      if (at < 0) continue
      range.setStart(walker.currentNode, at)
      range.setEnd(walker.currentNode, at + word.length)
      const { left, top, width, height } = range.getBoundingClientRect()
      return [left + width / 2, top + height / 2] as [number, number]
    }
    throw new Error(`${word} stands nowhere`)
  }, word)
  const menu = () => working.waitFor(() => {
    const rows = [...document.querySelectorAll<HTMLElement>('.floating .fl-note, .floating .fl-entry')].map(row => row.querySelector('.fl-label')?.textContent ?? row.textContent)
    return rows.length ? rows : null
  })
  const pick = (label: string) => working.run(label => [...document.querySelectorAll<HTMLElement>('.floating .fl-entry')].find(row => row.textContent!.includes(label))!.click(), label)

  await working.click('.stack p[data-block]')
  await working.press('Ctrl+End')
  await working.type(' Die Insel liegt sehr weit, sagt http://Insel.org, und eine Insel ist grün.')
  // The address is marked neither as a whole nor for the 'Insel' inside it, though both patterns
  // match there.
  await marked('Insel', 'Insel', 'sehr ')

  await working.click(await spot('Insel'), { button: 'right' })
  assert.deepEqual((await menu())!.slice(0, 3), ['Here they say Eiland.', 'Eiland', 'Stop marking this'])
  await picture('check')
  await pick('Eiland')
  await working.waitFor(() => document.querySelector('.stack')!.textContent!.includes('Die Eiland liegt'))
  await marked('Insel', 'sehr ')

  await working.click(await spot('sehr'), { button: 'right' })
  // A finding whose `take` is empty has no word to show, so its row offers to take the passage
  // out.
  assert.deepEqual((await menu())!.slice(0, 2), ['Says nothing', 'Take this out'])
  await pick('Take this out')
  await working.waitFor(() => document.querySelector('.stack')!.textContent!.includes('liegt weit'))
  await marked('Insel')

  // Not the one in the address.
  await working.click(await spot('Insel is'), { button: 'right' })
  await menu()
  await pick('Stop marking this')
  await marked()
})

/*
 * Overwrites a chapter's file on the disk while the program has it open, then deletes, edits,
 * splits, cuts and pastes that chapter on the desk. The texts left in the manuscript folder show
 * after each step whether a version was lost or an older one came back. The steps build on each
 * other, so their order matters.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { blockText } from '../../../../src/common/editor'
import { comes, openTree, outline, rowAt } from './volume'

test('what is done to a chapter that another device wrote meanwhile loses neither text, and no undo brings the older one back', async t => {
  const { program, page, dir } = await openTree(t, [['A', 'Alpha'], ['B', 'Beta']])
  const folder = join(dir, 'manuscript')
  const [id, other] = await page.run(() => [...document.querySelectorAll<HTMLElement>('.tnode')].map(row => row.dataset.id!))
  const read = (name: string) => JSON.parse(readFileSync(join(folder, name), 'utf8'))
  // Reads every chapter file but B's, whatever its id, so a second version kept in a file of its
  // own is seen too. Sorting makes the order of the files irrelevant; capitals come first, hence
  // `eirs mine` after `Th`.
  const texts = async () => readdirSync(folder).filter(name => name.endsWith('.json') && name !== 'index.json' && !name.startsWith(other)).flatMap(name => {
    // One may leave for the bin between the list and its reading.
    try { return read(name).blocks.map(blockText).join('/') as string } catch { return [] }
  }).sort()
  const remove = async (key: string) => {
    await page.click(await rowAt(page, 'A'))
    await page.press(key)
    if (key === 'Delete') {
      await program.shown('dialog')
      await program.page('dialog').press('Enter')
      await program.gone('dialog')
    }
    await comes(async () => [await outline(page), await texts()], ['B', []])
  }

  const theirs = read(`${id}.json`)
  theirs.blocks[0].runs[0].t = 'Theirs'
  writeFileSync(join(folder, `${id}.json`), JSON.stringify(theirs))
  // Nothing was typed on the paper: what stands there is only older.
  await remove('Delete')
  await page.press('Ctrl+Z')
  await comes(texts, ['Theirs'])

  await page.click(await rowAt(page, 'A'))
  await page.waitFor(() => document.querySelector('.stack p[data-block]')?.textContent === 'Theirs')
  // The paper still holds `Theirs` when the disk gets `Newer`, so typing ` mine` must end in two
  // files.
  theirs.blocks[0].runs[0].t = 'Newer'
  writeFileSync(join(folder, `${id}.json`), JSON.stringify(theirs))
  await page.click('.stack p[data-block]')
  await page.press('Ctrl+End')
  await page.type(' mine')
  const both = ['Newer', 'Theirs mine']
  await comes(texts, both)

  for (const key of ['Ctrl+Home', 'ArrowRight', 'ArrowRight', 'Ctrl+Shift+Enter']) await page.press(key)
  await page.waitFor(() => document.activeElement?.matches('.tname-input'))
  // No name is typed, so a single Ctrl+Z is enough to join `Th` and `eirs mine` again.
  await page.press('Escape')
  await comes(texts, ['Newer', 'Th', 'eirs mine'])
  await page.press('Ctrl+Z')
  await comes(texts, both)
  for (const back of ['Ctrl+Z', 'Ctrl+V']) {
    await remove('Ctrl+X')
    await page.press(back)
    await comes(texts, both)
  }
  // The last round pasted instead of undoing, which puts A behind B.
  assert.equal(await outline(page), 'B A')
})

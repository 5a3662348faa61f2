import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { BUILD } from '../../../src/main/place'
import { until } from '../../kit/hands'
import { chapter, openBook } from '../../window/desk/volume'
import { inaccessible } from '../../window/page/checkaxe'

const fixture = (name: string) => join(BUILD.root, 'test/main/import/fixtures', name)
const shot = process.env.CALVENOR_SHOTS

test('a dropped document is looked at, cut into chapters and taken back in one step', async t => {
  const { program, page } = await openBook(t, [chapter('One.')])
  await page.drop('.workspace', [fixture('office.docx')])
  await program.shown('dialog')
  const dialog = program.page('dialog')
  assert.deepEqual(await dialog.run(() => [...document.querySelectorAll('.coming .named')].map(row => row.textContent)), ['office', 'First chapter', 'Second chapter'])
  assert.deepEqual(await inaccessible(dialog), [])
  if (shot) await dialog.picture(join(shot, 'import.png'))
  // The text in front of the first heading stays out.
  await dialog.click('#im--1')
  await dialog.click('.btn.primary')
  await program.gone('dialog')
  const rows = () => page.run(() => [...document.querySelectorAll<HTMLElement>('.tnode')].map(row => row.innerText.split('\n')[0]))
  await page.waitFor(() => document.querySelector('.stack')?.textContent?.includes('A paragraph with'))
  assert.deepEqual(await rows(), ['Chapter 1', 'office', 'First chapter', 'Second chapter'])
  if (shot) await page.picture(join(shot, 'after.png'))
  await page.press('Ctrl+Z')
  await until('the tree as it was', async () => String(await rows()) === 'Chapter 1')
})

import assert from 'node:assert/strict'
import { test } from 'node:test'
import { comes, outline, rowAt } from './tree/volume'
import { chapter, openBook } from './volume'

test('a chapter changed elsewhere keeps both texts, which are read side by side and decided about', async t => {
  const { page, dir, ids: [id] } = await openBook(t, [chapter('Mine.'), chapter('Two.')])
  const said = (text: string) => page.waitFor((text: string) => document.querySelector('.strip:not([hidden])')?.textContent?.includes(text), text)
  // Another program writes the file while the chapter stands on the desk.
  const theirs = chapter('Theirs.')
  await page.run(async (dir, id, doc) => {
    const { api } = window as any
    const { mtime } = await api.manuscript.chapter(dir, id)
    await api.manuscript.writeChapter(dir, id, doc, mtime)
  }, dir, id, theirs as any)
  await page.click('.stack p[data-block]')
  await page.type('x')
  await page.run(() => { window.dispatchEvent(new Event('blur')) })
  await said('changed from outside')
  await page.click('.strip .stripbtn')
  await page.waitFor(() => document.querySelector('.reading .sheet p'))
  // Words are broken by the rules of the book on both sides, whatever the interface speaks.
  assert.deepEqual(await page.run(() => [...document.querySelectorAll<HTMLElement>('.half .stack')].map(stack => stack.lang)), ['de-DE', 'de-DE'])
  const sides = () => page.run(() => [...document.querySelectorAll('.half .stack')].map(stack => [...stack.querySelectorAll('.sheet-body')].map(body => body.textContent).join('|')))
  await page.waitFor(() => document.querySelector('.stack:not(.reading)')!.textContent!.includes('Theirs.'))
  const [left, right] = await sides()
  assert.equal(left, 'Theirs.')
  assert.match(right, /^(?=.*x)[Minex.]+$/)

  await page.click('.readacts .btn.primary')
  await said('now stands under')
  await page.waitFor(() => !document.querySelector('.reading'))
  assert.deepEqual(await page.run(() => [...document.querySelectorAll('.tnode .tlabel')].map(label => label.textContent)), ['Chapter 1', 'Chapter 1 (second version)', 'Chapter 2'])
  const beside = () => page.run(async (dir, id) => {
    const { api } = window as any
    const list = await api.manuscript.secondsOf(dir, id)
    // One may be on its way to another place between the two questions.
    return Promise.all(list.map(async ({ name }: any) => (await api.manuscript.readSecond(dir, id, name)).doc?.blocks[0].runs.map((run: any) => run.t).join('') ?? 'gone'))
  }, dir, id!)
  assert.deepEqual(await beside(), [])

  // Taken back it lies beside its chapter again, with what was written in it since; redone it stands alone.
  await page.waitFor(() => document.querySelector('.stack')!.textContent!.includes('Mine.'))
  await page.click('.stack p[data-block]')
  await page.press('Ctrl+End')
  await page.type(' More.')
  await page.click(await rowAt(page, 'Chapter 1 (second version)'))
  await page.press('Ctrl+Z')
  await comes(async () => [(await beside()).map(text => text.replace('x', '')), await outline(page)], [['Mine. More.'], 'Chapter 1 Chapter 2'])
  await page.press('Ctrl+Y')
  await comes(async () => [await beside(), await outline(page)], [[], 'Chapter 1 Chapter 1 (second version) Chapter 2'])
})

/*
 * Builds one small tree in a running program, works through a table of edits on it, then takes
 * them all back and redoes them. Each row starts from the tree the row before it left, so a row
 * can't be moved or dropped without rewriting those after it. The saved files and the drawn tree
 * are both compared with the row's string, after the deed, the undo and the redo.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { comes, onDisk, openTree, outline, pickMenu, rowAt } from './volume'

test('everything done to the order by mouse and by keyboard is taken back and redone, texts and all', async t => {
  const { program, page, dir } = await openTree(t, [['A', 'one two three'], ['B', 'four five'], { S: [['C', 'six'], ['D', 'seven']] }, ['E', 'eight']])
  // The first row of that name gets the click, so once A or S stands twice it is the upper one.
  const click = async (name: string, options?: Parameters<typeof page.click>[1]) => page.click(await rowAt(page, name), options)
  const menu = async (name: string, ...labels: string[]) => {
    await click(name, { button: 'right' })
    await pickMenu(page, ...labels)
  }
  const call = async (name: string) => {
    // Letters typed before the name field has the focus would go elsewhere. Rows that use this
    // count 2 steps, the new entry and then its name.
    await page.waitFor(() => document.activeElement?.matches('.tname-input'))
    await page.type(name)
    await page.press('Enter')
  }
  /** Answers the question before a deletion; with Tab and Space the box in it is ticked first. */
  const confirm = async (...keys: string[]) => {
    await program.shown('dialog')
    for (const key of [...keys, 'Enter']) await program.page('dialog').press(key)
    await program.gone('dialog')
  }

  /** Each deed, how many steps it is, and the order and the texts it leaves. */
  const story: [deed: () => Promise<unknown>, steps: number, leaves: string][] = [
    [async () => { await click('B'); await page.press('Alt+ArrowDown') }, 1, 'A:one two three S(C:six D:seven) B:four five E:eight'],
    [() => page.press('Alt+ArrowRight'), 1, 'A:one two three S(C:six D:seven B:four five) E:eight'],
    [() => page.press('Alt+ArrowLeft'), 1, 'A:one two three S(C:six D:seven) B:four five E:eight'],
    [async () => page.drag([await rowAt(page, 'E'), await rowAt(page, 'C', 0.6), await rowAt(page, 'C', 0.2)]), 1, 'A:one two three S(E:eight C:six D:seven) B:four five'],
    [async () => { await page.press('Ctrl+N'); await call('N') }, 2, 'A:one two three S(E:eight C:six D:seven) B:four five N:'],
    [async () => { await menu('S', 'New section inside'); await call('T') }, 2, 'A:one two three S(E:eight C:six D:seven T()) B:four five N:'],
    [async () => { await click('B'); await click('D', { keys: 'Ctrl' }); await menu('D', 'Move', 'Into a new section'); await call('W') }, 2, 'A:one two three S(E:eight C:six W(D:seven B:four five) T()) N:'],
    [() => menu('W', 'Dissolve section'), 1, 'A:one two three S(E:eight C:six D:seven B:four five T()) N:'],
    [async () => { await click('A'); await page.press('Ctrl+C'); await click('N'); await page.press('Ctrl+V') }, 1, 'A:one two three S(E:eight C:six D:seven B:four five T()) N: A:one two three'],
    [async () => { await click('S'); await page.press('Ctrl+D') }, 1, 'A:one two three S(E:eight C:six D:seven B:four five T()) S(E:eight C:six D:seven B:four five T()) N: A:one two three'],
    [async () => { await click('S'); await page.press('Ctrl+X') }, 1, 'A:one two three S(E:eight C:six D:seven B:four five T()) N: A:one two three'],
    [async () => {
      await click('A')
      await page.waitFor(() => document.querySelector('.stack')!.textContent!.includes('one two'))
      await page.click('.stack p[data-block]')
      // Seven steps from Home stand after `one two`, so the rest goes to Z with its leading space:
      // `Z: three`.
      for (const key of ['Home', ...Array(7).fill('ArrowRight'), 'Ctrl+Shift+Enter']) await page.press(key)
      await call('Z')
    }, 2, 'A:one two Z: three S(E:eight C:six D:seven B:four five T()) N: A:one two three'],
    [async () => { await click('Z'); await page.press('Delete'); await confirm() }, 1, 'A:one two S(E:eight C:six D:seven B:four five T()) N: A:one two three'],
    [async () => { await click('S'); await page.press('Delete'); await confirm() }, 1, 'A:one two E:eight C:six D:seven B:four five T() N: A:one two three'],
  ]
  const stands = async (what: string, leaves: string) => {
    // The disk is polled, but the outline below is read just once, so this wait has to come first.
    await comes(() => onDisk(page, dir), leaves).catch(fault => { throw new Error(`${what}\n${program.log()}`, { cause: fault }) })
    // Cuts out the texts, from a colon to the next space and capital, closing bracket or end:
    // `A:one two Z: three S(E:eight)` becomes `A Z S(E)`. A text with a capital after a space
    // would break this.
    assert.equal(await outline(page), leaves.replace(/:[^:()]*?(?= [A-Z]|\)|$)/g, ''), what)
  }
  const start = await onDisk(page, dir)
  for (const [at, [deed, , leaves]] of story.entries()) {
    await deed()
    await stands(`deed ${at}`, leaves)
  }
  // The keys below need the focus on a tree row, not wherever the last dialog left it.
  await page.run(() => document.querySelector<HTMLElement>('.tnode[tabindex="0"]')!.focus())
  // Undoing a row must give what the row above it left, and for row 0 the starting tree. Row 11,
  // the split, takes two Ctrl+Z to get back to row 10.
  for (const [at, [, steps]] of [...story.entries()].reverse()) {
    for (let step = 0; step < steps; step++) await page.press('Ctrl+Z')
    await stands(`undo ${at}`, story[at - 1]?.[2] ?? start)
  }
  for (const [at, [, steps, leaves]] of story.entries()) {
    for (let step = 0; step < steps; step++) await page.press('Ctrl+Y')
    await stands(`redo ${at}`, leaves)
  }
  assert.equal(program.log().replace(/^.*DevTools.*$/gm, '').trim(), '')
})

/*
 * Plays an add-on with two kinds of element, `sum` within a sentence and `box` set apart, and
 * checks how the desk draws, crosses and deletes them. The answers installed in `before` stand in
 * for loading, dropping and calling a script, and report back through the listeners the window has
 * registered. `sync` decides which add-ons run, `show` lays paragraphs that refer to the two
 * elements, and `drawn` reads what each element shows. Whether the add-on runs carries over
 * between tests, so each sets it with `sync` where it matters.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { Run } from '../../../../src/common/editor'
import { openThings, type Things } from './page'

let desk: Things
before(async () => {
  desk = await openThings()
  // An add-on with a kind in the sentence and one set apart, as the window meets its script.
  await desk.run(() => {
    const page = window as any
    // The window registered each listener by a call that was recorded in `told` as a name and a
    // function; this digs the function out again.
    const heard = (kind: string) => page.told.find((call: unknown[]) => call[0] === `editor.${kind}`)[1]
    const running = new Set<string>()
    page.calls = []
    page.answers['editor.names'] = () => page.names ?? []
    page.answers['editor.running'] = () => [...running]
    page.answers['editor.load'] = (name: string) => {
      // Gone is told before the kinds, so that it cannot withdraw the two that are named right
      // after it.
      heard('onGone')(name)
      running.add(name)
      heard('onKind')(name, 'sum', { stand: 'inline', data: { tex: '' }, click: true })
      heard('onKind')(name, 'box', { stand: 'apart', data: {}, click: false })
      return true
    }
    page.answers['editor.drop'] = (name: string) => {
      // `delete` is true only for an add-on that was running, so dropping one twice tells of it
      // once.
      if (running.delete(name)) heard('onGone')(name)
    }
    page.answers['editor.call'] = (name: string, hook: string, box: HTMLElement, data: { tex: string }) => {
      // The ending of the hook tells the cases apart. A click hands over a record of the element,
      // which is kept for the test to compare. With neither ending it is a drawing: `x` appends
      // `[x]`, a box has no `tex` and appends `BOX`, and `bad` takes the whole add-on down and
      // reports a fault.
      if (hook.endsWith(':click')) return page.calls.push(box)
      if (hook.endsWith(':text')) return 'a word'
      if (data.tex !== 'bad') return box.append(hook.includes('sum') ? `[${data.tex}]` : 'BOX')
      running.delete(name)
      heard('onGone')(name)
      heard('onFault')(name)
    }
  })
})
after(() => desk.close())

const sync = (...names: string[]) => desk.run(async names => {
  const page = window as any
  page.names = names
  const changed = await page.working.rooms.desk.syncEditors(false)
  // The paper is poured a turn later, and has the caret back when all of it stands.
  do await new Promise(done => setTimeout(done, 100))
  while (!page.desk.view.pages.length)
  await new Promise(done => setTimeout(done, 100))
  return changed as boolean
}, names)
/**
 * A question mark marks an element that shows its words in place of a drawing, so `?sum` is the
 * alternative text and `[x]` the add-on's own work.
 */
const drawn = () => desk.run(() => [...document.querySelectorAll('[data-element]')].map(host => `${host.shadowRoot!.querySelector('.lost') ? '?' : ''}${host.shadowRoot!.textContent}`))
const show = (paragraphs: (string | Run)[][], tex = 'x') => desk.run((paragraphs, tex) => (window as any).show({
  blocks: paragraphs.map(runs => ({ runs: runs.map(run => typeof run === 'string' ? { t: run } : run) })),
  elements: [{ id: 's', kind: 'one.maker/sum', data: { tex }, alt: 'sum' }, { id: 'b', kind: 'one.maker/box', alt: 'box' }],
}), paragraphs, tex)
/**
 * An element is one character in the text, and the run's key and value give its kind and id. It
 * therefore counts as one place for the caret: in `ab#cd` it lies between 2 and 3.
 */
const SUM = { t: '\uFFFC', 'one.maker/sum': 's' } as Run
const BOX = { t: '\uFFFC', 'one.maker/box': 'b' } as Run

test('an add-on draws its elements while it runs, and hears of a click on one', async () => {
  await show([['one ', SUM, ' two'], [BOX]])
  assert.deepEqual(await drawn(), ['?sum', '?box'])
  assert.equal(await sync('one.maker'), true)
  assert.deepEqual(await drawn(), ['[x]', 'BOX'])
  // The same set of names a second time changes nothing, so the answer is false.
  assert.equal(await sync('one.maker'), false)
  await desk.clickOn('[data-element="s"]')
  const [listed] = await desk.run(() => (window as any).calls)
  // `at` is the paragraph and the offset of the element: `one ` has four characters, hence `[0,
  // 4]`.
  assert.deepEqual(listed, { chapter: await desk.run(() => (window as any).desk.view.shownDocId), id: 's', kind: 'one.maker/sum', at: [0, 4], data: { tex: 'x' }, alt: 'sum' })
  await sync()
  assert.deepEqual(await drawn(), ['?sum', '?box'])
  assert.deepEqual(desk.said, [])
})

test('a drawing that fails leaves the words, and no sheet breaks', async () => {
  await sync('one.maker')
  await show([[BOX, 'one ', SUM, ' two']], 'bad')
  await desk.run(() => new Promise(done => setTimeout(done, 100)))
  // Only the sum fails, but it brings its add-on down, so the box falls back to its words as well.
  assert.deepEqual(await drawn(), ['?box', '?sum'])
  assert.deepEqual(await desk.run(() => (window as any).disagreement()), '')
})

test('keys cross an element in the sentence in one press, and stop on the row of one set apart', async () => {
  // The drawing that failed would fail once more as its add-on comes back.
  await desk.show('one')
  await sync('one.maker')
  const text = async () => (await desk.lines()).join('/').replaceAll('\uFFFC', '#')
  // `#` is an element and `/` a paragraph break. In a sentence one press crosses or deletes. Set
  // apart, the first Delete only steps onto the element's row and the second removes it, giving
  // `abcd` with the caret at 2. Going right from 2 takes three presses to reach the text behind,
  // at 3, and a fourth to pass the `c`.
  const cases: [paragraphs: (string | Run)[][], at: [number, number], keys: string, text: string, caret: [number, number]][] = [
    [[['ab', SUM, 'cd']], [0, 2], 'ArrowRight', 'ab#cd', [0, 3]],
    [[['ab', SUM, 'cd']], [0, 3], 'ArrowLeft ArrowLeft', 'ab#cd', [0, 1]],
    [[['ab', SUM, 'cd']], [0, 3], 'Backspace', 'abcd', [0, 2]],
    [[['ab', SUM, 'cd']], [0, 2], 'Delete', 'abcd', [0, 2]],
    [[['ab', SUM, 'cd']], [0, 2], 'Shift+Enter', 'ab/#cd', [1, 0]],
    [[['ab', SUM, 'cd']], [0, 1], 'Shift+ArrowRight Shift+ArrowRight Delete', 'acd', [0, 1]],
    // Onto its row, over it, into the text behind.
    [[['ab', BOX, 'cd']], [0, 2], 'ArrowRight ArrowRight ArrowRight ArrowRight', 'ab#cd', [0, 4]],
    [[['ab', BOX, 'cd']], [0, 2], 'Delete', 'ab#cd', [0, 2]],
    [[['ab', BOX, 'cd']], [0, 2], 'Delete Delete', 'abcd', [0, 2]],
    [[['ab', BOX, 'cd']], [0, 3], 'Backspace', 'ab#cd', [0, 3]],
    [[['ab', BOX, 'cd']], [0, 3], 'Backspace Backspace', 'abcd', [0, 2]],
    [[['ab', BOX], ['cd']], [1, 0], 'Backspace', 'ab#cd', [0, 3]],
    [[['ab', BOX], ['cd']], [1, 0], 'Backspace Backspace', 'abcd', [0, 2]],
    [[['ab', BOX, 'cd']], [0, 2], 'ArrowRight Enter «x»', 'ab//x#cd', [2, 1]],
    [[['ab', BOX, 'cd']], [0, 2], 'ArrowRight End Enter «x»', 'ab#/x/cd', [1, 1]],
    [[['ab'], [BOX], ['cd']], [0, 1], 'ArrowDown ArrowDown', 'ab/#/cd', [2, 0]],
  ]
  for (const [paragraphs, at, keys, expected, caret] of cases) {
    const name = `${JSON.stringify(paragraphs)} ${at} ${keys}`
    await show(paragraphs)
    await desk.at(...at)
    const was = await text()
    await desk.keys(keys)
    assert.deepEqual([await text(), await desk.caret()], [expected, caret], name)
    // The number of steps is read once, before any is taken back, and undoing all of them must
    // restore the text.
    for (let left = await desk.run(() => (window as any).writing.textUndone().length); left; left--) await desk.keys('Ctrl+z')
    assert.equal(await text(), was, `${name}, taken back`)
  }
})

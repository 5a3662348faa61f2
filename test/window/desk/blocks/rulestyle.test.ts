/*
 * Checks the menu of a single scene rule: what it offers, what each choice writes into the block,
 * and how many steps that makes. A value stands in the block only while it is the rule's own;
 * without one the rule goes by the volume. Both tests use one page and show their chapter anew.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openThings, type Things } from './page'

let desk: Things
before(async () => { desk = await openThings() })
after(() => desk.close())

const undone = () => desk.run(() => (window as any).writing.textUndone().length)

test('one scene rule takes a style of its own and goes back to the volume\'s', async () => {
  await desk.show('One.', { rule: true }, 'Two.')
  assert.deepEqual(await desk.menu('.rule'), ['ruleForm', 'ruleWidth', 'ruleWeight', 'rule'])
  // What is in force already changes nothing.
  await desk.pick('[data-row="ruleForm"] button:first-of-type')
  assert.equal(await undone(), 0)

  await desk.pick('[data-row="ruleWidth"] button:nth-of-type(2)')
  // This row was not in the menu at first; it can be picked once the rule has a width of its own.
  await desk.pick('[data-row="ruleAlign"] button:first-of-type')
  assert.deepEqual((await desk.blocks())[1], { rule: true, ruleWidth: 'third', ruleAlign: 'left', runs: [{ t: '' }] })
  await desk.pick('[data-row="ruleForm"] button:last-of-type')
  // With stars the rows for width, weight and side are gone. A hidden row has no `offsetParent`,
  // so only those on show are counted.
  assert.deepEqual(await desk.run(() => [...document.querySelectorAll<HTMLElement>('.floating [data-row]')].filter(row => row.offsetParent).map(row => row.dataset.row)), ['ruleForm', 'resetGap', 'reset', 'rule'])
  await desk.pick('[data-row="reset"]')
  assert.deepEqual((await desk.blocks())[1], { rule: true, runs: [{ t: '' }] })
  // Width, side, form and reset are one step each; the first pick made none.
  assert.equal(await undone(), 4)
  await desk.keys('Ctrl+z')
  // The reset is undone alone, so the stars from the step before it are back.
  assert.equal((await desk.blocks())[1].ruleForm, 'stars')

  await desk.menu('.rule')
  await desk.pick('[data-row="rule"]')
  assert.deepEqual(await desk.lines(), ['One.', 'Two.'])
  await desk.keys('Ctrl+z')
  assert.equal((await desk.lines())[1], '*** ')
  assert.deepEqual(desk.said, [])
})

test('a thickness is read as an author types it', async () => {
  await desk.show('One.', { rule: true }, 'Two.')
  await desk.menu('.rule')
  const type = (text: string) => desk.run(text => {
    const box = document.querySelector<HTMLInputElement>('.floating .fl-number')!
    // Setting the value from code sends no event, so the Enter after it is what makes the box read
    // its text.
    box.value = text
    box.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  }, text)
  // The sign behind the number does not matter. 55 leaves the block without a weight of its own,
  // whatever it held before.
  for (const [typed, weight] of [['120 ‰', 120], ['55', undefined], ['80', 80]] as const) {
    await type(typed)
    assert.equal((await desk.blocks())[1].ruleWeight, weight)
  }
  // The weight counts thousandths of an em, so 80 becomes 0.08em.
  assert.equal(await desk.run(() => getComputedStyle(document.querySelector('.rule')!).getPropertyValue('--rule-weight')), '0.08em')
})

/*
 * Tries what an add-on lays into menus, shortcuts and offers against a program that may refuse it.
 * In most of the tests page() plays that program: it writes down what is sent and keeps the
 * listeners, so a test can lay something, press it by message and compare what was heard with what
 * was sent. Each laying is awaited before the press that depends on it, since only what has been
 * accepted by then may answer.
 */
import { deepEqual, equal, rejects } from 'node:assert/strict'
import { test } from 'node:test'
import { layings } from '../../src/addon/laying'
import { offering } from '../../src/addon/offering'

/** The page's end with a program that takes or refuses what is laid, and presses it. */
function page() {
  const hears = new Map<string, (...what: any[]) => unknown>()
  const sent: unknown[][] = []
  const state = { refuses: false }
  const hear = (message: string, fn: (...what: any[]) => void) => { hears.set(message, fn) }
  const ask = (door: string) => async (...args: unknown[]) => {
    // Thrown before the push, so `sent` holds only what was accepted.
    if (state.refuses) throw new Error('refused')
    sent.push([door, ...args])
    return null
  }
  const members = layings({ ask, hear, press: (fn: any, ...args: any[]) => fn?.(...args) } as any)
  return { state, sent, members, provide: offering(ask as any, hear), press: (message: string, ...what: unknown[]) => hears.get(message)!(...what) }
}

test('a press reaches what was laid last and accepted, and nothing that was refused', async () => {
  const { state, sent, members: { menu, keys }, press } = page()
  const heard: string[] = []
  // Notes the id, and behind it the menu if the press brought one: "one file" shows that both
  // arrived.
  const say = (what: string) => (told?: { menu: string }) => { heard.push(what + (told ? ` ${told.menu}` : '')) }
  const item = (id: string, more = {}) => ({ id, label: id, run: say(id), ...more })
  const pick = (item: string | null) => press('picked.menu', 'ab', item, { menu: 'file' })

  await menu.add({ menu: 'file', id: 'ab', label: 'Ab', items: ['one', 'two', 'three'].map(id => item(id)) } as any)
  // The same id laid again replaces the whole entry. Of the three presses that follow, `two` finds
  // nothing, and `one` and `three` are heard.
  await menu.add({ menu: 'file', id: 'ab', label: 'Ab', items: [item('one'), item('three')] } as any)
  for (const id of ['one', 'two', 'three']) pick(id)
  state.refuses = true
  // The refused entry has a key and a run of its own. Afterwards `three` of the entry before must
  // still answer, while the press on the row itself (null) and the shortcut must stay silent.
  await rejects(menu.add({ menu: 'file', id: 'ab', label: 'Ab', key: 'no', run: say('new') } as any), { message: 'refused' })
  for (const id of ['three', null]) pick(id)
  press('shortcut', 'ab')
  deepEqual(heard.splice(0), ['one file', 'three file', 'three file'])

  state.refuses = false
  await keys.add({ id: 'ab', key: 'F7', label: 'Old', run: say('old') } as any)
  // The row takes over the shortcut of the same id: the press reaches `row` and not `old`, and
  // brings the menu along as a pick would.
  await menu.add({ menu: 'file', id: 'ab', label: 'Ab', key: 'F7', run: say('row') } as any)
  press('shortcut', 'ab')
  pick(null)
  deepEqual(heard, ['row file', 'row file'])
  // `run` stays on this side, and only the data of the entry is sent.
  deepEqual(sent.at(-1), ['menuAdd', { menu: 'file', id: 'ab', label: 'Ab', key: 'F7' }])
})

test('a row that no surface can lay is refused by the name of its call', async () => {
  const { sent, members: { menu, keys, writing } } = page()
  const row = { id: 'ab', label: 'Ab', run() {} }
  // Each case pairs an entry with the end of the message it must get. In the last one `cd` has
  // items inside an item, and is refused for having no run.
  const cases: [unknown, string][] = [
    [[], ' wants an entry: { menu, id, label, icon, run }'],
    [{ ...row, when: false }, ': when is asked only in editor.js, which runs in the window the menu opens in; an entry of a surface always stands where it is laid'],
    [{ ...row, checked() {} }, ': checked is true or false in a surface, and a function only in editor.js'],
    [{ ...row, items: [] }, ': an entry with items has no run of its own, each item has one'],
    [{ ...row, run: 1 }, ' wants run, the function the entry calls'],
    [{ id: 'ab', items: [{ id: 'cd', items: [row] }] }, ' wants run, the function the entry calls'],
  ]
  for (const [given, why] of cases) await rejects(menu.add(given as any), { name: 'TypeError', message: `addon.menu.add()${why}` })
  await rejects(writing.tools.add(null as any), { message: 'addon.writing.tools.add() wants an entry: { id, label, icon, group, run }' })
  await rejects(keys.add(null as any), { name: 'TypeError', message: 'addon.keys.add() wants run, the function the shortcut calls' })
  // The check comes before the sending, so the program hears of none of these.
  equal(sent.length, 0)
})

test('an offer laid again stands when the first one is taken back', async () => {
  const { sent, provide, press } = page()
  const double = (query: any) => query * 2
  const first = await provide('double', double)
  const second = await provide('double', double)
  // Both offers use the same name and function, so taking back the first must not be mistaken for
  // taking back the second.
  first()
  await press('offer', { call: 1, name: 'double', query: 4 })
  deepEqual(sent.at(-1), ['answer', 1, { value: 8 }])
  second()
  // A second call of the same end does nothing: one `unprovide` goes out in all.
  second()
  deepEqual(sent.filter(([door]) => door === 'unprovide'), [['unprovide', 'double']])
})

test('who asked hears at once that an answer is too heavy to be sent', async () => {
  const sent: unknown[] = []
  let query: (query: object) => unknown = () => {}
  const ask = (door: string) => async (...args: any[]) => {
    // Only an answer with a value is refused, so the error that takes its place can get through.
    if (door === 'answer' && 'value' in args[1]) throw new RangeError('it weighs too much')
    sent.push(args)
  }
  await offering(ask as any, (_message, fn) => { query = fn })('book', () => 'all of it')
  await query({ call: 1, name: 'book', query: null })
  // Lets the refusal come back and the second answer go out before the record is read.
  await new Promise(setImmediate)
  deepEqual(sent.at(-1), [1, { error: 'provide("book") answered what cannot be copied: it weighs too much' }])
})

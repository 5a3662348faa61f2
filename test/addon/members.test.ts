/*
 * Checks the writing members an add-on gets, against a road that records requests and can send
 * messages back. A listener goes through both sides of it: it is held here under its message, and
 * the program is asked to hear or unhear. The tests follow that pair through stopping, refusal and
 * wrong arguments, then look at which members exist and what a press allows.
 */
import { deepEqual, equal, rejects, throws } from 'node:assert/strict'
import { test } from 'node:test'
import type { Road } from '../../src/addon/road'
import { writing } from '../../src/addon/writing'

/** The way to a program that only writes down what it is asked. */
function roadTo(answer: (door: string) => unknown = () => null) {
  const asked: unknown[][] = []
  const held = new Map<string, Set<(...what: any[]) => void>>()
  let pressing = false
  const road = {
    // Written down before it is answered, so a refused request stands in `asked` too.
    ask: (door: string) => async (...args: unknown[]) => { asked.push([door, ...args]); return answer(door) },
    hear() {}, press() {}, isPressing: () => pressing, log: { warn() {} },
    listen(message: string, fn: () => void) {
      // A fresh wrapper for each call, so the same function given twice is held twice and each
      // stop takes away only its own.
      const one = (...what: []) => fn(...what)
      held.set(message, (held.get(message) ?? new Set()).add(one))
      return () => { held.get(message)!.delete(one) }
    },
  } as unknown as Road
  return { road, asked, press: () => { pressing = true }, send: (message: string, ...what: unknown[]) => { for (const fn of held.get(message) ?? []) fn(...what) } }
}

test('the program is told once who listens, and again when the last has stopped', async () => {
  const { road, asked, send } = roadTo()
  const { onChange } = writing(road, null)
  const heard: string[] = []
  const stops = await Promise.all(['one', 'two'].map(name => onChange((change: string) => heard.push(name + change))))
  send('heard.change', '!')
  stops[0]()
  // Stopping twice must not count twice, or `unhear` would go out while `two` still listens. The
  // record shows one `hear` for each listener and no `unhear` until the second stops.
  stops[0]()
  send('heard.change', '?')
  deepEqual([heard, asked.splice(0)], [['one!', 'two!', 'two?'], [['hear', 'change'], ['hear', 'change']]])
  stops[1]()
  deepEqual(asked, [['unhear', 'change']])
})

test('one that may not listen leaves nothing behind', async () => {
  let refuses = true
  const { road, asked } = roadTo(door => { if (refuses && door === 'hear') throw new Error('no') })
  const { onChapter, onBook } = writing(road, null)
  await rejects(onChapter(() => {}), { message: 'no' })
  refuses = false
  ;(await onChapter(() => {}))()
  // Had the refused listener stayed in the count, this stop would not be the last one and no
  // `unhear` would follow.
  equal(asked.at(-1)![0], 'unhear')
  await rejects(onChapter(4), { name: 'TypeError', message: 'addon.writing.onChapter() wants a function of one entry' })
  // A wrong argument makes onChapter reject, but onBook throws at once, without a promise.
  throws(() => onBook(4), { name: 'TypeError', message: 'addon.writing.onBook() wants a function' })
})

test('a dialog has no members that lay something into the window it veils', () => {
  const { road } = roadTo()
  const rows = { context: { add: null }, tools: { add: null }, inserts: { add: null } }
  const [dialog, panel] = [writing(road, null), writing(road, rows as any)].map(members => [...Object.keys(members), ...Object.keys(members.library)])
  // Passing rows brings more than the three given: `badge` and `treeBadge` come with them.
  deepEqual(panel.filter(name => !dialog.includes(name)).sort(), ['badge', 'context', 'inserts', 'tools', 'treeBadge'])
})

test('a jump goes out only under a press, and a watch without words is its end', async () => {
  const { road, asked, press } = roadTo()
  const { reveal, watch } = writing(road, null)
  // Thrown at once and before anything is asked, so the record below holds only the second reveal.
  throws(() => reveal({}), /only works while the author is pressing something/)
  press()
  await reveal({ chapter: 'a' })
  await watch(undefined)
  deepEqual(asked, [['reveal', { chapter: 'a' }], ['watch', null]])
})

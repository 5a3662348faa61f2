/*
 * Types a seeded mix of keys and letters on a desk, makes the window's call() before each letter,
 * and checks that the letter is the one change to the text. There is no model of the chapter here:
 * the due text is worked out from the present text and caret just before typing, then compared
 * with what the page holds. One desk serves both chapter lengths and is filled anew at the start
 * of each test.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk('marks') })
after(() => desk.close())

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

// In a chapter of more than forty sheets, those far from the desk stand empty.
for (const [length, paragraphs, share] of [['short', 12, 1], ['long', 900, 4]] as const) test(`whatever an add-on writes while the author types in a ${length} chapter, no letter of theirs is lost or moved`, { timeout: 600_000 }, async () => {
  // Failures print the seed, and passing it as SEED gives the same order of keys again. Zero
  // counts as not set and falls back to the clock.
  const seed = Number(process.env.SEED) || Date.now() % 100_000
  const rounds = (Number(process.env.ROUNDS) || 60) / share
  await desk.run(seed => (window as any).seed(seed), seed)
  const foot = (id: string) => ({ t: '\uFFFC', o: id })
  await desk.run((blocks, footnotes) => (window as any).show({ blocks, footnotes }), [
    { runs: [{ t: SENTENCE }, foot('a'), { t: SENTENCE.repeat(3) }] }, { runs: [{ t: 'snow' }] }, { runs: [{ t: '' }], rule: true },
    { runs: [{ t: 'one\u001Ftwo\u001F\u001Ffour' }], form: 'table', cols: 2 }, { runs: [{ t: 'lake' }], form: 'ul' }, { runs: [{ t: '' }] },
    ...Array.from({ length: paragraphs }, (_, at) => ({ runs: [{ t: `${at} ${SENTENCE.repeat(at % 4)}` }, ...at === 7 ? [foot('b')] : [], { t: SENTENCE, i: true }] })),
  ] as any, [{ id: 'a', runs: [{ t: 'A word' }] }, { id: 'b', runs: [{ t: 'Another' }] }])
  const log: string[] = []
  const keys = ['ArrowDown', 'ArrowUp', 'End', 'Home', 'Enter', 'Backspace', '3*Shift+ArrowLeft', '4*Shift+ArrowRight', 'Shift+ArrowDown', 'Ctrl+z', '2*Ctrl+z', 'Ctrl+y', 'PageDown', 'PageUp', '5*ArrowRight']
  for (let round = 0; round < rounds; round++) {
    // Fifteen keys and five empty places make a cycle of 20, and as 7 shares no factor with 20,
    // twenty rounds reach each place once. With seed 0, round 5 gives 35 % 20 = 15, past the last
    // key, so that round types letters.
    const key = keys[(round * 7 + seed) % (keys.length + 5)]
    if (key) await desk.keys(key)
    log.push(key ?? 'letters')
    // A letter lands where the caret stands, also right after the add-on wrote.
    for (const letter of key ? 'a' : 'abc') {
      const wrong = await desk.run(() => (window as any).call())
      assert.equal(wrong, '', `seed ${seed}, round ${round}, after ${log.slice(-6).join(', ')}`)
      const due = await desk.run(letter => {
        const { writing, whole, flat, desk } = window as any
        const range = writing.selectionRange()
        const [from, to] = range ?? []
        // Without a caret, with a selection that spans text, or in a rule block, no plain
        // insertion can be foretold, so null skips the typing.
        if (!range || from.join() !== to.join() || desk.view.openDoc.blocks[from[0]].rule) return null
        return whole().slice(0, flat(from)) + letter + whole().slice(flat(from))
      }, letter)
      if (due !== null) {
        await desk.type(letter)
        assert.equal(await desk.run(() => (window as any).whole()), due, `seed ${seed}, round ${round}, a letter after ${log.slice(-6).join(', ')}`)
      }
      const drawn = await desk.run(() => { const { desk, disagreement } = window as any; return disagreement(desk.view.known) })
      assert.equal(drawn, '', `seed ${seed}, round ${round}, drawn after ${log.slice(-6).join(', ')}`)
    }
  }
  const tally = await desk.run(() => (window as any).tally)
  // A run in which one of these never came about would prove little, so each count must be above
  // zero.
  for (const word of ['written', 'seen', 'foreign']) assert.ok(tally[word], `${word}: ${JSON.stringify(tally)}`)
  assert.deepEqual(desk.said, [])
  if (process.env.ROUNDS) console.log(seed, tally)
})

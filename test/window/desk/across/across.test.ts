/*
 * Plays a random author on the desk and asks after each round whether everything still agrees. The
 * seed decides the chapters and every act, and the acts are carried out in the page by its hand
 * function, or typed and pressed as real keys. The page's sound and thereAndBack answer with a
 * text when something is wrong, which ends the test with the seed and the latest acts.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { dice, openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => {
  desk = await openDesk('across')
  // What rooms miss that this page does not answer is said when they load.
  desk.said.length = 0
})
after(() => desk.close())

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

const KEYS = ['Backspace', 'Enter', '2*Shift+ArrowDown Delete', '5*Backspace', 'Ctrl+z', 'Ctrl+y', 'Escape', 'Delete']

/**
 * Makes 16 paragraphs, of which about two in five carry a footnote or a citation. The note's id,
 * such as a3, ties the one placeholder character in the text to its entry in footnotes. A footnote
 * may be empty, as roll(4) can give 0.
 */
function chapterOf(roll: (below: number) => number, name: string) {
  const footnotes: object[] = []
  const blocks = Array.from({ length: 16 }, (_, at) => {
    const id = `${name}${at}`
    const kind = roll(5)
    if (kind === 1) footnotes.push({ id, runs: [{ t: SENTENCE.repeat(roll(4)) }] })
    if (kind === 2) footnotes.push({ id, cite: { source: ['kranich', 'holm', 'amt'][roll(3)] } })
    return { runs: [{ t: `${at} ${SENTENCE.repeat(roll(5))}` }, ...kind === 1 || kind === 2 ? [{ t: '\uFFFC', o: id }] : [], { t: ` ${SENTENCE}` }] }
  })
  return { blocks, footnotes }
}

test('whatever an author does in any room of the desk, a chapter\'s file, its sheets, a fresh pour and its steps agree', { timeout: Number(process.env.CALVENOR_TIMEOUT ?? 300_000) }, async () => {
  const first = Number(process.env.SEED) || Date.now() % 100_000
  for (let seed = first; seed < first + (Number(process.env.SEEDS) || 1); seed++) {
    const roll = dice(seed)
    await desk.run(async docs => { await (window as any).showRead(docs) }, ['a', 'b', 'c'].map(name => chapterOf(roll, name)))
    const acts = await desk.run(() => [(window as any).TEXT, (window as any).TREE] as string[][])
    const log: string[] = []
    for (let round = 0; round < (Number(process.env.ROUNDS) || 12); round++) {
      for (let stroke = 0; stroke < 5; stroke++) {
        // Of ten strokes about five are acts on the text, one is on the tree, two type and two
        // press keys.
        const kind = roll(10)
        const [one, other] = [roll(1000), roll(1000)]
        if (kind < 6) {
          const room = acts[kind < 5 ? 0 : 1]
          const act = room[roll(room.length)]
          log.push(`${act}(${one}, ${other})`)
          await desk.run((act, one, other) => (window as any).hand(act, one, other), act, one, other)
        } else if (kind < 8) {
          log.push('typed')
          await desk.type(SENTENCE.slice(one % 30, one % 30 + 10))
        } else {
          log.push(KEYS[one % KEYS.length])
          await desk.keys(log.at(-1)!)
        }
      }
      // Undoing and redoing everything is tried only in rounds 3, 7, 11 and so on, and only if the
      // round was sound.
      const wrong = await desk.run(() => (window as any).sound()) || round % 4 === 3 && await desk.run(() => (window as any).thereAndBack())
      assert.ok(!wrong && !desk.said.length, `seed ${seed}, after ${log.slice(-25).join(', ')}\n${wrong}\n${desk.said.slice(0, 5).join('\n')}`)
    }
  }
})

/*
 * Puts an open desk through random edits and asks the page's `strayed` whether a figure, short
 * form or sheet end is out of place; an empty answer means none is. `anyText` builds the document,
 * `stroke` does one edit and names it, and the names gather in a log that goes into the failure
 * message beside the seed. Both tests work on the one `desk`, so each starts by showing a text of
 * its own.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { anyVolume } from '../../pour/volumes'
import { dice, openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk('footnotes') })
after(() => desk.close())

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

type Roll = (below: number) => number

/** Paragraphs with notes and citations, and with the sorts that `form` names. */
function anyText(roll: Roll, paragraphs: number, form: () => string | undefined = () => undefined) {
  // Filled while the blocks are mapped, so the notes stand in the order of their anchors.
  const footnotes: any[] = []
  const blocks = Array.from({ length: paragraphs }, (_, at) => {
    const id = `n${at}`
    // 0 leaves the paragraph bare, 1 gives it a note of its own words, which may be empty, and 2 a
    // citation.
    const kind = roll(3)
    if (kind === 1) footnotes.push({ id, runs: [{ t: SENTENCE.repeat(roll(6)) }] })
    if (kind === 2) footnotes.push({ id, cite: { source: ['kranich', 'holm', 'amt'][roll(3)], ...roll(2) && { page: String(at) } } })
    const sort = form()
    // A heading skips `roll(5)`, so the sort of one paragraph shifts all rolls after it. The run
    // with `o` must carry the same id as the footnote pushed above.
    return { ...sort && { form: sort }, runs: [{ t: `${at} ${SENTENCE.repeat(sort?.startsWith('h') ? 0 : roll(5))}` }, ...kind ? [{ t: '\uFFFC', o: id }] : [], { t: ` ${SENTENCE}` }] }
  })
  return { blocks, footnotes }
}

/** Does one thing, and answers what it was. */
async function stroke(roll: Roll): Promise<string> {
  // A 4 or 5 gives null, so two strokes in six are keys or typing.
  const act = ['foot', 'cite', 'swap', 'move', null, null][roll(6)]
  // Nine entries for fourteen rolls: 9 to 13 give undefined, and a piece of the sentence is typed.
  const keys = ['Backspace', 'Enter', '4*Shift+ArrowDown Delete', '5*Backspace', 'Ctrl+z', '3*Ctrl+z', 'Ctrl+y', '2*Ctrl+y', 'Escape'][roll(14)]
  // Both numbers are rolled here and handed over, because `roll` does not exist in the page.
  if (act) await desk.run((act, one, other) => (window as any).acts[act](one, other), act, roll(1000), roll(1000))
  else if (keys) await desk.keys(keys)
  else await desk.type(SENTENCE.slice(0, 20 + roll(60)))
  return act ?? keys ?? 'typed'
}

test('whatever an author does to notes, citations and the text around them, every figure, short form and break is right', { timeout: 300_000 }, async () => {
  const seed = Number(process.env.SEED) || Date.now() % 100_000
  const roll = dice(seed)
  const { blocks, footnotes } = anyText(roll, 40)
  await desk.run(async (blocks, footnotes) => { await (window as any).show({ blocks, footnotes }) }, blocks, footnotes)
  const log: string[] = []
  const look = async () => {
    const strayed = await desk.run(() => (window as any).strayed())
    // A round logs six entries, its place and five strokes, so fourteen reach back a little over
    // two rounds.
    assert.equal(strayed, '', `seed ${seed}, after ${log.slice(-14).join(', ')}`)
  }
  await look()
  const rounds = Number(process.env.ROUNDS) || 10
  for (let round = 0; round < rounds; round++) {
    const place = await desk.run((one, other) => {
      const { desk, writing } = window as any
      const { blocks } = desk.view.openDoc
      const block = one % blocks.length
      desk.view.stack.focus({ preventScroll: true })
      // The `1 +` lets the caret stand behind the last letter, and keeps an empty block from a
      // remainder by zero: with 83 letters, 200 gives 200 % 84 = 32.
      writing.setCursor([block, other % (1 + blocks[block].runs.reduce((sum: number, run: any) => sum + run.t.length, 0))])
      return writing.cursorPlace()
    }, roll(1000), roll(1000))
    log.push(`at ${place}`)
    for (let strokes = 0; strokes < 5; strokes++) log.push(await stroke(roll))
    await look()
  }
  const back = await desk.run(async () => {
    const { desk, writing } = window as any
    while (writing.textUndone().length) writing.undoText()
    return [desk.view.openDoc.blocks, desk.view.openDoc.footnotes]
  })
  // Compares runs and keys as well as letters, so undoing has to restore how the text was divided.
  assert.deepEqual(back, [blocks, footnotes])
  log.push('all taken back')
  await look()
  assert.deepEqual(desk.said, [])
})

test('in a volume of any format and typesetting sheets end after each edit where a fresh pour ends them', { timeout: 300_000 }, async () => {
  // In one, typing takes a figure to the next line while its sheet has notes with room to spare; in the other a shorter citation
  // brings the paragraph that leads a sheet back onto the one before. In the others a sheet in the midst of the text
  // holds notes alone, and in the last one only until text has room on it again.
  for (const seed of process.env.SEED ? [Number(process.env.SEED)] : [306, 20013, 730202, 610049]) {
    // Text, volume and strokes draw on the same dice in turn. One roll more or less in any of them
    // changes what these seeds lead to.
    const roll = dice(seed)
    const text = anyText(roll, 26, () => [undefined, undefined, undefined, undefined, 'h1', 'h2', 'quote', 'ul'][roll(8)])
    await desk.run(async text => { await (window as any).show(text) }, text)
    const record = anyVolume(roll)
    await desk.run(async record => {
      const { working, volumes, hear } = window as any
      const { book } = working.state
      Object.assign(volumes.get(book.dir).record, record)
      hear('library.onChanged')
      while (JSON.stringify(working.state.book.typeset) !== JSON.stringify(record.typeset)) await new Promise(done => setTimeout(done, 5))
    }, record as any)
    const log: string[] = []
    for (let round = 0; round < 7; round++) {
      // The first round edits nothing and checks the bare pour in the new format.
      if (round) {
        log.push(`at ${await desk.run((one, other) => {
          const { desk, writing } = window as any
          const { openDoc, pages, stack } = desk.view
          const { to: [block, offset] } = pages[one % pages.length]
          stack.focus({ preventScroll: true })
          writing.setCursor(other % 2 ? [block, Math.max(0, offset - other % 40)] : [one % openDoc.blocks.length, other])
          return writing.cursorPlace()
        }, roll(1000), roll(1000))}`)
        for (let strokes = 0; strokes < 4; strokes++) log.push(await stroke(roll))
      }
      assert.equal(await desk.run(() => (window as any).strayed()), '', `seed ${seed} on ${JSON.stringify(record)}, after ${log.join(', ')}`)
    }
  }
  assert.deepEqual(desk.said, [])
})

/*
 * Edits a chapter of random paragraphs with random strokes and compares sheets and chapter after
 * each one. At the end the breaks must equal those of a fresh pagination, and undoing and redoing
 * all steps must give the first and the last text again. The choices all come from one seed, which
 * the messages name, so a failing run can be repeated through `SEED`.
 */
import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { dice, openDesk, type Desk } from './page'

let desk: Desk
before(async () => { desk = await openDesk() })
after(() => desk.close())

/**
 * The blank at the end of the string gives an empty last entry, so now and then a space is typed
 * alone.
 */
const WORDS = 'snow lake "quiet" bridge -- Bjørn’s "I, walked. (far) über; "Yes!" 1. - élan www.lake.example '.split(' ')
const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
const FORMS = [undefined, undefined, undefined, undefined, 'ul', 'ol', 'todo', 'h2', 'quote', 'table'] as const

test('whatever an author types, deletes, breaks and takes back, the sheets say what the chapter says and break where they should', { timeout: 300_000 }, async () => {
  const seed = Number(process.env.SEED) || Date.now() % 100_000
  const roll = dice(seed)
  const blocks = Array.from({ length: 60 }, (_, at) => {
    const form = FORMS[roll(FORMS.length)]
    // The middle run repeats the sentence 0 to 4 times, so it may be empty, and is italic one time
    // in four. A table gets three separators, thus four cells, the last two empty.
    const runs = [{ t: `${at} ` }, { t: SENTENCE.repeat(roll(5)), ...roll(4) ? {} : { i: true as const } }, { t: form === 'table' ? `${SENTENCE}\u001Fsnow\u001F\u001F` : SENTENCE }]
    return { ...form && { form }, runs }
  })
  await desk.show(...blocks)
  const text = () => desk.run(() => (window as any).desk.view.openDoc.blocks)
  const before = await text()
  const log: string[] = []
  const look = async (what: string) => {
    log.push(what)
    const wrong = await desk.run(async () => {
      const { desk, disagreement, sheets } = window as any
      const wrong = disagreement()
      // The second call looks only at the sheets already measured. A difference there is an error
      // at once; one further down gets time to settle before it counts.
      if (!wrong || disagreement(desk.view.known)) return wrong
      // In a burst of strokes a sheet that is still to be measured may show old lines until its turn comes.
      while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
      return disagreement()
    })
    assert.equal(wrong, '', `seed ${seed}, after ${log.slice(-12).join(', ')}`)
  }
  const rounds = Number(process.env.ROUNDS) || 12
  for (let round = 0; round < rounds; round++) {
    const place = await desk.run((one, other) => {
      const { desk, writing } = window as any
      const { blocks } = desk.view.openDoc
      const block = one % blocks.length
      const length = blocks[block].runs.reduce((sum: number, run: any) => sum + run.t.length, 0)
      // Start, end or anywhere: with a length of 10, a roll of 7 gives the end, 10, and a roll of
      // 8 gives offset 8.
      const place = [block, [0, length, other % (length + 1)][other % 3]]
      writing.setCursor(place)
      return place
    }, roll(1000), roll(1000))
    log.push(`at ${place}`)
    for (let stroke = 0; stroke < 6; stroke++) {
      // Thirteen entries against 22 outcomes: the other nine give undefined, and a word is typed.
      const keys = ['Backspace', 'Delete', 'Ctrl+Backspace', 'Ctrl+Delete', 'Enter', 'Shift+Enter', '3*Shift+ArrowRight Backspace', '2*Shift+ArrowDown Delete', 'Shift+ArrowUp', 'Ctrl+z', '3*Ctrl+z', 'Ctrl+y', 'PageDown'][roll(22)]
      if (keys) await desk.keys(keys)
      else await desk.type(WORDS[roll(WORDS.length)] + ' ')
      await look(keys ?? 'word')
    }
  }

  // Poured afresh, the chapter breaks at the same places.
  const breaks = () => desk.run(async () => {
    const { desk, sheets } = window as any
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
    return desk.view.pages.map(({ to }: any) => to.join())
  })
  const written = await text()
  const broken = await breaks()
  await desk.run(() => { const { desk, sheets } = window as any; return sheets.paginate(desk.view.openDoc) })
  assert.deepEqual(broken, await breaks(), `seed ${seed}`)

  // Taken back to the beginning it is the chapter it was, and brought forward again the one that was written.
  const steps = await desk.run(() => (window as any).writing.textUndone().length as number)
  // Both ways use the step count taken before the first undo, so redoing goes exactly as far as
  // undoing went.
  const walk = (way: 'undoText' | 'redoText') => desk.run((way, steps) => { for (let step = 0; step < steps; step++) (window as any).writing[way]() }, way, steps)
  await walk('undoText')
  await look('undone')
  assert.deepEqual(await text(), before, `seed ${seed}`)
  await walk('redoText')
  await look('redone')
  assert.deepEqual(await text(), written, `seed ${seed}`)
})

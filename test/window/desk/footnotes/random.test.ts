import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import { dice, openDesk, type Desk } from '../writing/page'

let desk: Desk
before(async () => { desk = await openDesk('footnotes') })
after(() => desk.close())

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '

test('whatever an author does to notes, citations and the text around them, every figure, short form and break is right', { timeout: 300_000 }, async () => {
  const seed = Number(process.env.SEED) || Date.now() % 100_000
  const roll = dice(seed)
  const footnotes: any[] = []
  const blocks = Array.from({ length: 40 }, (_, at) => {
    const id = `n${at}`
    const kind = roll(3)
    if (kind === 1) footnotes.push({ id, runs: [{ t: SENTENCE.repeat(roll(6)) }] })
    if (kind === 2) footnotes.push({ id, cite: { source: ['kranich', 'holm', 'amt'][roll(3)], ...roll(2) && { page: String(at) } } })
    return { runs: [{ t: `${at} ${SENTENCE.repeat(roll(5))}` }, ...kind ? [{ t: '\uFFFC', o: id }] : [], { t: ` ${SENTENCE}` }] }
  })
  await desk.run(async (blocks, footnotes) => { await (window as any).show({ blocks, footnotes }) }, blocks, footnotes)
  const log: string[] = []
  const look = async () => {
    const strayed = await desk.run(() => (window as any).strayed())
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
      writing.setCursor([block, other % (1 + blocks[block].runs.reduce((sum: number, run: any) => sum + run.t.length, 0))])
      return writing.cursorPlace()
    }, roll(1000), roll(1000))
    log.push(`at ${place}`)
    for (let stroke = 0; stroke < 5; stroke++) {
      const act = ['foot', 'cite', 'swap', 'move', null, null][roll(6)]
      const keys = ['Backspace', 'Enter', '4*Shift+ArrowDown Delete', '5*Backspace', 'Ctrl+z', '3*Ctrl+z', 'Ctrl+y', '2*Ctrl+y', 'Escape'][roll(14)]
      if (act) await desk.run((act, one, other) => (window as any).acts[act](one, other), act, roll(1000), roll(1000))
      else if (keys) await desk.keys(keys)
      else await desk.type(SENTENCE.slice(0, 20 + roll(60)))
      log.push(act ?? keys ?? 'typed')
    }
    await look()
  }
  const back = await desk.run(async () => {
    const { desk, writing } = window as any
    while (writing.textUndone().length) writing.undoText()
    return [desk.view.openDoc.blocks, desk.view.openDoc.footnotes]
  })
  assert.deepEqual(back, [blocks, footnotes])
  log.push('all taken back')
  await look()
  assert.deepEqual(desk.said, [])
})

// Prints what a keystroke costs the page in a chapter of 100,000 words, from its arrival until it is painted, at the 95th
// percentile over writing at the head, in the middle and at the end: `key <time> ms`. It is the time the page's own thread
// worked, so other programs on the machine hardly count. Spelling and grammar are on, and the chapter is full of what they
// find; `BENCH_CHECKS=off` measures the same without them.
import { openDesk } from '../../test/window/desk/writing/page'

const TYPED = 'She said that it had snowed all night, and the lake lay still. '
const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
const wait = (ms: number) => new Promise(done => setTimeout(done, ms))

const checked = process.env.BENCH_CHECKS !== 'off'
const desk = await openDesk()
try {
  await desk.run(checked => {
    const { answers, hear, working } = window as any
    working.settings.spelling = working.settings.grammar = checked
    answers['spelling.wrong'] = (_dir: string, _langs: string[], words: string[]) => words.filter((word, at) => at % 4 === 0 || word === 'bridge')
    answers['grammar.check'] = (_lang: string, text: string) => [10, 200].filter(at => at < text.length).map(at => ({ at, length: 30, message: 'Fault', replacements: ['none'], rule: 'R' }))
    answers['grammar.waved'] = () => []
    answers['grammar.state'] = () => ({ has: true })
    hear('grammar.onLoaded', true)
  }, checked)
  await desk.show(...Array.from({ length: 1250 }, (_, at) => `${at} ${SENTENCE.repeat(5)}`))
  await desk.run(async () => { while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 20)) })
  await desk.order('Performance.enable', { timeDomain: 'threadTicks' })
  const worked = async (): Promise<number> => {
    const { metrics } = await desk.order('Performance.getMetrics')
    return metrics.find(({ name }: { name: string }) => name === 'TaskDuration').value * 1000
  }
  /** What the page worked until the next frame was painted. */
  const cost = async (act: () => Promise<void>) => {
    const before = await worked()
    await act()
    await desk.run(() => new Promise<void>(done => requestAnimationFrame(() => {
      const painted = new MessageChannel()
      painted.port1.onmessage = () => done()
      painted.port2.postMessage(null)
    })))
    return await worked() - before
  }
  const ranked = (times: number[]) => times.sort((a, b) => a - b)
  const idle: number[] = []
  for (let round = 0; round < 40; round++) idle.push(await cost(async () => {}))
  const asking = ranked(idle)[20]

  const times: number[] = []
  for (const block of [3, 625, 1245]) {
    await desk.at(block, 90)
    await desk.run(() => { (window as any).desk.half.caret.scrollIntoView({ block: 'center' }) })
    await wait(500)
    // The first keystroke takes the marks away.
    if (checked) await desk.run(async () => { while (!document.querySelector('.waves path') || !document.querySelector('.hints path')) await new Promise(done => setTimeout(done, 50)) })
    for (const stroke of [...TYPED, 'Enter', ...TYPED, ...Array(12).fill('Backspace')]) {
      times.push(await cost(() => stroke.length > 1 ? desk.keys(stroke) : desk.press(stroke, stroke)) - asking)
    }
  }
  ranked(times)
  if (process.env.BENCH_ALL) console.log(`half ${times[times.length >> 1].toFixed(1)}, most ${times.at(-1)!.toFixed(1)}, asking ${asking.toFixed(1)}`)
  console.log(`key ${times[Math.floor(times.length * 0.95)].toFixed(1)} ms`)
} finally {
  await desk.close()
}

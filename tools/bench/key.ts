// Prints what a keystroke costs the page in a chapter of 100,000 words, from its arrival until it is painted, at the 95th
// percentile over writing at the head, in the middle and at the end: `key <time> ms`.
import { openDesk } from '../../test/window/desk/writing/page'

const TYPED = 'She said that it had snowed all night, and the lake lay still. '
const desk = await openDesk()
try {
  const sentence = 'The old man walked slowly over the bridge and looked for long into the dark water. '
  await desk.show(...Array.from({ length: 1250 }, (_, at) => `${at} ${sentence.repeat(5)}`))
  await desk.run(async () => {
    const page = window as any
    const wait = (ms = 0) => new Promise(done => setTimeout(done, ms))
    while (!page.sheets.settled()) await wait(20)
    const times: number[] = page.times = []
    let begun = 0
    addEventListener('keydown', () => { begun = performance.now() }, true)
    addEventListener('beforeinput', () => {
      // After every listener of the stroke; the frame it is painted in counts from its own begin, not the wait for it.
      queueMicrotask(() => {
        const handled = performance.now() - begun
        requestAnimationFrame(() => {
          const frame = performance.now()
          const painted = new MessageChannel()
          painted.port1.onmessage = () => times.push(handled + performance.now() - frame)
          painted.port2.postMessage(null)
        })
      })
    })
  })
  for (const block of [3, 625, 1245]) {
    await desk.run(async block => {
      const { writing, desk } = window as any
      writing.setCursor([block, 90])
      desk.half.caret.scrollIntoView({ block: 'center' })
      await new Promise(done => setTimeout(done, 300))
    }, block)
    for (const letter of TYPED) await desk.press(letter, letter)
    await desk.keys('Enter')
    for (const letter of TYPED) await desk.press(letter, letter)
    await desk.keys('12*Backspace')
  }
  const times = (await desk.run(() => (window as any).times as number[])).sort((a, b) => a - b)
  if (times.length < 400) throw new Error(`${times.length} keystrokes counted`)
  if (process.env.BENCH_ALL) console.log(`half ${times[times.length >> 1].toFixed(1)}, most ${times.at(-1)!.toFixed(1)}`)
  console.log(`key ${times[Math.floor(times.length * 0.95)].toFixed(1)} ms`)
} finally {
  await desk.close()
}

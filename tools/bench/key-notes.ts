// Prints what a keystroke costs the page in a chapter of 100,000 words with 500 footnotes, a hundred of them citations, at the
// 95th percentile over writing in the text and in the notes at the head, in the middle and at the end: `key-notes <factor> times a
// bare page, <time> ms`. Counted is the same as with `key`.
import { openBare, sheetsSeen, type BareSheet } from '../../test/kit/bare'
import { figureBare, most } from '../../test/kit/figure'
import { strokesOf } from '../../test/kit/strokes'
import { openDesk } from '../../test/window/desk/writing/page'

const SENTENCE = 'The old man walked slowly over the bridge and looked for long into the dark water. '
const TYPED = 'She said that it had snowed all night, and the lake lay still. '

const desk = await openDesk('footnotes')
try {
  await desk.run(async sentence => {
    const sources = ['kranich', 'holm', 'amt']
    const footnotes: object[] = []
    const blocks = Array.from({ length: 1250 }, (_, at) => {
      const id = `n${at}`
      const noted = at % 5 < 2
      if (noted) footnotes.push(at % 25 < 5 && at % 5 === 0 || at % 25 === 1 ? { id, cite: { source: sources[at % 3], page: String(at) } } : { id, runs: [{ t: sentence }] })
      return { runs: [{ t: `${at} ${sentence.repeat(2)}` }, ...noted ? [{ t: '\uFFFC', o: id }] : [], { t: sentence.repeat(3) }] }
    })
    await (window as any).show({ blocks, footnotes })
    while (!(window as any).sheets.settled()) await new Promise(done => setTimeout(done, 20))
  }, SENTENCE)
  const { stroke, times } = await strokesOf(desk)
  const strokes = [...TYPED, ...Array<string>(12).fill('Backspace')]
  const write = async () => {
    for (const key of strokes) await stroke(() => key.length > 1 ? desk.keys(key) : desk.press(key, key))
  }
  let drawn: BareSheet
  for (const block of [5, 625, 1245]) {
    await desk.at(block, 90)
    await desk.run(() => { (window as any).desk.half.caret.scrollIntoView({ block: 'center' }) })
    await new Promise(done => setTimeout(done, 500))
    ;[drawn] = await sheetsSeen(desk, 1)
    await write()
    await stroke(() => desk.keys('Enter'))
    await write()
    await desk.run(id => { (window as any).rooms.footnotes.footJump(id) }, `n${block + 1}`)
    await new Promise(done => setTimeout(done, 500))
    await write()
  }
  if (process.env.BENCH_ALL) console.log(times.map(time => time.toFixed(0)).join(' '))
  const bare = await openBare()
  figureBare('key-notes', most(times), most(await bare.strokes(drawn!, strokes)))
  await bare.close()
} finally {
  await desk.close()
}

// Prints what a keystroke costs the page in a chapter of 100,000 words, at the 95th percentile over writing at the head, in the middle
// and at the end, as so many times what a bare page needs: `key <factor> times a bare page, <time> ms`. On both pages it is the time
// the page's own thread worked, so other programs on the machine hardly count, and on both all that one key brings with it: its
// events and their scripts, style and layout, the frame that paints the letter, the change of the selection that the page hears of
// after it, and a second frame where it asks for one. What waits for a pause is left out, and so is the measuring: a page told
// against another that is the same comes out at 1. Spelling and grammar are on, and the chapter is full of what they find;
// `BENCH_CHECKS=off` measures the same without them.
import { openBare, sheetsSeen } from '../../test/kit/bare'
import { figureBare, most } from '../../test/kit/figure'
import { strokesOf } from '../../test/kit/strokes'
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
  const { stroke, times } = await strokesOf(desk)
  const strokes = [...TYPED, 'Enter', ...TYPED, ...Array<string>(12).fill('Backspace')]
  // In turns, since the machine may be busier at one place than at the next.
  const bare = await openBare()
  const bareTimes: number[] = []
  for (const block of [3, 625, 1245]) {
    await desk.at(block, 90)
    await desk.run(() => { (window as any).desk.half.caret.scrollIntoView({ block: 'center' }) })
    await wait(500)
    // The first keystroke takes the marks away.
    if (checked) await desk.run(async () => { while (!document.querySelector('.waves path') || !document.querySelector('.hints path')) await new Promise(done => setTimeout(done, 50)) })
    const [drawn] = await sheetsSeen(desk, 1)
    for (const key of strokes) await stroke(() => key.length > 1 ? desk.keys(key) : desk.press(key, key))
    bareTimes.push(...await bare.strokes(drawn, strokes))
  }
  figureBare('key', most(times), most(bareTimes))
  await bare.close()
} finally {
  await desk.close()
}

// Prints how long the page's own thread works from a click on a chapter of 100,000 words until the place it was left at stands, as so
// many times what a bare page needs to lay out the same sheets: `show <factor> times a bare page, <time> ms`, and how long it took
// by the clock, on which other programs on the machine tell: `show-took <median> ms`.
import { openBare, sheetsSeen } from '../../test/kit/bare'
import { figure, figureBare, median } from '../../test/kit/figure'
import { openWindow } from '../../test/window/desk/page'

/** What the browser traced: a task of one of its threads, or a mark of the page. Times in microseconds, `tdur` those worked. */
interface Traced { name: string; pid: number; tid: number; ts: number; dur: number; tdur: number }

const sheet = await openWindow()
try {
  const traced: Traced[] = []
  let ended = () => {}
  const complete = new Promise<void>(done => { ended = done })
  sheet.onEvent((method, params) => {
    if (method === 'Tracing.dataCollected') traced.push(...params.value)
    if (method === 'Tracing.tracingComplete') ended()
  })
  await sheet.run(async () => {
    const { answers, desk, lay, chapterOf, longChapter, open, click, sheets, chapters, working } = window as any
    const [short, long] = lay('Snow', [chapterOf('Short.'), longChapter(100_000)])
    await working.rooms.shelf.reloadBooks()
    await open('Snow')
    await click(long)
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
    desk.half.desk.scrollTop = desk.half.desk.scrollHeight * 0.7
    chapters.markPlace()
    // As the bridge hands it over: a text that the page reads.
    const read = answers['manuscript.chapter']
    const file = JSON.stringify(await read(desk.view.dir, long))
    answers['manuscript.chapter'] = (dir: string, id: string) => id === long ? JSON.parse(file) : read(dir, id)
    Object.assign(window, { short, long, place: desk.half.desk.scrollTop })
  })
  await sheet.order('Tracing.start', { traceConfig: { includedCategories: ['toplevel', 'blink.user_timing'] } })
  await sheet.run(async () => {
    const { click, desk, short, long, place } = window as any
    const rest = (ms: number) => new Promise(done => setTimeout(done, ms))
    for (let round = 0; round < 31; round++) {
      await click(short)
      await rest(20)
      performance.mark('clicked')
      await click(long)
      // The page is laid out when it answers where it stands.
      const shown = document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest('.sheet')?.querySelector('p')?.getBoundingClientRect().height
      performance.mark('stands')
      await rest(20)
      if (!shown || Math.abs(desk.half.desk.scrollTop - place) > 1) throw new Error('the page does not stand')
    }
  })
  await sheet.order('Tracing.end')
  await complete
  const marks = (mark: string) => traced.filter(({ name }) => name === mark).sort((one, other) => one.ts - other.ts)
  const stands = marks('stands')
  const rounds = marks('clicked').map(({ ts: from, pid, tid }, round) => {
    const to = stands[round].ts
    const worked = traced.filter(task => task.name.endsWith('::RunTask') && task.pid === pid && task.tid === tid && task.ts + task.dur > from && task.ts < to)
    return { took: (to - from) / 1000, worked: worked.reduce((sum, { tdur }) => sum + tdur / 1000, 0) }
  })
  const bare = await openBare()
  figureBare('show', median(rounds.map(({ worked }) => worked)), median(await bare.layings(await sheetsSeen(sheet))))
  await bare.close()
  figure('show-took', median(rounds.map(({ took }) => took)), 'ms')
} finally {
  await sheet.close()
}

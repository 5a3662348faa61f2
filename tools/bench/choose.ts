// Prints what choosing 60 chapters at once costs: the time until the first sheets stand, as so many times what a bare page needs for
// those in view, and the longest that the page is then busy in one go while the others follow: `choose <factor> times a bare page,
// <time> ms` and `choose-most <median> ms`. It is the time the page's own thread worked, so other programs on the machine hardly
// count.
import { openBare, sheetsSeen } from '../../test/kit/bare'
import { figure, figureBare, median } from '../../test/kit/figure'
import { openWindow } from '../../test/window/desk/page'

/** What the browser traced: a task of one of its threads, or a mark of the page. Times in microseconds, `tdur` those worked. */
interface Traced { name: string; pid: number; tid: number; ts: number; dur: number; tdur: number }

const sheet = await openWindow()
try {
  const traced: Traced[] = []
  let ended = () => {}
  sheet.onEvent((method, params) => {
    if (method === 'Tracing.dataCollected') traced.push(...params.value)
    if (method === 'Tracing.tracingComplete') ended()
  })
  await sheet.run(async () => {
    const { lay, longChapter, open, sheets, working, tree } = window as any
    lay('Snow', Array.from({ length: 60 }, () => longChapter(3000)))
    await working.rooms.shelf.reloadBooks()
    await open('Snow')
    // As in a volume that was opened before.
    while (tree.chapterTree.some((node: any) => !sheets.pagesFresh(node))) await new Promise(done => setTimeout(done, 50))
  })
  const first: number[] = []
  const most: number[] = []
  for (let round = 0; round < 7; round++) {
    traced.length = 0
    await sheet.order('Tracing.start', { traceConfig: { includedCategories: ['toplevel', 'blink.user_timing'] } })
    await sheet.run(async () => {
      const { desk, chapters, rooms, sheets, tree } = window as any
      const rest = (ms: number) => new Promise(done => setTimeout(done, ms))
      chapters.chooseOnly('Snow-20')
      await chapters.followOpen()
      await rest(200)
      performance.mark('chosen')
      tree.anchorId = 'Snow-0'
      chapters.chooseRange('Snow-59')
      rooms.tree.markChosen()
      const stands = (id: string) => desk.half.paperViews.find((view: any) => view.shownId === id)?.stack.querySelector('.sheet p')?.offsetHeight
      while (!stands('Snow-19') || !stands('Snow-21')) await new Promise(requestAnimationFrame)
      performance.mark('seen')
      while (desk.half.paperViews.length < 60 || !desk.half.paperViews.every((view: any) => sheets.settled(view))) await rest(100)
    })
    const complete = new Promise<void>(done => { ended = done })
    await sheet.order('Tracing.end')
    await complete
    const [chosen, seen] = ['chosen', 'seen'].map(mark => traced.find(({ name }) => name === mark)!)
    const tasks = traced.filter(({ name, pid, tid, ts, dur }) => name.endsWith('::RunTask') && pid === chosen.pid && tid === chosen.tid && ts + dur > chosen.ts)
    first.push(tasks.filter(({ ts }) => ts < seen.ts).reduce((sum, { tdur }) => sum + tdur / 1000, 0))
    most.push(Math.max(...tasks.map(({ tdur }) => tdur / 1000)))
  }
  if (process.env.BENCH_ALL) console.log(first.map(Math.round).join(' '), '|', most.map(Math.round).join(' '))
  const bare = await openBare()
  figureBare('choose', median(first), median(await bare.layings(await sheetsSeen(sheet))))
  await bare.close()
  figure('choose-most', median(most), 'ms')
} finally {
  await sheet.close()
}

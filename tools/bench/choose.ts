// Prints what choosing 60 chapters at once costs: the time until the first sheets stand, as so many times what a bare page needs for
// those in view, the longest that the page is then busy in one go while the others follow, and the longest while words typed in one
// of them are saved: `choose <factor> times a bare page, <time> ms`, `choose-most <median> ms` and `choose-save <median> ms`. It is
// the time the page's own thread worked, so other programs on the machine hardly count.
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
  /** The tasks of the page's own thread from the mark 'begun' on. */
  const tasksOf = async (act: () => Promise<unknown>): Promise<Traced[]> => {
    traced.length = 0
    await sheet.order('Tracing.start', { traceConfig: { includedCategories: ['toplevel', 'blink.user_timing'] } })
    await act()
    const complete = new Promise<void>(done => { ended = done })
    await sheet.order('Tracing.end')
    await complete
    const begun = traced.find(({ name }) => name === 'begun')!
    return traced.filter(({ name, pid, tid, ts, dur }) => name.endsWith('::RunTask') && pid === begun.pid && tid === begun.tid && ts + dur > begun.ts)
  }
  const longest = (tasks: readonly Traced[]) => Math.max(...tasks.map(({ tdur = 0 }) => tdur / 1000))
  const first: number[] = []
  const most: number[] = []
  const saves: number[] = []
  for (let round = 0; round < 7; round++) {
    const tasks = await tasksOf(() => sheet.run(async () => {
      const { desk, chapters, rooms, sheets, tree } = window as any
      const rest = (ms: number) => new Promise(done => setTimeout(done, ms))
      chapters.chooseOnly('Snow-20')
      await chapters.followOpen()
      await rest(200)
      performance.mark('begun')
      tree.anchorId = 'Snow-0'
      chapters.chooseRange('Snow-59')
      rooms.tree.markChosen()
      const stands = (id: string) => desk.half.paperViews.find((view: any) => view.shownId === id)?.stack.querySelector('.sheet p')?.offsetHeight
      while (!stands('Snow-19') || !stands('Snow-21')) await new Promise(requestAnimationFrame)
      performance.mark('seen')
      while (desk.half.paperViews.length < 60 || !desk.half.paperViews.every((view: any) => sheets.settled(view))) await rest(100)
    }))
    const seen = traced.find(({ name }) => name === 'seen')!
    first.push(tasks.filter(({ ts }) => ts < seen.ts).reduce((sum, { tdur }) => sum + tdur / 1000, 0))
    most.push(longest(tasks))
    saves.push(longest(await tasksOf(() => sheet.run(async () => {
      const { chapters, desk, rooms } = window as any
      rooms.writing.setCursor([0, 0])
      desk.view.stack.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: 'One ', bubbles: true, cancelable: true }))
      await new Promise(done => setTimeout(done, 200))
      performance.mark('begun')
      await chapters.saveTyped()
      await new Promise(done => setTimeout(done, 200))
    }))))
  }
  if (process.env.BENCH_ALL) console.log(first.map(Math.round).join(' '), '|', most.map(Math.round).join(' '))
  const bare = await openBare()
  figureBare('choose', median(first), median(await bare.layings(await sheetsSeen(sheet))))
  await bare.close()
  figure('choose-most', median(most), 'ms')
  figure('choose-save', median(saves), 'ms')
} finally {
  await sheet.close()
}

// Prints what a click on a chapter of 100,000 words costs until the page it was left at stands: `show <median> ms`.
import { openWindow } from '../../test/window/desk/page'

const sheet = await openWindow()
try {
  const times = await sheet.run(async () => {
    const { desk, lay, chapterOf, longChapter, open, click, sheets, chapters, working } = window as any
    const [short, long] = lay('Snow', [chapterOf('Short.'), longChapter(100_000)])
    await working.rooms.shelf.reloadBooks()
    await open('Snow')
    await click(long)
    while (!sheets.settled()) await new Promise(done => setTimeout(done, 20))
    desk.half.desk.scrollTop = desk.half.desk.scrollHeight * 0.7
    chapters.markPlace()
    const place = desk.half.desk.scrollTop
    const times: number[] = []
    for (let round = 0; round < 31; round++) {
      await click(short)
      await new Promise(done => setTimeout(done, 20))
      const start = performance.now()
      await click(long)
      // The page is laid out when it answers where it stands.
      const shown = document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest('.sheet')?.querySelector('p')?.getBoundingClientRect().height
      times.push(performance.now() - start)
      if (!shown || Math.abs(desk.half.desk.scrollTop - place) > 1) throw new Error('the page does not stand')
    }
    return times
  })
  times.sort((a, b) => a - b)
  console.log(`show ${times[times.length >> 1].toFixed(1)} ms`)
} finally {
  await sheet.close()
}

// Prints how long an author waits for a name in a volume of 300 chapters and a million words that was not searched before:
// `find-first <median> ms` until the first chapter stands in the list, and `find <median> ms` until all do.
import { chapter, openBook } from '../../test/window/desk/volume'

const CHAPTERS = 300
const SENTENCE = 'Der alte Mann ging langsam über die Brücke und sah lange in das dunkle Wasser. »Wenn du jetzt gehst«, sagte er leise, »kommst du nicht mehr zurück.« '
const WORDS = SENTENCE.split(' ').length - 1
const text = SENTENCE.repeat(5)
const docs = Array.from({ length: CHAPTERS }, (_, at) =>
  chapter(`Anna öffnete Brief ${at}.`, ...Array.from({ length: Math.ceil(1_000_000 / CHAPTERS / WORDS / 5) }, (_, no) => `${no} ${text}`)))

const { program, page, dir } = await openBook(null, docs)
try {
  const other = await page.run(async dir => {
    const { api } = window as any
    const made = await api.books.create(dir.slice(0, dir.lastIndexOf('/books/')), 'Other', 'book')
    await api.manuscript.create(made.dir, null)
    return made.dir as string
  }, dir)
  await page.press('Ctrl+Shift+F')
  const rounds: number[][] = []
  for (let round = 0; round < 9; round++) {
    // Another volume searched meanwhile has the program read this one anew.
    await page.run(async other => {
      const list = document.querySelector('.findslist')!
      const field = document.querySelector<HTMLInputElement>('.finds input')!
      field.value = ''
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))
      while (list.children.length) await new Promise(requestAnimationFrame)
      await (window as any).api.finds.search(other, 'x', ['text', 'printed'], 0)
    }, other)
    rounds.push(await page.run(async count => {
      const field = document.querySelector<HTMLInputElement>('.finds input')!
      const list = document.querySelector('.findslist')!
      const rows = (least: number) => new Promise<number>(done => {
        const look = () => { if (list.children.length >= least) requestAnimationFrame(done) }
        new MutationObserver(look).observe(list, { childList: true })
      })
      field.value = 'anna'
      const began = performance.now()
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))
      return (await Promise.all([rows(1), rows(count)])).map(at => at - began)
    }, CHAPTERS))
  }
  if (process.env.BENCH_ALL) console.log(rounds.map(round => round.map(Math.round).join(' ')).join(' | '))
  const median = (at: number) => rounds.map(round => round[at]).sort((one, other) => one - other)[rounds.length >> 1].toFixed(1)
  console.log(`find-first ${median(0)} ms`)
  console.log(`find ${median(1)} ms`)
} finally {
  await program.stop()
}

// Prints what the program takes while its author thinks, a chapter of 100,000 words open, spelling and ten add-ons on, beyond a
// Chromium that shows an empty page beside it: `idle <ms> ms a second` of processor time and `memory <MB> MB`. Linux alone.
import { startChromium } from '../../src/main/shell/chromium'
import { figure } from '../../test/kit/figure'
import { clearAway, newFolder } from '../../test/kit/folders'
import { family, held, openLong, worked } from './long/book'

const wait = (ms: number) => new Promise(done => setTimeout(done, ms))
const SECONDS = 15

const { program, page } = await openLong()
const profile = newFolder('bench')
const { end } = startChromium(profile, true, '<title>Empty</title>')
// The sheets are measured and the words looked up, and then the caret stands still.
await page.run(() => new Promise<void>(done => {
  let still = setTimeout(done, 5000)
  new MutationObserver(() => { clearTimeout(still); still = setTimeout(done, 5000) }).observe(document, { subtree: true, childList: true, attributes: true, characterData: true })
}))
// What the opening left is tidied away once the page has rested a while.
await wait(40_000)

const whole = family(program.pid)
const empty = family(process.pid).filter(pid => pid !== process.pid && !whole.includes(pid))
const before = [worked(whole), worked(empty)] as const
await wait(SECONDS * 1000)
const spent = [worked(whole) - before[0], worked(empty) - before[1]] as const
figure('idle', (spent[0] - spent[1]) / SECONDS, 'ms a second')
figure('memory', held(whole) - held(empty), 'MB')
if (process.env.BENCH_ALL) console.log(`${spent.join(' ms against ')} ms, ${held(whole).toFixed(0)} MB against ${held(empty).toFixed(0)} MB`)
await end()
await clearAway(profile)
await program.stop()
process.exit()

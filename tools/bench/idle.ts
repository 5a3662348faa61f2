// Prints what the program takes while its author thinks, a chapter of 100,000 words open, spelling, grammar and ten add-ons on, beyond
// a Chromium that shows an empty page: `idle <ms> ms a second` of processor time and `memory <MB> MB`. Linux alone.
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
const beside = held(whole) - held(empty)
// Each alone: side by side they share Chromium's own code, and the one with more processes would be charged with more of it.
await end()
const alone = held(whole)
const each = process.env.BENCH_ALL ? whole.map(pid => `${pid} ${held([pid]).toFixed(0)}`).join(', ') : ''
await program.stop()
const again = startChromium(profile, true, '<title>Empty</title>')
await wait(10_000)
const bare = held(family(process.pid).filter(pid => pid !== process.pid))
figure('memory', alone - bare, 'MB')
if (process.env.BENCH_ALL) console.log(`${spent.join(' ms against ')} ms, ${alone.toFixed(0)} MB against ${bare.toFixed(0)} MB, ${beside.toFixed(0)} MB more side by side; ${each}`)
await again.end()
await clearAway(profile)
process.exit()

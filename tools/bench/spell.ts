// Prints what spelling 10,000 different words costs beside the bare calls of Hunspell, and the longest that the main
// process stands still while the shipped languages are opened: `spell <times> times`, `spell-open <worst> ms`.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { loadModule } from 'hunspell-asm'
import { spelling } from '../../src/main/language'
import { BUILD } from '../../src/main/place'

const file = (kind: string) => readFileSync(join(BUILD.root, `node_modules/dictionary-de/index.${kind}`))
const entries = file('dic').toString('utf8').split('\n').slice(1).map(line => line.split('/')[0]).filter(word => /^\p{L}+$/u.test(word))
// Every other word is a mistaken one, which costs a dictionary most.
const words = Array.from({ length: 10_000 }, (_, at) => entries[at * 7 % entries.length] + (at % 2 ? 'q' : ''))
if (new Set(words).size !== words.length) throw new Error('the words are not different ones')

/** The longest that nothing else could run meanwhile, in ms. */
async function still(work: () => unknown): Promise<number> {
  let worst = 0
  let last = performance.now()
  const look = () => { worst = Math.max(worst, performance.now() - last); last = performance.now() }
  const clock = setInterval(look, 1)
  await work()
  look()
  clearInterval(clock)
  return worst
}
const worst = await still(() => spelling.wrong(null, ['de-DE', 'en-US'], ['Haus', 'house']))
if (!(await spelling.wrong(null, ['de-DE'], ['Hauss'])).length) throw new Error('no language stands open')

const hunspell = await loadModule()
const bare = hunspell.create(hunspell.mountBuffer(file('aff')), hunspell.mountBuffer(file('dic')))
const timed = async (work: () => unknown) => { const start = performance.now(); await work(); return performance.now() - start }
const times: number[] = []
for (let run = 0; run < 15; run++) {
  const plain = await timed(() => words.filter(word => !bare.spell(word)))
  // As the desk asks: a thousand words at a time, one question after another.
  const own = await timed(async () => { for (let from = 0; from < words.length; from += 1000) await spelling.wrong(null, ['de-DE'], words.slice(from, from + 1000)) })
  times.push(own / plain)
}
times.sort((a, b) => a - b)
console.log(`spell ${times[times.length >> 1].toFixed(2)} times`)
console.log(`spell-open ${worst.toFixed(0)} ms`)

// How much of a text a language package reads: of the words its spelling accepts, those with a reading.
//   node tools/lang/covers.mjs de-DE <text file…>
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import hunspell from 'hunspell-asm'
import { ROOT } from '../ready.mjs'
import { fromProgram } from '../program.mjs'

const [tag, ...files] = process.argv.slice(2)
const { read } = await fromProgram('main/language/packagefile.ts')
const { tagger } = await fromProgram('main/language/automaton.ts')
const { segments, sentences } = await fromProgram('main/language/sentences.ts')

const { head, parts, error } = read(join(ROOT, 'src/lang', `${tag}.pack`))
if (error) throw new Error(error)
// The result is dropped, so this is called for its effect: `sentences` below is handed only the
// tag and not the rules in `head.srx`.
segments(tag, head.srx)
const dictionary = tagger(parts.tags, head.sep, head.freq, head.tag)
const module = await hunspell.loadModule()
const speller = module.create(module.mountBuffer(parts.aff, 'aff'), module.mountBuffer(parts.dic, 'dic'))

let accepted = 0
const missing = new Map()
for (const file of files) {
  for (const paragraph of readFileSync(file, 'utf8').split(/\n\s*\n|\n%\n/)) {
    for (const sentence of sentences(paragraph.replace(/\s+/g, ' '), tag)) {
      sentence.forEach(({ text }, at) => {
        // Numbers, punctuation and words the spelling rejects touch neither count, so the share
        // printed is one of accepted words only.
        if (!/\p{L}/u.test(text) || !speller.spell(text)) return
        accepted++
        // A word opens a sentence when it comes first or straight after a lone quotation mark; the
        // dictionary is told so with the lookup.
        const opens = at === 0 || /^["'„“”‚‘’«»]$/.test(sentence[at - 1].text)
        // Counted by exact spelling, so "Haus" and "haus" would be two entries.
        if (!dictionary.readings(text, opens).length) missing.set(text, (missing.get(text) ?? 0) + 1)
      })
    }
  }
}
const lost = [...missing.values()].reduce((sum, count) => sum + count, 0)
// With 200 words accepted and 3 of them lost this prints 98.50 %.
console.log(`${accepted} words, ${(100 * (1 - lost / accepted)).toFixed(2)} % with a reading`)
console.log([...missing].sort((a, b) => b[1] - a[1]).slice(0, Number(process.env.SHOW ?? 100)).map(([word, count]) => count > 1 ? `${word} ${count}` : word).join(', '))

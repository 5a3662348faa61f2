// `node tools/lang/often.mjs <folder>` reckons, out of lists of how often words are said, the order in which the language
// packages know them: the commonest first. The folder holds `de-frequencies.txt.gz` and `en-frequencies.txt.gz`.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { loadModule } from 'hunspell-asm'
import { ROOT } from '../ready.mjs'
import { scowl, spelling } from './sources.mjs'

const folder = process.argv[2] ?? process.env.CALVENOR_LANGUAGE_DATA
if (!folder) { console.error('Name the folder of the language data.'); process.exit(1) }
/** The order says little of rarer ones. */
const MOST = 25_000

/** The dictionary of English is America's, and an author may write as the British do. */
const british = new Set(scowl().filter(([name]) => /^british(?:_z)?-words\.[1-6]\d$/.test(name)).flatMap(([, text]) => text.split('\n')))

const { mountBuffer, create } = await loadModule()
for (const [tag, name] of [['de-DE', 'dictionary-de'], ['en-US', 'dictionary-en']]) {
  const { aff, dic } = spelling(name)
  const { spell } = create(mountBuffer(aff), mountBuffer(dic))
  const knows = word => spell(word) || tag === 'en-US' && british.has(word) || spell(word[0].toUpperCase() + word.slice(1))
  const words = gunzipSync(readFileSync(join(folder, `${tag.slice(0, 2)}-frequencies.txt.gz`))).toString('utf8').split('\n').map(line => line.split(' ')[0])
  const kept = words.filter(word => /^\p{Ll}+$/u.test(word) && knows(word)).slice(0, MOST)
  writeFileSync(join(ROOT, 'tools/lang/words', `${tag}.often.txt`), `${kept.join('\n')}\n`)
  console.log(`${tag}: ${kept.length} words`)
}
process.exit(0)

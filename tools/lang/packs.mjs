// `npm run packs` makes the language packages the program ships, `src/lang/<tag>.pack`, out of free word lists. Authors
// never run it: the packages lie in the repository and change only with the lists, the rules or the code here.
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { ROOT, ready } from '../ready.mjs'

await ready()
const { fromProgram } = await import('../program.mjs')
const { pack, read } = await fromProgram('main/language/packagefile.ts')
const { expanded } = await import('./hunspell.mjs')
const { ding } = await import('./german/ding.mjs')
const { english } = await import('./english.mjs')
const { german } = await import('./german.mjs')
const { dingText, scowl, spelling, wordnet } = await import('./sources.mjs')
const { wider } = await import('./wider.mjs')
const { ENGLISH_BREAKS, GERMAN_BREAKS } = await import('./breaks.mjs')

const OUT = join(ROOT, 'src/lang')
const text = bytes => bytes.toString('utf8')

const LANGUAGES = {
  'de-DE': {
    license: 'GPL-2.0; see LICENSE-de-DE.txt',
    source: 'igerman98 (Björn Jacke), Ding (Frank Richter)',
    sep: '_'.charCodeAt(0), srx: GERMAN_BREAKS, rules: 'de', spelling: 'dictionary-de',
    words: hunspell => german(expanded(text(hunspell.aff), text(hunspell.dic)), ding(dingText())),
  },
  'en-US': {
    license: 'WordNet License, those of SCOWL, CC BY-SA 4.0 and CC BY 4.0; see LICENSE-en-US.txt',
    source: 'SCOWL (Kevin Atkinson), WordNet 3.0 (Princeton University), Universal Dependencies English Web Treebank, GUM corpus',
    sep: '+'.charCodeAt(0), srx: ENGLISH_BREAKS, rules: 'en', spelling: 'dictionary-en',
    words: hunspell => english(expanded(text(hunspell.aff), text(hunspell.dic)), wordnet()),
    lists: scowl,
  },
}

/** The rules of a language, as `rules/<name>.mjs` lists them. */
async function rulesOf(name) {
  const file = join(ROOT, 'tools/lang/rules', `${name}.mjs`)
  const { rules = [], dis = [], uni = {} } = existsSync(file) ? await import(pathToFileURL(file).href) : {}
  return { rules, dis, uni }
}

/** What `train.mjs` learnt for a language, by part of its package. */
function learnt(tag) {
  const file = join(ROOT, 'tools/lang', `${tag}.models`)
  return existsSync(file) ? read(file).parts : {}
}

/** A list of words that lies here for a language; '' where there is none. */
function listed(name) {
  const file = join(ROOT, 'tools/lang/words', `${name}.txt`)
  return existsSync(file) ? readFileSync(file, 'utf8') : ''
}
const lines = name => listed(name).split('\n').filter(Boolean)

/** The sign under which a dictionary that names none holds what is no word, also where its rules would make one of it. */
const FORBIDDEN = '~'

/** The dictionary's two files with the words that its own list lacks, and without what is no word; a list's first line counts it. */
function completed({ aff, dic }, words, slips) {
  if (!words.length && !slips.size) return { aff, dic }
  const kept = text(dic).trimEnd().split('\n').slice(1).filter(line => !slips.has(line.split('/')[0]))
  const own = text(aff).match(/^FORBIDDENWORD (\S)/m)?.[1]
  const all = [...kept, ...words, ...[...slips].map(slip => `${slip}/${own ?? FORBIDDEN}`)]
  return { aff: own ? aff : Buffer.from(`${text(aff)}\nFORBIDDENWORD ${FORBIDDEN}\n`), dic: Buffer.from(`${all.length}\n${all.join('\n')}\n`) }
}

/** The commonest words as they may be offered: without slips, and without what the dictionary keeps to itself, in any form. */
function offered(often, { aff, dic }, slips) {
  const flag = text(aff).match(/^NOSUGGEST (\S)/m)?.[1]
  const [hidden, shown] = [new Set(), new Set()]
  for (const line of text(dic).split('\n')) {
    const [word, flags = ''] = line.split(/\s/)[0].split('/');
    (flag && flags.includes(flag) ? hidden : shown).add(word.toLowerCase())
  }
  const keptBack = word => hidden.has(word) || [1, 2, 3].some(ending => hidden.has(word.slice(0, -ending)))
  return Buffer.from(`${often.filter(word => !slips.has(word) && (shown.has(word) || !keptBack(word))).join('\n')}\n`)
}

const today = () => new Date().toISOString().slice(0, 10)

const wanted = process.argv.slice(2)
for (const [tag, language] of Object.entries(LANGUAGES)) {
  if (wanted.length && !wanted.includes(tag)) continue
  const file = join(OUT, `${tag}.pack`)
  const hunspell = spelling(language.spelling)
  const words = language.words(hunspell)
  const [names, often, slips] = [lines(`${tag}.names`), lines(`${tag}.often`), new Set(lines(`${tag}.slips`))]
  words.drop(slips)
  const known = language.lists && wider(language.lists(), names, often, slips, words)
  const rules = await rulesOf(language.rules)
  const spelled = completed(hunspell, [...lines(tag), ...names.map(name => `${name}/M`)], slips)
  const parts = { tags: words.tags(), forms: words.forms(), ...spelled, often: offered(often, hunspell, slips), known, ...learnt(tag) }
  const made = built => Buffer.from(pack({ tag, version: '1', built, license: language.license, source: language.source, sep: language.sep, srx: language.srx, ...rules }, parts))
  // The day stands for the content: what comes out the same keeps it.
  const old = existsSync(file) ? readFileSync(file) : null
  const before = old && read(file)
  const same = old && !('error' in before) && before.head.built && made(before.head.built).equals(old)
  if (!same) writeFileSync(file, made(today()))
  console.log(`${tag}: ${words.count()} forms, ${parts.tags.length} + ${parts.forms.length} bytes, ${same ? 'as before' : `written with ${readFileSync(file).length} bytes`}`)
}

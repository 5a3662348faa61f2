import { isNear } from '../../../common/likeness'
import { LANGUAGE, LANGUAGES, type Language } from '../../../common/volume'
import type { Spelling } from '../../doors/behind'
import { isFault } from '../packagefile'
import { lexicon, parts, prepare, spelling as filesOf } from '../packages'
import { ask, onOver } from './hunspell'
import { forget, holds, knower, learn, words } from './ownwords'
import type { Readings } from './reading'

// Which words of a text are wrong: those that neither the project nor any dictionary of the languages it is written in
// knows. A language without a package is one that cannot be checked, which is no fault.

/** The dictionary file that each language stands open with in the thread that spells. */
const open = new Map<string, Uint8Array>()
onOver(() => open.clear())

/** A tag names a file, so only languages a volume can be written in pass; anything else counts as the default one. */
function languages(said: unknown): Language[] {
  const named: unknown[] = Array.isArray(said) && said.length ? said : [LANGUAGE]
  return [...new Set(named.map(tag => LANGUAGES.find(language => language === tag) ?? LANGUAGE))]
}

/**
 * Opens what is not open yet, and answers those of the languages that can be asked. All are read first and then opened in one
 * turn: were one let go of while the next is read, the others would judge its words alone.
 */
async function ready(tags: Language[]): Promise<Language[]> {
  const there = await Promise.all(tags.map(prepare))
  return tags.filter((tag, n) => opened(tag, there[n]))
}

function opened(tag: string, there: boolean): boolean {
  const files = there ? filesOf(tag) : null
  if (!files || isFault(files)) {
    forgetPack(tag)
    return false
  }
  // Another file under the same tag: a newer package has landed.
  if (open.get(tag) === files.dic) return true
  open.set(tag, files.dic)
  const own = (lexicon(tag) ?? '').split(/\r?\n/).filter(Boolean)
  // Not awaited: the thread answers in the order it was asked. Copies, since a part is a view into the whole package.
  const [aff, dic] = [new Uint8Array(files.aff), roomy(files.dic)]
  const readings = readingsOf(tag)
  const often = new Uint8Array(files.often)
  ask({ act: 'open', tag, aff, dic, words: own, readings, often }, [aff, dic, often, ...readings ? [readings.tags] : [], ...readings?.known ? [readings.known] : []].map(({ buffer }) => buffer as ArrayBuffer)).catch(error => {
    console.error(`[lang] ${tag} cannot be spelled: ${error.message}`)
  })
  return true
}

/**
 * A copy of a list whose first line says more words than it holds, by which Hunspell makes places for them. Most of what it
 * looks up while it parts a compound is no word, and that is told sooner where no other word lies in its place.
 */
function roomy(dic: Uint8Array): Uint8Array {
  const end = Math.max(dic.indexOf(0x0a), 0)
  const count = Number(Buffer.from(dic.subarray(0, end)).toString())
  const said = count > 0 ? Buffer.from(String(Math.max(count, dic.length >> 2))) : dic.subarray(0, end)
  const copy = new Uint8Array(said.length + dic.length - end)
  copy.set(said)
  copy.set(dic.subarray(end), said.length)
  return copy
}

function readingsOf(tag: string): Readings | undefined {
  const made = parts(tag)
  if (isFault(made) || !made.parts.tags) return undefined
  const { tags, known } = made.parts
  return { tags: new Uint8Array(tags), known: known && new Uint8Array(known), sep: made.head.sep, freq: made.head.freq === true }
}

/** Lets go of a language; the next question opens what lies there then. */
function forgetPack(tag: string): void {
  if (open.delete(tag)) ask({ act: 'close', tag }).catch(() => {})
}

async function wrong(dir: unknown, langs: unknown, asked: string[]): Promise<string[]> {
  const own = knower(dir)
  const left = asked.filter(word => typeof word === 'string' && !own(word))
  if (!left.length) return []
  const tags = await ready(languages(langs))
  return tags.length ? ask({ act: 'wrong', tags, words: left }) : []
}

async function suggest(dir: unknown, langs: unknown, word: unknown): Promise<string[]> {
  if (typeof word !== 'string' || !word) return []
  const tags = await ready(languages(langs))
  // A name is mistyped as easily as any other word.
  const near = words(dir).filter(own => isNear(word, own))
  if (!tags.length && !near.length) return []
  const found = await ask({ act: 'suggest', tags, word, near })
  // The dictionaries write the straight apostrophe, a manuscript the curly one, unless its author does not.
  return word.includes("'") ? found : found.map(other => other.replaceAll("'", '’'))
}

/** The language that knows most of the words; the first named where they are equal. */
async function which(_dir: unknown, langs: unknown, asked: string[]): Promise<string> {
  const named = languages(langs)
  if (named.length < 2 || !asked.length) return named[0]
  const texts = asked.filter(word => typeof word === 'string')
  const unknown = new Map<Language, number>()
  for (const tag of await ready(named)) unknown.set(tag, (await ask({ act: 'wrong', tags: [tag], words: texts })).length)
  const least = Math.min(...unknown.values())
  return named.find(tag => unknown.get(tag) === least) ?? named[0]
}

/** Whether a word stands in a language's dictionary itself, not only as a form built from what stands there. */
export function entry(tag: string, word: string): boolean {
  const files = filesOf(tag)
  if (isFault(files) || !word) return false
  const dic = Buffer.from(files.dic.buffer, files.dic.byteOffset, files.dic.length)
  const line = Buffer.from(`\n${word}`)
  for (let at = dic.indexOf(line); at >= 0; at = dic.indexOf(line, at + 1)) {
    const behind = dic[at + line.length]
    if (behind === undefined || '/\t\r\n '.includes(String.fromCharCode(behind))) return true
  }
  return false
}

export const spelling: Spelling = { wrong, suggest, which, learn, forget, holds, words, forgetPack }

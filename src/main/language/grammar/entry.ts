import type { Dialect } from '../../../common/dialect'
import type { Finding, LanguageSpan } from '../../../common/records'
import { LANGUAGE, LANGUAGES } from '../../../common/volume'
import type { Grammar } from '../../doors/behind'
import type { Own, Speaker } from '../types'
import { cased, meant, opener, own, taggedSoon, type Speller } from './own'
import { minded } from './own/english/folk'
import { mixed } from './passages'
import { beside, shaped, spoken } from './shaping'
import { take, unwave, wave, waved } from './waved'

export interface GrammarGround {
  /** Whether a language's package lies on this machine. */
  here(tag: string): boolean
  /** Reads a package ahead, without holding anything up; false where it does not read. */
  prepare(tag: string): Promise<boolean>
  /** The running engines of a language, built once. */
  load(tag: string): Speaker | { error: string }
  spelling: Speller
  /** The words of a project's own dictionary. */
  knower(dir: string): Own
}

/** The grammar check of this machine. It is off until it is started, and each question names its own language. */
export function grammarCheck({ here, prepare, load, spelling, knower }: GrammarGround): Grammar {
  let wanted: string | null = null
  const moaned = new Set<string>()
  const moan = (about: string, ...news: unknown[]): void => {
    if (!moaned.has(about)) console.error(...news)
    moaned.add(about)
  }

  async function speaker(tag: string): Promise<Speaker | null> {
    // A language without a package is no fault: a fresh installation has none.
    if (!here(tag)) return null
    // One that did not read is not read again only to say so.
    if (!await prepare(tag) && moaned.has(tag)) return null
    const made = load(tag)
    if (!('error' in made)) return made
    moan(tag, `[grammar] ${tag}: ${made.error}`)
    return null
  }

  /** Whether the check can answer in some language; null where no package lies here at all. */
  async function answers(lang: string): Promise<boolean | null> {
    const there = [...new Set([lang, ...LANGUAGES])].filter(here)
    for (const tag of there) if (await speaker(tag)) return true
    return there.length ? false : null
  }

  async function check(lang: string, text: string, langs: string[] | undefined, dir: string | null, spans: LanguageSpan[] | undefined, dialect: Dialect | null = null): Promise<Finding[] | null> {
    if (wanted === null) return null
    try {
      const speakers = new Map<string, Speaker>()
      for (const tag of new Set([lang, ...(spans ?? []).map(span => span[2])])) {
        const made = tag ? await speaker(tag) : null
        if (made) speakers.set(tag, made)
      }
      if (!speakers.has(lang)) return null
      if (!text) return []
      const found = shaped(await mixed(speakers, lang, text, spans, dir ? knower(dir) : undefined, dialect === 'learner'), text).filter(minded(text, dialect))
      const german = [...own(text), ...await taggedSoon(text, lang, speakers.get(LANGUAGE) ?? null)].filter(spoken(lang, spans))
      const all = beside(found, [...german, ...opener(text, lang), ...await cased(text, lang, langs, dir, spelling)])
      return lang === LANGUAGE && all.length ? all.filter(meant(text, dialect)) : all
    } catch (error) {
      moan('a rule', '[grammar] a rule threw:', error)
      return null
    }
  }

  return {
    start(lang, hooks) {
      wanted = lang
      // Behind what already waits: nobody is held up while the rules are built.
      setImmediate(async () => {
        if (wanted !== lang) return
        const ready = await answers(lang)
        if (wanted !== lang || ready === null) return
        if (ready) hooks.ready()
        else hooks.failed()
      })
    },
    stop() {
      wanted = null
    },
    check, wave, unwave, take, waved,
  }
}

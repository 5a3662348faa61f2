/*
 * Builds the checker of one language from its package rules and reads a text sentence by sentence.
 * A sentence is laid out as tokens, `clean` changes their readings, the sieve picks the rules to
 * try, and each of these runs as a pattern over the tokens or as an expression over the sentence's
 * bare text. The program's own rules come last, since they receive what the package rules found.
 */
import type { Finding } from '../../../common/records'
import { sentences } from '../sentences'
import type { Checker, Chunker, Disambiguator, Hits, Laid, Own, PackageRule, PosTagger, Reading, Sentence, Synthesiser, Unification } from '../types'
import { admission, compileParts, compilePattern, moan } from './admission'
import { agreed } from './agreement'
import { expr } from './expressions'
import { compileFilter, known, passes } from './filters'
import { laid, naming } from './laying'
import { immunised, marked, run } from './matching'
import { say, upper } from './saying'
import { sieve } from './sieve'

export interface CheckerParts {
  rules: PackageRule[]
  /** The readings of a word; the second value says whether it opens its sentence. */
  tag(word: string, opens?: boolean): Reading[]
  synth?: Synthesiser | null
  clean?: Disambiguator | null
  chunk?: Chunker | null
  pos?: PosTagger | null
  lang?: string
  unification?: Unification
  /** The program's own rules of the language. They get what the package's found, and touch none of it. */
  program?: ((all: Laid, text: string, found: readonly Finding[], learner: boolean) => Finding[]) | null
}

/** The longest sentence whose words are matched against patterns, its start counted too. */
const REACH = 400
const WORD = /\p{L}[\p{L}\p{M}\-']*/gu

/** The pattern rules of one language. A rule makes one finding in a sentence at most. */
export function checker({ rules, tag, synth = null, clean = null, chunk = null, pos = null, lang = 'de', unification = {}, program = null }: CheckerParts): Checker {
  const name = naming(lang)
  const agreeing = process.env.CALVENOR_UNIFY_RULES === 'on'
  const dropped: Checker['dropped'] = []
  // What the filter strikes never reaches `dropped`, which takes only what `admission` reports.
  // Rules that need chunks are struck where there is no chunker, those with `unify` while the
  // switch is off.
  const { rules: admitted, stands } = admission(
    rules.filter(rule => rule && !rule.off && !rule.picky && known(rule) && (!rule.chunk || chunk)
      && (!rule.pattern?.unify || agreeing) && (rule.pattern || rule.regex !== undefined)),
    compileRule,
    ({ id = '' }, why) => dropped.push({ id, why }),
  )
  const { pick } = sieve(admitted.map(rule => rule.regex === undefined ? { rule, pattern: rule.pattern } : { rule }))

  function sayable(word: string): boolean {
    const reads = (part: string) => part !== '' && tag(part, true).length > 0
    return reads(word) || (word.includes('-') && word.split('-').every(reads))
  }

  /** The offers without the empty ones and those that would be misspelled; null where that leaves none. */
  function spelt({ spell }: PackageRule, offers: string[]): string[] | null {
    const filled = offers.filter(Boolean)
    // An empty list is an answer, not a refusal: a rule without fixes still makes its finding.
    // Null makes both callers drop it.
    if (!spell || !filled.length || process.env.CALVENOR_NO_SPELLCHECK) return filled
    // `spell` goes by position, so this walks the unfiltered list: with offers "a", "" and "b",
    // the third flag belongs to "b", which stands second in `filled`. An offer without a word,
    // such as a comma, passes.
    const kept = offers.filter((offer, no) => offer && (!spell[no] || (offer.match(WORD) ?? []).every(sayable)))
    return kept.length ? kept : null
  }

  function overWords(rule: PackageRule, all: Laid): Finding | null {
    if (all.length > REACH) return null
    const pattern = rule.pattern!
    let braked: Set<number> | undefined
    for (let from = 0; from < all.length; from++) {
      const hits = run(all, pattern, from)
      if (!hits) continue
      if (rule.anti) {
        // Worked out at the first match and kept for later starts, as it depends on the sentence
        // and the rule alone. One token in the set is enough to void a match.
        const safe = braked ??= immunised(all, rule)
        if (hits.some(places => places.some(place => safe.has(place)))) continue
      }
      if (pattern.unify) {
        const places = hits.filter((_, no) => pattern.tokens[no].uni).flat()
        if (places.length > 1 && !agreed(all, places, pattern.unify, unification)) continue
      }
      const found = finding(rule, all, hits)
      // A match that gives no finding, or one its filter rejects, does not end the search: the
      // next start gets its turn.
      if (found && passes(rule, found, { all, hits, lang: lang.slice(0, 2), sayable, readings: tag })) return found
    }
    return null
  }

  function finding(rule: PackageRule, all: Laid, hits: Hits): Finding | null {
    const places = marked(rule.pattern!, hits)
    if (!places.length || places.some(place => all[place].immune)) return null
    const offers = spelt(rule, (rule.fix ?? []).map(parts => say(parts, all, hits, synth)))
    if (!offers) return null
    const first = all[places[0]]
    const last = all[places.at(-1)!]
    // The start token has empty text, so a finding that begins there takes its case from the first
    // word. The capital is carried over to the offers unless a part of the fix sets a case itself.
    const opening = first.text || (all[places[0] + 1]?.text ?? '')
    const capital = /^\p{Lu}/u.test(opening) && !rule.fix?.flat().some(part => typeof part !== 'string' && part.caseTo)
    return {
      at: first.at, length: last.at + last.text.length - first.at,
      message: rule.say ? say(rule.say, all, hits, synth) : rule.message ?? '',
      replacements: capital ? offers.map(upper) : offers, rule: rule.id ?? '',
    }
  }

  function overText(rule: PackageRule, text: string, at: number): Finding | null {
    const found = located(rule).exec(text)
    if (!found) return null
    const offers = spelt(rule, (rule.fix ?? []).map(parts => parts
      .map(part => typeof part === 'string' ? part.replace(/\\(\d+)/g, (_, no) => found[Number(no)] ?? '') : '').join('')))
    if (!offers) return null
    // Falls back to the whole match where the marked group took no part. Indices count within the
    // sentence: if it starts at 40, a stretch from 3 to 8 gives `at` 43 and `length` 5.
    const [from, to] = (found.indices![rule.mark ?? 0] ?? found.indices![0])!
    return { at: at + from, length: to - from, message: rule.message ?? '', replacements: offers, rule: rule.id ?? '' }
  }

  function look(sentence: Sentence, text: string, own?: Own, learner = false): Finding[] {
    // What is too long for patterns needs no marks for them either.
    const all = sentence.length < REACH ? laid(sentence, tag, chunk, pos, own, name) : laid(sentence, tag)
    // Changes the tokens in place, so it has to come before `pick`: rules are chosen and run on
    // the cleaned readings.
    if (all.length <= REACH) clean?.apply(all)
    const [first, last] = [sentence[0], sentence.at(-1)!]
    const whole = text.slice(first.at, last.at + last.text.length)
    const findings: Finding[] = []
    for (const { rule } of pick(all)) {
      if (!stands(rule)) continue
      try {
        const found = rule.regex === undefined ? overWords(rule, all) : overText(rule, whole, first.at)
        if (found) findings.push(found)
      } catch (error) {
        moan(rule, error)
      }
    }
    if (program && all.length <= REACH) findings.push(...program(all, text, findings, learner))
    return findings
  }

  return {
    rules: admitted, dropped, look,
    check(text, own, learner) {
      const asked = typeof own === 'function' ? own : undefined
      return sentences(text, lang).flatMap(sentence => sentence.length ? look(sentence, text, asked, learner) : []).sort((a, b) => a.at - b.at)
    },
  }
}

/**
 * Throws where an expression is none. The results can be ignored because `expr` keeps them, and
 * `located` later asks for the regex with the same arguments.
 */
function compileRule(rule: PackageRule): void {
  const { regex, cs = false, pattern, anti = [], say: message = [], fix = [] } = rule
  if (regex !== undefined) expr(regex, cs, false)
  if (pattern) compilePattern(pattern)
  anti.forEach(compilePattern)
  for (const parts of [message, ...fix]) compileParts(parts)
  compileFilter(rule)
}

/**
 * Kept apart from the cache in `expr`, whose forms lack the `d` flag that `overText` needs for
 * `found.indices`.
 */
const locators = new WeakMap<PackageRule, RegExp>()

/** The expression of a rule over the bare text, which also tells where its groups lie. */
function located(rule: PackageRule): RegExp {
  let form = locators.get(rule)
  if (!form) {
    const { source, flags } = expr(rule.regex!, rule.cs ?? false, false)
    locators.set(rule, form = new RegExp(source, `${flags}d`))
  }
  return form
}

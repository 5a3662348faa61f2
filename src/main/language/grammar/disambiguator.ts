/*
 * Narrows or replaces the readings of a sentence's tokens in place, so a rule's result is the
 * input of those after it. Admitted rules pass through the sieve, each picked one is tried from
 * every token, and `clean` sends a match to the action the rule names. Immunizing leaves the
 * readings alone and sets a mark that makes the checker refuse findings on that token.
 */
import type { CleaningRule, Disambiguator, Hits, Laid, LaidToken, Reading, Unification } from '../types'
import { admission, compilePattern, moan } from './admission'
import { agreed, holdsUp } from './agreement'
import { expr } from './expressions'
import { marked, run } from './matching'
import { sieve } from './sieve'

// A word comes out of the dictionary with every reading it can have. These rules strike those that cannot be meant where
// it stands, before any other rule reads the sentence. Each sees what the ones before it left.

/** Actions for a speller of the rule source's own. */
const SKIP = new Set(['ignore_spelling'])

export function disambiguator({ rules, unification = {} }: { rules: CleaningRule[]; unification?: Unification }): Disambiguator {
  const chunks = process.env.CALVENOR_CHUNK_DISAMBIG === 'on'
  const { rules: admitted, stands } = admission(
    rules.filter(rule => rule?.pattern && !rule.filter && !rule.off && (!rule.chunk || chunks) && rule.act && !SKIP.has(rule.act)),
    ({ pattern, act, tag }) => {
      compilePattern(pattern)
      // Only these two actions read `tag` as an expression. Where a rule sets a reading, the tag
      // is taken literally and must not be compiled.
      if (tag !== undefined && (act === 'remove' || act === 'filter')) expr(tag, true)
    },
  )
  const { pick } = sieve([...admitted])
  return {
    rules: admitted,
    apply(all) {
      for (const rule of pick(all)) {
        if (!stands(rule)) continue
        try {
          // Does not stop at the first match, and a later start already sees the readings an
          // earlier one changed.
          for (let from = 0; from < all.length; from++) {
            const hits = run(all, rule.pattern, from)
            if (hits) clean(rule, all, hits, unification)
          }
        } catch (error) {
          moan(rule, error)
        }
      }
      return all
    },
  }
}

function clean(rule: CleaningRule, all: Laid, hits: Hits, table: Unification): void {
  const { pattern, act } = rule
  const taken = marked(pattern, hits).map(place => all[place])
  if (!taken.length) return
  if (act === 'immunize') for (const token of taken) token.immune = true
  else if (act === 'unify') unify(pattern, all, hits, table)
  else if (act === 'filterall') filterAll(pattern, all, hits)
  else {
    taken.forEach((token, no) => {
      // As many words as marked tokens means one for each, in order: with two and two, the second
      // token gets the second word. With any other count, each token gets the whole list.
      const wd = rule.wd && (rule.wd.length === taken.length ? [rule.wd[no]] : rule.wd)
      token.readings = changed(token, rule, wd)
      // A token is left with at least one reading, if only an empty one.
      if (!token.readings.length) token.readings = [{ lemma: null, tag: null }]
    })
  }
}

function changed({ text, readings }: LaidToken, { act, tag }: CleaningRule, wd: CleaningRule['wd']): Reading[] {
  const lemma = readings[0]?.lemma
  const named = wd?.map((word): Reading => ({ lemma: word.lemma || lemma || text, tag: word.pos || null }))
  switch (act) {
    case 'remove':
      if (wd) return readings.filter(reading => !wd.some(({ pos }) => pos === reading.tag))
      // The expression must cover the whole tag, so "VER" does not strike "VER:INF". Readings
      // without a tag survive a removal, while `filter` below drops them.
      return tag === undefined ? readings : readings.filter(reading => reading.tag === null || !expr(tag, true).test(reading.tag))
    case 'filter':
      return tag === undefined ? readings : readings.filter(reading => reading.tag !== null && expr(tag, true).test(reading.tag))
    case 'add':
      return named ? [...readings, ...named] : readings
    default:
      return named ?? (tag === undefined ? readings : [{ lemma: lemma ?? text, tag }])
  }
}

/** A token keeps what it had where nothing would be left. */
function keep(token: LaidToken, stays: (reading: Reading) => boolean): void {
  const left = token.readings.filter(stays)
  if (left.length) token.readings = left
}

function unify({ tokens, unify: features = [] }: CleaningRule['pattern'], all: Laid, hits: Hits, table: Unification): void {
  const places = hits.filter((_, no) => tokens[no].uni).flat()
  // A single place has nothing to agree with, and places that do not agree share nothing. Either
  // way the readings stay as they were.
  const shared = places.length > 1 ? agreed(all, places, features, table) : null
  if (shared) for (const place of places) keep(all[place], reading => holdsUp(table, shared, reading))
}

function filterAll({ tokens, from = 0, to = tokens.length }: CleaningRule['pattern'], all: Laid, hits: Hits): void {
  // The slice counts from 0 again, hence `from + no`: with `from` 1, its first element belongs to
  // `hits[1]`. An exact `pos` goes before `posRe`.
  tokens.slice(from, to).forEach(({ pos, posRe }, no) => {
    if (pos === undefined && posRe === undefined) return
    for (const place of hits[from + no]) keep(all[place], ({ tag }) => tag !== null && (pos !== undefined ? tag === pos : expr(posRe!, true).test(tag)))
  })
}

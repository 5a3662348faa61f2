import type { Laid, Pattern } from '../types'
import { ready } from './expressions'

// Thousands of rules stand against every sentence. A rule is entered under words one of which must stand in a sentence
// it matches, or has an expression that must match one of the sentence's words; only the others are always tried.

export interface Sieve<Rule> {
  /** The rules that can possibly match a sentence, in their list's order. */
  pick(sentence: Laid): Rule[]
}

/** What an alternation of plain words does not hold. */
const SPECIAL = /[\\()[\]{}.*+?^$]/

export function sieve<Rule extends { pattern?: Pattern }>(rules: readonly Rule[]): Sieve<Rule> {
  const under = new Map<string, number[]>()
  const guarded: { no: number; guard: string; cs: boolean; form?: RegExp | null }[] = []
  const always: number[] = []
  rules.forEach(({ pattern }, no) => {
    const { keys, guard } = entryOf(pattern)
    if (keys) {
      for (const key of keys) {
        const entered = under.get(key)
        if (entered) entered.push(no)
        else under.set(key, [no])
      }
      return
    }
    if (guard === undefined) always.push(no)
    else guarded.push({ no, guard, cs: pattern!.cs === true })
  })

  return {
    pick(sentence) {
      const taken = new Set(always)
      const seen = new Set<string>()
      const see = (word: string) => {
        if (seen.has(word)) return
        seen.add(word)
        for (const no of under.get(word) ?? []) taken.add(no)
      }
      for (const { text, readings } of sentence) {
        see(text.toLowerCase())
        seen.add(text)
        for (const { lemma } of readings) {
          if (!lemma || lemma === text) continue
          see(lemma.toLowerCase())
          seen.add(lemma)
        }
      }
      if (guarded.length) {
        const all = `\n${[...seen].join('\n')}\n`
        for (const rule of guarded) {
          if (rule.form === undefined) rule.form = compiled(rule.guard, rule.cs)
          if (!rule.form || rule.form.test(all)) taken.add(rule.no)
        }
      }
      return [...taken].sort((a, b) => a - b).map(no => rules[no])
    },
  }
}

/** Nothing for a pattern that is none: its rule is tried for every sentence, and found broken there. */
function entryOf(pattern?: Pattern): { keys?: string[]; guard?: string } {
  try {
    const keys = pattern && words(pattern)
    return { keys, guard: keys || !pattern ? undefined : guardOf(pattern) }
  } catch {
    return {}
  }
}

const needed = ({ tokens }: Pattern) => tokens.filter(({ min, negate, and, or }) => min !== 0 && !negate && !and && !or)

/** The words one of which a match must hold: those of the element with the fewest. */
function words(pattern: Pattern): string[] | undefined {
  let fewest: string[] | undefined
  for (const { text, re } of needed(pattern)) {
    if (re === undefined ? text === undefined : SPECIAL.test(re)) continue
    const ways = re === undefined ? [text!] : re.split('|', fewest?.length)
    if (!fewest || ways.length < fewest.length) fewest = ways
    if (fewest.length === 1) break
  }
  return fewest && [...new Set(fewest.map(word => word.toLowerCase()))]
}

/** The longest expression that a word of a match must fit. */
function guardOf(pattern: Pattern): string | undefined {
  let longest: string | undefined
  for (const { re } of needed(pattern)) if (re && !/[$^]/.test(re) && re.length > (longest?.length ?? 0)) longest = re
  return longest
}

/** Null where it does not compile: its rule is then tried for every sentence. */
function compiled(guard: string, cs: boolean): RegExp | null {
  try {
    const { body, flags } = ready(guard, cs)
    return new RegExp(`\n(?:${body})\n`, flags)
  } catch {
    return null
  }
}

import type { Part, Pattern, TokenElement } from '../types'
import { expr } from './expressions'

// A rule is admitted, not trusted: one with an expression that does not compile is a rule that is not there. A package
// can bring thousands, and compiling them all in one go would hold the windows up, so of a long list only the first are
// judged at once and every other one when a sentence first asks for it.

const AT_ONCE = 100

export interface Admission<Rule> {
  /** Those that stand; a rule found broken later leaves the list. */
  rules: Rule[]
  stands(rule: Rule): boolean
}

/** Admits rules after `compile`, which throws for a broken one; `drop` hears why. */
export function admission<Rule extends object>(
  candidates: Rule[], compile: (rule: Rule) => void, drop: (rule: Rule, why: string) => void = () => {},
): Admission<Rule> {
  const judged = new Map<Rule, boolean>()
  const judge = (rule: Rule): boolean => {
    let sound = true
    try {
      compile(rule)
    } catch (error) {
      sound = false
      drop(rule, (error as Error).message)
    }
    judged.set(rule, sound)
    return sound
  }
  const rules = candidates.filter((rule, no) => no >= AT_ONCE || judge(rule))
  return {
    rules,
    stands(rule) {
      const known = judged.get(rule)
      if (known !== undefined) return known
      const sound = judge(rule)
      if (!sound) rules.splice(rules.indexOf(rule), 1)
      return sound
    },
  }
}

export function compilePattern({ tokens, cs = false }: Pattern): void {
  for (const element of tokens) compileElement(element, cs)
}

function compileElement(element: TokenElement, cs: boolean): void {
  const { re, posRe, chunkRe, ex = [], and = [], or = [] } = element
  if (re !== undefined) expr(re, cs || element.cs === true)
  if (posRe !== undefined) expr(posRe, true)
  if (chunkRe !== undefined) expr(chunkRe, true)
  for (const member of [...ex, ...and, ...or]) compileElement(member, cs)
}

export function compileParts(parts: Part[]): void {
  for (const part of parts) {
    if (typeof part === 'string') continue
    if (part.find !== undefined) {
      expr(part.find, true, false)
      if (typeof part.put !== 'string') throw new TypeError(`nothing is put in place of ${part.find}`)
    }
    if (part.pos === undefined) continue
    if (part.posReplace !== undefined) expr(part.pos, true)
    // This one the synthesiser compiles, in this engine's own dialect.
    else if (part.posRe) new RegExp(part.pos)
  }
}

const moaned = new WeakSet<object>()

/** Says once that a rule failed over a sentence. The others go on. */
export function moan(rule: { id?: string; act?: string }, error: unknown): void {
  if (moaned.has(rule)) return
  moaned.add(rule)
  console.error(`[grammar] the rule ${rule.id ?? rule.act ?? ''} failed:`, error)
}

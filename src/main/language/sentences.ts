import { tokens } from './tokens'
import type { PackageHead, Sentence, SentenceToken } from './types'

interface Cutter { cut: boolean; at: RegExp }

/** The cut rules of each language whose package brought some. A sticky expression is tried at its `lastIndex` alone. */
const CUTTERS = new Map<string, Cutter[]>()

/** Only behind one of these can a sentence begin. */
const MAYBE = /[\s)\]}»›'"”’.!?…:;]/

/** Registers a language's cut rules; without any, the rule of thumb cuts it again. */
export function segments(tag: string, srx: PackageHead['srx']): void {
  if (srx?.length) CUTTERS.set(tag, srx.flatMap(compiled))
  else CUTTERS.delete(tag)
}

function compiled({ cut, at }: { cut: boolean; at: string }): Cutter[] {
  try {
    return [{ cut, at: new RegExp(at, 'uy') }]
  } catch {
    return []
  }
}

/** The sentences of a paragraph: every token once, in order, and no sentence empty. */
export function sentences(text: string, lang: string): Sentence[] {
  const all = tokens(text, lang)
  const cutters = CUTTERS.get(lang)
  return cutters ? cutAt(all, breaks(text, cutters)) : guessed(all)
}

function breaks(text: string, cutters: Cutter[]): number[] {
  const found: number[] = []
  for (let place = 1; place < text.length; place++) {
    if (MAYBE.test(text[place - 1]) && cutters.find(({ at }) => matches(at, text, place))?.cut) found.push(place)
  }
  return found
}

function matches(sticky: RegExp, text: string, place: number): boolean {
  sticky.lastIndex = place
  return sticky.test(text)
}

function cutAt(all: SentenceToken[], places: number[]): Sentence[] {
  const found: Sentence[] = []
  let from = 0
  for (const place of [...places, Infinity]) {
    let to = from
    while (to < all.length && all[to].at < place) to++
    if (to > from) found.push(all.slice(from, to))
    from = to
  }
  return found
}

// The rule of thumb, for a language whose package says nothing.

const ENDS = new Set('.!?…')
/** What stays with the sentence it closes. » and „ open the next one. */
const CLOSERS = new Set('"«“”’\')]}')
const SHORT = new Set(('Abb Abk Abs Anm Art Aufl Bd Bsp bzw ca d dgl Dr ebd evtl ff geb gest ggf Hg Hrsg inkl Ing insb Jh Kap lt max min Mio Mrd '
  + 'Nr o od Prof S sog St Std Str u usw v vgl vs z zzgl').split(' '))

function guessed(all: SentenceToken[]): Sentence[] {
  const found: Sentence[] = []
  let from = 0
  for (let at = 0; at < all.length; at++) {
    if (!ENDS.has(all[at].text)) continue
    let behind = at + 1
    while (CLOSERS.has(all[behind]?.text)) behind++
    if (all[at].text === '.' && isShort(all[at - 1]?.text)) continue
    if (/^\p{Ll}/u.test(all[behind]?.text ?? '')) continue
    found.push(all.slice(from, behind))
    from = behind
    at = behind - 1
  }
  if (from < all.length) found.push(all.slice(from))
  return found
}

const isShort = (word = ''): boolean => SHORT.has(word) || /^(?:\p{N}+|\p{L})$/u.test(word)

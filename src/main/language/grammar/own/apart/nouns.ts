import type { Dictionary, Reading } from '../../../types'
import { common } from '../kinds'
import { mayGoOn } from '../doubts'
import { mark, type Rule } from '../marks'
import { MEASURE } from '../mixups'
import { allKinds } from '../phrases'
import { knows, tagFits } from '../readings'
import {
  ARTICLE, COORDINATE, DECLINED, NAME, NOMINAL, NOUN, NUMBER, POSSESSIVE, PREPOSITION, SURE, among, hasVerb, is, isMark, large, lemmasOf, oneOf, opens, small, textAt, type Sentence,
} from '../sentence'
import { ONE_WORD } from './tell'

// Two nouns that are one: "der Küchen Tisch".

/** What is measured, poured or called so: "ein Stück Kuchen", "der Herr Doktor". */
const PORTION = among('Stück Tasse Glas Art Sorte Herr Frau Doktor Teil Satz Haufen Menge Flasche Schale Korb Sack Kanne Becher Teller Topf Eimer')
/** Whose they are, as poets put it in front: "der Götter Zorn". */
const POETIC = among(`
  Götter Menschen Väter Mütter Kinder Engel Blumen Sterne Berge Völker Könige Helden Feinde Frauen Männer Dinge Zeiten Jahre
  Toten Liebe Bäume Herzen Vögel Wellen`)

/** "Kölner", "Bremer", "Richtung": what stands in front of a noun and says where it is from or goes to. */
function townly(text: string, dict: Dictionary): boolean {
  if (/^(?:Richtung|Münchner|Zürcher|Basler|Dresdner|Schweizer)$/.test(text)) return true
  if (text.endsWith('er') && [text.slice(0, -2), `${text.slice(0, -2)}en`, text.slice(0, -1)].some(town => knows(dict, town, /^EIG/))) return true
  // "die Kleinen", an adjective with a capital
  return text.endsWith('en') && !knows(dict, text, /^SUB:NOM:SIN:MAS$/) && knows(dict, text.toLowerCase(), /^ADJ:[NGDA]/)
}

/** Whether two nouns stand side by side, and no third. */
function halves(s: Sentence, at: number, dict: Dictionary): boolean {
  const next = at + 1
  if (!large(s, at) || !large(s, next) || !is(s, at, NOUN) || !is(s, next, NOUN)) return false
  if (is(s, at, NAME | DECLINED | POSSESSIVE | NUMBER) || is(s, next, NAME | NOMINAL)) return false
  return !(large(s, next + 1) && next + 1 < s.to[at]) && !townly(s.tokens[at].text, dict)
}

/** "Im Garten Haus stand ein Tisch." */
export const behindPreposition: Rule = (s, at, { dict }) => {
  const first = at + 1
  const second = at + 2
  if (!oneOf(s, at, 'im am zum beim vom') || second >= s.to[at] || !large(s, first) || !large(s, second)) return null
  if (!is(s, first, NOUN) || !is(s, second, NOUN) || is(s, first, NAME | DECLINED) || is(s, second, NAME | NOMINAL)) return null
  if (s.finite[second + 1] !== SURE || MEASURE.test(s.tokens[first].text)) return null
  const whole = s.tokens[first].text + s.low[second]
  return knows(dict, whole, /^SUB:DAT:SIN:(?:MAS|NEU)/) ? mark(first, second, [whole], ONE_WORD) : null
}

/** "Der Küchen Tisch war gedeckt.": the article goes with the second noun alone. */
export const behindArticle: Rule = (s, at, { dict }) => {
  const det = halves(s, at, dict) ? articleOf(s, at) : 0
  if (!det || belongApart(s, det, at)) return null
  const next = at + 1
  const one = s.tokens[at]
  const two = s.tokens[next]
  const joined = one.text + s.low[next]
  const adjs = s.tokens.slice(det + 1, at)
  const readings = compounded(joined, two.text, dict)
  if (!readings.length || !common(s.tokens[det], adjs, { ...one, readings }).size) return null
  const right = mark(at, next, [joined], ONE_WORD)
  const alone = common(s.tokens[det], adjs, one)
  // "der Küchen Tisch"
  if (!alone.size) return right
  if (MEASURE.test(one.text)) return several(s, det, at, alone) ? right : null
  // "Ein Apfel Kuchen stand im Ofen."
  const subject = opens(s, det) && s.finite[next + 1] === SURE && knows(dict, joined, /^SUB/)
  if (subject && !PORTION.test(one.text) && two.text !== 'Gottes') return right
  // "Sie hatte ihren Regen Schirm vergessen.", but "Sie nannte den Mann Vater."
  const masculine = [one.readings, two.readings, dict.lookup(joined)].every(all => all.some(({ tag }) => tag === 'SUB:AKK:SIN:MAS'))
  const object = masculine && allKinds(alone, /^AKK\/SIN\/MAS/) && hasVerb(s, s.from[at], det)
  if (object && !/^(?:nennen|heißen|taufen|finden|schimpfen)$/.test(lemmasOf(s.tokens[det - 1])[0] ?? '')) return right
  return several(s, det, at, alone) ? right : null
}

/** "Der Küchen Tisch war gedeckt.", but "Der Götter Zorn traf ihn." */
const several = (s: Sentence, det: number, at: number, alone: Set<string>): boolean =>
  s.low[det] === 'der' && opens(s, det) && !s.old && s.finite[at + 2] === SURE && allKinds(alone, /^(?:GEN|DAT)\/PLU/) && !POETIC.test(textAt(s, at))

/** The place of the article in front of a noun and its adjectives; 0 where none is there. */
function articleOf(s: Sentence, at: number): number {
  let det = at - 1
  while (is(s, det, DECLINED) && small(s, det) && at - det < 4) det--
  if (!is(s, det, ARTICLE | POSSESSIVE) || isMark(s.tokens[det])) return 0
  // "des Kaisers Kleider", "Er gab ihr Blumen Wasser"
  return s.low[det] === 'des' || s.low[det] === 'ihr' && !opens(s, det) ? 0 : det
}

/** Whether two nouns behind an article only happen to stand side by side. */
function belongApart(s: Sentence, det: number, at: number): boolean {
  const relative = oneOf(s, det, 'der die das dem den')
  // "eine, die viel redete und der Schweigen Angst machte"
  if (opens(s, det) && textAt(s, det - 1) === ',') return true
  if (relative && is(s, det - 1, PREPOSITION) && textAt(s, det - 2) === ',') return true
  if (relative && COORDINATE.test(s.low[det - 1]) && mayGoOn(s, det)) return true
  // "die zwei Brüder"
  if (oneOf(s, at, 'zwei drei vier fünf sechs sieben acht neun zehn zwölf')) return true
  // "Die einen Äpfel, die anderen Birnen", "auf der einen Seite Wald, auf der anderen Wasser"
  if (s.low[det + 1] === 'einen' || oneOf(s, at - 1, 'einen anderen andern') && is(s, at - 2, ARTICLE)) return true
  // "Man kann in den Hallen Räume mieten."
  return is(s, det - 1, PREPOSITION) && !opens(s, det) && tagFits(s.tokens[at + 1], /^SUB:AKK:PLU/)
}

/** The readings of a compound: its own, or those of its last part where the first can stand in front of others. */
function compounded(joined: string, tail: string, dict: Dictionary): Reading[] {
  const own = dict.lookup(joined).filter(({ tag }) => tag?.startsWith('SUB'))
  return own.length || joined.length - tail.length < 4 ? own : dict.lookup(tail).filter(({ tag }) => /^SUB:(?!ADJ)/.test(tag ?? ''))
}

/** "Mein Schreib Tisch steht am Fenster.": the first half is no word of its own. */
export const stemInFront: Rule = (s, at, { dict }) => {
  const next = at + 1
  if (!large(s, at) || !large(s, next)) return null
  const first = textAt(s, at)
  if (!/^\p{Lu}\p{Ll}{2,}$/u.test(first) || !is(s, next, NOUN) || is(s, next, NAME) || !is(s, at - 1, ARTICLE | POSSESSIVE | DECLINED | PREPOSITION)) return null
  if (knows(dict, first, /^(?:SUB|EIG)/) || !knows(dict, first.toLowerCase(), /^VER:IMP|^ADV|^ADJ:PRD/)) return null
  const whole = first + s.low[next]
  return knows(dict, whole, /^SUB/) ? mark(at, next, [whole], ONE_WORD) : null
}

/** "Auf dem Dach Boden roch es nach Staub.": in front of the verb there is room for one of them. */
export const besideVerb: Rule = (s, at, { dict }) => {
  const next = at + 1
  const second = at + 2
  const verb = at + 3
  // "Bis der Sommer Regen brachte"
  if (at !== 2 || !is(s, 1, PREPOSITION) || oneOf(s, 1, 'bis seit während') || !is(s, at, ARTICLE | POSSESSIVE) || !large(s, next) || !large(s, second) || s.finite[verb] !== SURE) return null
  if (!is(s, next, NOUN) || !is(s, second, NOUN) || is(s, next, NAME) || is(s, second, NAME | NOMINAL) || MEASURE.test(textAt(s, next)) || PORTION.test(textAt(s, next))) return null
  const whole = textAt(s, next) + s.low[second]
  const readings = dict.lookup(whole).filter(({ tag }) => tag?.startsWith('SUB'))
  return readings.length && common(s.tokens[at], [], { ...s.tokens[next], readings }).size ? mark(next, second, [whole], ONE_WORD) : null
}

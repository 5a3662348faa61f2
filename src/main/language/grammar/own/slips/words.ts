import { mark, type Rule } from '../marks'
import {
  ADVERB, ARTICLE, BARE, DECLINED, FINITE, INFINITIVE, NOUN, PARTICIPLE, PERSON, POSSESSIVE, PREPOSITION, SURE, ends, half, hasLemma, hasVerbOf, is, large, oneOf, opens, small, someOf, written, type Sentence,
} from '../sentence'

// Words that are written for one another, and capitals where none belong, told by a word or two beside them.

/** By the word that is written, the one that is meant; null where it may be right. */
const MEANT: Record<string, (s: Sentence, at: number) => string | null> = {
  // "Du hasst deinen Schirm vergessen.", but "Du hasst ihn."
  hasst(s, at) {
    const last = s.to[at] - 1
    if (!oneOf(s, at - 1, 'du') && !oneOf(s, at + 1, 'du')) return null
    return last > at + 1 && small(s, last) && (is(s, last, PARTICIPLE) || s.low[last] === 'lassen') || written(s, last, 'Recht Zeit Hunger Durst Lust Glück Angst Ahnung Geburtstag Fieber') || oneOf(s, last, 'recht') ? 'hast' : null
  },
  // "Es war fasst dunkel."
  fasst: (s, at) => !opens(s, at) && s.finite.slice(...half(s, at)).filter(one => one === SURE).length > 1 && !is(s, at - 1, PERSON | NOUN) ? 'fast' : null,
  // "Dann hohlen wir dich ab.", "Ich muss Brot hohlen."
  abhohlen: (s, at) => ends(s, at) ? 'abholen' : null,
  hohlen: (s, at) => small(s, at) && (ends(s, at) || oneOf(s, at + 1, 'wir sie und')) && !is(s, at - 1, ARTICLE | PREPOSITION | DECLINED) ? 'holen' : null,
  // "Ich hohle dich ab."
  hohle: (s, at) => s.low[at - 1] === 'ich' || s.low[at + 1] === 'ich' ? 'hole' : null,
  // "Niemand wahr zu Hause."
  wahr: (s, at) => oneOf(s, at - 1, 'niemand keiner jemand alles') && !s.finite.slice(...half(s, at)).some(Boolean) ? 'war' : null,
  // "Der Vogel war schon Tod."
  tod(s, at) {
    if (!large(s, at) || !ends(s, at) || is(s, at - 1, ARTICLE | POSSESSIVE | DECLINED | PREPOSITION) && !oneOf(s, at - 1, 'lange seit schon') || oneOf(s, at - 1, 'und oder')) return null
    const [from, to] = half(s, at)
    return hasVerbOf(s, from, to, /^sein$/, SURE) && !someOf(s, from, to, 'das es dies was name') && (!/^(?:ist|war)$/.test(s.low[from]) || oneOf(s, at - 1, 'schon längst lange bereits')) ? 'tot' : null
  },
  // "Wir fahren ans Mehr."
  mehr: (s, at) => large(s, at) && oneOf(s, at - 1, 'ans am im ins vom übers') && s.low[at + 1] !== 'an' ? 'Meer' : null,
  // "Er kommt wider zu spät."
  wider: (s, at) => oneOf(s, at + 1, 'nicht zu da hier gut gesund einmal mal kein keine keinen') && !is(s, at + 2, NOUN) && !someOf(s, ...half(s, at), 'für spiegelt spiegelte') ? 'wieder' : null,
}

export const writtenFor: Rule = (s, at) => {
  const meant = Object.hasOwn(MEANT, s.low[at]) ? MEANT[s.low[at]](s, at) : null
  return meant ? mark(at, at, [meant], `Ist „${meant}“ gemeint?`) : null
}

/** "Das hat mich Traurig gemacht.", "Sie sah sehr Hübsch aus." */
export const feeling: Rule = (s, at, { dict }) => {
  const next = at + 1
  const nice = s.low[next] === 'zu' && is(s, at + 2, PERSON) && ends(s, at + 2) && hasVerbOf(s, s.from[at], at, /^sein$/)
  // "Ich fand ihn sehr Lustig."
  const found = ends(s, at) && oneOf(s, at - 1, 'sehr ziemlich wirklich richtig') && !is(s, at, NOUN)
  if (at < 3 || !large(s, at) || !nice && !found && !ends(s, next) || !oneOf(s, at - 1, 'mich dich ihn uns euch sie sehr so ganz ziemlich wirklich zu richtig')) return null
  const told = nice || found || oneOf(s, next, 'gemacht machen macht') || s.low[next] === 'aus' && s.tokens.slice(...half(s, at)).some(word => hasLemma(word, /^(?:aus)?sehen$/))
  return told && dict.lookup(s.low[at]).some(({ tag }) => /^ADJ:PRD:GRU/.test(tag ?? '')) ? mark(at, at, [s.low[at]], 'Ein Adjektiv wird kleingeschrieben.') : null
}

/** "Es gibt schlimmeres.", "Sie hat schlimmes erlebt." */
export const somethingWorse: Rule = (s, at) => {
  const { text } = s.tokens[at]
  if (s.old || !/^\p{Ll}+es$/u.test(text) || !is(s, at, DECLINED) || is(s, at, ADVERB | BARE | ARTICLE | POSSESSIVE | FINITE | INFINITIVE) || /^(?:ander|weiter|solch|einig|viel|manch|letzter|einzig|eigen|dies|jen|beid|jed|welch|kein|ein|mein|dein|sein|ihr|unser)e?r?es$/.test(text)) return null
  const worse = /eres$/.test(text) && (s.low[at + 1] === 'als' || ends(s, at)) && (s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^(?:geben|haben)$/) || oneOf(s, at - 1, 'schon noch weit') && hasVerbOf(s, s.from[at], at, /^geben$/))
  const lived = at + 2 === s.to[at] && oneOf(s, at + 1, 'erlebt gehört getan geleistet vor erwartet') && s.finite[at - 1] === SURE && hasLemma(s.tokens[at - 1], /^haben$/)
  // "Von den Zimmern gab es schöneres": what it is one of stands in front.
  return worse || lived ? mark(at, at, [text.charAt(0).toUpperCase() + text.slice(1)], 'Hier ist das Adjektiv ein Nomen und wird großgeschrieben.') : null
}

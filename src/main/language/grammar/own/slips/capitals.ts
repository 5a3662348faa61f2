import { mark, type Rule } from '../marks'
import { knows } from '../readings'
import { spelledLike } from '../texts'
import {
  ARTICLE, DECLINED, NAME, NOUN, POSSESSIVE, PRONOUN, SURE, ends, half, hasLemma, hasVerbOf, is, large, oneOf, small, textAt, written, type Sentence,
} from '../sentence'

// Capitals that one word beside tells: "Er liest Abends.", "seit Gestern", "auf deutsch".

/** Whether a word stands amid its sentence, and not at the head of speech or a line. */
const amid = (s: Sentence, at: number): boolean => at > 1 && (/^\p{L}/u.test(textAt(s, at - 1)) || textAt(s, at - 1) === ',') && !/\n/.test(s.text.slice(s.tokens[at - 1].at, s.tokens[at].at))

/** "Er liest Abends.", but "eines Abends", "der Abschluss des Abends" */
export const inTheEvening: Rule = (s, at) => {
  if (!written(s, at, 'Abends Morgens Mittags Nachts Vormittags Nachmittags Montags Dienstags Mittwochs Donnerstags Freitags Samstags Sonntags') || !amid(s, at)) return null
  if (oneOf(s, at - 1, 'des eines jenes dieses jedes manches') || is(s, at - 1, DECLINED | POSSESSIVE | ARTICLE | PRONOUN) && !oneOf(s, at - 1, 'er sie es ich wir du man') || large(s, at + 1) && !oneOf(s, at + 1, 'er ihn sie ihr')) return null
  return mark(at, at, [s.low[at]], 'Wann etwas immer wieder geschieht, schreibt man hier klein.')
}

/** "seit Gestern", "Für Heute war nichts geplant.", but "zwischen Gestern und Heute" */
export const sinceYesterday: Rule = (s, at) => {
  const days = written(s, at, 'Heute Gestern Vorgestern Übermorgen') ? 'seit bis für von ab' : textAt(s, at) === 'Morgen' ? 'für' : ''
  if (!days || !oneOf(s, at - 1, days) || s.old) return null
  // "das Leben von Heute"
  const noun = s.low[at - 1] === 'von' && s.low[at + 1] !== 'an' && s.low[at + 1] !== 'auf'
  return noun || oneOf(s, at + 1, 'und oder') || oneOf(s, at - 2, 'und oder') ? null : mark(at, at, [s.low[at]], 'Der Tag wird hier kleingeschrieben.')
}

/** "Auf deutsch klingt es trauriger.", "Sie lernt spanisch." */
export const inGerman: Rule = (s, at) => {
  if (s.old || !small(s, at) || !oneOf(s, at, 'deutsch englisch französisch italienisch spanisch russisch türkisch polnisch griechisch lateinisch arabisch chinesisch japanisch holländisch schwedisch dänisch tschechisch ungarisch portugiesisch')) return null
  const said = s.low[at - 1] === 'auf' || s.low[at - 1] === 'gut' && s.low[at - 2] === 'auf'
  const learnt = ends(s, at) && hasVerbOf(s, ...half(s, at), /^lernen$/, SURE)
  return (said || learnt) && !/^[-–/]$/.test(textAt(s, at + 1)) ? mark(at, at, [spelledLike('A', s.low[at])], 'Die Sprache ist hier ein Nomen und wird großgeschrieben.') : null
}

/** "Er ging nach hause.", "Sag mir bescheid." */
export const atHome: Rule = (s, at) => {
  const home = s.low[at] === 'hause' && oneOf(s, at - 1, 'zu nach von') && !s.old
  // "zum teil", "zu ende"
  const partly = !s.old && (s.low[at] === 'teil' && s.low[at - 1] === 'zum' || s.low[at] === 'ende' && oneOf(s, at - 1, 'zu am'))
  const told = s.low[at] === 'bescheid' && s.tokens.some(word => hasLemma(word, /^(?:geben|sagen|wissen|bekommen|kriegen)$/))
  return small(s, at) && (home || partly || told) ? mark(at, at, [spelledLike('A', s.low[at])], 'Das Nomen wird großgeschrieben.') : null
}

/** "wenn die Feigen Reif sind", "Die Suppe ist nicht Heiß." */
export const howItIs: Rule = (s, at, { dict }) => {
  if (!large(s, at)) return null
  const text = textAt(s, at)
  if (!/^\p{Lu}\p{Ll}+$/u.test(text) || !amid(s, at) || is(s, at, NAME) || !knows(dict, s.low[at], /^ADJ:PRD:GRU/) || written(s, at, 'Schuld Recht Unrecht Leid Angst Ernst Deutsch Stolz Fett Gut Wild Weiß Schwarz Grün Rot Blau Gelb Grau Braun')) return null
  const verb = at + 1
  const ended = s.finite[verb] === SURE && ends(s, verb) && hasLemma(s.tokens[verb], /^(?:sein|werden)$/) && [...s.clauses.values()].includes(verb)
  const thing = is(s, at - 1, NOUN) && large(s, at - 1) && is(s, at - 2, ARTICLE | POSSESSIVE)
  const denied = ends(s, at) && (oneOf(s, at - 1, 'nicht sehr') || s.low[at - 1] === 'zu' && s.finite[at - 2] === SURE) && hasVerbOf(s, ...half(s, at), /^(?:sein|werden)$/, SURE) && !is(s, at - 2, ARTICLE)
  return ended && (thing || oneOf(s, at - 1, 'nicht sehr zu so ganz schon noch er sie es ich wir')) || denied ? mark(at, at, [s.low[at]], 'Dieses Adjektiv wird kleingeschrieben.') : null
}

/*
 * Supplies the tests with a tiny German vocabulary and with short ways to build a checker or a
 * cleaned sentence over it. The same lookup gives the readings for laying out a sentence and for
 * the checker's own questions, so both agree on what is a known word.
 */
import { checker, disambiguator, laid, type CheckerParts } from '../../../../src/main/language/grammar'
import { tokens } from '../../../../src/main/language/tokens'
import type { CleaningRule, Laid, PackageRule, Reading, Synthesiser, Unification } from '../../../../src/main/language/types'

/** Words with their readings, each "lemma TAG". */
const WORDS: Record<string, string[]> = {
  ich: ['ich PRO'], er: ['er PRO'], der: ['der ART:NOM:MAS', 'der ART:DAT:FEM'], die: ['der ART:NOM:FEM'], ein: ['ein ART:NOM:MAS', 'ein ART:NOM:NEU'],
  haus: ['Haus SUB:NOM:NEU'], krankenhäuser: ['Krankenhaus SUB:NOM:PLU'], mann: ['Mann SUB:NOM:MAS'], frau: ['Frau SUB:NOM:FEM', 'Frau SUB:DAT:FEM'],
  alte: ['alt ADJ'], kleine: ['klein ADJ'], sah: ['sehen VER:PRÄ', 'säen VER'], kam: ['kommen VER:PRÄ'], weil: ['weil KON'], denn: ['denn KON'],
  ob: ['ob KON'], wi: ['wi X'], wifi: ['Wifi SUB'], montag: ['Montag SUB'], mai: ['Mai SUB'], ',': [', PKT'], '.': ['. PKT'],
}

/**
 * Case is ignored, so Haus and HAUS share their readings; an unknown word gives an empty list.
 */
export const readings = (word: string): Reading[] => (WORDS[word.toLowerCase()] ?? []).map(text => {
  const [lemma, tag] = text.split(' ')
  return { lemma, tag }
})

/** Forms by lemma and tag. */
const FORMS: Record<string, string> = { 'sehen VER:PRÄ': 'sah', 'sehen VER:INF': 'sehen', 'Mann SUB:NOM:PLU': 'Männer', 'Mann SUB:DAT:PLU': 'Männern' }
/**
 * The space after the lemma keeps longer lemmas with the same beginning out. like wraps the
 * pattern so that it must take the whole tag: VER:I.* takes VER:INF but not VER:PRÄ.
 */
export const synth: Synthesiser = {
  forms: (lemma, tag) => FORMS[`${lemma} ${tag}`] ? [FORMS[`${lemma} ${tag}`]] : [],
  all: lemma => Object.entries(FORMS).filter(([key]) => key.startsWith(`${lemma} `)).map(([key, form]) => ({ tag: key.slice(lemma.length + 1), form })),
  like: (lemma, pattern) => synth.all(lemma).filter(({ tag }) => new RegExp(`^(?:${pattern})$`).test(tag)).map(({ form }) => form),
}

export const lay = (text: string): Laid => laid(tokens(text, 'de-DE'), readings)
/**
 * more is spread last, so a test can replace a part, for example set synth to null.
 */
export const made = (rules: PackageRule[], more: Partial<CheckerParts> = {}) => checker({ rules, tag: readings, synth, lang: 'de-DE', ...more })
/** The readings of each word once the rules have gone over them, as "lemma TAG". */
export function cleaned(text: string, rules: CleaningRule[], unification?: Unification): string[][] {
  // The first token is the sentence start and is cut off, so index 0 is the first word.
  return disambiguator({ rules, unification }).apply(lay(text)).slice(1).map(({ readings }) => readings.map(({ lemma, tag }) => `${lemma} ${tag}`))
}

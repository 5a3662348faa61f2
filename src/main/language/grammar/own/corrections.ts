import type { LaidToken, Reading, Synthesiser } from '../../types'
import { shipped } from './shipped'

// A phrase that does not agree, rewritten so that it does: in every number, gender and case it could have been meant in,
// of which only those are offered that change the fewest words.

const CASES = ['NOM', 'AKK', 'DAT', 'GEN']
/** Shortened forms that are right but that nobody should be offered. */
const DET_SKIP = new Set(['unsren', 'unsrem', 'unsres', 'unsre', 'unsern', 'unserm', 'unsrer'])
const SLOTS = 'NOM/AKK/DAT/GEN:SIN/PLU:MAS/FEM/NEU'

export interface Phrase { det: LaidToken; adjs: LaidToken[]; noun: LaidToken }
export interface Around {
  /** The preposition that holds the article in itself, as "ins". */
  contraction?: string
  /** The word in front of the determiner, which may govern a case. */
  before?: string
  /** What stands between determiner and adjective and stays there. */
  skipped?: string
  /** The case that is meant, where the sentence tells. */
  meant?: string
}
type Candidate = { words: string[]; edits: number; text: string; meant: boolean }

/** A template with its case, number and gender filled in. */
export const fill = (template: string, num: string, gen: string, casus: string): string =>
  template.replace('NOM/AKK/DAT/GEN', casus).replace('SIN/PLU', num).replace('MAS/FEM/NEU', gen)

/** Every combination that takes one element of each list, the first varying slowest. */
export const cross = <T>(lists: T[][]): T[][] =>
  lists.reduce<T[][]>((rows, list) => rows.flatMap(row => list.map(element => [...row, element])), [[]])

const unique = <T>(list: T[]): T[] => [...new Set(list)]

/** The corrections of a phrase, the nearest first; none where the language cannot build any. */
export function suggest(synth: Synthesiser | null, phrase: Phrase, { contraction, before, skipped, meant }: Around = {}): string[] {
  if (!synth) return []
  const forms = remembered(synth)
  const written = [phrase.det, ...phrase.adjs, phrase.noun].map(word => word.text)
  const candidates = new Map<string, Candidate>()
  let fewest = Infinity

  for (const num of ['SIN', 'PLU']) for (const gen of ['MAS', 'FEM', 'NEU', 'NOG']) for (const casus of casesOf(contraction, before)) {
    const nouns = nounForms(forms, phrase.noun, num, gen, casus)
    if (!nouns.length) continue
    const own = gen === 'NOG' ? 'MAS' : gen
    for (const reading of alike(phrase.det.readings)) {
      const dets = detForms(forms, phrase.det, reading, num, own, casus)
      if (!dets.length) continue
      for (const words of cross([dets, ...phrase.adjs.map(adj => adjForms(forms, adj, reading, num, own, casus)), nouns])) {
        const edits = words.filter((word, at) => word !== written[at]).length
        if (!edits || edits > fewest) continue
        fewest = edits
        const text = [words[0], ...skipped ? [skipped] : [], ...words.slice(1)].join(' ')
        const key = `${edits} ${text}`
        const held = candidates.get(key)
        if (held) held.meant ||= casus === meant
        else candidates.set(key, { words, edits, text, meant: casus === meant })
      }
    }
  }

  const phraseText = written.join(' ')
  const nearest = [...candidates.values()]
    .filter(candidate => candidate.edits === fewest)
    .map(candidate => ({ ...candidate, chars: distance(candidate.text, phraseText), kept: (candidate.words[0] === written[0] ? /es$/i.test(written[0]) ? 2 : 1 : 0) + Number(candidate.words.at(-1) === written.at(-1)) }))
    // An ending of an adjective is mistaken more often than an article, and a genitive is meant as one.
    .sort((a, b) => Number(b.meant) - Number(a.meant) || a.chars - b.chars || b.kept - a.kept)
  return unique(nearest.flatMap(candidate => rejoin(candidate.text, contraction) ?? []))
}

/** The cases a preposition governs, or all of them. */
function casesOf(contraction: string | undefined, before: string | undefined): string[] {
  const preposition = contraction === 'zur' ? 'zu' : contraction?.slice(0, -1) ?? before?.toLowerCase() ?? ''
  const { cases } = shipped()
  if (before?.toLowerCase() === 'in') return ['AKK', 'DAT']
  const governed = Object.hasOwn(cases, preposition) ? cases[preposition] : []
  return governed.length ? CASES.filter(casus => governed.includes(casus)) : CASES
}

/** Readings that differ only in what the corrections vary anyway give the same forms. */
function alike(readings: Reading[]): Reading[] {
  const seen = new Map<string, Reading>()
  for (const reading of readings) {
    const kind = `${reading.lemma} ${reading.tag?.split(':').filter(part => !/^(?:NOM|AKK|DAT|GEN|SIN|PLU|MAS|FEM|NEU|ALG)$/.test(part)).join(':')}`
    if (!seen.has(kind)) seen.set(kind, reading)
  }
  return [...seen.values()]
}

/** One phrase asks for the same few forms under many of its readings. */
function remembered(synth: Synthesiser): Pick<Synthesiser, 'forms'> {
  const known = new Map<string, string[]>()
  return {
    forms(lemma, tag) {
      const key = `${lemma}|${tag}`
      let forms = known.get(key)
      if (!forms) known.set(key, forms = synth.forms(lemma, tag))
      return forms
    },
  }
}

type Forms = Pick<Synthesiser, 'forms'>

function detForms(synth: Forms, det: LaidToken, { lemma, tag }: Reading, num: string, gen: string, casus: string): string[] {
  if (!tag || lemma === null) return []
  const first = det.text.charAt(0)
  return unique(detTemplates(det.text, tag).flatMap(template => synth.forms(lemma, fill(template, num, gen, casus))))
    .filter(form => form.toLowerCase().startsWith(first.toLowerCase()) && !DET_SKIP.has(form.toLowerCase()))
    .map(form => /\p{Lu}/u.test(first) ? form.charAt(0).toUpperCase() + form.slice(1) : form)
}

function detTemplates(text: string, tag: string): string[] {
  if (/^[Dd](?:as|er|ie|em|es)selben?$/.test(text)) return [`PRO:DEM:${SLOTS}`]
  if (/^[Ww]elche[nmsr]?$/.test(text)) return [`PRO:RIN:${SLOTS}:B/S`]
  if (tag.includes('ART:')) return [`ART:${tag.includes(':DEF:') ? 'DEF' : 'IND'}:${SLOTS}`]
  const kind = ['POS', 'DEM', 'IND'].find(kind => tag.includes(`PRO:${kind}:`))
  return kind ? [`PRO:${kind}:${SLOTS}:BEG`, `PRO:${kind}:${SLOTS}:B/S`] : []
}

/** Behind "dieser", "jeder" and their like an adjective ends as behind "der". */
const definite = ({ lemma, tag }: Reading): boolean =>
  !!tag && (tag.includes(':DEF:') || /^PRO:(?:DEM|RIN)/.test(tag) || /^(?:jed|jeglich|manch)$/.test(lemma ?? ''))

function adjForms(synth: Forms, adj: LaidToken, det: Reading, num: string, gen: string, casus: string): string[] {
  if (!det.tag) return []
  const forms = new Set<string>()
  for (const { lemma, tag } of alike(adj.readings)) {
    if (!tag || !lemma || (adj.text === 'meisten' && num === 'SIN')) continue
    if (tag.startsWith('ADV:')) { forms.add(adj.text); continue }
    const head = /^PA[12]/.exec(tag)?.[0]
    const degree = tag.includes(':KOM:') ? 'KOM' : tag.includes(':SUP:') ? 'SUP' : 'GRU'
    const template = `${head ?? 'ADJ'}:${SLOTS}:${degree}:${definite(det) ? 'DEF' : 'IND'}${head ? ':VER' : ''}`
    for (const form of synth.forms(lemma, fill(template, num, gen, casus))) forms.add(form)
  }
  return [...forms]
}

function nounForms(synth: Forms, noun: LaidToken, num: string, gen: string, casus: string): string[] {
  const joint = noun.text.lastIndexOf('-') + 1
  const forms = alike(noun.readings).flatMap(({ lemma }) => lemma === null ? [] : [`SUB:${SLOTS}`, `SUB:${SLOTS}:INF`].flatMap(template => {
    const tag = fill(template, num, gen, casus)
    const whole = synth.forms(lemma, tag)
    if (whole.length || !joint) return whole
    return synth.forms(lemma.slice(lemma.lastIndexOf('-') + 1), tag).map(form => noun.text.slice(0, joint) + form)
  }))
  // "der Fremde", "ein Fremder": such a noun keeps its form, and the words in front fit themselves to it.
  if (noun.readings.some(({ tag }) => tag?.startsWith(`SUB:ADJ:${casus}:${num}:${gen}:`) && !tag.endsWith('SOL'))) forms.push(noun.text)
  // Of two spellings only the one of today is offered.
  const old = new Set(forms.filter(form => form.includes('ss')).map(form => form.replaceAll('ss', 'ß')))
  return unique(forms).filter(form => !old.has(form))
}

const JOINED: Record<string, Record<string, string>> = {
  zur: { der: 'zur', dem: 'zum', den: 'zu' },
  ins: { das: 'ins', dem: 'im', den: 'in den', die: 'in die' },
  ans: { das: 'ans', dem: 'am', den: 'an den', die: 'an die' },
}

/** The phrase with its article joined to the preposition again; null where the two make no sense together. */
export function rejoin(text: string, contraction?: string): string | null {
  if (!contraction) return text
  const [article, ...rest] = text.split(' ')
  const preposition = contraction.slice(0, -1)
  const joined = JOINED[contraction] ?? { das: contraction, dem: `${preposition} dem`, den: `${preposition} den`, die: `${preposition} die` }
  return Object.hasOwn(joined, article) ? [joined[article], ...rest].join(' ') : null
}

/** How many characters have to be put in, taken out or changed to make one text of the other. */
export function distance(from: string, to: string): number {
  let row = Array.from({ length: to.length + 1 }, (_, at) => at)
  for (let line = 1; line <= from.length; line++) {
    const next = [line]
    for (let at = 1; at <= to.length; at++) {
      next.push(Math.min(row[at] + 1, next[at - 1] + 1, row[at - 1] + (from[line - 1] === to[at - 1] ? 0 : 1)))
    }
    row = next
  }
  return row[to.length]
}

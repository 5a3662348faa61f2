/*
 * Narrows the tags a word can have to those it nearly always has, so that "go" is no longer taken
 * for a noun. The word, in small letters, is tried against fixed lists, the first match yields a
 * pattern, and the tags are filtered by it. A word that matches nothing keeps its tags, and so
 * does one that the filter would leave with none.
 */
import { set } from './words'

// A dictionary lists what a word can be at all: "go" is a noun too. These are the words that are nearly always verbs.

const PLAIN = set(`
  affect be bother bring build burn buy cancel carry choose climb come die do eat explain feel fill find finish forget gather
  get give go grab hang hear hire initiate insert invite join keep know learn leave let lose make marry meet melt mention
  multiply pass pay pick preserve produce refuse remember remove sail say see seek sell send serve sing sit speak steal suck
  swim take teach tell think throw tie trim try understand wait wan want wear write cry die fly forgive lend lie listen borrow`)
const PAST = set(`
  ate became began broke came did drank drew drove fell flew forgot froze gave grew hid knew rang rode rose sang sank saw
  shook shrank spoke sprang stank stole strode swam swore threw took tore went woke wore wrote chose blew bit rode awoke`)
const DOING = set(`
  accepting asking becoming bringing buying calling causing coming considering demanding doing eating entering facing flying
  following getting giving going happening helping holding inviting joining keeping knowing laughing leaving letting living
  looking losing making opening participating paying picking playing putting raising remaining returning saying seeing seeking
  selling sending showing sitting sleeping speaking staying stealing talking taking telling thinking trying using visiting
  waiting walking wanting watching wearing wondering working writing raining snowing learning studying driving running singing
  crying swimming reading`)

/** The tags of a word without those it hardly ever has. */
export function usual(low: string, tags: string[]): string[] {
  const kept = keptOf(low, tags)
  // "go" with NN, VB and VBP keeps VB and VBP, in the order they came.
  const left = kept ? tags.filter(tag => kept.test(tag)) : tags
  return left.length ? left : tags
}

function keptOf(low: string, tags: string[]): RegExp | null {
  if (low === 'feed') return /^VBP?$/
  // Drops the plain verb "to found" and the cloth "felt".
  if (/^(?:found|felt|bought|brought|thought)$/.test(low)) return /^VB[DN]$/
  // VBD and VBN stay as well, since "let" is also its own past and "come" its own participle.
  if (PLAIN.has(low)) return /^VB[PDN]?$/
  if (PAST.has(low)) return /^VBD$/
  if (DOING.has(low)) return /^VBG$/
  // The pattern only forbids: "tired" with JJ, VBD and VBN keeps the last two, while "bed", which
  // has no VBD, is left alone.
  return low.endsWith('ed') && tags.includes('VBD') ? /^(?!JJ|NN)/ : null
}

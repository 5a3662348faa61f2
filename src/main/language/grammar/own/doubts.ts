import type { Sentence } from './sentence'
import { GOVERNS, NAME, NOUN, SURE, UNKNOWN, among, hasLemma, is } from './sentence'

// What else the words can mean. A rule asks here before it speaks: where another reading holds, it keeps silent.

/** Stand for a noun as often as in front of one: "So eine habe ich", "Meine liegt im Auto". */
const ALONE = /^(?:k?eine[mnrs]?|(?:mein|dein|sein|ihr|unser|eur)e[mnrs]?|diese[mnrs]?|jene[mnrs]?|jede[mnrs]?|welche[mnrs]?|manche[mnrs]?)$/

/** Whether another word of the stretch between two marks is surely its finite verb. */
export const otherVerb = (s: Sentence, at: number): boolean => s.finite.slice(s.from[at], s.to[at]).some((one, no) => one === SURE && s.from[at] + no !== at)

/** "So eine habe ich gesucht": whether the determiner at a place stands alone, as the word behind it is all there is of a verb. */
export const standsAlone = (s: Sentence, at: number): boolean => ALONE.test(s.low[at]) && !otherVerb(s, at + 1)

/** "ein neues bauen lassen", "Ein anderes haben wir nicht": whether the infinitive at a place is a verb of its clause. */
export function doneHere(s: Sentence, at: number): boolean {
  const others = s.tokens.slice(s.from[at], s.to[at]).filter((_, no) => s.finite[s.from[at] + no] === SURE && s.from[at] + no !== at)
  return !others.length || others.some(word => hasLemma(word, GOVERNS) && !hasLemma(word, /^(?:hören|haben|machen|finden|brauchen)$/))
}

/** "ein Streit, den sie hätte gewinnen müssen": whether anything in front of a comma is what "den" can stand for. */
export const standsForHim = (s: Sentence, at: number): boolean => s.tokens.slice(1, at - 1).some(({ text, readings }, no) =>
  /^(?:einen|keinen|jeden|den|diesen|ihn|jemanden|niemanden)$/i.test(text) || /^\p{Lu}/u.test(text) && (no > 0 && is(s, no + 1, NAME | UNKNOWN) || is(s, no + 1, NOUN) && readings.some(({ tag }) => /^SUB:.*:SIN:MAS/.test(tag ?? ''))))

/** What heads a clause whose verb stands at its end. */
const HEAD = among(`
  dass daß weil obwohl ob wenn nachdem bevor ehe falls sobald solange sodass damit indem während als wie wo wer was wen wem
  warum wann woher wohin der die das den dem deren dessen denen welche[mnrs]? bis da seit`)

/** "der sich in die Ecke drückte und die Augen schloss": whether a clause in front of a place may go on there, with its own subject. */
export const mayGoOn = (s: Sentence, at: number): boolean => s.low.some((word, place) =>
  place > 0 && place < at && HEAD.test(word) && (place > 1 ? s.tokens[place - 1].text === ',' || s.tokens[place - 2].text === ',' : !/^d(?:er|ie|as|e[mn])$/.test(word)))

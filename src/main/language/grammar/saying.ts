import type { Hits, Laid, LaidToken, Part, Synthesiser } from '../types'
import { expr } from './expressions'

type Made = Exclude<Part, string>

/** The text that the parts of a message or suggestion make of a match. */
export function say(parts: Part[], sentence: Laid, hits: Hits, synth: Synthesiser | null): string {
  return parts.map(part => typeof part === 'string'
    ? part.replace(/\\(\d+)/g, (_, no) => built({ no: Number(no) }, sentence, hits, synth))
    : built(part, sentence, hits, synth)).join('')
}

function built(part: Made, sentence: Laid, hits: Hits, synth: Synthesiser | null): string {
  const token = sentence[hits[part.no - 1]?.[0]]
  if (!token) return ''
  let text = token.text
  if (part.find !== undefined) {
    const found = expr(part.find, true, false).exec(text)
    if (found) text = text.slice(0, found.index) + filled(part.put!, found) + text.slice(found.index + found[0].length)
  }
  if (part.pos !== undefined && synth) text = grown(token, part, synth)[0] ?? text
  return cased(text, part.caseTo, token.text)
}

/** The forms of a token's lemmas under the tag a part names, each once. */
function grown({ readings }: LaidToken, { pos = '', posRe, posReplace }: Made, synth: Synthesiser): string[] {
  const forms = readings.flatMap(({ lemma, tag }) => {
    if (!lemma) return []
    if (posReplace !== undefined) {
      const found = tag === null ? null : expr(pos, true).exec(tag)
      return found ? synth.forms(lemma, filled(posReplace, found)) : []
    }
    return posRe ? synth.like(lemma, pos) : synth.forms(lemma, pos)
  })
  return [...new Set(forms)]
}

/** A text in which `$` and a digit stand for a group of a match. */
const filled = (text: string, found: RegExpExecArray): string => text.replace(/\$(\d)/g, (_, no) => found[Number(no)] ?? '')

/** A text in the case asked for; "preserve" takes that of the word it stands for. */
function cased(text: string, how: string | undefined, from: string): string {
  if (how === 'startupper') return upper(text)
  if (how === 'startlower') return text.slice(0, 1).toLowerCase() + text.slice(1)
  if (how === 'allupper') return text.toUpperCase()
  if (how === 'alllower') return text.toLowerCase()
  if (how !== 'preserve') return text
  if (from === from.toUpperCase() && from !== from.toLowerCase()) return text.toUpperCase()
  return from[0] === from[0]?.toUpperCase() ? upper(text) : text
}

export const upper = (text: string): string => text.slice(0, 1).toUpperCase() + text.slice(1)

import type { LaidToken, Synthesiser } from '../../../types'
import { spelledLike } from '../texts'

/** The present first: "sagt" can be told in several. */
const TIMES = [/^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):PRÄ/, /^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):PRT/, /^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):KJ/]

/** The verb in another person, in the time it was written in. */
export function inflected(verb: LaidToken, wanted: string, synth: Synthesiser | null): string[] {
  if (!synth) return []
  // "weiß" is a form of "weißen" too, which nobody means.
  const common = verb.readings.some(({ lemma }) => /^(?:wissen|fallen|scheinen)$/.test(lemma ?? ''))
  const meant = common ? verb.readings.filter(({ lemma }) => !/^(?:weißen|fällen|schienen)$/.test(lemma ?? '')) : verb.readings
  const inTime = (time: RegExp): string[] => meant.flatMap(({ lemma, tag }) =>
    time.test(tag ?? '') ? wanted.split('|').flatMap(person => synth.forms(lemma!, tag!.replace(/[123]:(?:SIN|PLU)/, person))) : [])
  // "Geh", "gegangen"
  const timeless = (): string[] => verb.readings.flatMap(({ lemma, tag }) => tag?.startsWith('VER') ? synth.forms(lemma!, `VER:${wanted}:PRÄ:NON`) : [])
  const forms = [...new Set(TIMES.map(inTime).find(found => found.length) ?? timeless())]
  return forms.filter(form => form !== 'ward' || forms.length === 1).map(form => spelledLike(verb.text, form))
}

import { mark, type Rule } from '../marks'
import { ARTICLE, BARE, DECLINED, NAME, NUMBER, POSSESSIVE, PREPOSITION, PRONOUN, SURE, ends, half, hasLemma, is, oneOf, someOf, textAt, type Sentence } from '../sentence'

// "Wir gehen morgen Arzt": the small words are missing that lead to a place.

/** Where people go, and what it takes to say so. */
const WAYS: Record<string, string> = {
  ...to('zum', 'Arzt Zahnarzt Doktor Bäcker Metzger Friseur Frisör Supermarkt Bahnhof Markt Strand Flughafen Spielplatz Sportplatz Training Nachbarn Fenster Telefon Auto'),
  ...to('zur', 'Schule Arbeit Bank Post Apotheke Bäckerei Tankstelle Polizei Uni Ärztin Oma Tür Kasse'),
  ...to('ins', 'Kino Schwimmbad Theater Museum Krankenhaus Büro Bett Restaurant Café Dorf Stadion'),
  ...to('in den', 'Zoo Park Wald Keller Garten Kindergarten Urlaub'),
  ...to('in die', 'Stadt Küche Kirche Bibliothek Disco Berge'),
}
function to(way: string, nouns: string): Record<string, string> {
  return Object.fromEntries(nouns.split(' ').map(noun => [noun, way]))
}
const GOES = /^(?:gehen|fahren|laufen|rennen)$/
/** "Ich muss noch Supermarkt.", but "Ich muss Urlaub nehmen", "Er will Arbeit." */
const MUST = /^müssen$/

/** What stands between the verb and the place: "heute", "morgen früh", "noch", "schnell". */
const WHEN = 'ich du er sie es wir ihr man morgen heute gestern früh nachher später jetzt gleich noch mal schnell dann oft immer wieder danach abends nachmittags zusammen gemeinsam am und nicht nie doch auch'

/** Whether nothing but the one who goes and small words of time stand in front of a place. */
function onlyGoes(s: Sentence, verb: number, at: number): boolean {
  for (let place = verb + 1; place < at; place++) if (!oneOf(s, place, WHEN)) return false
  return oneOf(s, verb - 1, 'ich du er sie wir ihr') || oneOf(s, verb + 1, 'ich du er sie wir ihr') || is(s, verb - 1, NAME) || /^\p{Lu}/u.test(textAt(s, verb - 1))
}

/** "Wir gehen morgen früh Arzt." */
export const wayMissing: Rule = (s, at) => {
  const word = textAt(s, at)
  // "Wir wollten noch Supermarkt gehen."
  const wants = oneOf(s, at + 1, 'gehen fahren laufen') && ends(s, at + 1)
  if (!Object.hasOwn(WAYS, word) || !wants && !ends(s, at) || is(s, at - 1, PREPOSITION | ARTICLE | POSSESSIVE | DECLINED | PRONOUN | NUMBER | BARE) && !oneOf(s, at - 1, WHEN)) return null
  const [from, to] = half(s, at)
  const verb = s.finite.indexOf(SURE, from)
  if (verb < from || verb >= to || !(wants ? hasLemma(s.tokens[verb], /^(?:wollen|müssen|können|sollen|dürfen)$/) : hasLemma(s.tokens[verb], GOES)) && !(hasLemma(s.tokens[verb], MUST) && !/^(?:Arbeit|Urlaub|Bett|Training|Schule)$/.test(word)) || !onlyGoes(s, verb, at) || someOf(s, from, to, 'zum zur ins in nach')) return null
  return mark(at, at, [`${WAYS[word]} ${word}`], `Hier fehlt, wohin es geht: „${WAYS[word]} ${word}“.`)
}

/** "Er ging zu Arzt.", "Wir gehen nach Schule." */
export const wayWithoutArticle: Rule = (s, at) => {
  const noun = textAt(s, at + 1)
  const way = Object.hasOwn(WAYS, noun) ? WAYS[noun] : undefined
  if (!way || !oneOf(s, at, 'zu nach') || !ends(s, at + 1) || s.low[at] === 'zu' && !way.startsWith('zu') || noun === 'Bett') return null
  return s.tokens.slice(...half(s, at)).some(word => hasLemma(word, GOES)) ? mark(at, at, [way], `Hier steht „${way}“.`) : null
}

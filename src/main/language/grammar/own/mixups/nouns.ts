import { subjectIn, phrase } from '../phrases'
import { LIVING } from '../meanings'
import {
  ADVERB, ARTICLE, DECLINED, FINITE, MAYBE, NAME, NOUN, NUMBER, POSSESSIVE, PREPOSITION, SUBORDINATOR, SURE, UNKNOWN, ends, half, hasLemma, hasVerb, is, large, oneOf, opens, small, wordAt, type Sentence,
} from '../sentence'
import { capitalised } from '../texts'
import { verbBeside, type Tell, type Told } from './tell'

// Nouns and what sounds like them: "Tod" and "tot", "Mann" and "man", "Mal" and "mal".

const DEAD: Told = ['tot', 'Wer nicht mehr lebt, ist „tot“ mit t.']
const DEATH: Told = ['Tod', 'Das Nomen schreibt man groß und mit d.']
const MAN: Told = ['Mann', 'Hier ist der Mann gemeint: mit großem M und zwei n.']
const ANYONE: Told = ['man', 'Meinst du irgendwen? Das Wort dafür ist „man“.']

/** "im norden" */
const side: Tell = (s, at) => small(s, at) && oneOf(s, at - 1, 'im dem den nach von gen der') ? [capitalised(s.low[at]), 'Himmelsrichtungen sind Nomen.'] : null

/** Whether "ist" or its like stands at a place. */
const isBeing = (s: Sentence, at: number): boolean => s.finite[at] === SURE && hasLemma(s.tokens[at], /^sein$/)

export const NOUNS: Record<string, Tell> = {
  norden: side, süden: side, osten: side, westen: side,

  zeit: (s, at) => small(s, at) && oneOf(s, at - 1, 'keine die viel wenig genug etwas lange kurze meine zur') ? ['Zeit', 'Das Nomen wird großgeschrieben.'] : null,

  tod(s, at) {
    if (!large(s, at)) return is(s, at - 1, ARTICLE | POSSESSIVE | PREPOSITION) || oneOf(s, at - 1, 'zum vom beim im') ? ['Tod', 'Das Nomen schreibt man groß.'] : DEAD
    if (!ends(s, at)) return null
    const first = s.from[at]
    // "Er ist Tod.", "Der Hund ist Tod."
    const who = phrase(s, first)
    const living = who?.det && who.noun === at - 2 && LIVING.test(s.tokens[who.noun].text)
    if (isBeing(s, at - 1) && (living || oneOf(s, at - 2, 'er sie ich du wir'))) return DEAD
    // "Er ist seit Jahren Tod."
    return is(s, at - 1, NOUN | ADVERB) && oneOf(s, first, 'er sie') && isBeing(s, first + 1) ? DEAD : null
  },

  tot(s, at) {
    if (large(s, at)) return is(s, at - 1, ARTICLE | POSSESSIVE) || oneOf(s, at - 1, 'zum vom beim der den dem des sein ihr') ? ['Tod', 'Das Nomen schreibt man mit d.'] : null
    // "auf Leben und tot"
    if (s.low[at - 1] === 'und' && s.low[at - 2] === 'leben') return DEATH
    // "Sein tot kam plötzlich."
    if (oneOf(s, at - 1, 'sein ihr der mein dein unser den dem vom zum') && s.finite[at + 1] === SURE && !hasVerb(s, s.from[at], at) && !ends(s, at + 1)) return DEATH
    // "nach dem tot seiner Frau"
    return oneOf(s, at - 1, 'dem den der vom zum sein ihr') && /^(?:(?:sein|ihr|mein|ein)e[rs]|des|der|von)$/.test(wordAt(s, at + 1)) ? DEATH : null
  },

  man(s, at) {
    const det = wordAt(s, at - 1)
    // "Ein fremder man stand vor der Tür."
    if (oneOf(s, at - 2, 'ein kein mein dein sein unser der dieser') && is(s, at - 1, DECLINED) && /er?$/.test(det) && !s.finite[at - 1] && (s.finite[at + 1] || ends(s, at))) return MAN
    // "Der man lachte.", "Sie sah den man."
    if (det === 'der' && (at === 2 || s.finite[at - 2] === SURE)) return MAN
    if (det === 'den' && s.finite[at - 2] === SURE && !hasVerb(s, at + 1, s.to[at])) return MAN
    if (!oneOf(s, at - 1, 'ein kein mein dein sein ihr unser dieser jener jeder alter junger armer guter alte junge arme fremde dicke große kleine einen keinen meinen ihren alten jungen diesen fremden')) return null
    // "Sie meinen man müsse …": a verb, and only its comma is missing.
    if (at - 1 !== s.from[at] && s.finite[at - 1]) return null
    // "bei ihr kann man …"
    return det === 'ihr' && at > 2 && s.finite[at + 1] ? null : MAN
  },

  mann(s, at) {
    // "Mann sagt, er sei reich."
    if (at === 1 && oneOf(s, 2, 'sagt sagte muss kann soll sollte darf könnte müsste weiß braucht konnte musste durfte')) return ANYONE
    if (!large(s, at) && s.tokens[at].text !== 'mann' || opens(s, at) || ends(s, at)) return null
    if (is(s, at - 1, ARTICLE | POSSESSIVE | DECLINED | PREPOSITION | NUMBER | NAME | UNKNOWN) && !is(s, at - 1, FINITE | SUBORDINATOR)) return null
    // "Mann und Frau", "Mann gegen Mann"
    if (oneOf(s, at + 1, 'und oder für an gegen')) return null
    // "Wenn Mann nicht aufpasst …"
    if (oneOf(s, at - 1, 'wenn weil dass daß ob damit')) return ANYONE
    if (!oneOf(s, at - 1, 'kann muss soll darf sollte könnte müsste wie was wo hat sieht sagt braucht macht weiß dann da will konnte musste durfte hört nennt findet')) return null
    // "Das kann Mann nicht wissen.": nobody else does it.
    const [from, to] = half(s, at)
    return verbBeside(s, at, MAYBE) && !subjectIn(s, s.low[from] === 'das' ? from + 1 : from, at, 'SIN') && !subjectIn(s, at + 1, to, 'SIN') ? ANYONE : null
  },

  // "das erste mal", "jedes mal"
  mal(s, at) {
    if (!small(s, at) || is(s, at + 1, NOUN)) return null
    const counted = oneOf(s, at - 1, 'erste zweite dritte letzte nächste ersten zweiten dritten letzten nächsten einziges einzige vorletzten') && oneOf(s, at - 2, 'das beim zum jedes dieses kein ein fürs für')
    return counted || oneOf(s, at - 1, 'jedes dieses') ? ['Mal', 'Hier ist „Mal“ ein Nomen und wird großgeschrieben.'] : null
  },
}

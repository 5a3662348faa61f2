import type { Finding } from '../../../../common/records'

// The signs between a speech and the words that tell who speaks.

const SAYS = '(?:antwortete|bat|befahl|brüllte|brummte|entgegnete|erklärte|erwiderte|flehte|flüsterte|fragte|gestand|hauchte|jammerte|keuchte|knurrte|lachte|meinte|murmelte|rief|sagte|schimpfte|schluchzte|schrie|seufzte|sprach|stammelte|stöhnte|stotterte|zischte|sagt|fragt|ruft|meint|antwortet|flüstert|murmelt|schreit)'
/** Who speaks: somebody said by a pronoun, by a name or as "der Wirt". */
const WHO = '(?:ich|er|sie|wir|(?:der|die|das|mein|meine|sein|seine|ihre?) \\p{Lu}\\p{Ll}+|\\p{Lu}\\p{Ll}+)'
/** And no more than how: then the words between the marks are a speech, and no title that is spoken of. */
const HOW = '(?= (?:und|dann|da) |(?: (?!nie|nicht|kaum|selten|oft|nur|immer|zu|zum|auf|bei|über)\\p{Ll}+){0,3}[.,:])'
const SPEECH = `(?<=^|[.!?…:–—] ?|[.!?…][»«“"”] )(?:„[^„“”"»«]+[“”]|»[^»«]+«|«[^»«]+»|"[^"]+")`

/** Nobody says so of a title: "»Komm her« rief sie quer über den Hof." */
const LOUD = '(?:brüllte|flüsterte|murmelte|rief|schrie|stammelte|zischte)'
/** "»Komm her« rief sie.", but "»Komm her!« rief sie": without a comma there, as it was written once, many write to this day. */
const BARE = new RegExp(`${SPEECH}(?= ${SAYS} ${WHO}${HOW}| ${LOUD} ${WHO}(?! (?:nie|nicht|kaum)|\\p{L}))`, 'gu')
/** "»Ich komme gleich.«, sagte er." */
const STOPPED = new RegExp(`(?<=[\\p{L}’]{3})\\.([«»“”"]),(?= ${SAYS} ${WHO}(?![\\p{L}]))`, 'gu')

export function speeches(text: string): Finding[] {
  if (!/[«»“”"]/.test(text)) return []
  const open = [...text.matchAll(BARE)].flatMap(({ 0: speech, index }): Finding[] => {
    const last = speech.at(-2)!
    const at = index + speech.length - 1
    const mark = speech.at(-1)!
    const stop = last === '.'
    if (!stop && !/\p{L}/u.test(last) || speech.endsWith(`..${mark}`)) return []
    return [{
      at: stop ? at - 1 : at, length: stop ? 2 : 1, message: 'Zwischen der wörtlichen Rede und dem Satz, der sagt, wer spricht, steht ein Komma.', replacements: [`${mark},`], rule: 'CALVENOR_REDE',
    }]
  })
  const stopped = [...text.matchAll(STOPPED)].map(({ 1: mark, index }): Finding => ({
    at: index, length: 3, message: 'Geht der Satz hinter der wörtlichen Rede weiter, so endet sie ohne Punkt.', replacements: [`${mark},`], rule: 'CALVENOR_REDE',
  }))
  return [...open, ...stopped]
}

// The English pattern rules of the shipped package: what a dictionary or a calendar has to judge. The others ask what a
// word is in its sentence, which no pattern can, and stand in the program (src/main/language/grammar/own/english).

const DETERMINER = 'a|an|the|my|your|his|her|its|our|their|this|that'

export const rules = [
  {
    id: 'DIGIT_IN_WORD',
    filter: true, java: { class: 'EnglishNumberInWordFilter', args: 'word:1' },
    pattern: { tokens: [{ re: '\\p{L}+0+\\p{L}+' }] },
    message: 'There is a digit in this word.',
  },
  {
    id: 'WEEKDAY',
    filter: true, java: { class: 'DateCheckFilter', args: 'weekDay:1 month:3 day:4 year:6' },
    pattern: { tokens: [{ re: '(Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day' }, { text: ',' }, { re: 'January|February|March|April|May|June|July|August|September|October|November|December' }, { re: '\\d{1,2}' }, { text: ',' }, { re: '\\d{4}' }] },
    say: [{ no: 3 }, ' ', { no: 4 }, ', ', { no: 6 }, ', was no ', { no: 1 }, '.'],
  },
]

export const dis = [
  // Behind an article or possessive no word is a finite verb.
  {
    pattern: { tokens: [{ re: DETERMINER, ex: [{ re: 'that|her|this' }] }, { posRe: 'NN.*|JJ.*' }], from: 1 },
    act: 'remove', tag: 'VB|VBP|VBZ',
  },
  // Behind "to" and a verb of its own, "do" and "did" keep their plain form.
  {
    pattern: { tokens: [{ re: 'to|will|would|can|could|shall|should|may|might|must' }, { pos: 'VB', ex: [{ posRe: 'IN|DT|PRP.*|CC' }] }], from: 1 },
    act: 'remove', tag: 'VBP|VBD',
  },
]

export const uni = {
  number: [{ type: 'singular', tags: ['NN', 'VBZ'] }, { type: 'plural', tags: ['NNS', 'VBP'] }],
}

// The English rules of the shipped package, written for it, in the manner of the German ones beside them.

const VOWEL = '[aeiou].*'
/** Words with a vowel in front and a consonant in the ear, and the other way round. */
const LIKE_YOU = '(uni([^n]|n[^aeiou]).*|union.*|use[drs]?|useful.*|useless.*|usual.*|utili.*|utop.*|u|eu.*|ewe.*|one|ones|one-.*|once|unanim.*|ubiquit.*|ukulele.*|uran.*|urin.*|usurp.*)'
const SILENT_H = '(hour|heir|honest|honou?r).*'
const DETERMINER = 'a|an|the|my|your|his|her|its|our|their|this|that'

export const rules = [
  // Words that sound alike.
  {
    id: 'THEIR_THERE',
    pattern: { tokens: [{ text: 'their' }, { re: "is|are|was|were|has|had|will|isn't|aren't" }], to: 1 },
    anti: [{ tokens: [{ text: 'their' }, { text: 'will' }, { re: 'to|and|is|was|,|\\.' }] }],
    message: 'To say that something exists, write “there”.',
    fix: [['there']],
  },
  {
    id: 'THEIR_THERE',
    pattern: { tokens: [{ re: 'there|they' }, { re: "'re", min: 0 }, { text: 'own' }, { posRe: 'NNS?' }], to: 2 },
    anti: [{ tokens: [{ text: 'they' }, { text: 'own' }] }],
    message: 'What belongs to them is “their own”.',
    fix: [['their']],
  },
  {
    id: 'ITS_ITS',
    pattern: { tokens: [{ text: 'it' }, { text: "'s" }, { text: 'own' }], to: 2 },
    message: 'What belongs to it is “its own”, without an apostrophe.',
    fix: [['its']],
  },
  {
    id: 'ITS_ITS',
    pattern: { tokens: [{ text: 'its' }, { re: 'a|an|the|not|been|never|always|because|going|raining|snowing' }], to: 1 },
    anti: [{ tokens: [{ text: 'its' }, { re: 'not|never|always' }, { re: '.+(ed|ing|ly|ble|ful|ous)' }] }],
    message: 'The short form of “it is” has an apostrophe.',
    fix: [["it's"]],
  },
  {
    id: 'COULD_OF',
    pattern: { tokens: [{ re: 'could|would|should|must|might' }, { re: "n't|not", min: 0 }, { text: 'of', ex: [{ re: 'course|necessity|late|the|my|his|her|their', scope: 'next' }] }], from: 2 },
    message: 'This sounds like “of” but is “have”.',
    fix: [['have']],
  },
  {
    id: 'THAN_THEN',
    pattern: { tokens: [{ re: 'rather|better|worse|taller|smaller|bigger|older|younger|faster|stronger|greater|easier|harder' }, { text: 'then', ex: [{ re: "[,.;:!?]|he|she|it|they|we|and|'", scope: 'next' }] }], from: 1 },
    message: 'A comparison takes “than”.',
    fix: [['than']],
  },
  {
    id: 'YOUR_YOURE',
    pattern: { tokens: [{ text: 'your' }, { re: 'welcome|not|kidding|joking|wrong|too' }, { re: '[.,!?]|to|a|the|about|right' }], to: 1 },
    message: 'The short form of “you are” has an apostrophe.',
    fix: [["you're"]],
  },
  {
    id: 'YOUR_YOURE',
    pattern: { tokens: [{ text: 'your' }, { text: 'going' }, { text: 'to' }, { re: '\\p{Ll}+', cs: true, pos: 'VB' }], to: 1 },
    message: 'The short form of “you are” has an apostrophe.',
    fix: [["you're"]],
  },
  {
    id: 'WHOSE_WHOS',
    pattern: { tokens: [{ text: 'who' }, { text: "'s" }, { re: 'house|name|car|book|fault|idea|turn|voice|hand|face|eyes|father|mother' }], to: 2 },
    message: 'To ask who something belongs to, write “whose”.',
    fix: [['whose']],
  },
  {
    id: 'TOO_MUCH',
    pattern: { tokens: [{ re: 'is|are|was|were|am|far|way|been' }, { text: 'to' }, { re: 'much|many|late|old|young|small|big|tired|good|bad|easy|hot|cold', ex: [{ posRe: 'NNS?', scope: 'next' }] }], from: 1, to: 2 },
    message: 'More than enough is “too” with two o’s.',
    fix: [['too']],
  },
  {
    id: 'LOSE_LOOSE',
    pattern: { tokens: [{ re: "to|will|would|can|could|might|may|n't|not|never" }, { text: 'loose' }, { re: 'my|your|his|her|its|our|their|everything|weight|control|faith|hope|sight|touch' }], from: 1, to: 2 },
    message: 'No longer to have something is to “lose” it.',
    fix: [['lose']],
  },

  // The article follows the sound, not the letter.
  {
    id: 'A_AN',
    pattern: { tokens: [{ text: 'a', ex: [{ re: "'|-", scope: 'previous' }] }, { re: VOWEL, posRe: '(NN|JJ.*|RB.*|VBG|VBN)', ex: [{ re: LIKE_YOU }] }], to: 1 },
    // "If A equals B": inside a sentence a capital makes no article.
    anti: [{ tokens: [{ posRe: 'SENT_START', negatePos: true, ex: [{ re: '[^\\p{L}]+' }] }, { re: 'A', cs: true }], from: 1 }],
    message: 'In front of a vowel sound the article is “an”.',
    fix: [['an']],
  },
  {
    id: 'A_AN',
    pattern: { tokens: [{ text: 'a' }, { re: SILENT_H }], to: 1 },
    message: 'The h is silent: the article is “an”.',
    fix: [['an']],
  },
  {
    id: 'A_AN',
    pattern: { tokens: [{ text: 'an' }, { re: '([bcdfgjklmnpqrstvwyz]|h(?!our|eir|onest|onou?r|abitual|istor|otel|ered|umble|erb))\\p{Ll}+', posRe: '(NN|JJ).*' }], to: 1 },
    message: 'In front of a consonant the article is “a”.',
    fix: [['a']],
  },

  // Forms of verbs and nouns. The offer is another form of the same word.
  {
    id: 'DID_PAST',
    pattern: { tokens: [{ re: 'did|does|do' }, { re: "n't|not" }, { posRe: 'VBD', ex: [{ posRe: 'VB|VBP|NN.*|JJ.*|RB|IN|PRP.*|DT' }] }], from: 2 },
    say: ['After “\\1” the verb stands in its plain form.'],
    fix: [[{ no: 3, pos: 'VB' }]],
  },
  {
    id: 'HE_PLAIN',
    pattern: {
      tokens: [
        { re: 'he|she', ex: [{ posRe: 'VB.*|MD|IN|TO|CC', scope: 'previous' }, { re: "that|than|as|and|or|lest|if|,", scope: 'previous' }] },
        { re: 'go|say|know|think|want|look|take|make|get|see|come|walk|live|love|seem', cs: true },
      ],
      from: 1,
    },
    anti: [{ tokens: [{ re: "do|does|did|can|could|will|would|shall|should|may|might|must|let|make|made|see|saw|hear|heard|n't", skip: 3 }, { re: 'he|she' }, { re: '\\p{Ll}+' }] }],
    message: 'With “he” or “she” the verb ends in s.',
    fix: [[{ no: 2, pos: 'VBZ' }]],
  },
  {
    id: 'ONE_OF_THE',
    pattern: { tokens: [{ text: 'one' }, { text: 'of' }, { re: 'the|my|your|his|her|our|their|these|those' }, { posRe: 'JJ.*', min: 0 }, { pos: 'NN', ex: [{ posRe: 'NNS|JJ.*|RB.*|PRP.*|DT|CD|NNP.*' }, { re: 'family|party|sex|circle|company|crew|group|team|staff|lot|class|council|committee|public|clergy|number|set|few|many|most|kind|best|first|last' }, { posRe: 'NN.*|JJ.*', scope: 'next' }, { re: "'.*|-.*", scope: 'next' }] }], from: 4 },
    message: 'One of several: the noun stands in the plural.',
    fix: [[{ no: 5, pos: 'NNS' }]],
    spell: [true],
  },

  // Fixed expressions.
  {
    id: 'INTENTS',
    regex: '\\bfor all (intensive) purposes\\b', mark: 1,
    message: 'The expression is “for all intents and purposes”.',
    fix: [['intents and']],
  },
  {
    id: 'SUPPOSED_TO',
    pattern: { tokens: [{ re: "am|is|are|was|were|'m|'s|'re|be" }, { re: 'not|never|only', min: 0 }, { re: 'suppose' }, { text: 'to' }], from: 2, to: 3 },
    message: 'The expression is “supposed to”.',
    fix: [[{ no: 3, find: '$', put: 'd' }]],
  },
  {
    id: 'NEITHER_OR',
    pattern: { tokens: [{ text: 'neither', skip: 4, ex: [{ re: 'nor|of|[,;:.]', scope: 'next' }] }, { text: 'or' }], from: 1 },
    message: '“Neither” is followed by “nor”.',
    fix: [['nor']],
  },

  // What a dictionary or a calendar has to judge.
  {
    id: 'ONE_WORD',
    filter: true, java: { class: 'EnglishSuppressMisspelledSuggestionsFilter', args: '' },
    pattern: { tokens: [{ re: 'some|any|every|no', ex: [{ posRe: 'CD', scope: 'previous' }] }, { re: 'body|where|thing' }, { posRe: 'VB[DZP]|MD' }], to: 2 },
    message: 'As a pronoun or adverb this is one word.',
    fix: [['\\1\\2']],
  },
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

import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import { firstOf, inTurn, mark, type Rule } from '../marks'
import { BARE, DECLINED, NOUN, is, large, oneOf, opens, small, textAt, type Sentence } from '../sentence'
import { spelledLike } from '../texts'
import { glued } from './glued'
import { behindArticle, behindPreposition, besideVerb, stemInFront } from './nouns'
import { split } from './split'
import { ONE_WORD } from './tell'
import { atClauseEnd, behindZu, belongsInFront, infinitive, modalWithZu, participle, withZu } from './verbs'

// Words written in two that are one, and in one that are two.

/** "das selbe" */
const same: Rule = (s, at) =>
  oneOf(s, at, 'der die das dem den des') && oneOf(s, at + 1, 'selbe selben') && small(s, at + 1) ? mark(at, at + 1, [textAt(s, at) + s.low[at + 1]], ONE_WORD) : null

/** "all zu groß" */
const allToo: Rule = (s, at) =>
  s.low[at] === 'all' && s.low[at + 1] === 'zu' && small(s, at) && is(s, at + 2, BARE | DECLINED) ? mark(at, at + 1, ['allzu'], ONE_WORD) : null

/** "Sie blieb solange im Wasser, bis sie fror." */
const soLong: Rule = (s, at) => {
  const comma = s.to[at]
  if (s.low[at] !== 'solange' || opens(s, at) || s.clauses.has(at) || textAt(s, comma) !== ',' || s.low[comma + 1] !== 'bis') return null
  return mark(at, at, ['so lange'], 'Das schreibt man getrennt: „so lange, bis“.')
}

const WITHOUT_ARTICLE: Record<string, string> = { vom: 'von', im: 'in', am: 'an', beim: 'bei', zum: 'zu', zur: 'zu' }

/** "vom ihrer Kindheit" */
const twoArticles: Rule = (s, at) => {
  const plain = Object.hasOwn(WITHOUT_ARTICLE, s.low[at]) ? WITHOUT_ARTICLE[s.low[at]] : undefined
  if (!plain || !/^(?:mein|dein|sein|ihr|unser|eur)(?:em|er|en)$/.test(s.low[at + 1]) || !small(s, at + 1)) return null
  // "zum seinem Vater gehörenden Haus"
  if (!large(s, at + 2) || !is(s, at + 2, NOUN) || is(s, at + 3, DECLINED)) return null
  return mark(at, at, [spelledLike(textAt(s, at), plain)], `In „${textAt(s, at)}“ steckt schon ein Artikel.`)
}

const inTwo = firstOf(
  withZu,               // "auf zu stehen"
  participle,           // "Er ist zurück gekommen."
  infinitive,           // "Ich würde gern mit kommen."
  atClauseEnd,          // "wenn du zurück kommst"
  modalWithZu,          // "Er wollte nicht zu geben, dass er log."
  behindZu,             // "Sie hat mir zu gehört."
  same,                 // "das selbe"
  split,                // "nach dem er gegessen hatte"
  allToo,               // "all zu groß"
  soLong,               // "Sie blieb solange im Wasser, bis sie fror."
  twoArticles,          // "vom ihrer Kindheit"
  behindPreposition,    // "Im Garten Haus stand ein Tisch."
  besideVerb,           // "Auf dem Dach Boden roch es nach Staub."
  stemInFront,          // "Mein Schreib Tisch"
  behindArticle,        // "Der Küchen Tisch war gedeckt."
)

/** Two words side by side, where neither belongs to others. */
const beside: Rule = (s, at, speaker) => at + 1 < s.to[at] && !belongsInFront(s, at, speaker) ? inTwo(s, at, speaker) : null

export const apart = (s: Sentence, speaker: Speaker): Finding[] => inTurn('CALVENOR_ZUSAMMEN', [glued, beside], s, speaker)

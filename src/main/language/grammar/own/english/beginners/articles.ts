import { sound } from '../nouns/articles'
import { mark, rules, type Rule } from '../reading/marks'
import { COUNTABLE, PHRASES, ROLES, SOLE, WIDE } from '../reading/nouns'
import { ends, has, is, isDeterminer, isFiniteVerb, isNoun, isSmall, isVerb, may, set, tagged, textOf, type Word } from '../reading/words'

// An article too few or too many: "I bought car", "I like the horses".

const GENERAL = set(`
  life nature music health sleep happiness money education society sport sports football tennis internet freedom love
  friendship technology pollution traffic fish meat coffee tea milk wine beer bread rice pasta chocolate paella fruit cheese
  animals horses cars dogs cats children books films movies languages computers games phones vegetables mathematics maths
  english history art science politics shopping couscous pizza sushi summer winter spring autumn`)
const LIKING = set(`
  like likes liked love loves loved adore adores hate hates prefer prefers enjoy enjoys drink drinks eat eats study studies`)
/** What a sentence may begin to speak of in general. */
const SUBJECTS_AT_LARGE = set(`
  life nature music health sleep happiness money education society sport sports freedom love friendship technology pollution
  animals children books computers`)
/** "I like the horses", "we drink the tea with mint" */
const general: Rule = ({ words }, at) => {
  const verb = words[at - 1], the = words[at], noun = words[at + 1], next = words[at + 2]
  if (the.low !== 'the' || !is(noun, GENERAL) || isNoun(next) && next.tag !== 'NNP') return
  if (is(next, 'of that which who in from we i he she they you on')) return
  const subject = is(verb, 'EDGE that because and but think so')
    && is(next, 'is are can has have makes make gives helps becomes should')
    && is(noun, SUBJECTS_AT_LARGE)
  const object = is(verb, LIKING) && isVerb(verb) || verb.low === 'about' && noun.low !== 'money' && ends(next)
  return subject || object ? mark(at, at + 1, noun.text, 'What is meant in general stands without an article.') : null
}

/** Participles that belong to a verb, and to no noun behind them. */
const DONE = set(`
  been had got made done gone bought found visited seen taken eaten lost written read won played worked lived spent left
  become`)
/** Where the adjectives and nouns in front of a noun begin. */
function phrase(words: Word[], at: number): number {
  let from = at
  for (; from > at - 4; from--) {
    const before = words[from - 1], first = words[from]
    if (!isSmall(before) || !before.space) break
    const participle = before.tag === 'VBN' && is(before, DONE)
    const degree = is(before, 'very really quite so') && first.tag === 'JJ'
    if (participle || !tagged(before, 'JJ JJS JJR NN VBN') && !degree) break
  }
  return from
}

const DETERMINED = set('DT PRP$ POS CD WP$ WDT PDT')
const LED = set(`
  other such next last own more less most much little many enough further no any some few several various all both half what
  which whose that high free full great total human public daily 's dear wide upon`)
/** What may be of something without an article: "a kind of book". */
const OF_SOMETHING = set(`
  film book house door letter job chance person town recommendation story disease school university church hospital`)
/** Behind "of" these leave their noun without an article. */
const KINDS = set(`
  kind sort type piece lot lots cup bottle glass form pair bit slice kinds types sorts full number instead matter out hundreds
  thousands amount choice change lack sense use loss class box pieces way pack bag plenty course`)
/** What has a whole, which is known: "the middle of the road". */
const PARTS = set(`
  middle color colour end beginning front centre center top bottom bank side edge rest problem name price member owner outside
  inside history half most all help because out`)
/** What a verb may have without an article: "I need help". */
const UNCOUNTED = set(`
  dinner help work school home time place part college university change experience war body life language pain damage noise
  light sport stress progress traffic training fire fun voice sound fish chicken breakfast business practice contact exercise
  cake pizza salad soup football care notice attention advantage control speed weather glass taste smell paper stone success
  interest shape influence sense`)
/** What a clause may begin with when it means all of it: "Life is short". */
const AT_LARGE = set(`
  life time work school university dinner society technology culture pollution education language man war mother father sister
  brother uncle aunt grandmother grandfather experience fashion pain success sport traffic stress change`)
/** "I bought car", "the colour of sea", "in small village" */
const articleless: Rule = ({ words }, at) => {
  const noun = words[at], next = words[at + 1], after = words[at + 2]
  const countable = is(noun, COUNTABLE)
  if (noun.tag !== 'NN' || !isSmall(noun) || !noun.space || !is(noun, WIDE) && !countable) return
  if (may(noun, 'NNS') || may(noun, 'VBG') && !is(noun, WIDE)) return
  if (isNoun(next) || tagged(next, 'POS CD') || is(next, '- /')) return
  if (next.tag === 'JJ' && !is(next, 'next last') && isNoun(after)) return
  const from = phrase(words, at)
  const before = words[from - 2], edge = words[from - 1], first = words[from]
  if (tagged(edge, DETERMINED) || is(edge, 'my your his her its our their')) return
  if (has(words.slice(from - 1, at), LED) || first.low === 'so') return
  const single = from === at
  if (fixed(words, at, from) || single && mayStandAlone(words, at)) return
  if (edge.tag === 'VBG' && (isDeterminer(before) || before.low === 'her')) return
  const of = is(before, PARTS)
    || (countable || is(noun, 'moon sun earth sea sky city world year week month'))
      && !(single && is(noun, OF_SOMETHING))
      && !is(before, KINDS)
  const preposition = edge.low === 'of' ? of
    : edge.low === 'to' ? !single || !may(noun, 'VB')
    : tagged(edge, 'IN TO RP') && !is(edge, 'that if because when')
  const last = is(edge, "not n't also always only just never") ? before : edge
  const verb = isVerb(last) && !tagged(last, 'VBG VBN')
    || is(edge, 'making having buying writing taking using reading being wearing driving finding without')
  const opening = isFiniteVerb(next)
    && (is(edge, 'EDGE because if when that but so ,') || edge.low === 'and' && is(next, SURE_VERBS) && !isNoun(before))
    && !(edge.low === ',' && after.low === ',')
  if (!preposition && !verb && !opening) return
  if (single && (verb && !countable && is(noun, UNCOUNTED) || opening && is(noun, AT_LARGE))) return
  const a = `${sound(first) ?? 'a'} ${textOf(words, from, at)}`, the = `the ${textOf(words, from, at)}`
  const certain = edge.low === 'of'
    || next.low === 'of' && !is(noun, ROLES)
    || first.tag === 'JJS'
    || is(first, 'same first second third only whole main best')
  const known = single && (is(noun, SOLE) || opening)
  return mark(from, at, certain ? the : known ? [the, a] : [a, the], 'Here an article is missing.')
}
const SURE_VERBS = set('is was has can will could')

/** Expressions without an article: "from house to house", "hand in hand", "good morning", "play piano". */
function fixed(words: Word[], at: number, from: number): boolean {
  const noun = words[at], edge = words[from - 1], first = words[from]
  if (noun.low === words[at + 2].low || noun.low === words[at - 2].low || edge.low === 'or') return true
  if (edge.low === 'and' && !is(words[at + 1], SURE_VERBS)) return true
  if (first.low === 'good' && is(noun, 'morning night evening afternoon')) return true
  return noun.low === 'paper'
    || noun.low === 'school' && first.low !== 'school' && !isVerb(edge)
    || noun.low === 'piano' && /^play/.test(edge.low)
    || noun.low === 'place' && /^t[ao]/.test(edge.low)
}

/** Whether a single noun may stand alone where it stands: "by car", "day and night", "in summer". */
function mayStandAlone(words: Word[], at: number): boolean {
  const edge = words[at - 1], noun = words[at], next = words[at + 1], after = words[at + 2]
  return is(next, 'and or') && isNoun(after)
    || is(noun, 'series winter summer spring autumn half')
    || PHRASES[edge.low]?.has(noun.low)
    || is(edge, 'by as per like than a an every each -')
}

export const BEGINNERS_ARTICLES = rules(
  ['ENGLISH_THE', general],
  ['ENGLISH_ARTICLE', articleless],
)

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
  const [verb, the, noun, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (the.low !== 'the' || !is(noun, GENERAL)) return
  if (isNoun(next) && next.tag !== 'NNP') return
  if (is(next, 'of that which who in from we i he she they you on')) return
  const subject = (is(verb, 'EDGE that because and but think so'))
    && is(next, 'is are can has have makes make gives helps becomes should')
    && is(noun, SUBJECTS_AT_LARGE)
  if (!subject && !(is(verb, LIKING) && isVerb(verb)) && !(verb.low === 'about' && ends(next))) return
  return mark(at, at + 1, noun.text, 'What is meant in general stands without an article.')
}

/** Participles that belong to a verb, and to no noun behind them. */
const DONE = set(`
  been had got made done gone bought found visited seen taken eaten lost written read won played worked lived spent left
  become`)
const isVerbal = (word: Word) => word.tag === 'VBN'
  && is(word, DONE)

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
  const noun = words[at]
  if (noun.tag !== 'NN' || !isSmall(noun) || !noun.space) return
  if (!is(noun, WIDE) && !is(noun, COUNTABLE)) return
  if (may(noun, 'NNS')) return
  if (may(noun, 'VBG') && !is(noun, WIDE)) return
  const after = words[at + 1]
  if (isNoun(after) || after.tag === 'POS' || after.low === '-' || after.tag === 'CD') return
  if (after.low === '/') return
  if (after.tag === 'JJ' && !is(after, 'next last') && isNoun(words[at + 2])) return
  let from = at
  while (from > at - 4
    && isSmall(words[from - 1])
    && words[from - 1].space
    && (tagged(words[from - 1], 'JJ JJS JJR NN VBN') && !isVerbal(words[from - 1])
      || is(words[from - 1], 'very really quite so') && words[from].tag === 'JJ')) from--
  const [edge, before, first] = [words[from - 1], words[from - 2], words[from]]
  if (tagged(edge, DETERMINED) || is(edge, 'my your his her its our their')) return
  if (has(words.slice(from - 1, at), LED) || first.low === 'so') return
  // "from house to house", "day and night", "hand in hand"
  if (noun.low === words[at + 2].low || noun.low === words[at - 2].low || edge.low === 'or') return
  if (first.low === 'good' && is(noun, 'morning night evening afternoon')) return
  if (noun.low === 'school' && first.low !== 'school' && !isVerb(edge)) return
  if (edge.low === 'and' && !is(after, 'is was has can will could')) return
  if (from === at && is(after, 'and or') && isNoun(words[at + 2])) return
  if (is(noun, 'series winter summer spring autumn half') && from === at) return
  if (noun.low === 'paper') return
  if (noun.low === 'piano' && /^play/.test(edge.low)) return
  if (noun.low === 'place' && /^t[ao]/.test(edge.low)) return
  if (from === at && PHRASES[edge.low]?.has(noun.low) || is(edge, 'by as per like than a an every each -') && from === at) return
  if (edge.tag === 'VBG' && isDeterminer(before)) return
  const preposition = tagged(edge, 'IN TO RP') && !is(edge, 'to that if because when of')
    || edge.low === 'to' && (from < at || !may(noun, 'VB'))
    || edge.low === 'of'
      && (is(noun, COUNTABLE) || is(noun, 'moon sun earth sea sky city world year week month'))
      && !(from === at
        && is(noun, OF_SOMETHING))
      && !is(before, KINDS)
    || edge.low === 'of'
      && is(before, PARTS)
  const edged = is(edge, "not n't also always only just never") ? before : edge
  const verb = isVerb(edged) && !tagged(edged, 'VBG VBN')
    || is(edge, 'making having buying writing taking using reading being wearing driving finding without')
  const opening = (is(edge, 'EDGE because if when that but so ,')
    || edge.low === 'and' && is(after, 'is was has can will could') && !isNoun(before))
    && isFiniteVerb(after)
    && !(edge.low === ',' && words[at + 2].low === ',')
  if (!preposition && !verb && !opening) return
  if (from === at && verb && !is(noun, COUNTABLE) && is(noun, UNCOUNTED)) return
  if (opening && from === at && is(noun, AT_LARGE)) return
  const said = textOf(words, from, at)
  const [a, the] = [`${sound(first) ?? 'a'} ${said}`, `the ${said}`]
  return mark(from, at, (after.low === 'of' && !is(noun, ROLES) || edge.low === 'of') || first.tag === 'JJS' || is(first, 'same first second third only whole main best') ? the : is(noun, SOLE) && from === at || opening && from === at ? [the, a] : [a, the],
    'Here an article is missing.')
}

export const BEGINNERS_ARTICLES = rules(
  ['ENGLISH_THE', general],
  ['ENGLISH_ARTICLE', articleless],
)

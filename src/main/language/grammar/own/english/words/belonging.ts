import { mark, rules, type Rule } from '../reading/marks'
import { COUNTED, SOMEONE } from '../reading/nouns'
import { verbless } from '../reading/phrases'
import { ends, is, isEdge, isFiniteVerb, isNoun, isSmall, isVerb, may, opens, set, SUBJECTS, tagged, type Word } from '../reading/words'

// "its", "your", "their" and "whose" belong to a noun; "it's", "you're", "they're" and "who's" hold a verb. What follows
// tells them apart: a noun phrase without an article of its own, or something else.

/** "A man who's face you forgot": a noun that somebody has, and behind it its own clause. */
const whoseNoun: Rule = ({ words }, at) => {
  const [before, who, own] = [words[at - 1], words[at], words[at + 1]]
  if (who.low !== 'who' || !is(own, "'s ’s") || !isNoun(before) && before.low !== ',' && !tagged(before, 'IN TO')) return
  let place = at + 2
  while (words[place].tag === 'JJ' && !is(words[place], 'able sure')) place++
  const [noun, next] = [words[place], words[place + 1]]
  if (!tagged(noun, 'NN NNS')
    && !(may(noun, 'NN NNS') && isVerb(noun) && noun.tag !== 'VBG' && (is(next, SUBJECTS) || next.low === 'you'))) return
  if (!isSmall(noun) || is(noun, 'boss king queen president captain master')) return
  return is(next, SUBJECTS) || is(next, 'you it') || isFiniteVerb(next)
    ? mark(at, at + 1, 'whose', 'What somebody has is “whose”.')
    : null
}

const NEVER = set('DT PDT PRP PRP$ IN WP WRB WDT TO EX MD')
/** Words that are no noun behind a possessive although they can be one elsewhere. */
const NO_NOUN = set(`
  late ok okay welcome right wrong kidding joking dead alive lost true false cool safe mad fine good bad all ready sorry sure
  early alone afraid fair clear hard easy dark cold hot warm great nice strange sad funny possible important impossible busy
  tired angry`)
const MODIFIER = set('JJ JJR JJS VBN VBG CD RB RBR RBS')
/** Where the noun stands that a possessive at `at` can belong to; 0 where there is none. */
function owned(words: Word[], at: number): number {
  if (is(words[at + 1], 'gonna gotta wanna')) return 0
  for (let place = at + 1; place < at + 7; place++) {
    const word = words[place]
    if (is(word, '( {') && place > at + 1) return place
    if (is(word, `" “ ‘ ' ’ , _ * ( { [ -`)) continue
    if ((is(word, 'and or but yet')) && tagged(words[place - 1], MODIFIER) && place > at + 1) continue
    if (is(word, 'today tomorrow yesterday tonight') && place > at + 1 && words[place + 1].low !== "'s") return 0
    if (isNoun(word)
      || tagged(word, 'FW UH')
      || is(word, 'own best worst most utmost very being having doing undoing will young dead first last')
        && !(word.low === 'dead' && ends(words[place + 1]))) return place
    if (word.tag === 'POS') continue
    if (!tagged(word, MODIFIER)) return 0
  }
  return at
}

const SURE = set(`
  a an the not been so too always never also just probably still already gonna here really only almost either nearly`)
/** Whether the words behind a possessive cannot be its noun phrase. */
function bare(words: Word[], at: number): boolean {
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  if (is(next, 'being having will might undead behind beloved elderly betrothed every only other')) return false
  if (is(after, 'being having')) return false
  // "its once proud gates", "its by now familiar smell", "Their all was in that boat"
  if (is(next, 'once by then') || next.low === 'all' && (isVerb(after) && !tagged(after, 'VBN VBG') || ends(after))) return false
  // "Your what?"
  if (ends(next) || !next.space || next.low === '"' || !isSmall(next) || next.low === 'what' && ends(after)) return false
  if (is(next, 'a an the been')) return true
  if (tagged(next, NEVER) && !may(next, 'NN NNS JJ')) return true
  if (is(next, NO_NOUN) && ends(after) && next.low !== 'own') return true
  if (owned(words, at)) return false
  if (next.tag === 'VBG' && (before.low === ',' || words.slice(at + 2).some(isFiniteVerb))) return false
  if (is(next, SURE)) return !(next.low === 'just' && may(after, 'NN'))
  if (isFiniteVerb(after)) return false
  if (next.low === 'right' && is(after, 'to of')) return false
  if (is(next, NO_NOUN) && (ends(after) || tagged(after, 'IN TO PRP DT CC WRB RB'))) return true
  return tagged(next, 'JJ JJR JJS VBG VBN RB') && !(next.tag === 'JJ' && may(next, 'NN') && !ends(after))
}

const its: Rule = ({ words }, at) => {
  const word = words[at]
  if (word.low !== 'its') return
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  const yes = () => mark(at, at, "it's", 'The short form of “it is” or “it has” has an apostrophe.')
  if (isEdge(before)
    && is(next, 'very so too really just quite pretty')
    && may(after, 'JJ')
    && ends(words[at + 3])
    && verbless(words, at)) return yes()
  if (opens(before) && (is(next, 'raining snowing') || bare(words, at))) return yes()
  if (is(next, 'time fun nice cold hot warm dark late early raining snowing true easy hard strange funny sad good great possible impossible important')
    && opens(before)
    && is(after, 'to for that when how we you i he she they outside here in out today because and')) return yes()
  return null
}

/** Prepositions that begin no clause. */
const PREPOSITION = set(`
  of in on with by from to into at under over behind through near inside around across against between beside onto upon
  without within toward towards along above below beyond during for off out outside despite per via regarding`)
const CLAUSE = set(`
  think thinks thought know knows knew hope hopes hoped guess say says said believe believes believed wish wished feel feels
  felt see saw means mean meant suppose bet admit was is are be were seems seem swear pretend sure tell told hear heard
  imagine figure figured assume understand realize realized doubt decided decide like remember remembers remembered forget
  forgets forgot promise promised prove proved notice noticed explain reckon reckons wonder swears swore bets thinking saying
  hoping knowing believing guessing meaning telling pretending wishing insist insists claim claims agree admits argue argues
  add adds figures decides learn learned`)
/** Nouns that stand without an article, so that "it's" can hold them: "it's winter", "it's fun". */
const MASS = set(`
  time fun winter summer spring autumn fall midnight noon night day morning evening dawn dusk dark love money work business
  luck life death water gold silver art music magic war peace history science nonsense news food fire rain snow ice madness
  suicide murder treason proof progress tradition common possible late early christmas easter monday tuesday wednesday
  thursday friday saturday sunday ok okay trouble bullshit crap shit rubbish garbage dinner lunch breakfast tea coffee home
  politics mine yours hers ours theirs part kind sort people bedtime lunchtime dinnertime showtime mother father mum mom dad
  god family human nature truth something nothing anything everything someone nobody somebody everybody everyone one none
  child's women men kids children two three four five`)
const PERSONS = set(`
  friend friends student students brother brothers sister sisters teacher teachers boy boys girl girls doctor doctors child
  childs cousin cousins soldier soldiers farmer farmers`)
/** Whether a contraction at `at` and `at + 1` stands where a noun must belong to someone. */
function owning(words: Word[], at: number): boolean {
  const [before, next] = [words[at - 1], words[at + 2]]
  if (next.low === 'own' && !may(words[at + 3], 'DT PRP PRP$') && words[at + 3].tag !== 'DT') return true
  if (words[at + 1].low === "'re"
    && (is(next, 'first last favorite favourite') && isNoun(words[at + 3])
      || is(before, 'is are') && words[at - 2].tag === 'WRB' && isNoun(next))) return true
  const noun = owned(words, at + 1)
  const plain = noun > at + 1
    && noun < at + 5
    && isSmall(words[noun])
    && words.slice(at + 2, noun).every(word => tagged(word, 'JJ JJR JJS VBN NN'))
  if (plain && (isNoun(words[noun]) || is(next, 'own best')) && is(before, PREPOSITION) && before.low !== 'for') return true
  if (plain && is(next, 'best own') && isVerb(before) && !is(before, CLAUSE)) return true
  if (plain
    && isNoun(words[noun])
    && opens(before)
    && !is(before, CLAUSE)
    && isFiniteVerb(words[noun + 1])
    && !is(words[noun + 1], "is was 's who")) return true
  if (!noun || noun <= at + 1 || noun > at + 4 || !isSmall(words[noun])) return false
  if (is(words[noun], MASS) || is(next, MASS)) return false
  if (words.slice(at + 2, noun).some(word => !tagged(word, 'JJ JJR JJS VBN NN'))) return false
  const after = words[noun + 1]
  if (is(before, PREPOSITION)
    || COUNTED.has(words[noun].low.replace(/s$/, ''))
      && !(words[noun].tag === 'NNS' && is(words[noun], PERSONS))
      && noun === at + 2
      && (ends(after) || tagged(after, 'IN RB'))
      && !is(before, 'think say says said know if because so and')) return true
  if (isVerb(before) && !is(before, CLAUSE) && (words[noun].tag === 'NN' || is(words[at], 'it they'))) return true
  // "Their dog was", not "They're dogs".
  return opens(before)
    && words[noun].tag === 'NN'
    && tagged(after, 'VBD VBZ MD')
    && !is(words[noun + 2], 'was is')
    && after.text !== "'s"
}

const contracted = (short: string, clitic: string, right: string, says: string): Rule => ({ words }, at) =>
  words[at].low === short && words[at + 1].low === clitic && owning(words, at) && mark(at, at + 1, right, says)

const your: Rule = ({ words }, at) => {
  if (words[at].low !== 'your') return
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  const yes = () => mark(at, at, "you're", 'The short form of “you are” has an apostrophe.')
  if (next.low === 'welcome' && ends(after)) return yes()
  if (next.low === 'going' && after.low === 'to' && opens(before)) return yes()
  if (next.tag === 'VBG'
    && opens(before)
    && before.low !== 'as'
    && !(before.low === ',' && words[at - 3].low === ',')
    && tagged(after, 'DT PRP PRP$ IN TO RB JJ')
    && before.low !== ','
    && !words.slice(at + 3).some(isFiniteVerb)) return yes()
  return next.tag !== 'VBG' && opens(before) && bare(words, at) && yes()
}

const FINITE = set("is are was were has had isn't aren't seems seemed exists existed")
const their: Rule = ({ words }, at) => {
  if (words[at].low !== 'their') return
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  const there = () => mark(at, at, 'there', 'What belongs to them is “their”. The place, or what there is, is “there”.')
  if (is(next, FINITE)) return there()
  if (is(next, 'will might can must could should would may') && (is(after, "be have not never always also n't"))) return there()
  if (ends(next) && !is(next, '" “ ‘ )') && !isEdge(before)) return there()
  if (is(before, 'over up down out right back went go going been get got sit sat stood stand standing sitting live lived')
    && (ends(next) || next.low === 'all' || tagged(next, 'IN CC WRB PRP TO') && !may(next, 'NN JJ'))) return there()
  if (opens(before)
    && !(!isEdge(before) && next.tag === 'RB' && after.tag === 'VBG')
    && (bare(words, at)
      || isEdge(before)
        && is(next, 'very so really too')
        && verbless(words, at))) {
    return mark(at, at, "they're", 'The short form of “they are” is “they’re”.')
  }
  return null
}

const ADVERBIAL = set('in out up down over back under right from around near here through')
const there: Rule = ({ words }, at) => {
  if (words[at].low !== 'there') return
  const [before, next, after] = [words[at - 1], words[at + 1], words[at + 2]]
  const own = () => mark(at, at, 'their', 'What belongs to them is “their”.')
  if (!next.space || !isSmall(next)) return
  if (next.low === 'own' && isNoun(after)) return own()
  if (isEdge(before)
    && is(next, 'always very so too still just never all really')
    && tagged(after, 'JJ VBG')
    && verbless(words, at)) {
    return mark(at, at, "they're", 'The short form of “they are” is “they’re”.')
  }
  if (next.low === 'not' && opens(before) && is(after, 'here there going coming a the my very happy ready')) {
    return mark(at, at, "they're", 'The short form of “they are” is “they’re”.')
  }
  // "There stole across the carpet", "here and there hanging", "old Jonah, there officiating"
  if (may(next, 'VBD') || words[at - 2].low === 'here' || tagged(after, 'VBD VBZ VBP')) return
  if (before.low === ',' && !isEdge(words[at - 4]) && !isEdge(words[at - 3])) return
  if (tagged(next, 'VBG JJ')
    && (opens(before) && before.low !== 'as')
    && (!owned(words, at) || next.tag === 'VBG' && is(after, 'today tomorrow tonight'))
    && !is(next, 'being seeming enough present such much many last')) {
    return mark(at, at, "they're", 'The short form of “they are” is “they’re”.')
  }
  if (is(before, 'left took lost forgot packed found sold brought dropped parked washed cleaned')
    && may(next, 'NNS')
    && next.tag !== 'VBD'
    && tagged(after, 'IN TO CC')) return own()
  const noun = owned(words, at)
  if (!noun || noun > at + 3) return
  if (is(next, 'several many few full next last every each awhile alone together to-morrow today tomorrow yesterday tonight')) return
  if (!isSmall(words[noun])) return
  if ((is(words[noun], MASS) || is(next, MASS)) && !is(before, 'with of for')) return
  if (!tagged(next, 'JJ NN NNS') || !isNoun(words[noun])) return
  if ((words[noun].tag === 'NN' || is(before, 'of with for by about'))
    && is(before, PREPOSITION)
    && !is(before, ADVERBIAL)) return own()
  if (isVerb(before)
    && !is(before, 'go goes went gone going come came be been is are was were being get got live lived living stand stood standing sit sat sitting lie lay stay stayed arrive arrived wait waited work worked play played')
    && tagged(words[noun], 'NN NNS')) return own()
  return isEdge(before) && isFiniteVerb(words[noun + 1]) && !is(next, 'came is was comes') ? own() : null
}

const whose: Rule = ({ words }, at) => {
  const [before, word, next, after] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (word.low === 'whose') {
    if (is(next, 'the a an there been not going coming always never that this he she it your my his')
      && !(next.low === 'not' && isNoun(after))
      && !(is(next, 'it that this')
        && is(after, "is was were are 's had might could may"))) {
      return mark(at, at, "who's", 'The short form of “who is” or “who has” has an apostrophe.')
    }
    return next.tag === 'VBG' && !owned(words, at) ? mark(at, at, "who's", 'The short form of “who is” has an apostrophe.') : null
  }
  if (word.low !== 'who' || next.low !== "'s") return
  const noun = owned(words, at + 1)
  if (!noun || noun > at + 4 || noun <= at + 1 || !tagged(words[noun], 'NN NNS')) return
  if (is(words[noun], MASS) || !isSmall(words[noun])) return
  if (words.slice(at + 2, noun).some(word => !tagged(word, 'JJ NN'))) return
  if (!(tagged(words[noun + 1], 'VBD VBZ VBP MD PRP DT IN NNP') || words[noun + 1].low === '?' || isNoun(before))) return
  if (after.low === 'boss' || is(words[noun], SOMEONE)) return
  return mark(at, at + 1, 'whose', 'To say who something belongs to, write “whose”.')
}

export const BELONGING = rules(
  ['ENGLISH_SOUNDS', whoseNoun],
  ['ITS_ITS', its, contracted('it', "'s", 'its', 'What belongs to it is “its”, without an apostrophe.')],
  ['YOUR_YOURE', your, contracted('you', "'re", 'your', 'What belongs to you is “your”.')],
  ['THEIR_THERE', their, there, contracted('they', "'re", 'their', 'What belongs to them is “their”.')],
  ['WHOSE_WHOS', whose],
  ['ENGLISH_HIS', contracted('he', "'s", 'his', 'What belongs to him is “his”.')],
)

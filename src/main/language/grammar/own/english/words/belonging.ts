/*
 * Tells possessives from the contractions that sound like them, in both directions. Rules that
 * start from a possessive ask `bare` whether the words behind it cannot be its noun phrase; those
 * made by `contracted` start from a contraction and ask `owning` whether a noun there must belong
 * to somebody. Both lean on `owned`, which walks over modifiers to the noun and gives its place. A
 * contraction is two entries in the word list, “it” and “'s”, so its mark covers two places and
 * the search starts one later. The rules for “there” and “whose” add tests for place words and
 * questions.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { COUNTED, SOMEONE } from '../reading/nouns'
import { verbless } from '../reading/phrases'
import { table } from '../reading/tables'
import { ahead, ends, is, isEdge, isFiniteVerb, isNoun, isSmall, isVerb, may, opens, set, SUBJECTS, tagged, type Word } from '../reading/words'

// "its", "your", "their" and "whose" belong to a noun; "it's", "you're", "they're" and "who's" hold a verb. What follows
// tells them apart: a noun phrase without an article of its own, or something else.

/** "A man who's face you forgot": a noun that somebody has, and behind it its own clause. */
const whoseNoun: Rule = ({ words }, at) => {
  const before = words[at - 1], who = words[at], own = words[at + 1]
  // Both forms of the apostrophe are accepted for the second half.
  if (who.low !== 'who' || !is(own, "'s ’s")) return
  // Only a “who's” that hangs on something before it is handled here: “a man who's”, “the woman to
  // who's house”. Indirect questions such as “He asked who's house it was” are left to `whos`.
  if (!isNoun(before) && before.low !== ',' && !tagged(before, 'IN TO')) return
  let place = at + 2
  // Adjectives before the noun are stepped over, as in “who's old face you forgot”. “able” and
  // “sure” stop the walk, because “who's able” is a sound “who is”; the tests below then find no
  // noun there.
  while (words[place].tag === 'JJ' && !is(words[place], 'able sure')) place++
  const noun = words[place], next = words[place + 1]
  const somebody = is(next, SUBJECTS) || next.low === 'you'
  // A word tagged as a verb still counts as the noun if it can be one and a subject follows: “a
  // man who's work you admire”. The -ing form is left out, since “a man who's helping you” is
  // right.
  const looksLikeVerb = may(noun, 'NN NNS') && isVerb(noun) && noun.tag !== 'VBG' && somebody
  if (!tagged(noun, 'NN NNS') && !looksLikeVerb) return
  // Ranks like these stand without an article behind “is”, so “the man who's king” is no
  // possessive.
  if (!isSmall(noun) || is(noun, 'boss king queen president captain master')) return
  // The last proof is that the noun has a clause behind it. In “a man who's face you forgot” that
  // is “you”, in “a man who's face was red” it is “was”. With neither, “who is” remains possible
  // and nothing is marked.
  return somebody || next.low === 'it' || isFiniteVerb(next) ? mark(at, at + 1, 'whose', 'What somebody has is “whose”.') : null
}

/**
 * Tags that cannot open the noun phrase of a possessive: “its the”, “your she”. `bare` makes an
 * exception for a word that may also be a noun or an adjective.
 */
const NEVER = set('DT PDT PRP PRP$ IN WP WRB WDT TO EX MD')
/** Words that are no noun behind a possessive although they can be one elsewhere. */
const NO_NOUN = set(`
  late ok okay welcome right wrong kidding joking dead alive lost true false cool safe mad fine good bad all ready sorry sure
  early alone afraid fair clear hard easy dark cold hot warm great nice strange sad funny possible important impossible busy
  tired angry`)
/**
 * What `owned` may step over on its way to the noun. In “its two very old gates” it passes CD, RB
 * and JJ and stops at “gates”, four places behind “its”.
 */
const MODIFIER = set('JJ JJR JJS VBN VBG CD RB RBR RBS')
/** Where the noun stands that a possessive at `at` can belong to; 0 where there is none. */
function owned(words: Word[], at: number): number {
  // There are three outcomes: the place of the noun, 0 for none, and `at` itself where the search
  // stays undecided. Callers must keep the last two apart. “your gonna” gives 0 at once, as a verb
  // is already under way.
  if (is(words[at + 1], 'gonna gotta wanna')) return 0
  // Six words at most are looked at, punctuation included.
  for (let place = at + 1; place < at + 7; place++) {
    const before = words[place - 1], word = words[place], next = words[place + 1]
    // A bracket behind at least one modifier counts as the noun's place, so a possessive is
    // assumed. Directly behind the possessive it is merely skipped by the next line, which is why
    // this test has to come first.
    if (is(word, '( {') && place > at + 1) return place
    if (is(word, `" “ ‘ ' ’ , _ * ( { [ -`)) continue
    // "its old but proud gates"
    if (is(word, 'and or but yet') && tagged(before, MODIFIER) && place > at + 1) continue
    // A time word behind a modifier shows that no noun is coming: “Your late today” gives 0. With
    // “'s” behind it the word belongs to a longer phrase, as in “your old today's paper”, and the
    // tests go on. This must precede the noun test, which could take “today” for the thing owned.
    if (is(word, 'today tomorrow yesterday tonight') && place > at + 1 && next.low !== "'s") return 0
    if (isNoun(word) || tagged(word, 'FW UH')) return place
    // These can stand for the noun themselves: “did its best”, “on their own”.
    if (is(word, 'own best worst most utmost very being having doing undoing will young first last')) return place
    // “their dead were buried” has a noun, “Their dead.” does not: at the end of a phrase “dead”
    // passes as a modifier and the mark behind it yields 0.
    if (word.low === 'dead' && !ends(next)) return place
    // Anything else that is neither a modifier nor a possessive ending breaks the phrase off, as
    // “the” does in “your the best”.
    if (word.tag !== 'POS' && !tagged(word, MODIFIER)) return 0
  }
  // Six words without a decision. The value is truthy for any `at` above 0, so `bare` takes it for
  // a noun and stays silent, while `owning` and `whos`, which search from `at + 1`, refuse it with
  // `place <= at + 1`.
  return at
}

/**
 * Behind a possessive spelling these speak for the contraction, as in “its still raining”. `bare`
 * asks for them only after `owned` has found no noun, so “its only window” is out of reach.
 */
const SURE = set(`
  a an the not been so too always never also just probably still already gonna here really only almost either nearly`)
/** Whether the words behind a possessive cannot be its noun phrase. */
function bare(words: Word[], at: number): boolean {
  // The tests run from exceptions to certainties to mere likelihood, and the first that applies
  // decides, so their order matters.
  const before = words[at - 1], next = words[at + 1], after = words[at + 2]
  // Words that look like verbs or adverbs but do follow a possessive: “your will”, “their might”,
  // “its every move”. They must be let go before the tag tests, which would take some of them for
  // proof of a contraction.
  if (is(next, 'being having will might undead behind beloved elderly betrothed every only other')) return false
  if (is(after, 'being having')) return false
  // "its once proud gates", "its by now familiar smell", "Their all was in that boat"
  if (is(next, 'once by then')) return false
  // “Their all was in that boat” and “gave their all” use “all” as the noun. “Their all gone” does
  // not: a participle follows, so the tests go on.
  if (next.low === 'all' && (isVerb(after) && !tagged(after, 'VBN VBG') || ends(after))) return false
  // "Your what?"
  if (ends(next) || !next.space || next.low === '"' || !isSmall(next) || next.low === 'what' && ends(after)) return false
  if (is(next, 'a an the been')) return true
  if (tagged(next, NEVER) && !may(next, 'NN NNS JJ')) return true
  // “Your late.” is settled here, before `owned` is asked. Otherwise a word like “cold” that
  // happens to be tagged as a noun would pass for the thing owned in “Its cold.”
  if (is(next, NO_NOUN) && ends(after)) return true
  if (owned(words, at)) return false
  // An -ing form can be the thing owned: in “Its barking woke us” the finite verb “woke” needs a
  // subject, and that is “its barking”. Every word behind it is searched for such a verb.
  if (next.tag === 'VBG' && (before.low === ',' || words.slice(at + 2).some(isFiniteVerb))) return false
  if (is(next, SURE)) return !(next.low === 'just' && may(after, 'NN'))
  // An adjective with a finite verb behind it stands for people or things, as in “Their poor were
  // fed”.
  if (isFiniteVerb(after)) return false
  // “your right to vote” has a noun, even where “right” is tagged as something else.
  if (next.low === 'right' && is(after, 'to of')) return false
  if (is(next, NO_NOUN) && (ends(after) || tagged(after, 'IN TO PRP DT CC WRB RB'))) return true
  // What is left is an adjective, participle or adverb without a noun: “Its broken.” An adjective
  // that could itself be a noun counts only at the end of its phrase.
  return tagged(next, 'JJ JJR JJS VBG VBN RB') && !(next.tag === 'JJ' && may(next, 'NN') && !ends(after))
}

/** What "it" is at times. */
const LIKE_THAT = set(`
  time fun nice cold hot warm dark late early raining snowing true easy hard strange funny sad good great possible impossible
  important`)
/** "Its raining.", "Its a cold night." */
const its: Rule = ({ words }, at) => {
  if (words[at].low !== 'its') return
  const before = words[at - 1], next = words[at + 1], after = words[at + 2]
  const short = () => mark(at, at, "it's", 'The short form of “it is” or “it has” has an apostrophe.')
  // This comes before the test on `opens` and does not ask `owned`, so “Its very cold.” is found
  // even if “cold” is tagged as a noun; it is enough that it may be an adjective. `verbless` makes
  // sure that the sentence has no other verb.
  if (isEdge(before)
    && is(next, 'very so too really just quite pretty')
    && may(after, 'JJ')
    && ends(words[at + 3])
    && verbless(words, at)) return short()
  // “its” must stand where a clause can begin. Behind “wagged” it is left alone.
  if (!opens(before)) return
  if (is(next, 'raining snowing') || bare(words, at)) return short()
  // In “Its time to go” `owned` finds the noun “time”, so `bare` says no. The word behind it
  // decides here: “to” makes it “it is time”.
  return is(next, LIKE_THAT) && is(after, 'to for that when how we you i he she they outside here in out today because and')
    ? short()
    : null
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
/** "They're students" is right as well. */
const FELLOWS = set(`
  friend friends student students brother brothers sister sisters teacher teachers boy boys girl girls doctor doctors child
  childs cousin cousins soldier soldiers farmer farmers`)
/** Whether a contraction at `at` and `at + 1` stands where a noun must belong to someone. */
function owning(words: Word[], at: number): boolean {
  const before = words[at - 1], short = words[at + 1], next = words[at + 2], after = words[at + 3]
  // “it's own tail” is settled at once. “they're own the” is not: with an article or pronoun
  // behind it, “own” may be the verb.
  if (next.low === 'own' && !may(after, 'DT PRP PRP$') && after.tag !== 'DT') return true
  if (short.low === "'re") {
    // "you're first day", "where are you're keys"
    if (is(next, 'first last favorite favourite') && isNoun(after)) return true
    // In “where are you're keys” the question already has its verb, “are”, so a second one in
    // “you're” has no place.
    if (is(before, 'is are') && words[at - 2].tag === 'WRB' && isNoun(next)) return true
  }
  const place = owned(words, at + 1)
  const noun = words[place], behind = words[place + 1]
  // Both 0 and the undecided value fall out through `place <= at + 1`. The upper limit leaves room
  // for two modifiers: the noun stands at `at + 2`, `at + 3` or `at + 4`.
  if (place <= at + 1 || place > at + 4 || !isSmall(noun)) return false
  // An adverb or a number on the way to the noun speaks for the verb, as in “it's very good wine”
  // or “they're two old friends”.
  if (words.slice(at + 2, place).some(word => !tagged(word, 'JJ JJR JJS VBN NN'))) return false
  const own = is(next, 'own best')
  const clause = is(before, CLAUSE)
  // A preposition wants a noun phrase: “with it's tail”, “of it's own”. “for” is held back because
  // it can mean “because”, as in “for it's winter”. It gets its turn below, once `MASS` has taken
  // such nouns out.
  if (is(before, PREPOSITION) && before.low !== 'for' && (isNoun(noun) || own)) return true
  if (isVerb(before) && !clause && own) return true
  // Here the noun is the subject of the clause: in “it's tail wagged” the finite verb “wagged”
  // follows, and “it is” would leave two verbs.
  if (opens(before) && !clause && isNoun(noun) && isFiniteVerb(behind) && !is(behind, "is was 's who")) return true
  // From here on a noun that can stand without an article proves nothing, since “it's winter” is
  // right. The tests above do not care, so they have to stay above this line.
  if (is(noun, MASS) || is(next, MASS)) return false
  if (is(before, PREPOSITION)) return true
  // A countable noun in the singular needs an article, which “it's” does not give it. One final
  // “s” is cut off, so “dogs” is looked up as “dog”; plurals in `FELLOWS` are spared, because
  // “they're students” is right.
  if (COUNTED.has(noun.low.replace(/s$/, ''))
    && !(noun.tag === 'NNS' && is(noun, FELLOWS))
    && place === at + 2
    && (ends(behind) || tagged(behind, 'IN RB'))
    && !is(before, 'think say says said know if because so and')) return true
  // In “The dog wagged it's tail.” the verb before is “wagged” and “tail” is NN, so the answer is
  // true and `contracted` marks “it” and “'s” together. Behind “it” and “they” a plural will do as
  // well.
  if (isVerb(before) && !clause && (noun.tag === 'NN' || is(words[at], 'it they'))) return true
  // "Their dog was", not "They're dogs".
  return opens(before)
    && noun.tag === 'NN'
    && tagged(behind, 'VBD VBZ MD')
    && !is(words[place + 2], 'was is')
    && behind.text !== "'s"
}

/** "The dog wagged it's tail.": what stands in two halves for the possessive. */
const contracted = (short: string, clitic: string, right: string, says: string): Rule => ({ words }, at) =>
  words[at].low === short && words[at + 1].low === clitic && owning(words, at) && mark(at, at + 1, right, says)

/** "I'm sure your right." */
const yours = table('The short form of “you are” has an apostrophe.', `
  n't|not believe [your] leaving|going|doing|saying|asking|making|getting|telling|wearing|marrying > you're
  believe|think|hope|glad|sure|know|sorry|guess|say [your] right|wrong|late|here|happy|safe|crazy|alive|okay|lying|joking|kidding|leaving|coming|staying STOP|about|with|now|tonight|tomorrow|because|me > you're
  glad|hope|sure [your] home STOP|now|again|safe > you're
`)

/** "She thought about there last conversation." */
const theirs = table('What belongs to them is “their”.', `
  about|of|at|on|since|after|before|during [there] first|second|last|next conversation|meeting|visit|argument|date|kiss|fight|trip|child|son|daughter|dance|dinner|quarrel > their
`)

/** Where direct speech is over for good from a place on: “I think your making a mistake,” she told him. */
function spokenEnd(words: Word[], from: number): number {
  // The end of the quotation is looked for first, then the quotation mark that would open the next
  // one.
  const end = ahead(words, from, '" ”')
  const again = ahead(words, end + 1, '" “')
  return is(words[end - 1], ', . ! ?') && words[again - 1].low !== ',' ? end : words.length
}

/** "Your late.", "I think your going to like it." */
const your: Rule = ({ words }, at) => {
  if (words[at].low !== 'your') return
  const before = words[at - 1], next = words[at + 1], after = words[at + 2]
  const short = () => mark(at, at, "you're", 'The short form of “you are” has an apostrophe.')
  if (next.low === 'welcome' && ends(after) && opens(before)) return short()
  // A letter ends: "Your loving son".
  if (!opens(before) || next.low === 'loving') return
  // Without an -ing form `bare` decides alone. The -ing forms need more care below, since they can
  // be verb or noun: “your making a mistake” fits both.
  if (next.tag !== 'VBG') return bare(words, at) ? short() : null
  // “going to” with a possible verb behind it is the future, so no later verb has to be looked
  // for.
  if (next.low === 'going' && after.low === 'to' && may(words[at + 3], 'VB')) return short()
  if (is(before, 'as ,') || !tagged(after, 'DT PRP PRP$ IN TO RB JJ')) return
  // In “Your making a mistake cost us the game” the verb “cost” needs “your making” as its
  // subject, and the possessive is right. Without such a verb it must be “you're”. Only the
  // quotation is searched, or “told” in “she told him” would hide the mistake.
  return words.slice(at + 3, spokenEnd(words, at + 3)).some(isFiniteVerb) ? null : short()
}

const THEYRE = 'The short form of “they are” is “they’re”.'
/** What "there" goes with. */
const EXISTING = set("is are was were has had isn't aren't seems seemed exists existed")
/** Behind these a place is named. */
const TO_A_PLACE = set('over up down out right back went go going been get got sit sat stood stand standing sitting live lived')
/** "Their is a house on the hill.", "Their going to the beach." */
const their: Rule = ({ words }, at) => {
  if (words[at].low !== 'their') return
  const before = words[at - 1], next = words[at + 1], after = words[at + 2]
  const there = () => mark(at, at, 'there', 'What belongs to them is “their”. The place, or what there is, is “there”.')
  if (is(next, EXISTING)) return there()
  // “will”, “might” and “can” may be nouns, as in “their will”. Only a word like “be” or “not”
  // behind them shows the verb of “there will be”.
  if (is(next, 'will might can must could should would may') && is(after, "be have not never always also n't")) return there()
  // Nothing follows that could be owned: “He was their.” Quotation marks and brackets do not count
  // as an end, because the noun may stand inside them.
  if (ends(next) && !is(next, '" “ ‘ )') && !isEdge(before)) return there()
  // Tells whether the next word leaves the possessive without a noun. The last condition belongs
  // to the tag test alone: a word that may also be a noun or an adjective is no proof.
  const free = ends(next) || next.low === 'all' || tagged(next, 'IN CC WRB PRP TO') && !may(next, 'NN JJ')
  if (is(before, TO_A_PLACE) && free) return there()
  // “because their constantly changing” could still go on as a possessive with an -ing noun, so
  // inside a sentence nothing is said.
  if (!opens(before) || !isEdge(before) && next.tag === 'RB' && after.tag === 'VBG') return
  const adverb = isEdge(before) && is(next, 'very so really too') && verbless(words, at)
  // “they're” is tried last, after the tests for “there”, since `bare` would accept many of the
  // same words and suggest the wrong correction.
  return adverb || bare(words, at) ? mark(at, at, "they're", THEYRE) : null
}

/**
 * Prepositions that also form a place with “there”: “in there”, “over there”. Behind them a noun
 * does not prove “their”.
 */
const ADVERBIAL = set('in out up down over back under right from around near here through')
/**
 * These can follow “there” as a place: “stood there several hours”.
 */
const TIMES_AND_NUMBERS = set(`
  several many few full next last every each awhile alone together to-morrow today tomorrow yesterday tonight`)
/** Verbs that go with a place, not with a thing. */
const IN_A_PLACE = set(`
  go goes went gone going come came be been is are was were being get got live lived living stand stood standing sit sat
  sitting lie lay stay stayed arrive arrived wait waited work worked play played`)
/** "They went to there own house.", "There very happy." */
const there: Rule = ({ words }, at) => {
  if (words[at].low !== 'there') return
  const before = words[at - 1], next = words[at + 1], after = words[at + 2]
  const own = () => mark(at, at, 'their', 'What belongs to them is “their”.')
  const short = () => mark(at, at, "they're", THEYRE)
  if (!next.space || !isSmall(next)) return
  // “own” with a noun settles it wherever “there” stands, so it comes before the tests on the
  // opening of a clause.
  if (next.low === 'own' && isNoun(after)) return own()
  if (isEdge(before)
    && is(next, 'always very so too still just never all really')
    && tagged(after, 'JJ VBG')
    && verbless(words, at)) return short()
  if (next.low === 'not' && opens(before) && is(after, 'here there going coming a the my very happy ready')) return short()
  // "There stole across the carpet", "here and there hanging", "old Jonah, there officiating"
  if (may(next, 'VBD') || words[at - 2].low === 'here' || tagged(after, 'VBD VBZ VBP')) return
  // Behind a comma the rule goes on only after one or two opening words. In “Oh, there going” the
  // edge is at `at - 3`; after a longer part “there” may simply name a place.
  if (before.low === ',' && !isEdge(words[at - 4]) && !isEdge(words[at - 3])) return
  const place = owned(words, at)
  if (tagged(next, 'VBG JJ')
    && opens(before)
    && before.low !== 'as'
    && (!place || next.tag === 'VBG' && is(after, 'today tomorrow tonight'))
    && !is(next, 'being seeming enough present such much many last')) return short()
  // One can leave a place too, “They left there yesterday”, so a plural must follow with a joining
  // word behind it: “They left there coats in the hall.” gives “their”.
  if (is(before, 'left took lost forgot packed found sold brought dropped parked washed cleaned')
    && may(next, 'NNS')
    && next.tag !== 'VBD'
    && tagged(after, 'IN TO CC')) return own()
  const noun = words[place]
  // 0 leaves here, and so does a noun more than three places on. With an undecided search `noun`
  // is “there” itself, which the noun test has to refuse.
  if (!place || place > at + 3 || !isNoun(noun) || !isSmall(noun)) return
  if (!tagged(next, 'JJ NN NNS') || is(next, TIMES_AND_NUMBERS)) return
  // “there time” is too weak as proof, but “with there money” is not: “with”, “of” and “for” need
  // the noun phrase.
  if ((is(noun, MASS) || is(next, MASS)) && !is(before, 'with of for')) return
  // In “of there friends” any noun will do. Behind the other prepositions that pass, a plural is
  // not enough, only NN.
  if (is(before, PREPOSITION) && !is(before, ADVERBIAL) && (noun.tag === 'NN' || is(before, 'of with for by about'))) return own()
  // “They sold there house.” has a verb that takes a thing. Behind “stood” or “went” the place is
  // just as likely, hence `IN_A_PLACE`.
  if (isVerb(before) && !is(before, IN_A_PLACE) && tagged(noun, 'NN NNS')) return own()
  // In “There dog barked.” the noun at the start has its own finite verb, so it is a subject and
  // needs “their”.
  return isEdge(before) && isFiniteVerb(words[place + 1]) && !is(next, 'came is was comes') ? own() : null
}

/** "Whose there?" */
const whose: Rule = ({ words }, at) => {
  const word = words[at], next = words[at + 1], after = words[at + 2]
  if (word.low !== 'whose') return
  // "I don't know whose the other ten were."
  if (!isEdge(words[at - 1]) && is(words[ahead(words, at, ', ; : . ! ? " ”') - 1], 'is was are were')) return
  const short = (says: string) => mark(at, at, "who's", says)
  if (is(next, 'the a an there been not going coming always never that this he she it your my his')
    && !(next.low === 'not' && isNoun(after))
    && !(is(next, 'it that this') && is(after, "is was were are 's had might could may"))) {
    return short('The short form of “who is” or “who has” has an apostrophe.')
  }
  // “Whose laughing?” has an -ing form and no noun, so `owned` gives 0. In “whose leading role” it
  // finds “role”, and the possessive stays.
  return next.tag === 'VBG' && !owned(words, at) ? short('The short form of “who is” has an apostrophe.') : null
}

/** "He asked who's house it was." */
const whos: Rule = ({ words }, at) => {
  const before = words[at - 1], who = words[at], short = words[at + 1], next = words[at + 2]
  // “who's boss” is a fixed phrase without an article and stays as it is.
  if (who.low !== 'who' || short.low !== "'s" || next.low === 'boss') return
  const place = owned(words, at + 1)
  const noun = words[place], after = words[place + 1]
  // The same window as in `owning`: a noun two to four places behind “who”, with 0 and the
  // undecided value refused.
  if (place <= at + 1 || place > at + 4 || !tagged(noun, 'NN NNS') || !isSmall(noun)) return
  if (is(noun, MASS) || is(noun, SOMEONE)) return
  if (words.slice(at + 2, place).some(word => !tagged(word, 'JJ NN'))) return
  // In “He asked who's house it was.” the pronoun “it” behind “house” shows a new clause, so
  // “house” is what somebody has. A question mark does the same for “who's house?”; other endings
  // need a noun before “who”.
  if (!tagged(after, 'VBD VBZ VBP MD PRP DT IN NNP') && after.low !== '?' && !isNoun(before)) return
  return mark(at, at + 1, 'whose', 'To say who something belongs to, write “whose”.')
}

/**
 * The ids follow the pair that is mixed up, with both directions under one id. “he's” for “his”
 * has only the one direction, and `whoseNoun` goes with the words that sound alike.
 */
export const BELONGING = rules(
  ['ENGLISH_SOUNDS', whoseNoun],
  ['ITS_ITS', its, contracted('it', "'s", 'its', 'What belongs to it is “its”, without an apostrophe.')],
  ['YOUR_YOURE', your, yours, contracted('you', "'re", 'your', 'What belongs to you is “your”.')],
  ['THEIR_THERE', their, there, theirs, contracted('they', "'re", 'their', 'What belongs to them is “their”.')],
  ['WHOSE_WHOS', whose, whos],
  ['ENGLISH_HIS', contracted('he', "'s", 'his', 'What belongs to him is “his”.')],
)

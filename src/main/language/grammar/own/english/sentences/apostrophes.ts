/*
 * Finds apostrophes that are missing or left over. A rule written as a function looks at a few
 * words around one place and gives a mark, with the places it covers and what to write there, or
 * nothing at all; fixed spellings such as "dont" stand in a table instead. An "'s" is a word of
 * its own here, so a mark that removes one covers two places. Whether a word in -s is an owner, a
 * plural or a verb's subject is told from its neighbours, and in doubt the rules stay silent.
 */
import { manyOf, pastOnly } from '../reading/forms'
import { mark, rules, type Rule } from '../reading/marks'
import { verbless } from '../reading/phrases'
import { table } from '../reading/tables'
import { ends, is, isEdge, isFiniteVerb, isName, isSmall, isVerb, may, set, tagged, type Word } from '../reading/words'

// Apostrophes that are missing or left over: "I dont know", "my fathers house", "two dog's".

/** Behind these the family itself stands, and not its house. */
const WITH_THEM = set('with invited invite met meet know knew visited visit seen')
/** "The Miller's live next door.", "an evening with the Miller's" */
const family: Rule = ({ words }, at) => {
  const the = words[at], name = words[at + 1], own = words[at + 2], verb = words[at + 3]
  // The name must be one capital and then small letters, so "McDonald" is passed over.
  if (the.low !== 'the' || !is(own, "'s ’s") || !isName(name) || !/^\p{Lu}\p{Ll}+$/u.test(name.text)) return
  // Behind "with" the Miller's dog may follow, so a sign or one of these small words must show
  // that nothing is owned.
  const whole = is(words[at - 1], WITH_THEM) && (is(verb, '. , ? ! who since last again for and in at before'))
  if (!whole && !is(verb, 'live lived were are have had moved came went invited always never arrived left')) return
  // A name that ends in a hiss takes -es: "Jones" gives "Joneses", "Miller" gives "Millers".
  return mark(at + 1, at + 2, /(?:s|x|z|ch|sh)$/.test(name.text) ? `${name.text}es` : `${name.text}s`,
    'A family’s name has no apostrophe in the plural.')
}

/** What is always somebody's. */
const HIS = set(`
  nose hand hands head eye eyes ear ears face mouth arm arms leg legs foot feet shoulder shoulders hair house room bed coat hat
  mother father brother sister wife husband friend friends son daughter name voice birthday`)
/** "the end of Pims nose" */
const unknownOwner: Rule = ({ words, names }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1]
  // The pattern has to come first: it turns away the empty word at the edge, whose token is null.
  // No lemma in any reading means that the dictionary doesn't know the word. A first word is
  // skipped, as its capital proves nothing.
  if (!/^\p{Lu}\p{Ll}+s$/u.test(word.text) || word.token!.readings.some(({ lemma }) => lemma) || isEdge(before)) return
  // "the Pims" or "two Pims" would be a plural, so no determiner, adjective or number may stand in
  // front.
  if (!tagged(next, 'NN NNS JJ') || !isSmall(next) || !next.space || tagged(before, 'DT PRP$ JJ CD')) return
  const name = word.text.slice(0, -1)
  // The paragraph names Pim, or nobody else can have it.
  return names(name) || is(next, HIS) && tagged(before, 'IN TO VBD VB') ? mark(at, at, `${name}'s`, 'Whose something is, an apostrophe says.') : null
}

const OWNERS = set(`
  ladys mothers fathers brothers sisters friends husbands neighbors neighbours uncles aunts grandmothers grandfathers grandmas
  grandpas moms dads mums sons daughters cousins teachers doctors bosses girlfriends boyfriends wifes dogs cats horses birds
  boys girls mans womans childs kings queens captains parents students ladies childrens womens mens peoples brides drivers
  writers authors students farmers soldiers nobodys everybodys somebodys everyones someones nieces nephews wives babys`)
/** "my fathers house", "a days work", "Toms car" */
const owner: Rule = ({ words }, at) => {
  const before = words[at - 1], word = words[at], next = words[at + 1], after = words[at + 2]
  // What is owned is written small and apart. A word that can end in -ing as a verb is left out:
  // "the boys playing outside" own nothing.
  if (!next.space || !isSmall(next) || may(next, 'VBG') || /^['’]/.test(next.low)) return
  // A word not tagged as a noun here still counts if it can be one and can't be a verb, adjective,
  // adverb or preposition.
  if (!tagged(next, 'NN NNS') && (!may(next, 'NN') || may(next, 'VB VBP JJ RB IN'))) return
  if (next.tag === 'NNS' && may(next, 'VBZ') && verbless(words, at + 1)) return
  // "The soldiers road through the night": without another verb this is one.
  if (!words.some((word, place) => place !== at + 1 && isFiniteVerb(word))) return
  const right = (...offers: string[]) => mark(at, at, offers, 'Whose something is, an apostrophe says.')
  // "fathers" gives "father", to which either ending is then added.
  const stem = word.low.slice(0, -1)
  if (is(word, 'todays yesterdays tomorrows')) return right(`${stem}'s`)
  // Only behind "a", "an" or "one" is it surely a single day: "a days work" becomes "a day's
  // work".
  if (is(word, 'days weeks months years hours minutes')
    && is(before, 'a an one')
    && is(next, 'work notice time rest sleep drive walk journey wait worth pay holiday vacation')) return right(`${stem}'s`)
  // In "the boys drink milk" the second word is the verb, as a noun follows it. In "my fathers
  // house was cold" a verb follows, so "house" can be owned.
  if (may(next, 'VB VBZ VBP VBD') && !isVerb(after) && !ends(after) && !tagged(after, 'IN MD CC')) return
  // "the boys drink at home" gets past the check above, but no finite verb follows, so "drink" may
  // be the verb itself.
  if (may(next, 'VB VBP') && !words.slice(at + 2).some(isFiniteVerb)) return
  // "the old mans coat"
  const first = before.tag === 'JJ' ? words[at - 2] : before
  if (is(word, OWNERS) && is(first, 'my your his her our their the a an this that')) {
    // These are more often several, so s' is offered first: "my parents house" gives "parents'"
    // and then "parent's". With "a" directly in front the order turns round.
    const many = is(word, 'parents students ladies boys girls') && before.low !== 'a'
    return many ? right(`${stem}s'`, `${stem}'s`) : right(`${stem}'s`, `${stem}s'`)
  }
  // "Toms car": a name in the dictionary, and no people such as the Romans.
  if (!/^\p{Lu}\p{Ll}+s$/u.test(word.text) || /(?:an|[a-z]{4}i|ist)s$/.test(word.low)) return
  // The word may be nothing but the plural of a name, and the next one no verb, or "Toms" could be
  // its subject.
  if (!may(word, 'NNPS') || may(word, 'NNP NNS VBZ') || may(next, 'VBZ VBP')) return
  if (is(before, 'the these those two many of')) return
  const name = word.text.slice(0, -1)
  // A reading must lead back to the very same name, capital included: "Toms" to "Tom".
  return word.token!.readings.some(({ lemma }) => lemma === name) ? right(`${name}'s`) : null
}

/** "two dog's", "the dog's are barking" */
const pluralApostrophe: Rule = (line, at) => {
  const { words } = line
  const before = words[at - 1], word = words[at], s = words[at + 1], next = words[at + 2], after = words[at + 3]
  if (s.low !== "'s" || word.tag !== 'NN' || !isSmall(word)) return
  // A plural verb right behind the "'s" shows that several are meant: "the dog's are barking".
  const verb = is(next, 'are were have') && is(before, 'the these those my his her our their your some all many EDGE')
  // Behind a number the "'s" is wrong only where nothing owned follows: "two dog's." counts, "two
  // dog's tails" doesn't.
  const count = is(before, 'many several two three four five six ten these those few')
    && (ends(next) || tagged(next, 'IN CC VBD VBP MD TO') || pastOnly(next) || did(next, after))
  const there = is(before, 'were are') && words[at - 2].low === 'there' && tagged(next, 'IN')
  const many = verb || count || there ? manyOf(line, word) : ''
  // "taxis" is a plural as well as "taxies".
  const right = many && line.known(`${word.low}s`) ? `${word.low}s` : many
  // The noun and its "'s" are replaced together by one word, "dogs".
  return right ? mark(at, at + 1, right, 'A plural has no apostrophe.') : null
}

/** Whether something was done there, and is no quality: "barked all night". */
const did = (verb: Word, next: Word): boolean =>
  may(verb, 'VBD') && !may(verb, 'JJ NN NNS') && (ends(next) || tagged(next, 'DT IN RB PRP PRP$ TO'))

/** "dont", "o clock" */
const apostrophes = table('Here an apostrophe is missing: “%”.', `
  she|he|it|who|that|mother|father|everybody|everyone|nobody|NNP|NN [dont] > doesn't
  he|she|it [aint] > isn't / ain't
  i [aint] > am not / ain't
  [dont|doesnt|didnt|isnt|arent|wasnt|werent|hasnt|havent|hadnt|wouldnt|couldnt|shouldnt|mustnt|neednt|aint] > don't|doesn't|didn't|isn't|aren't|wasn't|weren't|hasn't|haven't|hadn't|wouldn't|couldn't|shouldn't|mustn't|needn't|ain't
  !'|’|‘ [im|ive|youre|youve|youll|theyre|theyve|theyll|weve|hes|shes|thats|whats|theres|heres|wheres|whos|hows|itll|itd|oclock|maam] > I'm|I've|you're|you've|you'll|they're|they've|they'll|we've|he's|she's|that's|what's|there's|here's|where's|who's|how's|it'll|it'd|o'clock|ma'am
  [could|would|should|did|does|do|is|was|are|were|has|have|had '|’ nt] > couldn't|wouldn't|shouldn't|didn't|doesn't|don't|isn't|wasn't|aren't|weren't|hasn't|haven't|hadn't
  !his|her|my|their|its|your|our|was|were|is|as [cant|wont] VB|RB|. > can't|won't
  SUBJECT|it|you|that|NN|NNP [cant|wont] > can't|won't
  START [lets] VB|VBP|not|all|just > let's
  START|and|but|, [ill] VB > I'll
  START|and|but|so|, [id] like|love|rather|be|have|never > I'd
  START [well] be|have|need|meet|go|see|get|never > we'll
  START [were] going|not|all|late|having|leaving|almost|waiting|getting !to THE > we're
  [o clock] > o'clock
`)

const LASTING = set('delay drive flight walk trip journey course break holiday ride')
/** "Our flight had five hours delay." */
const lasted: Rule = ({ words }, at) => {
  const count = words[at], hours = words[at + 1], delay = words[at + 2]
  // Only units in the plural are listed, so a bare apostrophe is enough below: "five hours delay"
  // becomes "five hours' delay".
  if (count.tag !== 'CD' || !is(hours, 'minutes hours days weeks months years')) return
  if (!is(delay, LASTING) || delay.tag !== 'NN' || !delay.space) return
  return mark(at + 1, at + 1, `${hours.low}'`, 'How long something lasts, an apostrophe says.')
}

/**
 * Names are split between two of these: owner takes those with a lemma in the dictionary,
 * unknownOwner those without one.
 */
export const APOSTROPHES = rules(['ENGLISH_APOSTROPHE', family, owner, unknownOwner, pluralApostrophe, apostrophes, lasted])

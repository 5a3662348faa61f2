/*
 * Finds places in an English sentence where a small word has been left out and proposes the text
 * with that word put back. Each rule gets the words of a sentence and one position, tests the
 * neighbours of that position, and gives back either nothing or a mark: the first and last word to
 * replace, the new text and a message. The rules keep no state and do not call one another. They
 * share the word sets and the message pattern, whose “%” becomes the missing word. Fixed phrases
 * stand in one table, while cases that need tags or a look along the whole sentence are functions.
 * At the end they are bundled under two names, with the missing “it” apart because it has its own
 * message.
 */
import { FIRST } from '../reading/line'
import { mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isSmall, isVerb, may, set, SUBJECTS, tagged, textOf, type Word } from '../reading/words'

// A small word that was thought and not written: "She looked him", "back in drawer", "one the coldest nights".

const SAYS = 'Here a word is missing: “%”.'
/** "He wanted to know what she thinking", "There no one in the room" */
const beless: Rule = ({ words }, at) => {
  // Both patterns below hang on the same position, the question word or “there”. The first needs a
  // match within four words, the second reads on to the end of the sentence.
  const word = words[at], who = words[at + 1], verb = words[at + 2], next = words[at + 3]
  if (word.spoken) return
  // The clause has to end right behind the “-ing” form. In “what she thinking.” the mark covers
  // “she thinking” and gives “she was thinking”; with more words behind the verb nothing is
  // marked.
  if (is(word, 'what where why how') && is(who, 'he she it they we i') && verb.tag === 'VBG' && ends(next)) {
    const was = is(who, 'they we') ? 'were' : 'was'
    return mark(at + 1, at + 2, `${who.text} ${was} ${verb.text}`, SAYS.replace('%', was))
  }
  // Only a “there” that opens the sentence counts, since further in it is often a plain adverb of
  // place, as in “he stood there”.
  if (word.low !== 'there' || !isEdge(words[at - 1])) return
  if (!is(who, 'no nothing nobody someone something a an')) return
  // "There no bird sang."
  if (words.slice(at + 3).some(word => may(word, 'VBD'))) return
  // A finite verb anywhere behind “there” means that the sentence has its verb already, and a
  // comma means that a clause may follow which changes the reading. Either one is enough to give
  // up.
  if (!words.slice(at + 1).every(word => !isFiniteVerb(word) && word.low !== ',')) return
  // Without a full stop it may be a heading, a question or a broken-off line, where a verb is not
  // to be expected.
  if (!has(words.slice(at + 1), '.')) return
  // Only “There” is replaced, by “There was”, so the rest of the sentence stays untouched. The
  // singular fits because the words let through by the list above are “no”, “nothing”, “a” and the
  // like.
  return mark(at, at, `${word.text} was`, SAYS.replace('%', 'was'))
}

/**
 * Nouns that take an infinitive with “to” behind them. A noun that is usually followed by
 * something else would make the rule below propose a wrong “to”.
 */
const CAUSES = set('reason chance need desire choice intention ability permission courage strength energy')
/** "She had no reason lie to him." */
const reasonTo: Rule = ({ words }, at) => {
  const before = words[at - 1], noun = words[at], verb = words[at + 1], next = words[at + 2]
  // In “no reason lie to him” the noun is “reason”, “no” stands before it, and “to” behind the
  // verb has the tag TO. The word behind is tested so that the verb has an object, an adverb, a
  // preposition or the full stop after it, as an infinitive would.
  if (!is(noun, CAUSES) || !is(before, 'no any a the every') || !tagged(next, 'DT PRP PRP$ TO IN . RB')) return
  // A word that can also be a past tense, an adverb, a preposition or an adjective is passed over,
  // because it may continue the sentence correctly without any “to”.
  if (!may(verb, 'VB') || may(verb, 'VBD RB IN JJ') || !isSmall(verb)) return
  // A verb that is also a noun could form a compound with the noun before it, as in “the energy
  // drink”. Only the listed ones are still taken for verbs, “lie” among them.
  if (may(verb, 'NN') && !is(verb, 'lie go talk stay leave worry fight run walk')) return
  return mark(at + 1, at + 1, `to ${verb.text}`, SAYS.replace('%', 'to'))
}

/** "She sat front of the house." */
const littleWords = table(SAYS, `
  waiting|waited [you] for|all|here|since > for you
  sank|fell|sunk|sink [the] bottom|floor|ground STOP|of|and > to the
  standing|stood|waiting|sitting|sat|lying [the] corner|doorway|porch|hall|middle|edge STOP|of|and|with > in the / at the / on the
  by [time] SUBJECT|the|it > the time
  !had|have|has|'ve|is|was|were|are|be SUBJECT [ever] seen|known|done|been|eaten|driven|written > had ever / have ever
  opened his|her|my mouth [say|speak|answer|reply|scream|protest|ask|tell|explain] > to say|to speak|to answer|to reply|to scream|to protest|to ask|to tell|to explain
  waiting|waited [this|that|the|his|her|my] moment|day|chance|bus|train|answer|reply|call|doctor|signal|letter|taxi|ambulance > for this|for that|for the|for his|for her|for my
  at|to|on|near|from the top|bottom|end|edge|foot|back|side|middle|corner|center [the] NN|NNS STOP > of the
  in the middle|center|centre|back|front|corner [the] NN|NNS STOP > of the
  seemed|seems|seem|appeared|appears|happened|pretended|ought|tended [be|have] > to be|to have
  START it|he|she|there [been] > had been / has been
  START they|we|i [been] > had been / have been
  START SUBJECT [not] want|know|like|understand|see|hear|think|believe|care|feel|need|have|go|say|answer|move > did not
  turned|switched|turn on|off [light|radio|television|engine|lamp|stove] STOP|and > the light|the radio|the television|the engine|the lamp|the stove
  BE|like|just|only [one] those|these NNS > one of
  sat|sitting|stood|standing|right|stopped|parked|waited|waiting|knelt [front] of > in front
  sat|lay|down on [table|floor|chair|desk|bed|shelf] STOP|and > the table|the floor|the chair|the desk|the bed|the shelf
  reached|reaching|reach|groped|fumbled for [phone|glass|gun|bag|coat|lamp|knife|bottle|door] on|STOP > the phone|the glass|the gun|the bag|the coat|the lamp|the knife|the bottle|the door
  put|set|laid|placed|left|dropped|threw THE? NN|NNS|it|them down|back? on [table|floor|chair|desk|bed|shelf] STOP|by|near|next|beside|before > the table|the floor|the chair|the desk|the bed|the shelf
  put|set|laid|placed|left|dropped|threw THE? NN|NNS|it|them down|back? on [table|floor|chair|desk|bed|shelf] and VBD|SUBJECT > the table|the floor|the chair|the desk|the bed|the shelf
  him|her|me|them on [cheek|forehead|shoulder|arm|nose|mouth|back|head] STOP|and|with|as > the cheek|the forehead|the shoulder|the arm|the nose|the mouth|the back|the head
  walking|walked|went|going|go|drove|driving|ran|back|way|drive to [store|beach|bakery|pharmacy|gym|pool|mall|park|library|station|post|grocery] STOP|and|when|with|to|for|office|store > the store|the beach|the bakery|the pharmacy|the gym|the pool|the mall|the park|the library|the station|the post|the grocery
  BE|so|very|not|always|never afraid|tired|proud|full|capable|fond|aware|ashamed|jealous|sick [the|his|her|my|their] NN|NNS STOP > of the|of his|of her|of my|of their
  thank|thanked|thanking OBJECT|me|NNP [the|his|her|my|their] !next|day|night|morning|evening|whole|same|moment|minute|way|first|last|other|only > for the|for his|for her|for my|for their
  asked|ask|asks|asking OBJECT|me|NNP [i|he|she|we|they] wanted|was|were|could|had|would|knew|needed|liked > if I|if he|if she|if we|if they
  START SUBJECT think|thought|believe|believed|guess|hope|suppose [is|was] a|an|the|not|too|very|so|time|better > it is|it was
  turned|switched|turn [the] light|lights|lamp|radio|tv|television|engine|stove|oven|music STOP > on the / off the
  BE|for|at|remember|remembered [first|second|third|same|only] time|day|thing|night SUBJECT|it|that|in|since > the first|the second|the third|the same|the only
  BE|for|at|remember|remembered [last] time|day|thing SUBJECT|it|that|in|since > the last
  know|knew|said|say|heard|hear|forget|forgot anything|something|nothing|everything|much [it|him|her|them] STOP > about it|about him|about her|about them
  sat|sit|sitting|sits [down] the|a|his|her|my edge|bed|sofa|couch|chair|floor|bench|steps|step|ground|table|stool|grass|sand|bank|curb > down on
  told|tell|asked|warned|begged|telling|ordered|asking OBJECT|me|everyone|NNP [not] VB > not to
  wanted|want|wants|hoped|tried|hope|supposed|wanting [to] a|an NN|JJ > to be
  happy|afraid|scared|tired|lonely|alone|angry|time|frightened|thing|mistake [my|his|her] life . > in my|in his|in her
  BE|like|for|with|to|at|only|just|perhaps|maybe|, [one the] JJS|most|few|many|things|reasons|people|men|women|girls|boys > one of the
  BE|like|for|with|to|at|only|just|, [one my|his|her|their|our] JJS|JJ? friends|brothers|sisters|sons|daughters|students|colleagues|uncles|aunts|cousins|favorite|favourite > one of my|his|her|their|our
  what|how [to] next|now|about|with|when > to do
  no idea|clue [what|how|where|why|who] do|say|go > what to|how to|where to|why to|who to
  [some the|of] JJ? men|women|people|children|others|boys|girls !SUBJECT|VBD|, > some of the
  climbed|climb|walked|walk|came|come|went|go|going|stepped|jumped|fell|fallen|crawled|crept|stumbled|leaped|leapt [out] the car|truck|box|drawer|bag|chair|van|tent|boat STOP|and|with|to|before|when|as|without|in > out of
  slipped|got|get|climbed|climb|walked|walk|ran|run|came|come|went|go|going|stepped|jumped|fell|fallen|crawled|crept|hurried|stumbled|rushed|stormed|sneaked|snuck|leaped|leapt|staggered|getting|coming|tumbled [out] the bed|room|house|kitchen|shop|store|building|bathroom|taxi|bar|bedroom|office|elevator|cab|water|pool|shower|forest|woods|hospital|library|restaurant|hotel|apartment STOP|and|with|to|before|when|as|without|in > out of
  slipped|got|get|climbed|climb|walked|walk|ran|run|came|come|went|go|going|stepped|jumped|fell|fallen|crawled|crept|hurried|stumbled|rushed|stormed|sneaked|snuck|leaped|leapt|staggered|coming|tumbled [out] his|her|my|their|your bed|room|house|car|chair|seat|office STOP|and|to|when|with > out of
  !at|the|to [front] the|his|her|my|their house|door|mirror|fire|window|building|crowd|television|tv|church|school STOP|and|when|with > front of
  in [front] him|her|me|them|us > front of
  [because] the rain|noise|snow|heat|cold|weather|storm|smell|pain|war|dark|fog STOP|and > because of
  NN|NNS [instead] the|a|his|her|my NN STOP > instead of
  [lot|lots] people|money|things|time|work|questions|friends|trouble|noise STOP|in|to|and|about|had|were|was > lot of|lots of
  for [long] time > a long
  !moment for|after|until|within|in [moment] STOP|,|and|before|then|to|SUBJECT|longer|or > a moment
  wait|waited|pause|paused|hesitated|stopped [moment|minute|second] STOP|,|and|before|then > a moment|a minute|a second
  for|after|in|within|only [few|couple] minutes|hours|days|weeks|months|years|seconds|moments > a few|a couple of
  in [hurry] STOP|,|and|to > a hurry
  for|after|in [while] STOP > a while
  took|take|takes|taking|drew|heaved [deep|long] breath|sigh|look|drink|sip|time|walk > a deep|a long
  in [low|quiet|soft|loud|small|hoarse|strange|deep|calm|cold|flat|sharp] voice > a low|a quiet|a soft|a loud|a small|a hoarse|a strange|a deep|a calm|a cold|a flat|a sharp
  with [smile|grin|shrug|nod|sigh|frown|bang|thud|click|groan|wink|sob|splash|crash|jerk] > a smile|a grin|a shrug|a nod|a sigh|a frown|a bang|a thud|a click|a groan|a wink|a sob|a splash|a crash|a jerk
  let out|gave|heaved [sigh|scream|cry|groan|laugh|yell|gasp|whistle|shout|nod|shrug|smile] STOP|and|of|as|that|when > a sigh|a scream|a cry|a groan|a laugh|a yell|a gasp|a whistle|a shout|a nod|a shrug|a smile
  SUBJECT|NNP [shook|nodded] head > shook his / shook her|nodded his / nodded her
  go|goes|went|gone|going [bed] STOP|and|early|late|at|without|with|after|before > to bed
  go|goes|went|gone|going [sleep] STOP|and|early|late|at|again|before > to sleep
  go|goes|went|gone|going back|straight|right [sleep|bed|work|school] STOP|,|and|again|after|before|as|until|without|when > to sleep|to bed|to work|to school
  SUBJECT|NNP|NN|who [has|have|had] living|waiting|looking|working|talking|thinking|sitting|standing|trying|sleeping|lying|reading|writing|running|crying|raining|snowing|hoping|wondering|watching|wearing|hiding in|on|at|for|to|since|about|here|there|all|by|under|him|her|it|me|them !him|her|his|me|my|them|their > has been|have been|had been
  listen|listened|listens|listening [the|him|me|them|us|his|my|their] !whole|entire|rest > to the|to him|to me|to them|to us|to his|to my|to their
  able|unable|going|supposed|used|allowed|about|trying|tried [go|be|see|get|make|take|tell|find|do|keep|leave|say|give|hear|buy|become|know|speak|sit|come|think|eat|ask|bring|forget|remember|understand|believe|write|read|learn|catch|reach|explain|escape|imagine|sleep] !-|. > to +
  had|has|have [no] been|seen|heard|gone|done|had|known|spoken|slept|eaten !NN|NNS|JJ > not
`)

/** Behind these the one who is looked at stands with a preposition. */
const TOWARDS = new Map(Object.entries({
  at: `look looks looked looking stare stares stared staring glance glanced glances glancing glared glaring smiled smiling smiles
    grinned frowned winked pointed pointing gazed gazing peered blinked shouted yelled laughed arrived`,
  to: 'nodded listened talked talking spoke replied belonged',
  for: 'waited waiting cared',
  on: 'knocked relied',
}).flatMap(([to, verbs]) => [...set(verbs)].map(verb => [verb, to])))
/**
 * Things that may be looked at when “the”, “his”, “my”, “their” or “her” stands before them. The
 * set serves the verbs of all four prepositions, so a word added for “looked at” also counts
 * behind “waited”, “listened” and “knocked”.
 */
const LOOKED = set(`
  clock door window house sky ceiling photograph letter watch road sea river screen map mirror table page boy girl man woman
  dog picture floor ground phone mountain mountains water fire flames stars crowd wall painting body`)
/** How a sentence goes on behind what was looked at. */
const CONTINUING = set(`
  for again and as then when without but from with while before through across like now because until once twice`)
/** "She looked him for a long time." */
const looked: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], who = words[at + 1], next = words[at + 2], after = words[at + 3]
  // The map is turned round from preposition to verbs into verb to preposition. A verb entered
  // under two prepositions would keep only the later one. The exact form is looked up, so each
  // inflected form needs its own entry.
  const to = TOWARDS.get(verb.low)
  // Behind a hyphen or “to” only “look” and “stare” go on, since those are the infinitives in the
  // map that can follow “to”; a past form there belongs to some other construction.
  if (!to || !isVerb(verb) || is(before, '- to') && !is(verb, 'look stare')) return
  // "Since I'd arrived the wall had stayed dry."
  if (verb.low === 'arrived' && has(words.slice(at - 5, at), 'since when after before once until') && words.slice(at + 2).some(isFiniteVerb)) return
  // "It was another voice that spoke them", "She talked him through it", "The blow knocked him for six"
  if (is(verb, 'spoke spoken') && is(before, 'that who which') || is(next, 'through') && is(verb, 'talked nodded') || verb.low === 'knocked' && is(next, 'for')) return
  // "He pointed his phone and took a picture."
  if (verb.low === 'pointed' && next.low === 'phone') return
  // With a person as the object, the sentence must end or go on with one of the listed words.
  // Otherwise the pronoun may belong to what follows.
  const someone = over(next) || is(next, CONTINUING)
  // With a thing, the noun itself has to be known and the word behind it must close the phrase.
  // “He looked the clock.” passes: “clock” is in the set and the full stop ends the clause.
  const something = is(next, LOOKED)
    && (over(after) || is(after, 'and for again as then when but with while before behind in on above'))
  // The word behind the verb decides which test counts. “Him”, “me”, “us” and “them” need the test
  // for a person, while “the”, “his”, “my” and “their” need the one for a thing. “Her” can be
  // either, so one of the two is enough: “looked her for a while” and “looked her window.” both
  // pass.
  if (is(who, 'him me us them') ? !someone : who.low === 'her' ? !someone && !something : !is(who, 'the his my their') || !something) return
  return mark(at, at, `${verb.text} ${to}`, SAYS.replace('%', to))
}

/** Whether the clause is over at a word, and no compound goes on. */
const over = (word: Word): boolean => ends(word) && word.low !== '-'

/**
 * Verbs of motion in the exact forms that are looked up. Some of them also take a direct object,
 * and those pairs are held back by the exceptions further down.
 */
const GOING = set(`
  walk walked walking went go goes going gone came come hurried returned rushed ran drove crept strode headed stepped moved
  crawled limped marched hobbled`)
/** Where somebody goes, so that "to" stands before it. */
const PLACES = set(`
  door window kitchen house car bathroom station table bar counter bed desk stove sink fridge sofa couch hospital airport
  hotel gate cupboard closet elevator church school office phone shop store beach village library restaurant bedroom balcony
  porch fireplace edge mailbox barn cabin`)
/** What people do with such places: they run shops, walk beaches, drive cars and rush doors. */
const DONE: Record<string, ReadonlySet<string>> = {
  ran: set('shop store hotel bar restaurant school office library station hospital house bathroom kitchen phone airport church village'),
  walked: set('beach village edge hospital station'),
  walk: set('beach village edge'),
  walking: set('beach village edge'),
  drove: set('car'),
  rushed: set('door gate counter bar'),
}
/** "He got out of the car and walked the front door." */
const went: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], the = words[at + 1], first = words[at + 2]
  if (!is(verb, GOING) || !isVerb(verb) || !is(the, 'the his her my their') || before.low === '-') return
  // A noun such as “front” or “kitchen” only counts as the first half of a compound if another
  // noun follows. Without that test “the kitchen” alone would be skipped over, and the word behind
  // it would be taken for the place.
  const compound = is(first, 'front back bus train kitchen police bathroom bedroom side garden') && isNoun(words[at + 3])
  // In “walked the front door” with the verb at 5, “front” is at 7 and the place at 8. In “walked
  // the door” the place is at 7 already.
  const place = first.tag === 'JJ' || compound ? at + 3 : at + 2
  const next = words[place + 1]
  // The exceptions go by the exact form of the verb: “ran the shop” is left alone because “shop”
  // stands under “ran”. A form without an entry has no exceptions.
  if (!is(words[place], PLACES) || DONE[verb.low]?.has(words[place].low)) return
  // "Down went the window", "First came the church"
  if (is(verb, 'went came come goes') && the.low === 'the' && !is(before, SUBJECTS) && !is(before, 'and you') && !isNoun(before)) return
  // Behind the place the clause must end or go on with a linking word. Another noun there would
  // mean that the place is only the first part of a longer name.
  if (!over(next) && !is(next, 'and to with where when as in at before without on but')) return
  return mark(at, at, `${verb.text} to`, SAYS.replace('%', 'to'))
}

/** What holds or counts something, with "of" behind it. */
const HOLDING = set(`
  bottle cup glass piece pair couple bunch slice bowl plate bit box bag handful mug jug sip mouthful sheet stack list series
  packet pot tray bucket basket bundle pile scrap drop crowd loaf jar tin can barrel`)
/** "The waiter brought them bottle of wine." */
const holding: Rule = ({ words }, at) => {
  const before = words[at - 1], noun = words[at], of = words[at + 1], what = words[at + 2]
  // The word behind “of” must be a noun or an adjective, so that it is the contents that are
  // named, as “wine” is in “bottle of wine”.
  if (!is(noun, HOLDING) || of.low !== 'of' || !isSmall(noun) || !tagged(what, 'NN NNS JJ')) return
  // Something has to show that a new object begins here: a pronoun such as “them”, a finite verb
  // other than a form of “be”, or one of the listed words. “Her” is not among the pronouns,
  // because “her bottle of wine” already has what it needs.
  const led = is(before, 'him them me us')
    || tagged(before, 'VBD VBZ VBP') && !is(before, 'is are was were am')
    || is(before, 'with from for on into in over buy get have drink bring take')
  return led ? mark(at, at, `a ${noun.text}`, SAYS.replace('%', 'a')) : null
}

/** "He going to tell her the truth." */
const going: Rule = ({ words }, at) => {
  const before = words[at - 1], who = words[at], verb = words[at + 1], next = words[at + 2]
  if (!is(who, 'he she it they we i') || verb.tag !== 'VBG' || who.spoken) return
  // The pronoun must open a sentence or a clause. Behind other words, “he” with an “-ing” form may
  // be part of a construction that is complete.
  if (!is(before, 'EDGE but because that when while if so')) return
  if (!is(verb, 'going trying looking waiting standing sitting wearing holding getting thinking coming talking')) return
  // "He looking at her, she at him", and whatever has its verb later
  if (words.slice(at + 2).some((word, no) =>
    word.low === ',' && no < 12 && !is(words[at + 3 + no], 'but and so') || isFiniteVerb(word) && no < 4)) return
  // The test above lets a comma pass if “but”, “and” or “so” follows it. Here a comma directly
  // behind the “-ing” form still ends the matter, whatever comes next.
  if (next.low === ',') return
  const many = is(who, 'they we')
  // Person and number pick both forms: “they” gives “were” and “are”, “I” gives “was” and “am”,
  // “he” gives “was” and “is”.
  const was = many ? 'were' : 'was', now = many ? 'are' : who.low === 'i' ? 'am' : 'is'
  // The tense cannot be told from the sentence, so both are offered: “He going” becomes “He was
  // going” or “He is going”. The message names only the past form.
  return mark(at, at + 1, [`${who.text} ${was} ${verb.text}`, `${who.text} ${now} ${verb.text}`], SAYS.replace('%', was))
}

/** "I don't want talk about it." */
const toless: Rule = ({ words }, at) => {
  const before = words[at - 1], verb = words[at], next = words[at + 1], after = words[at + 2]
  if (!is(verb, 'want wanted wants wanting') || !isVerb(verb)) return
  if (!is(before, SUBJECTS) && !is(before, "you n't not really just only never always to who") && !isNoun(before)) return
  // A doubled “want want” is left out here, as putting “to” between the two would not mend it.
  if (!may(next, 'VB') || !isSmall(next) || next.low === 'want') return
  // Kept as a function because two places below give the same answer. It marks only the second
  // verb, so “want” stays as written.
  const right = () => mark(at + 1, at + 1, `to ${next.text}`, SAYS.replace('%', 'to'))
  // A word that can be nothing but a verb in this place needs no further proof and gets its “to”
  // at once. The others have to pass the tests below.
  if (!may(next, 'NN NNS JJ RB IN DT VBD VBN')) return right()
  // What is a noun as well, as in "he wants help with it"
  if (!is(next, 'talk sleep go help leave look fight dance play run walk hear see know be start try stay think')) return
  // The word behind helps to tell verb from noun. “Talk about” goes through, while “talk” before a
  // word that is not listed is left alone.
  if (!is(after, 'about to with on at the his her my him me them you it home away in')) return
  // “Help”, “sleep” and “play” read as nouns before these prepositions, so “wants help with it”
  // gives nothing, but “wants help him” becomes “to help him”.
  return is(next, 'help sleep play') && is(after, 'with in on at to') ? null : right()
}

/** Things of which nobody speaks without an article behind a preposition, whatever else may be left out. */
const THINGS = set(`
  door window kitchen clock drawer bottle coat jacket shirt belt bowl lamp hall lap sack chest ceiling yard blanket lantern
  bucket lid cabin photograph throat knee park library sofa couch carpet button doorway bedroom bathroom lake nest wheel
  apartment knife jar pot tent shoe hammer coffin horizon elevator garden cottage branch basket fence cabinet envelope desk
  chair box bag cup restaurant hotel river bridge roof porch counter stove fridge mirror pillow sink driveway mailbox suitcase
  wallet purse notebook staircase barn attic basement cellar corridor hallway gate table wall floor car bus truck station
  street house room shelf pocket cupboard closet oven balcony sidewalk pavement curb airport bar museum cafe`)
/** Where such a thing stands without one all the same. */
const FREE: Record<string, ReadonlySet<string>> = {
  at: set('table sea desk office'),
  in: set('office chest pocket bottle box car bar hotel house room'),
  on: set('table floor street desk air wall bus car chair'),
  to: set('table floor market wall door house station office room ceiling'),
  from: set('table floor wall door house station office room ceiling'),
}
/**
 * “Of” is missing on purpose from this set: it is tested apart below, since it needs a word such
 * as “end” or “edge” before it.
 */
const PREPOSITIONS = set(`
  in into on onto at from through behind under across toward towards beside against near inside to along past around over`)
/**
 * Past forms that take a thing as their object. Several are adjectives or participles too, as in
 * “closed door”, so the rule also asks for the tag of a past tense and for a subject, “and”,
 * “then” or a comma before it.
 */
const HANDLED = set('opened closed shut locked unlocked crossed reached grabbed dropped entered left lifted slammed')
/** "She put the letter back in drawer", "He opened door and went out" */
const articleless: Rule = ({ words }, at) => {
  const before = words[at - 1], noun = words[at], next = words[at + 1]
  if (noun.tag !== 'NN' || !is(noun, THINGS) || !isSmall(noun) || noun.spoken || !noun.space) return
  // "They left room for a seventh", "We dined in hall", "He put the car in park"
  if (noun.low === 'room' && next.low === 'for' || before.low === 'in' && is(noun, 'hall park')) return
  // Only adjectives from this list are taken into the phrase. With any other one, the word before
  // the noun counts as the edge, and none of the four cases below fits.
  const adjective = before.tag === 'JJ'
    && is(before, 'top front old small big little dark empty back bottom wooden red white black new open large')
  // From here on positions count from the start of the phrase. In “in top drawer” with “drawer” at
  // 8, the phrase starts at 7, the edge “in” is at 6, and the two words before it are at 5 and 4.
  const from = adjective ? at - 1 : at
  const the = words[from - 3], outer = words[from - 2], edge = words[from - 1]
  // Fixed phrases are excused only when the noun stands bare. “At table” is left alone, while “at
  // small table” is still looked at.
  const inside = is(edge, PREPOSITIONS) && tagged(edge, 'IN TO RP') && !(from === at && FREE[edge.low]?.has(noun.low))
  const part = edge.low === 'of' && is(outer, 'end middle edge top bottom side front out') && !is(noun, 'house car')
  const handled = is(edge, HANDLED)
    && edge.tag === 'VBD'
    && (is(outer, SUBJECTS) || is(outer, 'and , then') || outer.tag === 'NNP')
  // The particle must belong to a past verb, as in “climbed out window”; the same word as a
  // preposition falls under the first case.
  const gone = edge.tag === 'RP' && outer.tag === 'VBD' && is(edge, 'out up down off')
  if (!inside && !part && !handled && !gone) return
  // "The man in doorway laughed"
  const subject = next.tag === 'VBD' && is(edge, 'behind in on at beside near under') && isDeterminer(the)
  // The thing must come at the end of its phrase, or else it may be the first half of a compound
  // such as “kitchen table”. A past verb behind it is accepted only for a subject like the one
  // above.
  if (!subject && !goesOn(next)) return
  // "From door to door", "hand on knee", and notes that leave out every article
  const others = words.filter((_, no) => no < from || no > at)
  // The phrase itself is taken out first, since otherwise the noun would always find itself. A
  // second use of the word elsewhere points to a set pair.
  if (others.some(({ low }) => low === noun.low)) return
  // A bare noun before the preposition, as in “hand on knee”, makes a pair without articles. With
  // a determiner, a possessive or an adjective before that noun, the search goes on.
  if (isNoun(outer) && !tagged(the, 'DT PRP$ JJ POS')) return
  if (next.low === 'and' && isNoun(words[at + 2])) return
  // “To” is allowed only before an infinitive, as in “opened door to look”. Before anything else
  // it may be the second half of “from … to …”.
  if (next.low === 'to' && words[at + 2].tag !== 'VB') return
  // The rest of the sentence must have a finite verb and an article, a possessive or a pronoun.
  // This shows that the writer uses full sentences, so that the gap stands out.
  if (!has(others, 'the a an his her my their he she they we i') || !others.some(isFiniteVerb)) return
  // An adjective that was taken in is part of the replaced text, so “top drawer” becomes “the top
  // drawer” and the article lands before both words.
  return mark(from, at, `the ${textOf(words, from, at)}`, SAYS.replace('%', 'the'))
}

/** Whether a sentence may go on or end with this word behind a thing. */
function goesOn(next: Word): boolean {
  // A dash or hyphen, a lone closing quotation mark and a lone closing bracket do not count as an
  // end here, because the phrase may be quoted or run on.
  if (ends(next)) return !/^-|^["”)]$/.test(next.low)
  return next.space
    && is(next, 'and to with when where while as but before until at in on he she they behind for without')
}

/**
 * Adjectives said of a state of affairs rather than of a person. They are asked for only when the
 * verb opens the sentence, where the person could have been left out instead.
 */
const IMPERSONAL = set(`
  difficult easy hard possible impossible important necessary better best useful useless dangerous essential common interesting
  clear obvious true sad strange`)
/** "Is very difficult to find a job." */
const itless: Rule = ({ words }, at) => {
  const before = words[at - 1], be = words[at], next = words[at + 1]
  // Questions are out altogether, because there the verb rightly stands before its subject.
  if (!is(be, 'is was') || be.spoken || has(words, '?')) return
  // "In my opinion, is better to wait."
  const behindComma = before.low === ','
    && be.low === 'is'
    && is(next, 'better important necessary difficult easy possible good')
    && tagged(words[FIRST], 'IN RB')
    && !words.slice(0, at).some(isFiniteVerb)
  // Without the special case of the comma, the verb must open the sentence or follow “think”,
  // “because” or “that”, where a subject is due.
  if (!behindComma && !is(before, 'EDGE think because that')) return
  // “That” is often the subject itself or refers back to a noun, as in “a thing that is hard to
  // find”. Only behind “think”, “believe”, “know” or “say” does it open a clause that lacks one.
  if (before.low === 'that' && !is(words[at - 2], 'think believe know say')) return
  // One adverb may stand between verb and adjective: in “Is very difficult to find” the adjective
  // is two words behind the verb, in “Is difficult to find” one.
  const place = is(next, 'very so too really not') ? at + 2 : at + 1
  // Whoever keeps a diary leaves himself out: "Was too tired to eat", "Was nice to Mother".
  if (isEdge(before) && !is(words[place], IMPERSONAL)) return
  if (!tagged(words[place], 'JJ JJR') && words[place].low !== 'better') return
  // These adjectives describe a person before “to”, so the missing subject would be “he” or “she”
  // and not “it”.
  if (is(words[place], 'able unable ready glad supposed due about')) return
  // “To”, “that” or “for” has to follow at once, as it brings in what the “it” stands for. “Is
  // very difficult to find a job” passes and gets “it is”; “Is very difficult.” gives nothing.
  return is(words[place + 1], 'to that for') ? mark(at, at, `it ${be.low}`, 'Here “it” is missing.') : null
}

/**
 * The first entry of each list is the name its rules are bundled under. A rule that is written
 * above but not listed here is not part of the export.
 */
export const MISSING = rules(
  ['ENGLISH_MISSING', beless, reasonTo, littleWords, looked, went, holding, going, toless, articleless],
  ['ENGLISH_IT', itless],
)

/*
 * Finds compounds written as two words, such as “him self”, and the opposite slip, one word where
 * two belong, such as “everyday” for “every day”. Most of this sits in two tables, whose rows hold
 * the searched words in brackets, the neighbours they need or must not have, and the replacement
 * behind “>”. Where the verb or the whole clause decides, the rules `into` and `anyway` look at
 * the words themselves: they take the word list and a position, leave at the first test that fails
 * and otherwise mark two words. `APART` gathers tables and rules under two ids.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { back, has, is, isDeterminer, isVerb, may, set, tagged } from '../reading/words'

// One word written as two: "Some body was there."

/** "He did it him self." */
const halves = table('This is one word: “%”.', `
  [him self] > himself
  [her self] > herself
  [my self] > myself
  [your self] > yourself
  [it self] > itself
  [them selves] > themselves
  [our selves] > ourselves
  [some thing] !or > something
  [some where] > somewhere
  [no where] > nowhere
  [some how] > somehow
  [some times] !when|in|of > sometimes
  the|this|that|every|late|early|one [after noon] > afternoon
  [grand mother] > grandmother
  [grand father] > grandfather
  [bed room] > bedroom
  [bath room] > bathroom
  [with out] > without
  went|go|came|come|wait|waited|stood|looked|was|step|stepped|ran|walked [out side] > outside
  went|go|came|come|wait|waited|was|step|stepped|ran|walked [in side] > inside
  [through out] the|his|her|my > throughout
  [al though] > although
  [other wise] > otherwise
  [like wise] > likewise
  !to|they|we|you|MODAL [break fast] STOP|and|in|was > breakfast
  [birth day] > birthday
  [week end] > weekend
  [foot steps] > footsteps
  [foot step] > footstep
  [foot prints] > footprints
  [finger tips] > fingertips
  [finger nails] > fingernails
  a|bad|terrible [head ache] > headache
  [eye brows] > eyebrows
  [eye brow] > eyebrow
  [eye lids] > eyelids
  [eye lashes] > eyelashes
  [fore head] > forehead
  !THE|PRP$|POS|one|with|of|JJ [bare foot] > barefoot
  [sun light] > sunlight
  at|before|after|until|till|by|beautiful|next|this [sun set] > sunset
  at|before|after|until|till|by|beautiful|next|this [sun rise] > sunrise
  [moon light] > moonlight
  [day light] > daylight
  [day dream] > daydream
  [key hole] > keyhole
  [note book] > notebook
  [news paper] > newspaper
  [snow flakes] > snowflakes
  [rain coat] > raincoat
  [rain bow] > rainbow
  [fire place] > fireplace
  [farm house] > farmhouse
  [home work] STOP|and|for > homework
  [back pack] > backpack
  [suit case] > suitcase
  [tooth brush] > toothbrush
  [book shelf] > bookshelf
  [butter fly] > butterfly
  [be cause] > because
  [be fore] > before
  [be hind] > behind
  [a lone] STOP|in|and|on|with > alone
  [a live] STOP|and|in > alive
  [a sleep] STOP|in|on|and > asleep
  was|were|is|am|are|lay|lie|lying|stay|stayed|kept|keep|still|wide|half|been|me|him|her|us|them [a wake] STOP|all|for|and > awake
  walked|looked|turned|ran|went|came|stood|drove|wandered|spun [a round] !of > around
  ran|walked|came|leaned|went [a cross] the|his|her|my > across
  once|over|then|back|never|him|her|them|it [a gain] STOP|and > again
  were|was|is|had|'s [all ready] VBN|left|finished|gone|there|late|dark|too|asleep|on|in|at|knew|seen|a > already
  were|was|is|had|'s|SUBJECT|it [all most] !of|all > almost
  for [awhile] > a while
  [apart] of THE|it|them|me|him|her|us|something|life > a part
  [a part] from OBJECT|that|this > apart
  [everyone] of us|them|these|those|his|her|my|the > every one
  [anyone] of us|them|these|those|his|her|my|the > any one
  it|there|he|she|that|they|this [maybe] a|too|the|that|best|time|better|better|just|hard|true > may be
  START [may be] SUBJECT|it|you|the|there|that|this|I > maybe
`)

/** "They saw every thing." */
const compounds = table('Here this is one word: “%”.', `
  [some body] VBZ|VBP|VBD|MD|else|. > somebody
  [any|every body] else|knows|knew|likes|thinks|wants|loves > anybody|everybody
  [no body] knows|knew|wants|wanted|likes|liked|else > nobody
  [any|every|some thing] !or > anything|everything|something
  [no thing] is|was|else|. > nothing
  [some|any|no|every where] .|else|in|near|to|and|i|he|she|we > somewhere|anywhere|nowhere|everywhere
  [some how] .|SUBJECT|it|the|managed > somehow
  [some times] SUBJECT|it|the|. > sometimes
  [my|him|her|it|your self] > myself|himself|herself|itself|yourself
  [them|our selves|selfs] > themselves|ourselves
  [with out] THE|OBJECT|VBG|any|a|NN|NNS|me > without
  [in side] the|of|THE|. > inside
  [out side] the|of|THE|.|and|in > outside
  [up|down stairs] STOP|to|when > upstairs|downstairs
  [to gether] > together
  [al ready] > already
  [al ways] > always
  [mean while] > meanwhile
  [how ever] , > however
  [never the less] > nevertheless
  [grand mother|father|parents|son|daughter|children|child|ma|pa] > grandmother|grandfather|grandparents|grandson|granddaughter|grandchildren|grandchild|grandma|grandpa
  [birth day] > birthday
  !first|second|third|high|low|middle|upper|lower|working|world [class room|rooms|mate|mates] > classroom|classrooms|classmate|classmates
  [bed room|rooms] > bedroom|bedrooms
  [bath room|rooms] > bathroom|bathrooms
  [week end] .|i|we|he|she|they|and|in|at|to|with > weekend
  [news paper|papers] > newspaper|newspapers
  my|your|his|her|our|their|the|some|much|no|any|of|do|did|does|doing [home work] .|and|for|to|in|was|is|every > homework
  do|did|does|done|doing|with|some|of|all the|my|her? [house work] > housework
  [house wife|wives] > housewife|housewives
  !a|one|his|her|my|each|left|right|other|no [foot ball|step|steps|print|prints] > football|footstep|footsteps|footprint|footprints
  [basket ball] > basketball
  [girl|boy friend] > girlfriend|boyfriend
  [girl|boy friends] > girlfriends|boyfriends
  [air port|plane|planes|ports] > airport|airplane|airplanes|airports
  [sun light|flower|glasses] > sunlight|sunflower|sunglasses
  in|of|bright|warm|some|beautiful the? [sun shine] .|and > sunshine
  [moon light] > moonlight
  [tooth brush|paste|ache] > toothbrush|toothpaste|toothache
  [head phones|quarters|light|lights] > headphones|headquarters|headlight|headlights
  a|bad|terrible|strong|have|had|has [head ache|aches] > headache|headaches
  [under stand|neath] > understand|underneath
  [under stood] > understood
  [every|no where] > everywhere|nowhere
  the|a|my|his|her|your|their|our [back ground|pack] .|and|of|in|was|with|is|to > background|backpack
  [key board] > keyboard
  [note book|books] > notebook|notebooks
  [snow man|ball|balls|flake|flakes] > snowman|snowball|snowballs|snowflake|snowflakes
  [rain coat|bow] > raincoat|rainbow
  [police man|men|woman] > policeman|policemen|policewoman
  [fire man|men|works|place|fighter|fighters] > fireman|firemen|fireworks|fireplace|firefighter|firefighters
  [book shelf|shelves] > bookshelf|bookshelves
  have|had|has|for|eat|ate|after|before|my|our [break fast] > breakfast
  this|that|the|every|in|all|sunday|monday|saturday|friday|good|late [after noon] > afternoon
  [mid night] > midnight
  [life time|style] > lifetime|lifestyle
  [day dream|light|dreaming|break] > daydream|daylight|daydreaming|daybreak
  [step mother|father|sister|brother] > stepmother|stepfather|stepsister|stepbrother
  [play ground] > playground
  [eye brow|brows|lashes|lids|sight] > eyebrow|eyebrows|eyelashes|eyelids|eyesight
  [finger nail|nails|tips|prints|print] > fingernail|fingernails|fingertips|fingerprints|fingerprint
  [door way|bell|step|knob] > doorway|doorbell|doorstep|doorknob
  [stair case|way] > staircase|stairway
  [rail way|road] > railway|railroad
  BE|so|was|were [heart broken] > heartbroken
  a|of|much [heart ache] > heartache
  [thunder storm] > thunderstorm
  [green house] effect|gases|gas > greenhouse
  fell|fall|falls|falling|half|fast [a sleep] > asleep
  i|he|she|they|baby was|were|is|am [a sleep] > asleep
  wide|lay|stay|stayed|kept|half [a wake] > awake
  i|he|she|they|baby was|were|is|am [a wake] > awake
  was|were|is|are|still|be|stay|me|him [a live] STOP|when > alive
  turned|turn|look|looked|walked|went|moved|gathered [a round] .|the|and > around
  straight|far|right|go|went|walked|look|looked [a head] .|of|and > ahead
  once|back|never [a gain] STOP > again
  all|left|was|is|me|him|her|live|lived|leave [a lone] STOP|because > alone
  [can not] VB|be|. > cannot
  START|and|but|, [may be] SUBJECT|it|there|you > maybe
  went|ran|walked|drove|moved|go|far|run|right|threw|turned|fly|flew|put|give|gave|stay|passed|looked [a way] .|from|with|and|when > away
  BE|'m [all ready] VBN|gone|left|late|dark > already
  sailed|got|ran|fell|drove|jumped|climbed|burst|threw|dived|crashed|bumped [in to] the|a|his|her|my > into
  SUBJECT|it|you|this|that|there [maybe] JJ|VBN|VBG|a|the|in|at|able|CD|late > may be
  ^ SUBJECT VB*|VBD|MD THE NN [everyday] STOP > every day
  ^ SUBJECT VB*|VBD|MD NN|it|up? [everyday] STOP > every day
  VB*|VBD|home|there|here|school|work|him|her|it|me|them|english|up|milk|coffee|exercise [everyday] STOP > every day
  START [everyday] SUBJECT|it|the|my > every day
  an [every day] NN|JJ > everyday
  START|, [a part] from > apart
  be|is|was|are|become|became|been|were|part [apart] of > a part
  !give|gives|gave|giving|given|way [in to] the|a|his|her|my|their|its room|house|kitchen|car|water|woods|forest|river|bag|air|garden|pocket|hole|sea|lake|night|dark|darkness|hall|bathroom|bedroom|office|building > into
  [in front] THE NN* . > in front of
`)

/** Verbs that take something inside. "He came in to the smell of bacon", "we moved in to the sound of hammers" are right. */
const INSIDE = /^(?:bump|burst|chang|climb|crash|creep|crept|cut|develop|div|dove|driv|drove|fall|fell|flew|flow|fly|get|got|grew|grow|jump|pack|plung|pour|put|ran|run|sail|sank|sink|slip|sneak|squeez|stuff|threw|throw|transform|translat)/
/** "He ran in to the house." */
const into: Rule = ({ words }, at) => {
  // The position is that of “in”, so the rule looks one or two words back and two ahead. `to.low`
  // is read as soon as “in” matches, so the list needs an entry behind that word even where the
  // text stops.
  const before = words[at - 1], inside = words[at], to = words[at + 1], next = words[at + 2]
  // An object may stand between the verb and “in”. In “He threw it in to the fire” the word before
  // is “it”, so the verb is taken from two places back, “threw”; in “He ran in to the house” it is
  // “ran” itself.
  const verb = is(before, 'him her it them me us') ? words[at - 2] : before
  // `INSIDE` compares only the beginning of the word, which lets “jump” cover “jumped” and
  // “jumping” but also lets “cut” match “cutlery”. `isVerb` is therefore needed as well, to keep
  // nouns with such a beginning out.
  if (inside.low !== 'in' || to.low !== 'to' || !INSIDE.test(verb.low) || !isVerb(verb)) return
  // What follows must look like the start of a noun phrase. A word that could also be a plain verb
  // is refused unless it is a determiner, because “He ran in to help” has an infinitive behind
  // “to”, and “into help” would be wrong.
  if (!tagged(next, 'DT PRP$ NN NNS NNP NNPS JJ') || may(next, 'VB') && !isDeterminer(next)) return
  // These nouns pass the test above, yet “They ran in to dinner” means that they came in for it,
  // so the two words stay apart.
  if (is(next, 'dinner lunch breakfast supper tea work town')) return
  return mark(at, at + 1, 'into', 'Here this is one word: “into”.')
}

/** "He picked up his coat any way and walked out." */
const anyway: Rule = ({ words }, at) => {
  const before = words[at - 1], any = words[at], way = words[at + 1], next = words[at + 2], after = words[at + 3]
  if (any.low !== 'any' || way.low !== 'way') return
  // The clause runs from behind the nearest punctuation mark up to “any”. In “It rained, but he
  // went any way.” it is “but he went”, so the tests below see nothing of “It rained”.
  const clause = words.slice(back(words, at - 1, ', ; : . ! ? " “ ”') + 1, at)
  // There are two ways to be sure. Here the clause begins with “but” and the sentence stops right
  // behind “way”, which gives the sense of “in spite of that”.
  const although = clause[0]?.low === 'but' && is(next, '. !')
  // The other way is a second action in the past: “and” with a VBD behind it, as in “any way and
  // walked out”. Without either, “any way” may well be a way, and nothing is marked.
  if (!although && !(next.low === 'and' && after.tag === 'VBD')) return
  // The clause must be complete before “any”: a noun, a particle or an object pronoun has to stand
  // there, like “coat” in “picked up his coat any way”. Verbs that need no object, such as “went”,
  // count only in the “but” case.
  if (!tagged(before, 'NN NNS RP') && !is(before, 'him her it them me us') && !(although && is(before, 'went did came left stayed tried'))) return
  // A plain past statement is required. “He couldn't help her any way” fails because “n't” is a
  // word of its own in the list and belongs to `NOT_SURE`; a clause without a VBD fails too.
  if (!clause.some(({ tag }) => tag === 'VBD') || has(clause, NOT_SURE)) return
  return mark(at, at + 1, 'anyway', 'Here this is one word: “anyway”.')
}
/** With these "any way" is a way: "He couldn't help her any way." */
const NOT_SURE = set("n't not never no nothing nobody without if whether hardly could can would might may")

/**
 * Pairs such as “birth day” and “week end” stand in both tables, often with different neighbours:
 * `halves` takes “week end” anywhere, `compounds` only before certain words. Whoever changes or
 * removes such a pair has to look at both rows, since the other one goes on matching under its own
 * id.
 */
export const APART = rules(
  ['ENGLISH_TYPED', halves],
  ['ONE_WORD', compounds, into, anyway],
)

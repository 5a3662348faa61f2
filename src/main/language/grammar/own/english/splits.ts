/*
 * Joins words that were wrongly split, splits those wrongly joined, and takes the apostrophe out
 * of a family's plural name. Many pairs are also good English apart, so their rows ask for more
 * context: “a lone” becomes “alone” before a stop or “in”, but “a lone wolf” is left. The plural
 * needs a rule by hand because its answer is built from the name itself.
 */
import { mark, type Rule } from './marks'
import { table } from './rows'
import { is, isName } from './words'

// One word written as two, and two written as one.

const split = table('This is one word: “%”.', `
  [him self] > himself
  [her self] > herself
  [my self] > myself
  [your self] > yourself
  [it self] > itself
  [them selves] > themselves
  [our selves] > ourselves
  [some thing] > something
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
  [break fast] STOP|and|in|was > breakfast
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
  [bare foot] > barefoot
  [sun light] > sunlight
  [sun set] STOP|and|over|was > sunset
  [sun rise] > sunrise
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
  [a wake] STOP|all|for|and > awake
  walked|looked|turned|ran|went|came|stood|drove|wandered|spun [a round] !of > around
  ran|walked|came|leaned|went [a cross] the|his|her|my > across
  once|over|then|back|never|him|her|them|it [a gain] STOP|and > again
  were|was|is|had|'s [all ready] VBN|gone|there|late|dark|too|asleep|on|in|at|knew|seen|a > already
  were|was|is|had|'s|SUBJECT|it [all most] !of|all > almost
  for [awhile] > a while
  [apart] of THE|it|them|me|him|her|us|something|life > a part
  [a part] from OBJECT|that|this > apart
  [everyone] of us|them|these|those|his|her|my|the > every one
  [anyone] of us|them|these|those|his|her|my|the > any one
  it|there|he|she|that|they|this [maybe] a|too|the|that|best|time|better|better|just|hard|true > may be
  START [may be] SUBJECT|it|you|the|there|that|this|I > maybe
`)

/** "The Miller's live next door." */
const family: Rule = ({ words }, at) => {
  const [the, name, own, verb] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  // The name must be typed with one capital and small letters behind it, and be known as a name,
  // so “the miller's” and “the BBC's” are passed over.
  if (the.low !== 'the' || !/^\p{Lu}\p{Ll}+$/u.test(name.text) || !isName(name)) return
  if (!is(own, "'s ’s")) return
  // The verb proves that the family itself is the subject. In “the Miller's house” a thing
  // follows, the apostrophe is right and the rule ends here. “Live” is listed and “lives” is not,
  // because a plural is wanted.
  if (!is(verb, 'live lived were are have had moved came went invited always never arrived left')) return
  // Names that end on a hissing sound take “es”: “Jones” gives “Joneses” and “Fox” gives “Foxes”,
  // while “Miller” gives “Millers”. A final “y” stays, as is usual with names: “Kennedys”. The
  // mark covers the name and its “'s” but not “the”.
  return mark(at + 1, at + 2, /(?:s|x|z|ch|sh)$/.test(name.text) ? `${name.text}es` : `${name.text}s`, 'A family’s name has no apostrophe in the plural.')
}

/**
 * `family` goes under the apostrophe id, since that sign is what is wrong there; the joined and
 * split words count as typing slips.
 */
export const SPLITS: [string, Rule][] = [['ENGLISH_APOSTROPHE', family], ['ENGLISH_TYPED', split]]

/*
 * Narrows the list of tags a word may carry, so that rare readings such as “go” as a noun do not
 * get in the way. The function looks the word up in the sets of verb forms, picks a pattern for
 * the tags worth keeping, and filters by it. If nothing would be left, the full list comes back.
 * The sets of people and of countable nouns play no part in this and are only offered to other
 * modules.
 */
import { set } from './words'

// A dictionary lists what a word can be at all: "go" is a noun too. These are the words that are nearly always verbs.

const PLAIN = set(`
  affect be bother bring build burn buy cancel carry choose climb come die do eat explain feel fill find finish forget gather
  get give go grab hang hear hire initiate insert invite join keep know learn leave let lose make marry meet melt mention
  multiply pass pay pick preserve produce refuse remember remove sail say see seek sell send serve sing sit speak steal suck
  swim take teach tell think throw tie trim try understand wait wan want wear write cry die fly forgive lend lie listen borrow`)
/**
 * For these only the simple past stays: “saw” with the tags NN, VB and VBD is left with VBD, so
 * the tool is no longer seen.
 */
const PAST = set(`
  ate became began broke came did drank drew drove fell flew forgot froze gave grew hid knew rang rode rose sang sank saw
  shook shrank spoke sprang stank stole strode swam swore threw took tore went woke wore wrote chose blew bit rode awoke`)
/**
 * For these only VBG stays, so the noun in “the reading” is given up as well when VBG is among the
 * tags.
 */
const DOING = set(`
  accepting asking becoming bringing buying calling causing coming considering demanding doing eating entering facing flying
  following getting giving going happening helping holding inviting joining keeping knowing laughing leaving letting living
  looking losing making opening participating paying picking playing putting raising remaining returning saying seeing seeking
  selling sending showing sitting sleeping speaking staying stealing talking taking telling thinking trying using visiting
  waiting walking wanting watching wearing wondering working writing raining snowing learning studying driving running singing
  crying swimming reading`)

/** Who can do something. */
export const SOMEONE = set(`
  man woman boy girl child mother father brother sister uncle aunt grandmother grandfather teacher doctor captain king queen
  soldier farmer baker friend neighbor neighbour husband wife son daughter driver waiter nurse dog cat horse wolf fox prince
  princess lady gentleman student policeman sailor priest writer painter cook maid servant stranger boss guard thief hunter
  fisherman shopkeeper cousin nephew niece baby mum mom dad grandma grandpa lawyer judge officer pilot singer actor actress
  poet knight witch wizard giant dragon lion bear monkey elephant rabbit mouse professor`)

/** Things and people that are counted, so that one of them takes an article. */
export const COUNTED = set(`
  car house dog cat book chair table window door key phone computer bag coat hat shirt dress jacket boy girl woman child
  friend brother sister baby teacher student doctor nurse lawyer engineer driver singer actor writer farmer soldier apple
  orange egg banana tree flower garden room kitchen bathroom bedroom village street road river lake mountain hill island beach
  boat ship plane bike bicycle horse bird cow pig letter story song film movie picture photo camera guitar ball pen pencil
  knife fork spoon plate cup bottle box lamp clock ring umbrella wallet purse ticket map gun sword shop restaurant hotel
  cinema museum supermarket airport station factory bridge castle tower roof wall floor garage sofa desk shelf mirror pillow
  blanket towel brush comb scarf sweater skirt suit tie belt pocket button basket bucket ladder hammer candle newspaper
  magazine dictionary notebook envelope stamp postcard present party wedding job problem question mistake idea dream plan
  accident headache neighbor neighbour cousin uncle aunt grandmother grandfather boyfriend girlfriend husband wife daughter
  son tail leg arm nose mouth finger neck shoulder knee boss secretary waiter cook dentist student apartment flat laptop radio
  fridge toy doll kite`)

/** The tags of a word without those it hardly ever has. */
export function usual(low: string, tags: string[]): string[] {
  // The first test that fits decides. “Feed” must come first, because it ends in “ed” without
  // being a past form. The last test asks for VBD among the tags, which keeps words like “hundred”
  // out, and then drops adjectives and nouns: VBD, VBN and JJ become VBD and VBN.
  const kept = low === 'feed'
    ? /^VBP?$/
    : /^(?:found|felt|bought|brought|thought)$/.test(low)
    ? /^VB[DN]$/
    : PLAIN.has(low)
    ? /^(?:VBP?|VBN|VBD)$/
    : PAST.has(low) ? /^(?:VBD)$/ : DOING.has(low) ? /^VBG$/ : low.endsWith('ed') && tags.includes('VBD') ? /^(?!JJ|NN)/ : null
  const left = kept ? tags.filter(tag => kept.test(tag)) : tags
  // A word is never left without a tag if it had one. When no pattern applied or all tags fell
  // out, this is the very array that was passed in and not a copy, so a caller that changes the
  // result changes its own list.
  return left.length ? left : tags
}

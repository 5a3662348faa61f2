/*
 * Suggests the right word where one that sounds like it was written, judging by the words around
 * it. When the module loads, the rows of the table are parsed into a map from each wrong word to
 * its candidates. The rule then runs at one position of a line: it looks the word up, tests
 * whether it stands in the right sort of place, and searches the neighbourhood for one word of the
 * company. Both tests must pass, since either alone would catch too many correct sentences. The
 * first candidate that passes gives the mark, so the order of rows with the same wrong word
 * matters.
 */
import { SUBJECTS } from './clause'
import { ends, isNoun, mark, set, type Line, type Rule, type Word } from './line'

// Words that sound like others, and the company that tells them apart: whoever writes of a horse's "main" means its mane.
// A row has the wrong word, the right one, the place where it is looked for and the words that must stand near it.

/** The places where a word is mistaken: that of a noun, of a verb, of an adjective, or any. */
const PLACES: Record<string, (words: Word[], at: number) => boolean> = {
  // Two tests: something that leads up to a noun stands in front, by tag or as one of the listed
  // words, and no noun, adjective or number follows, for then the word would merely describe what
  // comes next. The second pattern has no end anchor, so NNS, NNP and JJR are refused too. A
  // hyphen behind makes the word part of a compound. Both neighbours are read unchecked, so a word
  // must stand on either side of `at`.
  noun: (words, at) => (/^(?:DT|PRP\$|POS|JJ[RS]?|CD)$/.test(words[at - 1].tag) || /^(?:of|in|on|with|for|by|from|into|and|or|out|like|onto)$/.test(words[at - 1].low)) && !/^(?:NN|JJ|CD)/.test(words[at + 1].tag) && words[at + 1].low !== '-',
  // A verb is recognised by what can be its subject or helper: a pronoun, a modal, “to”, a name,
  // or a noun that itself has a determiner, adjective or noun in front, as in “the old dog”.
  verb: (words, at) => {
    const before = words[at - 1]
    // The last part takes back one case that the word list lets in: “and” straight after an
    // ordinary noun more likely joins two nouns than two verbs. In “the wine and peal” the word is
    // therefore not taken for a verb, whereas “he and …” still counts, because “he” is a subject.
    return (SUBJECTS.has(before.low) || /^(?:MD|TO|NNP)$/.test(before.tag) || /^(?:you|it|who|n't|not|and|then|had|have|has|never|to|let|they|'d|'ve)$/.test(before.low) || isNoun(before) && /^(?:DT|PRP\$|JJ|NNS?)$/.test(words[at - 2].tag)) && !(before.low === 'and' && isNoun(words[at - 2]) && !SUBJECTS.has(words[at - 2].low))
  },
  kind: (words, at) => {
    const [before, next] = [words[at - 1], words[at + 1]]
    // An adjective stands in one of two ways. Either it follows a verb like “was” or a word of
    // degree and the phrase ends or goes on with a connecting word, or it stands between a
    // determiner, adjective or preposition and a noun. In “by shear luck” the second way holds:
    // “by” is a preposition and “luck” a noun, and “luck” is also the company that leads to
    // “sheer”.
    return /^(?:is|was|are|were|be|been|'s|'re|'m|looked|felt|seemed|grew|went|turned|very|so|too|pulled|stretched|drawn)$/.test(before.low) && (ends(next) || /^(?:and|with|as|in|on|by|from|that|when|but)$/.test(next.low)) || /^(?:DT|PRP\$|JJ|IN)$/.test(before.tag) && isNoun(next)
  },
  // For forms such as “peddling”, which can stand nearly anywhere, the company decides alone.
  any: () => true,
}

/** How many words off the company may stand. */
const NEAR = 8

/**
 * One candidate for a wrong word. The place is kept as the function itself, so the rule calls it
 * without another lookup by name.
 */
interface Pair { right: string; place: (words: Word[], at: number) => boolean; company: ReadonlySet<string> }

/**
 * The list keeps the candidates in the order of the rows. “pallet” has two: with “taste” nearby it
 * becomes “palate”, with “painter” it becomes “palette”.
 */
const PAIRS = new Map<string, Pair[]>()
// Words are compared exactly as they stand here, in lower case, so a plural needs its own row
// (“soul sole”, “souls soles”) and its own entry in the company (“shoe boot shoes boots”). A pair
// works in one direction only; the way back is another row, usually with other company. The fields
// are parted by single spaces, because the split below would turn a second space into an empty
// field and shift the rest.
for (const row of `
  plain plane noun airport pilot landed fly flight runway boarded passengers landing takeoff airline
  sole soul noun heaven devil prayed mercy immortal hell
  soul sole noun shoe boot shoes boots sandal
  souls soles noun shoe boot shoes boots feet
  tail tale noun told tell telling fairy bedtime storyteller
  tale tail noun dog cat wagged wag wagging horse fox swished dragon puppy
  tales tails noun dogs cats wagged wag wagging horses swished
  hare hair noun combed brushed brush comb curly blond blonde shoulders ponytail braid eyes
  heal heel noun boot shoe turned spun spur
  heals heels noun boots shoes high clicked digging dug
  heels heals verb wound wounds scar
  route root noun tree tooth vegetable carrot
  root route noun bus driver map shortest scenic highway
  stake steak noun grilled fries potatoes restaurant ordered medium-rare dinner plate ate
  steak stake noun vampire witch burned
  stares stairs noun climbed climbing descended flight upstairs foot bottom creaked
  stare stair noun creaked bottom climbed
  stairs stares noun blank hostile curious
  steal steel noun blade iron knife stainless nerves beams
  steel steal verb money wallet thief purse jewels car
  suit suite noun hotel honeymoon bridal penthouse
  suite suit noun tie wore wearing jacket pinstripe
  sweet suite noun hotel honeymoon penthouse bridal
  tide tied verb rope wrists knot shoelaces ankles laces apron scarf
  toe tow noun truck rope
  tow toe noun stubbed foot
  tows toes noun feet foot wiggled tip
  vain vein noun arm blood needle neck forehead temple throbbed
  vains veins noun arm blood needle neck forehead temple throbbed
  vane vein noun arm blood needle
  wine whine noun dog puppy engine mosquito mosquitoes
  whine wine noun glass bottle drank drink sip merlot
  wrapped rapped verb knuckles
  rapped wrapped verb blanket scarf towel paper arms
  ring wring verb neck
  rung wrung verb hands cloth
  yoke yolk noun egg eggs
  male mail noun letter letters postman stamps envelope
  mussels muscles noun arm arms shoulder shoulders jaw legs ached strong
  muscles mussels noun seafood butter
  mussel muscle noun moved arm jaw
  naval navel noun belly pierced piercing
  navel naval kind officer base battle academy
  pail pale kind face skin moon
  pale pail noun water milk well
  pain pane noun window glass
  pains panes noun window glass
  pane pain noun stomach chest aspirin hurt knee winced
  paws pause noun silence spoke moment
  pause paws noun dog cat puppy kitten bear
  peal peel verb potato potatoes orange paint bandage skin
  peals peels noun potato potatoes orange banana
  peel peal noun bells laughter thunder
  peels peals noun bells laughter thunder
  peddle pedal noun bike bicycle gas foot accelerator brake
  peddles pedals noun bike bicycle feet
  peddle pedal verb bike bicycle
  peddled pedaled verb bike bicycle hill
  peddling pedaling any bike bicycle
  pedals petals noun rose roses flower flowers
  petals pedals noun bike bicycle
  peer pier noun boats sea fishing boat harbor
  pier peer verb window through
  poll pole noun flag fishing tent barber
  polls poles noun tent telephone
  profit prophet noun god bible
  prophet profit noun sold company sales
  reigns reins noun horse horses saddle pulled stallion
  rains reins noun saddle stallion mare
  reign rein noun horse
  reigned reined verb horse
  raining reigning any king champion
  red read verb book letter newspaper page note
  road rode verb horse horses bicycle bike pony
  rode road noun car along side drove
  sale sail verb boat ship island
  sales sails noun boat ship mast wind
  sail sale noun garage furniture
  sow sew verb button dress needle thread
  sowing sewing any machine needle thread
  shear sheer kind cliff luck terror panic size force number drop joy willpower
  shown shone verb sun moon light eyes stars lamp
  shutter shudder verb thought cold
  shutters shudders verb thought cold
  stationary stationery noun letter envelope pen
  stationery stationary kind car truck bus train bike
  taught taut kind rope line skin string wire face muscles
  taut taught verb school english children class
  thrown throne noun king queen prince crown
  told tolled verb bell bells
  vale veil noun bride face wedding lace
  veil vale noun valley
  wail whale noun ocean sea blue
  whale wail noun siren sirens baby
  whaling wailing any siren sirens baby
  waiver waver verb voice
  waivered wavered any voice flame courage
  bazaar bizarre kind dream behavior behaviour idea story
  bizarre bazaar noun carpets spices stalls
  berth birth noun gave mother
  birth berth noun wide ship
  bale bail noun jail lawyer judge posted
  bail bale noun hay straw
  bails bales noun hay straw
  balled bawled verb baby cried
  bawled balled verb fists fist
  bass base noun mountain army camp military
  base bass noun guitar drums
  beech beach noun sand waves sun ocean sea swim
  beach beech noun oak forest
  blue blew verb wind whistle candles candle nose horn kiss smoke
  blew blue kind eyes sky dress
  bore boar noun wild hunt
  broach brooch noun pinned gold dress silver pearl
  brooch broach verb subject topic
  bred bread noun butter slice baked cheese loaf
  bridal bridle noun horse saddle reins pony
  bridle bridal kind gown party suite shower
  sell cell noun prison phone prisoner guard
  sells cells noun prison prisoners blood
  serial cereal noun breakfast milk bowl ate
  cereal serial kind killer number
  cheep cheap kind wine hotel whiskey perfume
  chili chilly kind wind morning air night
  creek creak noun floorboards stairs door floor hinges
  creak creek noun water fish stream banks
  creeked creaked any floorboards stairs door floor stair floorboard hinges bed chair
  crews cruise noun ship
  currant current noun river water electric swim
  current currant noun buns jam
  symbols cymbals noun drums crash
  dam damn any give worth
  damn dam noun river beaver
  dear deer noun forest hunter hunting antlers woods headlights
  deer dear any oh yours sir
  due dew noun grass
  doe dough noun bread knead flour pizza
  dual duel noun pistols sword fought challenged
  duel dual kind purpose carriageway citizenship
  fairy ferry noun boat island crossing harbor
  ferry fairy noun tale wings godmother
  phase faze verb him her me us them
  phased fazed kind him her
  fur fir noun tree trees pine
  fir fur noun coat cat dog
  flair flare verb nostrils
  flaired flared any nostrils temper skirt light match
  flare flair noun dramatic
  flew flu noun fever sick
  flue flu noun fever sick
  groan grown verb boy son daughter
  grown groan noun pain
  guest guessed verb right age
  guessed guest noun room
  hanger hangar noun plane planes airport aircraft
  hangar hanger noun coat closet shirt jacket dress
  hey hay noun barn horse horses straw
  air heir noun throne fortune
  knead need verb help you
  need knead verb dough
  leek leak noun roof pipe water gas
  leeks leaks noun roof pipe
  leak leek noun soup
  liar lair noun dragon dragon's beast monster villain
  lair liar noun called cheat
  loan lone kind wolf figure survivor gunman
  lone loan noun bank money
  manner manor noun lord estate
  manor manner noun spoke polite
  marshal martial kind law arts art
  metal medal noun won war bravery hero olympic
  medal metal noun scrap door
  meddle medal noun gold won
  minor miner noun coal
  miner minor kind injuries detail character
  morning mourning any widow
  mourning morning noun breakfast next
  ore oar noun boat rowed
  ores oars noun boat rowed
  wrapped rapt kind attention
  wreck wreak verb havoc
  reek wreak verb havoc vengeance revenge
  wreaked reeked verb smoke whiskey gin sweat garlic
  wretched retched verb vomited bucket toilet
  rye wry kind smile grin
  scull skull noun crossbones bones
  sealing ceiling noun fan lay stared staring bed wall walls
  seized ceased verb exist breathing
  seizes ceases verb amaze exist
  slight sleight noun hand
  sighed side noun bed road
  tents tense kind silence shoulders
  tense tents noun camp pitched
  undo undue kind influence attention haste
  cue queue noun tickets waiting
  queue cue noun actor
  isle aisle noun church bride seat seats supermarket grocery
  aisle isle noun sea
  aloud allowed kind smoking dogs pets
  ascent assent noun nodded
  assent ascent noun mountain climb summit
  bolder boulder noun rolled rock
  boarder border noun crossed crossing across patrol country
  boarders borders noun crossed country
  canvas canvass verb voters
  canon cannon noun fired ship fire smoke
  cannons canons noun church
  capital capitol noun dome
  chord cord noun telephone phone lamp electrical
  chords cords noun vocal
  cord chord noun piano guitar struck
  cords chords noun piano guitar played
  compliment complement verb wine
  complement compliment noun thanked blushed thank
  complements compliments noun chef
  councilor counselor noun therapy school
  desert dessert noun ice chocolate menu dinner pie ordered
  dessert desert noun camel camels sand dunes
  dying dyeing any hair
  elude allude verb
  eminent imminent kind danger attack death
  fowl foul kind mood temper language smell play weather
  gorilla guerrilla kind warfare war fighters
  gate gait noun limp limped
  hoard horde noun tourists orcs zombies reporters barbarians
  horde hoard noun gold treasure dragon
  horse hoarse kind voice throat shouting
  hoarse horse noun rode saddle stable rider
  idol idle kind hands sat machines
  idle idol noun worshipped worshiped golden
  lightening lightning noun thunder storm struck flash sky
  mantle mantel noun clock fireplace photographs
  ordinance ordnance noun bombs
  pallet palate noun taste wine
  palette pallet noun forklift
  pallet palette noun painter paint colors paints
  principle principal noun school
  rapped rapt kind attention
  sheath sheathe verb sword
  sheathe sheath noun sword knife
  breathe breath noun deep held
  bathe bath noun hot
  loathe loath kind to
  cloths clothes noun wore wearing dressed drawer closet wardrobe suitcase dirty
  viscous vicious kind dog attack
  weary wary kind strangers
`.trim().split('\n')) {
  // The first three fields have fixed meanings and whatever is left becomes the company, however
  // many words that is.
  const [wrong, right, place, ...company] = row.trim().split(' ')
  // A row without company is left out, as nothing nearby could ever confirm it. Otherwise the pair
  // goes behind those already stored for the same wrong word; a plain `set` would lose them. The
  // place must be one of the keys of `PLACES`: another name gives undefined here and fails only
  // later, when the rule calls it.
  if (company.length) PAIRS.set(wrong, [...PAIRS.get(wrong) ?? [], { right, place: PLACES[place], company: set(company.join(' ')) }])
}

/**
 * For “he wagged his tale” the rule finds the row “tale tail noun”: “his” makes it the place of a
 * noun, nothing that it could describe follows, and “wagged” stands two words before, so “tail” is
 * proposed.
 */
const accompanied: Rule = ({ words }: Line, at) => {
  const word = words[at]
  // Words with a capital are passed over, which spares names but also the first word of a
  // sentence. `pairs` is then false, and undefined for a word without a row; the next line handles
  // both.
  const pairs = word.text === word.low && PAIRS.get(word.low)
  // With an apostrophe or a hyphen attached, the word is part of something longer, such as a
  // possessive (“the hare's ears”) or a compound, and replacing one piece of it would be wrong.
  if (!pairs || /^['’-]/.test(words[at + 1].low) || words[at - 1].low === '-') return
  for (const { right, place, company } of pairs) {
    // If the right word occurs anywhere in the line, not just nearby, the candidate is dropped: a
    // sentence that has both “tale” and “tail” probably means the difference. The next candidate
    // still gets its turn.
    if (!place(words, at) || words.some(({ low }) => low === right)) continue
    // Looks at up to eight words on each side. The start is held at 0 because the loop stops at
    // the first missing word: at position 3 it would otherwise begin with index -5, find nothing
    // there and end before it had looked at anything. The same test ends it at the end of the
    // line. The word itself is skipped, so it can't serve as its own company.
    for (let off = Math.max(0, at - NEAR); off <= at + NEAR && words[off]; off++) if (off !== at && company.has(words[off].low)) return mark(at, at, right, `Did you mean “${right}”?`)
  }
  return null
}

/**
 * Pairs the rule with the name under which its marks are known, in the same shape that the other
 * rule lists use.
 */
export const COMPANY: [string, Rule][] = [['ENGLISH_SOUNDS', accompanied]]

/*
 * Finds a correctly spelled word that stands in the place of another that sounds or looks like it.
 * While the module loads, `pairsOf` turns the table into a map from each wrong word to its
 * candidates. The rule `accompanied` looks every word up there and accepts a candidate when three
 * things agree: the neighbours fit the kind of place the row names, the right word is not in the
 * list already, and a word of the row's company is near. The candidates are tried in table order,
 * and the first that fits is suggested.
 */
import { mark, rules, type Rule } from '../reading/marks'
import { ends, has, is, isNoun, isSmall, set, SUBJECTS, tagged, type Word } from '../reading/words'

// Words that sound like others, and the company that tells them apart: whoever writes of a horse's "main" means its mane.
// A row has the wrong word, the right one, the place where it is looked for and the words that must stand near it.

interface Pair {
  /**
   * The word put in place of the wrong one. It also works as a veto: if it already occurs in the
   * word list, the pair is not suggested.
   */
  right: string
  /**
   * One of the functions in `PLACES`. They judge by the neighbours and do not ask for the tag of
   * the word itself, which tells little here: “plain” may well be tagged as an adjective in “the
   * pilot landed the plain”, and only “the” before it shows that a noun belongs there.
   */
  place(words: Word[], at: number): boolean
  /**
   * One of these near the word is enough. Inflected forms are listed one by one, “shoe boot shoes
   * boots”, so a form missing from the row should not be expected to count. As a set it holds a
   * repeated word once.
   */
  company: ReadonlySet<string>
}

/** The places where a word is mistaken: that of a noun, of a verb, of an adjective, or any. */
const PLACES: Record<string, (words: Word[], at: number) => boolean> = {
  // Accepts a word that can be the last of its noun phrase. “wagging its tale.” fits: “its” stands
  // before it and no further noun behind.
  noun(words, at) {
    const before = words[at - 1], next = words[at + 1]
    // A noun, adjective or number behind it means that the phrase goes on and the word only
    // describes what follows, as in “a plain coat”. With a hyphen it is part of a longer word.
    // This refusal comes first because “a” alone would satisfy the next test.
    if (tagged(next, 'NN* JJ* CD') || next.low === '-') return false
    // Either the tag or the word itself may qualify the neighbour. The list adds prepositions and
    // joining words, behind which a noun can stand without an article: “covered in flower”.
    return tagged(before, 'DT PRP$ POS JJ JJR JJS CD NN')
      || is(before, 'his her my their your its our of in on with for by from into and or out like onto')
  },
  // Accepts a word that has a subject, an auxiliary or a similar opening before it. What follows
  // is not looked at.
  verb(words, at) {
    const outer = words[at - 2], before = words[at - 1]
    // “and” is in the list below, because it can join two verbs: “stopped and pier through the
    // window”. Behind a noun it more likely joins two nouns, as in “iron and steel”, so that case
    // is refused first. A subject pronoun before “and” does not count as such a noun.
    if (before.low === 'and' && isNoun(outer) && !is(outer, SUBJECTS)) return false
    // Any of four signs will do. The last covers a full noun as the subject: in “The thief steel
    // money” the word before is the noun “thief”, with “The” before that. A noun without such a
    // word in front is not enough, unless it is tagged NNP or is among the words listed.
    return is(before, SUBJECTS)
      || tagged(before, 'MD TO NNP')
      || is(before, "you it who n't not and then had have has never to let they 'd 've")
      || isNoun(before) && tagged(outer, 'DT PRP$ JJ NN NNS')
  },
  // Accepts the place of an adjective, which is either before a noun or behind a verb such as
  // “was”.
  kind(words, at) {
    const before = words[at - 1], next = words[at + 1]
    // Before a noun: in “a rye smile” the article stands in front and “smile” behind. The same
    // “smile” is also in the company of the row “rye wry”, so the noun described can supply the
    // proof as well.
    if (tagged(before, 'DT PRP$ JJ IN') && isNoun(next)) return true
    // Behind a verb: in “His face was pail.” the word before is “was” and the sentence stops. An
    // ending or a joining word is required, because before a noun, as in “was plane fuel”, the
    // word would belong to that noun.
    return is(before, SEEMING) && (ends(next) || is(next, 'and with as in on by from that when but'))
  },
  // For words whose neighbours tell nothing, mostly -ing forms, which can be verb, noun or
  // adjective. Then the company alone decides, so a row with “any” needs words that hardly go with
  // the wrong word: “waging wagging any tail”.
  any: () => true,
}
/**
 * Besides the forms of “be”, with the short ones as words of their own, this has verbs that leave
 * something in a state. “The rope was stretched taught.” is found through “stretched”, with “rope”
 * as company. The set stands below `PLACES`, which is fine because it is read when a rule runs and
 * not while the module loads.
 */
const SEEMING = set(`
  is was are were be been 's 're 'm looked felt seemed grew went turned very so too pulled stretched drawn`)

/** The pairs of a table, by the wrong word. */
function pairsOf(rows: string): Map<string, Pair[]> {
  // The key is the wrong word exactly as the table has it. Plurals and other forms are not
  // derived, so “tail” and “tails” each need a row.
  const pairs = new Map<string, Pair[]>()
  // The outer `trim` takes away the line breaks at both ends of the template, which would
  // otherwise become rows without words.
  for (const row of rows.trim().split('\n')) {
    // The fields are split at single spaces and taken by position, so a doubled space would put an
    // empty field among them and shift the rest. The indentation is trimmed beforehand for the
    // same reason. All words from the fourth on are company.
    const [wrong, right, place, ...company] = row.trim().split(' ')
    // A word may have several rows, and each adds a candidate behind the earlier ones: “stake”
    // gets “steak” twice and then “stack”. The place must be a key of `PLACES`. The compiler does
    // not check this, since the record accepts any string, and a misspelt name would fail only
    // when the candidate is tried.
    pairs.set(wrong, [...pairs.get(wrong) ?? [], { right, place: PLACES[place], company: set(company.join(' ')) }])
  }
  return pairs
}

/**
 * Each row works in one direction: “tale tail” looks for “tale”, and “tail tale” is needed for the
 * reverse. The company has to speak for the right word and against the wrong one, as “wagging”
 * does for “tail”; words that go with both would bring up correct sentences. This must stay below
 * `PLACES`, whose functions are picked while the table is read.
 */
const PAIRS = pairsOf(`
  plain plane noun pilot flight runway boarded passengers landing takeoff airline
  sole soul noun heaven devil prayed mercy immortal hell
  soul sole noun shoe boot shoes boots sandal
  souls soles noun shoe boot shoes boots feet
  tail tale noun told tell telling fairy bedtime storyteller
  tale tail noun cat wagged wag wagging horse swished dragon puppy
  tales tails noun dogs cats wagged wag wagging horses swished
  hare hair noun combed brushed brush comb curly blond blonde shoulders ponytail braid
  heal heel noun boot shoe spun spur foot blister
  heals heels noun boots shoes high clicked digging dug
  heels heals verb wound wounds scar
  route root noun tooth vegetable carrot
  root route noun bus driver map shortest scenic highway
  stake steak noun grilled fries potatoes restaurant medium-rare plate rare juicy
  steak stake noun vampire witch
  stares stairs noun climbed climbing descended flight upstairs bottom creaked
  stare stair noun creaked bottom climbed
  steal steel noun blade iron knife stainless nerves beams
  steel steal verb money wallet thief purse jewels car
  suit suite noun honeymoon bridal penthouse
  sweet suite noun honeymoon penthouse bridal
  tide tied verb rope wrists knot shoelaces ankles laces apron scarf
  tow toe noun stubbed foot
  tows toes noun feet foot wiggled tip
  vain vein noun arm blood needle neck forehead temple throbbed
  vains veins noun arm blood needle neck forehead temple throbbed
  vane vein noun arm blood needle
  wine whine noun mosquito mosquitoes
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
  pane pain noun stomach aspirin winced screamed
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
  prophet profit noun sold sales
  reigns reins noun horse horses saddle pulled stallion
  rains reins noun saddle stallion mare
  reigned reined verb horse
  raining reigning any king champion
  sale sail verb boat ship island
  sales sails noun boat ship mast wind
  sail sale noun garage furniture
  sow sew verb button dress needle thread
  sowing sewing any machine needle thread
  shear sheer kind cliff luck terror panic size force number drop joy willpower
  shutter shudder verb thought cold
  shutters shudders verb thought cold
  stationary stationery noun letter envelope pen
  stationery stationary kind car truck bus train bike
  taught taut kind rope string wire muscles
  taut taught verb school english children class
  vale veil noun bride face wedding lace wore white lace black lifted
  whale wail noun siren sirens baby
  whaling wailing any siren sirens baby
  waiver waver verb voice
  waivered wavered any voice flame courage
  bazaar bizarre kind dream behavior behaviour idea story
  bizarre bazaar noun carpets spices stalls
  bale bail noun jail lawyer judge posted
  bail bale noun hay straw
  bails bales noun hay straw
  balled bawled verb baby cried
  bawled balled verb fists fist
  bass base noun mountain army camp military
  base bass noun guitar drums
  beech beach noun sand waves ocean
  beach beech noun oak
  blew blue kind eyes sky dress
  broach brooch noun pinned gold dress silver pearl
  brooch broach verb subject topic
  bred bread noun butter slice baked cheese loaf
  bridal bridle noun horse saddle reins pony
  bridle bridal kind gown party suite shower
  sell cell noun prison prisoner
  sells cells noun prison prisoners blood
  serial cereal noun breakfast milk bowl ate
  cereal serial kind killer number
  cheep cheap kind wine hotel whiskey perfume
  chili chilly kind wind morning air night
  creek creak noun floorboards hinges
  creak creek noun fish stream banks
  creeked creaked any floorboards stairs door floor stair floorboard hinges bed chair
  crews cruise noun ship
  currant current noun river water electric swim
  current currant noun buns jam
  symbols cymbals noun drums crash
  dam damn any give worth
  damn dam noun river beaver
  dear deer noun antlers headlights
  deer dear any oh yours sir
  due dew noun grass
  doe dough noun bread knead flour pizza
  dual duel noun pistols sword fought challenged
  duel dual kind purpose carriageway citizenship
  fairy ferry noun crossing harbor
  ferry fairy noun tale wings godmother
  phase faze verb him her me us them
  phased fazed kind him her
  fir fur noun coat cat dog
  flair flare verb nostrils
  flaired flared any nostrils temper skirt light match
  flare flair noun dramatic drama style fashion
  flew flu noun fever sick
  flue flu noun fever sick
  groan grown verb boy son daughter
  grown groan noun pain
  guessed guest noun room
  hanger hangar noun plane planes airport aircraft
  hangar hanger noun coat closet shirt jacket dress
  hey hay noun barn horse horses straw
  knead need verb help
  need knead verb dough
  leek leak noun roof water gas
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
  isle aisle any supermarket grocery theater theatre cart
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
  cord chord noun piano guitar struck strummed
  cords chords noun piano guitar played
  compliment complement verb wine
  complement compliment noun thanked blushed thank
  complements compliments noun chef
  councilor counselor noun therapy school
  desert dessert noun chocolate menu pie pudding spoon
  dessert desert noun camel camels sand dunes
  eminent imminent kind danger attack death
  fowl foul kind mood temper language smell play weather
  gorilla guerrilla kind warfare war fighters
  hoard horde noun tourists orcs zombies reporters barbarians
  horde hoard noun gold treasure
  horse hoarse kind voice throat shouting screaming crying
  hoarse horse noun rode saddle stable rider
  idol idle kind hands sat machines
  idle idol noun worshipped worshiped golden
  lightening lightning noun thunder storm struck flash sky
  mantle mantel noun clock fireplace photographs
  ordinance ordnance noun bombs
  pallet palate noun taste wine
  palette pallet noun forklift
  pallet palette noun painter paint colors paints
  rapped rapt kind attention
  sheath sheathe verb sword
  sheathe sheath noun sword knife
  breathe breath noun deep held
  bathe bath noun hot
  loathe loath kind to
  cloths clothes noun wore wearing dressed closet wardrobe suitcase
  viscous vicious kind dog attack
  flower flour noun eggs sugar bread butter baking bake baked knead dough sack recipe
  griping gripping any wheel hand hands fingers rail handle arms
  griped gripped verb wheel hand hands fingers rail handle arm shoulder
  striped stripped verb bed clothes naked wallpaper shirt
  stripped striped kind shirt tie suit pajamas sweater
  taped tapped verb shoulder fingers
  robed robbed verb bank store
  pined pinned verb arms wall down badge
  moped mopped verb floor brow forehead
  waged wagged verb tail finger
  waging wagging any tail
  barred bared verb teeth
  bared barred verb door way path gate window windows
  baring barring any door
  dinning dining any room table hall car
  diner dinner noun invited
  starring staring any at window ceiling eyes wall into
  starred stared verb at window ceiling into wall
  staring starring any film movie
  started stared verb blankly
  filled filed verb divorce nails
  filed filled verb glass cup bucket tears bottle
  furry fury noun rage anger eyes
  fury furry kind cat ears animal tail
  tinny tiny kind baby house room hands feet kitchen
  coma comma noun sentence
  comma coma noun hospital woke accident doctor doctors
  planed planned verb trip wedding party everything weekend
  planing planning any trip wedding party
  hoped hopped verb rabbit frog
  scrapped scraped verb knee chair plate knees boots
  scrapping scraping any chair plate knee snow
  slipt split verb wood
  later latter noun former
  bating batting any eye
  trial trail noun forest woods mountain hiking hike
  trail trial noun lawyer judge jury court verdict
  angle angel noun heaven wings god christmas guardian
  angles angels noun heaven wings god
  angel angle noun degrees odd
  untied united kind states nations
  casual causal kind link
  scared sacred kind temple holy
  sacred scared verb me him her them us
  scared scarred kind tissue
  scarred scared verb me death
  bread beard noun shaved shave chin mustache scratched stroked
  beard bread noun butter slice baked loaf toast
  clam calm kind sea down stay voice
  calm clam noun chowder
  fried fired verb gun shot shots pistol rifle boss bullet
  fired fried kind eggs potatoes chicken rice fish
  sliver silver kind coin ring spoon moon necklace
  sing sign noun road wrote read stop street neon
  sign sing verb song choir songs
  slat salt noun pepper sea
  untie unite verb workers country
  dairy diary noun wrote write read entry secret
  marital martial kind arts law art
  martial marital kind status
  fiend friend noun best
  broad board noun chess
  fright flight noun plane airport
  flight fright noun stage
  string sting noun bee wasp
  shoot shot noun fired rang heard
  whit wit noun sharp
  hug huge kind dog house man
  cute cut verb hair knife bread finger
  pine pin noun hat bowling
  pace place noun dinner sat
  place pace noun steady quickened slowed brisk
  hart heart noun beat beating pounding broke broken racing love
  moth mouth noun opened open kiss lips words closed wiped shut
  month mouth noun kiss lips wiped
  bother brother noun sister older younger older little
  brother bother verb don't n't me him
  shift shirt noun button buttons sleeves tie collar
  skit skirt noun wore
  disk desk noun drawer sat papers
  world word noun spelled dictionary
  bowel bowl noun soup cereal fruit
  bowels bowls noun soup
  site sight noun sore
  ear year noun ago
  miner minor kind problem injury cut change changes wound wounds role
  hole whole kind story truth thing day family world
  loosing losing any mind patience weight blood game money temper control way hope grip balance touch
  steaks stakes noun high raised
  loafs loaves noun bread
  breast beast noun wild
  beast breast noun chicken
  ally alley noun narrow trash cat
  altar alter verb plans
  bating bathing any suit
  bought brought verb tray
  collage college noun degree graduated
  college collage noun glue
  conscious conscience noun guilty clear
  conscience conscious kind barely fully
  decent descent noun steep plane
  descent decent kind man meal job
  device devise verb plan
  envelop envelope noun letter stamp opened sealed
  envelope envelop verb fog
  exited excited kind about
  excited exited verb building car room
  human humane kind shelter
  lath lather noun soap
  lighting lightning noun thunder storm struck bolt
  moral morale noun troops team high low
  morale moral noun story
  personnel personal kind questions life
  prostate prostrate kind lay ground floor
  respectively respectfully any bowed
  stature statue noun marble bronze stone
  statute statue noun marble bronze liberty
  vial vile kind smell
  vile vial noun poison glass
  wondered wandered verb streets aimlessly woods
  wondering wandering any streets aimlessly woods halls
  read red kind dress coat wine hat car shirt lipstick hair roses paint brick light face
  soar sore kind throat muscles arms back feet legs
  sores soars verb eagle hawk
  soul sole kind survivor heir purpose reason owner witness
  riffle rifle noun soldier shoulder shot aimed loaded hunting hunter
  riffles rifles noun soldiers shoulders shots aimed
  neck nick noun time
  peaces pieces noun broke shattered broken fell
  piece peace noun war treaty quiet
  scents cents noun dollars fifty five ten
  since sense noun humor humour common
  sleigh slay verb dragon monster
  sloe slow kind pace steps
  stake steak noun medium
  tacks tax noun pay income
  tire tired kind eyes
  towed toad noun frog prince witch
  trader traitor noun betrayed treason
  wade weigh verb pounds
  weighed waded verb stream river water
  wet whet verb appetite
  wile while noun long
  yolk yoke noun oxen ox
  lute loot noun pirates robbers bank
  loot lute noun played strings minstrel
  mist missed verb bus train you him her
  missed mist noun morning valley fog
  mode mowed verb lawn grass
  mustard mustered verb courage strength
  naught knot noun tied rope stomach
  nay neigh verb horse
  packed pact noun devil signed made
  passed past noun future
  peak peek noun curtain keyhole
  pidgin pigeon noun park roof bird
  presents presence noun felt room
  presence presents noun christmas birthday wrapped tree opened
  quire choir noun church sang
  rays raise verb hand children
  razor raiser noun fund
  roll role noun played play important
  role roll verb eyes dice
  rows rose noun garden
  rose rows noun seats corn
  sealed sailed verb ship boat
  shoe shoo verb away
  sink sync noun lip
  tided tidied verb room desk
  tore tour noun guide museum
  tour tore verb paper letter shirt
  warn worn kind shoes carpet boots jacket coat
  worn warn verb police neighbors
  wrest rest noun needed sleep
  rest wrest verb grip
  shinning shining any sun moon light eyes stars armor lamp
  fits fists noun clenched clenching pounded balled
  fit fist noun clenched clenching pounded raised
  nock knock noun door
  tails tales noun fairy
  bead bed noun slept sleep
  trail train noun wedding platform ticket
  lamb lamp noun switched lit lighted
  gaze glaze noun doughnut
  shed shred verb paper documents letter
  shredding shedding any tears
  stoking stroking any cat hair beard cheek
  crow crowd noun gathered cheered
  cloths clothes noun changed packed
  bases basis noun daily
  basis bases noun baseball
  breathes breaths noun deep took shallow
  draws drawers noun desk kitchen chest
  draw drawer noun desk kitchen opened closed knife
  flees fleas noun dog cat
  hairs heirs noun throne fortune
  loosed lost verb game match war
  lose loss noun felt
  moths months noun ago later
  pats pants noun wore
  pocked pocket noun hand phone keys
  pose posse noun sheriff
  quart court noun judge
  sheep sleep verb night bed
  ship sheep noun shepherd wool flock
  sheep ship noun captain deck sailed harbor crew
  sliver shiver verb cold
  smocking smoking any cigarette cigarettes pipe
  sour soar verb eagle hawk
  stake stack noun papers
  stripes strips noun bacon
  tea tee noun golf
  thigh tight kind grip
  title tile noun floor bathroom roof
  trough tough kind guy day
  wink wing noun bird broken
  pored poured verb cup coffee tea wine drink glass water whiskey milk
  swear sweat noun forehead brow face back dripping wiped
  check cheek noun scar kiss kissed tears
  checks cheeks noun tears kissed flushed wet
  fame frame noun door window picture
  goal gulp noun drank swallowed
  curve curb noun stepped sidewalk parked
  chess chest noun heart beating
`)
/** How many words off the company may stand. */
const NEAR = 8
/**
 * A word right behind one of these is dropped from the company. In “Aunt Rose sat on the pedals”
 * the name would otherwise count as “rose”, which the row “pedals petals” lists, and “petals”
 * would be suggested. The first word of the stretch is kept in any case, as nothing before it is
 * at hand to compare.
 */
const TITLES = set('mr mrs miss ms dr sir lady lord aunt uncle captain')
/** "The horse shook its main." */
const accompanied: Rule = ({ words }, at) => {
  const word = words[at]
  // The result is a list of candidates or something falsy, either because the word fails `isSmall`
  // or because the table does not know it. Most words of a text leave on the next line, before any
  // company is collected.
  const pairs = isSmall(word) && PAIRS.get(word.low)
  // A word joined to its neighbour by an apostrophe or a hyphen is part of something longer, like
  // “plain” in “plain-clothes”, and is not judged by itself. The next entry is read directly, so
  // the list must go on behind the last word that the table knows.
  if (!pairs || /^['’-]/.test(words[at + 1].low) || words[at - 1].low === '-') return
  // "When I told Mr Bell": a name says nothing of what is about.
  const near = [...words.slice(Math.max(0, at - NEAR), at), ...words.slice(at + 1, at + NEAR + 1)]
    .filter((_, no, all) => !no || !is(all[no - 1], TITLES))
  // “The dog was wagging its tale.” shows all three tests: “its” before and the full stop behind
  // make it the place of a noun, “tail” occurs nowhere in the list, and “wagging” is two words
  // off. `near` reaches eight words to each side without the word itself. Its start is held at 0,
  // because `slice` would count a negative one from the end of the list.
  const found = pairs.find(({ right, place, company }) => place(words, at) && !has(words, right) && has(near, company))
  // One word is marked, so both ends are `at`. Where no candidate passed, `find` gives undefined
  // and the rule answers null.
  return found ? mark(at, at, found.right, `Did you mean “${found.right}”?`) : null
}

/**
 * The id is the one that `BELONGING` uses for `whoseNoun`, so a finding from either place carries
 * the same name.
 */
export const COMPANY = rules(['ENGLISH_SOUNDS', accompanied])

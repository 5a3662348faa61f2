/*
 * Finds words that are mostly good English but wrong where they stand, such as “their” for
 * “there”. The tables do this by context: a row speaks up when the neighbours it names stand
 * around the suspect word. Two checks are written by hand because they do what a row here does
 * not: one walks over any number of adjectives before it judges a noun, the other compares words
 * with each other. Each rule looks at one position, keeps nothing between calls and answers with a
 * mark or with nothing. `SLIPS` pairs them with their ids for the caller.
 */
import { SUBJECTS } from './clause'
import { mark, type Rule } from './marks'
import { table } from './rows'
import { is, isFiniteVerb, isNoun, isSmall, isVerb, may, set, tagged } from './words'

// Words that whoever is at home in English writes for one another: they sound alike, or a letter went astray.

const MEANT = 'Did you mean “%”?'

/**
 * The part in brackets is replaced; the words outside are context and stay. Where both sides list
 * several forms they pair by place, so “[role|roles]” with “roll|rolls” turns “roles” into
 * “rolls”. A form added on one side needs its partner at the same place on the other, even if that
 * repeats a word, as “tales|tales” does. The context keeps good sentences out: “stayed [to] close”
 * must be followed by “to” or “for”, so “she stayed to close to him” is caught and “she stayed to
 * close the shop” is not.
 */
const HEARD = table(MEANT, `
  , and|but THE NN was|is|did|had|were [to] STOP > too
  there|was|is|be no|any? [were] to > where
  had|have|has been|lived|gone|stood|sat|waited [their] STOP|before|once|for|all|since > there
  n't|not believe|imagine [your] VBG > you're
  believe|think|hope|glad|sure|know|sorry|guess|say [your] leaving|right|wrong|late|lying|here|happy|home|safe|crazy|joking|kidding|alive|okay|coming|staying > you're
  BE both|all|far|much|way|just|a|bit|little [to] drunk|tired|young|old|late|busy|weak|scared|proud|small|big > too
  in [silents] > silence
  [every] since > ever
  no|a|the|only [chose|chooses] but|STOP|to|of > choice|choices
  BE JJR [as] my|his|her|the|our|their NN STOP > than
  kind|sort of man|woman|person|boy|girl [which] > who
  man|woman|boy|girl|people|men|women|person|one [how] VBD|VBZ > who
  is|was [were] SUBJECT > where
  told|tell|telling|tells [tails|tail] > tales|tales
  SUBJECT|NNP [sat] it !down > set
  VBD|VB|VBG|in|on|of|with|from|to|for|at|into|over [there] own|hands|heads|eyes|arms|weapons|lives|coats|homes|names|children|parents|faces|guns|horses|minds|seats|beds|shoes|bags|mother|father|fire|house|car|breath|love|friends|marriage|wedding|feet STOP|and|to|in|on|with|from|at|as|had|was|were > their
  START THE JJ? path|road|door|trail|corridor|street|track|hall|alley|tunnel [lead] to|down|up|into|through > led / leads
  had [lead] THE|him|her|them|us|me|to|a > led
  took|take|takes|taken OBJECT|me|us [awhile] > a while
  that|and|but|when|because|if [there] NN|NNS was|were|had|is|are|would|could > their
  START|and|,|but|because|that one|each of us|them|you [were|are|have] > was|is|has
  SUBJECT|NNP|and [complemented] OBJECT|me on > complimented
  SUBJECT|NN|NNP|and [berried] > buried
  [manor] of speaking > manner
  in a JJ [manor] STOP > manner
  the|his|her|their [forth] NN > fourth
  [role|roles] of thunder|drums|bread|tape|paper|film|toilet|coins|bills > roll|rolls
  a|the|such [grate] NN|JJ > great
  OBJECT|me|gave|have|had|has|was [to] much|many NN|NNS > too
  nip|nipped it in the [butt] > bud
  deep [seeded] > seated
  [escape goat] > scapegoat
  [beckon] call > beck and
  [extract|extracted] revenge|vengeance > exact|exacted
  [by in] large > by and
  [do] diligence > due
  [statue] of limitations > statute
  taken for [granite] > granted
  for [granite] STOP > granted
  [leafs|shelfs|thiefs|halfs|wifes|loafs|calfs|elfs] !through > leaves|shelves|thieves|halves|wives|loaves|calves|elves
  [per say] > per se
  [chalk] full > chock
  [wreckless] driving > reckless
  [rode] to hell|nowhere > road
  [all of the sudden] > all of a sudden
  [all the sudden] > all of a sudden
  [on accident] > by accident
  at|to [there|they're] house|place|home > their
  piece of my|his|her|your|their [mine] > mind
  made|make|making|changed|change up? his|her|my|your|their [mine] > mind
  THE [sent|cent] of > scent
  START SUBJECT [through] THE|OBJECT > threw
  phone|bell|bells|telephone|doorbell|alarm [rung] !out|of > rang
  SUBJECT [lied] THE|him|her|it NN|down|on > laid
  , SUBJECT [though] STOP > thought
  a JJ? [summers|winters] night|day|evening|morning|afternoon|eve > summer's|winter's
  he|she|it|who was|is the|a most? JJ|JJS? [women|men] he|she|i|in|who|with|of|. > woman|man
  everyone|everybody|nobody|everything|nothing|all|anyone|one [accept] NNP|OBJECT|me|for|the|his|her|my > except
  BE|be|went|fell|kept|stayed [quite] for a|some|CD|long > quiet
  sat|sit|sitting|stood|standing|spoke|speaking|driving|drove|running|ran|walked|walking|went|lived|lying|came|stayed [to] close|near|far|late|early|loud|loudly|fast|quickly|slow|slowly|often|hard|long to|for > too
  for|with|at|from|about|behind|beside|near|toward|towards|without [he|she|they|we] to|STOP|again > him|her|them|us
  !account [of] he|she|they|we|i was|were|had|could|would|did|wanted|is|has|can|will|knew|'d|'ll|ever|really > if
  NN|NNS|NNP [an] a > and
  [an] SUBJECT|then|the|his|her|they|there|was|had|went|said|looked|so|now|when > and
  SUBJECT|NNP|you [peaked|peaks|peaking|peak] out|through|around|round|into|inside|under|behind|from|down|over|in !CD > peeked|peeks|peeking|peek
  SUBJECT|NNP|you|and [peaked|peaks|peaking|peak] at me|him|her|us|them|it|the|his|my > peeked|peeks|peeking|peek
  quick|little|sneak|take|took|takes|stole|steal|another a? [peak] at|inside|into|through|out|.|under|behind > peek
  [peaked|peeked|peaks|peeks|peak|peek] my|his|her|their|our|your|the JJ|NN? interest|curiosity > piqued|piqued|piques|piques|pique|pique
  [poured|pours|pouring|pour] over THE JJ|NN? JJ|NN? map|maps|book|books|letter|letters|papers|documents|files|notes|pages|charts|plans|diary|diaries|journal|journals|manuscript|menu|records|photographs|photos|newspaper|newspapers|list|lists|report|reports|contract|evidence|archives|blueprints|homework|ledger|ledgers > pored|pores|poring|pore
  [poured|pours|pouring|pour] over old? maps|books|letters|papers|documents|files|records|newspapers > pored|pores|poring|pore
  [discrete] nod|smile|glance|distance|cough|knock|inquiry|inquiries|enquiry|enquiries|look|exit|word|hotel|entrance|gesture|wave|wink|sign|affair|man|woman|corner|table|signal|question|silence|bow|sip|way > discreet
  BE|be|very|more|so|most|always|too [discrete] STOP|and|about|enough > discreet
  SUBJECT|NNP|and [discretely] VB* > discreetly
  VB*|OBJECT|NN|away|out [discretely] STOP|to|at|into|and|from|behind > discreetly
  his|her|my|your|their|our [patients was] > patience was
  his|her|my|your|their|our [patients is] > patience is
  his|her|my|your|their|our [patients] had|snapped|finally|wore|ran > patience
  lose|lost|losing [patients] with > patience
  out of [patients] STOP|with|and > patience
  the|little|no|infinite|endless [patients] for|to VB|this|his|her|that|such > patience
  its|long|black|white|golden|silver|thick|flowing|shaggy|tangled|horse's|lion's|mare's|pony's [main] STOP|and > mane
  was|were|felt|looked|stood|lay|sat|seemed quiet|tall|young|cold|hungry|thirsty|sad|angry|dead|alone|rich|poor|beautiful|pretty|ugly|blind|drunk|sick|red|blue|green|white|black|wet|warm|hot|strange|silent|old|tired|lonely|brave|gone|asleep|awake|lost|frightened|scared [to] STOP > too
  MODAL|to|never|not|ever|really [effect] him|us|anyone|anybody|everyone !- > affect
  MODAL|to|never|not|ever|really [effect] my|his|her|your|our|their life|lives|work|mood|sleep|health|judgment|judgement|decision|plans|chances|career|marriage|future > affect
  MODAL|to|never|not|ever|really [effect] her STOP|at|in|so|more|like|for|as|when|and|much|too > affect
  !SUBJECT|it|you|that walked|drove|went|rode|hurried|strode|slipped|rushed|pushed|brushed|crept|marched|strolled|wandered|sailed|drifted|rolled|raced|sped|swept|jogged|limped|shuffled|stepped|stumbled|trotted|galloped|cycled|moved|squeezed|flew|stared|looked [passed] THE|OBJECT|me|NNP > past
  MODAL|to|never|not|ever|really [effect] the way|outcome|others|rest|weather > affect
  BE|been|being deeply|badly|strongly|greatly|strangely|visibly [effected] > affected
  had|have|has an|some|no|little|great|strange|same [affect] STOP|on > effect
  take|takes|took|taking|personal [affect|affects] > effect|effects
  [bare|baring] the thought|brunt > bear|bearing
  MODAL|n't|not|to [bare] the thought|idea|sight|pain|weight|silence|noise > bear
  [bare|baring|bares] in mind > bear|bearing|bears
  [grizzly] murder|murders|scene|sight|discovery|find|details|crime|death|business|end|task|tale > grisly
  [baited] breath > bated
  [wet|wetted] my|his|her|your|their appetite|appetites > whet|whetted
  at|before|behind the [alter] STOP|and|with|in > altar
  vocal [chords|chord] > cords|cord
  struck|strikes|strike a [cord] > chord
  [due] to himself|herself > do
  just [desserts] > deserts
  [every day] life|clothes|objects|matters|occurrence|routine > everyday
  [everyday] STOP|since|after|he|she|i|we|they|until|before > every day
  to [flaunt] the|every rules|rule|law|laws > flout
  bag|cup|cups|sack|sacks of [flower|flowers] > flour
  [foul|fowl] of the law > afoul
  lean|leaned|leaning|step|stepped|stepping|moved|bent|leant|rushed|lurched|surged|leapt|leaped|stumbled [foreword] > forward
  head over [heals] > heels
  in|through|down|along the|a long|dark|narrow|front [haul] > hall
  for the long [hall] > haul
  [in tact] > intact
  [intensive] purposes > intents and
  one and the [some] > same
  [tow] the line > toe
  [reek|reeked|wreck] havoc > wreak|wreaked|wreak
  [right|write] of passage > rite
  last [rights|writes] . > rites
  by [wrote] > rote
  [tongue and] cheek > tongue in
  [case and] point > case in
  [slight] of hand > sleight
  a [mute] point > moot
  MODAL|to|can [illicit] a|an|any|some|the|no > elicit
  [elicit] affair|drugs|love|sex > illicit
  on|at|to the [peek|pique] of > peak
  mountain|snowy|rocky [peek|peeks|piques] > peak|peaks|peaks
  [chocked|choked] full of > chock|chock
  [hoards|hoard] of people|children|tourists|orcs|zombies|barbarians|reporters|fans|soldiers|men > hordes|horde
  [wear] are|is|were|was|did|do SUBJECT|you|the > where
  could|did|should|would n't|not [of] VBN > have
`)

/**
 * These forms are right behind “have”, so each row has to make sure that none is there. The first
 * asks for a time word or a comma right before the pronoun: “yesterday he seen her” gives “saw”.
 * The second looks one word further back than the subject, because a question turns the order
 * round: “she rung the bell” gives “rang”, while “had she rung the bell” is left. Without that
 * exclusion each such question would be marked.
 */
const RANG = table('Without “have” stands the simple past.', `
  yesterday|night|, i|he|she|we|they [seen|done] > saw|did
  !had|have|has|'ve SUBJECT [rung|sung|begun|swum|stunk] > rang|sang|began|swam|stank
`)

/**
 * The reverse of the table above: here the helping verb is present and the simple past behind it
 * is wrong. Sixteen forms pair by place with their participles, so “had been stole” takes the
 * second answer, “stolen”. Behind “had”, “have” and “has” just “forgot” is listed, with room for
 * an adverb as in “had already forgot”; “had broke” is not touched by this table.
 */
const HAVING = table('Here the verb stands in its participle.', `
  been [tore|stole|wrote|ate|gave|took|drove|shook|chose|froze|spoke|threw|wore|forgot|hid|broke] > torn|stolen|written|eaten|given|taken|driven|shaken|chosen|frozen|spoken|thrown|worn|forgotten|hidden|broken
  had|have|has|'ve not|never|always|already|almost|completely|n't|nearly? [forgot] > forgotten
`)

/**
 * “Lay” is also the past of “lie”, so “he lay down” is good and the word alone proves nothing. The
 * first row therefore wants “to”, a modal or a negation in front, and behind “down” something
 * other than an object: “to lay down on the bed” gives “lie”, “to lay down the gun” stays. In the
 * same way “was laying there” becomes “lying” while “was laying bricks” finds no matching word
 * behind it. Widening the right-hand lists to articles or plain nouns would hit people who really
 * put something down.
 */
const LYING = table('Who rests lies; “lay” is for what is put down.', `
  to|MODAL|n't|not [lay] down STOP|and|for|on|beside|next|with > lie
  BE|be [laying] open|around|there|against|across|awake|face|there > lying
  BE|be laying? [laying] dead|awake|asleep|flat|still|face|unconscious|beside|next|there|motionless|in|on|under|down > lying
  SUBJECT|NNP [laid] on|in|under|beside|next|awake|there THE? NN|to? STOP|and|all|for|with|until > lay
  START THE NN [laid] on|in|under|beside THE NN STOP|and > lay
`)

/** Where a word was typed that is another one's neighbour: one letter too many, too few or in the wrong place. */
const TYPED = table(MEANT, `
  burst|lost|licked|opened|shook|raised|lifted|spread|closed|turned|left|changed|showed|bared|stretched|folded|flapped|moved|lowered|cleaned|of|in|on|by|with|from|under|behind|over|into|against [it 's] NN|NNS STOP|and|in|on|at|to|with|from > its
  BE the [worse] NN of > worst
  VBN [buy] THE NN > by
  BE|so|very|too [bight] > bright
  a [compete] NN > complete
  [a wear] of > aware
  VBG|VBD [of] into|toward|towards > off
  NNS|we|they|you|keys|people [where] on|in|at|gone|all|still|too|so|already|there|waiting|sitting|standing THE|STOP|JJ|VBG|in|on|at > were
  his|her|my|their [should] STOP|and|with > shoulder
  fell|slid|rolled|jumped|stepped|climbed|bounced|slipped|tumbled [of] the|his|her|a > off
  miss|missed|missing|lost|love|loved|saw|found|took|left|hold|held|drove [they] NN|NNS STOP > their / the
  his|her|my|their [heard] > head / heart
  SUBJECT|it [cold] VB|n't|not|barely|hardly|never|only > could
  strange|bad|good|funny|odd|sinking|warm [felling|filling] STOP|that|about|in|of|when|he|she > feeling
  in|on|over|down|off|at|to|from|around|behind|beside|across|against [she] back|neck|face|shoulder|shoulders|head|arm|arms|leg|legs|chest|side|hair|hand|hands|eyes|lap|lips|room|bed|pocket|purse|bag > her
  SUBJECT|NN|NNS [when] out|off|down|home|away|back STOP > went
  BE [gong] to > going
  [there 's was] > there was
  [it 's was] > it was
  [he 's was] > he was
  [she 's was] > she was
  [that 's was] > that was
  shield|cover|rub|shut|wipe|wash|bite|move|use|using|rubbing|wiping|covering|moving|shaking|grabbed|crossed|folded|cleared|scratched|rubbed|wiped|kissed|closing|opening|holding|clenched|nodded|lowered [is] hand|hands|head|eyes|face|arm|arms|mouth|shoulder|shoulders|back|feet|fingers|lips|throat|wife|nose > his
  down|up|off|through|across|around|against|behind|beside|near|along|under [he] back|neck|face|shoulder|shoulders|head|arm|arms|leg|legs|chest|side|hair|hands|spine|throat|fingers > his / her
  BE [a] JJ as > as
  !and [fro] > for / from
  START it [was was] > was
  [siting] by|on|in|at|down|next|there|beside|alone|around > sitting
  in front [off] > of
  NN|NNS|NNP|up|down|out|, [ant|adn] VBD|SUBJECT|the|then > and
  VBD|VBG|VBZ [and] apple|orange|egg|umbrella|envelope|ice|onion|old|arm|hour|idea|apartment|ax|axe > an
  look|looked|looking|stared|staring|glanced|smiled [it|ar|a|as] him|her|me|them|us > at
  wanted|want|wants|tried|trying|had|going|able|began|started|liked|used|ready [so|ti|ot|yo] VB !that|much > to
  BE|were|and [to|in] his|her|my|their|our way home|to|back|out > on
  !to|MODAL|and|SUBJECT [form] years|months|weeks|days|hours > for
  NN|NNS|him|her|it|them|went|came|go|come|sat|looked|turned|ran [bake] STOP|on|to|in|into|at|home|and|from > back
  asked|wondered|see|know|knew|wonder|asking|wondering|ask|tell|sure|decide OBJECT|me? [it] SUBJECT VB*|MD > if
  [that that] SUBJECT > that
  VB*|RP|in|on|at|from|to|with|of|into|over|under [he] head|hand|hands|phone|eyes|face|arm|arms|coat|hat|mouth|shoulder|shoulders|chair|pocket|pockets|mother|father|brother|sister|wife|husband|room|bag|gun|keys|car|door|table|desk|bed|back|feet|fingers|hair|lips|knees|glass|cup|book|letter|money|story STOP|and|to|in|on|with|from|off|out|up|down|against|at > his / her / the
  [teh|hte|thr|tje|thw|tehe|rhe|yhe] > the
  thank|thanked [your] .|,|for|so|very|all|and|again|too > you
  [if] him|me|us|them STOP|often|every|as|and|again|when|sometimes|with|all|now|then|in|at|on|for > of
  THE|JJ side|front|middle|edge|bottom|rest|sort|kind|smell|sound|sight|thought|taste|top|end|back|corner|colour|color|noise|light|matter [if] the|his|her|my|their|our|these|those|them|water|wine|coffee|tea|a|an > of
  most|all|none|some|both|out|instead|because|full|afraid|tired|each|many|few|half [if] the|his|her|my|their|our|these|those|them NN*|JJ*|STOP STOP|and|in|on|to|with|was|were|had > of
  saw|knew|thought|believed|felt|realized|realised|noticed|told|heard|hoped|wished OBJECT? [than] SUBJECT|it|there|THE|NNP|someone|something|nothing|nobody > that
  in|on|at|into|onto|through|under|over|behind|from|across|against|beside|toward|towards|inside|up|down|along [then] JJ? NN|NNS STOP|and|to|with|when|in|on|at|of|was|were|had > the
  shook|nodded|lifted|raised|bowed|lowered|scratched|shaking|hung [this] head > his
  closed|opened|rubbed|wiped|rolled|lowered|raised|narrowed [this] eyes > his
  folded|crossed|opened|spread|raised|lifted [this] arms > his
  held|put|raised|lifted|wiped|clapped|rubbed|waved|threw|washed [this] hands > his
  cleared [this] throat > his
  licked|pursed|bit [this] lips|lip > his
  him|her|me|them|us|at|on|in|with|of|from|to|into|over|by|for|under|behind|took|lifted|shook|raised|put|lost|closed|opened|held|turned|dropped|pulled|grabbed [is] JJ? hand|hands|head|eyes|face|coat|hat|arm|arms|mouth|shoulder|shoulders|chair|desk|bag|gun|car|keys|phone|pocket|pockets|chest|back|knees|wife|mother|father|brother|sister|son|daughter|friend|friends|name|room|bed|house|glass|watch|own|fingers|feet|lips|breath|hair|voice > his
  in|on|at|of|from|to|into|with|by|for|over|under|behind|through|across|against|toward|towards [he|they] door|window|table|floor|room|house|car|street|kitchen|wall|end|other|morning|evening|night|bed|chair|road|sea|water|way|dark|light|sun|rain|back|front|side|top|edge|bottom|middle|corner|same|first|last|next|phone|hall|stairs|garden|hospital|station|city|town|river|woods|trees > the
  START|and|but|when|as|because|while|until [the] was|had|did|could|heard|knew|went|came|walked|sat|stood|took|ran|got !- > they / he
  [a the] station|airport|door|window|table|end|corner|bar|hospital|party|office|time|moment|top|bottom|back|front|bus|hotel|gate|counter|edge > at the
  way|away|back|home|far|came|come|coming|ran|fell|looked|rose|woke|escaped|apart [form] THE|NNP|here|there|him|her|me|them|us|behind|under|inside|across|beneath|outside|above|below|far|home|where|now|then > from
  different|letter|call|message [form] the|his|her|my|what|home > from
  [trough|thorough] the|his|her|my|their|its|me|him|them|it|us > through
  the|feeding|pig|horse [through] STOP > trough
  for|in|after|of [than] CD|a|an > more than
  took|take|lifted|picked|snatched|grabbed|swept THE? !top|edge|side|end|corner|back|surface|rest|most|part|piece [of] the hook|hooks|shelf|nail|peg|rack|ledge|floor|counter|wall|stove|ground|desk|mantelpiece|windowsill > off
  [tot he] > to the
  [int he] > in the
  [ont he] > on the
  [th e] > the
  said|knew|thought|so|told|felt|believed|saw|sure OBJECT? [hat] SUBJECT|it|the|there > that
  on|in|with|at|to|from|of|into|over|around|under|behind|took|shook|lost|put|opened|closed|raised|lifted|held|is|was [you] hand|hands|head|eyes|face|coat|hat|arm|arms|mouth|shoulder|shoulders|chair|desk|bag|gun|car|keys|phone|pocket|pockets|name|mother|father|brother|sister|wife|husband|room|bed|house STOP|and|to|in|on|with|from|off|out|up|down > your
  [your] are|were|have|should|could|would|know|did|had|'re|'ve|'ll !- > you
  START [it] he|she|they|i|we had|were|could|would|did > if
  the|these|other [to] of us|them|you > two
  SUBJECT|NNP [tool] a|his|her|off|out|the|my|him|them|it > took
  SUBJECT|NNP [tuned] around|away|back > turned
  SUBJECT|NNP [shock] his|her|my|their head|hand|heads|hands > shook
  SUBJECT|NNP [learned] against|forward|toward|towards > leaned
  SUBJECT|NNP [pit] his|her|the|my > put
  SUBJECT|NNP [starred|stated] at him|her|me|them|it|his > stared
  SUBJECT|it|NNP [stated|stared|starred] crying|laughing|walking|running|talking|raining|shouting|screaming > started
  SUBJECT|NNP [breaths] deeply|in|out|heavily > breathes
  MODAL|to|n't [bee] > be
`)

/** "A man who's face you forgot": a noun that somebody has, and behind it its own clause. */
const whose: Rule = ({ words }, at) => {
  // The “'s” is an entry of its own, so “who's” fills two places, `at` and `at + 1`. That is why
  // the mark at the end covers both and why the search for the noun begins at `at + 2`.
  const [before, who, own] = [words[at - 1], words[at], words[at + 1]]
  // The three tests on `before` belong together, as `&&` binds tighter than `||`: the rule gives
  // up when the word in front is no noun, no comma and no preposition or “to”. “A man who's face”
  // and “to who's house” go on; “she asked who's there” ends here, since “who is” is meant.
  if (who.low !== 'who' || !is(own, "'s ’s") || !isNoun(before) && before.low !== ',' && !tagged(before, 'IN TO')) return
  let place = at + 2
  // Adjectives may stand between owner and thing: in “a man who's old red face you forgot” the
  // walk goes from “old” over “red” to “face”. “Able” and “sure” stop it, because they describe
  // the person. In “a man who's sure people like him” the walk would otherwise reach “people”,
  // find a verb behind it and wrongly offer “whose”; stopped on “sure”, it fails the noun test
  // below.
  while (words[place].tag === 'JJ' && !is(words[place], 'able sure')) place++
  // `next` is the word right behind the noun, wherever the walk ended. It is needed twice: to
  // rescue a noun that was tagged as a verb, and to see whether a clause follows.
  const [noun, next] = [words[place], words[place + 1]]
  // A plain noun tag is enough. A word tagged as a verb still counts if it can be a noun and a
  // subject or “you” follows: “face” in “who's face you forgot” may carry a verb tag, yet “you”
  // shows that the verb is still to come. The “-ing” form is shut out of this second way, since
  // “who's waiting” is “who is waiting”, whatever stands behind it.
  if (!tagged(noun, 'NN NNS')
    && !(may(noun, 'NN NNS') && isVerb(noun) && noun.tag !== 'VBG' && (is(next, SUBJECTS) || next.low === 'you'))) return
  // Titles go without an article behind “is”, so “who's boss” and “who's king” are good English
  // for “who is”. A noun that is not in small letters is left too, as it may be a name: “who's
  // Peter”.
  if (!isSmall(noun) || is(noun, 'boss king queen president captain master')) return
  // The last proof is a clause of its own behind the noun. “A man who's face you forgot” has
  // “you”, and “a man who's face was red” has the finite verb “was”; both give “whose”. If neither
  // a subject nor a finite verb follows, the noun may belong to “who is”, and the answer is null,
  // which like the bare returns above means no mark.
  return is(next, SUBJECTS) || is(next, 'you it') || isFiniteVerb(next)
    ? mark(at, at + 1, 'whose', 'What somebody has is “whose”.')
    : null
}

/**
 * Both words of a repeated pair must be in this list. Such words are seldom said twice on purpose,
 * whereas fuller ones are: “hear me, hear me” or “New York, New York” is a wish or a name. Adding
 * nouns, verbs of action or calls would make the rule mark deliberate repetition.
 */
const SMALL = set(`
  could would not did think if so the a an of in on at to for with from by into was were is are had has he she it they his her
  my their that this be as we i you`)
/** "She had left a light on in the in the kitchen." */
const again: Rule = ({ words }, at) => {
  // In “in the in the kitchen” these are “in”, “the”, “in”, “the”. They are compared crosswise,
  // first with third and second with fourth, so a single doubled word such as “the the” is not
  // what this rule finds.
  const [one, two, three, four] = words.slice(at, at + 4)
  // Comparing `low` lets “In the in the” match in spite of the capital. The two words of the pair
  // must also differ: four times the same word would pass the crosswise test, but it is not a
  // repeated pair. The order is cheap first, since nearly all positions fail on the plain
  // comparisons before the list is asked.
  if (one.low !== three.low || two.low !== four.low || one.low === two.low || !is(one, SMALL) || !is(two, SMALL)) return
  // "What he was he was by luck", "as he is he is"
  if (is(one, 'he she it they we i you that this')
    && is(two, 'was were is are had has')
    && is(words[at - 1], 'what as that all where who ,')) return
  // The mark spans all four words and puts back the first two as they were typed, so “In the in
  // the kitchen” becomes “In the kitchen” with its capital kept.
  return mark(at, at + 3, `${one.text} ${two.text}`, 'These words stand here twice.')
}

/**
 * An id names a kind of slip, not a single rule: “ENGLISH_SOUNDS” stands for both `whose` and
 * `HEARD`, “ENGLISH_PARTICIPLE” for both `HAVING` and `RANG`. Some words are bracketed in more
 * than one table, “your” for one: `HEARD` turns it into “you're” before “leaving”, `TYPED` into
 * “you” before “are”. The neighbours keep those rows apart, so a new row for such a word should be
 * held against the other tables as well.
 */
export const SLIPS: [string, Rule][] = [['ENGLISH_TYPED', TYPED], ['ENGLISH_REPEATED', again], ['ENGLISH_SOUNDS', whose], ['LIE_LAY', LYING], ['ENGLISH_PARTICIPLE', HAVING], ['ENGLISH_PARTICIPLE', RANG], ['ENGLISH_SOUNDS', HEARD]]

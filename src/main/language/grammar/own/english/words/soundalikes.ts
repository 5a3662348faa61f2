/*
 * Catches words that exist but are the wrong ones, which a check of single words would let pass.
 * All the knowledge is in one table: a row gives the neighbours that betray the mix-up, the wrong
 * word in brackets, and behind “>” what was probably meant. The shared table reader turns these
 * rows into something the rule groups accept, and the result is exported as a single group. A pair
 * such as “quiet” and “quite” has rows in both directions, so the neighbours, and not the word,
 * decide which one is wrong.
 */
import { rules } from '../reading/marks'
import { table } from '../reading/tables'

// Words that sound or look like others: "He did not want to loose his way."

/** "The noise doesn't effect me." */
const sounds = table('Did you mean “%”?', `
  , and|but THE NN was|is|did|had|were [to] STOP > too
  because|full|instead [off] the|a|my|his|her|our|their|it|them|us > of
  one|some|most|all|none|both [off] the|my|his|her|our|their|them|us JJS|men|women|people|children|boys|girls|others|friends|STOP > of
  cup|glass|bottle|slice|piece [off] tea|coffee|water|wine|bread|cake|milk|beer > of
  !something|feel|it SUBJECT|NNP|NN [felt] off the|a|his|her|my|their > fell
  !something|feel|it SUBJECT|NNP|NN [felt] down the|a|his|her|my stairs|steps|hill|hole|well|ladder|cliff > fell
  !something SUBJECT|NNP|NN [felt] asleep|backwards|overboard > fell
  SUBJECT|NNP|NN [felt] to the|his|her|my ground|floor|knees|grass|bottom > fell
  SUBJECT|NNP|NN [felt] in love > fell
  SUBJECT|NNP [fell] tired|sad|happy|better|sorry|hungry|lonely|guilty|ashamed|proud|angry|sure|cold|warm|safe|stupid|nervous > felt
  [role|roles] his|her|my|their|your eyes|sleeves > rolled / rolls
  NN|NNS|SUBJECT [role|roles] down|across|off the|a|his|her|my|their > rolled / rolls
  SUBJECT|NNP|START THE? JJ? NNS [road] through|past|away|into|to|home|across|off|up|down|on|for|all > rode
  SUBJECT [road] through|past|away|into|to|home|across|off|up|down|on|for|all|a|the|his|her > rode
  the [son] was|is shining|setting|rising STOP|behind|over|and|when|through > sun
  the [son] shone > sun
  my|his|her|our|their [sun] is|was|works|lives|wants|plays a|an|in|at|on|with|to|born > son
  there was|is|were|are|'s|be [know] > no
  has|have|had|with|makes|made|got [know] NN|NNS > no
  table|floor|bed|ground|chair|desk|shelf|grass|sofa|road [lied] a|the|his|her|some > lay
  is|was|this|it [you] first|last|next|best|own|favorite|favourite !of|night|week|time|year|summer|month|door|who|,|.|then > your
  [your] joking|kidding|lying|dreaming STOP > you're
  START|, [your] welcome STOP > you're
  n't|MODAL|not|never [loose] the|his|her|my|your|our|their|it|him|them|everything|any|all|hope|sight|time|money|control|weight !dogs|hounds|horses|horse|hawk|arrow|arrows|first > lose
  and|then|to|just|MODAL|please [breath] slowly|deeply|in|out|again|normally|calmly|easily|easier > breathe
  START THE JJ? NN [brake] under|down|off|into|apart|the|a|his|her > broke
  exactly|place [were] SUBJECT|the|you|it > where
  took|take|takes|quite|OBJECT|me|after [along] time|way|while > a long
  so|very|too|really|was|were [exited] that|about|to|.|and|when > excited
  so|very|too [hardly] that|STOP > hard
  work|works|worked|working|tried|trying|studied|rained|raining [hardly] STOP|and|for|to|all > hard
  START [me] own|mother|father|wife|brother|sister|dad|mum > my
  painted|swept|scrubbed|washed|cleaned|carpeted the [stares] > stairs
  up|down|on|climbed|climb the [stares] STOP|and|to|two|three|with|in > stairs
  there|was|is|be no|any? [were] to > where
  had|have|has been|lived|gone|stood|sat|waited [their] STOP|before|once|for|all|since > there
  BE both|all|far|much|way|just|a|bit|little [to] drunk|tired|young|old|late|busy|weak|scared|proud|small|big .|to|for|and > too
  in [silents] > silence
  [every] since > ever
  no|a|the|only [chose|chooses] but|STOP|to|of > choice|choices
  BE JJR [as] my|his|her|the|our|their NN STOP > than
  kind|sort of man|woman|person|boy|girl [which] > who
  man|woman|boy|girl|people|men|women|person|one [how] VBD|VBZ > who
  is|was [were] SUBJECT > where
  told|tell|telling|tells [tails|tail] > tales|tales
  SUBJECT|NNP [sat] it !down|out > set
  VBD|VB|VBG|in|on|of|with|from|to|for|at|into|over [there] own|hands|heads|eyes|arms|weapons|lives|coats|homes|names|children|parents|faces|guns|horses|minds|seats|beds|shoes|bags|socks|boots|pockets|clothes|mother|father|fire|house|car|breath|love|friends|marriage|wedding|feet STOP|and|to|in|on|with|from|at|as|had|was|were > their
  START THE JJ? path|road|door|trail|corridor|street|track|hall|alley|tunnel [lead] to|down|up|into|through > led / leads
  please be|keep|stay [quite] > quiet
  had [lead] THE|him|her|them|us|me|to|a > led
  took|take|takes|taken OBJECT|me|us [awhile] > a while
  when|because|if [there] NN|NNS was|were|had|is|are|would|could > their
  START|and|,|but|because|that one|each of us|them|you [were|are|have] > was|is|has
  SUBJECT|NNP|and [complemented] OBJECT|me on > complimented
  SUBJECT|NN|NNP|and [berried] > buried
  [manor] of speaking > manner
  in a friendly|polite|strange|similar|different|calm|timely|professional|casual|certain|quiet|rude|gentle|proper|normal|serious [manor] STOP > manner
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
  SUBJECT [knead] to|you|your|his|a > need
  my|his|her|your|their [heat] was|is? beating|pounding|racing|pounded|raced|broke > heart
  shrugged|squared his|her|my|their [soldiers] > shoulders
  blank|hostile|curious [stairs] > stares
  wore|wearing|wears|wear a|his|the JJ|NN? [suite] > suit
  a [toe] truck|rope > tow
  a [pale] of water|milk > pail
  [dying] her|his|my|your|their hair > dyeing
  [fur] tree|trees > fir
  SUBJECT [guest] right|wrong|that|it|the|his|her|what|who > guessed
  [air] to the throne|fortune|estate|title|kingdom|crown > heir
  the [plain] landed|took|flew|crashed > plane
  window [pain|pains] > pane|panes
  [pain] of glass > pane
  a long|short|little? [paws] > pause
  SUBJECT [red] it|the|a|his|her|my book|letter|newspaper|page|note? > read
  sun|moon|light|lights|stars|eyes [shown] STOP|in|on|through|like|with|down > shone
  bell|bells [told] > tolled
  gave|give|given|giving|gives [berth] > birth
  wide [birth] > berth
  SUBJECT|wind [blue] out|his|her|the|on|up|a|off|through > blew
  wild [bore|bores] > boar|boars
  shot|hunted|killed a|the|two|three|some [dear] > deer
  NN is|was|are|were [my] STOP > mine
  a|the car|plane|train [cash] > crash
  no|a|the|good|bad [ideal] what|how|where|why|who > idea
  fifty|five|ten|twenty [sense] STOP|for|a > cents
  phone|bell|bells|telephone|doorbell|alarm [rung] STOP|and|,|again|twice|once|loudly|at|when|as|before|but > rang
  SUBJECT [lied] the|a|his|her|my|him|it NN|down|on !SUBJECT|it > laid
  , SUBJECT [though] STOP > thought
  a JJ? [summers|winters] night|day|evening|morning|afternoon|eve > summer's|winter's
  he|she|it|who was|is the|a most? JJ|JJS? [women|men] he|she|i|in|who|with|of|. > woman|man
  !let|make|made|did|do|does|will|would|can|could|should|must|have everyone|everybody|nobody|everything|nothing|anyone [accept] NNP|OBJECT|me|for|the|his|her|my > except
  BE|be|went|fell|kept|stayed [quite] for a|some|CD|long !NN|NNS|JJ STOP? > quiet
  sat|sit|sitting|stood|standing|spoke|speaking|driving|drove|running|ran|walked|walking|went|lived|lying|came|stayed [to] close|near|far|late|early|loud|loudly|fast|quickly|slow|slowly|often|hard|long to|for > too
  for|with|at|from|about|behind|beside|near|toward|towards|without [he|she|they|we] to|STOP > him|her|them|us
  !account|VBN|VBD|VBG|VB|VBP|VBZ|speak|dream|think [of] he|she|they|we|i was|were|had|could|would|did|wanted|is|has|can|will|knew|'d|'ll|ever|really > if
  NN|NNS|NNP [an] a > and
  [an] something|nothing|someone|somebody|nobody|everyone|suddenly|perhaps|sometimes|finally|still > and
  [an] SUBJECT|then|the|his|her|they|there|was|had|went|said|looked|so|now|when > and
  SUBJECT|NNP|you [peaked|peaks|peaking|peak] out|through|around|round|into|inside|under|behind|over !CD > peeked|peeks|peeking|peek
  SUBJECT|NNP|you|and [peaked|peaks|peaking|peak] at me|him|her|us|them|it|the|his|my > peeked|peeks|peeking|peek
  quick|little|sneak|take|took|takes|stole|steal a? [peak] at|inside|into|through|out|.|under|behind > peek
  [peaked|peeked|peaks|peeks|peak|peek] my|his|her|their|our|your|the JJ|NN? interest|curiosity > piqued|piqued|piques|piques|pique|pique
  [poured|pours|pouring|pour] over THE JJ|NN? JJ|NN? map|maps|book|books|letter|letters|papers|documents|files|notes|pages|charts|plans|diary|diaries|journal|journals|manuscript|menu|records|photographs|photos|newspaper|newspapers|list|lists|report|reports|contract|evidence|archives|blueprints|homework|ledger|ledgers > pored|pores|poring|pore
  [poured|pours|pouring|pour] over old? maps|books|letters|papers|documents|files|records|newspapers > pored|pores|poring|pore
  [discrete] nod|smile|glance|distance|cough|knock|inquiry|inquiries|enquiry|enquiries|look|exit|word|hotel|entrance|gesture|wave|wink|sign|affair|man|woman|corner|table|signal|question|silence|bow|sip|way > discreet
  BE|be|very|more|so|most|always|too [discrete] STOP|and|about|enough > discreet
  SUBJECT|NNP|and [discretely] VB* > discreetly
  VB*|OBJECT|NN|away|out [discretely] STOP|to|at|into|and|from|behind > discreetly
  his|her|my|your|their|our [patients was] > patience was
  his|her|my|your|their|our [patients is] > patience is
  his|her|my|your|their|our [patients] had|snapped|finally|wore|ran STOP|snapped|run|worn|thin|out > patience
  lose|lost|losing [patients] with > patience
  out of [patients] STOP|with|and > patience
  little|infinite|endless [patients] for|to VB|this|his|her|that|such > patience
  its|long|black|white|golden|silver|thick|flowing|shaggy|tangled|horse's|lion's|mare's|pony's [main] STOP|and > mane
  was|were|felt|looked|stood|lay|sat|seemed quiet|tall|young|cold|hungry|thirsty|sad|angry|dead|alone|rich|poor|beautiful|pretty|ugly|blind|drunk|sick|red|blue|green|white|black|wet|warm|hot|strange|silent|old|tired|lonely|brave|gone|asleep|awake|lost|frightened|scared [to] STOP > too
  MODAL|to|never|not|ever|really [effect] him|us|anyone|anybody|everyone !- > affect
  MODAL|to|never|not|ever|really [effect] my|his|her|your|our|their life|lives|work|mood|sleep|health|judgment|judgement|decision|plans|chances|career|marriage|future > affect
  MODAL|to|never|not|ever|really [effect] her STOP|at|in|so|more|like|for|as|when|and|much|too > affect
  !SUBJECT|it|you|that walked|drove|went|rode|hurried|strode|slipped|rushed|pushed|brushed|crept|marched|strolled|wandered|sailed|drifted|rolled|raced|sped|swept|jogged|limped|shuffled|stepped|stumbled|trotted|galloped|cycled|moved|squeezed|flew|stared|looked [passed] THE|OBJECT|me|NNP > past
  START|,|and|but|then|when|as|while SUBJECT|it|you|NNP walked|drove|went|rode|ran|hurried|strode|rushed|pushed|marched|sailed|flew|sped|looked|stared right|straight|slowly|quickly|quietly|silently [passed] OBJECT|me|THE|NNP > past
  START THE JJ? NN|NNS walked|drove|went|rode|ran|hurried|strode|rushed|pushed|marched|sailed|flew|sped|rolled right|straight|slowly|quickly|quietly|silently [passed] OBJECT|me|THE|NNP > past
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
  cup|cups of [flower] STOP|and|,|in|with|into > flour
  sack|sacks|bag of [flower] STOP|and|,|on|over > flour
  [foul|fowl] of the law > afoul
  lean|leaned|leaning|step|stepped|stepping|moved|bent|leant|rushed|lurched|surged|leapt|leaped|stumbled [foreword] > forward
  head over [heals] > heels
  in|through|down|along the|a dark|narrow|front [haul] > hall
  for the long [hall] > haul
  [in tact] > intact
  [intensive] purposes > intents and
  one and the [some] > same
  [tow] the line > toe
  [reek|reeked|wreck] havoc > wreak|wreaked|wreak
  [right|write] of passage > rite
  last [rights|writes] . > rites
  by [wrote] STOP|and|, > rote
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
  START [wear] are|is|were|was|did|do SUBJECT|you|the > where
  not|never [breath] under|properly > breathe
  sit|sat|sits|sitting|stood|stand|lay|walked|knelt|down|seat|right [besides] THE|OBJECT|me|NNP > beside
  as JJ [like] a|the|NN|OBJECT|me > as
  JJR [as] me|him|us|them|mine|yours STOP > than
  no|not|n't|much|far|even JJR [that] a|an|the|my|his|her NN STOP|and|,|when > than
  SUBJECT [lied] in|down|awake bed|on|beside|and|. > lay
  START what|who [have] happened|happen|become|changed|gone > has
  took|takes|taking OBJECT? [to] long|much .|for > too
  START if SUBJECT|it [would have] VBN > had
  sat|sit|stood|lay|spoke|waited down? [quite] STOP|and|for > quietly / quiet
  SUBJECT|it [all ways] > always
  to|MODAL [choice] a|the|between|one|your|my|what > choose
  down|standing|sitting|lying|kneeling|table|chair|was|is [besides] the|a|his|her|my bed|door|table|fire|window|chair|road|river|wall|desk|car|tree|house|sofa > beside
  children|students|we|i|everyone|people was|were|is|are|am very|so|really [exciting] .|about|to > excited
  ^ he|she [lay] the|his|her|it|them JJ? book|letter|knife|hand|gun|baby|child|blanket|coat|cards|money|bag|it|them? on|down|upon|beside|aside > laid
  asked me|him|her|us|them [that] SUBJECT|it was|were|is|had|could|wanted|knew|would > if
  to|MODAL|you|SUBJECT|please [borrow] me|him|her|us a|your|some|the|CD|money|that|this > lend
  than [me|him|us|them] is|am|are|do|does|did|can|could STOP > I|he|we|they
  , [witch] SUBJECT|nobody|everybody|everyone|was|is|were|had|has > which
  eyes|red|far|hot|sick|weak|tired [form] crying|the|his|her|my > from
  THE [whole|wholes] in the|his|her|my|a wall|floor|roof|ground|fence|door|ceiling|ice|sock|coat|middle > hole|holes
  have|has|had|with|saw|see|met|bought|the|these|my|his|her [to] brothers|sisters|dogs|cats|children|sons|daughters|cars|friends|boys|girls|men|women|days|hours|weeks|books|houses > two
  sea|night|room|house|street|town|forest|city|village|baby|boy|girl|class|world was|is|were|are [quite] STOP|that|this|and|again|now > quiet
  member|members of the [counsel] > council
  has|have|had no [were] to > where
  START [weather] SUBJECT|it or|like|likes|want|wants > whether
  do|does|did n't [except] > accept
  BE|went|grew|became|got|felt|fell|turned very|too [quite] > quiet
  START be|keep|stay [quite] ,|STOP > quiet
  keep|keeps|kept|stay|stays|stayed [quite] STOP|and|about|while|until|for > quiet
  everything|everyone|everybody|room|house|crowd|class|forest went|fell|grew|got [quite] STOP|when|again|as > quiet
  it|everything|everyone|everybody|house|room|street|night BE so [quite] STOP|in|that|here|there|outside|inside|now|when|you|we|i|he|she > quiet
  START THE old|young|little|tall|other? man|woman|boy|girl|guide|sergeant|officer|soldier|driver|priest|nurse|waiter|guard|farmer|hunter|stranger [lead] OBJECT|me|THE > led / leads
  START THE JJ? path|road|trail|track|passage|tunnel|staircase|stairway|corridor|street [lead] OBJECT|me > led / leads
  START SUBJECT|you [no] exactly|what|how|why|where|who > know
  BE|been [tide] to the|a|his|her|my > tied
  BE|been [tide] up|together STOP|and|in|with|by > tied
  SUBJECT|you all [new] what|that|how|where|who|why|SUBJECT|it|the > knew
  START [whom] is|was at|in|on > who
  gave|give|gives|giving|paid|pay|paying OBJECT|me|NNP? a|another|the? [complement|complements] on|about|STOP > compliment|compliments
  stood|stand|standing|remained|hung [stationery] STOP|by|at|and > stationary
  [rapped] OBJECT around > wrapped
  [rapped] THE arms|hands|coat|blanket|scarf|shawl|towel|present|gift around|in|up > wrapped
  a [site] to see|behold STOP > sight
  a [site] SUBJECT|you would never forget > sight
  START NNP [lead] the way with|down|up|through|into|out|along|back|to > led
  START NNP [lead] him|her|them to|into|through|down|up|out|across|back|away > led
  THE [since] of > sense
  hair|beard BE|was|is [died] > dyed
  MODAL|can|could you [past] me|us|him|her > pass
  could|would|should|was|is a [brake] SUBJECT|I|from|for > break
  START THE horse|dog|man|woman|thing|one|house|car|book [what] VBD|is|has > that
  ANY [peace] of music|cake|bread|paper|wood|land|furniture|cloth|glass|advice|meat|cheese|art|string|pie|pizza|chocolate|metal > piece
  was the first time SUBJECT [has|have] > had
  'd [loose] weight|my > lose
  [loosed] the|my|his|her|our|their|a job|keys|key|house|way|money|garage|match|game|war|wallet|phone|ring|balance|mind|temper|weight|fight|bet|ticket > lost
  to [payed] > pay
  SUBJECT|NNP|and [payed] the|his|her|my|their driver|bill|man|rent|waiter|waitress|price|cashier|bills|fare|fine|money > paid
  let|lets|letting go [off] OBJECT|me|my|his|her|their > of
  beating|driving|drove|talking|talked|spoke|speaking|moving [to] fast|slow|slowly|quickly|loud|loudly STOP > too
  START THE JJ? dog|cat|man|woman|boy|girl|child|horse [laid] down beside|next to? THE? NN|OBJECT|me STOP > lay
  SUBJECT [set] down beside|next|opposite to? OBJECT|me|the|my|his|her NN? STOP > sat
  SUBJECT [laid] down STOP|beside|next|again|and > lay
  NN was|is [quite] and > quiet
  'm|am|is|are|was|were|get|got|'re not|n't? [use] to THE|NN|NNS|VBG|it|this|that > used
  been|for|such|not [along] time|way > a long
  ^ it|this|that was|is|'s [there] fault|turn|idea|choice|house|home|car|dog|job|money|problem|decision . > their
  SUBJECT|MODAL|please|always [advice] OBJECT|THE|against|to > advise
  to [advice] OBJECT > advise
  the|some|any|good|bad|his|her|my|your|for [advise] STOP|and|about|on > advice
  MODAL|SUBJECT [breath] > breathe
  !breath to [breath] .|again|in|out|the|properly|deeply|fresh|slowly|calmly|normally|evenly|quietly|through > breathe
  tried|trying|tries|able|unable|hard|harder|impossible|easier|struggled|struggling|forgot|forgotten|remembered to [breath] !of|and|or|life > breathe
  THE|deep|long|last|short|big|hot|bad [breathe] > breath
  took|take|hold|held|catch|caught THE? JJ? [breathe] > breath
  MODAL|to|not|never|ever|always|SUBJECT|gonna [loose] THE? JJ? everything|weight|control|faith|hope|sight|touch|interest|money|patience|track|nothing|anything|way|game|match|job|keys|key|phone|battle|war|race|balance|temper|mind|head|friend|friends|family|house|home|life|lives|election|time|chance|opportunity|wallet|passport|ball|you|it|STOP > lose
  SUBJECT|it|who|NN|NNP|always|never [looses] weight|control|faith|hope|sight|touch|interest|money|patience|track|everything > loses
  BE|of|about|without|not|keep|keeps|kept|from|by|started|start|afraid [loosing] weight|control|faith|hope|sight|touch|interest|money|patience|track|everything|my|. > losing
  too|so|very|came|come|comes|was|is|hung|hanging|break|broke|let|on|cut [lose] .|now|from|and|on > loose
  a|the|some|few [lose] NN|NNS > loose
  THE|side|no|any|little|special|greenhouse|some|sound|big|good|bad|great|strong|positive|negative [affect] on > effect
  side|special|greenhouse|sound [affect] .|that|was|is|in|from|and|it > effect
  the|side|no|any|sound|special|some|many|these|bad|good [affects] .|on|of|were|are > effects
  MODAL|to|not|also|really|never|directly|greatly|badly|deeply|SUBJECT|that|it|which [effect] me|us|you|people|everyone|everybody|children > affect
  not|also|really|deeply|greatly|badly|SUBJECT|it|that|which|this|BE [effected|effects] me|us|him|them|you|people|everyone|everybody|children > affected|affects
  MODAL|to|SUBJECT|gladly|not|please|finally [except|excepts|excepted] OBJECT|the|my|your|his|their|this|that|an|a|it > accept|accepts|accepted
  everyone|everybody|everything|nothing|nobody|anything|anyone|else|day|empty [accept] for|me|him|her|us|them|sunday|monday > except
  [accept] for > except
  !THE|JJ|NN walk|walked|walking|drove|drive|driving|drives|ran|run|running|went|go|going|rushed|hurried|flew|fly|rode|marched|pushed|pushing|got|look|looked|stared|slipped|moved|swept|sailed|strolled|crept|brushed|raced|cycled|jogged [passed] THE|OBJECT|NNP|NN > past
  half|quarter|CD|minutes [passed] CD|five|six|seven|eight|nine|ten|eleven|twelve|one|two|three|four|midnight > past
  in|from|of the [passed] .|few|year|years|week|month|CD|and > past
  BE|it's [passed] midnight|noon|bedtime > past
  ^ SUBJECT|it|NNP [past] THE|OBJECT|away|out|by|quickly|slowly > passed
  time|years|days|hours|weeks|months|minutes|summer|winter [past] by|quickly|slowly|away > passed
  has|had|have|'ve [past] THE|OBJECT|away|by|out|since|.|through|so > passed
  to|MODAL [past] the|OBJECT|away|by|his|her|my > pass
  could|can hardly|barely|scarcely [breath] > breathe
  VBD|VBN|here|there [accept] NNP|OBJECT|THE . > except
  it|him|them [threw] the window|woods|forest|park|crowd|tunnel|hole|fence|streets > through
  walk|way|trip|path|hole [threw] the window|woods|forest|crowd|tunnel|hole|fence|streets > through
  blew|blow|shone|poured|crawled|swam|wandered|drifted|burst|stared|fell|seeped [threw] THE|it|them > through
  walk|walked|walking|ran|run|running|went|go|going|drove|drive|came|look|looked|looking|climbed|flew|got [though|thought|thorough|trough] THE > through
  wrong|right|whole [think] to > thing
  was|is|'s [there] first|last|second|only|own|favorite|favourite child|son|daughter|idea|home|house|car|visit|job|chance|choice|hope|meal|trip|holiday|vacation > their
  not|be|very|n't [fare] STOP > fair
  a|to|is|was|not|be|very [fare] game|fight|enough|share|deal > fair
  n't|not|does [mater] > matter
  not|'m|am|so|pretty|quite [shore] .|about|that|if|what|how|he|i|it|you > sure
  make [shore] that|you|he|it > sure
  terrible|horrible|strange|sad|sorry|pretty [site] STOP|to > sight
  of [coarse] STOP|i|he|she|you|we|they|not|it > course
  START of [coarse] , > course
  n't|was|are|is|were|'re|be [aloud] to > allowed
  not [aloud] to VB > allowed
  read|reads|said|laughed|wondered|thinking|out [allowed] .|and|to > aloud
  was|so|very|am|were|are|'m [board] STOP|with|of > bored
  on [bored] .|the|a > board
  make|makes|made [due] with|without > do
  START|, [do] to the fact|weather|rain|war|lack > due
  back and [fourth] > forth
  the|a|his|her|my [forth] day|time|floor|of|one|grade|place|man|question > fourth
  to|MODAL [heel] the|his|her|my? wound|wounds|sick|heart|leg|arm|people|quickly > heal
  teach|taught|learned|learnt|a|the|english|piano|your|my [lessen|lessens] .|for|in|to|that|on > lesson|lessons
  BE|very|turned|looked|went|look|so|face [pail] .|and|as|with|face > pale
  to|MODAL|SUBJECT [poor|pore] the|some|water|it|out|tea|milk|wine|coffee > pour
  the|in [poring] rain > pouring
  free [reign] .|to|over|in > rein
  was|were|been|has|have [scent] to|me|him|her|us|them|away|home|back > sent
  BE|very|feel|feels|felt|my|so [soar] .|and|from|after|throat > sore
  in [vein|vane] STOP|to > vain
  [waived|waive] goodbye|at|to|back > waved|wave
  [waived|waive] his|her|my hand|arm|hat|hands|arms > waved|wave
  a|wicked|old [which] STOP|was|had|who|cast|flew > witch
  in|of|START [witch] one|way|of|is|are|case > which
  [lightening] and thunder > lightning
  [lightening] struck|bolt|strike > lightning
  thunder and [lightening] > lightning
  flash|bolt of [lightening] > lightning
  guilty|clear|bad|my|his|her|good|your [conscious] STOP > conscience
  fully|became|barely [conscience] .|of|and|that > conscious
  MODAL|BE|SUBJECT|it [defiantly] be|not|going|a|the|have|worth|come|go|want|need > definitely
  absolutely|so|almost [prefect] .|for|and|day > perfect
  guardian [angle] > angel
  [dose] n't > does
  START|what|where|when|how|why [dose] he|she|it > does
  a|another|daily|small|large [does] of > dose
  had|have|has|never|'ve|ever [herd] that|OBJECT|about|of|a|the|from|voices|someone|something|footsteps > heard
  SUBJECT [herd] that|about|voices|someone|something|footsteps > heard
  a [heard] of > herd
  SUBJECT|had|have|has [mist] THE|OBJECT|my > missed
  ^ SUBJECT [sad] that|nothing|goodbye|something|hello|he|she|it|they > said
  START SUBJECT [well] be|go|come|get|take|make|help|call|write|send|try|find|stay|meet > will
  the [thrown] .|and|room|for|of > throne
  a|very [though] .|day|time|NN|guy|question|life|decision|job > tough
  SUBJECT|it|that|there|NN [as] been > has
  START he|she|it [as] got|never|two|three|no > has
  cup|piece|glass|bottle [if] water|tea|coffee|milk|wine|beer|juice|bread|cake|cheese|paper|meat > of
  lot|lots [if] money|things|friends|fun > of
  in|of|on|at|to|with|for|from|by|into [they] same|first|end|next|morning|evening|middle|house|kitchen|world|street|city|garden > the
  thank|love|miss|see|with|for|to|tell|loves|help|hate|like [your] STOP > you
  MODAL|do|did|does|if|when|can [your] VB|VBP OBJECT|THE|me|to|.|that > you
  for|with|in|from|at|on [you] own? house|car|life|friends|family|parents|mother|father|job|room|hand|eyes|help|brother|sister|letter|own STOP > your
  START|and|but|when|,|that|because|if [the] went|was|were|are|had|have|did|do|came|ran|got > they
  !THE [an|a other] > another
  the|bad|good|nice|cold|hot|warm|terrible|beautiful|stormy|sunny|awful|lovely|rainy|wet|fine [whether] !or|to|SUBJECT|it|you > weather
  [whether] forecast|report|reports > weather
  START [weather] or not > whether
  know|knew|known|wonder|wondered|wondering|ask|asked|asking|see|decide|decided|sure|tell|question|doubt|doubted|doubts|care|matter|discuss [weather] SUBJECT|it|you|to|there > whether
  !THE|so|too|as|how|to [quiet] a|an lot|few|bit|good|big|nice|different|interesting|important|small > quite
  BE|not|feel|feels|felt|looks|looked|seems|seemed|sounds [quiet] good|nice|big|different|small|sure|easy|difficult|hard|happy|tired|expensive|interesting|old|young|important|likely|possible|hot|funny|strange|common|busy !NN|NNS|NNP > quite
  SUBJECT|not [quiet] like|understand|VB|liked|often > quite
  be|keep|kept|stay|stayed|very|so|too|became|become|fell|went|got|stand|sit|remained|really [quite] STOP|and|now|please|while > quiet
  it|everything|everyone|house|street|room|town|city|village|night|they|he|she|place was|is|were|are [quite] STOP|and > quiet
  a|the|this|that|some [quite] NN|NNS|and > quiet
  BE|not [quit] a|an|good|often|nice|well|sure|right|different|happy > quite
  ^ i|you|we|they [no] that|what|how|him|her|why|where|who|it|them|THE|i|he|she|we|they|you > know
  ^ i|you|we|they [now] what|how|him|why|where|who > know
  do|does|did n't [no] STOP > know
  do|does|did n't|not [no|now] what|how|him|why|where|who|anything > know
  ^ SUBJECT [new] that|what|how|him|why|where|who|it|them|the|he|she|they|you|exactly|her|all > knew
  THE [knew] NN|NNS > new
  right|until|by|from [know] .|on|and|he|she|it|they|we > now
  can|could|ca n't|not? [here] OBJECT|the|a|from|my|his|that|your|anything|something|nothing|everything|voices|music|noises|footsteps|what > hear
  want|wanted|able|going|glad|happy|love|like|nice|good|sorry|surprised to [here] OBJECT|the|my|his|that|your|anything|something|everything|voices|music|noises|footsteps|what|from|about > hear
  come|came|over|right|from|in|up|down|out|around|get|sit|stay|stand|wait|live|lives|lived|near|look|been|was|is|are|am|'m|'re [hear] .|and|for|with|now|to|tomorrow|today|again|since|before|at|every|by > here
  START [hear] is|are|comes|was|were|he|she|they|we > here
  ^ we|they [where] VBG|JJ|VBN|not|n't|still|so|very|too|all|just|always|never|at|in|on|there|the|a > were
  ^ you [where] VBG|not|n't|so|very|too|always|never > were
  people|men|women|children|those who [where] VBG|JJ|VBN|not|n't|still|so|very|too|all|at|in|on|there > were
  ^ [were] is|are|am|do|did|does|was|can|will|have|has|should|would|could > where
  know|knew|wonder|wondered|ask|asked|see|remember|remembered|tell|place|house|room|city|town|village|spot|street|country|country|school|exactly|idea [were] SUBJECT|it !VBG > where
  to|MODAL|would [where] glasses|clothes|shoes|hats|jeans > wear
  START [we're] did|do|does|is > where
  we|they|you [we're] > were
  go|goes|went|gone|going|walked|walking|ran|running|looked|looking|came|come|get|got|fell|climbed|drove|jumped|flew|stepped [threw] THE|NN|it|them > through
  SUBJECT [through] it|him|them|himself|herself|myself|up|away|out > threw
  ^ SUBJECT [through] the|his|her|a ball|stone|stones|book|letter|ring|rope|bag|keys|rubbish|paper > threw
  ^ SUBJECT [though] that|about|of|he|she|it|i|we|they|you > thought
  SUBJECT|had|have|has|'d|'ve|never|always [though] that|about|of|it > thought
  ^ i|he|she|we|they [taught] it|that|he|she|they|i was|were|is|are|had|would|could|will|must > thought
  START|,|but even [thought|tough] SUBJECT|it|THE|you|there|NNP > though
  BE|looked|looks|felt|seemed|seems|sounded|acted|stared as [thought] SUBJECT|it|THE|you|there|NNP > though
  THE [hole] day|time|night|world|week|life|thing|family|house|year|story|way|point|lot|town|class|school|country|place|month|morning|afternoon|evening|body|team|city|point|truth|summer|winter|village|business|group|family > whole
  a [whole] in the|my|his|her|through > hole
  last|next|this|every|per [weak|weaks] STOP|ago|later|before|after|in|on|at|we|i|he|she|they|when > week|weeks
  CD [weaks] > weeks
  BE|felt|feel|feeling|grew|looked|seemed very|so|too? [week] .|and|from > weak
  another|every|small|big [peace] of > piece
  [peaces] of > pieces
  [piece] and quiet|love|harmony|justice > peace
  [piece] of mind > peace
  in|world|at|make|rest in? [piece] .|and|with > peace
  take|took|taking|taken|have|had|having|need|needed|needs a|short|lunch|coffee|tea|little [brake] from|at|for|because > break
  take|took|taking|taken a short|lunch|coffee|tea|little? [brake] . > break
  lunch|coffee|tea [brake] > break
  car|bus|train|machine|engine|computer|elevator|truck [brake] down > broke
  he|she [brake] THE|his|her|my > broke
  for|little|long|short|once|after a? [wile] > while
  to|MODAL|not [brake] up|into|free|away > break
  hit|slammed|slam|apply|applied|on|pressed|stepped THE? [breaks] .|and|too|so|but|as > brakes
  stand|stood|pass|passed|walked|went|drove|sat|written|made|caused|painted|directed|close|nearby|surrounded|followed|step [buy] OBJECT|THE|NNP|NN|. > by
  START [buy] the way .|i|he|she|it|you|did|do|we > by
  want|wants|wanted|going|need|needs|have|had|went|like|decided|him|her|us|me|money to [by] a|an|some|new|OBJECT|food|milk|bread|something|the|my|his > buy
  gonna|'ll|will|ca n't|not? [by] a|an|some|new|it|them|food|milk|bread|something > buy
  for [sell] > sale
  to [sale] THE|it|them|your|my > sell
  PRP$|daily|normal|social|whole|entire|real|private [live] STOP|was|is|has|had|because > life
  THE|save|saved|JJ|of|normal|daily [lifes] > lives
  the|this|my|his|her|their|our|religious|strong|firm|popular [believe] .|in|that|is|was|and > belief
  THE|different|religious|strong|own|old [believes] .|and|are|about|were > beliefs
  SUBJECT|MODAL [belief] .|in|that|it|OBJECT|me|you > believe
  to|MODAL|SUBJECT [proof] that|it|OBJECT|THE|how|his|to > prove
  a|no|any|the|some|enough [prove] .|that|of|for|is > proof
  MODAL|to [chose] THE|OBJECT|to|between|one|a|from|.|what|which|who > choose
  was|were|been|being|is|are|be [lead] by|astray > led
  been|being|were|have|has|'ve [lead] to|into|away > led
  SUBJECT|it|you|that|who have|has|'ve [lead] THE|OBJECT > led
  START he|she [lead] OBJECT|the|his|her|their|a > led / leads
  ^ SUBJECT|has|have|had|was|been|were|get|got|be|NN [payed] !out|off|away|the > paid
  [layed] > laid
  could|can|ca n't|not|hardly? [bare] .|to|it|the|that > bear
  to [bare] children|witness > bear
  [bare] with me|us > bear
  with|his|her|my [bear] feet|hands|chest|arms|legs|shoulders > bare
  the [bear] minimum|essentials|necessities|facts > bare
  BE|is|was|made|built of|from|in? [would] .|and > wood
  SUBJECT|it|who [wood] VB|n't|not|have|be|never > would
  SUBJECT [one] the|a game|race|match|lottery|war|prize|battle|election|bet|fight|competition|contest|medal > won
  of|with|for|from|at|on|about|into|near|lost|forgot [are] own|house|school|teacher|city|country|way > our
  START we|they [our] VBG|JJ|not|very|so|all|at|going|late|still|too|just|always|in|here|the !NN*|JJ* > are
  half|quarter|an|one|every|per|half an? [our] .|or|ago|later|before|after|to|late|long > hour
  CD|few|several|many [ours] later|ago|before|a > hours
  for CD|few|several|many [ours] > hours
  THE [sun|suns] and daughter|daughters|wife > son|sons
  bus|taxi|train|cab|air [fair] > fare
  so|very|really|was|is [grate] .|to|that > great
  THE|JJ|very|so [grate] time|deal|job|idea|day|fun|party|film|movie|book|song|city|place|friend|teacher|holiday|vacation|weekend|success|way > great
  at|all [knight] STOP|and|before|long|we|i|he|she|they > night
  START last [knight] i|we > night
  START good [knight] STOP > night
  to|MODAL [meat] OBJECT|my|your|NNP|new|people|again|someone > meet
  eat|ate|eating|red|cook|cooked|raw [meet] .|and|with|or|was|is > meat
  ^ SUBJECT|had|has|have [maid] THE|it|OBJECT|up|a|sure > made
  a|new|another|one|two [pear] of shoes|socks|glasses|gloves|trousers|pants|jeans|boots|shorts|scissors|eyes|horses > pair
  to|n't|MODAL|SUBJECT [prey] for|that|every|together > pray
  fall|fell|fallen|easy|of [pray] .|to > prey
  play|plays|played|playing a|an|the JJ? [roll] in|as > role
  important|leading|main|key|major|vital|crucial [roll] .|in|of|for > role
  [role] of the dice > roll
  MODAL|can|n't [sea] OBJECT|THE|if|what|how|why|NNP > see
  want|wants|wanted|like|love|nice|good|go|went|come|came to [sea] OBJECT|THE|if|what|how|why|NNP > see
  it|he|she [seams] to|that|like|JJ|as|so|very > seems
  MODAL|they|you|SUBJECT|n't [seam] to|that|like|JJ|so > seem
  not a|living|poor|a|every|body and|heart and [sole] .|was|in|to|and|who|knew|could > soul
  !a BE|a|so [vary] JJ|RB|much|few > very
  a|complete|total|such a|big [waist] of > waste
  to|MODAL|n't|not|you|SUBJECT [waist] time|money|my|your|his|our|it|energy|food|water|THE > waste
  around|round her|his|my [waste] > waist
  no|all the|any|which|one [weigh] .|to|i|you|he|that|she|back|home|around > way
  lose|losing|lost|gain|gained|gaining some|much? [wait] > weight
  lose|losing|lost|gained|gain a lot|bit of [wait] > weight
  n't|MODAL [weight] for|to|until|. > wait
  to [weight] for|until > wait
  SUBJECT|to|'m|am|was|been|often|sometimes|always [wander|wandered] what|how|whether|who > wonder|wondered
  i [wander|wandered] if > wonder|wondered
  i [wander|wandered] why > wonder|wondered
  SUBJECT|and [wondered|wonders] around|off|into|aimlessly|along|down|across > wandered|wanders
  absolutely|quite [write] .|about|now > right
  turn|turned|to the|go|left and|all [write] .|and|at|into|to|up|here > right
  to|MODAL [right] a|an|the letter|letters|book|story|song|essay|poem|novel|report|note|email|article|down > write
  for|chocolate|ate|eat|delicious [desert] STOP|menu > dessert
  her|his|my|your|secret [dairy] every|entry|entries > diary
  wrote|write|writing|written in her|his|my|your [dairy] > diary
  [diary] products|product|farm|farms|cow|cows|farmer > dairy
  of|stainless|iron and|cold|made of [steal] .|and|door|bars|doors|that > steel
  a|this|old [tail|tails] told > tale|tales
  fairy [tail|tails] > tale|tales
  wagged|wagging|wags its|his|her|the [tale] > tail
  THE|main|school|vice|new [principle] of the school > principal
  THE [principle] reason|reasons|cause|character|characters|role|aim|source|dancer|goal|actor > principal
  in|on|a|matter of|moral|man of [principal] .|i|he|we|they|it > principle
  as|a|nice|big|great|huge|thank you for the [complement] .|and|from|about > compliment
  web [sight|sights|cite] > site|sites|site
  at first|love at first|out of|in|lost|lose|of|second|end in [site] .|of him|and|when > sight
  because|instead|kind|sort|member|afraid|proud|ashamed|aware|capable|fond|jealous|middle|consist|consists [off] THE|OBJECT|NNS|CD|VBG|people|money|all|each|being|NN|water|these|those > of
  lot|lots|couple|most|some|many|hundreds|thousands [off] people|things|friends|money|children|us|them > of
  out [off] bed|water|money|time|work|breath|control > of
  !THE|JJ|NN turn|turned|turning|switch|switched|take|took|taken|taking|get|got|fell|fall|fallen|jump|jumped|cut|ran|drop|dropped|drove|walk|walked|pull|pulled|kick|knock|knocked|wipe|wiped|wash|climbed|stepped|slid|hopped|rolled|bounced|shook|brushed|tore|ripped|hurried|rushed|stormed|headed|set|put|sent|stay|kept [of] the light|lights|table|tv|television|bus|train|phone|radio|computer|bed|horse|roof|wall|chair|floor|road|ground|grass|engine|plane|ship|ladder|stage|edge|track|heat|water|alarm|gas|stove|cliff|bike|tree|boat|path|street|shelf|sofa|couch > off
  take|took|taken|taking|put|pull|pulled|kick|kicked|shrugged|tore|threw|get|got [of] his|her|my|your|their|its coat|hat|shoes|clothes|jacket|shirt|boots|gloves|glasses|dress|socks|ring|mask|sunglasses|helmet|horse|bike|bed|back|chest > off
  turned|turn|took|take|put|switch|switched|called it|them|him|everything [of] . > off
  went|ran|drove|walked|set|took|run|go|rode|flew|dozed|hurried|nodded|showed|wandered [of] .|to|into|with|in > off
  come|comes|came|coming|away|far|back|home|suffer|suffers|suffered|suffering|heard|hear|woke|returned|escape|escaped|fell|ranging|recover|recovered|protect|translated|arrived|went|moved|ran|benefit|benefits|prevent|borrowed|stole [form] THE|OBJECT|NNP|here|there|home|work|school|CD|it|him|being|doing|behind|VBG > from
  letter|message|call|phone|different [form] my|his|her|your|our|their|me|him|them|us|NNP > from
  [form] time to time > from
  [form] now|then|here on > from
  fill|filled|filling in|out|up? a|the|this|any [from] > form
  application|entry|registration [from] .|and|of|is|was > form
  ^ i|we|they|you [thing] that|it|SUBJECT|you|the|about|of|there|this|so|we|my > think
  do|did n't [thing] > think
  a|the|every|same|important|right|good|best|bad|no|such a? [think|thinks] .|is|was|about|that|i|to|he|in|we|you|for|she|they > thing|things
  of|these|those|many|some|all|the|other|new|few|good|such [thinks] > things
  START [thanks] you > thank
  ^ SUBJECT [fell] happy|sad|better|lonely|sorry|great|nervous|angry|guilty|hungry|comfortable|bad|confident|cold|uncomfortable|bored|proud > felt / feel
  ^ SUBJECT [fell] tired|safe|that|so . > felt / feel
  SUBJECT [feel] asleep|overboard|into > fell
  he|she [feel] off|down the|a > fell
  a|the|your|my|his|have a [sit] !in|-|down|by|and > seat
  the [worse] thing|day|film|book|experience that|i|ever|is|in|of > worst
  [worst] than > worse
  even|much|getting|got|get|gets|far|bit|lot|little|make|made it|things|matters|even|a? [worst] .|than|and|when|every|with|for > worse
  at [less|lest] .|CD|you|i|he|she|we|they|it|a|one|once|the|not|for|in|try|say|do|that|some|half > least
  last but not [lest|less] > least
  my|your|our|their|her|his [cloths] off|on > clothes
  wear|wearing|wore|change|changed|buy|bought my|your|our|their|her|his|new|nice|warm|old? [cloths] > clothes
  START he|she|they|we|i [dead] when|last|from|during|after|because|yesterday|CD > died
  he|she|they|who is|was|are|were [death] when|before|now > dead
  after|before|since|until|caused his|her|my|their|father's|mother's [dead] .|he|she|i|we|they|in > death
  'm|am very|so|really|also|not|quite|always|too? [interesting] in|at !itself|that|its|the|two|several|any|many|a|some|more|their|this > interested
  i am|'m|was [boring] because > bored
  i|we am|'m|was|were|are|'re very|so|really|also? [exciting|surprising|disappointing|shocking] to > excited|surprised|disappointed|shocked
  SUBJECT am|'m|was|were|are|'re|is very|so|really|also? [exciting|surprising|disappointing|confusing|shocking] about|by|that > excited|surprised|disappointed|confused|shocked
  film|movie|book|story|lesson|game|job is|was very|so|really|quite|too|extremely [interested|excited|bored|tired|surprised|disappointed|confused|frightened] .|for|to|and|because|but|that > interesting|exciting|boring|tiring|surprising|disappointing|confusing|frightening
  the|a|any|no|big|main|only|great|huge|much|of|make|makes|made|see|many|some [different|differents] between > difference|differences
  BE|is|are|very|so|completely|totally [difference] .|from|than > different
  a|great|big|huge|heavy [lost] of > loss
  great|big|huge|heavy|terrible [lost] STOP > loss
  MODAL|to [loss] THE|it|them|weight|money|my|all|everything|your > lose
  have|has|had|'ve [loss] THE|it|OBJECT|my|his|all > lost
  get|got|getting|gets|'m|am [marry] .|to|with|in|and|last|when|at|next|soon > married
  very|stay|be|keep|feel [health] .|and > healthy
  BE|very|so|really [importance] .|to|for|in|that|because|thing|part > important
  MODAL [success] .|in|because|at|if|without > succeed
  be|became|become|very [success] .|in|because|and|people > successful
  feel|feels|felt|keep|keeps|stay|stayed|very [save] .|and|here|from|in|with|at|now|place|to > safe
  to|MODAL|n't [safe] OBJECT|THE|money|time|my|lives|some|your|energy > save
  JJR|less|better|worse|rather|other|older|younger|bigger|taller|faster [that] me|him|us|them|ever > than
  of|off [cause] i|he|she|we|you|not|it|they > course
  START|, of|off [cause] . > course
  !THE|NN|NNS|IN|knew|know [others] people|countries|things|children|students|men|women|places|words|reasons|ways|kids|cities|languages|animals|cultures|problems|parts|hand > other
  [another] countries|things|children|students|men|women|places|words|ways|cities|languages|animals|cultures > other
  in|from|to|at|with|of|for|into|by|about|find|found|go|have|had|need|want|learn|speak [other] country|language|city|place|person|job|school|day|town|way|house|car|problem|reason|thing|example|woman|man|side !of|of > another
  raining|rained|snowing|snowed|blowing [hardly] STOP|and|when|so|today|outside > hard
  work|works|worked|working|study|studied|studying|try|tried|trying|train|trained very|so|really? [hardly] .|to|for|and|every|in|on|because > hard
  START [than] SUBJECT|it|there|the|my|his|one > then
  and|since|by|until|till|back|just|now and|every now and|right|but|only|if|so [than] SUBJECT|.|the|it|there > then
  to|MODAL|n't|SUBJECT|will [quite] smoking|school|drinking|my|his|her|your? job > quit
  for|after|these|last|next|almost [to] days|years|weeks|hours|months|minutes|times > two
  START me [two] . > too
  far|way|is|was|be|'s|am|'m|much|feel|felt|got|it|been|really|just [two] much|late|hard|easy|tired|small|big|expensive|old|young|long|short|hot|cold|fast|slow|far|often|good|bad|heavy STOP|to|for > too
  BE|is|was|saw|ate|has|had|have|became|with|like|as|buy|bought|want|wanted|need|such [and] apple|orange|egg|old|idea|hour|umbrella|accident|interesting|important|actor|artist|engineer|island|animal|elephant|open|empty|ugly|angry|elderly|enormous|amazing|awful|excellent|ice|invitation|aunt|uncle|email|article|error|end > an
  NN|NNS|JJ|. [an] SUBJECT|then|the|my|his|her|it|they|was|is|not|so|we > and
  sat|sit|is|was|lay|put|stood|based|turned|depends|lying|sitting|standing|it|lie|on? [one] the|my|his|her|their|your table|floor|chair|bed|ground|road|wall|street|way|other|sofa|roof|desk|grass|hand|left|right|beach|bus|train > on
  [on] of the|my|his|her|our|these|those|them NNS|JJS|.|men|women|people|children > one
  MODAL|to [by] happy|there|here|able|careful|late|back|home|ready > be
`)

/**
 * To change what is found, edit the rows. Neighbours keep a row from hitting good English: “not
 * [loose] the” carries “!dogs|hounds”, so “did not loose the dogs” is not caught by it. Several
 * wrong forms pair with their suggestions by position: in “[effected|effects] me >
 * affected|affects” the second form, “effects”, gives “affects”. A form added on one side needs
 * its partner at the same place on the other, and a single suggestion serves all the forms in its
 * brackets. “led / leads” names a past and a present form for one wrong word.
 */
export const SOUNDALIKES = rules(['ENGLISH_SOUNDS', sounds])

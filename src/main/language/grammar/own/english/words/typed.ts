/*
 * Finds words that are correctly spelled but slipped in for a neighbour on the keyboard or in
 * spelling, which a check of single words would pass. Each row of the table shows the slip in
 * square brackets among the words that must surround it, and after the arrow what belongs there
 * instead. The surroundings carry the decision: "gong" is a good word, but in "is gong to" the row
 * with BE before and "to" behind turns it into "going". Rows whose brackets hold a misspelling
 * such as "teh" need no neighbours. The finished table leaves the module under a single rule id.
 */
import { rules } from '../reading/marks'
import { table } from '../reading/tables'

// A letter went astray, or a blank: "teh", "int he", "a the end".

/** Where a word was typed that is another one's neighbour: one letter too many, too few or in the wrong place. */
const typed = table('Did you mean “%”?', `
  burst|lost|licked|opened|shook|raised|lifted|spread|closed|turned|left|changed|showed|bared|stretched|folded|flapped|moved|lowered|cleaned|of|in|on|by|with|from|under|behind|over|into|against [it 's] NN|NNS STOP|and|in|on|at|to|with|from > its
  BE the [worse] NN of my|his|her|our|their|your|all > worst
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
  looked|looking|looks|glanced up|down|away [form] the|his|her|my|their > from
  were|been friends|together|there|here|enemies|happy|lost [form] the start|beginning|outset|very > from
  in|on|at|of|from|to|with|into|under|behind [the his|her|my|their|our] room|house|pocket|pockets|bag|coat|car|hand|hands|head|face|bed|chair|desk|eyes|arms|mother|father STOP|and|with > his / the|her / the|my / the|their / the|our / the
  laid|put|rested|lifted|raised|shook its [heard] on|against|and|STOP > head
  drew|draw|drawn his|her|my|their [word] STOP|and > sword
  eyes|hands|lips|cheeks|feet|fingers|shoes|clothes|streets|windows|doors|lights|children [where] wet|red|full|closed|open|cold|dark|empty|asleep|gone|shut|locked|warm|numb STOP|and|with|from > were
  shook|raised|lifted|turned|bowed|held his|her|my|their [had] STOP|and|at|as|to > head / hand
  known|knew each other [form] the|our|their very? first|day|moment|time|beginning|start|childhood|school|war|army|village > from
  and|but|, [the] he|she|we|they VBD !" > then
  [trough|thorough] the|his|her|my|their|its|me|him|them|it|us > through
  the|feeding|pig|horse [through] STOP > trough
  for|in|after|of [than] CD|a|an > more than
  took|take|lifted|picked|snatched|grabbed|swept THE? !hold|care|charge|possession|command|measure|sight|note|advantage|stock|leave|top|edge|side|end|corner|back|surface|rest|most|part|piece [of] the hook|hooks|shelf|nail|peg|rack|ledge|floor|counter|wall|stove|ground|desk|mantelpiece|windowsill > off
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
  put|puts|switched|turned|had|kept|left THE kettle|light|lights|radio|tv|television|fire|lamp|oven|stove|engine|heating|coat|hat [one] STOP|and|to|for|before|when > on
  put|pulled|tried [one] his|her|my|their|the > on
  need|needs|have|has|had|just|only|wait|for|and|take|give [on] more day|time|thing|step|week|hour|minute|question|drink|night|word|year|chance|month|cup|glass > one
  took|got|pulled|picked|stole|brought|bought|grabbed|lifted|removed|borrowed|received THE JJ? NN|NNS [form] the|his|her|my|a|their > from
  !to|MODAL|NNS|they|we|you|and [form] behind|beneath|him|her|me|them|us > from
  parked|came|coming|running|stood|sat|lived|live|lives across|away|apart|far|out|down|back|home|up [form] > from
  [to morrow] > tomorrow
  [form] door|time|place|head|end|top|day|town|hand|side to > from
  see|call|thank|tell|love|with|for|to|do|did|are|will|can|if|and|when [yo] !'|’|mama|yo|momma > you
  [yo] know|want|are|can|will|have|need|should|must|were > you
  told|asked|wanted|ordered|allowed|helped|forced [the] to VB > them
  SUBJECT|NNP [started] at him|her|me|us|them STOP|,|and|with|for|in|as > stared
  SUBJECT|NNP [breaths] deeply|in|out|heavily > breathes
  MODAL|to|n't [bee] > be
`)

/**
 * Every row above shares this one id, so a new row needs no change here. Keep the surroundings of
 * a row narrow when the bracketed word is common: "should" becomes "shoulder" only between "his",
 * "her", "my" or "their" and a stop, "and" or "with", because "should" alone is nearly always
 * right. A slash after the arrow parts several offers for one slip, as in "head / heart" for "his
 * heard". Where the brackets hold alternatives and the offers are parted by bars too, both lists
 * run in step: of "the his|her|my|their|our" the second, "the her", pairs with "her / the", so add
 * or remove entries on both sides together.
 */
export const TYPED = rules(['ENGLISH_TYPED', typed])

/*
 * Keeps wrong set phrases as data: each row gives a phrase in its surroundings and, behind “>”,
 * what belongs there instead, and `table` makes one rule out of each block of rows together with
 * its message. Square brackets enclose the words to be replaced, while the words and tags outside
 * them are context that narrows the row, so “neither time or money” loses only its “or”. Where the
 * brackets list alternatives and the right side does too, the two lists run in the same order:
 * “[good|bad in]” pairs with “good at|bad at”. A word added to one list therefore needs its
 * partner at the same place in the other.
 */
import { rules } from '../reading/marks'
import { table } from '../reading/tables'

// Words that belong to an expression or go with another word: "neither time or money", "it depends of the weather".

/** "He could of gone." */
const have = table('Did you mean “%”?', `
  could|would|should|must|might|may n't|not|never? [of] VBN|been|had|VBD|done|gone > have
  could|would|should|must|might|may [of] n't|not|never > have
  could|would|should|must|might n't|not|never? [of] left|come|gone|known|told > have
  could|would|should|must n't|not|never? [of] !DT|PRP*|course|right|NNP|NNS|NN|.|late|all|CD|JJ > have
  n't|not|to [of] been|gone|done|seen > have
  had|'d [of] VBN|known|been !NN|NNS > have
  did n't|not [of] VBN > have
`)

/** "You are suppose to wait." */
const expressions = table('The expression is “%”.', `
  for all [intensive|intents] purposes > intents and
  BE|'m|'s|'re not|never|only|also|all? [suppose] to > supposed
  it|this|that [peaked] my|his|her|your|our interest|curiosity > piqued
  a [sneak peak] > sneak peek
  [baited] breath > bated
  [deep seeded] > deep-seated
  [tow] the line > toe
  [case and point] > case in point
  [one in the same] > one and the same
  [ca n't hardly] > can hardly
  [irregardless] > regardless
  [on accident] > by accident
  BE|better|much|far|more [different then] > different than
  JJR|RBR|more|less|rather|better|worse|fewer|other NN|NNS|JJ|money|time|people [then] OBJECT|me|us|i|he|she|they|we|the|a|ever|before|usual|expected|any|his|her|my|CD .|VB*|VBD|MD|NN*|JJ|do|did|is|was|has|had|of > than
  JJR|RBR|more|less|rather|better|worse|fewer|other [then] SUBJECT|it|you .|do|does|did|is|am|are|was|were|has|have|had|can|could|thought|expected|'m|'d|would|will|ever > than
  JJR|RBR|more|less|rather|better|worse|fewer|other [then] the|my|his|her|your|our|their NN|NNS|JJ|NNP|CD|rest|others .|of|in|and|from|who|that|IN|CC > than
  [in spite] THE|all|NNP > in spite of
  neither NN|NNS|JJ|NNP [or] NN|NNS|JJ|NNP > nor
  START [in|on|by other hand] > on the other hand
  pay|paid|paying|pays attention [on|for|at] > to
  a [lot] NNS|people|money !more|less|better > lot of
  afraid [to] VBG > of
  [have|has] CD years old > am|is
  a|the|this|very [difficulty|importance] question|problem|thing|part|task|work|decision|time|role|subject > difficult|important
  make|makes|made OBJECT [happily|sadly|angrily|nervously|comfortably] .|and|because|to > happy|sad|angry|nervous|comfortable
  !kind|sort|type|end|out in|around|over|of [world] .|and|is|are|was > the world
  open|closed|harm|opinion|to|of [public] .|is|was > the public
  in|from|to|through [middle|center|centre] of > the middle|the center|the centre
  at|until|by|from|before|in [end|beginning|top|bottom] of THE|this|my|his|her > the end|the beginning|the top|the bottom
  on|at [other] end|side of > the other
  on|use|using|uses|used|surf|via [internet] > the internet
  START [long time ago] > a long time ago
  [every people] > everybody / every person
  START [the most of] people|students|them|us > most
  [many|some|most|several of] people|students|children|women|men|countries !'|'s > many|some|most|several
  go|went|going|goes [to] a walk|swim|drive|run|ride > for
  in [morning|evening|afternoon] .|i|we|he|she > the morning|the evening|the afternoon
  [open|close] the light|lights|tv|television|radio STOP|and|in|,|when|before > turn on|turn off
  the [more] JJ NN in the world|city|country|class|family|town > most
  lot|lots of [works|researches|evidences] .|to|in|and > work|research|evidence
  it|this|that [is depend|depends] on > depends
  young|old|poor|rich|most [peoples] !of|'|and|from > people
  [despite of] > despite
  [because] the|this|that|bad|my|his rain|weather|noise|traffic|cold|heat|snow|war|accident|price|money|storm|fog|pollution|wind|illness STOP > because of
  START|, [according] the|my|his|her|NNP !to > according to
  is|are|have|has|had|with|see|saw|learn|learned|made|spend|there|need [lot|bunch|couple of] NNS|people|money|time|things|NN > a lot of|a bunch of|a couple of
  [would|could|should|must|might have] of been|VBN|gone|done > would have|could have|should have|must have|might have
  START he|she|it [suppose] to VB > is supposed
  START you|they|we [suppose] to VB > are supposed
  JJR|RBR|more|less|rather|better|worse|fewer|other [then] me|him|them|us|ever|before|usual|expected|anyone|anything|necessary|mine|yours|hers|his|ours|theirs > than
  [one of] most|best|biggest|largest > one of the
  in|at|on|do|did|does|have|has|had|is|are|was|say|said|with|for [same] time|thing|way|place|day|year|age|problem|school|room|people|reason > the same
  [alot|aswell|infact|atleast|infront|eachother|incase|ofcourse|nevermind] > a lot|as well|in fact|at least|in front|each other|in case|of course|never mind
  as JJ|well|much [then|than] OBJECT|me|him|her|the|my|you|SUBJECT|possible > as
  asked|wondered OBJECT|me|NNP? if|whether SUBJECT|you [want|need|like|know|can|will] > wanted|needed|liked|knew|could|would
  START|and|but|, they|we|you|i [are|am been] > have been
  START|and|but|, he|she|it [is been] > has been
  !ever [since] years|months|weeks|days|hours|ages STOP > for
  wish SUBJECT|it|there|you [have|has|can|am|is|will] > had|had|could|were|were|would
  [i'm] use to > I'm used to
  [now a days|day's] > nowadays
  [each others] NN*|JJ|hand|hands|eyes > each other's
  !what|how|much ANY BE [worth] to VB > worth
  SUBJECT|you had|'d [better to] VB > better
  [make|made|makes a photo|photos|foto] !album|book > take a photo|took a photo|takes a photo
  [do|did|does|doing a mistake|mistakes] > make a mistake|made a mistake|makes a mistake|making a mistake
  [make|made|makes|making] homework|yoga > do|did|does|doing
  it|that|this|everything|all|much|he|she|NN [depends|depended of] the|a|an|my|his|her|your|our|their|OBJECT|me|how|what|who|whether > depends on|depended on
  SUBJECT|NNP [arrived to] the|a|our|their|his|her|my airport|station|hotel|city|village|town|office|restaurant|museum|shop|island STOP|shortly|late|early|just|after|before|when|around|CD > arrived at
  SUBJECT|NNP [arrived to] paris|london|berlin|rome|boston|chicago|england|france|germany|spain|italy|america STOP|on|at|by|late|early|just|shortly|yesterday > arrived in
  BE|been|got|getting [married with] a|an doctor|dentist|lawyer|teacher|man|woman|nurse|engineer|farmer|soldier > married to
  BE|'m so|very|not|always|never|more|also? [afraid from] him|them|me|us|dogs|spiders|snakes|ghosts|death|everything > afraid of
  BE|'m very|so|quite|really|pretty|not? [good|bad in] chess|drawing|cooking|swimming STOP|and|but > good at|bad at
  [how do|does|did] you|he|she|it|they|we call this|that|it .|in|when > what do|what does|what did
`)

/** Words with the wrong companion: "depend of", "discuss about". */
const companions = table('These words go together like this: “%”.', `
  [discuss|discusses|discussed|discussing about] > discuss|discusses|discussed|discussing
  [mention|mentions|mentioned|mentioning about] > mention|mentions|mentioned|mentioning
  MODAL|to|SUBJECT|and [emphasize|emphasise|emphasized|stress|stresses on] the|how|that|this > emphasize|emphasise|emphasized|stress|stresses
  [interested for|on|about|to|at] THE|VBG|NN|NNS|it|this|him|her > interested in
  BE|'m|very|so|really [afraid from] > afraid of
  BE|'m|very|so|really [proud|jealous|ashamed|fond|capable from|about] me|him|her|us|them|the|my|VBG > proud of|jealous of|ashamed of|fond of|capable of
  BE|'m|very|so|really [jealous|fond for|with] me|him|her|us|them|the|my > jealous of|fond of
  BE|'m|not [capable for|in] VBG > capable of
  BE|'m|very|so|really [tired|aware about] me|him|her|us|them|it|my|VBG > tired of|aware of
  BE|'m|so|very [famous of|by] its|his|her|their|the > famous for
  !by [reason|reasons of] this|my|their success|failure|problem|visit|decision > reason for|reasons for
  SUBJECT|MODAL|to [contact|contacted|resemble|resembled with|to] OBJECT|me|THE > contact|contacted|resemble|resembled
  [accustomed with] > accustomed to
  [addicted|allergic of|for|with|at] THE|NN*|VBG|it > addicted to|allergic to
  SUBJECT|it|that [belong|belongs|belonged of|for] OBJECT|the|my > belong to|belongs to|belonged to
  SUBJECT|MODAL|to [laugh|laughed|laughing|laughs of|on] OBJECT|me > laugh at|laughed at|laughing at|laughs at
  BE|very|so|really|not [satisfied|pleased|bored from] OBJECT|THE|it|my > satisfied with|pleased with|bored with
  BE|'m|very|so|really [proud|jealous|afraid|ashamed on] OBJECT|me > proud of|jealous of|afraid of|ashamed of
  remind|reminds|reminded me|him|her|us|them [on] THE|OBJECT|my !way|day|morning|phone|first|last|next|night|eve > of
  BE|is|was near [from] > to
  with [peoples] .|and|in > people
  complain|complains|complained|complaining [on] THE|my|his|her food|weather|noise|service|job|work|price|prices|teacher|boss|neighbors|neighbours > about
  shout|shouted|shouts|yell|yelled|laugh|laughed [on] OBJECT|me > at
  [depend|depends|depended|depending of] > depend on|depends on|depended on|depending on
  [depend|depends from] > depend on|depends on
  [rely|relies|relied in|of|to] > rely on|relies on|relied on
  [consist|consists|consisted from|by] !VBG > consist of|consists of|consisted of
  BE|'m|very|so|really|not|am|is|was [good|bad in] VBG|math|maths|sports|english|languages|football|chess|cooking|music|drawing > good at|bad at
  BE|got|get|was|is|been|gets|getting [married with] OBJECT|my|a|an|me|NNP > married to
  got|get|gets|getting [engaged with] > engaged to
  SUBJECT|to|will|and|n't|wants|would [marry|married|marries with] him|me|them|NNP|a > marry|married|marries
  [capable to] VB > able to
  [arrive|arrives|arrived|arriving to] THE airport|station|hotel|city|house|school|beach|party|village|town|office|restaurant|building|place|island|room|cinema|museum|shop|camp|top|end > arrive at|arrives at|arrived at|arriving at
  [different|differs|differ of] !course > different from|differs from|differ from
  [similar with|as] OBJECT|THE|me|mine|yours > similar to
  [responsible of] > responsible for
  [accuse|accuses|accused for] VBG > accuse of|accuses of|accused of
  [insist|insists|insisted to] VB > insist on|insists on|insisted on
  MODAL|to|and|SUBJECT|always|often|was|were|am|is [listen|listens|listened|listening] the|my|his|her? music|radio|song|songs|teacher|birds|news|story|stories|rain|wind|sea|voice|voices|sound|them|him|me > listen to|listens to|listened to|listening to
  SUBJECT|to|MODAL|and|was|were|is|am [wait|waits|waited|waiting] OBJECT|me|THE bus|train|.|for|at|in|answer|results|doctor|letter > wait for|waits for|waited for|waiting for
  MODAL|to|SUBJECT|please|you|always [explain|explained|explains|suggest|suggested|describe|described] me|us the|a|how|what|why|where|that|this|everything|his|her|their > explain to +|explained to +|explains to +|suggest to +|suggested to +|describe to +|described to +
  SUBJECT|to|MODAL|and|never|n't|who [said] me|him|us > told
  [say|says] me|him|them|us that|to|about|what|the|something > tell|tells
  !NN|NNS|as|what|which|that SUBJECT|to|MODAL|and|will|n't|NNP|NN [told|tell|tells|ask|asked|asks|answer|answered|phoned|visit|visited|helped|thank|thanked to] OBJECT|me|him that|if|about|for|.|what|when|where|why|how|a|the|his|my|to|yesterday > told|tell|tells|ask|asked|asks|answer|answered|phoned|visit|visited|helped|thank|thanked
  [on] the morning|afternoon|evening STOP > in
  [in|at] monday|tuesday|wednesday|thursday|friday|saturday|sunday .|morning|evening|i|we|he|she|they|and > on
  [on|at] january|february|march|april|june|july|august|september|october|november|december .|i|we|he|she > in
  [in] the first|second|third|fourth|fifth|sixth|seventh|eighth|ninth|tenth of january|february|march|april|may|june|july|august|september|october|november|december > on
  [in|on] CD o|am|pm > at
  [on] YEAR .|and|in|when|at > in
  [on|at] the? summer|winter|spring|autumn of|.|i|we|he|she > in
  [in] the weekend|weekends > at / on
  [since] CD|two|three|four|five|six|seven|eight|nine|ten|many|several|a years|months|weeks|days|hours|minutes|long .|now|and|in|with|because > for
  been|waiting [for] CD o'clock > since
  [since] a long time|while > for
  been ill|here|sick|away|dead|raining [for] monday|tuesday|wednesday|thursday|friday|saturday|sunday|yesterday|january|february|march|april|june|july|august|september|october|november|december > since
  stay|stayed|stays|was|were|is|am|are|be|sit|sat|eat|work [in|on] home . > at
  [go|goes|went|going|come|came|come|return|returned|returns|get|got|arrive|arrived to] home . > go|goes|went|going|come|came|come|return|returned|returns|get|got|arrive|arrived
  [go|goes|went|going|come|came|return|returned|travel|traveled|moved to] here|there|abroad|upstairs|downstairs|somewhere .|and|with|by|every|in|because|when|again|at > go|goes|went|going|come|came|return|returned|travel|traveled|moved
  go|goes|went|going|come|came|returned [in|at] london|paris|england|france|germany|america|spain|italy|china|japan > to
  [go|goes|went|going] school|work|church|bed|university|college|london|paris|england|germany|france|america|bathroom|cinema . > go to|goes to|went to|going to
  [go|went|going|goes to] shopping|swimming|fishing|dancing|skiing|hiking|running !NN|NNS > go|went|going|goes
  [participate|participates|participated|participating at|on] > participate in|participates in|participated in|participating in
  [succeed|succeeded to] VB > succeed in|succeeded in
  [believe|believes|believed to|at|on] god|ghosts|OBJECT|love|magic|yourself|myself|himself > believe in|believes in|believed in
  [concentrate|focus|focused at|to] THE|my|VBG > concentrate on|focus on|focused on
  [enter|entered|enters in|into|to] the|a|my|his|her|their room|house|building|kitchen|office|church|shop|car|hall > enter|entered|enters
  [reach|reached|reaches to] home|there > reach|reached|reaches
  SUBJECT [reach|reached|reaches to] the|my|our airport|station|hotel|city|house|school|village|town|office|destination|goal > reach|reached|reaches
  [search|searched|searching] THE|my|his|her|a keys|key|job|glasses|answer > search for|searched for|searching for
  [look|looked|looking|looks] the|a|my|his|her picture|pictures|photo|photos|stars|sky|sea|tv !of > look at|looked at|looking at|looks at
  VB*|VBD|RB|NN|NNS|right|BE [in front] the|my|his|her > in front of
  [according with|of] > according to
  [in|with] my|our|his point of view > from
  START [on] my|his|her|our opinion > in
  talk|talked|talking|talks|speak|spoke|speaking|speaks [at|in] the phone > on
  [answer|reply of] this|the|my|that|your problem|question|problems|questions|door|letter > answer to|reply to
  [difficult|easy|hard|impossible|necessary|dangerous to] OBJECT|me|us|them to VB > difficult for|easy for|hard for|impossible for|necessary for|dangerous for
  [superior|inferior|junior than] > superior to|inferior to|junior to
  [invite|invited|invites at|in] the|my|his|her|a party|wedding|dinner|house|birthday > invite to|invited to|invites to
  BE|very|so|really [angry|mad to|against] OBJECT|me|my > angry with|mad at
  BE|very|so|really [worried|excited|curious|nervous|crazy of] THE|my|it|him|her > worried about|excited about|curious about|nervous about|crazy about
`)

/**
 * Each name here stands for one whole table, so a row's place decides both the name and the
 * message it is reported under. The tables overlap: “She is afraid from him” fits an “afraid from”
 * row in `expressions` and another in `companions`, both giving “afraid of”, so a change to such a
 * phrase has to be made in both. Near neighbours can also be split between tables: in “could of
 * gone” a row of `have` replaces just “of” with “have”, while in “could have of gone” a row of
 * `expressions` replaces “could have of” with “could have”.
 */
export const EXPRESSIONS = rules(
  ['ENGLISH_HAVE', have],
  ['ENGLISH_EXPRESSIONS', expressions],
  ['ENGLISH_COMPANIONS', companions],
)

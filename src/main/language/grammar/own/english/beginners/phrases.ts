/*
 * Marks set expressions that learners get wrong and offers other wording, by holding the words of
 * a line against rows of patterns. In a row the part in brackets is what gets replaced and the
 * part behind “>” is the replacement; where both list several forms they pair by position, as
 * “look|looked|looking” does with “watch|watched|watching”, so a form added on one side needs its
 * partner at the same place on the other. Some tables are asked directly, others through small
 * wrapper rules that first look at the whole line and return null where the advice would not hold.
 * The tables are built once, when the module loads.
 */
import { rules, type Rule } from '../reading/marks'
import { table } from '../reading/tables'
import { has, set } from '../reading/words'

// Expressions that learners get wrong again and again: "I have 20 years", "at the school".

/** "I have 20 years", "in home" */
const expressions = table('The expression is “%”.', `
  have|has|had|'ve|is CD [years] .|,|and|but > years old
  [is|are|am|was|were having] !fun|lunch|dinner|breakfast|a|problems|trouble|difficulty > has|have|have|had|had
  [am|is|are coming] from a|NNP|the > come|comes|come
  [am|is|are living] in|with|at|near > live|lives|live
  START i [write] you|this|because|to > am writing
  happy|nice|glad|pleased|like to [know] you|new|people > meet
  THE|long|nice|first|our [travel] .|was|is|to|in|with|took|, > trip
  a JJ? [new] .|!|, > piece of news
  n't|not|never [have|want|need|know|see more] NN|NNS > have any more|want any more|need any more|know any more|see any more
  in|during|for|over the [last|next] days|weeks|months|years .|,|i|we|and > last few|next few
  BE [first|second|third|last|best|only] JJ? time|day|year|chance|place|city|thing|test|game that|i|we|he|she|in|of|.|when|for > the first|the second|the third|the last|the best|the only
  BE|not exactly? [same] .|as|, > the same
  BE [exactly same] > exactly the same
  tired|busy|happy|it|them|me|him [everyday] .|,|and|because > every day
  [in] home|night .|and|,|because > at
  [look|looked|looking] tv|television|series|film|films|movies|videos|youtube|a film > watch|watched|watching
  goodbye|hello [with] > to
  [the half of] > half of
  [for] CD|three|two|four|many times > +
  until|when|if you|they|we [be] > are
  until|when|if he|she|it [be] > is
  BE|my|body|leg|head [paining] > hurting
  [a] water|air|work|bread|rice|furniture|luggage|music .|in|from|for|and|comes > +
  [by] week|day|month|year .|,|and|but > a
  prohibited|forbade|forbid|stopped|prevented OBJECT [to] VB > from
  born [at] CD > in
  married|engaged [with] > to
  [divide|divided|cut|break in] two|half|pieces|small > divide into|divided into|cut into|break into
  [on] the bottom|end of > at
  [in] the end|bottom|top of the|this > at
  congratulate|congratulated OBJECT [for|to] > on
  [full with] > full of
  [different than|of] > different from
  famous|known|responsible|ready|late [of|by|with|to] THE|its|NNS > for
  afraid|scared|tired|proud|full|capable [from|about|with] > of
  [angry|happy|satisfied on|of|from] me|him|her|them|us|the|my > angry with|happy with|satisfied with
  good [in] NN|VBG|NNS > at
  [laugh|laughed|laughing|smile|smiled on|over|about] me|him|her|us|them > laugh at|laughed at|laughing at|smile at|smiled at
  [participate|participated|participating|succeed|succeeded at|to|on|of] > participate in|participated in|participating in|succeed in|succeeded in
  [concentrate|focus|insist|insisted in|to|at] > concentrate on|focus on|insist on|insisted on
  [believe|believes|believed] god|ghosts|love|magic|santa > believe in|believes in|believed in
  [consist|consists|consisted from|in] > consist of|consists of|consisted of
  [dream|dreams|dreamed to] VB > dream of
  [pay|paid|pays] the|a|my food|meal|dinner|ticket|tickets|coffee|taxi|course|lunch|drinks|trip|it > pay for|paid for|pays for
  [look] a|my|the job|flat|apartment|keys|house|room|work > look for
  [looking] a|my|the job|flat|apartment|keys|house|room|work > looking for
  [apply|applied] a|the|this job|position > apply for|applied for
  at [the] home|work|school|night .|,|and|because > +
  to [the] bed|work|school|church|university .|,|and|at|by|because|every > +
  for|at|after|before|have|had|eat [the] breakfast|lunch|dinner .|,|and|at|we|i|he|she|with > +
  [most] people|students of the|my > most of
  the [most of] > most
  START|. [the] next|last week|year|month|summer|weekend i|we|he|she|my|they|, > +
  START in [nowadays] > +
  [in our days] > nowadays
  i|he|she|we|they [born] in|on|at > was born
  if|when|until i [be] > am
  [by] english|german|french|spanish|italian|chinese|japanese > in
  go|going|went|goes [to trip] > on a trip
  !THE|JJ look|looked|looking|looks [on] the|my|his|her|it|him|me|them > at
  NNP|go|went|going [on] a concert|party|wedding > to
  sleep|stay|eat|live|party|meet [at me|us] > at my place|at our place
  [dream|dreams|dreamed|dreaming for] > dream of|dreams of|dreamed of|dreaming of
  [return|returned|returning back] > return|returned|returning
  [will|would|must|should] JJR|happy|sad|angry|difficult|easy|possible|better|ready|late|careful .|,|and|for|if|because|to > will be|would be|must be|should be
  START [from one side] > on the one hand
  [from the other side] > on the other hand
  [loose] their|my|your|his|her|our|time|weight|money|it > lose
  [on] the|this|a right|wrong|same|best|different|good way > in
  [is|are consisted] of > consists|consist
  he|she|everybody|everyone [like] football|to|music|playing|sports|NNS|VBG|cooking|my|the > likes
  like|likes|love|loves football|it|him|her|you|music|them|NN|NNS [too much] . > very much
  [made|make|makes|making the exam|test|exams] > took the|take the|takes the|taking the
  JJS NN|JJ? NN? [of] the world > in
  [has|have|had fear] .|when|of|from|because|that > is afraid|am afraid|was afraid
  lead|leads|start|live|lives|have [healthy|new|good|happy|normal|better life] > a healthy life|a new life|a good life|a happy life|a normal life|a better life
  [refuse|refused from] > give up|gave up
  [by hands] > by hand
  [except of] > except for
  [despite of] > despite
  i|we|he|she|they [was|were used to] VB > used to
  i|he|she am|is|was|'m|'s only|about|almost? CD [years] ,|.|and|but > years old
  everything|something|anything [what] happened|is|was|VBD > that
  START then|suddenly [started|began] to > it started|it began
  [to do n't] VB > not to
  [it 's] depends|means|looks|makes|needs|takes|costs|seems > it
  a? little [bit] sugar|salt|water|milk|money|time|english|german|french|spanish|italian > bit of
  my|your|his|her|our english? [speak|write|read] .|,|and|because > speaking|writing|reading
  german|french|spanish|italian|russian|turkish|chinese [good] .|,|and|but > well
  need|needs|take|takes|took|for [long time] > a long time
  OBJECT|family|come|came|move|moved|go|back|friends [to] here > +
  START [when] SUBJECT would > if
  offer|offers|offered|gives|give|gave|show|shows|send [to] me|us|him|her|them|people|children a|the|many|some|with > +
  expect|expects|expected [from] OBJECT|people to > +
  preparing|prepare|prepared [to] my|the|our|their|his|her > for
  [preparing|prepare] my|the|their|our final? exam|exams|test > preparing for|prepare for
  [a recent|new research] > recent research|new research
  evening|day|morning|night|afternoon [of] january|february|march|april|may|june|july|august|september|october|november|december > in
  neighbour|neighbor|man|woman|girl|people|boy [of] the first|second|third|fourth|fifth floor > from
  [in the last] week|month|year|summer|weekend .|,|and > last
  [take|taking|took in consideration] > take into consideration|taking into consideration|took into consideration
  [behind|near|under|opposite of] THE|OBJECT > behind|near|under|opposite
  NN [become] very|more|so|popular|important > has become
  [in all] over the world > all
  [different with] > different from
  [reply|replied] me|him|her|us|them > reply to|replied to
  MODAL [careful] > be careful
  [in] online .|,|and|because > +
  [think|thinks|thinking|thought on] my|the|our|his|her|this|it|him|them > think about|thinks about|thinking about|thought about
  [since|from] one|a|an month|year|week|hour > for
  [all the] day|night|morning|evening > all
  [in the next] summer|year|week|month|weekend .|,|and > next
  START [here have] > there are
  START [here has] > there is
  to|in|from [mountains|countryside|seaside] > the mountains|the countryside|the seaside
  people|we|i|they|parents|students [concern] about > are concerned
  have|has|had|'ve [become] a|the|my|an present|letter|email|laptop|gift|message|answer|job > got
  [a lots of] > a lot of
  least|visit|there|only|here|!START [one time] in|.|and > once
  [all] city|world|country|family|village|class > the whole
  traditional|the|my|your|our|these|healthy [foods] > food
  take|took|takes [care] yourself|him|her|them|me|my|the|our > care of
  [in] that|this night|day|morning|evening|week|summer|moment > +
  shaking|trembling|crying [from] > with
  funny|sad|scary|old|interesting|tell|tells|told|telling ANY? [history|histories] > story|stories
  good|bad|great|best|excellent|a [cooker] > cook
  people|parents|workers|tourists|men|women|friends|teachers|boys|girls|persons|passengers|pupils|players|everyone|someone|nobody|those|kids|pupils [which|what] VB*|MD > who
  SUBJECT [told|tells|tell] that > said|says|say
  !of people in|from|on|at ANY ANY? [is|was|has] > are|were|have
  [smile|smiled|smiling|laugh|laughed with] me|tourist|tourists|him|her|them > smile at|smiled at|smiling at|laugh at|laughed at
  [at] the morning|evening|afternoon > in
  too|very|so|more [crowd|noise|stress|danger|health|success|importance|beauty|confidence] .|and|,|for|to|because|than > crowded|noisy|stressful|dangerous|healthy|successful|important|beautiful|confident
  BE [danger|health|success|importance|beauty] .|for|to|because > dangerous|healthy|successful|important|beautiful
  so|,|because sometimes|often|usually|always [is] > it is
  the [more] JJ NN of|in > most
  !there BE|very|more|so|not [convenience|patience|silence|intelligence|difference|violence|absence] .|for|to|and|from|,|because|than > convenient|patient|silent|intelligent|different|violent|absent
  to|MODAL|SUBJECT [contact|contacted with] > contact|contacted
  !do|does [is|are] also? become JJR|better|more > has|have
  tell|told|tells|write|wrote|talk|talked|speak|spoke OBJECT? [from|over] my|our|this|the|his|her > about
  he|she|mother|father|friend|teacher|brother|sister|wife|husband [means|meant] that > thinks|thought
  [others] NNS|people > other
  because|if [do n't] VB > they don't
  because|if [does n't] VB > it doesn't
  but|and [the] last year|week|month|summer > +
  on [other side] > the other hand
  by [internet] > the internet
  play|plays|played|speak|speaks|sing|sings|sang|cook|cooks|work|works|dance|dances|drive|drives|sleep|slept|swim|english very|so|really|too? [good] .|and|,|but|in > well
  [by foot] > on foot
  [am|is|are returned|arrived|went|came] at|to|from|home|here|in > returned|arrived|went|came
  on|at|in [last|next] competition|lesson|game|exam|test|match > the last|the next
  [could|can not able] to > was not able|am not able
  once|twice|times [in] a|one week|day|month|year > +
  open|have|buy|start [own] NN > my own
  [since] CD|two|three|four|many|several years|months|weeks|days|hours > for
  [in] the internet|website > on
  [on] the picture|photo > in
  [in late] .|!|and|because|every|, > late
  !was|is|were|are|'s|am [in] there|here .|,|and > +
  [in] upstairs|downstairs|upstair|abroad > +
  [go|goes|went|going|come|came|coming|return|returned|arrive|arrived|get|got to] home|here|there|abroad|downtown|upstairs > go|goes|went|going|come|came|coming|return|returned|arrive|arrived|get|got
  [arrive|arrived|arrives|arriving to] > arrive at|arrived at|arrives at|arriving at
  [reach|reached|reaches to|at] > reach|reached|reaches
  [enter|entered|enters in|into|to] the|a|my > enter|entered|enters
  SUBJECT|MODAL|to|am|is|are|was|and [search|searched|searching|searches] him|her|it|them|a|my|the|his|our|their > search for|searched for|searching for|searches for
  [wait|waited|waiting] him|her|me|us|them|the|my|you > wait for|waited for|waiting for
  [listen|listened|listening] him|her|me|us|them|the|music|my > listen to|listened to|listening to
  SUBJECT|MODAL|to|n't|always|you|and|never [ask|asked|thank|thanked|answer|answered|phone|phoned|meet|met|visit|visited|call|called|help|helped|marry|married|contact|invite|allow|allowed|miss|missed|respect|obey|kiss|kissed|support|supported to] THE|OBJECT|this|all|every|NNP > ask|asked|thank|thanked|answer|answered|phone|phoned|meet|met|visit|visited|call|called|help|helped|marry|married|contact|invite|allow|allowed|miss|missed|respect|obey|kiss|kissed|support|supported
  companies|parents|teachers|people|they [allowed|allow to] THE > allowed|allow
  [explain|explained|describe|described|suggested|recommended|proposed|say|said|says] me|us|him|them|you THE|how|what|why|that|everything|all|DT > explain to|explained to|describe to|described to|suggested to|recommended to|proposed to|say to|said to|says to
  [happened|happens] me|us|him|her|them > happened to|happens to
  call|called|phone OBJECT? [to] this|the|that number > on
  go|went|fly|travel|moved|drove again? [in] italy|france|germany|spain|england|london|paris|turkey|china|japan|america|canada|poland|greece|russia|brazil|mexico|rome|berlin|madrid|barcelona > to
  discuss|discussed|discussing [about] > +
  [depend|depends|depended from|of] > depend on|depends on|depended on
  [look] if > see
  [almost|about|after|for] [half] hour|year > half an
  VB*|about|for|after|, [half hour] > half an hour
  for|about|after|over [half year] > half a year
  [the] CD january|february|march|april|may|june|july|august|september|october|november|december > +
  very|so [much] > much
  BE|was|very [very|so|really fun] > a lot of fun
  [more] JJR > +
  [all|most|some|many of] people|students|children|teachers|countries|men|women|young > all|most|some|many
  [many] my|his|her|our|their > many of
  [say|says|think|thinks|know|knows|said|thought|hope|believe|believes|told|means|sure , that] > say that|says that|think that|thinks that|know that|knows that|said that|thought that|hope that|believe that|believes that|told that|means that|sure that
  [will|would born] > will be born|would be born
  , [even] SUBJECT VB* > even though
  [specially] > especially
  [like] waitress|waiter|teacher|nurse|babysitter|volunteer|cook|assistant|engineer|doctor|secretary > as a
  work|works|worked|working|job [like] a|an > as
  the same NN [like|that|with|than] me|him|her|you|my|mine|in|last > as
  BE [the same like|than] > the same as
  START [next|last day] it|we|i|he|she|they|, > the next day
  [in the|this night] > at night
  START [in the night] > at night
  START [in] weekend|weekends > at the
  at|in [weekend] > the weekend
  in [the|my free time] we|they > my free time
  [on] the? fresh air > in
  [in] the|this day|last|first|second|third|next day > on
  [in] the first|last day|week of > on
  [in] monday|tuesday|wednesday|thursday|friday|saturday|sunday|sundays|saturdays|fridays|mondays > on
  [in] the|my way to|home > on
  [in] the|a bus|train|plane > on
  [with] a|the|my bus|train|plane|tram|metro > by
  [at|in|from] my opinion > in
  [on] english|german|french|spanish|italian > in
  [from] CD|may|june|july|august|september|october|last until > since
  [good|better|bad in] VBG|math|maths|english|sports|football|languages|cooking > good at|better at|bad at
  [interesting] in > interested
  [boring|tiring|exciting|surprising|disappointing|confusing|embarrassing|frightening|relaxing|annoying] with|by|about|of|because > bored|tired|excited|surprised|disappointed|confused|embarrassed|frightened|relaxed|annoyed
  i|we|he|she|they be|am|was|were|is|are|feel|felt|got|'m very|so|really|too? [boring|tiring|exciting|surprising|disappointing|confusing|embarrassing|frightening|shocking|annoying|interesting] !NN|NNS|JJ|thing|person > bored|tired|excited|surprised|disappointed|confused|embarrassed|frightened|shocked|annoyed|interested
  it|book|film|movie|lesson|lessons|game|trip|job|class|story|news|match|concert|museum was|is|were|are very|so|really|too? [bored|tired|excited|surprised|disappointed|confused|embarrassed|relaxed|interested] .|and|,|but|for|because > boring|tiring|exciting|surprising|disappointing|confusing|embarrassing|relaxing|interesting
  !on|in|to [this] NNS !of > these
  [it makes] very|too|hot|cold > it is
  START [have] NNS|many|some|lots|flowers > there are
  [was|were|is|are] happened|died|appeared|disappeared|arrived|came|went|fell|occurred > +
  [was|were|am|is|are] agree|disagree|depend|believe|think|hope|live|study|work|want|need|love|know|speak|play|go > +
  [did|do|does n't] angry|happy|sad|afraid|hungry|tired > wasn't|am not|isn't
  [must|can|could|should|will|would|may|might to] > must|can|could|should|will|would|may|might
  [did n't must|can|could] > didn't have to|couldn't|couldn't
  [ca n't able to] > can't
  if|when|after|before|until|while i|we|they|you [will] VB > +
  [one other] > another
  [two times] > twice
  START [after] , > afterwards
  START [at last] i|we|, > finally
  START [on one hand] > on the one hand
  on the [one|other side] > one hand|other hand
  a|one|in|for|per|at|the NN? [informations|advices|homeworks|furnitures|equipments|luggages|knowledges] > information|advice|homework|furniture|equipment|luggage|knowledge
  [a|an] information|advice|homework|news|furniture|luggage|equipment|progress|traffic|weather|fun|luck|money !NN* > +
  [hairs] > hair
  [persons] > people
  [peoples] > people
  [older|old|young|age persons|person] are > people
  [do|make|made|did a] party > have a|have a|had a|had a
  [make|made|making|makes|do|did] photos|photo|pictures|picture|selfies|fotos|exam|exams|test|shower|trip|break > take|took|taking|takes|take|took
  [do|did|doing|does] a? mistake|mistakes|decision|noise|money > make|made|making|makes
  [make|made|makes] homework|homeworks|sport|exercise|exercises|yoga|shopping|work > do|did|does
  [visit|visited|know|knew] my|a|the|our|many|new friend|friends|grandmother|grandparents|people > see|saw|meet|met
  [learn|learned|learnt|learning] me|him|us|them > teach|taught|taught|teaching
  [say|says|said] me|us|him|her|them|to me|to us > tell|tells|told
  [much] NNS > many
  [feel|felt|feels me|myself|himself|herself|themselves|yourself|ourselves] JJ|good|bad|very|happy > feel|felt|feels
  [remember|remembered|relax|relaxed|meet|met|concentrate|concentrated|decide|decided|complain|hurry|change|changed me|myself|us] .|on|in|at|to|with|and|, > remember|remembered|relax|relaxed|meet|met|concentrate|concentrated|decide|decided|complain|hurry|change|changed
  we RB? write|wrote|know|knew|see|saw|meet|met|help|love|call|called [us] .|every|since|always|on|in|again > each other
  we promised|want|hope|decided to write|see|meet|help|call [us] > each other
  [more far|bad|good] > further|worse|better
  [more early|late|easy|cheap|clean|happy|quiet|big|small|old|young|fast|strong|healthy|slow|long|short|high|low|hot|cold|warm|safe|rich|busy|funny|nice|near|hard] > earlier|later|easier|cheaper|cleaner|happier|quieter|bigger|smaller|older|younger|faster|stronger|healthier|slower|longer|shorter|higher|lower|hotter|colder|warmer|safer|richer|busier|funnier|nicer|nearer|harder
  [most early|easy|cheap|clean|happy|big|small|old|young|fast|strong|high|hot|cold|warm|rich|funny|nice|near|hard] > earliest|easiest|cheapest|cleanest|happiest|biggest|smallest|oldest|youngest|fastest|strongest|highest|hottest|coldest|warmest|richest|funniest|nicest|nearest|hardest
  [most of] the? my > most of
`)

/** A table that speaks of statements alone. */
const stated = (rule: Rule): Rule => (line, at) => has(line.words, '?') ? null : rule(line, at)

/** "Is very cold.", "because is late" */
const statements = stated(table('The expression is “%”.', `
  START [is|was] JJ|RB|very|so|not|too|raining > it is|it was
  because|when|if|although|where|while [is|was] JJ|RB|CD|DT|raining|PRP$|very|so|not|too > it is|it was
  , [what] is|was|makes|made|means|helps|helped|also|can|did|surprised > which
`))

/** With these in a sentence "much" is right. */
const DENYING = set("n't not never without hardly if nobody nothing no than whether too")
/** "There was much snow." */
const amounts = table('“Much” stands in questions and denials.', `
  !so|too|very|how|as|that|this|pretty|not|n't [much] sugar|money|time|food|water|snow|rain|work|fun|stress|homework|traffic|salt|oil|meat|noise > a lot of
`)

/** "I have much money." */
const affirmed: Rule = (line, at) =>
  line.words[at].low === 'much' && !has(line.words, DENYING) ? stated(amounts)(line, at) : null

/** What is right at times in an author's English, and hardly ever in a learner's: "I have twelve years", "late to school" */
const seldom = table('The expression is “%”.', `
  START [the last] monday|tuesday|wednesday|thursday|friday|saturday|sunday|weekend|week|month|summer|year i|we|my|our > last
  go|goes|went|going|travel|travelled|traveled|come|came|drive|drove ANY? ANY? ANY? [with the] bus|train|car|plane|bike|bicycle|metro|subway|taxi|tram|ferry|aeroplane|airplane|underground > by
  to|SUBJECT|MODAL|NN [pay|pays|paid] THE ANY? course|courses|ticket|tickets|pizza|dinner|lunch|coffee|drinks|meal|flat|car|trip|holiday|hotel|studies > pay for|pays for|paid for
  late [to] work|school|class|the? .|meeting|lesson|because|and > for
  SUBJECT|to|MODAL [call|called|calling to] a|the doctor|mechanic|police|ambulance|taxi|plumber > call|called|calling
  MODAL|n't|to|SUBJECT|NNP|NNS|and [do|did|does|doing] a trip|break|photo|picture|shower|bath|journey|selfie|nap > take|took|takes|taking
  MODAL|n't|to|SUBJECT|a|and|or [make|made|makes|making] sport|sports|gymnastics|karate|judo|shopping > do|did|does|doing
  MODAL|n't|to|SUBJECT [made|make|makes|making|did|do] many|some|a?|lots? of? photos|pictures|fotos|selfies > took|take|takes|taking|took|take
  SUBJECT|to|MODAL|and [make|made|makes|making] a picnic|barbecue > have|had|has|having
  START i [wait] for your|an > am waiting
  START now [is] better|very|too|much|JJR > it is
  START i [write] to|because tell|ask|inform|complain|apply|say|invite|i > am writing
  START [is|was] very|so|too|really JJ .|,|and|but|because|in|for > it is|it was
  i [have] CD years .|and > am
  grandfather|grandmother|father|mother|brother|sister|son|daughter|friend|cousin [has] CD years .|and > is
  i [am born] in|on|at > was born
  he|she [is born] in|on|at > was born
  BE|much|is|are [more easy|cheap|calm|healthy|big|small|old|young|fast|slow|high|low|hot|long|short|strong|weak|rich|poor|happy|safe|clean|noisy|busy|funny|tasty|lazy|heavy|quiet] .|than|now|because|here > easier|cheaper|calmer|healthier|bigger|smaller|older|younger|faster|slower|higher|lower|hotter|longer|shorter|stronger|weaker|richer|poorer|happier|safer|cleaner|noisier|busier|funnier|tastier|lazier|heavier|quieter
  NNS|time|once [by] day|week|month|hour|year .|,|and|to|i|we|for > a
  BE [only one] that > the only one
  SUBJECT|have|to|has stop|stopped [to smoke] .|CD|two|three|because|when > smoking
  !IN|spent|was|is|of|TO|of|DT|for [the last] week|month|year .|and|because > last
  thing|place|film|book|city|person|country|game|food|movie|house [what] SUBJECT|you > that
  find|found|have|has|had|get|got|for|want|need a JJ? [work] .|in|as|at|with|because > job
  START|SUBJECT|has|have|with|got ANY? curly|long|short|blond|blonde|brown|black|dark|grey|gray|red|straight|beautiful [hairs] > hair
  [this] holidays|stories|friends|students|games|rules|photos|pictures > these
`)

/**
 * Three tables share the first name, yet they don't see the same lines: `expressions` and `seldom`
 * are asked about questions too, while `statements` sits inside `stated` and gives null as soon as
 * a “?” stands anywhere in the line. “Much” has its own name and the narrowest path: `affirmed`
 * asks `amounts` only at a place whose word is “much”, so a row there for another word needs that
 * test widened. “There was much snow.” gets through to the table; “There was not much snow.” stops
 * at “not” in DENYING, and “Was there much snow?” stops at the question mark.
 */
export const BEGINNERS_PHRASES = rules(
  ['ENGLISH_EXPRESSIONS', expressions, statements, seldom],
  ['ENGLISH_MUCH', affirmed],
)

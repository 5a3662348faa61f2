/*
 * Lists word patterns with their replacements as text tables and joins them into one exported set
 * of rules. A row names the words around a phrase, puts the phrase itself in square brackets and
 * gives its replacement behind `>`. Nothing is matched here: `table` gets the rows with a sentence
 * holding `%`, and `rules` puts the results under keys, once, when the module loads. Where a row
 * lists as many replacements as bracketed forms, the two lists run in the same order, so a form
 * added to one side needs its partner at the same place on the other.
 */
import { rules } from '../reading/marks'
import { table } from '../reading/tables'

// What learners carry over from their own language: a preposition, a companion, a word too many or too few.

/** Prepositions. */
const prepositions = table('These words go together like this: “%”.', `
  [in] the first|second|third day .|,|we|i|he|she|it|they > on
  !. [in] the concert|wedding with|.|and|because|when > at
  wait|waited|waiting|arrive|arrived ANY? [in] the airport|station > at
  went|go|going [in|on] a concert|party|wedding|meeting > to
  was|am|are|were|is [on] a concert|party|wedding|meeting > at
  [in] holiday|holidays|vacation|foot .|,|and|with|i|we|in|to > on
  [in] facebook|instagram|youtube|twitter|tiktok|whatsapp|netflix > on
  [in|at] the? tv|television|radio|internet .|and|but|,|i|we|because|when > on
  !THE|JJ close [of|from] THE|OBJECT|NNP > to
  thinking [in|to] VBG > of
  dream|dreamed|dreamt|dreams|dreaming [with] THE|OBJECT|NN* > of
  good|bad [in] . > at
  shout|shouts|shouted|shouting [with] me|him|her|us|them . > at
  SUBJECT|to|MODAL|n't|always|never|you [answer|answered|answers|answering to] the|a|my|your|his|her|all|this|these message|messages|question|questions|letter|letters|email|emails|phone > answer|answered|answers|answering
  SUBJECT|to|MODAL|n't|always|you|NNS|and [help|helped|helps|helping to] OBJECT|me|my|his|her|our|their|people .|very|a|with|in|mother|father|parents|family|friends|brother|sister|NNS > help|helped|helps|helping
  [attend|attended|attends|attending to] the|a|an|my? school|class|classes|university|college|course|courses|meeting|lecture|lectures|conference|lesson|lessons > attend|attended|attends|attending
  [join|joined to] the|a|our|this club|team|group|party|army|course > join|joined
  START [in this] year|week|month|weekend|morning|summer SUBJECT|it|my|our > this
  START [the next] monday|tuesday|wednesday|thursday|friday|saturday|sunday|weekend|week|month|summer|year i|we|my|our will|want|would|am|are|have > next
  go|goes|went|going|travel|travelled|traveled|come|came|drive|drove ANY? ANY? ANY? [with the] bus|train|metro|subway|tram|underground > by
  [during] one|two|three|four|five|six|ten|several|many hour|hours|day|night|nights|days|week|weeks|month|months|year|years|minutes > for
  like|going|want|love to [tell] about THE|PRP* > tell you / talk
  SUBJECT|MODAL|to|n't [listen|listens|listened|listening] our|your|their|this|some|english|spanish|pop|a music|song|songs|idea|ideas|teacher|parents|podcast|podcasts|radio > listen to|listens to|listened to|listening to
  SUBJECT|MODAL|always [told|tell|tells|asked|ask|asks to] my|your|our|their|his|her ANY that|if|about|why|what|how|.|, > told|tell|tells|asked|ask|asks
  [in] my|your|our|their|the|a website|webpage|homepage > on
  VB*|to|was|have [moved|move|moving in] the|a city|village|country|capital|countryside . > moved to|move to|moving to
  [go|goes|went|come|came|going|get|got|arrived to] there to|with|by|and|because|every|again|in|on > go|goes|went|come|came|going|get|got|arrived
  euros|dollars|pounds|hours|times [in] month|week|day|year .|,|and|for > a
  [similar as] > similar to
  SUBJECT|MODAL|to [regret|regrets|regretted about] > regret|regrets|regretted
  to|SUBJECT|MODAL|NN [pay|pays|paid] THE ANY? course|courses|ticket|tickets|pizza|dinner|lunch|coffee|drinks|meal|flat|trip|holiday|studies > pay for|pays for|paid for
  addicted|belong|belongs|belonged|allergic [with] > to
  THE|JJ visit [in] london|paris|rome|NNP > to
  the influence|effect|impact [to] THE|NN|NNS|people > on
  an|a|big|great|bad|good|strong|negative|positive influence|effect|impact [to] THE|NN*|people|me|us|him|her|them > on
  take|takes|took care [about|for] > of
  afraid|proud|capable [with|from] THE|people|tourists|children > of
  BE|very|so|really interested [of|with|about|for|on] > in
  took|take|takes|taking part [to|on] > in
  spend|spent|spends ANY? ANY? time|hours [in] my|the|their|his|her|social|facebook|instagram computer|phone|phones|laptop|internet|media|. > on
  born [at] CD|the|monday|tuesday|wednesday|thursday|friday|saturday|sunday > on
  START [at] the morning|evening|afternoon we|i|he|she|they|,|my > in
  once|twice [in the] day|week|month|year .|and|, > a
  three|four|five|six|ten times [in the] day|week|month|year > a
  [in contrary] > on the contrary
  [by feet] > on foot
  works|work|worked [in] nights . > at
  to|MODAL [call|called|calling to] a|the doctor|mechanic|police|ambulance|taxi|plumber > call|called|calling
  SUBJECT|to|MODAL [go|went|going] NNP with|by|last|next|every > go to|went to|going to
  [in internet] > on the internet
  [in abroad] > abroad
  !VBG [near of] > near
  stay|stayed|was|were|am|are|staying [at the home] . > at home
  [go|goes|went|going to] home after|at|by|early|late|and|because|with|every|, > go|goes|went|going
  let me know [until] > by
  [in|with] the age of CD > at
  START [on] the|this picture|photo you|we|i|there|a > in
  START [on] the end|beginning i|we|he|she|they|,|the > at
  !keen|big|sold|hooked|down|essay|time|bent|thoughts [on] university|school .|and|i|because > at
  have|take|had|took a look [on] the|this|it|them|my > at
  the same [like] > as
  hundreds|thousands|millions|dozens|lots [people|students|tourists|children|cars|books|visitors] > of people|of students|of tourists|of children|of cars|of books|of visitors
  the [amount] of people|students|tourists|children|cars|books|visitors|countries > number
  [in the near of] > near
  [in] sundays|mondays|tuesdays|wednesdays|thursdays|fridays|saturdays|weekends > on
  [on] that time > at
  NNP|here|there [first time] ,|in|when|. > for the first time
  SUBJECT|to|MODAL|n't [think|thinks|thinking|thought in] me|you|him|her|them|us > think about|thinks about|thinking about|thought about
  from|to|on|in [other] side of > the other
  take|takes|took care [to] me|him|her|us|them|it . > of
`)

/** What is made, done, taken, had, said and told. */
const making = table('The expression is “%”.', `
  SUBJECT|to|MODAL [do|did|does|doing] many|some|a|lots|lot|no|too|few ANY? ANY? mistake|mistakes > make|made|makes|making
  SUBJECT|to|MODAL [do|did|does|doing] a|the|this|my JJ|very? JJ? decision|choice > make|made|makes|making
  MODAL|n't|to|SUBJECT|NNP|NNS [make|do|did|makes|does|doing|making|made a walk] > take a walk|take a walk|took a walk|takes a walk|takes a walk|taking a walk|taking a walk|took a walk
  MODAL|n't|to|SUBJECT|NNP|NNS|and [do|did|does|doing] a trip|break|photo|shower|bath|journey|selfie|nap > take|took|takes|taking
  MODAL|n't|to|SUBJECT|NNP|NNS|and [do|did|does|doing|make|made|makes|making] a party > have|had|has|having|have|had|has|having
  MODAL|n't|to|SUBJECT [make|made|makes a question] > ask a question|asked a question|asks a question
  MODAL|n't|to|SUBJECT [make|made|makes an exam] > take an exam|took an exam|takes an exam
  MODAL|n't|to|SUBJECT|a|and|or [make|made|makes|making] sports|gymnastics|karate|judo|shopping > do|did|does|doing
  MODAL|n't|to|SUBJECT [made|make|makes|making|did|do] many|some|a?|lots? of? photos|fotos|selfies > took|take|takes|taking|took|take
  MODAL|n't|to|SUBJECT [say|said|says|saying] a lie|lies|joke|jokes|story|stories > tell|told|tells|telling
  SUBJECT|to|MODAL [do|did|does|doing] a|the JJ? difference > make|made|makes|making
`)

/** Forms of verbs that belong to an expression. */
const tenses = table('The expression is “%”.', `
  there [have] many|a|some|two|three|lots|NNS > are
  there [has] many|a|some|two|three|lots|no|an > is
  !all|everything|what|whatever|steps START|that|and|but|because|so SUBJECT|you|people [can|could|must|should|will|would|might to] VB|VBP|NN > can|could|must|should|will|would|might
  look|looking|looks forward [hearing|seeing|meeting|visiting|receiving|working|going] > to hearing|to seeing|to meeting|to visiting|to receiving|to working|to going
  i [am not understanding|knowing|liking|believing] > do not understand|do not know|do not like|do not believe
  we|they [are not understanding|knowing|liking|believing] > do not understand|do not know|do not like|do not believe
  when i [had] CD|six|seven|eight|nine|ten|twelve years .|,|old > was
  when we|they [had] CD|six|seven|eight|nine|ten|twelve years .|,|old > were
  [stop|stopped with] VBG|smoking > stop|stopped
  SUBJECT always|really? [was liking|knowing|believing|understanding|preferring] > liked|knew|believed|understood|preferred
  a [parking] .|and|,|near|in|for > car park / parking lot
  would be JJ|very? JJ|grateful|happy|glad|pleased if you|we|i [can|will] > could|would
  i [am|'m not agree] > do not agree|don't agree
  START|and|but|because [i am|'m disagree] > I disagree
  START in the? morning|afternoon|evening|summer|winter|night [is|was] very|so|too|really JJ > it is|it was
  because|although [is|was] > it is|it was
  START [how long are you] living|learning|working|studying|waiting|playing > how long have you been
  is the first time that? SUBJECT [am|is|are] > have been|has been|have been
  will|'ll|would|to [can] VB > be able to
  SUBJECT [told] that SUBJECT|it|there > said
  if you [will have] any|a|some|more > have
  SUBJECT|people [do|does|did n't can] > can't|can't|couldn't
  START [do you can] VB > can you
  START [is] very|so|too|really JJ .|,|and|but|because|in|for > it is
  there [is] not enough JJ? NNS > are
  there [is|was] n't enough|any|many JJ? NNS > are|were
  START [comparing] to|with > compared
  he|she [has] CD years and he|she|is|lives|works > is
  i [have fear|hunger|thirst] .|because|and > am afraid|am hungry|am thirsty
  he|she [has fear|hunger|thirst] .|because|and > is afraid|is hungry|is thirsty
  SUBJECT|NN [had fear|hunger|thirst] .|because > was afraid|was hungry|was thirsty
  i [have cold|hot] . > am cold|am hot
  it [makes fun] .|to|,|and > is fun
`)

/** What is compared. */
const compared = table('The expression is “%”.', `
  more JJ [from] me|him|us|them|you|mine|yours > than
  older|younger|taller|bigger|smaller|faster|stronger|richer [from] me|him|us|them|you|mine|yours|my|his|her > than
  not|n't so JJ [like] > as
  better|worse|bigger|JJR [that] SUBJECT|you expected|thought|imagined|have|had|hoped > than
  [most of] people|students|companies|families|countries|children|women|men|teachers|parents|workers|tourists|schools|cities|villages|animals|houses|shops|cars|friends|jobs|books|films !'|'s > most
  !make|made|makes|making|making [the most of] it|them|people|us > most of
  the [better] day|thing|film|movie|book|friend|moment|holiday|teacher|place|time|experience of my|our|his|her life > best
  the [better] film|movie|book|friend|place|team|player|city|country in the? world|my > best
  BE|much|is|are [more easy|cheap|calm|healthy|big|small|old|young|fast|slow|high|low|hot|long|short|strong|weak|rich|poor|happy|safe|clean|noisy|busy|funny|tasty|lazy|heavy|quiet] .|now|because|here > easier|cheaper|calmer|healthier|bigger|smaller|older|younger|faster|slower|higher|lower|hotter|longer|shorter|stronger|weaker|richer|poorer|happier|safer|cleaner|noisier|busier|funnier|tastier|lazier|heavier|quieter
  BE|much|is|are [more easy|cheap|calm|healthy|big|small|old|young|fast|slow|high|low|hot|long|short|strong|weak|rich|poor|happy|safe|clean|noisy|busy|funny|tasty|lazy|heavy|quiet] than !JJ|VBN > easier|cheaper|calmer|healthier|bigger|smaller|older|younger|faster|slower|higher|lower|hotter|longer|shorter|stronger|weaker|richer|poorer|happier|safer|cleaner|noisier|busier|funnier|tastier|lazier|heavier|quieter
`)

/** An article that belongs to the expression. */
const articles = table('The expression is “%”.', `
  NNS|time|once [by] week|month|hour|year .|,|and|to|i|we|for > a
  one|two|three and [half] hour|hours|year|years|kilo|month|months > a half
  about|over|almost|nearly|than|for|cost|costs|VBD|VBN [hundred|thousand|million] NNS|people|. > a hundred|a thousand|a million
  VB*|IN [same] NN* > the same
  VB*|IN|NN* [whole] day|week|night|year|world|life|family > the whole
  over|through|from|about|without|via [internet] .|and|,|i|we|because|to > the internet
  at|to|from|in [airport|station|museum] of > the airport|the station|the museum
  in [north|south|east|west|southwest|southeast|northeast|northwest] of > the north|the south|the east|the west|the southwest|the southeast|the northeast|the northwest
  have|has [right] to VB > the right
  at [young|early|old age] > a young age|an early age|an old age
  at [very] young|early|old|high|low age|price > a very
  wait|waited|for|about|after|in|only|than|takes|took [half hour] .|,|for|and|to|by|because > half an hour
  on|at|to|from [first|second|third|fourth|fifth|sixth|top|ground floor] > the first floor|the second floor|the third floor|the fourth floor|the fifth floor|the sixth floor|the top floor|the ground floor
  win|won|lost|lose|play|played [first|second|third] set|game|match|half|round > the first|the second|the third
  in [hurry] > a hurry
  on [other] hand > the other
  have|had|has|having [good|great|nice|wonderful|lovely|fantastic|amazing time] .|in|with|there|and|together|at > a good time|a great time|a nice time|a wonderful time|a lovely time|a fantastic time|an amazing time
  have|had|has|having|spent [very] good|nice time|day|weekend|holiday|trip > a very
  for [long] time > a long
  in|after|since|in [short] time .|, > a short
  BE|became|become [member|fan|waste|citizen|symbol|student] of > a member|a fan|a waste|a citizen|a symbol|a student
  in|for|during|over|since [last] CD|few years|months|weeks|days|decades > the last
  stay|stayed|remain|remained|look|looks [same] .|, > the same
  !there|here BE [only one] that > the only one
  me|him|us|them|it [lot] . > a lot
`)

/** Single words that are taken for others, or out of place. */
const sayings = table('The expression is “%”.', `
  !them|us|you all|everything [what] SUBJECT|you > that
  [how] it|he|she|they|this|that look|looks|looked like > what
  !of the most [important|interesting|difficult] is|was to|the > important thing
  [almost] people|students|customers|teachers|children|women|men|families|countries|companies|shops > almost all
  [one time in|at the|a] day|week|month|year > once a
  [two times in|at the|a] day|week|month|year > twice a
  CD [million|thousand|hundred of] NNS !who > million|thousand|hundred
  which|that [worth] VBG > are worth / is worth
  good|bad|my|the|a|better|english [pronounce] .|and|, > pronunciation
  BE very|so|more [actual] > topical
  START [always when|if] SUBJECT > whenever
  study|studied|studying|studies [economy] .|at|in|and > economics
  my|your|our|their|his|her [healthy] .|,|and|because > health
  [this] times|things|days|years|problems|words|countries|children|animals|books|films|questions > these
  [your] faithfully|sincerely|truly . > yours
  [researches] show|shows|have|say|prove|suggest > research
  [learn to know] > get to know
  CD [a clock] > o'clock
  something|anything|nothing|everything [what] SUBJECT|you > that
  the best|first|only|worst [what] SUBJECT|you > that
  fits|fit|works|worked|speaks|speak|english [perfect] .|and|together > perfectly
  look|looks|seems|smells|tastes [sadly|happily|angrily|beautifully|terribly|deliciously|strangely] . > sad|happy|angry|beautiful|terrible|delicious|strange
  thing|film|book|food|movie [what] SUBJECT|you > that
  NN|NNS|NNP [for to] VB > to
  VB*|NN*|RB [everyday] .|after|at|in|and|for|i|we|but|because|to|with|from > every day
  SUBJECT [very] like|love|want|need|enjoy|likes|loves > really
  find|found|have|has|had|get|got|for|want|need a JJ? [work] .|as|because > job
  i [feel|felt me] !to > feel|felt
  SUBJECT [very] enjoyed|liked|loved|wanted|hope|miss|missed|appreciate|appreciated|hate|prefer > really
  [because of] SUBJECT VB*|MD > because
  film|book|car|story|song|game|movie|machine [who] VBZ|VBD|MD|VBP > that
  !straw man|woman|boy|girl|friend|person|teacher|someone|child|children|student|students|doctor [which] VBZ|VBD|MD|VBP > who
  BE [too] JJ that SUBJECT|it could|can|ca|did|had > so
  SUBJECT [became] a|an|many JJ? JJ? present|letter|gift|email|message|presents|call > got
  START|SUBJECT|has|have|with|got ANY? curly|long|short|blond|blonde|brown|black|dark|grey|gray|red|straight|beautiful [hairs] STOP|and|, > hair
  MODAL [be also] JJ|a|the > also be
  the [followings] > following
  SUBJECT|have|has|had|'ve|to [change|changed|changes of] opinion|mind|idea > change my|changed my|changes his
  MODAL|to|SUBJECT|n't [think|thinks|speak|speaks|act|live|behave|thought different] .|about|than|from|now > think differently|thinks differently|speak differently|speaks differently|act differently|live differently|behave differently|thought differently
  a|an|the|my|big [publicity] for|on|about|in > advertisement
  MODAL|n't|to|SUBJECT [learned|learnt] me|him|us|them to|how|. > taught
  START [according to me] > in my opinion
  START in [free] time > my free
  do in [free] time > your free
  make|made|making|makes [friend] with > friends
  [this] holidays|stories|friends|students|games|photos|pictures > these
  , [what] was|made very|not|so|JJ|me|a .|for|because|and|boring|difficult|strange|nice > which
  works|work|worked|sleeps|studies|study|me|it [all days] > every day
  CD [millions] to|people|students|tourists > million
  NN|NNP|SUBJECT|to|MODAL [said|say|says] me|us|him that > told|tell|tells
`)

/** What other languages say and English does not. */
const needless = table('Here “%” is enough.', `
  !VB* [in] next|last week|weekend|month|year|spring|summer|autumn|winter|monday|friday|saturday|sunday > +
  [in|on] every day|morning|evening|night|week|weekend|year|summer .|i|we|, > +
  !called|came|went|got|moved|come [in|at|on] the next morning|day .|,|we|i|he|she|they|and > +
  teach|taught|teaches [to] children|students|people|me|OBJECT|us !, > +
  good|important for [the] health .|and|,|because > +
  BE very [much] important|useful|happy|interesting|beautiful|good|difficult|big|nice > +
  once|twice|times [in] a day|week|month|year > +
  go|travel|come ANY? ANY? by [the] bicycle|bus|train|car|bike|plane|tram|metro|taxi .|,|and|because > +
  MODAL rather|better|only|just [to] VB > +
  gave|give|gives|show|showed|send|sent|bought|brought [to] me|him|her|us|them a|an|the|this|some|my|many > +
  BE so|too|very [much] interesting|beautiful|happy|big|good|difficult|expensive|delicious|important|nice|bad|tired|tasty|funny > +
  can|could|must|should|will|would|ca not|n't [to] VB > +
  let|lets|make|makes|made people|children|students|others|everyone|everybody|kids|employees|workers [to] VB > +
  play|plays|playing|played [the] tennis|football|basketball|volleyball|chess|soccer|golf|badminton|handball|hockey|baseball|cards > +
  START [the] life|happiness|nature|friendship|unemployment|childhood|mankind is|can|has|makes|will > +
  in|about|of [the] life|nature .|, > +
  after|before [the] lunch|breakfast i|we|he|she|my|they > +
  go|goes|going|went|drive|come to [the] work .|by|at|every|with|and > +
  speak|speaks|spoke|speaking [a] good|bad|fluent|perfect english|german|french|spanish|italian|russian|chinese > +
  make|made|makes|making|eat|ate|cooked|cook [a] breakfast|lunch|dinner .|for|on|and|with|in|at|, > +
  [in] last june|july|august|september|october|november|december|january|february|march|april|may > +
  START [the] sport|education|health|money|love|friendship is important|very > +
`)

/**
 * Keys need not be unique: `ENGLISH_EXPRESSIONS` stands both before and behind the articles, the
 * second time for `sayings`. An entry may hold several tables, as the first one of that key does,
 * and those keep their own sentences. The rows of `needless` have `+` where the other tables have
 * words, which fits their sentence about what is enough. A worked row from `making`: its eight
 * forms before “a walk” run make, do, did, makes, does, doing, making, made, and the eighth
 * replacement, “took a walk”, answers “made a walk”; swapping two forms on one side alone would
 * pair “did” with a wrong tense.
 */
export const LEARNERS_PHRASES = rules(
  ['ENGLISH_COMPANIONS', prepositions],
  ['ENGLISH_EXPRESSIONS', making, tenses, compared],
  ['ENGLISH_ARTICLE', articles],
  ['ENGLISH_EXPRESSIONS', sayings],
  ['ENGLISH_NEEDLESS', needless],
)

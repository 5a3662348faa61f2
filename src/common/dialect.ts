// A dialect has a grammar of its own: "we was", "he come", "never told no one". In plain English the same words are mistakes,
// and what tells the two apart is the company they keep, such as "ain't", "nowt", "yonder" or "goin'".

/**
 * Who speaks as he likes in a chapter: the narrator as well (`told`), or only its people (`said`), between quotation marks.
 * Whoever lets them do so is at home in English, and so means an odd turn of his own. Where its people speak a dialect of
 * German, that is `german`, and tells nothing of English. Who still learns English is a `learner`.
 */
export type Dialect = 'said' | 'told' | 'german' | 'learner'

/**
 * Turns a list of words into one alternation: each run of spaces and line breaks becomes a bar,
 * and each straight apostrophe matches the curly one too, so "ain't y'all" becomes
 * "ain['’]t|y['’]all". Nothing is escaped, so a dot or bracket in a word would work as pattern.
 * The result has no group of its own and relies on `anywhere` to put one round it.
 */
const listed = (words: string): string => words.trim().replace(/\s+/g, '|').replaceAll("'", "['’]")
/**
 * Forms of words as they stand in a text in small letters. Written for every capital and every alphabet, the longest of these
 * take the browser a tenth of a second to get ready.
 */
const anywhere = (...forms: string[]): RegExp => {
  // The patterns carry no flag for ignoring case, so capitals in the forms are made small here:
  // "(?:I|he)" becomes "(?:i|he)". Escapes are kept as they are, and `\p{L}` has to be tried
  // before the shorter `\\.`, which would take just `\p` and leave the L to be made small. The
  // replacement on the last line would then miss it.
  const small = forms.join('|').replace(/\\p\{\w+\}|\\.|[A-Z]/g, sign => sign.startsWith('\\') ? sign : sign.toLowerCase())
  // The Latin letters as a plain character class. The gap between ö and ø leaves out the division
  // sign, which lies between them in Unicode.
  const latin = 'a-zß-öø-ɏ'
  // Without the `u` flag `\p{L}` would not mean a letter, so the class above takes its place. A
  // form must stand as a whole word: no letter, digit, apostrophe or hyphen before it, and no
  // letter, digit or apostrophe with a letter behind it. So "aye-aye" yields one match, the first,
  // and "ye" is not found in "ye've". The group makes both conditions hold for each alternative,
  // and `g` is what `matchAll` demands.
  return new RegExp(`(?<![${latin}\\d'’-])(?:${small.replaceAll('\\p{L}', `[${latin}]`)})(?![${latin}\\d]|['’][${latin}])`, 'g')
}

/** What nobody writes who means to write the English of today, however badly. */
const SIGNS = anywhere(listed(`
  ain't hain't tain't 'tain't warn't wan't idn't wadn't y'all ya gwine 'em 'im 'er 'ee 'un 'uns 'ere 'ow 'ad 'cause 'cos 'bout 'fore 'spect ol' o' an' th' wi' fo' yer ye thou thee thy thine hath doth saith cometh goeth raineth knoweth maketh giveth taketh speaketh nay aye och
  nowt owt summat summut nobbut allus mebbe yaller feller fellers critter critters varmint varmints arvo gurt oughter hafta afore afeared afeard skeered yonder
  didna dinna canna couldna wouldna wasna isna hasna havena shouldna dinnae didnae cannae couldnae wouldnae wasnae wisnae isnae havenae willnae nae naebody hae gie frae fae whaur wisht
  hissen thissen meself mesen youse ourn yourn hern hisn theirn sez wot wuz dey dese dose dere wid massa young'un young'uns
`), "(?<!‘)(?!\\p{L}*(?:ain|uin|egin|ousin)['’])\\p{L}{2,}in['’](?=[\\s,.!?;:—–-]|$)", 'a-\\p{L}{3,}ing?', 'I says', '(?:I|we|they|you) does(?! not)', 'fixing to')

/** Its grammar, into which learners stumble now and then, but not at every step. */
const GRAMMAR = anywhere(
  '(?:we|they|you) was', '(?:he|she|it) (?:come|give|run)', '(?:I|he|she|it|we|they) (?:seen|done)', 'I (?:give|knows|goes)', 'says (?:I|he|she)',
  "(?<!\\b(?:as|if|lest|than|that|though|unless|until|whether|wish|wished) )(?:I|he|she|it) were(?:n['’]t)?", "there were(?:n['’]t)? an?",
  '(?:all|and|at|by|for|from|in|like|of|on|to|with) them (?!as|is|was|always|has|does|this|sometimes|across)\\p{L}+s',
  "\\p{L}+n['’]t (?:\\p{L}+ )?(?:no|nobody|none|never|nothing)", 'never \\p{L}+ (?:no|nobody|none|nothing)',
  "(?:had|have|has|was|were|been|(?:I|he|she|we|they)['’]d) (?:broke|gave|give|took|went|wrote)", 'off of', listed("blowed drawed growed heared hisself knowed reckon reckons reckoned theirselves throwed 'tis 'twas"),
)
/** What a learner may do all the time, and so does the English of the Caribbean: "she tell him". */
const BARE = anywhere('(?<!\\b(?:can|could|did|do|does|let|may|might|must|shall|should|that|will|would) )(?:he|she|it) (?:ask|bring|call|feel|find|get|go|hold|know|look|make|pull|push|say|see|sit|stand|start|take|tell|think|turn|walk|want)')

/** What whoever learns English writes again and again, and who is at home in it next to never. */
const SLIPS = anywhere(
  '(?<!\\b(?:and|as|can|could|did|do|does|had|have|heard?|help|helped|if|let|made|make|may|might|must|or|saw|see|shall|should|than|that|till|to|until|will|would) )(?:he|she) (?:bring|buy|come|get|give|go|help|know|like|live|love|make|need|play|speak|study|take|teach|think|try|want|watch|work|write)',
  '(?:people|children|students|parents) (?:is|has|likes|wants|thinks)', '(?:we|they) (?:has|is|goes|likes|wants)', '(?:am|is|are) agree', '(?:can|could|must|should) to (?!and)\\p{L}+',
  "did(?:n['’]t| not) (?:came|got|had|knew|liked|made|said|saw|spoke|told|took|understood|wanted|was|went|were)", '(?:have|has) (?:ate|began|came|did|forgot|gave|saw|spoke|took|went|wrote)', 'to (?:bought|came|gave|goes|has|makes|saw|told|took|went)',
  '(?:need|needs|want|wants|wanted|would like) (?:bring|buy|come|get|know|learn|make|see|speak|tell|visit)', '(?:enjoy|enjoyed|finish|finished|recommended) to (?!be|me|him|her|us|them)\\p{L}+',
  '(?:two|three|four|five|six|ten|many|several|these|those) (?:book|brother|city|dog|friend|language|person|place|problem|reason|student|thing|week|word|year)(?! old)', '(?:a lot of|lots of|one of the|one of my) (?:advantage|book|city|country|friend|person|place|problem|reason|student|thing)',
  'all the people|much (?:cars|friends|people|places|problems|students|things)', '(?:very|so|too) much (?:bad|beautiful|big|difficult|expensive|good|important|interesting)', 'more (?:better|bigger|cheap|cheaper|easier|easy|faster|happier|happy|harder|older|worse)',
  'a (?:animal|answer|apple|easy|email|english|example|exam|expensive|idea|important|interesting|island|office|old|opportunity)', '(?:am|is|was|become|became|as) (?:doctor|engineer|nurse|student|teacher)',
  '(?:in|at|on|to) (?:airport|beginning of|bathroom|cinema|end of|internet|kitchen|last week|next week|next year|same|station|supermarket|weekends?)', 'in (?:monday|tuesday|wednesday|thursday|friday|saturday|sunday)', 'the (?:life|nature|english|football|tennis) (?:is|in my)',
  'since (?:\\p{L}+ )?(?:two|three|four|five|six|ten|many|several|\\d+) (?:days|weeks|months|years)', 'have \\d+ years', 'listen(?:ed|ing)? (?:music|the|to the music)|wait(?:ed|ing)? (?:me|him|her|us)|(?:explain|explained|said) (?:me|him|us)|discuss(?:ed)? about|arrived? to|married with|depends of|responsible of|go to (?:abroad|home|shopping)',
  'everyday(?= *(?:[.,]|after|and|because|but|for|from|I|in|we))', listed(`advices equipments furnitures homeworks informations knowledges luggages alot arent beautifull becouse becuase beleive cant comming confortable definitly didnt diffrent doesnt dont enviroment exemple experiance finaly freind
    goverment havent intresting isnt litle neccessary noice nessesary peaple recieve succesful thats tomorow truely untill usefull verry wasnt wether wich wonderfull writting youre`),
)
/** What these do and hardly anyone else; one of them tells a learner, as one of the slips does. */
const FOREIGN = anywhere(
  '(?<!\\b(?:and|as|can|could|did|do|does|had|hear|heard|help|helped|if|let|made|make|may|might|must|of|or|saw|see|shall|should|than|that|till|to|until|watch|will|with|would|have) )(?:my|our) (?:aunt|boss|brother|cousin|dad|father|friend|grandfather|grandmother|husband|mother|mum|sister|son|teacher|uncle|wife) (?:always |never |often )?(?:buy|come|do|get|give|go|have|know|like|live|love|make|say|speak|tell|think|want|work)',
  '(?:he|she|it) don[\'’]t', '(?:he|she) have(?! to)', 'teached|bringed|catched|buyed|goed|runned|eated|drinked|thinked|sended|keeped|feeled|telled|speaked|writed|costed|hurted|putted|cutted|choosed|selled|breaked|drived|maked|taked|finded|falled|winned|swimmed|stealed|understanded|becomed',
  'many (?:my|his|her|our|their|of people|of students)|(?:all|most|many|some) of (?:people|students|children)|the most of', '(?:say|says|think|thinks|know|knows|said|thought|hope|believe), that (?:i|he|she|it|we|they|the|my)', 'the \\d+ (?:of )?(?:january|february|march|april|may|june|july|august|september|october|november|december)',
  '(?:is|was|were|are) (?:happened|died|require|call|happen|became|came)', '(?:an|many|some|much) (?:advices?|homeworks?|informations?|news is)|an (?:advice|information)|a (?:homework|news|advise|good weather|information|money)', 'i(?: a|[\'’])m (?:live|work|study|go|think|want|need)',
  '(?:go|went|came|come|coming|going|returned|arrived) to (?:here|there|home)', '(?<!(?:be|is|are) )for (?:buy|explain|find|get|go|improve|learn|make|read|see|speak|write|take|become|know|have)', 'before to|for to|without to|instead to|instead of to', '(?:want|wants|wanted|need) that (?:i|he|she|you|we|they|my)',
  'didn[\'’]t must|must(?:n[\'’]t)? to(?! be)|must (?:waited|went|did|was)|will (?:born|can|must)|can(?:[\'’]t)? able|i will to', '(?:is|was|has|have|had|need|needs|want|bought|made) (?:beautiful|big|different|famous|good|little|nice|new|small) (?:apartment|car|city|chance|day|family|flat|friend|house|idea|job|opinion|place|problem|room|school|town|village|food in)',
  '(?:at|in|near|to) (?:airport|bank of river|cinema|same time|end of|forest|gym|restaurant|station|theatre|toilet|village)', 'because (?:is|was|are)|if (?:is|are)|although (?:is|was)|, is very', '(?:a|one|the) (?:city|town|house|girl|man|woman|person|boy|lady|place|dog) (?:very|so|more) \\p{L}+', 'more (?:bigger|better|easier|easy|cheap|clean|quiet|happy|small|big|early|old|fast|strong)',
  '(?:like|likes|love|loves|eat|eats|drink|drinks|play|plays|have|has|take|takes|arrives|do|go|goes) (?:always|also|never|often|usually) (?:a|an|the|to|my|good|one|on|at|in|with)', '(?:am|is|are|was) (?:very )?interesting (?:in|to|for) (?:this|the|your|learning|music)', 'in (?:late|internet|nowadays|my free time i|abroad|upstairs?)(?= ?[.,!])', 'very (?:fun|like|love|enjoy|want)',
  'people who (?:is|has|lives|likes|wants|works)|peoples|(?:everyone|everybody|nobody|someone) (?:are|have|want|know|think|like)', '(?:depend|depends) (?:of|from)|(?:listen|searched?) (?:him|her|it|them)|ask(?:ed)? to (?:my|him|her|me)|said (?:me|him|us)|(?:call|called) to (?:me|him|the|this)|(?:thank|thanks) (?:to|for) (?:the cleaning|your reading|reading)', 'how (?:it|he|she|this) (?:is called|looks like)|i have \\d+ years|he has \\d+ years|she has \\d+ years',
  '(?:am|is|are) (?:having|knowing|wanting|liking|understanding|needing|belonging) (?:a|an|the|to|that|very|it|many)', '(?:two|three|four|five|six) (?:kilo|euro|brother|sister|hour|minute|month|cat|dog|child|room)(?=[ ,.] ?(?:and|in|ago|of|for|to|i|he|we|she|,))', '(?<!\\b(?:and|can|could|did|do|does|if|let|may|might|must|of|or|should|to|will|would) )my (?:city|town|country|village|school|house|room|job|hobby|dream) (?:have|are|don[\'’]t)', 'i (?:was|am|felt|feel|became) (?:very |so |really |too )?(?:exciting|boring|interesting|surprising|confusing|disappointing|embarrassing|tiring)',
  '(?:many|several|more and more|a lot of|lots of) (?:beautiful |big |different |interesting |nice |old )?(?:animal|beach|bridge|building|car|country|foreigner|game|hotel|knowledge|language|opportunity|park|place|restaurant|shop|street|student|tourist|tree)(?= ?[.,]| (?:and|in|about|to|for|from|with|because)\\b)', 'people concern|people in here',
  '(?<!\\b(?:and|can|could|did|do|does|had|hear|heard|if|let|made|make|may|might|must|of|or|saw|see|should|than|to|watch|will|would|as) )(?:he|she|it) (?:look|make|take|feel|help|want|need|have|depend|mean|seem|cost) (?:a|the|like|me|us|very|that|to|my|many)', '(?:everyone|everybody) (?:speak|like|know|want|need|think|go|have)',
  'a lots of|in next (?:week|month|year)|at the (?:morning|evening|afternoon)|all the day|take care yourself|in (?:that|this) night|(?:am|is|are) (?:very )?(?:success|danger|health)',
  '(?:yesterday|last (?:week|weekend|month|year|summer|winter|night))(?: evening| morning)? (?:i|we|he|she|they) (?:have|has) \\p{L}+', 'an? \\p{L}+ very (?:beautiful|big|difficult|famous|funny|good|important|interesting|nice|old|small)', '(?:once|twice|times) in a (?:day|month|week|year)',
  '(?:am|is|are|was) (?:very )?(?:clever|communicative|difficult|famous|friendly|good|great|important|interesting|kind|nice|old|popular|responsible|small|strict|typical|young) (?:boy|book|city|country|doctor|film|girl|man|person|place|student|teacher|town|woman)(?= ?[.,]| (?:and|in|but|who|because)\\b)',
  '(?:bought|buy|got|has|have|need|want) (?:beautiful|big|good|new|nice|old|small) (?:bicycle|bike|brother|computer|dog|garden|game|laptop|phone|sister|teacher|team)(?=[ ,.])', '(?:are|is) (?:returned|arrived) (?:at|to|from|home)', '(?:works?|worked) like (?:a )?(?:teacher|waiter|waitress|translator|nurse)', 'because (?:do|does|did)n[\'’]t', 'the childs|others people|(?:he|she) (?:search|searches) (?:his|her|the)|yesterday also|since last \\p{L}+ years',
  'nobody (?:did|does|do|can)n?[\'’]t', 'this (?:things|people|days|books|words|problems|persons|countries|children)', 'until end|by hands|except of|despite of|from one side|so \\p{L}+, that (?:i|he|she|it|we|they)', 'i write (?:to )?you (?:because|to)', '(?<!(?:was|is|were|are|been|be|be|first) )(?:i|he|she) born', '(?:is|are) consisted',
  '(?:does|do)n[\'’]t \\p{L}+ since', '(?:am|is|are|was|were) (?:a )?(?:very )?(?:good|bad) (?:day|idea|weather|thing) for me', 'did(?:n[\'’]t| not) had', 'he always (?:say|tell|make|go|come|take|help|give)|she always (?:say|tell|make|go|come|take|help|give)', '(?:feel|feels|felt) (?:myself|himself|herself) (?:good|bad|very|happy|better)', '(?:says?|said|told) (?:that )?(?:he|she) (?:go|come|want|like|need)(?= )',
  '(?:in front of|on|use|uses|using) computer(?=[ ,.])', 'most (?:hard|big|old|easy|cheap)', 'more and more popular because|(?:bring|take|took|brought|forgot) (?:umbrella|passport|wallet|phone)(?=[ ,.])', 'look(?:ed|ing)? on the (?:boats|people|sea|picture)|listen(?:ed|ing)? (?:songs|podcasts|radio|english)', 'by (?:english|internet)',
  'the more \\p{L}+ \\p{L}+ of my', '(?:with|for|to|at|from) (?:we|they|he)(?= ?[.,])', '(?:all|for all) the (?:week|evenings|mornings)|near of|an? (?:boy|girl|man|woman) of (?:milan|rome|paris|madrid)', '(?:accident|company|factory|lessons|teacher|shop) of (?:car|cars|english|french|insurance|shoes|clothes|math|maths)',
  '(?:two|three|four|five) time (?:a|per|in)', 'a (?:problems|friends|books|things|animals|mistakes)', 'there is a water', '(?:my|the) (?:brother|car|father|heater|house|mother|problem|sister|teacher|thing) it is', 'sorry for (?:disturb|be|the my)', 'still friend(?=[ ,.])', 'even (?:he|she|they|we|i) (?:is|are|am|has|have|moves|lives|can|don)(?= ?\\p{L}*)(?!.*\\?)',
  'since (?:seven|eight|nine|twelve|fifteen|twenty|thirty) (?:days|months|years)', 'during (?:two|three|five|ten|many|several|one) (?:minutes?|hours?|days?|weeks?|months?|years?)', '(?:behind|near) of', 'my (?:father|mother|brother|sister|friend|grandfather|grandmother|teacher) (?:name|house|car|garden|job)', 'take in consideration|different with|in all over|reply me',
  '(?:everything|something|anything|nothing) what', 'hobbys|storys|citys|countrys|familys|partys|sandwichs|sheeps', 'another (?:cities|countries|families|friends|people|places|students|things)', '(?:speaks?|spoke) (?:english|french|german|spanish) (?:bad|good|perfect)', '(?:for|need|needs|take|takes|took) long time',
  'interested (?:on|of|about|for)|proud (?:from|about|on)|afraid (?:from|about)|angry on|responsible (?:of|from)|famous (?:of|with)|full with|good in (?:english|maths?|sports?)', 'forget (?:put|bring|buy|call|add|write)', 'a little bit (?:english|milk|salt|sugar|water)', 'it[\'’]s (?:depends|means|looks|costs|needs)',
  'know (?:how|what|when|where|why)(?: much| many| long)? (?:does|did) (?:the|it|he|she|they|my)', 'to don[\'’]t', 'on last (?:\\p{L}+day|week|weekend|month|summer|year)', '(?:i|he|she|we|they) (?:was|were) (?:wake|go|come|get|see|take|eat|buy|play|study|visit)', 'look(?:ed|ing)? (?:me|him|her|us|them)(?= ?[.,])',
  '(?:came|come|go|going|moved|travelled|went) in (?:america|england|france|germany|italy|london|paris|spain|turkey)', 'am (?:only )?(?:\\d\\d|\\p{L}+teen|ten|eleven|twelve|twenty) years(?= ?[.,]| and)', 'sorry for my (?:bad )?english', 'forward to (?:hear|meet|receive|see|visit)', 'my \\p{L}+ (?:always|never|often) (?:add|bring|call|cook|eat|help|play|read|sing|take|teach|use|watch|write)',
  'some (?:question|friend|problem|mistake|book)(?= ?[.,])',
)
/**
 * A pronoun left small in the middle of a sentence, as in "when i go" or "and i'm here". It has to
 * be run on the text as written, for in small letters each correct "I" would look the same. After
 * a full stop it is not counted, since a small letter must come before it, with at most a comma
 * and a space between.
 */
const SMALL = /(?<=\p{Ll},? )i(?= \p{Ll}|['’]m )/gu

/** Tells of each place of a paragraph whether it stands between quotation marks. */
export function speeches(text: string): (at: number) => boolean {
  // One double mark anywhere in the paragraph settles that speech is set in double marks, and
  // single ones are then ignored. Otherwise the curly single marks count, save where a letter or
  // digit shows them to be part of a word: the one in "don’t" is followed by a t and drops out.
  // The straight single mark is not looked at, so a paragraph with no other marks has no speech.
  const edges = [...text.matchAll(/["“”]/.test(text) ? /["“”]/g : /(?<![\p{L}\p{N}])‘|’(?![\p{L}\p{N}])/gu)]
  const closing = edges.map(({ index, 0: sign }, no) => sign !== '’' || !/\p{L}/u.test(text[index - 1] ?? '') || !closedLater(text, edges.slice(no + 1)))
  // The marks are worked out once for the paragraph, while each question walks them again from the
  // start. Nothing is remembered between questions, so places may be asked in any order.
  return at => {
    let open = false
    for (const [no, { index, 0: sign }] of edges.entries()) {
      // The marks come in the order of the text, so the rest lie further on. A mark does not count
      // for its own place: an opening one is itself outside the speech, and a closing one still
      // inside.
      if (index >= at) break
      // A straight mark looks the same at both ends and so flips the state, while a curly one sets
      // it outright. After a missing curly end mark the next “ therefore puts things right again,
      // but one missing straight mark turns round the remainder of the paragraph. A speech left
      // open runs to the paragraph's end.
      if (closing[no]) open = sign === '"' ? !open : sign === '“' || sign === '‘'
    }
    return open
  }
}

/** Whether a speech ends further on: then "goin’" and "the boys’ boots" end none. */
function closedLater(text: string, edges: RegExpExecArray[]): boolean {
  // Looks for the first later mark that leaves no doubt: an opening one, or a ’ that does not
  // follow a letter. Other apostrophes behind letters are as doubtful as the one in question and
  // are skipped. Some mark has come before each of these, so there is a character at `index - 1`.
  const next = edges.find(({ index, 0: sign }) => sign === '‘' || !/\p{L}/u.test(text[index - 1]))
  return next?.[0] === '’'
}

/** Whether a paragraph shows by itself that it speaks a dialect: by a sign, or by much of its grammar in one place. */
export function inDialect(text: string): boolean {
  // `SIGNS` and `GRAMMAR` are written in small letters and would miss "Ain't" at the head of a
  // sentence.
  const small = text.toLowerCase()
  // One sign is enough. Grammar needs four different findings, compared by their wording: "he
  // come" five times over counts once, while "we was", "he come", "off of" and "knowed" together
  // suffice. Quotation marks play no part here, unlike in `tracesOf`.
  return small.search(SIGNS) >= 0 || new Set([...small.matchAll(GRAMMAR)].map(([found]) => found)).size > 3
}

/** What a paragraph has of a dialect, between quotation marks (`said`) and outside them. */
export interface Traces { length: number; signs: number; grammar: string[]; bare: number; slips: number; foreign: number; said: { signs: number; grammar: number } }

/**
 * Reduces a paragraph to counts that `dialectOf` can add up over a chapter without seeing the text
 * again. The grammar outside speech is kept as words rather than a number, because there the
 * different forms in the whole chapter are counted, and the same form may come up in several
 * paragraphs.
 */
export function tracesOf(text: string): Traces {
  const spoken = speeches(text)
  const lower = text.toLowerCase()
  const found = (form: RegExp): [said: string[], told: string[]] => {
    // `matchAll` works on a copy of the pattern, so these shared constants carry no position over
    // from one paragraph to the next. `SMALL` is told apart by identity and gets the text with its
    // capitals.
    const all = [...(form === SMALL ? text : lower).matchAll(form)]
    // A match belongs to the side on which it begins, so each lands in exactly one of the two
    // lists.
    const words = (said: boolean) => all.filter(({ index }) => spoken(index) === said).map(([found]) => found)
    return [words(true), words(false)]
  }
  // The names on the left must keep the order of the patterns on the right. In each pair the
  // findings in speech come first and those outside it second.
  const [signs, grammar, bare, slips, small, foreign] = [SIGNS, GRAMMAR, BARE, SLIPS, SMALL, FOREIGN].map(found)
  // Slips and foreign turns are taken from outside speech alone, so a character's broken English
  // does not make the narrator a learner. The patterns overlap on purpose or not, and a bare "he
  // go" outside speech adds to `bare` and to `slips` alike. In speech, bare verbs are counted in
  // with the grammar. The length is that of the whole paragraph, speech included.
  return { length: text.length, signs: signs[1].length, grammar: grammar[1], bare: bare[1].length, slips: slips[1].length + small[1].length, foreign: foreign[1].length, said: { signs: signs[0].length, grammar: grammar[0].length + bare[0].length } }
}

/** Less text than this may be full of mistakes and no dialect. */
const PAGE = 1500

/** Who speaks a dialect in a chapter of these paragraphs; null where nobody does. */
export function dialectOf(paragraphs: readonly Traces[]): Dialect | null {
  // Adds up one figure over the chapter; without paragraphs it is 0.
  const sum = (count: (traces: Traces) => number) => paragraphs.reduce((all, traces) => all + count(traces), 0)
  // These three counts are the narrator's own, yet they are measured against a length that
  // includes what people say. A chapter full of talk thus needs more of them for the same density.
  const [length, signs, grammar, bare] = [sum(({ length }) => length), sum(({ signs }) => signs), sum(({ grammar }) => grammar.length), sum(({ bare }) => bare)]
  // So many characters hold one trace at least. The fewer signs there are, the more of its grammar there must be.
  const every = (characters: number, traces: number) => traces * characters > length
  // Three ways to a narrator in dialect. Two signs, with one trace to fewer than 700 characters: 2
  // signs and 3 of grammar carry a chapter of up to 3499. One sign, with five traces in all and
  // one to fewer than 400. Or no sign, on more than a page, with grammar that dense and six
  // different forms: 2000 characters need 6 findings, as 5 times 400 does not exceed 2000.
  const told = signs > 1 && every(700, signs + grammar)
    || signs > 0 && signs + grammar + bare > 4 && every(400, signs + grammar + bare)
    || length > PAGE && every(400, grammar) && new Set(paragraphs.flatMap(({ grammar }) => grammar)).size > 5
  // Settled before slips are weighed, since a narrator's "he go" counts as a slip too and could
  // otherwise make him a learner.
  if (told) return 'told'
  // Who tells it without such mistakes has people make them on purpose.
  const [said, heard] = [sum(({ said }) => said.signs), sum(({ said }) => said.grammar)]
  const learnt = sum(({ slips, foreign }) => slips + foreign)
  // Slips must outnumber the dialect grammar, so a tie is no learner, and there must be one to
  // fewer than 1500 characters. Four carry 5000 characters if there are at most three of grammar,
  // and in a chapter shorter than a page a single one does.
  if (learnt > grammar && every(PAGE, learnt)) return 'learner'
  // The condition spans all three cases. Three signs in speech do for anything under 60,000
  // characters. Grammar in speech needs three findings on more than a page, and a narrator nearly
  // free of it: in 12,000 characters he may have 3 traces, not 4. Last, a chapter beyond 4500
  // characters with few slips gets `said` without any trace of dialect: in 8000 characters 2 slips
  // pass, and 3 do not. So `said` means that people may speak so, not that they were found to.
  return said > 2 && every(20_000, said) || length > PAGE && heard > 2 && every(5000, heard) && !every(4000, grammar + bare)
    || length > 3 * PAGE && !every(4000, sum(({ slips }) => slips)) ? 'said' : null
}

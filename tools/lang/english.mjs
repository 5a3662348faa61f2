// The readings of English, in the tags of the Penn treebank (NN NNS NNP, VB VBP VBZ VBD VBN VBG, JJ JJR JJS, RB …):
// the words that can be counted by hand, all others out of WordNet, inflected by rule and by its lists of exceptions.
import { lexicon } from './lexicon.mjs'

/**
 * Splits at any run of blanks, line ends included, so the lists below may run over several lines.
 */
const words = text => text.trim().split(/\s+/)

/**
 * A word may stand under several tags and gets a reading for each: "that" is DT, WDT, IN and RB.
 * Being listed here also keeps a word from taking on verb, noun or adjective readings out of
 * WordNet, save for the exceptions that english() names.
 */
const CLOSED = {
  DT: 'a an the this that these those some any no every each either neither another all both half such',
  PDT: 'all both half such quite many',
  PRP: "i me you he him she her it we us they them myself yourself himself herself itself ourselves yourselves themselves oneself mine yours his hers ours theirs thee thou ye 's",
  PRP$: 'my your his her its our their thy whose',
  WP: 'who whom what whoever whomever whatever', WDT: 'which that what whichever whatever', WP$: 'whose', WRB: 'how when where why whenever wherever however whence whereby wherein whereupon',
  EX: 'there', TO: 'to', CC: 'and or but nor yet plus either neither both & versus vs minus',
  IN: `about above across after against along alongside although amid amidst among amongst around as astride at atop because before behind below beneath beside besides between beyond by concerning considering despite down during except for from if in inside into lest like minus near notwithstanding of off on once onto opposite out outside over past per
    regarding round since so than that though throughout till toward towards under underneath unless unlike until unto up upon via whereas whether while whilst with within without worth albeit aboard`,
  MD: "can could may might must shall should will would ought 'll 'd ca wo sha dare need cannot",
  RP: 'about across along apart around aside away back by down forth in off on out over round through together under up',
  RB: `n't not never ever always often seldom rarely sometimes usually now then here there today tonight tomorrow yesterday soon already still yet just only even also too very quite rather almost nearly again once twice perhaps maybe away back home forward forwards backward backwards ahead apart aside together alone instead else elsewhere everywhere somewhere anywhere nowhere however therefore thus hence moreover otherwise
    meanwhile anyway afterwards afterward beforehand upstairs downstairs indoors outdoors abroad well far fast hard late early long straight right left up down off on in out over as so that this no much more most less least better best worse worst further farther ago enough indeed`,
  RBR: 'more less better worse further farther earlier later sooner longer harder faster closer higher lower deeper louder quicker slower nearer', RBS: 'most least best worst furthest farthest',
  JJ: 'other own same such many much few several last next only very more most less least enough certain former latter', JJR: 'more fewer less better worse further farther elder lesser', JJS: 'most fewest least best worst eldest furthest',
  CD: `zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen seventeen eighteen nineteen twenty thirty forty fifty sixty seventy eighty ninety hundred thousand million billion dozen ii iii iv`,
  UH: 'oh ah yes no yeah hey hello hi wow ouch oops alas hmm huh uh um please okay ok well goodbye bye hurrah eh ha aha',
  NN: 'something anything nothing everything someone anyone everyone somebody anybody nobody everybody none one', POS: "' 's",
}
/** The forms of "be", "have" and "do" with their clitics, as form:tag. */
const AUXILIARY = {
  be: "be:VB am:VBP are:VBP is:VBZ was:VBD were:VBD been:VBN being:VBG 'm:VBP 're:VBP 's:VBZ ai:VBP ai:VBZ", have: "have:VB have:VBP has:VBZ had:VBD had:VBN having:VBG 've:VBP 's:VBZ 'd:VBD", do: 'do:VB do:VBP does:VBZ did:VBD done:VBN doing:VBG',
}

/** Verbs whose past and participle follow no rule; one form stands for both. */
const IRREGULAR = new Map(`
arise arose arisen; awake awoke awoken; bear bore borne|born; beat beat beaten; become became become; begin began begun; bend bent; bet bet; bid bid|bade bid|bidden; bind bound; bite bit bitten; bleed bled; blow blew blown; break broke broken; breed bred; bring brought; build built
burn burnt|burned; burst burst; buy bought; cast cast; catch caught; choose chose chosen; cling clung; come came come; cost cost; creep crept; cut cut; deal dealt; dig dug; do did done; draw drew drawn; dream dreamt|dreamed; drink drank drunk; drive drove driven; dwell dwelt|dwelled; eat ate eaten
fall fell fallen; feed fed; feel felt; fight fought; find found; flee fled; fling flung; fly flew flown; forbid forbade|forbad forbidden; forget forgot forgotten; forgive forgave forgiven; forsake forsook forsaken; freeze froze frozen; get got got|gotten; give gave given; go went gone
grind ground; grow grew grown; hang hung|hanged; hear heard; hide hid hidden; hit hit; hold held; hurt hurt; keep kept; kneel knelt|kneeled; knit knit|knitted; know knew known; lay laid; lead led; lean leaned|leant; leap leapt|leaped; learn learned|learnt; leave left; lend lent; let let
lie lay|lied lain|lied; light lit|lighted; lose lost; make made; mean meant; meet met; mow mowed mown|mowed; pay paid; prove proved proven|proved; put put; quit quit; read read; rend rent; rid rid; ride rode ridden; ring rang rung; rise rose risen; run ran run; saw sawed sawn|sawed; say said; see saw seen
seek sought; sell sold; send sent; set set; sew sewed sewn|sewed; shake shook shaken; shear sheared shorn|sheared; shed shed; shine shone|shined; shoot shot; show showed shown|showed; shrink shrank|shrunk shrunk; shut shut; sing sang sung; sink sank|sunk sunk; sit sat; slay slew slain; sleep slept
slide slid; sling slung; slit slit; smell smelled|smelt; sow sowed sown|sowed; speak spoke spoken; speed sped|speeded; spell spelled|spelt; spend spent; spill spilled|spilt; spin spun; spit spat|spit; split split; spoil spoiled|spoilt; spread spread; spring sprang|sprung sprung; stand stood; steal stole stolen
stick stuck; sting stung; stink stank|stunk stunk; stride strode stridden; strike struck struck|stricken; string strung; strive strove|strived striven|strived; swear swore sworn; sweep swept; swell swelled swollen|swelled; swim swam swum; swing swung; take took taken; teach taught; tear tore torn
tell told; think thought; throw threw thrown; thrust thrust; tread trod trodden|trod; wake woke|waked woken|waked; wear wore worn; weave wove|weaved woven|weaved; weep wept; wet wet|wetted; win won; wind wound; wring wrung; write wrote written`.trim().split(/[;\n]/).map(row => {
  // A bar parts forms of equal standing: "bear bore borne|born" gives [[bore], [borne, born]].
  // With two words in the row the past is the participle too, so "bend bent" gives [[bent],
  // [bent]].
  const [verb, past, done = past] = row.trim().split(' ')
  return [verb, [past.split('|'), done.split('|')]]
}))
/**
 * Each row is the lemma, its comparative and its superlative. "far" has two rows because it has
 * two sets of forms, which is why this is a list and not a map by lemma.
 */
const COMPARED = 'good better best/well better best/bad worse worst/ill worse worst/far farther farthest/far further furthest/little less least/many more most/much more most/old elder eldest'.split('/').map(row => row.split(' '))
/**
 * Matched against the whole of what stands before an irregular verb, so that "under" + "stand" is
 * taken apart but "b" + "lend" is not.
 */
const PREFIX = /^(?:un|over|under|out|re|mis|fore|with|be|up|inter|for|pre|off|a|broad|fore|hand|proof|sight)$/

const hisses = word => /(s|x|z|ch|sh)$/.test(word)
/**
 * "box" gives "boxes", "potato" "potatoes", "city" "cities"; with a vowel before the last letter
 * "radio" and "day" only take an "s".
 */
const withS = word => hisses(word) || /[^aeiou]o$/.test(word) ? `${word}es` : /[^aeiou]y$/.test(word) ? `${word.slice(0, -1)}ies` : `${word}s`
/** The word with an ending that begins with "e": "tried", "nicer". */
const withE = (word, end) => word.endsWith('e') ? word + end.slice(1) : /[^aeiou]y$/.test(word) ? `${word.slice(0, -1)}i${end}` : word + end
/**
 * Doubles by spelling alone and knows nothing of stress: "stop" gives "stopp", but "open" gives
 * "openn" as well. Callers therefore offer the plain and the doubled form side by side and let the
 * spelling choose. The second pattern is for "quit", where the "u" would pass for a vowel before
 * the vowel.
 */
const doubled = word => /[^aeiou][aeiou][bdgklmnprtvz]$/.test(word) || /qu[aeiou]t$/.test(word) ? word + word.at(-1) : word

/** The forms a rule gives, as far as the spelling knows them; the plain one where it knows none. */
function ruled(known, ...forms) {
  const there = forms.filter(known)
  // The plain form must come first among the arguments, as it is the one kept when the spelling
  // knows none. The set is needed because a word that does not double yields the same form twice.
  return there.length ? [...new Set(there)] : forms.slice(0, 1)
}

/** Every word of a class with the forms that follow no rule. */
function exceptions(text) {
  // Turns the list round: a line holds the form and then its lemmas, as in "geese goose", while
  // the map leads from "goose" to ["geese"]. An empty line has no lemmas and adds nothing.
  const all = new Map()
  for (const line of text.split('\n')) {
    const [form, ...lemmas] = line.trim().split(' ')
    for (const lemma of lemmas) all.set(lemma, [...all.get(lemma) ?? [], form])
  }
  return all
}

/** Single words as WordNet writes them, with their capitals. */
const listed = data => new Set([...data.matchAll(/^\d{8} \d\d [a-z] ([0-9a-f]{2}) (.*?) \d{3} /gm)].flatMap(([, , row]) => row.split(' ').filter((_, at) => at % 2 === 0))
  .map(word => word.replace(/\(\w+\)$/, '')).filter(word => /^\p{L}[\p{L}'-]*$/u.test(word)))

/** All readings of English out of the spelling's words and WordNet's lists. */
export function english({ stems, forms }, net) {
  const all = lexicon('+')
  // Asks for the exact form, capitals included.
  const known = form => forms.has(form)
  // Each of these words is its own lemma, "me" as much as "I". The table is in small letters, so
  // the pronoun "i" gets its capital here.
  for (const [tag, list] of Object.entries(CLOSED)) for (const word of words(list)) all.add(word === 'i' && tag === 'PRP' ? 'I' : word, word === 'i' ? 'I' : word, tag)
  // The last argument is true for the clitics and for "ai", the forms that do not stand as words
  // by themselves. "'s" comes in under both "be" and "have".
  for (const [lemma, list] of Object.entries(AUXILIARY)) for (const pair of words(list)) all.add(pair.split(':')[0], lemma, pair.split(':')[1], pair.startsWith("'") || pair.startsWith('ai:'))
  for (const [lemma, more, most] of COMPARED) { all.add(more, lemma, 'JJR'); all.add(most, lemma, 'JJS') }
  for (const [lemma, many] of [['person', 'people'], ['police', 'police'], ['cattle', 'cattle'], ['people', 'people']]) all.add(many, lemma, 'NNS')
  all.add('people', 'people', 'NN'); all.add('person', 'person', 'NN')
  // Taken at this point on purpose: after the tables above, so that it holds their words, and
  // before the letters and WordNet, whose words must not bar each other in the loops below.
  const closed = new Set(all.all())
  for (const letter of 'abcdefghijklmnopqrstuvwxyz') {
    // Small "a" stays an article and, one line on, capital "I" stays a pronoun; "A" and "i" do
    // become nouns like the other letters.
    if (letter !== 'a') all.add(letter, letter, 'NN')
    if (letter !== 'i') all.add(letter.toUpperCase(), letter.toUpperCase(), 'NN')
  }

  const verbs = exceptions(net.verb.exceptions)
  // Sorted, so that the order in which readings are added does not hang on the order of WordNet's
  // file.
  for (const lemma of [...listed(net.verb.data)].sort()) {
    // The auxiliaries have all their forms from the table and are passed over outright. Another
    // word of the tables becomes a verb only if it is irregular or named here: "like" does, while
    // "can" stays a modal.
    if (lemma in AUXILIARY || closed.has(lemma) && !IRREGULAR.has(lemma) && !/^(need|dare|last|own|like|near|round|up|down|second|better|best|back|further|right|even|still|long|well|okay|out|off|light)$/.test(lemma)) continue
    verb(all, lemma, verbs.get(lemma) ?? [], known)
  }

  const nouns = exceptions(net.noun.exceptions)
  for (const lemma of [...listed(net.noun.data)].sort()) {
    // The second test drops short names that differ from a word of the tables only by capitals,
    // such as "US" beside "us"; "Will" with its four letters passes. Single letters were added
    // above.
    if (closed.has(lemma) || closed.has(lemma.toLowerCase()) && lemma.length < 4 || lemma.length < 2) continue
    noun(all, lemma, nouns.get(lemma) ?? [], known)
  }

  const adjectives = exceptions(net.adj.exceptions)
  for (const lemma of [...listed(net.adj.data)].sort()) {
    if (closed.has(lemma) && !/^(well|far|fast|hard|late|early|long|straight|right|left|back|early|own|certain|former|only|like|past|inside|outside|near|opposite|alone|still|forward|just|even|then)$/.test(lemma)) continue
    if (lemma.length < 2) continue
    all.add(lemma, lemma, 'JJ')
    compare(all, lemma, adjectives.get(lemma) ?? [], known)
  }
  // Adverbs are not held against the closed words, so a word of the tables can gain RB here.
  for (const lemma of listed(net.adv.data)) all.add(lemma, lemma, 'RB')

  // What only the spelling knows: read by its ending and by what else it makes of the same stem.
  for (const [word, flags] of [...stems].sort(([a], [b]) => a < b ? -1 : 1)) {
    // Whatever the tables or WordNet have read already is left as it is; the guesses below are for
    // the remainder.
    if (all.has(word)) continue
    if (word[0] !== word[0].toLowerCase()) { all.add(word, word, 'NNP'); continue }
    // The first test that fits decides. An ending in "ly" goes before the flags; D or G then makes
    // a verb, and with S a noun besides. The adjective endings count only without S and M. Of the
    // rest, a word in "s" without flags is taken for a plural, anything else for a noun.
    if (/ly$/.test(word)) all.add(word, word, 'RB')
    else if (/[DG]/.test(flags)) { verb(all, word, [], known); if (flags.includes('S')) noun(all, word, [], known) }
    else if (/(ous|ful|less|able|ible|ish|ic|ical|al|ive|y|ed|ing|ary|ent|ant)$/.test(word) && !/[SM]/.test(flags)) { all.add(word, word, 'JJ'); compare(all, word, [], known) }
    else if (!/s$/.test(word) || flags) noun(all, word, [], known)
    else all.add(word, word.replace(/(?<=[^s])s$/, ''), 'NNS')
  }
  // Sorting matters: a form comes before the same form with "s" behind it, so stray() finds the
  // singular already read when it asks for it.
  for (const form of [...forms].sort()) if (!all.has(form)) stray(all, form)
  return all
}

/** A form that a prefix or an ending of the spelling makes of a known word. */
function stray(all, form) {
  // Without such a beginning the match is null, and `front` stays undefined.
  const [, front] = form.match(/^(un|re|in|dis|de|con|pro)/) ?? []
  // Needs a rest that has readings, as "happily" in "unhappily". Where `all.front` returns nothing
  // truthy, the endings below are tried instead.
  if (front && all.has(form.slice(front.length)) && all.front(form, front, form.slice(front.length))) return
  // No reading for the whole form; "'s" has its own among the closed words.
  if (/'s$/.test(form)) return
  // Again the first fitting ending decides. For a plural such as "oddities" the first replacement
  // gives the lemma "oddity", and the second then finds no "s" to cut. A form that fits nowhere
  // remains without a reading.
  if (/ly$/.test(form)) all.add(form, form, 'RB')
  else if (/(ness|ion|ment|er|or|ity|ability|ing)$/.test(form)) all.add(form, form, 'NN')
  else if (/(ness|ion|ment|er|or|ing)s$|ies$/.test(form)) all.add(form, form.replace(/ies$/, 'y').replace(/s$/, ''), 'NNS')
  else if (/(able|ive|ed|th|ible)$/.test(form)) all.add(form, form, 'JJ')
  else if (/s$/.test(form) && all.has(form.slice(0, -1))) all.add(form, form.slice(0, -1), form[0] === form[0].toLowerCase() ? 'NNS' : 'NNPS')
}

/**
 * `odd` holds the plurals from the exception list, which are added without asking the spelling. A
 * plural made by rule must be known to it, unless the lemma itself is unknown and has no other
 * plural. Names go their own way: they ignore `odd` and get a plural in "s" only where the
 * spelling has it.
 */
function noun(all, lemma, odd, known) {
  if (lemma[0] !== lemma[0].toLowerCase()) {
    all.add(lemma, lemma, 'NNP')
    if (known(`${lemma}s`)) all.add(`${lemma}s`, lemma, 'NNPS')
    return
  }
  all.add(lemma, lemma, 'NN')
  // "piano" shows why both are offered: the rule makes "pianoes", and only the plain "pianos" is
  // known.
  const many = ruled(known, withS(lemma), `${lemma}s`)
  // "fireman" gives "firemen". The question to the spelling keeps "human" from becoming "humen".
  const others = [...odd, ...lemma.endsWith('man') && known(`${lemma.slice(0, -2)}en`) ? [`${lemma.slice(0, -2)}en`] : []]
  for (const form of others) all.add(form, lemma, 'NNS')
  // "informations" is nothing the spelling knows, and so no plural.
  for (const form of many) if (known(form) || !known(lemma) && !others.length) all.add(form, lemma, 'NNS')
}

/**
 * Adds all forms of one verb. `odd` are its forms from the exception list, participles in "ing"
 * mixed with past forms, so each part below picks out its own. The forms in "s" and those of
 * irregular verbs are added unasked; for the others the spelling has its say first.
 */
function verb(all, lemma, odd, known) {
  for (const tag of ['VB', 'VBP']) all.add(lemma, lemma, tag)
  all.add(withS(lemma), lemma, 'VBZ')
  const twice = doubled(lemma)
  // A silent "e" falls, as in "make" and "making", but stays behind "e", "o" and "y": "seeing",
  // "shoeing", "dyeing". Verbs in "ie" are handled on the next line, "lie" to "lying".
  const stem = /[^eoy]e$/.test(lemma) ? lemma.slice(0, -1) : lemma
  const doing = lemma.endsWith('ie') ? `${lemma.slice(0, -2)}ying` : `${stem}ing`
  const listedDoing = odd.filter(form => form.endsWith('ing'))
  // The listed forms stand alone only where the plain one is unknown: for "picnic" the rule's
  // "picnicing" gives way to a listed "picnicking". Otherwise all candidates go through the
  // spelling.
  for (const form of listedDoing.length && !known(doing) ? listedDoing : ruled(known, doing, `${twice}ing`, ...listedDoing)) all.add(form, lemma, 'VBG')

  // A compound follows its base verb only if the exception list bears it out: "understand" ends in
  // "stand", "under" is a prefix, and "understood" must be among `odd`.
  const base = IRREGULAR.has(lemma) ? lemma : [...IRREGULAR.keys()].find(verb => lemma.endsWith(verb) && PREFIX.test(lemma.slice(0, -verb.length)) && odd.includes(lemma.slice(0, -verb.length) + IRREGULAR.get(verb)[0][0]))
  if (base) {
    // "under" for "understand", and empty where the lemma is itself the irregular verb.
    const front = lemma.slice(0, -base.length || undefined).replace(lemma, '')
    // Index 0 holds the past forms, index 1 the participles. The return after it keeps the rule
    // for "ed" from adding to them.
    IRREGULAR.get(base).forEach((forms, at) => { for (const form of forms) all.add(front + form, lemma, at ? 'VBN' : 'VBD') })
    return
  }
  const past = odd.filter(form => !/ing$|s$/.test(form))
  const done = withE(lemma, 'ed')
  // The same choice as for "ing". Past and participle are alike here, so each form gets both tags:
  // "stopped" is VBD and VBN.
  for (const form of past.length && !known(done) ? past : ruled(known, done, `${twice}ed`, ...past)) for (const tag of ['VBD', 'VBN']) all.add(form, lemma, tag)
}

function compare(all, lemma, odd, known) {
  const twice = doubled(lemma)
  for (const [end, tag] of [['er', 'JJR'], ['est', 'JJS']]) {
    // Even listed forms must be known to the spelling, and there is no fallback to a plain one:
    // "big" yields "bigger" because "biger" is unknown, and an adjective with no known form gets
    // none.
    const forms = [...odd.filter(form => form.endsWith(end)), withE(lemma, end), withE(twice, end)].filter(known)
    // A teller is not what is more tell: only what has both is compared.
    if (known(withE(lemma, 'est')) || known(withE(twice, 'est')) || odd.length) for (const form of new Set(forms)) all.add(form, lemma, tag)
  }
}

/*
 * Rules for the typical slips of learners: missing or needless articles, word order, tenses that
 * do not fit together, and a long table of wrong expressions. A rule is asked about one place in
 * the line, leaves through a row of guards where the wording could be right, and otherwise marks a
 * stretch with one or more replacements. The guards carry most of the knowledge, so taking one out
 * brings back false alarms on good English. Tags, word sets and neighbouring words are the
 * evidence, and inflected replacements come from the line. BOLD lists the rules with their ids.
 */
import { sound } from './articles'
import { AUXILIARY, SUBJECTS } from './clause'
import { COUNTABLE, ROLES } from './countable'
import { FIRST } from './line'
import { mark, type Rule } from './marks'
import { table } from './rows'
import { SOMEONE } from './usual'
import { PHRASES, SOLE, WIDE } from './wide'
import { ends, has, is, isDeterminer, isEdge, isFiniteVerb, isNoun, isPlainVerb, isVerb, may, set, skip, tagged, type Word } from './words'

// Rules for a chapter whose author still learns English. They know what such an author gets wrong again and again, and would
// speak too often of what others mean.

const text = (words: Word[], from: number, to: number) => words.slice(from, to + 1).map(({ text }) => text).join(' ')
const I = ({ low, text }: Word) => low === 'i' ? 'I' : text
const lower = ({ text, low }: Word) => text === low

/**
 * Tags of words that already fill the place of an article, among them the possessive ending, as in
 * “Tom's car”, and numbers, as in “two”.
 */
const DETERMINED = set('DT PRP$ POS CD WP$ WDT PDT')
/**
 * Words in front of a noun that make a missing article likely to be right, as in “next week” or
 * “no car”. They are looked for in the whole stretch before the noun, adjectives included.
 */
const LED = set(`
  other such next last own more less most much little many enough further no any some few several various all both half what
  which whose that high free full great total human public daily 's dear wide upon`)
/** "I bought car", "the colour of sea", "in small village" */
const alone: Rule = ({ words }, at) => {
  const noun = words[at]
  if (noun.tag !== 'NN' || !lower(noun) || !noun.space) return
  // A noun found in neither list is never reported, so both lists bound what this rule can say.
  if (!is(noun, WIDE) && !is(noun, COUNTABLE)) return
  if (may(noun, 'NNS')) return
  if (may(noun, 'VBG') && !is(noun, WIDE)) return
  const after = words[at + 1]
  // Before another noun this one is part of a compound, and the article is judged when the rule
  // comes to the last noun. The walk to the left then takes the first noun in again.
  if (isNoun(after) || after.tag === 'POS' || after.low === '-' || after.tag === 'CD') return
  if (after.low === '/') return
  if (after.tag === 'JJ' && !is(after, 'next last') && isNoun(words[at + 2])) return
  let from = at
  // Steps back over at most four adjectives or nouns to where an article would stand. “Very” and
  // its like count only before an adjective, and a participle that belongs to “have” ends the
  // walk. For “in small village” it stops at “small”, with “in” as the edge.
  while (from > at - 4 && lower(words[from - 1]) && words[from - 1].space && (tagged(words[from - 1], 'JJ JJS JJR NN VBN') && !isVerbal(words[from - 1]) || is(words[from - 1], 'very really quite so') && words[from].tag === 'JJ')) from--
  const [edge, before, first] = [words[from - 1], words[from - 2], words[from]]
  if (tagged(edge, DETERMINED) || is(edge, 'my your his her its our their')) return
  if (has(words.slice(from - 1, at), LED) || first.low === 'so') return
  // "from house to house", "day and night", "hand in hand"
  if (noun.low === words[at + 2].low || noun.low === words[at - 2].low || edge.low === 'or') return
  if (first.low === 'good' && is(noun, 'morning night evening afternoon')) return
  // “In primary school” needs no article, but a verb in front, as in “visited old school”, still
  // lets the rule go on.
  if (noun.low === 'school' && first.low !== 'school' && !isVerb(edge)) return
  // Behind “and” the noun may share an article with the one before, as in “the house and garden”.
  // A verb like “is” behind it speaks for a new clause instead.
  if (edge.low === 'and' && !is(after, 'is was has can will could')) return
  if (from === at && is(after, 'and or') && isNoun(words[at + 2])) return
  if (is(noun, 'series winter summer spring autumn half') && from === at) return
  if (noun.low === 'paper') return
  if (noun.low === 'piano' && /^play/.test(edge.low)) return
  if (noun.low === 'place' && /^t[ao]/.test(edge.low)) return
  // Fixed phrases are looked up by the word before the noun. Like “by car”, they hold for the bare
  // noun alone; with an adjective between, the rule goes on.
  if (from === at && PHRASES[edge.low]?.has(noun.low) || is(edge, 'by as per like than a an every each -') && from === at) return
  // In “the growing city” the walk stops at “growing”, so the article is found one word further
  // back.
  if (edge.tag === 'VBG' && isDeterminer(before)) return
  // First of three signs that an article is due: a preposition in front. “To” must not lead a
  // verb, and “of” is taken apart further, because “a cup of tea” or “a kind of house” is right
  // while “the colour of sea” is not.
  const preposition = tagged(edge, 'IN TO RP') && !is(edge, 'to that if because when of')
    || edge.low === 'to' && (from < at || !may(noun, 'VB'))
    || edge.low === 'of'
      && (is(noun, COUNTABLE) || is(noun, 'moon sun earth sea sky city world year week month'))
      && !(from === at
        && is(noun, 'film book house door letter job chance person town recommendation story disease school university church hospital'))
      && !is(before, 'kind sort type piece lot lots cup bottle glass form pair bit slice kinds types sorts full number instead matter out hundreds thousands amount choice change lack sense use loss class box pieces way pack bag plenty course')
    || edge.low === 'of'
      && is(before, 'middle color colour end beginning front centre center top bottom bank side edge rest problem name price member owner outside inside history half most all help because out')
  // Looks past one adverb or “not” to the verb, so “he is not teacher” is judged by “is”.
  const edged = is(edge, "not n't also always only just never") ? before : edge
  const verb = isVerb(edged) && !tagged(edged, 'VBG VBN')
    || is(edge, 'making having buying writing taking using reading being wearing driving finding without')
  // The third sign is a noun that opens a clause and has its finite verb directly behind it. A
  // comma on the left with another behind the verb is taken for an insertion and does not count.
  const opening = (is(edge, 'EDGE because if when that but so ,')
    || edge.low === 'and' && is(after, 'is was has can will could') && !isNoun(before))
    && isFiniteVerb(after)
    && !(edge.low === ',' && words[at + 2].low === ',')
  if (!preposition && !verb && !opening) return
  // With these nouns the bare form behind a verb is usual, as in “have dinner” or “do sport”. An
  // adjective ends the exception, since “had big dinner” does lack its article.
  if (from === at
    && verb
    && !is(noun, COUNTABLE)
    && is(noun, 'dinner help work school home time place part college university change experience war body life language pain damage noise light sport stress progress traffic training fire fun voice sound fish chicken breakfast business practice contact exercise cake pizza salad soup football care notice attention advantage control speed weather glass taste smell paper stone success interest shape influence sense')) return
  if (opening
    && from === at
    && is(noun, 'life time work school university dinner society technology culture pollution education language man war mother father sister brother uncle aunt grandmother grandfather experience fashion pain success sport traffic stress change')) return
  const said = text(words, from, at)
  const [a, the] = [`${sound(first) ?? 'a'} ${said}`, `the ${said}`]
  return mark(from, at, (after.low === 'of' && !is(noun, ROLES) || edge.low === 'of') || first.tag === 'JJS' || is(first, 'same first second third only whole main best') ? the : is(noun, SOLE) && from === at || opening && from === at ? [the, a] : [a, the], 'Here an article is missing.')
}
/**
 * Participles that mostly belong to “have” and not to the noun: in “has bought car” the walk must
 * not take “bought” for an adjective. Others, like “used” in “used car”, may still be part of the
 * phrase.
 */
const isVerbal = (word: Word) => word.tag === 'VBN'
  && is(word, 'been had got made done gone bought found visited seen taken eaten lost written read won played worked lived spent left become')

/**
 * Words that make the first clause hang on the second. Found before the first verb, as in “When he
 * came, he ate”, they show that the comma is right.
 */
const THEN = set(`
  if when because although though while since after before until where as whenever unless once whether however both either`)
/** "He is tall, he has blue eyes." */
const spliced: Rule = ({ words }, at) => {
  const comma = words[at]
  if (comma.low !== ',') return
  const start = FIRST
  const left = words.slice(start, at)
  const who = words[at + 1]
  // The second subject is one word or a determiner with its noun, which moves the place of the
  // verb by one; an adverb like “also” moves it by one more. With “he has” the verb is at at + 2,
  // with “the coffee also has” at at + 4.
  const place = isDeterminer(who) && isNoun(words[at + 2]) ? at + 3 : at + 2
  const verb = words[is(words[place], 'also always never often really still just only even usually') ? place + 1 : place]
  const subject = is(who, SUBJECTS) || is(who, 'it there you') || place === at + 3 && !is(who, 'every each no')
  if (!subject || !isFiniteVerb(verb)) return
  // A clause must be over: it has its own subject and verb, and nothing that hangs on the next one.
  const led = left.findIndex(isFiniteVerb)
  // The index is -1 without a finite verb and 0 where the verb comes first, as in a command;
  // neither leaves a full clause on the left. “He is tall” just passes, with its verb at 1 and
  // three words.
  if (led < 1 || left.length < 3) return
  if (left.some((word, no) => no > led && is(word, 'if when although because since while') && is(left[no - 1], 'that and but think believe know'))) return
  // An earlier comma behind the first verb means a list or an insertion, and quotation marks,
  // colons and the like mean that the two parts are joined in some other way.
  if (left.some((word, no) => is(word, THEN) && no < led || word.low === ',' && no > led || is(word, '" “ ” : ; ?'))) return
  if (has(left, '"')) return
  if (!left.slice(0, led).some(word => word.tag === 'PRP' || isNoun(word) || is(word, 'there this that'))) return
  // “He said, she was ill” has what was said behind the comma and is no pair of equal sentences.
  if (is(left[led], 'say says said think thinks thought know knows guess hope believe means') && left.length === led + 1) return
  // "The last time I saw him, he was ill."
  if (has(left.slice(0, 4), 'time moment day year night') && !is(left[led], 'is was') && left[0].tag !== 'PRP') return
  // "I don't want this, I want that."
  if (left.some(({ low }) => low === who.low) && has(left, "n't not")) return
  // The same subject with the same verb on both sides is a deliberate repetition, as in “he was
  // tired, he was ill”.
  if (left[led].low === verb.low && left[led - 1].low === who.low) return
  // The verb is found again by identity, as its place may have moved past an adverb. If the
  // sentence ends right behind it, the clause is too short to be reported.
  if (ends(words[words.indexOf(verb) + 1])) return
  // "It was, he used to say, a pity."
  if (is(verb, 'say said think thought know knew mean guess promise believe suppose tell mind used am could do can')
    && has(words.slice(at + 2, at + 9), ',')) return
  if (is(verb, 'do promise guess mean suppose') || led === left.length - 1) return
  // Later “and” with the same subject makes the comma part of a row: “he ate, he drank wine and he
  // slept”.
  if (words.slice(at + 2).some(({ low }, no, all) => low === 'and' && all[no + 1]?.low === who.low)) return
  // "It is small, the coffee is good, and we like it."
  if (has(words, '?') || words.some(({ low }, no) => no > at && low === ',' && is(words[no + 1], 'and or'))) return
  // Only the comma is marked, and both ways to join the clauses are offered, the semicolon first.
  return mark(at, at, [';', ', and'], 'Two sentences are not parted by a comma alone.')
}

/**
 * Adverbs whose place before or behind the verb is checked. Not all of them are treated alike: the
 * guards below ask for more proof with words like “still” or “again”, which can rightly follow a
 * verb.
 */
const OFTEN = set(`
  always never often usually sometimes also rarely still already only almost again immediately quickly suddenly really`)
/** "He takes always the bus", "I buy usually old books", "I like also to draw" */
const early: Rule = ({ words }, at) => {
  const [who, verb, often, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // Short forms of “be” and “have” are left out, since “he's always late” has the adverb in the
  // right place.
  if (!is(often, OFTEN) || /^(?:['’]|s$|m$)/.test(verb.low)) return
  if (!tagged(verb, 'VB VBZ VBP VBD') || is(verb, AUXILIARY) || !lower(verb)) return
  // “He smokes often” is fine at the end of a sentence, while “always” is still reported there.
  if (ends(next) && often.low !== 'always') return
  if (!is(who, SUBJECTS) && !isNoun(who) && !is(who, "it you who and to ca n't can will")) return
  if (is(often, 'only almost again still already really') && !tagged(next, 'DT PRP$ CD')) return
  if (is(often, 'only almost')) return
  if (often.low === 'again' && tagged(next, 'DT IN')) return
  if (often.low !== 'always' && is(next, 'and but because when if that')) return
  if (is(often, 'sometimes also') && next.low === ',') return
  // Swaps the two words: “takes always” becomes “always takes”. The adverb is written small
  // because it no longer depends on how it was typed.
  return mark(at, at + 1, `${often.low} ${verb.text}`, `“${often.text}” stands in front of the verb.`)
}
/** "He always is late", "People here rarely are ill" */
const late: Rule = ({ words }, at) => {
  const [who, often, be, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(often, 'always never often usually sometimes rarely also')) return
  // At the end of a sentence the order is right, as in “late, as he always is”. The opposite rule
  // above leaves auxiliaries alone, so the two do not ask for contrary things.
  if (!is(be, 'am is are was were can will must should') || ends(next)) return
  if (!is(who, SUBJECTS) && !isNoun(who) && who.low !== 'it') return
  return mark(at, at + 1, `${be.text} ${often.low}`, `“${often.text}” stands behind “${be.text}”.`)
}

/**
 * Persons close to the teller, for whom the form with the apostrophe is the natural one. “The roof
 * of my house” must stay possible, so things are not listed.
 */
const PEOPLE = set(`
  mother father brother sister uncle aunt grandmother grandfather grandma grandpa parents grandparents wife husband son
  daughter friend friends cousin cousins boss teacher neighbour neighbor neighbours neighbors girlfriend boyfriend family boy
  girl man woman children`)
/** "the house of my uncle" */
const owned: Rule = ({ words }, at) => {
  const [the, noun, of, mine] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (the.low !== 'the' || !isNoun(noun) || of.low !== 'of' || mine.tag !== 'PRP$') return
  // Allows one adjective before the person: in “the house of my old uncle” the end is at at + 5,
  // without “old” at at + 4.
  const end = tagged(words[at + 4], 'JJ JJS') ? at + 5 : at + 4
  if (!is(words[end], PEOPLE) || words[at - 1].low === 'to' || isNoun(words[end + 1])) return
  // In “the house of my uncle's friend” the person named here is not yet the owner.
  if (words[end + 1].tag === 'POS') return
  if (is(noun, 'voice rest help death end support most side influence name middle love opinion permission')) return
  const person = text(words, at + 3, end)
  // Marks from “the” to the person, because the owner takes the place of the article: “the house
  // of my uncle” becomes “my uncle's house”. A name for several that ends in “s” gets the
  // apostrophe alone, as in “my parents' house”.
  return mark(at, end, `${person}${/s$/.test(person) ? "'" : "'s"} ${noun.text}`, 'Whose something is stands in front of it.')
}

/** "I don't understand what did she say", "you see how was our town" */
const inner: Rule = (line, at) => {
  const { words } = line
  const [before, wh] = [words[at - 1], words[at]]
  // "how much does it cost"
  const be = wh.low === 'how' && is(words[at + 1], 'much many long old often far big') ? at + 2 : at + 1
  const verb = words[be]
  // At the start of a sentence the question is a real one and its order is right, so some word
  // must stand before the question word.
  if (!is(wh, 'what where when why how who which') || isEdge(before) || ends(before)) return
  if (before.low === 'and') return
  // A question mark usually means a direct question. “Can you tell me what is it?” keeps its inner
  // question all the same, which is why some polite openings are let through.
  if (has(words, '?') && !is(words[FIRST], 'can could do would will')) return
  if (!is(verb, 'do does did is are was were can could will should must has have')) return
  if (!tagged(before, 'VB* PRP NN IN RB') || is(before, "is was be 's just only that")) return
  const who = words[be + 1]
  // The noun is one place further on where an adjective stands between, as in “where is the old
  // house”.
  const noun = words[be + 3].tag === 'NN' && words[be + 2].tag !== 'NN' ? be + 3 : be + 2
  // Finds the last word of the subject: a pronoun, a determiner with its noun and perhaps a second
  // noun, or a bare plural. Zero stands for a subject that could not be made out, and the rule
  // gives up.
  const to = who.tag === 'PRP'
    ? be + 1
    : isDeterminer(who) && isNoun(words[noun]) ? isNoun(words[noun + 1]) ? noun + 1 : noun : who.tag === 'NNS' ? be + 1 : 0
  if (!to) return
  const subject = words.slice(be + 1, to + 1).map(I).join(' ')
  const says = 'A question inside a sentence keeps the order of a statement.'
  const next = words[to + 1]
  // “Do” has no place in a statement, so it goes and hands its tense to the verb: “what did she
  // say” becomes “what she said”, “does” gives the form with “s”, and “do” the plain one. The mark
  // therefore reaches one word past the subject.
  if (is(verb, 'do does did')) {
    if (!may(next, 'VB')) return next.low === 'so' ? mark(be, to, `${subject} ${verb.text}`, says) : null
    return mark(be, to + 1, `${subject} ${verb.low === 'do' ? next.low : line.form(next, verb.low === 'does' ? 'VBZ' : 'VBD')}`, says)
  }
  // With a noun behind it, “who is the boss” can be right as it stands, since the question word
  // may be the subject itself. Only “what” at the very end of a sentence is still reported.
  if (is(wh, 'what who which') && who.tag !== 'PRP' && (!ends(next) || wh.low !== 'what')) return
  // Other verbs just move behind the subject: “how was our town” becomes “how our town was”.
  return mark(be, to, `${subject} ${verb.text}`, says)
}

/**
 * Present forms and what becomes of them in reported speech. “Wo” and “ca” are the first halves of
 * “won't” and “can't”, which reach the rules as two words.
 */
const REPORTED: Record<string, string> = { is: 'was', are: 'were', am: 'was', will: 'would', can: 'could', has: 'had', have: 'had', do: 'did', does: 'did', wo: 'would', ca: 'could' }
/** "Everyone said you are crazy", "I understood that his wife is a teacher" */
const backward: Rule = ({ words }, at) => {
  const said = words[at]
  if (!is(said, 'said told thought knew understood heard noticed realised realized saw felt believed hoped learned learnt found asked explained promised answered')) return
  if (said.tag !== 'VBD') return
  let place = at + 1
  if (is(words[place], 'me us him her them')) place++
  if (is(words[place], 'that if')) place++
  // Behind the verb of saying, a listener and then “that” or “if” may stand. What follows is the
  // subject, at most four words long: in “understood that his wife is” it covers “his wife” and
  // leads to “is”.
  const first = place
  const pronoun = is(words[place], 'i he she we they you someone somebody nobody everybody everyone')
  while (place < first + 4 && tagged(words[place], 'DT PRP PRP$ NN NNS JJ NNP EX')) place++
  const verb = words[place]
  // Asks for the table's own keys, so that a word which is also the name of an inherited property
  // of objects cannot match.
  if (place === first || !Object.hasOwn(REPORTED, verb.low) || !lower(verb)) return
  // What is said of life or of people in general may stay in the present, unless “that” ties it to
  // the report.
  if (is(words[place - 1], 'life people it') && words[first - 1].low !== 'that') return
  if (words[place - 1].low === 'that') return
  // A subject with a mere article may state what still holds, as in “he said the earth is round”.
  // It is reported only with “will” or “can”.
  if (!pronoun && !is(verb, 'will can wo ca') && words[first].tag !== 'PRP$' && !isNoun(words[first])) return
  if (/^ha/.test(verb.low) && words[place + 1].low === 'to') return
  if (words[first + 1].low === 'goal') return
  // Both halves are marked and written as one word: “wo” and “n't” become “wouldn't”.
  if (is(verb, 'wo ca')) return mark(place, place + 1, `${REPORTED[verb.low]}n't`, 'What was said in the past stands in the past as well.')
  return mark(place, place, REPORTED[verb.low], 'What was said in the past stands in the past as well.')
}

/** "We arrived at ten and rent a car." */
const onward: Rule = (line, at) => {
  const { words } = line
  const [and, verb] = [words[at], words[at + 1]]
  if (and.low !== 'and' || !tagged(verb, 'VB VBP VBZ') || !lower(verb)) return
  // “Put” is its own past form, and “walk” or “cook” may be a noun behind “and”. Such words are
  // passed over unless they are listed here as likely verbs.
  if (may(verb, 'VBD NN JJ') && !is(verb, 'rent play cook start talk look walk visit drink sleep travel watch wash')) return
  if (is(verb, AUXILIARY)) return
  if (!tagged(words[at + 2], 'DT PRP PRP$ IN RB NN NNS TO JJ RP CD "')) return
  // Looks back for the verb that “and” continues. A modal or “to” ends the search as well, because
  // “wanted to stop and rent a car” rightly has two plain forms.
  let place = at - 1
  while (words[place].low && !tagged(words[place], 'VB* MD TO') && !is(words[place], '; : "')) place--
  const past = words[place]
  // Behind verbs such as “did”, “made”, “let” or “helped” a plain form is right: “she helped him
  // wash and cook”.
  if (past.tag !== 'VBD' || is(past, 'did had was were made let helped saw used')) return
  const form = line.form(verb, 'VBD')
  return form === verb.low ? null : mark(at + 1, at + 1, form, 'What happened at a time that is over stands in the simple past.')
}

/** "Live alone is expensive", "because look at a screen is bad" */
const gerund: Rule = (line, at) => {
  const { words } = line
  const [before, verb] = [words[at - 1], words[at]]
  if (!is(before, 'EDGE because but that think')) return
  if (!is(verb, 'live look eat learn drink travel walk study read play work sleep cook speak use drive smoke swim spend buy watch write meet grow choose do have get go ride help listen visit teach know')) return
  // Words like “work” or “sleep” can be nouns and then be a subject as they stand. They need
  // something behind them that a verb would take, as in “study at night is hard”.
  if (may(verb, 'NN') && !tagged(words[at + 1], 'DT PRP$ IN RB NNP NNS')) return
  // Passes over what belongs to the verb, no further than at + 10, to reach the verb of the whole
  // sentence. In “Live alone is expensive” it skips “alone” and finds “is”. If nothing was
  // skipped, the words say too little and the rule stops.
  const place = skip(words, at + 1, 'DT PRP$ IN NN NNS NNP JJ RB TO CC', at + 10)
  const be = words[place]
  if (place === at + 1 || !is(be, 'is was makes helps can gives has')) return
  if (!tagged(words[place + 1], 'JJ RB DT PRP PRP$ VB IN')) return
  // In “do what is right” the “is” belongs to the inner clause and “do” is a command.
  if (is(words[place - 1], 'what who which that there it this')) return
  return mark(at, at, line.form(verb, 'VBG'), 'What someone does is a subject only with “ing”.')
}

const LIKING = set(`
  like likes liked love loves loved adore adores hate hates prefer prefers enjoy enjoys drink drinks eat eats study studies`)
/**
 * Nouns that mean a whole kind when they stand without an article. The rule reports no other noun.
 */
const GENERAL = set(`
  life nature music health sleep happiness money education society sport sports football tennis internet freedom love
  friendship technology pollution traffic fish meat coffee tea milk wine beer bread rice pasta chocolate paella fruit cheese
  animals horses cars dogs cats children books films movies languages computers games phones vegetables mathematics maths
  english history art science politics shopping couscous pizza sushi summer winter spring autumn`)
/** "I like the horses", "we drink the tea with mint" */
const general: Rule = ({ words }, at) => {
  const [verb, the, noun, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (the.low !== 'the' || !is(noun, GENERAL)) return
  if (isNoun(next) && next.tag !== 'NNP') return
  if (is(next, 'of that which who in from we i he she they you on')) return
  // As a subject the noun needs the start of a clause before it and a verb of general statement
  // behind it; the list of nouns is narrower here, since “the tea is cold” speaks of one certain
  // tea.
  const subject = (is(verb, 'EDGE that because and but think so'))
    && is(next, 'is are can has have makes make gives helps becomes should')
    && is(noun, 'life nature music health sleep happiness money education society sport sports freedom love friendship technology pollution animals children books computers')
  if (!subject && !(is(verb, LIKING) && isVerb(verb)) && !(verb.low === 'about' && ends(next))) return
  return mark(at, at + 1, noun.text, 'What is meant in general stands without an article.')
}

/** "They right", "the bus always full", "my family here" */
const beless: Rule = ({ words }, at) => {
  const [before, who] = [words[at - 1], words[at]]
  const pronoun = is(who, 'he she it they we')
  const noun = isNoun(who) && isDeterminer(before)
  // The word before the whole subject, which lies one further back where an article comes first:
  // for “the bus always full” the rule stands at “bus” and looks before “the”. It must open a
  // clause, or the noun could be the object of an earlier verb.
  const clause = words[noun ? at - 2 : at - 1]
  if (!pronoun && !noun || !is(clause, 'EDGE because but maybe , when') && !(pronoun && is(clause, 'and so'))) return
  const place = is(words[at + 1], 'always never often very so not really also') ? at + 2 : at + 1
  const what = words[place]
  // Behind an adverb like “always” an adjective is taken as it is. Without one it must have no
  // reading as a verb or noun, because “they open” and “they clean” are complete.
  if (!(what.tag === 'JJ' && (place > at + 1 && words[at + 1].low !== 'not' || !may(what, 'VB VBP VBD VBZ NN'))
    || place === at + 1 && is(what, 'here there'))) return
  if (!ends(words[place + 1]) && !is(words[place + 1], 'and because but in for to')) return
  // A verb within the next words may be the one that belongs to the subject, unless the clause is
  // already closed behind the adjective.
  if (words.slice(place).some((word, no) => no < 8 && tagged(word, 'VBZ VBD')) && !is(words[place + 1], '. ,')) return
  const be = is(who, 'they we') || who.tag === 'NNS' ? 'are' : 'is'
  // Only the subject is marked and gets its verb behind it: “bus” becomes “bus is”. “They”, “we”
  // and plural nouns take “are”.
  return mark(at, at, `${who.text} ${be}`, `Here “${be}” is missing.`)
}

/** "We have visited a museum and have eaten there": told in the perfect, as other languages do. */
const told: Rule = (line, at) => {
  const { words } = line
  const [who, have, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(have, 'have has') || verb.tag !== 'VBN') return
  // The subject may be missing behind “and”, as in “we visited a museum and have eaten there”, but
  // then an earlier simple past must show that a story is being told.
  if (!is(who, SUBJECTS) && !isNoun(who) && !(who.low === 'and' && words.slice(0, at).some(({ tag }) => tag === 'VBD'))) return
  if (!is(verb, 'visited eaten seen played swum gone bought drunk slept met danced watched taken driven cooked sent found lost broken started decided become left forgotten won died taught rented cried climbed talked walked laughed learned learnt tried helped invited called opened paid worked made waited arrived stayed said told given spent asked come')) return
  // Words such as “already”, “since” or “today” tie the deed to the present, where the perfect is
  // right.
  const plain = words.slice(at).every(word => !is(word, 'ever never already yet since for always times now recently today just so still years'))
  if (!plain || is(words[at - 2], 'that which who i if')) return
  if (!tagged(next, 'DT IN PRP PRP$ RB TO NN NNS CD JJ')) return
  // With “we” the wording alone is enough. Other subjects need a sign of past time in the line,
  // such as a simple past or “yesterday”.
  if (who.low !== 'we' && !words.some(word => word.tag === 'VBD' || is(word, 'yesterday then evening morning afternoon'))) return
  const form = line.form(verb, 'VBD', 'VBN')
  // “Have visited” becomes “visited”: both words are marked, as the simple past needs no “have”.
  // Without a known past form there is no finding.
  return form ? mark(at, at + 1, form, 'What happened at a time that is over stands in the simple past.') : null
}

/**
 * Words are written here as the line splits them, so “doesn't” is “does n't” and “can't” is “ca
 * n't”; a row with the joined spelling would not fit. Replacements follow the order of the first
 * list that varies: “depend|depends|depended from|of” has three answers, one for each form of the
 * verb, whether “from” or “of” follows. Lists that belong together must be changed together.
 */
const bold = table('The expression is “%”.', `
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
  look|looked|looking|looks [on] the|my|his|her|it|him|me|them > at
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
  BE|very|more|so|not [convenience|patience|silence|intelligence|difference|violence|absence] .|for|to|and|from|,|because|than > convenient|patient|silent|intelligent|different|violent|absent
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
/**
 * “Is” may open a question without a fault, so a question mark in the line silences these rows. In
 * a statement “because is cold” lacks its subject and gets “it is”.
 */
const statements = stated(table('The expression is “%”.', `
  START [is|was] JJ|RB|very|so|not|too|raining > it is|it was
  because|when|if|although|where|while [is|was] JJ|RB|CD|DT|raining|PRP$|very|so|not|too > it is|it was
  , [what] is|was|makes|made|means|helps|helped|also|can|did|surprised > which
`))
/**
 * Words that make “much” right, because they deny, compare or leave something open. They are
 * looked for in the whole line, not just before “much”.
 */
const denied = set("n't not never without hardly if nobody nothing no than whether too")
const amounts = table('“Much” stands in questions and denials.', `
  !so|too|very|how|as|that|this|pretty|not|n't [much] sugar|money|time|food|water|snow|rain|work|fun|stress|homework|traffic|salt|oil|meat|noise > a lot of
`)
/**
 * Asks about the word itself first and searches the line only then. “He has much money” gets “a
 * lot of”, whereas “nobody has much money” is left alone because of “nobody”, and a question
 * because of its mark.
 */
const affirmed: Rule = (line, at) => line.words[at].low !== 'much' || line.words.some(({ low }) => denied.has(low))
  ? null
  : stated(amounts)(line, at)

const UNITS = set('hour hours minute minutes day days week weeks month months year years')
/** "We swim one hour", "I was like them before two years" */
const spans: Rule = ({ words }, at) => {
  const [before, count, unit, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // “Before two years” is turned round to “two years ago”. What follows must close the phrase,
  // because “before two years had passed” is right.
  if (count.low === 'before'
    && unit.tag === 'CD'
    && is(next, UNITS)
    && (ends(words[at + 3]) || is(words[at + 3], 'and i we when'))) return mark(at, at + 2, `${unit.text} ${next.text} ago`, 'How long something is past is told with “ago”.')
  // From here on the number itself is at the place asked about, and the question is how long
  // something lasted.
  if (count.tag !== 'CD' || !is(unit, UNITS)) return
  if (!ends(next) && !is(next, 'and because every in on with at')) return
  // The word before must be one that can last, or a person or place behind such a verb. “It took
  // one hour” needs no “for” and is not reached, as “took” is not listed.
  if (!is(before, 'swim swam walk walked run ran study studied train trained play played home there talk talked cook cooked read stay stayed live lived him her them')) return
  return mark(at, at + 1, `for ${count.text} ${unit.text}`, 'How long something lasts is told with “for”.')
}

/** "At weekends we are playing basketball." */
const habitual: Rule = (line, at) => {
  const { words } = line
  const [who, be, verb] = [words[at - 1], words[at], words[at + 1]]
  if (!is(be, 'am is are') || verb.tag !== 'VBG' || verb.low === 'being') return
  // “Is going to play” tells of the future and not of a habit.
  if (verb.low === 'going' && words[at + 2].low === 'to' && words[at + 3].tag === 'VB') return
  if (!is(who, SUBJECTS) && !isNoun(who)) return
  // Some word in the line must say that the thing happens again and again. “Every” does so only
  // before a word of time, and not with “learning”, which may well be in progress.
  if (!words.some((word, no) => is(word, 'usually sometimes often everyday') || word.low === 'every' && !/^learn/.test(verb.low) && is(words[no + 1], 'day morning evening week weekend year summer night time') || is(word, 'weekends mondays tuesdays wednesdays thursdays fridays saturdays sundays'))) return
  // “He is always losing his keys” is a usual way to complain, so “always” stops the rule.
  if (has(words, 'always')) return
  // “Is playing” becomes “plays”, while “am” and “are” lead to the plain form, so “we are playing”
  // becomes “we play”.
  return mark(at, at + 1, line.form(verb, is(be, 'is') ? 'VBZ' : 'VB'), 'What happens again and again stands in the simple present.')
}

/** "My sister always help me", "if he stop", "everyone have" */
const third: Rule = (line, at) => {
  const { words } = line
  const verb = words[at]
  if (!tagged(verb, 'VB VBP NN') || !lower(verb) || !may(verb, 'VB VBP') || is(verb, 'be am are were')) return
  // Steps over one adverb to the subject: in “my sister always help me” it is two places before
  // the verb, otherwise one.
  const place = is(words[at - 1], 'always never often usually sometimes also still really only') ? at - 2 : at - 1
  const [who, before] = [words[place], words[place - 1]]
  const one = is(who, 'he she it everyone everybody nobody someone somebody')
    || (is(who, SOMEONE) && who.tag === 'NN' || who.low === 'family' && !is(verb, 'do have')) && isDeterminer(before)
  const clause = words[place - 2]
  if (!one) return
  // The subject must be shown to belong to this verb. “Everyone” is proof enough, a pronoun is if
  // the verb has no past of the same form, like “put”, and other subjects need the start of a
  // clause before them.
  if (!(/^every/.test(who.low)
    || is(who, 'he she it') && !may(verb, 'VBD') && !is(before, 'that lest than as like')
    || is(clause, 'EDGE if when because and but , so after before while where " then although'))) return
  // A word tagged as a noun counts only if it is a likely verb, or “my sister phone” would be
  // taken for a sentence.
  if (verb.tag === 'NN'
    && !is(verb, 'help love like work play look walk cook talk drink smile need want sleep watch start finish worry call visit travel study order hope care speak teach know say tell')) return
  if (words.slice(Math.max(0, place - 8), place).some(word => word.tag === 'MD' || is(word, 'to let lets make makes making made do does did see seeing seen saw hear heard help watch watched got'))) return
  const form = line.form(verb, 'VBZ')
  if (form === verb.low) return
  // With “n't” behind it both words are marked and written as one, so “he do n't” offers “doesn't”
  // and “didn't”. The present form comes first.
  const not = words[at + 1].low === "n't"
  return mark(at, not ? at + 1 : at, [form, line.form(verb, 'VBD')].map(right => not ? `${right}n't` : right), 'The subject is one, and so must be the verb.')
}

const SHAPES = set(`
  small big beautiful nice old new good bad interesting important famous expensive different tall young red white black blue
  green quiet calm clean safe long short cold hot dark easy cheap comfortable pretty modern difficult strange typical
  traditional`)
/** "I had an accident small", "we live in a house big" */
const trailing: Rule = ({ words }, at) => {
  const [a, noun, adjective, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(a, 'a an') || noun.tag !== 'NN' || !is(adjective, SHAPES)) return
  // More words may belong to the adjective, and then its place is right: “a house big enough for
  // us”.
  if (!ends(next) && !tagged(next, 'IN CC VBZ VBD')) return
  // Measures rightly stand before an adjective, as in “a year old” or “a bit small”. The next line
  // does the same for verbs that change a thing: “paint a house red”.
  if (/^(?:paint|dye|colou?r|make|made|bit|little|lot|times?|year|foot|metre)/.test(noun.low)) return
  if (/^(?:paint|dye|make|made|making|find|found|keep|kept)/.test(words[at - 1].low)) return
  // The article is chosen anew for the word that now follows it: “an accident small” becomes “a
  // small accident”.
  return mark(at, at + 2, `${sound(adjective) ?? 'a'} ${adjective.text} ${noun.text}`, 'What something is like stands in front of the noun.')
}

const WANTING = set(`
  want wants wanted decide decided try tried hope need needs needed plan planned like likes wish prefer prefers forgot forget
  learned agreed refused started began starts love loves`)
/** "She wanted jump into the well." */
const unto: Rule = ({ words }, at) => {
  const [before, want, verb, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (!is(want, WANTING)) return
  // “Like” may be tagged as a preposition, so that tag is let through as well.
  if (!isVerb(want) && want.tag !== 'IN') return
  if (!tagged(verb, 'VB VBP NN') && verb.low !== 'live') return
  if (!may(verb, 'VB') || !lower(verb)) return
  // Something that can precede a verb must stand before the first one, or “need” and “hope” may be
  // nouns.
  if (!is(before, SUBJECTS) && !isNoun(before) && !is(before, "you would 'd n't not really also always to and who people")) return
  // The second word may be the noun that is wanted, as in “he wanted help”. It counts as a verb if
  // an object or a word of direction follows: “wanted jump into the well” passes because of
  // “into”.
  if (may(verb, 'NN')
    && !tagged(next, 'DT PRP PRP$ TO NNP')
    && !is(next, 'in at into on there here with together abroad again more for')) return
  if (may(verb, 'NN') && /^(?:like|love|need|prefer|start|began)/.test(want.low) && next.tag === 'IN') return
  // “Need” can be used like a modal, and “need be” or “need do” is then right.
  if (is(verb, 'be do have') && want.low === 'need') return
  if (is(verb, 'help work food fish milk time water money love music peace rest fun change sleep dance exercise school tea coffee book')
    && !tagged(next, 'DT PRP$ PRP')) return
  // The first verb stays and the second gets its “to”. A similar rule in infinitives.ts may hit
  // the same word; the caller keeps the finding that came first and drops the one that overlaps
  // it.
  return mark(at + 1, at + 1, `to ${verb.low}`, `Behind “${want.text}” the verb stands with “to”.`)
}

/** "When I was a child, my parents often take me to the zoo." */
const childhood: Rule = (line, at) => {
  const { words } = line
  if (!isEdge(words[at - 1]) || !is(words[at], 'when while after before one last yesterday')) return
  const comma = words.findIndex(({ low }, no) => no > at && low === ',')
  if (comma < 0) return
  if (!is(words[at], 'one last yesterday') && !words.slice(at, comma).some(({ tag }) => tag === 'VBD')) return
  if (words[at].low === 'one' && words[at + 1].low !== 'day') return
  let place = comma + 1
  // Passes over the subject and an adverb behind the comma, at most four words: “my parents often”
  // leads to “take”.
  while (place < comma + 5 && tagged(words[place], 'DT PRP PRP$ NN NNS NNP JJ RB') && !(isNoun(words[place]) && may(words[place], 'VB') && words[place - 1].tag === 'PRP')) place++
  const verb = words[place]
  // If no word was passed there is no subject. A verb whose past looks the same, like “put”, is no
  // mistake.
  if (place === comma + 1 || !tagged(verb, 'VB VBP VBZ') || may(verb, 'VBD') || !lower(verb)) return
  if (/^['’]/.test(verb.low)) return
  if (is(verb, 'have has') && words[place + 1].tag === 'VBN') return
  if (is(verb, 'think know believe remember guess hope feel understand')) return
  // “Be” has two past forms, so they are chosen by hand; the other verbs get theirs from the line,
  // and “take” becomes “took”.
  const form = verb.low === 'are' ? 'were' : is(verb, 'is am') ? 'was' : line.form(verb, 'VBD')
  return form === verb.low ? null : mark(place, place, form, 'What happened at a time that is over stands in the simple past.')
}

/** "We heard a noise that come from the well." */
const which: Rule = (line, at) => {
  const { words } = line
  const [noun, that, verb] = [words[at - 1], words[at], words[at + 1]]
  if (!is(that, 'that which who') || noun.tag !== 'NN' || !isPlainVerb(verb) || !lower(verb)) return
  if (may(verb, 'VBD') || is(noun, 'people family police be') || verb.low === 'be') return
  // Goes back over the noun and its adjectives to the article, which shows that one single thing
  // is meant.
  let from = at - 1
  while (tagged(words[from], 'JJ NN RB')) from--
  // Behind “of” or “in” the verb may belong to an earlier noun: in “the sons of the man who live
  // here” the sons live here.
  if (!is(words[from], 'a an the one my this every') || is(words[from - 1], 'of in')) return
  const one = verb.low === 'are' ? 'is' : verb.low === 'have' ? 'has' : verb.low === 'do' ? 'does' : line.form(verb, 'VBZ')
  // In a line that tells of the past the past form is offered first: for “we heard a noise that
  // come” it is “came”, then “comes”. With “are”, “have” and “do” only the singular is proposed.
  return one === verb.low
    ? null
    : mark(at + 1, at + 1, words.some(({ tag }) => tag === 'VBD') && !is(verb, 'are have do') ? [line.form(verb, 'VBD'), one] : one, 'The subject is one, and so must be the verb.')
}

/** "After we went home." as a sentence of its own */
const after: Rule = ({ words }, at) => {
  if (words[at].low !== 'after' || !isEdge(words[at - 1]) || !is(words[at + 1], SUBJECTS)) return
  // A comma or a second finite verb means that “after” leads a clause of a longer sentence, which
  // is right. Exactly one finite verb shows that nothing follows.
  if (has(words, ', ; : ?') || words.filter(isFiniteVerb).length !== 1) return
  return mark(at, at, 'after that,', '“After” alone leads a clause and no sentence.')
}

/** "When he will come, we will eat." */
const willing: Rule = (line, at) => {
  const { words } = line
  const [when, who, will, verb] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  // Only subjects that need a form with “s” are handled here. For “i”, “we”, “they” and “you” the
  // table above has a row that deals with “will” alone.
  if (will.low !== 'will' || !is(who, 'he she it everyone everybody')) return
  if (!is(when, 'if when after before until') || verb.tag !== 'VB') return
  if (is(words[at - 2], 'know wonder ask asked knows sure me')) return
  // Both verbs become one: “will come” turns into “comes”, with “is” and “has” given by hand.
  return mark(at + 1, at + 2, verb.low === 'be' ? 'is' : verb.low === 'have' ? 'has' : line.form(verb, 'VBZ'), `Behind “${when.text}” stands the present.`)
}

const PARTS = set(`
  accident company lesson lessons teacher teachers course courses factory shop exam match player driver ticket tickets trip
  club`)
/** "a company of insurance", "lessons of English" */
const compound: Rule = ({ words }, at) => {
  const [noun, of, what, next] = [words[at], words[at + 1], words[at + 2], words[at + 3]]
  if (!is(noun, PARTS) || of.low !== 'of' || !tagged(what, 'NN NNS NNP NNPS')) return
  if (isNoun(next) || next.tag === 'POS') return
  if (is(what, 'people children students life course men women friends')) return
  // A name behind “of” is mostly a place or a person and no kind of thing. Languages are tagged as
  // names too and are let through, for “lessons of English”.
  if (what.tag === 'NNP' && !is(what, 'english french german spanish italian russian chinese japanese portuguese')) return
  // The first part of a compound stands in the singular, so the last letter of a plural in “s” is
  // cut off: “shop of shoes” becomes “shoe shop”. The article before it is not marked.
  return mark(at, at + 2, `${what.tag === 'NNS' && what.low.endsWith('s') ? what.text.slice(0, -1) : what.text} ${noun.text}`, 'What kind of thing it is stands in front of it.')
}

/** "She cooks very well the paella", "I speak fluently English" */
const between: Rule = ({ words }, at) => {
  const [verb, first] = [words[at], words[at + 1]]
  if (!isVerb(verb) || is(verb, AUXILIARY)) return
  // Holds the place of the last adverb, two behind the verb for “very well” and one for a single
  // word. Zero means that none was found, which is tested after the next step.
  const to = first.low === 'very' && is(words[at + 2], 'well much')
    ? at + 2
    : is(first, 'well fluently perfectly quickly slowly carefully badly') ? at + 1 : 0
  // Passes over the object, and the result is the place behind it. If nothing was passed, no
  // object follows and the order is right.
  const end = skip(words, to + 1, 'DT PRP$ JJ NN NNS NNP NNPS', to + 5)
  if (!to || end === to + 1) return
  if (!isNoun(words[end - 1]) && !is(words[end - 1], 'english german french spanish italian russian')) return
  if (!ends(words[end]) && !tagged(words[end], 'IN CC')) return
  // Changes the places of the two parts: in “cooks very well the paella” the mark runs from “very”
  // to “paella” and the text becomes “the paella very well”.
  return mark(at + 1, end - 1, `${text(words, to + 1, end - 1)} ${text(words, at + 1, to)}`, 'What the verb is about stands directly behind it.')
}

/** "The machine doesn't work since last week." */
const lately: Rule = (line, at) => {
  const { words } = line
  const [does, not, verb] = [words[at], words[at + 1], words[at + 2]]
  if (!is(does, 'do does') || !is(not, "n't not") || verb.tag !== 'VB') return
  const since = words.findIndex(({ low }, no) => no > at && low === 'since')
  if (since < 0 || since > at + 7) return
  // “Since” also means “because”, as in “he doesn't work since he is ill”. A number or a word of
  // time must follow.
  if (!(words[since + 1].tag === 'CD' || is(words[since + 1], 'last yesterday monday friday many several then'))) return
  // The three words become two: “does n't work” is replaced by “hasn't worked”, and “do” leads to
  // “haven't”.
  return mark(at, at + 2, `${does.low === 'do' ? "haven't" : "hasn't"} ${line.form(verb, 'VBN')}`, 'What began in the past and goes on is told with “have”.')
}

/**
 * Verbs for single events, kept in their plain form. The rule brings “wakes” back to “wake” before
 * it looks here, so other forms need not be listed.
 */
const HAPPENING = set(`
  wake arrive go come take see call buy eat say tell ask give find get run feel sleep cry open leave bring sit stand drive
  walk look make meet return begin decide throw fall catch drink write send lose pay hear`)
/** "First I wake up late because my alarm was off", "when I arrive, he was there" */
const wavering: Rule = (line, at) => {
  const { words } = line
  const [before, who, verb] = [words[at - 2], words[at - 1], words[at]]
  if (!isPlainVerb(verb) && !tagged(verb, 'VBZ')) return
  if (!is(who, SUBJECTS)) return
  if (!is(before, 'EDGE when and but so because then first , after suddenly')) return
  const plain = line.form(verb, 'VB')
  if (!HAPPENING.has(plain) || may(verb, 'VBD')) return
  // A single one of these words in the line is enough to stop: habits, modals, the perfect and
  // direct speech can all stand beside a past form.
  if (words.some(word => word.tag === 'MD' || is(word, `always usually every often sometimes never now today if whenever since how what still " “ have has 've`))) return
  if (!words.some((word, no) => word.tag === 'VBD' && Math.abs(no - at) > 2 && !is(word, 'thought used') && (is(words[no - 1], SUBJECTS) || isNoun(words[no - 1]) || words[no - 1].low === 'it'))) return
  if (plain === 'come' && words[at + 1].low === 'from') return
  return mark(at, at, plain === 'wake' ? 'woke' : line.form(verb, 'VBD'), 'What happened at a time that is over stands in the simple past.')
}

/** "A policeman, that talked about bees", "so nervous, that I forgot it" */
const parted: Rule = ({ words }, at) => {
  const [before, comma, that, next] = [words[at - 1], words[at], words[at + 1], words[at + 2]]
  if (comma.low !== ',' || that.low !== 'that') return
  // Two cases share the rule: “so nervous, that”, where “that” tells the result, and a noun with a
  // clause that describes it.
  const so = words[at - 2].low === 'so' && tagged(before, 'JJ RB')
  if (!so && !(isNoun(before) && tagged(next, 'VBZ VBD') && !is(next, "'s is"))) return
  // The word before the comma is marked too, so that the comma can go without leaving a gap.
  // Behind a noun “which” with its comma is offered as well, because the clause may be a mere
  // addition.
  return mark(at - 1, at + 1, so ? `${before.text} that` : [`${before.text} that`, `${before.text}, which`], 'No comma stands in front of “that”.')
}

const THINGS = set(`
  name names house car garden room birthday job family brother sister mother father wife husband son daughter parents phone
  face voice hand hands eyes hair life opinion money clothes shoes bag dream village shop advice flat apartment bike birthday
  wedding`)
/** "my grandfather garden", "the trainer name" */
const possessed: Rule = ({ words }, at) => {
  const [who, thing] = [words[at], words[at + 1]]
  if (!is(who, SOMEONE) && !is(who, ROLES)) return
  if (who.tag !== 'NN' || !is(thing, THINGS) || !isNoun(thing) || !lower(who)) return
  // Looks past one adjective for the possessive or article: in “my old grandfather garden” it is
  // two words before the person.
  const mine = is(words[at - 1], 'best old little new older younger') ? words[at - 2] : words[at - 1]
  if (!is(mine, 'my your his her our their the')) return
  // “The dog house” and “the computer shop” are real compounds and need no apostrophe.
  if (mine.low === 'the' && is(who, 'dog cat horse baby computer')) return
  return mark(at, at, `${who.text}'s`, 'Whose something is, an apostrophe says.')
}

/**
 * The caller drops a finding that overlaps an earlier one, so among rules that hit the same words
 * the one that runs first wins; a new rule's place in the list can matter. The ids matter to
 * folk.ts as well: ENGLISH_ARTICLE, for one, is forgiven inside direct speech.
 */
export const BOLD: [string, Rule][] = [
  ['ENGLISH_EXPRESSIONS', bold], ['ENGLISH_EXPRESSIONS', statements], ['ENGLISH_MUCH', affirmed], ['ENGLISH_ORDER', early], ['ENGLISH_ORDER', late], ['ENGLISH_ORDER', inner], ['ENGLISH_POSSESSION', owned], ['ENGLISH_POSSESSION', possessed], ['ENGLISH_PAST', backward], ['ENGLISH_PAST', onward], ['ENGLISH_PAST', told], ['ENGLISH_GERUND', gerund], ['ENGLISH_SPANS', spans], ['ENGLISH_LASTING', lately], ['ENGLISH_PAST', wavering], ['ENGLISH_ORDER', trailing], ['ENGLISH_ORDER', compound], ['ENGLISH_ORDER', between], ['ENGLISH_INFINITIVE', unto], ['ENGLISH_PAST', childhood], ['ENGLISH_AGREEMENT', which], ['ENGLISH_AFTER', after], ['ENGLISH_IF', willing], ['ENGLISH_HABIT', habitual], ['ENGLISH_AGREEMENT', third],
  ['ENGLISH_THE', general], ['ENGLISH_BE', beless], ['ENGLISH_ARTICLE', alone], ['ENGLISH_COMMA_THAT', parted], ['ENGLISH_COMMA_SPLICE', spliced],
]

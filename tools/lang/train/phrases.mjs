// The phrases of a sentence, out of what hangs on what: each word gets "B-" or "I-" with the kind of its phrase, or "O".
//
//   NP    a noun with what stands before it, a name, a pronoun. A possessor is one of its own: [the man] ['s dog]
//   VP    a verb with its auxiliaries, its "to", and what stands between them; a form of "be" alone
//   PP    a preposition, without what it governs      SBAR  a conjunction that opens a clause
//   ADJP  an adjective behind a verb, with its adverbs ADVP  adverbs that stand free
//   PRT   the particle of a verb                      INTJ  an interjection

const NOUN = /^(NN|PRP$|WP$|WDT|EX|CD|DT|PDT|FW|\$|SYM|LS|ADD|GW|XX)/
const VERB = /^(VB|MD)/
const NOMINAL = /^(nsubj|obj|iobj|obl|nmod|appos|vocative|dislocated|expl)/
/** What belongs to a noun's phrase where it touches it. */
const BEFORE = /^(det|amod|nummod|compound$|flat|nmod:desc|goeswith|fixed)/

export function phrases(rows) {
  const roots = rows.map((_, at) => rootOf(rows, at))
  const kinds = rows.map((_, at) => kindOf(rows, roots[at]))
  const marks = []
  for (let at = 0; at < rows.length; at++) {
    const kind = kinds[at]
    const goesOn = at > 0 && kind !== 'O' && kinds[at - 1] === kind && roots[at] === roots[at - 1]
    marks.push(kind === 'O' ? 'O' : `${goesOn ? 'I' : 'B'}-${kind}`)
  }
  return marks
}

/** The word whose phrase a word belongs to. */
function rootOf(rows, at) {
  for (let steps = 0; steps < rows.length; steps++) {
    const next = above(rows, at)
    if (next < 0) return at
    at = next
  }
  return at
}

/** The word of the same phrase that a word hangs on, or -1. */
function above(rows, at) {
  const { tag, head, relation } = rows[at]
  const to = rows[head]
  if (!to) return -1
  if (tag === 'HYPH') return Math.abs(head - at) > 6 ? -1 : head
  if (relation === 'fixed' || relation === 'goeswith') return head
  // The possessive sign opens the phrase of what is possessed.
  if (tag === 'POS') return to.head > at ? to.head : -1
  if (/^(PRP|WP)\$$/.test(tag)) return head > at ? head : -1
  if (/^aux/.test(relation) || tag === 'TO' && relation === 'mark') return carrier(rows, at, head)
  if (relation === 'cop') return -1
  if (relation === 'advmod' || relation === 'advmod:emph') {
    if (VERB.test(to.tag) || hasVerb(rows, head)) {
      const verb = between(rows, at, head)
      if (verb >= 0) return verb
    }
    // "very old", "almost all", "more than ten"
    return head > at && /^(JJ|RB|CD|DT|PDT)/.test(to.tag) && !hasVerb(rows, head, at) && touches(rows, at, head) ? head : -1
  }
  if (/^det|^nummod/.test(relation) || BEFORE.test(relation)) {
    if (VERB.test(to.tag) && !isModifier(to)) return -1
    return touches(rows, at, head) ? head : -1
  }
  // "a big and heavy bag"
  if (relation === 'conj' && /^(amod|compound|nummod|det)/.test(to.relation) && rows[to.head] && to.head > at) return head
  if (relation === 'cc' || relation === 'punct') {
    if (to.relation === 'conj' && rows[to.head] && /^(amod|compound|nummod)/.test(rows[to.head].relation) && rows[to.head].head > at && at < head) return head
    return -1
  }
  return -1
}

const isModifier = ({ relation }) => /^(amod|compound)/.test(relation)

/** Whether nothing foreign stands between a word and the one it hangs on: every word there hangs on one of the two or on each other. */
function touches(rows, at, head) {
  const [from, to] = at < head ? [at, head] : [head, at]
  for (let step = from + 1; step < to; step++) {
    let up = step
    while (up > from && up < to) up = rows[up].head
    if (up < from || up > to || up < 0) return false
    if (/^(case|mark|nsubj|cop|acl|nmod$|obl)/.test(rows[step].relation) && rows[step].tag !== 'POS' && at > head) return false
  }
  return true
}

/** The verb of which an auxiliary is part: where a form of "be" links to no verb, that form. */
function carrier(rows, at, head) {
  if (VERB.test(rows[head].tag)) return head
  const link = rows.findIndex((row, other) => row.head === head && row.relation === 'cop' && other > at)
  return link < 0 ? head : link
}

/** Whether a word has a verb's company, itself being none: "is very old". */
const hasVerb = (rows, head, before = Infinity) => rows.some((row, at) => row.head === head && (row.relation === 'cop' || /^aux/.test(row.relation)) && at > before)

/** The verb whose group an adverb stands inside of: behind its auxiliary or "to", or a "not" behind the form itself. */
function between(rows, at, head) {
  if (/^n['’]?t$/i.test(rows[at].word) && at > 0 && VERB.test(rows[at - 1].tag)) return at - 1
  const auxiliary = row => row && (/^aux|^cop/.test(row.relation) || row.tag === 'TO' && row.relation === 'mark')
  let front = at - 1
  while (front >= 0 && rows[front].relation === 'advmod' && rows[front].head === head) front--
  if (!auxiliary(rows[front]) || rows[front].head !== head) return -1
  if (rows[front].relation === 'cop') return /^(not|n't|n’t|nt)$/i.test(rows[at].word) ? front : -1
  const to = carrier(rows, front, head)
  return to > at || /^(not|n't|n’t|nt)$/i.test(rows[at].word) ? to : -1
}

function kindOf(rows, at) {
  const { tag, relation, head } = rows[at]
  if (/^[^\p{L}\p{N}$%&#@]+$/u.test(rows[at].word) && tag !== 'POS') return 'O'
  if (relation === 'compound:prt' || tag === 'RP') return 'PRT'
  if (relation === 'punct') return 'O'
  if (/^(cc|cc:preconj)$/.test(relation) || tag === 'CC') return 'O'
  if (relation === 'discourse' || tag === 'UH') return 'INTJ'
  if (relation === 'case') return 'PP'
  // "in doing so"
  if (relation === 'mark') return tag === 'TO' ? 'VP' : rows[head]?.tag === 'VBG' && !/^(while|when|whilst|though|although|if)$/i.test(rows[at].word) ? 'PP' : 'SBAR'
  if (VERB.test(tag)) return /^amod|^compound$/.test(relation) && rows[head] && NOUN.test(rows[head].tag) ? 'ADJP' : NOMINAL.test(relation) && tag === 'VBG' && !rows.some(row => row.head === at && row.relation === 'obj') ? 'NP' : 'VP'
  if (NOUN.test(tag)) return 'NP'
  if (/^JJ/.test(tag)) return NOMINAL.test(relation) ? 'NP' : 'ADJP'
  if (/^(RB|WRB)/.test(tag)) return 'ADVP'
  if (/^(IN|TO)/.test(tag)) return relation === 'advmod' ? 'ADVP' : 'PP'
  return NOMINAL.test(relation) ? 'NP' : 'O'
}

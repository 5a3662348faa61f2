import { context } from './alike'
import { score, type Model } from './maxent'

// Which form of a verb a place wants: "goes" or "go", "began" or "begun". A model tells it from the words and tags around the
// verb, from what its subject may be and from what stands in front of that, so that a form which hardly fits can be doubted.

/** The forms of "be" stand for themselves, those of all other verbs for their kind. */
export const BE: ReadonlySet<string> = new Set(['am', 'is', 'are', 'was', 'were', 'be', 'been', 'being'])
const KINDS: Record<string, string> = { VB: 'plain', VBP: 'plain', VBZ: 'one', VBD: 'past', VBN: 'participle', VBG: 'ing' }
/** What a form is by its tag. */
export const kindOf = (word: string, tag: string): string | undefined => BE.has(word) ? word : KINDS[tag]

/** How likely the written form is at a place, which other one is likeliest there, and how likely that is. */
export interface Wanted { written: number; kind: string; likely: number }

export interface Forms { of(words: string[], tags: string[], at: number, lemma: string, may: Iterable<string>): Wanted | null }

export function forms(model: Model): Forms {
  const chances = new Float64Array(model.outcomes.length)
  return {
    of(words, tags, at, lemma, may) {
      const being = BE.has(words[at])
      const own = new Set([...may].map(tag => kindOf(words[at], tag)))
      score(model, wants(words, tags, at, being ? 'be' : lemma), chances)
      let [all, written, best] = [0, 0, -1]
      model.outcomes.forEach((kind, no) => {
        if (BE.has(kind) !== being) return
        all += chances[no]
        if (own.has(kind)) written += chances[no]
        else if (best < 0 || chances[no] > chances[best]) best = no
      })
      return best < 0 ? null : { written: written / all, kind: model.outcomes[best], likely: chances[best] / all }
    },
  }
}

const EDGE = '*'
const PHRASE = /^(?:DT|PDT|PRP\$|CD|JJ[RS]?|NNP?S?|POS|VBN|VBG)$/
const FINITE = /^(?:VBZ|VBP|VBD|MD)$/
const SIGN = /^(?:[,;:.!?"“”()]|--+|[–—])$/
const CLAUSE = /^(?:that|who|which|when|because|if|as|while|before|after|and|but|where|what|how)$/
const LINK = /^(?:of|in|on|with|from|at|near|behind|for|under|next)$/
const COUNTING = /^(?:a|an|every|each|this|that|one|another|two|three|many|some|all|these|those|both|no|few)$/
const SOMEBODY = /^(?:(?:every|some|any|no)(?:body|one|thing))$/

/** What is known of the place of a verb, all in small letters. */
export function wants(words: string[], tags: string[], at: number, lemma: string): string[] {
  const { subject, before, kind } = subjectOf(words, tags, at)
  const around = `${verbs(words, tags, at - 1, -1)}${verbs(words, tags, at + 1, 1)}`
  const time = timeOf(tags, at)
  const last = tags[at - 1] ?? EDGE
  const asks = words.indexOf('?', words.length - 2) < 0 ? '' : '?'
  return [
    ...context(words, tags, at, at + 1),
    `s=${subject}`, `sg=${subject} ${before}`, `sG=${subject} ${kind}`, `sGu=${subject} ${kind} ${around}`, `su=${subject} ${around}`,
    `st=${subject} ${time} ${around}`, `sGt=${subject} ${kind} ${time} ${around}`, `g=${before} ${asks}`, `t=${time} ${around}`,
    `L=${lemma}`, `Lt=${lemma} ${time}`, `Ls=${lemma} ${subject}`, `LG=${lemma} ${kind}`, `LA=${lemma} ${last}`, `La=${lemma} ${words[at - 1] ?? EDGE}`, `LC=${lemma} ${tags[at + 1] ?? EDGE}`,
  ]
}

/** Who may be the subject of a verb, and the word in front of that. */
function subjectOf(words: string[], tags: string[], at: number): { subject: string; before: string; kind: string } {
  const pastAdverbs = (place: number): number => {
    while (place >= 0 && (tags[place].startsWith('RB') && !/^(?:not|n't)$/.test(words[place]) || /^(?:both|all|each|also)$/.test(words[place]))) place--
    return place
  }
  const named = (place: number): string =>
    SOMEBODY.test(words[place]) ? 'NN' : /^(?:PRP|EX|W\w+)$/.test(tags[place]) ? words[place] : tags[place]
  let place = pastAdverbs(at - 1)
  let subject = EDGE
  if (place >= 0 && /^(?:NN|PRP$|EX|W[PD]|DT)/.test(tags[place])) {
    subject = named(place)
    let counting = ''
    /** To the front of the noun phrase that ends here. */
    const pass = () => {
      counting = ''
      while (place >= 0 && PHRASE.test(tags[place])) if (/^(?:DT|PRP\$|CD)$/.test(tags[place--])) return void (counting = words[place + 1])
    }
    if (tags[place].startsWith('NN')) {
      pass()
      for (let hops = 0; hops < 2 && place > 0 && LINK.test(words[place]) && /^(?:NN|CD)/.test(tags[place - 1]); hops++) {
        subject = `of ${named(--place)}`
        pass()
      }
    } else place--
    if (COUNTING.test(counting)) subject += ` ${counting}`
    place = pastAdverbs(place)
  }
  return { subject, before: words[place] ?? EDGE, kind: tags[place] ?? EDGE }
}

/** Whether a clause has another verb on one side of a place. */
function verbs(words: string[], tags: string[], from: number, step: 1 | -1): 0 | 1 {
  for (let at = from, steps = 0; at >= 0 && at < words.length && steps < 14 && !SIGN.test(words[at]); at += step, steps++) {
    if (step > 0 && CLAUSE.test(words[at])) return 0
    if (FINITE.test(tags[at])) return 1
    if (CLAUSE.test(words[at])) return 0
  }
  return 0
}

/** Whether the rest of a sentence tells of the past, the present, both or neither. */
function timeOf(tags: string[], at: number): string {
  let [past, present] = [false, false]
  tags.forEach((tag, no) => {
    if (Math.abs(no - at) < 2) return
    past ||= tag === 'VBD'
    present ||= tag === 'VBZ' || tag === 'VBP'
  })
  return past ? present ? 'both' : 'past' : present ? 'now' : ''
}

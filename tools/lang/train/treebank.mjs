// Sentences of a treebank as the program itself would cut them into words, each word with its tag and phrase mark.
import { phrases } from './phrases.mjs'

/** The treebank's own additions to Penn's tags, in Penn's. */
const PLAIN = { ADD: 'NN', AFX: 'JJ', XX: 'NN', HYPH: ':', NFP: ':' }
/** Signs have one tag each, whatever they are used for; only a straight quotation mark opens or closes. */
const SIGNS = { ',': ',', '.': '.', '!': '.', '?': '.', '…': ':', ':': ':', ';': ':', '–': ':', '—': ':', '“': '``', '”': "''", '(': '(', '[': '(', ')': ')', ']': ')', '%': 'NN', '&': 'CC', $: '$', '€': '$', '£': '$' }

/** The rows of each sentence: word, lemma, tag, head (its place, -1 for the root), relation, and whether a space follows. */
export function rowsOf(text) {
  return text.split('\n\n').map(block => block.split('\n').filter(Boolean).map(line => {
    const [word, lemma, tag, head, relation, glued] = line.split('\t')
    return { word, lemma, tag, head: Number(head) - 1, relation, space: glued !== '-' }
  })).filter(rows => rows.length)
}

/**
 * A sentence's words, tags and marks. Where the program makes one word of several ("well-known"), it takes the tag of the
 * one the others hang on; where it makes several of one ("U.S."), each takes the tag and the phrase goes on.
 */
export function sentenceOf(rows, tokens) {
  const marks = phrases(rows)
  let text = ''
  const ends = rows.map(({ word, space }) => {
    text += word
    const end = text.length
    if (space) text += ' '
    return end
  })
  const found = { words: [], lemmas: [], tags: [], marks: [] }
  let row = 0
  for (const { text: word, at } of tokens(text, 'en')) {
    while (ends[row] <= at) row++
    const first = row
    let last = row
    while (last < rows.length - 1 && ends[last] < at + word.length) last++
    const starts = at === ends[first] - rows[first].word.length
    found.words.push(word)
    found.lemmas.push(rows[first].lemma)
    found.tags.push(fixedTag(text, at, word, rows[first]) ?? tagOf(rows, first, last))
    found.marks.push(starts ? marks[first] : marks[first].replace('B-', 'I-'))
  }
  return found
}

function fixedTag(text, at, word, row) {
  // As Penn has it, "to" is one thing, whatever it governs.
  if (/^to$/i.test(word)) return 'TO'
  // The stop in "Mr." belongs to the name.
  if (/[\p{L}\p{N}'"’‘`]/u.test(word) || row.tag === 'NNP' && /\p{L}/u.test(row.word)) return null
  if (word === '.' && (text[at - 1] === '.' || text[at + 1] === '.')) return ':'
  return SIGNS[word] ?? (/^-+$/.test(word) ? ':' : 'SYM')
}

function tagOf(rows, first, last) {
  const plain = ({ tag, head }) => tag === 'GW' && rows[head] && rows[head].tag !== 'GW' ? rows[head].tag : PLAIN[tag] ?? tag
  if (first === last) return plain(rows[first])
  const inside = rows.slice(first, last + 1)
  if (!inside.some(({ tag }) => tag === 'HYPH')) return plain(inside[0])
  const outer = inside.findLast(({ head, tag }) => (head < first || head > last) && tag !== 'HYPH') ?? inside.at(-1)
  // What stands before a noun and is made of several words describes it, whatever its last word is.
  return outer.relation === 'amod' || outer.relation === 'compound' && /^(VB|JJ|RB|IN|CD)/.test(outer.tag) ? 'JJ' : plain(outer)
}

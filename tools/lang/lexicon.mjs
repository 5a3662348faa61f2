// Gathers the readings of a language and writes them in both directions: from a form to its lemma and tags, and from
// a lemma and tag to its forms.
import { automaton, bytesOf, ending } from './automaton.mjs'

/** `separator` is the sign between the fields of an entry. */
export function lexicon(separator) {
  const sign = separator.charCodeAt(0)
  /** Lists of tags, each held once: a thousand adjectives share the tags of an ending. */
  const lists = []
  const numbers = new Map()
  const forms = new Map()
  const lemmas = new Map()

  const numberOf = tags => {
    const key = tags.join(' ')
    if (!numbers.has(key)) numbers.set(key, lists.push(tags) - 1)
    return numbers.get(key)
  }
  const file = (table, from, to, list) => {
    if (!table.has(from)) table.set(from, new Map())
    const row = table.get(from)
    if (!row.has(to)) row.set(to, new Set())
    row.get(to).add(list)
  }

  return {
    has: form => forms.has(form),
    all: () => forms.keys(),
    /** Whether a form stands as a lemma of its own. */
    isLemma: form => forms.get(form)?.has(form) ?? false,
    /** The genders of a noun. */
    genders: form => [...new Set([...forms.get(form)?.get(form) ?? []].flatMap(list => lists[list]).map(tag => tag.match(/^SUB:NOM:SIN:(\w+)$/)?.[1]).filter(Boolean))],
    /** Gives a form the readings of another whose tag the test passes; answers whether there were any. */
    copy(form, other, test = () => true) {
      let some = false
      for (const [lemma, of] of forms.get(other) ?? []) for (const list of of) if (test(lists[list][0])) { file(forms, form, lemma, list); some = true }
      return some
    },
    noun: form => [...forms.get(form)?.values() ?? []].some(of => [...of].some(list => lists[list][0].startsWith('SUB:') && !lists[list][0].startsWith('SUB:ADJ'))),
    count: () => forms.size,
    /** Gives a form these readings of a lemma. What is only `read` is never offered as a correction. */
    add(form, lemma, tags, read = false) {
      const list = numberOf([tags].flat())
      file(forms, form, lemma, list)
      if (!read) file(lemmas, lemma, form, list)
    },
    /** Forgets these forms. */
    drop(slips) {
      for (const form of slips) {
        for (const lemma of forms.get(form)?.keys() ?? []) {
          const row = lemmas.get(lemma)
          if (row?.delete(form) && !row.size) lemmas.delete(lemma)
        }
        forms.delete(form)
      }
    },
    /** The readings of a compound as those of its last part. */
    compound(form, front, head) {
      const whole = lemma => front + lemma[0].toLowerCase() + lemma.slice(1)
      for (const [lemma, of] of [...forms.get(head)]) for (const list of of) if (lists[list][0].startsWith('SUB:')) { file(forms, form, whole(lemma), list); file(lemmas, whole(lemma), form, list) }
    },
    /** The readings of a word with a prefix as those of the word; answers whether it had any. */
    front(form, front, word) {
      for (const [lemma, of] of [...forms.get(word)]) for (const list of of) { file(forms, form, front + lemma, list); file(lemmas, front + lemma, form, list) }
      return true
    },

    tags: () => written(forms, separator, (form, lemma, tags) => {
      const code = ending(form, lemma, sign)
      return tags.map(tag => code + separator + tag)
    }),
    forms: () => written(lemmas, '|', (lemma, form, tags) => tags.map(tag => tag + separator + ending(`${lemma}|${tag}`, form, sign))),
  }

  /** Each key leads over `mark` to what stands below it; equal sets of that are built once. */
  function written(table, mark, entriesOf) {
    const coded = []
    const built = automaton()
    const sets = new Map()
    const words = new Map()
    for (const [from, row] of table) {
      const key = bytesOf(from)
      const below = [...row].flatMap(([to, of]) => [...of].flatMap(list => entriesOf(key, bytesOf(to), coded[list] ??= lists[list].map(bytesOf)))).sort()
      const shape = below.join('\n')
      if (!sets.has(shape)) sets.set(shape, built.set(below))
      words.set(key + mark, sets.get(shape))
    }
    return built.write(words)
  }
}

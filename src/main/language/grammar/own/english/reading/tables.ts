import { mark, type Rule } from './marks'
import { ends, is, isDeterminer, isEdge, isNoun, opens, set, SUBJECTS, type Word } from './words'

// Words that are mistaken for others, written as rows a reader can add to:
//
//   by|until|just [know] > now
//
// In brackets stands what is wrong, around it the words that must stand there, and behind ">" what is right. Words of one
// place are parted by "|", "!" in front of them means none of these, and "?" behind them that they may be missing. Of as
// many offers as wrong words each has its own; "/" parts offers to choose from. A "+" stands for the next word: what is
// wrong goes. In capitals stand tags, with a star for all that begin so, and these:

const KINDS: Record<string, (word: Word) => boolean> = {
  '.': ends,
  '^': opens,
  /** The end of a sentence, and no break in it. */
  STOP: word => is(word, '. ! ?'),
  START: word => is(word, 'EDGE . ! ? “ ‘') || word.low === '"' && !word.spoken,
  SUBJECT: word => is(word, SUBJECTS),
  /** Who is spoken of behind a verb or a preposition. */
  OBJECT: word => is(word, OBJECTS),
  /** Behind these stands a plain verb. */
  MODAL: word => is(word, MODALS) && !isNoun(word),
  BE: word => is(word, BE) && word.tag !== 'POS',
  /** What begins a noun phrase. */
  THE: isDeterminer,
  YEAR: ({ low }) => /^(?:1\d|20)\d\d$/.test(low),
  ANY: word => !isEdge(word),
}
const OBJECTS = set('me him her us them you it')
const MODALS = set("can could will would shall should may might must ca wo 'll cannot n't did do does")
const BE = set("am is are was were be been being 'm 're 's")

/** The rule of a table: its rows one a line, with what is said of them; "%" stands for the first offer there. */
export function table(says: string, text: string): Rule {
  const under = new Map<string, Row[]>()
  for (const line of text.split('\n').filter(line => line.trim())) {
    const row = rowOf(line.trim())
    for (const word of row.wrong[0]) under.set(word, [...under.get(word) ?? [], row])
  }
  return ({ words }, at) => {
    const rows = under.get(words[at].low)
    if (!rows) return null
    for (const { wrong, before, behind, offers } of rows) {
      const to = at + wrong.length - 1
      if (!wrong.every((way, no) => way.includes(words[at + no].low))) continue
      if (!stand(words, at - 1, -1, before) || !stand(words, to + 1, 1, behind)) continue
      const next = words[to + 1]
      const needless = offers[0][0].includes('+')
      if (needless && isEdge(next)) continue
      const choice = wrong.findIndex(way => way.length > 1)
      const no = choice < 0 ? 0 : wrong[choice].indexOf(words[at + choice].low)
      const right = offers.map(offer => offer[offer.length > 1 ? no : 0].replace('+', next.text))
      return mark(at, needless ? to + 1 : to, right, says.replace('%', right[0]))
    }
    return null
  }
}

interface Element { test(word: Word): boolean; optional: boolean }
interface Row { wrong: string[][]; before: Element[]; behind: Element[]; offers: string[][] }

function rowOf(text: string): Row {
  const [, before, wrong, behind, offers] = /^(.*?)\[(.+?)\](.*?) > (.+)$/.exec(text)!
  const elements = (part: string) => part.trim().split(/\s+/).filter(Boolean).map(element)
  return {
    wrong: wrong.split(' ').map(word => word.split('|')),
    // They are looked at from the wrong word on.
    before: elements(before).reverse(),
    behind: elements(behind),
    offers: offers.split(' / ').map(offer => offer.split('|')),
  }
}

function element(text: string): Element {
  const optional = text.endsWith('?') && text.length > 1
  const negated = text.startsWith('!') && text.length > 1
  const atoms = text.slice(negated ? 1 : 0, optional ? -1 : undefined).split('|')
  const words = new Set(atoms.filter(atom => atom === atom.toLowerCase() && !KINDS[atom]))
  const tests = atoms.filter(atom => !words.has(atom)).map(atom => KINDS[atom] ?? ofTag(atom))
  return { optional, test: word => (words.has(word.low) || tests.some(test => test(word))) !== negated }
}

const ofTag = (atom: string): (word: Word) => boolean =>
  atom.endsWith('*') ? ({ tag }) => tag.startsWith(atom.slice(0, -1)) : ({ tag }) => tag === atom

/** Whether words stand one after another from a place on, in either direction. */
function stand(words: Word[], at: number, step: 1 | -1, elements: Element[], no = 0): boolean {
  if (no === elements.length) return true
  const { test, optional } = elements[no]
  const word = words[at] ?? words[0]
  return test(word) && stand(words, at + step, step, elements, no + 1)
    || optional && stand(words, at, step, elements, no + 1)
}

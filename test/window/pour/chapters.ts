/*
 * Builds test documents from a short word list and a seeded number generator. The closure that
 * dice returns holds the only state: texts, lengths and choices all draw from it in turn, so one
 * roll added or moved changes whatever is made after it. Plain chapters are cut from a total count
 * of words, mixed ones are picked block by block from a list of makers. Marks set into running
 * text and tables push their notes into one list, which is handed out beside the blocks.
 */
import type { Block, Doc, Footnote, Run } from '../../../src/common/editor'

// Chapters made up for pouring. The same seed makes the same chapter.

const WORDS = 'der die das und nicht sie er ging durch den langen Flur bis zum Fenster hinter dem der Regen auf das Dach des alten Hauses fiel während niemand sprach Antwort Straßenlaterne Erinnerung'.split(' ')

export type Dice = (sides: number) => number
export function dice(seed: number): Dice {
  // The shift turns the product into an unsigned 32-bit number. A state of 0 would stay 0 through
  // both steps below, and every roll would give 0, so seed 0 starts at 1 instead.
  let state = seed * 2654435761 >>> 0 || 1
  return sides => {
    state = Math.imul(state ^ state >>> 15, state | 1)
    state ^= state + Math.imul(state ^ state >>> 7, state | 61)
    // The last shift by 0 makes the number unsigned; otherwise % could give a negative one.
    // Results run from 0 to sides - 1.
    return ((state ^ state >>> 14) >>> 0) % sides
  }
}

/**
 * A count of 0 gives a lone full stop, which the makers of broken lines below cut off to get empty
 * lines.
 */
export function words(roll: Dice, count: number): string {
  let text = ''
  for (let at = 0; at < count; at++) {
    const word = WORDS[roll(WORDS.length)]
    // Four of the six joints are plain spaces, one is a comma and one a full stop. The word after
    // such a full stop keeps its case.
    text += at ? [' ', ' ', ' ', ' ', ', ', '. '][roll(6)] + word : word[0].toUpperCase() + word.slice(1)
  }
  return text + '.'
}

/** A chapter of plain paragraphs, about as long as those of a novel. */
export function novel(seed: number, count: number): Doc {
  const roll = dice(seed)
  const blocks: Block[] = []
  for (let left = count; left > 0;) {
    // Paragraphs have 20 to 149 words; the last takes what is left, so the lengths add up to count
    // exactly.
    const length = Math.min(left, 20 + roll(130))
    blocks.push({ runs: [{ t: words(roll, length) }] })
    left -= length
  }
  return { blocks, footnotes: [], notes: [], textures: [] }
}

/** A chapter of everything a chapter may hold, in any order. */
export function motley(seed: number, paragraphs: number): Doc {
  const roll = dice(seed)
  const footnotes: Footnote[] = []
  // Takes its number from the length of the list, so ids follow the order of the marks. The mark
  // is a single character that names its note in o.
  const note = (length: number): Run => {
    const id = `note ${footnotes.length + 1}`
    footnotes.push({ id, runs: length ? [{ t: words(roll, length) }, { t: ' ' + words(roll, 3), i: true }] : [{ t: '' }] })
    return { t: '\uFFFC', o: id }
  }
  // The smaller of two rolls favours short notes: 5 words come up in 2 of 7 cases, 900 words in 1
  // of 21.
  const noteLength = () => [5, 12, 30, 60, 200, 900][Math.min(roll(6), roll(7))]

  /** Runs with marks, held and glued spaces, soft breaks, addresses and notes. */
  const marked = (length: number): Run[] => {
    const runs: Run[] = [{ t: words(roll, 1 + roll(length)) }]
    for (let count = roll(6); count; count--) {
      const t = ' ' + words(roll, 1 + roll(12))
      const made: Run[] = [
        { t, b: true }, { t, i: true, u: true }, { t, f: ['lato', 'courierprime', 'ebgaramond'][roll(3)] }, { t, s: 6 + roll(20) }, { t, m: '#FFF59D', c: '#112233' },
        { t: '  zwei   drei\u00A0Räume 10\u202Fkm ' }, { t: ' Zeile\u2028neue Zeile \u2028 dritte' }, { t: ' siehe www.beispiel.de/eine/lange/adresse, oder' }, { t, d: true, l: 'en-US' },
      ]
      // The whole list is built for each pick, so the rolls for typeface and size are spent even
      // when another entry is taken.
      runs.push(made[roll(made.length)])
      if (!roll(3)) runs.push(note(noteLength()))
    }
    return runs
  }

  const table = (): Block => {
    const cols = 1 + roll(5)
    const runs: Run[] = []
    // Up to 60 rows, the last short by at most cols - 1 cells. One row of 5 columns less 4 still
    // leaves one cell, so the count never starts at 0.
    for (let cells = cols * (1 + roll(60)) - roll(cols); cells; cells--) {
      // One cell in five stays empty, and one in eighty of the others holds 400 words, enough to
      // make a very tall row.
      if (roll(5)) runs.push({ t: words(roll, roll(80) ? 1 + roll(8) : 400) })
      if (!roll(40)) runs.push(note(noteLength()))
      // Separators stand between cells only: six cells have five of them.
      if (cells > 1) runs.push({ t: '\u001F' })
    }
    return { form: 'table', cols, source: roll(2) ? 'Was im Haus stand' : undefined, runs: runs.length ? runs : [{ t: '' }] }
  }

  // Plain paragraphs are listed twice and so come up in 2 of 12 picks.
  const makers: (() => Block)[] = [
    () => ({ runs: [{ t: words(roll, 1 + roll(200)) }] }),
    () => ({ runs: [{ t: words(roll, 1 + roll(200)) }] }),
    () => ({ runs: marked(120) }),
    () => ({ runs: marked(60), align: (['left', 'center', 'right', 'justify'] as const)[roll(4)], lineHeight: 1 + roll(5) / 4 }),
    () => ({ runs: [{ t: '' }] }),
    () => ({ runs: [{ t: Array.from({ length: 1 + roll(50) }, () => words(roll, roll(9)).slice(0, -1)).join('\u2028') }] }),
    () => ({ form: (['h1', 'h2', 'h3'] as const)[roll(3)], runs: [{ t: words(roll, 1 + roll(12)) }] }),
    () => ({ form: (['ul', 'ol', 'todo'] as const)[roll(3)], depth: roll(5) || undefined, done: roll(3) ? undefined : true, runs: [{ t: words(roll, 1 + roll(40)) }] }),
    () => ({ form: 'quote', runs: [{ t: words(roll, 1 + roll(150)) }] }),
    () => ({ rule: true, ruleForm: roll(2) ? 'stars' : undefined, runs: [{ t: '' }] }),
    () => ({ image: '0123456789abcdef.png', ratio: ['3:2', '1:1', '2:5'][roll(3)], width: roll(2) ? 20 + roll(70) : undefined, source: roll(2) ? 'Foto: unbekannt' : undefined, runs: [{ t: '' }] }),
    table,
  ]
  // Making the blocks also fills footnotes, so the list is complete only after this line.
  const blocks = Array.from({ length: paragraphs }, () => makers[roll(makers.length)]())
  return { blocks, footnotes, notes: [], textures: [] }
}

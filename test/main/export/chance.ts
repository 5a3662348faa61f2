// Manuscripts of chance content: every sort, mark, note, table and picture, with the signs that formats trip over. A number always
// gives the same one.
import { ANCHOR, CELL, FORMAT, SOFT, read, type Block, type Footnote, type Run } from '../../../src/common/editor'
import type { OutChapter, Writing } from '../../../src/main/export/formats/shared'
import { everything } from './everything'

const WORDS = 'der Hafen lag still und niemand sprach Änne über die Brücke she waited Größe œuvre naïve kůň Ελλάδα Привет עברית العربية 漢字 한국어'.split(' ')
/**
 * Split at plain spaces and line breaks only, so the no-break space in '12 km' stays inside its
 * word. The last entry is a single word of 132 letters without a place to break.
 */
const ODD = `* ** _ snake_case _x_ # ## > - --- + 1. 2) a) \` \`x\` ~ ~~ ^ | $5 $x$ [ ] [a](b) ![x](y) [^1]: [x] < <b> </p> <!-- --> & &amp; &#65; \\ \\\\ \\* { } {#a} \\par \\'e4
  " ' “so” »nein« — … ! : ( ) = === @ a@b.de http://x.org/a_b*c?d=e&f#g 👩‍👩‍👧 𝒜 e\u0301 fi\u00ADnal U\u2011Boot 12\u00A0km ½ C# AT&T * ::: ${'Schifffahrt'.repeat(12)}`.split(/[ \n]+/)

export function manuscript(seed: number): Writing {
  let state = seed * 2654435761 >>> 0
  // A xorshift step on 32 bits; the unsigned shift and the division bring it to 0 or more and
  // below 1, so below(5) gives 0 to 4 and one never reaches past its list. All choices draw from
  // this one state, so an added or moved draw changes everything after it for the same seed.
  const next = () => { state ^= state << 13; state ^= state >>> 17; state ^= state << 5; return (state >>> 0) / 2 ** 32 }
  const below = (most: number) => Math.floor(next() * most)
  const one = <T>(list: readonly T[]) => list[below(list.length)]
  // The value is worked out before the draw, so a choice inside it uses up numbers even when it is
  // then left out.
  const some = <T extends object>(share: number, value: T): Partial<T> => next() < share ? value : {}
  const text = (most: number) => Array.from({ length: 1 + below(most) }, () => one(next() < 0.3 ? ODD : WORDS)).join(' ')
  const { pictures } = everything()

  const chapters = Array.from({ length: 3 }, (_, at): OutChapter => {
    // Filled by runs while the blocks are drawn, which is why the blocks must be complete before
    // the document is put together. Ids start at n0 and e0 again in each chapter.
    const footnotes: Footnote[] = []
    const elements: { id: string; kind: string; alt: string }[] = []
    const words = (): Run => ({
      t: text(6) + one([' ', ' ', ' ', '', SOFT]),
      ...some(0.2, { b: true as const }), ...some(0.2, { i: true as const }), ...some(0.1, { d: true as const }), ...some(0.1, { u: true as const }), ...some(0.1, { c: '#A8342A' }), ...some(0.1, { l: 'fr-FR' }),
      ...some(0.05, { j: 'c1' }),
    })
    const runs = (most: number): Run[] => Array.from({ length: 1 + below(most) }, () => {
      // Of twelve values, 2 to 11 give plain words, 1 gives a formula and 0 a note.
      const kind = below(12)
      if (kind > 1) return [words()]
      if (kind) { elements.push({ id: `e${elements.length}`, kind: 'formula', alt: text(3) }); return [{ t: ANCHOR, formula: elements.at(-1)!.id } as Run] }
      // Now and then a second place points at a note.
      if (next() < 0.8 || !footnotes.length) footnotes.push({ id: `n${footnotes.length}`, runs: [words(), words()] })
      return [words(), { t: ANCHOR, o: one(footnotes.slice(-2)).id }]
    }).flat()
    const block = (): Block => {
      const cols = 1 + below(5)
      // The list holds makers, and only the chosen one is called. Were all blocks built first, the
      // discarded ones would leave notes and formulas behind that nothing points at. Plain
      // paragraphs take six of the fourteen places. A table with 2 columns gets 6 cells with 5
      // cell signs between them.
      return one<() => Block>([
        ...Array<() => Block>(6).fill(() => ({ ...some(0.2, { align: one(['left', 'center', 'right', 'justify'] as const) }), runs: runs(8) })),
        () => ({ form: one(['h1', 'h2', 'h3'] as const), runs: runs(2) }), () => ({ form: 'quote', runs: runs(4) }),
        () => ({ form: one(['ul', 'ol', 'todo'] as const), depth: below(5), runs: runs(3) }), () => ({ form: one(['ul', 'ol', 'todo'] as const), runs: runs(3) }),
        () => ({ form: 'table', cols, ...some(0.5, { source: text(4) }), runs: Array.from({ length: cols * 3 }, (_, at) => [...at ? [{ t: CELL }] : [], ...runs(1)]).flat() }),
        () => ({ image: one(pictures).name, ...some(0.6, { source: text(5) }), width: 20 + below(80), runs: [{ t: '' }] }),
        () => ({ rule: true, runs: [{ t: '' }] }), () => ({ runs: [{ t: '' }] }),
      ])()
    }
    const blocks = Array.from({ length: 5 + below(25) }, block)
    const stored = read({ format: FORMAT, blocks, notes: [], textures: [], footnotes, elements })
    // A document that read refuses stops the test here, before any format sees it.
    if ('error' in stored) throw new Error(stored.error.code)
    return { id: `c${at + 1}`, title: text(5), number: at + 1, unnumbered: false, role: null, titled: false, arabic: false, doc: stored.doc }
  })
  return { chapters, book: { author: 'Ann', title: text(3), kind: 'book', languages: ['de-DE'] }, plan: null, pictures }
}

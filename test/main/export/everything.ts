// One small book that has everything a book can have, for whoever writes it into a file or onto paper.
import { pathToFileURL } from 'node:url'
import { citeEntry, citeShelf, type Source } from '../../../src/common/cite'
import { ANCHOR, CELL, SOFT, type Block, type Doc, type Run } from '../../../src/common/editor'
import { outgoing, type ExportVolume } from '../../../src/common/export'
import type { TreeEntry } from '../../../src/common/records'
import { chaptersIn, roleNamed, uncounted } from '../../../src/common/tree'
import { citedDoc } from '../../../src/main/export/chapters'
import type { ExportPicture, OutChapter } from '../../../src/main/export/formats/shared'

/**
 * Holds the same book at two stages, so that a test can start from the volume or go straight to a
 * writer. The two differ on purpose: the unprinted draft is in the tree and the documents but not
 * among the chapters, and the bibliography is only among the chapters.
 */
export interface Everything {
  /** As it lies in its volume: the tree, the documents by chapter, and the project's sources. */
  tree: TreeEntry[]
  /**
   * Keyed by the id of the chapter in the tree, the draft included.
   */
  docs: Record<string, Doc>
  /**
   * Footnotes with a cite name one of these by its id.
   */
  sources: Source[]
  /** As it reaches a writer, the bibliography last. */
  chapters: OutChapter[]
  /**
   * Its citeStyle has already gone into the notes and the bibliography of the chapters. Changing
   * it on a returned book does not change those.
   */
  book: ExportVolume
  /**
   * Has no entry for GONE, so a writer meets one image in the text that it cannot find here.
   */
  pictures: ExportPicture[]
}

/**
 * Blocks refer to a picture by this file name, and the same name is the key of its data below. The
 * cover in marked.test.ts is the first picture, which is this one as long as it stays first there.
 */
export const PNG = 'aaaaaaaaaaaaaaaa.png'
export const JPEG = 'bbbbbbbbbbbbbbbb.jpg'
/**
 * The epub test expects this one to be listed with a fallback, so it has to stay in use in a
 * chapter.
 */
export const WEBP = 'cccccccccccccccc.webp'
/** Named by the text, but its file is gone. */
export const GONE = 'dddddddddddddddd.png'

// All of 60 by 40 pixels.
const FILES: Record<string, string> = {
  [PNG]: 'iVBORw0KGgoAAAANSUhEUgAAADwAAAAoCAAAAACH0MYjAAAB1ElEQVRIx+2S0W3dMAxFj903QAcQQP72j8tkkI6STTIKRyABDeAR+kHJVpCXIE0e0J/KsEle3ktSkrfg62v/hva/+N+J/a77PrafuDs2fKfcQnEv3y55oXulAaucA1YkN8Aq4+bghq/8vXoY7niRzDEHd3PHHHfHzEfFlb97tfAxp7lV5DaKgFWV6r3yt5eCa2Yb2dIZDuckRk218Pc6IHO3c3bDubA5rI+eC397uXYzii52WSe05LaXR/0kDxEn+Sq675c4Bz2BTEAQpp93/MnfcyCSACmSCZkkKZKkVLfCZ5XBvyEJIomkpEAKKRUMrMoipCRyYpJyk0QyR+eaZihH05yNUlIyBw9Jcnu+Zp7m9ZJ8ixcgJf7mVcXynea0EGtwpvZhFQANCEJXUgSBgs4SMZncQjVAAw1QDRQIlECVUFB0xACTrwQ3CA0qLEIQGkWvokMUaKjG4BPK9lx14hyb6jJhvaa8Bhz8H79AgwP0gEMP4Djg5wEHBxqVYJpj8oHt9wOuCujLd5q3a83vdHqnQ2/Qz6dNtFOMGa/5G/TWr4Ktclef1mm99Q6tfHopGn17aoPaer3Tn8GdfBs1t6fXW2rvbvbjA/v4oD4j/upV/f36A6oPUJu36TZvAAAAAElFTkSuQmCC',
  [JPEG]: '/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDABQODxIPDRQSEBIXFRQYHjIhHhwcHj0sLiQySUBMS0dARkVQWnNiUFVtVkVGZIhlbXd7gYKBTmCNl4x9lnN+gXz/2wBDARUXFx4aHjshITt8U0ZTfHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHx8fHz/wAARCAAoADwDASIAAhEBAxEB/8QAFgABAQEAAAAAAAAAAAAAAAAAAAQG/8QAFRABAQAAAAAAAAAAAAAAAAAAABP/xAAWAQEBAQAAAAAAAAAAAAAAAAAAAgP/xAAVEQEBAAAAAAAAAAAAAAAAAAAAEf/aAAwDAQACEQMRAD8A0NCiShRtGNV0KJKFCFV0KJKFCFV0KJKFCFR0KJKFFxNV0KJKFCFV0KJKFCFV0KJKFCFR0KApJQoAFCgAUKAD/9k=',
  [WEBP]: 'UklGRmYAAABXRUJQVlA4IFoAAACQBACdASo8ACgAPzmUwFe/v7ajrVM5I/AnCWcAyFwHdxy9ceoZ8UPzQQDA4TYA/unCvSP5iDEeUMweLeO6jw0Ov0kDhLT0RvCK27ZRvdIK9/Pi8wwE6qVqAAA=',
}

/**
 * Strings and runs can be mixed in one list, and each string becomes a run without marks. The
 * shape cannot replace the runs, as they are set after it.
 */
const block = (runs: string | (string | Run)[], shape: Partial<Block> = {}): Block =>
  ({ ...shape, runs: typeof runs === 'string' ? [{ t: runs }] : runs.map(run => typeof run === 'string' ? { t: run } : run) })
/**
 * Marks go in first, so they can add to the anchor, as x does for the note that is left out, but
 * never change its character or its id.
 */
const note = (id: string, marks: Partial<Run> = {}): Run => ({ ...marks, t: ANCHOR, o: id })
/**
 * Refers to the element with the id 'speed'. A document that uses it has to carry that element in
 * its own elements, as harbour does.
 */
const formula = { t: ANCHOR, formula: 'speed' } as Run
/**
 * The additions come last and replace the empty lists, so a document with footnotes only has to
 * name those.
 */
const doc = (blocks: Block[], more: Partial<Doc> = {}): Doc => ({ blocks, notes: [], textures: [], footnotes: [], ...more })
/**
 * A depth of 0 and no depth at all give the same block, one without the field, since spreading 0
 * or undefined adds nothing. ['left', 1] becomes a block with depth 1.
 */
const points = (form: 'ul' | 'ol' | 'todo', ...said: [text: string, depth?: number][]) =>
  said.map(([text, depth]) => block(text, { form, ...depth && { depth } }))
/**
 * Cells lie one after another in a single text and cols alone tells where a row ends. So only the
 * last row may be shorter than the first: ['Salt'] leaves seven cells in three columns, while a
 * short row in the middle would shift all that follow. At least one row is needed.
 */
const table = (rows: string[][], shape: Partial<Block> = {}) => block(rows.flat().join(CELL), { form: 'table', cols: rows[0].length, ...shape })

/**
 * Built anew by each call, so a test may change its tree without harm to the next. The titles
 * carry the awkward cases: signs that markup must escape, a control character, an empty title on a
 * chapter and on a section, and several scripts. The place of a chapter matters too, for the epub
 * test counts on harbour being the second that is printed, lists the fourth and tables the fifth.
 */
const tree = (): TreeEntry[] => [
  { type: 'chapter', id: 'before', title: 'Before the Tide', role: 'prologue' },
  { type: 'section', id: 'water', title: 'Water', items: [
    { type: 'chapter', id: 'harbour', title: 'Salt & <Harbour>\u000B', arabic: true, titled: true },
    { type: 'chapter', id: 'untitled', title: '' },
  ] },
  { type: 'section', id: 'land', title: 'Land', items: [
    { type: 'chapter', id: 'lists', title: 'What to Carry' },
    { type: 'section', id: 'inland', title: '', items: [{ type: 'chapter', id: 'tables', title: 'Tables and Pictures' }] },
    { type: 'chapter', id: 'blank', title: 'An Empty Chapter' },
    { type: 'chapter', id: 'draft', title: 'A Draft Nobody Sees', unprinted: true },
  ] },
  { type: 'chapter', id: 'scripts', title: 'Γλώσσες 언어 🌍', unnumbered: true },
  { type: 'chapter', id: 'after', title: 'After the Tide', role: 'epilogue' },
]

/**
 * Each chapter of the tree needs a document under its id. Some notes are there for what must
 * happen to them: 'typed' has two anchors and is still one note, the only anchor of 'left' is in
 * text that is left out, and 'orphan' has none. Tests search for some of the wording, such as
 * "left out", "Nobody reads" and "once more", so whoever rewrites these sentences has to change
 * the tests with them, or their checks no longer check anything.
 */
const docs = (): Record<string, Doc> => ({
  before: doc([
    block('The prologue has a note of its own', { align: 'center' }),
    block(['It is counted', note('n'), ' from one.']),
  ], { footnotes: [{ id: 'n', runs: [{ t: 'The note of the prologue.' }] }] }),
  harbour: doc([
    block('Morning', { form: 'h1' }),
    block([
      'Every mark: ', { t: 'bold', b: true }, ', ', { t: 'italic ', i: true }, { t: 'both', b: true, i: true }, ', ', { t: 'underlined', u: true }, ', ', { t: 'struck', d: true }, ', ',
      { t: 'Small Capitals', k: true }, ', ', { t: 'large', s: 18 }, ', ', { t: 'another face', f: 'lato' }, ', ', { t: 'red ink', c: '#A8342A' }, ', ', { t: 'highlighted', m: '#FFE08A' }, ', ',
      { t: 'un mot français', l: 'fr-FR' }, '.',
    ]),
    block([
      'A typed note', note('typed'), ', a citation', note('first'), ', the same again', note('again'), ', another', note('other'), ' and the typed one once more', note('typed'), '.',
      { t: ' This was left out', x: true }, note('left', { x: true }),
    ]),
    block('The Quay at Noon', { form: 'h2', align: 'center' }),
    block(['See ', { t: 'What to Carry', j: 'lists' }, ' and ', { t: 'A Draft Nobody Sees', j: 'draft' }, '.'], { align: 'right' }),
    block('', { rule: true }),
    block(['Pasted\u000B in\u0001 from\uFFFF elsewhere\uD800: {braces}, \\backslash, <tags> & "signs",\ta tab.'], { lineHeight: 2 }),
    block('Low Water', { form: 'h3' }),
    block(['The speed is ', formula, '.']),
    block(''),
    block(`The sea is calm tonight,${SOFT}the tide is full,${SOFT}the moon lies fair.`, { align: 'center' }),
    block([`Listen! you hear${SOFT}the grating `, { t: 'roar', i: true }, note('poem'), '.'], { form: 'quote' }),
    block('Evening', { form: 'h1' }),
    block('A long paragraph goes on until its line is full and it has to turn, so that one sees how the next line stands under it. '.repeat(4).trim(), { align: 'justify' }),
  ], {
    footnotes: [
      { id: 'typed', runs: [{ t: 'A note in ' }, { t: 'bold', b: true, c: '#2F5D8A' }, { t: `${SOFT}with a second line and ` }, formula, { t: '.' }] },
      { id: 'first', cite: { source: 'crane', page: '4' } }, { id: 'again', cite: { source: 'crane', page: '7', paraphrase: true } }, { id: 'other', cite: { source: 'weir' } },
      { id: 'left', runs: [{ t: 'Nobody reads this note.' }] }, { id: 'orphan', runs: [{ t: 'No anchor holds this note.' }] },
      { id: 'poem', runs: [{ t: 'After Arnold.' }] },
    ],
    elements: [{ id: 'speed', kind: 'formula', data: 'v=s/t', alt: 'v = s/t' }],
    notes: [{ id: 'card', text: 'A card beside the sheet is never printed.', page: 0, x: 1.1, y: 0.2 }],
  }),
  untitled: doc([block('This chapter has no title.'), block('But a heading', { form: 'h1' }), block('And an end.')]),
  lists: doc([
    ...points('ol', ['boots'], ['left', 1], ['right', 1], ['lace', 2], ['rope']),
    block('The next list starts anew.'),
    ...points('ol', ['bread'], ['salt']),
    ...points('ul', ['a change of sort'], ['second level', 1], ['third level', 2], ['fourth level', 3], ['fifth level', 4], ['back at the first']),
    ...points('ol', ['and from one again']),
    block('Done and to do:'),
    block('pack', { form: 'todo', done: true }), ...points('todo', ['the lamp', 1], ['leave']),
    block('This one begins deep:'),
    ...points('ol', ['deep', 2], ['shallow']),
    block([`a point of two${SOFT}lines`, note('point')], { form: 'ul' }),
  ], { footnotes: [{ id: 'point', runs: [{ t: 'A note in a list.' }] }] }),
  tables: doc([
    table([['Name', 'Weight', 'Place'], ['Rope', '2 kg', 'sack'], ['Salt']], { source: 'What weighs what', widths: [0.5, 0.25, 0.25], aligns: ['', 'right', 'center', '', 'right', 'center'] }),
    block([`One${CELL}Two${CELL}a cell`, note('cell'), `${CELL}of two${SOFT}lines | and a bar`], { form: 'table', cols: 2 }),
    block('', { image: PNG, width: 50, align: 'center', source: 'A picture in the middle' }),
    block('', { image: JPEG, ratio: '2:1', source: 'A wide one, "quoted"' }),
    block('', { image: WEBP, width: 30, align: 'right' }),
    block('', { image: GONE, source: 'Its file is gone' }),
    block('', { image: PNG, width: 20 }),
    table([Array.from({ length: 12 }, (_, at) => `c${at + 1}`)]),
    block('Behind the last table.'),
  ], { footnotes: [{ id: 'cell', runs: [{ t: 'A note in a cell.' }] }] }),
  blank: doc([block('')]),
  draft: doc([block('Nobody reads this chapter.')]),
  scripts: doc([
    block([{ t: 'Größe, œuvre, žluťoučký kůň, Đắk Lắk', l: 'cs-CZ' }]), block('Ελληνικά και Кириллица'), block('עברית ואנגלית'), block('اللغة العربية'),
    block('漢字とかな、中文、한국어'), block('हिन्दी, ไทย, አማርኛ'), block('👩‍👩‍👧 🎉 𝒜 e\u0301 fi\u00ADnal non\u00A0breaking'),
  ]),
  after: doc([block('The end.')]),
})

/**
 * The bibliography takes them in this order. 'crane' is cited twice, with different pages, so that
 * a repeated citation occurs too.
 */
const sources: Source[] = [
  { id: 'crane', kind: 'book', authors: ['Crane, Lotte'], year: '2019', title: 'Style & Tide' },
  { id: 'weir', kind: 'book', authors: ['Weir, Ann'], year: '2021', title: 'Harbours' },
]

/**
 * Quotes in the author and an ampersand in the title show whether a writer escapes them. No
 * quoteRule is set, so the bar of a quotation has its default width.
 */
const book: ExportVolume = {
  author: 'Ada "Marsh" Müller', title: 'Tides & Times', subtitle: 'A book that has everything', kind: 'book', languages: ['en-US'],
  typeset: { outlineHeads: true, outlineFigures: true, citeStyle: 'german' },
}

export function everything(): Everything {
  // One shelf serves all chapters, whose citations are resolved against it before any writer sees
  // them.
  const shelf = citeShelf(sources)
  // The same documents are handed back as docs and turned into the chapters, so the two stages
  // hold the same text.
  const held = docs()
  // The last number given out. A chapter that is not counted takes it without raising it: the
  // prologue has 0, harbour then gets 1, untitled 2 and lists 3.
  let number = 0
  // Unprinted chapters have to be filtered out before the map, since the map counts as it goes and
  // a draft would otherwise use up a number.
  const chapters = chaptersIn(tree()).filter(node => !node.unprinted).map((node): OutChapter => ({
    id: node.id, title: node.title, unnumbered: uncounted(node), role: roleNamed(node.role), titled: node.titled === true, arabic: node.arabic === true,
    number: uncounted(node) ? number : ++number, doc: citedDoc(outgoing(held[node.id]), book.typeset?.citeStyle, shelf),
  }))
  // Added after the counting, so it stands last and carries the number of the last counted
  // chapter. Its entries use the same citeStyle as the notes, which keeps the two alike.
  chapters.push({
    id: 'bibliography', title: 'Bibliography', unnumbered: true, role: null, titled: false, arabic: false, number,
    doc: doc(sources.map(source => block(citeEntry(source, book.typeset?.citeStyle)))),
  })
  // The extension keeps its dot, as in '.png'. The address is only put together from a path, and
  // nothing has to exist there; the bytes come from the text above. Width and height are set by
  // hand, so a new picture of another size needs more than a new entry.
  const pictures = Object.entries(FILES).map(([name, data]): ExportPicture => ({
    name, extension: name.slice(name.indexOf('.')), data: Buffer.from(data, 'base64'), href: pathToFileURL(`/book/images/${name}`).href, wide: 60, high: 40,
  }))
  // The tree is made a second time here. It equals the one the chapters came from but is not the
  // same object.
  return { tree: tree(), docs: held, sources, chapters, book, pictures }
}

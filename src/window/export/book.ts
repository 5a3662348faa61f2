import { citedSources, citeEntry, citeShelf } from '../../common/cite'
import { citedIn, type Doc } from '../../common/editor'
import { outgoing, placeOf, type Poured, type PourSpec } from '../../common/export'
import { failed } from '../../common/records'
import { ownRows, sourcesTitleKey, TYPESET, TYPESET_KEYS, typesetInto, type TypesetValues } from '../../common/typeset'
import { kindOf, languageOf, pageMm } from '../../common/volume'
import { api } from '../page/api'
import { el } from '../page/elements'
import { loadTexts, t } from '../page/texts'
import { applyTheme, readPalettes } from '../page/theme'
import { faceOf, loadUserFonts } from '../page/userfaces'
import { fillSlots, foliosOver, imageHomeOf, imageUrl, loadFaces, newSheetIn, runheadInto, textureInto } from '../pour'
import { layChapter, nameOf, placesOn, type PouredChapter } from './chapters'
import { layFront, type List } from './front'
import { bibliography, titleLeaf, type Row } from './leaves'
import { inParts } from './parts'

/** The theme whose paper a book is printed on, in its light mode whatever the author writes in. */
const PAPER = 'papier'
/** A sign of life every so many sheets. */
const TOLD_EVERY = 10

/** Pours a whole book, so that it breaks where the desk does. Nothing is hung by a sheet's place before the last one has moved. */
export async function pourBook(spec: PourSpec): Promise<Poured> {
  const { book, bookDir, sources } = spec
  const stack = document.querySelector<HTMLElement>('.stack')!
  const [width, height] = pageMm(book)
  const [now, read] = await Promise.all([typeset(stack, spec), readChapters(spec)])
  if (failed(read)) return read
  if (!read.length) return { error: { code: 'empty' } }
  const chapters = read.map((chapter, at): PouredChapter => ({ ...chapter, name: nameOf(chapter, book, at + 1) }))
  const imageHome = imageHomeOf(bookDir)
  const gone = new Set<string | null>()
  fillSlots({
    // The picture itself, never a small copy: its size is not told.
    pictureSource: async name => {
      const found = await api.books.picture(bookDir, name).catch(() => null)
      if (!found) gone.add(imageUrl(name, imageHome))
      return found && { ...found, size: null }
    },
  })
  await loadFaces([...chapters.map(({ doc }) => doc), everyWord(spec, chapters)], newSheetIn(stack), imageHome)
  stack.replaceChildren()

  if (spec.titlePage) titleLeaf(stack, book)
  const front = takeOut(stack)
  const shelf = citeShelf(sources)
  // A link to a chapter that stays at home would lead nowhere.
  const volume = { dir: bookDir, now, links: chapters.map(({ id }) => id) }
  const depth = spec.contents ? Number(now.outlineDepth) || 0 : 0
  const contents: Row[] = []
  const figures: Row[] = []
  const tables: Row[] = []
  const sheets: HTMLElement[] = []
  let turn: HTMLElement | null = null
  const tell = counter(chapters)
  const cited = spec.bibliography ? citedSources(chapters.map(({ doc }) => citedIn(doc)), shelf, now.sourcesOrder as string | undefined) : []
  const entries = cited.map(source => citeEntry(source, now.citeStyle))
  const word = t(sourcesTitleKey(now))
  const sourcesPlace = entries.length ? placeOf('sources', chapters) : null
  const contentsPlace = spec.contents ? placeOf('contents', chapters) : null
  let opening: HTMLElement | null = null
  for (const chapter of chapters) {
    layChapter(chapter, { stack, book, volume, shelf }, blocks => tell(chapter, blocks))
    if (chapter === sourcesPlace || chapter === contentsPlace) stack.replaceChildren(stack.firstElementChild!)
    if (chapter === sourcesPlace) bibliography(stack, entries, word, 'place')
    const own = takeOut(stack)
    if (chapter.arabic) turn ??= own[0]
    if (chapter === contentsPlace) {
      // Contents do not list themselves.
      sheets.push(opening = own[0])
      continue
    }
    const places = placesOn(own, chapter, depth, now.outlineHeads === true)
    // A heading that lends the chapter its name is not listed twice.
    const heads = places.heads.filter(({ title }) => chapter.title || title !== chapter.name)
    contents.push({ id: chapter.id, title: chapter.name, sheet: own[0] }, ...heads)
    figures.push(...places.figures)
    tables.push(...places.tables)
    sheets.push(...own)
  }

  const lists: List[] = [
    { word: t('export.contentsHead'), rows: spec.contents ? contents : [], opening },
    { word: t('export.figuresHead'), rows: spec.figures ? figures : [] },
    { word: t('export.tablesHead'), rows: spec.tables ? tables : [] },
  ].filter(({ rows }) => rows.length)
  if (entries.length && !sourcesPlace) {
    stack.append(sheets.pop()!)
    bibliography(stack, entries, word, now.sourcesOwnPage === false ? 'text' : 'leaf')
    sheets.push(...takeOut(stack))
  }
  stack.append(...front)
  layFront(stack, lists, { sheets, recto: now.chapterOpens === 'recto', turn })
  foliosOver(stack, { romanTo: turn ? Array.from(stack.children).indexOf(turn) : 0 })
  runHeads(stack, now, book.title ?? '')
  linkAddresses(stack)
  return inParts(stack, spec.most, gone, { sheets: stack.childElementCount, width, height })
}

/** Takes out what stands on the stack. Each new sheet has all of it laid out, so a book is laid in parts and joined at the end. */
function takeOut(stack: HTMLElement): HTMLElement[] {
  const sheets = Array.from(stack.children) as HTMLElement[]
  stack.replaceChildren()
  return sheets
}

/** Everything of the volume that a line is measured in, on the stack, and the words of the paper. */
async function typeset(stack: HTMLElement, { book, lang }: PourSpec): Promise<TypesetValues> {
  const [width, height] = pageMm(book)
  stack.style.setProperty('--page-width', `${width}mm`)
  stack.style.setProperty('--page-height', `${height}mm`)
  // What the file calls itself, and what its words are broken by.
  document.title = book.title ?? ''
  document.documentElement.lang = stack.lang = languageOf(book)
  textureInto(stack, book.texture)
  const [{ bookFont }, palettes] = await Promise.all([api.settings.all(), readPalettes(), loadUserFonts(), loadTexts(lang, api.texts)])
  document.documentElement.style.setProperty('--face-book', faceOf(bookFont) ?? faceOf(TYPESET.bookFont.def)!)
  const palette = palettes.find(({ id }) => id === PAPER) ?? palettes[0]
  if (palette) applyTheme(palette, 'light')
  // The paper's own white, or a tint would be printed on every sheet; and black alone, for letters of mixed inks have no clean edge.
  document.documentElement.style.setProperty('--page', '#FFFFFF')
  document.documentElement.style.setProperty('--ink-page', '#000000')
  stack.style.setProperty('--folio-word', JSON.stringify(t('typeset.folioWord')))
  return typesetInto(stack, book.typeset, kindOf(book), width, { own: ownRows(book), face: faceOf })
}

/** The chapters as they go out, counted among themselves; or the failure of the first that does not read. */
async function readChapters({ bookDir, chapters }: PourSpec): Promise<Omit<PouredChapter, 'name'>[] | Extract<Poured, { error: unknown }>> {
  const read: Omit<PouredChapter, 'name'>[] = []
  let number = 0
  for (const chapter of chapters) {
    // One after the other: the main process has more to do than to read hundreds at once.
    const answer = await api.manuscript.chapter(bookDir, chapter.id)
    if (failed(answer)) return { error: { ...answer.error, id: chapter.id, title: chapter.title } }
    const doc = outgoing(answer.doc)
    read.push({ ...chapter, doc, number: chapter.unnumbered ? number : ++number })
  }
  return read
}

/** Whatever may be read on the paper, in every face of the volume: a face is loaded in parts, by the signs it is asked for. */
function everyWord(spec: PourSpec, chapters: readonly PouredChapter[]): Doc {
  const faces = TYPESET_KEYS.filter(key => TYPESET[key].faces).map(key => ({ t: '', f: String(spec.book.typeset?.[key] ?? '') }))
  const words = JSON.stringify([spec, chapters.map(({ doc }) => doc.footnotes)])
  return { blocks: [{ runs: [{ t: words }, ...faces] }], notes: [], textures: [], footnotes: [] }
}

/** Says now and then how many sheets stand, and about how many there will be. */
function counter(chapters: readonly PouredChapter[]) {
  const length = ({ doc }: PouredChapter) => doc.blocks.length
  const all = chapters.reduce((sum, chapter) => sum + length(chapter), 0)
  let told = 0
  return (chapter: PouredChapter, blocks: number) => {
    if (++told % TOLD_EVERY) return
    const through = chapters.slice(0, chapters.indexOf(chapter)).reduce((sum, before) => sum + length(before), blocks)
    api.export.laid(told, Math.max(told, Math.round(told * all / Math.max(1, through))))
  }
}

/** On the desk a key opens an address; on the paper it is a link like any other. */
function linkAddresses(stack: HTMLElement): void {
  for (const address of stack.querySelectorAll<HTMLElement>('.weblink')) {
    const link = el('a', 'weblink')
    link.href = address.dataset.href!
    link.append(...address.childNodes)
    address.replaceWith(link)
  }
}

const WITHOUT_HEAD = ['opens', 'titlepage', 'contents', 'bibliography', 'vakat']

function runHeads(stack: HTMLElement, { runhead }: TypesetValues, title: string): void {
  for (const [at, sheet] of (Array.from(stack.children) as HTMLElement[]).entries()) {
    if (WITHOUT_HEAD.some(name => sheet.classList.contains(name))) continue
    runheadInto(sheet, runhead, sheet.dataset.chapter ?? '', title, at % 2 === 1)
  }
}

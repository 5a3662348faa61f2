/*
 * Builds a word processor document as a zip of XML parts that name one another by id. The
 * chapters, with the add-ons' pieces worked in, yield the notes first and then the body, and a
 * shared counts object goes along through every paragraph. The parts that depend on the body, such
 * as the numbering, are made after it. Title page, contents and chapters are joined as strings,
 * with page breaks between them, and a contents field takes the place of a chapter meant for it or
 * stands in front.
 */
import { placeOf, planWord } from '../../../common/export'
import { languageOf } from '../../../common/volume'
import { zip } from '../../files/zip'
import { HEAD, MAIN, footnotesPart, notesOf, numberingPart, settingsPart, stylesPart, type WordNotes } from './docxparts'
import { props, size, val, wordParagraph, worded, type Counts, type LaidPicture } from './docxtext'
import { esc, outlineOf, quoteRuleOf, spokenChapters, wordForm, type OutChapter, type Writing } from './shared'

// A document to go on working on in a word processor: what follows from its layout, such as the pages of the contents and
// the figures of the notes, is left to it.

const SCHEMAS = 'http://schemas.openxmlformats.org'
const OFFICE = `${SCHEMAS}/officeDocument/2006`
/** All are declared in every document, for the pieces of add-ons too. */
const SPACES = `${MAIN} xmlns:r="${OFFICE}/relationships" xmlns:wp="${SCHEMAS}/drawingml/2006/wordprocessingDrawing"`
  + ` xmlns:a="${SCHEMAS}/drawingml/2006/main" xmlns:pic="${SCHEMAS}/drawingml/2006/picture" xmlns:m="${OFFICE}/math"`

export function docx(writing: Writing): Uint8Array {
  const chapters = spokenChapters(writing.chapters, writing.pieces)
  const form = wordForm(writing.plan)
  // Ids 1 and 2 belong to styles and numbering, so pictures start at rId3. With two pictures they
  // get rId3 and rId4, and footnotes and settings follow as rId5 and rId6. The relations below
  // must count the same way, or the body points at the wrong part.
  const pictures = writing.pictures.map((picture, at): LaidPicture => ({ ...picture, rel: `rId${at + 3}` }))
  const notes = notesOf(chapters)
  const counts: Counts = { pictures: 0, lists: [], open: [] }
  // Must run before the list below is built: counts.lists starts out empty, and numberingPart
  // reads it once the paragraphs have been written.
  const text = documentPart({ ...writing, chapters }, pictures, notes, counts)
  return zip([
    { name: '[Content_Types].xml', data: typesPart(pictures) },
    { name: '_rels/.rels', data: relations([['rId1', 'officeDocument', 'word/document.xml'], ['rId2', ABOUT, 'docProps/core.xml']]) },
    { name: 'docProps/core.xml', data: aboutPart(writing.book) },
    { name: 'word/_rels/document.xml.rels', data: relations([
      ['rId1', 'styles', 'styles.xml'], ['rId2', 'numbering', 'numbering.xml'],
      ...pictures.map(({ rel, name }): Relation => [rel, 'image', `media/${name}`]),
      [`rId${pictures.length + 3}`, 'footnotes', 'footnotes.xml'], [`rId${pictures.length + 4}`, 'settings', 'settings.xml'],
    ]) },
    { name: 'word/styles.xml', data: stylesPart(form, quoteRuleOf(writing.book), languageOf(writing.book)) },
    { name: 'word/numbering.xml', data: numberingPart(counts.lists) },
    { name: 'word/footnotes.xml', data: footnotesPart(notes) },
    { name: 'word/settings.xml', data: settingsPart() },
    ...pictures.map(({ name, data }) => ({ name: `word/media/${name}`, data })),
    { name: 'word/document.xml', data: text },
  ])
}

type Relation = [id: string, type: string, target: string]
const ABOUT = `${SCHEMAS}/package/2006/relationships/metadata/core-properties`
/**
 * A short type such as 'styles' gets the office prefix; ABOUT is a whole address from another
 * schema and goes in as it stands.
 */
const relations = (list: readonly Relation[]) => `${HEAD}<Relationships xmlns="${SCHEMAS}/package/2006/relationships">${
  list.map(([id, type, target]) => `<Relationship Id="${id}" Type="${type === ABOUT ? type : `${OFFICE}/relationships/${type}`}" Target="${esc(target)}"/>`).join('')}</Relationships>`

/** What a folder or a word processor's window calls the file. */
const aboutPart = (book: Writing['book']) =>
  `${HEAD}<cp:coreProperties xmlns:cp="${SCHEMAS}/package/2006/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/">`
    + `<dc:title>${esc(book?.title)}</dc:title><dc:creator>${esc(book?.author)}</dc:creator><dc:language>${languageOf(book)}</dc:language></cp:coreProperties>`

const PICTURE_TYPES: Readonly<Record<string, string>> = { '.png': 'image/png', '.webp': 'image/webp' }

function typesPart(pictures: readonly LaidPicture[]): string {
  const kind = (extension: string, type: string) => `<Default Extension="${esc(extension)}" ContentType="${type}"/>`
  const own = (name: string, type = name) =>
    `<Override PartName="/word/${name}.xml" ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.${type}+xml"/>`
  // Each extension is declared once, however many pictures share it, since a package may not hold
  // two defaults for the same one. Whatever PICTURE_TYPES does not list counts as JPEG.
  const extensions = [...new Set(pictures.map(({ extension }) => extension))]
  return `${HEAD}<Types xmlns="${SCHEMAS}/package/2006/content-types">`
    + kind('rels', 'application/vnd.openxmlformats-package.relationships+xml') + kind('xml', 'application/xml')
    + `<Override PartName="/docProps/core.xml" ContentType="application/vnd.openxmlformats-package.core-properties+xml"/>`
    + own('document', 'document.main') + own('styles') + own('numbering') + own('footnotes') + own('settings')
    + `${extensions.map(extension => kind(extension.slice(1), PICTURE_TYPES[extension] ?? 'image/jpeg')).join('')}</Types>`
}

/** Next to no height: where the page before is full, a line of its own would stand on an empty one. */
const PAGE_BREAK = '<w:p><w:pPr><w:spacing w:before="0" w:after="0" w:line="20" w:lineRule="exact"/></w:pPr><w:r><w:br w:type="page"/></w:r></w:p>'
/**
 * The contents field gathers headings of levels 1 to 3, so this style is what brings chapter
 * titles into it.
 */
const TITLE = props('pPr', val('pStyle', 'Heading1'))

function documentPart({ chapters, book, plan }: Writing, laid: readonly LaidPicture[], notes: WordNotes, counts: Counts): string {
  const pictures = new Map(laid.map(picture => [picture.name, picture]))
  // A bookmark's name holds no blank and few characters, so it counts the chapters.
  const links = new Map(chapters.flatMap(({ id }, at) => id ? [[id, `ch${at + 1}`]] : []))
  const form = wordForm(plan)
  // Found by identity in the loop below, so it has to come from this same array.
  const place = plan?.contents ? placeOf('contents', chapters) : null
  const written = chapters.map((chapter, at) => {
    // The chapter set aside for the contents keeps its title, but its own blocks are not written.
    if (chapter === place) return (at ? PAGE_BREAK : '') + chapterTitle(chapter, at + 1) + contentsField(plan)
    const { blocks } = chapter.doc
    // The notes were made from the same chapters in the same order, so one index serves both.
    const context = { blocks, form, out: outlineOf(chapter, book, plan), pictures, counts, links, foots: notes.each[at] }
    // The first chapter gets no break: a title page or contents in front already ends with one.
    return (at ? PAGE_BREAK : '') + chapterTitle(chapter, at + 1) + blocks.map((block, index) => wordParagraph(block, index, context)).join('')
  })
  return `${HEAD}<w:document ${SPACES}><w:body>${titlePage(book, plan)}${place ? '' : contents(plan)}${written.join('')}</w:body></w:document>`
}

function chapterTitle({ id, title }: OutChapter, number: number): string {
  // An empty bookmark in front of the title, as a target for links. Its number must be the
  // chapter's place counted from 1, as in the links map: the third chapter is ch3 in both. A
  // chapter without an id has neither.
  const mark = id ? `<w:bookmarkStart w:id="${number}" w:name="ch${number}"/><w:bookmarkEnd w:id="${number}"/>` : ''
  return `<w:p>${TITLE}${mark}<w:r><w:t>${worded(title)}</w:t></w:r></w:p>`
}

function titlePage(book: Writing['book'], plan: Writing['plan']): string {
  // Without a title there is no title page, even if the plan asks for one and an author is known.
  if (!plan?.titlePage || !book?.title) return ''
  // A missing subtitle or author leaves no empty line, and a line without a given size sets none
  // of its own.
  const line = (text: string | undefined, half = 0) => text
    ? `<w:p>${props('pPr', val('jc', 'center'))}<w:r>${props('rPr', half ? size(half) : '')}<w:t>${worded(text)}</w:t></w:r></w:p>` : ''
  return line(book.title, 56) + line(book.subtitle, 32) + line(book.author) + PAGE_BREAK
}

function contents(plan: Writing['plan']): string {
  if (!plan?.contents) return ''
  return `<w:p>${TITLE}<w:r><w:t>${esc(planWord(plan.contentsHead, 'Contents'))}</w:t></w:r></w:p>${contentsField(plan)}${PAGE_BREAK}`
}

/** A field that the word processor fills when the document is opened. */
function contentsField(plan: Writing['plan']): string {
  const sign = (type: string, more = '') => `<w:r><w:fldChar w:fldCharType="${type}"${more}/></w:r>`
  // The order is fixed: begin, instruction, separator, the text shown until the field is filled,
  // end. The dirty mark asks for the update on opening.
  return `<w:p>${sign('begin', ' w:dirty="true"')}<w:r><w:instrText xml:space="preserve"> TOC \\o "1-3" \\h \\z \\u </w:instrText></w:r>${sign('separate')}`
    + `<w:r><w:t>${esc(planWord(plan?.contentsWait, 'Update this field to build the contents (F9).'))}</w:t></w:r>${sign('end')}</w:p>`
}

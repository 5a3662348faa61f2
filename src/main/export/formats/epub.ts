import { createHash } from 'node:crypto'
import { HEADS, SOFT, type SpokenRun } from '../../../common/editor'
import { languageOf } from '../../../common/volume'
import { zip } from '../../files/zip'
import { languages, markedChapter, styles } from './body'
import { esc, outlineOf, spokenChapters, type OutChapter, type Writing } from './shared'

// The book for reading devices: a package in which every chapter is a file. Shops look into it and refuse what is not in order.

const HEAD = '<?xml version="1.0" encoding="UTF-8"?>'
const SPACES = 'xmlns="http://www.w3.org/1999/xhtml" xmlns:epub="http://www.idpf.org/2007/ops"'
const CONTAINER = `${HEAD}<container version="1.0" xmlns="urn:oasis:names:tc:opendocument:xmlns:container"><rootfiles>`
  + '<rootfile full-path="OEBPS/content.opf" media-type="application/oebps-package+xml"/></rootfiles></container>'

const CSS = `body { margin: 0 1em; }
h1 { margin: 2em 0 1.5em; font-size: 1.5em; font-weight: normal; text-align: center; }
p { margin: 0; text-indent: 1.4em; text-align: justify; }
p:first-of-type, h1 + p { text-indent: 0; }
hr { border: 0; border-top: 1px solid currentColor; margin: 1.2em 0; }
h2, h3, h4 { text-align: left; margin: 1.6em 0 0.5em; line-height: 1.24; }
h2 { font-size: 1.35em; }
h3 { font-size: 1.16em; }
h4 { font-size: 1.04em; }
h2 + p, h3 + p, h4 + p { text-indent: 0; }
`

const PICTURE_TYPES: Readonly<Record<string, string>> = { '.png': 'image/png', '.webp': 'image/webp' }
const typeOf = (extension: string) => PICTURE_TYPES[extension] ?? 'image/jpeg'

/**
 * Not every reading device knows WebP. A shop refuses a package that names no picture of an older kind to show instead, which is this
 * one and shows nothing, and one that calls a WebP its cover in the new way.
 */
const INSTEAD = {
  id: 'instead', name: 'instead.png',
  data: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAAC0lEQVR42mNgAAIAAAUAAen63NgAAAAASUVORK5CYII=', 'base64'),
}
const isNew = (picture: { extension: string }) => picture.extension === '.webp'

/** A chapter's file in the package. */
interface Part {
  id: string
  file: string
  /** What the contents call it. */
  title: string
  text: string
}

export function epub(writing: Writing): Uint8Array {
  const { book, pictures, cover } = writing
  const language = languageOf(book)
  const parts = partsOf(writing, language)
  return zip([
    { name: 'mimetype', data: 'application/epub+zip', store: true },
    { name: 'META-INF/container.xml', data: CONTAINER },
    { name: 'OEBPS/style.css', data: styles(CSS, book) },
    { name: 'OEBPS/nav.xhtml', data: navigation(parts, language) },
    { name: 'OEBPS/content.opf', data: packageOf(writing, parts, language) },
    ...[...pictures, ...pictures.some(isNew) ? [INSTEAD] : []].map(({ name, data }) => ({ name: `OEBPS/${name}`, data })),
    ...cover ? [{ name: `OEBPS/cover${cover.extension}`, data: cover.data }] : [],
    ...parts.map(({ file, text }) => ({ name: `OEBPS/${file}`, data: text })),
  ])
}

const fileAt = (at: number) => `ch${String(at + 1).padStart(3, '0')}.xhtml`

function partsOf({ chapters, book, plan, pictures, pieces }: Writing, language: string): Part[] {
  const packed = new Map(pictures.map(picture => [picture.name, { ...picture, href: picture.name }]))
  const links = new Map(chapters.flatMap(({ id }, at) => id ? [[id, fileAt(at)]] : []))
  return spokenChapters(chapters, pieces).map((chapter, at) => {
    const title = titleOf(chapter, at)
    const body = markedChapter(chapter, { epub: true, rank: 1, out: outlineOf(chapter, book, plan), pictures: packed, links, series: '' })
    return {
      id: `ch${at + 1}`, file: fileAt(at), title,
      text: `${HEAD}<html ${SPACES}${languages(language)}><head><title>${esc(title)}</title>`
        + `<link rel="stylesheet" type="text/css" href="style.css"/></head><body>${body}\n</body></html>`,
    }
  })
}

/** Contents need a name for every chapter: its title, else its first heading, else its place. */
function titleOf({ title, doc }: OutChapter, at: number): string {
  const heads = doc.blocks.filter(({ form }) => (HEADS as readonly unknown[]).includes(form))
  const said = heads.map(({ runs }) => runs.map((run: SpokenRun) => run.o ? '' : run.t).join('').replaceAll(SOFT, ' '))
  return [title, ...said].find(shows) ?? String(at + 1)
}

/** Whether anything is left of a text in a file. */
const shows = (text: string | undefined) => esc(text).trim() !== ''

function navigation(parts: readonly Part[], language: string): string {
  const rows = parts.map(({ file, title }) => `<li><a href="${file}">${esc(title)}</a></li>`)
  return `${HEAD}<html ${SPACES} xml:lang="${language}"><head><title>Navigation</title></head><body><nav epub:type="toc"><ol>${rows.join('')}</ol></nav></body></html>`
}

/** The list of all that is in the package, with what a library shows of the book. */
function packageOf({ chapters, book, pictures, cover }: Writing, parts: readonly Part[], language: string): string {
  const item = (id: string, file: string, type: string, more: { properties?: string; fallback?: string } = {}) => {
    const told = Object.entries(more).map(([name, value]) => value && ` ${name}="${value}"`)
    return `<item id="${id}" href="${esc(file)}" media-type="${type}"${told.join('')}/>`
  }
  const title = [book?.title, chapters[0]?.title].find(shows) ?? 'Untitled'
  return `${HEAD}<package xmlns="http://www.idpf.org/2007/opf" version="3.0" unique-identifier="bookid"><metadata xmlns:dc="http://purl.org/dc/elements/1.1/">`
    + `<dc:identifier id="bookid">${identifier(book?.title)}</dc:identifier><dc:title>${esc(title)}</dc:title>`
    + (shows(book?.subtitle) ? `<dc:title id="sub">${esc(book!.subtitle)}</dc:title>` : '')
    + (shows(book?.author) ? `<dc:creator>${esc(book!.author)}</dc:creator>` : '')
    + `<dc:language>${language}</dc:language><meta property="dcterms:modified">2026-01-01T00:00:00Z</meta>`
    + `${cover && isNew(cover) ? '<meta name="cover" content="cover"/>' : ''}</metadata><manifest>`
    + item('nav', 'nav.xhtml', 'application/xhtml+xml', { properties: 'nav' }) + item('css', 'style.css', 'text/css')
    + (cover ? item('cover', `cover${cover.extension}`, typeOf(cover.extension), isNew(cover) ? {} : { properties: 'cover-image' }) : '')
    + parts.map(({ id, file, text }) => item(id, file, 'application/xhtml+xml', { properties: foreignIn(text) })).join('')
    + pictures.map((picture, at) => item(`pic${at + 1}`, picture.name, typeOf(picture.extension), isNew(picture) ? { fallback: INSTEAD.id } : {})).join('')
    + (pictures.some(isNew) ? item(INSTEAD.id, INSTEAD.name, 'image/png') : '')
    + `</manifest><spine>${parts.map(({ id }) => `<itemref idref="${id}"/>`).join('')}</spine></package>`
}

/** What a chapter holds beside text; only an add-on's piece can bring it. */
const foreignIn = (text: string) =>
  [['math', 'mathml'], ['svg', 'svg']].flatMap(([tag, name]) => new RegExp(`<(?:[\\w.-]+:)?${tag}[\\s/>]`).test(text) ? [name] : []).join(' ')

/**
 * By this a reader's library knows the book again, so it is made of the title alone and never changes. A title without a
 * Latin letter or digit would leave nothing of itself.
 */
function identifier(title = 'buch'): string {
  const left = !title || /\w/.test(title) ? title.replace(/\W+/g, '-').toLowerCase() : createHash('sha256').update(title).digest('hex').slice(0, 12)
  return `calvenor-${left}`
}

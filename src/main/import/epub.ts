import { type Block, type Run } from '../../common/editor'
import type { OutlineEntry, SaidSettings } from '../../common/importing'
import { MAX_NAME } from '../../common/names'
import type { Failure } from '../../common/records'
import { unzip } from '../files/zip'
import { finished, noDrops, titleOf, type Imported } from './result'
import { looksOf, markClasses } from './stylesheet'
import { attr, contentOf, ENTITIES } from './xhtml'
import { markupText, walk } from './xml'

// E-books. They state their own chapters: the spine says which files there are and in which order, the navigation what
// each is called. So every file is a chapter, and the document is cut there.

type Files = ReadonlyMap<string, Uint8Array>
interface Item { path: string; type: string; props: string }
interface Package { items: Map<string, Item>; spine: Item[]; ncx?: Item; title: string; language: string }

export function readEpub(bytes: Uint8Array): Imported | Failure {
  const archive = unzip(bytes)
  if ('error' in archive) return archive
  const { files } = archive
  const root = rootOf(files)
  const book = root === null ? null : packageOf(markupText(files.get(root)), folderOf(root))
  const spine = book?.spine.filter(({ path }) => files.has(path)) ?? []
  if (!book || !spine.length) return { error: { code: 'noEpub' } }
  const locked = lockedIn(markupText(files.get('META-INF/encryption.xml')))
  if (spine.some(({ path }) => locked.has(path))) return { error: { code: 'encrypted' } }

  const titles = titlesOf(files, book)
  const sheets = [...book.items.values()].filter(({ type }) => type === 'text/css').map(({ path }) => markupText(files.get(path)))
  const classes = markClasses(sheets)
  const drops = noDrops()
  const blocks: Block[] = []
  const outline: OutlineEntry[] = []
  const notes = new Map<string, Run[]>()
  spine.forEach(({ path }, index) => {
    const source = markupText(files.get(path))
    // Two files both call their first note 1.
    const content = contentOf(source, drops, `${index}-`, classes, file => resolve(folderOf(path), file) === path)
    for (const [id, runs] of content.notes) notes.set(id, runs)
    const [first] = content.blocks
    // Some programs write a chapter's name as a plain paragraph, and only the navigation tells that it is one.
    const own = first && (content.head === 0 || closed(titleOf(first.runs)) === closed(titles.get(path) ?? '')) ? titleOf(first.runs) : ''
    const title = own || titles.get(path) || headTitle(source) || bare(path)
    outline.push({ at: blocks.length, level: 1, title })
    // A heading that holds nothing but a note's number is given its words.
    if (!own && content.head === 0) first.runs.unshift({ t: title })
    else if (!own) blocks.push({ form: 'h1', runs: [{ t: title }] })
    blocks.push(...content.blocks)
  })
  return finished({ blocks, outline, drops, notes, settings: settingsOf(book, sheets) })
}

/** The files that a shop's lock has made unreadable. Many a book locks its typefaces alone. */
function lockedIn(list: string): Set<string> {
  const locked = new Set<string>()
  walk(list, { open(name, tag) { if (name.endsWith('CipherReference')) locked.add(resolve('', attr(tag, 'URI'))) }, close() {}, text() {} })
  return locked
}

/** A reference inside the package as the name of an entry; empty where it names none. Nothing is ever looked up on a disk. */
export function resolve(base: string, reference: string): string {
  let path = reference.split('#')[0].split('?')[0]
  if (!path) return ''
  try { path = decodeURIComponent(path) } catch { /* as written */ }
  const steps: string[] = []
  for (const step of (path.startsWith('/') ? path : base + path).split('/')) {
    if (step === '..') steps.pop()
    else if (step && step !== '.') steps.push(step)
  }
  return steps.join('/')
}
const folderOf = (path: string): string => path.slice(0, path.lastIndexOf('/') + 1)
const bare = (path: string): string => path.slice(path.lastIndexOf('/') + 1).replace(/(?!^)\.[^.]*$/, '')

/** The package document: the one the container names, else the first there is. */
function rootOf(files: Files): string | null {
  let named = ''
  walk(markupText(files.get('META-INF/container.xml')), { open(name, tag) { if (name === 'rootfile') named ||= attr(tag, 'full-path') }, close() {}, text() {} })
  return files.has(named) ? named : [...files.keys()].find(name => /\.opf$/i.test(name)) ?? null
}

function packageOf(source: string, base: string): Package {
  const items = new Map<string, Item>()
  const spine: string[] = []
  const metadata = new Map<string, string>()
  let toc = ''
  let said: string | null = null
  walk(source, {
    open(written, tag) {
      const name = written.replace(/^opf:/, '')
      if (name === 'item') {
        const id = attr(tag, 'id')
        if (id) items.set(id, { path: resolve(base, attr(tag, 'href')), type: attr(tag, 'media-type').toLowerCase(), props: attr(tag, 'properties') })
      } else if (name === 'itemref') {
        // What is reached by a link alone is no chapter.
        if (attr(tag, 'linear').toLowerCase() !== 'no') spine.push(attr(tag, 'idref'))
      } else if (name === 'spine') toc ||= attr(tag, 'toc')
      const field = /^(?:dc:)?(title|language)$/i.exec(written)?.[1].toLowerCase()
      // Only the first counts; a second title is a subtitle.
      if (field && !metadata.has(field)) { said = field; metadata.set(field, '') }
    },
    close(written) { if (said && written.toLowerCase().endsWith(said)) said = null },
    text(text) { if (said) metadata.set(said, metadata.get(said)! + text) },
  }, { entities: ENTITIES })
  return {
    items, spine: spine.flatMap(id => items.get(id) ?? []),
    ncx: items.get(toc) ?? [...items.values()].find(({ type }) => type === 'application/x-dtbncx+xml'),
    title: metadata.get('title') ?? '', language: metadata.get('language') ?? '',
  }
}

/** What the navigation calls each file. Old packages have one kind, new ones the other, many both; the new one goes first. */
function titlesOf(files: Files, { items, ncx }: Package): Map<string, string> {
  const nav = [...items.values()].find(({ props }) => props.split(/\s+/).includes('nav'))
  return new Map([
    ...ncx ? ncxTitles(markupText(files.get(ncx.path)), folderOf(ncx.path)) : [],
    ...nav ? navTitles(markupText(files.get(nav.path)), folderOf(nav.path)) : [],
  ])
}

const onOneLine = (text: string): string => text.replace(/\s+/g, ' ').trim()
/** Without its blanks: a navigation leaves out the line breaks of a title. */
const closed = (text: string): string => text.replace(/\s+/g, '')

/** Keeps a file's first title: the chapter comes in front of the sections in it. */
function name(titles: Map<string, string>, path: string, title: string): void {
  const said = onOneLine(title)
  if (path && said && !titles.has(path)) titles.set(path, said)
}

function navTitles(source: string, base: string): Map<string, string> {
  const lists: { toc: boolean; titles: Map<string, string> }[] = []
  const loose = new Map<string, string>()
  let link: { path: string; title: string } | null = null
  let open = false
  walk(source, {
    open(written, tag) {
      const element = written.toLowerCase()
      if (element === 'nav') { lists.push({ toc: /\btoc\b/.test(attr(tag, 'epub:type')), titles: new Map() }); open = true }
      if (element === 'a') link = { path: resolve(base, attr(tag, 'href')), title: '' }
    },
    close(written) {
      const element = written.toLowerCase()
      if (element === 'a' && link) { name(open ? lists.at(-1)!.titles : loose, link.path, link.title); link = null }
      if (element === 'nav') open = false
    },
    text(text) { if (link) link.title += text },
  }, { entities: ENTITIES })
  // Others list pictures.
  return (lists.find(({ toc }) => toc) ?? lists[0])?.titles ?? loose
}

function ncxTitles(source: string, base: string): Map<string, string> {
  const titles = new Map<string, string>()
  let label = ''
  let labelled = false
  walk(source, {
    open(written, tag) {
      const element = written.toLowerCase().replace(/^ncx:/, '')
      if (element === 'navlabel') { labelled = true; label = '' }
      if (element === 'content') { name(titles, resolve(base, attr(tag, 'src')), label); label = '' }
    },
    close(written) { if (written.toLowerCase().endsWith('navlabel')) labelled = false },
    text(text) { if (labelled) label += text },
  }, { entities: ENTITIES })
  return titles
}

/** The title in the head of a chapter file. */
function headTitle(source: string): string {
  let title = ''
  let state: 'before' | 'in' | 'behind' = 'before'
  walk(source.slice(0, /<body[\s>]/i.exec(source)?.index), {
    open(written) { if (state === 'before' && written.toLowerCase() === 'title') state = 'in' },
    close(written) { if (written.toLowerCase() === 'title') state = 'behind' },
    text(text) { if (state === 'in') title += text },
  }, { entities: ENTITIES })
  return onOneLine(title)
}

/** What the package says of the volume, cut to what a volume takes. */
function settingsOf({ title, language }: Package, sheets: readonly string[]): SaidSettings {
  const named = title.replace(/<[^>]*>/g, '').replace(/\s+/g, ' ').replace(/[\0-\x1F]/g, '').trim()
  // A letter may take several units, and is kept whole or not at all.
  const cut = new Intl.Segmenter().segment(named).containing(MAX_NAME)?.index
  const tongue = tongueOf(language)
  return { ...looksOf(sheets), ...named && { title: named.slice(0, cut).trimEnd() }, ...tongue && { language: tongue } }
}

/** The dictionary that a package's language means. */
export function tongueOf(language: string): string {
  const said = language.trim().toLowerCase()
  return /^(?:de|ger)/.test(said) ? 'de-DE' : said.startsWith('en') ? 'en-US' : ''
}

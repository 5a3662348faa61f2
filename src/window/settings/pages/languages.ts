/*
 * Lists the language packages and lets the author fetch or drop them. The page is drawn from what
 * readPacks last stored; nothing here reads the list again after a fetch or a drop, so that has to
 * happen before the next paint. Download steps arrive through one callback and are handed on to
 * the rows on offer. Two values outlive a paint: `back` carries the focus to a row built anew, and
 * `asked` tells which rows show a running download.
 */
import { api, askDialog, el, number, showStrip, t } from '../../page'
import { button, onLoading, percentOf, progressBar, signButton, type LoadStep } from '../controls'
import { run, state } from '../state'
import type { ListPage } from './listpage'

// The language packages: which lie on this machine, what each weighs and which volumes need it. A row is an offer, then
// a measure while the package comes, then a name with a bin.

type Pack = Awaited<ReturnType<typeof api.grammar.packs>>[number]

let packs: readonly Pack[] = []
/** The row whose first button takes the focus after the next paint. */
let back: string | null = null
/** What this window asked to fetch; nothing for a download begun elsewhere. */
const asked = new Set<string>()

export async function readPacks(): Promise<void> { packs = await api.grammar.packs() }
/**
 * Has to run when a download is over: tags left behind would keep a later one, begun elsewhere,
 * from showing on the other rows after a repaint.
 */
export const loadEnded = (): void => asked.clear()

const nameOf = (tag: string) => t(`set.language.${tag}`)
/**
 * A book whose languages are not a list counts as using none.
 */
const writtenIn = (tag: string) => state.ctx.books.filter(({ languages }) => Array.isArray(languages) && languages.includes(tag))

/**
 * A package that is here, weighs 0 and is used by two books gives two parts: that it is here, and
 * the number of books.
 */
function facts({ tag, there, weight }: Pack): string {
  const books = writtenIn(tag)
  return [
    t(there ? 'set.langs.here' : 'set.langs.away'),
    weight > 0 && t('dialog.setup.weight', { size: number(weight) }),
    books.length === 1 && t('set.langs.inOne', { name: books[0].title }),
    books.length > 1 && t('set.langs.inMany', { count: number(books.length) }),
  ].filter(Boolean).join(' · ')
}

export function languageNodes(): ListPage {
  const section = el('section', 'group')
  const heading = section.appendChild(el('h2', 'cardtitle', t('set.langs.packs')))
  heading.append(' ', el('span', 'many', t('set.langs.count', { count: number(packs.filter(({ there }) => there).length), all: number(packs.length) })))
  section.append(el('p', 'hint grouphint', t('set.langs.packs.hint')))
  const listeners: ((step: LoadStep) => void)[] = []
  const rows = packs.map(pack => rowOf(pack, listeners))
  section.appendChild(el('div', 'card')).append(...rows)
  // The pane clears this callback before it builds a page, so it is set at every build. One
  // callback serves all rows, since `listeners` was filled by rowOf just before.
  onLoading(step => { for (const hear of listeners) hear(step) })

  const at = packs.findIndex(({ tag }) => tag === back)
  // Used up by this paint, so that a later one does not pull the focus back here.
  back = null
  // The pane lays the page into the window first.
  if (at >= 0) queueMicrotask(() => rows[at].querySelector('button')?.focus())
  return { bar: null, nodes: [section] }
}

/**
 * A package that is here gets a bin if it was fetched, and otherwise no control. One that is away
 * gets a button with a hidden measure beside it, which joins `listeners`.
 */
function rowOf(pack: Pack, listeners: ((step: LoadStep) => void)[]): HTMLElement {
  const { tag, there, weight, fetched } = pack
  const name = nameOf(tag)
  const row = el('div', 'row pack')
  const words = row.appendChild(el('div', 'rowtext'))
  words.append(el('span', 'packname', name), el('span', 'hint', facts(pack)))
  const place = row.appendChild(el('div', 'control offer'))
  if (there) {
    if (!fetched) return row
    const bin = signButton('delete', t('set.langs.drop', { name }), 'iconbtn bin')
    bin.addEventListener('click', () => void run(dropLang(tag)))
    place.append(bin)
    return row
  }
  // There is no server to fetch it from.
  if (!weight) return row

  const get = button('btn', t('set.langs.get'))
  get.setAttribute('aria-label', t('set.langs.getOne', { name }))
  const { bar, show } = progressBar(t('set.langs.getOne', { name }))
  const note = el('span', 'hint')
  bar.hidden = note.hidden = true
  place.append(get, bar, note)
  // Nothing in the row brings the button back; that takes a new paint of the page.
  const measure = (percent: number, done: string, all: string) => {
    const text = t('set.grammar.loading', { done, all })
    get.hidden = true
    bar.hidden = note.hidden = false
    show(percent, text)
    note.textContent = text
  }
  const begin = () => measure(0, number(0), number(weight))
  // Bytes to millions with one decimal: 12345678 / 1e5 rounds to 123, and a tenth of that is 12.3.
  // `weight` is shown as it stands.
  const millions = (bytes: number) => number(Math.round(bytes / 1e5) / 10)
  listeners.push(step => {
    // A step that names no tag moves the measure of every row that listens.
    if (!step.tag || step.tag === tag) measure(percentOf(step), millions(step.transferred), millions(step.total))
  })
  get.addEventListener('click', () => {
    begin()
    // The pressed button was just hidden and cannot keep the focus.
    bar.focus()
    back = tag
    asked.add(tag)
    state.grammar.busy = true
    void run(api.grammar.fetch([tag]))
  })
  // A repaint during a download starts the measure at 0 until the next step comes. With nothing
  // asked for here, the download began elsewhere and its tag is not known, so every row on offer
  // shows it.
  if (state.grammar.busy && (!asked.size || asked.has(tag))) begin()
  return row
}

async function dropLang(tag: string): Promise<void> {
  const name = nameOf(tag)
  const books = writtenIn(tag)
  if (books.length) {
    const sure = await askDialog('confirm', {
      title: 'set.langs.used.title', body: books.length === 1 ? 'set.langs.used.one' : 'set.langs.used.many', confirm: 'set.langs.used.confirm',
      values: { name, book: books[0].title, count: books.length }, severe: true,
    })
    if (!sure) return
  }
  // The end is told before the answer comes, and paints this page.
  back = tag
  const answer = await api.grammar.drop(tag)
  if ('error' in answer) {
    // The package is still there, so a later paint has no reason to move the focus to its row.
    back = null
    return showStrip('set.langs.dropFailed', { name, message: answer.error })
  }
  showStrip('set.langs.dropped', { name })
}

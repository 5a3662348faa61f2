import type { VolumeKind } from '../../../common/records'
import { el, iconSpan, number, paintAtRest, run, t, watchPresses } from '../../page'
import { change, fill, settings, state, viewBox } from '..'
import { openMenu } from './card'
import { acceptDocuments, kindAt } from './ghost'
import { focusBook } from './placing'
import { newBook, openBook } from './opening'
import { books, kindsOf, reloadBooks } from './shelf'
import { bookTile, newBookTile } from './tile'
import './volumes.css'

// The volume view: the shelf of the open project, its books above and its binders below.

export { editBook, importAsNew, newBook, openBook } from './opening'
export { kindsOf, reloadBooks } from './shelf'

const view = viewBox('books')
const title = el('h1', 'view-title')
const cats = el('div', 'view-body cats')

type Category = keyof typeof settings.shelfShut
const KINDS: Record<Category, VolumeKind> = { books: 'book', binders: 'binder' }

const paintBooks = (): void => paintAtRest(drawBooks)

function drawBooks(): void {
  title.textContent = state.project?.name ?? ''
  const held = cats.contains(document.activeElement) ? document.activeElement!.closest<HTMLElement>('.cathead, .pcard') : null
  const cat = held?.closest<HTMLElement>('.cat')?.dataset.cat as Category | undefined
  const at = held ? [...held.parentElement!.children].indexOf(held) : 0
  // A paint gives the keyboard back to where it stood, as it was seen there; the author may have scrolled on since.
  const stay = { preventScroll: true, focusVisible: held?.matches(':focus-visible') }
  cats.replaceChildren(...(state.project ? (Object.keys(KINDS) as Category[]).map(category) : []))
  if (!held || !cat) return
  const { book } = held.dataset
  if (book && focusBook(book, stay)) return
  // Where the volume has gone, the keyboard goes on from the one that took its place.
  const tiles = cats.querySelectorAll<HTMLElement>(`[data-cat="${cat}"] [data-book]`)
  const next = book ? tiles[Math.min(at - 1, tiles.length - 1)] : undefined
  const goOn = next ?? headOf(cat)
  goOn?.focus(stay)
}

const headOf = (cat: Category) => cats.querySelector<HTMLElement>(`[data-cat="${cat}"] > .cathead`)

function category(cat: Category): HTMLElement {
  const kind = KINDS[cat]
  const volumes = kindsOf(kind)
  const shut = settings.shelfShut[cat]
  const head = el('button', 'cathead')
  head.type = 'button'
  head.setAttribute('aria-expanded', String(!shut))
  head.append(iconSpan('expand_more'), el('span', 'catname', t(`books.cat.${cat}`)), el('span', 'catcount', number(volumes.length)))
  head.addEventListener('click', () => void run('Folding a category', foldShelf(cat)))
  const grid = el('div', 'grid')
  grid.append(newBookTile(kind), ...volumes.map(bookTile))
  const section = el('section', 'cat')
  Object.assign(section.dataset, { cat, shut })
  section.append(head, grid)
  return section
}

async function foldShelf(cat: Category): Promise<void> {
  await change('shelfShut', { ...settings.shelfShut, [cat]: !settings.shelfShut[cat] })
  headOf(cat)?.focus()
}

/** A right-click beside the tiles offers new volumes, the kind under the pointer first. */
function surfaceMenu(event: MouseEvent): void {
  const kinds: VolumeKind[] = kindAt(event) === 'binder' ? ['binder', 'book'] : ['book', 'binder']
  openMenu(event.clientX, event.clientY, ['books.surface', { volume: kinds[0] }], kinds.map(kind => ({ id: kind, icon: 'add', label: t('books.new', null, kind), act: () => newBook(kind) })))
}

/** Gives the keyboard to a volume, else to the first there is, else to the tile that makes one. */
function focusVolume(dir: string | null, focusVisible?: boolean): void {
  const options = { focusVisible }
  if (!dir || !focusBook(dir, options)) (cats.querySelector<HTMLElement>('[data-book]') ?? cats.querySelector<HTMLElement>('.pcard'))?.focus(options)
}

const head = el('div', 'view-head')
head.append(title, el('div', 'view-actions'))
view.append(head, cats)
view.addEventListener('contextmenu', surfaceMenu)
acceptDocuments(view)
watchPresses()

fill('shelf', { paint: paintBooks, reloadBooks, books: () => books, openBook, focusVolume })

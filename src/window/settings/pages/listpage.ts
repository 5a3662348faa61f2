import { el, findBox, needleOf, t } from '../../page'
import { refresh } from '../state'

// The shape the list pages share: a standing bar with the way in first, the count, and the page's search field at its
// right end; the list under it. A search repaints count and list and never the bar, so the caret stays.

export interface ListPage { bar: HTMLElement | null; nodes: HTMLElement[] }

/** What is searched for on each page; it outlives the page and is written nowhere. */
const typed: Record<string, string> = {}

export interface Drawn { count: string; nodes: Node[] }
export interface Standing extends ListPage { bar: HTMLElement; list: HTMLElement; paint(): void; focusFind(): void }

/** Lays out a page by the stem of its texts; `draw` is asked at the start, at every search and by `paint`. */
export function listPage(stem: string, wayIn: readonly Node[], draw: (needle: string) => Drawn): Standing {
  const bar = el('div', 'bar')
  const said = el('span', 'count')
  const list = el('div', 'list')
  const box = findBox(`${stem}.find`, typed[stem] ?? '', text => {
    typed[stem] = text
    paint()
    // The rows a search brings are built anew and show nothing yet.
    refresh()
  })
  bar.append(...wayIn, said, box)
  const paint = () => {
    const { count, nodes } = draw(needleOf(typed[stem] ?? ''))
    said.textContent = count
    list.replaceChildren(...nodes)
  }
  paint()
  return { bar, list, nodes: [list], paint, focusFind: () => box.querySelector('input')!.focus() }
}

/** How many there are, or how many of all match; nothing while there is none. */
export function counted(stem: string, shown: number, all: number, needle: string, write: (value: number) => string = String): string {
  if (!all) return ''
  if (needle) return t(`${stem}.found`, { count: write(shown), all: write(all) })
  return all === 1 ? t(`${stem}.one`) : t(`${stem}.count`, { count: write(all) })
}

/** An empty page: what is so, and the way in. */
export function emptyBox(stem: string): HTMLElement {
  const box = el('div', 'card emptybox')
  box.append(el('p', '', t(`${stem}.empty`)), el('p', 'hint', t(`${stem}.empty.hint`)))
  return box
}

export const lone = (key: string): HTMLElement => el('p', 'countline', t(key))

/** The page's own entry in the rail, where the keyboard goes when the page has nothing left to stand on. */
export const focusEntry = (): void => document.querySelector<HTMLElement>('.cats [tabindex="0"]')?.focus()

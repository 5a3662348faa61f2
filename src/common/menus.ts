// Where menus open, and what of them the program lays itself. The window draws its menus by these tables, and the main process
// judges by them what an add-on lays there.

/** Where a context menu opens that takes the rows of add-ons. */
export const CONTEXT_PLACES = [
  'sheet', 'selection', 'note', 'desk', 'tree.chapter', 'tree.section', 'tree.surface', 'library.tile', 'library.surface', 'books.tile', 'books.surface',
] as const
/** With the id of a kind behind it, the place of an element's own menu. */
export const CONTEXT_ELEMENT = 'element:'
export type ContextPlace = (typeof CONTEXT_PLACES)[number] | `${typeof CONTEXT_ELEMENT}${string}`

/** A row that opens a list. Into one that `takes`, an add-on may lay rows of its own. */
export interface ContextList { id: string; on: readonly ContextPlace[]; icon: string; label: string; takes: boolean }
export const CONTEXT_OWN: readonly ContextList[] = [
  { id: 'edit', on: ['tree.chapter', 'tree.section'], icon: 'edit_note', label: 'menu.edit', takes: true },
  { id: 'move', on: ['tree.chapter', 'tree.section'], icon: 'swap_vert', label: 'menu.move', takes: true },
  { id: 'role', on: ['tree.chapter'], icon: 'auto_stories', label: 'menu.role', takes: false },
]

type View = 'books' | 'manuscript'
/**
 * The menus of the title bar: the views over which each stands, and those in which it takes the rows of add-ons. Over the
 * shelf a file is a whole volume, and what an add-on lays in that menu means the manuscript.
 */
export const MENU_OWN = [
  { id: 'project', at: ['books', 'manuscript'], takes: ['books', 'manuscript'], label: 'menu.project' },
  { id: 'file', at: ['books', 'manuscript'], takes: ['manuscript'], label: 'menu.file' },
  { id: 'view', at: ['manuscript'], takes: ['manuscript'], label: 'menu.view' },
] as const satisfies readonly { id: string; at: readonly View[]; takes: readonly View[]; label: string }[]
export type MenuId = (typeof MENU_OWN)[number]['id']

/** What an add-on's row says of itself; `checked` makes it a switch, and `ask` leaves both answers to a script in the page. */
export interface AddedItem { id: string; label: string | Record<string, string>; icon?: string; checked?: boolean | 'ask' | null; when?: boolean }

/** A row of an add-on's as a window draws it. */
export interface AddedRow extends AddedItem {
  owner: string
  name: string
  /** Whether its script runs in the window's own page. */
  editor: boolean
  items: AddedItem[] | null
}
export interface AddedContextRow extends AddedRow { on: string[]; group: string | null }
export interface AddedMenuRow extends AddedRow { menu: string }

/*
 * Builds the rows of a title bar menu from the state at the moment of asking: menusHere picks the
 * menus by view, and menuItems calls the builder that ROWS holds for one of them. Nothing is kept
 * between calls, so a changed view or half shows at the next opening.
 */
import { MENU_OWN, type MenuId } from '../../../common/menus'
import type { VolumeKind } from '../../../common/records'
import { keyHint, t } from '../../page'
import type { Entry, FloatingItem } from '../../page/floating'
import { panels, state } from '../../working'
import { kindOf } from '../../../common/volume'
import { desk } from '../state'
import { columnRows } from '../tools'
import { menuAct } from './acts'

// The menus of the title bar, from coarse to fine, and what stands in them. A row with nothing to act on is left out.

/** The menus that stand over the view the author is in. */
export const menusHere = (): MenuId[] => MENU_OWN.filter(({ at }) => at.some(view => view === state.view)).map(({ id }) => id)

/**
 * One object shared by all the menus, so it must not be changed in place.
 */
const LINE: FloatingItem = { separator: true }
/**
 * The id finds both the key hint and the action. An id without an entry in MENU_ACTIONS, such as
 * uiScale, does nothing when called, without an error.
 */
const row = (id: string, icon: string | undefined, label: string, kind?: VolumeKind | null): Entry =>
  ({ id, icon, label: t(label, null, kind), shortcut: keyHint(id), act: () => menuAct(id) })

const projectRows = (): FloatingItem[] => [
  row('projectSettings', 'tune', 'menu.projectSettings'),
  row('projectFolder', 'folder_open', 'menu.projectFolder'),
  row('backupNow', 'backup', 'menu.backupNow'),
  LINE,
  row('newBook', 'note_add', 'books.new', 'book'),
  row('newBinder', 'create_new_folder', 'books.new', 'binder'),
  LINE,
  row('switchProject', 'swap_horiz', 'menu.switchProject'),
]

/**
 * Only the view named books gets the two import rows; every other view falls to the chapter rows.
 */
const fileRows = (): FloatingItem[] => state.view === 'books' ? [
  row('importBook', 'note_add', 'import.new', 'book'),
  row('importBinder', 'create_new_folder', 'import.new', 'binder'),
] : [
  row('newChapter', 'note_add', 'menu.newChapter', kindOf(state.book)),
  row('newSection', 'create_new_folder', 'menu.newSection'),
  LINE,
  row('import', 'download', 'import.menu'),
  row('export', 'upload', 'export.menu'),
]

/**
 * The three rows for halves need more than one entry in desk.halves; with one, an empty list is
 * spread and they vanish. The rows for columns and scale carry inner items, which replace nothing
 * else of the row.
 */
const viewRows = (): FloatingItem[] => [
  row('tree', 'menu_open', 'menu.chapterTree'),
  row('annex', 'dock_to_left', 'menu.annex'),
  row('finds', panels.get('finds')?.icon, 'menu.finds'),
  row('focus', 'center_focus_strong', 'menu.focus'),
  ...desk.halves.length > 1 ? [
    row('half', 'vertical_split', 'menu.half'),
    row('swapHalves', 'swap_horiz', 'menu.swapHalves'),
    row('closeHalf', 'close', 'menu.closeHalf'),
  ] : [],
  LINE,
  { ...row('sheetColumns', 'draft', 'tool.columns'), items: columnRows() },
  { ...row('uiScale', 'fit_screen', 'menu.uiScale'), items: ['zoomIn', 'zoomOut', 'zoomReset'].map(id => row(id, undefined, `menu.${id}`)) },
  LINE,
  row('tools', 'tune', 'menu.tools'),
  row('panels', 'tune', 'menu.panels'),
]

/**
 * The Record type makes the compiler ask for a builder as soon as MenuId gains a member.
 */
const ROWS: Readonly<Record<MenuId, () => FloatingItem[]>> = { project: projectRows, file: fileRows, view: viewRows }
export const menuItems = (id: MenuId): FloatingItem[] => ROWS[id]()

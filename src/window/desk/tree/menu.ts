/*
 * Builds the context menu for a chapter, a section or the empty surface of the tree, and opens it
 * on a right click or when the key handler calls `treeMenu`. The builders return rows mixed with
 * false, null and lines, judged by the choice and the open volume at that moment, and `standing`
 * thins them out before the menu is shown. Many rows act on the whole choice, so a right click
 * settles the choice first. The place for a paste is handed down to its row, as it was found
 * before the tree is drawn anew.
 */
import type { TreeChapter, TreeEntry } from '../../../common/records'
import { isChapter, isSection, ROLES, type Role } from '../../../common/tree'
import { kindDefault, kindOf } from '../../../common/volume'
import { keyHint, number, t } from '../../page'
import { contextMenu } from '../../page/addedrows'
import { openFloating, type Entry, type FloatingItem } from '../../page/floating'
import { state } from '../../working'
import { openHalf } from '../halves'
import { chosenNodes, mayEnter, titleOf, tk, tree, treeLocate, treeNode, withInner } from '../order'
import { rooms } from '../rooms'
import { viewAnywhere } from '../views'
import { doDelete } from './binning'
import { dropTarget, rowUnder } from './dragging'
import { chapterChecks } from './checks'
import { hand, side } from './column'
import { dissolve, newEntry, wrapInSection } from './making'
import { doMove, moveIntoSection, moveTarget, type Move } from './moving'
import { startTreeRename } from './naming'
import { paintTree } from './rows'
import { clipHas, doCopy, doCut, doDuplicate, doPaste, focusTarget, type PastePlace } from './shelf'
import { setCheck, setRole, toggleArabic, toggleNumber, toggleTitle, toggleUnprinted } from './switches'

// The menu of the chapter tree. It shows what can be done now and nothing else, and is built within the event that opens it.

type Rows = (Entry | { separator: true } | false | null | undefined)[]

/**
 * Builders may put it next to rows that can drop out: on the surface without a clip it would come
 * last, and `standing` takes it away.
 */
const LINE = { separator: true } as const

/**
 * `more` is spread last, so what it holds wins over the fields before it.
 */
const row = (id: string, icon: string | undefined, label: string, act: () => unknown, more: Partial<Entry> = {}): Entry => ({ id, icon, label, act, ...more })
/**
 * Each submenu is thinned out on its own. One left empty would still show its label, so a caller
 * that may have no items checks first, as `moveRows` does.
 */
const list = (id: string, icon: string, label: string, items: Rows): Entry => ({ id, icon, label, items: standing(items) })

/** Leaves out what cannot act, and every line that parts nothing. */
function standing(rows: Rows): FloatingItem[] {
  // Has to come before the lines are judged: a line's neighbours are the rows that really stand,
  // not the ones dropped here.
  const there = rows.filter(one => one !== false && one !== null && one !== undefined)
  // Of row, line, line, row the second line goes, since a line stands before it. That happens for
  // a chapter without checks.
  return there.filter((one, at) => !('separator' in one) || (at > 0 && at < there.length - 1 && !('separator' in there[at - 1])))
}

/**
 * The order of the keys is the order in the menu. `command` only finds the key hint; the table of
 * the same name that gestures.ts uses comes from moving.ts.
 */
const MOVES: Readonly<Record<Move, readonly [icon: string, label: string, command: string]>> = {
  up: ['arrow_upward', 'menu.moveUp', 'moveUp'],
  down: ['arrow_downward', 'menu.moveDown', 'moveDown'],
  in: ['format_indent_increase', 'menu.moveIn', 'moveIn'],
  out: ['format_indent_decrease', 'menu.moveOut', 'moveOut'],
}

/** Every section with the titles of those it stands in before its own. */
export function allSections(nodes: readonly TreeEntry[] = tree.chapterTree, path = ''): { id: string; name: string }[] {
  // A section comes before those inside it: "One" holding "Two" gives "One", then "One › Two".
  // Chapters are passed over.
  return nodes.filter(isSection).flatMap(section => {
    const name = path + titleOf(section)
    return [{ id: section.id, name }, ...allSections(section.items, `${name} › `)]
  })
}

function moveRows(nodes: readonly TreeEntry[]): Rows {
  const ids = nodes.map(node => node.id)
  // Only the first entry's section is left out here; `mayEnter` judges the rest. At the top level
  // this is undefined, which equals no section's id.
  const here = treeLocate(ids[0])?.parent?.id
  const aims = allSections().filter(({ id }) => {
    const section = treeNode(id)
    return id !== here && isSection(section) && mayEnter(ids, section)
  })
  return [
    ...(Object.keys(MOVES) as Move[]).map(move => {
      const [icon, label, command] = MOVES[move]
      // A move without a target gives a falsy value in place of a row, and `standing` drops it.
      return moveTarget(move) && row(move, icon, t(label), () => doMove(move), { shortcut: keyHint(command) })
    }),
    aims.length > 0 && list('into', 'drive_file_move', t('menu.moveInto'), aims.map(({ id, name }) => row(`into:${id}`, undefined, name, () => moveIntoSection(id)))),
    row('wrap', 'create_new_folder', t('menu.wrapInSection'), wrapInSection),
  ]
}

function pasteRow(place: PastePlace, id: string | null): Entry | null {
  // The label names a section only if the menu was opened on that section itself. For a chapter
  // inside it, `place.parent` is the same section but the ids differ, so the plain label is used.
  const section = place.parent && place.parent.id === id ? place.parent : null
  const label = section ? t('menu.pasteInto', { name: titleOf(section) }) : t('menu.paste')
  return clipHas ? row('paste', 'content_paste', label, () => doPaste(place), { shortcut: keyHint('paste') }) : null
}

const editRows = (place: PastePlace, id: string): Rows => [
  row('copy', 'content_copy', t('menu.copy'), doCopy, { shortcut: keyHint('copy') }),
  row('cut', 'content_cut', t('menu.cut'), doCut, { shortcut: keyHint('cut') }),
  pasteRow(place, id),
  row('duplicate', 'file_copy', t('menu.duplicate'), doDuplicate, { shortcut: keyHint('duplicate') }),
]

/**
 * Both new entries go to the end of the tree, as `newEntry` gets no section; only the paste
 * follows `place`.
 */
const surfaceRows = (place: PastePlace): Rows => [
  row('newChapter', 'note_add', tk('menu.newChapter'), () => newEntry('chapter')),
  row('newSection', 'create_new_folder', t('menu.newSection'), () => newEntry('section')),
  LINE,
  pasteRow(place, null),
]

function roleRow(node: TreeChapter): Entry {
  // Null stands for a chapter without a role. A node lacking the field is read as null below, so
  // that row gets the check mark.
  const roles: (Role | null)[] = [null, ...ROLES]
  return list('role', 'auto_stories', t('menu.role'), roles.map(role => {
    const id = role ?? 'chapter'
    return row(`role:${id}`, role === (node.role ?? null) ? 'check' : undefined, t(`role.${id}`), () => setRole(node, role))
  }))
}

/** What a single chapter offers beside its name. */
function chapterRows(node: TreeChapter): Rows {
  const { book } = state
  const binder = kindOf(book) === 'binder'
  const counts = ['count', 'both'].includes(book?.chapterHead ?? '')
  // The volume's own setting wins, and only a missing one falls back to the default of its kind.
  const folios = (book?.pageNumbers ?? kindDefault(book, 'pageNumbers')) !== 'none'
  // The label tells what a click will do, not what is: with `unnumbered` set the row reads
  // `menu.number`.
  const either = (on: unknown, off: string, back: string) => t(on ? back : off)
  return [
    !viewAnywhere(node.id) && row('openRight', 'vertical_split', t('menu.openRight'), () => openHalf(node.id, 'right')),
    tree.secondCounts.has(node.id) && row('seconds', 'call_split', t('menu.seconds'), () => rooms.halves.showSeconds(node.id)),
    !binder && roleRow(node),
    counts && !node.role && row('unnumber', 'format_list_numbered', either(node.unnumbered, 'menu.unnumber', 'menu.number'), () => toggleNumber(node)),
    row('unprint', 'print', either(node.unprinted, 'menu.unprint', 'menu.print'), () => toggleUnprinted(node)),
    binder && row('title', 'title', either(node.titled, 'menu.title', 'menu.untitle'), () => toggleTitle(node)),
    folios && row('arabic', '123', either(node.arabic, 'menu.arabic', 'menu.unarabic'), () => toggleArabic(node)),
    LINE,
    ...chapterChecks(node).map(({ id, label, on, over }) =>
      row(`check:${id}`, CHECK_ICONS[id] ?? 'extension', label, () => setCheck(node, id, over, label, t(on ? 'check.state.off' : 'check.state.on')), { on })),
  ]
}
/**
 * Checks not listed here get the `extension` icon.
 */
const CHECK_ICONS: Readonly<Record<string, string>> = { spelling: 'spellcheck', grammar: 'grading' }

/**
 * Given the section's id, `newEntry` adds at its end and unfolds it.
 */
const sectionRows = (id: string): Rows => [
  row('newInto', 'note_add', tk('menu.newChapter'), () => newEntry('chapter', id)),
  row('newSectionInto', 'create_new_folder', t('menu.newSectionInto'), () => newEntry('section', id)),
]

function deleteLabel(nodes: readonly TreeEntry[]): string {
  // Comes first so that the next test for a section finds only mixed choices: two chapters and a
  // section are counted as three entries.
  if (nodes.every(isSection)) return t('menu.deleteSection')
  const count = number(nodes.length)
  if (nodes.some(isSection)) return tk('menu.deleteEntries', { count })
  return nodes.length > 1 ? tk('menu.deleteChapters', { count }) : t('menu.deleteChapter')
}

function entryRows(node: TreeEntry, place: PastePlace): Rows {
  // Moving, deleting and dissolving go by these, while `node` serves only the rows for a single
  // entry and the place of the edit menu.
  const nodes = chosenNodes()
  const one = nodes.length === 1
  const sections = nodes.filter(isSection)
  // One section with something in it is enough, but a chapter among the chosen rules it out. Empty
  // sections alone have nothing to hand up.
  const dissolves = sections.length === nodes.length && sections.some(({ items }) => items.length)
  return [
    one && row('rename', 'edit', t('menu.rename'), () => startTreeRename(node.id), { shortcut: keyHint('rename') }),
    ...(one ? isChapter(node) ? chapterRows(node) : sectionRows(node.id) : []),
    LINE,
    list('edit', 'edit_note', t('menu.edit'), editRows(place, node.id)),
    LINE,
    list('move', 'swap_vert', t('menu.move'), moveRows(nodes)),
    LINE,
    dissolves && row('dissolve', 'unfold_more', t('menu.dissolveSection'), () => dissolve(sections)),
    row('delete', 'delete', deleteLabel(nodes), doDelete, { danger: true, shortcut: keyHint('remove') }),
  ]
}

/** Opens the menu of an entry, or of the surface below the rows, with its corner at a point. A paste from it lands at `place`. */
export function treeMenu(id: string | null, x: number, y: number, place: PastePlace = focusTarget()): void {
  const node = treeNode(id)
  const rows = standing(node ? entryRows(node, place) : surfaceRows(place))
  const volume = kindOf(state.book)
  // The computed key gives `chapter` or `section` with the id. Where there is no role, the spread
  // adds nothing.
  const told = node ? { volume, [node.type]: node.id, chosen: chosenNodes().map(one => one.id), ...isChapter(node) && node.role && { role: node.role } } : { volume }
  openFloating({ x, y, within: side, items: contextMenu(node ? `tree.${node.type}` : 'tree.surface', told, rows) })
}

side.addEventListener('contextmenu', event => {
  // Stands before the early return, so the browser's own menu stays away while a name is typed
  // too.
  event.preventDefault()
  if (hand.naming || !state.book) return
  // Before anything is painted: the place is measured on the rows that the author pressed on.
  const place = dropTarget(event.clientY, event.target)
  const id = rowUnder(event.clientY, event.target)?.dataset.id ?? null
  // A press on a chosen row keeps the whole choice for the menu. Any other row replaces it, a
  // section together with what it holds.
  if (id && !tree.chosen.has(id)) {
    tree.chosen.clear()
    for (const inner of withInner([id])) tree.chosen.add(inner)
    tree.anchorId = tree.focusId = id
    paintTree()
  }
  // Passed on explicitly, or the paste would go by the focused row instead of the pointer.
  treeMenu(id, event.clientX, event.clientY, place)
})

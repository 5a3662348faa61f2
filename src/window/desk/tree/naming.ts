import { TITLE_MOST } from '../../../common/names'
import type { TreeEntry } from '../../../common/records'
import { isChapter, roleOf } from '../../../common/tree'
import { api, el, run, say, t } from '../../page'
import { setsMarks } from '../../page/marks'
import { state } from '../../working'
import { writeIn } from '../chapters'
import { treecol } from '../frame'
import { titleOf, treeNode } from '../order'
import { rooms } from '../rooms'
import { aidsHere } from '../writing'
import { hand } from './column'
import { focusRow, paintTree, rowOf } from './rows'
import { pushUndo } from './steps'
import { lostOrder, saveTree } from './writes'

// An entry is named in its row, where its name stands.

/** Opens the field for a name. `fresh` is the first naming of a chapter just made, the only one that may give it a role. */
export function startTreeRename(id: string | null, fresh = false): void {
  const node = treeNode(id)
  const row = rowOf(id)
  const label = row?.querySelector('.tlabel')
  // In a column that is shut nobody would see the field, nor ever leave it.
  if (!node || !row || !label || hand.naming || treecol.inert) return
  const { title } = node
  const dir = state.book!.dir
  // One line to the author, who sees all of a long name as it wraps.
  const field = el('textarea', 'tname-input')
  field.rows = 1
  field.maxLength = TITLE_MOST
  field.value = title
  field.setAttribute('aria-label', t('tree.rename'))
  hand.naming = true
  for (const name of ['tabindex', 'data-words']) row.removeAttribute(name)
  label.replaceWith(field)
  field.focus()
  field.select()

  const said = () => field.value.replace(/\s*\n\s*/g, ' ').trim()
  /** Where the program goes before the field is left, the name is given all the same. */
  const tell = (name: string | null) => api.manuscript.title(dir, node.id, name, title)
  field.addEventListener('input', () => tell(said() === title ? null : said()))

  /** `next` is where the focus goes by itself: the author who clicks into the text goes on writing there. */
  const finish = (keep: boolean, next: EventTarget | null = null, entered = false) => {
    if (!hand.naming || !field.isConnected) return
    hand.naming = false
    field.replaceWith(label)
    const name = said()
    // An undo has perhaps put another record in its place, or taken it away.
    const named = treeNode(id)
    // What another device named it meanwhile is not taken back by a field nobody touched.
    const renamed = keep && named !== null && name !== title
    const before = titleOf(named)
    if (renamed) nameIt(named, name, fresh)
    paintTree()
    // A new chapter that has its name is there to be written in.
    if (entered && fresh && isChapter(named)) void run('Leading into the chapter', writeIn(named.id))
    else if (!next) focusRow(node.id)
    if (renamed) void run('Following the titles', follow(named, before, () => tell(null)))
    else tell(null)
  }
  field.addEventListener('keydown', event => {
    event.stopPropagation()
    // An input method takes Enter and Escape for itself while it composes.
    if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    finish(event.key === 'Enter', null, event.key === 'Enter')
  })
  // It stands over the chapter in print.
  setsMarks(field, aidsHere)
  for (const type of ['click', 'dblclick', 'pointerdown'] as const) field.addEventListener(type, event => event.stopPropagation())
  field.addEventListener('blur', event => finish(true, event.relatedTarget))
}

function nameIt(node: TreeEntry, name: string, fresh: boolean): void {
  pushUndo('tree.renamed')
  node.title = name
  const role = fresh && isChapter(node) && !node.role ? roleOf(name, state.book?.kind) : null
  if (!role || !isChapter(node)) return
  node.role = role
  say(t('tree.sayRole', { name, role: t(`role.${role}`) }))
}

/** Links to a chapter carry its title. */
async function follow(node: TreeEntry, from: string, written: () => void): Promise<void> {
  void saveTree().then(() => { if (!lostOrder()) written() })
  const to = titleOf(node)
  if (isChapter(node) && from !== to) await rooms.blocks.retitleLinks([{ id: node.id, from, to }])
}

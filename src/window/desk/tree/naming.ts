import type { TreeEntry } from '../../../common/records'
import { isChapter, roleOf } from '../../../common/tree'
import { el, run, say, t } from '../../page'
import { state } from '../../working'
import { treecol } from '../frame'
import { titleOf, treeNode } from '../order'
import { rooms } from '../rooms'
import { hand } from './column'
import { focusRow, paintTree, rowOf } from './rows'
import { pushUndo } from './steps'
import { saveTree } from './writes'

// An entry is named in its row, where its name stands.

/** Opens the field for a name. `fresh` is the first naming of a chapter just made, the only one that may give it a role. */
export function startTreeRename(id: string | null, fresh = false): void {
  const node = treeNode(id)
  const row = rowOf(id)
  const label = row?.querySelector('.tlabel')
  // In a column that is shut nobody would see the field, nor ever leave it.
  if (!node || !row || !label || hand.naming || treecol.inert) return
  const { title } = node
  const field = el('input', 'tname-input')
  field.value = title
  field.setAttribute('aria-label', t('tree.rename'))
  hand.naming = true
  row.removeAttribute('tabindex')
  label.replaceWith(field)
  field.focus()
  field.select()

  const finish = (keep: boolean) => {
    if (!hand.naming || !field.isConnected) return
    hand.naming = false
    field.replaceWith(label)
    const name = field.value.trim()
    // What another device named it meanwhile is not taken back by a field nobody touched.
    const renamed = keep && name !== title
    const before = titleOf(node)
    if (renamed) nameIt(node, name, fresh)
    paintTree()
    focusRow(node.id)
    if (renamed) void run('Following the titles', named(node, before))
  }
  field.addEventListener('keydown', event => {
    event.stopPropagation()
    // An input method takes Enter and Escape for itself while it composes.
    if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    finish(event.key === 'Enter')
  })
  for (const type of ['click', 'dblclick', 'pointerdown'] as const) field.addEventListener(type, event => event.stopPropagation())
  field.addEventListener('blur', () => finish(true))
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
async function named(node: TreeEntry, from: string): Promise<void> {
  void saveTree()
  const to = titleOf(node)
  if (isChapter(node) && from !== to) await rooms.blocks.retitleLinks([{ id: node.id, from, to }])
}

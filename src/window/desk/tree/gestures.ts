import { isChapter, isSection } from '../../../common/tree'
import { hotkey, number, onKey, run, say, t } from '../../page'
import { state } from '../../working'
import { chooseAlso, chooseOnly, chooseRange, paperToOne } from '../chapters'
import { openHalf } from '../halves'
import { tree, treeNode, treeVisible, withInner } from '../order'
import { doDelete } from './binning'
import { treeDragged } from './dragging'
import { hand, side } from './column'
import { treeMenu } from './menu'
import { doMove, MOVES } from './moving'
import { startTreeRename } from './naming'
import { focusRow, markChosen, paintTree, rowOf } from './rows'
import { doCopy, doCut, doDuplicate, doPaste, focusTarget } from './shelf'

// What a click and a key do on a row. Only folding draws the rows anew: a choice is drawn in place.

/** How far a menu opened by key stands in from its row's edge. */
const MENU_IN = 24

/** The section that the last single click found chosen with everything in it. */
let sectionWhole: string | null = null

const rowAt = (event: Event) => (event.target as Element).closest<HTMLElement>('.tnode')?.dataset.id ?? null

export function sayChosen(): void {
  if (tree.chosen.size > 1) say(t('tree.chosen', { count: number(tree.chosen.size) }))
}

function shown(id: string): void {
  markChosen()
  focusRow(id)
}

function fold(id: string, shut: boolean): void {
  if (shut) tree.folded.add(id)
  else tree.folded.delete(id)
  paintTree()
  focusRow(id)
}

side.addEventListener('click', event => {
  const id = rowAt(event)
  const node = treeNode(id)
  if (treeDragged || !node || !id || hand.naming) return
  tree.focusId = id
  if ((event.target as Element).closest('.tfold')) return fold(id, !tree.folded.has(id))
  const { altKey, ctrlKey, shiftKey, detail } = event
  if (altKey && !ctrlKey && !shiftKey) {
    if (isChapter(node)) openHalf(id, 'right')
    return shown(id)
  }
  // The window counts on: a double click right after another arrives as 3 and 4.
  const second = detail > 1 && detail % 2 === 0
  if (shiftKey) chooseRange(id)
  else if (ctrlKey) chooseAlso(id)
  else if (isSection(node) && !second) {
    sectionWhole = withInner([id]).every(inner => tree.chosen.has(inner)) ? id : null
    tree.chosen.clear()
    tree.chosen.add(id)
    tree.anchorId = id
  } else if (second && sectionWhole === id) {
    sectionWhole = null
    paperToOne()
  } else chooseOnly(id)
  shown(id)
  sayChosen()
})

side.addEventListener('dblclick', event => {
  const id = rowAt(event)
  if (!isChapter(treeNode(id)) || event.altKey || event.ctrlKey || event.shiftKey) return
  event.preventDefault()
  startTreeRename(id)
})

// A press beside the rows leaves the keyboard where it was. It may only end a name being typed.
side.addEventListener('mousedown', event => {
  if (!hand.naming && !rowAt(event)) event.preventDefault()
})

// Whoever presses elsewhere has let go of the choice; a menu works on it and keeps it.
window.addEventListener('pointerdown', event => {
  if (!tree.chosen.size || hand.naming || !(event.target instanceof Element) || event.target.closest('.tnode, .floating, .menubar')) return
  tree.chosen.clear()
  markChosen()
}, true)

// ---- Keys ----

const CTRL: Readonly<Record<string, readonly [label: string, act: () => Promise<void>]>> = {
  c: ['Copying', doCopy],
  x: ['Cutting', doCut],
  d: ['Duplicating', doDuplicate],
  v: ['Pasting', () => doPaste(focusTarget())],
}
/** AltGr arrives as Ctrl and Alt together, and is never a command. */
const ctrlDeed = ({ ctrlKey, altKey, shiftKey, key }: KeyboardEvent) => ctrlKey && !altKey && !shiftKey ? CTRL[key.toLowerCase()] : undefined

function step(from: string, by: number, extend: boolean): boolean {
  const rows = treeVisible()
  const next = rows[rows.indexOf(from) + by]
  if (!next) return false
  if (extend) chooseRange(next)
  else chooseOnly(next)
  tree.focusId = next
  shown(next)
  if (extend) sayChosen()
  return true
}

/** Does what a key means on a row; false leaves it to the window. */
function keyOn(id: string, event: KeyboardEvent): boolean {
  const { key, shiftKey } = event
  const move = MOVES[hotkey(event) ?? '']
  if (move) {
    void run('Moving', doMove(move))
    return true
  }
  const deed = ctrlDeed(event)
  if (deed) {
    void run(deed[0], deed[1]())
    return true
  }
  if (key === 'ContextMenu' || (key === 'F10' && shiftKey)) {
    const { left, bottom } = rowOf(id)!.getBoundingClientRect()
    treeMenu(id, left + MENU_IN, bottom)
    return true
  }
  if (event.ctrlKey || event.altKey || event.metaKey) return false
  switch (key) {
    case 'ArrowDown': return step(id, 1, shiftKey)
    case 'ArrowUp': return step(id, -1, shiftKey)
    case 'ArrowRight':
    case 'ArrowLeft':
      if (!isSection(treeNode(id))) return false
      fold(id, key === 'ArrowLeft')
      return true
    case 'Enter':
    case ' ':
      chooseOnly(id)
      shown(id)
      sayChosen()
      return true
    case 'F2':
      startTreeRename(id)
      return true
    case 'Delete':
      doDelete()
      return true
    case 'Escape':
      if (tree.chosen.size < 2) return false
      event.stopPropagation()
      chooseOnly(id)
      shown(id)
      return true
    default: return false
  }
}

side.addEventListener('keydown', event => {
  const id = rowAt(event)
  if (!id || hand.naming) return
  tree.focusId = id
  if (keyOn(id, event)) event.preventDefault()
})

// Right after a volume was opened the focus stands nowhere, and the chapters' keys still mean the chapters.
onKey(event => {
  const nowhere = !document.activeElement || document.activeElement === document.body
  const deed = !event.defaultPrevented && nowhere && state.view === 'manuscript' && state.book && ctrlDeed(event)
  if (!deed) return
  event.preventDefault()
  void run(deed[0], deed[1]())
})

import { ANCHOR, type Block } from '../../../../common/editor'
import { floatingLeads } from '../../../page/floating'
import { desk } from '../../state'
import { onStack } from '../../views'
import { footLineOf } from '../../writing'
import { breakBeside } from './breaking'
import { deleteKey } from './deleting'
import { breakInside, insideHere, leaveUnder, stepOut, walkCells } from './holds'
import { collapseHeld, extendAcross, stepAcross, stepInside, stepRows, stepToEnd, stepToSide } from './arrows'
import type { Way } from './sides'
import './writing'

// The keys around elements, for every kind alike. They are asked before the lists', the browser's and those that write; a
// key that is nothing to them goes on untouched.

const WAYS: Readonly<Record<string, Way>> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -1, ArrowDown: 1, Backspace: -1, Delete: 1 }

/** Carries a key out and answers whether it was spent. */
function spend({ key, shiftKey, ctrlKey }: KeyboardEvent): boolean {
  const inside = insideHere()
  const way = WAYS[key]
  const { isCollapsed } = getSelection()!
  if (ctrlKey) return inside !== null && leaveUnder(inside)
  switch (key) {
    case 'Tab': return inside !== null && walkCells(inside, shiftKey ? -1 : 1)
    case 'Enter': return isCollapsed && (inside ? breakInside(inside, shiftKey) : breakBeside(shiftKey))
    case 'ArrowLeft':
    case 'ArrowRight':
      if (shiftKey) return extendAcross(way)
      return isCollapsed ? (inside !== null && stepOut(inside, way)) || stepAcross(way) : collapseHeld(way)
  }
  if (shiftKey) return false
  switch (key) {
    case 'Backspace':
    case 'Delete': return deleteKey(way)
    case 'ArrowUp':
    case 'ArrowDown': return isCollapsed && (inside ? stepInside(inside, way) : stepRows(way))
    case 'Home': return isCollapsed && stepToSide(false)
    case 'End': return isCollapsed && (stepToSide(true) || (inside === null && stepToEnd()))
  }
  return false
}

/** Whether a paragraph holds anything but words. */
const holdsMore = ({ form, image, rule, runs }: Block) => form === 'table' || image || rule || runs.some(run => run.t === ANCHOR)

onStack('keydown', event => {
  const { key, ctrlKey, shiftKey, altKey, metaKey } = event
  const { openDoc, pages, stack } = desk.view
  if (!openDoc || !pages.length || event.defaultPrevented || event.isComposing || floatingLeads()) return
  // A character is none of them.
  if (key.length === 1 || altKey || metaKey || (ctrlKey && (key !== 'Enter' || shiftKey))) return
  const selection = getSelection()
  if (!selection?.rangeCount || !stack.contains(selection.focusNode)) return
  if (footLineOf(document.activeElement) || footLineOf(selection.anchorNode) || !openDoc.blocks.some(holdsMore)) return
  if (!spend(event)) return
  event.preventDefault()
  event.stopPropagation()
}, true)

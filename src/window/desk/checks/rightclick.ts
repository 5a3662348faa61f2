import { onKey, run } from '../../page'
import { cellMenu, openOver, thingMenu } from '../blocks'
import { desk } from '../state'
import { onDesk, onStack } from '../views'
import { byCaret, elementOf, followCaret } from '../writing'
import { addedMenu } from './addonchecksmenu'
import { offeredMenu } from './addonoffersmenu'
import { checkOn } from './switches'
import { findingMenu } from './findingmenu'
import { openSheetMenu, type MenuPoint } from './menu'
import { overElement } from './places'
import { learnedMenu, wrongMenu } from './spellmenu'
import { isWrong } from './spelling'
import { readLineOf, wordAt } from './words'

// What a right-click or the menu key over the desk asks for: the thing that lies there, else the narrowest mark.

/** What the author does while an answer is on its way takes the menu back that it was for. */
let asked = 0
addEventListener('pointerdown', () => { asked++ }, true)
onKey(() => { asked++ }, true)

async function askMenu(spot: MenuPoint): Promise<void> {
  const mine = ++asked
  const { openDoc } = desk.view
  const thing = thingMenu(spot.node)
  if (thing) return openOver(spot, overElement(spot.node, thing))
  const word = wordAt(spot.at)
  const wrong = word && checkOn('spelling') && isWrong(word)
  const rows = wrong ? await wrongMenu(word) : offeredMenu(spot.at) ?? addedMenu(spot.at) ?? findingMenu(spot.at) ?? await learnedMenu(word)
  // Its sheet may have been measured anew meanwhile: what lies there now is drawn for it.
  const node = spot.node.isConnected ? spot.node : document.elementFromPoint(spot.x, spot.y)
  if (mine === asked && desk.view.openDoc === openDoc && node && desk.half.desk.contains(node)) openSheetMenu({ ...spot, node }, rows, cellMenu(node))
}

function underPointer(event: MouseEvent): MenuPoint {
  const node = event.target as Element
  const { clientX: x, clientY: y } = event
  // On a margin the browser answers with the nearest text, which nobody pointed at.
  const found = readLineOf(node) ? document.caretPositionFromPoint(x, y) : null
  return { x, y, node, at: found && [found.offsetNode, found.offset] }
}

/**
 * The menu key means where the caret stands. Where that is out of sight the desk rolls there first: told of it later, the menu
 * would close again.
 */
async function askAtCaret(): Promise<void> {
  const { y, over } = byCaret()
  const seen = desk.half.desk.getBoundingClientRect()
  if (over < seen.top || y > seen.bottom) {
    followCaret()
    await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
  }
  const { focusNode, focusOffset } = getSelection()!
  await askMenu({ ...byCaret(), node: elementOf(focusNode) ?? desk.view.stack, at: focusNode && [focusNode, focusOffset] })
}

function heard(event: MouseEvent): void {
  if (event.defaultPrevented || !desk.view.openDoc) return
  event.preventDefault()
  void run('Offering a correction', event.button === 2 ? askMenu(underPointer(event)) : askAtCaret())
}
onStack('contextmenu', heard)
// The bare desk beside the paper. What lies on it has menus of its own.
onDesk('contextmenu', event => { if (event.target === desk.half.desk || event.target === desk.half.paper) heard(event) })

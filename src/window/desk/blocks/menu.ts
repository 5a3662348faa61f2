import { compare } from '../../../common/editor'
import { t } from '../../page'
import { openFloating, type FloatingItem } from '../../page/floating'
import { desk } from '../state'
import { cursorPlace, domPlace, dropBlank, holdCaretStill, layCaret, setRange } from '../writing'
import { blankSheet, breakPlace, layBlankSheet } from './blanksheet'
import { imageRows } from './picturemenu'
import { pointPlace } from './pictures'
import { ruleRows } from './rulestyle'
import { askSheetPaper, paperStep, textureOn } from './sheetpaper'

// What stands on the paper brings to the menu over the sheets. A thing has rows of its own and stands alone with them; the
// sheet under it has others.

/** Answers the rows of a kind of thing where one stands at this node of the drawn sheets. */
export type ThingMenu = (node: Element) => readonly FloatingItem[] | null

/** Asked in this order. */
export const THINGS: ThingMenu[] = [
  node => paragraphMenu(node, 'p.rule', ruleRows),
  node => paragraphMenu(node, 'p.image', imageRows),
]

function paragraphMenu(node: Element, kind: string, rows: typeof ruleRows): readonly FloatingItem[] | null {
  const index = Number(node.closest<HTMLElement>(kind)?.dataset.block ?? NaN)
  const block = desk.view.openDoc?.blocks[index]
  return block ? rows(block, index) : null
}

/** The rows of a sheet: blank ones beside it, and the paper it lies on. */
export function sheetRows(sheet: number): FloatingItem[] {
  const lay = (below: boolean) => {
    // The sheets may have been poured on while the menu stood.
    const place = breakPlace(sheet, below)
    if (place !== null) layBlankSheet(place)
  }
  return [
    { id: ':sheetAbove', icon: 'add_row_above', label: t('menu.sheetAbove'), act: () => lay(false) },
    { id: ':sheetBelow', icon: 'add_row_below', label: t('menu.sheetBelow'), act: () => lay(true) },
    ...blankSheet(sheet) ? [{
      id: ':sheetGone', icon: 'remove', label: t('menu.removeSheet'), act() {
        const blank = blankSheet(sheet)
        if (blank) dropBlank(blank[0], blank[1])
      },
    }] : [],
    { id: ':paper', icon: 'texture', label: t('menu.sheetPaper'), act: () => askSheetPaper(sheet) },
    ...textureOn(sheet) ? [{ id: ':paperOff', icon: 'remove', label: t('menu.sheetPaperOff'), act: () => paperStep(sheet, null) }] : [],
  ]
}

/** The rows of the thing at a node, or null where the sheet itself lies there. */
export function thingMenu(node: Element): readonly FloatingItem[] | null {
  for (const menu of THINGS) {
    const found = menu(node)
    if (found) return found
  }
  return null
}

/**
 * Opens a menu over the sheets. A field in it takes the browser's selection; when the menu closes the author has it back, and
 * reads on where they were: the desk follows the caret only where a row has moved it.
 */
export function openOver(at: { x: number; y: number; over?: number }, items: readonly FloatingItem[]): void {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection()!
  // Without a caret the browser would put one at the chapter's head.
  const here = focusNode ? null : pointPlace(at.x, at.y)
  const [anchor, focus] = here ? [here, here] : [domPlace(anchorNode, anchorOffset), domPlace(focusNode, focusOffset)]
  const stands = () => getSelection()!.focusNode === focusNode && getSelection()!.focusOffset === focusOffset
  let follow: (() => void) | null = null
  openFloating({
    ...at, items, within: desk.half.desk,
    around(act) {
      const before = cursorPlace()
      const done = act()
      const after = cursorPlace()
      if (before && after && compare(before, after)) follow?.()
      return done
    },
    onClose() {
      if (!anchor || !focus || stands()) return
      follow = holdCaretStill()
      if (anchorNode?.isConnected && focusNode?.isConnected) getSelection()!.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset)
      else setRange(anchor, focus)
      layCaret()
    },
  })
}

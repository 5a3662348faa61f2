import { onKey, run } from '../../page'
import { state } from '../../working'
import { desk } from '../state'
import { beginAnew, over } from './ending'

// The scripts of add-ons beside the text share this page's document, and one may close it to the author: hide the text, take it
// out, or let no press through. Nothing puts that right from in here, so the page begins anew.

/** So many presses in a row may find the page closed. */
const MOST_BARRED = 4

/** Whether an author who looks for the text finds some to write in. */
const stands = (stack: HTMLElement): boolean => stack.isContentEditable && stack.checkVisibility({ opacityProperty: true, visibilityProperty: true })
  && [...stack.children].some(sheet => sheet.checkVisibility())

/** Whether a press on the text met only what the text lies in, or sheets without any. Those out of sight are emptied by the program, too. */
function missed({ target, clientX, clientY }: PointerEvent, stack: HTMLElement): boolean {
  if (stack.contains(target as Element)) return !stack.querySelector('[data-block]')
  const { left, right, top, bottom } = stack.getBoundingClientRect()
  return (target as Element).contains(stack) && clientX > left && clientX < right && clientY > top && clientY < bottom
}

let barred = 0
function count(closed: boolean): void {
  if (over) return
  barred = closed ? barred + 1 : 0
  if (barred === MOST_BARRED) void run('Beginning anew', beginAnew())
}
window.addEventListener('pointerdown', event => {
  if (!event.isTrusted) return
  const { stack, openDoc } = desk.view
  // The views fill the page to its edges, so no press meets what lies below them.
  const meetsNothing = !(event.target instanceof Element) || event.target.matches('html, body') || document.designMode === 'on'
  count(meetsNothing || state.view === 'manuscript' && openDoc !== null && (!stands(stack) || missed(event, stack)))
}, true)
// A page that shows nothing at all hears of no press.
onKey(({ isTrusted }) => { if (isTrusted && !document.body?.checkVisibility()) count(true) }, true)

import { CELL, ANCHOR, SOFT, text } from '../../../../common/editor'
import { run } from '../../../page'
import { state } from '../../../working'
import { workspace } from '../../frame'
import { desk } from '../../state'
import { cursorPlace, selectionRange } from '../../writing'
import { all, back, bar, clear, close, fold, foldTo, into, on, one, switches, what } from './bar'
import { count, countSoon, forget, isOpen, startFrom, step, tell } from './matches'
import { replace } from './replacing'
import { backToText, notePlace } from '../selecting'

// How the search bar is opened, worked and shut.

/** What no word to search for holds: the wall of a table's cell, the place of a figure or element, a line's break. */
const NO_NEEDLE = new RegExp(`[${CELL}${ANCHOR}${SOFT}\n]`)

/** Opens the bar on what is selected in one paragraph; a second time it only marks the needle. */
export function openFind(): void {
  notePlace()
  if (!isOpen()) {
    const range = selectionRange()
    const doc = desk.view.openDoc
    const chosen = range && doc && range[0][0] === range[1][0] ? text(doc, ...range) : ''
    const caret = cursorPlace()
    bar.hidden = false
    workspace.classList.add('finding')
    if (chosen && !NO_NEEDLE.test(chosen)) what.value = chosen
    startFrom(caret)
    count()
  }
  what.focus()
  what.select()
}

function shutFind(): void {
  forget()
  bar.hidden = true
  workspace.classList.remove('finding')
  backToText()
}

const wait = (key: KeyboardEvent) => key.isComposing || key.ctrlKey || key.altKey

for (const field of [what, into]) field.addEventListener('keydown', event => {
  if (wait(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return
  event.preventDefault()
  if (event.key === 'Escape') shutFind()
  else step(event.shiftKey ? -1 : 1)
})
what.addEventListener('input', countSoon)
into.addEventListener('input', () => tell())

// A press leaves the keyboard where it is: in the field, or on the match that was gone to.
bar.addEventListener('mousedown', event => { if ((event.target as Element).closest('button')) event.preventDefault() })
const press = (button: HTMLElement, act: () => unknown) => button.addEventListener('click', act)
press(fold, () => foldTo(fold.getAttribute('aria-expanded') !== 'true'))
press(back, () => step(-1))
press(on, () => step(1))
press(close, shutFind)
press(one, () => run('Replacing', replaceNow(false)))
press(all, () => run('Replacing all', replaceNow(true)))
press(clear, () => {
  into.value = ''
  into.focus()
  tell()
})
for (const turner of Object.values(switches)) press(turner, () => {
  turner.setAttribute('aria-checked', String(turner.getAttribute('aria-checked') !== 'true'))
  count()
})
const replaceNow = async (every: boolean) => replace(every)

// On the sheet, after everything there that answers the key.
document.addEventListener('keydown', event => {
  if (event.key !== 'Escape' || event.defaultPrevented || !isOpen() || state.view !== 'manuscript') return
  const held = document.activeElement
  if (held !== document.body && !workspace.contains(held)) return
  event.preventDefault()
  shutFind()
})

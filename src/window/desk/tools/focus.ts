import { el, iconSpan, onKey } from '../../page'
import { change, settings, state } from '../../working'

// The focus mode leaves the author the paper and the toolbar. It is a setting: whoever switches it writes the setting, and the
// window draws what that says, over the manuscript alone.

const leave = el('button', 'iconbtn leavefocus')
leave.type = 'button'
leave.dataset.tLabel = leave.dataset.tTitle = 'focus.leave'
leave.append(iconSpan('close_fullscreen'))
/** The volume's title goes with its column; a screen reader still finds the page by it. */
const title = el('h1', 'unseen')
title.hidden = leave.hidden = true
document.querySelector('.brand')!.after(title, leave)

const shown = () => !leave.hidden

export function paintFocus(): void {
  title.hidden = leave.hidden = settings.focusMode !== true || state.view !== 'manuscript'
  title.textContent = state.book?.title ?? ''
  document.body.classList.toggle('focusmode', shown())
}

const leaveFocus = () => { if (settings.focusMode === true) void change('focusMode', false) }
leave.addEventListener('click', leaveFocus)
// It goes at the press, and the author writes on.
leave.addEventListener('mousedown', event => event.preventDefault())

onKey(event => {
  if (event.defaultPrevented || state.view !== 'manuscript') return
  // Escape only ever leads out, and every surface that answers it keeps it to itself.
  if (event.key !== 'Escape' || !shown()) return
  event.preventDefault()
  leaveFocus()
})

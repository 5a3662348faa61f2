import { MAC } from '../../../common/keys'
import { BOOK_WIDTH } from '../../../common/zoom'
import { api, el, iconSpan, t } from '../../page'
import { buttonRow, content, dialog, title as heading } from '../frame'
import { draw, views } from './draw'
import { editing, of, values, view } from './state'

// The dialog has two views, and a window for each: a narrow one that follows its content, and a wide one whose size is
// the author's. This is the way between them.

/** Set once the window has told a size of its own, which the page then follows. */
let sized = false
const name = el('h1', 'bartitle')
const link = el('button', 'advlink')
link.type = 'button'
let opening = false
link.addEventListener('click', () => {
  if (view.advanced) return turn(false)
  if (opening) return
  opening = true
  // The stage measures what it sets, so that its faces come first.
  void views.ready().finally(() => { opening = false; turn(true) })
})

const headingNow = (): string => t(editing ? 'dialog.book.editTitle' : 'dialog.book.title', null, of)

/** Lays the window out for the view that stands, and offers the other. */
export function widen(): void {
  const { advanced } = view
  dialog.width = advanced ? null : BOOK_WIDTH
  // The window was built for narrower dialogs, and the first height is measured in the width it is about to get.
  content.parentElement!.style.width = advanced || sized ? '' : `${BOOK_WIDTH}px`
  document.body.classList.toggle('wide', advanced)
  window.scrollTo(0, 0)
  for (const button of document.querySelectorAll<HTMLElement>('.wc > [data-window]')) button.hidden = !advanced || MAC
  heading.textContent = headingNow()
  heading.hidden = advanced
  barName()
  api.dialog.sizing(advanced)

  link.replaceChildren(...advanced ? [iconSpan('arrow_back')] : [], t(advanced ? 'dialog.book.back' : 'dialog.book.more'))
  buttonRow.prepend(link)
}

/** In the wide view the bar says what the heading says in the first. */
function barName(): void {
  name.textContent = `${headingNow()} · ${t('dialog.book.more')}`
  if (view.advanced) document.querySelector('.titlebar')!.prepend(name)
  else name.remove()
  // Only a wide one can be minimised, and then its tab has to say which it is.
  document.title = [values.title, headingNow()].filter(Boolean).join(' · ')
}

export function turn(advanced: boolean): void {
  if (view.advanced === advanced) return
  view.advanced = advanced
  widen()
  draw()
  // Its row has moved to the other view, and the focus does not move along.
  link.focus({ preventScroll: true })
}

/** Lets the page follow its window from the first size on that the window tells. */
export function followWindow(): void {
  window.addEventListener('resize', () => {
    sized = true
    content.parentElement!.style.width = ''
  })
}

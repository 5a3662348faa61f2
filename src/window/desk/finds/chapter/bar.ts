/*
 * Builds the search bar's elements once, when the module loads, and hangs them hidden into the
 * desk's head. No events are handled here: the gestures attach the listeners, and the counting
 * fills the tally and disables buttons. The elements hold the state themselves, so `bar.hidden`
 * tells whether the search is open.
 */
import { el, iconSpan } from '../../../page'
import { deskhead } from '../../frame'
import './bar.css'

// The search bar of the open chapter: what it is made of. It stands between the toolbar and the desk and pushes the desk down.

const button = (className: string, icon: string, label: string, tip = label) => {
  const made = el('button', className)
  made.type = 'button'
  // Keys such as `find.back`, not the words themselves; without a tip of its own a button uses its
  // label's key for both.
  made.dataset.tLabel = label
  made.dataset.tTitle = tip
  made.append(iconSpan(icon))
  return made
}
const field = (label: string, placeholder: string) => {
  const made = el('input')
  made.type = 'text'
  made.spellcheck = false
  made.autocomplete = 'off'
  made.dataset.tLabel = label
  made.dataset.tPlaceholder = placeholder
  return made
}
const inField = (...inner: HTMLElement[]) => {
  const box = el('div', 'findfield')
  box.append(...inner)
  return box
}
const worded = (label: string) => {
  const made = el('button', 'btn')
  made.type = 'button'
  made.dataset.t = label
  return made
}
const line = (...inner: HTMLElement[]) => {
  const made = el('div', 'findline')
  made.append(...inner)
  return made
}
const turner = (icon: string, label: string) => {
  // `find.case` takes its tip from `find.case.tip`.
  const made = button('iconbtn', icon, label, `${label}.tip`)
  made.setAttribute('role', 'switch')
  made.setAttribute('aria-checked', 'false')
  return made
}

export const fold = button('iconbtn findfold', 'chevron_right', 'find.swap')
export const what = field('find.what.label', 'find.what')
export const tally = el('span', 'findtally')
tally.setAttribute('aria-live', 'polite')
/**
 * A switch added here gets its click handler by itself, but changes the search only once `how` in
 * the matches reads it.
 */
export const switches = { case: turner('match_case', 'find.case'), word: turner('match_word', 'find.word') } as const
export const back = button('iconbtn', 'keyboard_arrow_up', 'find.back')
export const on = button('iconbtn', 'keyboard_arrow_down', 'find.on')
export const close = button('iconbtn findshut', 'close', 'find.shut')

export const into = field('find.into.label', 'find.into')
export const clear = button('iconbtn findclear', 'cancel', 'find.clear')
export const one = worded('find.one')
export const all = worded('find.all')

const swapLine = line(inField(into, clear), one, all)
swapLine.hidden = true
export const bar = el('div', 'findbar')
bar.setAttribute('role', 'search')
bar.hidden = true
bar.append(fold, line(inField(what, tally), switches.case, switches.word, back, on, close), swapLine)
deskhead.append(bar)

/**
 * Line and attribute must change together: the fold button's click reads `aria-expanded` back to
 * choose the direction.
 */
export const foldTo = (open: boolean): void => {
  swapLine.hidden = !open
  fold.setAttribute('aria-expanded', String(open))
}
foldTo(false)

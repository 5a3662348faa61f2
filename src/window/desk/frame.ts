import { el } from '../page'
import { viewBox } from '../working'
import { desk, freshView, type Half } from './state'
import './frame.css'

// The boxes of the manuscript's workspace. The rooms of the desk draw into those that are theirs.

export const workspace = el('div', 'workspace')
/** The column of the chapter tree. */
export const treecol = el('div', 'treecol')
/** Everything beside it: what stands above the desk, the desk, and what lies over it without scrolling. */
export const deskcol = el('div', 'deskcol')
/** Above the desk: the toolbar and the chapter's search bar. */
export const deskhead = el('div', 'deskhead')
/** The desk, or two of them, and beside it the annex. */
export const deskrow = el('div', 'deskrow')
export const annex = el('div', 'annex')

const hiddenFromReaders = (className: string, ...inner: HTMLElement[]) => {
  const layer = el('div', className)
  layer.setAttribute('aria-hidden', 'true')
  layer.append(...inner)
  return layer
}

/** A chapter's text: one editable area over all of its sheets. */
function newStack(): HTMLElement {
  const stack = el('div', 'stack')
  stack.contentEditable = 'true'
  stack.tabIndex = 0
  stack.spellcheck = false
  stack.setAttribute('role', 'textbox')
  stack.setAttribute('aria-multiline', 'true')
  stack.dataset.tLabel = 'desk.text'
  return stack
}

/** A desk with an empty paper and all its layers. */
export function newHalf(): Half {
  const layers = {
    emptySel: el('div', 'emptysel'), holdSel: el('div', 'holdsel'),
    hints: el('div', 'hints'), checkLayer: el('div', 'checkmarks'), offers: el('div', 'offers'), waves: el('div', 'waves'),
  }
  const caret = el('div', 'caret')
  caret.hidden = true
  const caretLayer = hiddenFromReaders('caretlayer', ...Object.values(layers))
  const caretPin = hiddenFromReaders('caretpin', caret)
  const noteLayer = el('div', 'notelayer')
  const view = freshView(newStack())
  const paper = el('div', 'paper')
  paper.append(view.stack, caretLayer, caretPin)
  const surface = el('div', 'desk')
  surface.append(paper, noteLayer)
  return { desk: surface, paper, caretLayer, scale: 1, caretPin, caret, ...layers, noteLayer, paperViews: [view], viewNow: view, shownWant: [] }
}

/** The box a desk fills, whatever scrolls in it. */
export function halfBox(surface: HTMLElement): HTMLElement {
  const box = el('div', 'half')
  box.append(surface)
  return box
}

const first = newHalf()
desk.halves = [first]
desk.half = first
/** Stays in the window for good, whichever half it is home to. */
export const firstDesk = first.desk
export const firstBox = halfBox(firstDesk)

deskrow.append(firstBox, annex)
deskcol.append(deskhead, deskrow)
workspace.append(treecol, deskcol)
viewBox('manuscript').append(workspace)

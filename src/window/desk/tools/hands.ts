import type { ToolId } from '../../../common/toolbar'
import { run } from '../../page'
import { desk } from '../state'
import { dropHold, holdPassage, setRange } from '../writing'
import { actOf } from './acts'
import { openColours } from './colours'
import { FIELDS, isField, LISTS, openFieldList } from './fields'
import { toolRange } from './range'
import { paintTools } from './row'

// What an author's hands do on a carrier of tools. The listeners hang on the carrier and not on its tools, which come and go.

const toolAt = (target: EventTarget | null) => (target as Element).closest<HTMLElement>('[data-tool]')
const fieldAt = (target: EventTarget | null) => {
  const input = (target as Element).closest<HTMLInputElement>('.sizeinput')
  const id = input && toolAt(input)!.dataset.tool!
  return input && id && isField(id) ? { input, ...FIELDS[id] } : null
}

/** A press leaves the selection and the focus where they are; only a field takes them, to be typed in. */
function down(event: MouseEvent): void {
  const field = fieldAt(event.target)?.input
  if (!toolAt(event.target) || (field && field === document.activeElement)) return
  event.preventDefault()
  // The browser may not have told of the selection yet that the field is about to take away.
  if (field) toolRange()
  // The first press takes all of the number, so that the next one typed stands in its place.
  field?.focus()
  field?.select()
}

function click({ target }: MouseEvent): void {
  const node = toolAt(target)
  if (!node || node.getAttribute('aria-disabled') === 'true') return
  const id = node.dataset.tool as ToolId
  if (isField(id)) {
    if ((target as Element).closest('.sizedrop')) openFieldList(node, id)
    return
  }
  if (Object.hasOwn(LISTS, id)) return LISTS[id](node)
  if (id === 'ink' || id === 'marker') return openColours(node, id === 'ink' ? 'c' : 'm')
  void run('Toolbar action', actOf(id)?.())
}

/** A field takes the browser's selection along, so the passage is drawn as held while the author types a number. */
function focusIn({ target }: FocusEvent): void {
  const range = fieldAt(target) && toolRange()
  if (range) holdPassage(range)
}

/** Each number sets at once. What does not read yet stands as typed. */
function input({ target }: Event): void {
  const field = fieldAt(target)
  const value = field && field.read(field.input.value)
  if (!field || value === null) return
  field.input.dataset.live = ''
  field.set(value)
}

function commit(target: EventTarget | null): void {
  const field = fieldAt(target)
  if (!field) return
  delete field.input.dataset.live
  const value = field.read(field.input.value)
  if (value !== null) field.set(value)
  paintTools()
}

function key(event: KeyboardEvent): void {
  const field = fieldAt(event.target)
  if (!field) return
  // While a size is typed, no key is a shortcut of the window.
  event.stopPropagation()
  if (event.key !== 'Enter' && event.key !== 'Escape') return
  event.preventDefault()
  dropHold()
  if (event.key === 'Enter') commit(field.input)
  else {
    delete field.input.dataset.live
    paintTools()
  }
  // Asked before the sheet has the focus, when a fresh caret would stand there.
  const range = toolRange()
  desk.view.stack.focus({ preventScroll: true })
  if (range) setRange(...range)
}

/** Lets an author use the tools of a carrier. */
export function wireTools(carrier: HTMLElement): void {
  carrier.addEventListener('click', click)
  carrier.addEventListener('mousedown', down)
  carrier.addEventListener('focusin', focusIn)
  carrier.addEventListener('focusout', event => commit(event.target))
  carrier.addEventListener('input', input)
  carrier.addEventListener('keydown', key)
}

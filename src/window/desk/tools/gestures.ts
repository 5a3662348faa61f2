import { toolOf, type ToolId } from '../../../common/toolbar'
import { run } from '../../page'
import { atHome } from '../sheets'
import { desk, type View } from '../state'
import { dropHold, holdPassage, joinSteps, keepSelection, setRange, textStackOf, undoText, type TextStep } from '../writing'
import { act } from './acts'
import { openColours } from './colours'
import { FIELDS, isField, LISTS, openFieldList } from './fields'
import { toolRange } from './range'
import { runAdded, toolTable } from './register'
import { canAct, paintTools } from './row'

// What an author's hands do on a carrier of tools. The listeners hang on the carrier and not on its tools, which come and go.

const toolAt = (target: EventTarget | null) => (target as Element).closest<HTMLElement>('[data-tool]')
const fieldAt = (target: EventTarget | null) => {
  const input = (target as Element).closest<HTMLInputElement>('.sizeinput')
  const id = input && toolAt(input)!.dataset.tool!
  return input && id && isField(id) ? { input, ...FIELDS[id] } : null
}

/** A press leaves the selection and the focus where they are; only a field takes them, to be typed in. */
function down(event: MouseEvent): void {
  const tool = toolAt(event.target)
  const field = tool && canAct(tool) ? fieldAt(event.target)?.input : null
  if (!tool || (field && field === document.activeElement)) return
  event.preventDefault()
  // The browser may not have told of the selection yet that the field is about to take away.
  if (field) toolRange()
  // The first press takes all of the number, so that the next one typed stands in its place.
  field?.focus()
  field?.select()
}

function click(event: MouseEvent): void {
  const { target } = event
  const node = toolAt(target)
  if (!node || !canAct(node)) return
  const id = node.dataset.tool as ToolId
  const tool = toolOf(id, toolTable)
  if (tool?.owner !== undefined) return runAdded(tool, event)
  if (isField(id)) {
    if ((target as Element).closest('.sizedrop')) openFieldList(node, id)
    return
  }
  if (Object.hasOwn(LISTS, id)) return LISTS[id](node)
  if (id === 'ink' || id === 'marker') return openColours(node, id === 'ink' ? 'c' : 'm')
  void run('Toolbar action', act(id))
}

/** A field takes the browser's selection along, so the passage is drawn as held while the author types a number. */
function focusIn({ target }: FocusEvent): void {
  const range = fieldAt(target) && toolRange()
  if (range) holdPassage(range)
}

/** The chapter a number is being typed for, and its last step before. All values that the field passes through are one step. */
let typing: { view: View; last: TextStep | undefined } | null = null
const lastStep = (view: View) => textStackOf(view.shownDocId).steps.back.at(-1)

/** Each number sets at once. What does not read yet stands as typed. */
function input({ target }: Event): void {
  const field = fieldAt(target)
  const value = field && field.read(field.input.value)
  if (!field || value === null) return
  if (!typing) {
    joinSteps(true)
    typing = { view: desk.view, last: lastStep(desk.view) }
  }
  field.input.dataset.live = ''
  field.set(value)
}

/** Ends the typing of a number. Where that is none, the answer has the value from before stand again. */
function commit(target: EventTarget | null, given = true): () => void {
  const nothing = () => {}
  const field = fieldAt(target)
  if (!field) return nothing
  delete field.input.dataset.live
  const value = given ? field.read(field.input.value) : null
  // A size that came with a document may be finer than one that is typed, and stays.
  if (value !== null && field.input.value !== field.shown()) field.set(value)
  const typed = typing
  typing = null
  if (typed) joinSteps(false)
  paintTools()
  const step = typed && lastStep(typed.view)
  if (!step || !given || value !== null || step === typed.last) return nothing
  return () => void atHome(typed.view, () => {
    if (lastStep(typed.view) !== step) return
    step.place = null
    keepSelection(undoText)
  })
}

function leave({ target }: FocusEvent): void {
  // The press that left the field is still to put the caret somewhere, in the lines as they are drawn now.
  setTimeout(commit(target))
}

function key(event: KeyboardEvent): void {
  const field = fieldAt(event.target)
  if (!field) return
  // While a size is typed, no key is a shortcut of the window.
  event.stopPropagation()
  if (event.key !== 'Enter' && event.key !== 'Escape') return
  event.preventDefault()
  dropHold()
  // Escape leaves what was set.
  commit(field.input, event.key === 'Enter')()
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
  carrier.addEventListener('focusout', leave)
  carrier.addEventListener('input', input)
  carrier.addEventListener('keydown', key)
}

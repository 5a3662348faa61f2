import { barOfSet, toolOf, toolShown, type BarRow, type ToolGroup } from '../../../common/toolbar'
import { el, fontLabel, iconSpan, lang, t } from '../../page'
import { change, settings, state } from '../../working'
import { deskhead, workspace } from '../frame'
import { pen } from '../writing'
import { missingCut } from './commands'
import { FIELDS, isField } from './fields'
import { toolName } from './names'
import { buildTool } from './nodes'
import { faceRead, formRead, reading } from './reading'
import { isPressed, toolTable } from './register'
import { rollTools } from './rolling'
import { layStop, walkTools } from './stops'
import './tools.css'

// The toolbar above the sheets: the row of the volume's tool set, painted with what holds at the caret. The toolbox over a
// held passage carries the same tools and is painted by the same walk.

export const toolrow = el('div', 'toolrow')
toolrow.setAttribute('role', 'toolbar')
toolrow.dataset.tLabel = 'set.key.toolbar'
export const toolbar = el('div', 'toolbar')
/** Hangs under the toolbar's lower line, and stays when the toolbar is folded. */
const tab = el('button', 'headtab')
tab.type = 'button'
tab.dataset.tLabel = 'tool.bar'
tab.append(iconSpan('keyboard_arrow_up'))
toolbar.append(toolrow)
deskhead.prepend(toolbar, tab)

/** Everything that carries tools. */
const carriers: HTMLElement[] = [toolrow]
export const addCarrier = (carrier: HTMLElement): void => { carriers.push(carrier) }

/** Lays a carrier's tools and answers whether they are others than before. A row that is right already keeps its focus. */
export function layTools(carrier: HTMLElement, row: BarRow): boolean {
  const tools = toolShown(barOfSet(settings.toolsets, state.book?.toolset, row), toolTable)
  // An add-on may lay its tool again with another face. Whether it stands pressed is painted, and changes no row.
  const laid = JSON.stringify(tools.map(id => {
    const tool = toolOf(id, toolTable)!
    return tool.owner === undefined ? id : [id, toolName(tool), tool.icon, tool.active !== null]
  }))
  if (carrier.dataset.laid === laid) return false
  carrier.dataset.laid = laid
  carrier.replaceChildren(...tools.map(id => buildTool(id, toolTable)))
  return true
}

/** Writes an attribute only where it says something else; null takes it off. */
function put(node: Element, name: string, value: string | null): void {
  if (node.getAttribute(name) === value) return
  if (value === null) node.removeAttribute(name)
  else node.setAttribute(name, value)
}

/** A tool that cannot act keeps its place, and says why in place of its name. */
function pale(node: HTMLElement, reason: string | null): void {
  const controls = node.matches('button') ? [node] : node.querySelectorAll<HTMLElement>('button, input')
  const tip = reason && t(reason)
  for (const control of controls) {
    put(control, 'aria-disabled', reason && 'true')
    // The parts of a field have names of their own, which would show instead.
    put(control, 'data-tip', tip)
    if (control instanceof HTMLInputElement) control.readOnly = reason !== null
  }
  put(node, 'data-tip', tip)
}

/** Whether a tool can act where the author is. */
export const canAct = (node: HTMLElement): boolean => !node.matches('[aria-disabled=true]') && !node.querySelector('[aria-disabled=true]')

/** The tools that act on the text, and on nothing else. */
const ON_TEXT: ReadonlySet<ToolGroup> = new Set<ToolGroup>(['type', 'mark', 'align', 'line', 'form'])

function paintTool(node: HTMLElement, id: string): void {
  const tool = toolOf(id, toolTable)
  if (!tool) return
  const { marks, barred, held } = reading
  const press = (on: boolean) => put(node, 'aria-pressed', String(on))
  const noHold = tool.hold && !held ? 'tool.noHold' : null
  if (tool.owner !== undefined) {
    if (tool.active !== null) press(isPressed(tool))
    return pale(node, tool.hold ? barred ?? noHold : null)
  }
  const { kind, label, mark, align, form, group } = tool
  let reason = ON_TEXT.has(group) ? barred ?? noHold : null
  if (id === 'tree' && settings.focusMode === true) reason = 'tool.inFocus'
  if (align) press(align === reading.align)
  else if (form) press(form === formRead())
  else if (kind === 'mark') {
    const flag = mark as 'b' | 'i' | 'u' | 'd'
    press(marks[flag] === true)
    const cut = missingCut(marks, flag, marks[flag] !== true)
    if (cut) reason ??= `tool.noCut.${cut}`
  } else if (kind === 'colour') {
    const which = mark as 'c' | 'm'
    const last = pen.lastColour[which]
    press(last !== null && marks[which] === last)
    node.querySelector<HTMLElement>('.band')!.style.backgroundColor = marks[which] === null ? '' : last ?? ''
  } else if (kind === 'font') {
    const face = faceRead()
    const name = face === null ? '' : fontLabel(face)
    node.querySelector('.fname')!.textContent = name
    put(node, 'aria-label', name ? `${t(label)}: ${name}` : t(label))
  } else if (isField(id)) {
    const input = node.querySelector<HTMLInputElement>('.sizeinput')!
    const shown = FIELDS[id].shown()
    // A write would move the field's own caret while the author types.
    if (input.dataset.live === undefined && input.value !== shown) input.value = shown
  }
  pale(node, reason)
}

let painted = ''
/** All that the tools show; a step of the caret within one format changes none of it. */
const shows = () => JSON.stringify([lang, reading, pen.lastColour, carriers.map(({ hidden }) => hidden)])
/** An add-on that is asked whether its tool is pressed may answer otherwise at every place. */
const asks = () => toolTable?.some(tool => tool.owner !== undefined && tool.active === 'ask') === true

/** Paints every tool that is shown. */
export function paintTools(): void {
  painted = shows()
  for (const carrier of carriers) {
    if (!carrier.hidden) for (const node of carrier.querySelectorAll<HTMLElement>('[data-tool]')) paintTool(node, node.dataset.tool!)
  }
}
/** The same where anything shows otherwise than it was painted. Heard at every step of the caret. */
export function repaintTools(): void {
  if (asks() || shows() !== painted) paintTools()
}

const paintEdges = rollTools(toolrow)
walkTools(toolrow)

/** Brings the row in step with the volume's set and paints it. */
export function paintToolbar(): void {
  if (layTools(toolrow, 'tools')) {
    layStop(toolrow)
    paintEdges()
  }
  workspace.classList.toggle('toolshut', settings.toolbarShut === true)
  put(tab, 'aria-expanded', String(settings.toolbarShut !== true))
  paintTools()
}

export const foldToolbar = () => change('toolbarShut', settings.toolbarShut !== true)
tab.addEventListener('click', foldToolbar)
// The caret stays where the author writes on.
tab.addEventListener('mousedown', event => event.preventDefault())

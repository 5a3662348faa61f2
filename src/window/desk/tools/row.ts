import { barOfSet, TOOLS, toolShown, type BarRow, type Tool, type ToolId } from '../../../common/toolbar'
import { el, fontLabel, hotkey, iconSpan, lang, t } from '../../page'
import { change, settings, state } from '../../working'
import { deskhead, workspace } from '../frame'
import { pen } from '../writing'
import { isOffered } from './acts'
import { missingCut } from './commands'
import { FIELDS, isField } from './fields'
import { buildTool } from './nodes'
import { faceRead, formRead, reading } from './reading'
import { rollByWheel } from './rolling'
import './tools.css'

// The toolbar above the sheets: the row of the volume's tool set, painted with what holds at the caret. The toolbox over a
// held passage carries the same tools and is painted by the same walk.

export const toolrow = el('div', 'toolrow')
toolrow.setAttribute('role', 'toolbar')
toolrow.dataset.tLabel = 'set.key.toolbar'
const toolbar = el('div', 'toolbar')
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

/** The tools of a row of the volume's set, without those this build has no work for. */
export function toolsNow(row: BarRow): ToolId[] {
  const all = toolShown(barOfSet(settings.toolsets, state.book?.toolset, row), null) as ToolId[]
  const kept = all.filter(isOffered)
  // Where tools are left out, so are the separators that would part nothing.
  return kept.length === all.length ? all : kept.filter((id, at) => id !== 'sep' || (at > 0 && at < kept.length - 1 && kept[at - 1] !== 'sep'))
}

/** Lays a carrier's tools and answers whether they are others than before. A row that is right already keeps its focus. */
export function layTools(carrier: HTMLElement, row: BarRow): boolean {
  const tools = toolsNow(row)
  const laid = tools.join(' ')
  if (carrier.dataset.laid === laid) return false
  carrier.dataset.laid = laid
  carrier.replaceChildren(...tools.map(buildTool))
  return true
}

/** Writes an attribute only where it says something else; null takes it off. */
function put(node: Element, name: string, value: string | null): void {
  if (node.getAttribute(name) === value) return
  if (value === null) node.removeAttribute(name)
  else node.setAttribute(name, value)
}

/** A tool that cannot act keeps its place, and says why in place of its name. */
function pale(node: Element, reason: string | null): void {
  put(node, 'aria-disabled', reason && 'true')
  put(node, 'data-tip', reason && t(reason))
}

function paintTool(node: HTMLElement, id: ToolId): void {
  const { kind, label, mark, align, form, hold }: Tool = TOOLS[id]
  const { marks } = reading
  const press = (on: boolean) => put(node, 'aria-pressed', String(on))
  if (align) press(align === reading.align)
  else if (form) press(form === formRead())
  else if (kind === 'mark') {
    const flag = mark as 'b' | 'i' | 'u' | 'd'
    press(marks[flag] === true)
    const cut = missingCut(marks, flag, marks[flag] !== true)
    pale(node, cut && `tool.noCut.${cut}`)
  } else if (kind === 'colour') {
    const which = mark as 'c' | 'm'
    const last = pen.lastColour[which]
    press(last !== null && marks[which] === last)
    node.querySelector<HTMLElement>('.band')!.style.backgroundColor = marks[which] === null ? '' : last ?? ''
  } else if (hold) pale(node, reading.held ? null : 'tool.noHold')
  else if (kind === 'font') {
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
}

let painted = ''
/** All that the tools show; a step of the caret within one format changes none of it. */
const shows = () => JSON.stringify([lang, reading, pen.lastColour, carriers.map(({ hidden }) => hidden)])

/** Paints every tool that is shown. */
export function paintTools(): void {
  painted = shows()
  for (const carrier of carriers) {
    if (!carrier.hidden) for (const node of carrier.querySelectorAll<HTMLElement>('[data-tool]')) paintTool(node, node.dataset.tool as ToolId)
  }
}
/** The same where anything shows otherwise than it was painted. Heard at every step of the caret. */
export function repaintTools(): void {
  if (shows() !== painted) paintTools()
}

/** Says on which side the row goes on. The slack keeps a row that fits from fading at a fractional zoom. */
function paintEdges(): void {
  const { scrollLeft, clientWidth, scrollWidth } = toolrow
  toolrow.classList.toggle('more-left', scrollLeft > 1)
  toolrow.classList.toggle('more-right', scrollLeft + clientWidth < scrollWidth - 1)
}
toolrow.addEventListener('scroll', paintEdges)
new ResizeObserver(paintEdges).observe(toolrow)
rollByWheel(toolrow)

/** Brings the row in step with the volume's set and paints it. */
export function paintToolbar(): void {
  if (layTools(toolrow, 'tools')) paintEdges()
  workspace.classList.toggle('toolshut', settings.toolbarShut === true)
  put(tab, 'aria-expanded', String(settings.toolbarShut !== true))
  paintTools()
}

const fold = () => change('toolbarShut', settings.toolbarShut !== true)
tab.addEventListener('click', fold)
window.addEventListener('keydown', event => {
  if (event.defaultPrevented || state.view !== 'manuscript' || hotkey(event) !== 'toolbar') return
  event.preventDefault()
  void fold()
})

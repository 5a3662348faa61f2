import { PICKER, type Ink } from '../../../common/inks'
import { toolOf, type Tool, type ToolNow, type ToolTable } from '../../../common/toolbar'
import { el, iconSpan, t } from '../../page'
import { toolName } from './names'
import './nodes.css'

// The controls that tools are. A tool's width never depends on what it shows, so nothing shifts under the hand.

/** Names a control by a text of the interface; a change of language names it anew. */
function named<Control extends HTMLElement>(control: Control, key: string): Control {
  control.dataset.tLabel = key
  control.setAttribute('aria-label', t(key))
  return control
}

function button(className: string, opens?: 'listbox' | 'dialog'): HTMLButtonElement {
  const made = el('button', className)
  made.type = 'button'
  if (opens) {
    made.setAttribute('aria-haspopup', opens)
    made.setAttribute('aria-expanded', 'false')
  }
  return made
}

function fieldNode({ icon, label, pick }: Tool): HTMLElement {
  const field = el('div', icon ? 'sizefield signed' : 'sizefield')
  const input = named(el('input', 'sizeinput'), label)
  input.inputMode = 'decimal'
  input.autocomplete = 'off'
  input.spellcheck = false
  const arrow = named(button('sizedrop', 'listbox'), pick!)
  arrow.append(iconSpan('expand_more'))
  if (icon) field.append(iconSpan(icon))
  field.append(input, arrow)
  return field
}

/** The sign or the letter on a tool's face. */
function faceOf(id: string, { icon, cap }: { icon?: string; cap?: string }): HTMLElement {
  if (icon || !cap) return iconSpan(icon ?? '')
  const letter = el('span', `tmark ${id}`, t(cap))
  letter.dataset.t = cap
  return letter
}

function buttonNode(id: string, tool: ToolNow): HTMLElement {
  const { kind } = tool
  if (kind === 'font') {
    const field = named(button('fontsel', 'listbox'), tool.label)
    field.append(el('span', 'fname'), iconSpan('expand_more'))
    return field
  }
  const made = button('tbtn', kind === 'colour' ? 'dialog' : kind === 'list' ? 'listbox' : undefined)
  if (tool.owner === undefined) named(made, tool.label)
  else made.setAttribute('aria-label', toolName(tool))
  made.append(faceOf(id, tool))
  if (kind === 'colour') {
    made.classList.add('colourbtn')
    made.append(el('span', 'band'))
  }
  const toggles = tool.owner === undefined ? kind === 'mark' || tool.align || tool.form : tool.active !== null
  if (toggles) made.setAttribute('aria-pressed', 'false')
  return made
}

/** The control of a tool that can be drawn now; `data-tool` says which. A separator is a hairline and no tool. */
export function buildTool(id: string, table: ToolTable = null): HTMLElement {
  const tool = toolOf(id, table)!
  if (tool.kind === 'sep') return el('div', 'tsep')
  const node = tool.kind === 'size' ? fieldNode(tool) : buttonNode(id, tool)
  node.dataset.tool = id
  return node
}

/** A tool's picture, to be taken hold of: it looks as in the toolbar, opens nothing and shows no state. */
export function stillTool(id: string, table: ToolTable = null): HTMLElement {
  const tool = toolOf(id, table)!
  const still = button('')
  still.dataset.tool = id
  still.setAttribute('aria-label', toolName(tool))
  if (tool.kind === 'sep') still.className = 'tsep'
  else if (tool.kind === 'font') {
    still.className = 'fontsel'
    still.append(el('span', 'fname', t('tool.font.merriweather')), iconSpan('expand_more'))
  } else if (tool.kind === 'size') {
    still.className = tool.icon ? 'sizefield signed' : 'sizefield'
    const arrow = el('span', 'sizedrop')
    arrow.append(iconSpan('expand_more'))
    still.append(...tool.icon ? [iconSpan(tool.icon)] : [], el('span', 'sizeinput', t(tool.cap!)), arrow)
  } else {
    still.className = tool.kind === 'colour' ? 'tbtn colourbtn' : 'tbtn'
    still.append(faceOf(id, tool))
    if (tool.kind === 'colour') still.appendChild(el('span', 'band')).style.backgroundColor = PICKER[tool.mark as Ink].fixed[0]
  }
  return still
}

import { TOOLS, type Tool, type ToolId } from '../../../common/toolbar'
import { el, iconSpan, t } from '../../page'

// The controls that tools are. A tool's width never depends on what it shows, so nothing shifts under the hand.

/** Names a control by a text of the interface; a change of language names it anew. */
function named<Control extends HTMLElement>(control: Control, key: string): Control {
  control.dataset.tLabel = key
  control.setAttribute('aria-label', t(key))
  return control
}

function button(className: string, label: string, opens?: 'listbox' | 'dialog'): HTMLButtonElement {
  const made = named(el('button', className), label)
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
  const arrow = button('sizedrop', pick!, 'listbox')
  arrow.append(iconSpan('expand_more'))
  if (icon) field.append(iconSpan(icon))
  field.append(input, arrow)
  return field
}

function buttonNode(id: ToolId, { kind, icon, label, cap, align, form }: Tool): HTMLElement {
  if (kind === 'font') {
    const field = button('fontsel', label, 'listbox')
    field.append(el('span', 'fname'), iconSpan('expand_more'))
    return field
  }
  const made = button('tbtn', label, kind === 'colour' ? 'dialog' : kind === 'list' ? 'listbox' : undefined)
  if (kind === 'mark') {
    const letter = el('span', `tmark ${id}`, t(cap!))
    letter.dataset.t = cap
    made.append(letter)
  } else made.append(iconSpan(icon!))
  if (kind === 'colour') {
    made.classList.add('colourbtn')
    made.append(el('span', 'band'))
  }
  if (kind === 'mark' || align || form) made.setAttribute('aria-pressed', 'false')
  return made
}

/** The control of a tool; `data-tool` says which. A separator is a hairline and no tool. */
export function buildTool(id: ToolId): HTMLElement {
  const tool: Tool = TOOLS[id]
  if (tool.kind === 'sep') return el('div', 'tsep')
  const node = tool.kind === 'size' ? fieldNode(tool) : buttonNode(id, tool)
  node.dataset.tool = id
  return node
}

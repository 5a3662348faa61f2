import { GROUPS, toolOf, toolsOffered, type ToolNow } from '../../../common/toolbar'
import { el, iconSpan, t } from '../../page'
import { toolName } from '../../desk/tools/names'
import { content, holdLow, windowRoom } from '../frame'
import { cardOf } from './cards'
import { carry } from './dragging'
import { fit, layRows, onChange, shown } from './state'
import { carried } from './moves'

// Every tool there is, by its group. One that stands in the filled row already keeps its place here and is pale, so that nothing
// moves under the hand.

/** Room for the palette, in pixels, and for all that stands around it: what confirms the dialog stays in view. */
const ROOM = { least: 110, most: 260, around: 426 }
/** In a window lower than this the rows above stand closer, and the palette rolls in what they leave. */
const LOW = 520
const CLOSER = { least: 78, most: 260, around: 382 }

const palette = el('div', 'toolpalette')
const groups = palette.appendChild(el('div', 'toolgroups'))

function faceOf(id: string, tool: ToolNow): HTMLElement {
  const face = el('span', 'toolface')
  if (tool.kind === 'sep') face.append(el('span', 'tsep'))
  else if (tool.kind === 'mark') face.append(el('span', `tmark ${id}`, t(tool.cap!)))
  else face.append(iconSpan(tool.icon ?? (tool.kind === 'font' ? 'text_fields' : 'format_size')))
  return face
}

const isThere = (id: string) => {
  const tool = toolOf(id, fit.table)!
  return shown()[fit.filling].includes(id) && !(tool.owner === undefined && tool.many)
}

function itemOf(id: string): HTMLElement {
  const tool = toolOf(id, fit.table)!
  const item = el('button', 'toolitem')
  item.type = 'button'
  item.dataset.item = id
  if (isThere(id)) item.setAttribute('aria-disabled', 'true')
  item.append(faceOf(id, tool), el('span', '', toolName(tool)))
  return item
}

function paint(): void {
  const { scrollTop } = palette
  const held = (document.activeElement as HTMLElement | null)?.dataset.item
  const offered = toolsOffered(fit.table)
  groups.replaceChildren(...GROUPS.map(group => {
    const box = el('div', 'toolgroup')
    box.append(el('h3', 'toolgrouphead', t(`pal.${group}`)), ...offered.filter(id => toolOf(id, fit.table)!.group === group).map(itemOf))
    return box
  }))
  palette.scrollTop = scrollTop
  if (held) palette.querySelector<HTMLElement>(`[data-item="${held}"]`)?.focus({ preventScroll: true })
}

palette.addEventListener('pointerdown', event => {
  const id = (event.target as Element).closest<HTMLElement>('[data-item]')?.dataset.item
  if (id && !isThere(id)) carry(event, id, null)
})

palette.addEventListener('click', event => {
  const id = (event.target as Element).closest<HTMLElement>('[data-item]')?.dataset.item
  // A pointer drags; only a key lays a tool in by itself.
  if (!id || event.detail || isThere(id)) return
  const row = fit.filling
  layRows(carried(shown(), id, null, { row, at: shown()[row].length }))
  const line = cardOf(row).row
  line.scrollLeft = line.scrollWidth
})

export function layPalette(): HTMLElement[] {
  const heading = el('h2', 'cardtitle', t('dialog.tools.palette'))
  heading.id = 'palette'
  palette.setAttribute('role', 'group')
  const low = windowRoom() < LOW
  content.classList.toggle('low', low)
  holdLow(palette, low ? CLOSER : ROOM)
  palette.setAttribute('aria-labelledby', heading.id)
  onChange(paint)
  return [heading, palette]
}

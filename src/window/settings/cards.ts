import { el, iconSpan, t } from '../page'
import { button, CONTROL } from './controls'
import { headOf, hintText, labelOf, type Group, type Row } from './row'
import { follow } from './state'
import { canReset, commit, defaultOf, differs } from './values'

/** The dot beside a row that deviates from its default; a press sets the row back. */
function markNode(row: Row): HTMLElement {
  const label = t('set.reset.one', { label: labelOf(row) })
  const mark = button('reset')
  mark.setAttribute('aria-label', label)
  mark.dataset.tip = label
  mark.append(iconSpan('restart_alt'))
  mark.addEventListener('click', () => commit(row, defaultOf(row)))
  follow(() => {
    const held = document.activeElement === mark
    mark.hidden = !differs(row)
    // The keyboard goes on from the control, once that shows its new value.
    if (held && mark.hidden) queueMicrotask(() => mark.parentElement?.querySelector<HTMLElement>('.control :is(button, input):not([tabindex="-1"])')?.focus())
  })
  return mark
}

const isWide = ({ type, wide }: Row) => wide || type === 'text' || type === 'path'

/** A row: its label and explanation, its control, and the mark of a deviation in the margin beside it. */
export function rowNode(row: Row): HTMLElement {
  const node = el('div', isWide(row) ? 'row wide' : 'row')
  node.dataset.row = row.id
  if (row.when) follow(() => { node.hidden = !row.when!() })
  if (canReset(row)) node.append(markNode(row))

  const control = CONTROL[row.type](row)
  const place = el('div', 'control')
  place.dataset.type = row.type
  place.append(control)
  const label = el('span', 'rowlabel', labelOf(row))
  const words = hintText(row)
  const hint = words ? [el('span', 'hint', words)] : []
  if (hint.length) {
    hint[0].id = `hint-${row.id}`
    const said = control.matches('button, input, [role]') ? control : control.querySelector('button, input')
    said?.setAttribute('aria-describedby', hint[0].id)
  }
  if (isWide(row)) node.append(label, place, ...hint)
  else {
    const text = el('div', 'rowtext')
    text.append(label, ...hint)
    node.append(text, place)
  }
  return node
}

/** Rows on a card under a heading, where there is one. */
export function card(heading: string, rows: readonly Node[]): HTMLElement {
  const section = el('section', 'group')
  if (heading) section.append(el('h2', 'cardtitle', heading))
  const box = section.appendChild(el('div', 'card'))
  box.append(...rows)
  return section
}

export function groupNode(group: Group): HTMLElement {
  const section = card(headOf(group), group.rows.map(rowNode))
  if (group.when) follow(() => { section.hidden = !group.when!() })
  return section
}

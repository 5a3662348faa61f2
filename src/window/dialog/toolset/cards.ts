import { ROWS, type BarRow } from '../../../common/toolbar'
import { el, iconSpan, t } from '../../page'
import { stillTool } from '../../desk/tools/nodes'
import { rollTools } from '../../desk/tools/rolling'
import { infoSign } from '../book'
import { changed, fit, layRows, onChange, setShown, shown, walk } from './state'
import { carried, swapped } from './moves'

// The two rows of the shown set, each on a card and drawn as the working window draws it.

export interface Card {
  name: BarRow
  box: HTMLElement
  row: HTMLElement
  /** Where a tool that is carried would land. */
  mark: HTMLElement
  clear: HTMLButtonElement
  /** What was just done, with the way back. */
  told: HTMLElement
}

/** The wheel that rolls a long row is worth a word where one is. It stands in the place of the last card's sentence. */
const wheel = el('p', 'toolwheel')

function makeCard(name: BarRow): Card {
  const box = el('section', 'toolcard')
  const head = box.appendChild(el('div', 'toolhead'))
  const heading = head.appendChild(el('h2', 'cardtitle', t(`dialog.tools.in.${name}`)))
  heading.id = `in-${name}`
  const clear = el('button', 'toolclear', t('dialog.tools.clear'))
  clear.type = 'button'
  clear.addEventListener('click', () => {
    if (!shown()[name].length) return
    setShown({ [name]: [] })
    tell(name, t(`dialog.tools.cleared.${name}`))
  })
  const tip = t(`dialog.tools.tip.${name}`)
  head.append(infoSign(tip), clear)

  const place = box.appendChild(el('div', 'toolplace'))
  const row = place.appendChild(el('div', 'toolfit'))
  row.setAttribute('role', 'toolbar')
  row.setAttribute('aria-labelledby', heading.id)
  row.setAttribute('aria-description', tip)
  const mark = place.appendChild(el('div', 'toolmark'))
  mark.hidden = true

  const line = box.appendChild(el('div', 'toolline'))
  const told = line.appendChild(el('p', 'tooltold'))
  told.setAttribute('role', 'status')
  if (name === ROWS.at(-1)) line.append(wheel)

  // An empty row has no tool to take the focus: from the keyboard its card is entered at the head.
  for (const part of [row, head]) part.addEventListener('focusin', () => fill(name))
  row.addEventListener('keydown', event => key(event, name))
  return { name, box, row, mark, clear, told }
}

export const cards: Card[] = []
export const cardOf = (name: BarRow): Card => cards.find(card => card.name === name)!

/** The card the keyboard fills from the palette from now on. */
export function fill(name: BarRow): void {
  if (fit.filling === name) return
  fit.filling = name
  changed()
}

/** Says under a card what was just done, until the next change. */
export function tell(name: BarRow, said: string): void {
  const back = el('button', 'toollink', t('dialog.tools.undrop'))
  back.type = 'button'
  back.addEventListener('click', () => walk('undo'))
  cardOf(name).told.replaceChildren(iconSpan('undo'), el('span', '', said), back)
  wheel.hidden = true
}

const focusTool = ({ row, clear }: Card, at: number) => ((row.children[Math.min(at, row.childElementCount - 1)] as HTMLElement | undefined) ?? clear).focus()

function key(event: KeyboardEvent, name: BarRow): void {
  const card = cardOf(name)
  const at = [...card.row.children].indexOf(event.target as Element)
  const by = event.key === 'ArrowLeft' ? -1 : event.key === 'ArrowRight' ? 1 : 0
  if (at < 0 || event.ctrlKey || event.shiftKey || !(by || (event.key === 'Delete' && !event.altKey))) return
  event.preventDefault()
  event.stopPropagation()
  const to = Math.max(0, Math.min(at + by, card.row.childElementCount - 1))
  if (!by) layRows(carried(shown(), shown()[name][at], { row: name, at }, null))
  else if (event.altKey) layRows(swapped(shown(), { row: name, at }, by as -1 | 1))
  focusTool(card, to)
}

function paintCard({ name, box, row, clear, told }: Card, edges: () => void): void {
  const tools = shown()[name]
  const { scrollLeft } = row
  const held = [...row.children].indexOf(document.activeElement!)
  told.replaceChildren()
  row.replaceChildren(...tools.map((id, at) => {
    const still = stillTool(id, fit.table)
    still.tabIndex = at ? -1 : 0
    return still
  }))
  row.scrollLeft = scrollLeft
  if (held >= 0 && tools.length) (row.children[Math.min(held, tools.length - 1)] as HTMLElement).focus({ preventScroll: true })
  clear.setAttribute('aria-disabled', String(!tools.length))
  box.classList.toggle('filling', fit.filling === name)
  edges()
}

function paintWheel(): void {
  wheel.hidden = false
  wheel.classList.toggle('on', cards.some(({ row }) => row.scrollWidth > row.clientWidth + 1))
}

/** The cards, in the order of the rows. */
export function layCards(): HTMLElement[] {
  wheel.replaceChildren(iconSpan('mouse'), el('span', '', t('dialog.tools.wheel')))
  for (const name of ROWS) {
    const card = makeCard(name)
    cards.push(card)
    const edges = rollTools(card.row)
    onChange(() => paintCard(card, edges))
    // The first painting comes before the window has its width.
    new ResizeObserver(paintWheel).observe(card.row)
  }
  onChange(paintWheel)
  return cards.map(({ box }) => box)
}

import { el } from '../../page'
import { stillTool } from '../../desk/tools/nodes'
import { cardOf, cards, fill, type Card } from './cards'
import { fit, layRows, shown } from './state'
import { carried, type ToolPlace } from './moves'

// A tool carried by the pointer: out of the palette, within a row, from card to card, and out of a row.

/** So far the pointer has to go before a press is more than a click, in pixels. */
const LIFT = 4
/** How far above and below a row a tool still lands in it. */
const REACH = 12
/** The width of the edge at which a row rolls under a carried tool, and how far it rolls at a time. */
const EDGE = 24
const ROLL = 10
const ROLL_EVERY = 16

const cardAt = (x: number, y: number): Card | undefined => cards.find(({ row }) => {
  const { left, right, top, bottom } = row.getBoundingClientRect()
  return x >= left && x <= right && y >= top - REACH && y <= bottom + REACH
})

/** The gap under the pointer. */
function gapAt({ row }: Card, x: number): number {
  const at = [...row.children].findIndex(tool => {
    const { left, width } = tool.getBoundingClientRect()
    return left + width / 2 > x
  })
  return at < 0 ? row.childElementCount : at
}

function showMark({ row, mark }: Card, at: number): void {
  const card = mark.parentElement!.getBoundingClientRect()
  const tool = row.children[at] ?? row.lastElementChild
  const edge = !tool ? 6 : tool.getBoundingClientRect()[row.children[at] ? 'left' : 'right'] - card.left - 1
  mark.style.left = `${Math.max(5, Math.min(edge, card.width - 7))}px`
  mark.hidden = false
}

/** Takes a tool in hand at a press. It is let go wherever the pointer is, and stays where it was if the press breaks off. */
export function carry(press: PointerEvent, id: string, from: ToolPlace | null): void {
  if (press.button !== 0) return
  press.preventDefault()
  const watch = new AbortController()
  const { signal } = watch
  const taken = from && cardOf(from.row).row.children[from.at]
  let ghost: HTMLElement | null = null
  let to: ToolPlace | null = null
  let over: Card | undefined
  let rolling = 0
  let timer: ReturnType<typeof setInterval> | undefined

  function roll(by: number, card?: Card, x = 0): void {
    if (by === rolling) return
    clearInterval(timer)
    rolling = by
    if (by && card) timer = setInterval(() => {
      card.row.scrollLeft += by
      land(card, x)
    }, ROLL_EVERY)
  }

  function land(card: Card, x: number): void {
    to = { row: card.name, at: gapAt(card, x) }
    showMark(card, to.at)
  }

  function rise(): HTMLElement {
    const risen = el('div', 'toolghost')
    risen.append(stillTool(id, fit.table))
    risen.inert = true
    document.body.append(risen)
    document.documentElement.classList.add('carrying')
    taken?.classList.add('taken')
    return risen
  }

  function move({ clientX: x, clientY: y }: PointerEvent): void {
    if (!ghost && Math.abs(x - press.clientX) + Math.abs(y - press.clientY) <= LIFT) return
    ghost ??= rise()
    Object.assign(ghost.style, { left: `${x - ghost.offsetWidth / 2}px`, top: `${y - ghost.offsetHeight / 2}px` })
    const card = cardAt(x, y)
    ghost.classList.toggle('lost', !card)
    for (const { mark } of cards) mark.hidden = true
    to = null
    // A fast pointer is in the other row without having been between them.
    if (card !== over) roll(0)
    over = card
    if (!card) return
    const { left, right } = card.row.getBoundingClientRect()
    roll(x < left + EDGE ? -ROLL : x > right - EDGE ? ROLL : 0, card, x)
    land(card, x)
  }

  function end(): void {
    watch.abort()
    roll(0)
    ghost?.remove()
    document.documentElement.classList.remove('carrying')
    taken?.classList.remove('taken')
    for (const { mark } of cards) mark.hidden = true
  }

  addEventListener('pointermove', move, { signal })
  addEventListener('pointerup', () => {
    end()
    if (!ghost) return
    if (to && to.row !== from?.row) fit.filling = to.row
    layRows(carried(shown(), id, from, to))
  }, { signal })
  for (const type of ['pointercancel', 'blur']) addEventListener(type, end, { signal })
}

/** Lets the tools of a card be taken in hand. */
export function carryFrom({ name, row }: Card): void {
  row.addEventListener('pointerdown', event => {
    const at = [...row.children].indexOf((event.target as Element).closest('[data-tool]')!)
    // Choosing the card draws it anew, so the tool is looked up before and held after.
    fill(name)
    if (at >= 0) carry(event, shown()[name][at], { row: name, at })
  })
  row.addEventListener('mousedown', event => event.preventDefault())
}

import { run } from '../../../page'
import { openPanel } from '../../annex'
import { backToText, notePlace } from '../selecting'
import { ask, askSoon } from './asking'
import { clearFilters } from './filters'
import { jump, stoodInText, typeThere } from './jumping'
import { field, foot, list } from './panel'
import { about, focusRow, rove, rows, turn } from './rows'

// The list is a place to work out of: a click or a step onto a row goes there at once, and the panel stays.

const go = (doc: string, at: number) => void run('Jumping to a find', jump(doc, at))

list.addEventListener('click', ({ target }) => {
  const row = (target as Element).closest('button')
  const of = row && about(row)
  if (!of) return
  if ((target as Element).closest('.findsfold')) turn(of)
  else go(of.doc, of.at)
})
foot.addEventListener('click', ({ target }) => { if ((target as Element).closest('button')) clearFilters() })

/** Whether a row answers a key; what it leaves goes on. */
function rowKey(row: HTMLElement, key: string): boolean {
  const of = about(row)!
  const open = row.getAttribute('aria-expanded')
  switch (key) {
    case 'ArrowDown':
    case 'ArrowUp': {
      const next = row[key === 'ArrowDown' ? 'nextElementSibling' : 'previousElementSibling'] as HTMLElement | null
      const to = next && about(next)
      if (!to) return false
      rove(next)
      next.focus()
      go(to.doc, to.at)
      return true
    }
    case 'ArrowRight':
    case 'ArrowLeft':
      if (open !== String(key === 'ArrowLeft')) return false
      turn(of)
      return true
    case 'Enter':
    case ' ':
      if (open === null) return false
      turn(of)
      return true
    case 'Escape':
      backToText()
      return true
  }
  return false
}

list.addEventListener('keydown', event => {
  const row = (event.target as Element).closest<HTMLElement>('button')
  if (!row || event.ctrlKey || event.altKey || event.metaKey) return
  if ((event.key.length === 1 && typeThere(event.key)) || rowKey(row, event.key)) event.preventDefault()
  // What is typed is meant for the place that was gone to: this very key writes there.
  else if (event.key.length === 1 && event.key !== ' ' && stoodInText()) backToText()
})

field.addEventListener('input', askSoon)
field.addEventListener('keydown', event => {
  if (event.isComposing || event.ctrlKey || event.altKey) return
  const first = rows()[0] as HTMLElement | undefined
  if (event.key === 'Enter') ask()
  else if (event.key === 'Escape') backToText()
  else if (event.key === 'ArrowDown' && first) focusRow(about(first)!)
  else return
  event.preventDefault()
})

/** Opens the panel on its field, and asks for the word that stands there. */
export function openFinds(): void {
  notePlace()
  if (openPanel('finds') && field.value) ask()
}

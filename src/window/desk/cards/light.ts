import { onDesk } from '../views'
import { cardOf, idAt } from './layer'

// At most one card is lit: the one the pointer rests on, directly or through its passage, else the one with the focus.

let lit: HTMLElement | null = null
let hovered: string | null = null

export function layLight(): void {
  const card = cardOf(hovered ?? idAt(document.activeElement)) ?? null
  if (card === lit) return
  lit?.classList.remove('lit')
  card?.classList.add('lit')
  lit = card
}

function hover(id: string | null): void {
  if (id === hovered) return
  hovered = id
  layLight()
}

onDesk('pointerover', ({ target }) => {
  const node = target as Element
  hover(idAt(node) ?? node.closest<HTMLElement>('.tie')?.dataset.tie ?? null)
})
onDesk('pointerleave', () => hover(null))
window.addEventListener('focusin', layLight)
window.addEventListener('focusout', ({ relatedTarget }) => { if (!relatedTarget) queueMicrotask(layLight) })

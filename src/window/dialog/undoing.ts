import type { Steps } from '../../common/steps'
import { el, iconSpan, t } from '../page'

export interface Undoing { buttons: HTMLElement[]; paint(): void }

/**
 * Undo and redo in a dialog that writes nothing before it is answered: two buttons, and the keys every editor has.
 * `paint` shows which of them has anything to do.
 */
export function undoing({ back, ahead }: Pick<Steps<unknown>, 'back' | 'ahead'>, walk: (way: 'undo' | 'redo') => void): Undoing {
  const made = { undo: back, redo: ahead }
  const buttons = (['undo', 'redo'] as const).map(way => {
    const button = el('button', 'iconbtn')
    button.type = 'button'
    button.append(iconSpan(way))
    button.setAttribute('aria-label', t(`tool.${way}`))
    button.dataset.tip = t(`tool.${way}`)
    button.addEventListener('click', () => walk(way))
    return button
  })
  window.addEventListener('keydown', event => {
    const key = event.key.toLowerCase()
    const way = key === 'z' ? event.shiftKey ? 'redo' : 'undo' : key === 'y' && !event.shiftKey ? 'redo' : null
    if (!way || !event.ctrlKey || event.altKey || event.defaultPrevented) return
    event.preventDefault()
    walk(way)
  })
  return {
    buttons,
    paint() { Object.values(made).forEach((steps, at) => buttons[at].setAttribute('aria-disabled', String(!steps.length))) },
  }
}

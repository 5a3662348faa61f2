import { api, onKey, run } from '../../page'
import { desk } from '../state'
import { onStack } from '../views'

// Web addresses in the running text. With Ctrl held they are links; without it they are text like any other, for that is
// how a mistyped one is put right.

/** Opens a drawn address with the system. */
export function openWeb(link: HTMLElement): void {
  const { href } = link.dataset
  if (href) void run('Opening an address', api.openWeb(href))
}

onStack('click', event => {
  const link = event.ctrlKey || event.metaKey ? (event.target as Element).closest<HTMLElement>('.weblink') : null
  if (!link) return
  event.preventDefault()
  openWeb(link)
})

const readied = (event: KeyboardEvent) => desk.view.stack.classList.toggle('webready', event.ctrlKey || event.metaKey)
onKey(readied)
addEventListener('keyup', readied)

// The menus in the working window's title bar: a press opens one, Alt alone the first, and the arrows walk between them.
import { el, onKey, t } from '../../page'
import { openFloating } from '../../page/floating'
import { fill } from '../rooms'
import { menuAct } from './acts'
import { withAdded } from './added'
import './intotext'
import './keys'
import { menuItems, menusHere } from './rows'
import './menus.css'

const bar = document.getElementById('menubar')!
// What is chosen in the tree stays so under a press here: a row may be about it.
bar.className = 'menubar'
bar.setAttribute('role', 'menubar')
bar.dataset.tLabel = 'menu.label'

/** The menu that stands open, by its place in the bar; -1 for none. */
let menuAt = -1
/** The one that stood open when the press now under way began: that press has shut it. */
let wasOpen = -1
/** Whether Alt is held and nothing was done with it. */
let altAlone = false
// Before the floating list hears the press and closes.
window.addEventListener('pointerdown', () => {
  wasOpen = menuAt
  altAlone = false
}, true)

const buttons = () => [...bar.querySelectorAll<HTMLElement>('button')]

export function paintMenubar(): void {
  const menus = menusHere()
  bar.hidden = !menus.length
  const key = JSON.stringify(menus.map(id => [id, t(`menu.${id}`)]))
  // An open menu keeps its button.
  if (bar.dataset.drawn === key) return
  bar.dataset.drawn = key
  bar.replaceChildren(...menus.map((id, at) => {
    const button = el('button', 'barmenu', t(`menu.${id}`))
    button.type = 'button'
    button.tabIndex = -1
    button.setAttribute('role', 'menuitem')
    button.setAttribute('aria-haspopup', 'menu')
    button.setAttribute('aria-expanded', String(at === menuAt))
    // The press and not the release: one press shuts a menu and opens the next.
    button.addEventListener('pointerdown', event => {
      if (event.button !== 0) return
      event.preventDefault()
      if (wasOpen !== at) openMenu(at)
    })
    button.addEventListener('mousedown', event => event.preventDefault())
    // Pressed by assistive technology, which has no pointer.
    button.addEventListener('click', ({ detail }) => { if (!detail) openMenu(at) })
    return button
  }))
}

function openMenu(at: number): void {
  const button = buttons()[at]
  if (!button) return
  const { left, bottom } = button.getBoundingClientRect()
  const menu = menusHere()[at]
  openFloating({
    x: left, y: bottom + 2, fixed: true, items: withAdded(menu, menuItems(menu)),
    onClose() {
      button.setAttribute('aria-expanded', 'false')
      if (menuAt === at) menuAt = -1
    },
  })
  menuAt = at
  button.setAttribute('aria-expanded', 'true')
}

window.addEventListener('blur', () => { altAlone = false })
window.addEventListener('keyup', event => {
  const opens = altAlone && event.key === 'Alt'
  altAlone = false
  if (!opens || bar.hidden || document.body.matches('.focusmode')) return
  event.preventDefault()
  openMenu(0)
})

onKey(event => {
  // A key held on after a press tells of itself again and again.
  altAlone = event.key === 'Alt' && !event.ctrlKey && !event.shiftKey && (altAlone || !event.repeat)
  const way = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
  if (menuAt >= 0 && way && !event.defaultPrevented) {
    event.preventDefault()
    const count = buttons().length
    return openMenu((menuAt + way + count) % count)
  }
})

fill('menus', { act: menuAct })

import type { Owed } from '../../common/bridge'
import { failed, type VolumeKind } from '../../common/records'
import { api } from './api'
import { atRest, keepWhile } from './atrest'
import { el } from './elements'
import { run } from './run'
import { showStrip } from './strip'
import { t } from './texts'

let renaming = false
keepWhile(() => renaming)

/**
 * Turns a tile's title into a field that holds `value`. Enter or leaving it keeps the name, Escape drops it; `write`
 * gets a name that is new and not blank, and `owed` says what that comes to, should the window go before the field is left.
 * Nothing is painted here: the main process tells every window of the change.
 */
export function renameInPlace(tile: HTMLElement, value: string, label: string, kind: VolumeKind | null, write: (name: string) => Promise<unknown>, owed: (name: string) => Owed): void {
  const title = tile.querySelector('.pname')
  if (!title || !tile.isConnected) return
  const field = el('input', 'pname-input')
  field.value = value
  field.setAttribute('aria-label', t(label, null, kind))
  renaming = true
  // A draggable tile would carry the field away at the first move of the mouse.
  const { draggable } = tile
  tile.draggable = false
  tile.removeAttribute('role')
  tile.removeAttribute('tabindex')
  title.replaceWith(field)
  field.focus()
  field.select()

  /** The name, '' where there is no new one. */
  const named = () => {
    const name = field.value.trim()
    return name === value ? '' : name
  }
  const end = async (keep: boolean) => {
    if (!field.isConnected || !renaming) return
    renaming = false
    atRest()
    const name = named()
    field.replaceWith(title)
    tile.setAttribute('role', 'button')
    tile.tabIndex = 0
    tile.draggable = draggable
    tile.focus()
    const answering = keep && name ? write(name) : null
    api.window.owe(null)
    const answer = await answering
    if (!failed(answer)) return
    const { code, char = '', message = '' } = answer.error as { code: string; char?: string; message?: string }
    showStrip(`name.${code}`, { char, message })
  }
  const finish = (keep: boolean) => void run('Renaming', end(keep))
  field.addEventListener('keydown', event => {
    event.stopPropagation()
    // An input method takes Enter and Escape for itself while it composes.
    if (event.isComposing) return
    if (event.key === 'Enter' || event.key === 'Escape') { event.preventDefault(); finish(event.key === 'Enter') }
  })
  field.addEventListener('input', () => api.window.owe(named() ? owed(named()) : null))
  field.addEventListener('click', event => event.stopPropagation())
  field.addEventListener('blur', () => finish(true))
}

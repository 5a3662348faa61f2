import { api, el, iconSpan } from '../../page'
import type { ContextPlace } from '../../../common/menus'
import { contextMenu, type Told } from '../../page/addedrows'
import { openFloating, type FloatingItem } from '../../page/floating'
import { reduced } from '../../pour/reduced'
import './card.css'

// The tile in which the author sees a project or a volume: a cover, a name and a line below it. The chooser draws its
// projects with it, the volume view its books and binders.

/** What a tile does. What is left out does not apply to the thing it stands for. */
export interface CardDeeds {
  open?(): void
  rename?(): void
  remove(): void
  /** Opens the tile's menu at a point of the page. */
  menu(x: number, y: number): void
  /** Hears a key before the tile's own keys, and answers whether it took it. */
  key?(event: KeyboardEvent): boolean
}

/** A tile without its content. It is no `button`, since a field for its name has to stand in it. */
export function card(deeds: CardDeeds): HTMLElement {
  const tile = el('div', 'pcard')
  tile.setAttribute('role', 'button')
  tile.setAttribute('aria-haspopup', 'menu')
  tile.tabIndex = 0
  // A press beside the name being typed ends the typing and opens nothing.
  let typing = false
  tile.addEventListener('pointerdown', () => { typing = tile.querySelector('input') !== null })
  // Who clicks twice opens it once.
  tile.addEventListener('click', ({ detail }) => { if (!typing && detail < 2) deeds.open?.() })
  tile.addEventListener('contextmenu', event => {
    event.preventDefault()
    event.stopPropagation()
    // A name being typed keeps its field.
    if (!(event.target instanceof HTMLInputElement)) deeds.menu(event.clientX, event.clientY)
  })
  tile.addEventListener('keydown', event => {
    const deed = event.target === tile && deedOf(event, tile, deeds)
    if (!deed) return
    event.preventDefault()
    if (deed !== true) deed()
  })
  return tile
}

function deedOf(event: KeyboardEvent, tile: HTMLElement, deeds: CardDeeds): (() => void) | boolean | undefined {
  const { key, shiftKey, ctrlKey, altKey, metaKey } = event
  if (key === 'ContextMenu' || (key === 'F10' && shiftKey)) {
    const { left, top } = tile.getBoundingClientRect()
    return () => deeds.menu(left + MENU_IN, top + MENU_IN)
  }
  if (deeds.key?.(event)) return true
  if (ctrlKey || altKey || metaKey) return false
  if (key === 'F2') return deeds.rename
  if (key === 'Delete') return deeds.remove
  return key === 'Enter' || key === ' ' ? deeds.open : false
}

/** How far inside a tile its menu opens from the keyboard. */
const MENU_IN = 12

/** The longer side of what a tile draws: sharp at the largest zoom. A larger cover is drawn from a small copy. */
const COVER_SIDE = 1200

/** From where this window draws each cover, by its address. */
const sources = new Map<string, string | Promise<string>>()

async function findSource(cover: string): Promise<string> {
  const source = await keptCopy(cover) ?? await freshSource(cover)
  sources.set(cover, source)
  return source
}

async function freshSource(cover: string): Promise<string> {
  const found = await api.library.picture(cover).catch(() => null)
  const size = found?.size
  if (!found || !size || Math.max(size.width, size.height) <= COVER_SIDE) return found?.address ?? cover
  const copy = await reduced(found.address, size, COVER_SIDE)
  if (copy !== found.address) void keepCopy(cover, copy).catch(() => {})
  return copy
}

// Small copies are kept from one run to the next: a shelf of photographs takes seconds to be made small.
const COPIES = 'covers'

async function keptCopy(cover: string): Promise<string | null> {
  try {
    const kept = await (await caches.open(COPIES)).match(cover)
    return kept ? URL.createObjectURL(await kept.blob()) : null
  } catch {
    return null
  }
}

async function keepCopy(cover: string, copy: string): Promise<void> {
  const copies = await caches.open(COPIES)
  // The address ends in the picture's time, so this is the copy of the picture before.
  await copies.delete(cover, { ignoreSearch: true })
  await copies.put(cover, await fetch(copy))
}

/** The face of a tile: a picture, or the name where there is none. */
export function face(cover: string | null, name: string, className = 'cover'): HTMLElement {
  const made = el('span', className)
  if (cover) {
    const picture = made.appendChild(el('img'))
    const source = sources.get(cover) ?? findSource(cover)
    if (typeof source === 'string') picture.src = source
    else {
      sources.set(cover, source)
      void source.then(address => { picture.src = address })
    }
    picture.alt = ''
    picture.draggable = false
  } else made.append(el('span', 'cover-blank', name))
  return made
}

/** The face of a tile that makes something, or of one whose thing is not there. */
export function signFace(icon: string, className = 'cover'): HTMLElement {
  const made = el('span', className)
  made.append(iconSpan(icon))
  return made
}

/** Where a menu opens and what of it add-ons are told; they lay nothing where there is no such place. */
export type Opens = readonly [place: ContextPlace, told: Told] | null

/** Opens a menu, of a tile where one is given. */
export function openMenu(x: number, y: number, at: Opens, items: readonly FloatingItem[], tile?: HTMLElement): void {
  tile?.setAttribute('aria-expanded', 'true')
  openFloating({
    x, y, items: at ? contextMenu(...at, items) : items,
    onClose: () => tile?.removeAttribute('aria-expanded'),
  })
}

/*
 * Builds the element of a list or grid from a description whose fields are untyped, so each is
 * tested before use. With sections, every section gets a holder of its own; without them one
 * holder takes all items. A holder first makes its item elements, then gives them menus, dragging
 * and keyboard movement. Ids and elements share one index throughout, which is how a menu or a
 * drop finds its way back to an id.
 */
import { isRow, type Row } from '../../common/row'
import { button, glyph, isElement, isGiven, make } from './elements'
import { inherit, rove } from './focus'
import { behave, hull, HULLS, isInner, type HullKind } from './hull'
import { openMenu } from './menu'
import { askName } from './naming'
import { carry, moved } from './order'

// A list stands down the page and a grid across it; everything else about them is the same.

type Fn = (...args: unknown[]) => unknown
const fn = (value: unknown): Fn | null => typeof value === 'function' ? value as Fn : null
/**
 * A value of the wrong type counts as missing here and in `fn`; neither throws.
 */
const list = (value: unknown): unknown[] => Array.isArray(value) ? value : []
type ViewKind = 'list' | 'grid'

export const view = (kind: ViewKind, lang: () => string) => (given?: unknown): HTMLElement => {
  if (typeof given !== 'object' || given === null) throw new TypeError(`views.${kind}() wants a description`)
  const description = given as Row
  const { sections, items, newSection } = description
  const hold = (items: unknown, section?: unknown) => holder(kind, lang, description, list(items), section)
  const onNewSection = fn(description.onNewSection)
  // An empty array still takes this branch, so a view without sections yet can show the button for
  // the first. In a flat view `section` stays undefined in the callbacks.
  const made = Array.isArray(sections)
    ? make('div', `v${kind}whole`, sections.map(one => sectionOf(isRow(one) ? one : {}, hold)), onNewSection && plus(newSection, onNewSection))
    : hold(items)
  inherit(made)
  return made
}

function holder(kind: ViewKind, lang: () => string, description: Row, items: unknown[], section: unknown): HTMLElement {
  // The kind is also the key under which `itemOf` looks for a builder: without a known `item`,
  // that is `description.row`.
  const hullKind = HULLS.find(one => one === description.item) ?? 'row'
  const ids = items.map(item => isRow(item) ? item.id : undefined)
  const elements = items.map((item, at) => itemOf(kind, hullKind, description, item, ids[at]))
  const made = make('div', `v${kind}`, elements)
  made.dataset.item = hullKind

  const [onMenu, onOrder] = [fn(description.onMenu), fn(description.onOrder)]
  // `onMenu` and `lang` are called at each opening, so entries and language are those of that
  // moment.
  if (onMenu) elements.forEach((item, at) => giveMenu(item, point => openMenu(onMenu(ids[at], section), point, item, lang())))
  if (onOrder && items.length > 1) {
    carry(made, elements, kind === 'grid' && hullKind !== 'row', (from, landed) => {
      const order = moved(ids, from, landed)
      if (order) onOrder(order, section)
    })
  }
  rove(made, elements)
  return made
}

/** An item as a hull of the program's, or as the element that the add-on built in its place. */
function itemOf(kind: ViewKind, hullKind: HullKind, description: Row, item: unknown, id: unknown): HTMLElement {
  const { onPick, current } = description
  // Without the first test, a missing `current` would equal the missing id of an item and mark it.
  const how = { id, onPick, current: isGiven(current) && current === id }
  const build = fn(description[hullKind])
  // `how` is spread last, so an item's own `current: true` yields to the description's choice.
  if (!build) return hull(hullKind)({ ...isRow(item) ? item : {}, ...how })
  const built = build(item)
  if (!isElement(built)) throw new TypeError(`views.${kind}(): ${hullKind}() answered with something that is not a node`)
  behave(built, how)
  built.classList.add(`v${hullKind}`)
  return built
}

/** Opens an item's menu at the pointer, or from the keyboard at its lower corner. */
function giveMenu(item: HTMLElement, open: (point: [number, number]) => void): void {
  if (item.role === 'button') item.ariaHasPopup = 'menu'
  else {
    // Without a tab stop the item could not receive the menu keys. Role and label are only filled
    // in where the builder set none.
    item.tabIndex = 0
    item.role ??= 'group'
    item.ariaLabel ??= (item.querySelector('.vname') ?? item).textContent
  }
  const take = (event: Event, point: [number, number]) => {
    event.preventDefault()
    event.stopPropagation()
    open(point)
  }
  item.addEventListener('contextmenu', event => take(event, [event.clientX, event.clientY]))
  item.addEventListener('keydown', event => {
    if (isInner(event, item) || (event.key !== 'ContextMenu' && !(event.key === 'F10' && event.shiftKey))) return
    // Both are measured from the viewport, like `clientX` and `clientY`: a left of 40 and a bottom
    // of 120 open the menu at [40, 120].
    const { left, bottom } = item.getBoundingClientRect()
    take(event, [left, bottom])
  })
}

function sectionOf({ id, name, items, shut }: Row, hold: (items: unknown, section: unknown) => HTMLElement): HTMLElement {
  const head = button('vsechead', glyph('keyboard_arrow_down'), make('span', 'vsecname', name), make('span', 'vseccount', list(items).length))
  const made = make('div', 'vsection', head, hold(items, id))
  const fold = (shut: boolean) => {
    made.dataset.shut = String(shut)
    head.setAttribute('aria-expanded', String(!shut))
  }
  // Only `true` itself starts shut. The state then lives in `data-shut` as text, hence the
  // comparison with 'true' on a click.
  fold(shut === true)
  head.addEventListener('click', () => fold(made.dataset.shut !== 'true'))
  return made
}

/** The button that turns into a field for the name of a new section. */
function plus(word: unknown, done: Fn): HTMLElement {
  // Checked while the view is built, so a missing word shows at once and not at the first click.
  if (typeof word !== 'string' || !word) {
    throw new TypeError('views.list()/grid(): onNewSection needs `newSection` beside it — the word on the button, in the addon\'s language')
  }
  const made = button('vplus', glyph('add'), make('span', 'vmenulabel', word))
  made.addEventListener('click', () => askName(made, 'vrename vplusfield', { label: word, home: made, done }))
  return made
}

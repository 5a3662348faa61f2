import { api, el, findBox, markHits, needleOf, t } from '../page'
import { groupNode } from './cards'
import { catalog } from './catalogue'
import { button, onLoading } from './controls'
import { dictionaryGone, dictionaryNodes } from './pages/dictionary'
import { fontNodes } from './pages/fonts'
import { languageNodes } from './pages/languages'
import { focusEntry, type ListPage } from './pages/listpage'
import { sourceNodes } from './pages/sources'
import { wavedNodes } from './pages/waved'
import { catTitle, type Category, type Place, type Zone } from './row'
import { foundNodes, sifted } from './search'
import { forgetScreen, refresh, state } from './state'

// The rail with its zones and categories, the pane beside it, and the memory of where the author was.

const find = <E extends HTMLElement = HTMLElement>(selector: string) => document.querySelector<E>(selector)!

/** A list page answers its standing bar, if it wants one, and what stands under it. */
const PLACES: Readonly<Record<Place, () => ListPage>> = {
  dictionary: dictionaryNodes, waved: wavedNodes, languages: languageNodes, fonts: fontNodes, sources: sourceNodes,
}

const zones = (): Zone[] => state.ctx.project ? ['general', 'project'] : ['general']
const chosenCat = () => catalog().find(({ zone, id }) => zone === state.zone && id === state.chosen[zone])
/** Whether this category is the one chosen on screen. */
export const standsOn = (zone: Zone, ...cats: string[]): boolean => state.zone === zone && cats.includes(state.chosen[zone])

export function paintAll(): void {
  paintSide()
  paintPane()
}

// ---- The rail ----

/** The window's own search field, laid once and again after a change of language. */
export function layFind(): void {
  find('.railfind').replaceChildren(findBox('set.find', state.findAll, text => {
    state.findAll = text
    paintAll()
  }))
}

function tab(className: string, text: string, selected: boolean, stop: boolean, choose: () => void): HTMLButtonElement {
  const made = button(className, text)
  made.setAttribute('role', 'tab')
  made.setAttribute('aria-selected', String(selected))
  made.tabIndex = stop ? 0 : -1
  made.addEventListener('click', choose)
  return made
}

function paintSide(): void {
  if (!zones().includes(state.zone)) state.zone = 'general'
  const { zone, chosen } = state
  find('.zones').hidden = zones().length < 2
  find('.zones > .seg').replaceChildren(...zones().map(one => {
    const made = tab('', t(`set.zone.${one}`), one === zone, one === zone, () => chooseZone(one))
    made.dataset.zone = one
    return made
  }))

  const cats = catalog().filter(cat => cat.zone === zone)
  if (!cats.some(({ id }) => id === chosen[zone])) chosen[zone] = cats[0]?.id ?? ''
  const entries = (foot: boolean) => cats.filter(cat => Boolean(cat.foot) === foot).map(cat => {
    const is = cat.id === chosen[zone]
    const made = tab('choice', catTitle(cat), is && !needleOf(state.findAll), is, () => chooseCat(cat.id))
    made.dataset.cat = cat.id
    return made
  })
  find('.catlist').replaceChildren(...entries(false))
  find('.catfoot').replaceChildren(...entries(true))
}

// ---- The pane ----

export function paintPane(): void {
  forgetScreen()
  onLoading(null)
  dictionaryGone()
  const pane = find('.pane')
  const needle = needleOf(state.findAll)
  if (needle) {
    pane.setAttribute('aria-label', t('set.find.label'))
    return lay(null, foundNodes(needle, cat => { state.zone = cat.zone; chooseCat(cat.id) }), needle)
  }
  const cat = chosenCat()
  pane.setAttribute('aria-label', cat ? catTitle(cat) : '')
  if (!cat) return lay(null, [])
  if (cat.find) return laySifted(cat, cat.find)
  const page = cat.place ? PLACES[cat.place]() : null
  lay(page?.bar ?? null, [...cat.groups.map(groupNode), ...page?.nodes ?? []])
}

/** Lays a standing bar, if there is one, over what scrolls, and fills every control with its value. */
function lay(bar: HTMLElement | null, nodes: readonly Node[], needle = ''): void {
  const scroller = el('div', 'scroller')
  scroller.append(...nodes)
  scroller.addEventListener('scroll', rememberSoon)
  // A bar that stands already keeps the caret in its field.
  if (bar?.isConnected) bar.nextElementSibling!.replaceWith(scroller)
  else find('.pane').replaceChildren(...(bar ? [bar] : []), scroller)
  refresh()
  markHits(scroller.querySelectorAll('.card'), needle)
}

/** A category with a search field of its own shows the rows that match. */
function laySifted(cat: Category, stem: string): void {
  const bar = el('div', 'bar')
  const said = el('span', 'count')
  const paint = () => {
    forgetScreen()
    const needle = needleOf(state.catFind[cat.id] ?? '')
    const { groups, count, all } = sifted(cat, needle)
    said.textContent = needle && count ? t(`${stem}.found`, { count, all }) : ''
    lay(bar, groups.length ? groups.map(groupNode) : [el('p', 'countline', t(`${stem}.nohit`))], needle)
  }
  bar.append(findBox(`${stem}.find`, state.catFind[cat.id] ?? '', text => { state.catFind[cat.id] = text; paint() }), said)
  paint()
}

/** Puts the caret into the search field of the page on screen, else into the window's. */
export function focusFind(): void {
  const field = find<HTMLInputElement>('.bar:not([hidden]) .search > input') ?? find<HTMLInputElement>('.railfind input')
  field.focus()
  field.select()
}

// ---- Choosing ----

/** Ends the window's search, paints what was chosen and remembers it. */
function chosen(): void {
  if (state.findAll) {
    state.findAll = ''
    find<HTMLInputElement>('.railfind input').value = ''
  }
  paintAll()
  remember()
}

export function chooseZone(zone: Zone): void {
  state.zone = zone
  chosen()
}

export function chooseCat(id: string): void {
  state.chosen[state.zone] = id
  chosen()
  focusEntry()
}

// ---- Where the author was ----

const SCROLL_QUIET = 250
let quiet: ReturnType<typeof setTimeout> | undefined

function remember(): void {
  const { zone, chosen } = state
  const scroller = find('.scroller')
  // A window that never came up keeps the place of the one before.
  if (!scroller) return
  api.settings.set('settingsPlace', { zone, cat: chosen[zone], scroll: Math.round(scroller.scrollTop) })
    .catch((fault: Error) => console.error('The place was not remembered:', fault?.stack ?? fault))
}

function rememberSoon(): void {
  clearTimeout(quiet)
  quiet = setTimeout(remember, SCROLL_QUIET)
}

/** Writes the place at once, before the page goes. */
export function flush(): void {
  clearTimeout(quiet)
  remember()
}

import { api, capped, el, iconSpan, paintAtRest, run, t, themeName, withTexts } from '../../page'
import { closeFloating } from '../../page/floating'
import { fill, viewBox } from '../rooms'
import { palettes, state } from '../state'
import { goto } from '../views'
import { installedCard, offerCard } from './card'
import { watchAddonDrops } from './drop'
import { held, MOST, readCatalog, readShelf, takeShelf, titleOf, type Offered } from './shelf'
import { afterSwitch, refreshAddons, sayThemeGone } from './switching'
import { pickArchives } from './taking'
import './addons.css'

// The place where the author keeps add-ons: those that are installed, and those on offer.

const TABS = ['installed', 'discover'] as const
type Tab = (typeof TABS)[number]
let tab: Tab = 'installed'

const view = viewBox('addons')
const group = el('div', 'seg')
group.setAttribute('role', 'radiogroup')
const tabs = TABS.map(id => {
  const button = el('button')
  button.type = 'button'
  button.setAttribute('role', 'radio')
  button.addEventListener('click', () => showTab(id))
  return group.appendChild(button)
})
group.addEventListener('keydown', event => {
  const by = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }[event.key]
  if (!by) return
  event.preventDefault()
  const at = (TABS.indexOf(tab) + by + TABS.length) % TABS.length
  showTab(TABS[at])
  tabs[at].focus()
})

const search = el('div', 'search')
const field = el('input')
Object.assign(field, { type: 'search', autocomplete: 'off', spellcheck: false })
field.addEventListener('input', () => draw())
search.append(iconSpan('search'), field)

const file = el('button', 'btn')
file.type = 'button'
const fileSaid = el('span')
file.append(iconSpan('folder_open'), fileSaid)
file.addEventListener('click', () => void run('Add-on', pickArchives()))
const again = el('button', 'iconbtn')
again.type = 'button'
again.append(iconSpan('refresh'))
again.addEventListener('click', () => void run('Add-ons', refreshAddons(true)))

const title = el('h1', 'view-title')
const actions = el('div', 'view-actions')
actions.append(search, file, again)
const head = el('div', 'view-head')
head.append(title, group, actions)
const said = el('p', 'addonsaid')
said.setAttribute('role', 'status')
const grid = el('div', 'addongrid')
const body = el('div', 'view-body')
body.append(said, grid)
view.append(head, body)

function showTab(wanted: Tab): void {
  if (wanted === tab) return
  tab = wanted
  if (tab !== 'discover') field.value = ''
  draw()
}

const collator = new Intl.Collator(undefined, { usage: 'search', sensitivity: 'base' })

/** Whether an offer says these words, whatever the case and the accents. Only what its card shows is searched. */
function matches(offer: Offered, typed: string): boolean {
  const wanted = typed.toLocaleLowerCase()
  const { author, description } = offer.manifest
  return [titleOf(offer), author, description].some(text => {
    const low = text.toLocaleLowerCase()
    for (let at = 0; at + wanted.length <= low.length; at++) if (!collator.compare(low.slice(at, at + wanted.length), wanted)) return true
    return false
  })
}

const byTitle = (a: Offered | { name: string }, b: Offered | { name: string }): number => titleOf(a).localeCompare(titleOf(b))

/** The sentence over the cards, or in their place. */
function sentence(found: number, typed: string): string {
  if (tab === 'installed') return held.unread ? t('addon.unread') : found ? '' : t('addon.none')
  if (found) return ''
  if (held.catalogBroke) return t('addon.catalogBroke')
  return typed ? t('addon.noneFound', { text: capped(typed, MOST.title) }) : t('addon.noCatalog')
}

/** The button that the keyboard was on, while it cannot be pressed because an add-on is coming. */
let lost: HTMLElement | null = null

function draw(): void {
  // Nobody sees it, and the way in paints.
  if (state.view !== 'addons') return
  title.textContent = t('view.addons')
  group.setAttribute('aria-label', t('addon.places'))
  TABS.forEach((id, at) => {
    tabs[at].textContent = t(`addon.${id}`)
    tabs[at].setAttribute('aria-checked', String(id === tab))
    tabs[at].tabIndex = id === tab ? 0 : -1
  })
  search.hidden = tab !== 'discover'
  field.placeholder = t('addon.find')
  field.setAttribute('aria-label', t('addon.find'))
  file.hidden = again.hidden = tab !== 'installed'
  fileSaid.textContent = t('addon.file')
  again.setAttribute('aria-label', t('addon.reload'))
  again.dataset.tip = t('addon.reload')

  const typed = tab === 'discover' ? field.value.trim() : ''
  // A menu over a card that is replaced would act on nothing. It gives the keyboard back, so it closes first.
  closeFloating()
  const { activeElement } = document
  const stood = grid.contains(activeElement) ? activeElement as HTMLElement : activeElement === document.body ? lost : null
  const card = stood?.closest<HTMLElement>('.addoncard')
  const place = card ? Math.max(0, [...grid.children].indexOf(card)) : 0
  grid.replaceChildren(...tab === 'discover'
    ? held.offers.filter(offer => matches(offer, typed)).sort(byTitle).map(offerCard)
    : [...held.shelf.addons].sort(byTitle).map(installedCard))
  said.textContent = sentence(grid.childElementCount, typed)
  said.hidden = !said.textContent
  said.classList.toggle('alone', !grid.childElementCount)
  said.dataset.why = tab === 'installed' && !held.unread ? t('view.addons.why') : ''
  if (!card) {
    lost = null
    return
  }
  // Where the add-on has gone, the keyboard goes on from the one that took its place.
  const same = [...grid.children].find(one => (one as HTMLElement).dataset.addon === card.dataset.addon) ?? grid.children[Math.min(place, grid.childElementCount - 1)]
  const button = same?.querySelector<HTMLButtonElement>(`[data-deed="${stood!.dataset.deed}"]`)
  lost = button?.disabled && held.coming !== null ? stood : null
  if (!lost) (button?.disabled === false ? button : same?.querySelector<HTMLElement>('[data-deed="more"], [data-deed="take"]'))?.focus({ preventScroll: true })
}

/** Every way in begins with what is installed. */
function openAddons(): void {
  tab = 'installed'
  field.value = ''
  goto('addons')
  void run('Add-ons', readShelf().then(readCatalog))
}

fill('addons', {
  paint: () => paintAtRest(draw),
  openAddons,
  async reload() {
    const answer = await readShelf()
    // What is on offer is worded in the language of its reading, too.
    if (held.offers.length) void run('Add-ons', readCatalog())
    return answer
  },
  tookShelf: answer => takeShelf(answer as typeof held.shelf),
  sayThemeGone: palette => void run('Themes', sayThemeGone(palette, themeName(palettes[0]))),
})
api.addon.onChanged(() => void run('Add-ons', refreshAddons(false)))
api.addon.onSwitched(withTexts((name, on) => void run('Add-on', afterSwitch(name, on))))
watchAddonDrops()

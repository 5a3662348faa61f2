import { filterGroups, filtersFresh, filtersSet, type FilterGroup } from '../../../../common/findfilters'
import { api, contextSaid, el, iconSpan, lang, number, t } from '../../../page'
import { ask } from './asking'
import { filters, funnel, funnelCount, panel } from './panel'
import { draw } from './rows'
import { finds } from './state'

// What the search is narrowed by: a chip for each filter, and the funnel that shows them and says how many are set.

const headingOf = ({ group, owner, ids }: FilterGroup) =>
  group === 'addon' ? t('finds.filter.addon', { name: finds.table[ids[0]].title ?? owner! }) : t(`finds.filter.${group}`)

function chip(id: string): HTMLElement {
  const { label, from } = finds.table[id]
  const own = from === 'program'
  const made = el('button', 'findschip', own ? t(String(label)) : contextSaid(label))
  made.type = 'button'
  made.dataset.filter = id
  made.setAttribute('role', 'switch')
  made.setAttribute('aria-checked', String(finds.on.has(id)))
  if (!own) made.append(iconSpan('extension'))
  return made
}

function paintFilters(): void {
  const held = filters.contains(document.activeElement) ? (document.activeElement as HTMLElement).dataset.filter : undefined
  filters.replaceChildren(...filterGroups(finds.table).flatMap(group => {
    const chips = el('div', 'findschips')
    chips.append(...group.ids.map(chip))
    return [el('p', 'findsgroup', headingOf(group)), chips]
  }))
  if (held !== undefined) ([...filters.querySelectorAll<HTMLElement>('[data-filter]')].find(one => one.dataset.filter === held) ?? funnel).focus({ preventScroll: true })
  paintFunnel()
}

function paintFunnel(): void {
  const set = filtersSet(finds.on, finds.table)
  const says = set ? t('finds.filter.set', { count: number(set) }) : t('finds.filter')
  panel.classList.toggle('sieved', set > 0)
  funnelCount.hidden = !set
  funnelCount.textContent = set ? number(set) : ''
  funnel.setAttribute('aria-label', says)
  funnel.dataset.tip = says
}

let painted = ''
/** Draws what the panel says in the language that is spoken now. Heard at every painting of the window. */
export function paintPanel(): void {
  if (painted === lang) return
  painted = lang
  paintFilters()
  draw()
}

/** Puts these filters in force and asks again. */
function narrow(on: Set<string>): void {
  finds.on = on
  paintFilters()
  ask()
}
export const clearFilters = (): void => narrow(filtersFresh(finds.table))

filters.addEventListener('click', ({ target }) => {
  const id = (target as Element).closest<HTMLElement>('[data-filter]')?.dataset.filter
  if (id === undefined) return
  const on = new Set(finds.on)
  if (!on.delete(id)) on.add(id)
  narrow(on)
})

funnel.addEventListener('click', () => {
  filters.hidden = !filters.hidden
  funnel.setAttribute('aria-expanded', String(!filters.hidden))
})

/** Reads which filters there are. One that has gone takes its part in the question with it. */
async function follow(): Promise<void> {
  try {
    finds.table = await api.finds.filters()
  } catch (fault) {
    return console.error('the filters of the search did not come:', fault)
  }
  const kept = new Set([...finds.on].filter(id => Object.hasOwn(finds.table, id)))
  const gone = kept.size < finds.on.size
  finds.on = kept
  // Until the window is painted for the first time there are no words for them.
  if (painted) paintFilters()
  if (gone) ask()
}
api.finds.onFilters(() => void follow())
void follow()

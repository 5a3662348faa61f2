import { el, iconSpan } from '../../../page'
import { ownPanel } from '../../annex'
import './panel.css'

// The panel of the search over the volume: what it is made of. The bar stays, the list below it rolls.

export const field = el('input')
field.type = 'text'
field.spellcheck = false
field.autocomplete = 'off'
field.dataset.tLabel = 'finds.what.label'
field.dataset.tPlaceholder = 'finds.what'
export const tally = el('span', 'findstally')
tally.setAttribute('aria-live', 'polite')
const search = el('div', 'search')
search.append(iconSpan('search'), field)

export const funnel = el('button', 'iconbtn findsfunnel')
funnel.type = 'button'
funnel.setAttribute('aria-expanded', 'false')
export const funnelCount = el('span', 'findsset')
funnelCount.hidden = true
funnel.append(iconSpan('filter_list'), funnelCount)

/** Folds down between bar and list, and pushes the list down. */
export const filters = el('div', 'findsfilters')
filters.setAttribute('role', 'group')
filters.dataset.tLabel = 'finds.filter'
filters.hidden = true

export const list = el('div', 'findslist')
list.setAttribute('role', 'tree')
list.dataset.tLabel = 'finds.list'
/** What is said under the rows; no part of the tree. */
export const foot = el('div', 'findsfoot')
/** What the panel is for, while nothing stands in its field. */
const hint = el('p', 'findshint')
hint.dataset.t = 'panel.finds.about'
const rolls = el('div', 'findsrolls')
rolls.append(hint, list, foot)

const bar = el('div', 'findsbar')
bar.append(search, funnel, tally)
export const panel = el('div', 'finds')
panel.append(bar, filters, rolls)
// Opened, the text in the field can be typed over.
ownPanel('finds', () => {
  field.focus()
  field.select()
}).append(panel)

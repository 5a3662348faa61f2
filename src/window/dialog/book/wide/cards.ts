import { typesetOf, type TypesetKey } from '../../../../common/typeset'
import { el, t } from '../../../page'
import { chooser, ticked } from '../choices'
import { changed } from '../draw'
import { focusIn, setBack } from '../layout'
import { of, rowDeviates, view } from '../state'
import { readout } from './notes'
import { renew } from './renew'
import { newRow, ownRow, standingRow, typesetRow } from './rows'
import { rowWords, sieve, type Find } from './search'

const wordsOf = (id: string) => ({ name: t(`set.group.${id}.head`, null, of), hint: t(`set.group.${id}.hint`, null, of) })

/** A card under its name and its sentence, where it has them. Found by a search, it says first which category it stands in. */
export function cardShell(id: string, rows: readonly HTMLElement[], find: Find | null, aside?: HTMLElement, words = wordsOf(id)): HTMLElement {
  const group = el('section', 'bookgroup')
  const head = el('div', 'bookhead')
  const name = el('h2', '', words.name)
  name.id = `ts-card-${id}`
  group.setAttribute('aria-labelledby', name.id)
  if (find) head.append(el('span', 'cardfrom unfound', t('set.parts.from', { part: find.from })))
  head.append(name)
  if (aside) head.append(aside)
  if (words.name || find) group.append(head)
  if (words.hint) group.append(el('p', 'cardhint', words.hint))
  group.appendChild(el('div', 'card')).append(...rows)
  return group
}

/** The card of a group of the typesetting; null where a search finds nothing in it. */
export function groupCard(id: string, find: Find | null): HTMLElement | null {
  const keys = typesetOf(id, of)
  if (find) {
    // What is found gets marked, so that these rows are of no use later.
    const rows = id === 'form' ? formRows(keys, find) : sieve(id, find, keys, rowWords).map(key => newRow(key).row)
    return rows.length ? cardShell(id, rows, find) : null
  }
  const { group, card, reset } = standingCard(id, keys)
  renew(card, id === 'form' ? formRows(keys, null) : keys.map(typesetRow))
  reset.classList.toggle('unset', !keys.some(rowDeviates))
  if (id === 'page') {
    group.querySelector('.readout')?.remove()
    group.append(readout())
  }
  return group
}

interface Standing { group: HTMLElement; card: HTMLElement; reset: HTMLElement }
const standing = new Map<string, Standing>()

function standingCard(id: string, keys: readonly TypesetKey[]): Standing {
  const held = standing.get(id)
  if (held) return held
  const reset = el('button', 'groupreset', t('set.groupReset'))
  reset.type = 'button'
  reset.id = `ts-reset-${id}`
  reset.setAttribute('aria-labelledby', `ts-card-${id} ${reset.id}`)
  const group = cardShell(id, [], null, reset)
  const card = group.querySelector<HTMLElement>('.card')!
  reset.addEventListener('click', () => {
    focusIn(card)
    group.parentElement!.scrollTop = 0
    setBack(keys)
  })
  standing.set(id, { group, card, reset })
  return standing.get(id)!
}

const LEVELS = ['h1', 'h2', 'h3'] as const
const LEVEL_ROW = /^h[123][A-Z]/

/** Of the three headings one shows its measures, under a list that says which; then lists and quotations. */
function formRows(keys: readonly TypesetKey[], find: Find | null): HTMLElement[] {
  const level = keys.filter(key => key.startsWith(view.headLevel))
  const kept = sieve('form', find, [...level, ...keys.filter(key => !LEVEL_ROW.test(key))], rowWords)
  const rows = kept.map(key => find ? newRow(key).row : typesetRow(key))
  if (!kept.some(key => level.includes(key))) return rows
  return [find ? levelRow() : standingRow('hLevel', [view.headLevel], () => ({ row: levelRow() })), ...rows]
}

function levelRow(): HTMLElement {
  const items = () => LEVELS.map(id => ticked(id, t(`insert.${id}`), id === view.headLevel))
  const list = chooser('ts-hLevel', t(`insert.${view.headLevel}`), items, picked => {
    view.headLevel = LEVELS.find(id => id === picked)!
    changed()
  })
  return ownRow('hLevel', list, { said: t('set.hLevel.hint') })
}

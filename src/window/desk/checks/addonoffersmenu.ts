import { t } from '../../page'
import type { SheetMenu } from '../blocks'
import { desk } from '../state'
import { domPlace, type Position } from '../writing'
import { hideSuggestion, suggestionsAt, useSuggestion } from './addonoffers'
import { lined } from './menu'

/** The menu of what add-ons offer at a position of the drawn text, or null. */
export function offeredMenu(position: Position | null): SheetMenu | null {
  const place = position && desk.view.openDoc && domPlace(...position)
  const found = place ? suggestionsAt(place) : []
  if (!found.length) return null
  const deeds = new Map<string, () => void>()
  // By their places in the menu: two add-ons may offer the same words.
  const row = (id: string, item: { icon?: string; label: string }, deed: () => void) => {
    deeds.set(id, deed)
    return { id, ...item }
  }
  return {
    items: lined(found.map((offer, nth) => [
      ...offer.why ? [{ note: offer.why }] : [],
      row(`:addonUse${nth}`, offer.text ? { label: offer.text } : { icon: 'backspace', label: t('menu.dropSuggestion') }, () => useSuggestion(offer)),
      row(`:addonWave${nth}`, { icon: 'remove', label: t('menu.waveSuggestion') }, () => hideSuggestion(offer)),
    ])),
    onPick: picked => deeds.get(picked)?.(),
  }
}

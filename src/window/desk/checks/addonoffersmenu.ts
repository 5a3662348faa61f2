/*
 * Turns the offers around a place into menu items: the reason if one was given, the new wording,
 * and a way to dismiss it. `useSuggestion` tests the offer again before writing.
 */
import { t } from '../../page'
import type { FloatingItem } from '../../page/floating'
import { desk } from '../state'
import { domPlace, type Position } from '../writing'
import { hideSuggestion, suggestionsAt, useSuggestion } from './addonoffers'
import { lined } from './menu'

/** The menu of what add-ons offer at a position of the drawn text, or null. */
export function offeredMenu(position: Position | null): FloatingItem[] | null {
  const place = position && desk.view.openDoc && domPlace(...position)
  const found = place ? suggestionsAt(place) : []
  if (!found.length) return null
  // An empty `text` takes the passage out, so that item shows an icon and a fixed label.
  return lined(found.map(offer => [
    ...offer.why ? [{ note: offer.why }] : [],
    { ...offer.text ? { label: offer.text } : { icon: 'backspace', label: t('menu.dropSuggestion') }, act: () => useSuggestion(offer) },
    { icon: 'remove', label: t('menu.waveSuggestion'), act: () => hideSuggestion(offer) },
  ]))
}

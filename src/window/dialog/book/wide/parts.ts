import { typesetGroups, typesetOf, type GroupId, type SheetView } from '../../../../common/typeset'
import { BOOK_CATEGORIES } from '../../../../common/volume'
import { t } from '../../../page'
import { editing, of, question, rowDeviates, typesetHeld } from '../state'
import { addedCards, addedDeviates, isAdded, type Added } from './added'
import { groupCard } from './cards'
import { checkCard, outsideCard, typingCard } from './own'
import type { Find } from './search'

// The categories in the rail, and the cards of each.

type Card = (find: Find | null) => HTMLElement | null

export interface Part {
  id: string
  /** The groups of the typesetting that it holds and the volume has now. */
  groups: readonly GroupId[]
  cards: readonly Card[]
  /** The category of an add-on, with rows of its own. */
  added?: Added
}

const GROUPS: Record<string, readonly GroupId[]> = {
  page: ['page', 'folio', 'run'],
  chapter: ['head', 'title', 'count', 'drop'],
  text: ['face', 'para', 'form', 'table', 'foot', 'cite', 'outline', 'line', 'rule'],
  sources: ['sources'],
}

const OWN: Record<string, { cards: readonly Card[]; when?: () => boolean }> = {
  // Its pictures lie in the volume's folder, which a new one has not got yet.
  outside: { cards: [outsideCard], when: () => editing },
  typing: { cards: [typingCard, checkCard] },
}

/** The categories that stand now, in the order of the rail. One that nobody here knows is left out. */
export function partsNow(): Part[] {
  const now = typesetHeld()
  const standing = new Set(typesetGroups(of).filter(({ needs }) => !needs || needs(now)).map(({ id }) => id))
  return (question.categories ?? BOOK_CATEGORIES.map(id => ({ id }))).flatMap((category): Part[] => {
    const { id } = category
    if (isAdded(category)) return [{ id, groups: [], cards: addedCards(category), added: category }]
    const groups = (GROUPS[id] ?? []).filter(group => standing.has(group))
    if (groups.length) return [{ id, groups, cards: groups.map(group => (find: Find | null) => groupCard(group, find)) }]
    const own = OWN[id]
    return own && (own.when?.() ?? true) ? [{ id, groups, cards: own.cards }] : []
  })
}

export const partName = ({ id, added }: Part): string => added?.title ?? t(`set.part.${id}`, null, of)

/** Whether any row of the category deviates, also one that no card shows at the moment. */
export const partDeviates = ({ groups, added }: Part): boolean => added ? addedDeviates(added) : groups.some(group => typesetOf(group, of).some(rowDeviates))

/** The page that all groups of the category are about, if it is one. */
export function partView({ groups }: Part): SheetView | null {
  const views = new Set(groups.map(group => typesetGroups(of).find(({ id }) => id === group)!.view ?? null))
  return views.size === 1 ? [...views][0] : null
}

import { blockText, isPlace, type Block, type Place } from '../../../common/editor'
import { desk } from '../state'
import { eachPane } from '../views'
import { isWords } from '../addonwriting/plan'
import { isShown } from './switches'
import { correct } from './correcting'
import { drawFindings, drawnPieces, wipe, type Stretch } from './drawing'

// Other wordings that add-ons offer for a passage. An offer holds for its paragraph as that read when it was made: the moment
// it reads otherwise, the offer is gone.

export interface Offer extends Stretch {
  addon: string
  chapter: string
  block: number
  /** The paragraph itself, which goes on being it when others come or go above, and its text. */
  paragraph: Block
  body: string
  /** What is to stand there; '' takes the passage out. */
  text: string
  why: string | null
}

/** The most that are held; the oldest go first. */
const MOST_OFFERS = 200
let offers: readonly Offer[] = []

type Taken = { taken: true } | { taken: false; why: 'chapter' | 'place' | 'element' }

/** Holds what an add-on offers, in the place of what it offered there before. */
export function takeSuggestion({ addon, chapter, from, to, text, why }: Record<string, unknown>): Taken {
  const { openDoc: doc, shownDocId } = desk.view
  if (!doc || shownDocId === null || chapter !== shownDocId) return { taken: false, why: 'chapter' }
  if (!isPlace(from) || !isPlace(to) || from[0] !== to[0]) return { taken: false, why: 'place' }
  const [block, at] = from
  const length = to[1] - at
  const paragraph = doc.blocks[block] as Block | undefined
  if (!paragraph) return { taken: false, why: 'place' }
  if (!isWords(paragraph, at, at + length)) return { taken: false, why: holdsElement(paragraph, at, to[1]) ? 'element' : 'place' }
  const same = (other: Offer) => other.addon === addon && other.block === block && other.at === at && other.length === length
  const offer = { addon: String(addon), chapter: shownDocId, block, at, length, paragraph, body: blockText(paragraph), text: String(text), why: why ? String(why) : null }
  // A paragraph more above has moved the others, and each is told so only as it is looked at.
  offers = [...offers.filter(other => holds(other) && !same(other)), offer].slice(-MOST_OFFERS)
  drawSuggestions()
  return { taken: true }
}

/** Whether a stretch that is no words is in the text all the same: its ends alone would do, or the paragraph is an element itself. */
const holdsElement = (paragraph: Block, from: number, to: number): boolean =>
  !isWords(paragraph, 0, 0) || from <= to && isWords(paragraph, from, from) && isWords(paragraph, to, to)

/** Whether an offer's paragraph still reads as it did, wherever it stands by now. */
function holds(offer: Offer): boolean {
  const blocks = offer.chapter === desk.view.shownDocId && desk.view.openDoc?.blocks
  if (!blocks) return false
  const moved = blocks[offer.block] === offer.paragraph ? offer.block : blocks.indexOf(offer.paragraph)
  // An undo puts a copy where it was.
  if (moved >= 0) offer.block = moved
  offer.paragraph = blocks[offer.block]
  return Boolean(offer.paragraph) && blockText(offer.paragraph) === offer.body
}

/** Lets go of the offers that no longer hold, and draws the others. */
export function drawSuggestions(): void {
  wipeSuggestions()
  offers = offers.filter(holds)
  if (offers.length && isShown()) drawFindings(desk.half.offers, drawnPieces(), block => offers.filter(offer => offer.block === block))
}

export const wipeSuggestions = (): void => wipe(desk.half.offers)

function keepOnly(kept: (offer: Offer) => boolean): void {
  offers = offers.filter(kept)
  drawSuggestions()
}
/** Their chapter may stand in the other half by now. */
export function dropSuggestions(): void {
  offers = []
  eachPane(wipeSuggestions)
}
export const dropSuggestionsOf = (addon: string): void => keepOnly(offer => offer.addon !== addon)
export const hideSuggestion = (hidden: Offer): void => keepOnly(offer => offer !== hidden)

/** The offers for the words around a place, in the order in which they came. */
export const suggestionsAt = ([block, offset]: Place): Offer[] =>
  offers.filter(offer => holds(offer) && offer.block === block && offer.at <= offset && offset <= offer.at + offer.length)

/** Writes an offer by the author's own hand, if its paragraph still reads as it did. */
export function useSuggestion(offer: Offer): void {
  const { at, length, body, text } = offer
  if (holds(offer)) correct(offer.block, [{ at, was: body.slice(at, at + length), now: text }])
  drawSuggestions()
}

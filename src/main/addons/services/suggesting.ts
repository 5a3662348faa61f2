import { ANCHOR, isPlace } from '../../../common/editor'
import { isRow } from '../../../common/row'
import { serves } from '../host'
import { harmless } from '../packages'
import { askedInBook } from './place'

// An add-on proposes a change of the open chapter. The working window marks the passage, and nothing is written until the
// author picks the offer.

/** The most characters of what is to stand there, and of the reason. */
const MOST_SUGGEST = 2000

serves('suggest', async (addon, suggestion: unknown) => {
  const wants = (what: string) => new TypeError(`addon:suggest wants ${what}`)
  if (!isRow(suggestion)) throw wants('a place: { chapter, from, to, text, why? }')
  const { chapter, from, to, text, why } = suggestion
  if (typeof chapter !== 'string' || !chapter) throw wants('the id of a chapter as a string')
  if (!isPlace(from) || !isPlace(to)) throw wants('`from` and `to` as [block, offset], both whole and not negative')
  // The anchor of an element names none where it is only typed.
  if (text !== '' && (!harmless(text, MOST_SUGGEST) || text.includes(ANCHOR))) throw wants(`text of at most ${MOST_SUGGEST} harmless characters`)
  if (why !== undefined && !harmless(why, MOST_SUGGEST)) throw wants(`a reason of at most ${MOST_SUGGEST} harmless characters, or none`)

  const answer = await askedInBook('suggest', 'suggest', { addon, chapter, from, to, text, why: why ?? null })
  if (answer.taken === true) return
  const refusal = { chapter: 'that chapter is not the one open', element: 'that place holds an element or the edge of a cell, and a suggestion is of words' }[String(answer.why)]
  throw new Error(`addon:suggest was refused: ${refusal ?? 'that place is not in the open chapter'}`)
})

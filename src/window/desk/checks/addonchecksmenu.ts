/*
 * Turns the add-on findings around a place in the text into menu items: the message, then a
 * correction where one is proposed, then a way to wave the finding away where its rule and wording
 * allow it.
 */
import { blockText, waveable } from '../../../common/editor'
import { t } from '../../page'
import type { FloatingItem } from '../../page/floating'
import { desk } from '../state'
import { domPlace, type Position } from '../writing'
import { added, type AddedFinding } from './addonchecks'
import { correct } from './correcting'
import { lined } from './menu'
import { waveAway, wordingOf } from './waved'

/** The menu of what add-ons found at a position of the drawn text, or null. Several may have marked the same passage. */
export function addedMenu(position: Position | null): FloatingItem[] | null {
  const place = position && desk.view.openDoc && domPlace(...position)
  if (!place) return null
  const [index, offset] = place
  // Both ends count: a finding at 4 with length 3 is met from offset 4 through 7.
  const found = added.of(index).filter(({ at, length }) => at <= offset && offset <= at + length)
  if (!found.length) return null
  const text = blockText(desk.view.openDoc!.blocks[index])
  return lined(found.flatMap((finding): FloatingItem[][] => {
    const { message, take, rule } = finding
    const wording = wordingOf(text, finding)
    // Only an undefined `take` means no correction; an empty one deletes the passage and needs a
    // label of its own.
    return [
      [{ note: message }],
      take === undefined ? [] : [{ ...take ? { label: take } : { icon: 'backspace', label: t('menu.dropSuggestion') }, act: () => replace(index, text, finding) }],
      waveable(rule, wording) ? [{ icon: 'remove', label: t('menu.waveFinding'), act: () => waveAway(finding, wording) }] : [],
    ]
  }))
}

/** What was found was found in this very text. */
function replace(index: number, text: string, { at, length, take }: AddedFinding): void {
  const block = desk.view.openDoc?.blocks[index]
  // `correct` compares just the marked stretch, so the whole paragraph is compared here: any edit
  // elsewhere in it cancels the replacement too.
  if (block && blockText(block) === text) correct(index, [{ at, was: text.slice(at, at + length), now: take! }])
}

import { blockText, waveable } from '../../../common/editor'
import { t } from '../../page'
import type { FloatingItem } from '../../page/floating'
import type { SheetMenu } from '../blocks'
import { desk } from '../state'
import { domPlace, type Position } from '../writing'
import { addedFindingsIn, type AddedFinding } from './addonchecks'
import { correct } from './correcting'
import { lined } from './menu'
import { waveAway, wordingOf } from './waved'

/** The menu of what add-ons found at a position of the drawn text, or null. Several may have marked the same passage. */
export function addedMenu(position: Position | null): SheetMenu | null {
  const place = position && desk.view.openDoc && domPlace(...position)
  if (!place) return null
  const [index, offset] = place
  const found = addedFindingsIn(index).filter(({ at, length }) => at <= offset && offset <= at + length)
  if (!found.length) return null
  const text = blockText(desk.view.openDoc!.blocks[index])
  const deeds = new Map<string, () => unknown>()
  const row = (id: string, item: { icon?: string; label: string }, deed: () => unknown): FloatingItem[] => {
    deeds.set(id, deed)
    return [{ id, ...item }]
  }
  const groups = found.flatMap((finding, nth): FloatingItem[][] => {
    const { message, take, rule } = finding
    const wording = wordingOf(text, finding)
    return [
      [{ note: message }],
      take === undefined ? [] : row(`:checkTake${nth}`, take ? { label: take } : { icon: 'backspace', label: t('menu.dropSuggestion') }, () => replace(index, text, finding)),
      waveable(rule, wording) ? row(`:checkWave${nth}`, { icon: 'remove', label: t('menu.waveFinding') }, () => waveAway(finding, wording)) : [],
    ]
  })
  return { items: lined(groups), onPick: picked => deeds.get(picked)?.() }
}

/** What was found was found in this very text. */
function replace(index: number, text: string, { at, length, take }: AddedFinding): void {
  const block = desk.view.openDoc?.blocks[index]
  if (block && blockText(block) === text) correct(index, [{ at, was: text.slice(at, at + length), now: take! }])
}

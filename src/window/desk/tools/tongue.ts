import { setMark } from '../../../common/editor'
import { langsOf } from '../../../common/volume'
import { t } from '../../page'
import { openFloating, type FloatingItem } from '../../page/floating'
import { state } from '../../working'
import { applyMarks, byCaret } from '../writing'
import { arm } from './commands'
import { isCaret, marksNow, toolRange } from './range'
import { reading } from './reading'

// The language of a passage, which spelling, grammar and the breaking of words follow. It is a mark like bold.

/** In front of each row's id: the rows also stand in menus whose other ids are words. */
const PICK = ':tongue:'

export function tongueTo(language: string | null): void {
  const range = toolRange()
  if (!range) return
  const now = marksNow(range).l
  if (now !== null && (now ?? null) === language) return
  if (isCaret(range)) arm({ l: language }, range[0])
  else applyMarks(...range, doc => setMark(doc, ...range, 'l', language))
}

/** The rows that choose a passage's language; `tookTongue` hears the one picked. */
export function tongueItems(): FloatingItem[] {
  const { l } = reading.marks
  return [
    { id: PICK, label: t('tongue.volume', null, state.book?.kind), icon: l === undefined ? 'check' : undefined },
    { separator: true },
    ...langsOf(state.book).map(tag => ({ id: PICK + tag, label: t(`set.language.${tag}`), icon: tag === l ? 'check' : undefined })),
  ]
}
export const isTongue = (picked: string): boolean => picked.startsWith(PICK)
export const tookTongue = (picked: string): void => tongueTo(picked.slice(PICK.length) || null)

/** Opens the list of languages for the passage at the caret. */
export const askTongue = (): void => openFloating({ ...byCaret(), fixed: true, items: tongueItems(), onPick: tookTongue })

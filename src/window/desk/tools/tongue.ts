import { setMark } from '../../../common/editor'
import { langsOf } from '../../../common/volume'
import { t } from '../../page'
import { openFloating, type FloatingItem } from '../../page/floating'
import { state } from '../../working'
import { desk } from '../state'
import { applyMarks, byCaret } from '../writing'
import { arm } from './commands'
import { isCaret, marksNow, toolRange } from './range'
import { reading } from './reading'

// The language of a passage, which spelling, grammar and the breaking of words follow. It is a mark like bold.

function tongueTo(language: string | null): void {
  const range = toolRange()
  if (!range) return
  const now = marksNow(range).l
  if (now !== null && (now ?? null) === language) return
  if (isCaret(range)) arm({ l: language }, range[0])
  else applyMarks(...range, doc => setMark(doc, ...range, 'l', language))
}

/** The rows that choose a passage's language. */
export function tongueRows(): FloatingItem[] {
  const { l } = reading.marks
  return [
    { label: t('tongue.volume', null, state.book?.kind), icon: l === undefined ? 'check' : undefined, act: () => tongueTo(null) },
    { separator: true },
    ...langsOf(state.book).map(tag => ({ id: tag, label: t(`set.language.${tag}`), icon: tag === l ? 'check' : undefined, act: () => tongueTo(tag) })),
  ]
}

/** Opens the list of languages for the passage at the caret. */
export const askTongue = (): void => openFloating({ ...byCaret(), fixed: true, within: desk.half.desk, items: tongueRows() })

import { spotSeen } from '../../common/addonedits'
import { compare } from '../../common/editor'
import { clipText } from './clipboard'
import { desk } from './state'
import { selectionRange } from './writing'

// How add-ons name a stretch of the text: by its places, and by the paragraphs it lies in as they read then. What an add-on saw
// is what it may write against.

/** What is selected in the chapter in force; null where no place of its text can be named. */
export function selection() {
  const { openDoc, shownDocId } = desk.view
  const range = selectionRange()
  if (!openDoc || !shownDocId || !range) return null
  const [from, to] = range
  // A caret in a picture's line stands in no text, though a copy of that line would give the picture's credit.
  return { chapter: shownDocId, from, to, text: compare(from, to) === 0 ? '' : clipText(from, to), seen: spotSeen(openDoc, from, to) }
}

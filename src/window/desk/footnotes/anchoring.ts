import { blockText, CELL, type Place } from '../../../common/editor'
import { desk } from '../state'
import { applyEdit, besideClosed, oneStep } from '../writing'

/** A blank that no word follows. */
const SPARE = new RegExp(`^ (?=\\s|${CELL}|$)`)

/**
 * Lays the anchor of a footnote or citation into the text, as one step, and answers its id. Where `listed`, the author came by the
 * list of inserts, which opens behind a blank alone: that goes again unless it parts two words.
 */
export function layAnchor(at: Place, listed: boolean, add: (at: Place) => { id: string; place: Place }, caret: Place): string {
  const behind = listed && SPARE.test(blockText(desk.view.openDoc!.blocks[at[0]]).slice(at[1])) ? 1 : 0
  let id = ''
  oneStep(() => applyEdit(at, [at[0], at[1] + behind], besideClosed(here => {
    const laid = add(here)
    id = laid.id
    return laid.place
  })), caret)
  return id
}

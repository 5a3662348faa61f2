import { citeCf as cfOf, type CiteStyle } from '../../../common/cite'
import { citeAdd, citeSet, clamp, footOf, SPOT_MOST, type Cite, type Doc, type Place } from '../../../common/editor'
import { TYPESET } from '../../../common/typeset'
import { run, t } from '../../page'
import { markDirty } from '../chapters'
import { pourFigures, typesetHeld } from '../sheets'
import { desk } from '../state'
import { applyEdit, oneStep } from '../writing'
import { layAnchor } from './anchoring'
import { askAtCaret } from './citationsfield'

// Citations in the text. A citation names its source and the page; what it says is made anew from the source, in the style of the
// volume, whenever it is drawn.

export const citeStyleNow = () => (typesetHeld?.citeStyle ?? TYPESET.citeStyle.def) as CiteStyle
export const citeCf = (): string => cfOf(citeStyleNow())

const citeOf = (id: string): Cite | undefined => desk.view.openDoc ? footOf(desk.view.openDoc, id)?.cite : undefined

/** Lays a citation at a place, and asks for the page. */
export function layCitation(place: Place, source: string, listed = false): void {
  const doc = desk.view.openDoc
  if (doc) askSpot(layAnchor(clamp(doc, place), listed, here => citeAdd(doc, here, source), place))
}

/** Has a citation say something else, as one step. */
function changeCite(change: (doc: Doc) => boolean): void {
  const doc = desk.view.openDoc!
  oneStep(() => change(doc))
  pourFigures()
  markDirty()
}

export function swapCite(id: string, source: string): void {
  const cite = citeOf(id)
  if (cite && cite.source !== source) changeCite(doc => citeSet(doc, id, source, cite.page))
}

export function paraphraseCite(id: string): void {
  const cite = citeOf(id)
  if (cite) changeCite(doc => citeSet(doc, id, null, cite.page, !cite.paraphrase))
}

/** Asks for the page. Without one a citation means the whole work. */
export function askSpot(id: string): void {
  void run('Asking for a page', (async () => {
    const cite = citeOf(id)
    if (!cite) return
    const label = t('cite.spot.field')
    const said = await askAtCaret({ value: cite.page ?? '', label, placeholder: label, most: SPOT_MOST })
    // A page copied out of a table may bring a tab along.
    const page = said?.replace(/\p{Cc}+/gu, ' ').slice(0, SPOT_MOST)
    // Meanwhile another chapter may be in force.
    if (page && citeOf(id) && page !== citeOf(id)!.page) changeCite(doc => citeSet(doc, id, null, page))
  })())
}

/** Takes a citation's anchor out. Its entry stays, as with an anchor deleted by key. */
export function citeOff(id: string, at: Place): void {
  if (citeOf(id)) oneStep(() => applyEdit(at, [at[0], at[1] + 1], here => here), at)
}

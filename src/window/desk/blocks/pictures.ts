import { clamp, type Doc, type Place } from '../../../common/editor'
import { failed, type Failure } from '../../../common/records'
import { api, showStrip, t } from '../../page'
import { fillSlots, imageHomeOf, loadPictures } from '../../pour'
import { state } from '../../working'
import { atHome } from '../sheets'
import { desk } from '../state'
import { everyView, viewAnywhere } from '../views'
import {
  applyEdit, behindElement, besideClosed, cursorPlace, domPlace, following, keepSelection, layBetween, oneStep, openBlank, remeasure, selectionRange,
  setCaretAway, setRange, shifted, type Change,
} from '../writing'
import { behindLink } from './links/spans'

// Pictures on their way into a chapter. A file first enters the volume, under the name of its content, and only then does
// the chapter name it. The file stays whatever becomes of the paragraph, so every undo finds it.

/** Says why a picture stayed out of the volume. */
export const tellImage = ({ error }: Failure): void => showStrip(error.code === 'noImage' ? 'strip.imageKind' : 'strip.imageBroke')

/**
 * For what must wait before it changes the chapter in force: answers what then does it there, wherever the author has gone
 * since. Where the chapter has left the paper nothing is done, and the author is told.
 */
export function backHere(): (work: (doc: Doc) => void) => void {
  const { shownDocId, dir } = desk.view
  return work => {
    const home = viewAnywhere(shownDocId)
    const doc = home?.shownDocId === shownDocId && home?.dir === dir ? home.openDoc : null
    if (home && doc) atHome(home, () => work(doc))
    else showStrip('strip.imageLate')
  }
}

/** Paths; null is the picture on the system's clipboard. */
type Sources = readonly (string | null)[]

/**
 * Copies pictures into the volume and lays them under each other at a place of the chapter in force, all as one step or
 * none. An author who goes on meanwhile, also while they are asked for the pictures, keeps the caret.
 */
export async function layImages(place: Place, asked: Sources | Promise<Sources>): Promise<void> {
  const dir = state.book?.dir
  const { openDoc } = desk.view
  if (!dir || !openDoc) return
  const lay = backHere()
  const placeIn = following(clamp(openDoc, place))
  const selected = String(selectionRange())
  // Only the picked picture gives way. One that the caret is beside, or a scene rule, keeps its paragraph.
  const swaps = desk.view.pickedAt === place[0]
  const behind = cursorPlace()?.[0] === place[0] && behindElement()
  const sources = await asked
  if (!sources.length) return
  const names: string[] = []
  for (const source of sources) {
    const answer = source === null ? await api.books.clipImage(dir) : await api.books.image(dir, source)
    if (failed(answer)) return tellImage(answer)
    names.push(answer.name)
  }
  // A sheet is measured with its pictures on it.
  await loadPictures([{ blocks: names.map(image => ({ image, runs: [] })), textures: [] }], imageHomeOf(dir))
  lay(doc => {
    const at = behindLink(placeIn(doc))
    const range = selectionRange()
    const wentOn = String(range) !== selected
    let end = at
    setCaretAway(wentOn)
    try {
      oneStep(() => {
        for (const name of names) {
          const change: Change = here => imageAt(here, name)
          end = applyEdit(end, end, swaps ? change : besideClosed(change, behind))
        }
      }, at)
    } finally {
      setCaretAway(false)
    }
    if (wentOn && range) setRange(shifted(range[0], at, end), shifted(range[1], at, end))
  })
}

/**
 * Makes a picture at a place, as a change of an edit: in a paragraph without text itself, else in one of its own between
 * what stood before the place and behind it. Answers the head of the paragraph below. A table's cells stay whole.
 */
export function imageAt(at: Place, name: string): Place {
  const isTable = desk.view.openDoc!.blocks[at[0]].form === 'table'
  return layBetween(isTable ? openBlank(at[0], true) : at, { image: name })
}

/** Asks the author for a picture and lays it at a place. */
export const askImage = (place: Place): Promise<void> =>
  layImages(place, api.pickImage(t('insert.image.filter')).then(path => path ? [path] : []))

/** The place of the chapter in force under a point of the window. */
export function pointPlace(x: number, y: number): Place | null {
  const found = document.caretPositionFromPoint(x, y)
  return found && domPlace(found.offsetNode, found.offset)
}

fillSlots({
  pictureSource: async name => state.book && api.books.picture(state.book.dir, name),
  pictureCame(line) {
    const home = everyView().find(({ stack }) => stack.contains(line))
    const place: Place = [Number(line.dataset.block), 0]
    if (home?.pages.length) atHome(home, () => keepSelection(() => remeasure(place, place)))
  },
})

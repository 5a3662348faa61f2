import { setImmediate, setTimeout } from 'node:timers/promises'
import { elementOf, elementsAt, isPlace, type Place } from '../../../common/editor'
import { elementRead } from '../../../common/elements'
import { failed } from '../../../common/records'
import { isRow } from '../../../common/row'
import { chapterIds } from '../../../common/tree'
import { chaptersRead } from '../../finds'
import { readChapter } from '../../library'
import type { Page } from '../../shell/contract'
import { veiled } from '../../windows/dialogs'
import { workingWindow } from '../../windows/pair'
import { follow, heard, listened, serves } from '../host'
import { elementShape } from '../points/elements'
import { tellChange } from './changes'
import { treeOf } from './listing'
import { askedInBook } from './place'

// What add-ons read of the open volume's text, and where the author stands in it.

serves('chapter', async (_addon, id: unknown) => {
  if (typeof id !== 'string') throw new TypeError('addon:chapter wants the id of a chapter as a string')
  const refused = (why: string) => new Error(`addon:chapter cannot be answered: ${why}`)
  const { book } = await askedInBook('chapter')
  // The reader takes a chapter that was never written in for an empty one, and so one that does not exist.
  if (!chapterIds(treeOf(book, 'addon:chapter').tree).includes(id)) throw refused('this book has no chapter of that id')
  const read = readChapter(book, id)
  if (failed(read)) throw refused(read.error.code === 'unreadable' ? 'the file of that chapter is there and could not be read' : 'that chapter could not be read')
  const { doc, words } = read
  tellChange(book, id, read)
  return { id, doc, words }
})

/** A stretch of the text as add-ons name it: `text` as a copy would give it, `seen` the paragraphs it lies in. */
type Selected = { chapter: string; from: Place; to: Place; text: string; seen: string }

async function selectionNow(): Promise<Selected | null> {
  const { selection } = await askedInBook('selection', 'selection')
  if (selection === null || selection === undefined) return null
  const { chapter, from, to, text, seen } = isRow(selection) ? selection : {}
  if (typeof chapter !== 'string' || typeof text !== 'string' || typeof seen !== 'string' || !isPlace(from) || !isPlace(to)) {
    throw new Error('addon:selection cannot be answered: the window did not answer with a place')
  }
  return { chapter, from, to, text, seen }
}
serves('selection', selectionNow)

/** The window works a selection out between the author's keys. A long one is asked for again only so many characters per ms later. */
const PER_MS = 1000
const LONG = 20_000

/** The selection as it was last told, and whether one is being asked for or has moved again since. */
let told: string | null = null
let asking = false
let moved = false

/** Tells the add-ons that listen what is selected, where it is another thing than the last. Never fails. */
async function tellSelection(): Promise<void> {
  moved = true
  if (asking) return
  asking = true
  while (moved) {
    moved = false
    if (!listened('selection')) {
      told = null
      break
    }
    const spot = await selectionNow().catch(() => undefined)
    const said = JSON.stringify(spot)
    if (spot === undefined || said === told) continue
    told = said
    heard('selection', spot)
    if (said.length > LONG) await setTimeout(said.length / PER_MS)
  }
  asking = false
}

/** The working window says that the selection has moved, and not where to. */
export function selectionMoved(from: Page): void {
  if (workingWindow()?.page === from) void tellSelection()
}

// In another volume the same words are another place.
follow({
  entered() {
    told = null
    void tellSelection()
  },
})

serves('reveal', async (_addon, spot: unknown) => {
  const wants = (what: string) => new TypeError(`addon:reveal wants ${what}`)
  if (!isRow(spot)) throw wants('a place: { chapter, from, to }')
  const { chapter, from, to } = spot
  if (typeof chapter !== 'string' || !chapter) throw wants('the id of a chapter as a string')
  if (!isPlace(from) || !isPlace(to)) throw wants('`from` and `to` as [block, offset], both whole and not negative')
  const { went, why } = await askedInBook('reveal', 'reveal', { chapter, from, to })
  if (went !== true) throw new Error(`addon:reveal was refused: ${why === 'chapter' ? 'the open book has no chapter of that id' : 'that place is not in that chapter'}`)
  // The author goes on there, and not where they pressed to get there.
  const window = workingWindow()
  if (window && !veiled(window)) window.page.giveKeys()
})

/** So long the chapters are searched in one go, in ms. */
const SLICE = 8

serves('elementsList', async (addon, name: unknown) => {
  const { data: form } = await elementShape(addon, name)
  const { book } = await askedInBook('elementsList')
  const kind = `${addon}/${name}`
  const found: object[] = []
  let since = performance.now()
  for (const { id: chapter, doc } of chaptersRead(book, chapterIds(treeOf(book, 'addon:elementsList').tree))) {
    for (const { id, at } of elementsAt(doc, kind)) {
      const { data, alt = '' } = elementOf(doc, id) ?? {}
      found.push({ chapter, id, kind, at, data: elementRead(form, data), alt })
    }
    if (performance.now() - since < SLICE) continue
    await setImmediate()
    since = performance.now()
  }
  return found
})

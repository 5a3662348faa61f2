import { blockLength, clamp, type Block, type Doc, type Place } from '../../../common/editor'
import { desk } from '../state'

// Places that something waits with: for a file to be copied, for the author to answer a question. Each goes with its paragraph
// while the author writes on, and with its words where somebody else writes in the chapter.

interface Followed { block: Block; place: Place; atEnd: boolean }

const followed = new WeakMap<Doc, Set<Followed>>()

function anchored({ blocks }: Doc, place: Place): Followed {
  const block = blocks[place[0]]
  return { block, place, atEnd: place[1] >= blockLength(block) }
}

function placeNow(doc: Doc, { block, place, atEnd }: Followed): Place {
  const index = doc.blocks.indexOf(block)
  return clamp(doc, index < 0 ? place : [index, atEnd ? Infinity : place[1]])
}

/** Follows a place of the chapter in force. What it answers tells once where it stands then; at a paragraph's end it stays there. */
export function following(place: Place): (doc: Doc) => Place {
  const home = desk.view.openDoc!
  const one = anchored(home, clamp(home, place))
  const held = followed.get(home) ?? new Set()
  followed.set(home, held.add(one))
  return doc => {
    held.delete(one)
    return placeNow(doc, one)
  }
}

/** Before somebody else writes in a chapter: answers what has the places on their words again, told where each has moved. */
export function keepFollowed(doc: Doc): (moved: (place: Place) => Place) => void {
  const held = [...followed.get(doc) ?? []].map(one => [one, placeNow(doc, one)] as const)
  return moved => { for (const [one, place] of held) Object.assign(one, anchored(doc, moved(place))) }
}

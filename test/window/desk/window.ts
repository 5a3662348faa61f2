import './fixture'
import '../../../src/window/working/main'
import { insert } from '../../../src/common/editor'
import * as documents from '../../../src/window/desk/documents'
import * as halves from '../../../src/window/desk/halves'
import * as chapters from '../../../src/window/desk/chapters'
import { tree } from '../../../src/window/desk/order'
import { rooms } from '../../../src/window/desk/rooms'
import * as sheets from '../../../src/window/desk/sheets'
import { desk } from '../../../src/window/desk/state'
import { footTurns } from '../../../src/window/pour'
import * as working from '../../../src/window/working'

// What a test reaches of the desk. An author's click on a row is its choice and the paper that follows it.
Object.assign(window, {
  desk, tree, sheets, chapters, halves, documents, working, rooms, insert, footTurns,
  open(title: string) { return working.rooms.shelf.openBook(working.rooms.shelf.books().find(book => book.title === title)!) },
  click(id: string) {
    chapters.chooseOnly(id)
    return chapters.followOpen()
  },
})

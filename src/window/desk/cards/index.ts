// The author's own notes: cards that lie on the desk beside the sheets, tied to passages if the author wishes. They belong to
// the author and not to the book, so nothing of them reaches a printed page.
import { currentMode, currentPalette, settings } from '../../working'
import { fillSlots, inkAgain } from '../../pour'
import { lang } from '../../page'
import { fill } from '../rooms'
import { desk } from '../state'
import { allStacks, eachPane } from '../views'
import './cards.css'
import './boxing'
import './gestures'
import './menu'
import { chooseNotes } from './layer'
import { newNote, newNoteAside } from './making'
import { paintNotes } from './painting'
import { layNotes } from './places'
import { noteInk, tintTies } from './ties'

export { cutOf, notesAlong, type Cut } from './along'
export { noteStep, setNote, showNotes } from './changing'
export { cardOf, chooseNotes, noteOf } from './layer'

fillSlots({ noteInk })

/** What the cards and ties were last drawn in. */
let painted = ''

/** Brings cards and ties in step with the switch, the colours and the language. Heard at every painting of the window. */
function paintNoteState(): void {
  const mode = `${currentPalette().id} ${currentMode()}`
  const now = `${mode} ${lang} ${settings.notesOff}`
  if (now === painted) return
  const recoloured = !painted.startsWith(`${mode} `)
  painted = now
  eachPane(() => {
    allStacks(() => {
      if (recoloured) inkAgain(desk.view.stack)
      tintTies()
    })
    paintNotes()
  })
}

fill('cards', { paintNotes, layNotes, paintNoteState, newNote, newNoteAside, forgetChosenNotes: () => chooseNotes([]) })

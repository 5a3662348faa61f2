// What an author adds to the text: footnotes, citations and the list of their sources.
import { fill } from '../rooms'
import { bibliographiesOn, bibliographyOff, bibliographyOn, listSheets } from './bibliography'
import { askSpot, citeCf, citeOff, paraphraseCite } from './citations'
import { askSource } from './citationspicker'
import { footDone, footInput, footJump, keepFoot, layFootnote } from './feet'
import './feetgestures'
import { loadSources, shelf } from './sources'

export { anchorPlace, footCaretTo, footRange } from './feetlines'
export { layCitation, swapCite } from './citations'
export { askAtCaret } from './citationsfield'

// The shelf goes in as a function because each finished read in `loadSources` replaces the whole
// map: the value itself, handed over here, would stay the empty map of the start. `footDone` is
// wrapped so that whatever a caller passes never reaches it.
fill('footnotes', {
  loadSources, shelf: () => shelf, citeCf, footInput, footDone: () => footDone(), footJump, keepFoot, layFootnote,
  askSource, askSpot, paraphraseCite, citeOff, bibliographyOn, bibliographiesOn, bibliographyOff, listSheets,
})

// The desk of the working window: its rooms, the lower ones first, and what the window calls of them.
import type { EditChange } from '../../common/addonedits'
import { syncEditors } from '../pour'
import { fill } from '../working'
import './frame'
import { paintTypeset, zoomSheet } from './sheets'
import { folderMoved, leaveDesk, loadManuscript, paint, repaginate, saveTyped } from './chapters'
import './writing'
import './blocks'
import './footnotes'
import './clipboard'
import { selection } from './spots'
import './tools'
import './cards'
import { restoreHalves } from './halves'
import './tree'
import { paintPanels, placePanel } from './annex'
import { applyImport, importFiles, pickAndImport, planImport, runExport } from './documents'
import { checksSwitched, dropSuggestionsOf, takeSuggestion } from './checks'
import { writeChanges } from './addonwriting'
import { backToText, revealSpot, sieve } from './finds'
import { paintMenubar } from './menus'

// The imports above run before this call, so each room's module has been evaluated by the time the
// window gets this table. The function repaginate stands here under two names, also as
// repourEditors, so a change to it reaches the callers of both.
fill('desk', {
  paint, saveChapter: saveTyped, folderMoved, paintTypeset, repaginate, syncEditors, zoomSheet, loadManuscript, restoreHalves, paintPanels, placePanel, paintMenubar,
  checksSwitched, selection, dropSuggestionsOf, planImport, importFiles, pickAndImport, applyImport, runExport,
  keepPlace: leaveDesk,
  repourEditors: repaginate,
  findsSieve: sieve,
  // The cast only satisfies the compiler; nothing tests the offer's form at run time.
  takeSuggestion: offer => takeSuggestion(offer as Record<string, unknown>),
  // The main process has held every change to its form.
  writeChanges: (changes, writer, until) => writeChanges(changes as unknown as EditChange[], writer, until),
  // Inside the body the name means the imported function, since a method's own name is not in
  // scope there: it does not call itself.
  async revealSpot(spot) {
    const gone = await revealSpot(spot as object)
    // The keyboard goes to the text only where the spot was reached; the caller gets the answer
    // either way.
    if (gone.went) backToText()
    return gone
  },
})

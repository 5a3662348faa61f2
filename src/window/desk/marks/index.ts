// What the spelling, the grammar and the add-ons find in the chapter in force: its marks on the sheets, the corrections, and
// the menu over the sheets that offers them. And what add-ons write there.
import type { EditChange } from '../../../common/addonedits'
import { api, run, showStrip, withTexts } from '../../page'
import { hang } from '../../working'
import { fill } from '../rooms'
import { watchAdded } from './addonchecks'
import { dropSuggestions, dropSuggestionsOf, takeSuggestion } from './addonoffers'
import { writeChanges } from './addonwrites'
import { checkOn, grammarHere, watchPackages } from './asked'
import './asking'
import { checksSwitched, clearWaves, drawWaved, lookNow, spellSoon, staleChecks, textChanged } from './clocks'
import { forgetFindingsOver } from './grammar'
import { forgetWord } from './spelling'
import { loadWaved } from './waved'

fill('marks', { clearWaves, dropSuggestions, staleChecks, spellSoon, textChanged, checksSwitched, grammarHere })
hang('desk', {
  checksSwitched, dropSuggestionsOf,
  takeSuggestion: offer => takeSuggestion(offer as Record<string, unknown>),
  // The main process has held every change to its form.
  writeChanges: (changes, writer, until) => writeChanges(changes as unknown as EditChange[], writer, until),
})

watchPackages(lookNow)
watchAdded(lookNow)
// A word was learned or handed back, here or in another window.
api.spelling.onChanged(word => {
  forgetWord(word)
  forgetFindingsOver(word)
  lookNow()
})
// Until then it had looked at nothing.
api.grammar.onReady(lookNow)
api.grammar.onFailed(withTexts(() => { if (checkOn('grammar')) showStrip('strip.grammar') }))
api.grammar.onChanged(() => void run('Looking at the waved findings again', loadWaved(true).then(drawWaved)))

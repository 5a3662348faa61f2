// What the spelling, the grammar and the add-ons find in the chapter in force: its marks on the sheets, the corrections, and
// the menu over the sheets that offers them.
import { api, run, showStrip, withTexts } from '../../page'
import { fill } from '../rooms'
import { watchAdded } from './addonchecks'
import { dropSuggestions } from './addonoffers'
import { checkOn, grammarHere, watchPackages } from './switches'
import './rightclick'
import { checksSwitched, clearWaves, drawWaved, lookNow, spellSoon, staleChecks, textChanged } from './clocks'
import { grammar } from './grammar'
import { forgetWord } from './spelling'
import { forgetTonguesOver, tongueNow, tongueShown } from './tongues'
import { keepsWord, keepWord, loadWaved } from './waved'

export { drawSuggestions, dropSuggestionsOf, takeSuggestion } from './addonoffers'
export { checksSwitched } from './clocks'

fill('checks', { clearWaves, dropSuggestions, staleChecks, spellSoon, textChanged, checksSwitched, grammarHere, keepsWord, keepWord, tongueOf: tongueNow, tongueShown })

watchPackages(lookNow)
watchAdded(lookNow)
// A word was learned or handed back, here or in another window.
api.spelling.onChanged(word => {
  forgetWord(word)
  grammar.forgetOver(word)
  forgetTonguesOver(word)
  lookNow()
})
// Until then it had looked at nothing.
api.grammar.onReady(lookNow)
api.grammar.onFailed(withTexts(() => { if (checkOn('grammar')) showStrip('strip.grammar') }))
api.grammar.onChanged(() => void run('Looking at the waved findings again', loadWaved(true).then(drawWaved)))

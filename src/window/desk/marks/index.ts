// What the spelling and the grammar find in the chapter in force: its marks on the sheets, the corrections, and the menu
// over the sheets that offers them.
import { api, run, showStrip, withTexts } from '../../page'
import { hang } from '../../working'
import { fill } from '../rooms'
import { checkOn, grammarHere, watchPackages } from './asked'
import './asking'
import { checksSwitched, clearWaves, grammarAfter, spellSoon, staleChecks, textChanged } from './clocks'
import { drawGrammar, forgetFindingsOver, markGrammar } from './grammar'
import { forgetWord, markSpelling } from './spelling'
import { loadWaved } from './waved'

fill('marks', { clearWaves, staleChecks, spellSoon, textChanged, checksSwitched, grammarHere })
hang('desk', { checksSwitched })

watchPackages(() => grammarAfter(0))
// A word was learned or handed back, here or in another window.
api.spelling.onChanged(word => {
  forgetWord(word)
  forgetFindingsOver(word)
  void run('Looking at a word again', markSpelling())
  grammarAfter(0)
})
// Until then it had looked at nothing.
api.grammar.onReady(() => void run('Looking at the grammar again', markGrammar()))
api.grammar.onFailed(withTexts(() => { if (checkOn('grammar')) showStrip('strip.grammar') }))
api.grammar.onChanged(() => void run('Looking at the waved findings again', loadWaved(true).then(drawGrammar)))

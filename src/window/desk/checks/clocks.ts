import { run } from '../../page'
import { eachPane, onStack } from '../views'
import { drawChecks, dropChecks, markChecks, staleAdded } from './addonchecks'
import { drawSuggestions, wipeSuggestions } from './addonoffers'
import { drawGrammar, dropHints, forgetFindings, markGrammar, staleGrammar } from './grammar'
import { dropWaves, markSpelling, staleBeside, staleSpelling } from './spelling'

// When the checks look. No mark stands over text that has moved, so the first keystroke takes them all away, and they come
// back once the author rests.

/** How long after the last keystroke each check looks, in milliseconds. */
const SPELL_QUIET = 1000
const GRAMMAR_QUIET = 2000
/** And after everything else that gives reason to: a sheet that was drawn, a zoom, another selection. */
const SOON = 250
const MOVED = 50

let spellTimer: ReturnType<typeof setTimeout> | undefined
let grammarTimer: ReturnType<typeof setTimeout> | undefined
/** From a keystroke until the spelling looks. */
let typing = false

function spellAfter(delay: number): void {
  clearTimeout(spellTimer)
  spellTimer = setTimeout(() => {
    typing = false
    drawSuggestions()
    void run('Checking the spelling', markSpelling())
  }, delay)
}

function grammarAfter(delay: number): void {
  clearTimeout(grammarTimer)
  grammarTimer = setTimeout(() => {
    void run('Checking the grammar', markGrammar())
    void run('Checking with the add-ons', markChecks())
  }, delay)
}

function soon(): void {
  spellAfter(SOON)
  grammarAfter(SOON)
}

/** The text stands still again: both checks look soon, unless the author is typing. */
export function spellSoon(): void {
  if (!typing) soon()
}

export function clearWaves(): void {
  dropWaves()
  dropHints()
  dropChecks()
  wipeSuggestions()
}

let movedTimer: ReturnType<typeof setTimeout> | undefined
/** A text that was changed by no keystroke has its marks back as soon as it stands still, as far as they are known. */
export function textChanged(): void {
  if (typing) return
  staleChecks()
  clearWaves()
  clearTimeout(movedTimer)
  movedTimer = setTimeout(() => {
    if (typing) return
    void run('Checking the spelling', markSpelling())
    drawGrammar()
    drawChecks()
    drawSuggestions()
    grammarAfter(SOON)
  }, MOVED)
}

/** What the checks go by has changed. While the author types they look later anyway. */
export function lookNow(): void {
  if (typing) return
  spellAfter(0)
  grammarAfter(0)
}
export function drawWaved(): void {
  if (typing) return
  eachPane(() => {
    drawGrammar()
    drawChecks()
  })
}

export function staleChecks(): void {
  staleSpelling()
  staleGrammar()
  staleAdded()
}

/** A check was switched on or off somewhere, or a language. What the dictionaries said of words stays true. */
export function checksSwitched(): void {
  staleChecks()
  forgetFindings()
  eachPane(clearWaves)
  staleBeside()
  soon()
}

onStack('beforeinput', () => {
  typing = true
  staleChecks()
  clearWaves()
  spellAfter(SPELL_QUIET)
  grammarAfter(GRAMMAR_QUIET)
})

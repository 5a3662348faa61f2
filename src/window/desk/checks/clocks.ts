import { clockOf, run } from '../../page'
import { eachPane, onStack } from '../views'
import { added } from './addonchecks'
import { drawSuggestions, wipeSuggestions } from './addonoffers'
import { grammar } from './grammar'
import { dropWaves, markSpelling, staleBeside, staleSpelling } from './spelling'
import { forgetTongues } from './tongues'

// When the checks look. No mark stands over text that has moved, so the first keystroke takes them all away, and they come
// back once the author rests.

/** How long after the last keystroke each check looks, in milliseconds. */
const SPELL_QUIET = 1000
const GRAMMAR_QUIET = 2000
/** And after everything else that gives reason to: a sheet that was drawn, a zoom, another selection. */
const SOON = 250
const MOVED = 50

/** From a keystroke until the spelling looks. */
let typing = false

const spelling = clockOf(() => {
  typing = false
  drawSuggestions()
  void run('Checking the spelling', markSpelling())
})
const sentences = clockOf(() => {
  void run('Checking the grammar', grammar.look())
  void run('Checking with the add-ons', added.look())
})

function soon(): void {
  spelling.set(SOON)
  sentences.set(SOON)
}

/** The text stands still again: both checks look soon, unless the author is typing. */
export function spellSoon(): void {
  if (!typing) soon()
}

export function clearWaves(): void {
  dropWaves()
  grammar.wipe()
  added.wipe()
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
    grammar.draw()
    added.draw()
    drawSuggestions()
    sentences.set(SOON)
  }, MOVED)
}

/** What the checks go by has changed. While the author types they look later anyway. */
export function lookNow(): void {
  if (typing) return
  spelling.set(0)
  sentences.set(0)
}
export function drawWaved(): void {
  if (typing) return
  eachPane(() => {
    grammar.draw()
    added.draw()
  })
}

export function staleChecks(): void {
  staleSpelling()
  grammar.stale()
  added.stale()
}

/** A check was switched on or off somewhere, or a language. What the dictionaries said of words stays true. */
export function checksSwitched(): void {
  staleChecks()
  grammar.forget()
  forgetTongues()
  eachPane(clearWaves)
  staleBeside()
  soon()
}

onStack('beforeinput', () => {
  typing = true
  staleChecks()
  clearWaves()
  spelling.set(SPELL_QUIET)
  sentences.set(GRAMMAR_QUIET)
})

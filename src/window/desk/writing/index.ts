// Writing in the chapters on the desk: the caret, the selection, every edit of the text and its way back.
import { fill } from '../rooms'
import { disarm } from './armed'
import { byKey, holdCaretStill, layCaret, typing } from './caret'
import { composing } from './composition'
import { cursorPlace, keepSelection, setCursor } from './cursor'
import { closeStep, forgetStepPlace, textStackOf } from './steps'
import './input'
import './selecting'
import './stepping'

export { armedMarks, disarm, pen, type Armed, type Pen } from './armed'
export { byCaret, caretKeyed, dropHold, followCaret, holdCaretStill, holdPassage, inSizeField, keepsCaret, layCaret } from './caret'
export { behindElement, cursorPlace, keepSelection, onEdge, rangePlaces, selectionRange, setCaretAway, setCursor, setRange, sheetAt, tableEdge } from './cursor'
export { applyEdit, besideClosed, dropBlank, emptied, IMAGE_MARKS, isBlank, isClosed, layBetween, openBlank, splitUnder, TABLE_MARKS, type Change } from './edits'
export { openingOf } from './dropcap'
export { following, keepFollowed } from './following'
export { applyAside, applyMarks } from './formats'
export { backOverSpace, boxesOf, boxLength, charsBefore, domPlace, elementOf, footLineOf, inText, lineOf, numberAt, PIECE, placeDom, pointIn, positionBeside, textsIn, type Position } from './places'
export { redraw, remeasure, shifted } from './redraw'
export { aidsAt, aidsHere, fixTyped, noteCorrected, ruleAt, tongueIn } from './autocorrect'
export { aimAt, beforeRest, caretSpot, layerScale, spotAt, type Spot } from './spot'
export { abandonStep, closeSigned, closeStep, closeWhereMoved, cutStep, joinSteps, keepStepCaret, keepStepPlace, oneStep, openStep, signStep, textRedone, textStackOf, textUndone, type StepKind, type TextStep } from './steps'
export { breakNext, nextTo, type Stretch, type Taken } from './stretch'
export { cutPassage, pastePassage, placeOf, redoText, undoText, walking, walkOn } from './undoing'

// The imports above have run by now, so the modules imported only for their effects are in place
// before these functions are handed over. Every entry is the function itself, under its own name,
// except the last, which joins two calls.
fill('writing', {
  layCaret, holdCaretStill, cursorPlace, setCursor, keepSelection, composing, typing, byKey, closeStep, textStackOf,
  // Callers through the room get both halves in one call. The bare import from the steps module
  // leaves armed marks alone.
  forgetStepPlace() {
    // This reaches the imported function and not the method around it, because a shorthand method
    // does not bind its own name inside its body. Called through `this`, it would recurse without
    // end.
    forgetStepPlace()
    // An edit disarms as its own last use of what was armed; here that happens without any edit.
    disarm()
  },
})

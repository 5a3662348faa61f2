// The chapters' sheets: poured in stages, typeset, scaled and laid on the desk.
export { drawSeen, drawSheets, heldSheets, intoLine, sheetOf } from './chunks'
export { columnsMoved, fitAround, fitPaper, sheetFactor, topOf, viewAtDeskMiddle } from './fitting'
export { paginate, paperFor, pourBeside, printReady, reach, rollTo } from './laying'
export { dragCursor, layTo, movable, paintShift, sheetShift, startMove } from './moving'
export { bodyOf, dropSheets, pour, pourContext, pourPrelude, POUR_NOW, POUR_OPEN, settled } from './pages'
export { atHome, dropSettling, fillAll, fillSheet, settle, stopView, watchSheets, withView } from './staging'
export { rememberPages } from './remembered'
export {
  arabicAt, baseAlign, baseLead, baseSize, bookFace, breakKey, chapterNumber, outOfCount, pagesFresh, paintAllFolios, paintFolios, paintHead,
  paintTypeset, sheetsOf, typesetHeld, typesetHere, typesetOn,
} from './typesetting'
export { zoomSheet } from './zooming'

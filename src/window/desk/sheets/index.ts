// The chapters' sheets: poured in stages, typeset, scaled and laid on the desk.
export { drawAround, drawSeen, drawSheets, intoLine, rangeNear, seenSheets, sheetOf } from './chunks'
export { columnsMoved, fitAround, fitColumns, fitPaper, placesToColumns, sheetFactor, stackScale, topOf, viewAtDeskMiddle, viewRead } from './fitting'
export { keepReading } from './keeping'
export { drawAnew, facesCome, isWide, layAnew, layBeside, paginate, reach, rollTo } from './laying'
export { dragCursor, layTo, LINE_EDGE, movable, paintShift, rollToLines, sheetShift, startMove } from './moving'
export { beginOf, bodyOf, countSheets, dropSheets, isBare, pour, POUR_NOW, POUR_OPEN, settled } from './pages'
export { atHome, dropSettling, fillSheet, pourFigures, renewOwed, settle, sliceOf, stopView, watchSheets, withView } from './staging'
export { forgetPages, rememberPages } from './remembered'
export {
  baseAlign, baseLead, baseSize, bookFace, breakKey, chapterNumber, dropCount, dropsOf, headsMoved, leadOf, outOfCount, pagesFresh, paintAllFolios, paintHead, paintPapers,
  paintTypeset, pourPrelude, readDrawing, sheetsOf, typesetHeld, typesetHere, typesetOn,
} from './typesetting'
export { zoomSheet } from './zooming'

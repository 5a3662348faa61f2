// The finished book: a volume leaves the program in the formats its author hands on.
export { chapterTexts } from './copies'
export { laid, openPaper, poured, type Paper } from './pouring'
export { redrawn } from './redrawing'
export { toFile, toFolder, toFormat, toPdf, type Job, type Written } from './roads'

// The chapter document: its records, its file, places in it and every edit of it.
export * from './doc'
export { alignOver, clamp, compare, inheritedAt, marksAt, marksOver, order, runEndsAt, sliceRuns, type MarksOver } from './places'
export { cellAligns, cellAt, colsOf, colWidths, tableCells, tableRows, type Cell } from './tables'
export * from './numbering'

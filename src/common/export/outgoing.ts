import { CELL, outRuns, type Doc, type Run } from '../editor'

/** The chapter without what its author keeps out of every export. Only then are its notes and citations counted. */
export function outgoing(doc: Doc): Doc {
  return {
    ...doc,
    blocks: doc.blocks.map(block => ({ ...block, runs: outRuns(block.form === 'table' ? block.runs.map(withCells) : block.runs) })),
    footnotes: doc.footnotes.map(entry => entry.runs ? { ...entry, runs: outRuns(entry.runs) } : entry),
  }
}

/** What is left out may reach over several cells. They stay, or all behind them would move up. */
const withCells = (run: Run): Run => run.x && run.t.includes(CELL) ? { t: CELL.repeat(run.t.split(CELL).length - 1) } : run

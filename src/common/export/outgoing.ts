import { outRuns, type Doc } from '../editor'

/** The chapter without what its author keeps out of every export. Only then are its notes and citations counted. */
export function outgoing(doc: Doc): Doc {
  return {
    ...doc,
    blocks: doc.blocks.map(block => ({ ...block, runs: outRuns(block.runs) })),
    footnotes: doc.footnotes.map(entry => entry.runs ? { ...entry, runs: outRuns(entry.runs) } : entry),
  }
}

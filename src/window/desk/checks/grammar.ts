import { blockText, insets, type Block } from '../../../common/editor'
import type { Finding } from '../../../common/records'
import { api } from '../../page'
import { desk } from '../state'
import { dialectNow, readDialect } from './dialect'
import { grammarOn, langsNow, projectNow } from './switches'
import { findingsBy } from './findings'
import { proseOnly } from './prose'
import { tongueOf } from './tongues'

/** What the grammar finds in the chapter, under dotted lines. */
export const grammar = findingsBy<Finding>({
  layer: () => desk.half.hints,
  checks: () => grammarOn() ? ['grammar'] : [],
  dialect: dialectNow,
  readDialect,
  async ask(_check, said, block, dialect) {
    const [dir, langs] = [projectNow(), langsNow()]
    const { bare, back } = unbroken(said)
    const found = await api.grammar.check(await tongueOf(said, block), blockText(bare), langs, dir, insets(bare), dialect)
    return found && proseOnly(said, found.map(back))
  },
})

const BREAKS = /\u00AD/g
/** A paragraph without its soft hyphens, which part words for the rules, and the way of a finding in it back to where it stands. */
function unbroken(said: Block): { bare: Block; back(finding: Finding): Finding } {
  const text = blockText(said)
  if (!text.includes('\u00AD')) return { bare: said, back: finding => finding }
  const stand = [...text.matchAll(/[^\u00AD]/g)].map(({ index }) => index)
  return {
    bare: { ...said, runs: said.runs.map(run => ({ ...run, t: run.t.replace(BREAKS, '') })) },
    back(finding) {
      const at = stand[finding.at]
      return { ...finding, at, length: finding.length && stand[finding.at + finding.length - 1] + 1 - at }
    },
  }
}

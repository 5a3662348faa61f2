import { blockText, insets } from '../../../common/editor'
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
    const found = await api.grammar.check(await tongueOf(said, block), blockText(said), langs, dir, insets(said), dialect)
    return found && proseOnly(said, found)
  },
})

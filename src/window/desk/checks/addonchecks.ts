import { blockText } from '../../../common/editor'
import { api } from '../../page'
import { desk } from '../state'
import { checkTable, onCheckTable } from '../tree'
import { checkOn } from './switches'
import { findingsBy } from './findings'
import { overProse } from './prose'
import { tongueOf } from './tongues'

/** What a check of an add-on found. Its id is the rule the finding goes by, so that it can be waved away like one of the grammar's. */
export interface AddedFinding {
  rule: string
  at: number
  length: number
  message: string
  /** What a click puts in its place; '' takes it out. */
  take?: string
}

/** What the checks of add-ons find in the chapter. They run in processes of their own. */
export const added = findingsBy<AddedFinding>({
  layer: () => desk.half.checkLayer,
  checks: () => checkTable().filter(({ id, owner }) => owner && checkOn(id)).map(({ id }) => id),
  async ask(check, said, block) {
    const { [check]: found } = await api.checks.run([check], { text: blockText(said), lang: await tongueOf(said, block) })
    return found ? overProse(said, found.map(({ from, to, message, take }) => ({ rule: check, at: from, length: to - from, message, take }))) : null
  },
})

/** Follows which checks there are; `look` has the text looked at again. */
export function watchAdded(look: () => void): void {
  onCheckTable(before => {
    // One that reads otherwise is another: its code, its words or their language have changed.
    const old = new Set(before.map(row => JSON.stringify(row)))
    const same = new Set(checkTable().filter(row => old.has(JSON.stringify(row))).map(({ id }) => id))
    added.forget(check => !same.has(check))
    added.draw()
    look()
  })
}

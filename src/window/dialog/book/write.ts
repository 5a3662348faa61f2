import { failed, type Or } from '../../../common/records'
import { api } from '../../page'
import { answer, faultLine, fitHeight } from '../frame'
import { writeFailed, type Fault } from '../namefield'
import { editing, of, question, values } from './state'
import type { TitleField } from './titlefield'
import { fieldsOf, tunedOf, type Values } from './values'
import { scaffold } from './template'
import { turn } from './widen'

/** Where the volume lies; null until it is made. Once it is, another press writes into it and makes no second one. */
let dir: string | null = null
/** What the dialog showed at first. Another device may have written the volume since. */
let shown: Values['addons']
let found: ReturnType<typeof fieldsOf> | undefined

/** A request that breaks off is a write that failed. */
const asked = <T>(request: Promise<Or<T>>): Promise<Or<T>> =>
  request.catch((fault: Error) => ({ error: { code: 'write', message: fault.message } }))

/** What the confirming button does. `onBusy` hears that a press is under way, and that it has failed. */
export function writing(title: TitleField, go: HTMLButtonElement, onBusy: (busy: boolean) => void): () => Promise<void> {
  dir = question.book?.dir ?? null
  shown = structuredClone(values.addons)
  found = editing ? structuredClone(fieldsOf(values)) : undefined
  let busy = false
  return async () => {
    if (busy) return
    onBusy(busy = true)
    if (!faultLine.hidden) {
      faultLine.hidden = true
      fitHeight()
    }
    const fault = await write(title)
    if (!fault) return
    busy = false
    if (fault === 'title' || (fault.code === 'exists' && !dir)) {
      // The title stands in the first view.
      turn(false)
      if (fault !== 'title') title.fail(fault)
      title.input.focus()
    } else writeFailed(fault, null, go)
    onBusy(false)
  }
}

/** Writes the volume and answers the dialog; or tells what went wrong, `title` where its field has told it already. */
async function write(title: TitleField): Promise<Fault | 'title' | null> {
  // A volume made by an earlier press has its folder, which now bears the very name.
  if ((editing || !dir) && !await title.submit()) return 'title'
  // The field goes on taking keys; what was checked is what is written.
  const checked = title.input.value
  if (!dir) {
    const made = await asked(api.books.create(question.dir, checked, of, scaffold()))
    if (failed(made)) return made.error
    dir = made.dir
  }
  const set = await asked(api.books.set(dir, fieldsOf(values, checked), found))
  // The library keeps no list of volumes: one that it does not know lies elsewhere by now.
  if (failed(set)) return set.error.code === 'unknown' ? { code: 'gone' } : set.error
  const tuned = tunedOf(values.addons, shown)
  if (Object.keys(tuned).length) {
    const told = await asked(api.books.tune(dir, tuned))
    if (failed(told)) return told.error
  }
  answer({ dir })
  return null
}

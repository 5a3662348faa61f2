import { existsSync } from 'node:fs'
import { failed, type Failure, type Or } from '../../common/records'
import { checkTitle, MAX_NAME } from '../../common/names'
import { writeJson } from '../files'
import { doing, steps, type Step } from '../settings'
import { mtimeOf, readRow, refuse, writeTimed, type Row } from './disk'

// A window never sends a whole record of a project or volume, only the fields it means. The file is written whole
// again, with every key nobody touched.

/** Judges one field's value, given the record as it stood; null in a write means the key is taken out. */
export type Check = (value: unknown, record: Row) => Failure | null
/** The keys a window may write, each with its check. */
export type FieldTable = Record<string, Check>

export const FIELD = refuse('field')

/** The check of a free text of at most so many characters. */
export const text = (most: number): Check => value => typeof value === 'string' && value.length <= most ? null : FIELD

export const title: Check = value => {
  if (typeof value !== 'string') return FIELD
  const fault = checkTitle(value)
  return fault && { error: fault }
}

/** Written by the program beside another field and never part of a step: its way back has no value of its own. */
const QUIET = 'typesetVersion'

interface FieldsStep extends Step { kind: 'fields'; target: string; fields: Row }
export type Written = { written: Row; back: Row }

/**
 * Writes fields into a record that was just read, all or none. Answers the record as it stands and the earlier
 * value of each field that changed, null where there was none. What changed can be taken back.
 */
export function writeFields(file: string, record: Row, table: FieldTable, fields: Row): Or<Written> {
  for (const [key, value] of Object.entries(fields)) {
    const fault = Object.hasOwn(table, key) ? table[key](value, record) : FIELD
    if (fault) return fault
  }
  const answer = putFields(file, record, fields)
  if (failed(answer)) return answer
  const { [QUIET]: _, ...meant } = answer.back
  if (Object.keys(meant).length) steps.push<FieldsStep>({ kind: 'fields', target: file, fields: meant, name: nameOf(record) })
  return answer
}

function putFields(file: string, record: Row, fields: Row): Or<Written> {
  const written = { ...record }
  const back: Row = {}
  for (const [key, value] of Object.entries(fields)) {
    if (value === null) delete written[key]
    else written[key] = value
    if (JSON.stringify(written[key]) !== JSON.stringify(record[key])) back[key] = record[key] ?? null
  }
  if (!Object.keys(back).length) return { written: record, back }
  try {
    writeJson(file, written)
  } catch (error) {
    return refuse('write', error)
  }
  return { written, back }
}

// What goes back came out of the file, so no check is asked again: one that has become stricter since would hold
// this step, and every older one, on the stack for good.
doing<FieldsStep>('fields', step => {
  const record = readRow(step.target)
  // Gone with its folder, the step makes way for those beneath, and does nothing later where the folder is back.
  if (!record) return !existsSync(step.target) && { ...step, target: '', idle: true }
  const answer = putFields(step.target, record, step.fields)
  return failed(answer) ? false : { ...step, fields: answer.back, idle: !Object.keys(answer.back).length }
})

/** What a project or volume is called where an undo names it. */
export function nameOf(record: Row): string {
  return [record.title, record.name].find((name): name is string => typeof name === 'string' && name !== '')?.slice(0, MAX_NAME) ?? ''
}

/** The time form of `created` and `modified`. */
export const stamp = (): string => new Date().toISOString()

/** The time a record holds, in milliseconds; 0 where it holds none. */
export const timeIn = (value: unknown): number => typeof value === 'string' ? Date.parse(value) || 0 : 0

const TOUCH_QUIET = 60_000

/**
 * Moves a record's `modified` to now, at most once a minute. Fails in silence, also where another device writes the record
 * meanwhile: the writing it tells of is on disk.
 */
export function touch(file: string): void {
  const time = mtimeOf(file)
  const record = readRow(file)
  if (!record) return
  const since = Date.now() - timeIn(record.modified)
  // A time still to come was written before the clock was set back, or on a device whose clock is ahead.
  if (since >= 0 && since < TOUCH_QUIET) return
  try {
    writeTimed(file, { ...record, modified: stamp() }, time)
  } catch {}
}

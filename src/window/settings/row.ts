import type { Command, Taken } from '../../common/keys'
import type { Plain } from '../../common/port'
import { t, type Values } from '../page'

// What the window shows, as data: categories of groups of rows. A new setting is one more row and touches no page.

export type Zone = 'general' | 'project'
export type Place = 'languages' | 'fonts' | 'dictionary' | 'waved' | 'sources'

export interface Category {
  id: string
  zone: Zone
  /** Stands at the foot of the rail. */
  foot?: boolean
  /** Ready words; only an add-on's category brings them. */
  title?: string
  /** The list page that draws the category; its groups stand over the list. */
  place?: Place
  /** The stem of the texts of the category's own search field. */
  find?: string
  groups: Group[]
}

export interface Group {
  id: string
  /** Ready words; '' for a card without a heading. */
  title?: string
  rows: Row[]
  when?(): boolean
}

export interface Option { value: Plain; label: string; chips?: readonly string[] }

export interface Row {
  /** Also the key written, but for an add-on's row. */
  id: string
  /** Where the value lies; a row without one shows or does something and writes nothing. */
  scope?: 'app' | 'project' | 'keys' | 'check' | 'addon'
  type: 'keys' | 'switch' | 'grammar' | 'segment' | 'select' | 'info' | 'action' | 'text' | 'number' | 'path'
  /** The label's text key where that is not `set.<id>`. */
  label?: string
  /** Ready words for the label and for the explanation. */
  text?: string
  aside?: string
  /** Whether an explanation stands under the label; a text names another key than `set.<id>.hint`. */
  hint?: boolean | string
  hintValues?: Values
  options?(): Option[]
  /** Answers the value in place of a stored one. */
  value?(): Plain
  act?(button: HTMLButtonElement): unknown
  /** Without a default: it never deviates and is never reset. */
  plain?: boolean
  /** A text that may not be emptied, and one that then writes null. */
  required?: boolean
  nullable?: boolean
  readOnly?: boolean
  /** The fixed key this row shows. */
  taken?: Taken
  command?: Command
  bounds?(): readonly [low: number | undefined, high: number | undefined]
  when?(): boolean
  /** An add-on's row: its id there, its add-on and its default. */
  key?: string
  owner?: string
  default?: Plain
  /** Asks for the label on a line of its own. */
  wide?: boolean
}

export const catTitle = ({ id, title }: Category): string => title ?? t(`set.cat.${id}`)
/** A group's heading, '' for none. */
export const headOf = ({ id, title }: Group): string => title ?? t(`set.group.${id}`)
export const labelOf = ({ id, text, label }: Row): string => text ?? t(label ?? `set.${id}`)
/** The explanation under a label, '' for none. */
export const hintText = ({ id, aside, hint, hintValues }: Row): string =>
  !hint ? '' : aside ?? t(typeof hint === 'string' ? hint : `set.${id}.hint`, hintValues)

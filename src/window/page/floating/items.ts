// What a floating list is made of. The caller words everything; the list looks up no text of its own.

/** Hears the id of the entry picked, in a list that answers which of its entries is meant. */
export type OnPick = (picked: string) => unknown

/** A row is what its one field says; an entry has none of them. */
type Kind = 'separator' | 'range' | 'field' | 'choice' | 'note'
type Only<K extends Kind | null> = { [Other in Exclude<Kind, K>]?: undefined }

interface Row {
  /** By which `trimFloating` hides and shows the row. */
  id?: string
  /** Built hidden. */
  off?: boolean
}

export interface Entry extends Row, Only<null> {
  label: string
  icon?: string
  /** Makes the entry a switch in this state; the caller turns it. */
  on?: boolean
  /** A way out, in the warning colour. */
  danger?: boolean
  tip?: string
  /** What is read out in place of the label. */
  said?: string
  chips?: readonly string[]
  /** The typeface the label is set in. */
  face?: string
  shortcut?: string
  /** Makes the entry the head of a submenu; a head is never picked. */
  items?: readonly FloatingItem[]
  /** What the entry does when it is picked; without it the list's `onPick` hears its id. */
  act?(click: MouseEvent): unknown
}

export interface Separator extends Row, Only<'separator'> { separator: true }
/** A sentence that explains what the list offers. */
export interface Note extends Row, Only<'note'> { note: string }

interface Asking extends Row {
  /** Hears the value as text, each time the author gives one. */
  act(value: string): unknown
  title?: string
  hint?: string
  /** The name of the row's control for assistive technology. */
  label?: string
}

export interface FieldRow extends Asking, Only<'field'> {
  field: true
  value?: string
  placeholder?: string
  /** The most characters it takes. */
  most?: number
  /** More than one makes it a box that starts so many lines high. */
  lines?: number
  onType?(text: string): void
  /** Draws under the field, at the start and at every change; the list's styles end at this box. */
  preview?(text: string, box: ShadowRoot): void
}

export interface ChoiceRow extends Asking, Only<'choice'> {
  choice: readonly { id: string; label: string; text?: string; icon?: string }[]
  /** The id of the position that holds. */
  value: string
}

export interface RangeRow extends Asking, Only<'range'> {
  range: true
  min: number
  max: number
  step?: number
  value: number
  unit?: string
  /** Shows a value while the thumb moves, without taking it. */
  preview?(value: number): void
}

export type FloatingItem = Entry | Separator | Note | FieldRow | ChoiceRow | RangeRow

import { ELEMENT_KIND, type Block, type ElementEntry, type Json } from './editor'
import { isRow } from './row'

// The kinds of element a window knows: pictures, rules, footnotes, tables, and whatever add-ons bring. A kind says where it
// stands, how it is drawn and which words stand for it. What keys, pointer, clipboard and undo do with an element follows
// from that alone, the same for every kind.
//
// A kind may also say what its data looks like, as defaults. Data is always read in that form, whatever a file holds.

export const ELEMENT_STANDS = ['inline', 'apart'] as const
/** A character of the line, or a line of its own. */
export type ElementStand = typeof ELEMENT_STANDS[number]
/** Every field with its default, whose type is the field's. */
export type DataForm = Readonly<Record<string, Json>>
/** The most an element's data may weigh, in characters of JSON: every text step holds a copy. */
export const ELEMENT_DATA_MOST = 16 * 1024

/** An element whose kind a paragraph's own fields say, and not an anchor in its text. */
export interface BlockKind<Line = unknown> {
  has(block: Block): boolean
  /** The fields that make a paragraph one. They go and move together. */
  marks: readonly (keyof Block)[]
  /** Lays what lies on the element while it is the picked one. */
  pick?(line: Line, block: Block): void
  /** Where the caret goes in: the cells in the order in which Tab walks them. Given exactly by an enterable kind. */
  cells?(block: Block): (readonly [from: number, to: number])[]
  /** How many cells make a row. */
  cols?(block: Block): number
  /** What Tab does behind the last cell. */
  grow?(index: number): void
  /** What Backspace takes where a row is empty, and where the whole element is. */
  dropRow?(index: number, row: number): void
  drop?(index: number): void
}

/** What a click on a drawn element is told about. One that the pour draws by itself has no data. */
export type Clicked = Pick<ElementEntry, 'id' | 'kind'> & Partial<ElementEntry>

/** What a kind says of itself. `Box` is what it draws into and `Host` the drawn node that stands for it. */
export interface ElementSpec<Box = unknown, Host = unknown> {
  stand: ElementStand
  /** The caret can go inside. */
  open?: boolean
  draw?(box: Box, data: Json | undefined, entry: ElementEntry | null): void
  text?(data: Json | undefined): unknown
  /** The one act of a click. Without it the caret comes to stand beside the element. */
  click?(entry: Clicked, host: Host): void
  data?: Record<string, Json>
  /** The pour draws this kind by itself, from the marks of its run. */
  pour?: true
  block?: BlockKind<Host>
}

/** A kind as the register holds it; it never changes. */
export interface ElementKind<Box = unknown, Host = unknown> {
  readonly stand: ElementStand
  readonly open: boolean
  readonly draw: ((box: Box, data: Json | undefined, entry: ElementEntry | null) => void) | null
  readonly text: ((data: Json | undefined) => unknown) | null
  readonly click: ((entry: Clicked, host: Host) => void) | null
  readonly form: DataForm | null
  readonly pour: boolean
  readonly block: Readonly<BlockKind<Host>> | null
}

const ELEMENT_KINDS = new Map<string, ElementKind<any, any>>()

const DEEDS = ['pick', 'cells', 'cols', 'grow', 'dropRow', 'drop'] as const
const isCall = (value: unknown) => typeof value === 'function'
const isCallOrNone = (value: unknown) => value === undefined || isCall(value)

/** Lays a kind into the register. Throws with what is wrong with it: the kind is an add-on's, perhaps. */
export function elementKindAdd<Box, Host>(kind: string, spec: ElementSpec<Box, Host>): void {
  if (typeof kind !== 'string' || !ELEMENT_KIND.test(kind)) throw new Error(`"${kind}" is not the name of an element kind`)
  if (ELEMENT_KINDS.has(kind)) throw new Error(`element kind ${kind} is registered already`)
  const fault = faultOf(spec)
  if (fault) throw new Error(`element kind ${kind}: ${fault}`)
  const { stand, open, draw, text, click, data, pour, block } = spec
  const form = data === undefined ? null : elementForm(data)
  const read = (held: Json | undefined) => form ? elementRead(form, held) : held
  ELEMENT_KINDS.set(kind, Object.freeze<ElementKind<Box, Host>>({
    stand, form,
    open: open === true,
    pour: pour === true,
    draw: draw ? (box, held, entry) => draw(box, read(held), entry) : null,
    text: text ? held => text(read(held)) : null,
    click: click ? (entry, host) => click(form ? { ...entry, data: read(entry.data) } : entry, host) : null,
    block: block ? Object.freeze({ ...block, marks: Object.freeze([...block.marks]) }) : null,
  }))
}

function faultOf({ stand, open, draw, text, click, pour, block }: Partial<ElementSpec> = {}): string | null {
  if (!ELEMENT_STANDS.some(one => one === stand)) return 'stand is inline or apart'
  if (open !== undefined && typeof open !== 'boolean') return 'open is true or false'
  if (block !== undefined) {
    if (stand !== 'apart') return "a paragraph's own kind is set apart"
    if (!isCall(block?.has) || !Array.isArray(block.marks) || !block.marks.every(mark => typeof mark === 'string')) return 'block is { has, marks }'
    if ((open === true) !== (block.cells !== undefined)) return "a paragraph's own kind is closed, or enterable and says its cells"
    const deed = DEEDS.find(name => !isCallOrNone(block[name]))
    if (deed) return `block.${deed} is a function`
  } else if (pour !== undefined) {
    if (pour !== true || stand !== 'inline' || open === true) return 'pour is for a kind in the sentence, closed'
  } else if (!isCall(draw) || !isCall(text)) return 'draw and text are functions'
  return isCallOrNone(click) ? null : 'click is a function'
}

export const elementKindOf = (kind: string): ElementKind<any, any> | null => ELEMENT_KINDS.get(kind) ?? null
/** Takes a kind out of the register and answers whether it stood there. */
export const elementKindDrop = (kind: string): boolean => ELEMENT_KINDS.delete(kind)

/** The kind that a paragraph's own fields make it, or null. */
export function elementKindOfBlock(block: Block | null | undefined): { kind: string, spec: ElementKind<any, any> } | null {
  if (!block) return null
  for (const [kind, spec] of ELEMENT_KINDS) if (spec.block?.has(block)) return { kind, spec }
  return null
}

/** The words an element is called where it cannot be drawn. It is asked within a pour and never throws. */
export function elementPlain(entry: Partial<ElementEntry> | null | undefined): string {
  const text = entry?.kind === undefined ? null : elementKindOf(entry.kind)?.text
  if (text) {
    try {
      return String(text(entry!.data) ?? '')
    } catch { /* The stored words stand in. */ }
  }
  return entry?.alt ?? ''
}

type FieldType = 'string' | 'number' | 'boolean' | 'list' | 'object'

/** The type a field of this value has; null for what no field can hold. */
function fieldType(value: unknown): FieldType | null {
  if (Array.isArray(value)) return 'list'
  if (typeof value === 'number') return Number.isFinite(value) ? 'number' : null
  if (typeof value === 'object') return value === null ? null : 'object'
  return typeof value === 'string' || typeof value === 'boolean' ? typeof value as FieldType : null
}

const weightOf = (value: unknown) => JSON.stringify(value)?.length ?? 0
const copyOf = <T>(value: T): T => JSON.parse(JSON.stringify(value)) as T

function frozen<T>(value: T): T {
  if (typeof value === 'object' && value !== null) Object.values(Object.freeze(value)).forEach(frozen)
  return value
}

/** The form that a kind's defaults make. Throws where they make none. */
export function elementForm(defaults: unknown): DataForm {
  if (!isRow(defaults)) throw new TypeError("data is an object of fields and their defaults, as { tex: '' }")
  for (const [name, value] of Object.entries(defaults)) {
    if (!fieldType(value)) throw new TypeError(`data: the default of "${name}" is a string, a number, true or false, a list or an object`)
  }
  if (weightOf(defaults) > ELEMENT_DATA_MOST) throw new RangeError(`data: the defaults weigh more than ${ELEMENT_DATA_MOST} characters as JSON`)
  return frozen(copyOf(defaults)) as DataForm
}

const fits = (form: DataForm, name: string, value: unknown) => Object.hasOwn(form, name) && fieldType(value) === fieldType(form[name])

/** Data in its form: the defaults, and over them each field that fits. */
export function elementRead(form: DataForm, data: unknown): Record<string, Json> {
  const read = copyOf(form) as Record<string, Json>
  if (isRow(data)) for (const [name, value] of Object.entries(data)) if (fits(form, name, value)) read[name] = copyOf(value) as Json
  return read
}

/** What a write may lay, the fields left out at their defaults; null where one does not fit or all weigh too much. */
export function elementFits(form: DataForm, data: unknown): Record<string, Json> | null {
  if (!isRow(data) || !Object.entries(data).every(([name, value]) => fits(form, name, value))) return null
  const read = elementRead(form, data)
  return weightOf(read) > ELEMENT_DATA_MOST ? null : read
}

/** The door every laying and changing of an element goes through: the data to store, or null where it is refused. */
export function elementKept(kind: string, data: Json | undefined): Json | undefined | null {
  const spec = elementKindOf(kind)
  if (!spec) return null
  const kept = spec.form ? elementFits(spec.form, data) : data
  return weightOf(kept) > ELEMENT_DATA_MOST ? null : kept
}

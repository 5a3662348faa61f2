import { isAddedId } from './addons'
import { isRow } from './row'
import type { ToolSet } from './settings'

// Every tool of the program, and the author's sets of them: what stands in the toolbar over the sheet and what comes
// up over a held passage. The bar, the dialog that fits it and the check of stored sets all go by this one table.

/** The groups of the palette in their order; `pal.<group>` heads each. */
export const GROUPS = ['type', 'mark', 'align', 'line', 'form', 'view', 'file', 'back', 'order'] as const
export type ToolGroup = (typeof GROUPS)[number]

export interface Tool {
  kind: 'button' | 'font' | 'size' | 'colour' | 'mark' | 'list' | 'sep'
  /** Text key of the name. */
  label: string
  group: ToolGroup
  icon?: string
  /** Text key of what stands on its face: a mark's letter, or the number the dialog's still copy of a field shows. */
  cap?: string
  /** Text key of the name of the arrow that opens a field's list. */
  pick?: string
  /** The run mark it sets: bold, italic, underline, struck through, ink, highlighter. */
  mark?: 'b' | 'i' | 'u' | 'd' | 'c' | 'm'
  align?: 'left' | 'center' | 'right' | 'justify'
  /** The paragraph sort it gives and is lit for; 'text' is running text, which has none. */
  form?: 'text' | 'h1' | 'h2' | 'h3' | 'ul' | 'ol' | 'todo' | 'table' | 'quote'
  /** Needs a held passage. */
  hold?: true
  /** May stand in a row more than once. */
  many?: true
}

// The order holds within a palette group and in the insert list, which offers the group `form`. Stored rows name the
// tools by these ids, so an id never changes.
const CANON = {
  undo: { kind: 'button', icon: 'undo', label: 'tool.undo', group: 'back' },
  redo: { kind: 'button', icon: 'redo', label: 'tool.redo', group: 'back' },
  font: { kind: 'font', label: 'tool.font', group: 'type' },
  size: { kind: 'size', label: 'tool.size', group: 'type', cap: 'tool.size.demo', pick: 'tool.sizePick' },
  ink: { kind: 'colour', icon: 'format_color_text', label: 'tool.ink', group: 'type', mark: 'c' },
  marker: { kind: 'colour', icon: 'ink_highlighter', label: 'tool.marker', group: 'type', mark: 'm' },
  bold: { kind: 'mark', label: 'tool.bold', group: 'mark', mark: 'b', cap: 'tool.boldMark' },
  italic: { kind: 'mark', label: 'tool.italic', group: 'mark', mark: 'i', cap: 'tool.italicMark' },
  underline: { kind: 'mark', label: 'tool.underline', group: 'mark', mark: 'u', cap: 'tool.underlineMark' },
  strike: { kind: 'mark', label: 'tool.strike', group: 'mark', mark: 'd', cap: 'tool.strikeMark' },
  alignLeft: { kind: 'button', icon: 'format_align_left', label: 'tool.align.left', group: 'align', align: 'left' },
  alignCenter: { kind: 'button', icon: 'format_align_center', label: 'tool.align.center', group: 'align', align: 'center' },
  alignRight: { kind: 'button', icon: 'format_align_right', label: 'tool.align.right', group: 'align', align: 'right' },
  alignJustify: { kind: 'button', icon: 'format_align_justify', label: 'tool.align.justify', group: 'align', align: 'justify' },
  leading: { kind: 'size', icon: 'format_line_spacing', label: 'tool.leading', group: 'line', cap: 'tool.leading.demo', pick: 'tool.leadingPick' },
  h1: { kind: 'button', icon: 'format_h1', label: 'insert.h1', group: 'form', form: 'h1' },
  h2: { kind: 'button', icon: 'format_h2', label: 'insert.h2', group: 'form', form: 'h2' },
  h3: { kind: 'button', icon: 'format_h3', label: 'insert.h3', group: 'form', form: 'h3' },
  ul: { kind: 'button', icon: 'format_list_bulleted', label: 'insert.ul', group: 'form', form: 'ul' },
  ol: { kind: 'button', icon: 'format_list_numbered', label: 'insert.ol', group: 'form', form: 'ol' },
  todo: { kind: 'button', icon: 'checklist', label: 'insert.todo', group: 'form', form: 'todo' },
  table: { kind: 'button', icon: 'table', label: 'insert.table', group: 'form', form: 'table' },
  quote: { kind: 'button', icon: 'quote_block', label: 'insert.quote', group: 'form', form: 'quote' },
  rule: { kind: 'button', icon: 'horizontal_rule', label: 'insert.rule', group: 'form' },
  image: { kind: 'button', icon: 'image', label: 'insert.image', group: 'form' },
  chapterlink: { kind: 'button', icon: 'open_in_new', label: 'insert.chapterlink', group: 'form' },
  footnote: { kind: 'button', icon: 'footnote_mark', label: 'insert.footnote', group: 'form', hold: true },
  source: { kind: 'button', icon: 'quick_reference_all', label: 'insert.source', group: 'form', hold: true },
  text: { kind: 'button', icon: 'subject', label: 'insert.text', group: 'form', form: 'text' },
  tree: { kind: 'button', icon: 'menu_open', label: 'menu.chapterTree', group: 'view' },
  zoomIn: { kind: 'button', icon: 'zoom_in', label: 'menu.zoomIn', group: 'view' },
  zoomOut: { kind: 'button', icon: 'zoom_out', label: 'menu.zoomOut', group: 'view' },
  sheetColumns: { kind: 'list', icon: 'draft', label: 'tool.columns', group: 'view' },
  newNote: { kind: 'list', icon: 'sticky_note_2', label: 'notes.label', group: 'file' },
  newChapter: { kind: 'button', icon: 'note_add', label: 'menu.newChapter', group: 'file' },
  newSection: { kind: 'button', icon: 'create_new_folder', label: 'menu.newSection', group: 'file' },
  import: { kind: 'button', icon: 'download', label: 'import.menu', group: 'file' },
  export: { kind: 'button', icon: 'upload', label: 'export.menu', group: 'file' },
  sep: { kind: 'sep', label: 'tool.sep', group: 'order', many: true },
} as const satisfies Record<string, Tool>

export type ToolId = keyof typeof CANON
export const TOOLS: Readonly<Record<ToolId, Tool>> = CANON
const TOOL_IDS = Object.keys(TOOLS) as ToolId[]

const isTool = (id: unknown): id is ToolId => typeof id === 'string' && Object.hasOwn(TOOLS, id)
// An add-on need not be here now: its tool keeps its place.
const isAddedTool = (id: unknown): id is string => typeof id === 'string' && isAddedId(id)

/** The two rows of a set. */
export const ROWS = ['tools', 'box'] as const
export type BarRow = (typeof ROWS)[number]

export const BOX: readonly ToolId[] = ['font', 'size', 'sep', 'ink', 'marker', 'sep', 'bold', 'italic', 'underline', 'strike', 'sep', 'newNote']
const STANDARD: readonly ToolId[] = [
  'undo', 'redo', 'sep', 'font', 'size', 'sep', 'ink', 'marker', 'sep', 'bold', 'italic', 'underline', 'strike', 'sep',
  'alignLeft', 'alignCenter', 'alignRight', 'alignJustify', 'sep', 'newNote',
]
/** The sets that always exist; `toolset.<id>` names each. */
export const BARS = {
  standard: { tools: STANDARD, box: BOX },
  science: { tools: [...STANDARD.slice(0, -1), 'footnote', 'quote', 'source', 'sep', 'newNote'], box: BOX },
} as const satisfies Record<string, Record<BarRow, readonly ToolId[]>>
type DefaultSet = keyof typeof BARS
/** The set of a volume that names none or one this machine lacks; its rows stand in for an author's set too. */
export const BAR_FALLBACK: DefaultSet = 'standard'

const isDefaultSet = (id: unknown): id is DefaultSet => typeof id === 'string' && Object.hasOwn(BARS, id)

/** How many of the program's tools a row may hold: each once, and a separator between any two. */
const BAR_MOST = 2 * TOOL_IDS.length
/** How many sets there may be. */
export const SETS_MOST = TOOL_IDS.length

/** Whether a stored row can stand: known tools, each once. The empty row can. */
export function barOk(row: unknown): row is string[] {
  if (!Array.isArray(row) || row.filter(id => !isAddedTool(id)).length > BAR_MOST) return false
  return row.every((id, index) => (isTool(id) && TOOLS[id].many) || ((isTool(id) || isAddedTool(id)) && row.indexOf(id) === index))
}

/** A stored row without the tools nobody has any more. What is no list comes back as it was. */
export const barMend = (row: unknown): unknown => Array.isArray(row) ? row.filter(id => isTool(id) || isAddedTool(id)) : row

/** The row in force: the stored one, else the default of that set. */
export function barNow(stored: unknown, set?: string | null, row: BarRow = 'tools'): string[] {
  return [...(barOk(stored) ? stored : BARS[isDefaultSet(set) ? set : BAR_FALLBACK][row])]
}

/** Both rows of a stored set; what it lacks is the default of the set named `defaults`. */
export function setRows(stored: Partial<Record<BarRow, unknown>> | null | undefined, defaults?: string | null): Record<BarRow, string[]> {
  return { tools: barNow(stored?.tools, defaults, 'tools'), box: barNow(stored?.box, defaults, 'box') }
}

/** Whether a stored list of sets can stand; one bad set refuses the whole. */
export function setsOk(stored: unknown): stored is ToolSet[] {
  if (!Array.isArray(stored) || stored.length > SETS_MOST) return false
  return stored.every((set, index) => {
    if (!isRow(set) || typeof set.id !== 'string' || !set.id || stored.findIndex(other => other.id === set.id) !== index) return false
    const named = typeof set.name === 'string' && set.name.length >= 1 && set.name.length <= 60
    return (isDefaultSet(set.id) ? !Object.hasOwn(set, 'name') : named) && ROWS.every(row => set[row] === undefined || barOk(set[row]))
  })
}

/** A stored list of sets, each row mended. */
export function setsMend(stored: unknown): unknown {
  if (!Array.isArray(stored)) return stored
  return stored.map(set => isRow(set)
    ? { ...set, ...Object.fromEntries(ROWS.filter(row => set[row] !== undefined).map(row => [row, barMend(set[row])])) }
    : set)
}

/** A set with both rows filled. The author's own are `named`. */
export interface ToolSetNow extends Record<BarRow, string[]> { id: string; named: boolean; name?: string }

/** The sets in the order of their tabs: the program's, then the author's own. */
export function setsNow(stored: unknown): ToolSetNow[] {
  const list = (Array.isArray(stored) ? stored : []).filter(isRow) as unknown as ToolSet[]
  return [
    ...(Object.keys(BARS) as DefaultSet[]).map(id => ({ id, named: false, ...setRows(list.find(set => set.id === id), id) })),
    ...list.filter(set => !isDefaultSet(set.id)).map(set => ({ id: set.id, named: true, name: set.name, ...setRows(set) })),
  ]
}

/** A row of the set a volume names, else of the standard set as the author fitted it. */
export function barOfSet(stored: unknown, id: unknown, row: BarRow = 'tools'): string[] {
  const sets = setsNow(stored)
  return (sets.find(set => set.id === id) ?? sets.find(set => set.id === BAR_FALLBACK)!)[row]
}

/** A name for a new set: the given one, with the first number behind it that makes it free where it is taken. */
export function freeSetName(base: string, taken: readonly string[]): string {
  let free = base
  for (let count = 2; taken.includes(free); count++) free = `${base} ${count}`
  return free
}

/** The list to store: the author's own sets, the program's where fitted, and of each only the rows that differ. */
export function setsToStore(sets: readonly ToolSetNow[]): ToolSet[] {
  return sets.flatMap(set => {
    const fitted = ROWS.filter(row => set[row].join(' ') !== barNow(null, set.id, row).join(' '))
    if (!set.named && !fitted.length) return []
    return [{ id: set.id, ...(set.named && { name: set.name }), ...Object.fromEntries(fitted.map(row => [row, [...set[row]]])) }]
  })
}

/** The sets without an add-on's tools, or null where no row holds one. */
export function setsWithout(sets: readonly ToolSetNow[], addon: string): ToolSetNow[] | null {
  const isTheirs = (id: string) => id.startsWith(`${addon}/`)
  if (!sets.some(set => ROWS.some(row => set[row].some(isTheirs)))) return null
  return sets.map(set => ({ ...set, tools: set.tools.filter(id => !isTheirs(id)), box: set.box.filter(id => !isTheirs(id)) }))
}

/** A tool an add-on lays, drawn as a button. Its label may come in several languages. */
export interface AddedTool {
  id: string
  owner: string
  name: string
  label: string | Record<string, string>
  icon: string
  group: ToolGroup
  hold: boolean
  /** Null for a plain button; 'ask' where the add-on answers at each reading of the bar. */
  active: boolean | 'ask' | null
  /** Whether a press runs in the add-on's world of the page. */
  editor: boolean
}
/** Every tool there is now, as the main process lists them; null until the first list has come. */
export type ToolTable = readonly ({ id: string; owner?: undefined } | AddedTool)[] | null

/** A tool as it can be drawn now. */
export type ToolNow = (Tool & { owner?: undefined }) | (AddedTool & { kind: 'button' })

/** What a tool is: the program's own, an add-on's that is here now, or null. */
export function toolOf(id: unknown, table: ToolTable): ToolNow | null {
  if (isTool(id)) return TOOLS[id]
  const added = table?.find((tool): tool is AddedTool => tool.id === id && tool.owner !== undefined)
  return added ? { ...added, kind: 'button' } : null
}

/** The tools the palette offers. */
export const toolsOffered = (table: ToolTable): string[] => table?.map(tool => tool.id) ?? [...TOOL_IDS]

/** A row without the tools that cannot be drawn now. */
export const toolShown = (row: readonly string[], table: ToolTable): string[] => row.filter(id => toolOf(id, table))

/** A newly laid row with the tools of the old one that could not be drawn back at their old places. */
export function toolKeep(row: readonly string[], old: unknown, table: ToolTable): string[] {
  const kept = [...row]
  if (!Array.isArray(old)) return kept
  old.forEach((id, at) => {
    if (!toolOf(id, table) && !kept.includes(id)) kept.splice(at, 0, id)
  })
  return kept
}

import { join } from 'node:path'
import { isRow } from '../../../common/row'
import { TOOLS, type AddedTool, type Tool, type ToolId } from '../../../common/toolbar'
import { readJson } from '../../files'
import { HOME } from '../../place'
import { langs } from '../../settings'
import { harmless } from '../packages'
import { refusal, rowOne, rowShape } from './judging'
import { rowPoint, type Judged } from './rows'

// Two places take an add-on's rows without a menu around them: the toolbar, where the author lays its tools like the
// program's, and the list that a slash in the text opens.

/** Signs that the program drew for itself: a row with one would pass for the program's. */
const OWN_ICONS = ['quote_block', 'footnote_mark']
/** With these the insert list marks the sort that the paragraph has. */
const TICK_ICONS = ['check', 'done']

function foreignIcon(call: string, icon: unknown): void {
  if (OWN_ICONS.includes(icon as string)) throw refusal(call)(`"${icon}" is a sign of the program's own, not a Material Symbols name`)
}

const TOOL = 'tools.add()'
const wrongTool = refusal(TOOL)
const GROUPS = [...new Set(Object.values(TOOLS).map(({ group }) => group))]
type ToolRow = Judged & Pick<AddedTool, 'group'> & { hold?: true; active?: boolean | 'ask' }

function toolEntry(description: unknown, editor: boolean): ToolRow {
  const judging = { call: TOOL, fields: ['id', 'label', 'icon', 'group', 'hold', 'active'], editor, what: 'the tool' }
  const { given, entry } = rowOne(description, judging)
  rowShape(given, judging)
  foreignIcon(TOOL, entry.icon)
  const group = GROUPS.find(one => one === given.group)
  if (!group) throw wrongTool(`there is no group "${given.group}" in the palette — it has ${GROUPS.join(', ')}`)
  const { hold, active } = given
  if (hold !== undefined && typeof hold !== 'boolean') throw wrongTool('hold is true or false')
  if (active !== undefined && typeof active !== 'boolean' && !(editor && active === 'ask')) throw wrongTool('active is true or false, and a function of the place only in editor.js')
  return { ...entry, group, ...hold && { hold }, ...active !== undefined && { active: active as boolean | 'ask' } }
}

const tools = rowPoint<Pick<Tool, 'group' | 'label'>, ToolRow>({
  name: 'tools', point: 'tool', call: TOOL, file: 'addontools.json', door: 'toolAdd', judge: toolEntry,
  own: Object.entries(TOOLS).map(([id, { group, label }]) => ({ id, group, label })),
})

const INSERT = 'inserts.add()'
const wrongInsert = refusal(INSERT)
const MOST_WORDS = 20
type InsertRow = Judged & { also?: string[] }

function insertEntry(description: unknown, editor: boolean): InsertRow {
  const judging = { call: INSERT, fields: ['id', 'label', 'icon', 'also'], editor }
  const { given, entry } = rowOne(description, judging)
  rowShape(given, judging)
  foreignIcon(INSERT, entry.icon)
  if (TICK_ICONS.includes(entry.icon!)) throw wrongInsert(`"${entry.icon}" is the tick the list marks the paragraph's sort with, not an entry's sign`)
  const { also } = given
  if (also === undefined) return entry
  if (!Array.isArray(also) || also.length > MOST_WORDS || !also.every(word => harmless(word, 40) && !/\s/.test(word))) {
    throw wrongInsert(`also is a list of at most ${MOST_WORDS} words, each 1 to 40 harmless characters without a space`)
  }
  return { ...entry, also }
}

type Words = Pick<InsertRow, 'label' | 'also'>
const parted = (text: string): string[] => text.toLowerCase().split(/\s+/).filter(Boolean)

/** The words an entry answers to, in whatever language the author speaks. */
const insertWords = ({ label, also = [] }: Words): string[] =>
  [...new Set([...typeof label === 'string' ? [label] : Object.values(label), ...also].flatMap(parted))]

/** A sort of paragraph as the program offers it, in every language it ships. */
function ownInsert(id: ToolId, catalogues: readonly (readonly [lang: string, texts: Record<string, unknown>])[]): Words & { id: string } {
  const said = (key: string) => catalogues.flatMap(([lang, texts]) => typeof texts[key] === 'string' ? [[lang, texts[key]] as const] : [])
  return { id, label: Object.fromEntries(said(`insert.${id}`)), also: said(`insert.also.${id}`).flatMap(([, words]) => parted(words)) }
}

function ownInserts(): (Words & { id: string })[] {
  const catalogues = langs().map(lang => [lang, readJson(join(HOME, 'texts', `${lang}.json`), null)] as const).filter((one): one is [string, Record<string, unknown>] => isRow(one[1]))
  return (Object.keys(TOOLS) as ToolId[]).filter(id => TOOLS[id].group === 'form').map(id => ownInsert(id, catalogues))
}

const inserts = rowPoint<Words, InsertRow>({
  name: 'inserts', point: 'insert', call: INSERT, file: 'addoninserts.json', door: 'insertAdd', own: ownInserts(), judge: insertEntry, words: insertWords,
})

export const addTool = tools.lay
export const addInsert = inserts.lay
export const runTool = (id: unknown, ctx: Parameters<typeof tools.run>[2]): void => tools.run(id, null, ctx)
export const runInsert = (id: unknown, ctx: Parameters<typeof inserts.run>[2]): void => inserts.run(id, null, ctx)
export const toolEntries = () => tools.entries(({ group, hold = false, active = null }) => ({ group, hold, active }))
/** The words of the program's own sorts stand in the texts of the window. */
export const insertEntries = () => inserts.entries((_row, { held = [] }) => ({ words: held })).map(entry => 'owner' in entry ? entry : { id: entry.id })

// How an add-on and what it brings are named, wherever a name is stored or travels, and what its manifest says of it.

const NAME = '[a-z0-9][a-z0-9-]{1,63}'
const ADDON_ID = new RegExp(`^(?=.{5,64}$)${NAME}\\.(?!part$)${NAME}$`)
const ITEM_NAME = new RegExp(`^${NAME}$`)

/** Whether a text can name an add-on: `<publisher>.<name>`. */
export const isAddonId = (id: string): boolean => ADDON_ID.test(id)

/** Whether a text can name something that an add-on brings, within that add-on. */
export const isItemName = (name: string): boolean => ITEM_NAME.test(name)

/** Whether an id is that of something an add-on brings: the add-on's id, a slash and the name. */
export function isAddedId(id: string): boolean {
  const [addon, name, ...more] = id.split('/')
  return !more.length && name !== undefined && isAddonId(addon) && isItemName(name)
}

/** Whether a text can name a sign of the icon typeface; whether the sign is there is not asked. */
export const isIcon = (name: string): boolean => /^[a-z0-9_]{1,40}$/.test(name)

/** What an add-on may ask for. What hands it only its own data needs no permission. */
export const NEEDS = ['workspace', 'writing:read', 'writing:suggest', 'writing:write', 'net'] as const
export type Need = (typeof NEEDS)[number]

/** One value that the author sets for an add-on. */
export type AddonRow = { id: string; label: string; group?: string; hint?: string; /** Asked right after the first install. */ first?: boolean } & (
  | { type: 'switch'; default: boolean }
  | { type: 'segment' | 'select'; default: string; options: { value: string; label: string }[] }
  | { type: 'number'; default: number; min: number; max: number; /** Values to pick from beside the field. */ offer?: number[] }
  | { type: 'text'; default: string }
)
export type AddonValue = AddonRow['default']

/** The rows under their headings, in the order of each one's first row; those without a heading lead. */
export function rowGroups(rows: readonly AddonRow[]): [heading: string, rows: AddonRow[]][] {
  const groups = new Map<string, AddonRow[]>([['', []]])
  for (const row of rows) groups.set(row.group ?? '', [...groups.get(row.group ?? '') ?? [], row])
  return [...groups].filter(([, rows]) => rows.length)
}

type Colours = Record<string, string>

/** An add-on's manifest as it was accepted, with its texts in the interface language. */
export type Manifest = {
  id: string
  title: string
  description: string
  version: string
  author: string
  /** The least version of each product it runs on, as `>=1.2.3`. */
  engines: Record<string, string>
  icon: string
  needs: { need: Need; why: string }[]
  platforms: string[]
  settings?: { category?: { title: string }; rows: AddonRow[] }
  /** Rows that are set for each volume. */
  book?: { category: { title: string }; rows: AddonRow[] }
  panel?: { icon: string; label: string; about: string }
  worker?: true
  themes?: { id: string; name: string; light: Colours; dark: Colours }[]
  /** `draw`: only for drawing elements, and in no list of typefaces. */
  fonts?: { id: string; name: string; cuts: Partial<Record<'regular' | 'bold' | 'italic' | 'bolditalic', string>>; draw?: true }[]
  /** The names under which it answers other add-ons, and the add-ons it reads from where they are there. */
  provides?: string[]
  uses?: Record<string, string>
}

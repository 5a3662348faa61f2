import type { Manifest } from '../../../common/addons'
import { isRow } from '../../../common/row'
import { failed, type AddonEntry } from '../../../common/records'
import { api, capped } from '../../page'
import { MOST_TITLE, type ShelfAnswer } from '../rail'
import { rooms } from '../rooms'

// What the main process last said of the add-ons. It owns them; this place only draws its answers and asks again.

type Shelf = Extract<Awaited<ReturnType<typeof api.addon.list>>, { addons: unknown }>
/** An add-on on offer that is not installed. */
export interface Offered { name: string; manifest: Manifest; url: string; verified: boolean }

/** What a stranger's words are cut to, in characters. A longer one came past every reader of manifests. */
export const MOST = { title: MOST_TITLE, icon: 40, name: 64, author: 60, line: 200, version: 20 }

export const held = {
  shelf: { addons: [], rail: [], panels: [], categories: [] } as Shelf,
  /** The last reading failed, and the rows are those of the last good one. */
  unread: false,
  offers: [] as Offered[],
  updates: {} as Record<string, { version: string; url: string }>,
  /** The catalogue did not come, which is no empty one. */
  catalogBroke: false,
  /** The pages that explain refusals, by the codes that stand on cards. */
  pages: new Map<string, string | null>(),
  /** The add-on that is being fetched or written. */
  coming: null as string | null,
  /** It is still being fetched, and the author may give it up. */
  fetching: false,
}

export const manifestOf = ({ manifest }: { manifest?: unknown }): Manifest | null => isRow(manifest) ? manifest as unknown as Manifest : null
export const rowOf = (name: string): AddonEntry | undefined => held.shelf.addons.find(row => row.name === name)

/** The one name under which an add-on is shown and read out: its title, else its id. */
export const titleOf = (row: { name: string; manifest?: unknown }): string =>
  capped(String(manifestOf(row)?.title ?? ''), MOST.title).trim() || capped(row.name, MOST.title)
export const titleById = (name: string): string => titleOf(rowOf(name) ?? held.offers.find(offer => offer.name === name) ?? gone.get(name) ?? { name })

/** The rows of add-ons that have gone: steps back over what one wrote still name it. */
const gone = new Map<string, AddonEntry>()
export function takeShelf(shelf: Shelf): void {
  for (const row of held.shelf.addons) gone.set(row.name, row)
  held.shelf = shelf
}

/** What is known of an add-on before the shelf is read again, which may fail. */
export function keepKnown(name: string, on: boolean | 'gone'): void {
  const { addons } = held.shelf
  takeShelf({ ...held.shelf, addons: on === 'gone' ? addons.filter(row => row.name !== name) : addons.map(row => row.name === name ? { ...row, on } : row) })
}

/** Reads the shelf, paints, and answers what came, a refusal too. */
export async function readShelf(): Promise<ShelfAnswer> {
  let answer: Awaited<ReturnType<typeof api.addon.list>>
  try {
    answer = await api.addon.list()
  } catch (fault) {
    answer = { error: { code: 'none', message: String(fault) } }
  }
  held.unread = failed(answer)
  if (failed(answer)) console.error('the add-ons could not be read:', answer.error.message ?? answer.error.code)
  else {
    takeShelf(answer)
    await Promise.all(answer.addons.map(({ error }) => error && pageOf(error.code)))
  }
  rooms.addons.paint()
  return answer as ShelfAnswer
}

/** The page that explains a refusal, or null. */
export async function pageOf(code: string): Promise<string | null> {
  if (!held.pages.has(code)) held.pages.set(code, await api.addon.page(code).catch(() => null))
  return held.pages.get(code)!
}

/** Asks what the catalogue offers. On the way in and after every deed, never at a painting: it is a way over the network. */
export async function readCatalog(): Promise<void> {
  const answer = await api.addon.catalog().catch((fault: Error) => ({ error: { code: 'net', message: fault.message } }))
  held.catalogBroke = failed(answer)
  held.offers = failed(answer) ? [] : answer.addons as unknown as Offered[]
  held.updates = failed(answer) ? {} : answer.updates
  rooms.addons.paint()
}

import type { AddonRow, AddonValue, Manifest } from '../../../common/addons'
import { railOk } from '../../../common/panels'
import { failed, type AddonEntry } from '../../../common/records'
import { api, askDialog, capped, notify, run, showStrip, t } from '../../page'
import { setRailFrom } from '../rail'
import { rooms } from '../rooms'
import { settings, state } from '../state'
import { held, manifestOf, MOST, pageOf, readCatalog, readShelf, rowOf, titleById, titleOf } from './shelf'

// The one road by which an add-on comes in, wherever it begins. The main process judges the archive, the author reads
// what it may do, and only then is anything written.

interface Offer {
  ticket: number
  name: string
  manifest: Manifest
  from: 'catalog' | 'file'
  sealed: boolean
  replacing: { version: string | null; older: boolean } | null
  asks: boolean
}
interface Refusal { code: string; field?: string; repo?: string; message?: string }

/** The refusals with a sentence of their own, `addon.broke.<code>`. */
const BROKE = new Set([
  'noRelease', 'net', 'zip', 'busy', 'stale', 'disk', 'trash', 'CX001', 'CX002', 'CX003', 'CX004', 'CX005', 'CX006', 'CX007', 'CX008', 'CX010', 'CX012',
  'CX013', 'CX014', 'CX015', 'CX016', 'CX017', 'CX018', 'CX019', 'CX020', 'CX021', 'CX022', 'CX023', 'CX028',
])

/** Says why an add-on did not come in, and leads to the page that explains it where there is one. */
export async function sayRefused({ code: given, field, repo, message }: Refusal): Promise<void> {
  const code = BROKE.has(given) ? given : 'broke'
  const page = code.startsWith('CX') ? await pageOf(code) : null
  const values = { field: capped(field ?? repo ?? '', MOST.name), message: capped(message ?? '', MOST.line) }
  showStrip(`addon.broke.${code}`, values, page ? { label: `${t('addon.error.code', { code })}, ${t('addon.error.more')}`, act: () => openPage(page) } : null)
}

export const openPage = (page: string): void => void run('Opening a page', api.openWeb(page))

/** Shows what an add-on may do, before any of its code runs. `from` is the version it replaces. */
export async function agrees(manifest: Manifest, { alien, from = '', older = false, here = false }: { alien: boolean; from?: string; older?: boolean; here?: boolean }): Promise<boolean> {
  const { title, author, version, description, icon, needs, panel } = manifest
  return await askDialog('addon', {
    offer: {
      title: capped(title, MOST.title), author: capped(author, MOST.author), version: capped(version, MOST.version), description: capped(description, MOST.line),
      icon: capped(icon, MOST.icon), needs, panel: Boolean(panel), alien, from: capped(from, MOST.version), older, here,
    },
  }) === true
}

/** Brings an add-on in: the one of this id from the catalogue, else the archive at a path. */
export async function bringAddon(url: string, name: string | null = null): Promise<void> {
  const looked = await whileComing(name, () => api.addon.inspect(url, name), true)
  if (failed(looked) && looked.error.code === 'stopped') return
  if (failed(looked)) return sayRefused({ ...looked.error, ...name && { repo: titleById(name) } })
  const { ticket, name: id, manifest, from, sealed, replacing, asks } = looked.offer as unknown as Offer
  // A stranger's archive may carry the id of an add-on that the author trusts.
  if ((asks || from !== 'catalog' || replacing?.older) && !await agrees(manifest, { alien: from !== 'catalog' && !sealed, from: replacing?.version ?? '', older: replacing?.older })) return

  const answer = await whileComing(id, () => api.addon.install(ticket))
  const refusal = failed(answer) ? answer.error as Refusal : null
  if (refusal) await sayRefused(refusal)
  const row = 'addon' in answer ? answer.addon : null
  if (!row && !replacing) return
  // Whichever version stands there now, its script in the text has to begin anew, and its workspace with it.
  if (replacing) api.editor.drop(id)
  await setRailFrom({ answer: await readShelf(), glow: row?.on ? id : null })
  if (replacing && state.view === 'addon' && state.addon === id) await run('Add-on', rooms.workspace.openAddon(id))
  if (row && !refusal) await welcome(rowOf(id) ?? row, !replacing)
  await readCatalog()
}

/** The card says that its add-on is on the way: a large one is long in coming, and long in being written. */
async function whileComing<T>(name: string | null, work: () => Promise<T>, fetching = false): Promise<T> {
  // What is dropped meanwhile is refused, and the card goes on saying so.
  if (name === null || held.coming !== null) return work()
  Object.assign(held, { coming: name, fetching })
  rooms.addons.paint()
  try {
    return await work()
  } finally {
    held.coming = null
    rooms.addons.paint()
  }
}

/** What an add-on asks at its first coming is set up at once; any other only says that it is there. */
async function welcome(row: AddonEntry, first: boolean): Promise<void> {
  const rows = rowsOf(row).filter(one => one.first === true)
  if (first && (rows.length || manifestOf(row)?.panel)) await openSetup(row, rows, true)
  else notify({ text: t('addon.took', { name: titleOf(row) }) })
}

/** The values that the author sets for an add-on. */
export function rowsOf(row: { manifest?: unknown }): AddonRow[] {
  const rows = manifestOf(row)?.settings?.rows
  return Array.isArray(rows) ? rows : []
}

/** Opens the settings of an add-on; `general` asks whether its panel goes into the side column, too. */
export async function openSetup(row: AddonEntry, rows: AddonRow[], general = false): Promise<void> {
  const { name, verified } = row
  const { author = '', version = '', icon = '', panel } = manifestOf(row) ?? {}
  await askDialog('addonSetup', {
    name, title: titleOf(row), author: capped(author, MOST.author), version: capped(version, MOST.version), icon: capped(icon, MOST.icon),
    verified: verified === true, rows, values: (await api.addon.values(name) ?? {}) as Record<string, AddonValue>,
    panel: general && panel ? { label: capped(panel.label, MOST.title) } : null, laid: railOk(settings.panels) && settings.panels.includes(name),
  })
}

/** One after the other: the main process judges one archive at a time, and each has its own question. */
export async function bringArchives(paths: readonly string[]): Promise<void> {
  for (const path of paths) await bringAddon(path)
}

export async function pickArchives(): Promise<void> {
  await bringArchives(await api.pickAddon(t('addon.pick')))
}

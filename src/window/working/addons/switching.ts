import type { Manifest } from '../../../common/addons'
import { PANEL_OWN, panelsFrom, railNow, railOk } from '../../../common/panels'
import { failed, type AddonEntry } from '../../../common/records'
import { setsNow, setsToStore, setsWithout } from '../../../common/toolbar'
import { api, askDialog, notify, showStrip, t } from '../../page'
import { change } from '../paint'
import { dropScript, setRailFrom } from '../rail'
import { rooms } from '../rooms'
import { settings, state } from '../state'
import { goto } from '../views'
import { held, keepKnown, readCatalog, readShelf, rowOf, titleById, titleOf } from './shelf'
import { agrees, bringArchives, sayRefused } from './taking'

// An add-on switched, thrown away or read anew, and how the window follows.

export async function toggleAddon(row: AddonEntry, on: boolean): Promise<void> {
  const { name } = row
  let answer = await api.addon.toggle(name, on)
  // Nobody has read yet what it may do: what lies there was laid by hand, and verified by no one.
  while ('asks' in answer) {
    const manifest = answer.asks.manifest as unknown as Manifest
    if (!await agrees(manifest, { alien: true, here: true })) return
    answer = await api.addon.toggle(name, on, manifest.needs.map(({ need }) => need))
  }
  if (failed(answer)) return showStrip('addon.switch.broke', { name: titleOf(row) })
  await afterSwitch(name, on)
}

/** The add-ons whose question stands: who writes one saves on meanwhile, and is asked once. */
const asked = new Set<string>()

/** The files of an add-on ask for more than the author agreed to. It stands still until they have answered; a no switches it off. */
async function askAgain(row: AddonEntry): Promise<void> {
  const { name } = row
  if (asked.has(name)) return
  asked.add(name)
  try {
    await toggleAddon(row, true)
    if (rowOf(name)?.grew) return await toggleAddon(row, false)
  } finally {
    asked.delete(name)
  }
  if (state.view === 'addon' && state.addon === name) await rooms.workspace.openAddon(name)
}

/** A switch has turned, by the author's hand or in another program. */
export async function afterSwitch(name: string, on: boolean): Promise<void> {
  keepKnown(name, on)
  if (!on) leave(name)
  await setRailFrom({ answer: await readShelf(), ...on ? { glow: name } : { gone: name } })
  const row = rowOf(name)
  if (on && row?.on && row.manifest && !row.error) notify({ text: t('addon.on', { name: titleOf(row) }) })
  if (!on && row?.fell) showStrip('addon.fell', { name: titleOf(row) }, { label: t('addon.fell.show'), act: () => rooms.addons.openAddons() })
}

/** Takes away what an add-on left on the desk. Where the author stands in its workspace, the way back no longer leads there. */
function leave(name: string): void {
  // Before the shelf is read: the script may be what has just held the author up.
  dropScript(name)
  rooms.desk.dropSuggestionsOf(name)
  if (state.addon !== name) return
  state.addon = null
  if (state.view !== 'addon') return
  goto(state.book ? 'manuscript' : 'books')
  goto('addons')
}

export async function removeAddon(row: AddonEntry): Promise<void> {
  const { name } = row
  const title = titleOf(row)
  const sure = await askDialog('confirm', {
    title: 'dialog.dropAddon.title', body: 'dialog.dropAddon.body', values: { name: title }, confirm: 'dialog.dropAddon.confirm', severe: true,
  })
  if (!sure) return
  const answer = await api.addon.remove(name)
  if (!('name' in answer)) {
    // An update of it is on its way, and nothing was touched.
    if (answer.error.code === 'busy') return sayRefused(answer.error)
    if (answer.error.code === 'unknown') showStrip('addon.notThere', { name: title })
    else await sayRefused(answer.error)
    // It was taken down on its way out, and all of it has to come back.
    return refreshAddons(false)
  }
  keepKnown(name, 'gone')
  leave(name)
  await forget(name)
  await setRailFrom({ answer: await readShelf(), gone: name })
  const { error } = answer as { error?: { code: string } }
  showStrip(error?.code === 'trash' ? 'addon.dropped.kept' : 'addon.dropped', { name: title })
  await readCatalog()
}

/** Takes an add-on's panel out of the rail and its tools out of every set. One that is only off keeps its places. */
async function forget(name: string): Promise<void> {
  const { panels } = settings
  if (railOk(panels) && panels.includes(name) && !PANEL_OWN.some(({ id }) => id === name)) {
    const rest = panels.filter(id => id !== name)
    await change('panels', rest.join(' ') === railNow(null, panelsFrom()).join(' ') ? null : rest)
  }
  const sets = setsWithout(setsNow(settings.toolsets), name)
  if (sets) await change('toolsets', setsToStore(sets))
}

/** The add-on in whose workspace the author stands. */
const here = (): string | null => state.view === 'addon' ? state.addon : null
const runs = (name: string | null): boolean => {
  const row = name === null ? undefined : rowOf(name)
  return Boolean(row?.on && row.manifest && !row.error)
}

/** Builds every add-on anew from what lies on the disk now. With `said`, by the author's press, archives lying there come in, too. */
export async function refreshAddons(said: boolean): Promise<void> {
  const name = here()
  const ran = runs(name)
  await api.addon.reload()
  const answer = await readShelf()
  await setRailFrom({ answer, again: true })
  // Who writes an add-on saves its manifest broken and mended again. Nobody is left before an empty place.
  if (name !== null && here() === name && runs(name) !== ran) {
    const error = rowOf(name)?.error
    if (!ran) await rooms.workspace.openAddon(name)
    else if (error) await sayRefused(error)
  }
  if (said && !failed(answer)) notify({ text: t('addon.reloaded') })
  for (const row of held.shelf.addons.filter(({ grew }) => grew)) await askAgain(row)
  await readCatalog()
  if (said) await bringArchives(await api.addon.archives())
}

/** The theme in use went with its add-on. Where that was removed, its own strip says enough. */
export async function sayThemeGone({ name: theme, owner }: { name: string; owner?: string }, paper: string): Promise<void> {
  await readShelf()
  if (owner && rowOf(owner)) notify({ text: t('addon.themeGone', { theme, name: titleById(owner), paper }) })
}

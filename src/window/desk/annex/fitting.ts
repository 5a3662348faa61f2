import { railKeep, railNow } from '../../../common/panels'
import { failed, type AddonEntry } from '../../../common/records'
import { api, askDialog, run } from '../../page'
import { change, panels, settings } from '../../working'
import { tune } from './parts'

// The way into the dialog that lays the panels into the rail.

/** The titles of the add-ons that bring a panel, by their ids. The dialog's window has no other way to learn them. */
async function titlesOf(ids: readonly string[]): Promise<Record<string, string>> {
  if (!ids.length) return {}
  const shelf = await api.addon.list().catch(() => null)
  if (!shelf || failed(shelf)) return {}
  const titleOf = ({ name, manifest }: AddonEntry) => String((manifest as { title?: string } | null)?.title ?? name)
  return Object.fromEntries(shelf.addons.filter(({ name }) => ids.includes(name)).map(addon => [addon.name, titleOf(addon)]))
}

/** Has the author lay the rail, and stores what was laid; the program's own order is stored as none. */
export async function fitPanels(): Promise<void> {
  const extra = [...panels].filter(([, panel]) => panel.from !== 'program')
  const answer = await askDialog('panels', {
    panels: settings.panels, extra: Object.fromEntries(extra),
    addons: await titlesOf(extra.map(([, { from }]) => from)),
  })
  if (!Array.isArray(answer?.panels)) return
  const laid = railKeep(answer.panels, settings.panels, panels)
  await change('panels', laid.join(' ') === railNow(null, panels).join(' ') ? null : laid)
}

tune.addEventListener('click', () => void run('Fitting the annex', fitPanels()))

// The panels of the annex, and the order in which the author lays them into its rail.

import { isAddonId, isItemName } from './addons'

/** A panel. The program's own `label` and `about` are text keys, an add-on's are its words. */
export interface Panel {
  icon: string
  label: string
  about: string
  /** 'program', or the id of the add-on that brings it. */
  from: string
  /** A picture for the panels dialog, by its file name. */
  preview: string | null
}
/** Every panel there is now, by its id, in the order they were laid. An add-on's panel bears the add-on's own id. */
export type Panels = ReadonlyMap<string, Panel>
/** A panel as the main process lists it. */
export interface PanelEntry { id: string; owner: string; value: { icon: string; label: string; about: string; preview?: string | null } }

/** The program's own panels. */
export const PANEL_OWN: readonly PanelEntry[] = [
  { id: 'finds', owner: 'program', value: { icon: 'manage_search', label: 'panel.finds', about: 'panel.finds.about' } },
]

// Only the form: an add-on that is switched off keeps its place in the rail.
const isPanelId = (id: string): boolean => isItemName(id) || isAddonId(id)

/** The panels out of the main process's list; the program's own where there is none. */
export function panelsFrom(entries?: unknown): Panels {
  const list = Array.isArray(entries) ? entries as PanelEntry[] : PANEL_OWN
  return new Map(list.map(({ id, owner, value: { icon, label, about, preview } }) =>
    [owner === 'program' ? id : owner, { icon, label, about, from: owner, preview: preview ?? null }]))
}

/** A panel's words; `text` looks up the program's own. */
export const panelText = (panel: Panel, field: 'label' | 'about', text: (key: string) => string): string =>
  panel.from === 'program' ? text(panel[field]) : panel[field]

/** A stored rail order less what cannot stand in one. What is no list comes back as it was. */
export function railMend(stored: unknown): unknown {
  if (!Array.isArray(stored)) return stored
  return stored.filter((id, index) => typeof id === 'string' && isPanelId(id) && stored.indexOf(id) === index)
}

export const railOk = (stored: unknown): stored is string[] =>
  Array.isArray(stored) && (railMend(stored) as string[]).length === stored.length

/** The order in force: the author's, else the program's own panels. An empty list is an empty rail. */
export function railNow(stored: unknown, panels: Panels): string[] {
  return railOk(stored) ? [...stored] : [...panels.keys()].filter(id => panels.get(id)!.from === 'program')
}

/** What the rail shows: the panel of an add-on that is off has no button. */
export const railShown = (stored: unknown, panels: Panels): string[] => railNow(stored, panels).filter(id => panels.has(id))

/** An order laid without the panels that are off now, with these back at their old places. */
export function railKeep(laid: readonly string[], stood: unknown, panels: Panels): string[] {
  const rail = [...laid]
  railNow(stood, panels).forEach((id, index) => {
    if (!panels.has(id) && !rail.includes(id)) rail.splice(index, 0, id)
  })
  return rail
}

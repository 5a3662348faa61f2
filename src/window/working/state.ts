import { themeOf, type Mode } from '../../common/colours'
import { panelsFrom, type Panels } from '../../common/panels'
import type { Palette, ProjectSummary, VolumeRecord } from '../../common/records'
import { DEFAULTS, type Settings } from '../../common/settings'
import { modeNow } from '../page'

// Where the author stands in the working window, and what every view of it reads. The window's one page holds it; the
// views change it through `goto`, `change` and the ways in beside them, never by hand.

export type ViewName = 'books' | 'manuscript' | 'addons' | 'addon'

export interface Place {
  view: ViewName
  /** The add-on whose workspace the view `addon` means. Kept when the author leaves it. */
  addon: string | null
}

export const state: Place & {
  project: ProjectSummary | null
  /** A volume is open only inside an open project. */
  book: VolumeRecord | null
  /** Whether the settings window asked for from here stands. */
  settingsOpen: boolean
} = { view: 'books', project: null, book: null, addon: null, settingsOpen: false }

/** This window's copy of the settings. Written key by key by `change`, and whole by every broadcast. */
export const settings: Settings = { ...DEFAULTS }
export function takeSettings(all: Settings): void {
  Object.assign(settings, all)
}

/** Where the author stands is written as a setting, but nothing draws it: a change of view has painted already. */
export const UNDRAWN: ReadonlySet<string> = new Set<keyof Settings>(['lastPlace', 'lastView'])

/** The projects of the library as last read. */
export let projects: readonly ProjectSummary[] = []
export function takeProjects(list: readonly ProjectSummary[]): void {
  projects = list
}

/** The palettes that can be used, the program's first. */
export let palettes: readonly Palette[] = []
export function takePalettes(list: readonly Palette[]): void {
  palettes = list
}

export const currentPalette = (): Palette => themeOf(palettes, settings.theme)!
export const currentMode = (): Mode => modeNow(settings.mode)

/** The panels there are for the annex: the program's own until the add-ons were read. */
export let panels: Panels = panelsFrom()
export function takePanels(entries?: unknown): void {
  panels = panelsFrom(entries)
}

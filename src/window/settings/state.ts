import type { Api } from '../../common/bridge'
import { themeOf } from '../../common/colours'
import type { Plain } from '../../common/port'
import type { Contribution, Palette } from '../../common/records'
import { DEFAULTS, type Settings } from '../../common/settings'
import { api, applyTheme, modeNow } from '../page'
import type { Zone } from './row'

// What the window holds. Controls keep no copy of a value: they ask these records each time they are brought up to date.

export type Context = Awaited<ReturnType<Api['settings']['context']>>

export const state = {
  stored: DEFAULTS as Settings,
  born: DEFAULTS as Settings,
  ctx: {
    version: '', updates: false, appDir: '', project: null, books: [], bookDir: null, zone: null, cat: null, categories: [],
    backup: { every: [], keep: [], keepMin: NaN, keepMax: NaN, age: [] },
  } as Context,
  /** The program's first, then the add-ons'; none with a fault. */
  palettes: [] as Palette[],
  languages: [] as string[],
  grammar: { has: true, busy: false, weight: 0 },
  checks: [] as Contribution[],
  /** By add-on, the values of each that brings a category. */
  addonValues: {} as Record<string, Record<string, Plain>>,
  zone: 'general' as Zone,
  chosen: { general: 'ui', project: 'project' } as Record<Zone, string>,
  /** What is searched for in the whole window, and within each category. */
  findAll: '',
  catFind: {} as Record<string, string>,
}

/** The palette the window is painted in: the author's, or the program's first while that one is gone. */
export const paletteShown = (): Palette | undefined => themeOf(state.palettes, state.stored.theme) ?? undefined

export function applyPalette(): void {
  const palette = paletteShown()
  if (palette) applyTheme(palette, modeNow(state.stored.mode))
}

/** Reads the values of every add-on in the rail afresh. */
export async function revalue(): Promise<void> {
  const owners = state.ctx.categories.flatMap(({ owner }) => typeof owner === 'string' ? [owner] : [])
  state.addonValues = Object.fromEntries(await Promise.all(owners.map(async owner => [owner, await api.addon.values(owner) ?? {}] as const)))
}

// ---- Bringing what is on screen up to date ----

let refreshers: (() => void)[] = []

/** Registers what brings a control, a mark or a condition on screen up to date. */
export const follow = (update: () => void): void => { refreshers.push(update) }
/** Brings everything on screen up to date in place; nothing is rebuilt, so focus and caret stay. */
export const refresh = (): void => { for (const update of refreshers) update() }
/** Forgets what was on screen, before the pane is painted anew. */
export const forgetScreen = (): void => { refreshers = [] }

/** Waits for what a click or a message began, so that no failure is lost. */
export async function run(pending: unknown): Promise<void> {
  try {
    await pending
  } catch (fault) {
    console.error('The settings window stumbled:', (fault as Error | null)?.stack ?? fault)
  }
}

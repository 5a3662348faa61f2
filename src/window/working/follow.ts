import type { Settings } from '../../common/settings'
import { breakName } from '../../common/typeset'
import { addedFonts, api, faceOf, loadTexts, loadUserFonts, onSystemMode, readPalettes, run, setCommands, setKeys, userFonts } from '../page'
import { paint } from './paint'
import { setRailFrom, type ShelfAnswer } from './rail'
import { rooms } from './rooms'
import { currentPalette, palettes, settings, state, takePalettes, takeSettings, UNDRAWN } from './state'

// What changes elsewhere, in another window or by an add-on, and how this window follows.

/** Settings written in any window, this one included. Only what moves a break pours the sheets. */
async function followSettings(all: Settings): Promise<void> {
  const keys = Object.keys(all) as (keyof Settings)[]
  const changed = keys.filter(key => JSON.stringify(settings[key]) !== JSON.stringify(all[key]))
  const breaks = breakName(state.book, settings.bookFont)
  takeSettings(all)
  if (changed.length && changed.every(key => UNDRAWN.has(key))) return
  // Before the paint, so that menus show the keys in force.
  setKeys(all.keys)
  if (changed.includes('lang')) {
    await loadTexts(all.lang, api.texts)
    // An add-on's own title is in the language its shelf was read in.
    void run('Add-ons', rooms.addons.reload().then(answer => setRailFrom({ answer: answer as ShelfAnswer | undefined })))
  }
  paint()
  if (breaks !== breakName(state.book, settings.bookFont)) rooms.desk.repaginate()
  if ((['grammar', 'spelling', 'checks'] as const).some(key => changed.includes(key))) rooms.desk.checksSwitched()
}

async function followFonts(): Promise<void> {
  const measured = () => JSON.stringify([faceOf(settings.bookFont), userFonts, addedFonts()])
  const before = measured()
  await loadUserFonts()
  paint()
  if (measured() !== before) rooms.desk.repaginate()
}

async function followPalettes(): Promise<void> {
  // The start reads all of them by itself.
  if (!palettes.length) return
  const before = currentPalette()
  await takeUsable()
  paint()
  if (before.owner && currentPalette().id !== before.id) rooms.addons.sayThemeGone(before)
}

/** Reads the palettes; a window without any cannot be painted. */
export async function takeUsable(): Promise<void> {
  const list = await readPalettes()
  if (!list.length) throw new Error('No usable palette in palettes.json.')
  takePalettes(list)
}

export function watchChanges(): void {
  api.settings.onChanged(all => void run('Settings', followSettings(all)))
  api.keys.onChanged(() => void run('Shortcuts', api.keys.commands().then(setCommands)))
  api.fonts.onChanged(() => void run('Fonts', followFonts()))
  api.onPalettes(() => void run('Themes', followPalettes()))
  onSystemMode(() => { if (settings.mode === 'auto') paint() })
}

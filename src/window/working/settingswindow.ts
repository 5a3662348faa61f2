import { api, run } from '../page'
import { paintFrame } from './paint'
import { rooms } from './rooms'
import { state } from './state'
import { reloadAll } from './views'

/**
 * Opens the settings over this window and waits until they close: on a zone and a category where these are named,
 * else where they were left. A second ask while they stand does nothing.
 */
export async function openSettings(zone: 'project' | 'general' | null = null, cat: string | null = null): Promise<void> {
  if (state.settingsOpen) return
  state.settingsOpen = true
  paintFrame()
  // What text stands in a typeface, and what a backup copies, is read from the files.
  void run('Saving', rooms.desk.saveChapter())
  try {
    await api.settings.open(state.project?.dir ?? null, state.book?.dir ?? null, zone, cat)
  } finally {
    state.settingsOpen = false
    paintFrame()
    document.getElementById('gear')!.focus()
  }
  // Titles written there are read again.
  await reloadAll()
}

export function watchGear(): void {
  document.getElementById('gear')!.addEventListener('click', () => void run('Settings', openSettings()))
}

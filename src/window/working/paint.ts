import type { Plain } from '../../common/port'
import { api, applyTexts, applyTheme, faceOf, loadTexts, t } from '../page'
import { rooms } from './rooms'
import { currentMode, currentPalette, palettes, settings, state, UNDRAWN } from './state'
import { paintZoom } from './zoomsign'

/** Paints the whole window. Every change ends here, so the order is fixed and nothing in it waits. */
export function paint(): void {
  // Something changed elsewhere while the window still starts; the start paints by itself.
  if (!palettes.length) return
  applyTheme(currentPalette(), currentMode())
  paintBookFont()
  applyTexts()
  paintFrame()
  rooms.shelf.paint()
  rooms.addons.paint()
  rooms.desk.paint()
  // After the views: it measures the section that was just shown.
  rooms.workspace.paintWorkspace()
  rooms.desk.placePanel()
  paintZoom()
}

/** The author's book face, wherever a page draws text of the manuscript. */
function paintBookFont(): void {
  document.documentElement.style.setProperty('--face-book', faceOf(settings.bookFont) ?? "'Merriweather', serif")
}

let titled = ''

/** Rail, standing view, menus and the window's title. */
export function paintFrame(): void {
  paintRail()
  document.getElementById('gear')!.setAttribute('aria-expanded', String(state.settingsOpen))
  for (const view of document.querySelectorAll<HTMLElement>('.view[data-view]')) view.hidden = view.dataset.view !== state.view
  rooms.desk.paintMenubar()
  const name = [state.project?.name, state.book?.title].filter(Boolean).join(' · ')
  const title = name ? t('window.title', { name }) : t('window.titlePlain')
  if (title === titled) return
  document.title = titled = title
  api.window.title(title)
}

/** Marks the sign of the place that stands. The rail leads to the shelf of a project; the manuscript has none there. */
export function paintRail(): void {
  for (const button of document.querySelectorAll<HTMLElement>('.rail :is([data-goto], [data-addon])')) {
    const { goto, addon } = button.dataset
    if (goto === 'books') button.hidden = !state.project
    if (goto ? goto === state.view : state.view === 'addon' && addon === state.addon) button.setAttribute('aria-current', 'page')
    else button.removeAttribute('aria-current')
  }
}

/** Writes one setting and paints with it. A refused value changes nothing; a failure is logged and goes no further. */
export async function change<Key extends keyof typeof settings>(key: Key, value: (typeof settings)[Key]): Promise<void> {
  try {
    if (!await api.settings.set(key, value as Plain)) return
    settings[key] = value
    if (key === 'lang') await loadTexts(settings.lang, api.texts)
    if (!UNDRAWN.has(key)) paint()
  } catch (fault) {
    console.error(`${key} could not be changed:`, fault)
  }
}

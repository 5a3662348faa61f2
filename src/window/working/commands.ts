import type { StepMoved } from '../../common/bridge'
import { stepZoom, ZOOM_DEFAULT } from '../../common/zoom'
import { zoomKey } from '../../common/keys'
import { api, holdsText, hotkey, onKey, run, say, showStrip, t } from '../page'
import { zoomInterface, type ZoomWay } from '../page/uiscale'
import { change } from './paint'
import { rooms } from './rooms'
import { openSettings } from './settingswindow'
import { settings, state, type ViewName } from './state'
import { goto, lastOpen } from './views'
import { scaleOf } from './zoomsign'

// What the window itself hears of keys and wheel, after every room in it had its turn.

const GOTO: Readonly<Record<string, ViewName | 'library'>> = { goLibrary: 'library', goBooks: 'books', goManuscript: 'manuscript' }

/** Carries out a command of the window; answers whether it did. A key never leads to an empty page. */
function runWindowCommand(id: string): boolean {
  if (id === 'settings') {
    void run('Settings', openSettings())
    return true
  }
  const view = GOTO[id]
  if (!view || view === state.view || (view === 'books' && !state.project) || (view === 'manuscript' && !state.book)) return false
  goto(view)
  // What had the keyboard is hidden now.
  if (view === 'books') rooms.shelf.focusVolume(lastOpen.manuscript)
  return true
}

/** Leads the interface's scale a step on, or back to where it began. */
export const zoomWindow = (way: ZoomWay): Promise<void> => zoomInterface(way, settings.uiScale, scale => change('uiScale', scale))

function zoomKeys(event: KeyboardEvent): void {
  const zoom = zoomKey(event)
  if (!zoom) return
  event.preventDefault()
  void zoomWindow(zoom)
}

function commandKeys(event: KeyboardEvent): void {
  const id = hotkey(event)
  if (!id) return
  if (!id.includes('/')) {
    if (runWindowCommand(id)) event.preventDefault()
    return
  }
  // Scripts of add-ons share this page; only the author's own press reaches an add-on.
  if (!event.isTrusted) return
  event.preventDefault()
  runAdded(id)
}

/** Runs an add-on's shortcut. Its function may stand in the script beside this page. */
function runAdded(id: string): void {
  void run('Shortcut', api.keys.run(id).then(where => {
    const [owner, name] = id.split('/')
    if (where === 'editor') api.editor.call(owner, `key:${name}`)
  }))
}

/** What an undo moved, in words. */
export function stepWhat({ kind, name, keys = [] }: StepMoved): string {
  if (kind !== 'settings') return name || t(`step.${kind}`)
  return keys.length === 1 ? t(`set.${keys[0]}`) : t('set.steps.several', { count: keys.length })
}

/** Ctrl+Z where neither the sheet nor the tree has the caret: settings, names, covers, the order of volumes. */
function undoKeys(event: KeyboardEvent): void {
  if (event.defaultPrevented || !event.ctrlKey || event.altKey || holdsText(event.target)) return
  const key = event.key.toLowerCase()
  if (key !== 'z' && key !== 'y') return
  event.preventDefault()
  void run('Undo', stepDesk(key === 'z' && !event.shiftKey ? 'undo' : 'redo'))
}

async function stepDesk(way: 'undo' | 'redo'): Promise<void> {
  const moved = await api.steps[way]()
  const key = way === 'undo' ? (moved ? 'step.undone' : 'step.nothingUndo') : moved ? 'step.redone' : 'step.nothingRedo'
  const values = moved ? { what: stepWhat(moved) } : null
  say(t(key, values))
  showStrip(key, values)
}

/** Ctrl with the wheel means the paper, and only over paper. */
function zoomWheel(event: WheelEvent): void {
  if (!event.ctrlKey || !(event.target instanceof Element && event.target.closest('.paper'))) return
  event.preventDefault()
  rooms.desk.zoomSheet(stepZoom(scaleOf(true), event.deltaY < 0 ? 1 : -1))
}

/** Laid last of all, so that every room hears a key first. */
export function watchKeys(): void {
  for (const listener of [zoomKeys, commandKeys, undoKeys]) onKey(listener)
  window.addEventListener('wheel', zoomWheel, { passive: false })
  const zoomed = document.getElementById('zoomtag')!
  zoomed.addEventListener('click', () => rooms.desk.zoomSheet(ZOOM_DEFAULT))
  // It goes at the press, and the author writes on.
  zoomed.addEventListener('mousedown', event => event.preventDefault())
  // Pressed in a surface of an add-on, which keeps its keys from this page.
  api.keys.onCommand(id => { if (id.includes('/')) runAdded(id); else runWindowCommand(id) })
}

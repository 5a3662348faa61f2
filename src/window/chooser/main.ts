import { themeOf } from '../../common/colours'
import { zoomKey } from '../../common/keys'
import { failed, type Palette, type ProjectSummary } from '../../common/records'
import type { Settings } from '../../common/settings'
import { askDialog, acceptDrop, api, applyTexts, applyTheme, coverRows, holdTileMarks, hotkey, keyHint, loadTexts, modeNow, notice, onSystemMode, paintAtRest, readPalettes, renameInPlace, run, setKeys, showStrip, startFrame, startPage, t, tellOwnWork, textsReady, veiled, watchPresses } from '../page'
import type { FloatingItem } from '../page/floating'
import { zoomInterface } from '../page/uiscale'
import { openMenu } from '../working/volumes/card'
import { nameOf, tile } from './tile'

// The chooser: the library of projects, a main window of its own. A project picked here is opened by the working
// window, which takes this one's place.

let projects: ProjectSummary[] = []
let settings: Settings
let palettes: Palette[] = []
/** Whether the settings window opened from here stands. */
let settingsOpen = false

const find = <E extends HTMLElement = HTMLElement>(selector: string) => document.querySelector<E>(selector)!
const view = find('.view')
const grid = find('.view-body > .grid')
const gear = find('[data-settings]')

async function start(): Promise<void> {
  settings = await api.settings.all()
  followChanges()
  setKeys(settings.keys)
  // Asked together: the way to an answer takes longer than the answer.
  await Promise.all([
    readPalettes().then(read => { palettes = read }),
    api.library.list().then(list => { projects = list }),
    loadTexts(settings.lang, api.texts),
  ])
  paint()
  api.window.title(t('window.titlePlain'))
  holdTile()
  void holdTileMarks(paintLibrary)
}

// ---- Painting ----

async function reload(): Promise<void> {
  projects = await api.library.list()
  paint()
}

function paint(): void {
  // A change heard while the window starts is painted with all the rest.
  if (!textsReady) return
  const palette = themeOf(palettes, settings.theme)
  if (palette) applyTheme(palette, modeNow(settings.mode))
  applyTexts()
  paintLibrary()
  gear.setAttribute('aria-expanded', String(settingsOpen))
}

const paintLibrary = (): void => paintAtRest(drawLibrary)

function drawLibrary(): void {
  const bare = !projects.length
  find('.empty').hidden = !bare
  grid.hidden = bare
  for (const button of document.querySelectorAll<HTMLElement>('.view-actions [data-do]')) button.hidden = bare

  const tiles = [...grid.children]
  const at = tiles.indexOf(document.activeElement!)
  const dir = at < 0 ? null : (tiles[at] as HTMLElement).dataset.dir
  grid.replaceChildren(...projects.map(projectTile))
  // Where the project has gone, the keyboard goes on from the one that took its place.
  if (dir) (tileOf(dir) ?? [...grid.children].slice(0, at + 1).at(-1) as HTMLElement | undefined)?.focus({ preventScroll: true })
}

/** Who comes here by a key goes on from the project they left. This page also comes up unseen, beside an author who is writing. */
function holdTile(): void {
  if (document.hasFocus() && document.activeElement === document.body && settings?.lastPlace.project) tileOf(settings.lastPlace.project)?.focus({ preventScroll: true })
}
window.addEventListener('focus', holdTile)

const tileOf = (dir: string) => [...grid.querySelectorAll<HTMLElement>('.pcard')].find(one => one.dataset.dir === dir)

function projectTile(project: ProjectSummary): HTMLElement {
  const made = tile(project, projects, {
    ...(project.broken ? {} : { open: () => openProject(project), rename: () => startRename(made, project) }),
    remove: () => void run('Removing', removeProject(project)),
    menu: (x, y) => tileMenu(made, project, x, y),
  })
  if (!project.broken) acceptDrop(made, project)
  return made
}

function tileMenu(made: HTMLElement, project: ProjectSummary, x: number, y: number): void {
  const items: FloatingItem[] = project.broken
    ? [{ id: 'find', icon: 'folder_open', label: t('menu.find'), act: () => findFolder(project) }]
    : [
        { id: 'open', icon: 'menu_book', label: t('menu.open'), act: () => openProject(project) },
        { id: 'rename', icon: 'edit', label: t('menu.rename'), shortcut: keyHint('rename'), act: () => startRename(made, project) },
        ...coverRows(project, project.ownCover),
      ]
  items.push({ separator: true }, { id: 'remove', icon: 'delete', label: t('menu.remove'), shortcut: keyHint('remove'), danger: true, act: () => removeProject(project) })
  openMenu(x, y, project.broken ? null : ['library.tile', { project: project.name, id: project.id }], items, made)
}

// ---- What an author does with projects ----

/** Whether the author's last press was the pointer's. */
let byPointer = false
for (const type of ['pointerdown', 'keydown']) addEventListener(type, () => { byPointer = type === 'pointerdown' }, true)

/** The main process brings the working window forward and hides this one. */
const openProject = ({ dir }: ProjectSummary) => api.library.pick(dir, byPointer)

function startRename(made: HTMLElement, { dir, name }: ProjectSummary): void {
  renameInPlace(made, name, 'dialog.project.name', null, wanted => api.library.rename(dir, wanted), wanted => ['library', 'rename', dir, wanted])
}

async function removeProject(project: ProjectSummary): Promise<void> {
  const { dir, broken } = project
  const answer = await askDialog('remove', { dir, name: nameOf(project), broken: Boolean(broken) })
  if (!answer) return
  const removed = await api.library.remove(dir, answer.toTrash)
  if (failed(removed)) await notice('notice.trash.title', 'notice.trash.body', { message: removed.error.message ?? '' }, true)
  await reload()
}

/** Says on the strip why a folder did not come into the library. */
const refused = (code: string) => showStrip(code === 'noProject' ? 'strip.noProject' : 'strip.listBroke')

async function addProject(): Promise<void> {
  const picked = await api.pickFolder(settings.newProjectDir)
  if (!picked) return
  const added = await api.library.add(picked)
  if (failed(added)) return refused(added.error.code)
  await reload()
  highlight(added.dir)
}

const FOUND = 1200

/** Shows the author where a project stands; also one that was in the library all along. */
function highlight(dir: string): void {
  const found = tileOf(dir)
  found?.scrollIntoView({ block: 'nearest' })
  found?.classList.add('found')
  setTimeout(() => found?.classList.remove('found'), FOUND)
}

async function newProject(): Promise<void> {
  const made = await askDialog('project', {})
  if (!made?.dir) return
  await reload()
  const project = projects.find(({ dir }) => dir === made.dir)
  if (project) openProject(project)
}

async function findFolder({ dir }: ProjectSummary): Promise<void> {
  const picked = await api.pickFolder(dir)
  if (!picked) return
  const found = await api.library.relocate(dir, picked)
  if (failed(found)) return refused(found.error.code)
  await reload()
}

// ---- The window ----

async function openSettings(): Promise<void> {
  if (settingsOpen) return
  settingsOpen = true
  paint()
  try {
    await api.settings.open(null, null)
  } finally {
    settingsOpen = false
    gear.focus()
    await reload()
  }
}

async function applySettings(all: Settings): Promise<void> {
  const { lang } = settings
  settings = all
  setKeys(all.keys)
  if (all.lang !== lang) await loadTexts(all.lang, api.texts)
  paint()
}

/** What other windows and the system change shows here at once. */
function followChanges(): void {
  api.library.onChanged(() => void run('Reloading', reload()))
  api.settings.onChanged(all => void run('Settings', applySettings(all)))
  api.onPalettes(() => void run('Themes', readPalettes().then(read => { palettes = read; paint() })))
  onSystemMode(() => { if (settings.mode === 'auto') paint() })
}

/** The two deeds that stand in the head, in the empty library and in the menu of the surface. */
const DEEDS: Record<string, () => void> = {
  add: () => void run('Adding', addProject()),
  new: () => void run('Creating', newProject()),
}

startPage()
startFrame()
watchPresses()
tellOwnWork()

document.addEventListener('click', event => {
  const wanted = (event.target as Element).closest<HTMLElement>('[data-do]')?.dataset.do
  // Who clicks twice asks once.
  if (wanted && event.detail < 2) DEEDS[wanted]()
})
gear.addEventListener('click', () => void run('Settings', openSettings()))
view.addEventListener('contextmenu', event => openMenu(event.clientX, event.clientY, ['library.surface', {}], [
  { id: 'add', icon: 'folder_open', label: t('library.add'), act: DEEDS.add },
  { id: 'new', icon: 'add', label: t('library.new'), act: DEEDS.new },
]))
window.addEventListener('keydown', event => {
  const zoom = zoomKey(event)
  if (!zoom && hotkey(event) !== 'settings') return
  event.preventDefault()
  void run(zoom ? 'Zoom' : 'Settings', zoom ? zoomInterface(zoom, settings.uiScale) : openSettings())
})
window.addEventListener('mouseup', ({ button }) => {
  // The veil holds the keys of this window, not the thumb buttons.
  if ((button === 3 || button === 4) && !veiled()) api.library.back()
})

start().catch((fault: Error) => console.error('The library did not come up:', fault.stack ?? fault))
  .finally(() => { document.body.hidden = false })

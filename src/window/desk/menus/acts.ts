import { api } from '../../page'
import { change, goto, openSettings, settings, state, zoomWindow } from '../../working'
import { importAsNew, newBook } from '../../working/volumes'
import { fitPanels, switchAnnex } from '../annex'
import { exportBook, pickAndImport } from '../documents'
import { openFinds } from '../finds'
import { HALF_COMMANDS } from '../halves'
import { columnsTo, fitTools } from '../tools'
import { newEntry, switchSide } from '../tree'

// What a row of the title bar's menus does. Keys and tools of the same name call the same functions.

export const MENU_ACTIONS: Readonly<Record<string, () => unknown>> = {
  projectSettings: () => openSettings('project'),
  projectFolder: () => api.showInFolder(state.project!.dir),
  backupNow: () => api.backup.now(),
  newBook: () => newBook('book'),
  newBinder: () => newBook('binder'),
  switchProject: () => goto('library'),

  importBook: () => importAsNew('book'),
  importBinder: () => importAsNew('binder'),
  newChapter: () => newEntry('chapter'),
  newSection: () => newEntry('section'),
  import: pickAndImport,
  export: exportBook,

  tree: switchSide,
  annex: switchAnnex,
  finds: openFinds,
  focus: () => change('focusMode', !settings.focusMode),
  ...HALF_COMMANDS,
  ...Object.fromEntries([1, 2, 3, 4, 5].map(count => [`columns${count}`, () => columnsTo(`columns${count}`)])),
  zoomIn: () => zoomWindow('in'),
  zoomOut: () => zoomWindow('out'),
  zoomReset: () => zoomWindow('reset'),
  tools: () => fitTools(),
  panels: fitPanels,
}

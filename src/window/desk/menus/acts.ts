import { api } from '../../page'
import { change, goto, openSettings, settings, state, zoomWindow } from '../../working'
import { importAsNew, newBook } from '../../working/volumes'
import { fitPanels, switchAnnex } from '../annex'
import { exportBook, pickAndImport } from '../documents'
import { openFinds } from '../finds'
import { closeOther, swapHalves, switchHalf } from '../halves'
import { fitTools } from '../tools'
import { newEntry, switchSide } from '../tree'

// What a row of the title bar's menus does. A key and a tool of the same name do the same.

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
  half: switchHalf,
  swapHalves,
  closeHalf: closeOther,
  zoomIn: () => zoomWindow('in'),
  zoomOut: () => zoomWindow('out'),
  zoomReset: () => zoomWindow('reset'),
  tools: () => fitTools(),
  panels: fitPanels,
}

/** Carries out a row of a menu, wherever its name was pressed. */
export const menuAct = (id: string): unknown => MENU_ACTIONS[id]?.()

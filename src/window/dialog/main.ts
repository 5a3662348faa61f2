import { themeOf } from '../../common/colours'
import type { Asked, DialogKind } from '../../common/dialogs'
import { api, applyTexts, applyTheme, keepTabInside, loadTexts, modeNow, onSystemMode, readPalettes, startPage } from '../page'
import { closeFloating } from '../page/floating'
import { renderAddon } from './addon'
import { renderAddonDialog } from './addondialog'
import { renderAddonLog } from './addonlog'
import { renderAddonSetup } from './addonsetup'
import { renderBook } from './book'
import { renderConfirm, renderNotice } from './confirm'
import { renderExport } from './export'
import { renderFont } from './font'
import { renderImport } from './import'
import { answer, dialog, dismiss, fitHeight, lay } from './frame'
import { renderPanels } from './panels'
import { renderProject } from './project'
import { renderRemove } from './remove'
import { renderSetup } from './setup'
import { renderSource } from './source'
import { renderTerms } from './terms'
import { renderToolset } from './toolset'
import { renderUpdate } from './update'
import './dialog.css'

// The one page on which the program asks every question that needs a window of its own. It draws the kind it was
// opened for, says how high that is, and answers once.

/** How each kind is drawn. What a kind has to read beforehand it reads here, so that nothing comes after the first paint. */
const RENDER: { readonly [Kind in DialogKind]: (asked: Asked<Kind>) => void | Promise<void> } = {
  tools: renderToolset,
  panels: renderPanels,
  source: renderSource,
  project: renderProject,
  book: renderBook,
  remove: renderRemove,
  notice: renderNotice,
  terms: async () => renderTerms(await api.terms()),
  confirm: renderConfirm,
  addon: renderAddon,
  addonDialog: renderAddonDialog,
  addonLog: async asked => renderAddonLog(asked, await api.addon.protocol(asked.name)),
  addonSetup: renderAddonSetup,
  setup: renderSetup,
  update: renderUpdate,
  font: renderFont,
  import: renderImport,
  export: renderExport,
}

startPage()

window.addEventListener('keydown', event => {
  const target = event.target instanceof Element ? event.target : null
  if (event.isComposing || target?.closest('[role=menu]')) return
  if (event.key === 'Escape') return dismiss()
  const { confirmButton } = dialog
  if (event.key !== 'Enter' || event.defaultPrevented || !confirmButton || confirmButton.disabled || target?.closest('button, textarea')) return
  event.preventDefault()
  confirmButton.click()
})
keepTabInside()
document.querySelector('.wc-close')!.addEventListener('click', dismiss)
// One click beside the window has one effect: it closes an open list, and only without one the dialog.
api.window.onVeilClick(() => { if (!closeFloating()) dismiss() })
/** A dialog keeps the mode it opened in. Only the frame of an add-on's follows it, since the add-on's page inside does. */
const followsMode = () => dialog.kind === 'addonDialog'
const repaint = () => { paintTheme().catch(fault => console.error('The dialog could not repaint:', fault)) }

api.settings.onChanged(all => {
  const { theme } = all
  const { mode } = followsMode() ? all : dialog.settings
  if (theme === dialog.settings.theme && mode === dialog.settings.mode) return
  dialog.settings = { ...dialog.settings, theme, mode }
  repaint()
})
onSystemMode(() => { if (followsMode() && dialog.settings.mode === 'auto') repaint() })

async function paintTheme(): Promise<void> {
  const palette = themeOf(await readPalettes(), dialog.settings.theme)
  if (palette) applyTheme(palette, modeNow(dialog.settings.mode))
}

async function start(): Promise<void> {
  dialog.settings = await api.settings.all()
  await loadTexts(dialog.settings.lang, api.texts)
  await paintTheme()
  const spec = await api.dialog.spec()
  if (!spec) return answer()
  dialog.kind = spec.kind
  // A kind that nobody draws comes up empty, and is only dismissed.
  await (RENDER as Partial<Record<string, (asked: unknown) => unknown>>)[spec.kind]?.(spec)
  applyTexts()
  lay()
  // The window does not wait for the typefaces, but keeps to their height once they are there.
  await document.fonts.ready
  fitHeight()
}

start().catch(fault => {
  console.error('The dialog failed:', (fault as Error | null)?.stack ?? fault)
  answer()
})

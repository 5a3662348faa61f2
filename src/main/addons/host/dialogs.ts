import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Plain } from '../../../common/port'
import type { DialogSpec } from '../../../common/records'
import * as settings from '../../settings'
import type { Off, Page, Window } from '../../shell/contract'
import { windowOf } from '../../windows/desktop'
import { openDialog, specOf } from '../../windows/dialogs'
import { folderOf } from '../packages'
import { mustRun } from './acts'
import { asked, saidDialog } from './described'
import { fromElsewhere, surfaceDoor } from './doors'
import { surfaces, type Surface } from './identity'
import { SHELLS } from './pages'
import { hang, keysAfter, painting, rect, speaking } from './surfaces'

// A dialog of an add-on's is one of the program's own, with an empty place in which the add-on's surface stands. The call
// that asked for it is answered with what that surface ends it with.

interface Asked {
  parent: Window
  /** The dialog's own window, once its page has said where the surface goes. */
  window: Window | null
  value: Plain
}
/** The dialogs that are not answered yet, at most one an add-on. */
const asking = new Map<string, Asked>()

// Only while the author presses something does the page's own end send this on: a press is not seen from here.
surfaceDoor('dialog', ['workspace', 'panel'], async ({ id, parent }, description) => {
  mustRun(id)
  const { entry } = SHELLS.dialog
  if (!existsSync(join(folderOf(id), entry))) throw new Error(`addon "${id}" has no ${entry} at the root of its folder`)
  if (asking.has(id)) throw new Error(`addon "${id}" has a dialog standing already`)
  const held = asked(description)
  if (!parent.live) throw new Error('addon:dialog has no window to stand over')
  const one: Asked = { parent, window: null, value: null }
  asking.set(id, one)
  try {
    await openDialog(parent, saidDialog(id, held, speaking()) as unknown as DialogSpec, settings.all().uiScale, painting()?.base ?? '#FFFFFF')
  } finally {
    asking.delete(id)
  }
  return one.value
}, fromElsewhere)

interface Said { kind: string; addon: string; buttons: { id: string }[] }

/** The dialog a page draws the frame of, by what the program opened it with. */
function saidTo(page: Page): Said | null {
  const spec = specOf(page) as unknown as Said | null
  return spec?.kind === 'addonDialog' ? spec : null
}

/** A place that is shown in the window below takes the keyboard along. From there it comes back to the frame, and goes on to the form. */
const keepKeys = (form: Surface): Off => form.parent.owner!.page.on('keys', taken => { if (taken) keysAfter(form) })

/** The frame says where its empty place is. Once, and the surface stands there with the keyboard. */
export async function hole(from: Page, box: unknown): Promise<void> {
  const id = saidTo(from)?.addon
  const one = id === undefined ? undefined : asking.get(id)
  const window = windowOf(from)
  if (!id || !one || !window || window.owner !== one.parent) throw new Error('hole did not come from the frame of an add-on dialog')
  if (one.window) throw new Error(`the dialog of addon "${id}" has its surface already`)
  one.window = window
  try {
    const { x, y, width, height } = rect(box)
    const zoom = from.zoom()
    const view = await hang('dialog', window, id, { x: x * zoom, y: y * zoom, width: width * zoom, height: height * zoom }, { rules: keepKeys })
    if (!view.page.hasKeys()) view.page.giveKeys()
  } catch (reason) {
    // A frame around nothing would ask what nobody wrote.
    window.close()
    throw reason
  }
}

/** The author pressed a button of the frame; what follows is the add-on's affair. */
export function press(from: Page, button: unknown): void {
  const said = saidTo(from)
  if (!said) throw new Error('press did not come from the frame of an add-on dialog')
  const { addon, buttons } = said
  if (!buttons.some(({ id }) => id === button)) throw new Error(`"${button}" is not a button addon "${addon}" put in its dialog`)
  surfaces.dialog.get(addon)?.view.page.send('button', button as string)
}

surfaceDoor('close', ['dialog'], ({ id }, value: Plain = null) => {
  const one = asking.get(id)
  if (!one?.window?.live) return
  one.value = value
  one.window.close()
}, name => `${name} did not come from an add-on dialog`)

/** Closes an add-on's dialog, which answers with what it has. */
export const closeDialog = (id: string): void => asking.get(id)?.window?.close()

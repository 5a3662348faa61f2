import type { Doors, StepMoved } from '../../common/bridge'
import { bookSettingsOf, settingsOf } from '../addons/packages'
import { KIND, walkSteps, type Step, type SettingsStep } from '../settings'
import type { Page } from '../shell/contract'
import { broadcast } from '../windows/desktop'
import { behind } from './behind'
import { settingsMoved } from './settings'

/** An add-on's own steps: one of its settings, or its values for a volume. */
const TUNED = 'addonSettings'
const BOOK_TUNED = 'addonBook'

/** Walks the stack of steps, tells the windows what changed and answers what moved. The file is written by then. */
async function stepBack(way: 'undo' | 'redo'): Promise<StepMoved | false> {
  const step = await walkSteps(way)
  if (step === false) return false
  const { kind, name = '', owner = '' } = step
  if (kind === KIND) {
    const keys = Object.keys((step as SettingsStep).values)
    settingsMoved(keys.includes('grammar'))
    return { kind, keys }
  }
  if (kind === TUNED) {
    const values = settingsOf(owner)
    if (values) behind.addons.tellTuned(owner, values)
    return { kind, name, owner }
  }
  if (kind === BOOK_TUNED) {
    await tellBook(owner, (step as Step & { dir: string }).dir)
    return { kind, name, owner }
  }
  broadcast('library.onChanged')
  return { kind, name }
}

/** The step stands whether or not the add-on can be told of it. */
async function tellBook(owner: string, dir: string): Promise<void> {
  try {
    const values = bookSettingsOf(owner, dir)
    if (values) await behind.addons.tellBookTuned(dir, owner, values)
  } catch {}
}

export const stepDoors: Doors<Page>['steps'] = {
  undo: () => stepBack('undo'),
  redo: () => stepBack('redo'),
}

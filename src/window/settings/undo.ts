import type { StepMoved } from '../../common/bridge'
import { api, showStrip, t } from '../page'
import { allRows } from './catalogue'
import { labelOf } from './row'
import { refresh, revalue, state } from './state'

/** What a step moved, in words. */
function stepWhat({ kind, name, keys = [] }: StepMoved): string {
  if (kind !== 'settings') return name || t(`step.${kind}`)
  if (keys.length !== 1) return t('set.steps.several', { count: keys.length })
  const row = allRows().find(({ id }) => id === keys[0])
  return row ? labelOf(row) : t(`set.${keys[0]}`, null, null, true) ?? t('step.settings')
}

/** Walks the desk's stack, which this window shares with the working window. */
export async function stepAway(back: boolean): Promise<void> {
  const moved = await api.steps[back ? 'undo' : 'redo']()
  if (!moved) return showStrip(back ? 'step.nothingUndo' : 'step.nothingRedo')
  // An add-on's values went back, of which no message tells this window.
  if (moved.owner) await revalue()
  // So did a project's name, or its author.
  else if (moved.kind !== 'settings') state.ctx = await api.settings.context()
  refresh()
  showStrip(back ? 'step.undone' : 'step.redone', { what: stepWhat(moved) })
}

import type { ToolsAsked } from '../../../common/dialogs'
import { stepsOf } from '../../../common/steps'
import { freeSetName, setRows, setsNow, type BarRow, type ToolSetNow, type ToolTable } from '../../../common/toolbar'
import { t } from '../../page'
import { setName } from '../../desk/tools/names'
import type { Rows } from './moves'

// The tool sets as they stand in the dialog. Nothing of them is written before the dialog is answered, and every change can be
// taken back until then.

export const fit = {
  table: null as ToolTable,
  /** The open volume's set. */
  using: null as string | null,
  /** How many volumes of the project stand on each set. */
  uses: {} as Readonly<Record<string, number>>,
  /** Never changed in place: the steps hold them too. */
  sets: [] as readonly ToolSetNow[],
  /** The shown one. */
  look: 0,
  /** The card that the keyboard fills from the palette. */
  filling: 'tools' as BarRow,
}
export const shown = (): ToolSetNow => fit.sets[fit.look]

const painters: (() => void)[] = []
/** Draws a part of the dialog again after every change. */
export const onChange = (paint: () => void): void => { painters.push(paint) }

interface Stand { sets: readonly ToolSetNow[]; look: number }
const stand = (): Stand => ({ sets: fit.sets, look: fit.look })
/** Which tab is looked at is no change. */
const said = ({ sets }: Stand) => JSON.stringify(sets.map(({ id, name = '', tools, box }) => [id, name, tools, box]))
let stood: Stand

export const steps = stepsOf<Stand>(step => {
  const now = stand()
  Object.assign(fit, step)
  stood = step
  return now
})

/** Every change ends here: it becomes a step where it is one, and is drawn. */
export function changed(): void {
  const now = stand()
  if (said(now) !== said(stood)) {
    steps.push(stood)
    stood = now
  }
  for (const paint of painters) paint()
}

export function walk(way: 'undo' | 'redo'): void {
  if (steps[way]() !== false) changed()
}

export function setShown(change: Partial<ToolSetNow>): void {
  fit.sets = fit.sets.with(fit.look, { ...shown(), ...change })
  changed()
}
export const layRows = (rows: Rows): void => setShown({ tools: [...rows.tools], box: [...rows.box] })

export function begin({ sets, tools, using, naming, uses = {} }: ToolsAsked): void {
  Object.assign(fit, { using: using ?? null, uses })
  fit.table = tools
  fit.sets = sets?.length ? sets.map(set => ({ ...set, ...setRows(set, set.id) }) as ToolSetNow) : setsNow(null).slice(0, 1)
  fit.look = Math.max(0, fit.sets.findIndex(({ id }) => id === (naming ?? using)))
  stood = stand()
}

/** A set like the shown one, under a name of its own. */
export function makeSet(): void {
  const { tools, box } = shown()
  const name = freeSetName(t('toolset.fresh'), fit.sets.map(setName))
  fit.sets = [...fit.sets, { id: crypto.randomUUID(), named: true, name, tools, box }]
  fit.look = fit.sets.length - 1
  changed()
}

/** Takes a set out. In the place of the shown one stands the next, or the last. */
export function dropSet(id: string): void {
  const looked = shown().id
  fit.sets = fit.sets.filter(set => set.id !== id)
  const still = fit.sets.findIndex(set => set.id === looked)
  fit.look = still < 0 ? Math.min(fit.look, fit.sets.length - 1) : still
  changed()
}

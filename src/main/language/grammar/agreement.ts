import type { Laid, Reading, Unification } from '../types'
import { expr } from './expressions'

/** For each feature, the values it can take for every word asked about. */
export type Shared = Map<string, Set<string>>

const forms = new WeakMap<object, RegExp[]>()

/** None for a value with a broken expression: no reading carries it. */
function formsOf(value: Unification[string][number]): RegExp[] {
  let held = forms.get(value)
  if (!held) {
    try {
      held = value.tags.map(tag => expr(tag, true))
    } catch {
      held = []
    }
    forms.set(value, held)
  }
  return held
}

function carried(table: Unification, feature: string, { tag }: Reading): string[] {
  if (tag === null) return []
  return (table[feature] ?? []).filter(value => formsOf(value).some(form => form.test(tag))).map(({ type }) => type)
}

/** What the words at these places agree in; null where they share no value of some feature. */
export function agreed(all: Laid, places: number[], features: string[], table: Unification): Shared | null {
  const shared: Shared = new Map()
  for (const feature of features) {
    let common: Set<string> | undefined
    for (const place of places) {
      const own = new Set(all[place].readings.flatMap(reading => carried(table, feature, reading)))
      common = common ? new Set([...common].filter(type => own.has(type))) : own
      if (!common.size) return null
    }
    shared.set(feature, common ?? new Set())
  }
  return shared
}

/** Whether a reading carries one of the shared values of every feature. */
export const holdsUp = (table: Unification, shared: Shared, reading: Reading): boolean =>
  [...shared].every(([feature, types]) => carried(table, feature, reading).some(type => types.has(type)))

import type { Laid, Reading, Unification } from '../types'
import { expr } from './expressions'

/** For each feature, the values it can take for every word asked about. */
export type Shared = Map<string, Set<string>>

/** By the values of a feature, those that each tag carries: a language has few tags, and every word asks. */
const known = new WeakMap<object, Map<string, string[]>>()

function carried(table: Unification, feature: string, { tag }: Reading): string[] {
  const values = table[feature]
  if (!values || tag === null) return []
  let tags = known.get(values)
  if (!tags) known.set(values, tags = new Map())
  let types = tags.get(tag)
  if (!types) tags.set(tag, types = values.filter(value => carries(value, tag)).map(({ type }) => type))
  return types
}

/** No reading carries a value with a broken expression. */
function carries(value: Unification[string][number], tag: string): boolean {
  try {
    return value.tags.map(source => expr(source, true)).some(form => form.test(tag))
  } catch {
    return false
  }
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

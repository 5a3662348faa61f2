import type { Plain } from '../../../../common/port'
import { api } from '../../../page'

/**
 * For each run of text whether every named filter of an add-on keeps it; null where one of them failed. It has then left the
 * filters by itself, and the search is asked again without it.
 */
export function sieve(filters: Plain, runs: Plain): boolean[] | null {
  const hooks = (filters as string[]).map(id => {
    const [owner, name] = id.split('/')
    return [owner, `finds:${name}:match`] as const
  })
  const kept: boolean[] = []
  for (const run of runs as Plain[]) {
    let keeps = true
    for (const [owner, hook] of hooks) {
      const answer = api.editor.ask(owner, hook, run)
      if (!answer.ok) return null
      keeps = answer.value
      if (!keeps) break
    }
    kept.push(keeps)
  }
  return kept
}

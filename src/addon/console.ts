type Say = (...parts: unknown[]) => void

/** What a console has beyond its four levels, for places that have none of their own. All of it goes into the add-on's log. */
export function consoleMore(log: Record<'debug' | 'info' | 'error', Say>): Record<string, Say> {
  const clocks = new Map<unknown, number>()
  const counts = new Map<unknown, number>()
  const since = (label: unknown) => `${label}: ${(performance.now() - (clocks.get(label) ?? performance.now())).toFixed(1)} ms`
  const { debug, info, error } = log
  return {
    assert: (holds, ...parts) => { if (!holds) error('Assertion failed', ...parts) },
    time: (label = 'default') => { clocks.set(label, performance.now()) },
    timeLog: (label = 'default', ...parts) => debug(since(label), ...parts),
    timeEnd(label = 'default') {
      debug(since(label))
      clocks.delete(label)
    },
    count(label = 'default') {
      counts.set(label, (counts.get(label) ?? 0) + 1)
      debug(`${label}: ${counts.get(label)}`)
    },
    countReset: (label = 'default') => { counts.delete(label) },
    dir: value => info(value), dirxml: info, table: value => info(value), trace: debug, group: info, groupCollapsed: info, groupEnd() {}, clear() {},
  }
}

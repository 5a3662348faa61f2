import { hearing, type Road } from './road'

/** What an add-on keeps, fetches and has worked out elsewhere. */
export function keeping(road: Road) {
  const { ask } = road
  const call = ask('worker')
  return {
    files: { read: ask('filesRead'), write: ask('filesWrite'), list: ask('filesList'), remove: ask('filesRemove') },
    worker: { call: (name: Parameters<typeof call>[0], ...args: Parameters<typeof call>) => call(name, args) },
    settings: ask('settings'),
    onSettings: hearing(road, 'settings', 'addon.onSettings() wants a function of the values'),
  }
}

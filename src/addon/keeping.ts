/*
 * Gives each member a door of the road; reading, writing and the network go through `fetching`,
 * and the road brings it word of downloads.
 */
import type { Plain } from '../common/port'
import { fetching } from './fetching'
import { hearing, type Road } from './road'

/** What an add-on keeps, fetches and has worked out elsewhere. */
export function keeping(road: Road) {
  const { ask } = road
  const call = ask('worker')
  // `fetching` hands over act and arguments together, the road wants the door first.
  const { read, write, net, hearProgress } = fetching((act, ...args) => ask(act)(...args), () => crypto.randomUUID())
  road.hear('progress', hearProgress)
  return {
    store: { read: ask('storeRead'), write: ask('storeWrite') },
    files: { read, write, list: ask('filesList'), remove: ask('filesRemove') },
    net,
    worker: { call: (name: Plain, ...args: Plain[]) => call(name, args) },
    settings: ask('settings'),
    onSettings: hearing(road, 'settings', 'addon.onSettings() wants a function of the settings'),
  }
}

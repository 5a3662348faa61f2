/*
 * Hands a page's update calls on, taking a start left out as true.
 */
import type { Doors } from '../../common/bridge'
import type { Page } from '../shell/contract'
import { check, go, run } from '../wayin'

export const updateDoors: Doors<Page>['update'] = {
  run: () => run(),
  go: (from, start) => go(from, start ?? true),
  check: () => check(),
}

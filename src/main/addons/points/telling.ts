import type { Heards } from '../../../common/bridge'
import { broadcast } from '../../windows/desktop'

/** How long the windows wait for more of a change, in ms. */
const GATHER_MS = 100

/** Tells the windows that a table changed, once for all that comes in a moment: an add-on may lay the same thing without end. */
export function tellsWindows(kind: keyof Heards, also = () => {}): () => void {
  let late: NodeJS.Timeout | null = null
  return () => {
    late ??= setTimeout(() => {
      late = null
      also()
      broadcast(kind)
    }, GATHER_MS).unref()
  }
}

import { surfaces, type Kind } from '../../../../src/main/addons/host'
import { tellPoints } from '../../../../src/main/addons/host/following'
import { flushAll } from '../../../../src/main/addons/packages'
import { dropAdded } from '../../../../src/main/addons/services/register'
import { useDesktop } from '../../../../src/main/windows/desktop'
import { readFileSync } from 'node:fs'
import { openHost } from '../host/room'

/** A host without windows, whose surfaces are pages that only write down what they are sent. */
export async function openPoints() {
  useDesktop({ windows: () => [] } as any)
  dropAdded()
  for (const standing of Object.values(surfaces)) standing.clear()
  const host = await openHost()
  return {
    ...host,
    /** What an add-on's log holds, without the times. */
    log(id: string): string[] {
      flushAll()
      return readFileSync(host.at('logs/addons', `${id}.log`), 'utf8').trimEnd().split('\n').map(line => line.replace(/^\S+ /, ''))
    },
    /** Builds a surface of an add-on's. */
    surface(id: string, kind: Kind) {
      const heard: unknown[][] = []
      const page = { live: true, on: () => () => {}, holdKeys() {}, send: (...what: unknown[]) => { heard.push(what) } }
      surfaces[kind].set(id, { id, kind, view: { page }, parent: { live: true, page: {} } } as any)
      tellPoints('built', id, kind)
      return {
        page: page as any, heard,
        end() {
          surfaces[kind].delete(id)
          page.live = false
          tellPoints('gone', page as any, id)
        },
      }
    },
  }
}

import { isAbsolute } from 'node:path'
import { BRIDGE, type Doors, type Owed } from '../../common/bridge'
import type { Plain } from '../../common/port'
import { isRow } from '../../common/row'
import { inOrder } from '../files'
import type { Page } from '../shell/contract'
import { desktop } from '../windows/desktop'
import { atWork } from '../windows/work'

/** What stands behind the bridge: a handler for each member that is asked or told, by family. */
export type Handlers = { [F in keyof Doors<Page>]?: Partial<Doors<Page>[F]> | Doors<Page>[F] }

type Handler = (from: Page, ...args: Plain[]) => Plain | Promise<Plain>

/** The folder a message is about, if any. Nothing else in it is one: what a chapter says may read like a place in somebody's network. */
function placeOf(kind: string, [first, second]: readonly Plain[]): string | null {
  const place = kind === 'settings.set' ? second : isRow(first) ? first.parent : first
  return kind.includes('.') && typeof place === 'string' && isAbsolute(place) ? place : null
}

/**
 * What a message has to wait for, if anything: its folder may lie on a drive that no longer answers, and whoever wants files
 * of that one would hold up all windows.
 */
const inReach = (kind: string, args: readonly Plain[]): Promise<unknown> | null => inOrder(placeOf(kind, args))

const handlers = new Map<string, Handler>()
const owed = new WeakMap<Page, Owed | null>()

/** Notes what a page would ask for by the field that is being typed in, null for nothing. It is done as soon as the page is gone. */
export function owe(from: Page, call: Owed | null): void {
  if (!owed.has(from)) {
    const settle = () => {
      const [family, member, ...args] = owed.get(from) ?? []
      owed.set(from, null)
      void handlers.get(`${family}.${member}`)?.(from, ...args)
    }
    from.on('gone', settle)
    from.frame.on('ended', settle)
  }
  owed.set(from, Array.isArray(call) ? call : null)
}

/** Registers doors with the desktop layer, each exactly once; a second door for one member is refused. */
export function openDoors(doors: Handlers): void {
  const shell = desktop()
  const open = (kind: string, shape: string, handler: Handler) => {
    if (shape === 'tell') {
      return shell.hear(kind, async (from, ...args) => {
        atWork(from)
        const asked = inReach(kind, args)
        if (asked) await asked
        try { await handler(from, ...args) } catch (fault) { console.error(`"${kind}" failed:`, fault) }
      })
    }
    handlers.set(kind, handler)
    shell.answer(kind, async (from, ...args) => {
      atWork(from)
      const asked = inReach(kind, args)
      if (asked) await asked
      try { return await handler(from, ...args) } finally { atWork(from) }
    })
  }
  for (const [family, members] of Object.entries(doors) as [keyof typeof BRIDGE, unknown][]) {
    const rows = BRIDGE[family] as unknown as Record<string, { shape: string }> & { shape?: string }
    if (typeof rows.shape === 'string') open(family, rows.shape, members as Handler)
    else for (const [member, handler] of Object.entries(members as Record<string, Handler>)) open(`${family}.${member}`, rows[member].shape, handler)
  }
}

/** The members of the bridge that no door answers yet: what a build still owes its pages. */
export function closedDoors(opened: Handlers[]): string[] {
  const missing: string[] = []
  for (const [family, rows] of Object.entries(BRIDGE) as [keyof typeof BRIDGE, { shape?: string }][]) {
    const has = (member?: string) => opened.some(doors => {
      const behind = doors[family] as Record<string, unknown> | undefined
      return member ? behind?.[member] : behind
    })
    if (typeof rows.shape === 'string') { if (rows.shape === 'ask' && !has()) missing.push(family) }
    else for (const [member, { shape }] of Object.entries(rows as Record<string, { shape: string }>)) {
      if ((shape === 'ask' || shape === 'tell') && !has(member)) missing.push(`${family}.${member}`)
    }
  }
  return missing
}

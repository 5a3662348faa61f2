import { BRIDGE } from '../../common/bridge'
import type { Plain, Port } from '../../common/port'
import { editorWorlds } from './editors'

// Runs beside every page of the program, before the page's own scripts, and gives it `api`: one function for each
// member of the contract. The page never sees the port itself.

/** Handed in by the desktop layer; see `Port`. */
declare const port: Port

interface Member { shape?: string }

function member(kind: string, { shape }: Member): unknown {
  if (shape === 'ask') return (...args: Plain[]) => port.ask(kind, ...args)
  if (shape === 'hear') return (fn: (...args: Plain[]) => void) => port.hear(kind, fn)
  return (...args: Plain[]) => port.tell(kind, ...args)
}

const api: Record<string, unknown> = {}
for (const [name, family] of Object.entries(BRIDGE) as [string, Member & Record<string, Member>][]) {
  api[name] = typeof family.shape === 'string'
    ? member(name, family)
    : Object.fromEntries(Object.entries(family).map(([key, row]) => [key, member(`${name}.${key}`, row)]))
}
Object.assign(api.editor as object, editorWorlds(port))
const { placed } = (api.window as { placed: (hasPlace: unknown) => void })
Object.assign(api.window as object, { placed: (hasPlace: unknown) => placed(Boolean(hasPlace)) })
api.filePath = (file: object) => port.filePath(file)

port.offer('api', api)

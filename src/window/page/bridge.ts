import { BRIDGE } from '../../common/bridge'
import type { Plain, Port } from '../../common/port'

interface Member { shape?: string }

/**
 * Gives the page `api`: one function for each member of the contract. The page never sees the port itself. `editor` answers what
 * the scripts of add-ons beside the text are asked.
 */
export function layBridge(port: Port, editor: object): void {
  const member = (kind: string, { shape }: Member): unknown => {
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
  Object.assign(api.editor as object, editor)
  const { placed } = (api.window as { placed: (hasPlace: unknown) => void })
  Object.assign(api.window as object, { placed: (hasPlace: unknown) => placed(Boolean(hasPlace)) })
  api.filePath = (file: object) => port.filePath(file)

  port.offer('api', api)
}

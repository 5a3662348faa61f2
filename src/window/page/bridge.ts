import type { Members } from '../../common/bridge'
import type { Plain, Port, Roads } from '../../common/port'

/**
 * Gives the page `api`: one function for each member of the contract. The page never sees the port itself, and comes nowhere but where
 * the contract leads. `editor` answers what the scripts of add-ons beside the text are asked.
 */
export function layBridge(port: Port, editor: object): void {
  const members = port.given as Members
  const open = <Road extends (kind: string, ...args: any[]) => unknown>(shape: keyof Members, road: Road) => {
    let kinds: Set<string> | undefined
    return (kind: string, ...args: any[]) => {
      if (!(kinds ??= new Set(members[shape].split(' '))).has(kind)) throw new TypeError(`"${kind}" is no road of this page`)
      return road(kind, ...args)
    }
  }
  const hear = open('hear', port.hear)
  port.offer('api', {
    members,
    roads: { ask: open('ask', port.ask), tell: open('tell', port.tell) },
    // A start lays dozens of listeners.
    later: { hear(calls) { for (const [kind, fn] of calls) hear(kind as string, fn as (...args: Plain[]) => void) } },
    own: { filePath: port.filePath, ...Object.fromEntries(Object.entries(editor).map(([member, answer]) => [`editor.${member}`, answer])) },
  } satisfies Roads)
}

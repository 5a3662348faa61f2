import { BRIDGE } from '../../common/bridge'
import type { Plain, Port, Roads } from '../../common/port'

type Shape = 'ask' | 'tell' | 'hear' | 'inside'

const SHAPES: Record<string, Shape> = Object.fromEntries(Object.entries(BRIDGE).flatMap(([name, family]) => 'shape' in family
  ? [[name, family.shape]]
  : Object.entries(family as Record<string, { shape: Shape }>).map(([member, { shape }]) => [`${name}.${member}`, shape])))

/**
 * Gives the page `api`: one function for each member of the contract. The page never sees the port itself, and comes nowhere but where
 * the contract leads. `editor` answers what the scripts of add-ons beside the text are asked.
 */
export function layBridge(port: Port, editor: object): void {
  const open = <Road extends (kind: string, ...args: any[]) => unknown>(shape: Shape, road: Road) => (kind: string, ...args: any[]) => {
    if (!Object.hasOwn(SHAPES, kind) || SHAPES[kind] !== shape) throw new TypeError(`"${kind}" is no road of this page`)
    return road(kind, ...args)
  }
  const hear = open('hear', port.hear)
  port.offer('api', {
    members: Object.fromEntries(Object.entries(SHAPES).filter(([, shape]) => shape !== 'inside')),
    roads: { ask: open('ask', port.ask), tell: open('tell', port.tell) },
    // A start lays dozens of listeners.
    later: { hear(calls) { for (const [kind, fn] of calls) hear(kind as string, fn as (...args: Plain[]) => void) } },
    own: { filePath: port.filePath, ...Object.fromEntries(Object.entries(editor).map(([member, answer]) => [`editor.${member}`, answer])) },
  } satisfies Roads)
}

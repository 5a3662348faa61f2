import type { Manifest, Need } from '../../../common/addons'
import { append, type LEVELS } from '../packages'
import { onClash } from '../services/register'
import { tellPoints } from './following'

// The permission door. What an add-on may do is asked afresh at every act, of the manifest and the switch on the disk, and
// never kept: a switch that is turned counts from the next act on.

/** Every act that reaches the program's data, with what it needs; null asks only that the add-on runs. */
export const ACTS = {
  tree: 'writing:read',
  chapter: 'writing:read',
  selection: 'writing:read',
  suggest: 'writing:suggest',
  edit: 'writing:write',
  storeRead: null,
  storeWrite: null,
  bookStoreRead: null,
  bookStoreWrite: null,
  bookSettings: null,
  mentions: 'writing:read',
  watch: 'writing:read',
  reveal: 'writing:read',
  settings: null,
  filesRead: null,
  filesWrite: null,
  filesList: null,
  filesRemove: null,
  netFetch: 'net',
  netDownload: 'net',
  netStop: 'net',
  libraryList: 'writing:read',
  elementsList: 'writing:read',
  treeRows: 'writing:read',
} as const satisfies Record<string, Need | null>
export type Act = keyof typeof ACTS

/** Who answers for an add-on, each asked of its id. */
export interface Sources {
  /** Null for one that does not run. */
  needsOf(id: string): Need[] | null
  panelOf(id: string): Manifest['panel'] | null
  devOf(id: string): boolean
  hasWorker(id: string): boolean
  manifestOf(id: string): Manifest | null
}

/** Until the start has said who answers, nothing is allowed. */
const CLOSED: Sources = { needsOf: () => null, panelOf: () => null, devOf: () => false, hasWorker: () => false, manifestOf: () => null }
export let sources = CLOSED

export function grants(given: Pick<Sources, 'needsOf'> & Partial<Sources>): void {
  sources = { ...CLOSED, ...given }
  tellPoints('begun')
}

export const runs = (id: string): boolean => sources.needsOf(id) !== null
export const allows = (id: string, need: Need): boolean => sources.needsOf(id)?.includes(need) ?? false

/** The two refusals of every door. */
export function mustRun(id: string): void {
  if (!runs(id)) throw new Error(`addon "${id}" is switched off`)
}
export function mustHave(id: string, need: Need): void {
  if (!allows(id, need)) throw new Error(`addon "${id}" has no "${need}" in needs`)
}

type Body = (id: string, ...args: any[]) => unknown
const bodies = new Map<Act, Body>()

/** Says what an act answers. By then it is known who asks, and that it may. */
export const serves = (act: Act, body: Body): void => { bodies.set(act, body) }

/** Carries out an act of an add-on that has been identified. */
export function perform(id: string, act: Act, args: readonly unknown[]): unknown {
  const need = ACTS[act]
  if (need) mustHave(id, need)
  else mustRun(id)
  const body = bodies.get(act)
  if (!body) throw new Error(`addon:${act} has nobody to answer it yet`)
  return body(id, ...args)
}

/** Writes a line into an add-on's log. `where` is this process's own word for where it came from. */
export const note = (id: string, level: (typeof LEVELS)[number], where: string, text: unknown): void =>
  append(id, level, where, text, sources.devOf(id))
onClash((id, text) => note(id, 'warn', 'register', text))

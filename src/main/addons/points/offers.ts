import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { isAddonId, isItemName, type Need } from '../../../common/addons'
import { plainFault } from '../../../common/plaindata'
import type { Plain } from '../../../common/port'
import { isRow } from '../../../common/row'
import { messageOf } from '../../../common/records'
import type { Page } from '../../shell/contract'
import { allows, follow, mustRun, note, sources, surfaceDoor, whoOf, workerActs, workerCall, workerReady, WORKER_PATIENCE } from '../host'
import { folderOf, ground, satisfies } from '../packages'
import { point, PROGRAM, type Entry } from '../services/register'
import { LAID_BY } from './kept'

// Add-ons answer each other where both are there. Nothing is installed for another's sake, so that one is missing, off or too old
// is the ordinary case and answers null. What crosses is plain data and always a copy.

type Answering = (query: Plain) => unknown
type Offer = { where: Page | 'worker' } | { answer: Answering; need: Need | null }
const offers = point<Offer>('provide')

/** The most a query or an answer may hold, as JSON text. */
const MOST_OFFERED = 16 * 1024 * 1024
/**
 * The most that all queries without an answer may weigh together, as JSON text, and what the program keeps of each beside that: one
 * who never answers is waited for, and two who answer by asking each other never end.
 */
const MOST_OPEN = 128 * 1024 * 1024
const EACH = 4096
let open = 0

/** Lays an offer of the program's own; `need` is what an add-on has to hold to be answered. */
export function provide(name: string, answer: Answering, need: Need | null = null): void {
  offers.add(PROGRAM, name, { answer, need })
}

const isName = (name: unknown): name is string => typeof name === 'string' && isItemName(name)

/** Lays an offer that is answered in a page of its add-on's, or in its worker. */
export function layOffer(owner: string, name: unknown, where: Page | 'worker'): void {
  mustRun(owner)
  if (!isName(name)) throw new TypeError('provide(): the first argument is a name of "provides" in addon.json, a-z, 0-9 and "-", 2 to 64 characters')
  if (!sources.manifestOf(owner)?.provides?.includes(name)) throw new Error(`provide(): "${name}" is not in "provides" of addon.json`)
  offers.add(owner, name, { where })
}

const offerOf = (owner: string, name: unknown): Entry<Offer> | undefined => offers.list().find(entry => entry.owner === owner && entry.name === name)
const isIn = ({ value }: Entry<Offer>, where: Page | 'worker'): boolean => 'where' in value && value.where === where

/** Takes an offer back. One that was laid elsewhere since then is another, and stays. */
export function withdraw(owner: string, name: unknown, where: Page | 'worker'): void {
  const offer = offerOf(owner, name)
  if (offer && isIn(offer, where)) offers.remove(owner, offer.id)
}

/** The version in which what is named runs, or null where it is not there to be asked. */
export function useOf(caller: string, id: unknown): { version: string } | null {
  mustRun(caller)
  if (id === PROGRAM) return { version: ground.version }
  if (typeof id !== 'string' || !isAddonId(id)) throw new TypeError('use(): the argument is the id of an add-on, as it stands in "uses" of addon.json, or "program"')
  const { uses = {} } = sources.manifestOf(caller) ?? {}
  if (!Object.hasOwn(uses, id)) throw new Error(`use(): "${id}" is not in "uses" of addon.json`)
  const provider = sources.manifestOf(id)
  return provider?.provides && satisfies(provider.version, uses[id]) ? { version: provider.version } : null
}

/** Holds a value to plain data, and weighs it. */
function plainOf(what: string, value: unknown = null): { plain: Plain; weight: number } {
  let text: string
  try {
    text = JSON.stringify(value)
  } catch (fault) {
    throw new TypeError(`use(): ${what} cannot be written as JSON: ${messageOf(fault)}`)
  }
  const fault = plainFault(value)
  if (fault) throw new TypeError(`use(): ${what} is not plain data: ${fault}`)
  if (text.length > MOST_OFFERED) throw new RangeError(`use(): ${what} is larger than 16 MB as JSON`)
  return { plain: value as Plain, weight: text.length }
}

const RUNS_IN = 'worker.js'

/** Brings a query to an offer, and answers what it answered. */
export async function callOffer(caller: string, id: unknown, name: unknown, query?: unknown, patience = WORKER_PATIENCE): Promise<Plain> {
  if (!useOf(caller, id)) return null
  const owner = id as string
  if (!isName(name)) throw new TypeError('use(): the first argument of call() is a name the other add-on provides, a-z, 0-9 and "-", 2 to 64 characters')
  const { plain: asked, weight } = plainOf('the query', query)
  if (owner === PROGRAM) return await askProgram(caller, name, asked) as Plain
  if (!sources.manifestOf(owner)?.provides?.includes(name)) throw new Error(`use(): "${owner}" has no "${name}" in "provides"`)
  if (!offerOf(owner, name) && sources.hasWorker(owner) && existsSync(join(folderOf(owner), RUNS_IN))) await workerReady(owner)
  const offer = offerOf(owner, name)?.value
  if (!offer || !('where' in offer)) return null
  const { where } = offer
  // Read now: by the answer the page may have gone.
  const kind = where === 'worker' ? where : whoOf(where)?.kind ?? 'workspace'
  const misshapen = (fault: Error): Error => {
    note(owner, 'warn', kind, `provide("${name}") answered ${caller}: ${fault.message}`)
    return fault
  }

  const held = weight + EACH
  if (open + held > MOST_OPEN) throw new RangeError('use(): too many queries wait for an answer already')
  open += held
  let answer: unknown
  try {
    answer = where === 'worker' ? await askWorker(owner, name, asked, patience) : await askSurface(owner, name, where, asked, patience)
  } catch (fault) {
    const uncopied = `provide("${name}") answered what cannot be copied: `
    const said = messageOf(fault)
    throw said.startsWith(uncopied) ? misshapen(new TypeError(`use(): the answer of "${name}" is not plain data: ${said.slice(uncopied.length)}`)) : fault
  } finally {
    open -= held
  }
  try {
    return plainOf(`the answer of "${name}"`, answer).plain
  } catch (fault) {
    throw misshapen(fault as Error)
  }
}

function askProgram(caller: string, name: string, query: Plain): unknown {
  const offer = offerOf(PROGRAM, name)?.value
  if (!offer || !('answer' in offer)) throw new Error(`use(): the program has no "${name}" to offer`)
  if (offer.need && !allows(caller, offer.need)) throw new Error(`addon "${caller}" has no "${offer.need}" in needs`)
  return offer.answer(query)
}

// Queries to surfaces are answered by their number, and only by the page that was asked.
interface Waiting { where: Page; late: NodeJS.Timeout; done(value: unknown): void; failed(fault: Error): void }
const waiting = new Map<unknown, Waiting>()
let queries = 0

function taken(call: unknown): Waiting | undefined {
  const query = waiting.get(call)
  waiting.delete(call)
  clearTimeout(query?.late)
  return query
}

const askSurface = (owner: string, name: string, where: Page, query: Plain, patience: number): Promise<unknown> => new Promise((done, failed) => {
  if (!where.live) return done(null)
  const call = ++queries
  const late = setTimeout(() => taken(call)?.failed(new Error(`use(): timeout: "${name}" of ${owner} took longer than ${patience / 1000} s`)), patience)
  waiting.set(call, { where, late, done, failed })
  where.send('offer', { call, name, query })
})

function answered(from: Page, call: unknown, reply: unknown): void {
  if (waiting.get(call)?.where !== from) return
  const { done, failed } = taken(call)!
  if (!isRow(reply)) done(null)
  else if (typeof reply.error === 'string') failed(new Error(reply.error))
  else done(reply.value ?? null)
}

async function askWorker(owner: string, name: string, query: Plain, patience: number): Promise<unknown> {
  try {
    return await workerCall(owner, name, [query], patience, 'provide')
  } catch (fault) {
    const said = messageOf(fault)
    // A process that was stopped offers nothing any more.
    if (said.startsWith('worker.call(): stopped:')) return null
    throw said.startsWith('worker.call():') ? new Error(said.replace('worker.call():', 'use():')) : fault
  }
}

const fromLaying = (name: string) => `${name} did not come from a workspace or a panel of an addon`
surfaceDoor('provide', LAID_BY, ({ id, view }, name) => layOffer(id, name, view.page), fromLaying)
surfaceDoor('unprovide', LAID_BY, ({ id, view }, name) => withdraw(id, name, view.page), fromLaying)
surfaceDoor('answer', LAID_BY, ({ view }, call, reply) => answered(view.page, call, reply), fromLaying)
surfaceDoor('use', ['workspace', 'panel', 'dialog'], ({ id }, other) => useOf(id, other))
surfaceDoor('useCall', ['workspace', 'panel', 'dialog'], ({ id }, other, name, query) => callOffer(id, other, name, query))
workerActs('provideAdd', (id, name) => layOffer(id, name, 'worker'))
workerActs('provideRemove', (id, name) => withdraw(id, name, 'worker'))
workerActs('use', useOf)
workerActs('useCall', (id, other, name, query) => callOffer(id, other, name, query))

function forget(where: Page | 'worker', owner: string): void {
  for (const offer of offers.list()) if (offer.owner === owner && isIn(offer, where)) offers.remove(owner, offer.id)
  // Who asks does not wait for a page that has gone.
  for (const [call, query] of waiting) if (query.where === where) taken(call)!.done(null)
}
follow({ gone: forget, ended: id => forget('worker', id) })

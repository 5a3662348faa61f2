import { plainFault } from '../common/plaindata'
import type { Plain } from '../common/port'
import { messageOf } from '../common/records'
import { isRow } from '../common/row'

// How add-ons answer each other. The function that answers stays in its page; queries and answers cross as copies.

type Fn = (query: Plain) => unknown
type Ask = (door: string) => (...args: Plain[]) => Promise<Plain>


/** Why a value would not arrive as it is; on the road some of it would only turn into something else. */
export function uncopied(value: unknown): string | null {
  try {
    JSON.stringify(value)
    return value === undefined ? null : plainFault(value)
  } catch (reason) {
    return messageOf(reason)
  }
}

/** The member by which an add-on answers others. */
export function offering(ask: Ask, hear: (message: string, fn: (query: any) => void) => void) {
  const offered = new Map<string, Fn>()
  const answer = ask('answer')

  hear('offer', async ({ call, name, query }) => {
    let reply: { value: Plain } | { error: string }
    try {
      const value = await offered.get(name)?.(query)
      const why = uncopied(value)
      reply = why ? { error: `provide("${name}") answered what cannot be copied: ${why}` } : { value: value as Plain ?? null }
    } catch (reason) {
      reply = { error: messageOf(reason) }
    }
    // What is too heavy for the road is said to be, or who asked would wait for it. A page on its way out has nobody left to tell.
    answer(call, reply).catch(reason => answer(call, { error: `provide("${name}") answered what cannot be copied: ${messageOf(reason)}` })).catch(() => {})
  })

  return async (name: Plain, fn: unknown): Promise<() => void> => {
    if (typeof fn !== 'function') throw new TypeError('addon.provide() wants the function that answers, of one query')
    const key = String(name)
    const before = offered.get(key)
    // The same function offered again is another offer.
    const offer: Fn = query => fn(query)
    offered.set(key, offer)
    try {
      await ask('provide')(name)
    } catch (reason) {
      if (before) offered.set(key, before)
      else offered.delete(key)
      throw reason
    }
    return () => {
      if (offered.get(key) !== offer) return
      offered.delete(key)
      ask('unprovide')(name).catch(() => {})
    }
  }
}

/** The member by which it reads from others, where they are there. */
export const using = (ask: Ask) => async (id: Plain) => {
  const found = await ask('use')(id)
  if (!isRow(found)) return null
  return {
    version: found.version,
    async call(name: Plain, query: Plain) {
      const why = uncopied(query)
      if (why) throw new TypeError(`use(): the query is not plain data: ${why}`)
      return ask('useCall')(id, name, query)
    },
  }
}

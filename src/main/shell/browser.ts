import { drop, type Request } from './bytes'
import type { Pipe } from './pipe'

export interface Target { targetId: string; type: string; url: string }

/** Chromium's targets (pages, frames, workers), each with a session of its own on the one pipe. */
export interface Browser {
  send(method: string, params?: object, session?: string): Promise<any>
  hear(session: string, fn: (method: string, params: any) => void): void
}

interface Takers {
  /** A new target stands still until this has answered; a page that nobody takes was opened by itself and is closed. */
  target(target: Target, session: string): boolean | Promise<boolean>
  /** Answers a request, or says false: then it is dropped. */
  request(session: string, request: Request): boolean
}

/** Follows every target of a Chromium, so that none runs a script or loads a byte that was not seen here. */
export function followTargets(pipe: Pipe, takers: Takers): Browser {
  const hearers = new Map<string, ((method: string, params: any) => void)[]>()
  const quietly = (method: string, params: object, session?: string) => { pipe.send(method, params, session).catch(() => {}) }
  // A session sees only what hangs directly on it, so each one follows its own.
  const follow = (session?: string) => quietly('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }, session)

  pipe.onEvent(async (method, params, session) => {
    for (const fn of hearers.get(session) ?? []) fn(method, params)
    if (method === 'Target.detachedFromTarget') hearers.delete(params.sessionId)
    if (method === 'Fetch.requestPaused' && !takers.request(session, params)) drop((order, more) => pipe.send(order, more, session), params.requestId)
    if (method !== 'Target.attachedToTarget') return
    const target = params.targetInfo as Target
    const own = params.sessionId as string
    follow(own)
    // Chromium's own pages, the developer tools among them, load by themselves.
    if (!/^(chrome|devtools):/.test(target.url)) quietly('Fetch.enable', { patterns: [{ urlPattern: '*' }] }, own)
    const taken = takers.target(target, own)
    if (target.type === 'page' && !(taken === true || await taken)) quietly('Target.closeTarget', { targetId: target.targetId })
    else quietly('Runtime.runIfWaitingForDebugger', {}, own)
  })
  quietly('Target.setDiscoverTargets', { discover: true })
  follow()

  return {
    send: pipe.send,
    hear: (session, fn) => { hearers.set(session, [...hearers.get(session) ?? [], fn]) },
  }
}

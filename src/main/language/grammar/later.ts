import { setImmediate as pause } from 'node:timers/promises'
import type { Grammar } from '../../doors/behind'
import { take, unwave, wave, waved } from './waved'

// The program's own rules are as long as the rest of this process. No start waits for them: they are read once the check is switched on.

/** Reads the rules in parts, so that whatever else waits has its turn between them. */
async function read(): Promise<Grammar> {
  await import('./own/english')
  await pause()
  await import('./own')
  await pause()
  return (await import('./room')).grammar
}

/** A check that is read at its first start. Where it does not read, as when the program was replaced while it runs, the next start tries again. */
export function readLater(read: () => Promise<Grammar>): Grammar {
  let room: Promise<Grammar | null> = Promise.resolve(null)
  const reading = async (hooks: Parameters<Grammar['start']>[1]) => {
    try {
      return await read()
    } catch (fault) {
      console.error('[grammar] the rules do not read:', fault)
      hooks.failed()
      return null
    }
  }
  return {
    start(lang, hooks) {
      room = room.then(there => there ?? reading(hooks))
      void room.then(there => there?.start(lang, hooks))
    },
    stop() { void room.then(there => there?.stop()) },
    check: async (...paragraph) => (await room)?.check(...paragraph) ?? null,
    wave, take, unwave, waved,
  }
}

export const grammar = readLater(read)

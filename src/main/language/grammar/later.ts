import { setImmediate as pause } from 'node:timers/promises'
import type { Grammar } from '../../doors/behind'
import { take, unwave, wave, waved } from './waved'

// The program's own rules are as long as the rest of this process. No start waits for them: they are read once the check is switched on.

let room: Promise<Grammar> | null = null

/** Reads the rules in parts, so that whatever else waits has its turn between them. */
async function read(): Promise<Grammar> {
  await import('./own/english')
  await pause()
  await import('./own')
  await pause()
  return (await import('./room')).grammar
}

export const grammar: Grammar = {
  start(lang, hooks) {
    room ??= read()
    void room.then(({ start }) => start(lang, hooks))
  },
  stop() { void room?.then(({ stop }) => stop()) },
  check: async (...paragraph) => room && (await room).check(...paragraph),
  wave, take, unwave, waved,
}

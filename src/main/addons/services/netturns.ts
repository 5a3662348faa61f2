/** The most calls of one line that run at once. */
export const AT_ONCE = 4

interface Line { running: number; waiting: (() => void)[] }
const lines = new Map<string, Line>()

/** Runs a call once it has its turn in a line. A stop while it waits fails it at once, and it never takes a place. */
export async function inTurn<T>(key: string, call: () => Promise<T>, stopped?: AbortSignal | null): Promise<T> {
  const line = lines.get(key) ?? { running: 0, waiting: [] }
  lines.set(key, line)
  if (line.running < AT_ONCE) line.running++
  else await turn(line, stopped)
  try {
    return await call()
  } finally {
    const next = line.waiting.shift()
    // The place is handed on, and not given back and taken again.
    if (next) next()
    else if (--line.running === 0) lines.delete(key)
  }
}

function turn(line: Line, stopped?: AbortSignal | null): Promise<void> {
  return new Promise((done, failed) => {
    if (stopped?.aborted) return failed(stopped.reason)
    const leave = () => {
      line.waiting.splice(line.waiting.indexOf(go), 1)
      failed(stopped!.reason)
    }
    const go = () => {
      stopped?.removeEventListener('abort', leave)
      done()
    }
    line.waiting.push(go)
    stopped?.addEventListener('abort', leave, { once: true })
  })
}

// A clock in the hands of a test: nothing waits for real, `pass` lets time go by.
let now = 0
let serial = 0
const waiting = new Map<number, { at: number; fn: () => void }>()
window.setTimeout = ((fn: () => void, wait = 0) => { waiting.set(++serial, { at: now + wait, fn }); return serial }) as never
window.clearTimeout = ((id: number) => { waiting.delete(id) }) as never

export function pass(ms: number): void {
  const end = now + ms
  for (;;) {
    const next = [...waiting].filter(([, { at }]) => at <= end).sort((a, b) => a[1].at - b[1].at || a[0] - b[0])[0]
    if (!next) break
    waiting.delete(next[0])
    now = next[1].at
    next[1].fn()
  }
  now = end
}

/** The most answers a check keeps. */
const MOST = 2000

/** Keeps an answer by its text, and lets the oldest go. */
export function keep<Value>(memory: Map<string, Value>, key: string, value: Value): void {
  memory.set(key, value)
  for (const oldest of memory.keys()) {
    if (memory.size <= MOST) return
    memory.delete(oldest)
  }
}

/** Lets every answer go whose text holds a word, in whatever capitals. */
export function forgetOver(memory: Map<string, unknown>, word: string): void {
  const small = word.toLowerCase()
  for (const key of memory.keys()) if (key.toLowerCase().includes(small)) memory.delete(key)
}

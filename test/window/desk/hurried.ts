// The same page in a hurry: every wait takes a twentieth of its time.
const later = window.setTimeout
window.setTimeout = ((fn: () => void, wait = 0, ...args: unknown[]) => later(fn, wait / 20, ...args)) as typeof window.setTimeout

// What waits for a pause of the author is put off at every keystroke. A timer that is set anew each time costs more than the
// letter: here the one that runs is let run, and when it rings it looks whether it was put off meanwhile.

export interface Clock {
  /** Rings so many milliseconds from now, and not when it was to before. */
  set(after: number): void
  stop(): void
}

export function clockOf(ring: () => void): Clock {
  let timer: ReturnType<typeof setTimeout> | undefined
  let due = Infinity
  let looksAt = Infinity
  const wait = () => {
    clearTimeout(timer)
    looksAt = due
    timer = setTimeout(look, due - performance.now())
  }
  const look = () => {
    looksAt = Infinity
    if (due === Infinity) return
    // The browser rings a moment early.
    if (due - performance.now() > 1) return wait()
    due = Infinity
    ring()
  }
  return {
    set(after) {
      due = performance.now() + after
      if (due < looksAt) wait()
    },
    stop() { due = Infinity },
  }
}

/** How many steps a stack can take back; the oldest beyond that is let go. */
export const STEP_DEPTH = 200

/**
 * Puts a step into effect and answers the step that undoes it again, or false where nothing happened. It may
 * answer later, where the work behind it does.
 */
export type Apply<S> = (step: S) => S | false | Promise<S | false>

/** An undo and redo stack. Compare what a walk answers with false: a step itself may be 0. */
export interface Steps<S, Walked = S | false | Promise<S | false>> {
  /** The steps that can be undone, oldest first. Their owner may rewrite them in place, never add or take. */
  readonly back: S[]
  /** The steps that can be redone, the next one last. */
  readonly ahead: S[]
  /** Adds what was just done, and forgets what could be redone. */
  push<T extends S>(step: T): T
  /** Takes the step back out that was pushed last, as if it had never been; nothing is applied. */
  drop(): void
  /** Brings back what could be redone before the last push, from the next step on, up to the first that no longer `holds`. */
  recall(holds: (step: S) => boolean): void
  /** Answers the step that was applied, or false where nothing moved: the step then stays and can be tried again. */
  undo(): Walked
  redo(): Walked
  clear(): void
}

/** A stack around one apply function; it is as synchronous as that function. */
export function stepsOf<S>(apply: (step: S) => S | false): Steps<S, S | false>
export function stepsOf<S>(apply: Apply<S>): Steps<S>
export function stepsOf<S>(apply: Apply<S>): Steps<S> {
  const back: S[] = []
  const ahead: S[] = []
  /** What could be redone before the last push. */
  let forgotten: S[] = []
  /** Settles, and never fails, when the walk still under way has. Whatever is asked meanwhile comes after it. */
  let pending: Promise<void> | null = null

  function walk(from: S[], to: S[]): S | false | Promise<S | false> {
    if (pending) return pending.then(() => walk(from, to))
    if (!from.length) return false
    const step = from[from.length - 1]
    const settle = (reverse: S | false) => {
      if (reverse === false) return false
      from.pop()
      to.push(reverse)
      return step
    }
    const reverse = apply(step)
    if (!isPromise(reverse)) return settle(reverse)
    const walked = reverse.then(settle)
    const done = () => { pending = null }
    pending = walked.then(done, done)
    return walked
  }

  function push<T extends S>(step: T): T {
    if (pending) {
      void pending.then(() => push(step))
      return step
    }
    back.push(step)
    forgotten = ahead.splice(0)
    if (back.length > STEP_DEPTH) back.shift()
    return step
  }

  function drop(): void {
    back.pop()
    ahead.push(...forgotten.splice(0))
  }

  function recall(holds: (step: S) => boolean): void {
    const last = forgotten.findLastIndex(step => !holds(step))
    ahead.push(...forgotten.splice(0).slice(last + 1))
  }

  function clear(): void {
    if (pending) return void pending.then(clear)
    back.length = 0
    ahead.length = 0
  }

  return { back, ahead, push, drop, recall, undo: () => walk(back, ahead), redo: () => walk(ahead, back), clear }
}

function isPromise<T>(value: T | Promise<T>): value is Promise<T> {
  return typeof (value as Promise<T> | null)?.then === 'function'
}

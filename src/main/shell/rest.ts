/** What the watch needs of a page. */
export interface Watched {
  answer(): Promise<unknown>         // comes once the page rests
  stuck(): void
  stop(): void                       // its scripts stand still at their next line
  go(end?: string): void             // they go on, or the one of this world ends there
  looping(world: string): void
}

export interface Watch {
  ping(): void
  /** Its scripts stand still, one of `world` among those that run. */
  stopped(world: string | undefined): void
}

export const PING_MS = 5000
/** How often in a row an add-on's script is found running in a page that does not answer before it is ended, and how far apart, in ms. */
const LOOKS = 3
const LOOK_MS = 300

/**
 * Notices a page that does not answer. An add-on's script beside it that never rests would hold the author up for ever, so it
 * is ended. What the program itself takes long over is left alone, even where it calls into such a script now and then.
 */
export function watchRest(page: Watched): Watch {
  let silent = false
  let asked = 0
  let next: NodeJS.Timeout | undefined
  let found: string | undefined
  let times = 0

  const ask = async () => {
    const mine = ++asked
    await page.answer().catch(() => {})
    if (mine !== asked) return
    silent = false
    times = 0
    clearTimeout(next)
  }
  const look = () => {
    // A stop may get lost on a busy machine.
    next = setTimeout(look, PING_MS)
    page.stop()
  }
  const late = () => {
    page.stuck()
    look()
  }

  return {
    ping() {
      if (silent) return
      silent = true
      // Where this process itself was held up, the answer may still lie unread.
      next = setTimeout(() => { next = setTimeout(late, 100) }, PING_MS)
      void ask()
    },
    stopped(world) {
      // A page that has answered meanwhile was only slow.
      if (!silent) return page.go()
      times = world === undefined ? 0 : world === found ? times + 1 : 1
      found = world
      const loops = times === LOOKS
      if (loops) times = 0
      page.go(loops ? world : undefined)
      // A page that stands still answers, too, so it is asked anew. What the program is at now may lead to a script that never rests.
      void ask()
      clearTimeout(next)
      next = setTimeout(look, world === undefined ? PING_MS : LOOK_MS)
      if (loops) page.looping(world!)
    },
  }
}

import { setTimeout as pause } from 'node:timers/promises'
import { isAddon, type HeldPage } from './page'
import type { Look } from './signs'
import type { Stage } from './stage'

/** What of a frame the keyboard hangs on. */
export interface Seat { id: string; held: Pick<HeldPage, 'name' | 'own' | 'page' | 'still' | 'snatches'>; look: Pick<Look, 'shown'>; owner: Seat | null }

export interface Keyboard {
  /** Gives it to a frame, where that is seen; `back` where another page took it by itself, which the stage does not know. */
  give(seat: Seat, back?: boolean): void
  /** Follows a new frame's presses and what its page tells of the keyboard. */
  follow(seat: Seat): void
}

/** How long a page may take to say that the keyboard came to it, in ms. */
const COMES_MS = 300

/** How often within how many ms a page may send the keyboard away from another before it is looked for. */
const MOST_STRAYS = 3
const STRAYS_MS = 4000
/** How long a page takes to stand still. */
const STILL_MS = 50

/** The one place that moves the keyboard from page to page. Beside it only the author does, by pressing on another one. */
export function openKeyboard(stage: Pick<Stage, 'order' | 'on'>): Keyboard {
  /** Who was given it, until some page says that it came. */
  let due: Seat | null = null
  let lost: NodeJS.Timeout | undefined
  /** The last page in sight that had it. */
  let last: Seat | null = null
  /** When the author last struck the key that leads from field to field, and from page to page over the stage. */
  let tabs = -Infinity
  const give = (seat: Seat, back = false) => {
    if (!seat.look.shown) return
    due = seat
    // After a press on another page the stage may still take this one to have it, and would do nothing.
    stage.order('focus', seat.id, back || !seat.held.page.hasKeys())
  }

  // Any page can send the keyboard to another, and nobody says which one did. So each add-on's page stands still for a while in
  // its turn: where the keyboard stays as long and no longer, that one it was.
  const seats = new Set<Seat>()
  let strays: number[] = []
  let seeking = false
  const stray = () => {
    if (!last) return
    give(last, true)
    const now = performance.now()
    strays = [...strays.filter(at => now - at < STRAYS_MS), now]
    if (strays.length >= MOST_STRAYS && !seeking) void seek(Math.max(100, (now - strays.at(-2)!) * 3))
  }
  const seek = async (ms: number) => {
    seeking = true
    for (const { held } of seats) {
      if (!isAddon(held.name) || !held.page.live) continue
      held.still(true)
      await pause(STILL_MS)
      strays = []
      await pause(ms)
      const stays = !strays.length
      held.still(false)
      if (!stays) continue
      await pause(ms)
      if (strays.length) held.snatches()
      if (strays.length) break
    }
    strays = []
    seeking = false
  }
  stage.on('strayed', () => { if (performance.now() - tabs > COMES_MS) stray() })

  return {
    give,
    follow(seat) {
      const { page } = seat.held
      seats.add(seat)
      page.frame.on('ended', () => seats.delete(seat))
      seat.held.own.on('tab', () => { tabs = performance.now() })
      page.on('keys', (taken, tabbed) => {
        clearTimeout(lost)
        if (taken) due = null
        if (taken && seat.look.shown) last = seat
        // A page can send it to one that nobody sees.
        else if (taken) stray()
        // Led by Tab into the page that had it before a press on another, it would stay with nobody: to the stage it never left.
        else if (tabbed) lost = setTimeout(() => stage.order('anew', seat.id), COMES_MS)
      })
      // Given away during a press it can stay with the page that was pressed, though the stage has let it go.
      page.on('released', () => {
        if (!due || due === seat || !page.hasKeys()) return
        stage.order('focus', due.id, true)
        due = null
      })
    },
  }
}

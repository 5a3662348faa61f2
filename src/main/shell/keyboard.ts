import type { HeldPage } from './page'
import type { Look } from './signs'
import type { Stage } from './stage'

/** What of a frame the keyboard hangs on. */
export interface Seat { id: string; held: Pick<HeldPage, 'page'>; look: Pick<Look, 'shown'>; owner: Seat | null }

export interface Keyboard {
  /** Gives it to a frame, where that is seen; `back` where another page took it by itself, which the stage does not know. */
  give(seat: Seat, back?: boolean): void
  /** Follows a new frame's presses and what its page tells of the keyboard. */
  follow(seat: Seat): void
}

/** How long a page may take to say that the keyboard came to it, in ms. */
const COMES_MS = 300

/** The one place that moves the keyboard from page to page. Beside it only the author does, by pressing on another one. */
export function openKeyboard(stage: Pick<Stage, 'order'>): Keyboard {
  /** Who was given it, until some page says that it came. */
  let due: Seat | null = null
  let lost: NodeJS.Timeout | undefined
  return {
    give(seat, back = false) {
      if (!seat.look.shown) return
      due = seat
      // After a press on another page the stage may still take this one to have it, and would do nothing.
      stage.order('focus', seat.id, back || !seat.held.page.hasKeys())
    },
    follow(seat) {
      const { page } = seat.held
      page.on('keys', (taken, tabbed) => {
        clearTimeout(lost)
        if (taken) due = null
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

import type { Chromium } from './chromium'
import type { Off, Window } from './contract'
import { listeners } from './events'
import type { Stage } from './stage'

interface Standing {
  chromium: Chromium
  stage: Stage
  windows(): Window[]
  front(): Window | null
  /** Every page hears that it is gone. */
  losePages(reason: string): void
  /** What is put away after the windows. */
  putAway(): Promise<unknown>
  leave(code: number): void
}

export interface Ending {
  /** Whether the program is on its way out. */
  under(): boolean
  quit(): void
  onQuit(fn: (hold: () => void) => void): Off
  /** Ends the program at once and asks nobody. */
  end(code: number): Promise<void>
}

/** The ways the program ends: the author or the system wishes it, or Chromium goes and no page is left. */
export function watchEnding({ chromium, stage, windows, front, losePages, putAway, leave }: Standing): Ending {
  const quits = listeners<{ quit: [hold: () => void] }>()
  let leaving = false

  const end = async (code: number) => {
    if (leaving) return
    leaving = true
    await Promise.all([chromium.end(), putAway()])
    leave(code)
  }
  const quit = () => {
    let held = false
    if (!leaving) quits.emit('quit', () => { held = true })
    if (held || leaving) return
    // The oldest is asked first. Each window may keep itself, and the program with it.
    for (const window of windows().sort((a, b) => a.page.id - b.page.id)) {
      if (window.live) window.close()
      if (window.live) return
    }
    void end(0)
  }
  const fall = () => {
    if (leaving) return
    console.error('Chromium is gone, and the program ends with it.')
    losePages('Chromium is gone')
    quits.emit('quit', () => {})
    void end(1)
  }

  stage.on('close', () => {
    const window = front()
    if (window) window.close()
    else quit()
  })
  stage.on('gone', fall)
  chromium.pipe.onEnd(fall)
  // A logout, or a key in the terminal: asked like any quit.
  for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) process.on(signal, quit)

  return { under: () => leaving, quit, end, onQuit: fn => quits.on('quit', fn) }
}

/*
 * Gives the window code a desktop held in memory, so that tests can open, move and close windows
 * and read what their pages were sent. openDesktop puts its shell in place with useDesktop and
 * returns it with the windows and the room. Maximised windows and displays read the room at each
 * call, so a test can change its size under windows already built. Closing and quitting ask their
 * listeners first; end does not ask.
 */
import type { Page, Plain, Rect, Shell, Size, Window, WindowOptions } from '../../../src/main/shell/contract'
import { listeners } from '../../../src/main/shell/events'
import { useDesktop } from '../../../src/main/windows/desktop'

/** A window without Chromium: it does what it is told, and writes down what its page hears. */
export interface PlainWindow extends Window {
  heard: [kind: string, ...values: Plain[]][]
  able: unknown
  least: Size
  emit(event: 'loaded' | 'painted' | 'gone' | 'stuck' | 'placed', ...values: unknown[]): void
}

/** A desktop of plain windows, in the order they are built. */
export function openDesktop(room: Size = { width: 1440, height: 900 }) {
  const windows: PlainWindow[] = []
  const doors = new Map<string, (from: Page, ...args: never[]) => unknown>()
  const quits = listeners<{ quit: [hold: () => void] }>()

  const build = ({ owner = null, size, least = { width: 0, height: 0 }, abilities }: { owner?: Window | null } & Omit<WindowOptions, 'owner'>) => {
    const events = listeners<Record<string, unknown[]>>()
    const heard: PlainWindow['heard'] = []
    let shown = false
    let state = 'normal'
    let zoom = 1
    // Kept while maximised, so the old place and size return with the normal state.
    let normal: Rect = { x: 0, y: 0, ...size }
    const bounds = () => state === 'maximised' ? { x: 0, y: 0, ...room } : normal
    const page = {
      live: true, on: events.on, send: (...message: [string]) => heard.push(message), load: async () => {},
      setZoom(factor: number) { zoom = factor }, zoom: () => zoom,
    }
    let live = true
    let floor = least
    let able = abilities
    // Marks the window as ended first, so a second call does nothing and ended fires once. The
    // windows it owns go with it, without being asked.
    const end = () => {
      if (!live) return
      live = page.live = shown = false
      for (const other of windows) if (other.owner === window) other.end()
      events.emit('ended')
    }
    const window: unknown = {
      page, heard, owner, on: events.on, emit: events.emit,
      get live() { return live }, get least() { return floor }, get able() { return able },
      visible: () => shown, show() { shown = true }, hide() { shown = false }, forward() {},
      bounds, normalBounds: () => normal,
      // Raises the size to the floor: with a least width of 1144, a width of 1000 becomes 1144. A
      // new floor from allow takes hold at the next place.
      place(to: Partial<Rect>) {
        normal = { ...normal, ...to }
        normal.width = Math.max(normal.width, floor.width)
        normal.height = Math.max(normal.height, floor.height)
      },
      allow(given: typeof able, smallest = floor) { able = given; floor = smallest },
      state: () => state, onState: (fn: (state: never) => void) => events.on('state', fn as never),
      set(wanted: string) { shown = true; state = wanted; events.emit('state', state) },
      onClose: (fn: (keep: () => void) => void) => events.on('close', fn as never),
      close() {
        // keep counts while the listeners run; called later it comes too late, as kept is read
        // right after.
        let kept = false
        events.emit('close', () => { kept = true })
        if (!kept) end()
      },
      end,
    }
    windows.push(window as PlainWindow)
    return window as PlainWindow
  }

  const shell = {
    over: false, stands: Promise.resolve(),
    displays: () => [{ workArea: { x: 0, y: 0, ...room } }],
    // Ended windows are left out here but stay in the windows array, where tests find them by
    // index.
    windows: () => windows.filter(window => window.live),
    answer: (kind: string, fn: () => unknown) => doors.set(kind, fn),
    onQuit: (fn: (hold: () => void) => void) => quits.on('quit', fn),
    quit() {
      let held = false
      quits.emit('quit', () => { held = true })
      if (!held) shell.over = true
    },
    system: { dark: () => false },
    window: build,
  }
  useDesktop(shell as unknown as Shell)
  return { shell, windows, room, ask: (kind: string, from: Page) => doors.get(kind)!(from) }
}

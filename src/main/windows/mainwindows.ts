import { MIN_HEIGHT, MIN_WIDTH, minimumSize, zoomFactor } from '../../common/zoom'
import { writeTyped } from '../library'
import type { Page, Window } from '../shell/contract'
import * as settings from '../settings'
import { aside } from './aside'
import { desktop, sealed, tellPage } from './desktop'
import { stepAside } from './dialogs'
import { closeWorking, closing, layQuestion } from './flush'
import { firstBackdrop } from './backdrop'
import { behindChooser, openingInLibrary } from './opening'
import { readAhead } from './pages'
import { chooserWindow, frontWindow, takeChooser, takeWorking, workingWindow } from './pair'
import { give } from './pickers'
import { closeSettings } from './settingswindow'
import { restrip } from './striplayer'
import { onWork } from './work'

// How the two main windows come, change places and go. Both are built and loaded at the start, so that changing between
// them costs a frame.

/** What follows the first frame of the window that came up; laid down by the start. */
let stood: () => void = () => {}

/** After this long without a sign of the page that is meant to come up, the other window does. */
const COME_UP_BY = 8000

const wantsMaximised = new WeakSet<Window>()
let standing = false
let loaded = false
/** Whether the working window's page has ended its start. */
let placed = false
/** How the windows stood before they were minimised, if they are. */
let maximised = false

function build(name: string): Window {
  const scale = settings.all().uiScale
  const { width, height, maximized } = settings.all().windowSize
  const window = desktop().window({
    ...sealed(name, firstBackdrop()),
    size: { width, height },
    least: minimumSize(scale),
    abilities: { resize: true, minimise: true, maximise: true },
  })
  if (maximized && !aside() && !standing) wantsMaximised.add(window)
  window.page.setZoom(zoomFactor(scale))
  window.page.on('line', (level, text) => {
    if (level === 'error' || level === 'warning') console.error('[renderer]', text)
  })
  window.page.on('loaded', () => tellState(window))
  window.page.on('dropped', give)
  // Any other end of a page is the end of the program.
  window.page.on('gone', reason => {
    if (reason !== 'crashed') return
    console.error(`The page "${name}" died.`)
    replace(window)
  })
  window.onState(state => {
    if (state !== 'minimised') maximised = state === 'maximised'
    tellState(window)
  })
  return window
}

function load(window: Window): void {
  const [path, missing] = window === workingWindow() ? ['/working.html', 'The manuscript page did not come:'] : ['/chooser.html', 'The shelf page did not come:']
  window.page.load(path).catch((reason: Error) => console.error(missing, reason.message))
}

const tellState = (window: Window) => tellPage(window.page, 'window.onState', window.state() === 'maximised')

function buildWorking(): Window {
  const window = takeWorking(build('working'))
  loaded = placed = false
  window.page.on('loaded', () => {
    loaded = true
    if (!openingInLibrary()) inPlace()
  })
  // What the author typed last, and its page can no longer save.
  const write = () => writeTyped(closing() === 'through')
  window.page.on('gone', write)
  window.on('ended', write)
  window.onClose(keep => {
    keepSize(window)
    // Nobody can have written in a window that was never seen, and its page may not hear of a question yet.
    closeWorking(keep, () => placed || window.visible())
  })
  return window
}

function buildChooser(): Window {
  const window = takeChooser(build('chooser'))
  // It paints its shelf from a list it is handed, so its first frame is whole.
  const off = window.page.on('painted', () => {
    off()
    if (openingInLibrary()) comeUp(window)
  })
  window.onClose(keep => {
    keepSize(window)
    if (closing() === 'through') return
    keep()
    if (closing() === 'asked') return
    if (behindChooser()) toWork()
    else workingWindow() ? workingWindow()?.close() : desktop().quit()
  })
  return window
}

/** Builds both, hidden. `afterwards` runs once, when the first of them stands on the screen. */
export function buildMainWindows(withChooser: boolean, afterwards: () => void): void {
  stood = afterwards
  maximised = settings.all().windowSize.maximized
  const windows = [buildWorking(), ...withChooser ? [buildChooser()] : []]

  // The one that is meant to come up loads alone until it has painted and has all it shows, its typefaces too, so that
  // nothing holds up the author's first sight.
  const [first, second] = openingInLibrary() ? windows.reverse() : windows
  readAhead(first === workingWindow() ? 'working' : 'chooser')
  load(first)
  // However long Chromium takes to come up, it is no page's silence.
  const stands = desktop().stands.catch(() => {})
  if (second) {
    let late: NodeJS.Timeout | undefined
    let begun = false
    void stands.then(() => { late = setTimeout(() => begin(), 1000) })
    let signs = 0
    const sign = () => { if (++signs === 2) begin() }
    const offs = [first.page.on('painted', sign), first.page.on('loaded', sign)]
    const begin = () => {
      clearTimeout(late)
      for (const off of offs) off()
      if (!begun) load(second)
      begun = true
    }
  }

  desktop().onQuit(holdQuit)
  let silence: NodeJS.Timeout | undefined
  const wait = () => {
    clearTimeout(silence)
    if (!standing) silence = setTimeout(() => comeUp(revived(second ?? first)), COME_UP_BY).unref()
  }
  void stands.then(wait)
  onWork(page => { if (page === first.page) wait() })
}

/** A window whose page died is built and loaded anew once it is wanted. */
function revived(window: Window | null): Window | null {
  return !window?.live || window.page.live ? window : rebuilt(window)
}

function rebuilt(window: Window): Window {
  const anew = window === workingWindow() ? buildWorking() : buildChooser()
  load(anew)
  window.end()
  return anew
}

/** The page of a main window asks for another in its place, where the author goes on. */
export function beginAnew(window: Window): void {
  if (window !== workingWindow() || closing() !== 'idle') return
  const seen = window.visible()
  const anew = rebuilt(window)
  if (!seen) return
  anew.show()
  anew.forward()
}

/** Two pages that die within this time died of the same thing, in ms. */
const SOON = 60_000
let died = -SOON

/** The page before the author's eyes died, of want of memory for one. They go on where they were. */
function replace(window: Window): void {
  if (!window.visible() || closing() !== 'idle') return
  const again = performance.now() - died < SOON
  died = performance.now()
  const other = window === workingWindow() ? chooserWindow() : workingWindow()
  if (again && other) {
    // What brought the page down twice is not opened a third time, nor at the next start.
    if (window === workingWindow()) settings.put({ lastPlace: { project: null, book: null } }, false)
    return takeOver(other, window)
  }
  const anew = revived(window)
  anew?.show()
  anew?.forward()
}

/** A quit from outside, a logout for one, takes the road of a close: the working window is asked first, and where it can be seen. */
function holdQuit(hold: () => void): void {
  const chromiumIsGone = !desktop().windows().some(window => window.page.live)
  if (!workingWindow() || closing() === 'through' || chromiumIsGone) return
  hold()
  if (closing() === 'asked') return
  keepSize(frontWindow())
  if (behindChooser()) toWork()
  workingWindow()?.close()
}

/** The working window's page says, once, whether its start has reached a project. */
export function reportPlace(from: Page, hasPlace: boolean): void {
  if (!workingWindow() || from !== workingWindow()?.page) return
  placed = true
  if (hasPlace) {
    inPlace()
    if (picked !== null) openProject(picked)
    return
  }
  // The folder may be back by now: nobody has opened it all the same.
  settings.standIn(null)
  comeUp(chooserWindow() ?? workingWindow())
}

function inPlace(): void {
  if (loaded && placed) comeUp(workingWindow())
}

function comeUp(window: Window | null): void {
  if (standing || !window?.live) return
  standing = true
  reveal(window)
  window.forward()
  stood()
}

/** Shows a window, maximised where it was built with that wish: maximising a hidden one would have shown it. */
function reveal(window: Window): void {
  if (wantsMaximised.delete(window)) window.set('maximised')
  window.show()
}

/**
 * One main window takes the other's place, both within one frame. Both lie in one window of the system, which keeps its
 * place and its state.
 */
function takeOver(wanted: Window | null, going: Window | null): void {
  const coming = revived(wanted)
  // Where it stands already, a dialog over it keeps the keyboard.
  if (!coming || coming.visible() && !going?.visible()) return
  if (going?.visible()) wantsMaximised.delete(coming)
  reveal(coming)
  // Hidden before its dialogs close, or it would take the keyboard back from them.
  if (going) {
    going.hide()
    stepAside(going)
  }
  coming.forward()
  restrip(coming)
}

export const toLibrary = (): void => takeOver(chooserWindow(), workingWindow())
export const toWork = (): void => takeOver(workingWindow(), chooserWindow())
layQuestion(() => {
  toWork()
  // Nothing in them waits to be confirmed. A dialog does, and may even belong to the question.
  closeSettings()
})

/** A project chosen before the working window's page had ended its start, and could hear of it. */
let picked: string | null = null

/** The working window comes forward with a project of the library. */
export function openProject(dir: string, byPointer = false): void {
  if (workingWindow()?.page.live === false) {
    // It starts in this project, and not in what it may have died of.
    settings.put({ lastPlace: { project: dir, book: null } }, false)
    revived(workingWindow())
  }
  picked = placed ? null : dir
  if (!placed) return
  if (settings.openPlace().project === null) settings.standIn(dir)
  toWork()
  tellPage(workingWindow()?.page, 'library.onOpen', dir, byPointer)
}

/** The working window asks for the chooser; at the end of a start without a project too, when the author may have chosen one. */
export function leaveWork(): void {
  if (picked === null) toLibrary()
  else openProject(picked)
}

/** Remembers size and state of the window the author sees; a hidden one has nothing to say. */
function keepSize(window: Window | null): void {
  if (!window?.visible()) return
  const { width, height } = window.normalBounds()
  const state = window.state()
  settings.set('windowSize', {
    // At a small interface scale a window may be smaller than the settings take; how it stood counts all the same.
    width: Math.max(width, MIN_WIDTH), height: Math.max(height, MIN_HEIGHT),
    maximized: state === 'minimised' ? maximised : state === 'maximised',
  })
}

/** One interface scale for both. Where their least size is more than the screen has, the screen counts. */
export function scaleMainWindows(scale: number): void {
  for (const window of [workingWindow(), chooserWindow()]) {
    window?.page.setZoom(zoomFactor(scale))
    window?.allow({ resize: true, minimise: true, maximise: true }, minimumSize(scale))
  }
}

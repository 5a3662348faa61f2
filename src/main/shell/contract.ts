/**
 * The desktop layer's contract: what the rest of the main process knows of windows, pages and the system.
 * Nothing outside this folder knows that Chromium stands behind it.
 */

import type { Plain } from '../../common/port'
export type { Plain }

export interface Size { width: number; height: number }
export interface Rect extends Size { x: number; y: number }        // whole window pixels
export interface Hole extends Rect { round: number }               // where what lies below a view shows, and how round its corners are
export type Off = () => void                                       // takes a listener off again

/** What `openShell` (in `index.ts`) takes. */
export interface ShellOptions {
  data: string                                  // the user-data folder
  quiet: boolean                                // unattended: no screen, no focus, no system dialog
  title: string; icon: Uint8Array; ground: string
  place?: Size & { maximised: boolean }         // how the main windows stand from the first moment
  serve(from: Page, path: string): Promise<Answer | null>   // every byte a page asks for; null is "not found"
}
export interface Answer { type: string; body: Uint8Array | string; policy?: string }  // policy: content policy of a page

export interface Shell {
  readonly stands: Promise<void>                // Chromium has come up; what is ordered before comes up with it
  window(options: WindowOptions): Window        // built hidden
  view(owner: Window, options: FrameOptions): Frame         // a surface inside a window, on top of its others
  windows(): Window[]                           // every live one, hidden or not: whom a broadcast reaches
  onFrame(fn: (frame: Frame) => void): Off      // each new frame, before its page loads
  answer(kind: string, fn: (from: Page, ...args: Plain[]) => Plain | Promise<Plain>): void  // one door per kind, a second throws
  hear(kind: string, fn: (from: Page, ...args: Plain[]) => void): void                       // one-way messages
  displays(): Display[]                         // always one: the stage
  drawn(): Promise<number>                      // how long its next picture takes, in ms; 0 where nobody could see it
  drawing(): Promise<{ worked: number; again(): void }>   // how long the process that draws all pages has been at work, in ms; another takes its place
  fileAddress(path: string): string             // how a program page loads a local picture or typeface
  forget(name: string): Promise<void>           // clears what the pages of an add-on have stored in the browser
  worker(options: WorkerOptions): Worker        // a process of its own
  readonly system: System                       // what the desktop gives
  onQuit(fn: (hold: () => void) => void): Off   // hold: the program goes on
  quit(): void                                  // closes what stands, then ends the process
}
export interface Display { id: number; primary: boolean; bounds: Rect; workArea: Rect; scale: number }

export interface FrameOptions {
  name: string                                  // its origin: a program page's name, or an add-on's id
  script: string                                // the page script, run before the page's own (see Port)
  given?: Plain                                 // what that script finds at its first line
  ground?: string                               // colour until the first paint; none is transparent
}
export interface WindowOptions extends FrameOptions {
  owner?: Window                                // lies above it and goes with it; none is a main window
  paper?: boolean                               // never shown, full speed, can be printed
  size: Size; least?: Size
  abilities?: Abilities                         // all off where absent
}
export interface Abilities { resize: boolean; minimise: boolean; maximise: boolean }

/** One page in one frame. After its end every call does nothing. */
export interface Frame {
  readonly page: Page
  readonly owner: Window | null
  readonly live: boolean
  bounds(): Rect                                // a view's count from its owner's corner
  place(bounds: Partial<Rect>): void
  visible(): boolean
  show(): void                                  // never moves the keyboard
  hide(): void                                  // the page keeps its layout and its timers
  raise(): void
  cover(pressed: (() => void) | null, shade?: string): void   // presses come here and reach neither this page nor one below; shade: a colour laid over it
  cutOut(holes: Hole[]): void                   // there a view shows what lies below and leaves it the pointer; counted from its owner's corner
  end(): void                                   // asks nobody; its page and what it owns go too
  on<E extends keyof FrameEvents>(event: E, fn: (...args: FrameEvents[E]) => void): Off
}
export interface FrameEvents { ended: []; placed: [Rect] }

export interface Window extends Frame {
  state(): 'normal' | 'minimised' | 'maximised'
  set(state: 'normal' | 'minimised' | 'maximised'): void    // maximising shows it
  normalBounds(): Rect                          // those it goes back to
  allow(abilities: Abilities, least?: Size): void
  forward(): void                               // to the front, with the keyboard
  ground(colour: string): void
  title(text: string): void                     // what the desktop calls the program while this main window is shown
  close(): void                                 // asks `onClose` first, then ends
  onClose(fn: (keep: () => void) => void): Off
  onState(fn: (state: 'normal' | 'minimised' | 'maximised') => void): Off
}

export interface Page {
  readonly id: number                           // given by the layer; never read from a message
  readonly frame: Frame
  readonly live: boolean                        // false once its process is gone
  load(path: string): Promise<void>             // rejects with the reason
  send(kind: string, ...args: Plain[]): void
  zoom(): number
  setZoom(factor: number): void                 // stays through a load
  giveKeys(back?: boolean): void                // back: from a page that took it by itself
  hasKeys(): boolean
  holdKeys(combinations: string[]): void        // stopped before the page hears them, told as `key`
  paste(): Promise<void>                        // as by the key: the page hears the event, with all that the clipboard holds
  lend(file: string): Promise<string>           // an address at which it reads a file of the disk by itself, whatever its size
  world(name: string): Promise<World>           // the same name is the same world for the page's life
  tools(): Promise<boolean>                     // developer tools in a window of their own
  print(paper: Size): Promise<AsyncIterable<Uint8Array>>      // inches; backgrounds, outline and tags; `paper` windows only. Its bytes can be read once, as long as the page lives
  on<E extends keyof PageEvents>(event: E, fn: (...args: PageEvents[E]) => void): Off
}
export interface PageEvents {
  loaded: []; painted: []                       // painted: the first frame, also of a hidden window
  line: [level: string, text: string, source?: string, at?: number]   // console lines and uncaught errors
  dropped: [paths: string[]]                    // the author let go of files over it
  gone: [reason: string]; stuck: []             // the process ended; no answer for five seconds
  looping: [world: string]                      // a script of this world never rested and was stopped
  bothering: [world: string, how: 'slow' | 'keys' | 'cover' | 'shut']   // a script of this world keeps the author from writing; shut: for now
  snatching: []                                 // it sends the keyboard away from other pages, again and again
  keys: [taken: boolean, tabbed: boolean]; key: [combination: string]; released: [button: number]
}

/** An add-on's script beside the page: it shares the document and nothing else. */
export interface World { run(source: string, address: string): Promise<void> }   // a fault names address and line

export interface System {
  dark(): boolean; onDark(fn: () => void): Off
  languages(): string[]                         // the author's own order
  folder(which: 'documents' | 'desktop'): string
  pickFiles(owner: Window, o: { label: string; extensions: string[]; many: boolean }): Promise<string[]>
  pickFolder(owner: Window, start?: string): Promise<string | null>
  pickSave(owner: Window, o: { name: string; label: string; extension: string }): Promise<string | null>
  bin(path: string): Promise<void>              // rejects with the system's message
  open(target: string): Promise<void>           // a folder or a web address
  reveal(file: string): Promise<void>           // selected in its folder
  write(o: { text: string; html: string; picture?: Uint8Array }): Promise<{ image: boolean }>  // one clipboard write
  picture(): Promise<Uint8Array | null>         // the clipboard's picture as PNG
  asked: { act: string; target: Plain }[]       // in a quiet run: recorded here instead of done
}

export interface WorkerOptions { label: string; entry: string; reads: string[]; memory?: number; foreign?: boolean }   // reads: folders it may read; memory: the most megabytes it may fill before it ends; foreign: its code is a stranger's
export interface Worker {
  post(message: Plain, taken?: () => void): void                    // throws where the message cannot be copied
  onMessage(fn: (message: Plain) => void): Off
  onExit(fn: (code: number | null) => void): Off
  stop(): void                                  // also before it has come up
}

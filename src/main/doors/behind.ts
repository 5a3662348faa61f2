import type { Dialect } from '../../common/dialect'
import type { Run } from '../../common/editor'
import type { FilterTable } from '../../common/findfilters'
import type { Plain } from '../../common/port'
import type { Finding, LanguageSpan, WavedFinding } from '../../common/records'

// What stands behind the doors and lives in rooms of its own. The start hands each room's part in with `layBehind`.

type Row = Record<string, Plain>
type Soon<T> = T | Promise<T>
/** Whether something stands on disk now; null where there was nothing to do, false where it did not get there. */
type Written = boolean | null

export interface Spelling {
  wrong(dir: unknown, langs: unknown, words: string[]): Soon<string[]>
  suggest(dir: unknown, langs: unknown, word: unknown): Soon<string[]>
  /** The one of the named languages that knows the words best. */
  which(dir: unknown, langs: unknown, words: string[]): Soon<string>
  learn(dir: unknown, word: unknown): Soon<Written>
  forget(dir: unknown, word: unknown): Soon<Written>
  holds(dir: unknown, word: unknown): Soon<boolean>
  words(dir: unknown): Soon<string[]>
  /** Lets go of what it holds of a language whose package is gone. */
  forgetPack(tag: string): void
}

export interface Grammar {
  /** Switches the check on; on a later turn one of the two hooks hears whether it answers. */
  start(lang: string, hooks: { ready(): void; failed(): void }): void
  stop(): void
  /** Null where the paragraph was not asked about at all, which is not the same as nothing found. */
  check(lang: string, text: string, langs: string[] | undefined, dir: string | null, spans: LanguageSpan[] | undefined, dialect?: Dialect | null): Soon<Finding[] | null>
  wave(dir: unknown, rule: unknown, text: unknown, message: unknown): Soon<Written>
  take(dir: unknown, rule: unknown): Soon<boolean>
  unwave(dir: unknown, rule: unknown, text: unknown): Soon<Written>
  waved(dir: unknown): Soon<WavedFinding[]>
}

export interface Progress { phase: 'load'; tag: string; transferred: number; total: number; [field: string]: Plain }
export type Fetched = { done: true; failed?: string[] } | { error: string }

/** The language packages and word lexicons of this machine. `folder` is the user-data folder. */
export interface Packages {
  /** Where a language's package lies, wherever packages are looked up; null for none. */
  where(tag: string): string | null
  /** Lets go of what it built of a package that is gone. */
  forget(tag: string): void
  busy(): boolean
  /** Whether there is a server to fetch packages from. Without one the program offers no download. */
  offers(): boolean
  /** Fetches packages one after the other; one list at a time, a second one is answered "busy". Never fails. */
  load(folder: string, tags: string[], tell?: (step: Progress) => void): Promise<Fetched>
  /** Those whose fetched package the server holds newer. */
  stale(folder: string, tags: string[]): Promise<string[]>
  loadLexicons(folder: string, tags: string[]): Promise<unknown>
}

/** The room that runs the add-ons' code. What is installed, and what it may, stands in the rooms of its packages. */
export interface Addons {
  /** Takes down everything of an add-on that runs or stands: it is off, on its way out, or another version takes its place. */
  drop(name: string): Soon<void>
  /** It may run: what its surfaces laid in an earlier start stands again, and the windows ask for the checks anew. */
  wake(name: string): void
  /** Forgets what its surfaces kept for the next start. */
  forget(name: string): void
  /** Builds every standing surface again. */
  reload(): Soon<void>
  /** The themes there are have changed. */
  repaint(): void
  /** The interface is drawn at another scale. */
  rescale(scale: number): void
  /** The working window steps back, and what an add-on laid over it for a moment has nothing to stand over. */
  unlay(): void
  /** Opens the developer tools on a surface of an add-on; false where none stands. */
  devtools(name: string): boolean
  /** Tells an add-on all of its settings values, as after a write of one. */
  tellTuned(name: string, values: Row): void
  /** Tells it its values for a volume, where that is the open one. */
  tellBookTuned(bookDir: string, name: string, values: Row): Soon<void>
  /** Interface language, frame and theme again, to every surface that stands. */
  respeak(): void
  /** The author went into another volume: tells so, and where the selection stands now. */
  enteredVolume(): void
  /** What the search over a volume can be narrowed by: the program's filters, then the add-ons', each with its add-on's title. */
  filterTable(): FilterTable
  /** For each run of text whether every named filter of an add-on keeps it; null where they could not be asked. */
  keptRuns(filters: string[], runs: Run[]): Promise<boolean[] | null>
}

/** The application updater of an installed program. Hands over only downloads it has verified. */
export interface Updater {
  /** Whether this installation can put a new version in its own place; else an offer points to `page`. */
  readonly canInstall: boolean
  readonly page: string
  /** Looks at the release feed; null where it declines to on this installation. */
  look(): Promise<{ has: boolean; version: string | null } | null>
  /** How many bytes a download of the version last found fetches. */
  patchSize(): Promise<number>
  download(): Promise<void>
  /** Ends the program and installs; rejects where that fails before the end has begun. */
  install(): Promise<void>
  hear(news: {
    failed(error: unknown): void
    progress(progress: { percent: number; transferred: number; total: number }): void
    found(version: string): void
    downloaded(): void
  }): void
}

export interface Behind {
  spelling: Spelling
  grammar: Grammar
  packages: Packages
  addons: Addons
  /** Makes the updater; null in a working copy, which has none. */
  updater: (() => Updater) | null
}

/** Empty until the start has laid the rooms, which it does before any door opens. */
export const behind = {} as Behind

/** Lays rooms behind their doors. */
export function layBehind(rooms: Partial<Behind>): void {
  Object.assign(behind, rooms)
}

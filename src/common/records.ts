import type { Change } from './editor/changes'
import type { Doc, Place } from './editor/doc'
import type { Plain } from './port'

// The records that cross between the main process and the windows. Each room keeps its own inner types; what
// stands here is what another process reads of them.

/** A failure as it crosses a process: a short camel-case code, and the system's own message where it had one. */
export interface Failure { error: { code: string; message?: string } }
export type Or<T> = T | Failure

export const failed = (answer: unknown): answer is Failure => typeof answer === 'object' && answer !== null && 'error' in answer

/** What a thrown value says went wrong, in the system's own words. */
export const messageOf = (fault: unknown): string => fault instanceof Error ? fault.message : String(fault)

/** A project as the chooser lists it; a broken one carries only `id`, `dir` and `broken`. */
export interface ProjectSummary {
  id: string
  dir: string
  broken: null | 'missing' | 'unreadable'
  name: string
  author: string
  /** How many volumes of kind book. */
  books: number
  /** Address of its own cover, else of its first book's. */
  cover: string | null
  ownCover: boolean
  modified: number
}

/** Where a page reads a picture of the disk by itself, and its size in pixels where its file says so. */
export interface PictureSource { address: string; size: { width: number; height: number } | null }

export type VolumeKind = 'book' | 'binder'

/** A volume with every absent field replaced by its default. */
export interface VolumeRecord {
  id: string
  dir: string
  kind: VolumeKind
  title: string
  subtitle: string
  typing: Record<string, boolean>
  typeset: Record<string, string | number | boolean>
  toolset: Plain
  checks: Record<string, boolean>
  pageFormat: string
  /** Width and height in millimetres of the format 'custom'. */
  pageSize: [number, number] | null
  paragraphs: string
  chapterHead: string
  countStyle: string
  pageNumbers: string
  languages: string[]
  cover: string | null
  texture: string | null
  modified: number
}

export interface Extent { words: number; chars: number; tight: number }

/** An entry of a volume's tree: a section with entries of its own, or a chapter. Sections nest at most 10 deep. */
export type TreeEntry = TreeSection | TreeChapter
export interface TreeSection { type: 'section'; id: string; title: string; items: TreeEntry[]; [field: string]: unknown }
export interface TreeChapter extends Partial<Extent> {
  type: 'chapter'
  id: string
  title: string
  /** Where the author stopped reading, in pixels from the chapter's top. */
  place?: number
  caret?: Place
  /** Its count of sheets, and the key of the typesetting it was measured under. */
  pages?: number
  pagesKey?: string
  /** Steps out of the chapter counting; a role does so too and shows its word where the number stood. */
  unnumbered?: true
  role?: 'prologue' | 'epilogue'
  /** Stays off the paper in every export. */
  unprinted?: true
  /** Carries its title over its text. */
  titled?: true
  /** The page numbers turn from roman to arabic here. */
  arabic?: true
  checks?: Record<string, boolean>
  [field: string]: unknown
}

export interface TreeRead { tree: TreeEntry[]; open: string | null; halves?: Plain; problems: ('unreadable' | 'deep')[]; mtime: number }
export interface TreeWritten { tree: TreeEntry[]; open: string | null; mtime: number; merged?: true }
export interface ChapterRead extends Extent { doc: Doc; mtime: number }
export type ChapterWritten =
  | (Extent & { mtime: number })
  | (Extent & { conflict: string; clash: Clash })
/** A second version and the time its file had after the last write into it. */
export interface Clash { name: string; mtime: number }
/** What has changed in a chapter since the page last told of it, or in all of it where it says `since` which file it was read from. */
export interface Typed {
  changes: Change[]
  /** Whether nothing else has changed that is still to be told. */
  whole: boolean
  unwritten: boolean
  /** Whether it is to be written once a passage that was cut out of it has come to stand elsewhere. */
  waits?: boolean
  since: { mtime: number; clash: Clash | null } | null
}
/** A passage that was cut out: the paragraphs it stood in, and its own words. */
export interface Passage { doc: Doc; said: string }
export interface SecondVersion extends Extent { name: string; mtime: number; unreadable?: true }

export interface Made { made: TreeEntry[] }

/** One mistaken or doubtful place in a paragraph, in UTF-16 units of its text. */
export interface Finding { at: number; length: number; message: string; replacements: string[]; rule: string; [field: string]: Plain }
export interface WavedFinding { rule: string; text: string | null; /** What the author read when waving it. */ message?: string }
/** A stretch of a paragraph in another language: first place, end place, language tag. */
export type LanguageSpan = [from: number, to: number, tag: string]

/** An entry of a project's sources; its fields are its kind's. */
export interface SourceRecord { id: string; kind: string; [field: string]: Plain }

export interface Palette { id: string; name: string; light: PaletteColours; dark: PaletteColours; [field: string]: Plain }
export type PaletteColours = Record<string, string>

export interface UpdateOffer { kind: 'update'; version: string; current: string; size: number | null; manual: boolean; page: string }

export type FontCut = 'regular' | 'bold' | 'italic' | 'bolditalic'
/** One cut of a typeface as its file lies on disk. `broken` says why its file is no font that can be set in. */
export interface FontFile {
  url: string
  name: string
  bytes: number
  broken: string | null
  /** One file for every weight. */
  variable: boolean
  /** Characters a manuscript needs and this file does not draw. */
  missing: string[]
}
/** A typeface of the author's own; `family` is also its face id. */
export interface FontFamily { family: string; files: Partial<Record<FontCut, FontFile>>; bytes: number; cuts: FontCut[]; variable: boolean }

/** A face the program offers by its id: a shipped one with its family list, or an add-on's with its files. */
export type FaceEntry = ShippedFace | AddonFace
export interface ShippedFace { id: string; face: string; owner?: undefined; draw?: undefined }
/** `owner` and `addon` are the add-on's id and title. A face with `draw` is for drawing elements and in no list. */
export interface AddonFace extends Omit<FontFamily, 'family'> { id: string; owner: string; name: string; addon: string; draw: boolean; face?: undefined }

/** Font files looked at before anything is copied, by the family each of them names. */
export interface FontLook { families: PickedFamily[]; refused: { name: string; code: string; message?: string }[] }
/** `places` suggests which of the files, by its index, is which cut. */
export interface PickedFamily { family: string; files: PickedFont[]; places: Partial<Record<FontCut, number>> }
export interface PickedFont extends Omit<FontFile, 'broken'> { path: string; cut: FontCut; fsType: number | null }
/** The file to be copied for each cut; a family has at least its `regular`. */
export type FontPlan = Partial<Record<FontCut, string>>

/** What a dialog window is opened with: its kind names the dialog, the rest is that dialog's own. */
export interface DialogSpec { kind: string; [field: string]: Plain }

/** What the working window sends of its message strip, so that it can be shown above add-on surfaces. */
export interface StripPicture {
  turn: number
  veiled: boolean
  rect: { x: number; y: number; width: number; height: number }
  /** How far its shadow reaches beyond it. */
  reach: { top: number; right: number; bottom: number; left: number }
  root: Plain
  mode: string
  node: Plain
}
export interface StripPaint { turn: number; root: Plain; mode: string; node: Plain; place: Plain }

/** A row that the program or an add-on contributes to a menu, bar or list; an add-on's carries its owner. */
export interface Contribution { id: string; owner?: string; name?: string; label?: string; icon?: string; editor?: boolean; [field: string]: Plain }
export interface Marks { owner: string; marks: Record<string, Plain> }

/** An installed add-on, whether it runs or not. */
/**
 * Why the program switched an add-on off. Its script beside the author's text failed, never came to rest, brought the window down,
 * slowed it, took the author's keys, lay over all that they could press, or ran while no press of theirs reached anything.
 */
export interface Fall { why: 'threw' | 'looped' | 'crashed' | 'slow' | 'keys' | 'cover' | 'shut'; /** What the script said as it failed. */ message: string }
export interface AddonEntry {
  name: string
  on: boolean
  from: string | null
  at: string | null
  dev: boolean
  /** It stands still because its files ask for more than the author has agreed to. */
  grew?: boolean
  fell?: Fall
  verified: boolean
  manifest: Plain
  error: { code: string; field?: string; need?: string } | null
}
export interface Notice { /** The add-on's. */ title: string; text: string; kind: 'done' | 'failed'; action: string | null }
export interface Box { x: number; y: number; width: number; height: number }

/** A place at which the search over a volume found something, and the text around it. */
export type FoundAt = { chapter: string; line: string; /** Where in the line the find itself begins. */ into: number } & (
  | { where: 'text'; from: Place; to: Place }
  | { where: 'note'; note: string }
  /** `from` is the footnote's figure in the text; `at` and `length` say where in its own words the find stands. */
  | { where: 'footnote'; foot: string; from: Place; to: Place; at: number; length: number }
)

/** What that search found, chapter by chapter in the order of the volume. */
export interface Finds {
  docs: { id: string; count: number; spots: FoundAt[] }[]
  /** All finds; never capped. */
  count: number
  /** How many of them are among the `spots`. */
  shown: number
}

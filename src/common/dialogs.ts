import type { AddonRow, AddonValue } from './addons'
import type { Source } from './cite'
import type { FilePreview } from './importing'
import type { Plain } from './port'
import type { Panel } from './panels'
import type { DialogSpec, FontLook, FontPlan, UpdateOffer, VolumeKind, VolumeRecord } from './records'
import type { ToolSetNow, ToolTable } from './toolbar'
import type { Deviations } from './typeset'

// Every dialog of the program: what it is opened with and what it answers. Whoever dismisses one has answered null.

/** Callers name text keys and hand over values; the dialog words them, in the terms of a volume's kind. */
export interface Worded { title: string; body: string; values?: Readonly<Record<string, string | number>>; severe?: boolean; of?: VolumeKind | null }
/** With a `check` the answer says whether that was ticked; `bodyArmed` then stands in the place of `body`. */
export interface Confirming extends Worded { confirm: string; check?: string; bodyArmed?: string }

/** An area of the volume dialog: the program's go by their id alone, an add-on's brings rows of its own. */
export interface BookCategory { id: string; owner?: string; title?: string; addon?: string; rows?: AddonRow[] }
/** To make a volume (`make`), or to edit the one that stands (`book`). */
export interface BookAsked {
  make?: VolumeKind
  /** The project. */
  dir: string
  /** The last volume of the kind, whose settings a new one starts from. */
  last?: Partial<VolumeRecord> | null
  book?: VolumeRecord
  /** How many sheets the edited volume stands on; 0 where nobody counted. */
  pages?: number
  /** Where a new volume's folder is made; null for a project that is not in the library. The main process adds this and what follows. */
  booksDir?: string | null
  categories?: BookCategory[]
  /** What each add-on's file holds for the edited volume, by the add-on's id. */
  addonValues?: Record<string, Record<string, Plain>>
}

export interface ToolsAsked {
  sets?: Partial<ToolSetNow>[]
  tools: ToolTable
  /** How many volumes of the project stand on each set. */
  uses?: Record<string, number>
  /** The open volume's set. */
  using?: string
  /** The set that opens in its name field. */
  naming?: string | null
}

export interface PanelsAsked {
  /** The stored order; null is the program's own. */
  panels: string[] | null
  /** The panels of add-ons. The program's own need not come along. */
  extra?: Record<string, Panel>
  /** What those add-ons are called. */
  addons?: Record<string, string>
}

/** An add-on that was fetched and judged, and of which nothing is written yet. */
export interface AddonOffered {
  title: string
  author: string
  version: string
  description: string
  icon: string
  needs: { need: string; why: string }[]
  panel: boolean
  /** Neither from the program's catalogue nor with a seal that held. */
  alien: boolean
  /** The version it replaces, '' on a first install. */
  from: string
  /** That one is the newer of the two. */
  older?: boolean
  /** It lies here already, and is only to be switched on. */
  here?: boolean
}

export interface AddonSetupAsked {
  name: string
  title: string
  author?: string
  version?: string
  icon?: string
  verified?: boolean
  rows: AddonRow[]
  values: Record<string, AddonValue>
  /** The add-on's panel, where it is asked whether that goes into the rail. */
  panel: { label: string } | null
  laid: boolean
}

export interface AddonDialogAsked {
  addon: string
  title: string
  note: string | null
  buttons: { id: string; label: string; primary: boolean }[]
  size: { width: number; height: number }
}

export interface ImportAsked {
  files: FilePreview[]
  folder: string
  binder: boolean
  /** Every section of the volume by its whole path, in the order of the tree. */
  sections: { id: string; title: string }[]
  /** The one entry chosen in the tree. */
  behind: { id: string; title: string } | null
}
/** How documents come in. The fields not named here are the reader's business. */
export interface ImportPlan {
  /** `end`, `behind` the chosen entry, or `in:` and the id of a section. */
  where: string
  /** The title of a new section for all that comes in. */
  section: string | null
  settings: TakenSettings | null
  [field: string]: unknown
}
/** What the documents say about the volume as a whole. */
export interface TakenSettings {
  title?: string
  language?: string
  paragraphs?: string
  chapterHead?: string
  lineHeight?: number
  head?: Deviations
  count?: Deviations
}

export interface ExportAsked {
  of?: VolumeKind
  title: string
  chapters: number
  words: number
  /** The chosen chapters and the open one, counted as the whole volume is. */
  selection: { chapters: number; words: number }
  open: { chapters: number; words: number }
  pageFormat: string
  pageSize: [number, number] | null
  hasCover: boolean
  outlineFigures: boolean
  sourcesTitle?: 'bibliography' | 'literature' | 'sources' | 'works'
  hasSelection: boolean
  hasOpen: boolean
  /** Every chapter, where one of them is kept off the paper. */
  list: { id: string; title: string; words: number; unprinted: boolean }[] | null
  /** An add-on's own format names its owner and brings its words. */
  formats: { id: string; icon: string; owner?: string; label?: string; title?: string }[]
}
export interface ExportAnswered { scope: 'book' | 'selection' | 'chapter'; picked: string[] | null; [field: string]: unknown }

/** Each kind with its question and its answer. */
export interface Dialogs {
  notice: [Worded, true]
  confirm: [Confirming, true | { toTrash: boolean }]
  terms: [object, true]
  project: [{ /** The main process adds it. */ defaultParent?: string }, { dir: string }]
  remove: [{ dir: string; name: string; broken: boolean }, { toTrash: boolean }]
  book: [BookAsked, { dir: string }]
  source: [{ source?: Source; /** The source given is new all the same: it could not be saved. */ fresh?: boolean }, Source]
  font: [FontLook & { /** The families that are there already. */ known: string[] }, { family: string; plan: FontPlan }[]]
  tools: [ToolsAsked, { sets: ToolSetNow[] }]
  panels: [PanelsAsked, { panels: string[] }]
  import: [ImportAsked, ImportPlan]
  export: [ExportAsked, ExportAnswered]
  addon: [{ offer: AddonOffered }, true]
  addonSetup: [AddonSetupAsked, true]
  addonLog: [{ name: string; title: string }, true]
  addonDialog: [AddonDialogAsked, null]
  setup: [{ defaultDir: string; shortcut: boolean; packs: { tag: string; weight: number }[] }, { dir: string; grammar: boolean; shortcut: boolean }]
  update: [Omit<UpdateOffer, 'kind'> & { /** Begins at once. */ start?: boolean }, { failed: true; why: string }]
}
export type DialogKind = keyof Dialogs
export type Asked<Kind extends DialogKind> = Dialogs[Kind][0]
export type Answered<Kind extends DialogKind> = Dialogs[Kind][1] | null

/** A question as it goes over the bridge. */
export const dialogSpec = <Kind extends DialogKind>(kind: Kind, question: Asked<Kind>): DialogSpec => ({ ...question, kind }) as unknown as DialogSpec

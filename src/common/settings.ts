import { ROWS_DEFAULT } from './zoom'

/** The author's program-wide habits, and where one last stood. Windows hold copies; the main process owns it. */
export interface Settings {
  format: 1
  /** A shipped palette, or an add-on's theme as `<add-on>/<theme>`. */
  theme: string
  mode: 'auto' | 'light' | 'dark'
  /** Percent. */
  uiScale: number
  sheetScale: number
  /** Sheets side by side on the desk. */
  sheetColumns: number
  lang: string
  /** A shipped face, a family of the author's own, or an add-on's face; one that is nowhere now stays. */
  bookFont: string
  quotes: boolean
  dash: boolean
  bullets: boolean
  numbers: boolean
  rule: boolean
  correct: boolean
  spelling: boolean
  grammar: boolean
  /** Add-on checks by id; one that is absent is on. */
  checks: Record<string, boolean>
  setupDone: boolean
  newProjectDir: string | null
  backup: boolean
  /** Minutes, or only when the working window closes. */
  backupEvery: number | 'close'
  backupDir: string | null
  backupMarkdown: boolean
  backupText: boolean
  backupSay: boolean
  backupTidy: boolean
  /** What decides which backups are old: how many there are, or how many days. */
  backupSweep: 'count' | 'age'
  backupKeep: number
  backupAge: number
  windowSize: WindowSize
  dialogSize: WindowSize
  /** Where the line between rows and sheet stands in the volume dialog. */
  dialogRows: number
  /** 0 is a column that is shut. */
  sidebarWidth: number
  annexWidth: number
  toolbarShut: boolean
  notesOff: boolean
  focusMode: boolean
  shelfShut: { books: boolean; binders: boolean }
  settingsPlace: { zone: string; cat: string; scroll: number }
  lastPlace: { project?: string | null; book?: string | null }
  lastView: { view?: string | null; addon?: string | null }
  /** Colours the author mixed, `#RRGGBB` in upper case. */
  inkColours: string[]
  markColours: string[]
  /** Shortcuts that deviate from the table, by command; an empty one takes the command's key away. */
  keys: Record<string, string>
  /** `sheetShift`: where the paper lies across the desk, -1 hard left to 1 hard right; absent in the middle. */
  layout: { manuscript?: { book?: { sheetShift?: number }; binder?: { sheetShift?: number } } }
  toolsets: ToolSet[]
  /** The annex rail's order; null is the program's own. */
  panels: string[] | null
}

export interface WindowSize { width: number; height: number; maximized: boolean }

/** A set of tools: the row above the sheet and the row over a held passage. An absent row is the default one. */
export interface ToolSet { id: string; name?: string; tools?: string[]; box?: string[] }

/** What applies until the author says otherwise, in the order of the file. */
export const DEFAULTS: Settings = {
  format: 1,
  theme: 'papier',
  mode: 'auto',
  uiScale: 100,
  sheetScale: 100,
  sheetColumns: 1,
  lang: 'de',
  bookFont: 'merriweather',
  quotes: true,
  dash: true,
  bullets: true,
  numbers: true,
  rule: true,
  correct: true,
  spelling: true,
  grammar: true,
  checks: {},
  setupDone: false,
  newProjectDir: null,
  backup: false,
  backupEvery: 15,
  backupDir: null,
  backupMarkdown: false,
  backupText: false,
  backupSay: true,
  backupTidy: true,
  backupSweep: 'count',
  backupKeep: 20,
  backupAge: 30,
  windowSize: { width: 1040, height: 600, maximized: true },
  dialogSize: { width: 1150, height: 640, maximized: true },
  dialogRows: ROWS_DEFAULT,
  sidebarWidth: 220,
  annexWidth: 0,
  toolbarShut: false,
  notesOff: false,
  focusMode: false,
  shelfShut: { books: false, binders: false },
  settingsPlace: { zone: 'general', cat: 'ui', scroll: 0 },
  lastPlace: { project: null, book: null },
  lastView: { view: null, addon: null },
  inkColours: [],
  markColours: [],
  keys: {},
  layout: {},
  toolsets: [],
  panels: null,
}

/** The longest list of own colours; the picker's eighth place mixes a new one. */
export const OWN_MOST = 7

export const SHEET_COLUMNS_MIN = 1
export const SHEET_COLUMNS_MAX = 5

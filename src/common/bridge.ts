import type { Dialect } from './dialect'
import type { Doc } from './editor/doc'
import type { FilterTable } from './findfilters'
import type { FilePreview, OutlineAnswer } from './importing'
import type { Command } from './keys'
import type { Plain } from './port'
import type {
  AddonEntry, Box, ChapterRead, ChapterWritten, Clash, Contribution, DialogSpec, Extent, FaceEntry, Failure, Finding, Finds, FontFamily, FontLook, FontPlan,
  LanguageSpan, Made, Marks, Notice, Or, Palette, Passage, PictureSource, ProjectSummary, SecondVersion, SourceRecord, StripPaint, StripPicture,
  TreeEntry, TreeRead, TreeWritten, Typed, UpdateOffer, VolumeKind, VolumeRecord, WavedFinding,
} from './records'
import type { Settings } from './settings'

/**
 * The contract between a program page and the main process. A page finds it as `api`; the main process
 * answers it with one door a member. Both ends are typed from this one table.
 *
 * `ask` has one answer. `tell` goes one way. `hear` takes a listener: each registration adds one, none is taken
 * off. `inside` is answered in the page itself.
 */
export interface Ask<A extends unknown[], R> { shape: 'ask'; types?: (...args: A) => R }
export interface Tell<A extends unknown[]> { shape: 'tell'; types?: (...args: A) => void }
export interface Hear<A extends unknown[]> { shape: 'hear'; types?: (...args: A) => void }
export interface Inside<F> { shape: 'inside'; types?: F }

const ask = <A extends unknown[], R>(): Ask<A, R> => ({ shape: 'ask' })
const tell = <A extends unknown[]>(): Tell<A> => ({ shape: 'tell' })
const hear = <A extends unknown[]>(): Hear<A> => ({ shape: 'hear' })
const inside = <F>(): Inside<F> => ({ shape: 'inside' })

/** A member that is to be asked, and what it is handed. */
export type Owed = [family: string, member: string, ...args: Plain[]]

type Row = Record<string, Plain>

/** Rows that the program and the add-ons lay into one menu, bar or list. */
const contributions = <A extends unknown[]>() => ({
  entries: ask<[], Contribution[]>(),
  onChanged: hear<[]>(),
  run: ask<A, void>(),
})

export const BRIDGE = {
  window: {
    control: tell<[command: string]>(),
    onState: hear<[maximized: boolean]>(),
    onVeil: hear<[on: boolean]>(),
    veilClick: tell<[]>(),
    onVeilClick: hear<[]>(),
    ground: tell<[color: string]>(),
    /** What the system's own title bar says while this main window is shown. */
    title: tell<[text: string]>(),
    placed: tell<[hasPlace: boolean]>(),
    onFlush: hear<[why: 'close' | 'update']>(),
    flushed: tell<[go?: boolean]>(),
    onSave: hear<[]>(),
    saved: tell<[]>(),
    /** What the page would ask for if the author left the field that is being typed in; done for it where the page goes first. */
    owe: tell<[call: Owed | null]>(),
  },
  strip: {
    mirror: tell<[picture: StripPicture | null]>(),
    onLifted: hear<[on: boolean]>(),
    onPress: hear<[turn: number, which: 'strip' | number]>(),
    onElsewhere: hear<[]>(),
    onPaint: hear<[paint: StripPaint | null]>(),
    painted: tell<[]>(),
    pressed: tell<[turn: number, which: 'strip' | number]>(),
    elsewhere: tell<[]>(),
  },
  addon: {
    list: ask<[], { addons: AddonEntry[]; rail: Row[]; panels: Row[]; categories: Row[] } | Failure>(),
    /** The address of the page that explains a refusal, where there is one. */
    page: ask<[code: string], string | null>(),
    catalog: ask<[], { addons: Row[]; updates: Record<string, { version: string; url: string }> } | Failure>(),
    inspect: ask<[url: string, name: string | null], { offer: Row } | Failure>(),
    /** Gives up the archive that this window is having fetched; the answer is then a refusal named `stopped`. */
    stop: tell<[]>(),
    install: ask<[ticket: number], { addon: AddonEntry; error?: Row } | Failure>(),
    remove: ask<[name: string], { name: string; error?: Row } | Failure>(),
    /** `asks`: the author must see its permissions first, and `consent` are those they agreed to. */
    toggle: ask<[name: string, on: boolean, consent?: Plain], { name: string; on: boolean } | { asks: Row } | Failure>(),
    reload: ask<[], void>(),
    archives: ask<[], string[]>(),
    onChanged: hear<[]>(),
    onSwitched: hear<[name: string, on: boolean]>(),
    protocol: ask<[name: string], string | null>(),
    exportLog: ask<[name: string, label: string], { ok: true } | { canceled: true } | Failure>(),
    devtools: ask<[name: string], boolean>(),
    values: ask<[name: string], Row | null>(),
    tune: ask<[name: string, id: string, value: Plain], { name: string; values: Row } | Failure>(),
    show: ask<[name: string, bounds: Box], Row | null>(),
    hide: ask<[name: string], boolean>(),
    panel: ask<[name: string, bounds: Box], void>(),
    unpanel: ask<[name: string], boolean>(),
    /** Where menus, tooltips and the like stand over the page, and so over the surfaces of add-ons. */
    over: tell<[boxes: (Box & { round: number })[]]>(),
    onFrame: hear<[name: string, spec: Row]>(),
    pick: ask<[name: string, id: string], void>(),
    onSaid: hear<[text: string]>(),
    onNotice: hear<[name: string, notice: Notice]>(),
    onNoticeGone: hear<[name: string]>(),
    noticePress: ask<[name: string], void>(),
    noticeHeld: tell<[name: string]>(),
    onAsk: hear<[ticket: number, want: string, offer?: Plain]>(),
    told: tell<[ticket: number, answer: Plain]>(),
    selectionMoved: tell<[]>(),
  },
  editor: {
    names: ask<[], string[]>(),
    running: inside<() => string[]>(),
    load: inside<(name: string) => Promise<boolean>>(),
    drop: inside<(name: string) => void>(),
    call: inside<(name: string, hook: string, ...args: unknown[]) => unknown>(),
    ask: inside<(name: string, hook: string, ...args: unknown[]) => { ok: true; value: boolean } | { ok: false }>(),
    onFault: inside<(fn: (name: string) => void) => void>(),
    onKind: inside<(fn: (name: string, kind: string, about: Row) => void) => void>(),
    onGone: inside<(fn: (name: string) => void) => void>(),
    /** A script never rested and was ended, and with it what this page was to go on with behind it. */
    onEnded: inside<(fn: () => void) => void>(),
    /** Some script has closed this page to the author. Another page comes in its place. */
    shut: inside<() => void>(),
    onAsk: inside<(fn: (name: string, field: Row, draw: ((text: string, box: object) => void) | null) => Promise<string | null>) => void>(),
  },
  keys: {
    commands: ask<[], Command[]>(),
    onChanged: hear<[]>(),
    onCommand: hear<[id: string]>(),
    /** `editor` where the function stands in the script beside this page's text. */
    run: ask<[id: string], 'editor' | null>(),
  },
  context: contributions<[id: string, item: string | null, ctx: Plain]>(),
  marks: { entries: ask<[], Marks[]>(), onChanged: hear<[]>() },
  treeMarks: { entries: ask<[bookDir: string], Marks[]>(), onChanged: hear<[]>() },
  menu: contributions<[id: string, item: string | null, ctx: Plain]>(),
  tools: contributions<[id: string, ctx: Plain]>(),
  inserts: contributions<[id: string, ctx: Plain]>(),
  checks: {
    entries: ask<[], Contribution[]>(),
    onChanged: hear<[]>(),
    run: ask<[ids: string[], paragraph: { text: string; lang: string }], Record<string, { from: number; to: number; message: string; take?: string }[]>>(),
  },
  library: {
    onChanged: hear<[]>(),
    switch: tell<[]>(),
    back: tell<[]>(),
    /** `byPointer` tells that the author works with the mouse, and needs no ring around what has the keyboard. */
    pick: tell<[dir: string, byPointer?: boolean]>(),
    onOpen: hear<[dir: string, byPointer: boolean]>(),
    /** A project that was moved has been found again. */
    onFound: hear<[oldDir: string, newDir: string]>(),
    list: ask<[], ProjectSummary[]>(),
    add: ask<[dir: string], Or<{ dir: string; duplicate?: true }>>(),
    exists: ask<[parent: string, name: string], boolean>(),
    create: ask<[fields: { name: string; author: string; parent: string }], Or<{ dir: string }>>(),
    rename: ask<[dir: string, name: string], Or<{ dir: string; name: string }>>(),
    remove: ask<[dir: string, toTrash: boolean], Or<{ dir: string; trashed: boolean }>>(),
    relocate: ask<[oldDir: string, newDir: string], Or<{ dir: string }>>(),
    /** The source of a cover, by the address that a project or volume came with. */
    picture: ask<[cover: string], PictureSource | null>(),
  },
  books: {
    list: ask<[dir: string], VolumeRecord[]>(),
    preview: ask<[bookDir: string], { count: number; lines: string[] }>(),
    create: ask<[dir: string, title: string, kind?: VolumeKind, docs?: Plain[]], Or<{ dir: string }>>(),
    cover: ask<[bookDir: string, source: string], Or<{ dir: string; cover: string }>>(),
    image: ask<[bookDir: string, source: string], Or<{ name: string }>>(),
    clipImage: ask<[bookDir: string], Or<{ name: string }>>(),
    /** The source of a picture of the volume. */
    picture: ask<[bookDir: string, name: string], PictureSource | null>(),
    clearCover: ask<[bookDir: string], Or<{ dir: string }>>(),
    /** `since` are the fields as the author found them: only what is another now is written, also within typesetting and switches. */
    set: ask<[bookDir: string, fields: Row, since?: Row], Or<{ written: Row; back: Row }>>(),
    tune: ask<[bookDir: string, values: Record<string, Row>], Or<{ ok: true }>>(),
    order: ask<[dir: string, dirs: string[]], Or<{ dirs: string[] }>>(),
    trash: ask<[bookDir: string], Or<{ dir: string; trashed: true }>>(),
  },
  project: {
    set: ask<[dir: string, fields: Row], Or<{ written: Row; back: Row }>>(),
    cover: ask<[dir: string, source: string], Or<{ dir: string; cover: string }>>(),
    clearCover: ask<[dir: string], Or<{ dir: string }>>(),
  },
  manuscript: {
    read: ask<[bookDir: string], Or<TreeRead>>(),
    write: ask<[bookDir: string, tree: TreeEntry[], open: string | null, halves: Plain, since: { tree: TreeEntry[]; mtime: number }], Or<TreeWritten>>(),
    chapter: ask<[bookDir: string, id: string], Or<ChapterRead>>(),
    writeChapter: ask<[bookDir: string, id: string, doc: Doc, mtime: number, clash?: Clash | null], Or<ChapterWritten>>(),
    /** Tells what was typed since the last write. Answers true where the whole chapter must be told anew. */
    typed: ask<[bookDir: string, id: string, typed: Typed], boolean>(),
    /** Tells of a passage that was cut out of a chapter, and of null once it has been pasted. */
    cut: tell<[bookDir: string, id: string, passage: Passage | null]>(),
    /** Tells the title an entry is being given in place of another, and null once its field is closed. */
    title: tell<[bookDir: string, id: string, title: string | null, was: string]>(),
    /** `from` is the chapter that the document is cut out of. */
    create: ask<[bookDir: string, doc: Doc | null, from?: string], Or<{ id: string }>>(),
    /** Tells that a chapter's text is on its way into another one, or out of it, and null once it has arrived. */
    halves: tell<[bookDir: string, id: string, other: string | null]>(),
    trash: ask<[bookDir: string, id: string], Or<{ trashed: boolean }>>(),
    seconds: ask<[bookDir: string], Or<{ counts: Record<string, number>; lone: { id: string; count: number; words: number }[] }>>(),
    secondsOf: ask<[bookDir: string, id: string], Or<SecondVersion[]>>(),
    readSecond: ask<[bookDir: string, id: string, name: string], Or<{ doc: Doc; mtime: number }>>(),
    keepSecond: ask<[bookDir: string, id: string, name: string], Or<{ made: TreeEntry }>>(),
    trashSecond: ask<[bookDir: string, id: string, name: string, mtime: number], Or<{ trashed: boolean }>>(),
    trashSeconds: ask<[bookDir: string, id: string], Or<{ docs: Doc[]; names: string[] }>>(),
    putSeconds: ask<[bookDir: string, id: string, docs: Doc[]], Or<{ put: (Clash | null)[] }>>(),
  },
  finds: {
    /** A newer question of the same page ends an older one, whose answer is null. */
    search: ask<[bookDir: string, word: string, filters: string[], round: number], Finds | null>(),
    /** What the question of this round has found so far. */
    onFound: hear<[round: number, soFar: Finds]>(),
    filters: ask<[], FilterTable>(),
    onFilters: hear<[]>(),
  },
  clip: {
    /** `seen` names the second version that a chapter's text stands in on the paper; `whole` takes its other versions along. */
    copy: ask<[bookDir: string, nodes: TreeEntry[], seen?: Record<string, string>, whole?: boolean], Or<{ copied: true }>>(),
    has: ask<[], boolean>(),
    paste: ask<[bookDir: string, depth: number], Or<Made>>(),
    duplicate: ask<[bookDir: string, nodes: TreeEntry[], depth: number, seen?: Record<string, string>], Or<Made>>(),
    onChanged: hear<[has: boolean]>(),
  },
  import: {
    formats: ask<[], { ext: string; owner?: string; label?: string; title?: string }[]>(),
    read: ask<[paths: string[]], Or<{ files: FilePreview[]; folder: string }>>(),
    outline: ask<[file: string, rule: Plain], Or<OutlineAnswer>>(),
    run: ask<[bookDir: string, paths: string[], plan: Plain], Made | (Failure & Made) | Failure>(),
    /** Gives up what this window is having read; the answer is then a refusal named `stopped`, and nothing was written. */
    stop: tell<[]>(),
  },
  fonts: {
    list: ask<[], FontFamily[]>(),
    entries: ask<[], FaceEntry[]>(),
    look: ask<[paths: string[]], FontLook>(),
    /** The titles of the volumes in which a family is used. */
    usage: ask<[family: string], string[]>(),
    add: ask<[family: string, plan: FontPlan], Or<{ family: FontFamily }>>(),
    remove: ask<[family: string], Or<{ family: string }>>(),
    onChanged: hear<[]>(),
  },
  spelling: {
    wrong: ask<[dir: string, langs: string[], words: string[]], string[]>(),
    suggest: ask<[dir: string, langs: string[], word: string], string[]>(),
    which: ask<[dir: string, langs: string[], words: string[]], string>(),
    learn: ask<[dir: string, word: string], boolean | null>(),
    forget: ask<[dir: string, word: string], boolean | null>(),
    holds: ask<[dir: string, word: string], boolean>(),
    words: ask<[dir: string], string[]>(),
    onChanged: hear<[word: string]>(),
  },
  grammar: {
    /** `dialect`: who speaks one in the paragraph's chapter. What is grammar there is a mistake elsewhere. */
    check: ask<[lang: string, text: string, langs: string[], dir: string | null, spans: LanguageSpan[], dialect?: Dialect | null], Finding[] | null>(),
    onReady: hear<[]>(),
    onFailed: hear<[]>(),
    onLoading: hear<[step: Plain]>(),
    onLoaded: hear<[ok: boolean]>(),
    state: ask<[], { has: boolean; busy: boolean; weight: number }>(),
    fetch: ask<[tags?: string[]], void>(),
    /** `weight` in millions of bytes; 0 for what can be fetched from nowhere. `fetched`: the author's to throw away and fetch again. */
    packs: ask<[], { tag: string; there: boolean; weight: number; fetched?: true }[]>(),
    drop: ask<[tag: string], { done: true } | { error: string }>(),
    wave: ask<[dir: string, rule: string, text: string | null, message: string], boolean | null>(),
    take: ask<[dir: string, rule: string], boolean>(),
    unwave: ask<[dir: string, rule: string, text: string | null], boolean | null>(),
    waved: ask<[dir: string], WavedFinding[]>(),
    onChanged: hear<[]>(),
  },
  sources: {
    list: ask<[dir: string], SourceRecord[]>(),
    usage: ask<[dir: string, id: string], { book: string; chapter: string; source: string }[]>(),
    cited: ask<[bookDir: string, except: string | null], string[]>(),
    save: ask<[dir: string, source: SourceRecord], boolean | null>(),
    drop: ask<[dir: string, id: string, using?: Plain], boolean | null | { used: Plain }>(),
    onChanged: hear<[]>(),
  },
  update: {
    run: ask<[], { ok: true } | { ok: false; why: string }>(),
    go: ask<[start?: boolean], void>(),
    check: ask<[], { has: boolean; version: string | null } | { failed: true; why: string }>(),
    onProgress: hear<[progress: { percent: number; transferred: number; total: number }]>(),
    onReady: hear<[offer: UpdateOffer]>(),
    /** The download is whole: whether the text is written and the install begins, or the author is being asked. */
    onWritten: hear<[written: boolean]>(),
    onBroke: hear<[why: string]>(),
  },
  backup: {
    now: ask<[], void>(),
    onDone: hear<[]>(),
    onBroke: hear<[about: { folder: string | null; code?: string }]>(),
  },
  export: {
    formats: ask<[], { id: string; icon: string; owner?: string; label?: string; title?: string }[]>(),
    /** `round` is the window's own number for this export. */
    run: ask<[bookDir: string, plan: Plain, round?: number], Row | Failure>(),
    /** How many pages of an export under way stand, of about how many; both 0 as it begins, and for a format that has none. */
    onPage: hear<[page: number, all: number, round: number]>(),
    /** Gives up the export of this round, or all that this window has had written and are not done yet. */
    stop: tell<[round?: number]>(),
    /**
     * The hidden page that pours a book hears its order, says how far it is, and answers once. Then the first part of the book
     * stands there, and it answers again when it has laid another, or the whole book for none.
     */
    onPour: hear<[spec: Plain]>(),
    onPart: hear<[part: number | null]>(),
    laid: tell<[sheets: number, all: number]>(),
    poured: tell<[result: Plain]>(),
    /** It draws a picture anew in another kind of file, and answers null where it cannot. */
    onRedraw: hear<[address: string, type: string]>(),
    redrawn: tell<[picture: Plain]>(),
  },
  filePath: inside<(file: object) => string>(),
  dialog: {
    open: ask<[spec: DialogSpec], Plain>(),
    spec: ask<[], DialogSpec | null>(),
    ready: tell<[height: number, width?: number]>(),
    sizing: tell<[wide: boolean]>(),
    done: tell<[answer?: Plain]>(),
    hole: ask<[box: Box], void>(),
    press: ask<[id: string], void>(),
  },
  /** Pastes where the caret stands, as its key does; a page may not do that by itself. */
  paste: ask<[], void>(),
  writeClipboard: ask<[text: string, html: string, file?: string | null], { image: boolean }>(),
  pickFolder: ask<[startIn?: string | null], string | null>(),
  pickImage: ask<[label: string], string | null>(),
  pickWord: ask<[label: string, extensions: string[]], string[]>(),
  pickFont: ask<[label: string], string[]>(),
  pickAddon: ask<[label: string], string[]>(),
  showInFolder: ask<[target: string], boolean>(),
  openWeb: ask<[url: string], boolean>(),
  palettes: ask<[], Palette[]>(),
  onPalettes: hear<[]>(),
  zoom: ask<[scale: number], number>(),
  texts: ask<[lang: string], Record<string, string> | null>(),
  textsList: ask<[], string[]>(),
  terms: ask<[], string | null>(),
  settings: {
    all: ask<[], Settings>(),
    defaults: ask<[], Settings>(),
    set: ask<[key: string, value: Plain], boolean>(),
    reset: ask<[keys: string[]], boolean>(),
    onChanged: hear<[all: Settings]>(),
    open: ask<[dir?: string | null, bookDir?: string | null, zone?: string | null, cat?: string | null], null>(),
    context: ask<[], {
      version: string; updates: boolean; appDir: string; project: ProjectSummary | null; books: VolumeRecord[]; bookDir: string | null
      backup: { every: readonly (number | 'close')[]; keep: readonly number[]; keepMin: number; keepMax: number; age: readonly number[] }
      zone: string | null; cat: string | null; categories: Row[]
    }>(),
  },
  steps: {
    undo: ask<[], StepMoved | false>(),
    redo: ask<[], StepMoved | false>(),
  },
} as const

/** What an undo or redo of the desk moved; `keys` are the settings that did. */
export interface StepMoved { kind: string; keys?: string[]; name?: string; owner?: string }

type Member<M> =
  M extends Ask<infer A, infer R> ? (...args: A) => Promise<R>
  : M extends Tell<infer A> ? (...args: A) => void
  : M extends Hear<infer A> ? (fn: (...args: A) => void) => void
  : M extends Inside<infer F> ? F
  : { readonly [K in keyof M]: Member<M[K]> }

/** The members that a page reaches by each of its roads, such as `window.title`, with blanks between them. */
export type Members = Readonly<Record<'ask' | 'tell' | 'hear', string>>

const KINDS = Object.entries(BRIDGE).flatMap(([name, family]) => 'shape' in family ? [[name, family.shape]]
  : Object.entries(family as Record<string, { shape: string }>).map(([member, { shape }]) => [`${name}.${member}`, shape]))
const kindsOf = (road: string): string => KINDS.filter(([, shape]) => shape === road).map(([kind]) => kind).join(' ')
export const MEMBERS: Members = { ask: kindsOf('ask'), tell: kindsOf('tell'), hear: kindsOf('hear') }

/** What every program page finds as `api`. */
export type Api = { readonly [K in keyof typeof BRIDGE]: Member<(typeof BRIDGE)[K]> }

type Door<From, M> =
  M extends Ask<infer A, infer R> ? (from: From, ...args: A) => R | Promise<R>
  : M extends Tell<infer A> ? (from: From, ...args: A) => void
  : never
type Answered<F> = { [K in keyof F]: F[K] extends { shape: 'ask' | 'tell' } ? K : never }[keyof F]

/**
 * The handlers of the main process, by family: one for each member that is asked or told, called with the page
 * that sent the message first. Arguments come from outside: a handler declares as `unknown` what it must sieve.
 */
export type Doors<From> = {
  [K in keyof typeof BRIDGE]: (typeof BRIDGE)[K] extends { shape: string }
    ? Door<From, (typeof BRIDGE)[K]>
    : { [M in Answered<(typeof BRIDGE)[K]>]: Door<From, (typeof BRIDGE)[K][M]> }
}

type Families = { [K in keyof typeof BRIDGE as (typeof BRIDGE)[K] extends { shape: string } ? never : K]: (typeof BRIDGE)[K] }
type Heard<M> = M extends Hear<infer A> ? A : never

/** The messages the main process sends to windows: their kind, and what travels with it. */
export type Heards =
  & { [K in { [F in keyof Families]: { [M in keyof Families[F]]: Families[F][M] extends { shape: 'hear' } ? `${F & string}.${M & string}` : never }[keyof Families[F]] }[keyof Families]]:
      K extends `${infer F extends keyof Families & string}.${infer M}` ? M extends keyof Families[F] ? Heard<Families[F][M]> : never : never }
  & { onPalettes: [] }

export type { Extent }

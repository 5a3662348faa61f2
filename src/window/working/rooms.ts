import type { ImportPlan } from '../../common/dialogs'
import type { TypesetValues } from '../../common/typeset'
import type { Palette, VolumeRecord } from '../../common/records'
import type { Plain } from '../../common/port'
import { roomTable } from '../page/rooms'

/*
 * How a room hangs itself into the working window.
 *
 * The shell knows no room above it. Each room fills its row of this table: `fill('desk', { paint, saveChapter, … })`.
 * `main.ts` imports the rooms, and that is the only place that names them.
 *
 * A view draws into its own section of the page, which stands empty at first: `viewBox('manuscript')`. `paint` is
 * called at every repaint, whichever view stands; `state.view` says which. It asks nothing and waits for nothing.
 */
export interface Rooms {
  /** The volumes of the open project, in the view `books`. */
  shelf: {
    paint(): void
    /** Reads the volumes of `state.project` again, none without one. */
    reloadBooks(): Promise<void>
    /** The volumes as last read, in the project's order. */
    books(): readonly VolumeRecord[]
    /** Opens a volume on the desk; ends in `goto('manuscript')`. */
    openBook(book: VolumeRecord): Promise<unknown>
    /** Gives the keyboard to the volume of this folder, or to the first one. Without `focusVisible` the browser decides on the ring. */
    focusVolume(dir: string | null, focusVisible?: boolean): void
  }
  /** The desk, in the view `manuscript`. */
  desk: {
    paint(): void
    /** Keeps the reading place and the caret of the shown chapter at once. Called first at every change of view. */
    keepPlace(): unknown
    /**
     * Hands written chapters to the write queue. Called when the desk is left and not waited for: it takes volume and
     * chapters in the same turn, since `state` points elsewhere right after.
     */
    saveChapter(): unknown
    /** A project was found again: what was written in it goes to where `there` says that its folders lie now. */
    folderMoved(there: (dir: string) => string): void
    /** The title bar's menus of the view that stands. */
    paintMenubar(): void
    /** The annex's rail, after the panels or their order changed. */
    paintPanels(): void
    /** Puts the surface of an add-on's panel where it belongs, or takes it away. */
    placePanel(): void
    /** Lays the volume's typesetting on the paper and answers it as it got there. */
    paintTypeset(): Partial<TypesetValues> | null
    /** Pours the shown chapters again; does nothing outside the manuscript. */
    repaginate(): unknown
    /** Pours again after scripts of add-ons came or went in this page. */
    repourEditors(): unknown
    /** Brings the add-ons' editor scripts in line with the shelf; `again` runs the standing ones anew. */
    syncEditors(again: boolean): Promise<unknown>
    /** A check was switched: its marks go, the others are asked again. */
    checksSwitched(): void
    /** Sets the paper's scale: keeps the middle in place, calls `paintZoom`, then `change('sheetScale', …)`. */
    zoomSheet(scale: number): void
    /**
     * What is selected, or null: the shown chapter's id, `from` and `to` as places, `text` as a copy would give it ('' for a
     * bare caret), and `seen`, the text of the paragraphs from first to last, joined by newlines.
     */
    selection(): Plain
    /** The answers to add-ons that read, suggest, write or lead to a place; each says why it refused. */
    takeSuggestion(offer: Plain): { taken: boolean; why?: string | null }
    /** Takes away what an add-on suggested: it is off or gone. */
    dropSuggestionsOf(addon: string): void
    /** While the author has the text in hand it waits, until a time in milliseconds since 1970. */
    writeChanges(changes: Plain, addon: string, until: number): Promise<{ written: boolean; why?: string | null; at?: number | null }>
    revealSpot(spot: Plain): Promise<{ went: boolean; why?: string | null }>
    /** For each run whether every named filter keeps it, or null where one failed. */
    findsSieve(filters: Plain, runs: Plain): Plain
    /**
     * Reads the open volume's tree onto an emptied desk. `bare` lays no first document into an empty volume. Answers false
     * where another volume was opened meanwhile.
     */
    loadManuscript(bare: boolean): Promise<boolean>
    /** Opens the second half again, where the volume had one. */
    restoreHalves(): Promise<unknown>
    /** Reads documents and asks how they are to come in; null where that was refused or dismissed. */
    planImport(paths: string[], fresh: boolean): Promise<ImportPlan | null>
    /** Carries a planned import out into the open volume. */
    applyImport(paths: string[], plan: ImportPlan): Promise<unknown>
    /** Both at once, for documents on their way into a volume that stands. */
    importFiles(paths: string[]): Promise<unknown>
    pickAndImport(): Promise<unknown>
    /** Asks how a volume is to be written out, and does it. */
    runExport(book: VolumeRecord, place: { hasSelection: boolean; hasOpen: boolean; chapters: string[]; openId: string | null }): Promise<unknown>
  }
  /** The workspace of one add-on, in the view `addon`. */
  workspace: {
    /** Lays the surface of the standing workspace over its place, after the views have their size. */
    paintWorkspace(): void
    /** Ends in `goto`. */
    openAddon(name: string): Promise<unknown>
  }
  /** The place where add-ons are managed, in the view `addons`. */
  addons: {
    paint(): void
    /** Ends in `goto`. */
    openAddons(): unknown
    /** Reads the add-ons again, in the language now spoken, and answers the shelf. */
    reload(): Promise<unknown>
    /** The shelf was read for the rail, and says what the add-ons are called. */
    tookShelf(answer: object): void
    /** The palette in use came from an add-on that is gone. */
    sayThemeGone(palette: Palette): void
  }
}

export const { rooms, fill } = roomTable<Rooms>()

/** The section of the page a view draws into. */
export const viewBox = (view: string): HTMLElement => document.querySelector<HTMLElement>(`.view[data-view="${view}"]`)!

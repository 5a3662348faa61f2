import type { Shelf } from '../../common/cite'
import type { Place } from '../../common/editor'
import type { Or, TreeEntry, TreeRead, TreeSection, TreeWritten } from '../../common/records'
import { roomTable } from '../page/rooms'
import type { Kept } from './order'

/*
 * What a room of the desk calls of a room above it.
 *
 * The rooms stand on one another in the order of `index.ts`. A higher room imports a lower one. What a lower one needs of a
 * higher one it calls through this table, of which every room fills its row: `fill('tree', { paintTree, … })`.
 */

/** A chapter's text steps, kept for as long as the program runs. */
export interface TextStack {
  readonly steps: { clear(): void }
  /** The time of the file they belong to; NaN after a write that reached no disk. */
  mtime: number
}

export interface DeskRooms {
  /** Called by the listeners of `views.ts` before they run. */
  chapters: {
    /** Puts the chapter of this stack in force, unless the event only tells that its focus left. */
    enterStack(stack: HTMLElement, type: string): void
    /** Whether a listener of a desk or note layer may run; a press, a menu or a key first puts its half in force. */
    enterHalf(element: HTMLElement, type: string): boolean
  }
  halves: {
    /** The second half goes, and a second version shown there; another volume is being opened. */
    forgetHalves(): void
    /** Takes the second version off the desk. */
    closeSecond(): void
    /** Asks the disk how many second versions lie beside each chapter. */
    fetchSeconds(): Promise<void>
    /** Rows for the foot of the tree: second versions whose chapter is gone. */
    loneRows(): HTMLElement[]
    /** Says once that second versions lie beside a chapter that was just shown. */
    tellSeconds(chapter: string): Promise<void>
    /** Shows a chapter's second versions beside it. */
    showSeconds(chapter: string): Promise<void>
  }
  writing: {
    /** Draws the caret and what belongs to it anew. Every road that redraws or moves text ends here. */
    layCaret(): void
    /** The caret is about to be put somewhere by the program: the desk does not roll after it. */
    holdCaretStill(): void
    /** Where the selection's moving end stands in the chapter in force; null outside its text. */
    cursorPlace(): Place | null
    /** Puts the caret at a place of the chapter in force, clamped to its text; false where it cannot stand there. */
    setCursor(place: Place): boolean
    /** Does something that may draw the sheet of the caret anew, and has caret and selection where they were in the text. */
    keepSelection<T>(work: () => T): T
    /** Whether a character is being composed. Its sheet is left alone. */
    composing(): boolean
    /** Whether the author struck a key a moment ago. What can wait does. */
    typing(): boolean
    /** Whether the author has worked by key since the last press, and so looks at the caret. */
    byKey(): boolean
    /** Nothing typed from here on joins the open text step. */
    closeStep(): void
    /** Forgets where the last edit left the caret. */
    forgetStepPlace(): void
    /** The text steps of a chapter, made on the first ask; null is the stack of no chapter. */
    textStackOf(chapter: string | null): TextStack
  }
  blocks: {
    /** Takes the mark off the picture that stands picked. */
    dropPicked(): void
    /** Marks the elements that the selection takes whole. */
    markTaken(): void
    /** Copies pictures into the volume and lays them at a place of the chapter in force, as one step; null is the one on the clipboard. */
    layImages(place: Place, sources: readonly (string | null)[]): Promise<void>
    /** A link to a chapter is one thing: the wider stretch an edit has to take, false where it may not be, null where there is none. */
    linkAtom(a: Place, b: Place): [a: Place, b: Place] | false | null
    /** What a deletion from a bare caret takes where a table, picture or scene rule is near; null where it leads the caret on. */
    besideSolid(at: Place, back: boolean, stretch: [a: Place, b: Place] | null): [a: Place, b: Place, edge?: 'head' | 'tail'] | null
    /** After every keystroke: the list of what can be inserted opens, follows what is typed, or closes. */
    insertsAsk(): void
    /** Links that carry a chapter's old title take its new one. */
    retitleLinks(pairs: readonly { id: string; from: string; to: string }[]): Promise<void>
  }
  clipboard: {
    /** A range of the chapter in force as the clipboard takes it: markup, and plain text. */
    clipHtml(from: Place, to: Place): string
    clipText(from: Place, to: Place): string
  }
  tree: {
    /** Gives the column its width. */
    paintSide(): void
    paintTree(): void
    /** Brings the drawn rows in step with choice, open chapter, halves and tab stop; then the paper follows. */
    markChosen(): void
    focusRow(id: string): void
    paintTreeMarks(): void
    /** The strip at the foot of the column. */
    paintExtent(): void
    /** Gives chapters without a figure their count of sheets, in idle time. */
    countOwed(): void
    /** Whether some of those counts stand in no file yet. */
    countsUnstored(): boolean
    /** Queues a write of the open volume's order and answers it. Null where there is nothing to write. */
    queueOrder(): Promise<Or<TreeWritten> | null>
    /** The same after a change of the order; tells the author where it failed. */
    saveTree(): Promise<void>
    /** The same after the program itself has counted words or sheets; fails without a word. */
    saveCounts(): void
    /** Settles when no write of an order is on its way. */
    treeWritten(): Promise<void>
    /** An order was read from this folder: later writes are compared with it, and the folder's undo steps follow it. */
    tookRead(dir: string, read: TreeRead): void
    /** Puts the undo steps of a volume's folder in force. */
    useSteps(dir: string | null): void
    /** Parts the halves of chapters whose text could not be parted when their split was redone. */
    partOwed(): Promise<void>
    /** Says a sentence in the strip and to a screen reader. */
    toldStep(key: string, values?: Record<string, string | number>): void
    doUndo(): void
    doRedo(): void
    /** The steps that can be taken back and redone in the open volume. */
    undone(): readonly unknown[]
    redone(): readonly unknown[]
    /** The volume with a changed order that stands in no file, unless the author has let it go. */
    lostOrder(): { title: string } | null
    letOrdersGo(): void
    /** No write that waits for its turn gets one any more: the line begins anew. */
    beginOrders(): void
    /** A project was found again in another folder: what is known of its orders goes on there. */
    ordersMoved(there: (dir: string) => string): Promise<void>
    /** Puts entries whose files are written into the tree at a place, chosen, as one step. */
    placeMade(made: readonly TreeEntry[], place: { parent: TreeSection | null; index: number }, label: string, kept?: Kept): Promise<void>
    /** Opens the field for a new title in a row. */
    startRename(node: TreeEntry): void
  }
  checks: {
    /** Takes the marks of spelling, grammar and checks off the half in force. */
    clearWaves(): void
    /** Forgets what add-ons suggested about the chapter. */
    dropSuggestions(): void
    /** Answers still on their way are about another chapter now and are not drawn. */
    staleChecks(): void
    /** The text stands still again: both checks ask soon, unless the author is typing. */
    spellSoon(): void
    /** The text of the chapter in force changes: what is marked in it stands elsewhere. */
    textChanged(): void
    checksSwitched(): void
    /** The language a paragraph of the chapter in force was found to be written in; null where nobody asked. */
    tongueOf(block: number): string | null
    /** The language that the first words of a paragraph show, and `guess` where they are as much of that or already many. */
    tongueShown(block: number, guess: string): Promise<string>
    /** Whether the author has taken back a correction of this word, and notes that they do. */
    keepsWord(word: string): Promise<boolean>
    keepWord(word: string): void
    /** Whether a language package to check the grammar with lies on this machine. */
    grammarHere(): boolean
  }
  /** The author's own notes beside the sheets. */
  cards: {
    /** Draws the note cards of the chapter in force. */
    paintNotes(): void
    /** Lays the drawn cards where their places are now. */
    layNotes(): void
    forgetChosenNotes(): void
    /** Makes a note at a point of the window, on the passage that is held. */
    newNote(x: number, y: number): unknown
    /** The same beside the sheet. */
    newNoteAside(): Promise<void>
    /** Brings cards and ties in step with the settings. Heard at every painting of the window. */
    paintNoteState(): void
  }
  /** Footnotes, citations and the list of their sources. */
  footnotes: {
    /** Reads a project's sources, once; a pour draws citations from them. */
    loadSources(project: string | null): Promise<unknown>
    /** Those read last. */
    shelf(): Shelf
    /** Carries an input out in the line of a footnote. */
    footInput(line: HTMLElement, event: InputEvent): void
    /** Does something that may draw the sheets anew, and has the caret in the footnote it stood in. */
    keepFoot<T>(work: () => T): T
    /** Ends writing in the footnotes at a sheet's foot. */
    footDone(): void
    /** Puts the caret at the end of a footnote's words at the sheet's foot. */
    footJump(id: string): void
    /** Lays a footnote at a place of the chapter in force, as one step, with the caret in it; `listed` from the list of inserts. */
    layFootnote(place: Place, listed?: boolean): void
    /** Offers the project's sources and cites the one taken at a place, or in the place of a citation's own. */
    askSource(place: Place, cite?: string, listed?: boolean): void
    /** Asks for the page a citation names. */
    askSpot(cite: string): void
    /** Switches a citation between quoting and giving the sense. */
    paraphraseCite(cite: string): void
    /** Takes a citation out of the text. */
    citeOff(cite: string, at: Place): void
    /** What the citation style in force writes in front of a citation by sense; '' for nothing. */
    citeCf(): string
    /** The list of sources under the volume's last chapter: on the stack in force, which may be about to be fitted, or off it. */
    bibliographyOn(fitting?: boolean): void
    /** The same in every chapter of the half in force that may carry it; its paper is about to be fitted. */
    bibliographiesOn(): void
    bibliographyOff(): void
    /** How many sheets the list of sources adds to the chapter in force; null where that is still to be seen. */
    listSheets(): number | null
  }
  tools: {
    /** Brings the toolbar and the focus mode in step with the volume and the settings, whichever view stands. */
    paintToolbar(): void
    /** Nothing armed, every field at its default. */
    resetTools(): void
    /** Shows the formats of the selection, or what is armed for the next keystroke. */
    readTools(): void
    /** What had the focus when the colour picker opened, if it is still in the page. */
    pickerBack(): Element | null
  }
  menus: {
    /** Carries out what a row of the title bar's menus does, by its id. */
    act(id: string): unknown
  }
  documents: {
    /**
     * Asks the author before an end that would stop an export, and goes on with it where they wish so. An import is waited for.
     * False where neither is under way.
     */
    holdEnd(why: 'close' | 'update', goOn: () => void): boolean
  }
  finds: {
    /** Asks an open search again over the chapter in force. */
    refindChapter(): void
    /** Draws its hits again. */
    paintFinds(): void
    /** The text of the chapter in force changes: its hits are out of date. */
    textChanged(): void
    /** Brings the panel in step with the interface's language. Heard at every painting of the window. */
    paintPanel(): void
  }
  annex: {
    /** Gives the column its width, and draws its panels and their rail. */
    paintAnnex(): void
  }
}

export const { rooms, fill } = roomTable<DeskRooms>()

import '../footnotes/fixture'
import '../tree/window'
import { answers, hear } from '../../page/standin'
import { volumes, chapterOf } from '../fixture'
import { blockText, FORMAT, read, type Doc } from '../../../../src/common/editor'
import { chapterIds, chaptersIn } from '../../../../src/common/tree'
import { dropNotes, foldNote, shutNote } from '../../../../src/window/desk/cards/changing'
import { layChapterLink } from '../../../../src/window/desk/blocks/links/laying'
import { openFind } from '../../../../src/window/desk/finds'
import { desk, type View } from '../../../../src/window/desk/state'
import { everyView } from '../../../../src/window/desk/views'

// An author who goes through every room of the desk: notes, citations, cards, formats, the search, the tree, an import.

const paged = window as any
/**
 * These are read once, at load, so the imported fixtures must have put them on the window before.
 */
const { rooms, tools, writing, chapters, sheets, tree, working, treeRoom, halves } = paged
const rest = (ms = 0) => new Promise(done => setTimeout(done, ms))

// ---- A document that comes in ----

let imported = 0
Object.assign(answers, {
  'import.formats': () => [{ ext: 'docx' }], pickWord: () => ['/x/a.docx'], 'import.read': () => ({ files: [{}], folder: 'x' }),
  'import.run': (dir: string) => {
    // The new chapter goes into the volume before its id is returned, so the desk finds a file
    // when it opens it.
    const id = `in-${++imported}`
    volumes.get(dir)!.files.set(id, { doc: chapterOf(`Brought in ${imported}.`, 'The old man walked home. '.repeat(30)), mtime: 5000 + imported })
    return { made: [{ id, title: `Brought ${imported}`, words: 3 }] }
  },
})
paged.author.says = true
/**
 * The earlier answer is kept before it is replaced, as dialogs other than the import still go to
 * it.
 */
const asks = answers['dialog.open']
answers['dialog.open'] = (spec: any) => spec.kind === 'import' ? { where: 'end', section: null, settings: null } : asks(spec)

// ---- Second versions, which the tree takes to the bin and back with their chapter ----

let laid = 0
/**
 * A chapter's versions are those whose name begins with its id and "~", the one laid last coming
 * first.
 */
const secondsOf = (dir: string, id: string) => [...volumes.get(dir)!.seconds].filter(([name]) => name.startsWith(`${id}~`)).reverse()
answers['manuscript.trashSeconds'] = (dir: string, id: string) => {
  const versions = secondsOf(dir, id)
  for (const [name, { doc }] of versions) {
    paged.bin.push({ id, doc })
    volumes.get(dir)!.seconds.delete(name)
  }
  return structuredClone({ docs: versions.map(([, { doc }]) => doc), names: versions.map(([name]) => name) })
}
// Lays the versions from the back, so that the map has its old order again, and turns the results
// round to match the docs. With A laid before B, trashSeconds gives [B, A]; here A becomes again-1
// and B again-2, and the answer is [B, A] once more.
answers['manuscript.putSeconds'] = (dir: string, id: string, docs: Doc[]) => ({
  put: docs.toReversed().map(doc => {
    const clash = { name: `${id}~again-${++laid}`, mtime: 9000 + laid }
    volumes.get(dir)!.seconds.set(clash.name, { doc: structuredClone(doc), mtime: clash.mtime })
    return clash
  }).toReversed(),
})
// A clone of undefined is undefined, so a name that is not there ends in the error.
answers['manuscript.readSecond'] = (dir: string, _id: string, name: string) => structuredClone(volumes.get(dir)!.seconds.get(name)) ?? { error: { code: 'unreadable' } }

// ---- What an author does, with two numbers for what is chosen ----

const length = (index: number) => blockText(desk.view.openDoc!.blocks[index]).length
/** A passage of a few words, or over a few paragraphs. */
function passage(one: number, other: number): void {
  const { blocks } = desk.view.openDoc!
  // With 20 paragraphs, the eighth of them 160 characters long, 47 and 100 give paragraph 7 from
  // 100 to 108, since 47 % 40 = 7 and one is added. With 102, which 3 divides, the passage runs
  // from 102 in paragraph 7 into paragraph 9. At the very end of a text the range may be empty.
  const first = one % blocks.length
  const from = other % (1 + length(first))
  desk.view.stack.focus({ preventScroll: true })
  writing.setRange([first, from], other % 3 ? [first, Math.min(length(first), from + 1 + one % 40)] : [Math.min(first + 1 + one % 2, blocks.length - 1), from])
}
const field = (selector: string) => document.querySelector<HTMLInputElement>(selector)
/**
 * Without notes this is undefined, and uncard, fold and shut then do nothing.
 */
const noteAt = (number: number) => desk.view.openDoc!.notes[number % (desk.view.openDoc!.notes.length || 1)]?.id
const anyChapter = (number: number) => { const all = chapterIds(tree.chapterTree); return all[number % all.length] }
/**
 * Confirms the name field as the Enter key would, if one is open.
 */
const named = () => field('.tname-input')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))

/**
 * The test picks an act by its place in the list of names, so adding, removing or moving one
 * changes what a seed plays. An act here replaces one of the same name from paged.acts.
 */
const TEXT: Record<string, (one: number, other: number) => unknown> = {
  ...paged.acts,
  // Setting the value fires no event of its own, so the input event is what tells the desk of the
  // text.
  async card(one, other) {
    passage(one, other)
    await rooms.cards.newNoteAside()
    const open = field('.notefield')
    if (!open) return
    open.value = `note ${one}`
    open.dispatchEvent(new InputEvent('input', { bubbles: true }))
  },
  uncard: one => noteAt(one) && dropNotes([noteAt(one)]),
  fold: one => noteAt(one) && foldNote(noteAt(one)),
  shut: one => noteAt(one) && shutNote(noteAt(one)),
  format(one, other) {
    passage(one, other)
    tools.formatTo((['b', 'i', 'u', 'd'] as const)[one % 4])
  },
  size(one, other) {
    passage(one, other)
    tools.sizeTo([9, 14, 24][one % 3])
  },
  ink(one, other) {
    passage(one, other)
    tools.colourTo(one % 2 ? 'c' : 'm', other % 3 ? '#AA3300' : null)
  },
  form(one, other) {
    passage(one, other)
    tools.formTo((['h1', 'h2', 'ul', 'ol', 'todo', 'quote', 'text', 'table'] as const)[one % 8])
  },
  align(one, other) {
    passage(one, other)
    tools.alignTo((['left', 'center', 'right', 'justify'] as const)[one % 4])
  },
  rule(one, other) {
    passage(one, other)
    tools.insertThing('rule')
  },
  link(one, other) {
    const { blocks } = desk.view.openDoc!
    layChapterLink([one % blocks.length, other], chaptersIn(tree.chapterTree).find(({ id }) => id === anyChapter(other))!)
  },
  // The wait on odd numbers lets the search settle before the click; on even ones the click comes
  // right after typing. When 5 divides the second number the bar stays open for the acts that
  // follow. So 7 and 10 look for "V", put in "very old and tired", click the second button at once
  // and leave the bar.
  async replace(one, other) {
    openFind()
    const [what, into] = [...document.querySelectorAll<HTMLInputElement>('.findbar input')]
    what.value = ['old', 'bridge and', 'V', 'o', 'e '][one % 5]
    what.dispatchEvent(new InputEvent('input', { bubbles: true }))
    into.value = ['', 'very old and tired', 'x'][other % 3]
    if (other % 2) await rest(200)
    document.querySelectorAll<HTMLElement>('.findbar .btn')[one % 2].click()
    if (other % 5) document.querySelector<HTMLElement>('.findshut')!.click()
  },
  undo: () => writing.undoText(),
  undo3: () => { for (let at = 0; at < 3; at++) writing.undoText() },
  redo: () => writing.redoText(),
}

const TREE: Record<string, (one: number, other: number) => unknown> = {
  click: one => paged.click(anyChapter(one)),
  // Returns what followOpen gives, so hand waits for it before the next act.
  also(one) {
    chapters.chooseAlso(anyChapter(one))
    return chapters.followOpen()
  },
  half: (one, other) => halves.openHalf(anyChapter(one), other % 2 ? 'left' : 'right'),
  whole: one => halves.closeHalf(desk.halves[one % desk.halves.length]),
  import: () => paged.documents.pickAndImport(),
  async rename(one, other) {
    const id = anyChapter(one)
    rooms.tree.startRename(chaptersIn(tree.chapterTree).find(node => node.id === id))
    const open = field('.tname-input')
    if (open) open.value = ['Snow', 'A much longer name than it had before', 'Ice'][other % 3]
    named()
  },
  // The cut may fall at either end of the paragraph, leaving one side empty. The name field that
  // may open after it is confirmed at once.
  async split(one, other) {
    const { blocks } = desk.view.openDoc!
    const at = one % blocks.length
    await treeRoom.splitHere([at, other % (1 + length(at))])
    named()
  },
  treeundo: () => rooms.tree.doUndo(),
  treeredo: () => rooms.tree.doRedo(),
  /** The volume is set otherwise, here or on another device. */
  set(one) {
    // The fields are laid over the record in place, so the volume keeps its other settings. Each
    // setting has two values, and the event then makes the desk take notice.
    const { record } = volumes.get(working.state.book.dir)! as any
    Object.assign(record, [{ paragraphs: 'spaced' }, { paragraphs: 'indent' }, { languages: ['en-US'] }, { languages: ['de-DE'] }, { pageFormat: 'small' }, { pageFormat: 'large' }, { typeset: { lineHeight: 1.4 } }, { typeset: {} }][one % 8])
    hear('library.onChanged')
  },
}

// ---- Whether all agree ----

/** The same whatever the order of its fields, and without those that say nothing. */
const said = (value: unknown): string => JSON.stringify(value, (_, part) => part && typeof part === 'object' && !Array.isArray(part)
  ? Object.fromEntries(Object.entries(part).filter(([, held]) => held !== undefined).sort(([a], [b]) => a < b ? -1 : 1)) : part)
/**
 * Shows both texts from 80 characters before the first difference to 80 after it.
 */
const differ = (one: string, other: string) => {
  let at = 0
  while (at < one.length && one[at] === other[at]) at++
  return `…${one.slice(Math.max(0, at - 80), at + 80)}… and …${other.slice(Math.max(0, at - 80), at + 80)}…`
}

/** The latest that the disk and the sheets come to rest, in milliseconds. */
const REST_LATEST = 20_000

/**
 * One deadline holds for both waits. Running out of time in the first is no error in itself; a
 * view whose sheets are still not settled after it is.
 */
async function still(): Promise<void> {
  const late = Date.now() + REST_LATEST
  await Promise.race([paged.still(), rest(REST_LATEST)])
  for (const view of everyView()) while (!sheets.withView(view, sheets.settled)) {
    await rest(10)
    if (Date.now() > late) throw new Error(`${view.shownDocId} is never measured: ${view.known} of ${view.pages.length} sheets`)
  }
}

/** What is wrong with a chapter on the paper: its file, its sheets or a fresh pour say something else. */
async function wrong(view: View): Promise<string> {
  const doc = view.openDoc!
  const file = volumes.get(view.dir!)!.files.get(view.shownDocId!)
  if (!file) return `${view.shownDocId} has no file`
  if (said(file.doc) !== said(doc)) return `${view.shownDocId} is saved otherwise: ${differ(said(file.doc), said(doc))}`
  // The text is put through the reader again, so a document that would come back changed from its
  // file is caught even when file and desk agree.
  const again = read({ ...structuredClone(doc), format: FORMAT })
  if ('error' in again) return `${view.shownDocId} does not read: ${again.error.detail}`
  if (said(again.doc) !== said(doc)) return `${view.shownDocId} reads otherwise: ${differ(said(again.doc), said(doc))}`
  const drawn = sheets.withView(view, () => paged.disagreement())
  return drawn && `${view.shownDocId}: ${drawn}`
}

/**
 * Work under way has to end before saving, and saving before the file is compared. The sheets are
 * described before and after a new pagination, so whatever the step-by-step layout got different
 * from a full one shows.
 */
async function sound(): Promise<string> {
  await still()
  await chapters.saveChapter()
  await still()
  const views = everyView().filter(view => view.openDoc)
  for (const view of views) {
    const fault = await wrong(view)
    if (fault) return fault
  }
  const now = () => views.map(view => sheets.withView(view, () => paged.sheetsSaid()) as string[])
  const seen = now()
  chapters.repaginate()
  await still()
  for (const [index, due] of now().entries()) {
    // If the new pour has fewer sheets and these are the same, no index differs and only the
    // length tells.
    const at = due.findIndex((sheet, at) => sheet !== seen[index][at])
    if (at >= 0 || due.length !== seen[index].length) return `${views[index].shownDocId}, sheet ${at} of ${due.length}\n${seen[index][at]}\n======== instead of\n${due[at]}`
  }
  return ''
}

/** Shows chapters as their files hold them. */
const showRead = (docs: object[]) => paged.show(...docs.map(doc => { const seen = read({ ...doc, notes: [], textures: [], format: FORMAT }); return 'doc' in seen ? seen.doc : null }))

/** What each chapter said before its first step, as far as that can still be taken back. */
const first = new Map<string, string>()
/**
 * The text of a run with j is levelled to "link", so states that differ only in the words such a
 * run shows count as the same.
 */
const inOwnWords = (doc: Doc) => said({ ...doc, blocks: doc.blocks.map(block => ({ ...block, runs: block.runs.map(run => run.j ? { ...run, t: 'link' } : run) })) })
/**
 * With nothing to take back or bring forward, the present text is where undoing must end, so it
 * replaces what was kept. It runs before and after each act, as a stack may be emptied in between.
 */
function noteFirst(): void {
  for (const { shownDocId: id, openDoc: doc } of everyView()) {
    const { back, ahead } = writing.textStackOf(id).steps
    if (id && doc && !back.length && !ahead.length) first.set(id, inOwnWords(doc))
  }
}
/** Takes everything back in the chapter in force and brings it forward again; answers where it is not the same. */
function thereAndBack(): string {
  // A split that was taken back in the tree has joined its texts since, and no step leads behind that.
  noteFirst()
  const { openDoc: doc, shownDocId: id } = desk.view
  if (!doc || !id) return ''
  // Closes the step still being written, so that it is counted with the others.
  writing.closeStep()
  const { back } = writing.textStackOf(id).steps
  // With 199 steps or more the text at the far end is not held against the first one.
  const whole = back.length < 199
  const last = inOwnWords(doc)
  let steps = 0
  // The loop relies on undoText shortening this same array. The limit ends it when a step stays
  // where it is.
  for (; back.length; steps++) {
    if (steps > 250) return `a step of ${id} is never taken back: ${JSON.stringify(back.at(-1)).slice(0, 600)}`
    writing.undoText()
  }
  const head = inOwnWords(doc)
  // Sheets are checked here, at the far end, but reported only after the redo, so that the
  // author's text is back first.
  const wrong = paged.disagreement()
  for (; steps; steps--) writing.redoText()
  if (whole && first.has(id) && head !== first.get(id)) return `taken back, ${id} says ${differ(head, first.get(id)!)}`
  return last === inOwnWords(doc) ? wrong || paged.disagreement() : `brought forward again, ${id} says ${differ(inOwnWords(doc), last)}`
}

/** Carries out one act of the author, where the text is not closed to it. */
async function hand(act: string, one: number, other: number): Promise<void> {
  if (!desk.view.openDoc && (act in TEXT || act === 'split')) return
  noteFirst()
  // Acts on the text and the tree share one set of names; if a name were in both, the tree's would
  // be taken.
  await ({ ...TEXT, ...TREE })[act](one, other)
  noteFirst()
}

// Only the names of the acts go out, and the test hands one of them back to hand.
Object.assign(window, { hand, sound, thereAndBack, noteFirst, showRead, TEXT: Object.keys(TEXT), TREE: Object.keys(TREE), chapterIds: () => chapterIds(tree.chapterTree) })

/*
 * Makes up random edits, hands them to `rooms.desk.writeChanges` and compares the outcome with a
 * prediction worked out on a plain string. `call` does one such round: it copies the chapter, has
 * `change` invent one to three edits, lets `barred` say which of them must be refused, and then
 * checks text, footnotes, selection and undo steps. `scribble` writes on its own without these
 * checks until `rest` is called. All chance comes from `roll`, which answers 0 until `seed` has
 * been called, so a test has to seed first.
 */
import '../writing/fixture'
import type { EditChange, SeenStretch } from '../../../../src/common/addonedits'
import { spotSeen } from '../../../../src/common/addonedits'
import { ANCHOR, anchoredElements, blockLength, blockText, CELL, elementAt, order, type Doc, type Place } from '../../../../src/common/editor'
import { elementKindAdd, elementKindOfBlock } from '../../../../src/common/elements'
import { desk } from '../../../../src/window/desk/state'
import * as writing from '../../../../src/window/desk/writing'
import { rooms } from '../../../../src/window/working'

// An add-on that writes by chance beside the author, and a model of what has to become of the chapter that knows nothing of
// paragraphs, sheets or steps: one string, with a line feed between paragraphs.

const ADDON = 'maps.tex'
const box = (node: HTMLElement, data: any) => { node.textContent = data.tex }
// The kind's name begins with the add-on's own, and by that beginning `change` and `barred` tell
// its elements from those of others.
elementKindAdd<HTMLElement, HTMLElement>(`${ADDON}/formula`, { stand: 'inline', data: { tex: '', size: 1 }, draw: box as any, text: (data: any) => data.tex })

const docNow = (): Doc => desk.view.openDoc!
const whole = (doc = docNow()) => doc.blocks.map(blockText).join('\n')
/**
 * Turns a place into an offset in the string of `whole`. With paragraphs of 2 and 3 characters,
 * [1, 2] is 2 + 1 + 2 = 5, the 1 being the line feed.
 */
const flat = ([block, offset]: Place, doc = docNow()) => doc.blocks.slice(0, block).reduce((sum, one) => sum + blockLength(one) + 1, offset)
const copy = () => structuredClone(docNow())

let roll: (below: number) => number = () => 0
/** Spots the add-on read a while ago. */
const old: SeenStretch[] = []

function somewhere(): Place {
  const { blocks } = docNow()
  // Half of the places fall into the caret's paragraph, where an edit is most likely to disturb
  // the author. The `+ 1` below lets the end of a paragraph be drawn too.
  const near = roll(2) ? writing.cursorPlace()?.[0] ?? 0 : roll(blocks.length)
  const block = Math.min(near, blocks.length - 1)
  return [block, roll(blockLength(blocks[block]) + 1)]
}

function spot(): SeenStretch {
  const caret = writing.cursorPlace()
  const one = caret && !roll(4) ? caret : somewhere()
  // Half of the spots are empty, three in eight stay within one paragraph, and one in eight may
  // reach anywhere. The second place can lie before the first, hence `order`.
  const [from, to] = order(one, roll(2) ? one : roll(4) ? [one[0], roll(blockLength(docNow().blocks[one[0]]) + 1)] : somewhere())
  return { chapter: desk.view.shownDocId!, from, to, seen: spotSeen(docNow(), from, to) }
}

/**
 * The empty text makes an insert a deletion, or nothing at all at an empty spot. A line feed has
 * to part paragraphs, while U+2028 is expected to stay in the text as it is.
 */
const WORDS = ['', '7', ' 12 ', '3\n4', '\n', '5\u20286', '99999 99999 99999 99999 99999 99999 99999 99999']

function change(): EditChange {
  const own = docNow().elements?.filter(({ kind }) => kind.startsWith(ADDON)) ?? []
  // About one change in three uses a spot read earlier. Its `seen` may be out of date by now,
  // which is how refusals for `seen` come about.
  const kept = old.length && !roll(3) ? old[roll(old.length)] : null
  const where = kept ?? spot()
  if (!kept) old.push(where)
  if (old.length > 20) old.shift()
  if (!roll(4)) return { act: 'element', kind: 'formula', data: { tex: 'x'.repeat(roll(9)) }, spot: roll(4) ? where : null }
  // `|| 1` keeps `roll` from dividing by zero. With no elements of its own the add-on gets
  // `undefined` here and goes on to an insert.
  const entry = own[roll(own.length || 1)]
  if (entry && !roll(4)) return { act: 'update', element: { chapter: where.chapter, id: entry.id, kind: entry.kind }, data: { tex: 'y'.repeat(roll(30)) } }
  return { act: 'insert', spot: where, text: WORDS[roll(WORDS.length)] }
}

/** Whether the author's text forbids a change, said anew from the rules and not from the code. */
function barred(doc: Doc, given: EditChange, caret: Place | null): string | null {
  // The order of these questions matters, since `call` expects the same reason from the desk: a
  // spot that is both out of date and foreign has to be refused as `seen`.
  const chapter = given.act === 'update' ? given.element.chapter : given.spot?.chapter
  if (chapter && chapter !== desk.view.shownDocId) return 'chapter'
  // What counts is the anchor in the text. An entry in `elements` whose anchor has been deleted is
  // no longer there to update.
  if (given.act === 'update') return doc.blocks.some(({ runs }) => runs.some(run => (run as any)[given.element.kind] === given.element.id)) ? null : 'element'
  if (!given.spot && !caret) return 'caret'
  const [from, to] = given.spot ? [given.spot.from, given.spot.to] : [caret!, caret!]
  if ([from, to].some(([block, offset]) => !doc.blocks[block] || offset > blockLength(doc.blocks[block]))) return 'place'
  // `seen` holds the whole paragraphs that the spot touches, not just the characters between its
  // ends.
  if (given.spot && whole({ ...doc, blocks: doc.blocks.slice(from[0], to[0] + 1) }) !== given.spot.seen) return 'seen'
  const solid = doc.blocks.slice(from[0], to[0] + 1).some(elementKindOfBlock as any)
  if (given.spot && solid && (from[0] !== to[0] || doc.blocks[from[0]].form !== 'table')) return 'foreign'
  // Walks over the characters that would be replaced, so an empty spot passes. The text before a
  // character gives its place: at 4 in `ab\ncd` that is `ab` and `c`, hence paragraph 1, offset 1.
  for (let at = flat(from, doc), all = whole(doc); at < flat(to, doc); at++) {
    if (all[at] === CELL) return 'foreign'
    const before = all.slice(0, at).split('\n')
    const found = all[at] === ANCHOR && elementAt(doc, before.length - 1, before.at(-1)!.length)
    if (found && !found.kind.startsWith(ADDON)) return 'foreign'
  }
  // Neither an element nor a new paragraph can go into a table or a rule, also when the change has
  // no spot and goes to the caret.
  return solid && (given.act === 'element' || given.text.includes('\n')) ? 'place' : null
}

/** An entry may outlive its anchor until the chapter is written. */
const elementsOf = ({ elements = [], blocks }: Doc) => JSON.stringify(anchoredElements(elements, blocks))
const marked = ({ footnotes, elements }: Doc, text: string) => JSON.stringify([footnotes, elements?.length, text])

/** How often calls were written, and refused for what. */
const tally: Record<string, number> = {}

/** One call of the add-on's. Answers what went wrong, or ''. */
async function call(): Promise<string> {
  // Copy, selection and number of undo steps have to be taken before the call, as they are what
  // the result is measured against.
  const before = copy()
  const changes = Array.from({ length: 1 + roll(3) }, change)
  const range = writing.selectionRange()
  const caret = range?.[1] ?? null
  // Beside a table the caret has no place of its own.
  const beside = writing.tableEdge()
  const steps = writing.textUndone().length
  const answer = await rooms.desk.writeChanges(changes as any, ADDON, Date.now() + 3000)
  tally[answer.why ?? 'written'] = (tally[answer.why ?? 'written'] ?? 0) + 1
  const said = `${JSON.stringify(changes)} at ${JSON.stringify(range)}: ${JSON.stringify(answer)}`
  const bar = changes.findIndex(one => barred(before, one, caret))
  if (!answer.written) {
    // A refusal has to leave text, footnotes, number of elements and undo steps as they were, even
    // if just one of several changes was barred.
    if (marked(docNow(), JSON.stringify(docNow().blocks)) !== marked(before, JSON.stringify(before.blocks)) || writing.textUndone().length !== steps) return `refused, and the chapter has changed: ${said}`
    // `barred` looks at each change alone and cannot foresee an overlap, so this reason is
    // accepted as given.
    if (answer.why === 'overlap') return ''
    return bar === answer.at && barred(before, changes[bar], caret) === answer.why ? '' : `refused for no reason: ${said}, due ${bar}`
  }
  if (bar >= 0) return `written though barred by ${barred(before, changes[bar], caret)}: ${said}`

  // What the string has to say, and where the author has to stand in it.
  const all = whole(before)
  // Pieces are laid from the end to the head, so the offsets of those still to come stay valid. At
  // the same place the one said last goes first: of `1` and `2` at 0, `2` is laid and then `1`
  // before it, which reads `12`.
  const pieces = changes.flatMap((one, at) => {
    if (one.act === 'update') return []
    const [from, to] = one.spot ? [one.spot.from, one.spot.to] : [caret!, caret!]
    return [{ from: flat(from, before), to: flat(to, before), text: one.act === 'insert' ? one.text : ANCHOR, at }]
  }).filter(({ from, to, text }) => from < to || text).sort((one, other) => other.from - one.from || other.to - one.to || other.at - one.at)
  const due = pieces.reduce((text, piece) => text.slice(0, piece.from) + piece.text + text.slice(piece.to), all)
  if (whole() !== due) return `the text reads otherwise: ${said}\n${JSON.stringify(whole())}\n${JSON.stringify(due)}`
  const notes = JSON.stringify(before.footnotes)
  if (JSON.stringify(docNow().footnotes) !== notes) return `a footnote has changed: ${said}`
  if (range && !beside) {
    let [from, to] = range.map(place => flat(place, before))
    for (const piece of pieces) {
      const grown = piece.text.length - (piece.to - piece.from)
      // Carries an end of the selection across one piece. With `abc` put in at 5, a caret at 5
      // goes to 8, but a selection ending at 5 still ends at 5 and takes nothing in. An end inside
      // a replaced stretch goes behind the new text, and one further on moves by the growth.
      const carry = (at: number, ends: boolean) => at < piece.from || (at === piece.from && (ends || piece.to > piece.from)) ? at : at <= piece.to ? piece.from + piece.text.length : at + grown
      const bare = from === to
      from = carry(from, false)
      // A bare caret is carried once and used for both ends; carried separately, they would part
      // and select the new text.
      to = bare ? from : carry(to, true)
    }
    const now = writing.selectionRange()
    if (!now || flat(now[0]) !== from || flat(now[1]) !== to) return `the author stands at ${JSON.stringify(now)} and not at ${from}, ${to}: ${said}`
  }
  const written = writing.textUndone().length - steps
  // A call may add one undo step at most, and none only if the chapter is unchanged. From 200
  // steps on, a count that has not grown is accepted.
  if (written > 1 || (!written && steps < 200 && JSON.stringify(docNow()) !== JSON.stringify(before))) return `${written} steps: ${said}`
  // About one written call in three is taken back, and half of those are redone. The others stay
  // undone, so later calls also meet a chapter with something to redo.
  if (written && !roll(3)) {
    const after = copy()
    writing.undoText()
    if (JSON.stringify(docNow().blocks) !== JSON.stringify(before.blocks) || elementsOf(docNow()) !== elementsOf(before)) return `one undo does not take it back: ${said}`
    if (roll(2)) {
      writing.redoText()
      if (JSON.stringify(docNow().blocks) !== JSON.stringify(after.blocks)) return `redone it is another: ${said}`
    }
  }
  return ''
}

/** Puts figures into the text, at the caret and elsewhere, as fast as it goes until it is told to rest. */
let scribbling: Promise<void> | null = null
let resting = false
let written = 0
async function scribble(): Promise<void> {
  while (!resting) {
    const changes = Array.from({ length: 1 + roll(4) }, (): EditChange => {
      const from = roll(3) ? somewhere() : writing.cursorPlace() ?? somewhere()
      // The spots are empty, so nothing of the author's is replaced, and what comes in is digits
      // and anchors, which a test can strip out again.
      const where = { chapter: desk.view.shownDocId!, from, to: from, seen: spotSeen(docNow(), from, from) }
      return roll(5) ? { act: 'insert', text: String(roll(1000)), spot: where } : { act: 'element', kind: 'formula', data: { tex: 'x' }, spot: where }
    })
    written += Number((await rooms.desk.writeChanges(changes as any, ADDON, Date.now() + 3000)).written)
    await new Promise(done => setTimeout(done, roll(12)))
  }
}

Object.assign(window, {
  scribble() { scribbling = scribble() },
  written: () => written,
  // Answers the promise of the loop, so a caller can wait for the last write. `resting` stays set:
  // a second `scribble` in the same window would end at once.
  rest() {
    resting = true
    return scribbling
  },
  call, whole, flat, tally,
  seed(from: number) {
    let seed = from
    roll = below => {
      // `Math.imul` and `| 0` keep the seed within 32 bits, and `>>> 0` makes the number
      // non-negative before the remainder is taken. `below` has to be at least 1, since a
      // remainder by 0 is NaN.
      seed = Math.imul(seed ^ (seed >>> 15), 0x2c1b3c6d) + 0x6d2b79f5 | 0
      return ((seed ^ (seed >>> 13)) >>> 0) % below
    }
  },
})

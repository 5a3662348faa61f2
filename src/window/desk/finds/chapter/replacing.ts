import { ANCHOR, blockLength, blockText, CELL, compare, insert, marksAt, replaceAll, typeset, type Doc, type Hit, type Place } from '../../../../common/editor'
import { number, t } from '../../../page'
import { markDirty } from '../../chapters'
import { rooms } from '../../rooms'
import { desk } from '../../state'
import { toolRange } from '../../tools'
import { aidsAt, applyEdit, oneStep, redraw, setCursor } from '../../writing'
import { into } from './bar'
import { at, count, hits, show, startFrom, tell } from './matches'
import { keepFocus } from '../selecting'
import { askAgain } from '../volume/asking'

const headOf = ({ block, at }: Hit): Place => [block, at]

/** What stands for something other than letters is found and never replaced: a figure, an element, the wall of a table's cell. */
const SOLID = new RegExp(`[${ANCHOR}${CELL}]`, 'g')
const isText = (doc: Doc) => ({ block, at, length }: Hit) => blockText(doc.blocks[block]).slice(at, at + length).search(SOLID) < 0

/** Words come into the text with the quotation marks they would be typed with. Who replaces the marks alone means the very ones. */
const written = (doc: Doc, text: string) => /['"]/.test(text) && /\p{L}/u.test(text)
  ? ({ block, at }: Hit) => typeset(text, blockText(doc.blocks[block]).slice(0, at), aidsAt([block, at]))
  : () => text

/** Replaces the match the bar stands on, or every one, as one step, and goes on to the next. */
export function replace(every: boolean): void {
  const { openDoc: doc, stack } = desk.view
  const stood = hits[at] as Hit | undefined
  // While chapters are being joined nobody writes in them.
  if (!doc || !stood || !stack.isContentEditable) return
  // The text may have moved since the last count.
  count(headOf(stood))
  if (every ? !hits.length : !hits[at] || compare(headOf(hits[at]), headOf(stood)) !== 0) return show()

  const meant = (every ? hits : [hits[at]]).filter(isText(doc))
  if (!meant.length) {
    // Counted from behind it, the next match is the one to go to.
    count([stood.block, stood.at + 1])
    show()
    return tell(t('find.done', { count: number(0) }))
  }
  const text = into.value.replace(SOLID, '')
  const head = headOf(meant[0])
  keepFocus(() => every ? replaceEvery(doc, meant, text) : replaceOne(doc, meant[0], text))
  // Behind what was put in, which may hold the word itself.
  startFrom(every ? head : [head[0], head[1] + text.length])
  count()
  show()
  askAgain()
  tell(meant.length === 1 ? t('find.done.one') : t('find.done', { count: number(meant.length) }))
}

function replaceOne(doc: Doc, hit: Hit, text: string): void {
  const [from, to]: [Place, Place] = [headOf(hit), [hit.block, hit.at + hit.length]]
  const marks = marksAt(doc, [hit.block, hit.at + 1])
  const now = written(doc, text)(hit)
  oneStep(() => applyEdit(from, to, place => insert(doc, place, now, marks)), from)
  rooms.tools.readTools()
}

/** The chapter is drawn anew once and not for each of them. The author stays where they were, and an undo leads back there. */
function replaceEvery(doc: Doc, meant: readonly Hit[], text: string): void {
  const { block } = meant.at(-1)!
  const end = (): Place => [block, blockLength(doc.blocks[block])]
  const place = toolRange()?.[1] ?? headOf(meant[0])
  const before = meant.filter(hit => hit.block === place[0] && hit.at < place[1])
  const moved = before.reduce((sum, { length }) => sum + text.length - length, 0)
  oneStep(() => redraw(headOf(meant[0]), end(), () => {
    replaceAll(doc, meant, written(doc, text))
    return end()
  }), place)
  markDirty()
  rooms.checks.clearWaves()
  rooms.cards.paintNotes()
  rooms.writing.holdCaretStill()
  setCursor([place[0], Math.max(0, place[1] + moved)])
  rooms.tools.readTools()
}

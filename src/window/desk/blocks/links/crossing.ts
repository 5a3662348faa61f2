import { onSelection } from '../../../page'
import { onStack } from '../../views'
import { cursorPlace, setCursor } from '../../writing'
import { linkAround } from './spans'

// No key leaves the caret among the words of a link, where nothing can be typed. The browser knows of no such place.

/** The edge that a key leads to; any other key goes to the nearer one. Home and End stay in their line. */
const BEHIND: Readonly<Record<string, boolean>> = { ArrowRight: true, ArrowLeft: false, Home: true, End: false }
const MOVES = /^(?:Arrow|Page|Home$|End$)/

/** The key that moved the caret last, until it was looked where it led. */
let moved = ''

function cross(): void {
  const key = moved
  moved = ''
  const place = key && getSelection()!.isCollapsed ? cursorPlace() : null
  const link = place && linkAround(place)
  if (!link) return
  const [block, offset] = place
  const behind = BEHIND[key] ?? offset - link.at > link.past - offset
  setCursor([block, behind ? link.past : link.at])
}

onSelection(cross)
// The browser tells of a step of the caret later than of the key's end, and than of a key that follows it fast.
for (const type of ['keyup', 'keydown', 'beforeinput'] as const) onStack(type, cross, true)
onStack('keydown', ({ key, shiftKey }) => { moved = MOVES.test(key) && !shiftKey ? key : '' }, true)

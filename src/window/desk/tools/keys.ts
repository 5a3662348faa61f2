import { inherits, marksAt, runEndsAt, type Align } from '../../../common/editor'
import { floatingLeads } from '../../page/floating'
import { desk } from '../state'
import { onStack } from '../views'
import { armedMarks, type Armed } from '../writing'
import { alignTo, arm, formatTo, type Flag } from './commands'
import { isCaret, toolRange } from './range'

// The fixed keys of formatting. They are heard in the sheets alone; elsewhere the same letters mean other things.

const MARK_KEYS: Readonly<Record<string, Flag>> = { b: 'b', i: 'i', u: 'u' }
const ALIGN_KEYS: Readonly<Record<string, Align>> = { l: 'left', e: 'center', r: 'right', j: 'justify' }

onStack('keydown', event => {
  // AltGr is Ctrl with Alt and types a character.
  if (!event.ctrlKey || event.altKey || event.defaultPrevented) return
  const key = event.key.toLowerCase()
  const mark = event.shiftKey ? (key === 'd' ? 'd' : undefined) : Object.hasOwn(MARK_KEYS, key) ? MARK_KEYS[key] : undefined
  const align = !event.shiftKey && Object.hasOwn(ALIGN_KEYS, key) ? ALIGN_KEYS[key] : undefined
  if (!mark && !align) return
  event.preventDefault()
  if (mark) formatTo(mark)
  else if (align) alignTo(align)
})

// Typing at the end of a bold word goes on in bold. The right arrow is the way out: it takes the marks off and stays. It is
// heard ahead of the steps of the caret, which it stands in for.
onStack('keydown', event => {
  const { openDoc } = desk.view
  if (event.key !== 'ArrowRight' || event.ctrlKey || event.altKey || event.shiftKey || event.defaultPrevented || floatingLeads() || !openDoc) return
  const range = toolRange()
  if (!range || !isCaret(range) || !runEndsAt(openDoc, range[0])) return
  const worn = Object.keys(armedMarks(range[0]) ?? marksAt(openDoc, range[0])).filter(inherits)
  if (!worn.length) return
  event.preventDefault()
  arm(Object.fromEntries(worn.map(name => [name, null])) as Armed, range[0])
}, true)

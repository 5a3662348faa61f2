import { onSelection } from '../../../page'
import { floatingLeads } from '../../../page/floating'
import { desk } from '../../state'
import { onStack } from '../../views'
import { insertKey } from '../inserts'
import { listKey } from './lists'
import { hostAhead, ontoText } from './sides'

// The keys of the insert list while it stands, and else those of the lists in the text.
onStack('keydown', event => {
  const { openDoc, pages } = desk.view
  if (event.defaultPrevented || event.isComposing || !openDoc || !pages.length) return
  if (!(floatingLeads() ? insertKey(event) : listKey(event))) return
  event.preventDefault()
  event.stopPropagation()
})

// Right before what is written: elsewhere the caret shows better on which line it stands.
onStack('keypress', ontoText)
onStack('keydown', ({ key }) => { if (key === 'Dead' || key === 'Process') ontoText() })

// Where a step of the caret ends in front of an add-on's drawing, the browser takes the focus off the text.
onSelection(() => {
  const { stack } = desk.view
  const { focusNode: node, focusOffset: offset, isCollapsed } = getSelection()!
  if (!node || !isCollapsed || document.activeElement !== document.body || !document.hasFocus() || !stack.contains(node) || !hostAhead()) return
  stack.focus({ preventScroll: true })
  getSelection()!.collapse(node, offset)
})

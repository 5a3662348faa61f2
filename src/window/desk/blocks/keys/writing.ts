import { floatingLeads } from '../../../page/floating'
import { desk } from '../../state'
import { onStack } from '../../views'
import { insertKey } from '../inserts'
import { listKey } from './lists'

// The keys of the insert list while it stands, and else those of the lists in the text.
onStack('keydown', event => {
  const { openDoc, pages } = desk.view
  if (event.defaultPrevented || event.isComposing || !openDoc || !pages.length) return
  if (!(floatingLeads() ? insertKey(event) : listKey(event))) return
  event.preventDefault()
  event.stopPropagation()
})

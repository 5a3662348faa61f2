import { onKey } from '../../page'
// Finding: a search bar that finds and replaces in the open chapter, and a panel that finds a word in the whole volume.
import { state } from '../../working'
import { fill } from '../rooms'
import { walking } from '../writing'
import { openFind } from './chapter/gestures'
import { count, countSoon, isOpen, paintFinds, startFrom } from './chapter/matches'
import { askAgain } from './volume/asking'
import { paintPanel } from './volume/filters'
import { openFinds } from './volume/gestures'

export { openFind } from './chapter/gestures'
export { revealSpot } from './revealing'
export { backToText } from './selecting'
export { openFinds } from './volume/gestures'
export { sieve } from './volume/sieve'

onKey(event => {
  // AltGr is Ctrl with Alt and types a character.
  if (!event.ctrlKey || event.altKey || event.key.toLowerCase() !== 'f' || state.view !== 'manuscript') return
  event.preventDefault()
  if (event.shiftKey) openFinds()
  else openFind()
})

fill('finds', {
  paintFinds, paintPanel,
  textChanged() {
    countSoon()
    // A replacement that is taken back brings its words back into the list.
    if (walking()) askAgain()
  },
  refindChapter() {
    if (!isOpen()) return
    startFrom(null)
    count()
  },
})

// Finding: a search bar that finds and replaces in the open chapter, and a panel that finds a word in the whole volume.
import { hang, state } from '../../working'
import { fill } from '../rooms'
import { openFind } from './chapter/hands'
import { count, countSoon, isOpen, paintFinds, startFrom } from './chapter/matches'
import { revealSpot } from './revealing'
import { backToText } from './selecting'
import { paintPanel } from './volume/filters'
import { openFinds } from './volume/hands'
import { sieve } from './volume/sieve'

export { openFind } from './chapter/hands'
export { openFinds } from './volume/hands'

window.addEventListener('keydown', event => {
  // AltGr is Ctrl with Alt and types a character.
  if (!event.ctrlKey || event.altKey || event.key.toLowerCase() !== 'f' || state.view !== 'manuscript') return
  event.preventDefault()
  if (event.shiftKey) openFinds()
  else openFind()
})

fill('finds', {
  paintFinds, paintPanel, textChanged: countSoon,
  refindChapter() {
    if (!isOpen()) return
    startFrom(null)
    count()
  },
})
hang('desk', {
  async revealSpot(spot) {
    const gone = await revealSpot(spot as object)
    if (gone.went) backToText()
    return gone
  },
  findsSieve: sieve,
})

import type { Plain } from '../../common/port'
import { api, onSelection, run } from '../page'
import { rooms } from './rooms'
import { state } from './state'
import { goto } from './views'

// The main process asks this window where the author stands, once for every act of an add-on, and reads silence as a
// refusal. So every question is answered, also where nothing is open, and under its own ticket.

type Offer = Record<string, Plain>
type Answer = Record<string, Plain>

/** What a question adds to the place. */
function answerTo(want: string, offer: Offer): Answer {
  switch (want) {
    case 'sieve': return { kept: rooms.desk.findsSieve(offer.filters, offer.runs) }
    case 'suggest': {
      const { taken, why = null } = state.book ? rooms.desk.takeSuggestion(offer) : { taken: false, why: 'chapter' }
      return { taken, why }
    }
    case 'selection': return { selection: rooms.desk.selection() }
    default: return {}
  }
}

async function edited({ changes, addon, until }: Offer): Promise<Answer> {
  // The main process has stopped waiting, and would tell the add-on that nothing was written.
  if (Date.now() > Number(until)) return { written: false, why: 'late', at: 0 }
  if (!state.book) return { written: false, why: 'chapter', at: 0 }
  try {
    const { written, why = null, at = null } = await rooms.desk.writeChanges(changes, String(addon), Number(until))
    return { written, why, at }
  } catch (fault) {
    console.error('An add-on\'s edit failed:', fault)
    return { written: false, why: 'failed', at: 0 }
  }
}

/** The one act that moves the window: the desk comes up, then the place in it. */
async function reveal(spot: Offer): Promise<Answer> {
  if (!state.book) return { went: false, why: 'chapter' }
  if (state.view !== 'manuscript') goto('manuscript')
  try {
    const { went, why = null } = await rooms.desk.revealSpot(spot)
    return { went, why }
  } catch (fault) {
    console.error('a place could not be shown:', fault)
    return { went: false, why: 'place' }
  }
}

/** As long as a frame stands, in ms. */
const FRAME = 16

/** Answers the main process, and tells it that the selection moved: at most once a frame, and not where to. */
export function watchQuestions(): void {
  api.addon.onAsk((ticket, want, offer) => {
    const place = { book: state.book?.dir ?? null, project: state.project?.dir ?? null, selection: null }
    const tell = (answer: Answer) => api.addon.told(ticket, { ...place, ...answer })
    const asked = (offer ?? {}) as Offer
    if (want === 'reveal') void run('Revealing a place', reveal(asked).then(tell))
    else if (want === 'edit') void run('An edit of an add-on', edited(asked).then(tell))
    else tell(answerTo(want, asked))
  })
  let moved = false
  onSelection(() => {
    if (moved) return
    moved = true
    // By the clock: to wait for a frame would have the window draw one more at every keystroke.
    setTimeout(() => {
      moved = false
      api.addon.selectionMoved()
    }, FRAME)
  })
}

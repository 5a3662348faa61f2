import { editWith } from './editing'
import type { layings } from './laying'
import { markings } from './marking'
import { fewAtOnce } from './pace'
import { hearing, type Road } from './road'

// What an add-on may know of the author's book and do in it. No call names a volume: it is always about the one that is open in
// the working window, and the program judges every argument.

/** What an add-on can listen to in the text, and what is said where it gives no function. */
const EVENTS = {
  chapter: 'addon.writing.onChapter() wants a function of one entry',
  selection: 'addon.writing.onSelection() wants a function of one spot or null',
  change: 'addon.writing.onChange() wants a function of one change',
}

/** A member that listens to an event. The program is told once for all functions of this page, and again when the last has gone. */
function listening({ ask, listen }: Road, event: keyof typeof EVENTS) {
  // Those on their way in count, so that the last to leave does not take their event along.
  let count = 0
  return async (fn: unknown): Promise<() => void> => {
    if (typeof fn !== 'function') throw new TypeError(EVENTS[event])
    count++
    try {
      await ask('hear')(event)
    } catch (fault) {
      count--
      throw fault
    }
    let off: (() => void) | null = listen(`heard.${event}`, what => fn(what))
    return () => {
      if (!off) return
      off()
      off = null
      // A page on its way out has nobody left to tell.
      if (!--count) ask('unhear')(event).catch(() => {})
    }
  }
}

/** The members under `addon.writing`. A dialog, which has no rows, veils the places where rows and marks would stand. */
export function writing(road: Road, rows: ReturnType<typeof layings>['writing'] | null) {
  const { ask } = road
  const goTo = ask('reveal')
  const watch = ask('watch')
  const list = ask('libraryList')
  const chapter = ask('chapter')
  const reads = fewAtOnce()
  const everywhere = {
    tree: ask('tree'), chapter: (...asked: Parameters<typeof chapter>) => reads(() => chapter(...asked)), selection: ask('selection'),
    suggest: ask('suggest'), edit: editWith(ask),
    bookStore: {
      read: ask('bookStoreRead'), write: ask('bookStoreWrite'), settings: ask('bookSettings'),
      onSettings: hearing(road, 'bookSettings', 'addon.writing.bookStore.onSettings() wants a function of the values'),
    },
    onBook: hearing(road, 'book', 'addon.writing.onBook() wants a function'),
    mentions: ask('mentions'), watch: (question: Parameters<typeof watch>[0]) => watch(question ?? null),
    onMentions: hearing(road, 'mentions', 'addon.writing.onMentions() wants a function of one count'),
    reveal(spot: Parameters<typeof goTo>[0]) {
      if (!road.isPressing()) throw new Error('addon.writing.reveal() only works while the author is pressing something — not on a timer and not in a loop')
      return goTo(spot)
    },
    library: { list },
    onChapter: listening(road, 'chapter'), onSelection: listening(road, 'selection'), onChange: listening(road, 'change'),
    elements: { list: ask('elementsList') },
  }
  if (!rows) return everywhere
  const { badge, treeBadge } = markings({ ...road, warn: road.log.warn })
  return { ...everywhere, ...rows, library: { list, badge }, treeBadge }
}

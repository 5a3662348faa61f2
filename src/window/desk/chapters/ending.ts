import { api, holdsText, run, showStrip, t } from '../../page'
import { thisStripStands } from '../../page/strip'
import { rooms } from '../rooms'
import { giveUpWaiting, known, lostJobs } from './latest'
import { leaveDesk } from './place'
import { askedWhile, inTurn, saveChapter } from './saving'

// The end of this page: nothing that is still unwritten goes with it unless its author says so.

/** The main process waits so long for an answer before it closes the window all the same; it is told sooner. */
const FLUSH_MOST = 2500
/** After so long without all being written, this page is taken to have lost its way. */
const LOST_AFTER = 5000

/** Writes all that belongs to the texts: whether it was through within so many milliseconds, and what is still on its way. */
function writeAll(within: number) {
  const saved = Promise.all([saveChapter(), leaveDesk()]).then(() => rooms.tree.treeWritten())
  return { saved, through: Promise.race([saved.then(() => true), new Promise<boolean>(late => setTimeout(late, within, false))]) }
}

/** The window is to close, or an update to begin, which ends the program. */
async function flush(why: 'close' | 'update'): Promise<void> {
  // A name that is still being typed counts: its field takes it when it is left.
  const field = document.activeElement
  if (holdsText(field)) field.blur()
  const goOn = () => why === 'close' ? api.window.control('close') : void run('Update', api.update.go(true))
  const { saved, through } = writeAll(FLUSH_MOST)
  const slow = !await through
  // A slow disk must not cost the text: the window stays until all is written, and then goes by itself.
  if (slow) {
    api.window.flushed(false)
    await saved
  }
  const lost = lostJobs('agreed')[0] ?? rooms.tree.lostOrder()
  if (!lost) {
    const held = rooms.documents.holdEnd(why, goOn)
    return slow ? held ? undefined : goOn() : api.window.flushed(!held)
  }
  if (!slow) api.window.flushed(false)
  showStrip(why === 'close' ? 'strip.closeUnwritten' : 'strip.updateUnwritten', { title: lost.title }, [
    { label: t('strip.closeStay'), quiet: true, act() {} },
    {
      label: t(why === 'close' ? 'strip.closeGo' : 'strip.updateGo'),
      act() {
        for (const { dir, id } of lostJobs()) known(dir, id).agreed = true
        rooms.tree.letOrdersGo()
        goOn()
      },
    },
  ], { corner: true, stay: true })
  askedWhile(thisStripStands())
}
api.window.onFlush(why => void run('Writing before the end', flush(why)))

/** Whether this page has ended for its author, who waits for the next. */
export let over = false

/** A script beside the text has closed this page to the author. What is written goes to the disk first. */
export async function beginAnew(): Promise<void> {
  over = true
  await writeAll(LOST_AFTER).through
  api.editor.shut()
}

/**
 * A script beside the text never rested and was ended. What this page was to go on with behind it is lost for good, and where a
 * turn of the queue is among that, none comes any more. Then the queue begins anew, and once all is written the window does, too.
 */
async function goOn(): Promise<void> {
  if (await writeAll(LOST_AFTER).through) return
  console.error('This page lost its way with a script that was ended, and begins anew.')
  // What is typed now would go with the page.
  over = document.documentElement.inert = true
  inTurn.anew()
  rooms.tree.beginOrders()
  giveUpWaiting()
  if (await writeAll(LOST_AFTER).through && !lostJobs().length) return api.window.control('anew')
  over = document.documentElement.inert = false
}
api.editor.onEnded(() => void run('Going on after a script that was ended', goOn()))

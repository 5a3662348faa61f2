/*
 * Follows a finished download to its install on plain windows, with an updater whose install
 * throws. The updater keeps the callbacks it is given, the test fires downloaded on them, and
 * flushed then answers for the working page whether its text is written. What that page hears and
 * the count of installs are the result.
 */
import assert from 'node:assert/strict'
import { join } from 'node:path'
import { test } from 'node:test'
import { layBehind, type Updater } from '../../../src/main/doors/behind'
import { load } from '../../../src/main/settings'
import { askUpdate } from '../../../src/main/wayin/update'
import { flushed } from '../../../src/main/windows/flush'
import { buildMainWindows } from '../../../src/main/windows/mainwindows'
import { openRoom } from '../library/room'
import { openDesktop } from '../windows/desktop'

test('a version installs once the text is written, and the windows hear which it is', async () => {
  load(join(openRoom().root, 'data'))
  const { windows } = openDesktop()
  buildMainWindows(true, () => {})
  const [working] = windows
  let news!: Parameters<Updater['hear']>[0]
  let installs = 0
  layBehind({
    updater: () => ({
      canInstall: true, page: '', look: async () => null, patchSize: async () => 0, download: async () => {}, hear(given) { news = given },
      install: async () => { installs++; throw new Error('no room') },
    }),
  })
  await askUpdate()
  // The splice empties the page's list, so the second result holds nothing of the first, while
  // installs counts on from 0 to 1.
  const after = async (written: boolean) => {
    news.downloaded()
    flushed(working.page, written)
    await new Promise(done => setImmediate(done))
    return [working.heard.splice(0).filter(([kind]) => kind.startsWith('update.')), installs]
  }
  assert.deepEqual(await after(false), [[['update.onWritten', false]], 0])
  assert.deepEqual(await after(true), [[['update.onWritten', true], ['update.onBroke', 'no room']], 1])
})

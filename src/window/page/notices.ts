import type { Plain } from '../../common/port'
import type { VolumeKind } from '../../common/records'
import { api } from './api'
import { askDialog } from './ask'
import { run } from './run'
import { hideStripAfter, notify, realPress, showStrip, thisStripAway, unnotify, type Press } from './strip'
import { megabytes, t, withTexts, type Values } from './texts'

const standing = new Map<string, Promise<Plain>>()

/**
 * A dialog with one button, for what the author must not miss. It is handed text keys, since it looks them up itself,
 * in the wording of a volume's kind. Settles when it is closed. What stands on the screen already is not said over itself.
 */
export function notice(title: string, body: string, values: Values = {}, severe = false, of: VolumeKind | null = null): Promise<Plain> {
  const question = { title, body, values, severe, of }
  const said = JSON.stringify(question)
  const told = standing.get(said) ?? askDialog('notice', question).finally(() => standing.delete(said))
  standing.set(said, told)
  return told
}

/** Says on the strip that a list of the project did not reach the disk, where a door answered so; passes the answer on. */
export function sayIfBroke<T>(answer: T): T {
  if (answer === false) showStrip('strip.listBroke')
  return answer
}

const GRAMMAR_READY_STAND = 6000

/** The strips of what the main process does by itself: language packages, updates, backups. For the two main windows. */
export function tellOwnWork(): void {
  api.grammar.onLoading(withTexts(step => {
    const { transferred, total } = step as { transferred: number; total: number }
    showStrip('strip.grammarLoad', { done: megabytes(transferred), all: megabytes(total) }, null, { stay: true, bar: total ? transferred / total : 0 })
  }))
  api.grammar.onLoaded(withTexts(ok => {
    if (!ok) return showStrip('strip.grammarBroke')
    showStrip('strip.grammarReady', null, null, { stay: true })
    hideStripAfter(GRAMMAR_READY_STAND)
  }))
  api.update.onReady(withTexts(({ version, manual }) => showStrip(manual ? 'strip.updateManual' : 'strip.update', { version }, [
    { label: t('dialog.update.later'), quiet: true, act() {} },
    { label: t(manual ? 'dialog.update.page' : 'dialog.update.go'), act: () => void run('Update', api.update.go()) },
  ], { stay: true, corner: true })))
  api.update.onBroke(withTexts(why => showStrip('strip.updateBroke', { why: why || t('strip.updateNoReason') })))
  let complaintAway = () => {}
  api.backup.onDone(withTexts(() => {
    complaintAway()
    notify({ text: t('strip.backupDone') })
  }))
  api.backup.onBroke(withTexts(about => {
    showStrip(backupBroke(about), { folder: about.folder ?? '' }, [
      { label: t('strip.backupLater'), quiet: true, act() {} },
      { label: t('strip.backupFolder'), act: () => void run('Backup folder', pickBackupFolder()) },
    ], { stay: true, corner: true, mark: 'priority_high' })
    complaintAway = thisStripAway()
  }))
}

/** The lines of add-ons, where the program says its own. What their buttons do is done only where the author pressed. */
export function tellAddonNotices(): void {
  api.addon.onNotice(withTexts((name, { title, text, kind, action }) => {
    const button = action === null ? null : { label: action, act: (press: Press) => { if (realPress(press)) void run('Telling an add-on of a press', api.addon.noticePress(name)) } }
    if (!notify({ text: t('addon.notice', { name: title, text }), kind, action: button }, name)) api.addon.noticeHeld(name)
  }))
  api.addon.onNoticeGone(unnotify)
}

/** The text that says why there is no backup. */
export const backupBroke = ({ folder, code }: { folder: string | null; code?: string }): string =>
  !folder ? 'strip.backupNoFolder' : code === 'inside' ? 'strip.backupInside' : 'strip.backupBroke'

/** The answer to a failed backup is tried at once. */
async function pickBackupFolder(): Promise<void> {
  const folder = await api.pickFolder()
  if (folder && await api.settings.set('backupDir', folder)) await api.backup.now()
}

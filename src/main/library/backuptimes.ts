import { basename } from 'node:path'
import { failed, messageOf } from '../../common/records'
import { turns } from '../../common/turns'
import { whileThere } from '../files'
import { all, openPlace } from '../settings'
import { backsUpIntoItself, snap, tidy } from './backup'
import { known } from './list'

// When backups are taken: in the author's rhythm, by hand, and as the program closes.

/** What a backup asks of the windows. */
export interface BackupWindows {
  /** Has the working window write what is unwritten; ends when it has, or when it stays silent. */
  save(): Promise<void>
  done(): void
  broke(about: { folder: string | null; code?: string }): void
}

let windows: BackupWindows = { save: async () => {}, done() {}, broke() {} }

const MINUTE = 60_000
const FAILS_MOST = 3

/** The timer and the settings it was started with. */
let timer: NodeJS.Timeout | null = null
let armedWith = ''
/** Failed backups in a row, and the folder they failed in. */
let fails = 0
let failedIn: string | null = null
let running = false

/** The project that stands open, where there is one of the library. */
function openProject(): string | null {
  const { project } = openPlace()
  return known(project) ? project : null
}

export function openBackups(given: BackupWindows): void {
  windows = given
}

/**
 * Starts, stops or leaves the timer, as the settings say. It is asked after every write of a setting, and most of
 * them are none of its business: only a change of its own rhythm starts the interval anew.
 */
export function armBackup(): void {
  const { backup, backupEvery, backupDir } = all()
  if (backupDir !== failedIn) fails = 0
  const wanted = backup && backupEvery !== 'close' && fails < FAILS_MOST
  const now = JSON.stringify([backup, backupEvery, backupDir])
  if (wanted && timer && now === armedWith) return
  if (timer) clearInterval(timer)
  armedWith = now
  timer = wanted ? setInterval(runTimed, backupEvery * MINUTE).unref() : null
}

function runTimed(): void {
  // A drive that takes longer than the interval gets one backup at a time.
  if (!running) runBackup(false).catch(error => console.error('The backup failed:', error))
}

/** Takes one backup of the open project. One by hand says what came of it, whatever the settings say. */
export async function runBackup(byHand: boolean): Promise<void> {
  const project = openProject()
  if (project === null) return
  const { backupDir } = all()
  if (backupDir === null) {
    if (byHand) windows.broke({ folder: null })
    return
  }
  running = true
  try {
    await windows.save()
    const answer = await snapAndTidy(project, backupDir)
    if (failed(answer)) {
      const { code, message } = answer.error
      fails++
      failedIn = backupDir
      if (fails >= FAILS_MOST) armBackup()
      console.error('The backup failed:', message ?? code)
      windows.broke({ folder: backupDir, code })
      return
    }
    fails = 0
    if (!timer) armBackup()
    if (byHand || all().backupSay) windows.done()
  } finally {
    running = false
  }
}

/** The backup as the program closes, once the text is on disk. No window is left to hear of it. */
export async function closeBackup(): Promise<void> {
  const { backup, backupEvery, backupDir } = all()
  const project = openProject()
  // Broken off, one under way would stay behind as rubbish.
  await inTurn(async () => {})
  if (!backup || backupEvery !== 'close' || backupDir === null || project === null) return
  const answer = await snapAndTidy(project, backupDir)
  if (failed(answer)) console.error('The backup on closing failed:', answer.error.message ?? answer.error.code)
}

/** Whether a folder could take the open project's backups; asked before it is chosen. */
export function backupFits(backupDir: unknown): boolean {
  const project = openProject()
  return project === null || typeof backupDir !== 'string' || !backsUpIntoItself(project, backupDir)
}

const inTurn = turns()

const snapAndTidy = (project: string, backupDir: string) => inTurn(async () => {
  const { backupMarkdown, backupText, backupTidy, backupSweep, backupKeep, backupAge } = all()
  const answer = await snap(project, backupDir, { markdown: backupMarkdown, text: backupText })
  // Only after the copy: a failed one never costs an old backup.
  if (!failed(answer) && backupTidy) {
    const tidied = () => tidy(project, backupDir, basename(answer.folder), backupSweep, backupSweep === 'age' ? backupAge : backupKeep)
    await whileThere(backupDir, tidied).catch(error => console.warn('The old backups stay:', messageOf(error)))
  }
  return answer
})

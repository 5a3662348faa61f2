import { listProjects } from '../library'
import * as settings from '../settings'
import { chooserWindow, workingEmpty } from './mainwindows'

/**
 * Whether a usable project stands behind the chooser. The folder is compared letter by letter, as the working window
 * does when it steps into the project at its start; one that was missing then and is back by now is not open there.
 */
export function behindChooser(): boolean {
  const { project } = settings.all().lastPlace
  return Boolean(project) && !workingEmpty() && listProjects().some(entry => entry.dir === project && !entry.broken)
}

/** Whether the chooser is the place to be, asked live. */
export const startInLibrary = (): boolean => chooserWindow() !== null && !behindChooser()

let opening: boolean | null = null

/** The same, asked once a start: both windows must read one answer, or both could stay hidden. */
export const openingInLibrary = (): boolean => opening ??= startInLibrary()

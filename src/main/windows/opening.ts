import { projectFolders, readProject } from '../library'
import { openPlace } from '../settings'
import { chooserWindow } from './pair'

/**
 * Whether a usable project stands behind the chooser. The folder is compared letter by letter, as the working window
 * does when it steps into the project at its start.
 */
export function behindChooser(): boolean {
  const { project } = openPlace()
  return project !== null && projectFolders().includes(project) && !readProject(project).broken
}

/** Whether the chooser is the place to be, asked live. */
const startInLibrary = (): boolean => chooserWindow() !== null && !behindChooser()

let opening: boolean | null = null

/** The same, asked once a start: both windows must read one answer, or both could stay hidden. */
export const openingInLibrary = (): boolean => opening ??= startInLibrary()

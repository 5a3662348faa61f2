import { importEntries, learnImports } from '../addons/points/formats'
import { outline, preview, run } from '../import'
import * as settings from '../settings'
import { broadcast } from '../windows/desktop'
import { isGiven } from '../windows/pickers'
import type { Handlers } from './doors'
import { stoppable } from './jobs'

const jobs = stoppable()

/** A page that lost its way could have any file of the author's read, and what it says. */
const areGiven = (paths: unknown): boolean => Array.isArray(paths) && paths.every(isGiven)
const UNGIVEN = { error: { code: 'field' } }

/** The doors through which documents come into a volume. */
export const importDoors = {
  import: {
    async formats() {
      await learnImports()
      return importEntries()
    },
    read: (from, paths) => areGiven(paths) ? jobs.run(from, signal => preview(paths, signal)) : UNGIVEN,
    outline: (_from, file, rule) => areGiven([file]) ? outline(file, rule) : UNGIVEN,
    async run(from, bookDir, paths, plan) {
      const answer = areGiven(paths) ? await jobs.run(from, signal => run(bookDir, paths, plan, signal)) : UNGIVEN
      // What came in before a failure stays in the volume.
      if ('made' in answer) {
        broadcast('library.onChanged')
        // The colours of what came in stand among the author's own.
        broadcast('settings.onChanged', settings.all())
      }
      return answer
    },
    stop: jobs.stop,
  },
} satisfies Handlers

import { importEntries, learnImports } from '../addons/points/formats'
import { outline, preview, run } from '../import'
import * as settings from '../settings'
import { broadcast } from '../windows/desktop'
import type { Handlers } from './doors'
import { stoppable } from './jobs'

const jobs = stoppable()

/** The doors through which documents come into a volume. */
export const importDoors = {
  import: {
    async formats() {
      await learnImports()
      return importEntries()
    },
    read: (from, paths) => jobs.run(from, signal => preview(paths, signal)),
    outline: (_from, file, rule) => outline(file, rule),
    async run(from, bookDir, paths, plan) {
      const answer = await jobs.run(from, signal => run(bookDir, paths, plan, signal))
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

import { failed } from '../../common/records'
import { importEntries, learnImports } from '../addons/points/formats'
import { outline, preview, run } from '../import'
import * as settings from '../settings'
import { broadcast } from '../windows/desktop'
import type { Handlers } from './doors'

/** The doors through which documents come into a volume. */
export const importDoors = {
  import: {
    async formats() {
      await learnImports()
      return importEntries()
    },
    read: (_from, paths) => preview(paths),
    outline: (_from, file, rule) => outline(file, rule),
    async run(_from, bookDir, paths, plan) {
      const answer = await run(bookDir, paths, plan)
      if (!failed(answer)) {
        broadcast('library.onChanged')
        // The colours of what came in stand among the author's own.
        broadcast('settings.onChanged', settings.all())
      }
      return answer
    },
  },
} satisfies Handlers

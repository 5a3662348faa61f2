import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Doors } from '../../common/bridge'
import { themesNow } from '../addons/packages'
import { readJson } from '../files'
import { HOME } from '../place'
import { all, langs, VALID } from '../settings'
import type { Page } from '../shell/contract'

/** What a page reads of the program's own: its themes, its texts in a language, and the terms of use. */
export const textDoors: Pick<Doors<Page>, 'palettes' | 'texts' | 'textsList' | 'terms'> = {
  palettes: () => themesNow(),
  texts: (_from, lang) => VALID.lang(lang) ? readJson(join(HOME, 'texts', `${lang}.json`), null) as Record<string, string> | null : null,
  textsList: () => langs(),
  terms() {
    try {
      const worded = join(HOME, `LIZENZ.${all().lang}.md`)
      return readFileSync(existsSync(worded) ? worded : join(HOME, 'LIZENZ.md'), 'utf8')
    } catch (error) {
      console.error(`The terms could not be read: ${(error as Error).message}`)
      return null
    }
  },
}

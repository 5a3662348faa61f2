import type { Doors } from '../../common/bridge'
import type { Page } from '../shell/contract'
import { behind } from './behind'
import { told } from './told'

/** The most words one question asks about; a drawn chapter asks in slices of half as many. */
const SPELL_BATCH = 2000

const batch = (words: unknown): string[] => Array.isArray(words) ? words.slice(0, SPELL_BATCH) : []

/** The project folder and the languages travel with every question: nothing here knows which volume is open. */
export const spellingDoors: Doors<Page>['spelling'] = {
  wrong: (_from, dir, langs, words) => behind.spelling.wrong(dir, langs, batch(words)),
  suggest: (_from, dir, langs, word) => behind.spelling.suggest(dir, langs, word),
  which: (_from, dir, langs, words) => behind.spelling.which(dir, langs, batch(words)),
  learn: (_from, dir, word) => told(behind.spelling.learn(dir, word), 'spelling.onChanged', word),
  forget: (_from, dir, word) => told(behind.spelling.forget(dir, word), 'spelling.onChanged', word),
  holds: (_from, dir, word) => behind.spelling.holds(dir, word),
  words: (_from, dir) => behind.spelling.words(dir),
}

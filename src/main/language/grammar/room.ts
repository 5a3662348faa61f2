import { here, prepare } from '../packages'
import { load } from '../speakers'
import { entry, spelling } from '../spelling'
import { knower } from '../spelling/ownwords'
import { grammarCheck } from './entry'

/** The check over this machine's packages. */
export const grammar = grammarCheck({ here, prepare, load, spelling: { wrong: spelling.wrong, entry }, knower })

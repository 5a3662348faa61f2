import { entry, here, spelling } from '..'
import { load, prepare } from '../speakers'
import { knower } from '../spelling/ownwords'
import { grammarCheck } from './entry'

/** The check over this machine's packages. */
export const grammar = grammarCheck({ here, prepare, load, spelling: { wrong: spelling.wrong, entry }, knower })

import { entry, here, load, prepare, spelling } from '..'
import { knower } from '../spelling/ownwords'
import { grammarCheck } from './entry'

/** The check over this machine's packages. */
export const grammar = grammarCheck({ here, prepare, load, spelling: { wrong: spelling.wrong, entry }, knower })

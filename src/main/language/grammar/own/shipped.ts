import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { HOME } from '../../../place'
import type { Pattern } from '../../types'

/** What the German rules leave alone, and which cases a preposition governs: data that lies beside the program. */
interface Shipped { repeat: Pattern[]; agreement: Pattern[]; cases: Record<string, string[]> }

let held: Shipped | undefined

/** Read at the first German paragraph, not at the start of the program. */
export const shipped = (): Shipped => held ??= JSON.parse(readFileSync(join(HOME, 'lang/grammar-anti.json'), 'utf8'))

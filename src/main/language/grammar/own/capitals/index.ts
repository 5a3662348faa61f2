import type { Finding } from '../../../../../common/records'
import type { Speaker } from '../../../types'
import type { Sentence } from '../sentence'
import { adjectives, smalls } from './needless'
import { nouns } from './missing'

// Capital letters that a word has by what it does in its sentence: "beim Lesen", "etwas Schönes" (`missing`), and none in
// "sie war müde" (`needless`).

export const capitals = (s: Sentence, speaker: Speaker): Finding[] => [...nouns(s, speaker), ...adjectives(s, speaker), ...smalls(s, speaker)]

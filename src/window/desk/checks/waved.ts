import { phrased } from '../../../common/editor'
import type { Finding } from '../../../common/records'
import { api, run, sayIfBroke, t } from '../../page'
import { projectNow } from './switches'

// What the author never wants to see marked again in this project: a finding's wording, or a whole rule. It is held here as
// the project's file says it, and asked at every drawing, so that taking one back costs no question.

const wordings = new Set<string>()
const rules = new Set<string>()
/** The project they were read for. */
let readFor: string | null = null

/** No wording that is kept holds the character between. */
const keyOf = (rule: string, wording: string) => `${rule}\0${wording}`

/** Reads the list of the open project. One that cannot be read hides nothing, and is read again at the next look. */
export async function loadWaved(again = false): Promise<void> {
  const dir = projectNow()
  if (dir === readFor && !again) return
  wordings.clear()
  rules.clear()
  const list = await api.grammar.waved(dir)
  // Two readings may have been under way.
  wordings.clear()
  rules.clear()
  for (const { rule, text } of list) text === null ? rules.add(rule) : wordings.add(keyOf(rule, text))
  readFor = dir
}

/** By which words a finding in a text is waved away. */
export const wordingOf = (text: string, { at, length }: Pick<Finding, 'at' | 'length'>): string => phrased(text, at, length)

export const isWaved = (text: string, finding: Pick<Finding, 'rule' | 'at' | 'length'>): boolean =>
  rules.has(finding.rule) || wordings.has(keyOf(finding.rule, wordingOf(text, finding)))

/** A word that is not corrected while it is typed is kept like a finding waved away, and handed back in the same place. */
const TYPED = 'typing/correct'
export async function keepsWord(word: string): Promise<boolean> {
  // A list that cannot be read holds no correction up.
  await loadWaved().catch(() => {})
  return wordings.has(keyOf(TYPED, word))
}
export const keepWord = (word: string): void => waveAway({ rule: TYPED, message: t('typing.kept') }, word)

/** Waves a finding away: its wording, or with null its rule. Every window draws again once that stands on the disk. */
export const waveAway = ({ rule, message }: Pick<Finding, 'rule' | 'message'>, wording: string | null): void =>
  void run('Waving a finding away', api.grammar.wave(projectNow(), rule, wording, message).then(sayIfBroke))

import { blockText } from '../../../common/editor'
import { isNear } from '../../../common/likeness'
import { api, sayIfBroke, t } from '../../page'
import type { FloatingItem } from '../../page/floating'
import { desk } from '../state'
import { boxLength, footLineOf, lineOf, numberAt } from '../writing'
import { checkOn, langsNow, projectNow } from './switches'
import { correct, correctNote, noteText } from './correcting'
import { lined } from './menu'
import { WORD, type Word } from './words'

/** The most corrections offered. A list that has to be read is no offer. */
const OFFERED = 6

/** The menu of a word that no dictionary knows: what it may have been meant as, and its way into the project's own. */
export async function wrongMenu(word: Word): Promise<FloatingItem[]> {
  const dir = projectNow()
  const home = homeOf(word)
  const offered = !lineOf(word.box) && noteText(word.box) === null ? []
    : [...new Set([...namesLike(word.word), ...await api.spelling.suggest(dir, word.tongue ? [word.tongue] : langsNow(), word.word)])]
  return lined([
    offered.slice(0, OFFERED).map(label => ({ id: label, label, act: () => replace(word, home, label) })),
    [{ id: ':learn', icon: 'add', label: t('menu.learnWord'), act: () => api.spelling.learn(dir, word.word).then(sayIfBroke) }],
  ])
}

/** So often a name stands in a chapter before a word like it is taken for it. */
const NAMED = 3
/** Names of the chapter that a word with a capital may be meant as, the one written most first. */
function namesLike(word: string): string[] {
  if (!/^\p{Lu}/u.test(word)) return []
  const seen = new Map<string, number>()
  for (const block of desk.view.openDoc?.blocks ?? []) {
    for (const [other] of blockText(block).matchAll(WORD)) if (other !== word && /^\p{Lu}/u.test(other)) seen.set(other, (seen.get(other) ?? 0) + 1)
  }
  return [...seen].filter(([other, count]) => count >= NAMED && isNear(word, other)).sort((one, two) => two[1] - one[1]).map(([other]) => other)
}

/** Where in the chapter a word stands: in a paragraph, or in a note. */
interface Home { block: number; foot: string | undefined; at: number }
const homeOf = ({ box, at }: Word): Home => ({ block: Number(lineOf(box)?.dataset.block), foot: footLineOf(box)?.dataset.foot, at: numberAt(box) + at })

/**
 * The text may have moved since the menu was opened; the chapter is asked whether the word still stands there. Its line may have been
 * drawn anew, and is another then.
 */
function replace(word: Word, home: Home, now: string): void {
  const { block, foot, at } = word.box.isConnected ? homeOf(word) : home
  const correction = { at, was: word.written, now }
  if (foot === undefined) return void correct(block, [correction])
  const lines = [...desk.view.stack.querySelectorAll<HTMLElement>(`.footline[data-foot="${CSS.escape(foot)}"]`)]
  const line = lines.find(line => numberAt(line) <= at && at + word.written.length <= numberAt(line) + boxLength(line))
  if (line) correctNote(line, correction)
}

/** The menu of a word that the project's dictionary holds; null over any other. It has no wave, and would never leave. */
export async function learnedMenu(word: Word | null): Promise<FloatingItem[] | null> {
  if (!word || !checkOn('spelling')) return null
  const dir = projectNow()
  // A word learned small is known at the head of a sentence, too.
  for (const held of new Set([word.word, word.word.toLowerCase()])) {
    if (await api.spelling.holds(dir, held)) return [{ id: held, icon: 'remove', label: t('menu.forgetWord'), act: () => api.spelling.forget(dir, held).then(sayIfBroke) }]
  }
  return null
}

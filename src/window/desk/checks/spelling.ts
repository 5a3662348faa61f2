import { api } from '../../page'
import { desk } from '../state'
import { inPane } from '../views'
import { checkOn, isShown, langsNow, projectNow } from './switches'
import { drawMarks, marksOf, rowsOf, wave, wipe, type Row } from './drawing'
import { boxesHere, wordsIn, type Word } from './words'

// The waves under words that no dictionary knows. A word is asked about once, in every language it may be in; drawing is
// what happens again whenever the text has moved.

/** The most words of one question. The main process takes twice as many. */
const ASK = 1000
/** So long the reading or the measuring may hold up a keystroke, in milliseconds. A chapter in a language nobody named is wrong in every word. */
const HELD = 4
/** Between the languages a word was asked in and the word. */
const BETWEEN = '\u001F'

/** Whether the dictionaries know a word, by the languages asked and the word. */
const known = new Map<string, boolean>()
/** The project and the languages the answers are true of. */
let knownFor = ''
/** Only the latest pass draws. */
let turn = 0

const askedIn = ({ tongue }: Word): string => tongue || langsNow().join(' ')
const keyOf = (word: Word, langs = askedIn(word)) => langs + BETWEEN + word.word

/** Whether a word of the drawn text is known to be wrong. */
export const isWrong = (word: Word): boolean => known.get(keyOf(word)) === false

/** Answers on their way are still kept, but no longer drawn. */
export const staleSpelling = (): void => { turn++ }
export const dropWaves = (): void => wipe(desk.half.waves)

/** A word came into the project's dictionary or left it. It may stand in others, and in other capitals. */
export function forgetWord(word: string): void {
  const small = word.toLowerCase()
  for (const key of known.keys()) if (key.slice(key.indexOf(BETWEEN)).toLowerCase().includes(small)) known.delete(key)
  staleBeside()
}

/** The chapter in the other half is asked about when the author goes there. Until then it shows what is known of its words. */
let besideStale = false
export const staleBeside = (): void => { besideStale = true }
function drawBeside(): void {
  besideStale = false
  for (const half of desk.halves) {
    if (half !== desk.half) inPane(half, () => {
      dropWaves()
      const wrong = checkOn('spelling') ? boxesHere().flatMap(wordsIn).filter(isWrong) : []
      drawMarks(half.waves, marksOf(wrong.flatMap(({ box, at, written }) => rowsOf(box, at, at + written.length)), wave))
    })
  }
}

/** Asks about the words that are new on the paper and draws the waves. */
export async function markSpelling(): Promise<void> {
  const mine = ++turn
  if (besideStale && isShown()) drawBeside()
  if (!isShown() || !checkOn('spelling')) return dropWaves()
  const dir = projectNow()
  const volume = langsNow().join(' ')
  const asks = dir + BETWEEN + volume
  if (knownFor !== asks) {
    knownFor = asks
    known.clear()
  }

  const doubted: [word: Word, key: string][] = []
  const questions = new Map<string, Set<string>>()
  let since = performance.now()
  for (const box of boxesHere()) {
    for (const word of wordsIn(box)) {
      const langs = word.tongue || volume
      const key = keyOf(word, langs)
      const right = known.get(key)
      if (right) continue
      doubted.push([word, key])
      if (right === undefined) questions.set(langs, (questions.get(langs) ?? new Set()).add(word.word))
    }
    if (performance.now() - since < HELD) continue
    await new Promise(done => setTimeout(done))
    if (mine !== turn) return
    since = performance.now()
  }
  for (const [langs, words] of questions) {
    const all = [...words]
    for (let from = 0; from < all.length; from += ASK) {
      const slice = all.slice(from, from + ASK)
      const wrong = new Set(await api.spelling.wrong(dir, langs.split(' '), slice))
      if (knownFor !== asks) return
      for (const word of slice) known.set(langs + BETWEEN + word, !wrong.has(word))
      if (mine !== turn) return
    }
  }
  const marks: string[] = []
  let rows: Row[] = []
  since = performance.now()
  for (const [{ box, at, written }, key] of doubted) {
    if (known.get(key) || !box.isConnected) continue
    rows.push(...rowsOf(box, at, at + written.length))
    if (performance.now() - since < HELD) continue
    marks.push(...marksOf(rows, wave))
    rows = []
    await new Promise(done => setTimeout(done))
    if (mine !== turn) return
    since = performance.now()
  }
  dropWaves()
  drawMarks(desk.half.waves, [...marks, ...marksOf(rows, wave)])
}

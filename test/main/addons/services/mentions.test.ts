/*
 * Checks how mentions of words are counted over the chapters of a book and how a watch reports
 * them to an add-on's surface. questionOf() brings a question into its form, countMentions()
 * answers it once, and tellMentions() makes a standing watch count again after a save. Each test
 * gets a new book from beforeEach() and fills it with lay(), which keeps the chapter ids in `ids`
 * for later changes from outside.
 */
import { deepEqual, equal, ok, throws } from 'node:assert/strict'
import { join } from 'node:path'
import { beforeEach, test } from 'node:test'
import { grants } from '../../../../src/main/addons/host'
import { perform } from '../../../../src/main/addons/host/acts'
import { surfaces } from '../../../../src/main/addons/host/identity'
import { countMentions, questionOf, tellMentions, watched } from '../../../../src/main/addons/services/mentions'
import { createChapter, writeTree } from '../../../../src/main/library'
import { until } from '../../../kit/hands'
import { docOf, fine, fromOutside, openRoom, volume } from '../../library/room'

let book: string
let ids: string[]
/**
 * Each argument is one chapter, given as its paragraphs. The chapters are created first, because
 * the tree refers to them by id.
 */
const lay = (...texts: string[][]) => {
  ids = texts.map(paragraphs => fine(createChapter(book, docOf(...paragraphs))).id)
  fine(writeTree(book, ids.map(id => ({ type: 'chapter' as const, id, title: '' }))))
}
beforeEach(() => { book = volume(openRoom().root).book })

test('a question is held to its form before anything is read', () => {
  // A repeated word is asked once, null for `match` means loose, a missing `spots` means 500, and
  // unknown fields are dropped.
  deepEqual(questionOf('mentions', { words: ['Anna', 'Ben', 'Anna'], match: null, more: 1 }), { words: ['Anna', 'Ben'], match: 'loose', most: 500 })
  const wrong: [asked: unknown, why: RegExp][] = [
    [[], /^addon:watch wants \{ words, match\?, spots\? \}$/], [{ words: [] }, /at least one word in `words`$/], [{ words: Array(51).fill('a') }, /^addon:watch: 51 words, and 50 is the most$/],
    [{ words: ['a', ' '] }, /of at most 200 harmless characters$/], [{ words: ['a'], match: 'Loose' }, /^addon:watch: "Loose" is not one of exact, nocase, word, loose$/],
    [{ words: ['a'], spots: null }, /from 0 to 500$/], [{ words: ['a'], spots: 501 }, /from 0 to 500$/],
  ]
  for (const [asked, message] of wrong) throws(() => questionOf('watch', asked), { message })
})

test('each word has its own count and its first places, over the chapters that read', async () => {
  lay(['Anna kam mit Ben.', 'Annas Hund.'], ['Niemand.'], ['Anna ging.'])
  // A lone brace is no valid JSON, so this chapter is passed over and the others are still
  // counted.
  fromOutside(join(book, 'manuscript', `${ids[1]}.json`), '{')
  const found = await countMentions(book, { words: ['Anna', 'Ben', '__proto__'], match: 'loose', most: 2 })
  // Anna, Annas and the Anna of the third chapter make 3, of which `most` keeps 2 places. The word
  // __proto__ has to come back as an ordinary key of the answer.
  deepEqual(Object.entries(found!).map(([word, { count, spots }]) => [word, count, spots.length]), [['Anna', 3, 2], ['Ben', 1, 1], ['__proto__', 0, 0]])
  deepEqual(found!.Anna.spots[1], { chapter: ids[0], where: 'text', from: [1, 0], to: [1, 5], line: 'Annas Hund.' })
  // What was told of a chapter once is no limit for the next question.
  equal((await countMentions(book, { words: ['Anna'], match: 'loose', most: 500 }))!.Anna.spots.length, 3)
  fromOutside(join(book, 'manuscript', `${ids[2]}.json`), { format: 17, blocks: [{ runs: [{ t: 'Anna, Anna.' }] }] })
  // The third chapter now holds two instead of one, so 2 + 2 make 4. A `most` of 0 limits the
  // places, not the count.
  equal((await countMentions(book, { words: ['Anna'], match: 'loose', most: 0 }))!.Anna.count, 4)
  equal(await countMentions(join(book, 'gone'), { words: ['Anna'], match: 'loose', most: 0 }), null)
})

test('a watch hears the counts after a save, the last one where saves come fast, and ends with its last surface', async () => {
  lay(['Anna kam.'])
  // needsOf() reads this variable at each call, so setting it to null later takes the grant away
  // from a running watch.
  let needs: string[] | null = ['writing:read']
  grants({ needsOf: () => needs as any })
  const heard: any[] = []
  const page = { live: true, send: (...said: unknown[]) => heard.push(said) }
  surfaces.panel.set('my.cast', { id: 'my.cast', kind: 'panel', view: { page } } as any)
  const watch = (asked: unknown) => perform('my.cast', 'watch', [asked])
  // The order counts: watch(null) leaves nothing watched, and only the question after it starts a
  // watch.
  deepEqual([watch(null), watched(), watch({ words: ['Anna'], spots: 0 }), watched()], [false, false, true, true])
  // A faulty question throws and leaves the earlier watch running, whose answer without spots
  // arrives below.
  throws(() => watch({ words: [] }))
  tellMentions(book)
  tellMentions(book)
  fromOutside(join(book, 'manuscript', `${ids[0]}.json`), { format: 17, blocks: [{ runs: [{ t: 'Anna, Anna.' }] }] })
  tellMentions(book)
  await until('the last count', () => heard.at(-1)?.[1].Anna.count === 2)
  // Three tellings lead to at most two messages, and the last has to hold the count of 2 from the
  // file as it stands at the end.
  ok(heard.length <= 2)
  deepEqual(heard.at(-1), ['mentions', { Anna: { count: 2, spots: [] } }])
  // The end of a watch is looked for after the next telling, when no surface is left to hear it.
  surfaces.panel.clear()
  tellMentions(book)
  await until('its end', () => !watched())
  watch({ words: ['Anna'] })
  needs = null
  tellMentions(book)
  await until('its end', () => !watched())
})

test('fifty words over a hundred thousand leave the thread to others', async () => {
  const words = Array.from({ length: 50 }, (_, at) => `Name${at}`)
  const paragraph = (at: number) => `${words[at % 50]} ging an diesem Abend über die lange Brücke und sah das dunkle Wasser, ohne ein einziges Wort zu sagen. `.repeat(5)
  // 40 chapters of 25 paragraphs with 5 sentences each make 5000 sentences of 20 words and one
  // name. The sum of 5000 also shows that Name1 is not counted inside Name10.
  lay(...Array.from({ length: 40 }, (_, chapter) => Array.from({ length: 25 }, (_, at) => paragraph(chapter + at))))
  let turns = 0
  // The timer can fire only when the count gives up the thread, so its turns show how often others
  // got their chance.
  const beat = setInterval(() => { turns++ }, 0)
  const found = await countMentions(book, { words, match: 'loose', most: 500 })
  clearInterval(beat)
  equal(Object.values(found!).reduce((sum, { count }) => sum + count, 0), 5000)
  ok(turns > 3, `others had ${turns} turns`)
})

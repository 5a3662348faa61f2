import assert from 'node:assert/strict'
import { after, before, test } from 'node:test'
import type { FilePreview } from '../../../src/common/importing'
import { until } from '../../kit/hands'
import type { Sheet } from '../../kit/sheet'
import { inaccessible } from '../page/checkaxe'
import { openDialog } from './page'

/**
 * Lives in the page and not in the test's own process, so only functions handed to `page.run` may
 * use it.
 */
declare const told: unknown[][]

let page: Sheet
before(async () => { page = await openDialog(undefined, 'importfixture') })
after(() => page.close())

/**
 * The merge is shallow: whoever passes `drops` or `outline` replaces the whole of it. By default a
 * split at level 1 gives three documents, the text before block 3 and the headings at 3 and 9.
 */
const file = (more: Partial<FilePreview> = {}): FilePreview => ({
  path: '/x/Schnee.docx', name: 'Schnee.docx', title: 'Schnee', words: 1200, blocks: 40, levels: [1, 2], lookable: true,
  outline: [{ at: 3, level: 1, title: 'Eins', look: { size: 15.8, face: 'lora', b: true } }, { at: 5, level: 2, title: 'Inner' }, { at: 9, level: 1, title: 'Zwei' }],
  sizes: [{ size: 20, paragraphs: 1 }, { size: 14, paragraphs: 2 }], drops: { images: 0, tables: 0, notes: 0, comments: 0 }, ...more,
})
/**
 * Only the fields named here differ from the default, so the path still ends in .docx and the
 * title is still “Schnee”.
 */
const EPUB = file({ name: 'a.epub', lookable: false, sizes: [], outline: [{ at: 0, level: 1, title: 'Eins' }], levels: [1], settings: { title: 'Snow', language: 'de-DE', paragraphs: 'indent', lineHeight: 1.5 } })

async function show(spec: object, settings: object = {}): Promise<void> {
  // `told` is emptied before the reload, because the old page can still answer for a moment and
  // its 'ready' would pass for that of the new dialog.
  await page.run(dialog => { (globalThis as any).told = null; sessionStorage.dialog = JSON.stringify(dialog); location.reload() },
    { spec: { kind: 'import', files: [file()], folder: 'Texte', binder: false, sections: [{ id: 's', title: 'Teil › Eins' }], behind: { id: 'c', title: 'Ende' }, ...spec }, settings: { lang: 'en', ...settings } })
  // While the page reloads, a call into it may fail, which counts as not yet ready. Waiting for
  // the focus to leave the body keeps a test from acting before the dialog has set it.
  await until('the dialog', () => page.run(() => told?.some(([kind]) => kind === 'ready') && document.activeElement !== document.body).catch(() => false))
}
/**
 * Runs of white space become one blank, so a text reads the same however its elements break it
 * into lines. No match gives an empty list, not an error.
 */
const read = (selector: string) => page.run(wanted => [...document.querySelectorAll<HTMLElement>(wanted)].map(one => one.innerText.replace(/\s+/g, ' ').trim()), selector)
/** Presses what is called so, in a list that opens as well. */
const press = (label: string) => page.run(label => {
  // An aria-label goes before the text. Of several with the same name the last in the document is
  // taken.
  const one = [...document.querySelectorAll<HTMLElement>('button, label, .fl-entry')].findLast(one => (one.getAttribute('aria-label') ?? one.innerText).replace(/\s+/g, ' ').trim() === label)
  if (!one) throw new Error(`nothing is called "${label}"`)
  one.click()
}, label)
/**
 * Presses Import itself, so a test that has pressed already must wait for 'done' on its own.
 */
const answered = async () => { await press('Import'); return await until('an answer', () => page.run(() => told.find(([kind]) => kind === 'done')?.[1])) as Record<string, unknown> }
/**
 * Waits for exactly this many questions since the last reload; one too many and the wait is never
 * fulfilled.
 */
const asked = (count: number) => until('the answer', () => page.run(count => told.filter(([kind]) => kind === 'outline').length === count, count))
const shut = () => page.run(() => document.querySelector<HTMLButtonElement>('.btn.primary')!.disabled)

test('one heading is no headings', async () => {
  await show({ files: [file({ words: 1, outline: [{ at: 0, level: 1, title: 'Eins' }], levels: [1], lookable: false })] })
  assert.deepEqual([await read('.filecard .hint'), await read('.seg > button')], [['one word · 40 paragraphs · one heading'], ['One document', 'At the heading']])
})

test('what stands is what comes in', async () => {
  await show({})
  assert.deepEqual([await read('.coming .named'), (await read('.seg > button')).at(-1)], [['Schnee', 'Eins', 'Zwei'], '3 documents'])
  // Pressing a row strikes it from the import. The text before the first heading has no block of
  // its own and appears as -1 in `skip`.
  await press('1 Schnee')
  assert.equal((await read('.seg > button')).at(-1), '2 documents')
  await press('Where to: At the end of the manuscript')
  await press('Behind “Ende”')
  // The head settings come from the look of the first heading: 15.8 becomes 16, `b` becomes
  // 'bold', and the underline it doesn't mention becomes false.
  assert.deepEqual(await answered(), {
    split: true, level: 1, rule: null, skip: [-1], title: 'Schnee', where: 'behind', section: 'Schnee',
    settings: { head: { headSize: 16, headFont: 'lora', headWeight: 'bold', headUnderline: false } },
  })

  await show({})
  for (const row of ['1 Schnee', '2 Eins', '3 Zwei']) await press(row)
  assert.equal(await shut(), true, 'an import of nothing')
  // Level 2 has a piece that was not struck out, “Inner”, so there is something to import again.
  await press('Split at: Heading 1')
  await press('Heading 2')
  assert.deepEqual([await shut(), await read('.coming .named')], [false, ['Schnee', 'Inner']])
  await press('One document')
  // Setting a value by script fires no event, hence the `input` sent by hand. The id contains a
  // dot, which the selector has to escape. A single blank counts as no title.
  await page.run(() => { const field = document.querySelector<HTMLInputElement>('#im-import\\.chapterTitle')!; field.value = ' '; field.dispatchEvent(new Event('input')) })
  assert.equal(await shut(), true, 'a document without a title')
})

test('only the answer to the last rule counts', async () => {
  await show({})
  await press('By look')
  await until('the box', () => page.run(() => document.querySelector('.lookbox')))
  assert.match(String(await read('.lookbox .said')), /Choose a size or a feature/)
  for (const size of ['20 pt', '14 pt']) { await press('Font size: Any'); await press(size) }
  // One question comes from “By look” itself, before a size is chosen, and one from each of the
  // two sizes.
  await asked(3)
  await until('the beginnings', async () => String(await read('.coming .named')) === 'Schnee,From 14,Last')
  // 60 ms is longer than the slowest answer of 20 ms, so a late one would have replaced the list
  // by now.
  await page.run(() => new Promise(done => setTimeout(done, 60)))
  assert.deepEqual(await read('.coming .named'), ['Schnee', 'From 14', 'Last'])
  // The number's look is given with 30 pt and is taken over as 24, while the heading's 14 stays as
  // it is.
  assert.match(String(await read('.said')), /Above the chapter: Both, Chapter number: 24 pt, Lora, bold, Chapter heading: 14 pt, Lora, bold/)
  const plan = await answered()
  // The rule holds what was chosen in the box, so `b` is false although the headings found are
  // bold.
  assert.deepEqual([plan.rule, (plan.settings as Record<string, unknown>).chapterHead], [{ size: 14, b: false, i: false, u: false }, 'both'])

  // Who presses at once gets what the new rule finds.
  await show({})
  await press('By look')
  await until('the box', () => page.run(() => document.querySelector('.lookbox')))
  await press('Font size: Any')
  // Both clicks happen in one call, so the answer, which takes 20 ms, cannot arrive between them.
  await page.run(() => {
    [...document.querySelectorAll<HTMLElement>('.fl-entry')].find(one => one.innerText.includes('20'))!.click()
    document.querySelector<HTMLElement>('.btn.primary')!.click()
  })
  const early = await until('an answer', () => page.run(() => told.find(([kind]) => kind === 'done')?.[1])) as Record<string, unknown>
  assert.deepEqual([early.split, (early.rule as { size: number }).size], [true, 20])

  await show({})
  await press('By look')
  await press('By style')
  await asked(1)
  // The question was asked before the switch to “By style”; its answer has time to arrive here and
  // must not bring the box back.
  await page.run(() => new Promise(done => setTimeout(done, 30)))
  assert.equal(await page.run(() => document.querySelector('.lookbox')), null)
})

test('several documents, a book\'s own settings and what is left behind', async () => {
  await show({ files: [file({ drops: { images: 1, tables: 0, notes: 0, comments: 2 }, lists: 3 }), EPUB] })
  assert.deepEqual(await read('.coming .row'), ['1 Schnee 1,200 words', '2 Schnee 1,200 words'])
  // Kinds with a count of zero are not mentioned, and one picture stands in the singular.
  assert.match(String(await read('.said')), /Title “Snow”, Language German, Paragraph opening Indent, Line spacing 1.5, .*1 picture, 2 comments, 3 lists’ bullets and numbers do not come along. Paragraphs, headings, bold/)
  await press('Take the settings from the EPUB')
  // With several documents there is no single title, and the section takes the name of the folder.
  // `settings` is null because the press before switched them off.
  assert.deepEqual(await answered(), { split: false, level: 1, rule: null, skip: [], title: '', where: 'end', section: 'Texte', settings: null })
  // A book brings its own chapters, also among several documents.
  await show({ files: [file(), file({ path: '/x/b.epub', outline: [{ at: 0, level: 1, title: 'A' }, { at: 3, level: 1, title: 'B' }] })] })
  // The first file stays whole in spite of its headings. The second is an EPUB by its path alone
  // and comes in as its two chapters.
  assert.deepEqual(await read('.coming .row'), ['1 Schnee 1,200 words', '2 A', '3 B'])
  // Only these say what is a list.
  await show({ files: [{ ...EPUB, drops: { images: 1, tables: 0, notes: 0, comments: 0 } }] })
  // This file gives no count of lists, so lists are named among what comes along.
  assert.match(String(await read('.said')), /1 picture does not come along. Paragraphs, headings, lists,/)
})

test('every look of it can be read in both languages and modes', async () => {
  for (const [lang, mode] of [['de', 'light'], ['en', 'dark']] as const) {
    for (const files of [[file({ drops: { images: 3, tables: 1, notes: 0, comments: 0 } })], [EPUB, EPUB]]) {
      await show({ files }, { lang, mode })
      assert.deepEqual(await inaccessible(page), [], `${lang} ${files.length}`)
    }
    // The box for the look is there only after the press, so it needs a check of its own, with the
    // button's name in each language.
    await show({}, { lang, mode })
    await press(lang === 'de' ? 'Nach Aussehen' : 'By look')
    await until('the box', () => page.run(() => document.querySelector('.lookbox')))
    assert.deepEqual(await inaccessible(page), [], `${lang} by look`)
  }
})

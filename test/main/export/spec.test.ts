/*
 * Pins down which leaves specOf grants when a plan asks for all five, for a book and for a binder
 * in the same volume. The helper asked boils an answer down to the leaves that are on, the
 * language and the chapter ids, so one comparison covers all three. The steps build on one
 * another: the trees are written first, and the later answers depend on the settings changed in
 * between.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { failed } from '../../../src/common/records'
import { specOf } from '../../../src/main/export/spec'
import { createBook, setBook, writeTree } from '../../../src/main/library'
import { codeOf, fine, openRoom, volume } from '../library/room'

test('the page that pours a book is asked for no leaf the volume cannot fill, in a language it speaks', async () => {
  const { root } = openRoom()
  const { project, book } = volume(root)
  const { dir: binder } = fine(createBook(project, 'Hefter', 'binder')) as { dir: string }
  const all = { titlePage: true, contents: true, figures: true, tables: true, bibliography: true }
  const asked = (dir: string, plan: object = all) => {
    const spec = specOf(dir, plan)
    if (failed(spec)) throw new Error(spec.error.code)
    return [Object.keys(all).filter(key => spec[key as keyof typeof all]).join(' '), spec.lang, spec.chapters.map(({ id }) => id).join(' ')]
  }
  assert.equal(codeOf(specOf(book, { ...all, chapters: [] })), 'empty')
  // The second chapter is unprinted, so a plan that names no chapters answers with "eins" alone.
  for (const dir of [book, binder]) fine(writeTree(dir, [{ type: 'chapter', id: 'eins', title: 'Eins' }, { type: 'chapter', id: 'weg', title: 'Entwurf', unprinted: true }]))
  assert.deepEqual(asked(book), ['titlePage contents bibliography', 'de', 'eins'])
  assert.deepEqual(asked(binder), ['contents bibliography', 'de', 'eins'])
  fine(await setBook(book, { languages: ['en-US'], typeset: { outlineFigures: true } }))
  assert.deepEqual(asked(book), ['titlePage contents figures tables bibliography', 'en', 'eins'])
  // This plan replaces the default one whole: it asks for no leaf, hence the empty string, and
  // naming "weg" brings it in although it is unprinted.
  assert.deepEqual(asked(book, { chapters: ['weg'] }), ['', 'en', 'weg'])
})

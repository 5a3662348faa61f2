/*
 * Checks how the dialog's values are made from a question and turned back into what is sent.
 * `valuesOf` fills them from the edited volume, the last one of its kind or the defaults;
 * `fieldsOf` makes the fields to write, and `tunedOf` the add-on rows that changed. These are
 * plain functions, so no page is needed.
 */
import { deepEqual } from 'node:assert/strict'
import { test } from 'node:test'
import type { AddonRow } from '../../../../src/common/addons'
import type { VolumeRecord } from '../../../../src/common/records'
import type { BookAsked } from '../../../../src/common/dialogs'
import { fieldsOf, tunedOf, valuesOf, type Values } from '../../../../src/window/dialog/book/values'

const asked = (question: Partial<BookAsked>) => valuesOf({ dir: '/p', ...question })
const picked = (values: Values, ...keys: (keyof Values)[]) => keys.map(key => values[key])

test('a new volume starts from the last one of its kind, and from the defaults where there is none', () => {
  const form = ['pageFormat', 'paragraphs', 'chapterHead', 'countStyle', 'pageNumbers', 'languages', 'typeset'] as const
  deepEqual(picked(asked({ make: 'book' }), ...form), ['large', 'indent', 'title', 'plain', 'center', ['de-DE'], {}])
  deepEqual(picked(asked({ make: 'binder' }), ...form), ['a4', 'space', 'title', 'plain', 'none', ['de-DE'], {}])

  const last = {
    title: 'One', subtitle: 'First', pageFormat: 'a5', paragraphs: 'indent', pageNumbers: 'right', languages: ['en-US'], cover: 'x', texture: 'y',
    typing: { quotes: false }, checks: { grammar: false }, typeset: { runhead: 'chapter', lineHeight: 9, gone: 1, dropCap: true },
  } as unknown as VolumeRecord
  // Of the typeset only `runhead` survives: `gone` is unknown, a `lineHeight` of 9 is refused and
  // `dropCap` belongs to books.
  const next = asked({ make: 'binder', last })
  // What the canon no longer knows, refuses, or has for books alone stays behind.
  deepEqual(picked(next, ...form), ['a5', 'indent', 'title', 'plain', 'right', ['en-US'], { runhead: 'chapter' }])
  // Form carries over, but what belongs to the one volume does not: its title, pictures and
  // exceptions start empty.
  deepEqual(picked(next, 'title', 'subtitle', 'cover', 'texture', 'typing', 'checks', 'template'), ['', '', null, null, {}, {}, 'standard'])
})

test('an edited volume brings its own, without what a write would refuse', () => {
  const book = { kind: 'book', title: 'One', typing: { quotes: false, gone: true, dash: 'x' }, checks: { spelling: false }, pageFormat: 'custom', pageSize: [150.04, 220] } as unknown as VolumeRecord
  // The volume's own kind wins over `make`. The size 150.04 is rounded to 150, and `dash` is
  // dropped because `x` is no boolean.
  const values = asked({ book, make: 'binder' })
  deepEqual(picked(values, 'kind', 'title', 'typing', 'checks', 'pageSize'), ['book', 'One', { quotes: false }, { spelling: false }, [150, 220]])
})

test('only what a kind has is written, and an own size only under its format', () => {
  const binder = { ...asked({ make: 'binder' }), title: ' Notes ' }
  // The comparison is strict, so a binder must not even carry keys such as `subtitle` or
  // `chapterHead`. Empty groups are written as null.
  deepEqual(fieldsOf(binder), { title: 'Notes', languages: ['de-DE'], pageFormat: 'a4', paragraphs: 'space', pageNumbers: 'none', typeset: null, typing: null, checks: null })
  const book: Values = { ...asked({ make: 'book' }), subtitle: ' ', pageFormat: 'custom', pageSize: [150, 220], chapterHead: 'both', typeset: { bookSize: 11 } }
  const sent = (values: Values) => { const { subtitle, pageSize, chapterHead, countStyle, typeset } = fieldsOf(values); return [subtitle, pageSize, chapterHead, countStyle, typeset] }
  // A blank subtitle and a `countStyle` still on its default both become null.
  deepEqual(sent(book), [null, [150, 220], 'both', null, { bookSize: 11 }])
  deepEqual(sent({ ...book, pageFormat: 'trade' })[1], null)
})

test('an add-on hears of the rows that changed, and only of those', () => {
  const categories = [{ id: 'page' }, { id: 'a.b/book', owner: 'a.b', rows: [{ id: 'on', default: false }, { id: 'size', default: 3 }] as AddonRow[] }]
  // The stored size 5 goes before the default 3, while `on` has nothing stored and takes its
  // default. The category without an owner adds nothing.
  const { addons } = asked({ make: 'book', categories, addonValues: { 'a.b': { size: 5 } } })
  deepEqual(addons, { 'a.b': { on: false, size: 5 } })
  deepEqual(tunedOf({ 'a.b': { on: true, size: 5 } }, addons), { 'a.b': { on: true } })
  // The clone is another object with equal values, so the comparison goes by value, and an add-on
  // without changes is left out altogether.
  deepEqual(tunedOf(structuredClone(addons), addons), {})
})

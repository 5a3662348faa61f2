/*
 * Checks what a volume settles for itself: its sheet, its languages, its template and which checks
 * run. Stored values may be missing, damaged or unknown, and most cases show what takes their
 * place. The tests share no state, and each hands over small plain objects.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import {
  checkKey, checkNow, checkRows, checksOf, exception, firstLanguages, formatOf, langsOf, ownSize, pageMm, TEMPLATE_FIELDS, templateOf, TEMPLATES_IN,
} from '../../src/common/volume'
import { typesetOk } from '../../src/common/typeset'

test('the size a volume sets for itself', () => {
  // Sides are rounded to tenths before the limits apply: 420.04 becomes 420 and fits, 99.94
  // becomes 99.9 and is too small. One bad side refuses the pair.
  for (const [value, size] of [
    [[99.94, 150], null], [[420.04, 150], [420, 150]], [['152.4', '228.6'], [152.4, 228.6]], [[150], null], [['wide', 150], null], [[150, Infinity], null], [null, null],
  ]) deepEqual(ownSize(value), size, JSON.stringify(value))
})

test('there is always a sheet, and the format is the one it is drawn in', () => {
  const cases: [object | undefined, number[], string][] = [
    [undefined, [170, 240], 'large'],
    [{ pageFormat: 'custom' }, [170, 240], 'large'],
    [{ pageFormat: 'custom', pageSize: [90, 122] }, [170, 240], 'large'],
    [{ pageFormat: 'custom', pageSize: [150, 210] }, [150, 210], 'custom'],
    [{ pageFormat: 'toString' }, [170, 240], 'large'],
    [{ kind: 'binder', pageFormat: 'paperback' }, [118, 187], 'a4'],
    [{ kind: 'binder', pageFormat: 'a5' }, [148, 210], 'a5'],
  ]
  for (const [volume, size, format] of cases) deepEqual([pageMm(volume), formatOf(volume)], [size, format], JSON.stringify(volume))
})

test('languages: the canon decides, and there is always one', () => {
  for (const [languages, langs] of [
    [['en-US', 'de-DE'], ['de-DE', 'en-US']], [[], ['de-DE']], [['fr-FR'], ['de-DE']], ['en-US', ['de-DE']],
  ]) deepEqual(langsOf({ languages }), langs)
  // Here the order of preference stands, unlike above. Regional forms fold into one language, so
  // de-DE and de-AT count once, and en-US is added where it is missing.
  for (const [preferred, langs] of [
    ['de-CH', ['de-DE', 'en-US']], [['de-DE', 'de-AT'], ['de-DE', 'en-US']], [['en-US', 'de-DE'], ['en-US', 'de-DE']], [['it-IT'], ['en-US']], [[], ['en-US']],
  ]) deepEqual(firstLanguages(preferred), langs)
})

test('templates', () => {
  deepEqual([TEMPLATES_IN, TEMPLATE_FIELDS], [['standard', 'paper'], ['pageFormat', 'paragraphs', 'pageNumbers']])
  // The standard template is listed but has no content of its own, so it answers null like an
  // unknown name.
  deepEqual([templateOf('standard'), templateOf('Paper'), templateOf('toString')], [null, null, null])
  equal(typesetOk(templateOf('paper')!.typeset, 'binder'), true)
})

test('a check follows the lowest storey that says something', () => {
  const added = 'calvenor.words/echo'
  const on = (key: string) => ({ checks: { [key]: true } })
  const off = (key: string) => ({ checks: { [key]: false } })
  equal(checkNow('grammar', off('grammar'), on('grammar')), false)
  // The last object holds the defaults: its false loses to the true of the storey above, and
  // decides only when no storey speaks, as in the next line.
  equal(checkNow('grammar', {}, on('grammar'), { grammar: false }), true)
  equal(checkNow('grammar', null, null, { grammar: false }), false)
  equal(checkNow('grammar'), true)
  // A plain entry under its name doesn't switch an added check on.
  equal(checkNow(added, {}, {}, Object.assign(off(added), { [added]: true })), false)
  deepEqual(checkRows({ grammar: false }, true, ['spelling', 'grammar', added]), ['spelling', added])
  deepEqual(checkRows({}, false), ['spelling'])
})

test('only known switches are stored', () => {
  deepEqual(Object.entries(checksOf({ checks: { 'a1.b2/c3': true, grammar: 'on', odd: true, spelling: false } })!), [['spelling', false], ['a1.b2/c3', true]])
  equal(checksOf({ checks: {} }), null)
  // The last key differs from a valid one only by its line break, which a pattern ending in a bare
  // multiline end would let through.
  for (const [key, fine] of [['spelling', true], ['a1.b2/c', false], ['a1/c3', false], ['A1.b2/c3', false], ['a1.b2/c3\n', false]] as const) equal(checkKey(key), fine, key)
  // Only a deviation is kept: a value equal to the one that holds above removes the entry.
  deepEqual(exception({ quotes: false, dash: true }, 'quotes', true, true), { dash: true })
  deepEqual(exception(null, 'quotes', false, true), { quotes: false })
})

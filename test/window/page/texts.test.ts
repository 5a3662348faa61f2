/*
 * Checks the wording helpers without a page: texts with places to fill, relative times, numbers,
 * add-on marks and where a tooltip goes. Texts and language are state shared inside the texts
 * module, so the English catalogue is put back before each test. A test that needs other wording
 * sets its own.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, mock, test } from 'node:test'
import { placeTip } from '../../../src/common/tips'
import { HOME } from '../../../src/main/place'
import { addonMarks } from '../../../src/window/page/addonmarks'
import { contextSaid, lang, loadTexts, number, relativeTime, setTexts, t } from '../../../src/window/page/texts'

const catalogue = (lang: string) => JSON.parse(readFileSync(join(HOME, `texts/${lang}.json`), 'utf8'))
beforeEach(() => setTexts(catalogue('en'), 'en'))

test('a text in the wording of the volume, with its places filled as they are given', () => {
  setTexts({ 'a.b': 'Chapter {name}', 'a.b.binder': 'Document {name}', 'a.c': '{one} of {two}', 'unit.none': '' }, 'en')
  // The value is inserted literally: the dollar patterns of String.replace have no effect, and a
  // place named inside a value is not filled in turn.
  assert.equal(t('a.b', { name: '$& $$ {x}' }), 'Chapter $& $$ {x}')
  assert.equal(t('a.b', { name: 'x' }, 'binder'), 'Document x')
  // There is no a.c.binder, so the plain a.c serves. The unused three is ignored, and a place
  // without a value stays visible.
  assert.equal(t('a.c', { one: 1, three: 3 }, 'binder'), '1 of {two}')
  const errors = mock.method(console, 'error', () => {})
  // An empty text counts as present and raises no error.
  assert.equal(t('unit.none'), '')
  // The last argument makes a missing text a quiet null. Without it, the key itself is returned
  // and an error is logged, as checked below.
  assert.equal(t('a.gone', null, null, true), null)
  assert.equal(errors.mock.callCount(), 0)
  assert.equal(t('a.gone'), 'a.gone')
  assert.deepEqual(errors.mock.calls[0].arguments, ['No text for "a.gone"'])
  errors.mock.restore()
})

test('times in words, and numbers as the language writes them', () => {
  const now = Date.UTC(2024, 5, 15)
  // Amounts are cut, not rounded: 150 seconds are 2.5 minutes and read as 2, and 6.5 days read as
  // 6. A negative age lies in the future.
  for (const [seconds, says] of [
    [59, 'this minute'], [60, '1 minute ago'], [90, '1 minute ago'], [150, '2 minutes ago'], [86400, 'yesterday'], [6.5 * 86400, '6 days ago'],
    [7 * 86400, 'last week'], [30 * 86400, 'last month'], [364 * 86400, '12 months ago'], [365 * 86400, 'last year'], [-86400, 'tomorrow'],
  ] as const) assert.equal(relativeTime(now - seconds * 1000, now), says)
  const tenths = { minimumFractionDigits: 1 }
  assert.deepEqual([number(1234.5), number(2, tenths)], ['1,234.5', '2.0'])
  setTexts(catalogue('de'), 'de')
  assert.deepEqual([number(1234.5), number(2, tenths)], ['1.234,5', '2,0'])
  // The active language is taken first. For a text that lacks it, English stands in, even when
  // another language is listed earlier.
  assert.equal(contextSaid({ en: 'map', de: 'Karte' }), 'Karte')
  assert.equal(contextSaid({ fr: 'carte', en: 'map' }), 'map')
})

test('what an add-on gets, in one order and with its reason', () => {
  const marks = (needs: unknown, panel: boolean) => addonMarks(needs, panel).map(({ mark }) => mark)
  // The order is the function's own and not the one given, and a need it does not know is left
  // out.
  assert.deepEqual(marks([{ need: 'net', why: 'w' }, { need: 'writing:read' }, { need: 'unheard' }], true), ['panel', 'writing:read', 'net'])
  assert.deepEqual(marks('nothing', true), ['panel', 'none'])
  // This letter takes two UTF-16 units, so the limit of 200 counts whole characters and cannot cut
  // one in half.
  assert.equal(addonMarks([{ need: 'net', why: '𝔸'.repeat(250) }], false)[0].why, '𝔸'.repeat(200))
  const reads = (needs: string[]) => addonMarks(needs.map(need => ({ need })), false)[0].tip
  assert.equal(reads(['writing:read']), 'Reads your manuscript but changes nothing in it.')
  // Once writing is asked for as well, the reading mark must drop its promise that nothing
  // changes.
  assert.equal(reads(['writing:read', 'writing:write']), 'Reads your manuscript.')
})

test('a tooltip stands under its element, inside the window', () => {
  const at = (left: number, top: number, width: number, height: number) => ({ left, top, width, bottom: top + height })
  const view = { width: 800, height: 600 }
  // Centred: 100 + 20 - 30 is 90, and the top is the element's lower edge at 50 plus a gap of 8.
  assert.deepEqual(placeTip(at(100, 30, 40, 20), { width: 60, height: 24 }, view), { left: 90, top: 58 })
  // Centring would give 738, but 800 - 100 - 8 allows 692 at most.
  assert.deepEqual(placeTip(at(780, 30, 16, 20), { width: 100, height: 24 }, view), { left: 692, top: 58 })
  assert.deepEqual(placeTip(at(100, 30, 40, 20), { width: 900, height: 24 }, view), { left: 8, top: 58 })
  // Below it would end at 598 + 24 = 622, past the window's 600, so it goes above: 570 - 8 - 24 is
  // 538.
  assert.deepEqual(placeTip(at(100, 570, 40, 20), { width: 60, height: 24 }, view), { left: 90, top: 538 })
})

test('of two languages asked for at once the later one holds, whichever comes first', async () => {
  let arrive = (_texts: Record<string, string>): void => {}
  const german = loadTexts('de', () => new Promise(done => { arrive = done }))
  await loadTexts('en', async () => ({ a: 'Hello' }))
  // German was asked for first and arrives last, so its texts must be discarded.
  arrive({ a: 'Hallo' })
  await german
  assert.deepEqual([t('a'), lang], ['Hello', 'en'])
})

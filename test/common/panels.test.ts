/*
 * Builds panel tables with and without an add-on and runs stored rails through them. An unusable
 * rail falls back to the default, while places of absent add-ons are hidden when shown and kept
 * when stored.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import { panelsFrom, panelText, railKeep, railMend, railNow, railOk, railShown } from '../../src/common/panels'

const own = panelsFrom()
const value = { icon: 'star', label: 'Wörter', about: 'Zählt.' }
const both = panelsFrom([{ id: 'finds', owner: 'program', value: { ...value, label: 'panel.finds' } }, { id: 'b2.words/panel', owner: 'b2.words', value }])

test('panels stand under their own id or their add-on', () => {
  deepEqual([...both.keys()], ['finds', 'b2.words'])
  // The key is the owner, not the full id 'b2.words/panel'.
  deepEqual(both.get('b2.words'), { ...value, from: 'b2.words', preview: null })
  deepEqual(['finds', 'b2.words'].map(id => panelText(both.get(id)!, 'label', key => `<${key}>`)), ['<panel.finds>', 'Wörter'])
})

test('the rail keeps its shape, and add-ons that are off their place', () => {
  for (const stored of [null, 7, ['finds', 'finds'], ['Finds']]) deepEqual(railNow(stored, both), ['finds'])
  // An empty rail is a valid choice and does not bring the default back.
  deepEqual(railNow([], both), [])
  deepEqual(railMend(['finds', 'x', 7, 'finds']), ['finds'])
  equal(railMend('finds'), 'finds')
  deepEqual([railOk(['a1.gone']), railShown(['a1.gone', 'finds'], own)], [true, ['finds']])
  // 'a1.gone' is not in the table, so the new order cannot mention it; it is put back at the
  // front, where it stood.
  deepEqual(railKeep(['b2.words', 'finds'], ['a1.gone', 'finds', 'b2.words'], both), ['a1.gone', 'b2.words', 'finds'])
  deepEqual(railKeep(['finds'], ['finds', 'b2.words', 'c1.gone'], panelsFrom()), ['finds', 'b2.words', 'c1.gone'])
})

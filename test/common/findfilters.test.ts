/*
 * Tests a table of search filters, built in and from add-ons: which are switched on, how they are
 * grouped, and what the chosen set means for the search.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import { filterGroups, FILTERS, filterScope, filtersFresh, filtersOn, filterSource, filtersSet, filterTakes } from '../../src/common/findfilters'

const added = (from: string) => ({ label: 'Words', group: 'docs', on: false, from })
const table = { ...FILTERS, 'b.two/x': added('b.two'), 'a.one/y': added('a.one'), 'b.two/z': added('b.two') }

test('what a list of filters switches on', () => {
  // Duplicates, non-strings and names that are merely inherited, such as toString, are dropped.
  deepEqual([...filtersOn(['text', 'b.two/x', 'text', 7, 'toString'], table)], ['text', 'b.two/x'])
  deepEqual([...filtersOn('text', table)], ['text', 'notes', 'footnotes', 'printed', 'unprinted'])
  const on = filtersFresh(table)
  equal(filtersSet(on, table), 0)
  on.delete('printed')
  on.add('a.one/y').add('gone')
  // Counts differences from the defaults: printed is off and a.one/y is on. The unknown gone does
  // not count.
  equal(filtersSet(on, table), 2)
})

test('filters stand in groups, add-ons in the order they came', () => {
  deepEqual(filterGroups(), [{ group: 'where', ids: ['text', 'notes', 'footnotes'] }, { group: 'docs', ids: ['printed', 'unprinted'] }])
  // Add-on filters get a group for each owner, whatever group they name, and b.two/z joins its
  // owner's earlier group.
  deepEqual(filterGroups(table).slice(2), [{ group: 'addon', owner: 'b.two', ids: ['b.two/x', 'b.two/z'] }, { group: 'addon', owner: 'a.one', ids: ['a.one/y'] }])
})

test('what is searched', () => {
  deepEqual([filterSource(new Set(['b.two/x', 'printed'])), filterSource(new Set(['notes']))], [false, true])
  deepEqual(filterScope(new Set(['notes'])), { text: false, notes: true, footnotes: false })
  const printed = new Set(['printed'])
  // A document without the unprinted flag counts as printed.
  deepEqual([filterTakes(printed), filterTakes(printed, {}), filterTakes(printed, { unprinted: true })], [true, true, false])
})

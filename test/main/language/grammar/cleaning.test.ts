/*
 * Applies cleaning rules to the readings of short sentences and compares what is left. The rules
 * run in order over one laid-out sentence, so a rule works on the result of those before it.
 * Readings are compared as “lemma TAG”, and the immune mark is looked at on the tokens themselves.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { disambiguator } from '../../../../src/main/language/grammar'
import type { CleaningRule, Unification } from '../../../../src/main/language/types'
import { cleaned, lay } from './engine'

const ONE = { tokens: [{ text: 'der' }] }
const PAIR = { tokens: [{ text: 'der' }, { text: 'Frau' }] }

test('each action changes the readings it is about', () => {
  // A word that loses its last reading keeps one with neither lemma nor tag, shown as “null null”.
  // Under remove, tag is an expression, while pos in wd is compared as it stands and the lemma
  // there is ignored. The last word also carries SENT_END, which a filter can strike out too.
  const cases: [rule: Partial<CleaningRule>, der: string[], frau?: string[]][] = [
    [{ act: 'remove', tag: 'ART:NOM.*' }, ['der ART:DAT:FEM']],
    [{ act: 'remove', wd: [{ lemma: 'x', pos: 'ART:DAT:FEM' }] }, ['der ART:NOM:MAS']],
    [{ act: 'remove', wd: [{ pos: 'ART.*' }] }, ['der ART:NOM:MAS', 'der ART:DAT:FEM']],
    [{ act: 'remove', tag: 'ART.*' }, ['null null']],
    [{ act: 'filter', tag: '.*DAT.*' }, ['der ART:DAT:FEM']],
    [{ act: 'filter', tag: 'VER' }, ['null null']],
    [{ act: 'add', wd: [{ pos: 'PRO' }] }, ['der ART:NOM:MAS', 'der ART:DAT:FEM', 'der PRO']],
    [{ act: 'replace', tag: 'PRP$' }, ['der PRP$']],
    [{ act: 'replace', wd: [{ lemma: 'die', pos: 'PRO' }] }, ['die PRO']],
    [{ act: 'add', pattern: PAIR, wd: [{ pos: 'A' }, { pos: 'B' }] }, ['der ART:NOM:MAS', 'der ART:DAT:FEM', 'der A'], ['Frau SUB:NOM:FEM', 'Frau SUB:DAT:FEM', 'Frau SENT_END', 'Frau B']],
    [{ act: 'filterall', pattern: { tokens: [{ text: 'der' }, { pos: 'SUB:DAT:FEM' }], from: 1 } }, ['der ART:NOM:MAS', 'der ART:DAT:FEM'], ['Frau SUB:DAT:FEM']],
    [{ act: 'filterall', pattern: { tokens: [{ posRe: 'X|ART:DAT.*' }] } }, ['der ART:DAT:FEM']],
    [{ act: 'ignore_spelling', tag: 'x' }, ['der ART:NOM:MAS', 'der ART:DAT:FEM']],
    [{ act: 'filter', tag: 'VER', off: true }, ['der ART:NOM:MAS', 'der ART:DAT:FEM']],
    [{ act: 'filter', tag: '(' }, ['der ART:NOM:MAS', 'der ART:DAT:FEM']],
  ]
  for (const [rule, der, frau] of cases) {
    // The defaults come first, so a case can override the pattern or the action.
    const [first, second] = cleaned('der Frau', [{ pattern: ONE, act: 'remove', ...rule }])
    assert.deepEqual(first, der, JSON.stringify(rule))
    if (frau) assert.deepEqual(second, frau, JSON.stringify(rule))
  }
})

test('a later rule sees what an earlier one left, and an immunised word is marked so', () => {
  const rules: CleaningRule[] = [
    { pattern: { tokens: [{ text: 'Krux' }] }, act: 'replace', tag: 'SUB' },
    { pattern: { tokens: [{ text: 'der' }, { pos: 'SUB' }], to: 1 }, act: 'filter', tag: '.*NOM.*' },
  ]
  // Krux has no readings of its own, so the second rule can match only after the first has given
  // it SUB.
  assert.deepEqual(cleaned('der Krux ja', rules).slice(0, 2), [['der ART:NOM:MAS'], ['Krux SUB']])
  const all = disambiguator({ rules: [{ pattern: ONE, act: 'immunize' }] }).apply(lay('ja der'))
  // The first entry is the sentence start, which comes before the words.
  assert.deepEqual(all.map(({ immune }) => immune), [undefined, undefined, true])
})

test('words that belong together keep the readings they agree in', () => {
  const table: Unification = {
    case: [{ type: 'nom', tags: ['.*:NOM:.*'] }, { type: 'dat', tags: ['.*:DAT:.*'] }, { type: 'broken', tags: ['('] }],
    gender: [{ type: 'f', tags: ['.*:FEM'] }, { type: 'm', tags: ['.*:MAS'] }],
  }
  const rule = (...unify: string[]): CleaningRule[] => [{ act: 'unify', pattern: { tokens: [{ text: 'der', uni: true }, { text: 'alte', min: 0 }, { posRe: 'SUB.*', uni: true }], unify } }]
  // “der” loses NOM:MAS because Frau has no masculine reading. Frau keeps NOM:FEM, though no
  // single reading of “der” shares both its gender and its case. The type with the broken
  // expression does no harm.
  assert.deepEqual(cleaned('der Frau ja', rule('gender', 'case'), table).slice(0, 2), [['der ART:DAT:FEM'], ['Frau SUB:NOM:FEM', 'Frau SUB:DAT:FEM']])
  assert.deepEqual(cleaned('der Mann ja', rule('gender', 'case'), table)[0], ['der ART:NOM:MAS'])
  // Haus is neuter, which the table has no type for, so nothing agrees and “der” keeps both
  // readings. A feature missing from the table, as below, also changes nothing.
  assert.equal(cleaned('der Haus ja', rule('gender'), table)[0].length, 2)
  assert.equal(cleaned('der Mann ja', rule('gender', 'number'), table)[0].length, 2)
})

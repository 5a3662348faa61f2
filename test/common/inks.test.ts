/*
 * Pins the colour arithmetic and the list of own colours. Colours go from hex to hue, saturation
 * and value and back without loss, typed text is normalised or refused with null, and new colours
 * enter a list of at most seven from the front.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Doc } from '../../src/common/editor'
import { hexToHsv, hsvToHex, INK_SET, learnOwn, MARK_SET, ownWith, readHex } from '../../src/common/inks'

test('a colour comes back from hue, saturation and value as it went in', () => {
  for (const colour of [...INK_SET, ...MARK_SET, '#000000', '#FFFFFF', '#FF0001', '#00FF00', '#0102FF', '#7F7F7F']) {
    assert.equal(hsvToHex(hexToHsv(colour)), colour)
  }
  // Red is the maximum and blue exceeds green, so the hue counts back from 6: 60 * (6 - 128 /
  // 255), about 329.9 degrees.
  assert.deepEqual(hexToHsv('#FF0080'), { h: 60 * (6 - 128 / 255), s: 1, v: 1 })
  assert.equal(hsvToHex({ h: 360, s: 1, v: 1 }), '#FF0000')
})

test('a typed colour is read in its usual shapes only', () => {
  const typed = { abc: '#AABBCC', '#1a2b3c': '#1A2B3C', ' 1A2B3C ': '#1A2B3C', abcde: null, xyz: null, '#ABCDEG': null, '': null }
  for (const [text, colour] of Object.entries(typed)) assert.equal(readHex(text), colour, text)
})

test('a mixed colour stands in front of the own ones, a changed one in its place, none twice', () => {
  const own = ['#1', '#2', '#3', '#4', '#5', '#6', '#7']
  assert.deepEqual(ownWith(own, '#8'), ['#8', '#1', '#2', '#3', '#4', '#5', '#6'])
  assert.deepEqual(ownWith(own, '#3'), ['#3', '#1', '#2', '#4', '#5', '#6', '#7'])
  // '#1' takes the place of '#5' and leaves its old one, so the list shrinks to six.
  assert.deepEqual(ownWith(own, '#1', '#5'), ['#2', '#3', '#4', '#1', '#6', '#7'])
  assert.deepEqual(ownWith(own, '#8', 'gone'), ['#8', '#1', '#2', '#3', '#4', '#5', '#6'])
})

test('the colours of a text that came in stand in front, the most used first, and no fixed one among them', () => {
  const doc = {
    blocks: [{ runs: [{ t: 'x'.repeat(12), c: '#C3B2A1' }, { t: 'x'.repeat(90), c: INK_SET[0] }, { t: 'x', m: '#123456' }] }],
    footnotes: [{ id: 'f', runs: [{ t: 'x'.repeat(30), c: '#A1B2C3' }] }], notes: [], textures: [],
  } as unknown as Doc
  // 30 characters in the footnote outrank 12 in the block; '#6' and '#7' fall off the end.
  assert.deepEqual(learnOwn([doc], 'c', ['#1', '#2', '#3', '#4', '#5', '#6', '#7']), ['#A1B2C3', '#C3B2A1', '#1', '#2', '#3', '#4', '#5'])
  assert.deepEqual(learnOwn([doc], 'c', ['#C3B2A1']), ['#A1B2C3', '#C3B2A1'])
})

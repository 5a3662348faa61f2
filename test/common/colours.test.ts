/*
 * Runs the colour module against the shipped palettes and against fixed hex values. A palette
 * first has to pass the fault list, then both modes are derived from it and the resulting tokens
 * have to clear the contrast and mark checks. The other tests compare derived tokens, conversions
 * and fault messages with literals, so a change in rounding or wording shows up here.
 */
import { test } from 'node:test'
import { deepEqual, equal, throws } from 'node:assert/strict'
import { check, contrast, derive, faults, fromHsl, hexToRgb, KEYS, keepDistance, measureMarks, themeOf, toHsl } from '../../src/common/colours'
import palettes from '../../src/assets/palettes.json'

const [papier] = palettes

test('every shipped palette is sound and can be read', () => {
  deepEqual(palettes.map(palette => palette.id), ['papier', 'pink-lady', 'amethyst'])
  for (const palette of palettes) {
    deepEqual(faults(palette), [])
    for (const mode of ['light', 'dark'] as const) {
      const tokens = derive(palette, mode)
      // Only rows that fall short of their own minimum survive the filter, so two empty lists mean
      // that nothing is too faint.
      deepEqual([check(tokens), measureMarks(tokens).filter(row => row.ratio < row.min)], [[], []], `${palette.id} ${mode}`)
    }
  }
})

test('what is reckoned from a palette', () => {
  const light = derive(papier, 'light')
  deepEqual(Object.entries(light).slice(7), [
    ['ink-page', '#131210'], ['accent-soft', 'rgba(51, 87, 140, 0.13)'], ['raise', 'rgba(43, 40, 35, 0.05)'], ['accent-hover', '#4F6E9B'],
    ['danger', '#B03428'], ['danger-soft', 'rgba(176, 52, 40, 0.11)'], ['mark-ink', '#1F1F1F'], ['veil', 'rgba(0, 0, 0, 0.32)'],
  ])
  const dark = derive(papier, 'dark')
  deepEqual([dark['ink-page'], dark['accent-hover'], dark.raise], ['#E9E3D7', '#7795C1', 'rgba(233, 227, 215, 0.055)'])
  // An unknown id falls back to the first palette, while an empty list has nothing to fall back to
  // and gives null.
  deepEqual(['gone', 'amethyst'].map(id => themeOf(palettes, id)?.id), ['papier', 'amethyst'])
  equal(themeOf([], 'papier'), null)
})

test('colour arithmetic', () => {
  deepEqual([contrast('#000000', '#FFFFFF'), contrast('#33578C', '#33578C')], [21, 1])
  for (const hex of ['#33578C', '#B03428', '#A0B1C2', '#808080', '#FF00FF', '#FFFF01']) equal(fromHsl(toHsl(hex)), hex)
  deepEqual(hexToRgb('#a0B1c2'), [160, 177, 194])
  for (const bad of ['#fff', 'white', '#FFFFFF ', '#FFFFFF\n', '#FFFFFFFF']) throws(() => hexToRgb(bad), new TypeError(`Not a colour: ${JSON.stringify(bad)}`))
  for (const [hex, shown] of [['#33578C', '#8BA9D5'], ['#B03428', '#E07F75'], ['#000000', '#FFFFFF'], ['#FFFFFF', '#222222']]) {
    equal(keepDistance(hex, papier.light.page, papier.dark.page), shown, hex)
  }
})

test('a broken palette says what is wrong', () => {
  deepEqual(faults({ light: papier.light }), ['dark is missing'])
  deepEqual(faults({ ...papier, light: { ...papier.light, page: '#fff' } }), ['light.page is not a colour: "#fff"'])
  deepEqual(faults(null), ['is not a theme'])
  // An empty mode reports one fault for each key, and the sound dark half adds none.
  equal(faults({ light: {}, dark: papier.dark }).length, KEYS.length)
})

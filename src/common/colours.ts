import type { Palette } from './records'
import { isRow } from './row'

// A theme is seven colours a mode; everything else a window paints is reckoned from them. A theme that misses a
// contrast threshold is broken, the program's own included.

export type Mode = 'light' | 'dark'
/** `ink` and `dim` write on `base` (the frame), `desk` and `page`; `line` parts them, `accent` marks what is chosen. */
export const KEYS = ['base', 'desk', 'page', 'ink', 'dim', 'line', 'accent'] as const
export type ColourKey = (typeof KEYS)[number]
/** The seven colours of a mode and what is reckoned from them, each a style property of the page. */
export type Tokens = Record<ColourKey | 'ink-page' | 'accent-soft' | 'raise' | 'accent-hover' | 'danger' | 'danger-soft' | 'mark-ink' | 'veil', string>

type Rgb = [red: number, green: number, blue: number]
type Hsl = [hue: number, saturation: number, lightness: number]

const HEX = /^#[0-9a-f]{6}$/i

/** The warning colour is the same in every palette. */
const DANGER = { light: '#B03428', dark: '#E8776A' } as const
/** The ink a highlighter brings along: a marked passage is a piece of light paper, in both modes. */
const MARK_INK = '#1F1F1F'
/** How far a highlighter's colour steps back towards the dark sheet. */
export const MARK_DIM = 0.3
/** How far the sheet's ink is deeper than the interface's. */
const DEPTH = 0.55
/** Shares of the ink that the style sheets draw in, here so that they are measured as they are seen. */
const HAIRLINE_PERCENT = 12
const NOTE_LIGHT_PERCENT = 70

/** The channels of a `#RRGGBB`. Throws on anything else: read leniently, a broken theme would pass every check. */
export function hexToRgb(hex: string): Rgb {
  if (typeof hex !== 'string' || !HEX.test(hex)) throw new TypeError(`Not a colour: ${JSON.stringify(hex)}`)
  return [1, 3, 5].map(at => parseInt(hex.slice(at, at + 2), 16)) as Rgb
}

export const rgbToHex = (rgb: readonly number[]): string =>
  `#${rgb.map(value => Math.round(value).toString(16).padStart(2, '0')).join('').toUpperCase()}`

/** `a` moved the fraction `t` of the way to `b`. */
export function mix(a: string, b: string, t: number): string {
  const end = hexToRgb(b)
  return rgbToHex(hexToRgb(a).map((value, channel) => value + (end[channel] - value) * t))
}

export const rgba = (hex: string, alpha: number): string => `rgba(${hexToRgb(hex).join(', ')}, ${alpha})`

/** Relative luminance as WCAG 2 reckons it. */
function luminance(hex: string): number {
  const [red, green, blue] = hexToRgb(hex).map(value => {
    const part = value / 255
    return part <= 0.03928 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

/** Contrast ratio as WCAG 2 reckons it, from 1 to 21. */
export function contrast(a: string, b: string): number {
  const [darker, lighter] = [luminance(a), luminance(b)].sort((one, other) => one - other)
  return (lighter + 0.05) / (darker + 0.05)
}

/** Hue in degrees, saturation and lightness from 0 to 1. */
export function toHsl(hex: string): Hsl {
  const [red, green, blue] = hexToRgb(hex).map(value => value / 255)
  const most = Math.max(red, green, blue)
  const least = Math.min(red, green, blue)
  const lightness = (most + least) / 2
  const span = most - least
  if (span === 0) return [0, 0, lightness]
  const saturation = span / (lightness > 0.5 ? 2 - most - least : most + least)
  const sixth = most === red ? (green - blue) / span + (green < blue ? 6 : 0)
    : most === green ? (blue - red) / span + 2
      : (red - green) / span + 4
  return [sixth * 60, saturation, lightness]
}

export function fromHsl([hue, saturation, lightness]: Hsl): string {
  const c = (1 - Math.abs(2 * lightness - 1)) * saturation
  const x = c * (1 - Math.abs((hue / 60) % 2 - 1))
  const rgb = hue < 60 ? [c, x, 0] : hue < 120 ? [x, c, 0] : hue < 180 ? [0, c, x] : hue < 240 ? [0, x, c] : hue < 300 ? [x, 0, c] : [c, 0, x]
  return rgbToHex(rgb.map(value => (value + lightness - c / 2) * 255))
}

/**
 * What the dark sheet shows for a colour chosen on the light one: the same hue, lifted until it stands out as much.
 * Mirroring the lightness would not do: at saturated dark tones it is furthest from what the eye sees.
 */
export function keepDistance(hex: string, pageLight: string, pageDark: string): string {
  const wanted = contrast(hex, pageLight)
  const [hue, saturation] = toHsl(hex)
  const at = (lightness: number) => fromHsl([hue, saturation, lightness])
  let low = 0
  let high = 1
  if (contrast(at(high), pageDark) < wanted) return at(high)
  // Far finer than eight bits a channel can show.
  for (let step = 0; step < 34; step++) {
    const middle = (low + high) / 2
    if (contrast(at(middle), pageDark) >= wanted) high = middle
    else low = middle
  }
  return at(high)
}

/** What is wrong with a palette; nothing for a sound one. */
export function faults(palette: unknown): string[] {
  if (!isRow(palette)) return ['is not a theme']
  return (['light', 'dark'] as const).flatMap(mode => {
    const colours = palette[mode]
    if (!isRow(colours)) return [`${mode} is missing`]
    return KEYS.filter(key => typeof colours[key] !== 'string' || !HEX.test(colours[key]))
      .map(key => `${mode}.${key} is not a colour: ${JSON.stringify(colours[key])}`)
  })
}

/** The palette a theme's id names, else the first of the list. */
export const themeOf = (palettes: readonly Palette[], id: unknown): Palette | null =>
  palettes.find(palette => palette.id === id) ?? palettes[0] ?? null

/** Everything a window paints in, for one mode of a sound palette. */
export function derive(palette: Pick<Palette, Mode>, mode: Mode): Tokens {
  const colours = palette[mode] as Record<ColourKey, string>
  const { page, ink, accent } = colours
  const dark = mode === 'dark'
  return {
    ...colours,
    'ink-page': dark ? ink : mix(ink, '#000000', DEPTH),
    'accent-soft': rgba(accent, dark ? 0.2 : 0.13),
    raise: rgba(ink, dark ? 0.055 : 0.05),
    // Towards the page: a palette may have its ink for an accent.
    'accent-hover': mix(accent, page, 0.14),
    danger: DANGER[mode],
    'danger-soft': rgba(DANGER[mode], dark ? 0.18 : 0.11),
    'mark-ink': MARK_INK,
    veil: `rgba(0, 0, 0, ${dark ? 0.55 : 0.32})`,
  }
}

/** A colour in front of a ground, and the least contrast it may have there. */
export interface Measured { id: string; fg: string; bg: string; min: number; ratio: number }

const THRESHOLDS = [
  { id: 'text-on-page', fg: 'ink', bg: 'page', min: 12 },
  { id: 'page-ink-on-page', fg: 'ink-page', bg: 'page', min: 12 },
  { id: 'dim-on-page', fg: 'dim', bg: 'page', min: 4.5 },
  { id: 'text-on-accent', fg: 'page', bg: 'accent', min: 4.5 },
  { id: 'text-on-accent-hover', fg: 'page', bg: 'accent-hover', min: 4.5 },
] as const

/** The contrasts of a theme's text. */
export const measure = (tokens: Tokens): Measured[] => THRESHOLDS.map(row => ({ ...row, ratio: contrast(tokens[row.fg], tokens[row.bg]) }))

/** The contrasts of its text that a theme misses. */
export const check = (tokens: Tokens): Measured[] => measure(tokens).filter(row => row.ratio < row.min)

/** The contrasts of the interface's marks, each on the ground it stands on. */
export function measureMarks(tokens: Tokens): Measured[] {
  const { base, desk, page, ink, dim, accent } = tokens
  const alpha = (wash: string) => Number(/([\d.]+)\)$/.exec(wash)![1])
  const card = mix(desk, ink, alpha(tokens.raise))
  const hover = mix(base, ink, alpha(tokens.raise))
  const chosen = mix(base, accent, alpha(tokens['accent-soft']))
  const inked = (ground: string, percent: number) => contrast(mix(ground, ink, percent / 100), ground)
  return [
    { id: 'hairline-on-card', fg: `ink ${HAIRLINE_PERCENT}%`, bg: 'raise over desk', min: 1.2, ratio: inked(card, HAIRLINE_PERCENT) },
    { id: 'note-light-on-desk', fg: `ink ${NOTE_LIGHT_PERCENT}%`, bg: 'desk', min: 3, ratio: inked(desk, NOTE_LIGHT_PERCENT) },
    { id: 'note-light-on-page', fg: `ink ${NOTE_LIGHT_PERCENT}%`, bg: 'page', min: 3, ratio: inked(page, NOTE_LIGHT_PERCENT) },
    { id: 'mark-on-base', fg: 'dim', bg: 'base', min: 3, ratio: contrast(dim, base) },
    { id: 'mark-on-hover', fg: 'dim', bg: 'raise over base', min: 3, ratio: contrast(dim, hover) },
    { id: 'mark-on-chosen', fg: 'dim', bg: 'accent-soft over base', min: 3, ratio: contrast(dim, chosen) },
    { id: 'open-mark-on-chosen', fg: 'accent', bg: 'accent-soft over base', min: 3, ratio: contrast(accent, chosen) },
  ]
}

import type { Doc } from './editor'
import { hexToRgb, rgbToHex } from './colours'
import { OWN_MOST } from './settings'

// The colours of text and highlighter that the colour picker offers. They follow no theme: a colour is the author's content,
// and the chapter and the print keep it as it was picked.

export const INK_SET = ['#A8342A', '#B4600F', '#8A6B12', '#2F6B3F', '#146A6A', '#2A5AA8', '#5B3E9E', '#6B6B6B'] as const
/** Light ones, on which a dark ink reads. */
export const MARK_SET = ['#FFE9A3', '#C8ECAE', '#BFE0F5', '#F8CBDF', '#FFD4A8', '#E4D5F5', '#CFEDE9', '#DEDEDE'] as const

/** Ink and highlighter by their run marks: the fixed colours, and the setting that holds the author's own. */
export const PICKER = {
  c: { fixed: INK_SET, own: 'inkColours' },
  m: { fixed: MARK_SET, own: 'markColours' },
} as const
export type Ink = keyof typeof PICKER

/** The own colours with one more in front; in the place of `instead`, where that one is changed into it. */
export function ownWith(own: readonly string[], colour: string, instead: string | null = null): string[] {
  const at = instead === null ? -1 : own.indexOf(instead)
  const rest = (list: readonly string[]) => list.filter(one => one !== colour)
  return at < 0 ? [colour, ...rest(own)].slice(0, OWN_MOST) : [...rest(own.slice(0, at)), colour, ...rest(own.slice(at + 1))]
}

/** The own colours after documents came in: what their text wears, the most worn first, then those there were. */
export function learnOwn(docs: readonly Doc[], which: Ink, own: readonly string[]): string[] {
  const fixed: readonly string[] = PICKER[which].fixed
  const worn = new Map<string, number>()
  for (const { blocks, footnotes } of docs) {
    for (const run of [...blocks, ...footnotes].flatMap(({ runs }) => runs ?? [])) {
      const colour = run[which]
      if (colour && !fixed.includes(colour)) worn.set(colour, (worn.get(colour) ?? 0) + run.t.length)
    }
  }
  const learned = [...worn].sort(([, one], [, other]) => other - one).map(([colour]) => colour)
  return [...learned, ...own.filter(colour => !worn.has(colour))].slice(0, OWN_MOST)
}

/** Hue from 0 to 360, saturation and value from 0 to 1. */
export interface Hsv { h: number; s: number; v: number }

export function hexToHsv(hex: string): Hsv {
  const [r, g, b] = hexToRgb(hex).map(channel => channel / 255)
  const most = Math.max(r, g, b)
  const span = most - Math.min(r, g, b)
  const sector = !span ? 0 : most === r ? (g - b) / span + (g < b ? 6 : 0) : most === g ? (b - r) / span + 2 : (r - g) / span + 4
  return { h: 60 * sector, s: most && span / most, v: most }
}

export function hsvToHex({ h, s, v }: Hsv): string {
  const channel = (turn: number) => {
    const at = (turn + h / 60) % 6
    return 255 * (v - v * s * Math.max(0, Math.min(at, 4 - at, 1)))
  }
  return rgbToHex([channel(5), channel(3), channel(1)])
}

/** A typed colour: three or six digits, with or without the sign in front. Null for anything else. */
export function readHex(typed: string): string | null {
  const [, digits] = /^#?([0-9a-f]{3}|[0-9a-f]{6})$/i.exec(typed.trim()) ?? []
  if (!digits) return null
  return `#${digits.length === 3 ? digits.replace(/./g, '$&$&') : digits}`.toUpperCase()
}

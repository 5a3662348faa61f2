import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { themeOf, type Mode } from '../../common/colours'
import type { Palette } from '../../common/records'
import { isRow } from '../../common/row'
import { DEFAULTS, type WindowSize } from '../../common/settings'
import { HOME } from '../place'

/** What the first window stands on before its page paints, and the size it was left with. */
export interface FirstLook { ground: string; windowSize: WindowSize }

/** The ground of a theme; one that follows the system is only decided where it is drawn. */
export function groundOf(palettes: readonly Palette[], theme: string, mode: Mode | 'auto'): string {
  const base = (of: Mode) => themeOf(palettes, theme)?.[of].base ?? '#FFFFFF'
  return mode === 'auto' ? `light-dark(${base('light')}, ${base('dark')})` : base(mode)
}

const isSize = (value: unknown): value is WindowSize => isRow(value) && Number.isInteger(value.width) && Number.isInteger(value.height)

/**
 * Reads the look out of the settings' record and nothing else, since Chromium waits to be called for as long. Null where that does
 * not suffice: where the record is being written, has been away, or names what an add-on brings.
 */
export function firstLook(data: string): FirstLook | null {
  try {
    const file = join(data, 'settings.json')
    const stored = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : existsSync(join(data, 'library.json')) ? null : {}
    const { theme, mode, windowSize } = { ...DEFAULTS, ...stored }
    const palettes: Palette[] = JSON.parse(readFileSync(join(HOME, 'assets/palettes.json'), 'utf8'))
    if (!isRow(stored) || !palettes.some(({ id }) => id === theme) || !['auto', 'light', 'dark'].includes(mode) || !isSize(windowSize)) return null
    return { ground: groundOf(palettes, theme, mode), windowSize }
  } catch {
    return null
  }
}

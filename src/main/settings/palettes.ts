import { join } from 'node:path'
import type { Palette } from '../../common/records'
import { readJson } from '../files/json'
import { HOME } from '../place'

/** The program's own palettes, in the order of their list; the first one stands in for a theme that is gone. */
export function shippedPalettes(): Palette[] {
  const list = readJson(join(HOME, 'assets/palettes.json'), [])
  return Array.isArray(list) ? list : []
}

let added: () => Palette[] = () => []
/** Lays down who knows the themes that add-ons bring. */
export const addThemes = (themes: () => Palette[]): void => { added = themes }

/** Every theme there is to choose from now: the program's own, then those of the add-ons that run. */
export const palettesNow = (): Palette[] => [...shippedPalettes(), ...added()]

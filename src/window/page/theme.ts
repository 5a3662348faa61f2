import { check, derive, faults, keepDistance, MARK_DIM, mix, type Mode, type Tokens } from '../../common/colours'
import type { Palette } from '../../common/records'
import { api } from './api'
import { t } from './texts'

// A theme is a handful of style properties on the root of the page; every colour of the style sheets comes from them.

let now: { palette: Palette; mode: Mode } | null = null
let reported = ''

const darkSystem = matchMedia('(prefers-color-scheme: dark)')

/** The mode the setting `mode` means at this moment. */
export const modeNow = (setting: 'auto' | Mode): Mode => setting === 'auto' ? (darkSystem.matches ? 'dark' : 'light') : setting

/** Hears when the system goes dark or light, which matters only while the mode is 'auto'. */
export const onSystemMode = (fn: () => void): void => darkSystem.addEventListener('change', fn)

/** The palettes there are now, the program's first; one with any fault is named in the log and left out. */
export async function readPalettes(): Promise<Palette[]> {
  return (await api.palettes()).filter(palette => {
    const problems = faults(palette)
    if (problems.length) console.error(`Theme "${palette?.id ?? '?'}" is broken: ${problems.join(', ')}`)
    return !problems.length
  })
}

/** What a theme is called. The program's own may have a name in each language. */
export const themeName = ({ id, name }: Palette): string => t(`colour.theme.${id}`, null, null, true) ?? name

/** Paints the page in a palette, and tells the main process the ground its window stands on. */
export function applyTheme(palette: Palette, mode: Mode): Tokens {
  now = { palette, mode }
  const tokens = derive(palette, mode)
  const root = document.documentElement
  for (const [token, value] of Object.entries(tokens)) root.style.setProperty(`--${token}`, value)
  root.dataset.theme = palette.id
  root.dataset.mode = mode
  // Scroll bars and whatever else Chromium draws by itself follow this and nothing else.
  root.style.colorScheme = mode
  if (tokens.base !== reported) api.window.ground(reported = tokens.base)
  for (const { fg, bg, ratio, min } of check(tokens)) {
    console.error(`Theme "${palette.name}" (${mode}): ${fg} on ${bg} is at ${ratio.toFixed(2)} : 1, required is ${min} : 1.`)
  }
  return tokens
}

/** What the sheet shows for a text colour of the author's. The chapter and the print keep the colour as chosen. */
export const inkShown = (hex: string): string =>
  now?.mode === 'dark' ? keepDistance(hex, now.palette.light.page, now.palette.dark.page) : hex

/** What the sheet shows for a highlighter; a pastel patch would glare on a dark sheet. */
export const markShown = (hex: string): string =>
  now?.mode === 'dark' ? mix(hex, now.palette.dark.page, MARK_DIM) : hex

/** The paper the palette prints on, the light one in both modes. */
export const paperColour = (): string => now?.palette.light.page ?? '#FFFFFF'

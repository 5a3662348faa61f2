import { themeOf, type Mode } from '../../common/colours'
import * as settings from '../settings'
import { desktop } from './desktop'
import { groundOf } from './firstlook'

/** The same at a start, when only the page that is about to stand will know whether the system is dark. */
export function firstBackdrop(): string {
  const { theme, mode } = settings.all()
  return groundOf(settings.palettesNow(), theme, mode)
}

/** The colour a window stands on before its page paints, so that nothing flashes white. */
export function backdrop(dark = () => desktop().system.dark()): string {
  const { theme, mode } = settings.all()
  const shown: Mode = mode === 'auto' ? (dark() ? 'dark' : 'light') : mode
  return themeOf(settings.palettesNow(), theme)?.[shown].base ?? '#FFFFFF'
}

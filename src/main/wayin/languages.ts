import { baseOf, firstLanguages, LANGUAGE, type Language } from '../../common/volume'
import { behind } from '../doors/behind'
import * as settings from '../settings'
import { desktop } from '../windows/desktop'

/** What a language's package weighs, in millions of bytes, rounded up: no offer promises less than it fetches. */
const WEIGHT: Record<string, number> = { 'de-DE': 3.4, 'en-US': 10.3 }

export const weightOf = (...tags: string[]): number => Math.round(tags.reduce((sum, tag) => sum + (WEIGHT[tag] ?? 0), 0) * 10) / 10

/** The languages this machine asks for, the author's own first. Never empty. */
export function firstLangs(): Language[] {
  const named = process.env.CALVENOR_SYSTEM_LANG
  if (named) return firstLanguages(named.split(','))
  return firstLanguages(process.env.CALVENOR_SETUP === 'off' ? [LANGUAGE] : desktop().system.languages())
}

/** Those of the languages that have no package anywhere on this machine. */
export const gaps = (tags: string[]): string[] => tags.filter(tag => !behind.packages.where(tag))

/** Before the author has chosen anything the interface speaks the system's language. Nobody did this: it is no step. */
export function speakSystemLanguage(): void {
  if (!settings.stood()) settings.put({ lang: baseOf(firstLangs()[0]) }, false)
}

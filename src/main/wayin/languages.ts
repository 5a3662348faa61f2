import { baseOf, firstLanguages, LANGUAGE, type Language } from '../../common/volume'
import { behind } from '../doors/behind'
import { weightOf as weigh } from '../language'
import * as settings from '../settings'
import { desktop } from '../windows/desktop'

/** What fetching these languages weighs, in millions of bytes; 0 where there is no server, and then nothing is offered. */
export const weightOf = (...tags: string[]): number => behind.packages.offers() ? weigh(...tags) : 0

/** The languages this machine asks for, the author's own first. Never empty. */
export function firstLangs(): Language[] {
  const named = process.env.CALVENOR_SYSTEM_LANG
  if (named) return firstLanguages(named.split(','))
  return firstLanguages(process.env.CALVENOR_SETUP === 'off' ? [LANGUAGE] : desktop().system.languages())
}

/** Those of the languages that have no package anywhere on this machine and can be fetched. */
export const gaps = (tags: string[]): string[] => behind.packages.offers() ? tags.filter(tag => !behind.packages.where(tag)) : []

/** Before the author has chosen anything the interface speaks the system's language. Nobody did this: it is no step. */
export function speakSystemLanguage(): void {
  if (!settings.stood()) settings.put({ lang: baseOf(firstLangs()[0]) }, false)
}

import { MEMBERS, type Heards } from '../../common/bridge'
import type { Plain } from '../../common/port'
import type { FrameOptions, Page, Shell, Window } from '../shell/contract'
import { scriptText } from '../shell/scripts'

let standing: Shell | null = null

/** The desktop layer, from the moment the start has opened it. */
export function desktop(): Shell {
  if (!standing) throw new Error('the desktop layer is not open yet')
  return standing
}

export function useDesktop(shell: Shell): void {
  standing = shell
}

/** The window whose own page this is; a surface hung into a window is none. */
export const windowOf = (page: Page): Window | null =>
  desktop().windows().find(window => window.page === page) ?? null

/** The pages that draw the author's text, where scripts of add-ons may stand beside it. */
const WITH_TEXT = ['working', 'export']

/** What every page of the program's own is built with: its name, and the bridge as its only door to this process. */
export function sealed(name: string, ground: string): FrameOptions {
  return { name, script: scriptText(WITH_TEXT.includes(name) ? 'textbridge' : 'bridge'), given: MEMBERS, ground }
}

/** Tells one page something; a page that is going away hears nothing. */
export function tellPage<K extends keyof Heards>(page: Page | null | undefined, kind: K, ...values: Heards[K]): void {
  if (page?.live) page.send(kind, ...values as Plain[])
}

/** Tells every program window, hidden or not. Add-on surfaces are no windows and hear nothing of it. */
export function broadcast<K extends keyof Heards>(kind: K, ...values: Heards[K]): void {
  for (const window of desktop().windows()) tellPage(window.page, kind, ...values)
}

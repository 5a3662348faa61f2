import { layBehind } from '../../../src/main/doors/behind'
import type { Page, Shell, Window } from '../../../src/main/shell/contract'
import { useDesktop } from '../../../src/main/windows/desktop'
import { nothing } from './nothing'

/** One window that writes down what it is told, on a desktop that does nothing else and before empty rooms. */
export function openStage(system: Partial<Shell['system']> = {}) {
  const heard: [kind: string, ...values: unknown[]][] = []
  layBehind(nothing)
  const page = { live: true, send: (...message: [string, ...unknown[]]) => { heard.push(message) } } as unknown as Page
  const window = { live: true, page } as unknown as Window
  useDesktop({ windows: () => [window], system: { dark: () => false, languages: () => ['de-AT', 'fr-FR'], ...system } } as unknown as Shell)
  return {
    page,
    /** What the window was told since the last look. */
    heard: () => heard.splice(0),
    kinds: () => heard.splice(0).map(([kind]) => kind),
  }
}

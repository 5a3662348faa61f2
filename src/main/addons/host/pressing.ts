import type { Plain } from '../../../common/port'
import type { Page } from '../../shell/contract'
import { whoOf } from './identity'

// What an add-on does by itself may not take the author's next key or press. What it does at a press of theirs is what they want.

const pressed = new Map<string, number>()

/** When the author last pressed something that this add-on has laid into the program's windows. */
export const pressedAt = (id: string): number => pressed.get(id) ?? -Infinity

/** Tells an add-on's page of such a press. */
export function sendPress(page: Page, message: string, ...what: Plain[]): void {
  const surface = whoOf(page)
  if (surface) pressed.set(surface.id, performance.now())
  page.send(message, ...what)
}

import * as keys from '../../common/keys'
import { t } from './texts'

// The shortcuts in force in this page. The canon itself, and what a combination is, stand in common/keys.

let stored: Readonly<Record<string, unknown>> | null = null
/** The command table this page holds: the program's own, then the add-ons'. */
export let commandsHeld: readonly keys.Command[] = keys.COMMANDS
let held = keys.keysNow()

/** Puts the author's own shortcuts in force, as the settings hold them. */
export function setKeys(own: Readonly<Record<string, unknown>> | null | undefined): void {
  stored = own ?? null
  held = keys.keysNow(stored, commandsHeld)
}

/** Takes the command table of the main process, which knows the add-ons' shortcuts too. */
export function setCommands(table: readonly keys.Command[]): void {
  commandsHeld = table
  held = keys.keysNow(stored, table)
}

/** The command a keystroke means under the shortcuts in force. */
export const hotkey = (event: KeyboardEvent): string | null => keys.hotkey(event, held)
/** The combination a command answers to, '' for none; fixed commands have theirs. */
export const keyOf = (id: string): string => keys.keyOf(id, held)
/** A combination as the caps to draw, in the interface language. */
export const keyCaps = (combination: string): string[] => keys.keyCaps(combination, t)
/** A combination as one line. */
export const keyText = (combination: string): string => keys.keyText(combination, t)
/** What a menu writes beside a command, or nothing. */
export const keyHint = (id: string): string | undefined => keyText(keyOf(id)) || undefined

/** Whether a key writes: a character, an accent to come, or whatever an input method makes of it. */
export const writes = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent): boolean =>
  !ctrlKey && !altKey && !metaKey && ([...key].length === 1 || key === 'Dead' || key === 'Process')

/** Whether the keys belong to a field with text in it, which undoes its own typing. */
export const holdsText = (target: EventTarget | null): target is HTMLInputElement | HTMLTextAreaElement =>
  target instanceof Element && target.matches('textarea, input:not([type=checkbox], [type=radio], [type=range])') && (target as HTMLInputElement).value !== ''

/** On a Mac, lets every listener of the page read Command as Ctrl. Called before any other listener is laid. */
export function readCommandAsCtrl(): void {
  if (!keys.MAC) return
  for (const type of keys.COMMAND_EVENTS) window.addEventListener(type, event => { keys.asCommand(event) }, { capture: true, passive: true })
}

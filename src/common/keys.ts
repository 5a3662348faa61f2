// Which key combination means which command. What writing programs share keeps its customary key and is fixed;
// what is this program's own has a key the author may choose. A combination is text: `Ctrl+`, `Alt+` and `Shift+`
// in this order, then the key as the keyboard reports it. It is never split at "+", which is itself a key.

const here = globalThis as { process?: { platform?: string }; navigator?: { platform?: string } }
/**
 * Whether this is a Mac, in whichever process. There the word Ctrl means the Command key, in every table, file and
 * listener, and only this module translates it.
 */
export const MAC: boolean = here.process?.platform === 'darwin' || Boolean(here.navigator?.platform?.startsWith('Mac'))
/** Whether this is Windows, whose file manager has a name of its own. */
export const WINDOWS: boolean = here.process?.platform === 'win32' || Boolean(here.navigator?.platform?.startsWith('Win'))

/** A command and its default combination, '' for none. An add-on's is named `<add-on>/<name>` and brings its words. */
export interface Command { id: string; key: string; group?: CommandGroup; owner?: string; label?: string; title?: string }
export type CommandGroup = 'window' | 'chapter' | 'text' | 'go'

/** The commands whose key the author may choose; `set.key.<id>` names each. */
export const COMMANDS = [
  { id: 'settings', group: 'window', key: 'Ctrl+,' },
  { id: 'tree', group: 'window', key: 'F9' },
  { id: 'annex', group: 'window', key: 'F10' },
  { id: 'toolbar', group: 'window', key: 'F8' },
  { id: 'focus', group: 'window', key: 'F11' },
  { id: 'half', group: 'window', key: 'F6' },
  { id: 'closeHalf', group: 'window', key: 'Ctrl+W' },
  { id: 'swapHalves', group: 'window', key: 'F5' },
  { id: 'newChapter', group: 'chapter', key: 'Ctrl+N' },
  { id: 'newSection', group: 'chapter', key: 'Ctrl+Shift+N' },
  { id: 'splitChapter', group: 'chapter', key: 'Ctrl+Shift+Enter' },
  { id: 'moveUp', group: 'chapter', key: 'Alt+ArrowUp' },
  { id: 'moveDown', group: 'chapter', key: 'Alt+ArrowDown' },
  { id: 'moveIn', group: 'chapter', key: 'Alt+ArrowRight' },
  { id: 'moveOut', group: 'chapter', key: 'Alt+ArrowLeft' },
  { id: 'import', group: 'chapter', key: '' },
  { id: 'tongue', group: 'text', key: '' },
  { id: 'goLibrary', group: 'go', key: 'Ctrl+1' },
  { id: 'goBooks', group: 'go', key: 'Ctrl+2' },
  { id: 'goManuscript', group: 'go', key: 'Ctrl+3' },
] as const satisfies readonly Command[]
export type CommandId = (typeof COMMANDS)[number]['id']

/** A combination no command may be given. */
export interface Taken {
  id: string
  group: 'fixed' | 'system'
  key: string
  /** A second key of a command that has a row above: barred, but not shown. */
  also?: true
  /** The text that names it, where that is not `set.key.<id>`. */
  label?: string
}

const FIXED: readonly Taken[] = ([
  ['undo', 'Ctrl+Z'],
  ['redo', 'Ctrl+Y'],
  ['redo2', 'Ctrl+Shift+Z', true],
  ['cut', 'Ctrl+X'],
  ['copy', 'Ctrl+C'],
  ['paste', 'Ctrl+V'],
  ['selectAll', 'Ctrl+A'],
  ['bold', 'Ctrl+B'],
  ['italic', 'Ctrl+I'],
  ['underline', 'Ctrl+U'],
  ['strike', 'Ctrl+Shift+D'],
  ['duplicate', 'Ctrl+D'],
  ['alignLeft', 'Ctrl+L'],
  ['alignCenter', 'Ctrl+E'],
  ['alignRight', 'Ctrl+R'],
  ['alignJustify', 'Ctrl+J'],
  ['lineBreak', 'Shift+Enter'],
  ['zoomIn', 'Ctrl++'],
  ['zoomOut', 'Ctrl+-'],
  ['zoomReset', 'Ctrl+0'],
  ['rename', 'F2'],
  ['remove', 'Delete'],
  ['menubar', 'Alt'],
  ['contextMenu', 'Shift+F10'],
  ['contextMenu2', 'ContextMenu', true],
  ['cancel', 'Escape'],
  ['findText', 'Ctrl+F'],
  ['finds', 'Ctrl+Shift+F'],
] as [string, string, true?][]).map(([id, key, also]) => ({ id, group: 'fixed', key, ...(also && { also }) }))

/** A page hears a key before a Mac's own menu does, so a command here would take it away from the system. */
const SYSTEM: readonly Taken[] = [
  { id: 'quit', group: 'system', key: 'Ctrl+Q', label: 'mac.quit' },
  { id: 'hide', group: 'system', key: 'Ctrl+H', label: 'mac.hide' },
  { id: 'hideOthers', group: 'system', key: 'Ctrl+Alt+H', label: 'mac.hideOthers' },
  { id: 'minimize', group: 'system', key: 'Ctrl+M', label: 'window.minimize' },
]
export const TAKEN: readonly Taken[] = MAC ? [...FIXED, ...SYSTEM] : FIXED

/** The text key that names a row of `TAKEN`; a second key bears the name of the first. */
export const takenLabel = ({ id, label }: Taken): string => label ?? `set.key.${id.replace(/2$/, '')}`

const KEY_BASES = ['Enter', 'Escape', 'Delete', 'Backspace', 'Tab', 'ContextMenu', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Alt']
const FKEY = /^F([1-9]|1[0-2])$/
const COMBO = /^(Ctrl\+)?(Alt\+)?(Shift\+)?(.+)$/

// A small letter is no base: whether Shift was held is the modifier's to say.
const baseOk = (base: string) =>
  FKEY.test(base) || KEY_BASES.includes(base) || (base.length === 1 && base !== ' ' && base === base.toUpperCase())

interface Combo { ctrl: boolean; alt: boolean; shift: boolean; base: string }

function parse(text: string): Combo | null {
  const parts = text.length <= 40 ? COMBO.exec(text) : null
  return parts && baseOk(parts[4]) ? { ctrl: Boolean(parts[1]), alt: Boolean(parts[2]), shift: Boolean(parts[3]), base: parts[4] } : null
}

/** Whether the text is a combination at all, be it one that nobody can be given. */
export const comboShape = (text: string): boolean => parse(text) !== null

/** Whether a command can be given the combination: Shift alone types a capital, an F-key types nothing. */
export function comboOk(text: string): boolean {
  const combo = parse(text)
  return combo !== null && (combo.ctrl || combo.alt || FKEY.test(combo.base))
}

/** What of a keyboard event is read; the main process builds such a record for a press in an add-on's surface. */
export interface KeyPress {
  key: string
  code?: string
  ctrlKey: boolean
  altKey: boolean
  shiftKey: boolean
  metaKey: boolean
  getModifierState?(name: string): boolean
}

/** What a press means for the interface's scale. Layouts differ in which of two characters a key types, and in Shift. */
export function zoomKey({ key, code, ctrlKey, altKey, metaKey }: KeyPress): 'in' | 'out' | 'reset' | null {
  if (!ctrlKey || altKey || metaKey) return null
  if (key === '+' || key === '=' || code === 'NumpadAdd') return 'in'
  if (key === '-' || key === '_' || code === 'NumpadSubtract') return 'out'
  return key === '0' || code === 'Numpad0' ? 'reset' : null
}
const ZOOM_ROWS = { in: 'zoomIn', out: 'zoomOut', reset: 'zoomReset' } as const

/** The fixed row that holds the combination, be it by another character the zoom keys answer to. */
export function takenBy(text: string): Taken | null {
  const combo = parse(text)
  const zoom = combo && zoomKey({ key: combo.base, ctrlKey: combo.ctrl, altKey: combo.alt, shiftKey: combo.shift, metaKey: false })
  return TAKEN.find(row => row.key === text || (zoom && row.id === ZOOM_ROWS[zoom])) ?? null
}

// Dead keys and input methods only prepare a character; a modifier by itself makes no combination.
const NO_KEYS = ['Dead', 'Unidentified', 'Process', 'Control', 'Alt', 'Shift', 'Meta', 'AltGraph', 'CapsLock']

/** The combination a press makes, or null. Whatever AltGr types is a character, never a shortcut. */
export function comboOf(press: KeyPress): string | null {
  const { key, ctrlKey, altKey, shiftKey, metaKey } = press
  // Asked at every letter of a book.
  if (key?.length === 1 && !ctrlKey && !altKey) return null
  if (typeof key !== 'string' || !key || NO_KEYS.includes(key) || metaKey || press.getModifierState?.('AltGraph')) return null
  const combo = `${ctrlKey ? 'Ctrl+' : ''}${altKey ? 'Alt+' : ''}${shiftKey ? 'Shift+' : ''}${key.length === 1 ? key.toUpperCase() : key}`
  return comboOk(combo) ? combo : null
}

/** The combination of every command, '' for none, in the order of the table. */
export type KeyMap = ReadonlyMap<string, string>

/** The keys in force: the author's own, and every default that none of them took. */
export function keysNow(stored?: Readonly<Record<string, unknown>> | null, table: readonly Pick<Command, 'id' | 'key'>[] = COMMANDS): KeyMap {
  const own = new Map(Object.entries(stored ?? {}).filter((row): row is [string, string] => typeof row[1] === 'string' && table.some(({ id }) => id === row[0])))
  const given = new Set(own.values())
  return new Map(table.map(({ id, key }) => [id, own.get(id) ?? (given.has(key) ? '' : key)]))
}

/** The command a press means. Where two stand on one key, the earlier answers. */
export function hotkey(press: KeyPress, keys: KeyMap): string | null {
  const combo = comboOf(press)
  if (combo === null) return null
  for (const [id, key] of keys) if (key === combo) return id
  return null
}

/** The combination a command answers to now, fixed ones included; '' for none. */
export const keyOf = (id: string, keys: KeyMap): string => keys.get(id) ?? TAKEN.find(row => row.id === id)?.key ?? ''

/** The text keys of what stands on the keys; every other base is its own name. */
const KEY_NAMES: Readonly<Record<string, string>> = {
  Ctrl: 'key.ctrl',
  Alt: 'key.alt',
  Shift: 'key.shift',
  Enter: 'key.enter',
  Escape: 'key.esc',
  Delete: 'key.del',
  Backspace: 'key.backspace',
  Tab: 'key.tab',
  ContextMenu: 'key.menu',
  ArrowUp: 'key.up',
  ArrowDown: 'key.down',
  ArrowLeft: 'key.left',
  ArrowRight: 'key.right',
}

/** A combination as the caps to draw; `text` looks up the names of the keys. */
export function keyCaps(combination: string, text: (key: string) => string): string[] {
  const combo = parse(combination)
  if (!combo) return []
  const parts = [combo.ctrl && 'Ctrl', combo.alt && 'Alt', combo.shift && 'Shift', combo.base].filter(part => part !== false)
  return parts.map(part => Object.hasOwn(KEY_NAMES, part) ? text(KEY_NAMES[part]) : part)
}

/** A combination as one line of text. */
export const keyText = (combination: string, text: (key: string) => string): string => keyCaps(combination, text).join('+')

/** The events on which a listener reads Ctrl. */
export const COMMAND_EVENTS = ['keydown', 'keyup', 'mousedown', 'mouseup', 'click', 'dblclick', 'auxclick', 'wheel'] as const

/**
 * On a Mac, turns an event's Command into Ctrl and its Control into Meta, in place, so that every listener after
 * this may ask for Ctrl. A pinch on the trackpad arrives as a wheel with Control held and stays Ctrl.
 */
export function asCommand<Event extends { type?: string; ctrlKey: boolean; metaKey: boolean }>(event: Event, mac = MAC): Event {
  if (!mac) return event
  const { ctrlKey, metaKey } = event
  const wheel = event.type === 'wheel'
  // A page's event has these as getters of its prototype: assigning would not take.
  const put = (name: string, value: boolean) => Object.defineProperty(event, name, { value, configurable: true, enumerable: true, writable: true })
  put('ctrlKey', metaKey || (wheel && ctrlKey))
  if (!wheel) put('metaKey', ctrlKey)
  return event
}

const MAC_CAPS = { 'key.ctrl': '⌘', 'key.alt': '⌥', 'key.shift': '⇧' }

/** A text catalogue as a Mac names its keys: the caps, and Ctrl wherever a sentence writes a combination. */
export function commandTexts<Texts extends Record<string, unknown> | null | undefined>(texts: Texts, mac = MAC): Texts {
  const ctrl = texts?.['key.ctrl']
  if (!mac || typeof ctrl !== 'string' || !ctrl) return texts
  const inSentence = (text: string) => text.replaceAll(`${ctrl}+`, '⌘+').replaceAll(`${ctrl} +`, '⌘ +')
  const named = Object.entries(texts!).map(([key, text]) => [key, typeof text === 'string' ? inSentence(text) : text])
  return { ...Object.fromEntries(named), ...MAC_CAPS } as Texts
}

/*
 * Follows a key press from the event to the command it starts. asCommand first maps Command to
 * Ctrl on a Mac, comboOf turns the press into a canonical text such as 'Ctrl+Shift+N', and hotkey
 * looks that text up in the map keysNow builds from stored and default keys. The other tests pin
 * which texts may be stored at all, which are taken by fixed functions, and how they are drawn.
 */
import { test } from 'node:test'
import { deepEqual, equal } from 'node:assert/strict'
import { asCommand, COMMANDS, comboOf, comboOk, comboShape, commandTexts, hotkey, keyCaps, keyOf, keysNow, keyText, TAKEN, takenBy, zoomKey } from '../../src/common/keys'
import type { KeyPress } from '../../src/common/keys'

/** A press written as its modifiers and the key value: 'ctrl shift n'. */
function press(text: string, more: Partial<KeyPress> = {}): KeyPress {
  // The last word is the key and only the words before it are modifiers, so 'shift Shift' is the
  // Shift key pressed while held. A space cannot be written this way; `more` overrides the key for
  // that.
  const words = text.split(' ')
  const held = (name: string) => words.slice(0, -1).includes(name)
  return { key: words.at(-1)!, ctrlKey: held('ctrl'), altKey: held('alt'), shiftKey: held('shift'), metaKey: held('meta'), ...more }
}

test('what is a combination, and which can be given to a command', () => {
  // Each row holds the text, whether it is a well-formed combination, and whether a command may
  // have it. 'Delete' is well-formed but cannot be given away; 'Shift+Ctrl+N' fails already by the
  // order of its modifiers.
  const cases: [string, boolean, boolean][] = [
    ['Ctrl++', true, true], ['Ctrl+Shift++', true, true], ['Ctrl+,', true, true], ['Ctrl+Ü', true, true], ['F7', true, true], ['Shift+F10', true, true],
    ['Delete', true, false], ['Escape', true, false], ['Alt', true, false], ['Shift+Enter', true, false], ['Shift+A', true, false],
    ['Ctrl+n', false, false], ['ctrl+N', false, false], ['Shift+Ctrl+N', false, false], ['Ctrl+', false, false], ['Ctrl+F13', false, false],
    ['Ctrl+F01', false, false], ['Ctrl+ ', false, false], ['Ctrl+\n', false, false], ['', false, false], ['A'.repeat(41), false, false],
  ]
  for (const [combo, shape, fine] of cases) deepEqual([comboShape(combo), comboOk(combo)], [shape, fine], combo)
  for (const { key } of COMMANDS) equal(key === '' || (comboOk(key) && !takenBy(key)), true, key)
  for (const { key } of TAKEN) equal(comboShape(key), true, key)
})

test('a press makes its combination', () => {
  for (const [keys, combo] of [
    ['ctrl n', 'Ctrl+N'], ['ctrl shift n', 'Ctrl+Shift+N'], ['ctrl shift !', 'Ctrl+Shift+!'], ['ctrl +', 'Ctrl++'], ['F9', 'F9'], ['alt ArrowUp', 'Alt+ArrowUp'],
    ['shift A', null], ['ctrl ß', null], ['ctrl Home', null], ['ctrl Control', null], ['shift Shift', null], ['ctrl Dead', null], ['ctrl Process', null], ['meta ctrl n', null],
  ] as const) equal(comboOf(press(keys)), combo, keys)
  equal(comboOf(press('ctrl x', { key: ' ' })), null)
  // AltGr can arrive as Ctrl and Alt together while it only types a character, so the modifier
  // state has to be asked too.
  equal(comboOf(press('ctrl alt @', { getModifierState: name => name === 'AltGraph' })), null)
})

test('the zoom keys cannot be taken, whichever character they type', () => {
  for (const [combo, id] of [
    ['Ctrl++', 'zoomIn'], ['Ctrl+=', 'zoomIn'], ['Ctrl+Shift++', 'zoomIn'], ['Ctrl+_', 'zoomOut'], ['Ctrl+Shift+-', 'zoomOut'], ['Ctrl+Shift+0', 'zoomReset'],
    ['Ctrl+Alt++', undefined], ['Ctrl+1', undefined], ['Ctrl+Shift+Z', 'redo2'], ['F9', undefined],
  ] as const) equal(takenBy(combo)?.id, id, combo)
  // With 'Insert' as the key, only the code Numpad0 tells that the zero of the number pad was
  // pressed.
  for (const [keys, code, zoom] of [['ctrl =', '', 'in'], ['ctrl shift +', '', 'in'], ['ctrl alt +', '', null], ['ctrl Insert', 'Numpad0', 'reset'], ['0', '', null]] as const) {
    equal(zoomKey(press(keys, { code })), zoom, keys)
  }
})

test("the author's keys go before the defaults", () => {
  const keys = (stored?: Record<string, string>) => keysNow(stored)
  deepEqual([...keys().values()], COMMANDS.map(command => command.key))
  equal(hotkey(press('F9'), keys({ annex: 'F9' })), 'annex')
  // F9 is the default of 'tree'. Stored for 'annex' it leaves 'tree' with an empty key, while an
  // unknown id such as 'gone' takes nothing away.
  equal(keys({ annex: 'F9' }).get('tree'), '')
  equal(hotkey(press('F9'), keys({ tree: '' })), null)
  equal(keys({ gone: 'F9' }).get('tree'), 'F9')
  // The added command brings F7 as its default, but the stored F7 of 'tree' wins and the newcomer
  // goes without.
  const added = keysNow({ tree: 'F7' }, [...COMMANDS, { id: 'calvenor.words/echo', key: 'F7' }])
  deepEqual([added.get('calvenor.words/echo'), hotkey(press('F7'), added)], ['', 'tree'])
  deepEqual([keyOf('tree', keys({ tree: '' })), keyOf('copy', keys()), keyOf('nothing', keys())], ['', 'Ctrl+C', ''])
})

test('combinations as they are drawn', () => {
  const german = (key: string) => ({ 'key.ctrl': 'Strg', 'key.shift': 'Umschalt', 'key.menu': 'Menü' })[key] ?? key
  equal(keyText('Ctrl+Shift+N', german), 'Strg+Umschalt+N')
  equal(keyText('Ctrl++', german), 'Strg++')
  equal(keyText('ContextMenu', german), 'Menü')
  deepEqual([keyCaps('Ctrl+n', german), keyCaps('', german)], [[], []])
})

test('on a Mac Ctrl means Command', () => {
  /** An event whose flags cannot be assigned, as a page has it. */
  const event = (type: string, held: 'ctrl' | 'meta') => new (class {
    type = type
    key = 'z'
    /**
     * The flags are getters on the prototype, so a spread copy of the event would lose them.
     */
    get ctrlKey() { return held === 'ctrl' }
    get metaKey() { return held === 'meta' }
    altKey = false
    shiftKey = false
  })()
  equal(comboOf(asCommand(event('keydown', 'meta'), true)), 'Ctrl+Z')
  equal(comboOf(asCommand(event('keydown', 'ctrl'), true)), null)
  // Browsers report a trackpad pinch as a wheel event with ctrlKey set, so wheel events keep their
  // Ctrl on a Mac.
  equal(asCommand(event('wheel', 'ctrl'), true).ctrlKey, true)
  equal(comboOf(asCommand(event('keydown', 'ctrl'), false)), 'Ctrl+Z')
  const texts = { 'key.ctrl': 'Strg', tip: 'Strg+Z oder Strg + Y. Strg allein.', more: 3 }
  // 'Strg' gives way to the sign only where a plus follows, with or without a space; the lone word
  // in the sentence stays.
  deepEqual(commandTexts(texts, true), { 'key.ctrl': '⌘', 'key.alt': '⌥', 'key.shift': '⇧', tip: '⌘+Z oder ⌘ + Y. Strg allein.', more: 3 })
  equal(commandTexts(texts, false), texts)
})

/*
 * Calls the pickers with a stubbed system that records each wish in asked and answers from chosen.
 * The tests compare those records, so they show what a picker would request from the desktop, and
 * the calls must run one after another to keep the order.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Page } from '../../../src/main/shell/contract'
import { pickFolder, pickFont, pickImage, pickSave, pickWord } from '../../../src/main/windows/pickers'
import { openDesktop } from './desktop'

const { shell } = openDesktop()
const window = shell.window({ name: 'working', script: '', size: { width: 1, height: 1 } })
const asked: unknown[] = []
let chosen: string[] = []
Object.assign(shell.system, {
  pickFiles: async (_owner: unknown, wish: unknown) => { asked.push(wish); return chosen },
  pickFolder: async (_owner: unknown, start: unknown) => { asked.push(start); return chosen[0] ?? null },
  pickSave: async (_owner: unknown, wish: unknown) => { asked.push(wish); return chosen[0] ?? null },
})

test('a picker offers one filter of what its caller takes, and nothing chosen is no fault', async () => {
  const { page } = window
  const long = 'ä'.repeat(100)
  // Leaves only docx and md: DOCX, the 17 letters and the number are dropped, and the label is cut
  // from 100 characters to 60.
  assert.deepEqual(await pickWord(page, long, ['docx', 'DOCX', 'md', 'a'.repeat(17), 7]), [])
  assert.deepEqual([await pickWord(page, 'x', ['DOCX']), await pickWord(page, 'x', 'docx'), await pickWord({} as Page, 'x', ['md'])], [[], [], []])
  assert.deepEqual([await pickImage(page, ''), await pickFolder(page, 7), await pickFolder(page, '/home')], [null, null, null])
  assert.deepEqual(asked.splice(0), [
    { label: 'ä'.repeat(60), extensions: ['docx', 'md'], many: true },
    { label: 'Image', extensions: ['jpg', 'jpeg', 'png', 'webp'], many: false },
    undefined, '/home',
  ])
  chosen = ['/a', '/b']
  // With two files chosen, the image picker gives the first and the font picker gives both.
  assert.deepEqual([await pickImage(page), await pickFont(page)], ['/a', ['/a', '/b']])
})

test('a title becomes a file name that every system takes', async () => {
  // The two picks that end the test before have left their wishes here.
  asked.length = 0
  // Forbidden characters each become a hyphen, and dots and spaces at the end go: "24/7" gives
  // "24-7.pdf". A title with nothing left gives an empty name, without the extension.
  const titles = { 'Snow': 'Snow.pdf', '24/7': '24-7.pdf', 'Why? "Me": <a|b>*\\': 'Why- -Me-- -a-b---.pdf', 'The end... ': 'The end.pdf', ' . ': '', '': '' }
  for (const title of Object.keys(titles)) await pickSave(window, title, '', 'pdf')
  assert.deepEqual(asked, Object.values(titles).map(name => ({ name, label: 'PDF', extension: 'pdf' })))
})

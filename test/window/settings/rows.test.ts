/*
 * Proves that settings made in one window are heard and obeyed in another. The first test takes a
 * table of rows through search, change, undo, redo and reset, while the main window keeps the
 * settings it was last told, then checks what a backup holds and what the title says. The second
 * types the same lines three times, with the typing aids on, off, and on again after a reset. The
 * rows depend on each other only through the backup procedure, which is deliberately left changed.
 */
import assert from 'node:assert/strict'
import { readdirSync } from 'node:fs'
import { test } from 'node:test'
import type { Settings } from '../../../src/common/settings'
import { newFolder } from '../../kit/folders'
import type { Hands } from '../../kit/hands'
import { chapter, openBook } from '../desk/volume'

/** Every row that falls back to a default, by its label, with what one press or choice makes of it. The language has a test of its own. */
const ROWS: [label: string, key: keyof Settings, changed: unknown][] = [
  ['Theme', 'theme', 'amethyst'], ['Mode', 'mode', 'light'], ['Scaling', 'uiScale', 90],
  ['Quotation marks', 'quotes', false], ['Em dash', 'dash', false], ['Bullet list', 'bullets', false], ['Numbered list', 'numbers', false],
  ['Scene rule', 'rule', false], ['Typos', 'correct', false], ['Spell check', 'spelling', false], ['Grammar check', 'grammar', false],
  ['Create backups', 'backup', true], ['Every', 'backupEvery', 30], ['Also as Markdown', 'backupMarkdown', true], ['Also as text', 'backupText', true],
  ['Say so', 'backupSay', false], ['Tidy up old backups', 'backupTidy', false], ['Keep', 'backupKeep', 10], ['Procedure', 'backupSweep', 'age'], ['Reach', 'backupAge', 90],
]

/** Opens the settings of the window and waits until they can be pressed. */
async function openSettings(page: Hands, settings: Hands): Promise<void> {
  await page.press('Ctrl+,')
  // Once the focus is on a category the window takes keys, and its page has content to look at.
  await settings.waitFor(() => document.querySelector('.scroller > *') && document.activeElement?.matches('[data-cat]'))
}

test('every setting is found by its name, changed in the answer, heard in the other windows, taken back and set back', async t => {
  const { program, page } = await openBook(t, [chapter('One.')])
  const settings = program.page('settings')
  // The main window keeps the latest settings it was sent in a global, so the waits below read
  // what was really announced to it.
  await page.run(async () => {
    const { api } = window as any
    ;(window as any).heard = await api.settings.all()
    api.settings.onChanged((all: unknown) => { (window as any).heard = all })
  })
  await openSettings(page, settings)
  // The comparison is by identity, so the values in the table have to be plain ones: a string, a
  // number or a boolean.
  const heard = (key: string, value: unknown) => page.waitFor((key, value) => (window as any).heard[key] === value, key, value)
  const strip = (text: string) => settings.waitFor(text => document.getElementById('strip')!.textContent === text, text)
  // The button that sets a row back is visible exactly while the row deviates from its default.
  const marked = (id: string, on: boolean) => settings.waitFor((id, on) => document.querySelector<HTMLElement>(`[data-row="${id}"] .reset`)!.hidden !== on, id, on)

  for (const [label, key, changed] of ROWS) {
    // Undo and reset are both held against this value, so it must be the default when the row's
    // turn comes.
    const before = await page.run(key => (window as any).heard[key], key)
    // The whole label is set at once, and the input event makes the search take notice, since
    // setting a value by script fires none.
    await settings.run(label => {
      const field = document.querySelector<HTMLInputElement>('.railfind input')!
      field.value = label
      field.dispatchEvent(new Event('input'))
    }, label)
    await settings.run((id, value) => {
      const row = document.querySelector(`[data-row="${id}"]`)!
      // Takes the first control of the row, whatever its kind: a switch, the first radio button,
      // the first button of a number, or the button of a list.
      const control = row.querySelector<HTMLElement>('.swx, [role=radio], .numberbox button, .select')!
      // click() on an element does not move the focus as a press of the mouse would, so it is
      // given first.
      control.focus()
      control.click()
      // A list opens with one entry a choice; the wanted one is the first that is not ticked, or one further down.
      const entries = [...document.querySelectorAll<HTMLElement>('.fl-entry')]
      // Entries are matched by text without regard to case: 90 finds an entry that contains “90”.
      // For a switch, a radio button or a number no list is open, the index is -1, and the
      // optional call does nothing.
      const at = entries.findIndex(({ textContent }) => textContent!.toLowerCase().includes(String(value)))
      entries[at]?.click()
    }, key, changed)
    await heard(key, changed)
    await marked(key, true)
    // One step back and one forward must each be named on the strip and announced to the other
    // window.
    await settings.press('Ctrl+z')
    await strip(`Undone: ${label}`)
    await heard(key, before)
    await settings.press('Ctrl+y')
    await strip(`Redone: ${label}`)
    await heard(key, changed)
    // The reach of backups hangs on the procedure, which stays as it is until then.
    if (key === 'backupSweep') continue
    // Back to its default, the row leaves nothing changed for those that follow.
    await settings.run(id => document.querySelector<HTMLElement>(`[data-row="${id}"] .reset`)!.click(), key)
    await heard(key, before)
    await marked(key, false)
  }

  // A backup holds what the author asked for, from the very next one on.
  const copies = newFolder('copies')
  await page.run(dir => (window as any).api.settings.set('backupDir', dir), copies)
  // The field still holds the last label of the table, so it is emptied before a page is opened
  // from the rail.
  await settings.run(() => {
    const field = document.querySelector<HTMLInputElement>('.railfind input')!
    field.value = ''
    field.dispatchEvent(new Event('input'))
  })
  await settings.click('[data-cat="backup"]')
  // The loop had set both back to off, so one click each switches them on.
  for (const id of ['backupMarkdown', 'backupText']) await settings.click(`[data-row="${id}"] .swx`)
  await settings.click('[data-row="backupNow"] .btn')
  await strip('Backup created')
  // The listing goes down into subfolders, so it does not matter how deep in the copy the files
  // lie.
  const files = readdirSync(copies, { recursive: true, encoding: 'utf8' })
  assert.deepEqual(['.md', '.txt'].map(ending => files.filter(name => name.endsWith(ending)).length), [1, 1])

  // The project's name stands in the other window's title as soon as its field is left.
  await settings.run(() => document.querySelector<HTMLElement>('[data-zone="project"]')!.click())
  await settings.click('[data-row="name"] input')
  await settings.press('Ctrl+a')
  await settings.type('Frost')
  // Tab leaves the field, and leaving it is what stores the name.
  await settings.press('Tab')
  await page.waitFor(() => document.title.startsWith('Frost · Snow'))
})

test('what is done while typing follows its switches from the next key on, and a reset brings all of it back', async t => {
  const { program, page } = await openBook(t, [chapter('')])
  const [settings, dialog] = [program.page('settings'), program.page('dialog')]
  /** What comes of each typed line: on the sheet, and with its switch off. */
  const lines: [typed: string, done: string, left: string][] = [
    ['"so"', '„so“', '"so"'], ['Er -- sie', 'Er — sie', 'Er -- sie'], ['DIe Uhr', 'Die Uhr', 'DIe Uhr'], ['- Punkt', 'ul Punkt', '- Punkt'], ['', '', ''],
    ['1. Eins', 'ol Eins', '1. Eins'], ['', '', ''], ['---', 'rule', '---'],
  ]
  const writes = async (wanted: string[]) => {
    await page.click('.stack p[data-block]')
    // Everything is deleted first, so the same lines can be written several times onto an empty
    // chapter.
    await page.press('Ctrl+a')
    await page.press('Delete')
    // The empty entry after a list is an Enter on an empty item, which ends the list; otherwise
    // the next line would go on in it.
    for (const [typed] of lines) {
      await page.type(typed)
      await page.press('Enter')
    }
    await page.waitFor(wanted => {
      // A paragraph is read as its form and its text: class form-ul with “Punkt” gives “ul Punkt”,
      // a plain one gives the text alone, and a rule gives “rule”.
      const shown = [...document.querySelectorAll<HTMLElement>('.stack p[data-block]')].map(one =>
        one.matches('.rule') ? 'rule' : `${/form-(.l)/.exec(one.className)?.[1] ?? ''} ${one.textContent}`.trim())
      // Empty paragraphs are dropped on both sides, since how many are left depends on the
      // switches.
      return shown.filter(Boolean).join() === wanted.filter(Boolean).join()
    }, wanted)
  }
  await writes(lines.map(([, done]) => done))
  await openSettings(page, settings)
  await settings.click('[data-cat="writing"]')
  // All six start switched on, so a single click each turns them off.
  for (const id of ['quotes', 'dash', 'bullets', 'numbers', 'rule', 'correct']) await settings.click(`[data-row="${id}"] .swx`)
  await settings.press('Escape')
  await program.gone('settings')
  await writes(lines.map(([,, left]) => left))

  await openSettings(page, settings)
  await settings.click('[data-cat="about"]')
  await settings.click('[data-row="resetAll"] .btn')
  await program.shown('dialog')
  // Enter acts on the focused button, so the focus has to have arrived there.
  await dialog.waitFor(() => document.activeElement!.matches('.dlg-buttons > .btn'))
  await dialog.press('Enter')
  await program.gone('dialog')
  // The reset sets the language back as well.
  await settings.waitFor(() => document.documentElement.lang === 'de')
  await settings.press('Escape')
  await program.gone('settings')
  // The same expectation as at the start shows that the reset reached the typing itself and not
  // just the switches.
  await writes(lines.map(([, done]) => done))
})

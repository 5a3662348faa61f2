/*
 * Runs the whole program with its real windows and files and uses the settings as an author would,
 * by mouse and by keyboard. Each test starts from a fresh project opened through the same helper,
 * acts in the settings window, and then waits for the effect in the working window, in the
 * settings file or on the disk. Since the windows hear of changes in their own time, nearly every
 * step is followed by a wait, and the next press relies on it.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { test, type TestContext } from 'node:test'
import type { Settings } from '../../../src/common/settings'
import { until } from '../../kit/hands'
import { startProgram, type Program } from '../../kit/program'
import { renamed, sfnt, shipped } from '../../kit/typefaces'

/** The program on a volume of a project, with the settings opened by the gear. */
async function openSettings(t: TestContext, lang: string): Promise<Program> {
  const program = await startProgram(t)
  await program.shown('chooser')
  await program.page('chooser').run(async (parent, lang) => {
    const { api } = window as any
    const { dir } = await api.library.create({ name: 'Winter', author: 'A', parent })
    await api.books.create(dir, 'Snow', 'book')
    await api.settings.set('lang', lang)
    // Not awaited: the wait for the working window that follows tells when the choice has taken
    // effect.
    api.library.pick(dir)
  }, join(program.data, 'books'), lang)
  await program.shown('working')
  const working = program.page('working')
  // The book is pressed only once the page speaks the wanted language and the shelf has a book on
  // it.
  await working.waitFor(lang => document.documentElement.lang === lang && document.querySelector('[data-book]'), lang)
  // Pressed in one go: the shelf may still be painted anew.
  await working.run(() => document.querySelector<HTMLElement>('[data-book]')!.click())
  await working.waitFor(() => document.title === 'Winter · Snow · Calvenor Writing')
  await working.click('#gear')
  await program.shown('settings')
  // A shown window may still be empty, so the first content is waited for before a test presses
  // anything.
  await program.page('settings').waitFor(() => document.querySelector('.scroller > *'))
  return program
}

/**
 * Read from the disk at each call, so assertions on it prove what was written and not merely what
 * a window shows.
 */
const stored = ({ data }: Program): Settings => JSON.parse(readFileSync(join(data, 'settings.json'), 'utf8'))
/** What the strip of the window says. */
const strip = (program: Program, text: string) => program.page('settings').waitFor(wanted => {
  const strip = document.getElementById('strip')!
  return !strip.hidden && strip.textContent === wanted
}, text)

test('what an author chooses by mouse stands in the main windows at once, and can be taken back', async t => {
  const program = await openSettings(t, 'en')
  const settings = program.page('settings')
  const working = program.page('working')
  /** Opens the list of a row and picks the entry that reads so. */
  const pick = async (row: string, label: string) => {
    await settings.click(`[data-row="${row}"] .select`)
    // The index is made one-based for nth-child. It also turns "not found", -1, into 0, which is
    // falsy and keeps the wait going until the list is open.
    const at = await settings.waitFor(wanted => [...document.querySelectorAll('.fl-entry')].findIndex(entry => entry.textContent!.trim() === wanted) + 1, label)
    await settings.click(`.fl-entry:nth-child(${at})`)
  }
  // This runs inside the page, so it must not use anything from the test around it.
  const look = () => ({ theme: document.documentElement.dataset.theme, mode: document.documentElement.dataset.mode, lang: document.documentElement.lang })

  await settings.click('[data-row="mode"] [role=radio]:nth-child(2)')
  await pick('theme', 'Amethyst')
  for (const page of [settings, working]) await page.waitFor(() => document.documentElement.dataset.mode === 'dark' && document.documentElement.dataset.theme === 'amethyst')

  // Theme was the last of the two changes, so one step back takes the theme and leaves the dark
  // mode alone.
  await settings.press('Ctrl+z')
  await strip(program, 'Undone: Theme')
  for (const page of [settings, working]) await page.waitFor(() => document.documentElement.dataset.theme === 'papier')
  await settings.press('Ctrl+y')
  await strip(program, 'Redone: Theme')

  await pick('uiScale', '80 %')
  // 80 % of the base factor 1.3 is 1.04. Every open page has to follow, not just the one in which
  // it was chosen.
  await until('the scale', async () => (await program.pages()).every(({ zoom }) => zoom.toFixed(2) === '1.04'))
  // The page lays itself out again before a press on it counts.
  await settings.waitFor(() => devicePixelRatio.toFixed(2) === '1.04' && innerWidth === 860)
  await settings.click('[data-cat="langs"]')
  await pick('lang', 'Deutsch')
  for (const page of [settings, working]) await page.waitFor(() => document.documentElement.lang === 'de')
  await settings.waitFor(() => document.querySelector('.bartitle')!.textContent === 'Einstellungen')
  assert.deepEqual(await working.run(look), { theme: 'amethyst', mode: 'dark', lang: 'de' })

  await settings.press('Escape')
  await program.gone('settings')
  // Closing gives the keyboard back to the button that opened the window.
  await working.waitFor(() => document.activeElement?.id === 'gear')
  // The page last looked at is remembered in the file, so the category is the languages and not
  // the one the window opened with.
  assert.deepEqual(stored(program).settingsPlace, { zone: 'general', cat: 'langs', scroll: 0 })
})

test('by keyboard alone: a page is reached, a typing aid switched off, a shortcut given and used', async t => {
  const program = await openSettings(t, 'de')
  const settings = program.page('settings')
  const working = program.page('working')
  // The helper opened the settings by the gear; they are closed so that the shortcut opens them
  // this time.
  await settings.press('Escape')
  await program.gone('settings')
  await working.press('Ctrl+,')
  await program.shown('settings')
  await settings.waitFor(() => document.activeElement?.getAttribute('data-cat') === 'ui')

  // One press is awaited before the next, so the focus moves stop by stop.
  const tabs = async (times: number) => { for (let at = 0; at < times; at++) await settings.press('Tab') }
  await settings.press('ArrowDown')
  await settings.waitFor(() => document.activeElement?.getAttribute('data-cat') === 'writing')
  await tabs(1)
  assert.equal(await settings.run(() => document.activeElement!.getAttribute('aria-label')), 'Anführungszeichen')
  await settings.press(' ')
  // Asked from the working window, which shows that the switch reached the shared settings and not
  // just its own page.
  await working.waitFor(async () => !(await (window as any).api.settings.all()).quotes)

  // What the tree is shown and hidden with moves from F9 to Ctrl+S, and works there at once.
  await settings.press('Ctrl+f')
  await settings.type('f9')
  await settings.waitFor(() => document.querySelectorAll('[data-row]').length === 1)
  // Over the zones, the page's entry and the mark of no row, to the one field in the answer.
  const onField = () => settings.run(() => document.activeElement!.matches('.keyfield > button'))
  // The number of stops before the field is left open up to five; the assertion after the loop
  // catches a field that was not reached.
  for (let stop = 0; stop < 5 && !await onField(); stop++) await tabs(1)
  assert.ok(await onField())
  await settings.press('Enter')
  await settings.press('Ctrl+s')
  // The strip names the key in the language of the window: Ctrl+S reads Strg+S in German.
  await strip(program, '„Dokumente“ liegt jetzt auf Strg+S.')
  await settings.press('Escape')
  await program.gone('settings')
  // The stored width changes when the tree is shut or opened, so it serves as the sign that the
  // new shortcut worked. It has to be read before the key is pressed.
  const width = () => working.run(() => (window as any).api.settings.all().then((all: Settings) => all.sidebarWidth))
  const before = await width()
  await working.press('Ctrl+s')
  await until('the tree to shut', async () => await width() !== before)
})

test('backups lie where the author says, and a typeface comes in, is written in, replaced and removed', async t => {
  const program = await openSettings(t, 'en')
  const settings = program.page('settings')
  const folder = join(program.data, 'copies')
  mkdirSync(folder)
  await settings.click('[data-cat="backup"]')
  // The folder the project lies in would have the copies land in the project.
  const { project } = stored(program).lastPlace
  await settings.click('[data-row="backupDir"] .iconbtn')
  await program.pick(dirname(project!))
  await strip(program, `In ${dirname(project!)} the backups would lie in the project itself. Choose another folder outside the project.`)
  // Looks in the working window for a visible strip that has a button on it. It stands before a
  // fitting folder is chosen and must be gone after the backup.
  const complaint = () => program.page('working').run(() => !document.getElementById('strip')!.hidden && document.querySelector('#strip .stripbtn') !== null)
  assert.ok(await complaint())
  await settings.click('[data-row="backupDir"] .iconbtn')
  await program.pick(folder)
  await settings.waitFor(folder => document.querySelector<HTMLInputElement>('[data-row="backupDir"] input')!.value === folder, folder)
  await settings.click('[data-row="backup"] .swx')
  await settings.click('[data-row="backupNow"] .btn')
  await strip(program, 'Backup created')
  // An empty folder gives 0, which keeps the wait going.
  await until('a copy', () => readdirSync(folder).length)
  await until('the end of the complaint', async () => !await complaint())
  assert.deepEqual([stored(program).backup, stored(program).backupDir], [true, folder])

  // Some text stands in the typeface already, as on another machine of the author's.
  const file = join(program.data, 'hand.ttf')
  // The bytes are those of Lato under another family name, so the file is a real typeface that can
  // be loaded and drawn.
  writeFileSync(file, sfnt(renamed(shipped('lato'), 'Winterhand')))
  await program.page('working').run(async project => {
    const { api } = window as any
    const [{ dir }] = await api.books.list(project)
    // The run names its face in `f` before that face has been brought in, so the text can be drawn
    // in it only after the import.
    await api.manuscript.create(dir, { blocks: [{ runs: [{ t: 'Snow.', f: 'Winterhand' }] }], notes: [], textures: [], footnotes: [] })
  }, project!)
  await settings.click('[data-cat="fonts"]')
  const dialog = program.page('dialog')
  // Brings the same file in and expects a number of warnings: none the first time, one the second,
  // when the family is already there. Enter confirms, which is why the focus on the primary button
  // is waited for first.
  const bring = async (warnings: number) => {
    await settings.click('.bar > .btn')
    await program.pick(file)
    await program.shown('dialog')
    await dialog.waitFor(() => document.querySelector('.fontlist') && document.activeElement!.matches('.primary'))
    // What is seen is the file itself.
    await dialog.waitFor(() => [...document.fonts].some(({ family, status }) => family.includes('calvenor-sample') && status === 'loaded'))
    assert.equal(await dialog.run(() => document.querySelectorAll('.fontword').length), warnings)
    await dialog.press('Enter')
    await program.gone('dialog')
  }
  // The name on the button and the stored value may differ, as with Merriweather and merriweather,
  // so both are passed.
  const choose = async (name: string, family: string) => {
    await settings.click(`[aria-label="Choose “${name}” as the base face"]`)
    await program.page('working').waitFor(async family => (await (window as any).api.settings.all()).bookFont === family, family)
  }
  // Two things are needed: something on the paper asks for the family, and its face is loaded. The
  // style alone would be satisfied while another face is still drawn in its place.
  const inHand = () => program.page('working').waitFor(() =>
    [...document.querySelectorAll('.paper *')].some(one => getComputedStyle(one).fontFamily.includes('Winterhand')) && document.fonts.check('12px Winterhand', 'Snow'))
  await bring(0)
  await choose('Winterhand', 'Winterhand')
  await inHand()
  await bring(1)
  // The face was replaced while it was the chosen one, and it must still be drawn afterwards.
  await inHand()

  const ask = async (text: RegExp) => {
    await settings.click('[aria-label="Remove “Winterhand”"]')
    await program.shown('dialog')
    // Enter and Escape go to the dialog, so its button must hold the focus before either is
    // pressed.
    await dialog.waitFor(() => document.activeElement!.matches('.danger'))
    assert.match(await dialog.read('.dlg-text'), text)
  }
  // With another base face chosen, the question is about the text in “Snow”. Once Winterhand is
  // the base face again, that weighs more and the question speaks of it, though the text still
  // stands there.
  await choose('Merriweather', 'merriweather')
  await ask(/^“Snow” has text in this font\./)
  await dialog.press('Escape')
  await program.gone('dialog')
  await choose('Winterhand', 'Winterhand')
  await ask(/^This font is the one in use\./)
  await dialog.press('Enter')
  await strip(program, '“Winterhand” is in the recycle bin')
  // Removing the chosen face must not leave its name behind in the settings; the choice falls back
  // to merriweather.
  assert.equal(stored(program).bookFont, 'merriweather')
  assert.equal(existsSync(join(program.data, 'fonts', 'Winterhand')), false)
})

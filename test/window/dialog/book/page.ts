import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { BUILD } from '../../../../src/main/place'
import { until } from '../../../kit/hands'
import { openSheet, type Sheet } from '../../../kit/sheet'

// The volume dialog's page under a test's hands, and what it told the main process.

declare const told: unknown[][]

export let page: Sheet
export async function openPage(): Promise<void> {
  const html = readFileSync(join(BUILD.root, 'src/window/dialog/dialog.html'), 'utf8')
  page = await openSheet('test/window/dialog/book/fixture.ts', { width: 820, height: 700 }, /<body[^>]*>([\s\S]*)<script/.exec(html)![1])
}

export const UHR = {
  dir: '/p/books/Uhr', kind: 'book', title: 'Die Uhr', subtitle: '', pageFormat: 'large', pageSize: null, paragraphs: 'indent', chapterHead: 'title',
  countStyle: 'plain', pageNumbers: 'center', languages: ['de-DE'], typeset: {}, typing: {}, checks: {},
}

/** Opens the dialog in a fresh page, in English unless the settings say otherwise. */
export async function show(question: object, { settings = {}, ...world }: { settings?: object; taken?: string[]; refusals?: object } = {}): Promise<void> {
  const spec = { kind: 'book', dir: '/p', booksDir: '/p/books', ...question }
  await page.run(dialog => { (globalThis as any).told = null; sessionStorage.dialog = JSON.stringify(dialog); location.reload() }, { spec, settings: { lang: 'en', ...settings }, ...world })
  // Since `told` was emptied before the reload, a `ready` left over from the last showing cannot
  // pass for the new one. A call that fails while the page is being replaced counts as not yet.
  await until('the dialog', () => page.run(() => told?.some(([kind]) => kind === 'ready')).catch(() => false))
  await settled()
}

/** Until everything drawn late has been drawn. */
export const settled = () => page.run(() => new Promise(done => setTimeout(done, 20)))
const CODES: Record<string, string> = { Enter: '\r', ' ': ' ' }
export async function press(...keys: string[]): Promise<void> {
  for (const key of keys) await page.press(key, CODES[key])
  await settled()
}
export async function undo(letter = 'z', modifiers = 2): Promise<void> {
  await page.press(letter, undefined, modifiers)
  await settled()
}
export async function click(selector: string): Promise<void> {
  const [x, y] = await page.run(wanted => {
    const found = document.querySelector(wanted)!
    // The click takes coordinates in the window, so the element is brought into sight before it is
    // measured.
    found.scrollIntoView({ block: 'nearest' })
    const { left, top, width, height } = found.getBoundingClientRect()
    return [left + width / 2, top + height / 2] as [number, number]
  }, selector)
  await page.click(x, y)
  await settled()
}
export async function retype(selector: string, text: string): Promise<void> {
  await page.run(wanted => { const field = document.querySelector<HTMLInputElement>(wanted)!; field.focus(); field.select() }, selector)
  // Typing an empty text would leave the selected value standing, so it is deleted with a key.
  // Nothing here leaves the field; the caller decides how the value is taken.
  if (text) await page.type(text)
  else await page.press('Backspace')
}
/**
 * Drops the name and keeps the arguments: `['write', dir, fields]` comes back as `[dir, fields]`,
 * which is why `written` takes index 1 of the last one.
 */
export const of = (kind: string) => page.run(wanted => told.filter(([name]) => name === wanted).map(([, ...args]) => args), kind)
export const answered = () => until('an answer', async () => (await of('done'))[0])
export const read = (selector: string) => page.run(wanted => {
  const found = document.querySelector<HTMLElement>(wanted)
  return found instanceof HTMLInputElement ? found.value : found?.innerText ?? null
}, selector)
export const focused = () => page.run(() => document.activeElement?.id)
export const GO = '.btn.primary'
export const written = async () => (await of('write')).at(-1)![1] as Record<string, unknown>

/** Opens the dialog's wide view, and a category of it. */
export async function wide(question: object, part?: string, world = {}): Promise<void> {
  // Other tests may leave the shared page at another size, so it is set again each time.
  await page.resize(1300, 800)
  await show(question, world)
  await click('.advlink')
  await until('the stage', () => page.run(() => Boolean(document.querySelector('.stagestack > .sheet'))))
  if (part) await click(`[data-part=${part}]`)
}

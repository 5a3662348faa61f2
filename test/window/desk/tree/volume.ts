import assert from 'node:assert/strict'
import { join } from 'node:path'
import type { TestContext } from 'node:test'
import { isDeepStrictEqual } from 'node:util'
import { until, type Hands } from '../../../kit/hands'
import { startProgram, type Program, type ProgramOptions } from '../../../kit/program'

/** A tree in few words: a chapter is its title, or its title and its text; a section its title and what stands in it. */
export type Plan = string | [title: string, text: string] | { [section: string]: Plan[] }

export interface Opened { program: Program; page: Hands; dir: string }

/** Starts the program with a volume of this tree open on the desk. */
export async function openTree(t: TestContext | null, plan: readonly Plan[], { lang = 'en', kind = 'book', ...options }: ProgramOptions & { lang?: string; kind?: string } = {}): Promise<Opened> {
  const program = await startProgram(t, options)
  const chooser = program.page('chooser')
  await program.shown('chooser')
  const dir = await chooser.run(async (parent, plan, lang, kind) => {
    const { api } = window as any
    await api.settings.set('lang', lang)
    const project = await api.library.create({ name: 'Winter', author: 'A', parent })
    const { dir } = await api.books.create(project.dir, 'Snow', kind)
    const entry = async (one: any): Promise<any> => {
      if (typeof one === 'object' && !Array.isArray(one)) {
        const [[title, items]] = Object.entries(one) as [string, any[]][]
        const made = []
        for (const item of items) made.push(await entry(item))
        return { type: 'section', id: crypto.randomUUID(), title, items: made }
      }
      const [title, text = ''] = [one].flat()
      const { id } = await api.manuscript.create(dir, { blocks: text.split('\n').map((t: string) => ({ runs: [{ t }] })), notes: [], textures: [], footnotes: [] })
      const { words, chars, tight } = await api.manuscript.chapter(dir, id)
      return { type: 'chapter', id, title, words, chars, tight }
    }
    const tree = []
    for (const one of plan) tree.push(await entry(one))
    const read = await api.manuscript.read(dir)
    await api.manuscript.write(dir, tree, null, [], { tree: read.tree, mtime: read.mtime })
    api.library.pick(project.dir)
    return dir
  }, join(program.data, 'books'), plan as Plan[], lang, kind)
  await program.shown('working')
  const page = program.page('working')
  await page.waitFor(lang => document.documentElement.lang === lang && document.querySelector('[data-book]'), lang)
  // A tile painted anew between press and release is not clicked.
  await until('the desk', async () => {
    await page.run(() => document.querySelector<HTMLElement>('[data-book]')?.click())
    return page.run(() => document.querySelector('.view[data-view="manuscript"]:not([hidden])') !== null)
  })
  await page.waitFor(() => document.querySelector('.tnode.open') && document.querySelector('.stack p[data-block]'))
  return { program, page, dir }
}

/** The tree as it is drawn, a section's entries in brackets: `A S(B C)`. */
export const outline = (page: Hands): Promise<string> => page.run(() => {
  const read = (boxes: Iterable<Element>): string => [...boxes].flatMap(box => {
    const row = box.matches('.tgroup') ? box.firstElementChild! : box
    if (!row.matches('.tnode')) return []
    const name = row.querySelector('.tlabel')?.textContent ?? '…'
    return row === box ? name : `${name}(${read([...box.children].slice(1))})`
  }).join(' ')
  return read(document.querySelector('.side')!.children)
})

/** Waits until something reads as it should, and says what it read where it never does. */
export async function comes(read: () => Promise<unknown>, wanted: unknown): Promise<void> {
  let seen: unknown
  await until(String(wanted), async () => isDeepStrictEqual(seen = await read(), wanted)).catch(() => assert.deepEqual(seen, wanted))
}

/** The order and every chapter's text as they lie on the disk: `A:text S(B:text)`. */
export const onDisk = (page: Hands, dir: string): Promise<string> => page.run(async dir => {
  const { api } = window as any
  const said = async (nodes: any[]): Promise<string> => (await Promise.all(nodes.map(async ({ title, id, items }) => {
    if (items) return `${title}(${await said(items)})`
    const { doc } = await api.manuscript.chapter(dir, id)
    return `${title}:${doc.blocks.map((block: any) => block.runs.map((run: any) => run.t).join('')).join('/')}`
  }))).join(' ')
  return said((await api.manuscript.read(dir)).tree)
}, dir)

/** Where an author finds an entry by its name, from the top of its row (0) to its foot (1). */
export const rowAt = (page: Hands, name: string, height = 0.5): Promise<[number, number]> => page.waitFor((name, height) => {
  const row = [...document.querySelectorAll('.tnode')].find(one => one.querySelector('.tlabel')?.textContent === name)
  if (!row) return null
  row.scrollIntoView({ block: 'nearest' })
  const box = row.getBoundingClientRect()
  return [box.left + box.width / 2, box.top + box.height * height] as [number, number]
}, name, height)

/** Picks entries of the menu that stands, one in another, by their words. */
export async function pickMenu(page: Hands, ...labels: string[]): Promise<void> {
  for (const label of labels) {
    await page.click(await page.waitFor(label => {
      const entry = [...document.querySelectorAll('.fl-entry')].find(one => one.querySelector('.fl-label')?.textContent === label)
      const box = entry?.getBoundingClientRect()
      return box?.width ? [box.left + box.width / 2, box.top + box.height / 2] as [number, number] : null
    }, label))
  }
}

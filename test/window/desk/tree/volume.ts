import { join } from 'node:path'
import type { TestContext } from 'node:test'
import type { Hands } from '../../../kit/hands'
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
  await page.click('[data-book]')
  await page.waitFor(() => document.querySelector('.tnode.open') && document.querySelector('.stack p[data-block]'))
  return { program, page, dir }
}

import type { Plain } from '../../../common/port'
import { isRow, type Row } from '../../../common/row'
import type { Act } from '../host'
import { askWorking } from './asking'

// Where the author stands, for the acts that need to know. Its folders stay in this process: no add-on is told one.

const folder = (value: unknown): string | null => typeof value === 'string' && value ? value : null

/** Asks the working window for an act, and refuses where it says nothing. */
async function asked(act: Act, want = 'place', offer?: Plain, limit?: number): Promise<Row> {
  const said = await askWorking(want, offer, limit)
  if (!isRow(said)) throw new Error(`addon:${act} cannot be answered: the window did not say where it stands`)
  return said
}

/** What the working window answers an act that needs an open volume, with the volume's folder as `book`. */
export async function askedInBook(act: Act, want?: string, offer?: Plain, limit?: number): Promise<Row & { book: string }> {
  const said = await asked(act, want, offer, limit)
  const book = folder(said.book)
  if (!book) throw new Error(`addon:${act} cannot be answered: no book is open`)
  return { ...said, book }
}

/** The folder of the open project. */
export async function openProject(act: Act): Promise<string> {
  const project = folder((await asked(act)).project)
  if (!project) throw new Error(`addon:${act} cannot be answered: no project is open`)
  return project
}

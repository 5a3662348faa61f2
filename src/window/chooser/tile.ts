import { basename } from '../../common/names'
import type { ProjectSummary } from '../../common/records'
import { el, number, relativeTime, t, tileFoot } from '../page'
import { card, face, signFace, type CardDeeds } from '../working/volumes/card'

/** What a project is called: a broken one has no record to say it, so its folder does. */
export const nameOf = ({ dir, broken, name }: ProjectSummary): string => broken ? basename(dir) : name

/** The folder by which a project is told from those that bear its name, as a backup from the book it was taken of. */
function ownFolder({ dir, broken, name }: ProjectSummary, projects: readonly ProjectSummary[]): string | undefined {
  const foldersOf = (path: string) => path.split(/[\\/]/).filter(Boolean).reverse()
  const namesakes = broken ? [] : projects.filter(other => !other.broken && other.name === name && other.dir !== dir).map(other => foldersOf(other.dir))
  return namesakes.length ? foldersOf(dir).find((folder, at) => namesakes.every(other => other[at] !== folder)) ?? basename(dir) : undefined
}

/** The second line of a project's tile. A single book is the project itself and not worth counting. */
function metaOf(project: ProjectSummary, projects: readonly ProjectSummary[]): string {
  const { broken, books, modified } = project
  if (broken) return t(`library.broken.${broken}`)
  return [ownFolder(project, projects), books > 1 && t('library.parts', { count: number(books) }), modified && relativeTime(modified)].filter(Boolean).join(' · ')
}

/** The tile of one of the library's projects. */
export function tile(project: ProjectSummary, projects: readonly ProjectSummary[], deeds: CardDeeds): HTMLElement {
  const { dir, broken, cover, id } = project
  const made = card(deeds)
  const name = nameOf(project)
  made.dataset.dir = dir
  made.classList.toggle('broken', Boolean(broken))
  made.append(
    broken ? signFace('folder_off') : face(cover, name),
    el('span', 'pname', name),
    broken ? el('span', 'pmeta', metaOf(project, projects)) : tileFoot(metaOf(project, projects), id),
  )
  return made
}

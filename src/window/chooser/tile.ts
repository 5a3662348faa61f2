import { basename } from '../../common/names'
import type { ProjectSummary } from '../../common/records'
import { el, number, relativeTime, t, tileFoot } from '../page'
import { card, face, signFace, type CardDeeds } from '../working/volumes/card'

/** What a project is called: a broken one has no record to say it, so its folder does. */
export const nameOf = ({ dir, broken, name }: ProjectSummary): string => broken ? basename(dir) : name

/** The second line of a project's tile. A single book is the project itself and not worth counting. */
function metaOf({ broken, books, modified }: ProjectSummary): string {
  if (broken) return t(`library.broken.${broken}`)
  return [books > 1 && t('library.parts', { count: number(books) }), modified && relativeTime(modified)].filter(Boolean).join(' · ')
}

export function tile(project: ProjectSummary, deeds: CardDeeds): HTMLElement {
  const { dir, broken, cover, id } = project
  const made = card(deeds)
  const name = nameOf(project)
  made.dataset.dir = dir
  made.classList.toggle('broken', Boolean(broken))
  made.append(
    broken ? signFace('folder_off') : face(cover, name),
    el('span', 'pname', name),
    broken ? el('span', 'pmeta', metaOf(project)) : tileFoot(metaOf(project), id),
  )
  return made
}

import { citedSources, citeEntry } from '../../../common/cite'
import { citedIn } from '../../../common/editor'
import { chapterIds } from '../../../common/tree'
import { sourcesTitleKey } from '../../../common/typeset'
import { t } from '../../page'
import { bibliographyNode, paperInto } from '../../pour'
import { tree } from '../order'
import { bodyOf, typesetHeld } from '../sheets'
import { desk } from '../state'
import { citeStyleNow } from './citations'
import { shelf } from './sources'
import './bibliography.css'

// The list of sources under the volume's last chapter, as the book will end with it. It is no sheet of the chapter: a pour takes it
// off first and the next fitting of the paper draws it again.

const LEAF = ':scope > .bibliography, :scope > .sheet > .sheet-body > .bibflow'

export function bibliographyOff(): void {
  for (const leaf of desk.view.stack.querySelectorAll(LEAF)) leaf.remove()
}

export function bibliographyOn(): void {
  bibliographyOff()
  const { openDoc, shownDocId, stack, pages, citedElsewhere } = desk.view
  if (!openDoc || !pages.length || chapterIds(tree.chapterTree).at(-1) !== shownDocId) return
  const order = typesetHeld?.sourcesOrder as string | undefined
  const cited = citedSources([new Map(citedElsewhere.map(id => [id, 1])), citedIn(openDoc)], shelf, order)
  if (!cited.length) return
  const ownPage = typesetHeld?.sourcesOwnPage !== false
  const leaf = bibliographyNode(t(sourcesTitleKey(typesetHeld)), cited.map(source => citeEntry(source, citeStyleNow())), ownPage)
  if (!ownPage) {
    bodyOf(stack.childElementCount - 1)?.append(leaf)
    return
  }
  leaf.dataset.page = (stack.lastElementChild as HTMLElement).dataset.page ?? '0'
  paperInto(leaf)
  stack.append(leaf)
}

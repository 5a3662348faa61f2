import type { VolumeKind } from '../../../common/records'
import { addonImports, carriesFile, el, hovered, run, showNoWord, t, wordPaths } from '../../page'
import { signFace } from './card'
import { importAsNew } from './opening'

// Documents dropped beside the tiles become a volume of their own. While the pointer still holds them, a ghost of a tile
// stands where that volume will: at the end of its kind.

const ghost = el('div', 'pcard ghost')
let ghostKind: VolumeKind | null = null
/** The folded category that was opened for the ghost. */
let peeked: HTMLElement | null = null

/** The kind whose place the pointer is over; anywhere outside the binders that is a book. */
export const kindAt = (event: Event): VolumeKind =>
  (event.target as Element).closest('[data-cat="binders"]') ? 'binder' : 'book'

const overTile = (event: Event) => Boolean((event.target as Element).closest('[data-book]'))

function showGhost(kind: VolumeKind): boolean {
  const category = document.querySelector<HTMLElement>(`.cats [data-cat="${kind}s"]`)
  if (!category) return false
  if (peeked !== category) unpeek()
  if (category.dataset.shut === 'true') {
    category.dataset.shut = 'false'
    peeked = category
  }
  if (ghostKind !== kind) {
    ghostKind = kind
    ghost.replaceChildren(signFace('download', 'cover new'), el('span', 'pname', t('books.dropNew', null, kind)))
  }
  const grid = category.querySelector('.grid')!
  if (ghost.parentElement !== grid) grid.append(ghost)
  return true
}

function hideGhost(): void {
  ghost.remove()
  unpeek()
  ghostKind = null
}

function unpeek(): void {
  if (peeked) peeked.dataset.shut = 'true'
  peeked = null
}

/** Lets documents drop on the view; a tile takes its own. */
export function acceptDocuments(view: HTMLElement): void {
  view.addEventListener('dragover', event => {
    if (!carriesFile(event) || overTile(event)) return hideGhost()
    const { word, unsure } = hovered(event)
    const shown = word > 0 && showGhost(kindAt(event))
    if (!shown) hideGhost()
    // Without a type the extension decides, and that is known only at the drop.
    if (!shown && !unsure && !addonImports()) return
    event.preventDefault()
    event.dataTransfer!.dropEffect = 'copy'
  })
  view.addEventListener('dragleave', ({ relatedTarget }) => {
    if (!view.contains(relatedTarget as Node | null)) hideGhost()
  })
  view.addEventListener('drop', event => {
    const kind = ghostKind ?? ((hovered(event).unsure || addonImports()) && !overTile(event) ? kindAt(event) : null)
    if (!kind || !carriesFile(event)) return
    event.preventDefault()
    hideGhost()
    void run('Importing as a new volume', wordPaths(event.dataTransfer!.files)
      .then(paths => paths.length ? importAsNew(kind, paths) : showNoWord()))
  })
}

import { citeSorted, sourceHides, sourceKey, type Source } from '../../../common/cite'
import type { Place } from '../../../common/editor'
import type { SourceRecord } from '../../../common/records'
import { api, askDialog, run, showStrip, t } from '../../page'
import { trimFloating, type FloatingItem } from '../../page/floating'
import { state } from '../../working'
import { desk } from '../state'
import { backOverSpace, following } from '../writing'
import { layCitation, swapCite } from './citations'
import { openAtCaret } from './citationsfield'
import { loadSources, shelf } from './sources'

// The sources offered at the caret. No source has one of these ids.
const FIND = 'find'
const NEW = 'new'

/** Offers the project's sources, to cite one at a place or to have a citation name another one. */
export function askSource(place: Place, cite?: string, listed = false): void {
  if (!desk.view.openDoc) return
  const at = backOverSpace(place)
  const take = (source: string, here = at) => cite ? swapCite(cite, source) : layCitation(here, source, listed)
  const offered = citeSorted([...shelf.values()])
  const hidden = (typed: string) => offered.filter(source => sourceHides(source, typed)).map(({ id }) => id)
  const label = t('source.search')
  const items: FloatingItem[] = [
    { id: FIND, field: true, label, placeholder: label, onType: typed => trimFloating(hidden(typed)) },
    { separator: true },
    { id: NEW, icon: 'add', label: t('source.new') },
    ...offered.length ? [{ separator: true } as const] : [],
    ...offered.map(source => ({ id: source.id, icon: 'quick_reference_all', label: sourceKey(source) })),
  ]
  openAtCaret(items, picked => {
    if (picked === NEW) return void run('Entering a source', makeSource(at, take))
    const typed = picked.startsWith(`${FIND}:`) ? picked.slice(FIND.length + 1) : null
    const id = typed === null ? picked : offered.find(source => !sourceHides(source, typed))?.id
    if (id && shelf.has(id)) take(id)
  })
}

/** Has the author enter a source, and cites it. */
async function makeSource(at: Place, take: (source: string, at: Place) => void): Promise<void> {
  const project = state.project?.dir
  const { view } = desk
  const doc = view.openDoc
  if (!project || !doc) return
  const placeIn = following(at)
  let made = null as Source | null
  for (let saved: boolean | null = false; saved === false;) {
    // What could not be saved comes back into the form.
    made = await askDialog('source', { ...made && { source: made, fresh: true } })
    if (!made) return
    saved = await api.sources.save(project, made as unknown as SourceRecord)
    if (!saved) showStrip('strip.sourceBroke')
    if (saved === null) return
  }
  await loadSources(project, true)
  // The place is one of this chapter and of no other.
  if (desk.view === view && view.openDoc === doc) take(made!.id, placeIn(doc))
}

import { citeSorted, sourceHides, sourceKey, type Source } from '../../../common/cite'
import type { Place } from '../../../common/editor'
import type { SourceRecord } from '../../../common/records'
import { api, askDialog, showStrip, t } from '../../page'
import { trimFloating } from '../../page/floating'
import { state } from '../../working'
import { desk } from '../state'
import { backOverSpace, following } from '../writing'
import { layCitation, swapCite } from './citations'
import { openAtCaret } from './citationsfield'
import { loadSources, shelf } from './sources'

/** Offers the project's sources, to cite one at a place or to have a citation name another one. */
export function askSource(place: Place, cite?: string, listed = false): void {
  if (!desk.view.openDoc) return
  const at = backOverSpace(place)
  const take = (source: string, here = at) => cite ? swapCite(cite, source) : layCitation(here, source, listed)
  // Another window may have taken it off the shelf while the list stood.
  const cited = (source: string) => { if (shelf.has(source)) take(source) }
  const offered = citeSorted([...shelf.values()])
  const hidden = (typed: string) => offered.filter(source => sourceHides(source, typed)).map(({ id }) => id)
  const label = t('source.search')
  openAtCaret([
    {
      field: true, label, placeholder: label, onType: typed => trimFloating(hidden(typed)),
      act(typed) {
        const first = offered.find(source => !sourceHides(source, typed))
        if (first) cited(first.id)
      },
    },
    { separator: true },
    { id: 'new', icon: 'add', label: t('source.new'), act: () => makeSource(at, take) },
    ...offered.length ? [{ separator: true } as const] : [],
    ...offered.map(source => ({ id: source.id, icon: 'quick_reference_all', label: sourceKey(source), act: () => cited(source.id) })),
  ])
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

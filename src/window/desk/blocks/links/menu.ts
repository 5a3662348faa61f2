import { footOf, setMark, type Place } from '../../../../common/editor'
import { t } from '../../../page'
import type { FloatingItem } from '../../../page/floating'
import { rooms } from '../../rooms'
import { desk } from '../../state'
import { onStack } from '../../views'
import { applyAside, domPlace } from '../../writing'
import { placeOfHost } from '../hosts'
import { askChapterLink, goChapter } from './laying'
import { linkSpan, type LinkHere } from './spans'

// What is offered over a link and over a citation, and what a click on a link does.

function linkRows(span: LinkHere): FloatingItem[] {
  const { from, to, omit } = span
  const mark = (marks: Record<string, true | null>) => applyAside(from, to, () => { for (const [name, value] of Object.entries(marks)) setMark(desk.view.openDoc!, from, to, name, value) })
  return [
    { id: 'link:out', icon: omit ? undefined : 'check', label: t('link.out'), act: () => mark({ x: omit ? null : true }) },
    { id: 'link:again', icon: 'edit', label: t('link.again'), act: () => askChapterLink(from, span) },
    { separator: true },
    { id: 'link:off', icon: 'remove', label: t('link.off'), act: () => mark({ j: null, x: null }) },
  ]
}

/** The rows of a citation by its footnote's id, the place of its anchor, and whether it gives the source's sense alone. */
function citeRows(id: string, at: Place, paraphrase: boolean): FloatingItem[] {
  return [
    // Where the style writes no word in front of such a citation, the mark would show nowhere.
    ...rooms.footnotes.citeCf() ? [{ id: 'cite:paraphrase', icon: paraphrase ? 'check' : undefined, label: t('cite.paraphrase'), act: () => rooms.footnotes.paraphraseCite(id) }] : [],
    { id: 'cite:again', icon: 'quick_reference_all', label: t('cite.again'), act: () => rooms.footnotes.askSource(at, id) },
    { id: 'cite:spot', icon: 'edit', label: t('cite.spot'), act: () => rooms.footnotes.askSpot(id) },
    { separator: true },
    { id: 'cite:off', icon: 'remove', label: t('cite.off'), act: () => rooms.footnotes.citeOff(id, at) },
  ]
}

const linkUnder = (node: Element) => node.closest<HTMLElement>('.chapterlink')

export function linkMenu(node: Element): FloatingItem[] | null {
  const link = linkUnder(node)
  const place = link && domPlace(link, 0)
  const span = place && linkSpan(place, link.dataset.chapter!)
  return span && linkRows(span)
}

export function citeMenu(node: Element): FloatingItem[] | null {
  const mark = node.closest<HTMLElement>('[data-foot]')
  const at = mark && placeOfHost(mark)
  const entry = at ? footOf(desk.view.openDoc!, mark.dataset.foot!) : null
  return at && entry?.cite ? citeRows(entry.id, at, entry.cite.paraphrase === true) : null
}

// The caret never lands inside a link.
onStack('mousedown', event => { if (linkUnder(event.target as Element)) event.preventDefault() })
onStack('click', event => {
  const link = linkUnder(event.target as Element)
  if (!link) return
  event.preventDefault()
  goChapter(link.dataset.chapter!)
})

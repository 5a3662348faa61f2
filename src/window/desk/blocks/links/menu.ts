import { footOf, setMark, type Place } from '../../../../common/editor'
import { t } from '../../../page'
import type { FloatingItem } from '../../../page/floating'
import { rooms } from '../../rooms'
import { desk } from '../../state'
import { onStack } from '../../views'
import { applyAside, domPlace } from '../../writing'
import { placeOfHost } from '../hosts'
import type { SheetMenu } from '../menu'
import { askChapterLink, goChapter } from './laying'
import { linkSpan, type LinkHere } from './spans'

// What is offered over a link and over a citation, and what a click on a link does.

export function linkItems({ omit }: LinkHere): FloatingItem[] {
  return [
    { id: 'link:out', icon: omit ? undefined : 'check', label: t('link.out') },
    { id: 'link:again', icon: 'edit', label: t('link.again') },
    { separator: true },
    { id: 'link:off', icon: 'remove', label: t('link.off') },
  ]
}

export function tookLink(span: LinkHere, picked: string): void {
  const { from, to, omit } = span
  const doc = desk.view.openDoc!
  if (picked === 'link:out') applyAside(from, to, () => setMark(doc, from, to, 'x', omit ? null : true))
  else if (picked === 'link:again') askChapterLink(from, span)
  else if (picked === 'link:off') applyAside(from, to, () => { for (const mark of ['j', 'x']) setMark(doc, from, to, mark, null) })
}

/** A drawn citation: its footnote's id, the place of its anchor, and whether it gives the source's sense alone. */
export interface CiteHere { id: string; at: Place; paraphrase: boolean }

export function citeItems({ paraphrase }: CiteHere): FloatingItem[] {
  return [
    // Where the style writes no word in front of such a citation, the mark would show nowhere.
    ...rooms.footnotes.citeCf() ? [{ id: 'cite:paraphrase', icon: paraphrase ? 'check' : undefined, label: t('cite.paraphrase') }] : [],
    { id: 'cite:again', icon: 'quick_reference_all', label: t('cite.again') },
    { id: 'cite:spot', icon: 'edit', label: t('cite.spot') },
    { separator: true },
    { id: 'cite:off', icon: 'remove', label: t('cite.off') },
  ]
}

export function tookCite({ id, at }: CiteHere, picked: string): void {
  if (picked === 'cite:paraphrase') rooms.footnotes.paraphraseCite(id)
  else if (picked === 'cite:again') rooms.footnotes.askSource(at, id)
  else if (picked === 'cite:spot') rooms.footnotes.askSpot(id)
  else if (picked === 'cite:off') rooms.footnotes.citeOff(id, at)
}

const linkUnder = (node: Element) => node.closest<HTMLElement>('.chapterlink')

export function linkMenu(node: Element): SheetMenu | null {
  const link = linkUnder(node)
  const place = link && domPlace(link, 0)
  const span = place && linkSpan(place, link.dataset.chapter!)
  return span && { items: linkItems(span), onPick: picked => tookLink(span, picked) }
}

export function citeMenu(node: Element): SheetMenu | null {
  const mark = node.closest<HTMLElement>('[data-foot]')
  const at = mark && placeOfHost(mark)
  const entry = at ? footOf(desk.view.openDoc!, mark.dataset.foot!) : null
  if (!at || !entry?.cite) return null
  const span = { id: entry.id, at, paraphrase: entry.cite.paraphrase === true }
  return { items: citeItems(span), onPick: picked => tookCite(span, picked) }
}

// The caret never lands inside a link.
onStack('mousedown', event => { if (linkUnder(event.target as Element)) event.preventDefault() })
onStack('click', event => {
  const link = linkUnder(event.target as Element)
  if (!link) return
  event.preventDefault()
  goChapter(link.dataset.chapter!)
})

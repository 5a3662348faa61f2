/*
 * Draws the list of panels and the description of the one being read, both from the shared state.
 * A pointer press hands an entry to carry, while a click goes to read and, from the keyboard, also
 * to lay. Those change the state, which calls the painters registered in layList, so the handlers
 * touch no markup themselves.
 */
import { el, iconSpan, t } from '../../page'
import { carry } from './dragging'
import { aboutOf, all, lay, makers, nameOf, onChange, read, reading, row } from './state'

// Every panel there is, and what the one looked at is for.

const list = el('div', 'panellist')
const about = el('div', 'panelabout')

function entryOf(id: string): HTMLElement {
  const entry = el('button', 'panelentry')
  entry.type = 'button'
  entry.dataset.id = id
  entry.setAttribute('aria-pressed', String(id === reading))
  // Only marked, not disabled, so a panel already in the rail can still be focused and clicked to
  // read about it.
  entry.setAttribute('aria-disabled', String(row.includes(id)))
  entry.append(iconSpan(all.get(id)!.icon), el('span', '', nameOf(id)))
  return entry
}

function paintList(): void {
  const { scrollTop } = list
  // Every entry is replaced below, so the focus is remembered by panel id and the scroll position
  // by number, and both are put back afterwards.
  const held = (document.activeElement as HTMLElement | null)?.dataset.id
  const had = list.contains(document.activeElement)
  const groups = { ofProgram: [] as string[], ofAddons: [] as string[] }
  for (const [id, { from }] of all) groups[from === 'program' ? 'ofProgram' : 'ofAddons'].push(id)
  list.replaceChildren(...Object.entries(groups).filter(([, ids]) => ids.length).map(([name, ids]) => {
    const group = el('div', 'panelgroup')
    group.append(el('h3', 'panelgrouphead', t(`dialog.panels.${name}`)), ...ids.map(entryOf))
    return group
  }))
  list.scrollTop = scrollTop
  if (had && held) list.querySelector<HTMLElement>(`[data-id="${CSS.escape(held)}"]`)?.focus({ preventScroll: true })
}

function paintAbout(): void {
  const panel = reading === null ? undefined : all.get(reading)
  if (!panel) return about.replaceChildren(el('p', 'hint', t('dialog.panels.how')))
  const name = el('p', 'panelname')
  name.append(iconSpan(panel.icon), el('span', '', nameOf(reading!)))
  about.replaceChildren(name, el('p', '', aboutOf(reading!)))
  if (panel.from === 'program') return
  const from = el('p', 'panelfrom')
  from.append(iconSpan('extension'), el('span', '', t('dialog.panels.from')), el('b', '', makers[panel.from] ?? panel.from))
  about.append(from)
}

const idAt = ({ target }: Event) => (target as Element).closest<HTMLElement>('[data-id]')?.dataset.id
list.addEventListener('pointerdown', event => {
  const id = idAt(event)
  // A panel already in the rail is not carried from here, which keeps its id from landing there
  // twice.
  if (id && !row.includes(id)) carry(event, id, null)
})
list.addEventListener('click', event => {
  const id = idAt(event)
  if (!id) return
  read(id)
  // A pointer drags; only a key lays a panel in by itself.
  if (!event.detail && !row.includes(id)) lay([...row, id])
})

/** A heading over its card. */
export function group(key: string, card: HTMLElement): HTMLElement {
  const section = el('section', 'panelpart')
  section.append(el('h2', 'cardtitle', t(`dialog.panels.${key}`)), card)
  return section
}

export function layList(): HTMLElement[] {
  // Registered once per call and run in this order; nothing is drawn until paintAll.
  onChange(paintList)
  onChange(paintAbout)
  about.setAttribute('aria-live', 'polite')
  return [group('all', list), group('about', about)]
}

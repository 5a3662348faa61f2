import { panelText, railShown, type Panel } from '../../../common/panels'
import { el, iconSpan, t } from '../../page'
import { panels, settings } from '../../working'
import { sideColumn, sideLocked } from '../column'
import { hole, panelBoxes, rail, tune, zone } from './parts'
import { placePanel } from './surface'

// Which panel the side column shows, and the rail by which the author chooses it.

/** Chosen afresh in every run of the program. */
let panelNow: string | null = null
/** A panel opened by its command though the author has taken it out of the rail. */
let unlaid: string | null = null
/** What takes the keyboard where one of the program's own panels opens. */
const fields = new Map<string, () => void>()

export const column = sideColumn({
  inner: panelBoxes, setting: 'annexWidth', label: 'annex.width', wider: 'ArrowLeft', shutClass: 'annexshut', property: '--panelw',
  widthAt: x => rail.getBoundingClientRect().left - x,
  painted: paintPanels,
})
panelBoxes.before(column.handle)

/**
 * The box of one of the program's own panels. It is hidden while the panel is not shown and never emptied, so a panel
 * keeps what stands in it; `focus` gives its field the keyboard.
 */
export function ownPanel(id: string, focus: () => void): HTMLElement {
  const box = el('section', 'panel')
  box.dataset.panel = id
  box.hidden = true
  fields.set(id, focus)
  panelBoxes.append(box)
  return box
}

const textOf = (panel: Panel) => panelText(panel, 'label', t)

/** Shows the panel that is chosen, and the rail. Where the chosen one has gone, the first of the rail takes its place. */
export function paintPanels(): void {
  const shown = railShown(settings.panels, panels)
  if (panelNow === null || !panels.has(panelNow) || !(shown.includes(panelNow) || panelNow === unlaid)) panelNow = shown[0] ?? null
  const open = column.isOpen() ? panelNow : null
  const panel = open === null ? undefined : panels.get(open)
  const foreign = panel && panel.from !== 'program'
  hole.dataset.panel = foreign ? open! : ''
  if (foreign) hole.setAttribute('aria-label', textOf(panel))
  for (const box of panelBoxes.querySelectorAll<HTMLElement>(':scope > [data-panel]')) {
    box.hidden = open === null || box.dataset.panel !== open
    const own = panels.get(box.dataset.panel!)
    if (own) box.setAttribute('aria-label', textOf(own))
  }
  paintRail(shown, open)
  placePanel()
}

let drawn = ''

function paintRail(shown: readonly string[], open: string | null): void {
  const rows = shown.map(id => ({ id, said: textOf(panels.get(id)!), icon: panels.get(id)!.icon, foreign: panels.get(id)!.from !== 'program' }))
  const key = JSON.stringify(rows)
  // A button pressed or focused outlasts a paint.
  if (key !== drawn) zone.replaceChildren(...rows.map(panelButton))
  drawn = key
  for (const button of zone.querySelectorAll<HTMLElement>('button')) {
    button.setAttribute('aria-pressed', String(button.dataset.panel === open))
    button.tabIndex = sideLocked() ? -1 : 0
  }
  tune.tabIndex = sideLocked() ? -1 : 0
}

function panelButton({ id, said, icon, foreign }: { id: string; said: string; icon: string; foreign: boolean }): HTMLElement {
  const button = el('button', 'railbtn')
  button.type = 'button'
  button.dataset.panel = id
  button.setAttribute('aria-label', said)
  if (foreign) button.dataset.tip = said
  button.append(iconSpan(icon))
  return button
}

// The caret stays in the text, unless the panel has a field of its own to write in.
zone.addEventListener('mousedown', event => event.preventDefault())
zone.addEventListener('click', ({ target }) => {
  const id = (target as Element).closest<HTMLElement>('[data-panel]')?.dataset.panel
  if (!id || sideLocked()) return
  if (column.isOpen() && panelNow === id) column.setOpen(false)
  else openPanel(id)
})

/** Opens the side column on a panel, with the keyboard in its field; false while the columns are locked. */
export function openPanel(id: string): boolean {
  if (sideLocked()) return false
  const stood = column.isOpen() && panelNow === id
  panelNow = id
  unlaid = railShown(settings.panels, panels).includes(id) ? null : id
  if (!stood) column.setOpen(true)
  fields.get(id)?.()
  return true
}

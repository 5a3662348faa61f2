import { api, capped, el, iconSpan, run } from '../page'
import { paintRail } from './paint'
import { rooms } from './rooms'
import { state, takePanels } from './state'
import { goBack, goto } from './views'

// The rail at the window's left edge: the shelf on top, the add-ons' workspaces in the middle, the add-ons and the
// settings at its foot. One rule for every sign that leads to a place: pressed while one stands there, it leads back.

/** The longest title of an add-on that is shown or read out, in characters. */
export const MOST_TITLE = 40

export interface RailTool { name: string; icon: string; title: string }
interface RailEntry { owner: string; value: { icon: string; title: string } }
/** An answer of the add-on shelf. One over a shelf that was not read carries no `rail`. */
export interface ShelfAnswer { addons?: unknown; rail?: unknown; panels?: unknown; error?: { code: string } }

const railToolOf = ({ owner, value: { icon, title } }: RailEntry): RailTool => ({ name: owner, icon, title })

/** Draws the tools of the add-ons. `glow` names one that has just arrived. */
function setRailTools(tools: readonly RailTool[], glow: string | null = null): void {
  const zone = document.getElementById('railtools')!
  zone.replaceChildren(...tools.map(tool => {
    const button = toolButton(tool)
    if (tool.name === glow) {
      button.classList.add('glow')
      button.addEventListener('animationend', () => button.classList.remove('glow'))
    }
    return button
  }))
  zone.hidden = !tools.length
  paintRail()
}

function toolButton({ name, icon, title }: RailTool): HTMLElement {
  const button = el('button', 'railbtn')
  button.type = 'button'
  button.dataset.addon = name
  // A blank name would leave a screen reader with no more than "button".
  const said = capped(title.trim() || name, MOST_TITLE)
  button.setAttribute('aria-label', said)
  button.dataset.tip = said
  button.append(iconSpan(icon))
  button.addEventListener('click', () => void run('Add-on',
    state.view === 'addon' && state.addon === name ? goBack() : rooms.workspace.openAddon(name)))
  return button
}

/** The last answer that drew. */
let said: { rail: RailEntry[]; panels: { owner: string }[] | null } = { rail: [], panels: null }

/**
 * Draws the rail, the panels and the add-ons' scripts of this page from the add-on shelf. `answer` is one that was
 * just read; `again` runs standing scripts anew; `gone` names an add-on just switched off or removed, which keeps
 * nothing even where the shelf could not be read.
 */
export async function setRailFrom({ answer, glow, again = false, gone }: { answer?: ShelfAnswer; glow?: string | null; again?: boolean; gone?: string | null } = {}): Promise<void> {
  const shelf = answer ?? await rooms.addons.reload() as ShelfAnswer | undefined
  const drew = Array.isArray(shelf?.rail)
  if (drew) {
    said = { rail: shelf.rail as RailEntry[], panels: Array.isArray(shelf.panels) ? shelf.panels as { owner: string }[] : null }
    rooms.addons.tookShelf(shelf)
  } else {
    console.error('the rail could not be filled:', shelf?.error?.code ?? 'no answer')
    // A disk that hiccuped must not take every add-on's tool away.
    if (!gone) return
    const stays = ({ owner }: { owner: string }) => owner !== gone
    said = { rail: said.rail.filter(stays), panels: said.panels?.filter(stays) ?? null }
  }
  setRailTools(said.rail.map(railToolOf), glow)
  takePanels(said.panels)
  rooms.desk.paintPanels()
  if (!drew) return dropScript(gone!)
  try {
    await rooms.desk.syncEditors(again)
  } catch (fault) {
    console.error('the scripts of the add-ons did not load:', fault)
  }
}

/** Ends the script of an add-on beside the text, and has its elements drawn as words. */
export function dropScript(name: string): void {
  if (!api.editor.running().includes(name)) return
  api.editor.drop(name)
  rooms.desk.repourEditors()
}

/** Wires the program's own signs. The gear is the settings' own, since it leads to no place. */
export function watchRail(): void {
  const sign = (view: string) => document.querySelector<HTMLElement>(`.rail [data-goto="${view}"]`)!
  const press = (view: string, enter: () => unknown) =>
    sign(view).addEventListener('click', () => void run('Rail', state.view === view ? goBack() : enter()))
  press('books', () => goto('books'))
  press('addons', () => rooms.addons.openAddons())
}

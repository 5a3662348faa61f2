import { failed } from '../../../common/records'
import { BAR_FALLBACK, barNow, freeSetName, SETS_MOST, setsNow, setsToStore, toolKeep, toolShown, type ToolSetNow } from '../../../common/toolbar'
import { api, askDialog, t } from '../../page'
import { openFloating, type FloatingItem } from '../../page/floating'
import { change, rooms, settings, state } from '../../working'
import { rooms as deskRooms } from '../rooms'
import { setName } from './names'
import { toolTable } from './register'

// Which set of tools the open volume uses, and the way into the dialog that arranges them. The sets belong to the machine, the
// choice to the volume.

const setInUse = (): string => String(state.book?.toolset ?? BAR_FALLBACK)

/** How many volumes of the project stand on each set. */
function usesNow(): Record<string, number> {
  const uses: Record<string, number> = {}
  for (const { toolset } of rooms.shelf.books()) {
    const id = String(toolset ?? BAR_FALLBACK)
    uses[id] = (uses[id] ?? 0) + 1
  }
  return uses
}

/** Lets the author arrange the tools, and stores the sets once that is confirmed. `naming` is a set just made, which opens in its name field. */
export async function fitTools(sets = setsNow(settings.toolsets), naming: string | null = null): Promise<void> {
  // Add-ons may come and go while the author arranges.
  const table = toolTable
  const answer = await askDialog('tools', {
    uses: usesNow(), using: setInUse(), naming, tools: table,
    sets: sets.map(set => ({ ...set, tools: toolShown(set.tools, table), box: toolShown(set.box, table) })),
  })
  if (!answer?.sets) return
  // The tools of an add-on that is switched off were not shown, and keep their places.
  await change('toolsets', setsToStore(answer.sets.map(set => {
    const old = sets.find(({ id }) => id === set.id)
    return old ? { ...set, tools: toolKeep(set.tools, old.tools, table), box: toolKeep(set.box, old.box, table) } : set
  })))
}

/** Makes a set with the toolbar of the one in use. Whoever dismisses the dialog has made none. */
function newSet(): Promise<void> {
  const sets = setsNow(settings.toolsets)
  const { tools } = sets.find(({ id }) => id === setInUse()) ?? sets[0]
  const made = { id: crypto.randomUUID(), named: true, name: freeSetName(t('toolset.fresh'), sets.map(setName)), tools, box: barNow(null, null, 'box') }
  return fitTools([...sets, made], made.id)
}

async function useSet(id: string): Promise<void> {
  const { book } = state
  if (!book || id === setInUse()) return
  const toolset = id === BAR_FALLBACK ? null : id
  if (failed(await api.books.set(book.dir, { toolset }))) return
  book.toolset = toolset
  deskRooms.tools.paintToolbar()
}

/** The menu of the toolbar, on its tools and beside them. */
export function openSets(event: MouseEvent): void {
  event.preventDefault()
  const sets = setsNow(settings.toolsets)
  const rowOf = (set: ToolSetNow) => ({ id: `set:${set.id}`, label: setName(set), icon: set.id === setInUse() ? 'check' : undefined, act: () => useSet(set.id) })
  const own = sets.filter(set => set.named).map(rowOf)
  const items: FloatingItem[] = [...sets.filter(set => !set.named).map(rowOf), ...own.length ? [{ separator: true } as const, ...own] : []]
  if (sets.length < SETS_MOST) items.push({ separator: true }, { id: 'newSet', label: t('menu.newSet'), icon: 'add', act: newSet })
  openFloating({
    x: event.clientX, y: event.clientY,
    items: [{ id: 'sets', label: t('menu.sets'), icon: 'style', items }, { id: 'tools', label: t('menu.tools'), icon: 'tune', act: () => fitTools() }],
  })
}

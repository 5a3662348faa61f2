import type { DataForm, Clicked, ElementStand } from '../../common/elements'
import { elementKindAdd, elementKindDrop } from '../../common/elements'
import type { Json } from '../../common/editor'
import { api } from '../page/api'

// The kinds of element that add-ons bring into a window that pours. Their scripts run in worlds of their own; this sets them
// against the main process's word on who may run, and lays what they define beside the program's own kinds.

/** What is this window's own: the desk pours again and tells an add-on of clicks, a window without an author does neither. */
export interface KindHost {
  /** Pours what stands on the paper again. */
  repour?(): unknown
  /** An element as its add-on knows it; null where it stands in no chapter. */
  listed?(entry: Clicked, host: HTMLElement): Record<string, unknown> | null
}

let home: KindHost = {}
const addonKinds = new Map<string, Set<string>>()
let pending: ReturnType<typeof setTimeout> | undefined

function repourNow(): void {
  clearTimeout(pending)
  pending = undefined
  home.repour?.()
}

/**
 * A turn later: kinds defined one after another cost one pour, their hooks stand by then, and a pour that a failing hook broke
 * off is over.
 */
function repourSoon(): void {
  clearTimeout(pending)
  pending = setTimeout(repourNow)
}

function layKind(addon: string, name: string, about: Record<string, unknown>): void {
  const id = `${addon}/${name}`
  const call = (hook: string, ...given: unknown[]) => api.editor.call(addon, `element:${name}:${hook}`, ...given)
  elementKindAdd<HTMLElement, HTMLElement>(id, {
    stand: about.stand as ElementStand,
    data: about.data as DataForm,
    draw(box, data) {
      call('draw', box, data)
      // A hook that fails has its add-on dropped, and the element's words are drawn instead.
      if (!api.editor.running().includes(addon)) throw new Error(`${id} threw while it drew`)
    },
    text(data: Json | undefined) {
      const said = call('text', data)
      if (typeof said !== 'string') throw new Error(`${id} said no text`)
      return said
    },
    ...about.click ? {
      click(entry: Clicked, host: HTMLElement) {
        const listed = home.listed?.(entry, host)
        if (listed) call('click', listed)
      },
    } : {},
  })
  const kinds = addonKinds.get(addon) ?? new Set()
  addonKinds.set(addon, kinds.add(id))
  repourSoon()
}

/** Hears of the kinds that add-ons define, for as long as the window stands. */
export function watchKinds(host: KindHost = {}): void {
  home = host
  api.editor.onKind(layKind)
  api.editor.onGone(addon => {
    for (const id of addonKinds.get(addon) ?? []) elementKindDrop(id)
    addonKinds.delete(addon)
  })
  api.editor.onFault(repourSoon)
}

/** Has exactly those add-ons run here that the main process names; `again` runs standing ones anew. Answers whether anything changed. */
export async function syncEditors(again = false): Promise<boolean> {
  const names = await api.editor.names()
  const running = new Set(api.editor.running())
  const gone = [...running].filter(addon => !names.includes(addon))
  for (const addon of gone) api.editor.drop(addon)
  let changed = gone.length > 0
  for (const addon of names) {
    const ran = running.has(addon)
    if (ran && !again) continue
    const runs = await api.editor.load(addon)
    if (!runs && ran) api.editor.drop(addon)
    changed ||= runs || ran
  }
  if (changed) repourNow()
  return changed
}

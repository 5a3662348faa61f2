import type { ElementEntry } from '../../common/editor'
import { el } from '../page/elements'
import type { Drawing } from './drawing'
import { slots } from './slots'

/** The look of what stands in an element's shadow root. */
const ELEMENT_RULES = `
:host { display: inline-block; vertical-align: baseline; text-indent: 0 }
:host([data-stand='apart']) { display: block }
:host(.picked) .drawn { background: var(--accent-soft) }
.drawn.lost { color: var(--dim); border-bottom: 1px dotted currentColor }
`

/** One sheet for every element of the window, read when the first is drawn. */
let elementSheet: CSSStyleSheet | null = null

function rules(): CSSStyleSheet {
  if (!elementSheet) {
    elementSheet = new CSSStyleSheet()
    elementSheet.replaceSync(ELEMENT_RULES)
  }
  return elementSheet
}

/** Marks a drawn node as an element of a kind, and how the kind stands where the window knows it. */
export function elementHostMark(node: HTMLElement, kind: string): void {
  node.classList.add('elementmark')
  node.dataset.kind = kind
  const known = slots.elementKindOf(kind)
  if (known) node.dataset.stand = known.stand
}

/** Makes the node of an anchor the element's host and lets its kind draw. What cannot be drawn stands as its words, never as a hole. */
export function drawElement(host: HTMLElement, kind: string, id: string, { elementEntries }: Drawing): void {
  const entry = elementEntries.get(id) ?? null
  elementHostMark(host, kind)
  host.dataset.element = id
  host.contentEditable = 'false'
  const root = host.attachShadow({ mode: 'open' })
  root.adoptedStyleSheets = [rules()]
  const box = el('span', 'drawn')
  root.append(box)
  if (!drawn(box, kind, entry)) {
    box.replaceChildren(slots.elementPlain(entry) || '…')
    box.classList.add('lost')
  }
}

function drawn(box: HTMLElement, kind: string, entry: ElementEntry | null): boolean {
  const draw = slots.elementKindOf(kind)?.draw
  if (!draw) return false
  try {
    draw(box, entry?.data, entry)
    return true
  } catch {
    return false
  }
}

import { glyph, isElement, make, type Part } from './elements'

// Parts that each show one thing, and those that put others in order. None knows where it is going to stand.

const holding = (className: string) => (part?: Part) => make('div', className, part)
const sized = (className: string, small: unknown) => small ? `${className} vsmall` : className

export const name = holding('vname')
export const note = holding('vsay')
export const count = holding('vtally')
export const badge = holding('vribbon')

const ordering = (className: string) => (...parts: Part[]) => make('div', className, ...parts)
export const line = ordering('vline')
export const stack = ordering('vstack')
/** Takes the free room of a line. */
export const gap = () => make('div', 'vgap')

/** A picture in the shape of a book's cover; without one the face is blank. */
export function cover(source?: unknown, small?: unknown): HTMLElement {
  return make('div', sized('vface', small), isElement(source) ? source : typeof source === 'string' && source ? picture(source) : null)
}

function picture(source: string): HTMLElement {
  const made = make('img', 'vfaceimg')
  made.src = source
  made.alt = ''
  made.draggable = false
  return made
}

export const icon = (symbol?: unknown, small?: unknown): HTMLElement =>
  make('div', sized('vmark', small), isElement(symbol) ? symbol : glyph(symbol))

/** How far something has come: a share of `of`, or without that of one. */
export function gauge(value?: unknown, of?: unknown): HTMLElement {
  const share = typeof value !== 'number' ? 0 : typeof of === 'number' && of > 0 ? value / of : value
  const done = Number.isFinite(share) ? Math.min(1, Math.max(0, share)) * 100 : 0
  const fill = make('div', 'vgaugefill')
  fill.style.width = `${done.toFixed(2)}%`
  const made = make('div', 'vgauge', fill)
  const says = { role: 'progressbar', 'aria-valuemin': 0, 'aria-valuemax': 100, 'aria-valuenow': Math.round(done) }
  for (const [name, value] of Object.entries(says)) made.setAttribute(name, String(value))
  return made
}

/** Labels and their values, in pairs. */
export function fields(pairs?: unknown): HTMLElement {
  const rows = Array.isArray(pairs) ? pairs.map((pair: unknown) => Array.isArray(pair) ? pair : [pair]) : []
  return make('dl', 'vfields', rows.map(([label, value]) => [make('dt', 'vfieldlabel', label), make('dd', 'vfieldvalue', value)]))
}

export function dot(colour?: unknown): HTMLElement {
  const made = make('div', 'vpip')
  if (typeof colour === 'string') made.style.background = colour
  return made
}

// The one page of the layer's own: every window and view of the program is a frame on it. It draws what the main
// process orders and decides nothing; what happens on it by the author's hand is told back.
import { clipAround } from '../cutout'
import type { Look, Order, Side, Sign } from '../signs'
import { refuse } from './refusals'

declare const signal: (text: string) => void   // the binding that reaches the main process
declare const laid: Order[]                     // what was ordered before the page came up

interface Piece { look: Look; box: HTMLElement; frame: HTMLIFrameElement; cover: HTMLElement; tab: HTMLElement | null }

const pieces = new Map<string, Piece>()
const tell = (...sign: Sign) => signal(JSON.stringify(sign))

/** Carries out orders one after another, all before the next frame is drawn. */
function carry(orders: Order[]): void {
  // What was made or changed is laid where it counts, and a frame begins to load before that.
  const unlaid = new Set<string>()
  const layAll = () => {
    for (const id of unlaid) if (pieces.has(id)) lay(id, pieces.get(id)!)
    unlaid.clear()
  }
  for (const order of orders) {
    if (order[0] === 'make') { make(order[1], order[2]); unlaid.add(order[1]) }
    else {
      const piece = pieces.get(order[1])
      if (!piece) continue
      if (order[0] !== 'look' && order[0] !== 'go') layAll()
      if (order[0] === 'look') { Object.assign(piece.look, order[2]); unlaid.add(order[1]) }
      else if (order[0] === 'go') {
        piece.frame.src = order[2]
        if (!piece.frame.isConnected) piece.cover.before(piece.frame)
      }
      else if (order[0] === 'focus') focus(piece.frame, order[2])
      else if (order[0] === 'anew') focus(pieces.get(document.activeElement!.id)?.look.shown ? document.activeElement as HTMLIFrameElement : piece.frame, true)
      else if (order[0] === 'drop') drop(order[1], piece)
      else if (order[0] === 'grab') grab(order[1], 'bar', order[2], order[3])
      else if (order[0] === 'loose') loose()
    }
  }
  layAll()
}

let moving = false

function focus(frame: HTMLIFrameElement, anew: boolean): void {
  moving = true
  if (anew) frame.blur()
  frame.focus()
  moving = false
  unclung()
}

// A page can send the keyboard here, where it is of use on a tab and nowhere else.
addEventListener('focus', () => {
  if (!moving) setTimeout(() => { if (!document.activeElement?.matches('button')) tell('strayed') })
})

/**
 * A frame out of sight that the stage takes to have the keyboard, though the author may have pressed on another since. Hidden
 * in earnest, it would take the keyboard from there with it; so it is only not seen until the keyboard is given elsewhere.
 */
let clung: string | null = null
function unclung(): void {
  const [id, piece] = [clung, pieces.get(clung ?? '')]
  clung = null
  if (id && piece) lay(id, piece)
}

function make(id: string, look: Look): void {
  // A view lies in the box of its window, so that it moves and hides with it.
  const box = look.within ? pieces.get(look.within)!.box : document.body.appendChild(element('div', 'window'))
  const frame = element('iframe', '')
  frame.id = id
  frame.setAttribute('sandbox', 'allow-scripts allow-same-origin allow-forms')
  const cover = element('div', 'cover')
  // The press must not take the keyboard from the page that has it.
  cover.addEventListener('mousedown', event => { event.preventDefault(); tell('pressed', id) })
  if (look.kind === 'owned') for (const edge of EDGES) box.append(edgeOf(id, edge))
  const piece: Piece = { look, box, frame, cover, tab: null }
  pieces.set(id, piece)
  box.append(cover)
}

function drop(id: string, piece: Piece): void {
  pieces.delete(id)
  piece.frame.remove()
  piece.cover.remove()
  piece.tab?.remove()
  if (!piece.look.within) piece.box.remove()
}

function lay(id: string, piece: Piece): void {
  const { look, box, frame, cover } = piece
  const { x, y, width, height } = look.kind === 'main' ? filling(look) : look
  // In a window's box its own page lies lowest.
  const depth = look.within ? look.depth * 2 : 0
  const clings = !look.shown && document.activeElement === frame
  if (clings && clung !== id) {
    unclung()
    clung = id
  }
  const place = { left: look.within ? x : 0, top: look.within ? y : 0, width, height }
  // `zoom` is the page's zoom factor, and it scales the frame's own place as well.
  for (const [side, value] of Object.entries(place)) frame.style.setProperty(side, `calc(${value}px / ${look.zoom})`)
  Object.assign(frame.style, {
    zoom: look.zoom, background: look.ground || 'transparent', colorScheme: look.scheme, zIndex: depth,
    // A page draws its first frame out of sight; one that is hidden would never draw it.
    visibility: look.shown ? 'inherit' : look.painted && !clings ? 'hidden' : 'visible',
    opacity: look.shown ? 1 : 0, pointerEvents: look.shown ? '' : 'none',
    clipPath: clipAround({ width, height, zoom: look.zoom }, look.holes.map(hole => ({ ...hole, x: hole.x - x, y: hole.y - y }))),
  })
  for (const [side, value] of Object.entries(place)) cover.style.setProperty(side, `${value}px`)
  Object.assign(cover.style, { zIndex: depth + 1, background: look.shade, display: look.shown && look.covered ? 'block' : 'none' })
  if (look.within) return
  if (look.kind === 'main' && look.shown && look.title) document.title = look.title
  Object.assign(box.style, { left: `${x}px`, top: `${y}px`, width: `${width}px`, height: `${height}px`, zIndex: look.depth, visibility: look.shown ? 'visible' : 'hidden' })
  box.className = `window ${look.kind}${look.sizable ? ' sizable' : ''}`
  layTab(id, piece)
}

/** A main window fills the stage; where the stage is smaller than the window may be, it is clipped. */
function filling({ least }: Look) {
  return { x: 0, y: 0, width: Math.max(innerWidth, least.width), height: Math.max(innerHeight, least.height) }
}

/** A minimised window leaves a tab at the free end of the main window's bar, which brings it back. */
function layTab(id: string, piece: Piece): void {
  if (piece.look.tab === null) { piece.tab?.remove(); piece.tab = null; return }
  if (!piece.tab) {
    piece.tab = document.getElementById('tabs')!.appendChild(element('button', ''))
    piece.tab.addEventListener('click', () => tell('restore', id))
  }
  piece.tab.textContent = piece.look.tab
}

// While a window is pulled, a layer over everything follows the pointer: a page below would take it over.
let pulled: { id: string; side: Side; x: number; y: number } | null = null

function grab(id: string, side: Side, x: number, y: number): void {
  pulled = { id, side, x, y }
  const grip = document.getElementById('grip')!
  grip.style.cursor = side === 'bar' ? '' : getComputedStyle(pieces.get(id)!.box.querySelector(`.edge.${side}`)!).cursor
  grip.style.display = 'block'
}

function loose(): void {
  pulled = null
  document.getElementById('grip')!.style.display = 'none'
}

addEventListener('mousemove', event => {
  if (!pulled) return
  if (!(event.buttons & 1)) loose()
  else tell('pull', pulled.id, pulled.side, event.clientX - pulled.x, event.clientY - pulled.y)
})
addEventListener('mouseup', loose)

const EDGES: Side[] = ['n', 's', 'w', 'e', 'nw', 'ne', 'sw', 'se']

function edgeOf(id: string, side: Side): HTMLElement {
  const edge = element('div', `edge ${side}`)
  edge.addEventListener('mousedown', event => {
    event.preventDefault()
    grab(id, side, event.clientX, event.clientY)
    tell('grip', id)
  })
  return edge
}

function element<T extends keyof HTMLElementTagNameMap>(tag: T, name: string): HTMLElementTagNameMap[T] {
  const made = document.createElement(tag)
  made.className = name
  return made
}

// Without a screen there is none.
const TITLE_BAR = navigator.userAgent.includes('Headless') ? 0 : 40

const dark = matchMedia('(prefers-color-scheme: dark)')
const tellSpace = () => {
  // While the window changes, its outside and its inside come one after the other and have no frame between them.
  const between = (outside: number, inside: number) => outside > inside && outside < inside + 100 ? outside - inside : 0
  // On Linux the outside leaves out the title bar, which needs its room all the same.
  const frame = { width: between(outerWidth, innerWidth), height: between(outerHeight, innerHeight) || TITLE_BAR }
  const room = { width: screen.availWidth - frame.width, height: screen.availHeight - frame.height }
  tell('space', { width: innerWidth, height: innerHeight, scale: devicePixelRatio, room })
}

refuse()
// Without this Chromium would be gone the moment its window is closed, and nobody would have been asked.
addEventListener('beforeunload', event => event.preventDefault())
addEventListener('resize', () => {
  for (const [id, piece] of pieces) if (piece.look.kind === 'main') lay(id, piece)
  tellSpace()
})
document.addEventListener('visibilitychange', tellSpace)
dark.addEventListener('change', () => tell('dark', dark.matches))
let begun = false
/** Comes up with the first orders. */
function begin(orders: Order[]): void {
  if (begun) return
  begun = true
  // First, since with them the first page begins to load.
  carry(orders)
  tell('dark', dark.matches)
  tellSpace()
  tell('ready', orders.length)
}
Object.assign(window, { carry, begin })
// Where the page stood before the main process heard of it, it is called from there.
if (typeof laid !== 'undefined' && typeof signal !== 'undefined') begin(laid)

import type { VolumeKind } from '../../common/records'
import { el, iconSpan } from './elements'
import { watchStrip } from './strippicture'
import { t, type Values } from './texts'

// The message strip: the one place where a main window tells the author something without a dialog. A sentence of
// the program takes the place of whatever stands; a line in the corner gives way to anything that waits for an answer.

/** The press of a strip's button when it was made on the strip's picture above an add-on's surface. */
const RELAYED_PRESS = Object.freeze({ relayed: true as const })
export type Press = Event | typeof RELAYED_PRESS

/** Whether the author pressed, and no script: what acts for an add-on acts on nothing else. */
export const realPress = (press: Press): boolean => press === RELAYED_PRESS || (press as Event).isTrusted === true

export interface StripButton {
  label: string
  act(press: Press): void
  /** The way out beside the deed. */
  quiet?: boolean
}
export interface Held {
  /** Outlives the next click; a caller, a button or a clock takes it away. */
  stay?: boolean
  /** How far a work under way has come, 0 to 1. */
  bar?: number
  /** A box in the corner in place of the line at the foot. */
  corner?: boolean
  /** A corner line, which goes on a click on itself. */
  brief?: boolean
  /** A sign in front: `check` is the tick, any other name warns. */
  mark?: string
  /** Reports a work that ends by itself, so a line may take its place. */
  yields?: boolean
}
export interface Line {
  /** A finished sentence, not a key. */
  text: string
  kind?: 'done' | 'failed'
  action?: StripButton | null
}

/** How long a line that goes by itself stands at full strength, and how long it then fades. */
const BRIEF_STAND = 3000
const BRIEF_FADE = 2000
const PROGRAM_NOTICE = 'program'

let strip: HTMLElement
/** Counts the drawings; a press on the picture of an earlier one lands nowhere. */
let stripTurn = 0
/** Goes on the next click. */
let armed = false
/** Waits for the author. */
let waits = false
/** Who said the line that stands; null for a strip of the program. */
let owner: string | null = null
let owed: { line: Line; owner: string } | null = null
let fill: HTMLElement | null = null
let clocks: ReturnType<typeof setTimeout>[] = []
const presses = new WeakMap<Element, (press: Press) => void>()

/** Shows a sentence by its key, in the wording of a volume's kind; with buttons in the order they are to stand. */
export function showStrip(key: string, values?: Values | null, action?: StripButton | StripButton[] | null, held: Held = {}, of?: VolumeKind | null): void {
  draw(t(key, values, of), [action ?? []].flat(), held)
}

function draw(sentence: string, buttons: StripButton[], held: Held): void {
  const { stay = false, bar, corner = false, brief = false, mark, yields = false } = held
  const said = strip.querySelector('.stripsaid')
  if (bar !== undefined && fill && said && !strip.hidden) {
    said.textContent = sentence
    fill.style.width = percent(bar)
    return
  }
  stopClocks()
  stripTurn += 1
  const turn = stripTurn
  waits = !yields && !(stay && !buttons.length && bar === undefined)
  owner = null
  fill = null
  strip.classList.toggle('corner', corner)
  strip.classList.toggle('brief', brief)

  const words = el('span', 'stripsaid', sentence)
  strip.replaceChildren(mark ? signed(mark, words) : words)
  if (bar !== undefined) {
    const groove = el('span', 'stripbar')
    fill = groove.appendChild(el('i'))
    fill.style.width = percent(bar)
    strip.append(groove)
  }
  strip.append(...buttons.map(buttonOf))
  strip.hidden = false
  armed = false
  // The click that raised the strip must not take it away.
  if (!stay) setTimeout(() => { if (turn === stripTurn && !strip.hidden) armed = true })
  if (!brief || !stay) return
  strip.style.setProperty('--brief-fade', `${BRIEF_FADE}ms`)
  clocks = [
    setTimeout(() => strip.classList.add('going'), BRIEF_STAND),
    setTimeout(hideStrip, BRIEF_STAND + BRIEF_FADE),
  ]
}

const percent = (part: number) => `${Math.round(part * 100)}%`

function signed(mark: string, words: HTMLElement): HTMLElement {
  const head = el('span', 'striphead')
  const sign = el('span', mark === 'check' ? 'stripmark' : 'stripmark warn')
  sign.append(iconSpan(mark))
  head.append(sign, words)
  return head
}

function buttonOf({ label, act, quiet }: StripButton): HTMLElement {
  const button = el('button', quiet ? 'stripbtn quiet' : 'stripbtn', label)
  button.type = 'button'
  const press = (event: Press) => { hideStrip(); act(event) }
  presses.set(button, press)
  button.addEventListener('click', event => { event.stopPropagation(); press(event) })
  return button
}

function stopClocks(): void {
  clocks.forEach(clearTimeout)
  clocks = []
  strip.classList.remove('going')
}

/** Takes away whatever strip stands. */
export function hideStrip(): void {
  stopClocks()
  strip.hidden = true
  armed = false
  fill = null
  payOwed()
}

/** What tells later whether the strip that stands now still does. */
export function thisStripStands(): () => boolean {
  const turn = stripTurn
  return () => turn === stripTurn && !strip.hidden
}

/** What takes the strip away that stands now, unless another was drawn by then. */
export function thisStripAway(): () => void {
  const stands = thisStripStands()
  return () => { if (stands()) hideStrip() }
}

/** Takes the strip away after a time, unless another was drawn by then. */
export const hideStripAfter = (wait: number): void => void setTimeout(thisStripAway(), wait)

/** A click anywhere in the window, or in a surface that lies over it. */
function clickAway(): void {
  if (armed) hideStrip()
}

/**
 * A line in the corner, said for the program or an add-on. Answers whether it stands: it never displaces what waits
 * for the author, unless that is the same owner's. `late` keeps a refused one until the strip is free.
 */
export function notify(line: Line, by = PROGRAM_NOTICE, late = false): boolean {
  if (!strip.hidden && waits && owner !== by) {
    if (late) owed = { line, owner: by }
    return false
  }
  const { text, kind = 'done', action } = line
  const done = kind === 'done'
  const passing = done && !action
  draw(text, action ? [action] : [], { stay: passing, corner: true, brief: true, mark: passing ? 'check' : done ? undefined : 'priority_high' })
  owner = by
  return true
}

/** Takes away a line of this owner's. */
export function unnotify(by: string): void {
  if (!strip.hidden && owner === by) hideStrip()
}

// One turn later, after every handler of this event and whatever strip they draw.
function payOwed(): void {
  if (!owed) return
  setTimeout(() => {
    const due = owed
    owed = null
    if (due) notify(due.line, due.owner, true)
  })
}

/** A press on the strip's picture: on one of its buttons, or beside them. */
function relayed(turn: number, which: 'strip' | number): void {
  if (strip.hidden || turn !== stripTurn) return
  if (which === 'strip') strip.click()
  else {
    const button = strip.querySelectorAll('.stripbtn')[which]
    if (button) presses.get(button)?.(RELAYED_PRESS)
  }
}

/** Called by the frame once the strip and the veil lie in the page. */
export function startStrip(element: HTMLElement, veil: HTMLElement): void {
  strip = element
  window.addEventListener('click', clickAway, true)
  strip.addEventListener('click', () => { if (strip.classList.contains('brief')) hideStrip() })
  watchStrip({ strip, veil, turn: () => stripTurn, relayed, clickAway })
}

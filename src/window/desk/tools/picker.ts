import { ownWith, PICKER, type Ink } from '../../../common/inks'
import { OWN_MOST } from '../../../common/settings'
import { el, iconSpan, keyHint, t } from '../../page'
import { openFloating, placeFloating } from '../../page/floating'
import { mixingFace, type Mixing } from './mixing'
import './picker.css'

// The surface on which the author picks a colour for text or highlighter. Its front shows the fixed colours and the
// author's own; its back mixes a new one. It knows what belongs among the own colours; who opens it stores them.

export interface PickerOptions {
  /** The button it hangs under, which may be drawn anew meanwhile. A press on it is one inside, so that the button can close it. */
  anchor(): Element | null | undefined
  which: Ink
  /** The colour in force: absent is the default, null a selection that disagrees. */
  current: string | null | undefined
  own: readonly string[]
  /** A pick leaves the picker standing. */
  stay: boolean
  /** Null is the default. */
  onPick(colour: string | null): void
  /** Hears the whole list of own colours after a change. */
  onKeep(own: string[]): void
  /** Hears the end whatever ended it, after the focus was given back. */
  onClose?(): void
}

interface Standing extends PickerOptions {
  box: HTMLElement
  /** Ends every watcher of the picker at once. */
  watch: AbortController
  /** What had the focus when it opened. With the mouse that is the sheet: a tool takes none. */
  back: Element | null
  /** The colour being mixed and the own colour it is to replace; null on the front. */
  mixing: Mixing | null
}

let standing: Standing | null = null

export const pickerStands = (): boolean => standing !== null
export const pickerOn = (anchor: HTMLElement): boolean => standing?.anchor() === anchor
/** What had the focus when the picker opened, if it is still in the page. */
export const pickerBack = (): Element | null => standing?.back?.isConnected ? standing.back : null

/** Closes the picker and answers whether one stood. */
export function closePicker(): boolean {
  if (!standing) return false
  const { box, watch, anchor, onClose } = standing
  const back = pickerBack() ?? anchor()
  standing = null
  watch.abort()
  box.remove()
  if (back?.isConnected && back instanceof HTMLElement) back.focus({ preventScroll: true })
  onClose?.()
  return true
}

export function openPicker(options: PickerOptions): void {
  closePicker()
  const back = document.activeElement
  const box = el('div', 'picker')
  box.setAttribute('role', 'dialog')
  box.setAttribute('aria-label', t(nameOf(options.which)))
  const picker: Standing = { ...options, box, watch: new AbortController(), back, mixing: null }
  standing = picker
  document.body.append(box)
  draw(picker)
  place(picker)
  // Not before it has its place: the browser would roll the page to it.
  focusWithin(picker)
  watchOutside(picker)
}

/** Hangs it under its button, or above it where there is no room. What fits on neither side lies over the button, and is reached whole. */
function place({ box, anchor }: Standing): void {
  const button = anchor()
  if (!button) return
  const { left: x, top: over, bottom } = button.getBoundingClientRect()
  box.style.maxHeight = ''
  const { width, height } = box.getBoundingClientRect()
  const at = { x, y: bottom + 4, width, height, viewport: { width: innerWidth, height: innerHeight } }
  const beside = placeFloating({ ...at, over: over - 4 })
  const { left, top, maxHeight } = height > beside.maxHeight ? placeFloating(at) : beside
  Object.assign(box.style, { left: `${Math.round(left)}px`, top: `${Math.round(top)}px`, maxHeight: `${maxHeight}px` })
}

function watchOutside({ box, anchor, watch }: Standing): void {
  const { signal } = watch
  // The menu of an own colour is a list beside the picker.
  const inside = (place: EventTarget | null) => place instanceof Node && (box.contains(place) || anchor()?.contains(place) || Boolean((place as Element).closest?.('.floating')))
  for (const type of ['pointerdown', 'scroll']) window.addEventListener(type, event => { if (!inside(event.target)) closePicker() }, { capture: true, signal })
  window.addEventListener('resize', closePicker, { signal })
  box.addEventListener('focusout', ({ relatedTarget }) => { if (relatedTarget && !inside(relatedTarget)) closePicker() }, { signal })
  // A press on what takes no focus leaves it where it is.
  box.addEventListener('mousedown', event => { if (!(event.target as Element).closest('button, input')) event.preventDefault() }, { signal })
  box.addEventListener('keydown', event => {
    if (event.key !== 'Escape' || !standing) return
    event.preventDefault()
    event.stopPropagation()
    if (standing.mixing) turn(standing, null)
    else closePicker()
  }, { signal })
}

const nameOf = (which: Ink) => which === 'c' ? 'colour.ink' : 'colour.marker'

// ---- What it shows ----

function draw(picker: Standing): void {
  const { box, mixing } = picker
  box.replaceChildren(...mixing ? mixingFace(mixing, { back: () => turn(picker, null), take: colour => keep(picker, colour) }) : front(picker))
}

/** The keyboard goes on from what was just chosen. */
function focusWithin({ box }: Standing): void {
  const found = ['.pickhex', '[aria-checked=true]', '[role=radio]'].map(place => box.querySelector<HTMLElement>(place)).find(Boolean)
  found?.focus({ preventScroll: true })
}

function turn(picker: Standing, mixing: Mixing | null): void {
  picker.mixing = mixing
  draw(picker)
  // The back is higher than the front.
  place(picker)
  focusWithin(picker)
}

/** Onto the back with a new colour, or with one of the author's own. */
const mix = (picker: Standing, editing: string | null = null) =>
  turn(picker, { editing, colour: editing ?? picker.current ?? PICKER[picker.which].fixed[0] })

function front(picker: Standing): HTMLElement[] {
  const { which, current, own } = picker
  const standard = radio('pickrow', current === undefined, () => take(picker, null))
  const chip = el('span', `pickchip ${which}`)
  standard.append(chip, el('span', 'pickname', t(which === 'c' ? 'colour.default' : 'colour.noMarker')), iconSpan(current === undefined ? 'check' : ''))

  const fresh = el('button', 'pickplace')
  fresh.type = 'button'
  fresh.setAttribute('aria-label', t('colour.mix'))
  fresh.append(iconSpan('add'))
  fresh.addEventListener('click', () => mix(picker))

  const foot = el('button', 'pickrow')
  foot.type = 'button'
  foot.append(iconSpan('palette'), el('span', 'pickname', t('colour.mix')))
  foot.addEventListener('click', () => mix(picker))

  return [
    el('div', 'pickhead', t(nameOf(which))), standard,
    grid('colour.fixed', PICKER[which].fixed.map(colour => swatch(picker, colour))),
    el('div', 'pickhead', t('colour.mine')),
    grid('colour.mine', [...own.map(colour => ownSwatch(picker, colour)), fresh]),
    el('div', 'pickline'), foot,
  ]
}

function radio(className: string, on: boolean, pick: () => void): HTMLButtonElement {
  const made = el('button', className)
  made.type = 'button'
  made.setAttribute('role', 'radio')
  made.setAttribute('aria-checked', String(on))
  made.addEventListener('click', pick)
  return made
}

function swatch(picker: Standing, colour: string): HTMLButtonElement {
  const made = radio('swatch', colour === picker.current, () => take(picker, colour))
  made.setAttribute('aria-label', colour)
  made.style.setProperty('--colour', colour)
  return made
}

/** One of the author's own can be changed and removed too. */
function ownSwatch(picker: Standing, colour: string): HTMLButtonElement {
  const made = swatch(picker, colour)
  const forget = () => {
    picker.own = picker.own.filter(one => one !== colour)
    picker.onKeep([...picker.own])
    turn(picker, null)
  }
  made.addEventListener('contextmenu', event => {
    event.preventDefault()
    openFloating({
      x: event.clientX, y: event.clientY,
      items: [
        { id: 'change', label: t('colour.change'), shortcut: 'F2', act: () => mix(picker, colour) },
        { id: 'forget', label: t('colour.forget'), shortcut: keyHint('remove'), danger: true, act: forget },
      ],
    })
  })
  made.addEventListener('keydown', event => {
    const act = event.key === 'F2' ? () => mix(picker, colour) : event.key === 'Delete' ? forget : null
    if (!act) return
    event.preventDefault()
    event.stopPropagation()
    act()
  })
  return made
}

/** A row of eight places with one tab stop. It keeps its shape while it fills. */
function grid(label: string, places: HTMLElement[]): HTMLElement {
  const row = el('div', 'pickgrid')
  row.setAttribute('role', 'radiogroup')
  row.setAttribute('aria-label', t(label))
  const stop = (at: HTMLElement) => { for (const place of places) place.tabIndex = place === at ? 0 : -1 }
  stop(places.find(place => place.getAttribute('aria-checked') === 'true') ?? places[0])
  row.append(...places, ...Array.from({ length: OWN_MOST + 1 - places.length }, () => el('span', 'pickplace')))
  row.addEventListener('keydown', event => {
    const at = places.indexOf(event.target as HTMLElement)
    const to = { ArrowRight: at + 1, ArrowLeft: at - 1, Home: 0, End: places.length - 1 }[event.key]
    if (to === undefined) return
    event.preventDefault()
    event.stopPropagation()
    const next = places[Math.max(0, Math.min(to, places.length - 1))]
    stop(next)
    next.focus({ preventScroll: true })
  })
  return row
}

// ---- What it does ----

/** Without `stay` the picker is gone before the colour is set, so that the author goes on typing. */
function take(picker: Standing, colour: string | null): void {
  if (!picker.stay) {
    closePicker()
    return picker.onPick(colour)
  }
  picker.onPick(colour)
  picker.current = colour ?? undefined
  turn(picker, null)
}

function keep(picker: Standing, colour: string): void {
  picker.own = ownWith(picker.own, colour, picker.mixing?.editing)
  picker.onKeep([...picker.own])
  picker.onPick(colour)
  picker.current = colour
  turn(picker, null)
}

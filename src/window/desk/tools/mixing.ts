import { contrast } from '../../../common/colours'
import { hexToHsv, hsvToHex, readHex } from '../../../common/inks'
import { el, iconSpan, number, paperColour, t } from '../../page'

// The back of the colour picker, on which a colour is mixed.

export interface Mixing {
  colour: string
  /** The own colour that the mixed one replaces, or null for a new one. */
  editing: string | null
}

/** Under this contrast a text is hard to read on paper. It is said and never refused. */
const READS = 4.5
/** How far an arrow moves the knob in the area. */
const STEP = 0.02

const between = (value: number) => Math.max(0, Math.min(value, 1))

/** The controls of the back; `take` hears the mixed colour. */
export function mixingFace({ colour }: Mixing, { back, take }: { back(): void; take(colour: string): void }): HTMLElement[] {
  // Grey has no hue and black no saturation, so what is mixed is kept as it was set and not read off the colour.
  let free = hexToHsv(colour)

  const home = el('button', 'pickrow')
  home.type = 'button'
  home.append(iconSpan('arrow_back'), el('span', 'pickname', t('colour.back')))
  home.addEventListener('click', back)

  const area = el('div', 'pickarea')
  area.tabIndex = 0
  area.setAttribute('role', 'slider')
  area.setAttribute('aria-label', t('colour.area'))
  const knob = area.appendChild(el('span', 'pickknob'))

  const hue = el('input', 'pickhue')
  Object.assign(hue, { type: 'range', min: '0', max: '360', step: '1' })
  hue.setAttribute('aria-label', t('colour.hue'))

  const line = el('div', 'pickmixed')
  const shown = el('span', 'pickshown')
  const hex = el('input', 'pickhex')
  hex.setAttribute('aria-label', t('colour.hex'))
  hex.spellcheck = false
  hex.autocomplete = 'off'
  line.append(shown, hex)

  const reads = el('div', 'pickreads')
  reads.setAttribute('role', 'status')
  const taker = el('button', 'btn primary', t('colour.take'))
  taker.type = 'button'
  taker.addEventListener('click', () => take(hsvToHex(free)))

  function show(): void {
    const mixed = hsvToHex(free)
    const pure = hsvToHex({ h: free.h, s: 1, v: 1 })
    area.style.setProperty('--pure', pure)
    hue.style.setProperty('--pure', pure)
    Object.assign(knob.style, { left: `${free.s * 100}%`, top: `${(1 - free.v) * 100}%`, backgroundColor: mixed })
    area.setAttribute('aria-valuenow', String(Math.round(free.s * 100)))
    area.setAttribute('aria-valuetext', mixed)
    hue.value = String(Math.round(free.h))
    shown.style.backgroundColor = hex.value = mixed
    const ratio = contrast(mixed, paperColour())
    const hard = ratio < READS
    reads.classList.toggle('hard', hard)
    reads.replaceChildren(...hard ? [iconSpan('info')] : [], el('span', '', t(hard ? 'colour.readsHard' : 'colour.reads', { ratio: number(ratio, { maximumFractionDigits: 2 }) })))
  }
  const mix = (to: Partial<typeof free>) => {
    free = { ...free, ...to }
    show()
  }

  const drag = (event: PointerEvent) => {
    const { left, top, width, height } = area.getBoundingClientRect()
    mix({ s: between((event.clientX - left) / width), v: 1 - between((event.clientY - top) / height) })
  }
  area.addEventListener('pointerdown', event => {
    if (event.button !== 0) return
    area.setPointerCapture(event.pointerId)
    drag(event)
  })
  area.addEventListener('pointermove', event => { if (event.buttons && area.hasPointerCapture(event.pointerId)) drag(event) })
  area.addEventListener('keydown', event => {
    const [s, v] = { ArrowLeft: [-STEP, 0], ArrowRight: [STEP, 0], ArrowDown: [0, -STEP], ArrowUp: [0, STEP] }[event.key] ?? []
    if (s === undefined || v === undefined) return
    event.preventDefault()
    mix({ s: between(free.s + s), v: between(free.v + v) })
  })
  hue.addEventListener('input', () => mix({ h: hue.valueAsNumber }))

  const read = () => {
    const typed = readHex(hex.value)
    if (typed && typed !== hsvToHex(free)) mix(hexToHsv(typed))
    else show()
  }
  hex.addEventListener('change', read)
  hex.addEventListener('keydown', event => {
    const key = event.key.toLowerCase()
    // The undo keys belong to what the picker was opened out of.
    if (event.ctrlKey && !event.altKey && (key === 'z' || key === 'y')) return
    event.stopPropagation()
    if (key === 'enter') read()
    else if (key === 'escape') show()
  })

  show()
  return [home, area, hue, line, reads, taker]
}

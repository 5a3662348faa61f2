import { TYPESET, type TypesetKey, type TypesetValue } from '../../../../common/typeset'
import { el, t } from '../../../page'
import { segment } from '../../form'
import { chooser, keyed, ticked } from '../choices'
import { changed } from '../draw'
import { brow, explained, frontMark, resetMark } from '../layout'
import { advNumber, advSwitch } from '../rows'
import { of, putRow, rowDefault, rowDeviates, rowValue, spreadNow, values } from '../state'
import { drawStage, unwake, wake } from '../stage'
import { facesReady } from '../stage/faces'
import { itemNow, itemsOf } from './items'
import { numHint } from './notes'

// One row for every setting of the typesetting. None keeps a value of its own: it shows the volume's, and is built anew when
// that has changed.

/** The rows whose words alone do not say enough. */
const EXPLAINED = new Set(`
  spread marginInner marginOuter gutter headRoom chapterOpens headFont headSize headWeight headCaps headUnderline headTrack
  countAlign countFont countSize countWeight countCaps countUnderline countTrack dropCap dropFont dropWeight
  folioFont folioSize folioGap folioOpening runhead runSize runTrack runGap footSize footLead footRoom footRule footRuleWeight footBelow
  citeStyle indent paraGap sourcesHeadRoom sourcesSize sourcesLead sourcesHang sourcesGap sourcesOwnPage sourcesOrder
  h1Size h2Size h3Size h1Above h2Above h3Above h1Below h2Below h3Below listIndent listGap
  quoteIndentLeft quoteIndentRight quoteLead quoteSize quoteRule lineHeight align hyphens orphans ruleWeight bookFont bookSize
`.trim().split(/\s+/))

/** Left and right in a volume whose pages do not mirror each other. */
const isSingle = (key: TypesetKey) => (key === 'marginInner' || key === 'marginOuter') && !spreadNow()

/** The text key of a row's words. The measures of the three headings share theirs. */
export const rowKey = (key: TypesetKey): string => `set.${key.replace(/^h[123](?=[A-Z])/, 'h')}${isSingle(key) ? '.single' : ''}`

function put(key: TypesetKey, value: TypesetValue): void {
  putRow(key, value)
  changed()
}

interface Control {
  box: HTMLElement
  /** What a screen reader describes by the row's sentence. */
  input: HTMLElement
  show?(value: number, deviates: boolean): void
}

export interface Row {
  row: HTMLElement
  /** Brings the row up to date where it stands. */
  follow?: () => void
}

/** The rows as they were last built, each under what it then showed. */
const standing = new Map<string, Row & { shows: string }>()

/** The row that stands where it still shows the same, else a new one. */
export function standingRow(key: string, shows: readonly unknown[], build: () => Row): HTMLElement {
  const said = JSON.stringify(shows)
  let held = standing.get(key)
  if (held?.shows === said) held.follow?.()
  else standing.set(key, held = { ...build(), shows: said })
  return held.row
}

export function typesetRow(key: TypesetKey): HTMLElement {
  const { kind } = TYPESET[key]
  const shows = kind === 'num' ? [] : [rowValue(key), rowDefault(key), kind === 'switch' || itemsOf(key).map(({ label }) => label)]
  return standingRow(key, [rowKey(key), ...shows], () => newRow(key))
}

export function newRow(key: TypesetKey): Row {
  const { kind, own } = TYPESET[key]
  const word = t(rowKey(key), null, of)
  const { box, input, show } = CONTROLS[kind](key)
  const row = brow(word, box, kind === 'seg')
  const name = row.querySelector('.browname')!
  const mark = frontMark(key, word)
  name.prepend(mark)
  if (EXPLAINED.has(key) && !isSingle(key)) explained(row, input, key, t(`${rowKey(key)}.hint`, null, of))
  if (own) name.append(rowNote(t('set.alsoFront'), t('set.alsoFront.hint')))

  for (const type of ['pointerenter', 'focusin']) row.addEventListener(type, () => wake(key))
  for (const type of ['pointerleave', 'focusout']) row.addEventListener(type, () => unwake(key))
  if (!show) return { row }

  const note = name.appendChild(rowNote(''))
  const follow = () => {
    const deviates = rowDeviates(key)
    show(rowValue(key) as number, deviates)
    mark.classList.toggle('unset', !deviates)
    note.textContent = numHint(key)
  }
  follow()
  box.addEventListener('input', follow)
  return { row, follow }
}

function rowNote(text: string, tip?: string): HTMLElement {
  const note = el('span', 'rownote', text)
  if (tip) note.dataset.tip = tip
  return note
}

const CONTROLS: Record<'num' | 'switch' | 'seg' | 'pick', (key: TypesetKey) => Control> = {
  num(key) {
    const { box, input, show } = advNumber(key, TYPESET[key], rowValue(key) as number, rowDeviates(key), value => put(key, value))
    const range = slider(key, input)
    const control = el('span', 'slidden')
    control.append(box, range)
    return { box: control, input, show(value, deviates) { show(value, deviates); range.value = String(value) } }
  },
  switch: key => advSwitch(key, rowValue(key), on => put(key, on)),
  seg(key) {
    const items = itemsOf(key)
    const box = keyed(segment(items.map(({ id, label }) => ({ label, on: id === rowValue(key), pick: () => put(key, id) }))), key, items.map(({ id }) => id))
    if (key === 'align') items.forEach(({ id }, at) => explainItem(box, box.children[at] as HTMLElement, `ts-said-${key}-${id}`, t(`${rowKey(key)}.${id}.hint`)))
    return { box, input: box.firstElementChild as HTMLElement }
  },
  pick(key) {
    const items = itemsOf(key)
    const { label, face } = itemNow(key, items)
    const box = chooser(`ts-${key}`, label, () => items.map(item => ticked(item.id, item.label, item.id === rowValue(key), { face: item.face })), picked => {
      put(key, picked)
      // The row holds at once, and no face that comes late takes it back.
      if (TYPESET[key].faces) void facesReady([picked]).then(() => drawStage())
    })
    if (face) (box.firstElementChild as HTMLElement).style.fontFamily = face
    return { box, input: box }
  },
}

/** Lays a sentence on one position of a segment. */
function explainItem(box: HTMLElement, button: HTMLElement, id: string, hint: string): void {
  button.dataset.tip = hint
  const said = el('span', 'unseen', hint)
  said.id = id
  button.setAttribute('aria-describedby', id)
  box.append(said)
}

/** The same number by pointer. Until it is let go only the stage and the row itself follow. */
function slider(key: TypesetKey, input: HTMLInputElement): HTMLInputElement {
  const { min, max, step } = TYPESET[key]
  const range = el('input')
  Object.assign(range, { type: 'range', min, max, step, tabIndex: -1 })
  range.setAttribute('aria-hidden', 'true')
  let from = { at: '', held: values.typeset[key] }
  range.addEventListener('pointerdown', () => { from = { at: range.value, held: values.typeset[key] } })
  range.addEventListener('input', () => {
    // Drawn back to where it began, it has changed nothing: the slider knows its steps only, not what held between them.
    if (range.value !== from.at) values.typeset[key] = Number(range.value)
    else if (from.held === undefined) delete values.typeset[key]
    else values.typeset[key] = from.held
    drawStage()
  })
  range.addEventListener('change', () => {
    // The keyboard goes on in the field.
    input.focus({ preventScroll: true })
    put(key, Number(range.value))
  })
  return range
}

/** A row that is none of the canon's, in the same shape. */
export function ownRow(key: string, box: HTMLElement, { name = t(`set.${key}`), said, reset, input = box }: { name?: string; said?: string; reset?: (() => void) | null; input?: HTMLElement }): HTMLElement {
  const row = brow(name, box)
  row.querySelector('.browname')!.prepend(resetMark(key, name, Boolean(reset), () => reset?.()))
  return said ? explained(row, input, key, said) : row
}

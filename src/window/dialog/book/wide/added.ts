import { rowGroups, type AddonRow, type AddonValue } from '../../../../common/addons'
import { el, number, readable, t } from '../../../page'
import { segment } from '../../form'
import { chooser, keyed, ticked } from '../choices'
import { changed } from '../draw'
import { brow, explained, resetMark } from '../layout'
import { advNumber, advSwitch } from '../rows'
import { of, values } from '../state'
import type { BookCategory } from '../../../../common/dialogs'
import { cardShell } from './cards'
import { renew } from './renew'
import { standingRow, type Row } from './rows'
import { sieved, type Find } from './search'

// The category of an add-on: rows that it brings and the author sets for this volume. They are written with the volume, into a
// file of the add-on's own.

export type Added = Required<BookCategory>
export const isAdded = (category: BookCategory): category is Added => Boolean(category.owner && category.rows)

const valueOf = ({ owner }: Added, { id }: AddonRow) => values.addons[owner]?.[id] as AddonValue
const deviates = (category: Added, row: AddonRow): boolean => valueOf(category, row) !== row.default

export const addedDeviates = (category: Added): boolean => category.rows.some(row => deviates(category, row))

/** A card for each heading. Only the first says whose rows these are. */
export const addedCards = (category: Added) => rowGroups(category.rows).map(([heading, rows], at) => (find: Find | null): HTMLElement | null => {
  const kept = sieved(find, rows, wordsOf, () => `${category.title} ${heading}`)
  const words = { name: heading, hint: at ? '' : t('dialog.book.addonPart', { name: category.addon }, of) }
  const id = `${category.id}-${at}`
  if (find) return kept.length ? cardShell(id, kept.map(row => newRow(category, row).row), find, undefined, words) : null
  const group = standing.get(id) ?? cardShell(id, [], null, undefined, words)
  standing.set(id, group)
  renew(group.querySelector('.card')!, rows.map(row => standingRow(keyOf(category, row), isTyped(row) ? [] : [valueOf(category, row)], () => newRow(category, row))))
  return group
})
const standing = new Map<string, HTMLElement>()

const wordsOf = (row: AddonRow): string => [row.label, row.hint ?? '', ...'options' in row ? row.options.map(({ label }) => label) : []].join(' ')

const keyOf = ({ owner }: Added, { id }: AddonRow) => `${owner}/${id}`

/** Whether the author types into the row, which then stays where it is and follows its value. */
const isTyped = ({ type }: AddonRow) => type === 'number' || type === 'text'

function newRow(category: Added, row: AddonRow): Row {
  const key = keyOf(category, row)
  const hold = (value: AddonValue) => { values.addons[category.owner] = { ...values.addons[category.owner], [row.id]: value } }
  const put = (value: AddonValue) => {
    hold(value)
    changed()
  }
  const { box, input = box, show } = controlOf(key, row, () => valueOf(category, row), put, hold)
  const line = brow(row.label, box, row.type === 'segment')
  const mark = resetMark(key, row.label, deviates(category, row), () => put(row.default))
  line.querySelector('.browname')!.prepend(mark)
  if (row.hint) explained(line, input, key, row.hint)
  return {
    row: line,
    follow: show && (() => {
      show()
      mark.classList.toggle('unset', !deviates(category, row))
    }),
  }
}

interface Control { box: HTMLElement; input?: HTMLElement; /** Shows the value that holds now. */ show?(): void }

function controlOf(key: string, row: AddonRow, now: () => AddonValue, put: (value: AddonValue) => void, hold: (value: AddonValue) => void): Control {
  switch (row.type) {
    case 'switch': return advSwitch(key, now(), put)
    case 'segment': {
      const box = keyed(segment(row.options.map(({ value, label }) => ({ label, on: value === now(), pick: () => put(value) }))), key, row.options.map(({ value }) => value))
      box.classList.add('added')
      for (const button of box.children) readable(button as HTMLElement)
      return { box, input: box.firstElementChild as HTMLElement }
    }
    case 'select': {
      const label = row.options.find(({ value }) => value === now())?.label ?? ''
      return { box: chooser(`ts-${key}`, label, () => row.options.map(({ value, label }) => ticked(value, label, value === now())), put) }
    }
    case 'number': return numberControl(key, row, now as () => number, put)
    case 'text': return textControl(key, now as () => string, hold)
  }
}

function numberControl(key: string, row: AddonRow & { type: 'number' }, now: () => number, put: (value: number) => void): Control {
  const { min, max } = row
  const { box, input, show } = advNumber(key, { min, max }, now(), now() !== row.default, put, 0)
  const range = el('input')
  Object.assign(range, { type: 'range', min, max, step: 1, tabIndex: -1, value: now() })
  range.setAttribute('aria-hidden', 'true')
  // Until it is let go only the figure follows.
  range.addEventListener('input', () => { input.value = number(Number(range.value), { useGrouping: false }) })
  range.addEventListener('change', () => {
    input.focus({ preventScroll: true })
    put(Number(range.value))
  })
  const control = el('span', 'slidden')
  control.append(box, range)
  return {
    box: control, input,
    show() {
      show(now(), now() !== row.default)
      range.value = String(now())
    },
  }
}

const MOST_TEXT = 200

/** What is typed holds at once; the whole edit is one step, taken when the field is left. */
function textControl(key: string, now: () => string, hold: (text: string) => void): Control {
  const input = el('input', 'field')
  Object.assign(input, { type: 'text', id: `ts-${key}`, autocomplete: 'off', maxLength: MOST_TEXT, value: now() })
  input.addEventListener('input', () => {
    dropHidden(input)
    hold(input.value)
  })
  input.addEventListener('blur', changed)
  return { box: input, show() { if (input.value !== now()) input.value = now() } }
}

/** Takes what no eye can see out of a field, such as a soft hyphen that came with a pasted word. The caret stays where it was. */
function dropHidden(field: HTMLInputElement): void {
  const seen = (text: string) => text.replace(/[\p{Cc}\p{Cf}\p{Cs}\p{Co}]/gu, '')
  const { value, selectionStart } = field
  if (seen(value) === value) return
  const caret = seen(value.slice(0, selectionStart ?? value.length)).length
  field.value = seen(value)
  field.setSelectionRange(caret, caret)
}

import { itemKey } from '../../../common/typeset'
import { CHECK_PICKS, checkNow, CUSTOM, LANGUAGES, ownSize, PAGE_FORMATS, pageMm } from '../../../common/volume'
import { el, iconSpan, t } from '../../page'
import { closeFloating, floatingOn, openFloating, type Entry } from '../../page/floating'
import { segment } from '../form'
import { dialog } from '../frame'
import { changed } from './draw'
import { sizeLabel, sizeSaid } from './format'
import { of, spreadNow, values } from './state'

// Choices among a few positions: side by side, or in a list that opens under its button.

/** An entry that is ticked or not. */
type Ticked = Entry & { id: string }
export const ticked = (id: string, label: string, on: boolean, more: Partial<Entry> = {}): Ticked => ({ ...more, id, label, icon: on ? 'check' : '' } as Ticked)

/**
 * A button that shows what holds and opens a list of what else there is. With `many` the list stays under a pick, whose
 * answer is the button's new words.
 */
export function chooser(id: string, label: string, items: () => Ticked[], onPick: (id: string) => string | void, many = false): HTMLButtonElement {
  const button = el('button', 'select')
  button.type = 'button'
  button.id = id
  button.setAttribute('aria-haspopup', 'menu')
  const words = button.appendChild(el('span', '', label))
  button.append(iconSpan('expand_more'))
  button.addEventListener('click', () => {
    if (floatingOn(button)) return void closeFloating()
    const { left, bottom, width } = button.getBoundingClientRect()
    button.setAttribute('aria-expanded', 'true')
    openFloating({
      x: left, y: bottom + 2, width, items: items(), anchor: button, many,
      onPick(picked) {
        const said = onPick(picked)
        if (!many) return
        words.textContent = said ?? null
        return items()
      },
      onClose() {
        button.removeAttribute('aria-expanded')
        // Drawn before, the button would have gone from under its list.
        if (many) changed()
      },
    })
  })
  return button
}

/** The positions of a row that keeps a field of its own, side by side. */
export function keyedChoice(key: 'pageFormat' | 'paragraphs' | 'pageNumbers' | 'chapterHead' | 'countStyle', list: readonly string[]): HTMLElement {
  const row = segment(list.map(position => ({
    label: t(itemKey(key, position, spreadNow()), null, of),
    on: values[key] === position,
    pick() { values[key] = position; changed() },
  })))
  return keyed(row, key, list)
}

/** Lets a row be found by its key, and its buttons after a draw. */
export function keyed(row: HTMLElement, key: string, list: readonly string[]): HTMLElement {
  row.dataset.row = key
  row.setAttribute('role', 'group')
  list.forEach((position, at) => { row.children[at].id = `ts-${key}-${position}` })
  return row
}

/** The own size that belongs to a format where a list names it. */
export const ownOf = (format: string) => format === values.pageFormat ? values.pageSize : null

export function formatChooser(): HTMLButtonElement {
  const { pageFormat } = values
  const items = () => PAGE_FORMATS[of].map(format => ticked(format, t(`set.pageFormat.${format}`), format === pageFormat, {
    tip: sizeSaid(format, ownOf(format)) ?? undefined, said: sizeLabel(format, ownOf(format)),
  }))
  const button = chooser('ts-pageFormat', t(`set.pageFormat.${pageFormat}`), items, pickFormat)
  button.setAttribute('aria-label', sizeLabel(pageFormat, ownOf(pageFormat)))
  return button
}

/** An own size starts from the paper that holds, and finds its own measure again later. */
function pickFormat(format: string): void {
  if (format === CUSTOM && !ownSize(values.pageSize)) values.pageSize = pageMm(values)
  values.pageFormat = format
  changed()
}

/** The languages of the volume in the canon's order; there is always one. */
const langsLabel = (): string => values.languages.map(tag => t(`set.language.${tag}`)).join(t('dialog.book.languageJoin'))

export function languageChooser(): HTMLButtonElement {
  const items = () => LANGUAGES.map(tag => ticked(tag, t(`set.language.${tag}`), values.languages.includes(tag)))
  return chooser('ts-languages', langsLabel(), items, picked => {
    const after = LANGUAGES.filter(tag => values.languages.includes(tag) !== (tag === picked))
    if (after.length) values.languages = after
    return langsLabel()
  }, true)
}

/** The words of a check's answer; without one the program's own habit holds. */
function checkSaid(key: string, value: boolean | undefined): string {
  if (value !== undefined) return t(value ? 'check.on' : 'check.off')
  return t('check.likeApp', { state: t(checkNow(key, null, null, dialog.settings) ? 'check.state.on' : 'check.state.off') })
}

/** Whether a check runs in this volume: on, off, or as the program has it, which is no answer of the volume's. */
export function checkChooser(key: string): HTMLButtonElement {
  const holds = values.checks[key]
  const items = () => CHECK_PICKS.map(({ id, value }) => ticked(id, checkSaid(key, value), value === holds))
  return chooser(`ts-check-${key}`, checkSaid(key, holds), items, picked => {
    const value = CHECK_PICKS.find(({ id }) => id === picked)?.value
    if (value === undefined) delete values.checks[key]
    else values.checks[key] = value
    changed()
  })
}

/*
 * Asks which part of a volume goes out, in which format and with which extras, and answers with a
 * plan. The choices live in `now` and the ticked chapters in `picked`. A change to `now` goes
 * through `set`, which rebuilds the whole content, whereas ticking a chapter alters only `picked`
 * and the line of facts. The confirming button reads both as they stand at that moment.
 */
import type { ExportAsked } from '../../common/dialogs'
import { PLAINISH } from '../../common/export'
import type { Plain } from '../../common/port'
import { sourcesTitleKey } from '../../common/typeset'
import { el, iconSpan, number, t } from '../page'
import { formatSaid } from './book'
import './export.css'
import { button, buttons, info, labelled, segment, tickRow } from './form'
import { answer, content, fitHeight, focusLater, title } from './frame'

// What goes out of a volume, and as what. Where to is asked afterwards. What a format cannot do is not shown at all.

type Scope = 'book' | 'selection' | 'chapter'

/** Pages for a title to stand on. */
const PAGED = ['pdf', 'docx', 'rtf']
const WORDLIKE = ['docx', 'rtf']
/** The reader decides how large a page is. */
const PAPERLESS = ['epub', 'html']

export function renderExport(spec: ExportAsked): void {
  const { of = 'book', list, hasSelection, hasOpen } = spec
  const isBook = of === 'book'
  // EPUB is offered for a whole book only.
  const tiles = spec.formats.filter(({ id }) => isBook || id !== 'epub')
  const now = {
    format: 'pdf', scope: 'book' as Scope, titlePage: isBook, contents: false, figures: false, tables: false, bibliography: false,
    form: 'edit' as 'edit' | 'book', cover: spec.hasCover, split: 'one' as 'one' | 'each',
  }
  // Chapters that are not printed start without a tick, but can be given one. The set stands
  // outside `draw`, so the ticks survive a change of format or scope.
  const picked = new Set(list?.filter(({ unprinted }) => !unprinted).map(({ id }) => id))
  // Chapters can be chosen only while the scope is the book. For a selection or an open chapter
  // this is null, which drops the card of chapters and leaves `picked` null in the plan.
  const listed = () => now.scope === 'book' ? list : null

  document.body.classList.add('exporting')
  title.textContent = t('export.title')
  const go = button(t('export.go'), 'primary')
  go.addEventListener('click', () => answer(plan()))
  buttons(go)

  const set = (change: Partial<typeof now>) => { Object.assign(now, change); draw() }
  /** A whole book has a title page; a part of one has none. */
  const turn = (change: Partial<Pick<typeof now, 'format' | 'scope'>>) => set({ ...change, titlePage: isBook && (change.scope ?? now.scope) === 'book' })
  const tick = (key: 'titlePage' | 'contents' | 'figures' | 'tables' | 'bibliography' | 'cover') =>
    tickRow(`ex-${key}`, t(`export.${key}`), now[key], on => set({ [key]: on }))

  function draw(): void {
    // The rebuild throws away the element that has the focus, so its id is kept and its successor
    // focused. This is why tiles and ticks need ids that stay the same from one drawing to the
    // next.
    const focused = document.activeElement?.id
    const { format } = now
    const is = (formats: readonly string[]) => formats.includes(format)
    // A part that does not apply yields false or null, and the filter at the end drops it. With
    // `docx` and a whole book, for example, the title page, the contents and the choice of form
    // appear, but no figures, tables or cover.
    content.replaceChildren(...[
      card(), labelled('export.format', grid()),
      (hasSelection || hasOpen) && scopes(),
      chapters(),
      isBook && is(PAGED) && tick('titlePage'),
      is(['pdf', 'docx']) && tick('contents'),
      ...format === 'pdf' && spec.outlineFigures ? [tick('figures'), tick('tables')] : [],
      !is(PLAINISH) && tick('bibliography'),
      is(WORDLIKE) && choice('form', ['edit', 'book']),
      format === 'epub' && spec.hasCover && tick('cover'),
      is(PLAINISH) && choice('split', ['one', 'each']),
      note(),
    ].filter(part => part instanceof HTMLElement))
    if (focused) document.getElementById(focused)?.focus({ preventScroll: true })
    fitHeight()
  }

  function card(): HTMLElement {
    const card = el('div', 'card filecard')
    const row = card.appendChild(el('div', 'row'))
    const lines = el('div', 'rowtext')
    lines.append(el('span', 'named', spec.title), el('span', 'hint facts', facts()))
    row.append(iconSpan(isBook ? 'menu_book' : 'description'), lines)
    return card
  }

  /** Counts what goes out. */
  function facts(): string {
    const out = listed()?.filter(({ id }) => picked.has(id))
    // Three ways to count: the ticked chapters where there is a list, else the totals given for
    // the selection, the open chapter or the whole. A chapter without a word count adds 0, so two
    // ticked ones with 1200 and none give 2 chapters and 1200 words.
    const { chapters: count, words } = out ? { chapters: out.length, words: out.reduce((sum, { words }) => sum + (words || 0), 0) }
      : now.scope === 'selection' ? spec.selection : now.scope === 'chapter' ? spec.open : spec
    return [
      count === 1 ? t('export.chapterOne') : t('export.chapters', { count: number(count) }),
      t('export.words', { count: number(words) }),
      ...!PAPERLESS.includes(now.format) && spec.pageFormat ? [formatSaid(spec.pageFormat, spec.pageSize)] : [],
    ].join(' · ')
  }

  function grid(): HTMLElement {
    const grid = el('div', 'formats')
    for (const [at, { id, icon, owner, label, title }] of tiles.entries()) {
      const tile = grid.appendChild(el('button', 'format'))
      tile.type = 'button'
      tile.id = `ex-${id}`
      tile.setAttribute('aria-pressed', String(id === now.format))
      tile.append(iconSpan(icon), el('span', '', owner ? label : t(`export.format.${id}`)))
      if (owner) {
        tile.dataset.tip = t('export.fromAddon', { name: title ?? owner })
        // Marks where the tiles of add-ons begin: one with an owner whose predecessor has none, or
        // that has no predecessor. Of two add-on tiles in a row only the former gets the class.
        tile.classList.toggle('first', !tiles[at - 1]?.owner)
      }
      // Goes through `turn` and not `set`, so a new format also puts the tick for the title page
      // back to its default.
      tile.addEventListener('click', () => turn({ format: id }))
    }
    return grid
  }

  function scopes(): HTMLElement {
    const offered: Scope[] = ['book', ...hasSelection ? ['selection' as const] : [], ...hasOpen ? ['chapter' as const] : []]
    return labelled('export.scope', segment(offered.map(scope => ({ label: t(`export.scope.${scope}`, null, of), on: scope === now.scope, pick: () => turn({ scope }) }))))
  }

  function chapters(): HTMLElement | null {
    const rows = listed()
    if (!rows) return null
    const box = el('div', 'card which')
    for (const { id, title, unprinted } of rows) {
      const row = box.appendChild(tickRow(`ex-${id}`, title || t('tree.untitled'), picked.has(id), on => {
        if (on) picked.add(id)
        else picked.delete(id)
        // Renews the counts in place. Without a full `draw`, the list and the box just ticked stay
        // as they are.
        content.querySelector('.facts')!.textContent = facts()
      }))
      row.lastElementChild!.classList.add('named')
      if (!unprinted) continue
      const sign = iconSpan('print_disabled')
      row.append(sign, el('span', 'unseen', t('tree.notPrinted')))
    }
    return labelled('export.which', box)
  }

  const choice = <Key extends 'form' | 'split'>(key: Key, values: readonly (typeof now)[Key][]) =>
    labelled(`export.${key}`, segment(values.map(value => ({ label: t(`export.${key}.${value}`), on: now[key] === value, pick: () => set({ [key]: value }) }))))

  function note(): HTMLElement {
    // The empty object stands in when no tile has the current format; the note then falls back to
    // the program's own text for it.
    const { owner, title } = tiles.find(({ id }) => id === now.format) ?? {}
    return info(owner ? t('export.note.addon', { name: title ?? owner }) : t(`export.note.${now.format}`))
  }

  /** Nothing looks a text up while a file is written, so its words go along. */
  function plan(): Plain {
    const { owner, label } = tiles.find(({ id }) => id === now.format) ?? {}
    // Gets the bare word out of a numbered text: what would read "Figure 3" with a count of 3
    // becomes "Figure" once the count is empty and the space is trimmed.
    const word = (key: string) => t(key, { count: '' }).trim()
    // All of `now` goes along, including values whose rows the current format does not show:
    // figures ticked for `pdf` are still true after a change to `docx`. The set of chapters
    // becomes an array.
    return {
      ...now, label: owner ? label : t(`export.pick.${now.format}`), picked: listed() && [...picked],
      sourcesHead: t(sourcesTitleKey(spec)), figureWord: word('export.figure'), tableWord: word('export.table'),
      contentsHead: t('export.contentsHead'), contentsWait: t('export.contentsWait'),
    }
  }

  draw()
  focusLater(go)
}

import { BOOK_FACES } from '../../../common/faces'
import { CHAPTER_HEADS, COUNT_STYLES, CUSTOM, PAGE_FORMATS, PAGE_NUMBERS, PARAGRAPHS } from '../../../common/volume'
import { el, faceOf, iconSpan, number, t } from '../../page'
import { buttonRow, content, dialog, faultLine } from '../frame'
import { formatChooser, keyedChoice, languageChooser } from './choices'
import { brow, explained, setCard, type SetRow } from './layout'
import { ownSizeRow } from './ownsize'
import { bookPaper, dressPaper } from './paper'
import { sampleLines, sampleReference, sampleText } from './stage/texts'
import { breaksMove, editing, of, paperMm, question, values } from './state'
import { formCard, templateChooser, templateNow } from './template'
import { typed, type TitleField } from './titlefield'

// What the dialog opens with: a few rows, each answered already, beside a sheet set by their answers.

// What the author types in, and what a press is on its way to, stands through every draw.
const frame = el('div', 'bookview')
const column = frame.appendChild(el('div', 'bookcolumn'))
const side = frame.appendChild(el('div', 'bookside'))
side.setAttribute('aria-hidden', 'true')
const titles = el('div', 'card')
const notice = el('p', 'booknotice')
notice.setAttribute('role', 'status')

/** The parts of the title card that follow a draw. */
let follow: () => void = () => {}
/** Brings the typed fields up to date, also while the other view stands: the title is checked and written as its field has it. */
export let followTyped: () => void = () => {}

/** Lays the view's standing parts; `title` is the field of the volume's title. */
export function layFirst(title: TitleField): void {
  const name = titles.appendChild(brow(t('dialog.book.name', null, of), title.row))
  name.append(title.line)
  const subtitle = of === 'book' ? typed('f-subtitle', 'subtitle', 200) : null
  if (subtitle) titles.append(explained(brow(t('dialog.book.subtitle'), subtitle), subtitle, 'subtitle', t('dialog.book.subtitle.hint')))
  const chosen = el('div', 'chosen')
  titles.append(chosen)
  followTyped = () => {
    if (editing) showTyped(title.input, values.title)
    if (subtitle) showTyped(subtitle, values.subtitle)
  }
  follow = () => {
    followTyped()
    chosen.replaceChildren(brow(t('dialog.book.language'), languageChooser()))
    if (of === 'book' || editing) return
    const template = templateChooser()
    chosen.append(explained(brow(t('dialog.book.template'), template), template, 'template', t('dialog.book.template.hint')))
  }
  column.append(titles, el('section'), notice)
}

/** Shows what a step has brought back. Only where it differs: a text set by the page takes the field's own undo away. */
function showTyped(input: HTMLInputElement, text: string): void {
  if (input.value === text) return
  input.value = text
  input.dispatchEvent(new Event('input'))
}

export function drawFirst(): void {
  follow()
  column.children[1].replaceWith(setCard(templateNow() ? 'dialog.book.form' : 'dialog.book.typeset', !editing, templateNow() ? formCard : setRows))
  const { book, pages = 0 } = question
  notice.hidden = !(book && pages > 0 && breaksMove(book, values))
  if (!notice.hidden) notice.replaceChildren(iconSpan('info'), t('dialog.book.repaginate', { count: number(pages) }))
  if (!frame.isConnected) {
    column.append(faultLine, buttonRow)
    content.replaceChildren(frame)
  }
  settle()
}

function setRows(setRow: SetRow, card: HTMLElement): void {
  const row = (key: Parameters<typeof keyedChoice>[0], list: readonly string[], stacked = false) =>
    setRow(key, t(`dialog.book.${key}`, null, of), keyedChoice(key, list), stacked)
  if (of === 'binder') row('pageFormat', PAGE_FORMATS.binder)
  else setRow('pageFormat', t('dialog.book.pageFormat'), formatChooser())
  if (of === 'book' && values.pageFormat === CUSTOM) card.append(brow(t('dialog.book.ownSize'), ownSizeRow(), true))
  row('paragraphs', PARAGRAPHS)
  row('pageNumbers', PAGE_NUMBERS[of], of === 'binder')
  if (of === 'binder') return
  row('chapterHead', CHAPTER_HEADS, true)
  if (values.chapterHead === 'count' || values.chapterHead === 'both') row('countStyle', COUNT_STYLES)
}

/** The face of a volume that has none of its own. */
export const programFace = (): string => faceOf(dialog.settings.bookFont) ?? BOOK_FACES.merriweather

/** Waits for the face the sheet is about to stand in, so that the window never shows it in another. */
export const sampleFace = (): Promise<unknown> =>
  document.fonts.load(`8px ${faceOf(values.typeset.bookFont) ?? programFace()}`, sampleText('sheetText') + sampleText('sheetChapter')).catch(() => {})

/** Draws the sheet from the values that hold, and once more when its typefaces have come: a trim cannot be undone. */
function settle(again = false): void {
  const paper = bookPaper(
    { ...values, wide: paperMm()[0] },
    sampleLines('sheetText'), sampleText('sheetChapter'), t(`set.countStyle.${values.countStyle}`),
    templateNow() && sampleReference(),
  )
  side.replaceChildren(paper)
  dressPaper(paper, values, of)
  if (again || document.fonts.status === 'loaded') return
  void document.fonts.ready.then(() => { if (paper.isConnected) settle(true) })
}

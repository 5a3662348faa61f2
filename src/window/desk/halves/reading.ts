import type { Doc } from '../../../common/editor'
import { failed, type SecondVersion } from '../../../common/records'
import { api, el, iconSpan, lang, number, t } from '../../page'
import { loadFaces, newSheetIn, pourChapter } from '../../pour'
import { settings, state } from '../../working'
import { canLay } from '../chapters'
import { firstBox } from '../frame'
import { treeNode } from '../order'
import { paintHead, pourPrelude, rollToLines, sheetFactor, stackScale } from '../sheets'
import { desk } from '../state'
import { closeButton, layHalved, quietButton } from './halves'

// A second version, to be read and copied from, beside the chapter as the project holds it. It is no half: it has neither
// caret nor saving, and nothing of the desk refers to it.

export interface SecondShown { dir: string; id: string; list: readonly SecondVersion[]; at: number; box: HTMLElement; gap: HTMLElement }
export let secondShown: SecondShown | null = null

/** What can be done with the version shown. */
export interface Answers { page(at: number): unknown; keep(): unknown; drop(): unknown }

export function closeSecond(): void {
  if (!secondShown) return
  secondShown.box.remove()
  secondShown.gap.remove()
  secondShown = null
  layHalved(desk.halves.length > 1)
  markLone()
}

/** Marks the row of a version without a chapter while it is being read. */
function markLone(): void {
  for (const row of document.querySelectorAll<HTMLElement>('.tlone')) row.classList.toggle('shown', row.dataset.lone === secondShown?.id)
}

/** When a version was written, in words. */
export function whenSaid(mtime: number): string {
  const date = new Date(mtime)
  const time = date.toLocaleTimeString(lang, { hour: '2-digit', minute: '2-digit' })
  if (date.toDateString() === new Date().toDateString()) return t('second.today', { time })
  return t('second.day', { date: date.toLocaleDateString(lang, { day: 'numeric', month: 'long' }), time })
}

/** Shows one of a chapter's second versions. */
export async function openSecond(dir: string, id: string, list: readonly SecondVersion[], at: number, answers: Answers): Promise<void> {
  const { name, unreadable } = list[at]
  const read = unreadable ? null : await api.manuscript.readSecond(dir, id, name)
  if (state.book?.dir !== dir) return
  closeSecond()
  const doc = read && !failed(read) ? read.doc : null
  const stack = readingStack()
  const paper = el('div', 'paper')
  paper.append(stack)
  const surface = el('div', 'desk')
  surface.tabIndex = 0
  surface.setAttribute('aria-label', t('second.label'))
  surface.append(doc ? paper : el('p', 'readbroke', t('second.unreadable')))
  const box = el('div', 'half reading')
  box.append(headOf(id, list, at, Boolean(doc), answers), surface)
  const gap = el('div', 'halfgap')
  firstBox.after(gap, box)
  secondShown = { dir, id, list, at, box, gap }
  layHalved(true)
  markLone()
  if (doc) await pourSecond(doc, stack, paper)
}

/** A stack with the volume's typesetting on it and nothing of the editor. */
function readingStack(): HTMLElement {
  const { stack: written } = desk.view
  const stack = el('div', `${written.className} reading`)
  stack.lang = written.lang
  for (const name of Array.from(written.style)) if (name.startsWith('--')) stack.style.setProperty(name, written.style.getPropertyValue(name))
  return stack
}

function headOf(id: string, list: readonly SecondVersion[], at: number, readable: boolean, { page, keep, drop }: Answers): HTMLElement {
  const when = whenSaid(list[at].mtime)
  const many = list.length > 1
  const said = el('span', 'readsaid', !treeNode(id) ? t('second.headLone', { when })
    : many ? t('second.headMany', { index: number(at + 1), count: number(list.length), when }) : t('second.head', { when }))
  // The dot goes over to the next line with its words, not with the time.
  said.append(el('span', 'readonly', ` ·\u00A0${t('second.readOnly')}`))
  const line = el('div', 'readline')
  line.append(iconSpan('call_split'), said)
  if (many) line.append(quietButton('iconbtn', 'arrow_forward', 'second.next', () => page((at + 1) % list.length)))
  line.append(closeButton(closeSecond))

  const answer = (look: string, key: string, act: () => unknown) => {
    const button = el('button', `btn ${look}`, t(key))
    button.type = 'button'
    button.addEventListener('click', act)
    return button
  }
  const kept = answer('primary', 'second.keep', keep)
  kept.disabled = !readable
  const acts = el('div', 'readacts')
  acts.append(kept, answer('quiet', 'second.delete', drop))
  const head = el('div', 'readhead')
  head.append(line, acts)
  return head
}

/** Poured whole by the desk's own engine, so that both sides break alike. */
async function pourSecond(doc: Doc, stack: HTMLElement, paper: HTMLElement): Promise<void> {
  await loadFaces([doc], newSheetIn(stack), desk.view.drawing.imageHome)
  await canLay()
  if (!stack.isConnected) return
  stack.replaceChildren()
  const node = treeNode(secondShown!.id)
  const drawing = pourPrelude(doc, node)
  const first = newSheetIn(stack, drawing)
  paintHead(first.parentElement, node)
  pourChapter(doc, first, () => newSheetIn(stack, drawing), drawing)

  const factor = sheetFactor()
  stack.dataset.cols = String(settings.sheetColumns ?? 1)
  stack.style.setProperty('--cols', String(Math.min(settings.sheetColumns ?? 1, stack.childElementCount)))
  stack.style.transform = stackScale(factor)
  paper.style.width = `${Math.round(stack.offsetWidth * factor)}px`
  paper.style.height = `${Math.round(stack.offsetHeight * factor)}px`
  rollToLines(paper.parentElement!, stack)
}

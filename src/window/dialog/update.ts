import type { Asked } from '../../common/dialogs'
import type { UpdateOffer } from '../../common/records'
import { api, el, number, run, t } from '../page'
import { answer, buttonRow, content, dialog, fitHeight, focusLater, title } from './frame'
import { button } from './form'
import { cardRow } from './setup'

// The offer of a new version. Its button turns the dialog into the download, which the program's restart ends.

const millions = (bytes: number) => number(Math.round(bytes / 1e5) / 10)

/** So long the keys must have rested before one of them can answer an offer that came by itself, in ms. */
const REST = 500

/** Who is writing as the offer comes up goes on for some words, and none of their keys may restart the program. */
function bideKeys(): void {
  let last = performance.now()
  window.addEventListener('focus', () => { last = performance.now() })
  window.addEventListener('keydown', event => {
    const rested = performance.now() - last > REST
    last = rested ? -Infinity : performance.now()
    if (rested || event.key === 'Escape') return
    event.preventDefault()
    event.stopImmediatePropagation()
  }, true)
}

export function renderUpdate({ version, current, size, manual, page, start }: Asked<'update'>): void {
  title.textContent = t('dialog.update.title', { version })
  // What cannot be put in its own place promises no restart and fetches nothing.
  content.append(el('p', 'dlg-text', manual ? t('dialog.update.manual') : t('dialog.update.body', { current })))
  if (!manual) {
    // Never the whole installer's size in the place of one that is not known.
    const chip = size === null ? [] : [el('span', 'atag', t('dialog.setup.weight', { size: millions(size) }))]
    content.appendChild(el('div', 'card')).append(cardRow(t('dialog.update.size'), t('dialog.update.sizeWhy'), '', ...chip))
  }

  const go = button(t(manual ? 'dialog.update.page' : 'dialog.update.go'), 'primary')
  go.addEventListener('click', () => {
    if (!manual) return download({ version, size })
    void run('The download page', api.openWeb(page))
    answer()
  })
  const later = button(t('dialog.update.later'))
  later.addEventListener('click', () => answer())
  buttonRow.append(go, later)
  dialog.confirmButton = go
  if (start === undefined) bideKeys()
  if (start && !manual) go.click()
  else focusLater(go)
}

/** From here on nothing clicks the dialog away: it goes with the program, or when the update came to nothing. */
function download({ version, size }: Pick<UpdateOffer, 'version' | 'size'>): void {
  title.textContent = t('dialog.updating.title', { version })
  const row = cardRow(t('dialog.updating.state', { done: number(0), all: millions(size ?? 0) }), '', '')
  const [state, saved] = row.querySelectorAll<HTMLElement>('.rowtext > *')
  state.className = 'rowlabel'
  state.role = 'status'
  const percent = row.appendChild(el('span', 'atag', t('dialog.update.percent', { pct: 0 })))
  const card = el('div', 'card')
  card.append(row)
  content.replaceChildren(el('p', 'dlg-text', t('dialog.updating.body')), card)
  for (const one of buttonRow.querySelectorAll('button')) one.disabled = true
  dialog.confirmButton = null
  dialog.sealed = true
  fitHeight()

  api.update.onProgress(({ percent: part, transferred, total }) => {
    const pct = Math.round(Math.min(part, 100))
    percent.textContent = t('dialog.update.percent', { pct })
    state.textContent = part < 100
      ? t('dialog.updating.state', { done: millions(transferred ?? 0), all: millions(total ?? size ?? 0) })
      : t('dialog.updating.restart')
  })
  // Only now is it so. What could not be written the working window asks about, and no dialog may lie over that.
  api.update.onWritten(written => {
    if (!written) return answer()
    saved.textContent = t('dialog.updating.saved')
    fitHeight()
  })
  api.update.onBroke(() => answer())
  api.update.run().then(
    done => { if (!done.ok) answer({ failed: true, why: done.why }) },
    (fault: Error | null) => answer({ failed: true, why: String(fault?.message ?? fault) }),
  )
}

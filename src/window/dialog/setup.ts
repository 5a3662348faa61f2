import type { Asked } from '../../common/dialogs'
import { el, number, t } from '../page'
import { answer, content, focusLater, title } from './frame'
import { button, folderBrowseButton, onlyButton } from './form'

/** The first start asks two or three small things, each with a default that carries. */
export function renderSetup({ defaultDir, shortcut, packs }: Asked<'setup'>): void {
  const chosen = { dir: defaultDir, shortcut: true, grammar: true }
  title.textContent = t('dialog.setup.title')
  content.append(el('p', 'dlg-text', t(shortcut ? 'dialog.setup.body' : 'dialog.setup.bodyTwo')))

  const card = content.appendChild(el('div', 'card'))
  const path = el('input', 'mono')
  path.readOnly = true
  path.value = chosen.dir
  path.setAttribute('aria-label', t('dialog.setup.dir'))
  const folder = el('div', 'inputrow')
  folder.append(path, folderBrowseButton(() => chosen.dir, dir => { path.value = chosen.dir = dir }))
  card.append(cardRow(t('dialog.setup.dir'), t('dialog.setup.dirWhy'), 'stacked', folder))
  if (shortcut) card.append(cardRow(t('dialog.setup.shortcut'), t('dialog.setup.shortcutWhy'), '', toggle('dialog.setup.shortcut', on => { chosen.shortcut = on })))

  const sizes = el('div', 'packs')
  for (const { tag, weight } of packs) {
    const pack = sizes.appendChild(el('div', 'pack', t(`set.language.${tag}`)))
    pack.append(el('span', 'atag', t('dialog.setup.weight', { size: number(weight) })))
  }
  // With nothing to fetch it is only a matter of switching on.
  const grammar = packs.length ? 'dialog.setup.grammar' : 'set.grammar'
  card.append(cardRow(t(grammar), t(packs.length ? 'dialog.setup.grammarWhy' : 'set.grammar.hint'), '', sizes, toggle(grammar, on => { chosen.grammar = on })))
  content.append(el('p', 'dlg-aside', t('dialog.setup.backup')))

  const go = button(t('dialog.setup.go'), 'primary')
  go.addEventListener('click', () => answer({ ...chosen }))
  onlyButton(go)
  focusLater(go)
}

/** A row of a card: what it is and what it costs, with its controls at the right, or under it where `stacked`. */
export function cardRow(label: string, why: string, how: 'stacked' | '', ...controls: HTMLElement[]): HTMLElement {
  const row = el('div', `row ${how}`.trim())
  const words = row.appendChild(el('div', 'rowtext'))
  words.append(el('div', '', label), el('div', 'hint', why))
  row.append(...controls)
  return row
}

/** A switch that starts on. */
function toggle(labelKey: string, onTurn: (on: boolean) => void): HTMLButtonElement {
  const control = el('button', 'swx')
  control.type = 'button'
  control.setAttribute('role', 'switch')
  control.setAttribute('aria-checked', 'true')
  control.setAttribute('aria-label', t(labelKey))
  control.append(el('span', 'knob'))
  control.addEventListener('click', () => {
    const on = control.getAttribute('aria-checked') !== 'true'
    control.setAttribute('aria-checked', String(on))
    onTurn(on)
  })
  return control
}

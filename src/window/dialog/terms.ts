import { el, t } from '../page'
import { answer, content, focusLater, holdLow, title } from './frame'
import { button, onlyButton } from './form'

/** Room for the terms, in pixels, and for all that stands around them. */
const ROOM = { least: 120, most: 360, around: 162 }

/** The terms of use: plain text, a paragraph wherever a line stands empty, the breaks within one being mere wrapping. */
const termsParagraphs = (text: string): string[] =>
  text.split(/\n\s*\n/).map(paragraph => paragraph.trim().replace(/\s+/g, ' ')).filter(Boolean)

export function renderTerms(text: string | null): void {
  title.textContent = t('set.terms')
  const box = content.appendChild(el('div', 'terms'))
  holdLow(box, ROOM)
  box.tabIndex = 0
  box.setAttribute('role', 'document')
  box.setAttribute('aria-label', t('set.terms'))
  const paragraphs = termsParagraphs(text ?? '')
  box.append(...(paragraphs.length ? paragraphs : [t('set.terms.gone')]).map(paragraph => el('p', '', paragraph)))
  const ok = button(t('dialog.ok'), 'primary')
  ok.addEventListener('click', () => answer(true))
  onlyButton(ok)
  focusLater(ok)
}

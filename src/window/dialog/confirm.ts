/*
 * Fills the dialog frame with either a notice to acknowledge or a question to confirm. Both answer
 * through the frame: the notice with true, the question with true as well or, where it offers a
 * tick, with an object that carries the tick's state.
 */
import type { Confirming, Worded } from '../../common/dialogs'
import { el, t } from '../page'
import { answer, content, fitHeight, focusLater, title } from './frame'
import { atStake, button, buttons, checkbox, onlyButton } from './form'

/** Something the author must hear and confirm having read. */
export function renderNotice({ title: heading, body, values, severe, of }: Worded): void {
  title.textContent = t(heading, values, of)
  title.classList.toggle('danger', Boolean(severe))
  content.append(el('p', 'dlg-text', t(body, values, of)))
  const ok = button(t('dialog.ok'), 'primary')
  ok.addEventListener('click', () => answer(true))
  onlyButton(ok)
  focusLater(ok)
}

/** A question with two answers and at most one tick that says what else happens. */
export function renderConfirm({ title: heading, body, bodyArmed, confirm, check, values, severe, of }: Confirming): void {
  title.textContent = t(heading, values, of)
  const sentence = content.appendChild(el('p', 'dlg-text'))
  const yes = button(t(confirm, null, of))
  // `paint` may be named before it stands, since function declarations are hoisted. The sentence
  // can change its length with the tick, so the height is fitted again.
  const tick = check ? checkbox(t(check, values, of), () => { paint(); fitHeight() }) : null

  function paint(): void {
    sentence.textContent = t(tick?.checked && bodyArmed ? bodyArmed : body, values, of)
    // Where there is a tick, it alone decides what is at stake, and `severe` is not asked.
    atStake(tick ? tick.checked : Boolean(severe), yes)
  }

  yes.addEventListener('click', () => answer(tick ? { toTrash: tick.checked } : true))
  buttons(yes)
  paint()
  focusLater(yes)
}

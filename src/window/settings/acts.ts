import { api, askDialog, showStrip, t } from '../page'

// What the buttons of rows do.

/** Sets these settings back to their defaults after a question: one write, and one step to undo. */
export async function resetAll(keys: string[]): Promise<void> {
  const sure = await askDialog('confirm', { title: 'set.resetAll.title', body: 'set.resetAll.body', confirm: 'set.resetAll.confirm' })
  if (sure && !await api.settings.reset(keys)) showStrip('name.write', { message: '' })
}

export const showTerms = (): Promise<unknown> => askDialog('terms', {})

/** Looks for a new version. Somebody asked, so every answer is said; nothing is downloaded before a question. */
export async function lookForUpdate(button: HTMLButtonElement): Promise<void> {
  const text = button.textContent
  button.disabled = true
  button.textContent = t('set.update.looking')
  const answer = await api.update.check().finally(() => {
    button.disabled = false
    button.textContent = text
  })
  if ('failed' in answer) showStrip('set.update.broke', { why: answer.why || t('strip.updateNoReason') })
  else if (!answer.has) showStrip('set.update.none')
  else await api.update.go(false)
}

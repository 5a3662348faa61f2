import type { Asked } from '../../common/dialogs'
import type { Failure } from '../../common/records'
import { api, t } from '../page'
import { answer, faultLine, fitHeight, focusLater, title } from './frame'
import { button, buttons, field, folderBrowseButton } from './form'
import { nameField, writeFailed } from './namefield'

/** A new project: its name, its author and the folder it is made in. The dialog makes it and answers where it lies. */
export function renderProject({ defaultParent = '' }: Asked<'project'>): void {
  title.textContent = t('dialog.project.title')
  let parent = defaultParent
  let named = false
  let creating = false

  const create = button(t('dialog.project.create'), 'primary')
  const paint = () => { create.disabled = creating || !named }
  paint()
  const name = nameField({
    labelKey: 'dialog.project.name',
    parentOf: () => parent,
    onState: free => { named = free; paint() },
  })
  const author = field('author', 'dialog.project.author')
  const location = field('parent', 'dialog.project.path', { value: parent, mono: true })
  location.input.readOnly = true
  location.row.append(folderBrowseButton(() => parent, folder => {
    location.input.value = parent = folder
    void name.validate()
  }))

  create.addEventListener('click', async () => {
    if (creating) return
    creating = true
    paint()
    if (!faultLine.hidden) {
      faultLine.hidden = true
      fitHeight()
    }
    const refusal = await make()
    if (!refusal) return
    creating = false
    refusal()
    paint()
  })

  /** Makes the project and answers; or tells how to say why it could not be. */
  async function make(): Promise<(() => void) | null> {
    if (!await name.submit()) return () => name.input.focus()
    const made = await api.library.create({ name: name.input.value, author: author.input.value, parent })
      .catch((fault: Error): Failure => ({ error: { code: 'write', message: fault.message } }))
    if ('error' in made) return () => writeFailed(made.error, name, create)
    // The next project is offered the same place; this one stands whether or not that is remembered.
    await api.settings.set('newProjectDir', parent).catch(() => {})
    answer({ dir: made.dir })
    return null
  }

  buttons(create)
  void name.validate()
  focusLater(name.input)
}

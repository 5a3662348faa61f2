import type { Plain } from '../../../common/port'
import { itemKey, TYPESET, type TypesetKey } from '../../../common/typeset'
import { TEMPLATES_IN, templateOf, type Template } from '../../../common/volume'
import { t } from '../../page'
import { segment } from '../form'
import { chooser, keyed, ticked } from './choices'
import { changed } from './draw'
import { explained, type SetRow } from './layout'
import { advNumber } from './rows'
import { editing, rowDeviates, rowValue, inherited, of, putRow, values } from './state'

// A new binder can be laid down for a purpose: a form, and the first empty documents. The template itself is not kept.

/** What the chosen template lays down; null for none, and for every volume but a binder being made. */
export const templateNow = (): Template | null => of === 'binder' && !editing ? templateOf(values.template) : null

/** The template's answers take the place of what the last binder handed on; without one, that comes back. */
function pickTemplate(picked: string): void {
  values.template = TEMPLATES_IN.find(id => id === picked) ?? 'standard'
  const template = templateOf(values.template)
  Object.assign(values, inherited.fields, template?.fields)
  values.typeset = { ...template?.typeset ?? inherited.typeset }
  changed()
}

export function templateChooser(): HTMLButtonElement {
  const items = () => TEMPLATES_IN.map(id => ticked(id, t(`set.template.${id}`), id === values.template))
  const button = chooser('ts-template', t(`set.template.${values.template}`), items, pickTemplate)
  button.dataset.row = 'template'
  return button
}

/** The rows in which faculties differ; the rest of the form is laid down in silence. */
export function formCard(setRow: SetRow): void {
  const put = (key: TypesetKey) => (value: string | number) => { putRow(key, value); changed() }

  const styles = TYPESET.citeStyle.items!
  const style = segment(styles.map(item => ({ label: t(itemKey('citeStyle', item)), on: rowValue('citeStyle') === item, pick: () => put('citeStyle')(item) })))
  setRow('citeStyle', t('set.citeStyle'), keyed(style, 'citeStyle', styles))

  for (const [key, text] of [['lineHeight', 'set.lineHeight'], ['marginOuter', 'set.marginOuter.paper']] as const) {
    const { box, input } = advNumber(key, TYPESET[key], rowValue(key) as number, rowDeviates(key), put(key))
    explained(setRow(key, t(text), box), input, key, t(`${text}.hint`))
  }
}

/** The empty documents that a new volume is made with. */
export const scaffold = (): Plain[] =>
  (templateNow()?.docs ?? []).map(({ id, ...marks }) => ({ ...marks, title: t(`template.doc.${id}`) }))

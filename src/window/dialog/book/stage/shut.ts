import { el, t } from '../../../page'
import { of, values } from '../state'

/** The volume shut, as its tile shows it, and beside it the paper that its pages are printed on. */
export function shutVolume(): HTMLElement {
  const stage = el('div', 'shutstage')
  const cover = el('span', 'cover')
  if (values.cover) {
    const picture = cover.appendChild(el('img'))
    picture.src = values.cover
    picture.alt = ''
  } else cover.append(el('span', 'cover-blank', values.title.trim() || t('tree.untitled')))
  const tile = stage.appendChild(el('span', of === 'binder' ? 'shuttile leafstack' : 'shuttile'))
  tile.append(cover)
  if (values.texture) stage.appendChild(el('span', 'swatch')).style.backgroundImage = `url("${values.texture}")`
  return stage
}

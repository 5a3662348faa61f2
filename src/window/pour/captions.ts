import { sourceOf, type Block } from '../../common/editor'
import { el } from '../page/elements'
import { t } from '../page/texts'
import type { Drawing } from './drawing'
import { HOLLOW_CLASS } from './holds'

/** The label that leads a picture's or table's caption, '' where the volume numbers none. */
export function figureSign(block: Block, index: number, { figNumbers }: Drawing): string {
  const figure = figNumbers?.get(index)
  return figure ? t(block.image ? 'export.figure' : 'export.table', { count: figure }) : ''
}

/** The credit line of a picture or the caption of a table, led by its figure number; null where there is neither. */
export function captionNode(block: Block, index: number, drawing: Drawing): HTMLElement | null {
  const words = sourceOf(block.source)
  const figure = figureSign(block, index, drawing)
  if (!words && !figure) return null
  const caption = el('span', `source ${HOLLOW_CLASS}`)
  if (figure) caption.dataset.mark = figure
  if (words) caption.append(words)
  caption.contentEditable = 'false'
  return caption
}

import { ALIGNS, alignOver, RATIO, setAlign, SOURCE_MOST, sourceOf, type Block, type Place } from '../../../common/editor'
import { keyHint, showStrip, t } from '../../page'
import type { FloatingItem } from '../../page/floating'
import { baseAlign } from '../sheets'
import { desk } from '../state'
import { applyMarks, dropBlank, setCursor } from '../writing'
import { typedRatio } from './sizing'

// A picture's own menu: what only a picture has first, then what every paragraph has. Every act is the picture's, wherever
// the caret stands.

/** The ratios offered. Any other may be typed. */
const RATIOS = ['1:1', '4:3', '3:2', '16:9', '3:4', '2:3'] as const
const IMAGE_ALIGNS = ['left', 'center', 'right'] as const

const ALIGN_TEXT = { left: 'tool.align.left', center: 'tool.align.center', right: 'tool.align.right' } as const

/** Where a picture stands. A justified one is drawn at the left. */
function imageAlign(index: number): typeof IMAGE_ALIGNS[number] {
  const { openDoc } = desk.view
  const align = openDoc && alignOver(openDoc, [index, 0], [index, 0], baseAlign())
  return IMAGE_ALIGNS.find(one => one === align) ?? 'left'
}

export function imageItems(block: Block, index: number): FloatingItem[] {
  const { source, width, ratio } = block
  return [
    { id: 'source', field: true, label: t('image.source.own'), value: source ?? '', placeholder: t('image.source.hint'), most: SOURCE_MOST },
    ...source ? [{ id: 'noSource', icon: 'remove', label: t('image.source.off') }] : [],
    { separator: true },
    {
      id: 'align', label: t('image.align'), value: imageAlign(index),
      choice: IMAGE_ALIGNS.map(id => ({ id, icon: `format_align_${id}`, label: t(ALIGN_TEXT[id]) })),
    },
    { separator: true },
    { id: 'ratio?', icon: 'aspect_ratio', label: t('image.ratio'), items: ratioItems(block) },
    ...width || ratio ? [{ id: 'size', icon: 'restart_alt', label: t('image.size.reset') }] : [],
    { separator: true },
    { id: 'copy', icon: 'content_copy', label: t('menu.copy'), shortcut: keyHint('copy') },
    { id: 'cut', icon: 'content_cut', label: t('menu.cut'), shortcut: keyHint('cut') },
    { id: 'paste', icon: 'content_paste', label: t('image.paste'), shortcut: keyHint('paste') },
    { separator: true },
    { id: 'drop', icon: 'remove', label: t('menu.removeImage') },
  ]
}

function ratioItems({ ratio = '' }: Block): FloatingItem[] {
  const row = (value: string, label: string) => ({ id: `ratio:${value}`, icon: value === ratio ? 'check' : undefined, label })
  return [
    row('', t('image.ratio.file')),
    { separator: true },
    ...RATIOS.map(value => row(value, value)),
    // Last, so that the arrow keys run through the offers before they come into a field.
    { id: 'ratio', field: true, label: t('image.ratio.own'), value: ratio, placeholder: t('image.ratio.hint') },
  ]
}

/** Carries out a row. The chapter is asked and not the drawn picture, which is new after every pick. */
export function tookImage(index: number, picked: string): void {
  const block = desk.view.openDoc?.blocks[index]
  if (!block?.image) return
  const at: Place = [index, 0]
  const change = (change: (block: Block) => unknown) => applyMarks(at, at, ({ blocks }) => change(blocks[index]))
  const [, row, value = ''] = /^(\w+):?(.*)$/s.exec(picked) ?? []
  if (row === 'drop') dropBlank(index, 'image')
  else if (row === 'align') {
    if (ALIGNS.some(one => one === value) && value !== imageAlign(index)) applyMarks(at, at, doc => setAlign(doc, at, at, value, baseAlign()))
  } else if (row === 'source') {
    const source = sourceOf(value)
    if (source && source !== block.source) change(block => { block.source = source })
  } else if (row === 'noSource') {
    if (block.source) change(block => delete block.source)
  } else if (row === 'size') {
    if (block.width || block.ratio) change(block => delete block.width && delete block.ratio)
  } else if (row === 'ratio') {
    const ratio = typedRatio(value)
    if (ratio === null) showStrip('strip.imageRatio')
    else if (ratio !== (block.ratio ?? '')) change(block => ratio ? block.ratio = ratio : delete block.ratio)
  }
}

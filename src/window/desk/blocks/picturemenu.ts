import { ALIGNS, alignOver, setAlign, SOURCE_MOST, sourceOf, type Block, type Place } from '../../../common/editor'
import { api, keyHint, showStrip, t } from '../../page'
import type { FloatingItem } from '../../page/floating'
import { baseAlign } from '../sheets'
import { desk } from '../state'
import { applyMarks, dropBlank, setCursor } from '../writing'
import { pickElement } from './picking'
import { clipPicked } from './pictureclip'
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

/** Does something to the picture and not at the caret, which a right click leaves alone. */
type Here = <Given>(act: (block: Block, given: Given) => unknown) => (given: Given) => unknown

export function imageRows(block: Block, index: number): FloatingItem[] {
  const { source, width, ratio } = block
  // The chapter is asked and not the drawn picture, which is new after every pick.
  const here: Here = act => given => {
    const block = desk.view.openDoc?.blocks[index]
    return block?.image && act(block, given)
  }
  return [
    {
      id: 'source', field: true, label: t('image.source.own'), value: source ?? '', placeholder: t('image.source.hint'), most: SOURCE_MOST,
      act: here((block, typed: string) => {
        const source = sourceOf(typed)
        if (source && source !== block.source) change(index, block => { block.source = source })
      }),
    },
    ...source ? [{ id: 'noSource', icon: 'remove', label: t('image.source.off'), act: here(block => { if (block.source) change(index, block => delete block.source) }) }] : [],
    { separator: true },
    {
      id: 'align', label: t('image.align'), value: imageAlign(index),
      choice: IMAGE_ALIGNS.map(id => ({ id, icon: `format_align_${id}`, label: t(ALIGN_TEXT[id]) })),
      act: here((_block, align: string) => {
        const at: Place = [index, 0]
        if (ALIGNS.some(one => one === align) && align !== imageAlign(index)) applyMarks(at, at, doc => setAlign(doc, at, at, align, baseAlign()))
      }),
    },
    { separator: true },
    { id: 'ratio?', icon: 'aspect_ratio', label: t('image.ratio'), items: ratioRows(block, here((block, value: string) => ratioTo(index, block, value))) },
    ...width || ratio ? [{ id: 'size', icon: 'restart_alt', label: t('image.size.reset'), act: here(block => { if (block.width || block.ratio) change(index, block => delete block.width && delete block.ratio) }) }] : [],
    { separator: true },
    { id: 'copy', icon: 'content_copy', label: t('menu.copy'), shortcut: keyHint('copy'), act: here(() => {
      // So the author sees what was copied.
      pickElement(index)
      clipPicked(index, false)
    }) },
    { id: 'cut', icon: 'content_cut', label: t('menu.cut'), shortcut: keyHint('cut'), act: here(() => clipPicked(index, true)) },
    { id: 'paste', icon: 'content_paste', label: t('image.paste'), shortcut: keyHint('paste'), act: here(() => {
      desk.view.stack.focus({ preventScroll: true })
      setCursor([index, 0])
      return api.paste()
    }) },
    { separator: true },
    { id: 'drop', icon: 'remove', label: t('menu.removeImage'), act: here(() => dropBlank(index)) },
  ]
}

function ratioRows({ ratio = '' }: Block, act: (value: string) => unknown): FloatingItem[] {
  const row = (value: string, label: string) => ({ id: `ratio:${value}`, icon: value === ratio ? 'check' : undefined, label, act: () => act(value) })
  return [
    row('', t('image.ratio.file')),
    { separator: true },
    ...RATIOS.map(value => row(value, value)),
    // Last, so that the arrow keys run through the offers before they come into a field.
    { id: 'ratio', field: true, label: t('image.ratio.own'), value: ratio, placeholder: t('image.ratio.hint'), act },
  ]
}

const change = (index: number, change: (block: Block) => unknown) => applyMarks([index, 0], [index, 0], ({ blocks }) => change(blocks[index]))

function ratioTo(index: number, { ratio: now = '' }: Block, value: string): void {
  const ratio = typedRatio(value)
  if (ratio === null) showStrip('strip.imageRatio')
  else if (ratio !== now) change(index, block => ratio ? block.ratio = ratio : delete block.ratio)
}

import { ALIGNS, alignOver, setAlign, SOURCE_MOST, sourceOf, type Block, type Place } from '../../../common/editor'
import { api, keyHint, run, showStrip, t } from '../../page'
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

type Deed = (index: number, value: string, block: Block) => void

const change = (index: number, change: (block: Block) => unknown) => applyMarks([index, 0], [index, 0], ({ blocks }) => change(blocks[index]))

/** What each row does, at the picture and not at the caret, which a right click leaves alone. */
const DEEDS: Readonly<Record<string, Deed>> = {
  source(index, value, block) {
    const source = sourceOf(value)
    if (source && source !== block.source) change(index, block => { block.source = source })
  },
  noSource(index, _value, block) {
    if (block.source) change(index, block => delete block.source)
  },
  align(index, value) {
    const at: Place = [index, 0]
    if (ALIGNS.some(one => one === value) && value !== imageAlign(index)) applyMarks(at, at, doc => setAlign(doc, at, at, value, baseAlign()))
  },
  ratio(index, value, block) {
    const ratio = typedRatio(value)
    if (ratio === null) showStrip('strip.imageRatio')
    else if (ratio !== (block.ratio ?? '')) change(index, block => ratio ? block.ratio = ratio : delete block.ratio)
  },
  size(index, _value, { width, ratio }) {
    if (width || ratio) change(index, block => delete block.width && delete block.ratio)
  },
  copy(index) {
    // So the author sees what was copied.
    pickElement(index)
    clipPicked(index, false)
  },
  cut: index => clipPicked(index, true),
  paste(index) {
    desk.view.stack.focus({ preventScroll: true })
    setCursor([index, 0])
    void run('Pasting', api.paste())
  },
  drop: index => dropBlank(index),
}

/** Carries out a row. The chapter is asked and not the drawn picture, which is new after every pick. */
export function tookImage(index: number, picked: string): void {
  const block = desk.view.openDoc?.blocks[index]
  const [row, ...value] = picked.split(':')
  if (block?.image && Object.hasOwn(DEEDS, row)) DEEDS[row](index, value.join(':'), block)
}

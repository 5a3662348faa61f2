// Pictures. A sheet is measured with them on it, so their proportions have to be known before it is filled: a picture
// that comes later pushes text off the paper that already counted as standing.
import { ratioOf, widthOf, type Block, type Doc } from '../../common/editor'
import { captionNode } from './captions'
import { elementHostMark } from './elements'
import { el } from '../page/elements'
import { registers } from './registers'
import { slots } from './slots'

/** The proportion, width to height, of every picture that has come, by its address. */
const proportions = new Map<string, number>()

// No quote or bracket may end the address in a style sheet either.
const encodePart = (part: string) => encodeURIComponent(part).replace(/['()]/g, sign => `%${sign.charCodeAt(0).toString(16)}`)

/** The address at which the pages find a picture of the volume, or null without a name or a volume. */
export function imageUrl(name: string | null | undefined): string | null {
  if (!name || !registers.imageHome) return null
  return `/~file/${`${registers.imageHome}/${name}`.replaceAll('\\', '/').split('/').map(encodePart).join('/')}`
}

/** Waits for every picture of the chapters whose proportion is not known yet. One that is missing holds nothing up. */
export async function loadPictures(docs: readonly Doc[]): Promise<void> {
  const addresses = new Set(docs.flatMap(doc => doc.blocks.map(block => ratioOf(block) ? null : imageUrl(block.image))))
  await Promise.all([...addresses].map(address => address && !proportions.has(address) ? comes(address) : null))
}

function comes(address: string): Promise<void> {
  return new Promise(done => {
    const image = new Image()
    image.onload = () => { keepProportion(address, image); done() }
    image.onerror = () => done()
    image.src = address
  })
}

function keepProportion(address: string, image: HTMLImageElement) {
  if (image.naturalWidth && image.naturalHeight) proportions.set(address, image.naturalWidth / image.naturalHeight)
}

/** Draws a picture and its credit line. */
export function drawImage(line: HTMLElement, block: Block): void {
  const image = el('img', 'pict')
  const address = imageUrl(block.image)
  const stated = ratioOf(block)
  if (stated) image.style.aspectRatio = block.ratio!.replace(':', ' / ')
  const proportion = stated ?? (address ? proportions.get(address) : undefined)
  if (proportion) line.style.setProperty('--proportion', String(proportion))
  else image.onload = () => {
    if (!address) return
    keepProportion(address, image)
    line.style.setProperty('--proportion', String(proportions.get(address) ?? 1))
    slots.pictureCame?.(line)
  }
  image.src = address ?? ''
  image.alt = ''
  image.draggable = false
  elementHostMark(image, 'image')
  const share = widthOf(block)
  if (share !== null) line.style.setProperty('--image-share', String(share))
  if (block.align) line.dataset.align = block.align
  const caption = captionNode(block, Number(line.dataset.block))
  line.replaceChildren(image, ...(caption ? [caption] : []))
}

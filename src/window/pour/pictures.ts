// Pictures. A sheet is measured with them on it, so their proportions have to be known before it is filled: a picture
// that comes later pushes text off the paper that already counted as standing.
import { ratioOf, widthOf, type Block, type Doc } from '../../common/editor'
import { captionNode } from './captions'
import type { Drawing } from './drawing'
import { elementHostMark } from './elements'
import { el } from '../page/elements'
import { isLarge, reduced } from './reduced'
import { slots } from './slots'

/** The proportion, width to height, of every picture that has come, by its address. */
const proportions = new Map<string, number>()
/** From where this window draws the pictures it has asked for. A large one is made small when it is first drawn. */
const sources = new Map<string, string | (() => Promise<string>)>()

// No quote or bracket may end the address in a style sheet either.
const encodePart = (part: string) => encodeURIComponent(part).replace(/['()]/g, sign => `%${sign.charCodeAt(0).toString(16)}`)

/** The address at which the pages find a picture in the folder of a volume's pictures, or null without a name or a volume. */
export function imageUrl(name: string | null | undefined, imageHome: string): string | null {
  if (!name || !imageHome) return null
  return `/~file/${`${imageHome}/${name}`.replaceAll('\\', '/').split('/').map(encodePart).join('/')}`
}

/** Hands over the address from which this window draws a picture: at once, or as soon as it is known. */
export function findSource(name: string | null | undefined, imageHome: string, draw: (source: string | null) => void): void {
  const address = imageUrl(name, imageHome)
  const known = () => {
    const source = address && (sources.get(address) ?? address)
    if (typeof source !== 'function') return draw(source)
    void source().then(small => {
      sources.set(address!, small)
      draw(small)
    })
  }
  if (address && slots.pictureSource && !sources.has(address)) void comes(name!, address).then(known)
  else known()
}

/** Waits for every picture of the chapters that has not come yet. One that is missing holds nothing up. */
export async function loadPictures(docs: readonly Pick<Doc, 'blocks' | 'textures'>[], imageHome: string): Promise<void> {
  const names = new Set(docs.flatMap(({ blocks, textures = [] }) => [...blocks, ...textures].map(({ image }) => image)))
  await Promise.all([...names].map(name => {
    const address = imageUrl(name, imageHome)
    return address && !proportions.has(address) ? comes(name!, address) : null
  }))
}

async function comes(name: string, address: string): Promise<void> {
  const found = await slots.pictureSource?.(name).catch(() => null)
  const size = found?.size
  if (found) sources.set(address, size && isLarge(size) ? once(() => reduced(found.address, size)) : found.address)
  if (size) {
    proportions.set(address, size.width / size.height)
    return
  }
  await new Promise<void>(done => {
    const image = new Image()
    image.onload = () => { keepProportion(address, image); done() }
    image.onerror = () => done()
    image.src = found?.address ?? address
  })
}

function once<T>(make: () => T): () => T {
  let made: T | undefined
  return () => made ??= make()
}

function keepProportion(address: string, image: HTMLImageElement) {
  if (image.naturalWidth && image.naturalHeight) proportions.set(address, image.naturalWidth / image.naturalHeight)
}

/** Gives a picture a shape that may not be its own. */
export const shapeTo = ({ style }: HTMLElement, ratio: string) => void Object.assign(style, { aspectRatio: ratio, objectFit: 'fill' })

/** Draws a picture and its credit line. */
export function drawImage(line: HTMLElement, block: Block, drawing: Drawing): void {
  const image = el('img', 'pict')
  const address = imageUrl(block.image, drawing.imageHome)
  const stated = ratioOf(block)
  if (stated) shapeTo(image, block.ratio!.replace(':', ' / '))
  const proportion = stated ?? (address ? proportions.get(address) : undefined)
  if (proportion) line.style.setProperty('--proportion', String(proportion))
  if (!stated && address) image.onload = () => {
    const came = image.naturalWidth / image.naturalHeight || 1
    // A small copy is a pixel off at most.
    if (proportion && Math.abs(came / proportion - 1) < 0.01) return
    proportions.set(address, came)
    line.style.setProperty('--proportion', String(came))
    slots.pictureCame?.(line)
  }
  findSource(block.image, drawing.imageHome, source => { image.src = source ?? '' })
  image.alt = ''
  // The page goes on while a photograph is made ready for the screen.
  image.decoding = 'async'
  image.draggable = false
  elementHostMark(image, 'image')
  const share = widthOf(block)
  if (share !== null) line.style.setProperty('--image-share', String(share))
  const caption = captionNode(block, Number(line.dataset.block), drawing)
  line.replaceChildren(image, ...(caption ? [caption] : []))
}

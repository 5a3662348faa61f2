import { turns } from '../../common/turns'

// Small copies of large photographs. The browser takes a picture apart before it shows the page it stands on, and waits for
// that where the picture is larger than its store: a photograph held the whole desk up for seconds. What is printed is
// always the picture itself.

/** Pictures of more pixels are drawn from a copy. */
const PIXELS_MOST = 8e6
/** The longer side of a copy: sharp on a large sheet at a high zoom. */
const SIDE = 3000

export const isLarge = ({ width, height }: { width: number; height: number }): boolean => width * height > PIXELS_MOST

/** One after the other, or a sheet of photographs would fill the memory. */
const inTurn = turns()

/** The address of a small copy, made without holding the page up; the picture's own address where none can be made. */
export const reduced = (address: string, { width, height }: { width: number; height: number }, side = SIDE): Promise<string> =>
  inTurn(async () => {
    const blob = await (await fetch(address)).blob()
    const scale = side / Math.max(width, height)
    const canvas = await drawnIn(blob, Math.round(width * scale), Math.round(height * scale))
    // The one kind that is written beside the page and not in it.
    return URL.createObjectURL(await canvas.convertToBlob({ type: 'image/webp', quality: 0.9 }))
  }).catch(() => address)

/**
 * A picture drawn in about this size. The browser takes one apart beside the page but scales it in it, which holds up whoever
 * writes; a photograph is therefore taken apart in eighths of its own size.
 */
async function drawnIn(blob: Blob, width: number, height: number): Promise<OffscreenCanvas> {
  const frame = blob.type === 'image/jpeg' ? await decoded(blob, width, height).catch(() => null) : null
  // A browser whose frames cannot tell how the camera was held would lay the picture on its side.
  const told = frame && 'rotation' in frame && 'flip' in frame ? frame : null
  const picture = await createImageBitmap(told ?? blob, told ? {} : { resizeWidth: width, resizeHeight: height, resizeQuality: 'medium' })
  const canvas = new OffscreenCanvas(picture.width, picture.height)
  // Handing the pixels over is quicker than drawing them, but turns none.
  if (told && !told.rotation && !told.flip) canvas.getContext('bitmaprenderer')!.transferFromImageBitmap(picture)
  else canvas.getContext('2d')!.drawImage(picture, 0, 0)
  picture.close()
  frame?.close()
  return canvas
}

async function decoded(blob: Blob, desiredWidth: number, desiredHeight: number): Promise<VideoFrame> {
  const decoder = new ImageDecoder({ data: blob.stream(), type: blob.type, desiredWidth, desiredHeight })
  try {
    return (await decoder.decode()).image
  } finally {
    decoder.close()
  }
}

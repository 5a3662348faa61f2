// Small copies of large photographs. The browser takes a picture apart before it shows the page it stands on, and waits for
// that where the picture is larger than its store: a photograph held the whole desk up for seconds. What is printed is
// always the picture itself.

/** Pictures of more pixels are drawn from a copy. */
const PIXELS_MOST = 8e6
/** The longer side of a copy: sharp on a large sheet at a high zoom. */
const SIDE = 3000

export const isLarge = ({ width, height }: { width: number; height: number }): boolean => width * height > PIXELS_MOST

/** One after the other, or a sheet of photographs would fill the memory. */
let last: Promise<unknown> = Promise.resolve()

/** The address of a small copy, made without holding the page up; the picture's own address where none can be made. */
export function reduced(address: string, { width, height }: { width: number; height: number }, side = SIDE): Promise<string> {
  const made = last.then(async () => {
    const blob = await (await fetch(address)).blob()
    const scale = side / Math.max(width, height)
    const picture = await createImageBitmap(blob, { resizeWidth: Math.round(width * scale), resizeHeight: Math.round(height * scale), resizeQuality: 'medium' })
    const canvas = new OffscreenCanvas(picture.width, picture.height)
    canvas.getContext('bitmaprenderer')!.transferFromImageBitmap(picture)
    // The one kind that is written beside the page and not in it.
    return URL.createObjectURL(await canvas.convertToBlob({ type: 'image/webp', quality: 0.9 }))
  }).catch(() => address)
  last = made
  return made
}

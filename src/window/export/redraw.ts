/** A picture drawn anew, as a file of this type. */
export async function redrawn(address: string, type: string): Promise<{ data: Uint8Array; wide: number; high: number }> {
  const picture = await createImageBitmap(await (await fetch(address)).blob())
  // Read before the close below, after which a bitmap gives its width and height as 0.
  const { width: wide, height: high } = picture
  const canvas = new OffscreenCanvas(wide, high)
  canvas.getContext('2d')!.drawImage(picture, 0, 0)
  picture.close()
  // Quality counts only for lossy types such as JPEG; a type the browser cannot encode comes out
  // as PNG.
  const blob = await canvas.convertToBlob({ type, quality: 0.95 })
  return { data: new Uint8Array(await blob.arrayBuffer()), wide, high }
}

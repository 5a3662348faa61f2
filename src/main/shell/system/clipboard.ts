import { pathToFileURL } from 'node:url'
import type { System } from '../contract'
import type { Stage } from '../stage'

const isPng = (bytes: Uint8Array) => bytes[0] === 0x89 && bytes[1] === 0x50
const isJpeg = (bytes: Uint8Array) => bytes[0] === 0xff && bytes[1] === 0xd8

/**
 * The system clipboard, reached through the stage: text, markup and a picture go in one write. A picture travels as
 * PNG, so a JPEG is turned into one on the way; any other kind is left out.
 */
export function openClipboard(stage: Stage, grant: () => Promise<unknown>): Pick<System, 'write' | 'picture'> {
  // Granting one of these permissions takes back all others, so both roads wait for the same grant.
  let granted: Promise<unknown> | null = null
  return {
    async write({ text, html, picture }) {
      await (granted ??= grant())
      const image = picture && (isPng(picture) || isJpeg(picture)) ? Buffer.from(picture).toString('base64') : ''
      const written = await stage.run(`(${writeAll})(${JSON.stringify([text, outside(html), image])})`)
      return { image: written }
    },
    async picture() {
      await (granted ??= grant())
      const found: string | null = await stage.run(`(${readPicture})()`)
      return found === null ? null : new Uint8Array(Buffer.from(found, 'base64'))
    },
  }
}

/** Markup for other programs: the pages' own addresses of local files mean nothing to them. */
export const outside = (html: string) => html.replace(/(?:http:\/\/[\w-]+\.localhost)?\/~file\/([^"'\s)&>]+)/g,
  (whole, path) => { try { return pathToFileURL(decodeURIComponent(path)).href } catch { return whole } })

// The two functions below run on the stage and know nothing of this file.

async function writeAll([text, html, image]: [string, string, string]): Promise<boolean> {
  const page = globalThis as any
  const parts: Record<string, unknown> = {}
  if (text || !html && !image) parts['text/plain'] = new page.Blob([text], { type: 'text/plain' })
  if (html) parts['text/html'] = new page.Blob([html], { type: 'text/html' })
  let drawn = false
  if (image) {
    try {
      const bytes = Uint8Array.from(page.atob(image) as string, letter => letter.charCodeAt(0))
      const picture = await page.createImageBitmap(new page.Blob([bytes]))
      const canvas = new page.OffscreenCanvas(picture.width, picture.height)
      canvas.getContext('2d').drawImage(picture, 0, 0)
      parts['image/png'] = await canvas.convertToBlob({ type: 'image/png' })
      drawn = true
    } catch { /* a picture that does not decode goes without, the text still counts */ }
  }
  await page.navigator.clipboard.write([new page.ClipboardItem(parts)])
  return drawn
}

async function readPicture(): Promise<string | null> {
  const page = globalThis as any
  for (const item of await page.navigator.clipboard.read()) {
    if (!item.types.includes('image/png')) continue
    const bytes = new Uint8Array(await (await item.getType('image/png')).arrayBuffer())
    let text = ''
    for (let at = 0; at < bytes.length; at += 32768) text += String.fromCharCode(...bytes.subarray(at, at + 32768))
    return page.btoa(text)
  }
  return null
}

import { basename, extname } from 'node:path'
import { pathToFileURL } from 'node:url'
import { lookInto } from '../files/regular'
import { inSlices } from '../library'
import { isTurned } from '../library/picturesize'
import type { Page } from '../shell/contract'
import { tellPage } from '../windows/desktop'
import type { ExportPicture } from './formats/shared'
import { openPaper } from './pouring'

// Word processors and many reading devices know no WebP, and show a photograph as it lies in its file, however the camera was
// held. For them such a picture is drawn anew, in a page nobody sees.

/** How long one picture may take. */
const LIMIT = 30_000

type Drawn = Pick<ExportPicture, 'data' | 'wide' | 'high'>
const waiting = new Map<Page, (drawn: Drawn | null) => void>()
/** The hidden page has drawn its picture, or could not. */
export const redrawn = (from: Page, drawn: unknown): void => waiting.get(from)?.(drawn as Drawn | null)

/** Those of the pictures that not every program shows as they are, in a kind that it does, by their files. One that cannot be drawn stays away. */
export async function redraw(files: readonly string[], signal: AbortSignal): Promise<Map<string, ExportPicture>> {
  const pictures = new Map<string, ExportPicture>()
  const wanted: { file: string; extension: '.jpg' | '.png' }[] = []
  for await (const file of inSlices(files)) {
    const extension = kindFor(file)
    if (extension) wanted.push({ file, extension })
  }
  if (!wanted.length) return pictures
  const { window, loaded } = openPaper()
  const end = () => window.end()
  signal.addEventListener('abort', end)
  try {
    await loaded
    for (const { file, extension } of wanted) {
      const drawn = await drawnBy(window.page, file, extension)
      if (drawn) pictures.set(file, { ...drawn, extension, name: basename(file, extname(file)) + extension, href: pathToFileURL(file).href })
    }
  } catch (fault) {
    console.error('[export] Pictures stay as they are:', (fault as Error).message)
  } finally {
    signal.removeEventListener('abort', end)
    waiting.delete(window.page)
    end()
  }
  return pictures
}

async function drawnBy(page: Page, file: string, extension: string): Promise<Drawn | null> {
  const address = await page.lend(file)
  return new Promise((done, failed) => {
    const gone = () => failed(new Error('the window is gone'))
    if (!page.live) return gone()
    const late = setTimeout(gone, LIMIT)
    const offs = [page.on('gone', gone), page.frame.on('ended', gone)]
    waiting.set(page, drawn => {
      clearTimeout(late)
      for (const off of offs) off()
      done(drawn)
    })
    tellPage(page, 'export.onRedraw', address, extension === '.jpg' ? 'image/jpeg' : 'image/png')
  })
}

/** The kind a picture is to be drawn in, or null where it can stay as it is or does not read. */
function kindFor(file: string): '.jpg' | '.png' | null {
  try {
    if (extname(file).toLowerCase() !== '.webp') return isTurned(file) ? '.jpg' : null
    const head = lookInto(file, read => read(0, 21))
    // One that is packed as photographs are is much the smaller as a JPEG, if nothing shines through it.
    const kind = head.toString('latin1', 12, 16)
    return kind === 'VP8 ' || kind === 'VP8X' && !(head[20] & 0x10) ? '.jpg' : '.png'
  } catch {
    return null
  }
}

import { failed, type Marks, type VolumeKind } from '../../common/records'
import { api } from './api'
import { addonImports, carriesFile, hovered, isPicture, showNoWord, wordPaths } from './drops'
import { el } from './elements'
import type { FloatingItem } from './floating'
import { notice } from './notices'
import { run } from './run'
import { showStrip } from './strip'
import { contextSaid, t } from './texts'

// What the tiles of projects and of volumes share. A volume's record names its kind, a project's has none; that alone
// decides where a cover goes and whether documents may come in.

export interface TileThing { dir: string; kind?: VolumeKind }

const doorOf = ({ kind }: TileThing) => kind ? api.books : api.project

/** The one road of a cover: a copy into the thing's folder. Every window hears of it and paints. */
async function writeCover(thing: TileThing, path: string): Promise<void> {
  const answer = await doorOf(thing).cover(thing.dir, path)
  if (!failed(answer)) return
  if (answer.error.code === 'noImage') showStrip('strip.noImage')
  else await coverBroke(answer.error.message)
}

const coverBroke = (message = '') => notice('notice.cover.title', 'notice.cover.body', { message }, true)

/** A dropped picture; one dragged out of a browser has no file behind it. */
async function dropCover(thing: TileThing, file: File): Promise<void> {
  const path = api.filePath(file)
  if (path) await writeCover(thing, path)
  else showStrip('strip.noFile')
}

async function pickCover(thing: TileThing): Promise<void> {
  const path = await api.pickImage(t('set.cover.filter'))
  if (path) await writeCover(thing, path)
}

/** Only the copy goes; the author's own picture stays where it lies, so nobody is asked first. */
export async function clearCover(thing: TileThing): Promise<void> {
  const answer = await doorOf(thing).clearCover(thing.dir)
  if (failed(answer)) await coverBroke(answer.error.message)
}

/** The cover's rows of a tile's menu. A cover that is only borrowed cannot be removed. */
export const coverRows = (thing: TileThing, ownCover: boolean): FloatingItem[] => [
  { id: 'cover', icon: 'image', label: t('menu.setCover'), act: () => pickCover(thing) },
  ...(ownCover ? [{ id: 'clearCover', icon: 'hide_image', label: t('menu.clearCover'), act: () => clearCover(thing) }] : []),
]

/**
 * Lets files drop on a tile: a picture becomes the cover, documents come into a volume by `importInto`, which a
 * window without volumes leaves out.
 */
export function acceptDrop(tile: HTMLElement, thing: TileThing, importInto?: (paths: string[]) => Promise<unknown>): void {
  const volume = Boolean(thing.kind)
  const clear = () => {
    tile.classList.remove('dropping')
    tile.querySelector('.tiledrop')?.remove()
  }

  tile.addEventListener('dragover', event => {
    if (!carriesFile(event)) return
    event.preventDefault()
    const { word, cover, unsure } = hovered(event)
    const documents = volume && word > 0
    if (!documents && !cover) {
      clear()
      // Without a type the extension decides, and that is known only at the drop.
      event.dataTransfer!.dropEffect = volume && (unsure || addonImports()) ? 'copy' : 'none'
      return
    }
    event.dataTransfer!.dropEffect = 'copy'
    const says = t(documents && cover ? 'tile.drop.both' : documents ? 'tile.drop.import' : 'tile.drop.cover')
    const veil = tile.querySelector('.tiledrop')
    if (veil?.textContent === says) return
    clear()
    tile.classList.add('dropping')
    tile.append(el('span', 'tiledrop', says))
  })
  tile.addEventListener('dragleave', event => {
    if (!tile.contains(event.relatedTarget as Node | null)) clear()
  })
  tile.addEventListener('drop', event => {
    if (!carriesFile(event)) return
    event.preventDefault()
    clear()
    const files = [...event.dataTransfer!.files]
    const words = volume ? wordPaths(files) : null
    const picture = files.find(isPicture)
    if (picture) void run('Setting the cover', dropCover(thing, picture))
    if (!importInto || !words) return
    void run('Importing into the volume', words.then(async paths => {
      if (paths.length) await importInto(paths)
      else if (!picture) showNoWord()
    }))
  })
}

/** What add-ons laid at tiles, one entry an add-on, in the order they were switched on. */
let tileMarks: readonly Marks[] = []

/** Fetches the add-ons' marks and keeps up with them; `repaint` draws the window's tiles. Answers the first fetch. */
export function holdTileMarks(repaint: () => void): Promise<void> {
  const fetch = async () => {
    try {
      tileMarks = await api.marks.entries()
      repaint()
    } catch (fault) {
      console.error('the marks of the add-ons did not come:', fault)
    }
  }
  api.marks.onChanged(() => void fetch())
  return fetch()
}

/** A tile's second line, with the add-ons' marks behind it. */
export function tileFoot(text: string, id: string): HTMLElement {
  const meta = el('span', 'pmeta', text)
  const marks = tileMarks.flatMap(({ marks }) => marks[id] ? [marks[id] as unknown as TileMark] : [])
  if (!marks.length) return meta
  const row = el('span', 'pmarks')
  row.append(...marks.map(tileMark))
  const foot = el('span', 'pfoot')
  foot.append(meta, row)
  return foot
}

/** A mark of an add-on: a word, or a dot in one of the theme's tones. Words may be given for each language. */
export type TileMark = { badge: unknown; tip?: unknown } | { dot: string; tip: unknown }

/** One mark, at a tile or in a row of the chapter tree. */
export function tileMark(mark: TileMark): HTMLElement {
  const tip = mark.tip ? contextSaid(mark.tip) : ''
  const drawn = 'dot' in mark ? el('span', 'pdot') : el('span', 'pbadge', contextSaid(mark.badge))
  if (tip) drawn.dataset.tip = tip
  if ('dot' in mark) {
    drawn.dataset.tone = mark.dot
    drawn.setAttribute('role', 'img')
    drawn.setAttribute('aria-label', tip)
  } else if (tip) drawn.setAttribute('aria-description', tip)
  return drawn
}

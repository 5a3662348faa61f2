import { inBookOrder } from '../../common/importing'
import { api } from './api'
import { run } from './run'
import { showStrip } from './strip'
import { lang, t } from './texts'

// What a drag carries. While it hovers the system states the type of every file and the name of none; only at the
// drop are there names and paths. So types decide what a surface promises, and extensions what comes in.

const TYPES = {
  word: [
    'application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'application/vnd.oasis.opendocument.text',
    'application/epub+zip', 'text/plain', 'text/markdown', 'application/rtf', 'text/rtf', 'text/richtext',
  ],
  cover: ['image/jpeg', 'image/png', 'image/webp'],
  font: [
    'font/ttf', 'font/otf', 'font/sfnt', 'font/woff2', 'application/x-font-ttf', 'application/x-font-otf', 'application/x-font-opentype',
    'application/font-sfnt', 'application/vnd.ms-opentype', 'application/font-woff2',
  ],
  zip: ['application/zip', 'application/x-zip-compressed', 'application/x-zip'],
} as const

/** How many files hang over the pointer, and how many of each kind; `unsure` are those without a type. */
export interface Hovered { files: number; word: number; cover: number; font: number; zip: number; unsure: number }

export function hovered({ dataTransfer }: DragEvent): Hovered {
  const types = [...dataTransfer?.items ?? []].filter(item => item.kind === 'file').map(item => item.type)
  const count = (known: readonly string[]) => types.filter(type => known.includes(type)).length
  return { files: types.length, word: count(TYPES.word), cover: count(TYPES.cover), font: count(TYPES.font), zip: count(TYPES.zip), unsure: count(['']) }
}

/** Whether a drag brings files; a selection, a tile or a chapter on its way does not. */
export const carriesFile = ({ dataTransfer }: DragEvent): boolean => Boolean(dataTransfer?.types.includes('Files'))

export const isPicture = (file: File): boolean => (TYPES.cover as readonly string[]).includes(file.type)

const pathsEnding = (files: Iterable<File>, ending: RegExp) => [...files].map(file => api.filePath(file)).filter(path => ending.test(path))
/** A collection of several faces does not come in. */
export const fontPaths = (files: Iterable<File>): string[] => pathsEnding(files, /\.(ttf|otf|woff2)$/i)
/** A first sieve; what a picture really is gets read when it is copied in. */
export const imagePaths = (files: Iterable<File>): string[] => pathsEnding(files, /\.(jpe?g|png|webp)$/i)

/** The documents that can come in: the program's own types, then those of add-ons, which carry their owner. */
type ImportTypes = Awaited<ReturnType<typeof api.import.formats>>
let types: ImportTypes = []

/** Asks for the table anew and keeps it for whatever answers while a drag hovers. */
export const importTable = async (): Promise<ImportTypes> => types = await api.import.formats()

/** Asks for the table whenever files come over the window, for the surfaces that answer while they hover. */
export function watchImportTypes(): void {
  window.addEventListener('dragenter', event => {
    if (!event.relatedTarget && carriesFile(event)) void run('The import types', importTable())
  }, true)
}

/** Whether an add-on brings a type of its own. */
export const addonImports = (): boolean => types.some(({ owner }) => owner)

/** The add-ons' types as the author reads them; '' for none. */
export const addonTypesSaid = (): string =>
  new Intl.ListFormat(lang, { type: 'conjunction' }).format(types.filter(({ owner }) => owner).map(({ label, ext }) => `${label} (.${ext})`))

/** Says what could have come in, after a drop that brought nothing of it. */
export function showNoWord(): void {
  const said = addonTypesSaid()
  if (said) showStrip('strip.noWord.addons', { types: said })
  else showStrip('strip.noWord')
}

/** The paths of the dropped documents that the import takes. Called in the drop's own turn: later the files are gone. */
export async function wordPaths(files: Iterable<File>): Promise<string[]> {
  const paths = [...files].map(file => api.filePath(file))
  const taken = new Set((await importTable()).map(({ ext }) => ext))
  return inBookOrder(paths.filter(path => taken.has(/\.([^.]*)$/.exec(path)?.[1].toLowerCase() ?? '')))
}

/** Lets the author pick documents; several at once, none where the picker was dismissed. */
export async function pickWords(): Promise<string[]> {
  return inBookOrder(await api.pickWord(t('import.pick'), (await importTable()).map(({ ext }) => ext)))
}

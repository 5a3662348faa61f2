import { shippedFaces } from '../../common/faces'
import type { AddonFace, FaceEntry, FontCut, FontFamily } from '../../common/records'
import { api } from './api'
import { t } from './texts'

// What a face id means in this page. A shipped face goes by its id, an add-on's by the add-on's id, a slash and the
// face's, and one of the author's own by its family's name. The interface itself stands in none of them.

/** The author's own families, by name; none before the first load. */
export let userFonts: readonly FontFamily[] = []
/** The faces the program offers: its own, then those of add-ons. */
export let faceEntries: readonly FaceEntry[] = shippedFaces()

const isAdded = (entry: FaceEntry): entry is AddonFace => entry.owner !== undefined
const entryOf = (id: unknown) => faceEntries.find(entry => entry.id === id)
const familyOf = (id: unknown) => userFonts.find(({ family }) => family === id)

/** A family's name as a family list takes it, whatever signs it holds. */
export const cssFamily = (name: string): string => `'${name.replace(/['\\]/g, '\\$&')}'`

/** The families of the program's own pages and books. */
const SHIPPED = new Set(['roboto', 'material symbols rounded', ...shippedFaces().map(({ face }) => face!.split(',')[0].replaceAll("'", '').toLowerCase())])
/** What a family of the author's goes by in the page: one called like a shipped one would take its place in every book and window. */
const pageName = (family: string): string => SHIPPED.has(family.trim().toLowerCase()) ? `${family} (own)` : family

/** The family list a page sets for a face; null for one that is not there now, an add-on that is off included. */
export function faceOf(id: unknown): string | null {
  const known = entryOf(id)
  if (known?.face) return known.face
  return known || familyOf(id) ? `${cssFamily(known ? String(id) : pageName(String(id)))}, serif` : null
}

/** What a face is called in a list. A family of the author's own goes by its own name in every language. */
export function fontLabel(id: string): string {
  const entry = entryOf(id)
  if (!entry) return id
  return isAdded(entry) ? entry.name : t(`tool.font.${id}`)
}

/** The faces a list offers, in its order. */
export const fontIds = (): string[] =>
  [...faceEntries.filter(({ draw }) => !draw).map(({ id }) => id), ...userFonts.map(({ family }) => family)]

/** Which cuts a face really has is a question only for these: a shipped one has them all and answers null. */
export const userFont = (id: string): FontFamily | AddonFace | null => familyOf(id) ?? addedFonts().find(face => face.id === id) ?? null

/** The face a document means by a family's name, or null for one that is not held here. */
export function knownFace(name: unknown): string | null {
  const wanted = String(name ?? '').trim().toLowerCase()
  const shipped = faceEntries.find(({ face }) => face?.split(',')[0].replaceAll("'", '').toLowerCase() === wanted)
  return shipped?.id ?? userFonts.find(({ family }) => family.toLowerCase() === wanted)?.family ?? null
}

/** The faces that add-ons bring, those for drawing elements included. */
export const addedFonts = (): AddonFace[] => faceEntries.filter(isAdded)

/** Reads which faces there are and lays them into the page. Where that fails, everything stays as it was. */
export async function loadUserFonts(): Promise<readonly FontFamily[]> {
  const [families, entries] = await Promise.all([api.fonts.list(), api.fonts.entries()])
  userFonts = families
  faceEntries = entries
  applyFontFaces(userFonts, addedFonts())
  return userFonts
}

const FACE_STYLE: Record<FontCut, { weight: string; style: string }> = {
  regular: { weight: '400', style: 'normal' },
  bold: { weight: '700', style: 'normal' },
  italic: { weight: '400', style: 'italic' },
  bolditalic: { weight: '700', style: 'italic' },
}
/** A variable file draws every weight it has. Pinned to one, it would draw bold text like the rest. */
const VARIABLE_WEIGHT = '1 1000'

interface Laid { files: string; added: boolean; faces: FontFace[] }
let laid = new Map<string, Laid>()

/**
 * Lays the files of these families into the document and takes out what is no longer among them. A family whose
 * files are the same keeps its faces, so text that stands in it does not blink. Nothing is loaded here.
 */
function applyFontFaces(own: readonly FontFamily[], added: readonly AddonFace[] = []): void {
  const before = laid
  laid = new Map()
  const lay = (name: string, { files }: Pick<FontFamily, 'files'>, isAdded: boolean) => {
    const sign = JSON.stringify(files)
    const standing = before.get(name)
    if (standing?.files === sign && standing.faces.every(({ status }) => status !== 'error')) {
      before.delete(name)
      laid.set(name, standing)
      return
    }
    laid.set(name, { files: sign, added: isAdded, faces: facesOf(name, files) })
  }
  for (const family of own) lay(pageName(family.family), family, false)
  for (const face of added) lay(face.id, face, true)
  for (const { faces } of before.values()) for (const face of faces) document.fonts.delete(face)
  for (const { faces } of laid.values()) for (const face of faces) document.fonts.add(face)
}

function facesOf(name: string, files: FontFamily['files']): FontFace[] {
  return Object.entries(files).flatMap(([cut, file]) => {
    const style = FACE_STYLE[cut as FontCut]
    if (!style || file.broken) return []
    return [new FontFace(name, `url("${file.url}")`, file.variable ? { ...style, weight: VARIABLE_WEIGHT } : style)]
  })
}

/** Resolves once every face of an add-on has loaded or failed: an element may draw in one that no text names. */
export async function loadAddedFaces(): Promise<void> {
  const faces = [...laid.values()].flatMap(({ added, faces }) => added ? faces : [])
  await Promise.allSettled(faces.map(face => face.load()))
}

import type { AddonRow, Manifest } from '../../../common/addons'
import { shippedFaces } from '../../../common/faces'
import { PANEL_OWN, type PanelEntry } from '../../../common/panels'
import { failed, type FaceEntry, type Palette } from '../../../common/records'
import { BOOK_CATEGORIES } from '../../../common/volume'
import { CATEGORIES, shippedPalettes } from '../../settings'
import { point, PROGRAM, type Entry } from '../services/register'
import { faceOf, onJudged } from './faces'
import { manifestOf } from './permissions'
import { list, type ShelfRow } from './shelf'

// What the program draws of the add-ons that run, out of their manifests alone. It is laid anew at every reading of the
// shelf, so that a folder taken away by hand takes along what it brought.

type Category = { zone: 'general' | 'project'; foot?: true; title?: string; rows?: AddonRow[] }
type BookCategory = { title?: string; rows?: AddonRow[]; addon?: string }
type Theme = Omit<NonNullable<Manifest['themes']>[number], 'id'>
type Font = { face: string } | { addon: string; font: NonNullable<Manifest['fonts']>[number] }

const rail = point<{ icon: string; title: string }>('rail')
const panel = point<PanelEntry['value']>('panel')
const category = point<Category>('category')
const bookCategory = point<BookCategory>('bookCategory')
const theme = point<Theme>('theme')
const font = point<Font>('font')
const POINTS = [rail, panel, category, bookCategory, theme, font]
/** What stands in these comes out of manifests, and goes only with a reading of the shelf. */
export const OF_MANIFESTS = ['rail', 'panel', 'category', 'bookCategory', 'theme', 'font']

// The program's own stand first, in their canon's order.
for (const { id, value } of PANEL_OWN) panel.add(PROGRAM, id, value)
for (const { id, ...value } of CATEGORIES) category.add(PROGRAM, id, value)
for (const id of BOOK_CATEGORIES) bookCategory.add(PROGRAM, id, {})
for (const palette of shippedPalettes()) theme.add(PROGRAM, palette.id, palette)
for (const { id, face } of shippedFaces()) font.add(PROGRAM, id, { face: face! })

function lay(id: string, { icon, title, needs, panel: tray, settings, book, themes = [], fonts = [] }: Manifest): void {
  if (needs.some(({ need }) => need === 'workspace')) rail.add(id, 'workspace', { icon, title })
  if (tray) panel.add(id, 'panel', tray)
  if (settings?.category) category.add(id, 'category', { zone: 'general', title: settings.category.title, rows: settings.rows })
  if (book) bookCategory.add(id, 'book', { title: book.category.title, rows: book.rows, addon: title })
  for (const { id: name, ...value } of themes) theme.add(id, name, value)
  for (const one of fonts) font.add(id, one.id, { addon: title, font: one })
}

const isAdded = ({ owner }: { owner?: string }): boolean => owner !== undefined && owner !== PROGRAM

/** A theme as a window takes it. */
const palettes = (): Palette[] => theme.list().map(({ id, owner, value }) =>
  owner === PROGRAM ? value as unknown as Palette : { ...value, id, owner })

const faces = (): FaceEntry[] => font.list().flatMap(({ id, owner, value }): FaceEntry[] => {
  if ('face' in value) return [{ id, face: value.face }]
  const face = faceOf(owner, value.addon, value.font)
  return face ? [face] : []
})

/** Who hears that the themes or the typefaces there are have changed. */
let moved = { themes() {}, faces() {} }
export const onMoved = (tell: typeof moved): void => { moved = tell }
let told = { themes: JSON.stringify(palettes()), faces: JSON.stringify(faces()) }

/** Lays what the add-ons of these rows bring, and answers what travels with the rows to a window. */
export function contribute(rows: ShelfRow[]) {
  for (const one of POINTS) one.dropAdded()
  for (const { name, on, manifest, error } of rows) if (on && manifest && !error) lay(name, manifest)
  const before = told
  told = { themes: JSON.stringify(palettes()), faces: JSON.stringify(faces()) }
  if (told.themes !== before.themes) moved.themes()
  if (told.faces !== before.faces) moved.faces()
  return { rail: rail.list(), panels: panel.list(), categories: category.list().filter(isAdded) }
}

/** A shelf that cannot be read leaves everything as it stood: a passing fault takes no theme out of a window. */
export function readAgain(): void {
  const shelf = list()
  if (!failed(shelf)) contribute(shelf.addons)
}

onJudged(readAgain)

const fresh = <T>(answer: () => T) => (): T => {
  readAgain()
  return answer()
}

/** The themes of the add-ons that run, as the last reading left them. */
export const addedThemes = (): Palette[] => palettes().filter(palette => isAdded(palette as { owner?: string }))

/** The themes of one add-on that runs, before the shelf was ever read. */
export const themesOf = (name: string): Palette[] => (manifestOf(name)?.themes ?? []).map(one => ({ ...one, id: `${name}/${one.id}`, owner: name }))

/** Every theme there is to choose from now, the program's own first. */
export const themesNow = fresh(palettes)
/** Every typeface a sheet can be set in, but for the author's own. */
export const facesNow = fresh(faces)
/** The categories of the settings window, and those of the volume dialog. */
export const categoriesNow = fresh(() => named(category.list()))
export const bookCategoriesNow = fresh(() => named(bookCategory.list()))

const named = <V extends object>(entries: Entry<V>[]): ({ id: string; owner?: string } & V)[] =>
  entries.map(({ id, owner, value }) => owner === PROGRAM ? { id, ...value } : { id, owner, ...value })

import { existsSync, readdirSync, rmSync, type Stats } from 'node:fs'
import { basename, join, resolve } from 'node:path'
import { FONT_CUTS } from '../../../common/faces'
import { checkName, type NameFault } from '../../../common/names'
import { failed, type Failure, type FontCut, type FontFamily, type FontFile, type FontLook, type Or, type PickedFamily, type PickedFont } from '../../../common/records'
import { turns } from '../../../common/turns'
import { copyBeside, readRegular, renameSync, statFile } from '../../files'
import { isRow, refuse } from '../disk'
import { ground } from '../ground'
import { judgeFile, missingIn, MOST_BYTES, readFont } from './judge'
import type { FontReading } from './sfnt'

// The author's own typefaces belong to the program: a folder for each family, and in it a file for each cut, as it
// was brought in. The folder is the list; nothing else records what there is.

/** A family is copied here first and takes its place only when it is whole. No family can have this name. */
const ARRIVING = '.new'
/** In the order in which a cut's file is looked for. */
const ENDINGS = ['.ttf', '.otf', '.woff2']

const folder = () => join(ground.data, 'fonts')
const endingOf = (file: string) => ENDINGS.find(ending => file.toLowerCase().endsWith(ending))
/** Anything else is refused by its name, before it is read. */
const isTaken = (file: unknown): file is string => typeof file === 'string' && endingOf(file) !== undefined

/** Every family with the files that stand for it, by name. One whose files are gone or broken stays in the list. */
export function listFamilies(): FontFamily[] {
  return foldersIn(folder()).filter(name => name !== ARRIVING).map(familyAt).sort((a, b) => german.compare(a.family, b.family))
}
const german = new Intl.Collator('de')

function foldersIn(parent: string): string[] {
  try {
    return readdirSync(parent, { withFileTypes: true }).filter(entry => entry.isDirectory()).map(({ name }) => name)
  } catch {
    return []
  }
}

function familyAt(family: string): FontFamily {
  const found = FONT_CUTS.flatMap(cut => {
    const file = cutAt(join(folder(), family), cut)
    return file ? [[cut, file] as const] : []
  })
  const files: FontFamily['files'] = Object.fromEntries(found)
  return {
    family,
    files,
    bytes: found.reduce((sum, [, { bytes }]) => sum + bytes, 0),
    cuts: found.map(([cut]) => cut),
    variable: files.regular?.variable ?? false,
  }
}

function cutAt(family: string, cut: FontCut): FontFile | null {
  for (const ending of ENDINGS) {
    const file = join(family, cut + ending)
    try {
      const stats = statFile(file, Infinity, true)
      const { broken, variable, missing } = judgeFile(file, stats)
      return { url: addressOf(file, stats), name: cut + ending, bytes: stats.size, broken, variable, missing }
    } catch {}
  }
  return null
}

/** The time goes with the address: a page keeps what it loaded, and a family that was replaced has the old names. */
const addressOf = (file: string, { mtimeMs }: Stats) => `${ground.address(resolve(file))}?${Math.round(mtimeMs)}`

/** Looks at the files an author chose, before anything is copied: the families they make up, and what cannot come in. */
export function lookAt(paths: unknown): FontLook {
  const families = new Map<string, PickedFamily>()
  const refused: FontLook['refused'] = []
  for (const path of Array.isArray(paths) ? paths : []) {
    const picked = pick(path)
    if (failed(picked)) {
      refused.push({ name: basename(String(path)), ...picked.error })
      continue
    }
    const { family, font } = picked
    const known = families.get(family) ?? { family, files: [], places: {} }
    families.set(family, known)
    known.places[font.cut] ??= known.files.length
    known.files.push(font)
  }
  return { families: [...families.values()], refused }
}

function pick(path: unknown): Or<{ family: string; font: PickedFont }> {
  if (!isTaken(path)) return refuse('kind')
  let stats: Stats
  let bytes: Buffer
  try {
    stats = statFile(path, Infinity, true)
    if (stats.size > MOST_BYTES) return refuse('huge')
    bytes = readRegular(path, MOST_BYTES, true)
  } catch (error) {
    return refuse('read', error)
  }
  const reading = readFont(path, bytes)
  if (failed(reading)) return reading
  const { family, variable, fsType } = reading
  const font = { path, url: addressOf(path, stats), name: basename(path), bytes: stats.size, cut: cutOf(reading), variable, fsType, missing: missingIn(reading) }
  return { family, font }
}

function cutOf({ bold, italic }: FontReading): FontCut {
  if (bold) return italic ? 'bolditalic' : 'bold'
  return italic ? 'italic' : 'regular'
}

// Both wait for the recycle bin, and share the folder in which a family arrives.
const inTurn = turns()

/**
 * Copies a family in, a file for each cut; one that stands goes to the recycle bin, but only once the new one lies
 * whole beside it. `changed` hears it as soon as the folder holds something else than before.
 */
export const addFamily = (family: unknown, plan: unknown, changed: () => void) => inTurn(() => layFamily(family, plan, changed))

async function layFamily(family: unknown, plan: unknown, changed: () => void): Promise<Or<{ family: FontFamily }>> {
  if (typeof family !== 'string') return refuse('field')
  const fault = faultOf(family)
  if (fault) return { error: fault }
  const sources: [cut: FontCut, source: string][] = []
  for (const cut of FONT_CUTS) {
    const source = isRow(plan) ? plan[cut] : null
    if (source === undefined || source === null) continue
    if (!isTaken(source)) return refuse('field')
    sources.push([cut, source])
  }
  if (!sources.some(([cut]) => cut === 'regular')) return refuse('noRegular')

  const target = join(folder(), family)
  const arriving = join(folder(), ARRIVING)
  const giveUp = (code: string, error: unknown): Failure => {
    clear(arriving)
    return refuse(code, error)
  }
  try {
    rmSync(arriving, { recursive: true, force: true })
    for (const [cut, source] of sources) copyBeside(source, join(arriving, cut + endingOf(source)))
  } catch (error) {
    return giveUp('copy', error)
  }
  try {
    if (existsSync(target)) await ground.system.bin(target)
  } catch (error) {
    return giveUp('trash', error)
  }
  try {
    renameSync(arriving, target)
  } catch (error) {
    return giveUp('copy', error)
  } finally {
    changed()
  }
  return { family: familyAt(family) }
}

/** Moves a family to the recycle bin. `changed` as for `addFamily`. */
export const removeFamily = (family: unknown, changed: () => void) => inTurn(() => binFamily(family, changed))

async function binFamily(family: unknown, changed: () => void): Promise<Or<{ family: string }>> {
  if (typeof family !== 'string' || faultOf(family)) return refuse('field')
  if (!foldersIn(folder()).includes(family)) return refuse('unknown')
  try {
    await ground.system.bin(join(folder(), family))
  } catch (error) {
    return refuse('trash', error)
  }
  changed()
  return { family }
}

const faultOf = (family: string): NameFault | null =>
  family.toLowerCase() === ARRIVING ? { code: 'reserved', char: family } : checkName(family, { parent: folder() })

function clear(path: string): void {
  try {
    rmSync(path, { recursive: true, force: true })
  } catch {}
}

import { statSync, type Stats } from 'node:fs'
import { basename, join } from 'node:path'
import { Worker } from 'node:worker_threads'
import type { Manifest } from '../../../common/addons'
import { FONT_CUTS } from '../../../common/faces'
import { messageOf, type AddonFace, type FontFile } from '../../../common/records'
import { isRow } from '../../../common/row'
import { readJson, writeJson } from '../../files'
import { judgeFile, type Judged } from '../../library/fonts/judge'
import { HOME } from '../../place'
import { folderOf, ground, stands } from './ground'
import { placeOf } from './places'

type Font = NonNullable<Manifest['fonts']>[number]

/** A typeface of an add-on as a page takes it, or null where its upright cut is no font: all plain text would stand in another. */
export function faceOf(owner: string, addon: string, { id, name, cuts, draw }: Font): AddonFace | null {
  const files: AddonFace['files'] = {}
  for (const cut of FONT_CUTS) {
    const place = cuts[cut] && placeOf(folderOf(owner), cuts[cut])
    const file = place && fileAt(place)
    if (file) files[cut] = file
  }
  if (!files.regular || files.regular.broken) return null
  return {
    id: `${owner}/${id}`, owner, name, addon, draw: draw === true, files,
    cuts: FONT_CUTS.filter(cut => files[cut]),
    bytes: Object.values(files).reduce((sum, { bytes }) => sum + bytes, 0),
    variable: files.regular.variable,
  }
}

function fileAt(path: string): FontFile | null {
  try {
    const stats = statSync(path)
    if (!stats.isFile()) return null
    const judged = judgedAt(path, stats)
    if (!judged) return null
    const { broken, variable, missing } = judged
    // The time goes with the address: a page keeps what it once loaded, and an update lays new bytes under the same name.
    return { url: `${ground.address(path)}?v=${Math.round(stats.mtimeMs)}`, name: basename(path), bytes: stats.size, broken, variable, missing }
  } catch {
    return null
  }
}

// A few bytes can unpack to a whole typeface's worth, and every start asks for all of them. So each file is judged once, and what
// it was found to be is kept on the disk.

type Found = Judged & { stamp: string }
const stampOf = ({ size, mtimeMs, ctimeMs }: Stats) => `${size} ${mtimeMs} ${ctimeMs}`
const isFound = (value: unknown): value is Found =>
  isRow(value) && typeof value.stamp === 'string' && (value.broken === null || typeof value.broken === 'string') && typeof value.variable === 'boolean' && Array.isArray(value.missing)

/** By their paths, for the user-data folder they were read in. */
let held: { data: string; found: Map<string, Found> } | null = null
const file = () => join(ground.data, 'addonfaces.json')

function found(): Map<string, Found> {
  if (held?.data === ground.data) return held.found
  const stored = readJson(file(), null)
  const rows = isRow(stored) && isRow(stored.faces) ? Object.entries(stored.faces) : []
  held = { data: ground.data, found: new Map(rows.filter((row): row is [string, Found] => isFound(row[1]))) }
  return held.found
}

function keep(path: string, judged: Judged, stamp: string): void {
  found().set(path, { broken: judged.broken, variable: judged.variable, missing: judged.missing, stamp })
  late ??= setTimeout(write, QUIET).unref()
}
let late: NodeJS.Timeout | undefined
const QUIET = 200
function write(): void {
  clearTimeout(late)
  late = undefined
  try {
    writeJson(file(), { format: 1, faces: Object.fromEntries([...found()].filter(([path]) => stands(path))) })
  } catch (error) {
    console.error('What the typefaces of add-ons are could not be kept:', messageOf(error))
  }
}
process.once('exit', () => { if (late) write() })

/** So long typefaces may hold the program up in a run, in ms. Then a thread judges those that come. */
const AT_ONCE_MS = 200
let spent = 0

/** What a file is, or null while that is being found out. */
function judgedAt(path: string, stats: Stats): Judged | null {
  const stamp = stampOf(stats)
  const known = found().get(path)
  if (known?.stamp === stamp) return known
  if (spent > AT_ONCE_MS) {
    ask(path, stamp)
    return null
  }
  const from = performance.now()
  const judged = judgeFile(path, stats)
  spent += performance.now() - from
  keep(path, judged, stamp)
  return judged
}

let tell = () => {}
/** Who reads the shelf again once typefaces have been judged. */
export const onJudged = (fn: () => void): void => { tell = fn }

const asked = new Set<string>()
let judge: Worker | null = null

function ask(path: string, stamp: string): void {
  if (asked.has(path + stamp)) return
  asked.add(path + stamp)
  const thread = judge ??= new Worker(join(HOME, 'workers/faces.cjs'))
  if (!thread.listenerCount('message')) {
    thread.on('message', ({ path, stamp, judged }: { path: string; stamp: string; judged: Judged }) => {
      asked.delete(path + stamp)
      keep(path, judged, stamp)
      if (asked.size) return
      void thread.terminate()
      judge = null
      tell()
    })
    thread.on('error', error => {
      console.error('The typefaces of add-ons could not be judged:', messageOf(error))
      judge = null
    })
    thread.unref()
  }
  thread.postMessage({ path, stamp })
}

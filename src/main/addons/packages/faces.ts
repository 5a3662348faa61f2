import { statSync } from 'node:fs'
import { basename } from 'node:path'
import type { Manifest } from '../../../common/addons'
import { FONT_CUTS } from '../../../common/faces'
import type { AddonFace, FontFile } from '../../../common/records'
import { judgeFile } from '../../library/fonts/judge'
import { folderOf, ground } from './ground'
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
    const { broken, variable, missing } = judgeFile(path, stats)
    // The time goes with the address: a page keeps what it once loaded, and an update lays new bytes under the same name.
    return { url: `${ground.address(path)}?v=${Math.round(stats.mtimeMs)}`, name: basename(path), bytes: stats.size, broken, variable, missing }
  } catch {
    return null
  }
}

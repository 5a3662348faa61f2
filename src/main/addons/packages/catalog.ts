import type { Manifest } from '../../../common/addons'
import { failed, type Or } from '../../../common/records'
import { isRow } from '../../../common/row'
import { refuse } from '../../library/disk'
import { catalogAddress, fetchCatalog } from './fetching'
import { ground } from './ground'
import { newer, readManifest } from './manifest'
import { folders, programVersion, readOne } from './shelf'

export type Offer = { name: string; manifest: Manifest; url: string; from: 'catalog'; verified: true }
export interface Catalog { addons: Offer[]; updates: Record<string, { version: string; url: string }> }

/** The add-ons on offer that are not installed, and later versions of those that are. What this program cannot run is left out. */
export async function catalog(): Promise<Or<Catalog>> {
  const fetched = await fetchCatalog()
  if (failed(fetched)) return fetched
  let installed: string[]
  try {
    installed = folders()
  } catch (error) {
    return refuse('disk', error)
  }
  const url = catalogAddress()
  const answer: Catalog = { addons: [], updates: {} }
  for (const entry of fetched.addons) {
    // The text is judged and not the value, so that the catalogue and an archive have one reader.
    const reading = isRow(entry) ? readManifest(JSON.stringify(entry.calvenor ?? null), programVersion(), ground.speaking()) : null
    if (!reading?.ok) continue
    const { manifest } = reading
    const { id, version } = manifest
    if (!installed.includes(id)) {
      answer.addons.push({ name: id, manifest, url, from: 'catalog', verified: true })
      continue
    }
    const standing = readOne(id).manifest
    if (!standing || newer(version, standing.version)) answer.updates[id] = { version, url }
  }
  return answer
}

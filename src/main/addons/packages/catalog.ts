import type { Manifest } from '../../../common/addons'
import { failed, type Or } from '../../../common/records'
import { isRow } from '../../../common/row'
import { refuse } from '../../library/disk'
import { catalogAddress, fetchCatalog } from './fetching'
import { ground } from './ground'
import { newer, readManifest, type Reading } from './manifest'
import { folders, programVersion, readOne } from './shelf'

export type Offer = { name: string; manifest: Manifest; url: string; from: 'catalog'; verified: true }
export interface Catalog { addons: Offer[]; updates: Record<string, { version: string; url: string }> }

/** The text is judged and not the value, so that the catalogue and an archive have one reader. */
function judged(manifest: unknown): Reading | null {
  let text: string
  try {
    text = JSON.stringify(manifest ?? null)
  } catch {
    // Nested too deeply to be written.
    return null
  }
  return readManifest(text, programVersion(), ground.speaking())
}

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
    const reading = isRow(entry) ? judged(entry.calvenor) : null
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

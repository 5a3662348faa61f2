import { mkdir } from 'node:fs/promises'
import { promisify } from 'node:util'
import { brotliDecompress } from 'node:zlib'
import { files } from '../addons/packages/files'
import { reach } from '../addons/services/net'
import { addressOf, messageOf } from './download'
import { folderOf, isTag } from './packages'
import { spelling } from './spelling'

// The program's own words, a small list for each language, asked for at every start: a word added on the server reaches
// every author without a new package. All of it is silent, and a machine without a network keeps the list it has.

const MOST = 1024 * 1024
const MOST_TEXT = 8 * 1024 * 1024

/** Where the lists are fetched from; the program knows no server of its own. */
const server = (): string => process.env.CALVENOR_LEXICON_URL ?? ''

/** Fetches the lists of these languages and answers which were written anew and which did not arrive. Never fails. */
export async function loadLexicons(data: string, tags: string | string[]): Promise<{ written: string[]; failed: string[] }> {
  const written: string[] = []
  const failed: string[] = []
  const asked = server() ? [tags].flat().filter(isTag) : []
  if (!asked.length) return { written, failed }
  const folder = folderOf(data)
  try {
    await mkdir(folder, { recursive: true })
  } catch (error) {
    console.error(`[lexicon] the folder will not open: ${messageOf(error)}`)
    return { written, failed: asked }
  }
  for (const tag of asked) {
    try {
      if (await fetchLexicon(folder, tag)) written.push(tag)
    } catch (error) {
      console.error(`[lexicon] ${tag} did not arrive: ${messageOf(error)}`)
      failed.push(tag)
    }
  }
  return { written, failed }
}

/** Whether the list was written anew: at nearly every start the one that lies there is the same. */
async function fetchLexicon(folder: string, tag: string): Promise<boolean> {
  const { status, body } = await reach(addressOf(server(), tag, '.lexicon'), { most: MOST })
  if (status < 200 || status > 299) throw new Error(`HTTP ${status}`)
  // Only a whole list unpacks.
  await promisify(brotliDecompress)(body, { maxOutputLength: MOST_TEXT })
  const name = `${tag}.lexicon`
  const held = files(folder)
  const standing = await held.read(name)
  if (standing && body.equals(standing)) return false
  await held.write(name, body)
  spelling.forgetPack(tag)
  return true
}

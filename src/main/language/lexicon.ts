import { existsSync } from 'node:fs'
import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliDecompress } from 'node:zlib'
import { addressOf, messageOf } from './download'
import { land, pour } from './landing'
import { folderOf, isTag } from './packages'
import { spelling } from './spelling'

// The program's own words, a small list for each language, asked for at every start: a word added on the server reaches
// every author without a new package. All of it is silent, and a machine without a network keeps the list it has.

const MOST = 1024 * 1024
const MOST_TEXT = 8 * 1024 * 1024
const MOST_HOPS = 20
/** How long a list may take with all its redirects, in ms. */
const DEADLINE = 20 * 60_000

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
  const body = await reach(addressOf(server(), tag, '.lexicon'))
  // Only a whole list unpacks.
  await promisify(brotliDecompress)(body, { maxOutputLength: MOST_TEXT })
  const name = `${tag}.lexicon`
  const file = join(folder, name)
  if (existsSync(file) && body.equals(await readFile(file))) return false
  await land(folder, name, part => pour([body], part, MOST))
  spelling.forgetPack(tag)
  return true
}

/** The body of an address that is reached over https alone, on every hop. */
async function reach(address: string): Promise<Buffer> {
  const signal = AbortSignal.timeout(Number(process.env.CALVENOR_NET_WAIT) || DEADLINE)
  let url = new URL(address)
  for (let hop = 0; hop <= MOST_HOPS; hop++) {
    if (url.protocol !== 'https:') throw new Error(`only https: addresses, not ${url.protocol}`)
    const answer = await fetch(url, { redirect: 'manual', signal })
    const next = answer.status >= 300 && answer.status < 400 ? answer.headers.get('location') : null
    if (!next) return bodyOf(answer)
    await answer.body?.cancel()
    url = new URL(next, url)
  }
  throw new Error(`more than ${MOST_HOPS} redirects`)
}

async function bodyOf(answer: Response): Promise<Buffer> {
  const claimed = Number(answer.headers.get('content-length')) || 0
  if (!answer.ok || claimed > MOST) {
    await answer.body?.cancel()
    throw new Error(answer.ok ? `the answer claims ${claimed} bytes, and ${MOST} is the most` : `HTTP ${answer.status}`)
  }
  const pieces: Uint8Array[] = []
  let size = 0
  for await (const piece of answer.body ?? []) {
    size += piece.length
    // Leaving the loop gives the connection back.
    if (size > MOST) throw new Error(`the answer is larger than ${MOST} bytes`)
    pieces.push(piece)
  }
  return Buffer.concat(pieces)
}

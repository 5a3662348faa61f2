import { SOFT, type Block } from '../../common/editor'
import type { Failure } from '../../common/records'
import { tidy, usualGap } from './cut'
import { finished, noDrops, type Imported } from './result'

/** What the bytes 0x80 to 0x9F mean in the code page of old Windows texts; five places hold no sign of their own. */
const HIGH = '€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8DŽ\x8F\x90‘’“”•–—˜™š›œ\x9DžŸ'

/** Every byte as the sign it is in Windows-1252. */
export const windowsText = (bytes: Uint8Array): string =>
  Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('latin1').replace(/[\x80-\x9F]/g, sign => HIGH[sign.charCodeAt(0) - 0x80])

/** How far a file is looked at for signs that no text has. */
const LOOK = 0x10000

/**
 * The text of a text file, with line feeds for line ends. A mark at its head is believed; without one it is UTF-8 where
 * every byte of it is or nearly, else the old code page. Null for what is no text.
 */
export function decodeText(bytes: Uint8Array): string | null {
  const text = strictly('utf-16le', bytes, 0xFF, 0xFE) ?? strictly('utf-16be', bytes, 0xFE, 0xFF)
    ?? (bytes.subarray(0, LOOK).includes(0) ? wide(bytes) : utf8(bytes) ?? damaged(bytes))
  return text && text.replace(/\r\n?|\f/g, '\n')
}

function strictly(encoding: string, bytes: Uint8Array, ...mark: number[]): string | null {
  return mark.every((byte, at) => bytes[at] === byte) ? new TextDecoder(encoding).decode(bytes.subarray(0, bytes.length & ~1)) : null
}

function utf8(bytes: Uint8Array): string | null {
  try { return new TextDecoder('utf-8', { fatal: true }).decode(bytes) } catch { return null }
}

/** A text of two bytes a sign that bears no mark: most of its signs are Latin, and every other byte of those is empty. */
function wide(bytes: Uint8Array): string | null {
  const look = bytes.subarray(0, LOOK)
  const empty = [0, 0]
  look.forEach((byte, at) => { if (!byte) empty[at & 1]++ })
  const [even, odd] = empty.map(count => count > look.length / 4)
  return even === odd || Math.min(...empty) > 0 ? null : new TextDecoder(even ? 'utf-16be' : 'utf-16le').decode(bytes.subarray(0, bytes.length & ~1))
}

const HIGH_BYTES = /[\xC2-\xDF][\x80-\xBF]|[\xE0-\xEF][\x80-\xBF]{2}|[\xF0-\xF4][\x80-\xBF]{3}|[\x80-\xFF]/g

/**
 * A text that is not UTF-8 throughout. Where most of it is, single bytes are the signs of the old code page: a file cut off
 * within a letter, or with a passage of another program's, keeps all its other letters.
 */
function damaged(bytes: Uint8Array): string {
  let sound = 0
  const text = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('latin1').replace(HIGH_BYTES, found => {
    sound += found.length > 1 ? 1 : -1
    return found.length > 1 ? Buffer.from(found, 'latin1').toString() : windowsText(Buffer.from(found, 'latin1'))
  })
  return sound > 0 ? text : windowsText(bytes)
}

/** A line that begins with the sign of a list, which stays text here. */
const SIGN_LINE = /^[ \t]*(?:[•◦▪]|[-*+] |\d+[.)] |[a-z]\) |\[[ xX]\])/
const BLANK_LINES = /(\n(?:[ \t]*\n)+)/

/** The longest line of a text whose lines were broken at the edge of a screen. */
const WRAPPED = 120

/** What stands between two paragraphs. A line is one where no blank line parts them, and where lines longer than any screen follow one another. */
function parting(text: string): RegExp {
  const long = text.split('\n').map(({ length }) => length > WRAPPED)
  return BLANK_LINES.test(text) && !long.some((one, at) => one && long[at + 1]) ? BLANK_LINES : /(\n)/
}

export function readPlain(bytes: Uint8Array): Imported | Failure {
  const text = decodeText(bytes)
  if (text === null) return { error: { code: 'noText' } }
  // Blank lines at either end part nothing.
  const inner = text.replace(/^(?:[ \t]*\n)+/, '').trimEnd()
  const blocks = inner.split(parting(inner)).flatMap((part, at) => at % 2 ? emptyLines(part) : part.trim() ? paragraphsOf(part) : emptyLines('\n\n'))
  return finished({ blocks: tidy(blocks, usualGap(blocks)), outline: [], drops: noDrops() })
}

/** More than a few say the same. */
const emptyLines = (between: string): Block[] => Array.from({ length: Math.min(9, between.split('\n').length - 2) }, () => ({ runs: [{ t: '' }] }))

function paragraphsOf(part: string): Block[] {
  const paragraphs: string[][] = []
  for (const line of part.split('\n')) {
    if (!paragraphs.length || SIGN_LINE.test(line)) paragraphs.push([])
    paragraphs.at(-1)!.push(line.trimEnd())
  }
  return paragraphs.map(lines => lines.join(SOFT).trim()).filter(text => text)
    .map(text => /^-{3,}$/.test(text) ? { rule: true, runs: [{ t: '' }] } : { runs: [{ t: text }] })
}

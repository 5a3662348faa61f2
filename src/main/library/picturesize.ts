import { lookInto } from '../files/regular'

// Of which kind a picture is and how large it is shown, read from the head of its file. So a page knows how much room a
// photograph takes long before its bytes have come.

const HEAD = 12

/** The extension a picture's first bytes call for, or null where they are no picture the program takes. */
export function pictureType(head: Uint8Array): '.jpg' | '.png' | '.webp' | null {
  if (head.length < HEAD) return null
  const starts = (text: string, at = 0) => Buffer.from(head.subarray(at, at + text.length)).toString('latin1') === text
  if (starts('\xFF\xD8\xFF')) return '.jpg'
  if (starts('\x89PNG\r\n\x1A\n')) return '.png'
  return starts('RIFF') && starts('WEBP', 8) ? '.webp' : null
}

/** The same of a file that the author chose, whatever its name says; throws where it cannot be read. */
export const pictureTypeOf = (file: string): ReturnType<typeof pictureType> => lookInto(file, read => pictureType(read(0, HEAD)), true)

/** In pixels, turned as the picture asks to be shown. */
export interface PictureSize { width: number; height: number }

/** As much of a file as one look takes. */
const LOOK = 64 * 1024
/** More segments than this before the frame of a photograph, and it is none. */
const SEGMENTS_MOST = 500

/** The size of a picture, or null where its file does not say. */
export function pictureSize(file: string): PictureSize | null {
  const found = measured(file)
  return found && { width: found.width, height: found.height }
}

/** Whether the picture lies in its file otherwise than it is to be shown, as a camera was held. Not every program heeds that. */
export const isTurned = (file: string): boolean => (measured(file)?.held ?? UPRIGHT) > UPRIGHT

interface Measured extends PictureSize { /** How the camera was held, as it noted it. */ held?: number }
/** Other ways of holding it have higher numbers, and those on its side the highest. */
const UPRIGHT = 1
const ON_SIDE = 5

const measured = (file: string): Measured | null => lookInto(file, read => {
  const look = (at: number) => read(at, LOOK)
  try {
    const head = look(0)
    const size = head.readUInt16BE(0) === 0xFFD8 ? jpegSize(look) : head.toString('latin1', 8, 12) === 'WEBP' ? webpSize(head) : pngSize(head)
    return size && size.width > 0 && size.height > 0 ? size : null
  } catch (fault) {
    if (fault instanceof RangeError) return null
    throw fault
  }
})

const pngSize = (head: Buffer): PictureSize => ({ width: head.readUInt32BE(16), height: head.readUInt32BE(20) })

function webpSize(head: Buffer): PictureSize | null {
  switch (head.toString('latin1', 12, 16)) {
    case 'VP8 ': return { width: head.readUInt16LE(26) & 0x3FFF, height: head.readUInt16LE(28) & 0x3FFF }
    case 'VP8L': {
      const bits = head.readUInt32LE(21)
      return { width: (bits & 0x3FFF) + 1, height: (bits >>> 14 & 0x3FFF) + 1 }
    }
    case 'VP8X': return { width: head.readUIntLE(24, 3) + 1, height: head.readUIntLE(27, 3) + 1 }
    default: return null
  }
}

/** A photograph's size stands behind its previews and notes, each in a segment that says its length. */
function jpegSize(look: (at: number) => Buffer): Measured | null {
  let held = 0
  let at = 2
  for (let count = 0; count < SEGMENTS_MOST; count++) {
    const segment = look(at)
    if (segment.readUInt8(0) !== 0xFF) return null
    const marker = segment.readUInt8(1)
    // Any marker may be led by more of these.
    if (marker === 0xFF) { at++; continue }
    if (marker === 0xE1) held ||= heldIn(segment)
    const isFrame = marker >= 0xC0 && marker <= 0xCF && ![0xC4, 0xC8, 0xCC].includes(marker)
    if (isFrame) {
      const [height, width] = [segment.readUInt16BE(5), segment.readUInt16BE(7)]
      return held >= ON_SIDE ? { width: height, height: width, held } : { width, height, held }
    }
    at += 2 + segment.readUInt16BE(2)
  }
  return null
}

const ORIENTATION = 0x0112

/** How the camera was held, 0 where this is no note of it. */
function heldIn(segment: Buffer): number {
  if (segment.toString('latin1', 4, 10) !== 'Exif\0\0') return 0
  const note = segment.subarray(10)
  const little = note.toString('latin1', 0, 2) === 'II'
  const short = (at: number) => little ? note.readUInt16LE(at) : note.readUInt16BE(at)
  const first = little ? note.readUInt32LE(4) : note.readUInt32BE(4)
  for (let entry = 0; entry < short(first); entry++) {
    const at = first + 2 + entry * 12
    if (short(at) === ORIENTATION) return short(at + 8)
  }
  return 0
}

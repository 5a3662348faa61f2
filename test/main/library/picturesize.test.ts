/*
 * Builds the opening bytes of PNG, JPEG and WebP files by hand and checks which size pictureSize
 * reads from them and whether isTurned finds a turning orientation. Each row pairs such bytes with
 * the expected width and height, or with null where no size can be told. The rows are written over
 * one another at a single path, and both functions are asked before the next row replaces it.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { pictureSize } from '../../../src/main/library'
import { isTurned } from '../../../src/main/library/picturesize'

/**
 * A string gives one byte for each character, a number that many zero bytes, and an array its own
 * values. So bytes('RIFF', 4) is four letters and four zeros.
 */
const bytes = (...parts: (string | number | number[])[]) => Buffer.concat(parts.map(part => typeof part === 'string' ? Buffer.from(part, 'latin1') : Buffer.from(typeof part === 'number' ? Array(part).fill(0) : part)))
/**
 * The height stands before the width: 0x0FA0 is 4000 and 0x1770 is 6000.
 */
const FRAME = [0xFF, 0xC2, 0, 17, 8, 0x0F, 0xA0, 0x17, 0x70, 3]
/** A camera's note that asks for an orientation. */
const note = (orientation: number) => bytes([0xFF, 0xE1, 0, 36], 'Exif\0\0', 'MM', [0, 42, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0], 4, 2)

test('a picture\'s size is read from the head of its file', t => {
  const folder = mkdtempSync(join(tmpdir(), 'calvenor-size-'))
  t.after(() => rmSync(folder, { recursive: true }))
  // A segment's length counts its own two bytes, so 0xFFFF leaves 0xFFFD for the content. Four of
  // these push the frame 262,148 bytes further into the file.
  const long = bytes([0xFF, 0xE2, 0xFF, 0xFF], 0xFFFD)
  const rows: [what: string, file: Buffer, size: [number, number] | null][] = [
    ['a PNG', bytes([0x89], 'PNG\r\n\x1A\n', [0, 0, 0, 13], 'IHDR', [0, 0, 2, 0, 0, 0, 1, 0]), [512, 256]],
    ['a photograph', bytes([0xFF, 0xD8], [0xFF, 0xE0, 0, 4, 1, 2], [...FRAME], 20), [6000, 4000]],
    ['one with long notes', bytes([0xFF, 0xD8], ...Array(4).fill([...long]), [...FRAME], 20), [6000, 4000]],
    ['one taken upright', bytes([0xFF, 0xD8], [...note(6)], [...FRAME], 20), [4000, 6000]],
    ['one turned on its head', bytes([0xFF, 0xD8], [...note(3)], [...FRAME], 20), [6000, 4000]],
    ['a plain WebP', bytes('RIFF', 4, 'WEBPVP8 ', 10, [0x20, 0x03, 0x58, 0x02]), [800, 600]],
    ['a lossless WebP', bytes('RIFF', 4, 'WEBPVP8L', 4, [0x2F, 0x1F, 0xC3, 0x95, 0], 8), [800, 600]],
    ['a large WebP', bytes('RIFF', 4, 'WEBPVP8X', 8, [0x1F, 3, 0, 0x57, 2, 0]), [800, 600]],
    ['a photograph cut short', bytes([0xFF, 0xD8, 0xFF, 0xE0, 0, 40]), null],
    ['an endless one', bytes([0xFF, 0xD8], Array(2000).fill([0xFF, 0xE0, 0, 2]).flat()), null],
  ]
  for (const [what, content, size] of rows) {
    const file = join(folder, 'picture')
    writeFileSync(file, content)
    const found = pictureSize(file)
    assert.deepEqual(found && [found.width, found.height], size, what)
    // An orientation of 3 counts as turned although it leaves width and height as they are. Only
    // the one with 6 has them swapped.
    assert.equal(isTurned(file), ['one taken upright', 'one turned on its head'].includes(what), what)
  }
})

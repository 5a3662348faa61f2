/*
 * Tests the zip writer against the reader, and the reader against archives bent byte by byte. Most
 * cases start from plain(), a fresh archive with one entry, and change fields at fixed offsets of
 * the zip format, found through endOf and directoryOf. The helper read turns an answer into texts
 * by name or into the refusal, so both can be compared in one step. unzip must answer with a
 * refusal and not throw, whatever it is given.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { MOST_BYTES, MOST_FILES, unzip, zip } from '../../../src/main/files'

const text = 'Es war einmal. '.repeat(50)
const plain = () => Buffer.from(zip([{ name: 'ä.txt', data: text }]))
/**
 * Searched from the back, because the end record is the last structure of an archive; its offset
 * 16 holds where the directory starts.
 */
const endOf = (archive: Buffer) => archive.lastIndexOf(Buffer.from('PK\x05\x06', 'latin1'))
const directoryOf = (archive: Buffer) => archive.readUInt32LE(endOf(archive) + 16)

/** The entries' texts by name, else the refusal. */
function read(archive: Uint8Array) {
  const answer = unzip(archive)
  return 'error' in answer ? answer.error : Object.fromEntries([...answer.files].map(([name, data]) => [name, Buffer.from(data).toString()]))
}

test('what was written reads back in its order', () => {
  const entries = [
    { name: 'mimetype', data: 'application/epub+zip', store: true },
    { name: 'text/kapitel ä.xhtml', data: Buffer.from(text) },
    { name: 'empty', data: '' },
    { name: '__proto__', data: 'x' },
  ]
  const archive = zip(entries)
  // The local header takes 30 bytes, then come 8 of name and 20 of unpacked content: 30 + 28 = 58.
  // An e-book needs its type readable at this place.
  assert.equal(Buffer.from(archive).toString('latin1', 30, 58), 'mimetypeapplication/epub+zip')
  const answer = unzip(archive)
  assert.ok('files' in answer)
  // Lists of pairs are compared, not objects, since the order of the entries counts too.
  assert.deepEqual([...answer.files].map(([name, data]) => [name, Buffer.from(data).toString()]), entries.map(({ name, data }) => [name, data.toString()]))
  // An archive without entries is the end record alone, which is 22 bytes long.
  assert.equal(zip([]).length, 22)
  assert.deepEqual(read(zip([])), {})
})

test('archives of other programs read by the directory and the local lengths', () => {
  // Sizes that only follow the data, as a program writes that streams.
  const streamed = plain()
  // Bit 3 says that sum and sizes follow the data, bit 11 that the name is UTF-8. The local fields
  // from 14 to 26 are then zero, so the reader has to take them from the directory.
  streamed.writeUInt16LE(0x0808, 6)
  streamed.fill(0, 14, 26)
  assert.deepEqual(read(streamed), { 'ä.txt': text })

  // An extra field that only the local header has.
  const whole = plain()
  // 36 is the 30 bytes of the header plus 6 of the name, as ä takes two bytes in UTF-8. The 4
  // bytes put in here move the directory, so its offset grows by 4.
  const extra = Buffer.concat([whole.subarray(0, 36), Buffer.from('UT\0\0'), whole.subarray(36)])
  extra.writeUInt16LE(4, 28)
  extra.writeUInt32LE(directoryOf(whole) + 4, endOf(extra) + 16)
  assert.deepEqual(read(extra), { 'ä.txt': text })

  const latin = plain()
  // With the UTF-8 flag cleared in the directory, the two bytes of ä are read as two single signs.
  latin.writeUInt16LE(0, directoryOf(latin) + 8)
  assert.deepEqual(read(latin), { 'Ã¤.txt': text })

  // A zip comment can be 65,535 bytes long, so the end record may stand that far from the end and
  // still has to be found.
  assert.deepEqual(read(Buffer.concat([plain(), Buffer.alloc(0xffff)])), { 'ä.txt': text })
  // A folder entry is left out, and of two entries with the same name the last one counts.
  assert.deepEqual(read(zip([{ name: 'a', data: '1' }, { name: 'folder/', data: '' }, { name: 'b', data: '2' }, { name: 'a', data: '3' }])), { a: '3', b: '2' })
})

test('entries that share their bytes are refused before one body is unpacked for each of them', () => {
  const one = Buffer.from(zip([{ name: 'a', data: 'x'.repeat(2000), store: true }]))
  const record = one.subarray(directoryOf(one), endOf(one))
  const end = Buffer.from(one.subarray(endOf(one)))
  // The end record now announces three entries, and three equal records point to one local header.
  // Unpacking each would let a small archive cost many times its size.
  end.writeUInt16LE(3, 10)
  end.writeUInt32LE(3 * record.length, 12)
  assert.deepEqual(read(Buffer.concat([one.subarray(0, endOf(one)), record, record, end])), { code: 'broken' })
})

test('what cannot be read is refused with its reason', () => {
  // Offsets given to entry count from the start of the directory record; the other changes write
  // into the end record or the start of the archive.
  const entry = (at: number, value: number) => (archive: Buffer) => archive.writeUInt16LE(value, directoryOf(archive) + at)
  const cases: [name: string, change: (archive: Buffer) => unknown, refusal: object][] = [
    ['a password-protected document', archive => Buffer.from('d0cf11e0a1b11ae1', 'hex').copy(archive), { code: 'ole' }],
    ['no archive', archive => archive.fill(0, endOf(archive)), { code: 'noZip' }],
    ['many entries', archive => archive.writeUInt16LE(0xffff, endOf(archive) + 10), { code: 'zip64' }],
    ['a far directory', archive => archive.writeUInt32LE(0xffffffff, endOf(archive) + 16), { code: 'zip64' }],
    ['too many entries', archive => archive.writeUInt16LE(MOST_FILES + 1, endOf(archive) + 10), { code: 'tooMany' }],
    ['a directory beyond the end', archive => archive.writeUInt32LE(archive.length, endOf(archive) + 16), { code: 'broken' }],
    ['more entries than there are', archive => archive.writeUInt16LE(2, endOf(archive) + 10), { code: 'broken' }],
    ['a name beyond the end', entry(28, 0xffff), { code: 'broken' }],
    ['a local header elsewhere', archive => archive.writeUInt32LE(1, directoryOf(archive) + 42), { code: 'broken' }],
    ['encryption', entry(8, 0x0801), { code: 'encrypted' }],
    ['another packing', entry(10, 12), { code: 'method', name: 'ä.txt', method: 12 }],
    ['a torn entry', archive => archive.fill(0xff, 36, 50), { code: 'broken', name: 'ä.txt' }],
    ['a wrong sum', entry(16, 0), { code: 'crc', name: 'ä.txt' }],
    ['a declared flood', archive => archive.writeUInt32LE(MOST_BYTES + 1, directoryOf(archive) + 24), { code: 'tooBig' }],
  ]
  for (const [name, change, refusal] of cases) {
    const archive = plain()
    change(archive)
    assert.deepEqual(read(archive), refusal, name)
  }
  assert.deepEqual(read(Buffer.from('d0cf11e0a1b11ae1', 'hex')), { code: 'ole' })
  assert.deepEqual(read(Buffer.alloc(0)), { code: 'noZip' })
})

test('no bytes make the reader fail', () => {
  const archive = plain()
  for (let at = 0; at < archive.length; at++) {
    // Every byte becomes 0, 255 and itself with the lowest bit flipped. Nothing is compared: a
    // throw from unzip is what would fail the test.
    for (const value of [0, 0xff, archive[at] ^ 1]) {
      const broken = Buffer.from(archive)
      broken[at] = value
      unzip(broken)
    }
    unzip(archive.subarray(at))
  }
})

test('an archive unpacks to 256 MiB and not one byte more, whatever it declares', () => {
  // Two halves of 128 MiB make exactly the limit and must pass; one byte more in the second entry
  // must not.
  const half = Buffer.alloc(MOST_BYTES / 2)
  const full = Buffer.from(zip([{ name: 'a', data: half }, { name: 'b', data: half }]))
  assert.ok('files' in unzip(full))
  const flood = Buffer.from(zip([{ name: 'a', data: half }, { name: 'b', data: Buffer.alloc(half.length + 1) }]))
  assert.deepEqual(read(flood), { code: 'tooBig' })
  const directory = directoryOf(flood)
  // A directory record is 46 bytes plus its name, here one letter, so the second starts at 47.
  // Offset 24 is the declared size: even with 0 there, the bytes really unpacked are counted.
  for (const entry of [directory, directory + 47]) flood.writeUInt32LE(0, entry + 24)
  assert.deepEqual(read(flood), { code: 'tooBig' })
})

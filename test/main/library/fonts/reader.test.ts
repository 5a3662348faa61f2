/*
 * Checks what readFont makes of font bytes: the facts it reports for a good font and the code it
 * answers with for one it refuses. Most fonts are built in memory: a map of tables goes through
 * sfnt or woff2 into bytes, and these go to readFont together with a file name. The first tests
 * use the tables of a shipped typeface, the middle ones a lone name table plus the one table in
 * question. The last test feeds oversized, overlapping and randomly damaged files and asks for an
 * answer within a time, or at least for no exception.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { brotliCompressSync, constants } from 'node:zlib'
import { failed } from '../../../../src/common/records'
import { NEEDED, readFont } from '../../../../src/main/library/fonts'
import { BUILD } from '../../../../src/main/place'
import { nameTable, numbers, sfnt, shipped, woff2, type NameRecord, type Tables } from '../../../kit/typefaces'
import { within } from '../../../kit/within'
import { codeOf, fine } from '../room'

/**
 * Only names: no such file exists, as the bytes are handed over beside them. The ending decides
 * which format the bytes are held to, so the same bytes can pass under one name and be refused
 * under the other.
 */
const TTF = 'a.ttf'
const WOFF2 = 'a.woff2'
const lato = shipped('lato')
const tag = (text: string) => Buffer.from(text, 'latin1')
/**
 * Builds a new map and leaves the one passed in alone, which matters because lato is shared by
 * several tests.
 */
const without = (tables: Tables, ...tags: string[]): Tables => Object.fromEntries(Object.entries(tables).filter(([name]) => !tags.includes(name)))
/**
 * A name table alone is enough for a font to be read. What is passed in is spread last, so it
 * could also replace that name table.
 */
const small = (more: Tables = {}): Tables => ({ name: nameTable([[3, 0x409, 'Birke']]), ...more })
const read = (tables: Tables) => fine(readFont(TTF, sfnt(tables)))

test('a font is read alike in each of its file formats', () => {
  const cuts = [['400', 'normal'], ['700', 'normal'], ['400', 'italic'], ['700', 'italic']] as const
  for (const [weight, style] of cuts) {
    const tables = shipped('lato', Number(weight), style)
    const turned = woff2(tables, { turned: ['glyf', 'loca', 'hmtx'] })
    const kept = readFileSync(join(BUILD.root, `node_modules/@fontsource/lato/files/lato-latin-${weight}-${style}.woff2`))
    // The capitals in the last name show that the ending counts in either case.
    for (const [name, bytes] of [[TTF, sfnt(tables)], [WOFF2, woff2(tables)], [WOFF2, turned], ['A.WOFF2', kept]] as const) {
      const { family, bold, italic, variable, fsType, has } = fine(readFont(name, bytes))
      // An fsType of 0 is a value that was read. A font without an OS/2 table gives null instead,
      // as a later test shows.
      assert.deepEqual([family, bold, italic, variable, fsType], ['Lato', weight === '700', style === 'italic', false, 0])
      // The filter keeps what the font does not draw, so every character of NEEDED has to be
      // missing from the result. The number 0xdf is taken as a code point and found, while 1.5,
      // null and the empty string get a plain no and must not throw.
      assert.deepEqual([...NEEDED, 'ā', '😀', 0xdf, 1.5, null, ''].filter(character => !has(character)), ['ā', '😀', 1.5, null, ''])
    }
  }
})

test('a file that is no readable font is refused by what it is', () => {
  const font = sfnt(lato)
  // The length decides between two answers: three bytes cannot hold a signature and are noFont,
  // four hold a good one with nothing behind it and are broken. The directory of 513 tables would
  // need 12 + 513 × 16 = 8220 bytes and has 9012, so that refusal does not come from running out
  // of bytes. The mark 0x74746366 spells ttcf.
  const cases: [name: string, bytes: Buffer, code: string][] = [
    [TTF, Buffer.alloc(3), 'noFont'],
    [TTF, tag('%PDF-1.7 and more'), 'noFont'],
    [TTF, tag('ttcf and more'), 'collection'],
    [TTF, tag('wOFF and more'), 'compressed'],
    [TTF, woff2(lato), 'compressed'],
    [TTF, font.subarray(0, 4), 'broken'],
    [TTF, font.subarray(0, 100), 'broken'],
    [TTF, Buffer.concat([numbers('L S S S S', 0x10000, 513, 0, 0, 0), Buffer.alloc(9000)]), 'broken'],
    [TTF, sfnt(without(lato, 'name')), 'noName'],
    [TTF, font.subarray(0, font.length / 2), 'noName'],
    [TTF, font.subarray(0, -200), 'broken'],
    [WOFF2, font, 'uncompressed'],
    [WOFF2, tag('wOFF and more'), 'compressed'],
    [WOFF2, woff2(lato, { mark: 0x74746366 }), 'collection'],
    [WOFF2, woff2({}), 'broken'],
    [WOFF2, woff2(lato).subarray(0, -900), 'broken'],
    [WOFF2, woff2(lato).subarray(0, 60), 'broken'],
    [WOFF2, packed(tag('cmap'), [0x80, 0x01]), 'broken'],
    [WOFF2, packed(tag('cmap'), [0x81, 0x80, 0x80, 0x80, 0x80, 0x01]), 'broken'],
    [WOFF2, packed(tag('cmap'), [0x9f, 0xff, 0xff, 0xff, 0x7f]), 'broken'],
    [WOFF2, packed(tag('cmap'), [0x8f, 0xff, 0xff, 0xff, 0x7f]), 'broken'],
  ]
  assert.deepEqual(cases.map(([name, bytes]) => codeOf(readFont(name, bytes))), cases.map(([, , code]) => code))
})

/** A WOFF2 file with one table, whose length is written in these bytes. */
function packed(name: Buffer, length: number[], stream = brotliCompressSync(Buffer.alloc(8))): Buffer {
  // The numbers take 24 bytes and the zeros another 24, which makes the 48 bytes of a WOFF2
  // header.
  const head = Buffer.concat([numbers('L L L S S L L', 0x774f4632, 0x10000, 0, 1, 0, 0, stream.length), Buffer.alloc(24)])
  // The 63 says that the tag is spelled out in the next four bytes. The length has seven bits to a
  // byte, and a set high bit means that another follows. So 0x80 0x01 starts with an empty digit,
  // 0x81 and its followers run to six bytes where five are allowed, 0x9f and its followers exceed
  // 32 bits, and 0x8f and its followers give 2^32 - 1, well formed but far more than the stream
  // holds.
  return Buffer.concat([head, Buffer.from([63]), name, Buffer.from(length), stream])
}

test('the family goes by its English name, else by what there is', () => {
  // A record is platform, language, text and, where given, the number of the name. English on
  // platform 3 wins wherever it stands, then the first other language of platform 3, then platform
  // 1; platform 0 is passed over. Name 16 does not count although it comes first, and zeros and
  // blanks around a name are cut off.
  const cases: [family: string, records: NameRecord[]][] = [
    ['Birch', [[3, 0x407, 'Birke'], [3, 0x409, 'Birch'], [1, 0, 'Mac']]],
    ['Birke', [[1, 0, 'Mac'], [3, 0x407, 'Birke'], [3, 0x40c, 'Bouleau']]],
    ['Bäume', [[0, 0, 'Nobody'], [1, 0, 'Bäume']]],
    ['Birch', [[3, 0x409, 'Birch Semi Bold', 16], [3, 0x409, '\0 Birch \0']]],
  ]
  for (const [family, records] of cases) assert.equal(read({ name: nameTable(records) }).family, family)
  // Trimming leaves nothing here, and an empty name counts as none.
  assert.equal(codeOf(readFont(TTF, sfnt({ name: nameTable([[3, 0x409, ' \0 ']]) }))), 'noName')
})

test('cut and weights come from the tables made for them', () => {
  // Puts fsType at byte 8 and the selection bits at 8 + 2 + 52 = 62. In these, 0x21 is italic and
  // bold, and 0x40 is regular.
  const os2 = (selection: number) => Buffer.concat([Buffer.alloc(8), numbers('S', 0x0302), Buffer.alloc(52), numbers('S', selection)])
  const head = (style: number) => Buffer.concat([Buffer.alloc(44), numbers('S', style)])
  // The limits are fixed-point numbers with 16 bits after the point, hence the factor 65536. Tag
  // and four numbers make 20 bytes, the axis size that fvar declares.
  const axis = (name: string, least: number, most: number) => Buffer.concat([tag(name), numbers('L L L L', least * 65536, 0, most * 65536, 0)])
  const fvar = (...axes: Buffer[]) => Buffer.concat([numbers('S S S S S S', 1, 0, 16, 2, axes.length, 20), numbers('L', 0), ...axes])
  // The OS/2 table outranks head: with 0x40 in the one, the 3 in the other (bold and italic) is
  // ignored. A font is variable only if its wght axis has a span, so 400 to 400 or a wdth axis
  // alone does not count. An fvar cut off after 20 bytes costs the font that mark but does not get
  // it refused.
  const cases: [tables: Tables, bold: boolean, italic: boolean, variable: boolean, fsType: number | null][] = [
    [{}, false, false, false, null],
    [{ 'OS/2': os2(0x21), head: head(0) }, true, true, false, 0x0302],
    [{ 'OS/2': os2(0x40), head: head(3) }, false, false, false, 0x0302],
    [{ head: head(2) }, false, true, false, null],
    [{ head: head(1), fvar: fvar(axis('wdth', 75, 100), axis('wght', 100, 900)) }, true, false, true, null],
    [{ fvar: fvar(axis('wght', 400, 400)) }, false, false, false, null],
    [{ fvar: fvar(axis('wdth', 75, 100)) }, false, false, false, null],
    [{ fvar: fvar(axis('wght', 100, 900)).subarray(0, 20) }, false, false, false, null],
  ]
  for (const [tables, ...expected] of cases) {
    const { bold, italic, variable, fsType } = read(small(tables))
    assert.deepEqual([bold, italic, variable, fsType], expected)
  }
})

/** A character map out of its encoding records. */
function cmap(...maps: [platform: number, encoding: number, map: Buffer][]): Tables {
  // Offsets count from the start of the table, behind 4 bytes of header and 8 for each record.
  // With two maps the first starts at 20, and if it is 54 bytes long, the second starts at 74.
  let at = 4 + 8 * maps.length
  const rows = maps.map(([platform, encoding, map]) => {
    at += map.length
    return numbers('S S L', platform, encoding, at - map.length)
  })
  return { cmap: Buffer.concat([numbers('S S', 0, maps.length), ...rows, ...maps.map(([, , map]) => map)]) }
}
/**
 * With offset 0 the glyph is the character plus the shift: a is 97 - 90 = 7. Otherwise the offset
 * counts bytes from its own slot to the glyph list: in the second of four segments 6 bytes skip
 * its slot and the two after it, so d finds 7 and e finds 0. A 0 from the list stays 0; adding the
 * shift of 1 to it would make e look drawn.
 */
type Segment = [end: number, start: number, shift: number, offset: number]
/**
 * Lays the segments out by column, as format 4 wants it: all ends, a padding word, all starts, all
 * shifts, all offsets, then the glyphs. The length and search fields stay 0, so the reader cannot
 * lean on them.
 */
const segments = (list: Segment[], glyphs: number[] = []) => {
  const column = (index: number) => list.map(segment => numbers('S', segment[index]))
  return Buffer.concat([numbers('S S S S S S S', 4, 0, 0, list.length * 2, 0, 0, 0), ...column(0), numbers('S', 0), ...column(1), ...column(2), ...column(3), ...glyphs.map(glyph => numbers('S', glyph))])
}
const groups = (...list: [start: number, end: number, glyph: number][]) =>
  Buffer.concat([numbers('S S L L L', 12, 0, 0, 0, list.length), ...list.map(group => numbers('L L L', ...group))])

test('a character counts as drawn only where a map leads it to a glyph', () => {
  // a-c by shift, d-f by the list of glyphs, of which e has none; g leads to glyph 0.
  const basic = segments([[99, 97, -90, 0], [102, 100, 1, 6], [103, 103, -103, 0], [0xffff, 0xffff, 1, 0]], [7, 0, 9])
  const full = groups([97, 97, 0], [0x1f600, 0x1f602, 5])
  // Spreading the text splits it by code point, which keeps an emoji whole. The function has is
  // passed on bare, so it must work without its object and ignore the index that filter adds.
  const drawn = (tables: Tables, text: string) => [...text].filter(read(small(tables)).has).join('')
  assert.equal(drawn(cmap([3, 1, basic]), 'abcdefgh`😀'), 'abcdf')
  assert.equal(drawn(cmap([0, 4, full]), 'ab😀😂😃'), '😀😂')
  // Maps add up: the second leads a to glyph 0 and does not know b, yet both stay drawn through
  // the first.
  assert.equal(drawn(cmap([3, 1, basic], [3, 10, full]), 'abe😀'), 'ab😀')
  assert.equal(drawn(cmap([3, 0, basic], [1, 0, basic]), 'abc'), '', 'the codes of symbol and Macintosh maps are their own')
  // The cut at 30 bytes falls within the column of starts. Such a map draws nothing, but the font
  // is still read.
  assert.equal(drawn(cmap([3, 1, basic.subarray(0, 30)]), 'abc'), '')
  assert.equal(drawn({}, 'abc'), '')
})

test('a hostile file ends in an answer, and soon', async () => {
  // A few bytes that unpack to more than a font may hold.
  const much = brotliCompressSync(Buffer.alloc(65 * 1024 * 1024), { params: { [constants.BROTLI_PARAM_QUALITY]: 1 } })
  // The table claims 8 bytes while the stream unpacks to 65 MiB.
  assert.equal(codeOf(readFont(WOFF2, packed(tag('cmap'), [8], much))), 'broken')

  // No typeface becomes a thousandth by being packed, and hundreds that do would keep their reader for a minute.
  const swollen = woff2({ ...lato, zero: Buffer.alloc(60 * 2 ** 20) })
  await within(1000, () => { for (let count = 0; count < 100; count++) assert.equal(codeOf(readFont(WOFF2, swollen)), 'broken') })

  // Thousands of maps over one another, each of which is searched to its end.
  const row = numbers('S S S S', 4, 0, 0, 0x1f00)
  // Each row of 8 bytes is the head of a format 4 map with 0x1f00 / 2 = 3968 segments, and each
  // record points one row further, so the maps overlap. Searching all of them to the end would
  // take some 260 million steps for one character.
  const body = Buffer.concat(Array.from({ length: 66_000 }, () => row))
  const records = Buffer.concat(Array.from({ length: 65_535 }, (_, index) => numbers('S S L', 0, 3, 4 + 8 * 65_535 + 8 * index)))
  const many = small({ cmap: Buffer.concat([numbers('S S', 0, 65_535), records, body]) })
  await within(500, () => assert.equal([...'„“‚‘–—…'].some(read(many).has), false))

  // Any byte may lie.
  let seed = 7
  // The seed is fixed, so each run damages the same bytes and a failure can be repeated. The
  // product stays far below 2^53 and is therefore exact.
  const random = (below: number) => (seed = (seed * 48271) % 0x7fffffff) % below
  const tables = without(lato, 'glyf', 'GPOS')
  for (const [name, whole] of [[TTF, sfnt(tables)], [WOFF2, woff2(tables)]] as const) {
    for (let round = 0; round < 2000; round++) {
      const bytes = Buffer.from(whole)
      // Changes one to four bytes. About half of the hits fall within the first 300 bytes, where
      // header and directory lie, and about half of them write 0xff, which makes lengths and
      // offsets huge.
      for (let count = 1 + random(4); count; count--) bytes[random(random(2) ? 300 : bytes.length)] = random(2) ? 0xff : random(256)
      // About one file in five is also cut off at a random length, which may be 0.
      const reading = readFont(name, bytes.subarray(0, random(5) ? bytes.length : random(bytes.length)))
      // No particular answer is expected. The round fails only if readFont or has throws.
      if (!failed(reading)) for (const character of NEEDED) reading.has(character)
    }
  }
})

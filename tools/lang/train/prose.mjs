// Good English prose out of Debian packages, as paragraphs: a handbook of political thought, classic novels, what games tell
// and describe, and the examples of a dictionary.
import { inflateSync } from 'node:zlib'
import { debianFiles } from '../sources.mjs'

const plain = text => text.replace(/<[^>]+>/g, '').replaceAll('&quot;', '"').replaceAll('&lt;', '<').replaceAll('&gt;', '>').replaceAll('&nbsp;', ' ').replace(/&#(\d+);/g, (_, code) => String.fromCodePoint(code)).replaceAll('&amp;', '&')
const found = (text, form) => [...text.matchAll(form)].map(([, said]) => said)

/** The paragraphs of a page that holds no program text. */
export const page = bytes => found(bytes.toString('utf8'), /<p\b[^>]*>(.*?)(?=<p\b|<\/p>|<div|<ul|<ol|<blockquote)/gis).filter(text => !/<code|<tt/.test(text)).map(plain)

/** The paragraphs of books that lie line by line among packed data: each piece is its length, then a stream. */
function novels(bytes) {
  const paragraphs = []
  for (let at = 0; at < bytes.length;) {
    const { buffer, engine } = inflateSync(bytes.subarray(at + 4), { info: true })
    at += 4 + engine.bytesWritten
    const lines = []
    // A text is marked by a nine and its length.
    for (const { index } of buffer.toString('latin1').matchAll(/\0[\0-\x0F][^]\t\0\0\0[^]/g)) {
      const from = index + 8
      lines.push(buffer.toString('utf8', from, from + buffer[from - 1]))
    }
    if (lines.length > 5000) paragraphs.push(...lines.join('\n').split(/\n\s*\n/))
  }
  return paragraphs
}

const story = bytes => found(bytes.toString('utf8').replace(/"\s*\+\s*(?:#[^\n]*\n)?\s*_?\s*"/g, ''), /(?:message|story|description)\s*=\s*_\s*"((?:[^"]|"")*)"/g)
  .filter(text => !/[$|]/.test(text)).flatMap(text => plain(text.replaceAll('""', '"')).split('\n'))

/** Where a catalogue of translations says where its texts lie, as they were written and as they were translated. */
const [WRITTEN, TRANSLATED] = [12, 16]
/** What a program says, out of the catalogue of its translations: the texts themselves stand one behind another. */
const said = bytes => textsOf(bytes, WRITTEN)
export const translated = bytes => textsOf(bytes, TRANSLATED)
function textsOf(bytes, table) {
  const [count, from] = [bytes.readUInt32LE(8), bytes.readUInt32LE(table)]
  return Array.from({ length: count }, (_, no) => {
    const [length, at] = [bytes.readUInt32LE(from + 8 * no), bytes.readUInt32LE(from + 8 * no + 4)]
    // What tells two alike texts apart stands in front, the plural behind.
    return bytes.toString('utf8', at, at + length).replace(/^[^]*\x04/, '').replace(/\0[^]*$/, '')
  }).filter(text => !/[%<>{}|_]/.test(text)).flatMap(text => text.split('\n'))
}

/** The examples in a dictionary: "He was so tired that he fell asleep". */
const shown = bytes => found(bytes.toString('utf8'), /"([^"\n]+)"/g).filter(text => text.includes(' '))

/** Written by many hands in haste: it teaches, but what stands there proves nothing. */
const HASTY = [['anarchism', /\.html$/, page]]
const PACKAGES = [
  ['r-cran-janeaustenr', /data\/Rdata\.rdb$/, novels],
  ['cataclysm-dda-data', /ru\/LC_MESSAGES\/cataclysm-dda\.mo$/, said], ['wordnet-base', /\/data\.\w+$/, shown],
  ['dasher-data', /training_english_GB\.txt$/, bytes => bytes.toString('utf8').split('\n')],
  ...'did dm dw ei httt l low nr sof sota sotbe thot trow tsg utbs'.split(' ').map(name => [`wesnoth-1.16-${name}`, /\.cfg$/, story]),
]

/** What people say and do in a game about traders in space, and sayings: from these nothing is learnt, they only judge. */
const JUDGES = [
  ['endless-sky-data', /\.txt$/, bytes => found(bytes.toString('utf8'), /^\s*(?:choice\s+)?`([^`]+)`\s*$/gm).filter(text => !text.includes('<'))],
  ['fortunes', /\/fortunes\/[\w-]+$/, bytes => bytes.toString('utf8').replace(/\x08./g, '').split(/\n%\n/)],
]

export const paragraphsOf = packages => {
  const paragraphs = packages.flatMap(([name, path, read]) => debianFiles(name, path).flatMap(read))
  return [...new Set(paragraphs.map(text => text.replace(/\s+/g, ' ').trim()))].filter(text => text.length >= 25 && text.length < 1500)
}

/** Every paragraph once. */
export const hasty = () => paragraphsOf(HASTY)
export const prose = () => paragraphsOf(PACKAGES)
export const judges = () => paragraphsOf(JUDGES)

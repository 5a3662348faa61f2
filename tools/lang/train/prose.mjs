// Good English prose out of Debian packages, as paragraphs: a handbook of political thought, classic novels, and the stories
// that a game tells.
import { inflateSync } from 'node:zlib'
import { debianFiles } from '../sources.mjs'

const plain = text => text.replace(/<[^>]+>/g, '').replaceAll('&quot;', '"').replaceAll('&lt;', '<').replaceAll('&gt;', '>').replaceAll('&nbsp;', ' ').replace(/&#(\d+);/g, (_, code) => String.fromCodePoint(code)).replaceAll('&amp;', '&')
const found = (text, form) => [...text.matchAll(form)].map(([, said]) => said)

/** The paragraphs of a page that holds no program text. */
const page = bytes => found(bytes.toString('utf8'), /<p\b[^>]*>(.*?)(?=<p\b|<\/p>|<div|<ul|<ol|<blockquote)/gis).filter(text => !/<code|<tt/.test(text)).map(plain)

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

const PACKAGES = [
  ['anarchism', /\.html$/, page], ['r-cran-janeaustenr', /data\/Rdata\.rdb$/, novels],
  ...'did dm dw ei httt l low nr sof sota sotbe thot trow tsg utbs'.split(' ').map(name => [`wesnoth-1.16-${name}`, /\.cfg$/, story]),
]

/** Every paragraph once. */
export function prose() {
  const paragraphs = PACKAGES.flatMap(([name, path, read]) => debianFiles(name, path).flatMap(read))
  return [...new Set(paragraphs.map(text => text.replace(/\s+/g, ' ').trim()))].filter(text => text.length >= 25 && text.length < 1500)
}

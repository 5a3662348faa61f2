/*
 * Builds small documents in memory, runs them through the import readers and prints the result as
 * short lines, so that a test can compare a whole document with a few strings. The builders write
 * the fixed parts around a body and zip them with packed; taken picks the reader by the file's
 * name; lines prints the blocks and leaves their runs to told.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { ANCHOR, SOFT, type Doc, type Run } from '../../../src/common/editor'
import { failed } from '../../../src/common/records'
import { zip } from '../../../src/main/files'
import { readerOf } from '../../../src/main/import/reader'
import type { Imported } from '../../../src/main/import/result'
import { BUILD } from '../../../src/main/place'

/** A document that another program wrote. */
export const fixture = (name: string): string => join(BUILD.root, 'test/main/import/fixtures', name)

export const packed = (files: Record<string, string>): Uint8Array => zip(Object.entries(files).map(([name, data]) => ({ name, data })))

export const docx = (body: string, more: Record<string, string> = {}): Uint8Array =>
  packed({ 'word/document.xml': `<w:document><w:body>${body}</w:body></w:document>`, ...more })

export const odt = (text: string, styles = ''): Uint8Array =>
  packed({ 'content.xml': `<office:document-content><office:automatic-styles>${styles}</office:automatic-styles><office:body><office:text>${text}</office:text></office:body></office:document-content>` })

/** An e-book of these chapter files, with what else lies in it. */
export function epub(chapters: string[], { css = '', title = '', language = '', nav = '' } = {}): Uint8Array {
  const names = chapters.map((_, at) => `c${at}.xhtml`)
  // Chapters are c0.xhtml, c1.xhtml and so on, and the spine keeps the order of the array. Tests
  // link to these names and expect c0 as the title of a chapter without one, so the naming can't
  // change alone.
  return packed({
    'book.opf': `<package><metadata><dc:title>${title}</dc:title><dc:language>${language}</dc:language></metadata><manifest><item id="css" href="s.css" media-type="text/css"/><item id="nav" href="nav.xhtml" properties="nav"/>${
      names.map(name => `<item id="${name}" href="${name}"/>`).join('')}</manifest><spine>${names.map(name => `<itemref idref="${name}"/>`).join('')}</spine></package>`,
    's.css': css, 'nav.xhtml': `<nav>${nav}</nav>`, ...Object.fromEntries(names.map((name, at) => [name, `<html><body>${chapters[at]}</body></html>`])),
  })
}

/** What a file gives; it must read. */
export function taken(name: string, bytes: Uint8Array | string = readFileSync(fixture(name))): Imported {
  const found = readerOf(name)(Buffer.from(bytes))
  // A refusal throws with its code, so a test fails here and not at some later comparison.
  if (failed(found)) throw new Error(`refused: ${found.error.code}`)
  return found
}

/** A paragraph as one reads it: marks in braces, `¤` and the note's text for an anchor, `/` for a line break. */
export function told(runs: readonly Run[], doc: Doc): string {
  return runs.map(({ t, o, ...marks }) => {
    // The o of an anchor run is the id of its note. A note that isn't there throws.
    if (t === ANCHOR) return `¤(${told(doc.footnotes.find(({ id }) => id === o)!.runs!, doc)})`
    // Marks print in the order of the run's keys, and a true one by its name alone: b true with c
    // #C00000 gives b,c#C00000.
    const names = Object.entries(marks).map(([name, value]) => value === true ? name : `${name}${value}`).join()
    const text = t.replaceAll(SOFT, '/')
    return names ? `{${names} ${text}}` : text
  }).join('')
}

/** Every paragraph, its sort and whatever else it says in front. */
export const lines = ({ doc }: { doc: Doc }): string[] => doc.blocks.map(({ runs, ...fields }) => {
  const said = Object.values(fields).map(value => value === true ? '---' : value).join(' ')
  return said ? `[${said}]${told(runs, doc)}` : told(runs, doc)
})

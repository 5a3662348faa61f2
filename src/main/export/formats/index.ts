import { docx } from './docx'
import { epub } from './epub'
import { html } from './html'
import { markdown } from './markdown'
import { plain } from './plain'
import { rtf } from './rtf'
import type { Writing } from './shared'

const text = (write: (writing: Writing) => string) => (writing: Writing): Uint8Array => Buffer.from(write(writing))

/** The formats that need no layout, by the key the author's choice carries. Each answers the bytes of one whole file. */
export const BUILT: Readonly<Record<string, (writing: Writing) => Uint8Array>> = {
  docx,
  rtf: text(rtf),
  epub,
  html: text(html),
  md: text(markdown),
  txt: text(plain),
}

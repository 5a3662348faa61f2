import type { Failure } from '../../common/records'
import { readDocx } from './docx'
import { readEpub } from './epub'
import { readMarkdown } from './markdown'
import { readOdt } from './odt'
import { readPlain } from './plaintext'
import type { EXTENSIONS } from './questions'
import type { Imported } from './result'
import { readRtf } from './rtf'

/** A pure function from a file's bytes. */
export type Reader = (bytes: Uint8Array) => Imported | Failure

const READERS: Readonly<Record<typeof EXTENSIONS[number], Reader>> = {
  docx: readDocx, odt: readOdt, epub: readEpub, txt: readPlain, md: readMarkdown, markdown: readMarkdown, rtf: readRtf,
}

/** Chosen by the name alone. What nobody reads is tried as a Word document, whose refusal says what it is instead. */
export function readerOf(path: string): Reader {
  const ext = path.split('.').at(-1)!.toLowerCase()
  return Object.hasOwn(READERS, ext) ? READERS[ext as keyof typeof READERS] : readDocx
}

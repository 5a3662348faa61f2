import type { Failure } from '../../common/records'
import { readDocx } from './docx'
import { readMarkdown } from './markdown'
import { readPlain } from './plaintext'
import type { Imported } from './result'

/** A pure function from a file's bytes. */
export type Reader = (bytes: Uint8Array) => Imported | Failure

const READERS: Readonly<Record<string, Reader>> = { docx: readDocx, txt: readPlain, md: readMarkdown, markdown: readMarkdown }

export const readerOf = (path: string): Reader => READERS[path.split('.').at(-1)!.toLowerCase()] ?? readDocx

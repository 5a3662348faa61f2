import type { Failure } from '../../common/records'
import { readDocx } from './docx'
import { readEpub } from './epub'
import { readOdt } from './odt'
import { readMarkdown } from './markdown'
import { readPlain } from './plaintext'
import type { Imported } from './result'
import { readRtf } from './rtf'

/** A pure function from a file's bytes. */
export type Reader = (bytes: Uint8Array) => Imported | Failure

const READERS: Readonly<Record<string, Reader>> = { docx: readDocx, odt: readOdt, epub: readEpub, txt: readPlain, md: readMarkdown, markdown: readMarkdown, rtf: readRtf }

export const readerOf = (path: string): Reader => READERS[path.split('.').at(-1)!.toLowerCase()] ?? readDocx

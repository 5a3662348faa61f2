// A name becomes a folder and keeps the rules of file names on Windows; it is refused, never silently rewritten.
// A title stands only in a record, so it may hold a colon or a question mark.

/** Why a name is refused; `name.<code>` is the sentence that says so. */
export interface NameFault {
  code: 'empty' | 'char' | 'control' | 'reserved' | 'trailingDot' | 'trailingSpace' | 'long'
  /** The forbidden character, or the device name. */
  char?: string
  /** There is nothing that could be created. */
  blocking?: true
  /** Nothing is said about it. */
  quiet?: true
}

const FORBIDDEN = '<>:"/\\|?*'
/** Devices on Windows, whatever extension follows. */
const RESERVED = /^(CON|PRN|AUX|NUL|COM[1-9]|LPT[1-9])$/
/** In UTF-16 units, as are all lengths of names. */
export const MAX_NAME = 120
/** The longest author's name and subtitle, and the longest title of a chapter, which may be a few sentences. */
export const LINE_MOST = 200
export const TITLE_MOST = 2000
/** Parent folder, separator and name together. */
const MAX_PATH = 240

const EMPTY: NameFault = { code: 'empty', blocking: true, quiet: true }
const isControl = (char: string) => char < ' '

/** What is wrong with a name for a folder, or null. `parent` is the folder it is to stand in. */
export function checkName(raw: unknown, { parent }: { parent?: string | null } = {}): NameFault | null {
  const name = String(raw ?? '')
  if (!name.trim()) return EMPTY
  for (const char of name) {
    if (FORBIDDEN.includes(char)) return { code: 'char', char }
    if (isControl(char)) return { code: 'control' }
  }
  const stem = name.split('.')[0].toUpperCase()
  if (RESERVED.test(stem)) return { code: 'reserved', char: stem }
  if (name.endsWith('.')) return { code: 'trailingDot' }
  if (name !== name.trimEnd()) return { code: 'trailingSpace' }
  if (name.length > MAX_NAME || (parent && parent.length + 1 + name.length > MAX_PATH)) return { code: 'long' }
  return null
}

/** What is wrong with a title, or null. */
export function checkTitle(raw: unknown): NameFault | null {
  const title = String(raw ?? '')
  if (!title.trim()) return EMPTY
  if ([...title].some(isControl)) return { code: 'control' }
  return title.length > MAX_NAME ? { code: 'long' } : null
}

/** The last part of a path, whichever separator it is written with. */
export const basename = (path: string): string => path.replace(/[\\/]+$/, '').split(/[\\/]/).at(-1)!

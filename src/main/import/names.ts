import { basename, extname } from 'node:path'

/** What decides who reads a file: its extension, without the dot; '' for none. */
export const extOf = (path: string): string => extname(path).slice(1).toLowerCase()
/** A file's name without its extension: the title of a chapter that is a whole file. */
export const bare = (path: string): string => basename(path, extname(path))

import type { FaceEntry, FontCut } from './records'

/**
 * The book faces that ship with the program, by face id, each with the family list a page sets. A face ships only
 * in all four cuts: a missing one would be slanted or thickened by machine, and print that way. The build takes each out
 * of the package that is called like its family.
 */
export const BOOK_FACES: Readonly<Record<string, string>> = {
  courierprime: "'Courier Prime', monospace",
  ebgaramond: "'EB Garamond', serif",
  lato: "'Lato', sans-serif",
  literata: "'Literata', serif",
  lora: "'Lora', serif",
  merriweather: "'Merriweather', serif",
  opensans: "'Open Sans', sans-serif",
  sourceserif4: "'Source Serif 4', serif",
  tinos: "'Tinos', serif",
}

/** The same faces as entries of the register of faces, which they lead. */
export const shippedFaces = (): FaceEntry[] => Object.entries(BOOK_FACES).map(([id, face]) => ({ id, face }))

/** The places a family has for its files, in the order they are shown. */
export const FONT_CUTS: readonly FontCut[] = ['regular', 'bold', 'italic', 'bolditalic']

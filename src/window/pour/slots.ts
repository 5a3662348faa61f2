import type { Block, ElementEntry, Json } from '../../common/editor'
import { elementKindOf, elementPlain } from '../../common/elements'

/** What the window's element register says of a kind, as far as the drawing asks. */
export interface DrawnKind {
  stand: 'inline' | 'apart'
  /** Draws the kind into a box; may throw. */
  draw: ((box: HTMLElement, data: Json | undefined, entry: ElementEntry | null) => void) | null
}

/**
 * What the drawing asks of rooms above it. Each window fills what it has at its start; the export and dialog windows
 * leave the desk's apparatus empty, so none of it reaches paper.
 */
export interface Slots {
  /** The colour a note's tie is drawn in, null for none. */
  noteInk: ((note: string) => string | null) | null
  /** Hang the desk's handles on a drawn table or picture; called after every sheet and after every change of signs. */
  tableGrips: ((line: HTMLElement, block: Block) => void) | null
  imageGrips: ((line: HTMLElement, block: Block) => void) | null
  elementKindOf: (kind: string) => DrawnKind | null
  /** The words an element is called where it cannot be drawn. */
  elementPlain: (entry: ElementEntry | null) => string
  /** Where this window reads a picture of the volume, whatever its weight, and its size in pixels where that is known ahead. */
  pictureSource: ((name: string) => Promise<{ address: string; size: { width: number; height: number } | null } | null>) | null
  /** A picture whose size was not known when its sheet was measured has come: what stands below it may not fit any more. */
  pictureCame: ((line: HTMLElement) => void) | null
}

export const slots: Slots = {
  noteInk: null,
  tableGrips: null,
  imageGrips: null,
  elementKindOf,
  elementPlain,
  pictureSource: null,
  pictureCame: null,
}

export function fillSlots(filled: Partial<Slots>): void {
  Object.assign(slots, filled)
}

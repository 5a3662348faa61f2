import { kindDefault, kindOf, languageOf, pageMm, type VolumeFields } from '../volume'
import { TYPESET, TYPESET_KEYS, type TypesetValues } from './canon'
import { typesetFace, typesetNow } from './force'

/** A volume as far as it sets its text. Any field may be missing. */
export interface TypesetVolume extends VolumeFields { typeset?: unknown; paragraphs?: unknown; chapterHead?: unknown; countStyle?: unknown; pageNumbers?: unknown }

type OwnValues = Pick<TypesetValues, 'paragraphs' | 'chapterHead' | 'countStyle' | 'pageNumbers'>

/** The rows that a volume keeps in fields of its own, as they are in force. */
export const ownRows = (volume?: TypesetVolume | null): OwnValues => ({
  paragraphs: volume?.paragraphs || kindDefault(volume, 'paragraphs'),
  chapterHead: volume?.chapterHead || 'title',
  countStyle: volume?.countStyle || 'plain',
  pageNumbers: volume?.pageNumbers || kindDefault(volume, 'pageNumbers'),
}) as OwnValues

const POURING = TYPESET_KEYS.filter(key => TYPESET[key].pours)

/**
 * Names everything of a volume that moves a line of its text. Where two names differ, sheets are poured again, and counts
 * and ends of pages taken under the other one are stale. `program` is the face of volumes that name none.
 */
export function breakName(volume?: TypesetVolume | null, program?: unknown): string {
  const paper = pageMm(volume)
  const now = { ...typesetNow(volume?.typeset, kindOf(volume), paper[0]), ...ownRows(volume) }
  // Words are broken by the rules of the language.
  return JSON.stringify([paper, languageOf(volume), typesetFace(volume?.typeset, program), ...POURING.map(key => now[key] ?? null)])
}

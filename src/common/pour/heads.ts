import { roman } from '../editor'
import { roleAlone } from '../tree'

/** The lookup of an interface text by its key, with the values of its placeholders. */
export type Words = (key: string, values?: Record<string, string | number>) => string

export interface HeadLine { text: string; kind: 'count' | 'title' }

/** What the head of a chapter reads of its tree entry. */
export interface HeadChapter {
  title: string
  /** Its place among the chapters that count, from 1. */
  number?: number
  unnumbered?: boolean
  role?: unknown
  /** A binder's document that shows its title. */
  titled?: boolean
}
export interface HeadVolume { kind?: unknown; chapterHead?: unknown; countStyle?: unknown }

/** The lines over a chapter's first sheet, in reading order; none where the volume or the chapter shows no head. */
export function headLines(chapter: HeadChapter, volume: HeadVolume, t: Words): HeadLine[] {
  const title: HeadLine = { text: chapter.title, kind: 'title' }
  if (volume.kind === 'binder') return chapter.titled ? [title] : []
  const head = volume.chapterHead ?? 'title'
  if (head === 'none') return []
  if (chapter.role) {
    if (roleAlone(chapter.title, chapter.role)) return [title]
    const word: HeadLine = { text: t(`role.${chapter.role}`), kind: 'count' }
    return chapter.title ? [word, title] : [word]
  }
  if (chapter.unnumbered) return [title]
  const count: HeadLine = { text: counted(chapter.number ?? 0, volume.countStyle, t), kind: 'count' }
  return head === 'count' ? [count] : head === 'both' ? [count, title] : [title]
}

/** A chapter's number as the volume writes it. */
export function counted(number: number, style: unknown, t: Words): string {
  return style === 'roman' ? roman(number) : style === 'word' ? t('export.chapter', { count: number }) : String(number)
}

import type { BookAsked } from '../../../common/dialogs'
import type { Plain } from '../../../common/port'
import type { VolumeKind, VolumeRecord } from '../../../common/records'
import { typesetLaid, type Deviations } from '../../../common/typeset'
import {
  CHAPTER_HEADS, COUNT_STYLES, CUSTOM, kindDefault, languageFor, langsOf, ownSize, TEMPLATE_FIELDS, TYPING_KEYS, type Language, type Millimetres,
} from '../../../common/volume'

// Everything the author answers about a volume, out of what the dialog was opened with and into what is written.

type Answers = Record<string, Plain>

export interface Values {
  readonly kind: VolumeKind
  title: string
  subtitle: string
  pageFormat: string
  /** Kept while another format is picked, so that the own one finds its measure again. */
  pageSize: Millimetres | null
  paragraphs: string
  chapterHead: string
  countStyle: string
  pageNumbers: string
  languages: Language[]
  /** What deviates from the canon's defaults. */
  typeset: Deviations
  cover: string | null
  texture: string | null
  typing: Record<string, boolean>
  checks: Record<string, boolean>
  /** The values of add-ons' rows, by the add-on's id. */
  addons: Record<string, Answers>
  template: string
}

export const kindAsked = ({ book, make }: BookAsked): VolumeKind => (book?.kind ?? make) === 'binder' ? 'binder' : 'book'

/** What the dialog starts from. Stored settings that no longer fit are left out: one of them would refuse the whole write. */
export function valuesOf(question: BookAsked, spoken = ''): Values {
  const { book, last, categories, addonValues } = question
  const kind = kindAsked(question)
  const from: Partial<VolumeRecord> = book ?? last ?? {}
  const typing = Object.entries(book?.typing ?? {}).filter(([key, on]) => (TYPING_KEYS as readonly string[]).includes(key) && typeof on === 'boolean')
  const added = (categories ?? []).flatMap(({ owner, rows = [] }) =>
    owner ? [[owner, { ...Object.fromEntries(rows.map(row => [row.id, row.default])), ...addonValues?.[owner] }]] : [])
  return {
    kind,
    title: book?.title ?? '',
    subtitle: book?.subtitle ?? '',
    pageFormat: from.pageFormat || kindDefault({ kind }, 'pageFormat'),
    pageSize: ownSize(from.pageSize),
    paragraphs: from.paragraphs || kindDefault({ kind }, 'paragraphs'),
    chapterHead: from.chapterHead || CHAPTER_HEADS[0],
    countStyle: from.countStyle || COUNT_STYLES[0],
    pageNumbers: from.pageNumbers || kindDefault({ kind }, 'pageNumbers'),
    languages: from.languages ? langsOf(from) : [languageFor(spoken)],
    typeset: typesetLaid(from.typeset, kind, {}, ''),
    cover: book?.cover ?? null,
    texture: book?.texture ?? null,
    typing: Object.fromEntries(typing),
    checks: { ...book?.checks },
    addons: Object.fromEntries(added),
    template: 'standard',
  }
}

/** What a template replaces, as it stood before any was picked. */
export const inheritedOf = (values: Values) => ({
  typeset: { ...values.typeset },
  fields: Object.fromEntries(TEMPLATE_FIELDS.map(key => [key, values[key as 'pageFormat']])),
})

const orNone = <Held extends object>(held: Held): Held | null => Object.keys(held).length ? held : null

/** The fields to write. A binder refuses a book's own keys, even as null. */
export function fieldsOf(values: Values, title = values.title): Answers {
  const { kind, languages, pageFormat, paragraphs, pageNumbers, typeset, typing, checks, chapterHead, countStyle } = values
  const fields = {
    title: title.trim() || null, languages, pageFormat, paragraphs, pageNumbers,
    typeset: orNone(typeset), typing: orNone(typing), checks: orNone(checks),
  }
  if (kind === 'binder') return fields
  return {
    ...fields,
    subtitle: values.subtitle.trim() || null,
    pageSize: pageFormat === CUSTOM ? ownSize(values.pageSize) : null,
    chapterHead: chapterHead === CHAPTER_HEADS[0] ? null : chapterHead,
    countStyle: countStyle === COUNT_STYLES[0] ? null : countStyle,
  }
}

/** The rows of add-ons whose values are no longer what the dialog showed at first. */
export function tunedOf(now: Values['addons'], shown: Values['addons']): Values['addons'] {
  return Object.fromEntries(Object.entries(now).flatMap(([owner, rows]) => {
    const changed = Object.entries(rows).filter(([id, value]) => value !== shown[owner]?.[id])
    return changed.length ? [[owner, Object.fromEntries(changed)]] : []
  }))
}

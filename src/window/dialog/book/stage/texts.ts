import { citeFootnoted, citeText, sourceSane, type Source } from '../../../../common/cite'
import { t } from '../../../page'
import type { Reference } from '../paper'
import { of, values } from '../state'

// The words on the sample sheets. They are the catalogue's, told for a book or a binder, and never the author's.

const KEYS = ['sheetText', 'sheetChapter', 'sheetLone', 'sheetSorts', 'sheetNotes', 'sheetTable', 'sheetOutline', 'sheetSource', 'sheetSources'] as const
export type SampleKey = (typeof KEYS)[number]

export const sampleText = (key: SampleKey): string => t(`dialog.book.${key}`, null, of)
export const sampleLines = (key: SampleKey): string[] => sampleText(key).split('\n')

function sourceFrom([author, year, title, publisher, place]: string[], id: string): Source {
  return sourceSane({ id, kind: 'book', authors: [author], year, title, publisher, place })!
}

export const sampleSource = (): Source => sourceFrom(sampleLines('sheetSource'), 'sample')
export const sampleSources = (): Source[] => sampleLines('sheetSources').map((line, at) => sourceFrom(line.split('|'), `sample${at}`))

/** The sample source at page 42, as the volume's style cites it first. */
export function sampleReference(): Reference {
  const { citeStyle } = values.typeset
  return { text: citeText(sampleSource(), citeStyle, '42'), foot: citeFootnoted(citeStyle) }
}

/** Everything a sample may set, for the typefaces to be read by. */
export const everySample = (): string => [values.title, ...KEYS.map(sampleText)].join('\n')

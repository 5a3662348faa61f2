import type { Drops, FilePreview } from '../../../common/importing'
import type { Deviations } from '../../../common/typeset'
import { fontLabel, number, t } from '../../page'
import type { Offer } from './plan'

// What the dialog says of the documents in whole sentences.

/** Every value the volume would take over, those whose words hold commas last. */
export function offerSaid({ title, language, paragraphs, lineHeight, chapterHead, count, head }: Offer, binder: boolean): string[] {
  return [
    title && t('import.settings.title', { name: title }),
    language && t('import.settings.language', { name: t(`set.language.${language}`) }),
    paragraphs && t('import.settings.paragraphs', { name: t(`set.paragraphs.${paragraphs}`) }),
    lineHeight && t('import.settings.leading', { value: number(lineHeight, { minimumFractionDigits: 1 }) }),
    chapterHead && t('import.settings.chapterHead', { name: t('set.chapterHead.both') }),
    count && t('import.settings.countLook', { parts: rowsSaid(count, 'count') }),
    head && t(binder ? 'import.settings.titleLook' : 'import.settings.headLook', { parts: rowsSaid(head, 'head') }),
  ].filter(said => said !== undefined && said !== '' && said !== 0) as string[]
}

function rowsSaid(rows: Deviations, part: 'head' | 'count'): string {
  const { [`${part}Size`]: size, [`${part}Font`]: font, [`${part}Weight`]: weight, [`${part}Underline`]: underline } = rows as Record<string, unknown>
  return [
    size !== undefined && t('import.settings.size', { size: number(size as number) }),
    font && fontLabel(font as string),
    weight !== 'regular' && t(`import.settings.${weight}`),
    underline && t('import.settings.underline'),
  ].filter(Boolean).join(', ')
}

const DROPS: readonly [key: keyof Drops, word: string][] = [['images', 'image'], ['tables', 'table'], ['notes', 'footnote'], ['comments', 'comment']]

/** What does not come along, counted, and that it does not; null where all does. */
export function dropsSaid(files: readonly FilePreview[]): [what: string, stays: string] | null {
  const counts = [...DROPS, ['lists', 'list'] as const].flatMap(([key, word]) => {
    const count = files.reduce((sum, { drops, lists = 0 }) => sum + (key === 'lists' ? lists : drops[key]), 0)
    return count ? [{ word, count }] : []
  })
  if (!counts.length) return null
  // Of a list its bullets and numbers fall away, which are many.
  const one = counts.length === 1 && counts[0].count === 1 && counts[0].word !== 'list'
  return [counts.map(({ word, count }) => t(`import.drop.${word}${count === 1 ? '' : 's'}`, { count: number(count) })).join(', '), t(`import.drops.${one ? 'one' : 'many'}`)]
}

/** Only these formats say what is a list; elsewhere its points come in as paragraphs. */
const LISTED = /\.(?:epub|md|markdown)$/i
export const dropsTail = (files: readonly FilePreview[]): string => t(files.every(({ name }) => LISTED.test(name)) ? 'import.dropsTail' : 'import.dropsTail.noLists')

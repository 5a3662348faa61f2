import { isRow } from './row'

/** The text a reader of this language gets, out of one text or several by language: else the English one, else the first there is. */
export function pick(value: unknown, lang = 'en'): string {
  const text = isRow(value) ? value[lang] ?? value.en ?? Object.values(value)[0] : value
  return typeof text === 'string' ? text : ''
}

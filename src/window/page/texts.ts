import { commandTexts } from '../../common/keys'
import type { VolumeKind } from '../../common/records'
import { pick } from '../../common/words'

// Every word of the interface. A missing text shows as its key, so that the gap is seen.

type Texts = Readonly<Record<string, string>>
export type Values = Readonly<Record<string, string | number>>

/** The interface language now loaded; read it at the moment of use. */
export let lang = 'de'
/** Whether a catalogue was loaded at all; before that every lookup misses. */
export let textsReady = false
let texts: Texts = {}
let waiting: (() => void)[] = []

/** Does something that speaks to the author: at once, or as soon as there are words for it. */
export const withTexts = <Args extends unknown[]>(speak: (...args: Args) => void) => (...args: Args): void => {
  if (textsReady) speak(...args)
  else waiting.push(() => speak(...args))
}

/**
 * The text of a key with its `{name}` places filled. A volume's kind may word it differently. Where a text is
 * optional, `soft` asks for it without a complaint and gets null for none.
 */
export function t(key: string, values?: Values | null, kind?: VolumeKind | null, soft?: false): string
export function t(key: string, values: Values | null | undefined, kind: VolumeKind | null | undefined, soft: true): string | null
export function t(key: string, values?: Values | null, kind?: VolumeKind | null, soft = false): string | null {
  const text = (kind === 'binder' ? texts[`${key}.binder`] : undefined) ?? texts[key]
  if (text === undefined) {
    if (soft) return null
    console.error(`No text for "${key}"`)
    return key
  }
  return Object.entries(values ?? {}).reduce((filled, [name, value]) => filled.replaceAll(`{${name}}`, () => String(value)), text)
}

/** Takes a catalogue as the page's texts. */
export function setTexts(loaded: Texts, code: string): void {
  texts = commandTexts(loaded)
  lang = code
  textsReady = true
  for (const speak of waiting.splice(0)) speak()
}

/** What comes behind a page's own script: the program's language, and its catalogue as it lies on the disk. */
const page = globalThis as { texts?: [code: string, json: string]; document?: Document }

/** The catalogue that came with the page, where it is in this language. It is read once and makes room. */
async function brought(code: string): Promise<Texts | null> {
  if (page.document?.readyState === 'loading') await new Promise(done => document.addEventListener('DOMContentLoaded', done))
  const [lang, json] = page.texts ?? []
  delete page.texts
  return lang === code ? JSON.parse(json!) : null
}

let loading = Promise.resolve()

/** Loads the texts of a language; the page then paints with them. Of two languages asked for at once the later one holds. */
export function loadTexts(code: string, fetch: (code: string) => Promise<Texts | null>): Promise<void> {
  const mine: Promise<void> = brought(code).then(texts => texts ?? fetch(code)).then(loaded => {
    if (loading !== mine) return loading
    if (!loaded) console.error(`No texts for "${code}"`)
    setTexts(loaded ?? {}, code)
  })
  return loading = mine
}

/** What markup asks of the catalogue beside `data-t`, an element's whole text. No element carries a `title`. */
const ATTRIBUTES = { label: 'aria-label', title: 'data-tip', placeholder: 'placeholder' } as const

/** Fills every element below `root` that names a text. */
export function applyTexts(root: ParentNode = document): void {
  for (const element of root.querySelectorAll<HTMLElement>('[data-t]')) element.textContent = t(element.dataset.t!)
  for (const [suffix, attribute] of Object.entries(ATTRIBUTES)) {
    for (const element of root.querySelectorAll(`[data-t-${suffix}]`)) element.setAttribute(attribute, t(element.getAttribute(`data-t-${suffix}`)!))
  }
  // Also the same language, written once more, has the whole page styled anew.
  if (document.documentElement.lang !== t('meta.lang')) document.documentElement.lang = t('meta.lang')
}

const UNITS: readonly [Intl.RelativeTimeFormatUnit, number][] = [
  ['year', 31536000], ['month', 2592000], ['week', 604800], ['day', 86400], ['hour', 3600], ['minute', 60],
]

/** A time against now, in words: "yesterday", "2 hours ago". */
export function relativeTime(date: number, now = Date.now()): string {
  const distance = (date - now) / 1000
  const [unit, size] = UNITS.find(([, seconds]) => seconds <= Math.abs(distance)) ?? ['minute', Infinity]
  return new Intl.RelativeTimeFormat(lang, { numeric: 'auto' }).format(Math.round(distance / size) || 0, unit)
}

/** An add-on's words in the interface language: one text, or one for each language it speaks. */
export const contextSaid = (label: unknown): string => pick(label, lang)

/** A text cut to so many characters, never inside one. */
export const capped = (text: string, most: number): string => [...text].slice(0, most).join('')

// Building a formatter is the costly part, and the chapter tree writes a number in every row.
const formatters = new Map<string, Intl.NumberFormat>()

/** A number as the interface language writes it. */
export function number(value: number, how?: Intl.NumberFormatOptions): string {
  const shape = how ? `${lang} ${JSON.stringify(how)}` : lang
  let formatter = formatters.get(shape)
  if (!formatter) formatters.set(shape, formatter = new Intl.NumberFormat(lang, how))
  return formatter.format(value)
}

/** A size in bytes as whole millions, in the interface language. */
export const megabytes = (bytes: number): string => number(Math.round(bytes / 1e6))

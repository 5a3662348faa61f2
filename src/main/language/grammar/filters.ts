import type { Finding } from '../../../common/records'
import type { Hits, Laid, PackageRule, Reading } from '../types'
import { upper } from './saying'

// A package rule can name a piece of logic that judges its finished match and may rewrite its offers. The rule source
// has these as code, so only those written here are answered, by the last part of their name.

export interface FilterContext {
  all: Laid
  hits: Hits
  /** The language's two letters. */
  lang: string
  /** Whether the language's dictionary knows a word. */
  sayable(word: string): boolean
  readings(word: string, opens: boolean): Reading[]
}
type Args = Map<string, string>
/** Answers whether the finding stands. */
type Filter = (args: Args, found: Finding, context: FilterContext) => boolean

const WEEK: Record<string, string[]> = {
  de: ['so', 'mo', 'di', 'mi', 'do', 'fr', 'sa'],
  en: ['su', 'mo', 'tu', 'we', 'th', 'fr', 'sa'],
  fr: ['dim', 'lun', 'mar', 'mer', 'jeu', 'ven', 'sam'],
}
const MONTH: Record<string, string[]> = {
  de: ['jan', 'feb', 'mär', 'apr', 'mai', 'jun', 'jul', 'aug', 'sep', 'okt', 'nov', 'dez'],
  en: ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec'],
  fr: ['jan', 'fév', 'mar', 'avr', 'mai', 'juin', 'juil', 'aoû', 'sep', 'oct', 'nov', 'déc'],
}

/** Items parted by whitespace, each a name, a colon and a value. */
function argsOf({ java }: PackageRule): Args {
  return new Map((java?.args ?? '').split(/\s+/).filter(Boolean).map(item => {
    const colon = item.indexOf(':')
    return colon < 0 ? [item, ''] : [item.slice(0, colon), item.slice(colon + 1)]
  }))
}

/** The first word of the element an argument names by its number. */
function wordOf(args: Args, name: string, { all, hits }: FilterContext): string | undefined {
  const no = /^\\?(\d+)$/.exec(args.get(name) ?? '')?.[1]
  return no === undefined ? undefined : all[hits[Number(no) - 1]?.[0]]?.text
}

const bare = (word: string): string => word.replace(/^[^\p{L}\p{N}]+|[^\p{L}\p{N}]+$/gu, '').toLowerCase()
const headedBy = (word: string, heads: string[]): number => heads.findIndex(head => word.startsWith(head)) + 1

/** The day of the week a word names, Sunday 1 and none 0. */
function weekday(lang: string, word: string): number {
  const name = bare(word)
  return lang === 'de' && name.startsWith('sonnabend') ? 7 : headedBy(name, WEEK[lang] ?? WEEK.en)
}

export function month(lang: string, word: string): number {
  if (/^\d+$/.test(word)) return Number(word)
  const name = bare(word)
  return lang === 'de' && name.startsWith('jän') ? 1 : headedBy(name, MONTH[lang] ?? MONTH.en)
}

/** Drops a date whose weekday is right. One that is no date at all stands. */
const dateCheck: Filter = (args, _found, context) => {
  const word = (name: string) => wordOf(args, name, context)
  const year = word('year')
  const [y, m, d] = args.has('date') ? (word('date') ?? '').split('-').map(Number) : [
    year === undefined ? new Date().getFullYear() : Number(year),
    month(context.lang, word('month') ?? ''),
    Number(/^\d+/.exec(word('day') ?? '')?.[0] ?? 0),
  ]
  if (!(d >= 1 && m >= 1 && m <= 12 && y > 0)) return true
  const date = new Date(Date.UTC(y, m - 1, d))
  if (date.getUTCMonth() !== m - 1 || date.getUTCDate() !== d) return true
  return date.getUTCDay() + 1 !== weekday(context.lang, word('weekDay') ?? '')
}

const tagForm = (args: Args): RegExp | null => args.has('SuppressPostag') ? new RegExp(`^(?:${args.get('SuppressPostag')})$`) : null

const suppressMisspelled: Filter = (args, found, { sayable, readings }) => {
  const form = tagForm(args)
  const kept = found.replacements.filter(offer => form ? readings(offer, false).some(({ tag }) => tag !== null && form.test(tag)) : sayable(offer))
  if (!kept.length && args.get('suppressMatch')?.toLowerCase() !== 'false') return false
  found.replacements = kept
  return true
}

/** Two words belong together only where they make a word. */
const knownCompounds: Filter = (args, _found, context) => {
  const first = wordOf(args, 'part1', context)
  const second = wordOf(args, 'part2', context)
  return !first || !second || context.sayable(first + second.toLowerCase())
}

const capitalised = (word: string): string => upper(word.toLowerCase())
const oneCase = (word: string): boolean => word === word.toLowerCase() || word === capitalised(word)

/** Offers what there is of two words as one and with a hyphen. */
const potentialCompound: Filter = (args, found, context) => {
  const first = wordOf(args, 'part1', context)
  const second = wordOf(args, 'part2', context)
  if (!first || !second) return false
  const head = oneCase(first) && !shouted(first) ? capitalised(first) : first
  const tail = oneCase(second) && !shouted(second) ? second.toLowerCase() : second
  return offered(found, [head + tail, `${head}-${tail}`], context)
}
const shouted = (word: string): boolean => word === word.toUpperCase() && word !== word.toLowerCase()

function offered(found: Finding, offers: string[], { sayable }: FilterContext): boolean {
  const known = offers.filter(sayable)
  if (known.length) found.replacements = known
  return known.length > 0
}

const validWord: Filter = (args, _found, context) => {
  const first = wordOf(args, 'word1', context) ?? ''
  const second = wordOf(args, 'word2', context) ?? ''
  return !context.sayable(first + second) && !context.sayable(first + second.toLowerCase())
}

const numberInWord: Filter = (args, found, context) => {
  const word = wordOf(args, 'word', context) ?? ''
  return offered(found, [word.replaceAll('0', 'o'), word.replace(/\d/g, '')].filter(offer => offer && offer !== word), context)
}

/** Null for a filter that never rejects a match. */
const FILTERS = new Map<string, Filter | null>([
  ['OrdinalSuffixFilter', null],
  ['UnderlineSpacesFilter', null],
  ['EnglishSuppressMisspelledSuggestionsFilter', suppressMisspelled],
  ['FrenchSuppressMisspelledSuggestionsFilter', suppressMisspelled],
  ['DateCheckFilter', dateCheck],
  ['RemoveUnknownCompoundsFilter', knownCompounds],
  ['PotentialCompoundFilter', potentialCompound],
  ['ValidWordFilter', validWord],
  ['GermanNumberInWordFilter', numberInWord],
  ['EnglishNumberInWordFilter', numberInWord],
  ['FrenchNumberInWordFilter', numberInWord],
])
const nameOf = ({ java }: PackageRule): string => (java?.class ?? '').split('.').at(-1)!

/** Whether a rule's filter can be answered. Without its brake the rule would speak where it must not. */
export function known(rule: PackageRule): boolean {
  if (!rule.filter) return true
  const args = argsOf(rule)
  // A date without a year would be judged by the calendar on the wall.
  if (nameOf(rule) === 'DateCheckFilter' && !args.has('year') && !args.has('date')) return false
  return FILTERS.has(nameOf(rule))
}

/** Throws where an expression among the filter's arguments is none. */
export function compileFilter(rule: PackageRule): void {
  if (rule.filter) tagForm(argsOf(rule))
}

/** Whether a finding stands under its rule's filter, which may have rewritten its offers. */
export function passes(rule: PackageRule, found: Finding, context: FilterContext): boolean {
  const filter = rule.filter ? FILTERS.get(nameOf(rule)) : null
  return !filter || filter(argsOf(rule), found, context)
}

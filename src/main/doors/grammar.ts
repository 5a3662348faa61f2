import type { Doors } from '../../common/bridge'
import type { LanguageSpan } from '../../common/records'
import { LANGUAGE, LANGUAGES } from '../../common/volume'
import { isTag } from '../language'
import type { Page } from '../shell/contract'
import { dropPack, fetchGrammar, fetching, firstLangs, packs, weightOf } from '../wayin'
import { behind } from './behind'
import { told } from './told'

/** The most of a paragraph that is checked, in UTF-16 units. Past that it is no paragraph but a paste. */
const GRAMMAR_MAX = 100_000

/** The stretches in other languages. One that does not hold up is dropped: a wrong place is worse than no mark. */
function spansIn(spans: unknown): LanguageSpan[] | undefined {
  if (!Array.isArray(spans)) return undefined
  return spans
    .filter(span => Array.isArray(span) && Number.isInteger(span[0]) && Number.isInteger(span[1]) && span[0] >= 0 && span[1] > span[0] && isTag(span[2]))
    .map(([from, to, tag]) => [from, to, tag])
}

export const grammarDoors: Doors<Page>['grammar'] = {
  check: (_from, lang: unknown, text: unknown, langs: unknown, dir: unknown, spans: unknown, dialect: unknown) => behind.grammar.check(
    isTag(lang) ? lang : LANGUAGE,
    typeof text === 'string' ? text.slice(0, GRAMMAR_MAX) : '',
    Array.isArray(langs) ? langs.filter(isTag) : undefined,
    typeof dir === 'string' ? dir : null,
    spansIn(spans),
    dialect === 'said' || dialect === 'told' || dialect === 'german' || dialect === 'learner' ? dialect : null,
  ),
  wave: (_from, dir, rule, text, message) => told(behind.grammar.wave(dir, rule, text, message), 'grammar.onChanged'),
  take: (_from, dir, rule) => behind.grammar.take(dir, rule),
  unwave: (_from, dir, rule, text) => told(behind.grammar.unwave(dir, rule, text), 'grammar.onChanged'),
  waved: (_from, dir) => behind.grammar.waved(dir),

  state: () => ({ has: LANGUAGES.some(tag => behind.packages.where(tag) !== null), busy: fetching(), weight: weightOf(...firstLangs()) }),
  fetch: (_from, tags: unknown) => fetchGrammar(Array.isArray(tags) && tags.length ? tags : undefined, true),
  packs,
  drop: (_from, tag) => dropPack(tag),
}

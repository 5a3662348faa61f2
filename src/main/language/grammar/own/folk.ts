import type { Dialect } from '../../../../common/dialect'
import { germanDialect, quoted } from '../../../../common/germandialect'
import type { Finding } from '../../../../common/records'
import { OLD } from './sentence'

/** Grammar, which a dialect of German has of its own; all else is a slip in any of them. */
const GRAMMAR = /^(?:DE_AGREEMENT|PERSON_VERB|CALVENOR_(?:ENDUNG|FALL|HILFSVERB|KOMMA|MEHRERE|MEHRZAHL|RELATIV|VERBLETZT|VERWECHSELT))$/

/** What was written small or apart before 1996: "im allgemeinen", "etwas ähnliches", "irgend etwas". */
const REFORMED = /^(?:IM_ALLGEMEINEN|ETWAS_NEUES|IRGEND)$/

/**
 * Whether a finding stands in German text as a mistake: not where a dialect is spoken, nor its grammar in a speech where the
 * chapter's people speak one.
 */
export function meant(text: string, dialect: Dialect | null): (finding: Finding) => boolean {
  const spoken = germanDialect(text)
  const said = quoted(text)
  const before = OLD.test(text)
  return ({ rule, at }) => !spoken(at) && !(before && REFORMED.test(rule)) && !(dialect === 'german' && GRAMMAR.test(rule) && said(at))
}

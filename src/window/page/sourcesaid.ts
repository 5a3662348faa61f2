import { t } from './texts'

/** What a field of a source is called: some kinds have a name of their own for it. `part` is '.hint' for the sentence that explains it. */
export const sourceSaid = (name: string, kind: string, part: '' | '.hint' = ''): string =>
  t(`set.sources.field.${name}.${kind}${part}`, null, null, true) ?? t(`set.sources.field.${name}${part}`)

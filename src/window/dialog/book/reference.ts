import type { TypesetValues } from '../../../common/typeset'
import { t } from '../../page'
import type { Reference } from './paper'

/** The reference a paper's sample sheet carries: the sample book at page 42, as the volume's style cites it first. */
export function sampleReference(style: TypesetValues['citeStyle'] = 'german'): Reference {
  const [author, year, title, publisher, place] = t('dialog.book.sheetSource', null, 'binder').split('\n')
  const [surname, given] = author.split(', ')
  // The words of a citation belong to its style and are German in either language of the interface.
  if (style === 'german') return { text: `${given} ${surname}: ${title}, ${place}: ${publisher} ${year}, S. 42.`, foot: true }
  return { text: `(${surname}${style === 'apa' ? ',' : ''} ${year}, S. 42)`, foot: false }
}

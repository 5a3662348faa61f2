import type { FontPlan } from '../../common/records'
import { api } from './api'
import { askDialog } from './ask'
import { showStrip } from './strip'
import { t } from './texts'
import { userFonts } from './userfaces'

const SAID = ['compressed', 'uncompressed', 'collection', 'kind']

/** Looks at what typeface files hold and lets the author choose; says why where none of them can be read. */
export async function chooseFonts(paths: string[]): Promise<{ family: string; plan: FontPlan }[]> {
  const { families, refused } = await api.fonts.look(paths)
  if (!families.length) {
    const [first] = refused
    if (first) showStrip(`font.no.${SAID.includes(first.code) ? first.code : 'broken'}`, { name: first.name })
    else showStrip('font.nothing')
    return []
  }
  const known = userFonts.map(({ family }) => family)
  const chosen = await askDialog('font', { families, refused, known })
  return chosen ?? []
}

/** Why a family was not stored, in words: what the disk said, or what its name has that no folder's may. */
export const fontFault = ({ code, char = '', message }: { code: string; char?: string; message?: string }): string =>
  message ?? t(`name.${code}`, { char }, null, true) ?? ''

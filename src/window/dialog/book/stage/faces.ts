import type { Doc } from '../../../../common/editor'
import { typesetFace } from '../../../../common/typeset'
import { el, faceOf } from '../../../page'
import { loadFaces } from '../../../pour'
import { dialog } from '../../frame'
import { values } from '../state'
import { everySample } from './texts'

const CHOSEN = ['headFont', 'countFont', 'dropFont', 'folioFont'] as const

/**
 * Waits until these faces can set every sample, and until words are broken. One that cannot be read holds nothing up:
 * another stands in for it.
 */
export async function facesReady(ids: readonly unknown[]): Promise<void> {
  const doc: Doc = { blocks: [{ runs: [{ t: everySample() }] }], notes: [], textures: [], footnotes: [] }
  const body = document.body.appendChild(el('div', 'hyphenprobe'))
  const faces = [...new Set(ids)].filter(faceOf).map(id => loadFaces([doc], body, '', String(id)))
  await Promise.allSettled(faces)
  body.remove()
}

/** The faces the volume is set in. */
export const volumeFaces = (): unknown[] =>
  [typesetFace(values.typeset, dialog.settings.bookFont), dialog.settings.bookFont, ...CHOSEN.map(key => values.typeset[key])]

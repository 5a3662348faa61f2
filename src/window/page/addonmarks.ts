import { el, iconSpan } from './elements'
import { capped, t } from './texts'

// What an add-on gets, said in the same words on its card and before it is installed: first its places, then what it
// does with the text, then the internet. A panel is no permission, but it stands among them.

const MARKS = ['workspace', 'panel', 'writing:read', 'writing:suggest', 'writing:write', 'net'] as const
/** The longest reason of an add-on that is shown, in characters. */
const MOST_WHY = 200

export interface AddonMark { mark: (typeof MARKS)[number] | 'none'; why: string; tip: string }

const wordKey = (mark: string) => `addon.needs.${mark.replace(/^writing:/, '')}`

/** The marks of an add-on out of its manifest's needs; 'none' where it touches nothing. */
export function addonMarks(needs: unknown, panel: boolean): AddonMark[] {
  const list = (Array.isArray(needs) ? needs : []) as { need?: unknown; why?: unknown }[]
  const drawn: { mark: AddonMark['mark']; why: string }[] = []
  for (const mark of MARKS) {
    const entry = list.find(({ need }) => need === mark)
    if (mark === 'panel' ? panel : entry) drawn.push({ mark, why: typeof entry?.why === 'string' ? capped(entry.why, MOST_WHY) : '' })
  }
  if (drawn.every(({ mark }) => mark === 'panel')) drawn.push({ mark: 'none', why: '' })
  // Beside one that writes, "changes nothing" would be untrue.
  const writes = drawn.some(({ mark }) => mark === 'writing:write')
  return drawn.map(row => ({ ...row, tip: t(row.mark === 'writing:read' && writes ? 'addon.needs.read.writes.tip' : `${wordKey(row.mark)}.tip`) }))
}

/** One mark as a tag; its sentence, with the add-on's reason, is its tooltip. */
export function markTag(mark: string, tip: string, why = ''): HTMLElement {
  const tag = el('span', 'atag', t(wordKey(mark)))
  const says = why ? t('addon.needs.why', { what: tip, why }) : tip
  if (says) {
    tag.dataset.tip = says
    tag.setAttribute('aria-description', says)
  }
  return tag
}

/** Stands before the name of an author who was verified. */
export function verifiedSign(): HTMLElement {
  const sign = el('span', 'averified')
  sign.setAttribute('role', 'img')
  sign.dataset.tip = t('addon.verified')
  sign.setAttribute('aria-label', sign.dataset.tip)
  sign.append(iconSpan('verified'))
  return sign
}

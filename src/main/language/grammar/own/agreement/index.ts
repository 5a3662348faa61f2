/*
 * Turns each determiner phrase whose words clash into a finding with offers. The contracted words
 * are first opened into their articles, so "ins" is judged as "das". A phrase from disagreeing
 * must then outlast the names, excuses and callings before suggest builds its replacements,
 * ordered by the case meantCase reads from the neighbours.
 */
import type { Finding } from '../../../../../common/records'
import type { Laid, Speaker } from '../../../types'
import { braked } from '../braked'
import { called, named } from '../callings'
import { suggest } from '../corrections'
import { shipped } from '../shipped'
import { DISAGREES } from '../texts'
import { excused } from './excuses'
import { meantCase } from './meant'
import { disagreeing, inner } from './reading'

/** "ein großer Haus": a determiner, its adjectives and its noun that share no case, number and gender. */
export function agreement(laid: Laid, text: string, speaker: Speaker): Finding[] {
  const tokens = laid.map(inner)
  const stopped = braked(laid, shipped().agreement)
  const found: Finding[] = []
  for (let at = 1; at < tokens.length; at++) {
    const seen = disagreeing(tokens, laid, at, stopped, speaker)
    if (!seen || stopped(at)) continue
    const { det, adjs, noun, first, end } = seen
    if (named(det, adjs, noun, speaker) || excused(seen) || called(text, det, adjs, noun, speaker.dict)) continue
    // "die Lehrer:innen"
    const behind = laid[end + 1]
    if (behind && !behind.space && /^[:*/_-]$/.test(behind.text)) continue
    // In "ein sehr großer Haus" first is at + 2, so this holds "sehr", cut from the text with its
    // own spacing.
    const skipped = first > at + 1 ? text.slice(laid[at + 1].at, laid[first - 1].at + laid[first - 1].text.length) : undefined
    const { contraction } = tokens[at]
    if (contraction && skipped && adjs.length === 1) continue
    // "was für ein Haus": there "für" governs nothing.
    const before = tokens[at - 2]?.text.toLowerCase() === 'was' ? undefined : tokens[at - 1].text
    const replacements = suggest(speaker.synth, { det, adjs, noun }, { contraction, before, skipped, meant: meantCase(tokens, at) })
    // Without an offer the clash stays unreported.
    if (!replacements.length) continue
    // The span runs from determiner to noun: "ein großer Haus" at 0 gives 11 + 4 - 0 = 15.
    found.push({ at: laid[at].at, length: laid[end].at + laid[end].text.length - laid[at].at, message: DISAGREES, replacements, rule: 'DE_AGREEMENT' })
  }
  return found
}

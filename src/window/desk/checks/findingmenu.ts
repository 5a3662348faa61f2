import { blockText, quoteMate, waveable } from '../../../common/editor'
import type { Finding } from '../../../common/records'
import { api, run, t } from '../../page'
import type { FloatingItem } from '../../page/floating'
import { desk } from '../state'
import { aidsAt, domPlace, type Position } from '../writing'
import { grammarOn, projectNow } from './switches'
import { correct } from './correcting'
import { grammar } from './grammar'
import { lined } from './menu'
import { waveAway, wordingOf } from './waved'

/** The most replacements offered. */
const OFFERED = 6

/** The menu of the finding at a position of the drawn text, or null. It says first what is the matter. */
export function findingMenu(position: Position | null): FloatingItem[] | null {
  const place = position && grammarOn() && domPlace(...position)
  const finding = place && grammar.of(place[0]).find(({ at, length }) => at <= place[1] && place[1] <= at + length)
  if (!finding) return null
  const [index] = place
  const text = blockText(desk.view.openDoc!.blocks[index])
  const wording = wordingOf(text, finding)
  return lined([
    [{ note: finding.message }],
    finding.replacements.filter(word => word.trim()).slice(0, OFFERED).map(label => ({ id: label, label, act: () => replace(index, text, finding, label) })),
    [
      ...waveable(finding.rule, wording) ? [{ id: ':wave', icon: 'remove', label: t('menu.waveFinding'), act: () => waveAway(finding, wording) }] : [],
      ...waveable(finding.rule, null) ? [{ id: ':waverule', icon: 'remove', label: t('menu.waveRule'), act: () => waveAway(finding, null) }] : [],
    ],
  ])
}

/** Writes a replacement, and with a quotation mark the other end of its quotation where that is found fault with, too. */
function replace(index: number, text: string, { at, length, rule }: Finding, now: string): void {
  const block = desk.view.openDoc?.blocks[index]
  // What was found was found in this very text.
  if (!block || blockText(block) !== text) return
  const mate = quoteMate(text, at, length, now, grammar.of(index), aidsAt([index, at + length]).lang)
  const own = { at, was: text.slice(at, at + length), now }
  // One character for one, so the finding's own place holds.
  if (!correct(index, [...mate ? [{ at: mate.at, was: text[mate.at], now: mate.text }] : [], own])) return
  void run('Noting an accepted correction', api.grammar.take(projectNow(), rule))
}

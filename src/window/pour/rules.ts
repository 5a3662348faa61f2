import type { Block } from '../../common/editor'
import { elementHostMark } from './elements'
import { hollowNode } from './holds'

/**
 * Draws a scene rule: two holds, so that the caret has a place on either side of the hair, which the style sheet draws
 * at the second. Only what deviates from the volume is written.
 */
export function drawRule(line: HTMLElement, block: Block): void {
  const hair = hollowNode()
  hair.classList.add('hair')
  elementHostMark(hair, 'rule')
  line.replaceChildren(hollowNode(), hair)
  if (block.ruleForm) line.dataset.ruleForm = block.ruleForm
  if (block.ruleWidth) line.dataset.ruleWidth = block.ruleWidth
  if (block.ruleAlign) line.dataset.ruleAlign = block.ruleAlign
  if (block.ruleWeight) line.style.setProperty('--rule-weight', `${block.ruleWeight / 1000}em`)
}

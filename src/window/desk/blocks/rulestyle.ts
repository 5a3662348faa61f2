import { RULE_MARKS, ruleMarkOk, type Block, type RuleMark } from '../../../common/editor'
import { TYPESET, typesetDefault } from '../../../common/typeset'
import { kindOf } from '../../../common/volume'
import { showStrip, t } from '../../page'
import { trimFloating, type ChoiceRow, type FloatingItem } from '../../page/floating'
import { state } from '../../working'
import { typesetHeld } from '../sheets'
import { desk } from '../state'
import { applyMarks, dropBlank } from '../writing'

// The style of one scene rule where it is to differ from the volume's. Only the difference is written, so everything else
// about the rule changes with the volume.

const ruleBook = (key: RuleMark) => typesetHeld?.[key] ?? typesetDefault(key, kindOf(state.book))
const ruleNow = (block: Block, key: RuleMark) => block[key] ?? ruleBook(key)
const ownStyle = (block: Block) => RULE_MARKS.some(key => key in block)

/** The rows that say nothing for this rule. They read what is in force: in a volume of stars a rule without a form is stars. */
function ruleIdle(block: Block): string[] {
  const stars = ruleNow(block, 'ruleForm') === 'stars'
  return [
    ...stars ? ['ruleWidth', 'ruleWeight'] : [],
    ...stars || ruleNow(block, 'ruleWidth') === 'full' ? ['ruleAlign'] : [],
    ...ownStyle(block) ? [] : ['resetGap', 'reset'],
  ]
}

function ruleChoice(block: Block, index: number, key: 'ruleForm' | 'ruleWidth' | 'ruleAlign'): ChoiceRow {
  const title = t(`set.${key}`)
  const choice = TYPESET[key].items!.map(id => {
    const text = t(`set.${key}.${id}`)
    return { id, text, label: text }
  })
  return { id: key, title, label: title, choice, value: String(ruleNow(block, key)), act: value => styleTo(index, key, value) }
}

/** The menu of a drawn scene rule. Every row stands in it; those that say nothing now are hidden and may come. */
export function ruleRows(block: Block, index: number): FloatingItem[] {
  const { min, max, step } = TYPESET.ruleWeight
  const title = t('set.ruleWeight')
  const idle = ruleIdle(block)
  const rows: FloatingItem[] = [
    ruleChoice(block, index, 'ruleForm'),
    ruleChoice(block, index, 'ruleWidth'),
    ruleChoice(block, index, 'ruleAlign'),
    {
      id: 'ruleWeight', range: true, title, label: title, hint: t('set.ruleWeight.hint'), min: min!, max: max!, step, unit: t('unit.permille'),
      value: Number(ruleNow(block, 'ruleWeight')), preview: weight => showWeight(index, weight), act: value => styleTo(index, 'ruleWeight', Number(value)),
    },
    { id: 'resetGap', separator: true },
    { id: 'reset', icon: 'restart_alt', label: t('rule.reset'), act: () => resetStyle(index) },
    { separator: true },
    { id: 'rule', icon: 'remove', label: t('menu.removeRule'), act: () => { if (ruleOf(index)) dropBlank(index) } },
  ]
  return rows.map(row => idle.includes(row.id ?? '') ? { ...row, off: true } : row)
}

/** Shows a thickness on the paper while the thumb moves. */
function showWeight(index: number, weight: number): void {
  desk.view.stack.querySelector<HTMLElement>(`p.rule[data-block="${index}"]`)?.style.setProperty('--rule-weight', `${weight / 1000}em`)
}

/** The chapter is asked and not the drawn line, which is new after every pick. */
const ruleOf = (index: number): Block | null => {
  const block = desk.view.openDoc?.blocks[index]
  return block?.rule ? block : null
}

function resetStyle(index: number): void {
  const block = ruleOf(index)
  if (block && ownStyle(block)) change(index, block => { for (const key of RULE_MARKS) delete block[key] })
}

function styleTo(index: number, key: RuleMark, value: string | number): void {
  const block = ruleOf(index)
  if (!block) return
  if (!ruleMarkOk(key, value)) return key === 'ruleWeight' ? showStrip('strip.ruleWeight') : undefined
  if (value === ruleNow(block, key)) return
  change(index, block => {
    if (value === ruleBook(key)) delete block[key]
    else Object.assign(block, { [key]: value })
  })
  trimFloating(ruleIdle(desk.view.openDoc!.blocks[index]))
}

const change = (index: number, change: (block: Block) => void) =>
  applyMarks([index, 0], [index, 0], ({ blocks }) => change(blocks[index]))

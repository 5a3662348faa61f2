import type { TreeChapter } from '../../../common/records'
import { rowsOf, type Role } from '../../../common/tree'
import { say, t } from '../../page'
import { titleOf, tree } from '../order'
import { rooms } from '../rooms'
import { paintTree } from './rows'
import { pushUndo } from './steps'
import { saveTree } from './writes'

// What a chapter's entry says of it beside its name. A default is an absent field. What stands on the sheets follows at once.

/** The switches of an entry: the step for on and off, and what is said. */
const SWITCHES = {
  unnumbered: { steps: ['tree.unnumbered', 'tree.numbered'], says: ['tree.sayUnnumbered', 'tree.sayNumbered'] },
  unprinted: { steps: ['tree.unprinted', 'tree.printed'], says: ['tree.sayUnprinted', 'tree.sayPrinted'] },
  titled: { steps: ['tree.titleOn', 'tree.titleOff'], says: ['tree.sayTitled', 'tree.sayUntitled'] },
  arabic: { steps: ['tree.arabicOn', 'tree.arabicOff'], says: ['tree.sayArabic', 'tree.sayUnarabic'] },
} as const
type Switch = keyof typeof SWITCHES

function toggle(node: TreeChapter, field: Switch): Promise<void> {
  const off = Number(Boolean(node[field]))
  const { steps, says } = SWITCHES[field]
  pushUndo(steps[off])
  // The page numbers turn at one place of the volume.
  if (field === 'arabic') for (const row of rowsOf(tree.chapterTree)) delete row.arabic
  if (off) delete node[field]
  else node[field] = true
  say(t(says[off], { name: titleOf(node) }))
  paintTree()
  return saveTree()
}

export const toggleNumber = (node: TreeChapter): Promise<void> => toggle(node, 'unnumbered')
export const toggleUnprinted = (node: TreeChapter): Promise<void> => toggle(node, 'unprinted')
export const toggleTitle = (node: TreeChapter): Promise<void> => toggle(node, 'titled')
export const toggleArabic = (node: TreeChapter): Promise<void> => toggle(node, 'arabic')

/** Makes a chapter a prologue, an epilogue or, for null, a plain one. */
export async function setRole(node: TreeChapter, role: Role | null): Promise<void> {
  if ((node.role ?? null) === role) return
  pushUndo('tree.role')
  if (role) node.role = role
  else delete node.role
  say(t('tree.sayRole', { name: titleOf(node), role: t(`role.${role ?? 'chapter'}`) }))
  paintTree()
  await saveTree()
}

/** Sets a chapter's own answer for a check, or with null lets it follow the volume again. `label` and `said` name check and answer. */
export async function setCheck(node: TreeChapter, key: string, value: boolean | null, label: string, said: string): Promise<void> {
  if ((node.checks?.[key] ?? null) === value) return
  pushUndo('tree.checked')
  const { [key]: _, ...others } = node.checks ?? {}
  const checks = value === null ? others : { ...others, [key]: value }
  if (Object.keys(checks).length) node.checks = checks
  else delete node.checks
  say(t('tree.sayCheck', { check: label, name: titleOf(node), state: said }))
  if (node.id === tree.openId) rooms.checks.checksSwitched()
  await saveTree()
}

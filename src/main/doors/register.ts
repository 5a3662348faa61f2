import { COMMANDS } from '../../common/keys'
import { CHECK_KEYS } from '../../common/volume'
import { TOOLS } from '../../common/toolbar'
import type { Handlers } from './doors'

// What the program itself lays into the registers that windows ask for: commands, tools, checks, filters. Add-ons will lay
// theirs behind these; none has a surface yet, so what shows them answers as it does where there is none.

const noSurface = () => { throw new Error('there is no such add-on') }

export const registerDoors: Handlers = {
  addon: {
    noticePress: noSurface,
    noticeHeld() {},
    told() {},
    selectionMoved() {},
  },
  editor: { names: () => [] },
  keys: { commands: () => COMMANDS.map(command => ({ ...command })), run() {} },
  context: { entries: () => [], run() {} },
  menu: { entries: () => [], run() {} },
  tools: { entries: () => Object.entries(TOOLS).map(([id, { group }]) => ({ id, group })), run() {} },
  inserts: { entries: () => [], run() {} },
  marks: { entries: () => [] },
  treeMarks: { entries: () => [] },
  checks: { entries: () => CHECK_KEYS.map(id => ({ id })), run: () => ({}) },
}

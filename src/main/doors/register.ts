import type { Contribution } from '../../common/records'
import { CHECK_KEYS } from '../../common/volume'
import {
  commands, contextEntries, insertEntries, menuEntries, runContext, runInsert, runKey, runMenu, runTool, toolEntries,
} from '../addons/points'
import type { Handlers } from './doors'

// What the program and its add-ons lay into the registers that windows draw from, and the way of a press to what was laid.

const shown = (entries: () => object[]) => () => entries() as Contribution[]

const noSurface = () => { throw new Error('there is no such add-on') }

export const registerDoors: Handlers = {
  addon: {
    noticePress: noSurface,
    noticeHeld() {},
    told() {},
    selectionMoved() {},
  },
  editor: { names: () => [] },
  keys: { commands, run: (_from, id) => runKey(id) },
  context: { entries: shown(contextEntries), run: (_from, ...picked) => runContext(...picked) },
  menu: { entries: shown(menuEntries), run: (_from, ...picked) => runMenu(...picked) },
  tools: { entries: shown(toolEntries), run: (_from, ...pressed) => runTool(...pressed) },
  inserts: { entries: shown(insertEntries), run: (_from, ...picked) => runInsert(...picked) },
  marks: { entries: () => [] },
  treeMarks: { entries: () => [] },
  checks: { entries: () => CHECK_KEYS.map(id => ({ id })), run: () => ({}) },
}

/*
 * Connects windows to the program's registers of commands, menus, tools, marks and checks. For
 * most of them a window first asks for the entries to draw, then sends back what was picked, and
 * the matching run function carries it out.
 */
import type { Contribution } from '../../common/records'
import {
  commands, contextEntries, insertEntries, menuEntries, runContext, runInsert, runKey, runMenu, runTool, toolEntries,
} from '../addons/points'
import { checkEntries, runChecks } from '../addons/points/checks'
import { tileMarks, treeMarks } from '../addons/points/marks'
import { heldNotice, pressNotice } from '../addons/points/notices'
import { told } from '../addons/services/asking'
import { selectionMoved } from '../addons/services/reading'
import { idOf, knownBook } from '../library'
import { editorNames } from '../addons/points/worlds'
import type { Handlers } from './doors'

// What the program and its add-ons lay into the registers that windows draw from, and the way of a press to what was laid.

const shown = (entries: () => object[]) => () => entries() as Contribution[]

/**
 * Functions named without a wrapper, such as pressNotice, get the calling page as their first
 * argument, while the wrapped run doors drop it; swapping the forms shifts the arguments. For
 * treeMarks, a folder that is no known volume yields null in place of an id.
 */
export const registerDoors: Handlers = {
  addon: {
    noticePress: pressNotice,
    noticeHeld: heldNotice,
    told,
    selectionMoved,
  },
  editor: { names: editorNames },
  keys: { commands, run: (_from, id) => runKey(id) },
  context: { entries: shown(contextEntries), run: (_from, ...picked) => runContext(...picked) },
  menu: { entries: shown(menuEntries), run: (_from, ...picked) => runMenu(...picked) },
  tools: { entries: shown(toolEntries), run: (_from, ...pressed) => runTool(...pressed) },
  inserts: { entries: shown(insertEntries), run: (_from, ...picked) => runInsert(...picked) },
  marks: { entries: () => tileMarks.entries() },
  treeMarks: { entries: (_from, bookDir) => treeMarks.entries(knownBook(bookDir) ? idOf(bookDir) : null) },
  checks: { entries: checkEntries, run: (_from, ids, paragraph) => runChecks(ids, paragraph) },
}

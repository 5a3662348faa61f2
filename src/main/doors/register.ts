import { COMMANDS } from '../../common/keys'
import { PANEL_OWN } from '../../common/panels'
import { CHECK_KEYS } from '../../common/volume'
import { TOOLS } from '../../common/toolbar'
import type { Handlers } from './doors'

// What the program itself lays into the registers that windows ask for: commands, tools, checks, filters, faces. Add-ons
// will lay theirs behind these; none can be installed yet, so their families answer what they do where there is none.

const noSurface = () => { throw new Error('there is no such add-on') }

export const registerDoors: Handlers = {
  addon: {
    list: () => ({ addons: [], rail: [], panels: PANEL_OWN.map(({ id, owner, value }) => ({ id, owner, value: { ...value } })), categories: [] }),
    catalog: () => ({ error: { code: 'net' } }),
    inspect: () => ({ error: { code: 'unknown' } }),
    install: () => ({ error: { code: 'unknown' } }),
    remove: () => ({ error: { code: 'unknown' } }),
    toggle: () => ({ error: { code: 'unknown' } }),
    reload: () => {},
    archives: () => [],
    protocol: () => null,
    exportLog: () => ({ error: { code: 'name' } }),
    devtools: () => false,
    values: () => null,
    tune: () => ({ error: { code: 'unknown' } }),
    show: noSurface,
    hide: () => false,
    panel: noSurface,
    unpanel: () => false,
    pick: noSurface,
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
  export: {
    formats: () => [],
    run: () => ({ error: { code: 'field' } }),
    poured() {},
  },
}

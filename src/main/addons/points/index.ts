// What add-ons contribute to the program's own places: what it shows is held here, and what it does stays where it was laid.
export { addFilter, dropFilter, filterTable, keptRuns } from './filters'
export { addKey, commands, runKey } from './keys'
export { addContext, addMenu, contextEntries, menuEntries, runContext, runMenu } from './menus'
export { callOffer, provide, useOf } from './offers'
export { addInsert, addTool, insertEntries, runInsert, runTool, toolEntries } from './tools'

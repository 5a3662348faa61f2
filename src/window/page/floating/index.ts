export { chipsNode, fillFloating, markedFloating, openFloating, stepFloating, takeFloating, trimFloating, type FloatingOptions } from './list'
export { closeFloating, floatingBack, floatingHolds, floatingLeads, floatingOn, floatingStands, holdFloating, steadyFloating } from './standing'
export { dragFloating, FLOAT_MARGIN, FLOAT_TOP, placeFloating } from './edges'
export type { ChoiceRow, Entry, FieldRow, FloatingItem, Note, OnPick, RangeRow, Separator } from './items'

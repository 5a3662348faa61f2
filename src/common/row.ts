/** An object read as its members, whatever they hold. */
export type Row = Record<string, unknown>

/** Whether a value from outside is an object with members; a list is none. */
export const isRow = (value: unknown): value is Row => typeof value === 'object' && value !== null && !Array.isArray(value)

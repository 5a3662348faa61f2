import type { Row } from '../common/row'

/** What a value reads like in a log. An error is known by its fields, since it may come from another world. */
export function toText(value: unknown): string {
  if (typeof value === 'string') return value
  const { message, stack } = (value ?? {}) as Row
  if (typeof message === 'string' && typeof stack === 'string') return stack
  try {
    return JSON.stringify(value) ?? String(value)
  } catch {
    // It holds itself, or has no JSON.
    return typeof value === 'object' ? Object.prototype.toString.call(value) : String(value)
  }
}

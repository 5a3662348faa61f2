/**
 * A value from a file as a finite number, or NaN. Files written by hand hold "12" or true where 12 or 1 is meant.
 * A list counts as the text of its entries, so only one of at most one entry can be a number.
 */
export function looseNumber(value: unknown): number {
  let loose = value
  while (Array.isArray(loose)) {
    if (loose.length > 1 || typeof loose[0] === 'boolean') return NaN
    loose = loose[0] ?? null
  }
  const number = typeof loose === 'object' && loose !== null ? NaN : Number(loose)
  return Number.isFinite(number) ? number : NaN
}

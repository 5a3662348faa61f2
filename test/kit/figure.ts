/** The middle one of several measurements. */
export function median(values: number[]): number {
  const sorted = [...values].sort((a, b) => a - b)
  const middle = sorted.length >> 1
  return sorted.length % 2 ? sorted[middle]! : (sorted[middle - 1]! + sorted[middle]!) / 2
}

/** Prints a figure as every benchmark does: its name, its value and what it counts. */
export function figure(name: string, value: number, unit: string): void {
  console.log(name, Number(value.toFixed(value < 10 ? 2 : 0)), unit)
}

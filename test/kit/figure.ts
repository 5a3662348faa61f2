/** The middle one of several measurements. */
export function median(values: number[]): number {
  const sorted = [...values].sort((a, b) => a - b)
  const middle = sorted.length >> 1
  return sorted.length % 2 ? sorted[middle]! : (sorted[middle - 1]! + sorted[middle]!) / 2
}

/** The value below which nineteen of twenty measurements lie. */
export const most = (values: number[]): number => values.sort((one, other) => one - other)[Math.floor(values.length * 0.95)]!

/** Prints a figure as every benchmark does: its name, its value and what it counts. */
export function figure(name: string, value: number, unit: string): void {
  console.log(name, Number(value.toFixed(value < 10 ? 2 : 0)), unit)
}

/** Prints a time of the page as so many times what a bare page needs for the same, and behind it the time. */
export const figureBare = (name: string, time: number, bare: number): void => console.log(name, Number((time / bare).toFixed(2)), `times a bare page, ${time.toFixed(1)} ms`)

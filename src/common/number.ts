/** The value held between two bounds. */
export const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))

/** To one decimal, an exact half going up. */
export const tenth = (value: number) => Math.round(value * 10) / 10

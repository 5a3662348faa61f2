/**
 * Changes or tests a word's first letter alone; an empty word throws.
 */
export const capital = word => word[0].toUpperCase() + word.slice(1)
export const small = word => word[0].toLowerCase() + word.slice(1)
export const isCapital = word => word[0] !== word[0].toLowerCase()

// The author's own typefaces: font files looked at, copied in, listed and taken away.
export { addFamily, listFamilies, lookAt, removeFamily } from './folder'
export { NEEDED, readFont } from './judge'
export { titlesIn } from './usage'

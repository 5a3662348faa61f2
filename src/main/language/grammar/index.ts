// The engine that runs pattern rules over the words of a sentence. What a paragraph's whole check is made of, and the
// questions of the windows, stand in `entry`, above the packages that this engine is built from.
export { checker, type CheckerParts } from './checker'
export { disambiguator } from './disambiguator'
export { expr } from './expressions'
export { END, laid, naming, START, type Naming } from './laying'
export { fits, immunised, run } from './matching'
export { say, upper } from './saying'
export { sieve, type Sieve } from './sieve'

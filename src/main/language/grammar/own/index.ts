// The program's own rules, beside those of the language packages. `own` and `tagged` know German alone.
export { meant } from './folk'
export { cased, type Speller } from './nouns'
export { tagged, taggedSoon } from './tagged'
export { opener, own } from './texts'

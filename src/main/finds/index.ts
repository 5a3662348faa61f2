// Where a word stands in a whole manuscript.
export { chaptersRead } from './chapters'
export { inChapter, RULES, type Rule, type Scope } from './mentions'
export { findsInBook, type Asker, type Sieve } from './search'

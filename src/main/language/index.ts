// Everything the program knows of a language comes out of one file a language. This room finds, fetches and reads these
// packages, spells with them and builds the engines that the grammar check runs on.
import type { Packages } from '../doors/behind'
import { busy, load as fetchPackages, offers, stale } from './download'
import { loadLexicons } from './lexicon'
import { forget, where } from './packages'

export { weightOf } from './download'
export { here, isTag, setHome } from './packages'
export { load, prepare } from './speakers'
export { entry, spelling } from './spelling'
export { onWords } from './spelling/ownwords'

export const packages: Packages = { where, forget, busy, offers, load: fetchPackages, stale, loadLexicons }

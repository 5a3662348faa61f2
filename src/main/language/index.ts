// Everything the program knows of a language comes out of one file a language. This room finds, fetches and reads these
// packages and spells with them. The engines that the grammar check runs on stand in `speakers`, which no start waits for.
import type { Packages } from '../doors/behind'
import { busy, load as fetchPackages, offers, stale } from './download'
import { loadLexicons } from './lexicon'
import { forget, where } from './packages'

export { weightOf } from './download'
export { here, isTag, setHome } from './packages'
export { entry, spelling } from './spelling'
export { onWords } from './spelling/ownwords'

export const packages: Packages = { where, forget, busy, offers, load: fetchPackages, stale, loadLexicons }

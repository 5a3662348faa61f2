/*
 * Supplies inert answers for everything the doors can call, so that a door can run without any
 * real work behind it. The stage and the setup of the door tests lay it down whole, and their
 * recorder walks its entries to learn which acts a room has.
 */
import { FILTERS } from '../../../src/common/findfilters'
import type { Behind } from '../../../src/main/doors/behind'

/** Rooms that hold nothing: no dictionary, no package, no add-on. A test lays over them what it looks at. */
export const nothing: Behind = {
  spelling: {
    wrong: () => [],
    suggest: () => [],
    // Without a list, or with an empty first entry, the answer is 'de-DE'.
    which: (_dir, langs) => String((Array.isArray(langs) && langs[0]) || 'de-DE'),
    learn: () => false,
    forget: () => null,
    holds: () => false,
    words: () => [],
    forgetPack() {},
  },
  grammar: {
    start() {},
    stop() {},
    check: () => null,
    wave: () => false,
    take: () => false,
    unwave: () => null,
    waved: () => [],
  },
  packages: {
    where: () => null,
    forget() {},
    busy: () => false,
    offers: () => false,
    load: async () => ({ error: 'this build fetches no language packages' }),
    stale: async () => [],
    loadLexicons: async () => {},
  },
  addons: {
    drop() {},
    wake() {},
    forget() {},
    reload() {},
    repaint() {},
    rescale() {},
    unlay() {},
    devtools: () => false,
    tellTuned() {},
    tellBookTuned() {},
    respeak() {},
    enteredVolume() {},
    filterTable: () => FILTERS,
    keptRuns: async () => null,
  },
  updater: null,
}

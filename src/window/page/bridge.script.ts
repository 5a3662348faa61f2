import type { Port } from '../../common/port'
import { layBridge } from './bridge'

// Runs beside every page of the program that draws no text of the author's, before the page's own scripts. No script of an
// add-on stands there, and a page that waits for the code they need comes up later.

/** Handed in by the desktop layer; see `Port`. */
declare const port: Port

layBridge(port, { call: () => undefined, ask: () => ({ ok: false }) })

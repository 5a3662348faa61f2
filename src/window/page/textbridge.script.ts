import type { Port } from '../../common/port'
import { layBridge } from './bridge'
import { editorWorlds } from './editors'

// Runs beside the pages that draw the author's text, before the pages' own scripts.

/** Handed in by the desktop layer; see `Port`. */
declare const port: Port

layBridge(port, editorWorlds(port))

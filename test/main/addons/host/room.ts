import { build } from 'esbuild'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { grants } from '../../../../src/main/addons/host'
import { devOf, hasWorker, manifestOf, needsOf, panelOf } from '../../../../src/main/addons/packages'
import { BUILD, HOME } from '../../../../src/main/place'
import { manifest, openShelf } from '../room'

/** A shelf on which an add-on lies by hand and is switched on, and the room its code runs in. */
export async function openHost() {
  const entry = join(HOME, 'workers/addon.cjs')
  // A test that runs alone has no program beside it.
  if (!existsSync(entry)) await build({ entryPoints: [join(BUILD.root, 'src/addon/addon.worker.ts')], outfile: entry, bundle: true, platform: 'node', format: 'cjs', target: 'node20', logLevel: 'error' })
  const shelf = openShelf()
  grants({ needsOf, panelOf, devOf, hasWorker, manifestOf })
  const on: Record<string, { on: boolean }> = {}
  return {
    ...shelf,
    /** Lays an add-on down and switches it on. */
    addon(id: string, fields: object, files: Record<string, string> = {}) {
      shelf.lay(`addons/${id}/addon.json`, manifest({ id, ...fields }))
      for (const [name, text] of Object.entries(files)) shelf.lay(`addons/${id}/${name}`, text)
      on[id] = { on: true }
      shelf.lay('addons.json', { format: 1, addons: on })
    },
    turn(id: string, to: boolean) {
      on[id] = { on: to }
      shelf.lay('addons.json', { format: 1, addons: on })
    },
  }
}

/** A `worker.js` that runs whatever it is handed, as a hostile one would. */
export const PRYING = `addon.serve('pry', (source, more) => new Function('addon', 'require', 'module', 'more', 'return (async () => {' + source + '})()')(addon, require, module, more))`

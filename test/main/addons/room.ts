/*
 * Supplies the add-on tests with manifests, archives and a shelf in a data folder of its own. An
 * archive is zipped around a manifest that is accepted, and a test changes just the fields or
 * files it is about. openShelf() hands layGround() a recycle bin that is a plain folder, and
 * returns helpers that write into the data folder and read back what became of it.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { layGround } from '../../../src/main/addons/packages'
import { zip } from '../../../src/main/files'
import { newFolder } from '../../kit/folders'

/** A manifest that is accepted, with these fields over it. */
export const manifest = (fields: object = {}) => ({
  id: 'maps.atlas', title: 'Atlas', description: 'Maps for your world.', version: '1.0.0', author: 'A. Thor', engines: { writing: '>=0.1.0' }, icon: 'map', needs: [], ...fields,
})
export const need = (need: string, why: string | object = 'It needs that.') => ({ need, why })

/** An archive of an add-on; a null among the files leaves one out. */
export const archive = (fields: object = {}, files: Record<string, string | null> = {}) =>
  zip(Object.entries({ 'addon.json': JSON.stringify(manifest(fields)), 'addon.js': '// Atlas', ...files }).flatMap(([name, data]) => data === null ? [] : [{ name, data }]))

/**
 * Holds only folders made by openShelf() itself; a folder passed in as `data` stays with its
 * caller.
 */
const folders: string[] = []
// Exit handlers cannot wait for promises, hence the synchronous removal; force lets a folder that
// is already gone pass.
process.on('exit', () => { for (const folder of folders) rmSync(folder, { recursive: true, force: true }) })

/** A shelf of its own with a recycle bin one can look into. */
export function openShelf(options: { lang?: string; version?: string; seals?: boolean; data?: string } = {}) {
  const data = options.data ?? newFolder('addons')
  const bin = join(data, 'bin')
  mkdirSync(bin, { recursive: true })
  if (!options.data) folders.push(data)
  // The bin looks this up at each call, so refuseBin() also works on a shelf that is already open.
  const state = { refuses: (_path: string): boolean => false }
  layGround({
    data, version: options.version ?? '0.1.0', seals: options.seals ?? false, speaking: () => options.lang ?? 'en', address: path => `/~file${path}`,
    async bin(path) {
      // The bin acts one turn of the event loop later, so code that fails to wait for it still
      // finds the path in place.
      await new Promise(done => setImmediate(done))
      if (state.refuses(path)) throw new Error('the bin is full')
      // The count in front keeps equal names apart: maps.atlas binned twice becomes "0 maps.atlas"
      // and "1 maps.atlas". binned() takes it off again.
      renameSync(path, join(bin, `${readdirSync(bin).length} ${basename(path)}`))
    },
  })
  const at = (...path: string[]) => join(data, ...path)
  return {
    data, at,
    binned: () => readdirSync(bin).map(name => name.replace(/^\d+ /, '')).sort(),
    refuseBin(refuses: (path: string) => boolean) { state.refuses = refuses },
    lay(path: string, text: string | Uint8Array | object) {
      mkdirSync(dirname(at(path)), { recursive: true })
      writeFileSync(at(path), typeof text === 'string' || text instanceof Uint8Array ? text : JSON.stringify(text))
      return at(path)
    },
    // Null says that addons.json was not written yet, which differs from an empty set of add-ons.
    state: () => existsSync(at('addons.json')) ? JSON.parse(readFileSync(at('addons.json'), 'utf8')).addons : null,
    folder: () => existsSync(at('addons')) ? readdirSync(at('addons')).sort() : [],
  }
}

export const codeOf = (answer: unknown): string | undefined => (answer as { error?: { code: string } }).error?.code

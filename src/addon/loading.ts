import assert from 'node:assert'
import buffer from 'node:buffer'
import crypto from 'node:crypto'
import events from 'node:events'
import { readFileSync } from 'node:fs'
import { posix } from 'node:path'
import string_decoder from 'node:string_decoder'
import util from 'node:util'
import zlib from 'node:zlib'

/** The runtime's own modules that a file may ask for. They compute, and reach nothing outside the process. */
const GIVEN: Record<string, unknown> = { assert, buffer, crypto, events, string_decoder, util, zlib }
const ENDINGS = ['.js', '.json']

interface Module { exports: unknown }
type Compile = (source: string, address: string, parameters: string[]) => Function

/** Loads the files of one folder, each once, as the body of a function that is handed `addon` and its own `require`. */
export function loader(root: string, origin: string, addon: object, compile: Compile): (path: string) => unknown {
  const modules = new Map<string, Module>()

  function load(path: string): unknown {
    const known = modules.get(path)
    if (known) return known.exports
    const module: Module = { exports: {} }
    // Two files that ask for each other get what stands so far.
    modules.set(path, module)
    try {
      const source = read(path)
      if (path.endsWith('.json')) module.exports = JSON.parse(source)
      else compile(source, origin + path, ['addon', 'require', 'module', 'exports'])(addon, requireIn(posix.dirname(path)), module, module.exports)
      return module.exports
    } catch (fault) {
      modules.delete(path)
      throw fault
    }
  }

  // The system's own message would name the author's folders.
  function read(path: string): string {
    try {
      return readFileSync(`${root}/${path}`, 'utf8')
    } catch (fault) {
      throw new Error(`${path} could not be read (${(fault as NodeJS.ErrnoException).code ?? 'unreadable'})`)
    }
  }

  const requireIn = (folder: string) => (id: unknown): unknown => {
    if (typeof id !== 'string') throw new TypeError('require() wants a string')
    const name = id.replace(/^node:/, '')
    if (Object.hasOwn(GIVEN, name)) return GIVEN[name]
    if (!/^\.\.?\//.test(id)) throw new Error(`require("${id}"): there are ${Object.keys(GIVEN).join(', ')}, and the worker's own files by a path that begins with "./"`)
    const path = posix.join(folder, id)
    if (/[\\:\0]/.test(id) || path.startsWith('../') || !ENDINGS.includes(posix.extname(path))) {
      throw new Error(`require("${id}"): only a .js or .json file in the add-on's own folder, named with its extension`)
    }
    return load(path)
  }

  return load
}

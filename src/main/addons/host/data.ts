import { dataOf, files, settingsOf } from '../packages'
import { serves } from './acts'

// What an add-on does with its own data: no permission beyond running.

/** What an add-on hands over as the content of a file or a request. `call` is what a refusal names. */
export function bytesOf(data: unknown, call: string): Uint8Array<ArrayBuffer> {
  if (typeof data === 'string') return Buffer.from(data)
  if (data instanceof ArrayBuffer) return new Uint8Array(data)
  if (ArrayBuffer.isView(data)) return new Uint8Array(data.buffer as ArrayBuffer, data.byteOffset, data.byteLength)
  throw new TypeError(`${call} wants a string, an ArrayBuffer or a typed array`)
}

/** The same on its way back, as text where that was asked for. A buffer of Node's own would cross as a list of numbers first. */
export const asAsked = ({ buffer, byteOffset, byteLength }: Uint8Array, form?: 'text'): Uint8Array | string =>
  form === 'text' ? Buffer.from(buffer, byteOffset, byteLength).toString() : new Uint8Array(buffer, byteOffset, byteLength)

const folder = (id: string) => files(dataOf(id))

serves('settings', id => settingsOf(id) ?? {})
serves('filesRead', async (id, path, form) => {
  if (form !== undefined && form !== 'text') throw new TypeError(`files.read(): the second argument is 'text' or nothing, not ${JSON.stringify(form)}`)
  const bytes = await folder(id).read(path)
  return bytes && asAsked(bytes, form)
})
serves('filesWrite', (id, path, data) => folder(id).write(path, bytesOf(data, 'files.write()')))
serves('filesList', (id, path = '') => folder(id).list(path))
serves('filesRemove', (id, path) => folder(id).remove(path))

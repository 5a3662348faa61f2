import { dataOf, files, settingsOf } from '../packages'
import { serves } from './acts'

// What an add-on does with its own data: no permission beyond running.

function bytesOf(data: unknown): Uint8Array {
  if (typeof data === 'string') return Buffer.from(data)
  if (data instanceof ArrayBuffer) return new Uint8Array(data)
  if (ArrayBuffer.isView(data)) return new Uint8Array(data.buffer, data.byteOffset, data.byteLength)
  throw new TypeError('files.write() wants a string, an ArrayBuffer or a typed array')
}

const folder = (id: string) => files(dataOf(id))

serves('settings', id => settingsOf(id) ?? {})
serves('filesRead', async (id, path, form) => {
  const bytes = await folder(id).read(path)
  return bytes && form === 'text' ? Buffer.from(bytes).toString() : bytes
})
serves('filesWrite', (id, path, data) => folder(id).write(path, bytesOf(data)))
serves('filesList', (id, path = '') => folder(id).list(path))
serves('filesRemove', (id, path) => folder(id).remove(path))

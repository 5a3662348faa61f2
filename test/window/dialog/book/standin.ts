// What the volume dialog asks of the main process beyond any other dialog. How the volume's doors answer lies in the
// tab's own store, beside the question and the settings.
import '../standin'
import type { Api } from '../../../../src/common/bridge'
import { shippedFaces } from '../../../../src/common/faces'

const { refusals = {} } = JSON.parse(sessionStorage.dialog ?? '{}') as { refusals?: Record<string, (object | null)[]> }
const { api, told } = globalThis as unknown as { api: Record<string, object>; told: unknown[][] }

/** Takes its time, like a disk, and refuses as often as it was told to. */
const door = (name: string, answer: (...args: any[]) => unknown) => async (...args: unknown[]) => {
  told.push([name, ...args])
  await new Promise(done => setTimeout(done, 30))
  const error = refusals[name]?.shift()
  return error ? { error } : answer(...args)
}

let cover: string | null = null
let texture: string | null = null
const image = async (_dir: string, source: string) => {
  if (!source.endsWith('.png')) return { error: { code: 'noImage' } }
  cover = '/p/cover.png'
  return { dir: '', cover, name: 'a.png' }
}

Object.assign(api.dialog, { sizing: (wide: boolean) => { told.push(['sizing', wide]) } })
Object.assign(api, {
  pickImage: async () => '/mine.png',
  fonts: { list: async () => [], entries: async () => shippedFaces() },
  grammar: { state: async () => ({ has: true, busy: false, weight: 3.4 }) },
  checks: { entries: async () => [{ id: 'spelling' }, { id: 'grammar' }] },
  books: {
    create: door('make', (dir: string, title: string) => ({ dir: `${dir}/books/${title}` })),
    set: door('write', (_dir, fields) => {
      if ('texture' in fields) texture = fields.texture
      return { written: fields, back: {} }
    }),
    tune: door('tune', () => ({ ok: true })),
    cover: image,
    image,
    clearCover: async (dir: string) => { cover = null; return { dir } },
    list: async () => [{ dir: '/p/books/Uhr', cover, texture }],
  },
} satisfies { [family in keyof Api]?: object })

import { setImmediate, setTimeout } from 'node:timers/promises'
import { isAddedId, isItemName } from '../../../common/addons'
import type { Doc, Json } from '../../../common/editor'
import { ELEMENT_STANDS, elementFits, elementForm, elementRead, type DataForm, type ElementStand } from '../../../common/elements'
import { isRow } from '../../../common/row'
import { messageOf } from '../../../common/records'
import { follow, mustHave, note, workerActs, workerCall, workerReady } from '../host'
import { point } from '../services/register'
import { canAsk } from './checks'
import { ELEMENT_FORMATS, pieceFault, type ElementFormat } from './pieces'

// An add-on's own kinds of element. How one is drawn stays in the script that defined it, beside the text; here stands what
// its data looks like, and which files its worker writes it into.

export interface Shape { stand: ElementStand; data: DataForm }
const shapes = point<Shape>('element')
/** Which formats a worker writes a kind into. Its functions live in the process, so this goes with it. */
const writers = point<ElementFormat[]>('export')

const MOST_KINDS = 20
/** How long somebody waits for a kind whose script may still be on its way, in ms. */
const KIND_WAIT = 3000
const LOOK = 50

const isKind = (kind: unknown): kind is string => typeof kind === 'string' && isItemName(kind)
const hasRoom = (table: typeof shapes | typeof writers, owner: string, kind: string): boolean =>
  table.list().filter(entry => entry.owner === owner && entry.name !== kind).length < MOST_KINDS
const shapeOf = (owner: string, kind: string): Shape | undefined => shapes.list().find(({ id }) => id === `${owner}/${kind}`)?.value

/** Lays what a script beside the text defined, and answers it as it is kept. */
export function addElement(owner: string, kind: unknown, spec: unknown): Shape {
  const wrong = (why: string) => new TypeError(`elements.define(): ${why}`)
  if (!isKind(kind)) throw wrong(`the name of a kind is a-z, 0-9 and "-", 2 to 64 characters, not ${JSON.stringify(kind)}`)
  if (!isRow(spec)) throw new TypeError('elements.define() wants a kind: { stand, data, draw, text, click }')
  if ('open' in spec) throw wrong('there is no field "open" — a click on the drawing calls click(element)')
  const { stand, data = {}, ...more } = spec
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw wrong(`a field "${stray}" that is not stand, data, draw, text or click`)
  if (!ELEMENT_STANDS.includes(stand as ElementStand)) throw wrong("stand is 'inline' or 'apart'")
  let form: DataForm
  try {
    form = elementForm(data)
  } catch (fault) {
    throw wrong(messageOf(fault))
  }
  if (!hasRoom(shapes, owner, kind)) throw new RangeError(`elements.define(): an add-on has at most ${MOST_KINDS} kinds of element`)
  const shape = { stand: stand as ElementStand, data: form }
  shapes.add(owner, kind, shape)
  return shape
}

/** The shape of a kind that this add-on defined; a surface may ask for it a moment before its script has run. */
export async function elementShape(owner: string, kind: unknown): Promise<Shape> {
  if (!isKind(kind)) throw new TypeError(`elements.list(): the name of a kind of this add-on's is a-z, 0-9 and "-", 2 to 64 characters, not ${JSON.stringify(kind)}`)
  for (let waited = 0; ; waited += LOOK) {
    const shape = shapeOf(owner, kind)
    if (shape) return shape
    if (waited >= KIND_WAIT) throw new Error(`elements.list(): this add-on has defined no kind "${kind}" — its editor.js defines one with host.elements.define()`)
    await setTimeout(LOOK)
  }
}

/** The data of an element that an add-on brings in, in the form of its kind. `where` is what a refusal names. */
export function ownData(owner: string, { kind, data = {} }: { kind: string; data?: unknown }, where: string): Record<string, Json> {
  const carries = `${where} carries an element of "${kind}"`
  if (!kind.startsWith(`${owner}/`)) throw new TypeError(`${carries}, which is not a kind of this add-on's`)
  const shape = shapeOf(owner, kind.slice(owner.length + 1))
  if (!shape) throw new TypeError(`${carries}, a kind its editor.js has not defined`)
  const fits = elementFits(shape.data, data)
  if (!fits) throw new TypeError(`${carries} whose data misses the form of its kind`)
  return fits
}

workerActs('exportsAdd', (owner, kind: unknown, given: unknown) => {
  mustHave(owner, 'writing:read')
  if (!isKind(kind)) throw new TypeError(`exports.element(): the name of a kind is a-z, 0-9 and "-", 2 to 64 characters, not ${JSON.stringify(kind)}`)
  const call = `exports.element("${kind}")`
  const known = ELEMENT_FORMATS.join(', ')
  if (!isRow(given) || !Object.keys(given).length) throw new TypeError(`${call} wants its writers: { ${known} }, one at least`)
  for (const [format, writer] of Object.entries(given)) {
    if (!(ELEMENT_FORMATS as readonly string[]).includes(format)) throw new TypeError(`${call}: a format "${format}" that is not ${known}`)
    if (writer !== true) throw new TypeError(`${call}: ${format} is a function of the element's data that answers the piece`)
  }
  if (!hasRoom(writers, owner, kind)) throw new RangeError(`exports.element(): an add-on writes at most ${MOST_KINDS} kinds of element`)
  writers.add(owner, kind, Object.keys(given) as ElementFormat[])
})
follow({ ended: id => writers.drop(id) })

/** What an export's format is called here. On paper an element is drawn by its own script. */
const FORMAT_OF: Readonly<Record<string, ElementFormat>> = { docx: 'docx', html: 'html', epub: 'epub', rtf: 'rtf', md: 'markdown', txt: 'text' }

interface Asked { chapter: number; id: string; kind: string; data: unknown }
type Pieces = Record<string, string>

/**
 * What add-ons write for the elements of these chapters: a record for each, by the element's id. One that is missing goes
 * into the file as the words it is called by, and its add-on's log says why. Never fails.
 */
export async function exportPieces(format: string, chapters: readonly { doc: Doc }[]): Promise<Pieces[]> {
  const pieces = chapters.map((): Pieces => ({}))
  const name = FORMAT_OF[format]
  if (!name) return pieces
  const asked = new Map<string, Asked[]>()
  for (const [chapter, { doc }] of chapters.entries()) {
    for (const { id, kind, data } of doc.elements ?? []) {
      if (!isAddedId(kind)) continue
      const [owner, own] = kind.split('/')
      if (!asked.has(owner)) asked.set(owner, [])
      asked.get(owner)!.push({ chapter, id, kind: own, data })
    }
  }
  await Promise.all([...asked].map(([owner, elements]) => askFor(owner, name, elements, pieces)))
  return pieces
}

async function askFor(owner: string, format: ElementFormat, elements: readonly Asked[], pieces: Pieces[]): Promise<void> {
  const say = (text: string) => note(owner, 'warn', 'worker', `export in ${format}: ${text}`)
  if (!canAsk(owner)) return
  await workerReady(owner)
  const written = new Set(writers.list().filter(entry => entry.owner === owner && entry.value.includes(format)).map(({ name }) => name))
  const served = elements.filter(({ kind }) => written.has(kind))
  const formless = new Set(served.map(({ kind }) => kind).filter(kind => !shapeOf(owner, kind)))
  for (const kind of formless) say(`"${kind}" has no form, since its editor.js did not define it, so its elements went as their substitute text`)
  const sent = served.filter(({ kind }) => !formless.has(kind))
  if (!sent.length) return
  try {
    const answer = await workerCall(owner, format, [sent.map(({ kind, data }) => ({ kind, data: elementRead(shapeOf(owner, kind)!.data, data) }))], undefined, 'export')
    for (const [at, { chapter, id, kind }] of sent.entries()) {
      const one = Array.isArray(answer) ? answer[at] : null
      const fault = !isRow(one) ? 'no answer' : 'error' in one ? String(one.error) : pieceFault(format, one.piece)
      if (fault) say(`"${kind}" went as its substitute text: ${isRow(one) && !('error' in one) ? 'the piece ' : ''}${fault}`)
      else pieces[chapter][id] = (one as { piece: string }).piece
      // A long piece takes a while to read, and the windows ask for other things meanwhile.
      await setImmediate()
    }
  } catch (fault) {
    say(`its elements went as their substitute text: ${messageOf(fault)}`)
  }
}

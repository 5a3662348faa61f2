import { setImmediate } from 'node:timers/promises'
import { isIcon, isItemName, type Need } from '../../../common/addons'
import { FORMAT, read, type Doc } from '../../../common/editor'
import { FORMATS } from '../../../common/export'
import type { Plain } from '../../../common/port'
import { isRow } from '../../../common/row'
import { roleNamed, type Role } from '../../../common/tree'
import { messageOf } from '../../../common/records'
import { EXTENSIONS } from '../../import/questions'
import * as settings from '../../settings'
import { follow, isLabel, mustHave, note, stopWorker, workerActs, workerCall, workerReady } from '../host'
import { harmless, manifestOf, pick, switchOrder } from '../packages'
import { MOST_FILE } from '../packages/files'
import { point, PROGRAM, type Entry } from '../services/register'
import { canAsk, learn } from './checks'
import { ownData } from './elements'

// The kinds of file that add-ons write a book into, and those that they read documents from. Both are functions in an
// add-on's worker process, so they stand as long as it runs, and whoever looks one up has it started first.

type Words = string | Record<string, string>
interface Written { icon: string; ext: string; label?: Words }
interface Read { ext: string; label?: Words }

const written = point<Written>('format')
for (const { id, icon } of FORMATS) written.add(PROGRAM, id, { icon, ext: id })
const readable = point<Read>('import')
for (const ext of EXTENSIONS) readable.add(PROGRAM, ext, { ext })
follow({ ended(id) { for (const table of [written, readable]) table.drop(id) } })

const MOST_FORMATS = 20
const MOST_TITLE = 200
const EXTENSION = /^[a-z0-9]{1,16}$/
/** What a system runs, installs or mounts at a double click. */
const RUNNABLE = new Set((
  'ade adp app application appinstaller appx appxbundle asp aspx asx bas bat bgi cab cer chm cmd cnt com cpl crt csh der diagcab '
  + 'exe fxp gadget grp hlp hpj hta htc img inf ins iso isp its jar jnlp js jse ksh lnk mad maf mag mam maq mar mas mat mau mav '
  + 'maw mcf mda mdb mde mdt mdw mdz msc msh msh1 msh1xml msh2 msh2xml mshxml msi msix msixbundle msp mst msu ops osd pcd pif pl '
  + 'plg prf prg printerexport ps1 ps1xml ps2 ps2xml psc1 psc2 psd1 psdm1 pst py pyc pyo pyw pyz pyzw reg scf scr sct shb shs '
  + 'theme tmp udl url vb vbe vbp vbs vhd vhdx vsmacros vsw webpnp website ws wsb wsc wsf wsh xbap xll xnk'
).split(' '))

const NO_LABEL = 'the format has no label of 1 to 40 harmless characters, in one language or as { de: …, en: … }'
const NO_EXT = "ext is the file's extension without its dot, a-z and 0-9, 1 to 16 characters"

const isExtension = (ext: unknown): ext is string => typeof ext === 'string' && EXTENSION.test(ext)
const ownOf = <V>(table: { list(): Entry<V>[] }, owner: string): Entry<V>[] => table.list().filter(entry => entry.owner === owner)
const isFull = (table: typeof written | typeof readable, owner: string, name: string): boolean =>
  ownOf<unknown>(table, owner).filter(entry => entry.name !== name).length >= MOST_FORMATS

workerActs('formatsAdd', (owner, spec: unknown) => {
  mustHave(owner, 'writing:read')
  const wrong = (why: string) => new TypeError(`exports.format(): ${why}`)
  if (!isRow(spec)) throw new TypeError('exports.format() wants a format: { id, label, icon, ext, write }')
  const { id, label, icon, ext, write, ...more } = spec
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw wrong(`a field "${stray}" that is not id, label, icon, ext or write`)
  if (typeof id !== 'string' || !isItemName(id)) throw wrong('the format has no id — a-z, 0-9 and "-", 2 to 64 characters')
  if (!isLabel(label)) throw wrong(NO_LABEL)
  if (typeof icon !== 'string' || !isIcon(icon)) throw wrong('the format has no icon, a name out of Material Symbols Rounded')
  if (!isExtension(ext)) throw wrong(NO_EXT)
  if (RUNNABLE.has(ext)) throw wrong(`".${ext}" is a file Windows runs, not a document`)
  if (write !== true) throw new TypeError('exports.format() wants write, the function that answers the bytes of the book')
  if (isFull(written, owner, id)) throw new RangeError(`exports.format(): an add-on has at most ${MOST_FORMATS} formats`)
  written.add(owner, id, { label: label as Words, icon, ext })
})

workerActs('importsAdd', (owner, spec: unknown) => {
  mustHave(owner, 'writing:write')
  const wrong = (why: string) => new TypeError(`imports.format(): ${why}`)
  if (!isRow(spec)) throw new TypeError('imports.format() wants a format: { ext, label, read }')
  const { ext, label, read, ...more } = spec
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw wrong(`a field "${stray}" that is not ext, label or read`)
  if (!isExtension(ext)) throw wrong(NO_EXT)
  if (!isLabel(label)) throw wrong(NO_LABEL)
  if (read !== true) throw new TypeError('imports.format() wants read, the function that answers the documents of a file')
  if (isFull(readable, owner, ext)) throw new RangeError(`imports.format(): an add-on has at most ${MOST_FORMATS} formats`)
  const before = importOf(ext)
  readable.add(owner, ext, { ext, label: label as Words })
  const holder = importOf(ext)!
  const tell = (id: string, text: string) => note(id, 'warn', 'register', `import "${ext}" ${text}`)
  if (holder.owner !== owner) tell(owner, `is taken by ${holder.id}, so ${owner}/${ext} does not get it`)
  else if (before && before.owner !== owner) tell(before.owner, `goes to ${owner}, switched on before it`)
})

/**
 * Who reads each extension: the program where it does, else the add-on that was switched on first. All their processes
 * start together, and the faster one must not win.
 */
function readers(): Entry<Read>[] {
  const order = switchOrder()
  const rank = ({ owner }: Entry<Read>) => owner === PROGRAM ? -1 : order.includes(owner) ? order.indexOf(owner) : Infinity
  const first = new Map<string, Entry<Read>>()
  for (const entry of readable.list()) {
    const holder = first.get(entry.value.ext)
    if (!holder || rank(entry) < rank(holder)) first.set(entry.value.ext, entry)
  }
  return [...first.values()]
}

export const formatOf = (id: unknown): Entry<Written> | null => written.list().find(entry => entry.id === id) ?? null
export const importOf = (ext: string): Entry<Read> | null => readers().find(entry => entry.value.ext === ext) ?? null
export const titleOf = (owner: string): string => manifestOf(owner)?.title ?? owner

/** Has all add-ons that write formats lay them, or a named one alone. */
export const learnFormats = (owner?: string): Promise<void> => learn(owner === undefined ? switchOrder() : [owner])
/** Has those that read documents say which. */
export const learnImports = (): Promise<void> => learn(switchOrder(), 'writing:write')

const shown = (owner: string, label: Words) => ({ owner, label: pick(label, settings.all().lang), title: titleOf(owner) })
/** The tiles of the export, and the kinds of file that come in, each as the windows draw them. */
export const formatEntries = () => written.list().map(({ id, owner, value: { icon, label } }) => label ? { id, icon, ...shown(owner, label) } : { id, icon })
export const importEntries = () => readers().map(({ owner, value: { ext, label } }) => label ? { ext, ...shown(owner, label) } : { ext })

/** Does a piece of work with an add-on's process. Where it fails, the add-on's own log says why. */
async function logged<T>(owner: string, failing: string, signal: AbortSignal | undefined, work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (fault) {
    if (signal?.aborted) note(owner, 'info', 'worker', `${failing}: the author gave it up`)
    else note(owner, 'error', 'worker', `${failing}: ${messageOf(fault)}`)
    throw fault
  }
}

async function reach(owner: string, need: Need, refused: string): Promise<void> {
  if (!canAsk(owner, need)) throw new Error(`addon "${owner}" may not ${refused} or has no worker.js`)
  await workerReady(owner)
}

/** Calls the function of a format. Nothing but the end of its process ends one that the author no longer waits for; the next call starts it again. */
async function call(owner: string, kind: 'format' | 'import', name: string, handed: object, signal?: AbortSignal, long?: Parameters<typeof workerCall>[5]): Promise<Plain> {
  signal?.throwIfAborted()
  const stop = () => stopWorker(owner)
  signal?.addEventListener('abort', stop)
  try {
    return await workerCall(owner, name, [handed], undefined, kind, long)
  } finally {
    signal?.removeEventListener('abort', stop)
  }
}

/** The bytes of a book in an add-on's format. Fails where it writes none. */
export const writeFormat = (owner: string, name: string, book: { documents: readonly object[] }, signal: AbortSignal): Promise<Uint8Array> =>
  logged(owner, `format "${name}" wrote no file`, signal, async () => {
    await reach(owner, 'writing:read', 'write a format now: it is switched off, does not read')
    if (!formatOf(`${owner}/${name}`)) throw new Error(`worker.js lays no format "${name}"`)
    return bytesOf(await call(owner, 'format', name, { ...book, documents: [] }, signal, { key: 'documents', items: book.documents }))
  })

export function bytesOf(answer: unknown): Uint8Array {
  const bytes = typeof answer === 'string' ? Buffer.from(answer)
    : answer instanceof ArrayBuffer ? new Uint8Array(answer)
    : ArrayBuffer.isView(answer) ? new Uint8Array(answer.buffer, answer.byteOffset, answer.byteLength) : null
  if (!bytes) throw new TypeError('write() answered no bytes: a string, an ArrayBuffer or a typed array')
  if (bytes.length > MOST_FILE) throw new RangeError(`write() answered ${bytes.length} bytes, and ${MOST_FILE} is the most one file holds`)
  return bytes
}

/** A document that an add-on read out of a file. */
export interface AddedDocument { title: string; role: Role | null; doc: Doc }

/** What an add-on reads out of a file. Fails where it reads nothing, or what no chapter can hold. */
export const readImport = (owner: string, ext: string, bytes: Uint8Array, signal?: AbortSignal): Promise<AddedDocument[]> =>
  logged(owner, `import ".${ext}" read no document`, signal, async () => {
    await reach(owner, 'writing:write', 'import now: it is switched off, does not write')
    if (!ownOf(readable, owner).some(({ name }) => name === ext)) throw new Error(`worker.js lays no import ".${ext}"`)
    return documentsOf(owner, await call(owner, 'import', ext, bytes, signal))
  })

const LINE_BREAK = /[\p{Zl}\p{Zp}\uFFFC]/u
const oneLine = (title: string): boolean => title.trim() === '' || (harmless(title, MOST_TITLE) && !LINE_BREAK.test(title))

/** What an add-on's reader answered, held to the form of chapters. One fault refuses the whole. */
export async function documentsOf(owner: string, answer: Plain): Promise<AddedDocument[]> {
  if (!Array.isArray(answer) || !answer.length) throw new TypeError('read() answered no documents: a list of { title, blocks, elements, role }')
  const documents: AddedDocument[] = []
  for (const [at, given] of answer.entries()) {
    documents.push(documentOf(owner, given, `read(): document ${at}`))
    // A whole novel is a while to read, and the windows ask for other things meanwhile.
    await setImmediate()
  }
  return documents
}

function documentOf(owner: string, given: unknown, here: string): AddedDocument {
  if (!isRow(given)) throw new TypeError(`${here} is not a document`)
  const { title: said, blocks, elements, role, ...more } = given
  const [stray] = Object.keys(more)
  if (stray !== undefined) throw new TypeError(`${here} carries a field "${stray}" that is not title, blocks, elements or role`)
  const title = said ?? ''
  if (typeof title !== 'string' || !oneLine(title)) throw new TypeError(`${here} has a title that is not one line of at most ${MOST_TITLE} characters`)
  if (role != null && !roleNamed(role)) throw new TypeError(`${here} has a role that is not prologue or epilogue`)
  const found = read({ format: FORMAT, blocks, elements })
  if ('error' in found) throw new TypeError(`${here} is no chapter: ${found.error.detail}`)
  // Asked of what was given: the reader drops a picture whose name it does not know.
  if ((blocks as Record<string, unknown>[]).some(({ image, rule, form }) => image != null || rule === true || form === 'table')) {
    throw new TypeError(`${here} carries a picture, a rule or a table: an import brings text and elements of the add-on's own kinds`)
  }
  const { doc } = found
  if (doc.elements) doc.elements = doc.elements.map(element => ({ ...element, data: ownData(owner, element, here) }))
  return { title: title.trim(), role: roleNamed(role), doc }
}

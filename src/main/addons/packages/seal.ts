import { createHash, createPublicKey, verify } from 'node:crypto'
import { isAddonId, type Manifest } from '../../../common/addons'
import { isRow, type Row } from '../../../common/row'
import { CODES } from './manifest'
import { isSafePath } from './places'

// A seal is a signed statement that travels in an archive: it names the add-on, its version, the platforms it is built for
// and every file with its checksum. Who signed it is vouched for by a key certificate beside it, and that by one of the
// roots this build trusts. A build asks for seals or does not; without that a `seal.json` is a file like any other.

/** The public keys this build trusts, each under its key id; and keys whose signatures no longer count. */
export const ROOTS: Record<string, string> = {}
export const REVOKED: string[] = []

export type Platform = 'android' | 'desktop'
export interface Seal { addon: string; version: string; platforms: Platform[]; files: Record<string, string> }
type Verdict<T = unknown> = ({ ok: true } & T) | { ok: false; code: string; reason: string }
type Opened = { doc: Row } | { reason: string }

export const sha256 = (bytes: Uint8Array): string => createHash('sha256').update(bytes).digest('hex')

/** The bytes of an unpadded base64url text, or null where it is not the one way to write them. */
export function decodeBase64Url(text: unknown): Buffer | null {
  if (typeof text !== 'string') return null
  const bytes = Buffer.from(text, 'base64url')
  return bytes.toString('base64url') === text ? bytes : null
}

/** The text of a document that is signed: one way to write each, after RFC 8785. Throws for what a signed document may not hold. */
export function canonical(value: unknown): string {
  if (typeof value === 'string' || typeof value === 'boolean' || Number.isSafeInteger(value)) return JSON.stringify(value)
  if (Array.isArray(value)) return `[${value.map(canonical).join()}]`
  if (isRow(value)) return `{${Object.keys(value).sort().map(key => `${JSON.stringify(key)}:${canonical(value[key])}`).join()}}`
  throw new TypeError('a signed document holds only strings, safe integers, booleans, lists and objects')
}

function canonicalOf(doc: Row): Buffer | null {
  try {
    return Buffer.from(canonical(doc))
  } catch {
    return null
  }
}

/** What a key is called: the beginning of its checksum. Null for no key. */
export function keyId(key: unknown): string | null {
  const bytes = decodeBase64Url(key)
  return bytes?.length === 32 ? sha256(bytes).slice(0, 16) : null
}

/** Whether this key signed the document. */
export function signed(key: unknown, doc: Row, signature: unknown): boolean {
  const bytes = decodeBase64Url(signature)
  const text = canonicalOf(doc)
  if (!keyId(key) || bytes?.length !== 64 || !text) return false
  try {
    return verify(null, text, createPublicKey({ format: 'jwk', key: { kty: 'OKP', crv: 'Ed25519', x: key as string } }), bytes)
  } catch {
    return false
  }
}

const matches = (form: RegExp) => (value: unknown): boolean => typeof value === 'string' && form.test(value)
const isKeyId = matches(/^[0-9a-f]{16}$/)
const isTime = matches(/^\d{4}-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])T([01]\d|2[0-3]):[0-5]\d:[0-5]\dZ$/)
const isUuid = matches(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)
const isChecksum = matches(/^[0-9a-f]{64}$/)
const isShortName = (value: unknown): boolean => typeof value === 'string' && value !== '' && [...value].length <= 64

/** Files that systems write into folders by themselves, at any depth; no seal names them. */
const isSystemFile = (path: string): boolean => /(^|\/)(thumbs\.db|desktop\.ini|\.ds_store|\._[^/]*)$/i.test(path)
const isSealable = (path: string): boolean => isSafePath(path) && path.toLowerCase() !== 'seal.json' && !isSystemFile(path)

const FORMS: Record<string, Record<string, (value: any) => boolean>> = {
  'calvenor.key': {
    kid: isKeyId,
    issued: isTime,
    pub: value => keyId(value) !== null,
    root: isKeyId,
    may: value => Array.isArray(value) && value.length > 0 && value.every(type => typeof type === 'string'),
  },
  'calvenor.seal': {
    kid: isKeyId,
    issued: isTime,
    addon: value => typeof value === 'string' && isAddonId(value),
    version: matches(/^\d+\.\d+\.\d+$/),
    partner: value => isRow(value) && isUuid(value.account) && isShortName(value.name),
    platforms: value => Array.isArray(value) && ['android', 'desktop', 'android,desktop'].includes(value.join()),
    files: value => isRow(value) && Object.hasOwn(value, 'addon.json') && Object.entries(value).every(([path, sum]) => isSealable(path) && isChecksum(sum)),
  },
}

/** The first thing about a document that has not the form of its type, or null. */
function formProblem(doc: unknown, type: keyof typeof FORMS): string | null {
  if (!isRow(doc)) return 'it is not an object'
  if (doc.type !== type) return `its type is ${JSON.stringify(doc.type)}, not ${type}`
  if (doc.v !== 1) return `format version ${JSON.stringify(doc.v)} is unknown here`
  const field = Object.keys(FORMS[type]).find(name => !Object.hasOwn(doc, name) || !FORMS[type][name](doc[name]))
  return field === undefined ? null : `field ${field} does not have its form`
}

const hasExactly = (value: unknown, ...names: string[]): value is Row =>
  isRow(value) && Object.keys(value).length === names.length && names.every(name => Object.hasOwn(value, name))

/** The document in an envelope, or the first reason not to believe it. A document nobody trusted has signed is not read for its fields. */
function openEnvelope(envelope: unknown, type: keyof typeof FORMS): Opened {
  if (!hasExactly(envelope, 'doc', 'sig', 'key') || !hasExactly(envelope.key, 'doc', 'sig') || !isRow(envelope.doc)) {
    return { reason: 'the envelope does not hold exactly doc, sig and key' }
  }
  const { doc, sig, key: { doc: certificate, sig: vouched } } = envelope as { doc: Row; sig: unknown; key: Row }
  const malformed = formProblem(certificate, 'calvenor.key')
  if (malformed) return { reason: `the key certificate is malformed: ${malformed}` }
  const key = certificate as { kid: string; pub: string; root: string; may: string[] }
  const root = Object.hasOwn(ROOTS, key.root) ? ROOTS[key.root] : null
  if (root === null || keyId(root) !== key.root) return { reason: `root ${key.root} is not trusted by this build` }
  if (!signed(root, certificate as Row, vouched)) return { reason: 'the root did not sign this key certificate' }
  if (keyId(key.pub) !== key.kid) return { reason: 'the key certificate names a kid that is not its key\'s' }
  if (REVOKED.includes(key.kid)) return { reason: `key ${key.kid} is revoked` }
  if (!key.may.includes(doc.type as string)) return { reason: `key ${key.kid} may not sign ${doc.type}` }
  if (doc.kid !== key.kid) return { reason: 'the document names another key than its certificate' }
  if (!canonicalOf(doc)) return { reason: 'the document holds a null, a fraction or an unsafe integer' }
  if (!signed(key.pub, doc, sig)) return { reason: 'the signature does not hold for this document' }
  const problem = formProblem(doc, type)
  return problem ? { reason: `the document is malformed: ${problem}` } : { doc }
}

/** What a stranger puts where a word belongs may be nothing one can say, or have no end. */
function openSeal(bytes: Uint8Array | null): Opened {
  try {
    return openEnvelope(parsed(bytes), 'calvenor.seal')
  } catch {
    return { reason: 'it cannot be read' }
  }
}

function parsed(bytes: Uint8Array | null): unknown {
  try {
    return JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes ?? undefined))
  } catch {
    return null
  }
}

/** Whether an archive is what its seal says. Its files are named from the add-on's root on; a link has no bytes. */
export function checkArchive(files: Map<string, Uint8Array | null>, platform: Platform): Verdict<{ seal: Seal }> {
  if (!files.has('seal.json')) return { ok: false, code: CODES.noSeal, reason: 'there is no seal.json beside addon.json' }
  const opened = openSeal(files.get('seal.json')!)
  if ('reason' in opened) return { ok: false, code: CODES.seal, reason: `seal: ${opened.reason}` }
  const seal = opened.doc as unknown as Seal
  const difference = differenceIn(files, seal.files)
  if (difference) return { ok: false, code: CODES.files, reason: difference }
  if (!seal.platforms.includes(platform)) return { ok: false, code: CODES.platform, reason: `the seal does not name the platform ${platform}` }
  return { ok: true, seal }
}

function differenceIn(files: Map<string, Uint8Array | null>, sealed: Record<string, string>): string | null {
  for (const [path, bytes] of files) {
    if (path === 'seal.json' || isSystemFile(path)) continue
    if (!Object.hasOwn(sealed, path)) return `${path} is not in the seal`
    if (!bytes) return `${path} is not a file`
  }
  for (const [path, sum] of Object.entries(sealed)) {
    const bytes = files.get(path)
    if (!bytes) return `${path} is missing`
    if (sha256(bytes) !== sum) return `${path} was changed`
  }
  return null
}

/** Whether a seal that held is this add-on's, in this version. */
export function sealFits({ addon, version }: Seal, manifest: Manifest): Verdict {
  if (addon !== manifest.id) return { ok: false, code: CODES.seal, reason: `the seal is for ${addon}, not ${manifest.id}` }
  if (version !== manifest.version) return { ok: false, code: CODES.seal, reason: `the seal is for version ${version}, not ${manifest.version}` }
  return { ok: true }
}

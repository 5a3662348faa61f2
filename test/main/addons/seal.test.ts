/*
 * Signs add-on archives with keys made for this run and checks which of them inspect() takes in.
 * sealed() builds two signed documents: a certificate for the signer's key, signed by the root,
 * and a seal over the files, signed by the signer. Each refused case bends one part of this and
 * names the code expected for it. ROOTS and REVOKED are shared with the code under test, so they
 * are put back after each test.
 */
import assert from 'node:assert/strict'
import { generateKeyPairSync, sign } from 'node:crypto'
import { afterEach, test } from 'node:test'
import { inspect } from '../../../src/main/addons/packages'
import { canonical, decodeBase64Url, keyId, REVOKED, ROOTS, sha256 } from '../../../src/main/addons/packages/seal'
import { archive, codeOf, manifest, openShelf } from './room'

type Key = ReturnType<typeof newKey>
function newKey() {
  const { publicKey, privateKey } = generateKeyPairSync('ed25519')
  const pub = publicKey.export({ format: 'jwk' }).x!
  // Ed25519 does its own hashing, so sign() gets null for the algorithm. What is signed is the
  // canonical form, not the JSON text that ends up in the archive.
  return { pub, id: keyId(pub)!, sign: (doc: object) => sign(null, Buffer.from(canonical(doc)), privateKey).toString('base64url') }
}

const root = newKey()
const signer = newKey()
const issued = '2026-10-11T09:30:00Z'
/**
 * Has to equal byte for byte what archive() writes as addon.json, since its hash goes into the
 * seal; both come from manifest() without changed fields.
 */
const json = JSON.stringify(manifest())

/** A seal over an archive of two files; `doc` and `key` change what is signed. */
function sealed(doc: object = {}, key: object = {}, by: Key = signer, vouching: Key = root): string {
  // `key` is spread last and so wins over the defaults. The certificate goes on naming signer and
  // root even when `by` or `vouching` is another key, which gives a signature that does not belong
  // to the name.
  const certificate = { type: 'calvenor.key', v: 1, kid: signer.id, issued, pub: signer.pub, root: root.id, may: ['calvenor.seal'], ...key }
  const seal = {
    type: 'calvenor.seal', v: 1, kid: signer.id, issued, addon: 'maps.atlas', version: '1.0.0', platforms: ['android', 'desktop'],
    partner: { account: '00000000-0000-4000-8000-000000000000', name: 'A. Thor' }, files: { 'addon.json': sha256(Buffer.from(json)), 'addon.js': sha256(Buffer.from('// Atlas')) }, ...doc,
  }
  return JSON.stringify({ doc: seal, sig: by.sign(seal), key: { doc: certificate, sig: vouching.sign(certificate) } })
}

afterEach(() => {
  delete ROOTS[root.id]
  // The array is emptied in place, because the code under test holds the same one.
  REVOKED.length = 0
})

test('a build that asks for seals takes in only what a trusted key has signed, to the last byte', async () => {
  const shelf = openShelf({ seals: true })
  const look = async (files: Record<string, string | null>) => {
    const answer = await inspect(shelf.lay('a.zip', archive({}, files)), null)
    return 'offer' in answer ? answer.offer.sealed : codeOf(answer)
  }
  assert.equal(await look({ 'seal.json': sealed() }), 'CX022', 'no root is trusted yet')
  ROOTS[root.id] = root.pub
  const other = newKey()
  // CX021 stands for a missing seal.json, whose name is matched with its case; CX023 for files
  // that differ from the sealed list; CX028 for a seal without desktop among its platforms; CX022
  // for a seal or certificate that does not hold.
  const cases: [what: string, files: Record<string, string | null>, answer: true | string][] = [
    ['whole', { 'seal.json': sealed() }, true],
    ['with a system\'s own files', { 'seal.json': sealed(), 'a/.DS_Store': 'x', '._b': 'x' }, true],
    ['without a seal', { 'Seal.json': sealed() }, 'CX021'],
    ['changed', { 'seal.json': sealed(), 'addon.js': '// Atlas!' }, 'CX023'],
    ['with more', { 'seal.json': sealed(), 'x.js': '' }, 'CX023'],
    ['with less', { 'seal.json': sealed(), 'addon.js': null }, 'CX023'],
    ['for a telephone', { 'seal.json': sealed({ platforms: ['android'] }) }, 'CX028'],
    ['in no order', { 'seal.json': sealed({ platforms: ['desktop', 'android'] }) }, 'CX022'],
    ['of another version', { 'seal.json': sealed({ version: '1.0.1' }) }, 'CX022'],
    ['of another add-on', { 'seal.json': sealed({ addon: 'maps.globe' }) }, 'CX022'],
    ['of a later form', { 'seal.json': sealed({ v: 2 }) }, 'CX022'],
    ['signed by another', { 'seal.json': sealed({}, {}, other) }, 'CX022'],
    ['vouched for by another', { 'seal.json': sealed({}, {}, signer, other) }, 'CX022'],
    ['by a key for other things', { 'seal.json': sealed({}, { may: ['calvenor.list'] }) }, 'CX022'],
    ['by a key of another name', { 'seal.json': sealed({}, { kid: other.id }) }, 'CX022'],
    ['in disorder', { 'seal.json': '{}' }, 'CX022'],
    ['of a type that has no words', { 'seal.json': sealed({ type: { toString: 1 } }) }, 'CX022'],
    ['of a type without end', { 'seal.json': `{"doc":{},"sig":"","key":{"sig":"","doc":{"type":${'['.repeat(1e5)}${']'.repeat(1e5)}}}}` }, 'CX022'],
  ]
  for (const [what, files, answer] of cases) assert.equal(await look(files), answer, what)
  // The root is still in ROOTS, so the seal that passed as the first case now fails through the
  // signer's id alone.
  REVOKED.push(signer.id)
  assert.equal(await look({ 'seal.json': sealed() }), 'CX022', 'revoked')
})

test('what is signed is written in one way alone', () => {
  assert.equal(canonical({ b: [1, true], a: 'ü"\n' }), '{"a":"ü\\"\\n","b":[1,true]}')
  // 2 ** 53 is the first whole number past the safe range, where two different numbers can no
  // longer be told apart.
  for (const value of [null, 1.5, 2 ** 53, { a: undefined }]) assert.throws(() => canonical(value), TypeError)
  // AA and AB would both decode to one zero byte, as the last four bits are left over; only the
  // spelling with those bits at zero is taken. Padding, the + and / alphabet and a lone character,
  // which holds 6 bits, give null.
  assert.deepEqual([decodeBase64Url('AA'), decodeBase64Url(''), ...['AB', 'AA==', '+/+/', 'A'].map(decodeBase64Url)], [Buffer.of(0), Buffer.of(), null, null, null, null])
})

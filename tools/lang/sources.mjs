// The word lists that the language packages are made of: two of them come as Debian packages, the spelling's with npm.
import { spawnSync } from 'node:child_process'
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { ROOT } from '../ready.mjs'

/** A file of a Debian package: as it is installed here, else out of the package, fetched for the moment. */
function debian(name, ...files) {
  if (files.every(file => existsSync(file))) return files.map(file => readFileSync(file, 'utf8'))
  return unpacked(name, folder => files.map(file => readFileSync(join(folder, file), 'utf8')))
}

/** The bytes of every file of a Debian package whose path a form matches. */
export const debianFiles = (name, path) => unpacked(name, folder => readdirSync(folder, { recursive: true }).filter(file => path.test(file)).sort().map(file => readFileSync(join(folder, file))))

/** The lists of SCOWL, by kind and size, as pairs of name and text. */
export const scowl = () => unpacked('scowl', folder => {
  const lists = join(folder, 'usr/share/dict/scowl')
  return readdirSync(lists).sort().map(name => [name, readFileSync(join(lists, name), 'utf8')])
})

/** What `read` makes of a Debian package laid out in a folder, which goes again. */
function unpacked(name, read) {
  const folder = mkdtempSync(join(tmpdir(), 'packs-'))
  const run = (command, ...args) => spawnSync(command, args, { cwd: folder, stdio: 'ignore' }).status === 0
  try {
    if (!run('apt-get', 'download', name)) { run('apt-get', 'update'); run('apt-get', 'download', name) }
    const [archive] = readdirSync(folder)
    if (!archive || !run('dpkg-deb', '-x', archive, '.')) throw new Error(`the Debian package ${name} cannot be had: install it, then try again`)
    return read(folder)
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
}

const CLASSES = ['noun', 'verb', 'adj', 'adv']

export const dingText = () => debian('trans-de-en', '/usr/share/trans/de-en')[0]

/** By word class, the file of all its words and the list of forms that follow no rule. */
export function wordnet() {
  const texts = debian('wordnet-base', ...CLASSES.flatMap(kind => [`/usr/share/wordnet/data.${kind}`, `/usr/share/wordnet/${kind}.exc`]))
  return Object.fromEntries(CLASSES.map((kind, at) => [kind, { data: texts[2 * at], exceptions: texts[2 * at + 1] }]))
}

/** The Hunspell files of a language, as bytes, with their licence. */
export function spelling(name) {
  const file = which => readFileSync(join(ROOT, 'node_modules', name, which))
  return { aff: file('index.aff'), dic: file('index.dic'), license: file('license').toString('utf8').trim() }
}

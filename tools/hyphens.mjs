// Makes the hyphenation dictionaries that Chromium reads out of the pattern lists of the TeX world:
//   node tools/hyphens.mjs <folder of hyph-*.pat.txt and hyph-*.hyp.txt> <tag…>
// They lie in `src/lang/hyphens` beside their licences and change only with the patterns.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const OUT = join(dirname(dirname(fileURLToPath(import.meta.url))), 'src/lang/hyphens')

const lines = file => existsSync(file) ? readFileSync(file, 'utf8').split(/\s+/).filter(Boolean) : []

/** A pattern such as `.ab1a` as its letters and the value of each gap: before the first, between them, behind the last. */
function patternOf(text) {
  const letters = []
  const gaps = [0]
  for (const sign of text) {
    if (/\d/.test(sign)) gaps[gaps.length - 1] = Number(sign)
    else { letters.push(sign); gaps.push(0) }
  }
  return { letters, gaps }
}

/** An exception such as `ta-ble` as the pattern of the whole word that no other overrules. */
const exceptionOf = word => patternOf(`.${word.replace(/(\p{L})(-?)(?=\p{L})/gu, (_, letter, hyphen) => letter + (hyphen ? 9 : 8))}.`)

const bitsFor = most => Math.ceil(Math.log2(most + 1))

/**
 * The patterns as one trie in a flat table. An entry holds three numbers in its bits: the letter that leads here, the
 * node it leads to, and the gap values that the node standing at this place of the table gives. Equal branches are one.
 */
function dictionary(patterns) {
  const letters = [...new Set(patterns.flatMap(pattern => pattern.letters))].filter(letter => letter !== '.').sort()
  const codes = new Map([['.', 0], ...letters.map((letter, at) => [letter, at + 1])])

  const values = new Map([['', 0]])
  const root = { next: new Map(), gives: '' }
  for (const pattern of patterns) {
    let node = root
    for (const letter of pattern.letters) {
      const code = codes.get(letter)
      if (!node.next.has(code)) node.next.set(code, { next: new Map(), gives: '' })
      node = node.next.get(code)
    }
    node.gives = pattern.gaps.slice(pattern.gaps.findIndex(Boolean)).join()
    if (!values.has(node.gives)) values.set(node.gives, values.size)
  }

  const nodes = new Map()
  const merged = node => {
    for (const [code, child] of node.next) node.next.set(code, merged(child))
    const shape = `${node.gives}|${[...node.next].sort(([a], [b]) => a - b).map(([code, { number }]) => `${code}:${number}`)}`
    if (!nodes.has(shape)) nodes.set(shape, Object.assign(node, { number: nodes.size }))
    return nodes.get(shape)
  }
  merged(root)

  // Each node takes a place of its own such that the places of its letters, counted from there, are free.
  const edges = []
  const taken = new Set()
  const [first, ...others] = [...nodes.values()].sort((a, b) => (b === root) - (a === root) || b.next.size - a.next.size)
  let free = 1
  let edged = 1
  for (const node of [first, ...others]) {
    while (taken.has(free)) free++
    while (edges[edged]) edged++
    node.place = node === root ? 0 : node.next.size ? Math.max(free, edged - Math.max(...node.next.keys())) : free
    while (taken.has(node.place) || [...node.next.keys()].some(code => edges[node.place + code])) node.place++
    taken.add(node.place)
    for (const [code, child] of node.next) edges[node.place + code] = { code, child }
  }

  const size = Math.max(edges.length, ...taken) + letters.length + 1
  const codeBits = bitsFor(letters.length)
  const valueShift = codeBits + bitsFor(size)
  if (valueShift + bitsFor(values.size) > 32) throw new Error('too many patterns for one table')
  const table = new Uint32Array(size)
  edges.forEach(({ code, child }, at) => { table[at] = child.place * 2 ** codeBits + code })
  for (const node of nodes.values()) table[node.place] += values.get(node.gives) * 2 ** valueShift

  const alphabet = letters.flatMap(letter => {
    const capital = letter.toUpperCase()
    return [letter, ...(capital.length === 1 && capital !== letter ? [capital] : [])].map(form => form.codePointAt(0) * 2 ** 11 + codes.get(letter))
  }).sort((a, b) => a - b)

  const pool = []
  const gives = [...values.keys()].map(value => {
    const gaps = value ? value.split(',').map(Number) : []
    const length = gaps.findLastIndex(Boolean) + 1
    const entry = length * 2 ** 26 + (gaps.length - length) * 2 ** 20 + pool.length
    pool.push(...gaps.slice(0, length))
    return entry
  })

  const words = numbers => Buffer.from(Uint32Array.from(numbers).buffer)
  const parts = [
    words([1, alphabet.length, ...alphabet]),
    words([0, 2 ** codeBits - 1, codeBits, 2 ** valueShift - 2 ** codeBits, valueShift, size, ...table]),
    words([0, gives.length, 16 + 4 * gives.length, pool.length, ...gives]),
  ]
  const starts = [24, 24 + parts[0].length, 24 + parts[0].length + parts[1].length]
  const whole = starts[2] + parts[2].length + pool.length
  return Buffer.concat([words([0x62AD7968, 0, ...starts, whole]), ...parts, Buffer.from(pool)])
}

const [folder, ...tags] = process.argv.slice(2)
mkdirSync(OUT, { recursive: true })
for (const tag of tags) {
  const patterns = [...lines(join(folder, `hyph-${tag}.pat.txt`)).map(patternOf), ...lines(join(folder, `hyph-${tag}.hyp.txt`)).map(exceptionOf)]
  if (!patterns.length) throw new Error(`no patterns for ${tag}`)
  const made = dictionary(patterns)
  writeFileSync(join(OUT, `hyph-${tag}.hyb`), made)
  console.log(`${tag}: ${patterns.length} patterns, ${made.length} bytes`)
}

// Small dictionaries for tests, in the very bytes a package carries.

interface Node { arcs: Map<number, { final: boolean; to: Node }> }

const node = (): Node => ({ arcs: new Map() })

/** An automaton that stores these sequences of bytes. The most frequent labels stand in the mapping. */
export function automaton(sequences: (string | Uint8Array)[], { numbers = false, mapped = 'eanrt' } = {}): Uint8Array {
  const root = node()
  for (const sequence of sequences) {
    const bytes = Buffer.from(sequence as string)
    let at = root
    bytes.forEach((byte, place) => {
      if (!at.arcs.has(byte)) at.arcs.set(byte, { final: false, to: node() })
      const arc = at.arcs.get(byte)!
      arc.final ||= place === bytes.length - 1
      at = arc.to
    })
  }
  const labels = Buffer.from(`\0${mapped}`)
  const out: number[] = []
  const lead = numbers ? [0x81, 0x01] : []
  // Each goto takes four bytes, padded, so that places are known before what lies there is written.
  const goto = (place: number, target: number) => [0, 7, 14, 21].forEach((shift, step) => { out[place + step] = target >> shift & 0x7f | (step < 3 ? 0x80 : 0) })

  const lay = (of: Node): number => {
    const start = out.length
    out.push(...lead)
    const open: [number, Node][] = []
    const arcs = [...of.arcs]
    // The node laid right behind this one is the first child that has arcs.
    const next = arcs.findIndex(([, { to }]) => to.arcs.size > 0)
    arcs.forEach(([byte, { final, to }], place) => {
      const label = Math.max(0, labels.indexOf(byte, 1))
      out.push((place === next ? 0x80 : 0) | (place === arcs.length - 1 ? 0x40 : 0) | (final ? 0x20 : 0) | label)
      if (!label) out.push(byte)
      if (place === next) return
      if (to.arcs.size) open.push([out.length, to])
      out.push(0x80, 0x80, 0x80, 0)
    })
    if (next >= 0) lay(arcs[next][1].to)
    for (const [place, to] of open) goto(place, lay(to))
    return start
  }
  out.push(...lead, 0x40, 0x5e, 0x80, 0x80, 0x80, 0)
  const first = out.length - 4
  goto(first, lay(root))
  return Uint8Array.from([0x5c, 0x66, 0x73, 0x61, 0xc6, numbers ? 1 : 0, 0, labels.length, ...labels, ...out])
}

/** What turns a key into a text: how many bytes of its end go, and what is put on. */
export function coded(key: string, text: string): string {
  const [from, to] = [Buffer.from(key), Buffer.from(text)]
  let same = 0
  while (same < from.length && same < to.length && from[same] === to[same]) same++
  return Buffer.concat([Buffer.of(0x41 + from.length - same), to.subarray(same)]).toString('latin1')
}

const latin = (text: string) => Buffer.from(text).toString('latin1')

/** The dictionary of these readings, each `form lemma tag`. */
export const dictionary = (rows: string[], sep = '_', freq = ''): Uint8Array => automaton(rows.map(row => {
  const [form, lemma, tag] = row.split(' ')
  return Buffer.from([latin(form), coded(form, lemma), tag + freq].join(sep), 'latin1')
}))

/** The synthesiser of the same rows. */
export const synthesiser = (rows: string[], sep = '_'): Uint8Array => automaton(rows.map(row => {
  const [form, lemma, tag] = row.split(' ')
  return Buffer.from(`${latin(`${lemma}|${tag}`)}${sep}${coded(`${lemma}|${tag}`, form)}`, 'latin1')
}))

// Writes a dictionary as the compact automaton that the language check walks where it lies. Texts are handled as
// one character a byte, so that they sort and cut by bytes.
const MAGIC = [0x5C, 0x66, 0x73, 0x61, 0xC6, 0, 0]
const NEXT = 0x80
const LAST = 0x40
const FINAL = 0x20
const LABELS = 32
/** How many of the nodes that most others point to lie in front, where their address is short. */
const FRONT = 3000

export const bytesOf = text => Buffer.from(text, 'utf8').toString('latin1')

/**
 * How `to` is written when its reader knows `from`: a letter for the bytes to cut off its end, then what is appended.
 * The letter must never be the separator, so where it would be, one byte more is cut and appended again.
 */
export function ending(from, to, separator) {
  let same = 0
  while (same < from.length && same < to.length && from[same] === to[same]) same++
  let cut = from.length - same
  if (0x41 + cut === separator) { cut++; same = Math.max(0, same - 1) }
  return cut < 255 ? String.fromCharCode((0x41 + cut) % 256) + to.slice(same) : `@${to}`
}

/**
 * An automaton in the making. Equal branches are one node; a node is its arcs as a flat list of label (with 256 added
 * where a sequence ends there) and target.
 */
export function automaton() {
  const nodes = [[]]
  const known = new Map()

  /** The node with these arcs, made where there is none. Its key is the arcs as signs of 16 bits, which makes the shortest text. */
  function node(arcs) {
    let key = ''
    for (let at = 0; at < arcs.length; at += 2) key += String.fromCharCode(arcs[at], arcs[at + 1] >>> 16, arcs[at + 1] & 0xFFFF)
    if (!known.has(key)) known.set(key, nodes.push(arcs) - 1)
    return known.get(key)
  }

  /** The node from which the sorted texts `from` to `to` can be read on from `depth`; `ends` names where each leads on. */
  function grown(texts, ends, from, to, depth) {
    const arcs = []
    while (from < to) {
      const label = texts[from].charCodeAt(depth)
      let behind = from + 1
      while (behind < to && texts[behind].charCodeAt(depth) === label) behind++
      const stops = texts[from].length === depth + 1
      const next = stops ? from + 1 : from
      arcs.push(stops && !ends ? label + 256 : label, next < behind ? grown(texts, ends, next, behind, depth + 1) : stops && ends ? ends[from] : 0)
      from = behind
    }
    return node(arcs)
  }

  return {
    /** The node below which exactly these texts stand. */
    set: texts => { const sorted = [...new Set(texts)].sort(); return grown(sorted, null, 0, sorted.length, 0) },
    /** The finished bytes: each text leads on to its node. No text may begin another. */
    write(entries) {
      const texts = [...entries.keys()].sort()
      const root = grown(texts, texts.map(text => entries.get(text)), 0, texts.length, 0)
      return laid(nodes, root)
    },
  }
}

/** The nodes in the order in which they lie: much-used ones first, and each followed by one it leads to where that is still free. */
function ordered(nodes, root) {
  const uses = new Uint32Array(nodes.length)
  const reached = new Uint8Array(nodes.length)
  const open = [root]
  reached[root] = 1
  while (open.length) {
    const arcs = nodes[open.pop()]
    for (let at = 1; at < arcs.length; at += 2) {
      const target = arcs[at]
      uses[target]++
      if (target && !reached[target]) { reached[target] = 1; open.push(target) }
    }
  }
  const byUse = []
  for (let at = 1; at < nodes.length; at++) if (reached[at]) byUse.push(at)
  byUse.sort((a, b) => uses[b] - uses[a] || a - b)

  const placed = new Uint8Array(nodes.length)
  const order = []
  const front = new Set(byUse.slice(0, FRONT))
  for (const seed of byUse) {
    const inFront = order.length < FRONT
    for (let at = seed; at && !placed[at];) {
      placed[at] = 1
      order.push(at)
      const arcs = nodes[at]
      let best = 0
      for (let arc = 1; arc < arcs.length; arc += 2) {
        const target = arcs[arc]
        if (target && !placed[target] && (!inFront || front.has(target)) && (!best || uses[target] < uses[best])) best = target
      }
      at = best
    }
  }
  return order
}

const width = number => number < 0x80 ? 1 : number < 0x4000 ? 2 : number < 0x200000 ? 3 : 4

function laid(nodes, root) {
  const order = ordered(nodes, root)
  const counts = new Uint32Array(256)
  for (const at of order) for (let arc = 0; arc < nodes[at].length; arc += 2) counts[nodes[at][arc] & 255]++
  const common = [...counts.keys()].filter(label => counts[label]).sort((a, b) => counts[b] - counts[a] || a - b).slice(0, LABELS - 1)
  const indices = new Uint8Array(256)
  common.forEach((label, at) => { indices[label] = at + 1 })

  // The first node only leads to the root. Addresses are as long as they must be, so they are reckoned until they hold.
  const places = new Uint32Array(nodes.length)
  let size = 0
  for (let moved = true; moved;) {
    moved = false
    let place = 2 + width(places[root])
    order.forEach((at, n) => {
      if (places[at] !== place) { places[at] = place; moved = true }
      const arcs = nodes[at]
      for (let arc = 0; arc < arcs.length; arc += 2) {
        const target = arcs[arc + 1]
        place += (indices[arcs[arc] & 255] ? 1 : 2) + (target && target === order[n + 1] ? 0 : width(places[target]))
      }
    })
    size = place
  }

  const out = Buffer.alloc(MAGIC.length + 1 + LABELS + size)
  let end = 0
  const byte = value => { out[end++] = value }
  const number = value => { for (; value > 0x7F; value >>>= 7) byte(value & 0x7F | 0x80); byte(value) }
  for (const value of [...MAGIC, LABELS, 0, ...common, ...Array(LABELS - 1 - common.length).fill(0)]) byte(value)
  byte(LAST); byte(0); number(places[root])
  order.forEach((at, n) => {
    const arcs = nodes[at]
    for (let arc = 0; arc < arcs.length; arc += 2) {
      const label = arcs[arc] & 255
      const target = arcs[arc + 1]
      const next = target !== 0 && target === order[n + 1]
      byte((next ? NEXT : 0) | (arc + 2 === arcs.length ? LAST : 0) | (arcs[arc] > 255 ? FINAL : 0) | indices[label])
      if (!indices[label]) byte(label)
      if (!next) number(places[target])
    }
  })
  if (end !== out.length) throw new Error('the automaton does not fill its bytes')
  return out
}

// Learns a maximum-entropy model: for each feature, what it weighs for each outcome it was seen with. The weights are
// driven towards nothing, so that only what tells something stays.

/**
 * `size` examples, each read by `at(no)`: its features as names and its outcome as a number. A feature seen less than
 * `least` times is passed over.
 */
export function examples(size, at, least) {
  // Counted under a number of their own, since most names come once and would fill the memory.
  const counts = new Uint8Array(2 ** 27)
  for (let no = 0; no < size; no++) for (const name of at(no).features) { const slot = hash(name); if (counts[slot] < 255) counts[slot]++ }
  const names = new Map()
  const starts = new Uint32Array(size + 1)
  let features = new Uint32Array(size * 24)
  const outcomes = new Uint8Array(size)
  let end = 0
  for (let no = 0; no < size; no++) {
    const one = at(no)
    if (end + one.features.length > features.length) { const more = new Uint32Array(features.length * 2); more.set(features); features = more }
    for (const name of one.features) {
      if (counts[hash(name)] < least) continue
      let number = names.get(name)
      if (number === undefined) names.set(name, number = names.size)
      features[end++] = number
    }
    outcomes[no] = one.outcome
    starts[no + 1] = end
  }
  return { size, names, starts, features, outcomes }
}

function hash(text) {
  let value = 0x811c9dc5
  for (let at = 0; at < text.length; at++) value = Math.imul(value ^ text.charCodeAt(at), 0x01000193)
  return (value ^ value >>> 15) & 2 ** 27 - 1
}

/** By feature, the outcomes it was seen with: `first[f]` to `first[f + 1]` in `outs`. */
function seenWith({ size, names, starts, features, outcomes }, kinds) {
  const seen = new Uint8Array(names.size * kinds)
  for (let no = 0; no < size; no++) for (let at = starts[no]; at < starts[no + 1]; at++) seen[features[at] * kinds + outcomes[no]] = 1
  const first = new Uint32Array(names.size + 1)
  const outs = []
  for (let feature = 0; feature < names.size; feature++) {
    for (let kind = 0; kind < kinds; kind++) if (seen[feature * kinds + kind]) outs.push(kind)
    first[feature + 1] = outs.length
  }
  return { first, outs: Uint8Array.from(outs) }
}

/** A shuffle that comes out the same each time. */
function shuffled(size, seed) {
  const order = Uint32Array.from({ length: size }, (_, at) => at)
  let state = seed
  for (let at = size - 1; at > 0; at--) {
    state = Math.imul(state, 1664525) + 1013904223 | 0
    const other = (state >>> 0) % (at + 1)
    ;[order[at], order[other]] = [order[other], order[at]]
  }
  return order
}

/** How far one example moves a weight at first. */
const PACE = 0.1
/** Weights are rounded to this, which packs them small. */
const STEP = 1 / 16

/**
 * So many weights, and what moves one of them against a slope. It follows the regularised leader: each weight has a step of its
 * own, one that tells less than `thrift` is nothing, and `ease` keeps the others small.
 */
function leader(size, { thrift, ease }) {
  const [drift, spread, weights] = [1, 2, 3].map(() => new Float64Array(size))
  const follow = (at, slope) => {
    if (slope < 1e-5 && slope > -1e-5) return
    const before = spread[at]
    const after = before + slope * slope
    drift[at] += slope - (Math.sqrt(after) - Math.sqrt(before)) / PACE * weights[at]
    spread[at] = after
    const pull = drift[at]
    weights[at] = Math.abs(pull) <= thrift ? 0 : -(pull - Math.sign(pull) * thrift) / (Math.sqrt(after) / PACE + ease)
  }
  return { weights, follow }
}

/** What each feature weighs for the outcomes it was seen with. */
export function learnt(data, kinds, how) {
  const { first, outs } = seenWith(data, kinds)
  const { weights, follow } = leader(outs.length, how)
  const chances = new Float64Array(kinds)
  const { starts, features, outcomes } = data
  for (let round = 0; round < how.rounds; round++) {
    for (const no of shuffled(data.size, round + 1)) {
      chances.fill(0)
      for (let at = starts[no]; at < starts[no + 1]; at++) {
        const feature = features[at]
        for (let entry = first[feature]; entry < first[feature + 1]; entry++) chances[outs[entry]] += weights[entry]
      }
      let most = -Infinity
      for (let kind = 0; kind < kinds; kind++) if (chances[kind] > most) most = chances[kind]
      let total = 0
      for (let kind = 0; kind < kinds; kind++) total += chances[kind] = Math.exp(chances[kind] - most)
      for (let kind = 0; kind < kinds; kind++) chances[kind] /= total
      chances[outcomes[no]] -= 1
      for (let at = starts[no]; at < starts[no + 1]; at++) {
        const feature = features[at]
        for (let entry = first[feature]; entry < first[feature + 1]; entry++) follow(entry, chances[outs[entry]])
      }
    }
  }
  return { first, outs, weights }
}

/**
 * Learns what speaks for the second of two outcomes: by feature its weight. Each row is its features, the outcome, and how
 * much is known to speak for the second one beforehand.
 */
export function between(rows, how) {
  const counts = new Map()
  for (const { features } of rows) for (const name of features) counts.set(name, (counts.get(name) ?? 0) + 1)
  const names = [...counts.keys()].filter(name => counts.get(name) >= how.least)
  const numbers = new Map(names.map((name, number) => [name, number]))
  const held = rows.map(({ features }) => features.flatMap(name => numbers.get(name) ?? []))
  const { weights, follow } = leader(names.length, how)
  for (let round = 0; round < how.rounds; round++) {
    for (const no of shuffled(rows.length, round + 1)) {
      const { outcome, leaning } = rows[no]
      const sum = held[no].reduce((sum, feature) => sum + weights[feature], leaning)
      const slope = 1 / (1 + Math.exp(-sum)) - outcome
      for (const feature of held[no]) follow(feature, slope)
    }
  }
  return new Map(names.map((name, number) => [name, Math.round(weights[number] / STEP) * STEP]).filter(([, weight]) => weight))
}

/** The model as a file in the GIS format. Features that weigh the same outcomes stand together. */
export function written({ names }, { first, outs, weights }, outcomes) {
  const patterns = new Map()
  let feature = -1
  for (const name of names.keys()) {
    feature++
    const row = []
    for (let entry = first[feature]; entry < first[feature + 1]; entry++) {
      const weight = Math.round(weights[entry] / STEP) * STEP
      if (weight) row.push([outs[entry], weight])
    }
    if (!row.length) continue
    const key = row.map(([outcome]) => outcome).join(' ')
    if (!patterns.has(key)) patterns.set(key, [])
    patterns.get(key).push([name, row.map(([, weight]) => weight)])
  }
  const rows = [...patterns].sort(([a], [b]) => a < b ? -1 : 1)
  for (const [, named] of rows) named.sort(([a], [b]) => a < b ? -1 : 1)

  const whole = value => { const bytes = Buffer.alloc(4); bytes.writeInt32BE(value); return bytes }
  const text = value => { const bytes = Buffer.from(value); const length = Buffer.alloc(2); length.writeUInt16BE(bytes.length); return Buffer.concat([length, bytes]) }
  const texts = values => [whole(values.length), ...values.map(text)]
  const reals = rows.flatMap(([, named]) => named.flatMap(([, values]) => values))
  const parameters = Buffer.alloc(reals.length * 8)
  reals.forEach((value, at) => parameters.writeDoubleBE(value, at * 8))
  return {
    bytes: Buffer.concat([
      text('GIS'), whole(1), Buffer.alloc(8), ...texts(outcomes),
      ...texts(rows.map(([key, named]) => `${named.length} ${key}`)), ...texts(rows.flatMap(([, named]) => named.map(([name]) => name))), parameters,
    ]),
    features: rows.reduce((sum, [, named]) => sum + named.length, 0), weights: reals.length,
  }
}

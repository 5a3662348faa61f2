import { isFault, type Fault } from './packagefile'

// A maximum-entropy model: for the features that hold at one place of a sentence, how likely each outcome is. It is read
// once into a few flat tables, since it holds some hundred thousand predicates.

export interface Model {
  kind: string
  correction: number
  outcomes: string[]
  /** The number of each predicate. */
  where: Map<string, number>
  /** Where each predicate's entries begin in `outs` and `weights`; one more says where the last one's end. */
  first: Uint32Array
  outs: Int32Array
  weights: Float64Array
  preds: number
}

interface Pattern { predicates: number; outcomes: number[] }

/** Reads a model in the GIS format. What is none is answered with the reason; a file cut short throws. */
export function model(bytes: Uint8Array): Model | Fault {
  const file = reader(bytes)
  const kind = file.text()
  if (kind !== 'GIS') return { error: `not a GIS model but ${JSON.stringify(kind)}` }
  const correction = file.whole()
  file.real()
  const outcomes = file.texts()
  const patterns = file.texts().map(patternOf)
  if (!patterns.every(pattern => pattern !== null)) return { error: 'a pattern is not numbers' }
  const names = file.texts()
  const expected = patterns.reduce((sum, { predicates }) => sum + predicates, 0)
  if (expected !== names.length) return { error: `the patterns count ${expected} predicates and the file names ${names.length}` }

  const total = patterns.reduce((sum, pattern) => sum + pattern.predicates * pattern.outcomes.length, 0)
  if (file.left() !== total * 8) return { error: `the file holds ${file.left() / 8} parameters and the patterns want ${total}` }

  const first = new Uint32Array(names.length + 1)
  const outs = new Int32Array(total)
  let name = 0
  let entry = 0
  for (const pattern of patterns) {
    for (let predicate = 0; predicate < pattern.predicates; predicate++) {
      outs.set(pattern.outcomes, entry)
      first[++name] = entry += pattern.outcomes.length
    }
  }
  const where = new Map(names.map((text, number) => [text, number]))
  return { kind, correction, outcomes, where, first, outs, weights: Float64Array.from(outs, () => file.real()), preds: names.length }
}

/** A pattern's line: how many predicates share it, then the outcomes each of them weighs. */
function patternOf(line: string): Pattern | null {
  const numbers = line.split(/\s+/).filter(Boolean)
  if (!numbers.every(number => /^-?\d+$/.test(number))) return null
  const [predicates = 0, ...outcomes] = numbers.map(Number)
  return { predicates: Math.max(0, predicates), outcomes }
}

function reader(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  let at = 0
  const step = (length: number): number => (at += length) - length
  const whole = () => view.getInt32(step(4))
  const text = () => {
    const length = view.getUint16(step(2))
    const from = step(length)
    const piece = bytes.subarray(from, at)
    const strange = piece.findIndex(byte => byte >= 0xf0)
    if (strange >= 0) throw new Error(`modified UTF-8 beyond the BMP at byte ${from + strange}`)
    return Buffer.from(piece.buffer, piece.byteOffset, piece.length).toString('utf8')
  }
  return {
    whole, text,
    real: () => view.getFloat64(step(8)),
    texts: () => Array.from({ length: Math.max(0, whole()) }, text),
    left: () => bytes.length - at,
  }
}

/** How likely each outcome is where these features hold; one that stands twice counts twice, a strange one not at all. */
export function score(made: Model, context: string[], into = new Float64Array(made.outcomes.length)): Float64Array {
  const { where, first, outs, weights } = made
  into.fill(0)
  for (const name of context) {
    const predicate = where.get(name)
    if (predicate === undefined) continue
    // An outcome that there is none of lies outside the array, where adding does nothing.
    for (let entry = first[predicate]; entry < first[predicate + 1]; entry++) into[outs[entry]] += weights[entry]
  }
  let total = 0
  // Measured from the greatest, so that no sum is too great for its exponential.
  const most = into.reduce((one, other) => Math.max(one, other), -Infinity)
  for (let outcome = 0; outcome < into.length; outcome++) total += into[outcome] = Math.exp(into[outcome] - most)
  for (let outcome = 0; outcome < into.length; outcome++) into[outcome] /= total
  return into
}

/** A model that must be one; `what` names it where it is refused. */
export function modelOf(what: string, bytes: Uint8Array): Model {
  const made = model(bytes)
  if (isFault(made)) throw new Error(`the ${what} model: ${made.error}`)
  return made
}

import { namesIn, type Names } from './names'
import type { Fault } from './packagefile'

// A maximum-entropy model: for the features that hold at one place of a sentence, how likely each outcome is. It is read
// once into a few flat tables, since it holds some hundred thousand predicates.

export interface Model {
  kind: string
  correction: number
  outcomes: string[]
  /** The number of each predicate. */
  where: Names
  /** Where each predicate's entries begin in `outs` and `weights`; one more says where the last one's end. */
  first: Uint32Array
  outs: Int32Array
  weights: Float64Array
  preds: number
}

interface Pattern { predicates: number; outcomes: number[] }

/** How many names are read in one go: a few milliseconds' worth. */
const SLICE = 5000

/** Reads a model in the GIS format. What is none is answered with the reason; a file cut short throws. */
export function model(bytes: Uint8Array): Model | Fault {
  const slices = reading(bytes)
  for (;;) {
    const slice = slices.next()
    if (slice.done) return slice.value
  }
}

/** The same in slices, for one who lets others have their turn between them. */
export function* reading(bytes: Uint8Array): Generator<void, Model | Fault> {
  const file = reader(bytes)
  const kind = file.text()
  if (kind !== 'GIS') return { error: `not a GIS model but ${JSON.stringify(kind)}` }
  const correction = file.whole()
  file.real()
  const outcomes = file.texts()
  const patterns = file.texts().map(patternOf)
  if (!patterns.every(pattern => pattern !== null)) return { error: 'a pattern is not numbers' }
  const preds = Math.max(0, file.whole())
  // No file holds more names than half its bytes.
  const where = namesIn(bytes, Math.min(preds, bytes.length))
  for (let number = 0; number < preds; number++) {
    if (number % SLICE === 0) yield
    where.add(number, file.skipped())
  }
  yield
  const expected = patterns.reduce((sum, { predicates }) => sum + predicates, 0)
  if (expected !== preds) return { error: `the patterns count ${expected} predicates and the file names ${preds}` }

  const total = patterns.reduce((sum, pattern) => sum + pattern.predicates * pattern.outcomes.length, 0)
  if (file.left() !== total * 8) return { error: `the file holds ${file.left() / 8} parameters and the patterns want ${total}` }

  const first = new Uint32Array(preds + 1)
  const outs = new Int32Array(total)
  let name = 0
  let entry = 0
  for (const pattern of patterns) {
    for (let predicate = 0; predicate < pattern.predicates; predicate++) {
      for (const outcome of pattern.outcomes) outs[entry++] = outcome
      first[++name] = entry
    }
  }
  const weights = new Float64Array(total)
  for (let at = 0; at < total; at++) weights[at] = file.real()
  return { kind, correction, outcomes, where, first, outs, weights, preds }
}

/** A pattern's line: how many predicates share it, then the outcomes each of them weighs. */
function patternOf(line: string): Pattern | null {
  // An empty one counts as a single nothing.
  const [predicates, ...outcomes] = line.trim().split(/\s+/).map(Number)
  if (/[^\s\d-]/.test(line) || Number.isNaN(predicates) || outcomes.some(Number.isNaN)) return null
  return { predicates: Math.max(0, predicates), outcomes }
}

function reader(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  let at = 0
  const step = (length: number): number => (at += length) - length
  const whole = () => view.getInt32(step(4))
  /** Where the text begins that is passed over, which must be one that can be read. */
  const skipped = () => {
    const length = view.getUint16(step(2))
    const from = step(length)
    for (let place = from; place < at; place++) if (bytes[place] >= 0xf0) throw new Error(`modified UTF-8 beyond the BMP at byte ${place}`)
    return from
  }
  const text = () => Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length).toString('utf8', skipped(), at)
  return {
    whole, text, skipped,
    real: () => view.getFloat64(step(8)),
    texts: () => Array.from({ length: Math.max(0, whole()) }, text),
    left: () => bytes.length - at,
  }
}

/** What features weigh together for each outcome; one that stands twice counts twice, a strange one not at all. */
export function weighed({ outcomes, where, first, outs, weights }: Model, context: string[], into = new Float64Array(outcomes.length)): Float64Array {
  into.fill(0)
  for (const name of context) {
    const predicate = where.get(name)
    if (predicate === undefined) continue
    // An outcome that there is none of lies outside the array, where adding does nothing.
    for (let entry = first[predicate]; entry < first[predicate + 1]; entry++) into[outs[entry]] += weights[entry]
  }
  return into
}

/** How likely each outcome is where these features hold. */
export function score(made: Model, context: string[], into = new Float64Array(made.outcomes.length)): Float64Array {
  weighed(made, context, into)
  let total = 0
  // Measured from the greatest, so that no sum is too great for its exponential.
  const most = into.reduce((one, other) => Math.max(one, other), -Infinity)
  for (let outcome = 0; outcome < into.length; outcome++) total += into[outcome] = Math.exp(into[outcome] - most)
  for (let outcome = 0; outcome < into.length; outcome++) into[outcome] /= total
  return into
}

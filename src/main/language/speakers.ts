import { setImmediate as pause } from 'node:timers/promises'
import type { Finding } from '../../common/records'
import { doubting, type AlikeWords } from './alike'
import { synth, tagger } from './automaton'
import { chunker } from './chunker'
import { forms as formsOf } from './forms'
import { checker, disambiguator } from './grammar'
import { alike } from './grammar/alike'
import { english } from './grammar/own/english'
import { lookalikes } from './lookalikes'
import { reading, type Model } from './maxent'
import { isFault, type Fault } from './packagefile'
import { parts, prepare as open } from './packages'
import { postagger, tagdict } from './postagger'
import { segments } from './sentences'
import type { Laid, Package, Speaker } from './types'

/** The engines built of each package; they go with it when it is forgotten. */
const running = new WeakMap<Package, Speaker>()

/** The running engines of a language, built by the first question and once for each package. Never throws. */
export function load(tag: string): Speaker | Fault {
  const made = parts(tag)
  if (isFault(made)) return made
  const held = running.get(made)
  if (held) return held
  try {
    const steps = building(made)
    for (;;) {
      const step = steps.next()
      if (step.done) return kept(made, step.value)
    }
  } catch (error) {
    return { error: (error as Error).message }
  }
}

/** The first that was built stays, should a question have come in between. */
function kept(made: Package, speaker: Speaker): Speaker {
  const first = running.get(made) ?? speaker
  running.set(made, first)
  return first
}

const coming = new WeakMap<Package, Promise<void>>()

/**
 * Reads a language's package and builds its engines ahead, so that the next question finds them running: whatever else
 * waits has its turn between the steps. False where no package lies here or it does not read.
 */
export async function prepare(tag: string): Promise<boolean> {
  if (!await open(tag)) return false
  const made = parts(tag)
  if (isFault(made)) return false
  if (!running.has(made)) {
    if (!coming.has(made)) coming.set(made, ahead(made).finally(() => coming.delete(made)))
    await coming.get(made)
  }
  return true
}

async function ahead(made: Package): Promise<void> {
  const steps = building(made)
  try {
    for (let step = steps.next(); ; step = steps.next()) {
      if (step.done) return void kept(made, step.value)
      await pause()
    }
  } catch {
    // The question itself meets the fault again and says it.
  }
}

/** Every automaton is walked where it lies; only the two models are read into tables of their own, which takes the longest. */
function* building({ head, parts }: Package): Generator<void, Speaker> {
  const { tag, version, built, license, source, sep, rules, dis = [], uni: unification = {} } = head
  const dict = tagger(parts.tags ?? new Uint8Array(), sep, head.freq === true && !process.env.CALVENOR_KEEP_FREQ, tag)
  const forms = parts.forms ? synth(parts.forms, sep) : null
  const clean = disambiguator({ rules: dis, unification })
  if (tag) segments(tag, head.srx)
  const chunk = parts.chunk ? chunker(yield* modelOf('chunker', parts.chunk)) : null
  const pos = parts.pos && parts.tagdict && !process.env.CALVENOR_NO_POSTAGS
    ? postagger(yield* modelOf('part-of-speech', parts.pos), tagdict(parts.tagdict))
    : null
  const doubts = parts.alike && parts.wanted && parts.rather && pos
    ? alike(doubting(yield* modelOf('wanted', parts.wanted), yield* modelOf('rather', parts.rather), JSON.parse(Buffer.from(parts.alike).toString('utf8')) as AlikeWords))
    : null
  const wanted = parts.verbs && pos ? formsOf(yield* modelOf('verbs', parts.verbs)) : null
  yield
  const own = tag?.startsWith('en') ? english(forms, word => dict.readings(word, true).length > 0, wanted) : null
  const program = (all: Laid, text: string, found: readonly Finding[], learner: boolean): Finding[] => {
    const more = own?.(all, text, found, learner) ?? []
    return [...more, ...doubts?.(all, [...found, ...more]) ?? []]
  }
  const check = checker({ rules, tag: (word, opens) => dict.readings(word, opens), synth: forms, clean, chunk, pos, lang: tag, unification, program })
  return { ...check, tag, version, built, license, source, dict, synth: forms, clean, chunk, pos, common: commonest(parts.often), lookalikes: parts.lookalikes ? lookalikes(parts.lookalikes, dict) : null }
}

/** How many of the words that a package lists by how often they are written count as common. */
const COMMON = 10_000

/** Tells the commonest words; the list is read at the first question. */
function commonest(often: Uint8Array = new Uint8Array()): (word: string) => boolean {
  let held: Set<string> | undefined
  return word => (held ??= new Set(Buffer.from(often).toString('utf8').split('\n', COMMON))).has(word.toLowerCase())
}

/** A model that must be one; `what` names it where it is refused. */
function* modelOf(what: string, bytes: Uint8Array): Generator<void, Model> {
  const made = yield* reading(bytes)
  if (isFault(made)) throw new Error(`the ${what} model: ${made.error}`)
  return made
}

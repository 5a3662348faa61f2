import { synth, tagger } from './automaton'
import { chunker } from './chunker'
import { checker, disambiguator } from './grammar'
import { english } from './grammar/own/english'
import { modelOf } from './maxent'
import { isFault, type Fault } from './packagefile'
import { parts } from './packages'
import { postagger, tagdict } from './postagger'
import { segments } from './sentences'
import type { Package, Speaker } from './types'

/** The engines built of each package; they go with it when it is forgotten. */
const running = new WeakMap<Package, Speaker>()

/** The running engines of a language, built by the first question and once for each package. Never throws. */
export function load(tag: string): Speaker | Fault {
  const made = parts(tag)
  if (isFault(made)) return made
  const held = running.get(made)
  if (held) return held
  try {
    const speaker = built(made)
    running.set(made, speaker)
    return speaker
  } catch (error) {
    return { error: (error as Error).message }
  }
}

/** Every automaton is walked where it lies; only the two models are read into tables of their own. */
function built({ head, parts }: Package): Speaker {
  const { tag, version, built, license, source, sep, rules, dis = [], uni: unification = {} } = head
  const dict = tagger(parts.tags ?? new Uint8Array(), sep, head.freq === true && !process.env.CALVENOR_KEEP_FREQ, tag)
  const forms = parts.forms ? synth(parts.forms, sep) : null
  const clean = disambiguator({ rules: dis, unification })
  if (tag) segments(tag, head.srx)
  const chunk = parts.chunk ? chunker(modelOf('chunker', parts.chunk)) : null
  const pos = parts.pos && parts.tagdict && !process.env.CALVENOR_NO_POSTAGS
    ? postagger(modelOf('part-of-speech', parts.pos), tagdict(parts.tagdict))
    : null
  const program = tag?.startsWith('en') ? english(forms, word => dict.readings(word, true).length > 0) : null
  const check = checker({ rules, tag: (word, opens) => dict.readings(word, opens), synth: forms, clean, chunk, pos, lang: tag, unification, program })
  return { ...check, tag, version, built, license, source, dict, synth: forms, clean, chunk, pos }
}

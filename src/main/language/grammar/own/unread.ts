import type { Dictionary, Laid, LaidToken, Reading, Speaker, Synthesiser } from '../../types'
import { untagged } from './readings'
import { OLD } from './sentence'

// Words that no dictionary lists and every reader knows: compounds that an author makes ("Küchentisch"), verbs with a
// particle in front ("hereinregnete"), and words as they were spelled once ("Thür", "mußte").

/** What joins the parts of a compound. */
const LINKS = ['', 's', 'es', 'n', 'en', 'er', 'e']
const PARTICLES = /^(?:herein|heraus|herauf|herunter|herüber|herbei|hervor|heran|herab|herum|hinein|hinaus|hinauf|hinunter|hinüber|hinab|hinzu|hinterher|vorüber|beiseite|zurück|zusammen|vorbei|voran|voraus|weiter|davon|dazwischen|entgegen|empor|umher|nieder|fort|fest|frei|hoch|weg|los|auf|aus|ein|mit|nach|ab|an|vor|zu)(?=\p{L}{3})/u

const capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1)
const known = new WeakMap<Dictionary, Map<string, Found | null>>()
interface Found { readings: Reading[]; front: string; old: boolean }

/** Gives such words the readings of what they are made of. The answer declines them as well, and tells whether some are old. */
export function reread(tokens: Laid, { dict, synth }: Speaker): { synth: Synthesiser | null; old: boolean } {
  let held = known.get(dict)
  if (!held || held.size > 20_000) known.set(dict, held = new Map())
  const fronts = new Map<string, [front: string, lemma: string]>()
  let old = false
  tokens.forEach((word, at) => {
    // "Regen" is what falls from the sky, and nobody who is lively.
    if (word.text.endsWith('en') && word.readings.some(({ tag }) => /^SUB:NOM:SIN:(?:MAS|NEU)$/.test(tag ?? ''))) word.readings = word.readings.filter(({ tag }) => !tag?.startsWith('SUB:ADJ'))
    // "Lichter", "Kleider": the adjective is meant only behind something that declines it.
    const plain = word.text.endsWith('er') && word.readings.some(({ tag }) => /^SUB:\w+:PLU/.test(tag ?? ''))
    if (at && plain && !tokens[at - 1].readings.some(({ tag }) => /^(?:ART|PRO:(?:POS|IND|DEM)|ADJ|PA|ZAL)/.test(tag ?? ''))) word.readings = word.readings.filter(({ tag }) => !tag?.startsWith('SUB:ADJ'))
    // "Updates", "Features": the plural of borrowed words
    const borrowed = word.text.endsWith('s') && word.readings.length === 1 && synth && /^SUB:GEN:SIN:(\w+)$/.exec(word.readings[0].tag ?? '')
    if (borrowed && !/(?:er|en|el|[szxß])s$/.test(word.text) && !synth.forms(word.readings[0].lemma!, `SUB:NOM:PLU:${borrowed[1]}`).length) {
      const { lemma } = word.readings[0]
      word.readings = [...word.readings, ...['NOM', 'GEN', 'DAT', 'AKK'].map(casus => ({ lemma, tag: `SUB:${casus}:PLU:${borrowed[1]}` }))]
    }
    // "Fesseln": of women's plurals in -n some dictionaries have the dative alone
    const several = word.text.endsWith('n') && word.readings.find(({ lemma, tag }) => tag === 'SUB:DAT:PLU:FEM' && `${lemma}n` === word.text)
    if (several && !word.readings.some(({ tag }) => tag === 'SUB:NOM:PLU:FEM')) word.readings = [...word.readings, ...['NOM', 'GEN', 'AKK'].map(casus => ({ lemma: several.lemma, tag: `SUB:${casus}:PLU:FEM` }))]
    // "Strasse": as it is spelled in Switzerland
    if (/strassen?$/i.test(word.text)) word.readings = dict.lookup(word.text.endsWith('n') ? 'Straßen' : 'Straße')
    if (!at || !untagged(word) || !/^\p{L}{4,}$/u.test(word.text)) return
    let found = held.get(word.text)
    if (found === undefined) held.set(word.text, found = anew(word, dict))
    if (!found) return
    old ||= found.old
    const { front, readings } = found
    word.readings = [...readings.map(({ lemma, tag }) => {
      const whole = front && lemma ? front + lemma.toLowerCase() : lemma
      if (front && lemma) fronts.set(whole!, [front, lemma])
      return { lemma: whole, tag }
    }), ...word.readings.filter(({ tag }) => tag !== null)]
  })
  if (!fronts.size || !synth) return { synth, old }
  return {
    old,
    synth: {
      ...synth,
      forms(lemma, tag) {
        const made = fronts.get(lemma)
        return made ? synth.forms(made[1], tag).map(form => made[0] + form.toLowerCase()) : synth.forms(lemma, tag)
      },
    },
  }
}

function anew({ text }: LaidToken, dict: Dictionary): Found | null {
  // "Thal" and "Muth", but nobody knows what the Tharnen are.
  const today = (OLD.test(text) ? text.replace(/th/g, 't').replace(/^Th/, 'T') : text).replace(/ß/g, 'ss').replace(/^(g)ie(b[st]t?)$/i, '$1i$2').replace(/^seyn$/, 'sein')
  if (today !== text) {
    const readings = dict.lookup(today)
    if (readings.length) return { readings, front: '', old: true }
  }
  if (/^\p{Lu}\p{Ll}+$/u.test(text)) return compound(text, dict)
  if (!/^\p{Ll}+$/u.test(text)) return null
  if (/^zu(?:leide|gute|nutze|stande|grunde|rande|schulden|mute|teil|hauf|tage|wege|weilen)$/.test(text)) return { readings: [{ lemma: text, tag: 'ADV:MOD' }], front: '', old: false }
  const front = PARTICLES.exec(text)?.[0]
  // "hinauszulassen"
  const within = front && text.startsWith('zu', front.length) ? dict.lookup(text.slice(front.length + 2)).filter(({ tag }) => /^VER:INF/.test(tag ?? '')) : []
  if (within.length) return { front: front!, readings: within.map(({ lemma }) => ({ lemma, tag: 'VER:EIZ:NEB' })), old: false }
  const readings = front ? dict.lookup(text.slice(front.length)).filter(({ tag }) => /^VER:(?:[123]|INF|PA2)/.test(tag ?? '')) : []
  return front && readings.length ? { front, readings: readings.map(({ lemma, tag }) => ({ lemma, tag: /^VER:[123]/.test(tag!) ? `${tag}:NEB` : tag })), old: false } : null
}

/** The longest noun that ends a word behind another word. */
function compound(text: string, dict: Dictionary): Found | null {
  // "Äuglein"
  if (/..(?:lein|chen)s?$/.test(text)) {
    const genitive = text.endsWith('s')
    const tags = genitive ? ['GEN:SIN'] : ['NOM:SIN', 'DAT:SIN', 'AKK:SIN', 'NOM:PLU', 'GEN:PLU', 'DAT:PLU', 'AKK:PLU']
    return { readings: tags.map(place => ({ lemma: genitive ? text.slice(0, -1) : text, tag: `SUB:${place}:NEU` })), front: '', old: false }
  }
  for (let at = 3; at <= text.length - 3; at++) {
    const tail = capital(text.slice(at))
    if (/^(?:Schaft|Este|Teste|Lande?n?|Länder|Samte?s?)$/.test(tail) || !dict.holds(tail)) continue
    const readings = dict.lookup(tail).filter(({ tag }) => /^SUB:(?!ADJ)/.test(tag ?? ''))
    if (!readings.length) continue
    const front = text.slice(0, at)
    const heads = LINKS.some(link => front.endsWith(link) && front.length - link.length > 2 && (dict.holds(front.slice(0, front.length - link.length)) || dict.holds(front.slice(0, front.length - link.length).toLowerCase())))
    if (heads) return { front, readings, old: false }
  }
  return null
}

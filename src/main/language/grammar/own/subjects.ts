import type { Finding } from '../../../../common/records'
import type { LaidToken, Speaker, Synthesiser } from '../../types'
import { allKinds, hasKind, phrase, subjectIn } from './phrases'
import {
  BARE, COORDINATE, DECLINED, FINITE, INFINITIVE, NAME, NOUN, PARTICIPLE, PARTICLE, PREPOSITION, REQUEST, SURE, VERBAL, half, hasLemma, is, isMark, only, opens, persons, type Sentence,
} from './sentence'

// Whether the verb stands in the person and number of its subject.

const RULE = 'PERSON_VERB'
/** Only ever subjects. "sie", "es" and "ihr" can be objects too. */
const SUBJECTS: Record<string, string> = { ich: '1:SIN', du: '2:SIN', er: '3:SIN', man: '3:SIN', wir: '1:PLU' }
const OTHERS: Record<string, string> = {
  es: '3:SIN', sie: '3:SIN|3:PLU', ihr: '2:PLU', alle: '3:PLU', beide: '3:PLU', viele: '3:PLU', einige: '3:PLU', manche: '3:PLU',
  niemand: '3:SIN', jemand: '3:SIN', jeder: '3:SIN', keiner: '3:SIN', einer: '3:SIN', alles: '3:SIN', nichts: '3:SIN',
}
const FRONT = /^(?:und|oder|aber|doch|denn|sondern|jedoch)$/
const HEAD = /^(?:dass|daß|weil|wenn|ob|als|obwohl|falls|bevor|nachdem|ehe|sobald|solange|sodass|damit|während|bis|seit|seitdem|da|was|wo|wie|warum|wann|woher|wohin|wen|wem|den|dem|die|das|deren|dessen|denen|wofür|worauf|womit|wovon|woran|worüber)$/
const CONJUNCTION = /^(?:dass|daß|weil|wenn|ob|als|obwohl|falls|bevor|nachdem|sobald|solange|sodass|damit)$/
/** A singular that counts many: "Eine Menge Leute waren da." */
const MANY = /^(?:Menge|Reihe|Anzahl|Zahl|Hälfte|Teil|Paar|Dutzend|Mehrheit|Mehrzahl|Gruppe|Haufen|Handvoll|Unzahl|Vielzahl|Drittel|Viertel|Prozent|Rest|Rudel|Schar|Masse|Großteil|Schwarm|Fülle|Familie|Volk|Art|Sorte|Minderheit|Herde|Unmenge|Fuder)$/

export function subjects(s: Sentence, { synth, dict }: Speaker): Finding[] {
  const found: Finding[] = []
  const put = (at: number, wanted: string, subject: string): void => {
    const verb = s.tokens[at]
    if (verb.immune || /^['’‘´`]/.test(s.tokens[at + 1]?.text ?? '') || /^(?:soll|woll|könn|müss|müß|dürf|möch|hät|wär|wüss|brauch)t?$/.test(verb.text) && /SIN/.test(wanted) && !(verb.text === 'soll' && wanted === '2:SIN') || found.some(one => one.at === verb.at)) return
    // "sagt ich": a poet's "sagte"
    if (wanted === '1:SIN' && /t$/.test(verb.text) && s.low[at + 1] === 'ich' && dict.lookup(`${verb.text}e`).some(({ tag }) => tag?.includes(':PRT'))) return
    const replacements = inflected(verb, wanted, synth)
    if (!replacements.length || replacements.includes(verb.text)) return
    found.push({ at: verb.at, length: verb.text.length, message: `Zu „${subject}“ gehört eine andere Form als „${verb.text}“.`, replacements, rule: RULE })
  }
  pronouns(s, put)
  nouns(s, put)
  clausal(s, put)
  return found
}

type Put = (at: number, wanted: string, subject: string) => void

/** The verb in another person, in the time it was written in. */
export function inflected(verb: LaidToken, wanted: string, synth: Synthesiser | null): string[] {
  if (!synth) return []
  const knows = verb.readings.some(({ lemma }) => /^(?:wissen|fallen|scheinen)$/.test(lemma ?? ''))
  const forms = (shape: RegExp) => verb.readings.filter(({ lemma }) => !knows || !/^(?:weißen|fällen|schienen)$/.test(lemma!)).flatMap(({ lemma, tag }) => {
    const found = tag?.match(shape)
    return found ? wanted.split('|').flatMap(one => synth.forms(lemma!, tag!.replace(/[123]:(?:SIN|PLU)/, one))) : []
  })
  const present = forms(/^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):PRÄ/)
  const past = present.length ? [] : forms(/^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):PRT/)
  const rest = present.length || past.length ? [] : forms(/^VER:(?:AUX:|MOD:)?[123]:(?:SIN|PLU):KJ/)
  const asked = present.length || past.length || rest.length ? [] : verb.readings.flatMap(({ lemma, tag }) => tag?.startsWith('VER') ? synth.forms(lemma!, `VER:${wanted}:PRÄ:NON`) : [])
  return [...new Set([...present, ...past, ...rest, ...asked])].filter((form, _, all) => form !== 'ward' || all.length === 1).map(form => /^\p{Lu}/u.test(verb.text) ? form.charAt(0).toUpperCase() + form.slice(1) : form)
}

const fits = (verb: LaidToken, wanted: string): boolean => wanted.split('|').some(one => persons(verb).has(one))

/** Whether the word is a verb and nothing else, or one that a subject in front makes one. */
const verbal = (s: Sentence, at: number): boolean => is(s, at, FINITE) && only(s, at, s.finite[at] === SURE ? VERBAL | DECLINED | PARTICLE : VERBAL) && !/^\p{Lu}/u.test(s.tokens[at].text)

/** Whether a clause can begin here: not behind a closing quotation mark, an inserted dash or an apostrophe. */
function fresh(s: Sentence, at: number): boolean {
  const before = s.tokens[at - 1].text
  if (!opens(s, at) || /^[.)\]*|/-]$/.test(before)) return false
  if (/^['’‘]$/.test(before) && s.tokens[at - 1].at + 1 === s.tokens[at].at - 1) return false
  return !/^[„“”"»«›‹‚‘’'–—]$/.test(before) || at - 2 <= 0 || isMark(s.tokens[at - 2])
}

/** "er quälet sich", "man freuet sich": as it was written once. */
const ancient = (verb: LaidToken): boolean => /[^t]et$/.test(verb.text) && !persons(verb).has('3:SIN')

function pronouns(s: Sentence, put: Put): void {
  const asking = /^[?!]$/.test(s.tokens.at(-1)?.text ?? '')
  for (let at = 1; at < s.tokens.length; at++) {
    const word = s.low[at]
    const sure = Object.hasOwn(SUBJECTS, word)
    const wanted = SUBJECTS[word] ?? (Object.hasOwn(OTHERS, word) ? OTHERS[word] : undefined)
    if (!wanted || s.tokens[at].text === 'Sie' && !opens(s, at) || COORDINATE.test(s.low[at + 1] ?? '') || s.low[at + 1] === ',') continue
    const [start, end] = half(s, at)
    const shown = s.tokens[at].text

    // "Du ist", "und er gehen nach Hause"
    const beside = at + (/^(?:selbst|aber|jedoch|beide|alle|allein|also)$/.test(s.low[at + 1] ?? '') ? 2 : 1)
    const joined = at === start && at > s.from[at] + 1 && !s.finite.slice(half(s, at - 2)[0], at).includes(SURE)
    if ((fresh(s, at) || FRONT.test(s.low[at - 1])) && !joined && beside < end && verbal(s, beside)) {
      if (!fits(s.tokens[beside], wanted) && !(word === 'es' && [...persons(s.tokens[beside])].some(one => one.endsWith('PLU'))) && !ancient(s.tokens[beside])) {
        const other = s.finite.slice(beside + 1, end).some(one => one === SURE)
        const open = is(s, beside, INFINITIVE | PARTICIPLE)
        if (open && /^(?:keiner|niemand|jemand|jeder)$/.test(word) && beside + 1 < s.to[at]) continue
        if (open && (!sure && (!opens(s, at) || !/^(?:sie|es|ihr|alle|beide|viele|keiner|niemand|jemand|jeder)$/.test(word)) || s.tokens[s.to[at]]?.text === ',' && !s.finite[beside])) continue
        // What the verb could agree with instead must be in its number.
        const numbers = [...persons(s.tokens[beside])]
        const alone = sure || !(numbers.some(one => /SIN/.test(one)) && subjectIn(s, beside + 1, end, 'SIN')) && !(numbers.some(one => /PLU/.test(one)) && subjectIn(s, beside + 1, end, 'PLU'))
        if (alone && !other && !(open && (asking || !s.finite[beside] && s.finite.some(Boolean)))) put(beside, wanted, shown)
      }
      continue
    }
    // "Draußen wurden es hell."
    if (word === 'es' && at - 1 > start && hasLemma(s.tokens[at - 1], /^(?:werden|regnen|schneien|dämmern)$/) && is(s, end - 1, BARE) && s.finite[at - 1] === SURE && only(s, at - 1, VERBAL) && !is(s, at - 1, INFINITIVE) && [...persons(s.tokens[at - 1])].every(one => /PLU/.test(one)) && !subjectIn(s, start, at - 1, 'PLU') && !subjectIn(s, at + 1, end, 'PLU')) {
      put(at - 1, wanted, shown)
      continue
    }
    // "Warum lachst ihr?"
    if (word === 'ihr' && at - 1 >= start && s.finite[at - 1] === SURE && only(s, at - 1, VERBAL) && !phrase(s, at) && !fits(s.tokens[at - 1], wanted) && [...persons(s.tokens[at - 1])].every(one => one === '2:SIN') && !s.low.includes('du')) {
      put(at - 1, wanted, shown)
      continue
    }
    if (!sure) {
      if (!opens(s, at) && CONJUNCTION.test(s.low[at - 1]) && word === 'ihr' && (!phrase(s, at) || phrase(s, at)!.kinds?.size === 0) && (s.low[end - 1] === 'haben' && end - at === 3 || !subjectIn(s, at + 1, end, 'SIN') && !subjectIn(s, at + 1, end, 'PLU'))) ending(s, at, end, wanted, shown, put)
      continue
    }

    // "Gestern hast er", "Bist er da?"
    if (at - 1 >= start && s.finite[at - 1] === SURE && only(s, at - 1, VERBAL)) {
      const next = s.finite[at + 1] === SURE && fits(s.tokens[at + 1], wanted)
      let before = false
      for (let place = start; place < at - 1; place++) before ||= Object.hasOwn(SUBJECTS, s.low[place]) || s.finite[place] === SURE
      const request = (/^(?:ich|du)$/.test(word) || at === 2) && s.tokens[at - 1].readings.some(({ tag }) => tag?.includes('IMP:SIN'))
      if (!fits(s.tokens[at - 1], wanted) && !request && !ancient(s.tokens[at - 1]) && !next && !before && !(s.low[at - 2] === 'wie' || isMark(s.tokens[at - 2]) && at - 2 > 0 && s.tokens[at - 2].text !== ',')) put(at - 1, wanted, shown)
      continue
    }
    if (!opens(s, at) && HEAD.test(s.low[at - 1])) ending(s, at, end, wanted, shown, put)
  }
}

/** "dass du nicht mitkommen will": the verb stands at the end. */
function ending(s: Sentence, at: number, end: number, wanted: string, shown: string, put: Put): void {
  const head = at - 1
  if (!(head === s.from[at] || s.finite.slice(s.from[at], head).some(Boolean) || is(s, head - 1, PREPOSITION))) return
  const verbs: number[] = []
  for (let place = at + 1; place < end; place++) if (is(s, place, FINITE) && only(s, place, VERBAL) && s.finite[place]) verbs.push(place)
  if (verbs.length !== 1 || verbs[0] !== end - 1 || s.finite.slice(at + 1, verbs[0]).includes(SURE)) return
  // "wenn ich, so schnell es geht", "wenn ich nur wüsste was das ist"
  for (let place = at + 1; place < verbs[0]; place++) if (HEAD.test(s.low[place]) && /^(?:ich|du|er|es|das|wir)$/.test(s.low[place + 1]) || s.low[place] === 'so' && /^(?:ich|du|er|es|wir)$/.test(s.low[place + 2])) return
  const [verb] = verbs
  if (fits(s.tokens[verb], wanted) || ancient(s.tokens[verb])) return
  if (is(s, verb, INFINITIVE | PARTICIPLE) && (s.finite[verb] !== SURE && end !== s.to[at] || !/^[.!?,]$/.test(s.tokens[end]?.text ?? '.') || s.tokens[end]?.text === ',' && (!s.finite[verb] || /^(?:aber|nicht|sondern|statt|um|und|oder|ja|geschweige|sogar|auch)$/.test(s.low[end + 1] ?? '') || s.finite[end + 1] !== SURE) || is(s, verb, PARTICIPLE))) return
  put(verb, wanted, shown)
}

/** Subjects that are nouns, in front of their verb or right behind it. */
function nouns(s: Sentence, put: Put): void {
  // "Wo bist meine Tasche?": what only "du" or "ich" can do
  for (let at = 2; at < s.tokens.length; at++) {
    if (s.finite[at] !== SURE || !only(s, at, VERBAL) || is(s, at, REQUEST)) continue
    const [from] = half(s, at)
    const numbers = persons(s.tokens[at])
    const speaker = [...numbers].every(one => one === '2:SIN') ? 'du' : /^(?:bin|habe)$/.test(s.low[at]) ? 'ich' : null
    const subject = speaker && !s.low.slice(s.from[at] - 3 > 0 ? s.from[at] - 3 : 1, s.to[at]).includes(speaker) ? phrase(s, at + 1) ?? null : null
    if (!subject?.det || speaker === 'ich' && s.low[at] === 'habe' || !allKinds(subject.kinds, /^(?:NOM|AKK)/) || !hasKind(subject.kinds, /^NOM/) || from === at || !/^(?:wo|wie|was|wann|warum|hier|da|dort|heute|gestern|jetzt|dann)$/.test(s.low[from])) continue
    put(at, hasKind(subject.kinds, /^NOM\/SIN/) ? '3:SIN' : '3:PLU', s.tokens.slice(subject.from, subject.noun + 1).map(word => word.text).join(' '))
  }
  // "Es waren einmal eine Prinzessin."
  for (let at = 1; at + 2 < s.tokens.length; at++) {
    if (s.low[at] !== 'es' || !opens(s, at) || s.finite[at + 1] !== SURE || !only(s, at + 1, VERBAL) || persons(s.tokens[at + 1]).has('3:SIN') || !persons(s.tokens[at + 1]).has('3:PLU')) continue
    let place = at + 2
    while (/^(?:einmal|mal|noch|auch|da|dort|hier|nur|dann)$/.test(s.low[place] ?? '')) place++
    const one = phrase(s, place)
    if (one?.det && /^(?:k?eine?|der|das)$/.test(one.det.text) && allKinds(one.kinds, /\/SIN\//) && hasKind(one.kinds, /^NOM/) && !MANY.test(s.tokens[one.noun].text) && !s.low.slice(place, s.to[at]).some(word => COORDINATE.test(word)) && !subjectIn(s, one.noun + 1, s.to[at], 'PLU') && s.tokens[s.to[at]]?.text !== ',') put(at + 1, '3:SIN', told(s, one))
  }
  // "Wo seid meine Schuhe?"
  for (let at = 2; at < s.tokens.length; at++) {
    const many = s.low[at] === 'seid' && !s.low.includes('ihr') ? phrase(s, at + 1) : null
    if (many?.det && hasKind(many.kinds, /^NOM/)) put(at, hasKind(many.kinds, /^NOM\/SIN/) ? '3:SIN' : '3:PLU', told(s, many))
  }
  // "Das sind nicht mein Problem."
  for (let at = 1; at + 2 < s.tokens.length; at++) {
    if (!/^(?:das|dies)$/.test(s.low[at]) || !fresh(s, at) || !/^(?:sind|waren)$/.test(s.low[at + 1])) continue
    let place = at + 2
    while (/^(?:nicht|doch|ja|auch|nur|wirklich|leider|immer|noch|wohl|aber)$/.test(s.low[place] ?? '')) place++
    const one = phrase(s, place)
    if (one?.det && allKinds(one.kinds, /\/SIN\//) && one.noun + 1 >= s.to[at] && /^[.!?]$/.test(s.tokens[s.to[at]]?.text ?? '')) put(at + 1, '3:SIN', s.tokens[at].text)
  }
  for (let start = 1; start < s.tokens.length; start++) {
    // "…, doch von den Bäumen tropfte Wasser": a main clause behind its conjunction
    const led = start > 2 && /^(?:und|aber|doch|denn)$/.test(s.low[start - 1]) && s.tokens[start - 2].text === ',' && ![...s.clauses.values()].some(verb => verb >= start && verb + 1 >= s.to[start])
    if (isMark(s.tokens[start]) || !led && (!fresh(s, start) || s.tokens[start - 1].text === ',' && start > 1)) continue
    const [, end] = half(s, start)
    // "Ein paar Vögel saß auf dem Draht."
    const few = s.low[start] === 'ein' && s.tokens[start + 1]?.text === 'paar' ? phrase(s, start + 2) : null
    const sat = few ? few.noun + 1 : 0
    if (few && sat < end && verbal(s, sat) && persons(s.tokens[sat]).has('3:SIN') && !persons(s.tokens[sat]).has('3:PLU') && !subjectIn(s, sat + 1, end, 'SIN')) put(sat, '3:PLU', `ein paar ${s.tokens[few.noun].text}`)
    const subject = phrase(s, start)
    // "Er und seine Schwester wohnt", "Keiner der Gäste haben"
    const other = /^(?:er|sie|ich)$/.test(s.low[start]) && s.low[start + 1] === 'und' ? phrase(s, start + 2) : null
    if (other?.det && hasKind(other.kinds, /^NOM/)) {
      const verb = other.noun + 1
      const numbers = persons(s.tokens[verb] ?? s.tokens[0])
      if (s.finite[verb] === SURE && only(s, verb, VERBAL) && numbers.has('3:SIN') && !numbers.has('3:PLU') && !subjectIn(s, verb + 1, s.to[verb], 'SIN')) put(verb, s.low[start] === 'ich' ? '1:PLU' : '3:PLU', `${s.tokens[start].text} und ${s.tokens.slice(other.from, other.noun + 1).map(word => word.text).join(' ')}`)
    }
    if (/^(?:keiner|keine|keines|einer|eine|eines|jeder|jede|jedes|niemand|wer)$/.test(s.low[start]) && !subject) {
      const of = s.low[start + 1] === 'von' ? start + 2 : start + 1
      const many = phrase(s, of)
      const verb = of > start + 1 && /^(?:uns|euch|ihnen|denen)$/.test(s.low[of]) ? of + 1 : many?.det && hasKind(many.kinds, of > start + 1 ? /^DAT\/PLU/ : /^GEN\/PLU/) ? many.noun + 1 : 0
      if (verb && verb < end && verbal(s, verb) && persons(s.tokens[verb]).has('3:PLU') && !persons(s.tokens[verb]).has('3:SIN') && !s.finite.slice(verb + 1, end).includes(SURE) && !subjectIn(s, verb + 1, end, 'PLU')) put(verb, '3:SIN', s.tokens[start].text)
    }
    // "Sie lachte beide."
    if (s.low[start] === 'sie' && s.finite[start + 1] === SURE && /^(?:beide|alle)$/.test(s.low[start + 2] ?? '') && start + 3 >= end && !persons(s.tokens[start + 1]).has('3:PLU')) put(start + 1, '3:PLU', s.tokens[start].text)
    if (subject) front(s, start, subject.noun + 1, subject, end, put)
    behind(s, start, end, put)
  }
}

/** Of things, two together may take a verb in the singular: "Ihr Mut und ihre Kraft war groß." */
export const LIVING = /^(?:Hund|Katze|Mann|Frau|Vater|Mutter|Bruder|Schwester|Junge|Mädchen|Kind|Sohn|Tochter|Freund|Freundin|Lehrer|Lehrerin|König|Königin|Prinz|Prinzessin|Onkel|Tante|Opa|Oma|Großvater|Großmutter|Arzt|Ärztin|Nachbar|Nachbarin|Pferd|Chef|Wirt|Wirtin|Alte|Baby|Vogel|Maus|Wolf|Fuchs|Ritter|Zauberer|Hexe|Kommissar|Polizist|Dame|Herr|Kerl|Bauer|Bäuerin|Kellner|Kellnerin|Soldat|Fremde|Kleine|Enkel|Enkelin|Nichte|Neffe|Kater|Esel|Bär|Drache|Riese|Zwerg|Räuber|Dieb|Kapitän|Fischer|Jäger|Müller|Schmied|Pfarrer|Richter|Doktor|Professor|Chefin|Schüler|Schülerin|Student|Studentin|Kollege|Kollegin|Cousin|Cousine|Verkäufer|Verkäuferin|Fahrer|Kuh|Ziege|Schaf|Huhn|Hahn|Ente|Gans|Fisch|Hase|Igel|Hamster|Papagei|Hirsch|Affe|Löwe|Tiger|Frosch|Schlange|Spinne|Fliege)$/
const SUBJECT_BEHIND = /^(?:ich|du|er|sie|es|wir|ihr|man|'?s)$/

function front(s: Sentence, start: number, from: number, subject: NonNullable<ReturnType<typeof phrase>>, end: number, put: Put): void {
  let verb = from
  const shown = s.tokens.slice(subject.from, subject.noun + 1).map(word => word.text).join(' ')
  // "Peter und Anna kommt"
  if (start === 1 && !subject.det && s.low[verb] === 'und' && is(s, verb - 1, NAME) && is(s, verb + 1, NAME) && s.finite[verb + 2] === SURE && only(s, verb + 2, VERBAL)) {
    const numbers = persons(s.tokens[verb + 2])
    if (numbers.has('3:SIN') && !numbers.has('3:PLU') && !subjectIn(s, verb + 3, s.to[verb], 'SIN')) put(verb + 2, '3:PLU', `${shown} und ${s.tokens[verb + 1].text}`)
    return
  }
  // "Mein Bruder und ich geht"
  if (COORDINATE.test(s.low[verb] ?? '') && subject.det) {
    const self = /^(?:ich|wir)$/.test(s.low[verb + 1] ?? '') ? '1:PLU' : /^(?:er|sie)$/.test(s.low[verb + 1] ?? '') ? '3:PLU' : null
    const other = self ? null : phrase(s, verb + 1)
    const last = self ? verb + 1 : other?.det && hasKind(other.kinds, /^NOM/) && subject.kinds && hasKind(subject.kinds, /^NOM/) ? other.noun : 0
    if (!last || !hasKind(subject.kinds, /^NOM/)) return
    const place = last + 1
    const [, stop] = half(s, place)
    if (place < s.to[place] && s.finite[place] === SURE && only(s, place, VERBAL) && ![...persons(s.tokens[place])].some(one => one.endsWith('PLU') && one !== '2:PLU')
      && !subjectIn(s, place + 1, stop, 'SIN') && (self || start === 1 && LIVING.test(s.tokens[subject.noun].text) && LIVING.test(s.tokens[last].text))) put(place, self ?? '3:PLU', `${shown} und ${s.tokens[last].text}`)
    return
  }
  // "Die Farbe der Häuser", "Die Blumen im Garten"
  for (let more = 0; more < 2 && verb < end && !s.finite[verb]; more++) {
    if (s.low[verb] === 'von' && /^(?:gegenüber|nebenan|oben|unten|hier|dort|drüben|früher|heute|gestern)$/.test(s.low[verb + 1] ?? '')) { verb += 2; continue }
    const attribute = phrase(s, is(s, verb, PREPOSITION) ? verb + 1 : verb)
    if (!attribute || !is(s, verb, PREPOSITION) && !(attribute.det && allKinds(attribute.kinds, /^(?:GEN|DAT)/) && hasKind(attribute.kinds, /^GEN/))) break
    verb = attribute.noun + 1
  }
  if (verb >= end || !verbal(s, verb) || !subject.kinds || !subject.det && !/^\p{Lu}/u.test(s.tokens[subject.from].text)) return
  const nominative = new Set([...subject.kinds].filter(kind => kind.startsWith('NOM')))
  const numbers = persons(s.tokens[verb])
  // "Die Geheimnisse darf und kann man nicht verraten."
  if (COORDINATE.test(s.low[verb + 1] ?? '') && subjectIn(s, verb + 2, s.to[verb], 'SIN')) return
  if (ancient(s.tokens[verb]) || SUBJECT_BEHIND.test(s.low[verb + 1] ?? '') || s.low[subject.from] === 'ihr' && numbers.has('2:PLU')) return
  // "Die Zwiebel schälen und würfeln."
  if (is(s, verb, INFINITIVE | PARTICIPLE) && (s.tokens[s.to[verb]]?.text !== '.' || hasKind(subject.kinds, /^AKK/) && verb + 1 === end || is(s, verb + 1, INFINITIVE) || s.finite.slice(end).includes(SURE))) return
  if (!subject.det && s.tokens[subject.noun].text.length < 5) return
  const singular = numbers.has('3:SIN')
  const plural = numbers.has('3:PLU')
  // "Ein lauter Knall ließen alle auffahren": nothing else than the subject
  if (allKinds(subject.kinds, /^NOM\/SIN\/MAS/) && subject.det && subject.adjs.length && plural && !singular && !is(s, verb, INFINITIVE) && !MANY.test(s.tokens[subject.noun].text) && verb === subject.noun + 1) {
    put(verb, '3:SIN', shown)
    return
  }
  if (!nominative.size || s.finite.slice(verb + 1, end).some(one => one === SURE)) return
  if (allKinds(nominative, /PLU/) && !plural && (singular || !numbers.has('2:PLU')) && (!subjectIn(s, verb + 1, end, 'SIN') || doers(s, subject.noun, verb, end) || equates(s, subject, verb))) put(verb, '3:PLU', shown)
  else if (allKinds(nominative, /SIN/) && !singular && !MANY.test(s.tokens[subject.noun].text) && subject.det && (!subjectIn(s, verb + 1, end, 'PLU') || doer(s, subject.noun, verb, end)) && !/^[?!]$/.test(s.tokens.at(-1)?.text ?? '')) {
    const equal = hasLemma(s.tokens[verb], /^(?:sein|bleiben|werden)$/) ? phrase(s, verb + 1) : null
    if (equal && hasKind(equal.kinds, /PLU/)) return
    put(verb, '3:SIN', shown)
  }
}

const told = (s: Sentence, one: NonNullable<ReturnType<typeof phrase>>): string => s.tokens.slice(one.from, one.noun + 1).map(word => word.text).join(' ')

const PEOPLE = /^(?:Kinder|Eltern|Leute|Nachbarn|Freunde|Menschen|Männer|Frauen|Jungen|Jungs|Mädchen|Schüler|Lehrer|Gäste|Brüder|Schwestern|Geschwister|Hunde|Katzen|Kollegen|Großeltern|Bauern|Soldaten|Polizisten|Ärzte|Studenten|Besucher|Bewohner|Touristen|Zwillinge|Söhne|Töchter|Verwandten|Spieler|Arbeiter|Ritter|Piraten|Diebe|Wölfe|Vögel|Drachen|Zwerge|Riesen|Räuber|Feinde|Krieger|Reiter|Wachen|Hexen|Zauberer|Matrosen|Fischer|Jäger|\p{L}+innen)$/u
/** Only somebody does these, and no thing to him. */
const ACTS = /^(?:bauen|lesen|schreiben|kaufen|feiern|spielen|essen|trinken|besuchen|machen|lernen|singen|kochen|backen|tragen|bekommen|brauchen|wissen|hören|sehen|verkaufen|verlieren|öffnen|schließen|putzen|suchen|finden|malen|möchten|mögen|wollen|kennen|fangen|jagen|fressen|waschen|packen|planen|gewinnen|benutzen|tanzen|vergessen|bestellen|bezahlen|erzählen|sagen|geben|nehmen|zeigen|holen|legen|stellen|bringen|zerstören|bewachen|überfallen)$/

/** "Die Kinder hat ein Spiel gespielt": what else could be the subject is what they do. */
function doers(s: Sentence, noun: number, from: number, to: number): boolean {
  if (!PEOPLE.test(s.tokens[noun].text)) return false
  const verbs = s.tokens.slice(from, to).filter((word, no) => is(s, from + no, VERBAL) && /^\p{Ll}/u.test(word.text))
  const owns = hasLemma(s.tokens[from], /^haben$/) && !is(s, to - 1, PARTICIPLE)
  return (owns || verbs.some(word => hasLemma(word, ACTS))) && !s.tokens.slice(from, to).some(word => LIVING.test(word.text)) && !/^(?:er|es|man|jemand|niemand|keiner|wer|der)$/.test(s.low.slice(from, to).find(word => /^(?:er|es|man|jemand|niemand|keiner|wer|der)$/.test(word)) ?? '')
}

/** "Meine Großmutter erzählten oft Märchen" */
const doer = (s: Sentence, noun: number, from: number, to: number): boolean =>
  LIVING.test(s.tokens[noun].text) && s.tokens.slice(from, to).some((word, no) => no === 0 && hasLemma(word, /^haben$/) && !is(s, to - 1, PARTICIPLE) || is(s, from + no, VERBAL) && /^\p{Ll}/u.test(word.text) && hasLemma(word, ACTS)) && !s.tokens.slice(from, to).some(word => PEOPLE.test(word.text) || /^(?:sie|wir|die|alle|beide|viele|einige|manche)$/.test(word.text))

/** The phrase that ends with the noun at a place. */
function phraseEnding(s: Sentence, noun: number): ReturnType<typeof phrase> {
  let found: ReturnType<typeof phrase> = null
  for (let from = noun; from >= Math.max(s.from[noun], noun - 4); from--) {
    const one = phrase(s, from)
    if (one?.noun === noun) found = one
  }
  return found
}

const NO_ONE = /^(?:einige|manche|viele|alle|wenige|beide|mehrere)$/i

/** "weil meine Eltern kommt", "die Kinder, die im Hof spielt" */
function clausal(s: Sentence, put: Put): void {
  for (const [head, verb] of s.clauses) {
    // "wer die Hausaufgaben nicht gemacht haben"
    if (s.low[head] === 'wer' && verbal(s, verb) && verb + 1 >= s.to[verb] && verb > head + 1 && !persons(s.tokens[verb]).has('3:SIN') && persons(s.tokens[verb]).has('3:PLU') && hasLemma(s.tokens[verb], /^(?:haben|werden|wollen|können|müssen)$/) && !s.low.slice(head, verb).some(word => /^(?:wir|sie|alle)$/.test(word))) {
      put(verb, '3:SIN', s.tokens[head].text)
      continue
    }
    // "wie in der Küche jemand sangen"
    const somebody = s.low.findIndex((word, at) => at > head && at < verb && /^(?:jemand|niemand|man|er)$/.test(word) && !is(s, at - 1, PREPOSITION) && !COORDINATE.test(s.low[at + 1]) && !COORDINATE.test(s.low[at - 1]))
    if (somebody > head + 1 && verbal(s, verb) && verb + 1 >= s.to[verb] && !persons(s.tokens[verb]).has('3:SIN') && persons(s.tokens[verb]).has('3:PLU') && !is(s, verb, INFINITIVE) && !s.finite.slice(head, verb).includes(SURE)) {
      put(verb, '3:SIN', s.tokens[somebody].text)
      continue
    }
    if (!verbal(s, verb) || verb + 1 < s.to[verb] && s.finite[verb + 1] !== SURE) continue
    const numbers = persons(s.tokens[verb])
    const [singular, plural] = [numbers.has('3:SIN'), numbers.has('3:PLU')]
    if (singular === plural || s.low.slice(head, verb).some(word => COORDINATE.test(word) || word === 'als' || word === 'wie') && singular !== true) continue
    const relative = /^(?:der|die|das)$/.test(s.low[head]) && (s.tokens[head - 1]?.text === ',' || !opens(s, head))
    if (relative) {
      const noun = s.tokens[head - 1].text === ',' ? head - 2 : head - 1
      const before = noun > 0 ? phraseEnding(s, noun) : null
      if (!before?.det || !before.kinds?.size || is(s, before.from - 1, PREPOSITION) && is(s, before.from - 2, NOUN) || COORDINATE.test(s.low[before.from - 1])) continue
      if (singular && s.low[head] === 'die' && allKinds(before.kinds, /PLU/) && !subjectIn(s, head + 1, verb, 'SIN')) put(verb, '3:PLU', told(s, before))
      const gender = { der: /SIN\/MAS/, die: /SIN\/FEM/, das: /SIN\/NEU/ }[s.low[head]]!
      if (plural && !is(s, verb, INFINITIVE) && allKinds(before.kinds, gender) && !MANY.test(s.tokens[before.noun].text) && !subjectIn(s, head + 1, verb, 'PLU')) put(verb, '3:SIN', told(s, before))
      continue
    }
    if (!CONJUNCTION.test(s.low[head])) continue
    const subject = phrase(s, head + 1)
    if (!subject?.kinds || !subject.det && !subject.adjs.length) continue
    const nominative = new Set([...subject.kinds].filter(kind => kind.startsWith('NOM')))
    if (singular && allKinds(nominative, /PLU/) && (!subjectIn(s, subject.noun + 1, verb, 'SIN') || doers(s, subject.noun, subject.noun + 1, verb + 1))) put(verb, '3:PLU', told(s, subject))
    if (plural && subject.det && !NO_ONE.test(subject.det.text) && !is(s, verb, PARTICIPLE) && allKinds(nominative, /SIN/) && !MANY.test(s.tokens[subject.noun].text) && !subjectIn(s, subject.noun + 1, verb, 'PLU')
      && !(is(s, verb, INFINITIVE) && (verb + 1 < s.to[verb] || s.tokens[verb + 1]?.text !== ',' || COORDINATE.test(s.low[verb + 2] ?? '')))) put(verb, '3:SIN', told(s, subject))
  }
  // "Die Nachricht, dass der Krieg vorbei war, verbreiteten sich schnell."
  const first = phrase(s, 1)
  const inserted = first ? s.clauses.get(first.noun + 2) ?? (is(s, first.noun + 2, PREPOSITION) ? s.clauses.get(first.noun + 3) : undefined) : undefined
  if (first?.det && s.tokens[first.noun + 1]?.text === ',' && inserted && s.tokens[inserted + 1]?.text === ',' && s.finite[inserted + 2] === SURE && verbal(s, inserted + 2) && !is(s, inserted + 2, INFINITIVE)) {
    const at = inserted + 2
    const numbers = persons(s.tokens[at])
    const nominative = new Set([...first.kinds ?? []].filter(kind => kind.startsWith('NOM')))
    const other = (number: 'SIN' | 'PLU') => subjectIn(s, at + 1, s.to[at], number)
    if (numbers.has('3:PLU') && !numbers.has('3:SIN') && allKinds(nominative, /SIN/) && !MANY.test(s.tokens[first.noun].text) && !other('PLU')) put(at, '3:SIN', told(s, first))
    if (numbers.has('3:SIN') && !numbers.has('3:PLU') && allKinds(nominative, /PLU/) && !other('SIN')) put(at, '3:PLU', told(s, first))
  }
  // "Die Männer tranken Schnaps und erzählte sich Witze."
  const verb = first ? first.noun + 1 : 0
  if (first?.det && verb < s.to[1] && s.finite[verb] === SURE && verbal(s, verb) && s.clauses.size === 0) {
    const both = s.low.indexOf('und', verb)
    const at = both + 1
    const [one, two] = [persons(s.tokens[verb]), persons(s.tokens[at] ?? s.tokens[0])]
    const nominative = new Set([...first.kinds ?? []].filter(kind => kind.startsWith('NOM')))
    if (both > 0 && at < s.to[1] && s.finite[at] === SURE && verbal(s, at) && !is(s, at, INFINITIVE | PARTICIPLE)) {
      if (allKinds(nominative, /PLU/) && one.has('3:PLU') && !one.has('3:SIN') && two.has('3:SIN') && !two.has('3:PLU') && !subjectIn(s, at + 1, s.to[at], 'SIN')) put(at, '3:PLU', told(s, first))
      if (allKinds(nominative, /SIN/) && one.has('3:SIN') && !one.has('3:PLU') && two.has('3:PLU') && !two.has('3:SIN') && !subjectIn(s, at + 1, s.to[at], 'PLU')) put(at, '3:SIN', told(s, first))
    }
  }
  // "Sie stand auf und gingen zum Fenster."
  for (let at = 4; at < s.tokens.length; at++) {
    const from = s.from[at]
    if (s.low[at - 1] !== 'und' || !/^(?:ich|er|sie|es|man)$/.test(s.low[from]) || s.finite[at] !== SURE || !verbal(s, at) || is(s, at, INFINITIVE | PARTICIPLE) || s.finite[from + 1] !== SURE) continue
    const [first, second] = [persons(s.tokens[from + 1]), persons(s.tokens[at])]
    const one = s.low[from] === 'ich' ? '1:SIN' : '3:SIN'
    if (first.has(one) && !first.has('3:PLU') && (second.has('3:PLU') || second.size === 1 && second.has('2:PLU') && at + 1 < s.to[at]) && !second.has(one) && !subjectIn(s, at + 1, s.to[at], 'PLU') && !s.low.slice(from, at - 1).includes('und')) put(at, one, s.tokens[from].text)
  }
  // "Der Wind wehte und die Fenster klapperte."
  for (let at = 3; at < s.tokens.length; at++) {
    if (s.low[at - 1] !== 'und' || [...s.clauses.keys()].some(head => s.from[head] === s.from[at]) || HEAD.test(s.low[s.from[at]]) && s.from[at] > 1 || !s.finite.slice(s.from[at], at).includes(SURE)) continue
    const subject = phrase(s, at)
    const verb = subject ? subject.noun + 1 : 0
    if (!subject?.det || !verb || verb >= s.to[at] || s.finite[verb] !== SURE || !verbal(s, verb) || is(s, verb, PARTICIPLE) || s.finite.slice(verb + 1, s.to[at]).includes(SURE)) continue
    const numbers = persons(s.tokens[verb])
    const nominative = new Set([...subject.kinds ?? []].filter(kind => kind.startsWith('NOM')))
    if (numbers.has('3:SIN') && !numbers.has('3:PLU') && allKinds(nominative, /PLU/) && !subjectIn(s, verb + 1, s.to[at], 'SIN') && verb - 1 > at && !/^(?:er|sie|es|ich|wer)$/.test(s.low[s.from[at]])) put(verb, '3:PLU', told(s, subject))
  }
  // "Als der Regen aufhörte, war die Straßen nass."
  const ends = new Set(s.clauses.values())
  for (let at = 3; at < s.tokens.length; at++) {
    const behindClause = s.tokens[at - 1].text === ',' && ends.has(at - 2) && s.from[at - 2] === 1 && opens(s, 1)
    if (s.finite[at] && (behindClause && s.finite[at] === SURE && [...s.clauses].some(([head, verb]) => head === 1 && verb === at - 2 && CONJUNCTION.test(s.low[1])))) inverted(s, at, put)
  }
}

/** "Die Zwerge ist ein Volk": with "sein" the plural decides, on whichever side it stands. */
const equates = (s: Sentence, subject: NonNullable<ReturnType<typeof phrase>>, verb: number): boolean =>
  subject.det !== null && hasLemma(s.tokens[verb], /^sein$/) && /^(?:ist|war)$/.test(s.low[verb]) && !/^(?:Jahre|Tage|Stunden|Wochen|Monate|Meter|Male|Minuten|Zeiten|Kilometer|Euro|Schritte)$/.test(s.tokens[subject.noun].text) && !is(s, s.to[verb] - 1, PARTICIPLE | BARE)
  && !/^(?:er|sie|es|man|das|alles|nichts|jemand|niemand|mir|ihm|ihr|uns|mein|sein)$/.test(s.low[verb + 1])

/** A verb with its subject right behind it. */
function inverted(s: Sentence, verb: number, put: Put): void {
  if (!verbal(s, verb) || hasLemma(s.tokens[verb], /^(?:geben|heißen|brauchen|gelten)$/)) return
  const numbers = persons(s.tokens[verb])
  const [singular, plural] = [numbers.has('3:SIN'), numbers.has('3:PLU')]
  // "Danach ging alle nach Hause."
  if (singular && !plural && /^(?:alle|beide|viele|einige|manche)$/.test(s.low[verb + 1] ?? '') && !phrase(s, verb + 1) && verb + 2 <= s.to[verb] && !subjectIn(s, verb + 2, s.to[verb], 'SIN')) put(verb, '3:PLU', s.tokens[verb + 1].text)
  let next = verb + 1
  while (/^(?:noch|schon|auch|nur|wieder|immer|jetzt|nun|gerade|plötzlich|bereits|dort|hier|heute|gestern|damals|manchmal|oft)$/.test(s.low[next] ?? '')) next++
  const subject = phrase(s, next)
  if (singular === plural || !subject?.kinds?.size || !subject.det && is(s, verb, REQUEST) && opens(s, verb) || NO_ONE.test(subject.det?.text ?? '') && plural || is(s, verb, REQUEST) && s.tokens[verb].text.endsWith('e')) return
  const nominative = new Set([...subject.kinds].filter(kind => /^NOM/.test(kind)))
  const rest = (number: 'SIN' | 'PLU') => subjectIn(s, subject.noun + 1, s.to[verb], number)
  if (singular && allKinds(nominative, /PLU/) && !rest('SIN')) put(verb, '3:PLU', told(s, subject))
  if (plural && subject.det && !is(s, verb, INFINITIVE) && allKinds(nominative, /SIN/) && !MANY.test(s.tokens[subject.noun].text) && !rest('PLU') && !s.low.slice(verb, s.to[verb]).some(word => COORDINATE.test(word)) && s.tokens[s.to[verb]]?.text !== ',') put(verb, '3:SIN', told(s, subject))
}

/** "Auf dem Tisch liegt zwei Bücher." */
function behind(s: Sentence, start: number, end: number, put: Put): void {
  let verb = start
  while (verb < end && !s.finite[verb]) verb++
  if (verb === start || verb >= end || s.finite[verb] !== SURE || !verbal(s, verb) || !is(s, start, PREPOSITION) && !/^(?:mir|dir|ihm|ihr|ihnen|uns|euch|herein|heraus|hinaus|hinein|herunter|hinterher|gestern|heute|morgen|hier|dort|draußen|drinnen|drüben|oben|unten|hinten|vorn|vorne|früher|damals|manchmal|oft|nachts|abends|morgens|überall|plötzlich|bald|endlich|jetzt|nun|da|dann|langsam|leise|schnell|irgendwo|irgendwann|immer|daneben|dahinter|davor|darunter|darüber|dazwischen)$/.test(s.low[start]) || s.tokens[verb].text.endsWith('e') && is(s, verb, REQUEST)) return
  if (s.low[start] === 'ihr' && persons(s.tokens[verb]).has('2:PLU')) return
  if (!subjectIn(s, /^(?:ihr|ihnen)$/.test(s.low[start]) ? start + 1 : start, verb, persons(s.tokens[verb]).has('3:SIN') ? 'SIN' : 'PLU')) inverted(s, verb, put)
}

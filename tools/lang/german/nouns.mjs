// Declines nouns: their plural as the dictionary names it or as their last part has it, their cases by rule.
import { isPlural, turned } from './ding.mjs'
import { capital, small } from './letters.mjs'

const NAMES = { m: 'MAS', f: 'FEM', n: 'NEU' }
const WEAK_ENDS = /(?:[^h]ent|ant|ist|[kmnrz]at|oge|[^k]et|it|[^o]ot|ast|nom|soph|graf|graph|mensch|held|bär|fürst|christ|prinz|narr|ahn|oph|urg|arch)$/i
/** "der Name, des Namens": weak, but with a genitive of their own. */
const WITH_ENS = /(?:^|[a-zäöüß])(?:name|gedanke|glaube|wille|friede|funke|same|haufe|buchstabe)$/i
/** Declined both ways: "des Nachbarn" and "des Nachbars". */
const EITHER = /(^|[a-zäöüß])(nachbar|bauer|ungar|papagei|fels|oberst|magnet|spatz|untertan|typ|mast|greif|elf|automatik)$/i
/** "die Ellbogen", "die Guthaben": nouns in -en keep their form in the plural, but for what nobody counts. */
const UNCOUNTED = /^(?:Regen|Segen|Norden|Osten|Süden|Westen|Weizen|Roggen|Hopfen|Husten|Schnupfen|Frieden)$/
const COUNTED = /(?:vergnügen|guthaben|andenken|anliegen|vorhaben|anwesen|vermögen|verfahren|versprechen|vorkommen|almosen|bedenken|examen|wecken)$/i
const BOTH_WAYS = /(?:bogen|magen|wagen|kasten|kragen)$/i
const ONE_SYLLABLE = /^[^aeiouyäöü]*[aeiouyäöü]{1,2}[^aeiouyäöü]+$/i


const of = (cases, number, gender) => cases.split(' ').map(casus => `SUB:${casus}:${number}:${gender}`)

/** The plural where nothing names one: by the ending, else the first that the spelling knows. */
function guessed(word, gender, known, all, flagsOf) {
  if (gender === 'f') {
    if (/(ung|heit|keit|schaft|ion|tät|ur|enz|anz|ei|ik)$/.test(word)) return [`${word}en`]
    if (/[^aeiouäöü]in$/.test(word)) return [`${word}nen`]
    if (/e$/.test(word)) return [`${word}n`]
    return [`${word}en`, `${word}n`, `${turned(word)}e`, `${word}s`].filter(known).slice(0, 1)
  }
  if (/käse$/i.test(word) || /en$/.test(word) && (gender === 'm' ? !UNCOUNTED.test(word) : COUNTED.test(word))) return [word]
  // "die Gewerbe", "die Trinkgelage"
  if (gender === 'n' && /(?:^G|[^aeiouäöü]g)e[^aeiouäöü].*[^e]e$/.test(word)) return [word]
  // "Offiziere", but "Lehrer"
  if (/(chen|lein|er|el)$/.test(word)) return [known(`${word}e`) ? `${word}e` : word]
  if (/ling$|nis$/.test(word)) return [word + (word.endsWith('nis') ? 'se' : 'e')]
  if (/(kaffee|tee|gelee|klischee|komitee|püree)$/i.test(word)) return [`${word}s`]
  if (gender === 'm' && /e$/.test(word)) return [`${word}n`]
  // "Räuber" is no plural of "Raub", nor "Bannen" one of "Bann".
  const isOther = form => form.endsWith('er') && (all.has(form) || flagsOf(form)?.includes('S')) || form.endsWith('en') && known(small(form))
  return [`${turned(word)}e`, `${turned(word)}er`, `${word}e`, `${word}er`, `${word}en`, `${word}n`].filter(form => form !== word && known(form) && !isOther(form)).slice(0, 1)
}

/**
 * Files the nouns of the dictionary. `known` says whether the spelling holds exactly this form: of a compound it
 * doesn't hold, the last part is asked instead.
 */
export function nouns(words, { nouns: all, plurals: alone, sure }, known, flagsOf) {
  /** The longest known noun that ends this one, for a compound; the front must be long enough to be a word. */
  const headOf = (word, gender) => {
    for (let at = 2; at <= word.length - 3; at++) {
      const head = capital(word.slice(at))
      if (all.get(head)?.has(gender) && known(head)) return head
    }
    return null
  }
  /** The plurals of a compound as its last part has them. */
  const ofTail = (word, gender) => {
    for (let at = 3; at <= word.length - 4; at++) {
      const many = [...all.get(capital(word.slice(at)))?.get(gender) ?? []]
      if (many.length && (known(word.slice(0, at)) || known(small(word.slice(0, at))) || word[at - 1] === 's' && known(word.slice(0, at - 1)))) return many.map(form => word.slice(0, at) + small(form))
    }
    return []
  }
  const seen = new Set()

  for (const [word, genders] of all) {
    if (word.length < 2) continue
    for (const [gender, named] of genders) {
      // "der Angestellte" is an adjective used as a noun, and was filed as one.
      if (gender === 'm' && genders.has('f') && word.endsWith('e') && words.has(word) && !sure.has(word) && (flagsOf(word) ?? 'R').includes('R')) continue
      const name = NAMES[gender]
      const head = known(word) ? word : headOf(word, gender)
      const front = head ? word.slice(0, word.length - head.length) : ''
      const holds = end => head !== null && known(head + end)
      let many = [...named]
      // Where the spelling knows one plural of a word it holds, another is a slip.
      if (known(word)) {
        if (many.some(known)) many = many.filter(form => known(form) || sure.has(form))
        else if (guessed(word, gender, known, all, flagsOf).some(known)) many = []
      }
      if (!many.length && head && head !== word) many = [...all.get(head).get(gender)].map(form => front + small(form))
      if (!many.length) many = guessed(head ?? word, gender, known, all, flagsOf).map(form => head && head !== word ? front + small(form) : form)
      many = many.filter(form => isPlural(form, word))
      if (gender === 'm' && BOTH_WAYS.test(word) && !many.includes(word)) many.push(word)
      // "Stützpunkt" is declined as "Punkt" is, even where no list shows its plural.
      if (!many.length) many = ofTail(word, gender)

      const obliques = many.filter(form => form === `${word}n` || form === `${word}en`)
      // "Zeuges" would be a form of "Zeug".
      const weak = gender === 'm' && (WEAK_ENDS.test(word) || /[^e]e$/.test(word) && !/käse$/i.test(word))
      const strong = EITHER.test(word) || /or$/.test(word) || !(weak && !known(word)) && (!/[^e]e$/.test(word) || !known(word.slice(0, -1))) && (holds('s') || holds('es'))
      if (gender === 'f') words.add(word, word, of('NOM GEN DAT AKK', 'SIN', name))
      else if (/herr$/i.test(word)) {
        words.add(word, word, of('NOM', 'SIN', name))
        words.add(`${word}n`, word, of('GEN DAT AKK', 'SIN', name))
      } else if (/(^|[a-z])herz$/i.test(word) && gender === 'n') {
        words.add(word, word, of('NOM DAT AKK', 'SIN', name))
        words.add(`${word}ens`, word, of('GEN', 'SIN', name))
        words.add(`${word}en`, word, of('DAT', 'SIN', name))
      } else if (gender === 'm' && WITH_ENS.test(word)) {
        words.add(word, word, of('NOM', 'SIN', name))
        words.add(`${word}ns`, word, of('GEN', 'SIN', name))
        words.add(`${word}n`, word, of('DAT AKK', 'SIN', name))
      } else if (gender === 'm' && obliques.length && !strong && (/[^e]e$/.test(word) || head !== null && !holds('e') || WEAK_ENDS.test(word))) {
        words.add(word, word, of('NOM', 'SIN', name))
        words.add(obliques[0], word, of('GEN DAT AKK', 'SIN', name))
      } else {
        words.add(word, word, of('NOM DAT AKK', 'SIN', name))
        if (gender === 'm' && obliques.length && (EITHER.test(word) || weak)) words.add(obliques[0], word, of('GEN DAT AKK', 'SIN', name))
        for (const form of genitives(word, holds)) words.add(form, word, of('GEN', 'SIN', name))
        if ((ONE_SYLLABLE.test(word) || word.length <= 10 && holds('es')) && !/[aeiouyäöü]$|(nis|is|us|os)$/.test(word) || word === 'Haus') words.add(`${word}e`, word, of('DAT', 'SIN', name), true)
      }
      for (const form of many) {
        seen.add(form)
        plural(words, form, word, name)
      }
    }
  }
  for (const form of alone) {
    if (seen.has(form) || all.has(form)) continue
    plural(words, form, form, 'NOG')
  }
}

/** A form that the spelling makes of a noun and no rule here gave. */
export function stray(words, form, stem, known) {
  if (form.endsWith('chen')) { words.add(form, form, [...of('NOM DAT AKK', 'SIN', 'NEU'), ...of('NOM GEN DAT AKK', 'PLU', 'NEU')]); return }
  if (form.endsWith('chens')) { words.add(form, form.slice(0, -1), of('GEN', 'SIN', 'NEU')); return }
  if (/(in|innen|ung|ungen)$/i.test(form)) return
  for (const gender of words.genders(stem)) {
    if (form === `${stem}s` || form === `${stem}es`) { if (gender !== 'FEM') words.add(form, stem, of('GEN', 'SIN', gender)) }
    else if (form.endsWith('n') && form.slice(0, -1) !== stem && known(form.slice(0, -1))) words.add(form, stem, of('DAT', 'PLU', gender))
    else plural(words, form, stem, gender)
  }
}

function plural(words, form, lemma, gender) {
  if (/[ns]$/.test(form)) { words.add(form, lemma, of('NOM GEN DAT AKK', 'PLU', gender)); return }
  words.add(form, lemma, of('NOM GEN AKK', 'PLU', gender))
  words.add(/[aiouy]$/.test(form) ? form : `${form}n`, lemma, of('DAT', 'PLU', gender))
}

function genitives(word, holds) {
  if (/nis$/.test(word)) return [`${word}ses`]
  if (/bus$/i.test(word) && holds('ses')) return [`${word}ses`]
  if (/s$/.test(word)) return ONE_SYLLABLE.test(word) || holds('es') ? [`${word}es`] : [word]
  if (/(ß|x|z|sch|st)$/.test(word)) return [`${word}es`, ...holds('s') ? [`${word}s`] : []]
  if (/([aeiouyäöü]|el|er|en|em|lein|ing|ling)$/.test(word) && !/ei$/.test(word)) return [`${word}s`]
  return holds('es') || ONE_SYLLABLE.test(word) ? [`${word}es`, `${word}s`] : [`${word}s`]
}

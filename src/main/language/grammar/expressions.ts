// The expressions of a package's rules keep the dialect of their rule files: a flag may stand anywhere and reaches to
// the end of its group, a backslash may stand before any sign, and a few classes mean ASCII. Here they are turned into
// this engine's own. It knows one case rule for a whole expression, so where a rule changes it on the way, the letters
// that fold are written out in both cases.

/** Classes that mean ASCII in the rule files, as members of a class. */
const POSIX: Record<string, string> = {
  '\\p{Punct}': '\\x21-\\x2F\\x3A-\\x40\\x5B-\\x60\\x7B-\\x7E',
  '\\p{Alpha}': 'A-Za-z',
}
/** What asks for code points in place of UTF-16 units: a property class, an escaped code point, a surrogate pair. */
const NEEDS_U = /\\(?:[pP]\{|u\{|u[dD][89abAB])/
/** What asks for classes within classes. */
const NEEDS_V = /\[[^\]]*&&/
/** An expression that names a case is never meant to fold. */
const CASED = /\\p\{L[ul]\}/
const CASES = '\\p{Lu}\\p{Ll}\\p{Lt}'
/** Where every escape must mean something, the backslash stays before these alone. */
const KEPT = /^\\[dDsSwWbBnrtfvkc0-9pPuxAzZQEG^$\\.*+?()[\]{}|/]/

const SIGN = String.raw`\\(?:u\{[\da-fA-F]+\}|u[\da-fA-F]{4}|x[\da-fA-F]{2}|[pP]\{[^}]*\}|k<[^>]*>|c[A-Za-z]|[^])|[^]`
const UNIT = new RegExp([
  String.raw`\(\?(?<flags>-?[A-Za-z]*)\)`,
  String.raw`(?<group>\((?:\?(?:-?i:|[:=!]|<[=!]|<[^>]*>))?)`,
  String.raw`(?<edge>[$^])(?=[*+?{])`,
  String.raw`(?<star>\*)\{\d+(?:,\d*)?\}`,
  `(?<sign>${SIGN})`,
].join('|'), 'uy')
/** What must not stand bare in a class that may hold classes. */
const BARE = /^[(){}/|-]$/
const MEMBER = new RegExp(String.raw`(?<from>${SIGN})(?:-(?<to>(?!\])(?:${SIGN})))?`, 'uy')

/** What nothing is to be done about without: most expressions are a few words. */
const FOREIGN = /\\|\(\?|[$^*][*+?{]/

const compiled = new Map<string, RegExp>()

/**
 * The compiled form of a rule's expression, one and the same for the same question. It must match a text from end to
 * end unless `whole` is false. Throws where the expression is none.
 */
export function expr(source: string, cs: boolean, whole = true): RegExp {
  const key = `${cs ? 'c' : 'f'}${whole ? 'w' : 'p'}${source}`
  const held = compiled.get(key)
  if (held) return held
  const { body, flags } = ready(source, cs)
  const made = new RegExp(whole ? `^(?:${body})$` : body, flags)
  compiled.set(key, made)
  return made
}

/** What the engine is to compile, not yet anchored. */
export function ready(source: string, cs: boolean): { body: string; flags: string } {
  const mode = NEEDS_V.test(source) ? 'v' : NEEDS_U.test(source) ? 'u' : ''
  const folds = !cs && !CASED.test(source)
  if (mode !== 'v' && !FOREIGN.test(source)) return { body: source, flags: (folds ? 'i' : '') + mode }
  const { body, rules } = translate(source, mode, folds, false)
  if (rules.size < 2) return { body, flags: (rules.has(true) ? 'i' : '') + mode }
  return { body: translate(source, mode, folds, true).body, flags: mode }
}

/** The expression rewritten, and the case rules in force somewhere in it. `spells` writes both cases out. */
function translate(source: string, mode: string, folds: boolean, spells: boolean): { body: string; rules: Set<boolean> } {
  const rules = new Set<boolean>()
  const outer: boolean[] = []
  let body = ''
  let classes = 0
  let at = 0
  const next = (form: RegExp): Record<string, string | undefined> => {
    form.lastIndex = at
    const { groups } = form.exec(source)!
    at = form.lastIndex
    return groups!
  }

  while (at < source.length) {
    if (source[at] === '[' && (!classes || mode === 'v')) {
      classes++
      body += source[at++]
      if (source[at] === '^') body += source[at++]
      continue
    }
    if (classes && source[at] === ']') {
      classes--
      body += source[at++]
      continue
    }
    if (classes) {
      const { from, to } = next(MEMBER)
      rules.add(folds)
      const [first, last] = [POSIX[from!] ?? from!, to ?? ''].map(sign => mode === 'v' && BARE.test(sign) ? `\\${sign}` : sign)
      const members = (last ? `${first}-${last}` : first) + (spells && folds ? otherCases(from!, to ?? from!) : '')
      // Beside an intersection stands one sign or a class, never a bare range.
      body += mode === 'v' && members !== from ? `[${members}]` : members
      continue
    }
    const { flags, group, edge, star, sign } = next(UNIT)
    if (flags !== undefined) {
      if (flags.includes('i')) folds = !flags.startsWith('-')
    } else if (group) {
      outer.push(folds)
      if (group.endsWith('i:')) folds = group === '(?i:'
      body += group.endsWith('i:') ? '(?:' : group
    } else if (edge) body += `(?:${edge})`
    else if (star) body += star
    else if (sign === ')') {
      folds = outer.pop() ?? folds
      body += sign
    } else if (POSIX[sign!]) body += `[${POSIX[sign!]}]`
    else {
      rules.add(folds)
      const bare = mode && sign![0] === '\\' && !KEPT.test(sign!) ? sign!.slice(1) : sign!
      const more = spells && folds ? otherCases(bare, bare) : ''
      body += more ? `[${bare}${more}]` : bare
    }
  }
  return { body, rules }
}

/** What a stretch of signs also takes where it folds, as members of a class. */
function otherCases(from: string, to: string): string {
  if (/^\\p\{L[ult]\}$/.test(from)) return CASES
  const first = codeOf(from)
  const last = codeOf(to)
  if (first === null || last === null) return ''
  const more = new Set<number>()
  for (let code = first; code <= last; code++) {
    const char = String.fromCodePoint(code)
    for (const other of [char.toLowerCase(), char.toUpperCase()]) {
      const folded = other.codePointAt(0)!
      if (other.length === char.length && (folded < first || folded > last)) more.add(folded)
    }
  }
  return String.fromCodePoint(...more)
}

/** The code point a sign stands for, null for a class or anything else. */
function codeOf(sign: string): number | null {
  if (sign[0] !== '\\' || sign.length < 2) return sign.codePointAt(0)!
  const code = /^\\(?:x|u\{?)([\da-fA-F]+)\}?$/.exec(sign)?.[1]
  return code ? parseInt(code, 16) : null
}

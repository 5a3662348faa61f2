// A small reader for the markup inside documents. It goes through the text once and tells what it meets, builds no tree
// and follows nothing: a document's own declarations are passed over, so that no entity can grow and none is fetched.

/** What hears the markup. An element written empty is told as opened and closed. */
export interface Sight {
  /** `tag` is what stands behind the name; `attr` reads it. */
  open(name: string, tag: string): void
  close(name: string): void
  /** Text with its references decoded. */
  text(text: string): void
}

export type Entities = Readonly<Record<string, string>>
export const XML_ENTITIES: Entities = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }

/** Tells everything from `from` on. Markup that is torn is read as far as it goes. */
export function walk(source: string, see: Sight, { from = 0, entities = XML_ENTITIES } = {}): void {
  // A sign that is not ahead now never is again, and looking for it at every turn would make a hostile file endless.
  const gone = new Set<string>()
  const find = (sign: string, at: number): number => {
    if (gone.has(sign)) return -1
    const found = source.indexOf(sign, at)
    if (found < 0) gone.add(sign)
    return found
  }
  /** The place behind a sign, or the end. */
  const past = (sign: string, at: number): number => {
    const found = find(sign, at)
    return found < 0 ? source.length : found + sign.length
  }
  /** The end of a tag; a `>` in a quoted value is none. */
  const tagEnd = (from: number): number => {
    for (let at = from; at < source.length; at++) {
      const code = source.charCodeAt(at)
      if (code === GREATER) return at
      if (code !== QUOTE && code !== APOSTROPHE) continue
      const shut = find(code === QUOTE ? '"' : "'", at + 1)
      if (shut < 0) return find('>', at)
      at = shut
    }
    return -1
  }

  let at = from
  while (at < source.length) {
    if (source.charCodeAt(at) !== LESS) {
      const next = find('<', at)
      const end = next < 0 ? source.length : next
      see.text(decoded(source.slice(at, end), entities))
      at = end
      continue
    }
    const code = source.charCodeAt(at + 1)
    if (code === EXCLAMATION) {
      if (source.startsWith('<!--', at)) at = past('-->', at + 4)
      else if (source.startsWith('<![CDATA[', at)) {
        const end = find(']]>', at)
        see.text(source.slice(at + 9, end < 0 ? source.length : end))
        at = end < 0 ? source.length : end + 3
      } else at = pastDeclaration(source, at, past)
      continue
    }
    if (code === QUESTION) { at = past('>', at); continue }
    const closes = code === SLASH
    const start = at + (closes ? 2 : 1)
    let nameEnd = start
    while (nameEnd < source.length && !endsName(source.charCodeAt(nameEnd))) nameEnd++
    const end = nameEnd === start ? -1 : tagEnd(nameEnd)
    if (end < 0) { at++; continue }
    const name = source.slice(start, nameEnd)
    if (closes) see.close(name)
    else {
      see.open(name, source.slice(nameEnd, end))
      if (source.charCodeAt(end - 1) === SLASH) see.close(name)
    }
    at = end + 1
  }
}

const [LESS, GREATER, SLASH, QUOTE, APOSTROPHE, EXCLAMATION, QUESTION] = [...'<>/"\'!?'].map(sign => sign.charCodeAt(0))
const endsName = (code: number) => code <= 32 || code === GREATER || code === SLASH

/** Past a declaration and, where it has one, the whole subset in brackets: nothing in there is text. */
function pastDeclaration(source: string, at: number, past: (sign: string, at: number) => number): number {
  const end = past('>', at)
  const bracket = source.slice(at, end).indexOf('[')
  return bracket < 0 ? end : past('>', past(']', at + bracket))
}

/**
 * An attribute of a tag, decoded, or null where the tag has none of that name. The name is taken whole, its prefix
 * with it.
 */
export function attr(tag: string, name: string, entities = XML_ENTITIES): string | null {
  for (let at = tag.indexOf(name); at >= 0; at = tag.indexOf(name, at + 1)) {
    if (!(tag.charCodeAt(at - 1) <= 32)) continue
    let next = at + name.length
    while (tag.charCodeAt(next) <= 32) next++
    if (tag[next] !== '=') continue
    do next++; while (tag.charCodeAt(next) <= 32)
    const quote = tag[next]
    if (quote !== '"' && quote !== "'") continue
    const end = tag.indexOf(quote, next + 1)
    return end < 0 ? null : decoded(tag.slice(next + 1, end), entities)
  }
  return null
}

/** The text with its references decoded. One that names nothing stays as written. */
export function decoded(text: string, entities = XML_ENTITIES): string {
  if (!text.includes('&')) return text
  return text.replace(/&(?:#(\d{1,10})|#[xX]([0-9a-fA-F]{1,8})|([a-zA-Z][a-zA-Z0-9]*));/g, (whole, decimal, hex, name) => {
    if (name) return Object.hasOwn(entities, name) ? entities[name] : whole
    const code = hex ? parseInt(hex, 16) : Number(decimal)
    return code > 0x10FFFF || (code >= 0xD800 && code <= 0xDFFF) ? whole : String.fromCodePoint(code)
  })
}

const LOOSE = /[\t\r\n\f]| {2}/
/** The text with every row of blanks as one, which is all they mean between tags. Most text has none to change. */
export const collapsed = (text: string): string => LOOSE.test(text) ? text.replace(/[ \t\r\n\f]+/g, ' ') : text

/** The text of a markup file: by its mark, by what it says of itself, and as UTF-8 where it says nothing. */
export function markupText(bytes: Uint8Array | undefined): string {
  if (!bytes) return ''
  const marked = bytes[0] === 0xFE && bytes[1] === 0xFF ? 'utf-16be' : bytes[0] === 0xFF && bytes[1] === 0xFE ? 'utf-16le' : null
  const said = /^<\?xml[^>]*\sencoding\s*=\s*["']([\w-]+)["']/.exec(Buffer.from(bytes.subarray(0, 200)).toString('latin1'))?.[1]
  try { return new TextDecoder(marked ?? said ?? 'utf-8').decode(bytes) } catch { return new TextDecoder().decode(bytes) }
}

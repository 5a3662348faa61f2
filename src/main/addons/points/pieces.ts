import { ANCHOR } from '../../../common/editor'

// What an add-on writes for its elements goes into the author's file as it is. So it is read here first: one faulty piece
// would have the whole file called damaged, govern the text behind it, or fetch and run what the file does not carry.

/** What a format of the export is called where an add-on writes for it. */
export const ELEMENT_FORMATS = ['docx', 'html', 'epub', 'rtf', 'markdown', 'text'] as const
export type ElementFormat = (typeof ELEMENT_FORMATS)[number]
type XmlFormat = 'docx' | 'html' | 'epub'

/** In UTF-16 units. A formula in Word's own markup grows to many times the length of its source. */
const MOST = 2 * 1024 * 1024

/** Why a piece may not go into a file of this format, as the end of a sentence that begins with "the piece"; null where it may. */
export function pieceFault(format: ElementFormat, piece: unknown): string | null {
  if (typeof piece !== 'string') return 'is no string'
  if (piece.length > MOST) return `is longer than ${MOST} characters`
  if (piece.includes(ANCHOR)) return 'holds U+FFFC'
  if (format === 'markdown' || format === 'text') return /[^\P{Cc}\n\t]/u.test(piece) ? 'holds a control character' : null
  try {
    if (format === 'rtf') readRtf(piece)
    else readXml(piece, format)
    return null
  } catch (fault) {
    if (fault instanceof Fault) return fault.message
    throw fault
  }
}

class Fault extends Error {}
function refuse(why: string): never { throw new Fault(why) }

/** The fields a word processor works out of the text alone. Others fetch a file or run a program. */
const FIELDS = ['EQ', 'SEQ', 'REF', 'PAGEREF', 'SYMBOL', 'QUOTE', 'HYPERLINK']
const FIELD = new RegExp(`^(?:${FIELDS.join('|')})(?![a-z0-9])`, 'i')
const NO_FIELD = `holds a field that does not begin with ${FIELDS.join(', ')}`

// RTF

/** Characters and breaks: what may stand outside a group of the piece's own. */
const LOOSE = new Set(['u', 'par', 'line', 'tab', 'emdash', 'endash', 'emspace', 'enspace', 'qmspace', 'bullet', 'lquote', 'rquote', 'ldblquote', 'rdblquote', 'zwj', 'zwnj', 'ltrmark', 'rtlmark'])
/** Something to run, or a file to fetch. */
const RTF_SHUT_OUT = new Set(['object', 'objdata', 'template'])
const RTF_SIGN = /\\(?:([A-Za-z]+)(-?\d+)?( ?)|'[0-9A-Fa-f]{2}|([^A-Za-z']))/y
const SHOWN_INSTEAD = /[^\\{}\r\n\t]|\\'[0-9A-Fa-f]{2}/y

function readRtf(piece: string): void {
  if (/[^\x20-\x7E\r\n\t]/.test(piece)) refuse('holds a character that is not ASCII; RTF spells it as \\uN?')
  let depth = 0
  for (let at = 0; at < piece.length;) {
    const char = piece[at]
    if (char !== '\\') {
      if (char === '{') depth++
      else if (char === '}' && --depth < 0) refuse('closes a group it did not open')
      at++
      continue
    }
    RTF_SIGN.lastIndex = at
    const sign = RTF_SIGN.exec(piece)
    if (!sign) refuse("holds a backslash at its end, or a \\' without two hex digits")
    at = RTF_SIGN.lastIndex
    const [, word, number = '', blank, symbol] = sign
    if (word === undefined && symbol !== '*') continue
    const spelled = `\\${word ?? symbol}${number}`
    if (word === 'bin' || word === 'uc') refuse(`holds ${spelled}, which changes what a reader takes as text after it`)
    if (RTF_SHUT_OUT.has(word)) refuse(`holds ${spelled}, which runs or fetches what the file does not carry`)
    if (depth === 0 && !LOOSE.has(word)) refuse(`sets ${spelled} outside a group of its own, where it holds on into the author's text; put it in {…}`)
    // Read right behind the word: what a reader skips could stand before the name otherwise.
    if (word === 'fldinst' && !FIELD.test(piece.slice(at, at + 200).replace(/^[\s{]+/, ''))) refuse(NO_FIELD)
    if (word === 'u') {
      SHOWN_INSTEAD.lastIndex = at
      if (!SHOWN_INSTEAD.test(piece)) refuse(`spells ${spelled} without the character a reader shows instead; write ${spelled}?`)
    }
    if (word !== undefined && !blank && at === piece.length) refuse(`ends in ${spelled} without the space that closes it`)
  }
  if (depth) refuse('leaves a group open')
}

// XML

const OFFICE = 'http://schemas.openxmlformats.org'
/** Both have two names. */
const WORD = [`${OFFICE}/wordprocessingml/2006/main`, 'http://purl.oclc.org/ooxml/wordprocessingml/main']
const XHTML = 'http://www.w3.org/1999/xhtml'
const FOREIGN: Readonly<Record<string, string>> = { math: 'http://www.w3.org/1998/Math/MathML', svg: 'http://www.w3.org/2000/svg' }
const XML_SPACE = 'http://www.w3.org/XML/1998/namespace'
/** What ties a part of a Word file to others. */
const RELATIONS = [`${OFFICE}/officeDocument/2006/relationships`, 'http://purl.oclc.org/ooxml/officeDocument/relationships']

/** What the document binds where a piece stands. */
const BOUND: Record<XmlFormat, Readonly<Record<string, string>>> = {
  docx: {
    xml: XML_SPACE, w: WORD[0], r: RELATIONS[0], wp: `${OFFICE}/drawingml/2006/wordprocessingDrawing`, a: `${OFFICE}/drawingml/2006/main`,
    pic: `${OFFICE}/drawingml/2006/picture`, m: `${OFFICE}/officeDocument/2006/math`,
  },
  epub: { xml: XML_SPACE, epub: 'http://www.idpf.org/2007/ops' },
  html: { xml: XML_SPACE },
}
const WORD_PARAGRAPH_CONTENT = new Set([
  'w:r', 'w:hyperlink', 'w:fldSimple', 'w:bookmarkStart', 'w:bookmarkEnd', 'w:smartTag', 'w:sdt', 'w:ins', 'w:del', 'w:proofErr', 'm:oMath', 'm:oMathPara',
])
const HTML_VOID = new Set(['area', 'br', 'col', 'embed', 'hr', 'img', 'source', 'track', 'wbr'])
const SHUT_OUT = new Set([
  'script', 'noscript', 'style', 'link', 'meta', 'base', 'iframe', 'frame', 'frameset', 'object', 'embed', 'applet', 'form', 'input', 'button', 'select', 'textarea',
])
const REFERRING = new Set(['src', 'href', 'poster', 'background', 'lowsrc', 'dynsrc'])
const REFERENCE = /^(?:#|data:)/i
const LINK = /^(?:#|https?:|mailto:)/i
/** Attributes that run or fetch by their name alone. */
const RUNNING = /^on|^(?:srcset|ping|base)$/
/** A backslash could spell any of the others. */
const STYLE_FETCH = /\\|(?:url|src)\((?!["']?(?:data:|#))|image(?:-set)?\(/i

const REFUSED_CHAR = /[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/u
const NAME = /^[A-Za-z_][\w.-]*(?::[A-Za-z_][\w.-]*)?$/
const XML_REFERENCE = /&(?:(amp|lt|gt|quot|apos)|#(\d+)|#x([0-9A-Fa-f]+));/g
const NAMED: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }
const TAG = /<(\/?)([^ \t\r\n/>]*)((?:[ \t\r\n]+[^ \t\r\n=/>"']+[ \t\r\n]*=[ \t\r\n]*(?:"[^"]*"|'[^']*'))*)[ \t\r\n]*(\/?)>/y
const ATTRIBUTE = /([^ \t\r\n=/>"']+)[ \t\r\n]*=[ \t\r\n]*(?:"([^"]*)"|'([^']*)')/g

const charOf = (decimal?: string, hex?: string): number => decimal === undefined ? parseInt(hex!, 16) : parseInt(decimal, 10)
/** XML text as a reader has it. */
const readText = (text: string): string =>
  text.replace(XML_REFERENCE, (_all, name, decimal, hex) => name ? NAMED[name] : String.fromCodePoint(charOf(decimal, hex)))

/** Why a stretch of text between tags, or an attribute's value, is no XML text. */
function xmlTextFault(text: string): string | null {
  if (text.includes('<')) return 'holds a "<" that opens no tag'
  if (text.replace(XML_REFERENCE, '').includes('&')) return 'holds an "&" that is no reference'
  for (const [reference, name, decimal, hex] of text.matchAll(XML_REFERENCE)) {
    const code = name ? 0x20 : charOf(decimal, hex)
    if (code > 0x10FFFF || code === 0xFFFC || REFUSED_CHAR.test(String.fromCodePoint(code))) return `refers to a character the file may not hold, ${reference}`
  }
  return null
}

const isWord = (level: Level) => WORD.includes(level.spaces[prefixOf(level.name) ?? ''])
const localOf = (name: string) => name.slice(name.indexOf(':') + 1)
const prefixOf = (name: string) => name.includes(':') ? name.slice(0, name.indexOf(':')) : null

/** Why an attribute takes a piece past what it carries itself. */
function webFault(element: string, key: string, value: string, svg: boolean): string | null {
  const name = localOf(key).toLowerCase()
  // As a browser reads an address.
  const read = readText(value).replace(/[\0- ]/g, '')
  if (RUNNING.test(name)) return `carries "${key}", which runs or fetches`
  if (/(?:java|vb)script:/i.test(read)) return `carries a script in "${key}"`
  if (name === 'attributename') {
    const target = localOf(read).toLowerCase()
    if (RUNNING.test(target) || REFERRING.has(target)) return `animates "${read}", which may run or fetch`
  }
  if (REFERRING.has(name)) {
    const isLink = name === 'href' && ['a', 'area'].includes(localOf(element).toLowerCase())
    if (!(isLink ? LINK : REFERENCE).test(read)) return `refers in "${key}" to what it does not carry; a reference is "#..." or "data:", a link also http, https or mailto`
  }
  return (svg || name === 'style') && STYLE_FETCH.test(read) ? `fetches through "${key}", or spells it with a backslash` : null
}

interface Level {
  name: string
  /** By prefix, and by '' what stands without one. */
  spaces: Readonly<Record<string, string>>
  /** Whether it stands in MathML or SVG, and whether in SVG. */
  foreign: boolean
  svg: boolean
  /** Whether all around it is Word's own: elsewhere a reader may leave out what stands there. */
  word: boolean
}

function readXml(piece: string, format: XmlFormat): void {
  if (REFUSED_CHAR.test(piece)) refuse('holds a character XML refuses: a control character, U+FFFE, U+FFFF or half a surrogate pair')
  const document: Level = { name: '', spaces: { ...BOUND[format], '': format === 'docx' ? '' : XHTML }, foreign: false, svg: false, word: true }
  const open: Level[] = [document]
  const fields = wordFields()
  for (let at = 0; at < piece.length;) {
    const around = open.at(-1)!
    const tagAt = piece.indexOf('<', at)
    const text = piece.slice(at, tagAt < 0 ? undefined : tagAt)
    const fault = xmlTextFault(text)
    if (fault) refuse(fault)
    if (text.includes(']]>')) refuse('holds "]]>" in its text')
    if (format === 'docx' && around === document && /[^ \t\r\n]/.test(text)) refuse('holds text outside a w:r')
    if (format === 'docx') fields.text(around, text)
    if (tagAt < 0) break

    TAG.lastIndex = tagAt
    const tag = TAG.exec(piece)
    if (!tag) refuse('holds a tag that is not well-formed (comments, CDATA and declarations included)')
    at = TAG.lastIndex
    const [, closes, name, given, closed] = tag
    if (!NAME.test(name)) refuse(`holds an element named "${name}"`)
    if (closes) {
      if (given || closed) refuse(`closes ${name} with more than its name`)
      if (around.name !== name) refuse(`closes ${name}, which is not the element open`)
      open.pop()
      continue
    }
    const level = openTag(name, given, around, around === document, format, fields)
    if (format === 'html' && closed && !level.foreign && !HTML_VOID.has(name)) refuse(`closes <${name}/> in its own tag, which HTML reads as open`)
    if (!closed) open.push(level)
  }
  if (open.length > 1) refuse(`leaves ${open.at(-1)!.name} open`)
  fields.end()
}

function openTag(name: string, given: string, around: Level, first: boolean, format: XmlFormat, fields: WordFields): Level {
  const attributes = new Map<string, string>()
  const others: [key: string, value: string][] = []
  const declared: Record<string, string> = {}
  if (given) for (const [, key, double, single] of given.matchAll(ATTRIBUTE)) {
    const value = double ?? single
    if (!NAME.test(key) || attributes.has(key)) refuse(`gives ${name} the attribute "${key}" twice or by no name`)
    const fault = xmlTextFault(value)
    if (fault) refuse(`${name}: ${fault}`)
    attributes.set(key, value)
    if (key === 'xmlns') declared[''] = readText(value)
    else if (prefixOf(key) === 'xmlns') {
      if (!value || key === 'xmlns:xmlns') refuse(`${name}: declares "${key}" as XML does not allow`)
      declared[localOf(key)] = readText(value)
    } else others.push([key, value])
  }
  const spaces = attributes.size > others.length ? { ...around.spaces, ...declared } : around.spaces
  const known = (name: string) => {
    const prefix = prefixOf(name)
    if (prefix !== null && !Object.hasOwn(spaces, prefix)) refuse(`uses the prefix "${prefix}" without declaring it`)
  }
  known(name)
  for (const [key] of others) known(key)
  const local = localOf(name).toLowerCase()
  const level: Level = { name, spaces, foreign: around.foreign || name === 'math' || name === 'svg', svg: false, word: false }
  const space = spaces[prefixOf(name) ?? '']
  level.svg = around.svg || local === 'svg' || space === FOREIGN.svg
  level.word = around.word && isWord(level)
  if (format === 'docx') {
    if (first && !WORD_PARAGRAPH_CONTENT.has(name)) refuse(`holds ${name}, which cannot stand in a Word paragraph`)
    const own = new Map<string, string>()
    for (const [key, value] of others) {
      const of = prefixOf(key) === null ? '' : spaces[prefixOf(key)!]
      if (RELATIONS.includes(of)) refuse(`refers in "${key}" to another part of the file, and a piece has none`)
      if (!WORD.includes(of)) continue
      if (own.has(localOf(key))) refuse(`gives ${name} the attribute "${key}" twice or by no name`)
      own.set(localOf(key), readText(value))
    }
    if (isWord(level)) fields.element(localOf(name), own, around.word)
  } else {
    if (SHUT_OUT.has(local)) refuse(`holds <${name}>, which runs or fetches what the file does not carry`)
    if (format === 'epub' && Object.hasOwn(FOREIGN, local) && space !== FOREIGN[local]) refuse(`holds <${name}> outside its namespace; give it xmlns="${FOREIGN[local]}"`)
    for (const [key, value] of others) {
      const fault = webFault(name, key, value, level.svg)
      if (fault) refuse(`${name}: ${fault}`)
    }
  }
  return level
}

type WordFields = ReturnType<typeof wordFields>
/** Follows the fields of a Word piece: what each does stands in text that may be spread over many runs. */
function wordFields() {
  /** What each open field says so far; null behind its separator, where its result stands. */
  const open: (string | null)[] = []
  const judge = (said: string) => { if (!FIELD.test(said.trimStart())) refuse(NO_FIELD) }
  const judgeLast = () => {
    const said = open.at(-1)
    if (typeof said === 'string') judge(said)
  }
  return {
    element(local: string, attributes: ReadonlyMap<string, string>, plain: boolean) {
      if (local === 'fldSimple') judge(attributes.get('instr') ?? '')
      if (!plain && ['fldSimple', 'fldChar', 'instrText', 'delInstrText'].includes(local)) refuse('holds a field where a reader may leave out a part of it')
      if (local !== 'fldChar') return
      const kind = attributes.get('fldCharType')
      // A field in another one's words would write those words.
      judgeLast()
      if (kind === 'begin') open.push('')
      else if (!open.length) refuse('ends a field it did not begin')
      else if (kind === 'separate') open[open.length - 1] = null
      else open.pop()
    },
    text(around: Level, text: string) {
      if (!isWord(around) || !['instrText', 'delInstrText'].includes(localOf(around.name))) return
      if (typeof open.at(-1) !== 'string') refuse('says what a field does outside of one')
      open[open.length - 1] += readText(text)
    },
    end() { if (open.length) refuse('leaves a field open') },
  }
}

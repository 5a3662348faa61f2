// A dialect has a grammar of its own: "we was", "he come", "never told no one". In plain English the same words are mistakes,
// and what tells the two apart is the company they keep, such as "ain't", "nowt", "yonder" or "goin'".

/** Who speaks a dialect in a chapter: only its people, between quotation marks, or the narrator as well. */
export type Dialect = 'said' | 'told'

const listed = (words: string): string => words.trim().replace(/\s+/g, '|').replaceAll("'", "['’]")
const anywhere = (...forms: string[]): RegExp => new RegExp(`(?<![\\p{L}\\p{N}'’-])(?:${forms.join('|')})(?![\\p{L}\\p{N}]|['’]\\p{L})`, 'giu')

/** What nobody writes who means to write the English of today, however badly. */
const SIGNS = anywhere(listed(`
  ain't aint hain't tain't 'tain't warn't wan't y'all gwine 'em 'im 'er 'un 'uns 'ere 'ow 'ad 'cause 'cos 'bout 'fore 'spect ol' o' an' th' wi' fo' yer ye thou thee thy thine hath doth nay aye och
  nowt owt summat summut nobbut allus mebbe yaller feller fellers critter critters varmint varmints oughter hafta afore afeared afeard skeered yonder
  didna dinna canna couldna wouldna wasna isna hasna havena shouldna dinnae didnae cannae couldnae wouldnae wasnae isnae havenae willnae nae hae gie frae wisht
  hissen thissen meself mesen youse ourn yourn hern hisn theirn sez wot wuz dat dem dey dese dose dere wid massa young'un young'uns
`), "(?<!‘)(?!\\p{L}*(?:ain|uin|egin|ousin)['’])\\p{L}{2,}in['’](?=[\\s,.!?;:—–-]|$)", 'a-\\p{L}{3,}ing?', 'I says', 'fixing to')

/** Its grammar, into which learners stumble as well, and a word that is heard elsewhere too: they count only beside signs. */
const GRAMMAR = anywhere(
  '(?:we|they|you) was', '(?:he|she|it) (?:come|give|run|done|seen)', 'I (?:seen|done|give|knows|goes)', 'says (?:I|he|she)',
  '(?:all|and|at|by|for|from|in|like|of|on|to|with) them (?!as|is|was|always|has|does|this|sometimes|across)\\p{L}+s',
  "\\p{L}+n['’]t (?:\\p{L}+ )?(?:no|nobody|none|never|nothing)", 'never \\p{L}+ (?:no|nobody|none|nothing)',
  "(?:had|have|has|was|were|been|(?:I|he|she|we|they)['’]d) (?:broke|gave|give|took|went|wrote)", listed('blowed drawed growed heared hisself knowed reckon theirselves throwed'),
)

/** Tells of each place of a paragraph whether it stands between quotation marks. */
export function speeches(text: string): (at: number) => boolean {
  const edges = [...text.matchAll(/["“”]/.test(text) ? /["“”]/g : /(?<![\p{L}\p{N}])‘|’(?![\p{L}\p{N}])/gu)]
  const closing = edges.map(({ index, 0: sign }, no) => sign !== '’' || !/\p{L}/u.test(text[index - 1] ?? '') || !closedLater(text, edges.slice(no + 1)))
  return at => {
    let open = false
    for (const [no, { index, 0: sign }] of edges.entries()) {
      if (index >= at) break
      if (closing[no]) open = sign === '"' ? !open : sign === '“' || sign === '‘'
    }
    return open
  }
}

/** Whether a speech ends further on: then "goin’" and "the boys’ boots" end none. */
function closedLater(text: string, edges: RegExpExecArray[]): boolean {
  const next = edges.find(({ index, 0: sign }) => sign === '‘' || !/\p{L}/u.test(text[index - 1]))
  return next?.[0] === '’'
}

/** Whether a paragraph shows by itself that it speaks a dialect. */
export const inDialect = (text: string): boolean => text.search(SIGNS) >= 0

/** What a paragraph has of a dialect, first between quotation marks, then outside them. */
export interface Traces { length: number; signs: [said: number, told: number]; grammar: [said: number, told: number] }

export function tracesOf(text: string): Traces {
  const spoken = speeches(text)
  const count = (form: RegExp): [number, number] => {
    const found = [...text.matchAll(form)]
    const said = found.filter(({ index }) => spoken(index)).length
    return [said, found.length - said]
  }
  return { length: text.length, signs: count(SIGNS), grammar: count(GRAMMAR) }
}

/** So many characters hold a trace at least where a narrator speaks a dialect, and a sign where people do. */
const TOLD = 700
const SAID = 20_000

/** Who speaks a dialect in a chapter of these paragraphs; null where nobody does. */
export function dialectOf(paragraphs: Iterable<Traces>): Dialect | null {
  let [length, said, signs, told] = [0, 0, 0, 0]
  for (const traces of paragraphs) {
    length += traces.length
    said += traces.signs[0]
    signs += traces.signs[1]
    told += traces.signs[1] + traces.grammar[1]
  }
  if (signs > 1 && told * TOLD > length) return 'told'
  return said > 2 && said * SAID > length ? 'said' : null
}

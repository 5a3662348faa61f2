// "Es geht um des Feld", "mit de Kinder": dialects of German have cases and verbs of their own, and who writes them down means
// them so. What tells them from mistakes are the words beside them, which nobody writes who means the German of the books.

const among = (words: string): RegExp => new RegExp(`(?<![\\p{L}\\p{N}])(?:${words.trim().replace(/\s+/g, '|')})(?![\\p{L}\\p{N}])`, 'gu')

/** One of these is enough. */
const SURE = among(`
  [Dd]at [Ww]at [Dd]it [Ii]cke? nüscht [Oo]och uff keene[nrsm]? kieken? loofen koofen jute[nrst]? janze?[nrst]? janz jestern je(?:wesen|macht|sa[cg]ht?|kommen|sehen|hört|habt|fragt|dacht|worden|geben|nommen) zwee eene[nrsm]? meen(?:e|ste)? deene
  hebb(?:en|t) heff büst weet snackt segg(?:t|en)? wull schall m[ou]tt kümmt maken lütte[nr]? lüttjen? ook vör över datt nich[’']n
  ned nimma habt?[’']?s\\sma hamma samma kemma kimm(?:t|st)? kumm(?:t|st)? gwen w[io]a wos nacha[dt]? nacherd jetzad? iatz oan(?:a|e|en|er|s)? koan?(?:a|e|en|er)? zwoa zwoamoi amoi amal emol biss(?:erl|le|l) [Oo]iso oid[ae]r? guad[ae]? eam eana [Dd][eö]es [Dd]ös
  woa(?:ß|ßt|s|st) moan(?:a|en|st|t)? [Dd]ahoa?m koid schee heid m[iu]aß? muass deafs? griaß(?:t|ti)? pfiat(?:i|di)? fei [Hh]osch(?:t)? hend ebbes schwätz(?:t|a) [äÄ]lles nemme gugge joot kütt hob(?:[’']i)? obi aufi eini ausse
  g(?!hul|mail)[bdfhkmpstwz]\\p{Ll}{2,}`)
/** These may be slips or are said everywhere: it takes two of them. */
const MAYBE = among('[Dd]es(?=\\s(?:is|hob|hab|war|hat|ham|ko|mach|geht|kann)\\s) do scho net isch is nich nimmer nee un [Mm]ei hatt gell dei [Mm]ia ma ham san keen ma mi di jo nix et op de dien mien sien dor mer hät hest wi i ick a\\s(?=\\p{Lu})')

/** The signs of a dialect in a text, by their places; none where there are too few. */
function signs(text: string): number[] {
  const [sure, maybe] = [SURE, MAYBE].map(form => [...text.matchAll(form)])
  return sure.length || new Set(maybe.map(([word]) => word)).size > 1 ? [...sure, ...maybe].map(({ index }) => index) : []
}

/** Tells of each place of a German paragraph whether it stands between quotation marks. */
export function quoted(text: string): (at: number) => boolean {
  const marks = [...text.matchAll(/["„“”»«]/g)].map(({ index }) => index)
  return at => marks.filter(mark => mark < at).length % 2 === 1
}

/** Where a paragraph speaks a dialect: wherever its signs stand, in its speeches or outside them. */
export function germanDialect(text: string): (at: number) => boolean {
  const found = signs(text)
  if (!found.length) return () => false
  const said = quoted(text)
  const [inside, outside] = [found.some(said), found.some(at => !said(at))]
  return at => said(at) ? inside : outside
}

/** Less text than this may hold a dialect's sign by a slip. */
const EVERY = 4000

/** Whether people speak a dialect of German throughout a chapter of these paragraphs. */
export function speaksDialect(paragraphs: readonly { length: number; signs: number }[]): boolean {
  const sum = (one: 'length' | 'signs') => paragraphs.reduce((all, traces) => all + traces[one], 0)
  return sum('signs') > 3 && sum('signs') * EVERY > sum('length')
}
export const germanSigns = (text: string): number => signs(text).length

/*
 * Reports a single word that should be written as two or three and offers the separated spelling.
 * The table is built once, when the module loads, and the rule then checks one place in the
 * sentence at a time against it, giving null where nothing matches.
 */
import { mark, type Rule } from '../marks'
import { textAt } from '../sentence'
import { spelledLike } from '../texts'

// Written in one word, and two or three: "Das stimmt garnicht."

/** Each as it is written by mistake, and as it is right. */
const GLUED: Record<string, string> = Object.fromEntries(`
  garnicht gar nicht / garnichts gar nichts / garkein gar kein / garkeine gar keine / garkeinen gar keinen /
  garkeiner gar keiner / garkeins gar keins / aufjedenfall auf jeden Fall / aufkeinenfall auf keinen Fall /
  vorallem vor allem / vorallendingen vor allen Dingen / aufeinmal auf einmal / nochmehr noch mehr /
  nochnie noch nie / nochimmer noch immer / immernoch immer noch / schonwieder schon wieder / sogut so gut /
  umsomehr umso mehr / zuende zu Ende / soetwas so etwas / vielzuviel viel zu viel / ohnedas ohne das /
  imvoraus im Voraus / aufgrundvon aufgrund von / nachwievor nach wie vor / unteranderem unter anderem /
  trotzallem trotz allem / ausversehen aus Versehen / zumglück zum Glück / zumbeispiel zum Beispiel /
  inordnung in Ordnung / imgrunde im Grunde / aufmal auf einmal / wiegesagt wie gesagt / jenachdem je nachdem /
  vonwegen von wegen / zufuß zu Fuß / zufuss zu Fuß / überhauptnicht überhaupt nicht / darüberhinaus darüber hinaus /
  mitmir mit mir / desweiteren des Weiteren / abundzu ab und zu / kurzvor kurz vor / achso ach so / ohja oh ja /
  allesmögliche alles Mögliche / vielzu viel zu / wielange wie lange / solangsam so langsam / nichtmehr nicht mehr /
  nichtmal nicht mal / wiesehr wie sehr / garniemand gar niemand / vorkurzem vor kurzem / seitkurzem seit kurzem /
  seitlangem seit langem / beiweitem bei weitem / vonneuem von neuem / allesandere alles andere /
  sovielzu so viel zu / nochnicht noch nicht / nochnichts noch nichts / nochkein noch kein / nochkeine noch keine`.split('/').map(row => {
  // Splitting at the slashes leaves spaces and line breaks around each row, so without the trim
  // the key would come out empty. The first word becomes the key and the rest the right spelling:
  // "aufjedenfall auf jeden Fall" gives "aufjedenfall" and "auf", "jeden", "Fall".
  const [glued, ...right] = row.trim().split(/\s+/)
  return [glued, right.join(' ')]
}))

export const glued: Rule = (s, at, { dict }) => {
  // The own-property test keeps a word like "constructor" from finding something inherited from
  // Object.prototype. It also comes first, so the dictionary is asked only about listed words, and
  // one that it knows is left alone.
  const right = Object.hasOwn(GLUED, s.low[at]) && !dict.lookup(s.low[at]).length ? GLUED[s.low[at]] : undefined
  // The replacement is fitted to the word as it stands in the text, while the message quotes the
  // table's spelling unchanged.
  return right ? mark(at, at, [spelledLike(textAt(s, at), right)], `Das schreibt man getrennt: „${right}“.`) : null
}

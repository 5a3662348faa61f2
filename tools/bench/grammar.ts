// Prints how long the main process takes to check a German paragraph of 120 words once the language is open, at the 95th
// percentile: `grammar <time> ms`. The windows are served by the same thread meanwhile.
import { grammar } from '../../src/main/language/grammar/room'

const SENTENCES = `Der alte Mann ging langsam über die Brücke und sah lange in das dunkle Wasser.
Niemand hatte ihm gesagt, dass der Brief schon am frühen Morgen gekommen war.
Als die Kinder aus der Schule kamen, lag der Hund noch immer vor der Tür.
Sie dachte an den Sommer, in dem alles angefangen hatte, und schwieg.
Auf dem Tisch standen drei leere Gläser neben einer halb abgebrannten Kerze.
»Wenn du jetzt gehst«, sagte er leise, »kommst du nicht mehr zurück.«
Der Regen hatte aufgehört, aber von den Bäumen tropfte es noch eine Weile.
In der kleinen Stadt kannte jeder jeden, und das war nicht immer ein Vorteil.
Ihre Großmutter erzählte oft von einem Haus am Meer, das längst verkauft war.
Weil der Zug Verspätung hatte, verpasste sie den letzten Bus ins Dorf.
Er legte das Buch zur Seite, stand auf und öffnete beide Fenster.
Die junge Ärztin schrieb eine kurze Notiz und reichte sie der Schwester.
Man hörte nur das Ticken der Uhr und manchmal ein Auto auf der Straße.
Seit wann sind die Tage so kurz, fragte sie sich und zog den Mantel enger.
Der Bürgermeister versprach den Leuten neue Wege, bessere Lampen und einen Brunnen.
Hinter dem Garten begann der Wald, in den sich abends keiner mehr traute.
Zwei Wochen später fand der Förster einen roten Schal zwischen den Steinen.
Ohne ein weiteres Wort nahm sie ihren Koffer und verließ das warme Zimmer.
Manche Geschichten fangen erst an, wenn alle glauben, sie seien vorbei.
Das Licht im Treppenhaus ging aus, und irgendwo lachte eine Frau.
Am Ende des Flurs hing ein Spiegel, dessen Rahmen vor Jahren zerbrochen war.`.split('\n')
const WORDS = 120

/** Paragraphs that share sentences but never their order. */
const paragraphs = Array.from({ length: 200 }, (_, no) => {
  const words: string[] = []
  // Paragraph `no` starts at sentence `no` and steps on by 1 to 10, wrapping at 21: number 12
  // takes 12, 15, 18, 0, 3. Start and step together recur only after 210 paragraphs, so no two of
  // the 200 are alike.
  for (let at = no; words.length < WORDS; at += 1 + no % 10) words.push(...SENTENCES[at % SENTENCES.length].split(' '))
  // Whole sentences overshoot the 120 words, so the rest is cut off to give every paragraph the
  // same length.
  return `${words.slice(0, WORDS).join(' ')}.`
})

// Whichever comes first settles the wait: the language is ready, it fails, or 20 seconds pass. A
// rejection after `ready` changes nothing, and the unreferenced timer does not keep the process
// alive.
await new Promise<void>((ready, failed) => {
  grammar.start('de-DE', { ready, failed: () => failed(new Error('the German package does not load')) })
  setTimeout(() => failed(new Error('there is no German package')), 20_000).unref()
})
// One check goes ahead untimed, so that what only the first one costs stays out of the figures.
await grammar.check('de-DE', paragraphs[0], ['de-DE'], null, undefined)

const times: number[] = []
// Each check is awaited before the next begins, so no time includes waiting behind another
// paragraph.
for (const text of paragraphs) {
  const before = performance.now()
  // An empty answer ends the run, since a check that did not take place would pass for a fast one.
  if (!await grammar.check('de-DE', text, ['de-DE'], null, undefined)) throw new Error('a paragraph was not checked')
  times.push(performance.now() - before)
}
// Without the comparison, `sort` would order the numbers as text, with 10 before 9.
times.sort((a, b) => a - b)
if (process.env.BENCH_ALL) console.log(`half ${times[times.length >> 1].toFixed(1)}, most ${times.at(-1)!.toFixed(1)}`)
// Of 200 sorted times this is index 190, so nine stand above it.
console.log(`grammar ${times[Math.floor(times.length * 0.95)].toFixed(1)} ms`)
process.exit()

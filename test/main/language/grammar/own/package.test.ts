/*
 * Holds the German rules to exact finds, using the de-DE package as it is loaded by the program.
 * Three passes are run on each sentence: own and opener get the text alone, tagged also needs the
 * speaker for its readings, and their finds are joined into one list. Faulty sentences must give
 * one find with the right rule, place and offers, and good ones must give an empty list. Two
 * further tests look at what surrounds the passes: the filter that drops finds in dialect speech,
 * and the asynchronous search for nouns written small, which depends on the languages in use.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../../../src/main/language/speakers'
import { cased, meant, opener, own, tagged } from '../../../../../src/main/language/grammar/own'
import { isFault } from '../../../../../src/main/language/packagefile'
import type { Speaker } from '../../../../../src/main/language/types'

const german = load('de-DE')
// A package that cannot be loaded ends the file here, before any test runs. After this line the
// value can only be a speaker, which the typed constant below needs.
assert.ok(!isFault(german))
const speaker: Speaker = german

/** What each rule must find in a sentence as an author may write it, with the readings of the package the program ships. */
const FAULTS = [
  ['CALVENOR_EINS', 'Am Abend nahmen sie [eins] Zimmer über dem Hof.', 'ein|eine'],
  ['CALVENOR_DASS', 'Erst später begriff sie, [das] er nicht wiederkommen würde.', 'dass'],
  ['CALVENOR_GROSS', 'Sie schloss die Tür. [dann] war es still.', 'Dann'],
  ['GERMAN_WORD_REPEAT_RULE', 'Er stellte die Lampe [auf auf] den Tisch.', 'auf'],
  ['DE_AGREEMENT', 'Vor dem Tor stand [ein alte Baum] ohne Blätter.', 'ein alter Baum'],
  ['DE_AGREEMENT', 'Er trat in [den dunkle Garten] hinaus.', 'den dunklen Garten'],
  ['DE_AGREEMENT', 'Sie kam mit [dieser kleinen Hund] zurück.', 'diesem kleinen Hund'],
  ['CALVENOR_MEHRZAHL', 'Die alten Frauen [sitzt] auf einer Bank.', 'sitzen'],
  ['CALVENOR_VERBLETZT', 'Er blieb zu Hause, weil [er hatte keine Schuhe].', 'er keine Schuhe hatte'],
  ['CALVENOR_RELATIV', 'Das war der Mann, [der] ich am Bahnhof gesehen hatte.', 'den|dem'],
  ['CALVENOR_DAS', 'Das ist das Buch, [dass] ich dir versprochen habe.', 'das'],
  ['CALVENOR_DASS', 'Die Hütte stand neben dem Haus, [dass] meine Tante verkauft hatte.', 'das'],
  ['CALVENOR_DASS', 'Wir müssen [dass] Fenster heute noch reparieren.', 'das'],
  ['CALVENOR_KLEINSCHREIBUNG', 'Sie zog einen [Grauen] Mantel an.', 'grauen'],
  ['CALVENOR_KLEINSCHREIBUNG', 'Er lernte nie die [Russische] Sprache.', 'russische'],
  ['CALVENOR_REDE', '»Bleib hier[«] bat sie leise.', '«,'],
  ['CALVENOR_REDE', '»Bleib hier[«] rief sie über den ganzen Platz.', '«,'],
  ['CALVENOR_REDE', '„Wir fahren morgen[.“,] sagte der Kutscher.', '“,'],
  ['CALVENOR_FALL', 'Ich schäme [mir] für diesen Brief.', 'mich'],
  ['KOMPARATIV_WIE', 'Sie rannte doppelt so viel [als] ich.', 'wie'],
  ['CALVENOR_VERWECHSELT', 'Er [lies] den Teller fallen.', 'ließ'],
  ['CALVENOR_HILFSVERB', 'Wir [sind] am Abend einen Brief geschrieben.', 'haben'],
  ['CALVENOR_NOMEN', 'Das [baden] im Fluss ist gefährlich.', 'Baden'],
  ['CALVENOR_RELATIV', 'Sie trug das Kleid, [den] er ihr geschenkt hatte.', 'das'],
  ['CALVENOR_ARTIKEL', 'Nach dem Essen gingen sie [in Park].', 'in den Park|im Park'],
  ['CALVENOR_APOSTROPH', 'Auf dem Tisch stand [Oma’s] Kuchen.', 'Omas'],
  ['CALVENOR_KOMMA', 'Er hat versucht[ das] Fenster zu öffnen.', ', das'],
  ['CALVENOR_FALL', 'Wegen [dem dichten Nebel] blieb das Boot am Steg.', 'des dichten Nebels'],
  ['CALVENOR_FALL', 'Mit müden [Schritte] ging sie heim.', 'Schritten'],
  ['CALVENOR_FALL', 'Der Onkel, [den] die Mühle gehörte, war längst fort.', 'dem'],
  ['CALVENOR_HILFSVERB', '»[Nehm] doch den anderen Weg«, riet sie.', 'Nimm'],
  ['CALVENOR_KLEINSCHREIBUNG', 'Das Kind konnte bald allein [Laufen].', 'laufen'],
  ['CALVENOR_KOMMA', '»Komm schnell heim[ Anton]«, rief sie.', ', Anton'],
  ['CALVENOR_KOMMA', 'Falls du Hunger hast[ nimm] dir ein Brot.', ', nimm'],
  ['CALVENOR_NOMEN', 'Am [nachmittag] kam der Regen.', 'Nachmittag'],
  ['CALVENOR_ZUSAMMEN', 'Er hatte den [Garten Zaun] gestrichen.', 'Gartenzaun'],
  ['CALVENOR_ZUSAMMEN', 'Sie hat ihre [Wasch Maschine] verkauft.', 'Waschmaschine'],
  ['CALVENOR_ZUSAMMEN', 'Wir sind durch das Fenster [raus geklettert].', 'rausgeklettert'],
  ['CALVENOR_ZUSAMMEN', 'Auf der Treppe stand [irgend jemand].', 'irgendjemand'],
  ['GERMAN_WORD_REPEAT_RULE', 'Er wollte [noch noch] etwas fragen.', 'noch'],
  ['CALVENOR_DOPPELT', 'Am Montag habe ich [habe lange] gewartet.', 'lange'],
  ['CALVENOR_KLEINSCHREIBUNG', 'Die Großmutter las [Abends] gern.', 'abends'],
  ['CALVENOR_KLEINSCHREIBUNG', 'Seit [Gestern] schneit es.', 'gestern'],
  ['CALVENOR_NOMEN', 'Auf [englisch] klingt der Satz besser.', 'Englisch'],
  ['CALVENOR_NOMEN', 'Nach dem Film gingen sie nach [hause].', 'Hause'],
  ['CALVENOR_KOMMA', 'Hallo Tante Vera[ wie] geht es dir?', ', wie'],
  ['CALVENOR_KOMMA', 'Der Kaffee ist kalt[ du] musst neuen kochen.', ', du'],
  ['CALVENOR_KOMMA_ZUVIEL', 'Sie drehte sich um [und,] ging hinaus.', 'und'],
  ['CALVENOR_FEHLT', 'Ich [freue auf] die Ferien.', 'freue mich auf'],
  ['CALVENOR_ZU', 'Er kam, um [helfen].', 'zu helfen'],
  ['CALVENOR_VERB', 'Wenn ich das geahnt [hatte], wäre ich geblieben.', 'hätte'],
  ['CALVENOR_FALL', 'Ich habe [meiner Tante] gestern angerufen.', 'meine Tante'],
  ['CALVENOR_ZUSAMMEN', 'Wenn er [zurück kommt], ist das Essen kalt.', 'zurückkommt'],
  ['CALVENOR_DOPPELT', 'Er stand [auf der auf der] Brücke.', 'auf der'],
  ['CALVENOR_ARTIKEL', 'Wir fahren im Juli [nach] Schweiz.', 'in die'],
  ['CALVENOR_FALL', 'Der Alte vertraute [niemanden].', 'niemandem'],
  ['CALVENOR_KOMMA', 'Sie bat ihn[ das] Tor zu schließen.', ', das'],
  ['CALVENOR_VERWECHSLUNG', 'Die Gäste saßen [in] Wartezimmer.', 'im'],
  ['CALVENOR_VERWECHSLUNG', 'Für den Bus war es [zum] spät.', 'zu'],
  ['CALVENOR_KOMMA', 'Oma[ hast] du meine Brille gesehen?', ', hast'],
  ['CALVENOR_KOMMA', 'Der Hund bellte[ die] Katze floh.', ', die'],
  ['CALVENOR_KOMMA', 'Mein Onkel, ein alter Seemann[ konnte] nicht schwimmen.', ', konnte'],
  ['CALVENOR_FALL', '[Der Hund] habe ich noch nie gesehen.', 'Den Hund'],
  ['CALVENOR_FEHLT', 'Er wohnt [zwei] Jahren in Köln.', 'seit zwei'],
  ['CALVENOR_NOMEN', 'Das war das [schönste], was sie je gesehen hatte.', 'Schönste'],
  ['CALVENOR_FALL', 'Sie nahm [der Mantel] vom Haken.', 'den Mantel'],
  ['CALVENOR_FALL', 'Mit [ein Seufzer] schloss sie das Heft.', 'einem Seufzer'],
  ['CALVENOR_NOMEN', 'Er hörte das [weinen] des Kindes.', 'Weinen'],
  ['CALVENOR_ZUSAMMEN', 'Auf dem [Dach Boden] roch es nach Staub.', 'Dachboden'],
  ['CALVENOR_VERHAELTNISWORT', 'Ich warte schon eine Stunde [für] dich.', 'auf'],
  ['CALVENOR_VERHAELTNISWORT', 'Mein Onkel interessiert sich nicht [an] Musik.', 'für'],
  ['CALVENOR_VERHAELTNISWORT', 'Die Gäste waren [von] dem Essen zufrieden.', 'mit'],
  ['CALVENOR_VERHAELTNISWORT', 'Sie wartet schon lange [für] ihren Bruder.', 'auf'],
]

test('each rule finds its fault through the shipped package, and nothing else is found there', () => {
  // A row holds the rule, the sentence with its fault in brackets, and the offers joined by "|".
  // Unlike a check of the first offer alone, this fixes the full list and its order: "ein|eine"
  // fails if the two are swapped or a third is added.
  for (const [rule, marked, offers] of FAULTS) {
    // Offsets are counted in the text without brackets: in "Sie schloss die Tür. dann war es
    // still." the find is at 21 with length 4. Some marks take in a blank on purpose, as in
    // "versucht[ das] Fenster", where the offer ", das" replaces blank and word together and so
    // puts the comma right behind "versucht".
    const text = marked.replace(/[[\]]/g, '')
    // Nothing is merged or sorted here. If two passes report the same fault, the list has two
    // entries and the row fails, so a new rule must not repeat what another pass already finds in
    // these sentences.
    const found = [...own(text), ...opener(text), ...tagged(text, 'de-DE', speaker)]
    // Each find is turned back into the notation of the rows, with the brackets set at its own
    // offsets. The expected list has one entry, so a second find elsewhere in the sentence fails
    // as well. The first row that fails ends the loop, and the rows behind it are not tried.
    assert.deepEqual(
      found.map(({ rule, at, length, replacements }) => [rule, `${text.slice(0, at)}[${text.slice(at, at + length)}]${text.slice(at + length)}`, replacements.join('|')]),
      [[rule, marked, offers]],
    )
  }
})

test('what only looks like a fault is none', () => {
  // Many of these stand close to a row of FAULTS and mark where a rule has to stop. "»Komm her!«
  // rief sie." passes, where the speech ends in an exclamation mark, while "»Bleib hier« bat sie
  // leise." is a find; "Linden" and "Falken" look like plurals but take a verb in the singular
  // here, as names do. The sentence is also handed to the assertion as its message, so a failure
  // says which one it was.
  for (const text of [
    '»Hol das Fall dicht!«, rief der Steuermann.', 'Er fuhr einen Automatik, und sie aß das Sandwich.', 'Sie nahmen ihn in die Mangel.', 'Linden nickte, und Falken sah weg.', 'Er war um keinen Preis zu bewegen, noch einmal umzukehren.',
    '»Ich meinte die andere andere Seite.«', 'Du kannst Waren hinzufügen.', 'Sie hatte das Schwertkämpfen früh gelernt.', 'Er sprach lange mit dem Barden.', '»Komm her!« rief sie. »Hamlet« sagte ihm nichts.', 'Er hatte keine Lust mehr zu warten.', 'Dort stand ein Weißes Haus.',
  ]) assert.deepEqual([...own(text), ...opener(text), ...tagged(text, 'de-DE', speaker)].map(({ at, length }) => text.slice(at, at + length)), [], text)
})

test('a dialect has a grammar of its own, and who speaks beside it has not', () => {
  // What tagged finds and meant lets through, as the marked words only. The filter is built from
  // the whole text, because whether a find counts depends on the speech around it and not on the
  // find alone.
  const left = (text: string, dialect: 'german' | null = null) => tagged(text, 'de-DE', speaker).filter(meant(text, dialect)).map(({ at, length }) => text.slice(at, at + length))
  // The same faulty words go into each text below, so a different result can only come from what
  // stands around them or from the dialect passed in.
  const field = 'um des Feld'
  // Fault and dialect are in the same speech, so the find is dropped.
  assert.deepEqual(left(`»I sag's, wia's is. Es geht ${field}.«`), [])
  // The speech is dialect, but the fault is in the narration behind it, so the find stays.
  assert.deepEqual(left(`»Des hob i scho gsagt«, murmelte der Alte. Es ging ${field}.`), ['des Feld'])
  // Quotation marks alone excuse nothing: this speech shows no dialect, and the find stays.
  assert.deepEqual(left(`»Es geht ${field}.«`), ['des Feld'])
  // With a dialect passed in, the fault stands once in the speech and once in the narration, and
  // just one of the two finds may be left.
  assert.deepEqual(left(`»Es geht ${field}.« Es ging ${field}.`, 'german'), ['des Feld'])
})

test('a noun written small is found where English knows the word and hides it from the spelling', async () => {
  // "hand" and "hut" are words in English too, which is why the sentence uses them.
  const text = 'Er nahm sie mit der kleinen hand und gab ihr einen alten hut.'
  const found = await cased(text, 'de-DE', ['de-DE', 'en-US'])
  // Each entry is the marked word followed by all its offers, so exactly one offer is allowed, the
  // word with a capital.
  assert.deepEqual(found.map(({ at, length, replacements }) => [text.slice(at, at + length), ...replacements]), [['hand', 'Hand'], ['hut', 'Hut']])
  // With German as the only language nothing hides the two words from the spelling, and cased must
  // not report them a second time.
  assert.deepEqual(await cased(text, 'de-DE', ['de-DE']), [])
})

/*
 * Checks how sources become citations, footnote texts, bibliography entries, keys and sorted
 * lists, in the styles german, apa and harvard. Six fixed sources are shared by the tests, which
 * read them or copy them with changes, so a new field on one can shift expected texts in several
 * places. The expected strings are written out in full, down to dashes and stops, and their
 * wording is German in each style.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { citedSources, citeEntry, citeShelf, citeSorted, citeText, citeTextsOf, sourceFieldOk, sourceKey, sourceLacking, sourceSane, type Source } from '../../../src/common/cite'

const B: Source = {
  id: 'b', kind: 'book', authors: ['Kranich, Lotte', 'Vogt, Jan Peter'], year: '2019', title: 'Stil und Satz', subtitle: 'Eine Einführung', edition: '2', publisher: 'Amselverlag', place: 'Leipzig',
}
const I: Source = {
  id: 'i', kind: 'incollection', authors: ['Falk, Uta'], year: '2021', title: 'Fußnoten lesen', editors: ['Holm, Pia', 'Bremer, Tom'], collection: 'Handbuch Apparat', pages: '12–30',
  publisher: 'Amselverlag', place: 'Leipzig',
}
const A: Source = {
  id: 'a', kind: 'article', authors: ['Quast, Ilka', 'Falk, Uta', 'Holm, Pia'], year: '2020', title: 'Der Beleg', journal: 'Randnotiz', volume: '12', issue: '3', pages: '101–119',
}
const T: Source = { id: 't', kind: 'thesis', authors: ['Bremer, Tom'], year: '2018', title: 'Marginalien', edition: 'Masterarbeit', publisher: 'Hochschule Nordheim', place: 'Nordheim' }
/**
 * With neither authors nor a year, the title moves to the front and "o. J." stands for the missing
 * year.
 */
const N: Source = { id: 'n', kind: 'book', title: 'Anonyme Blätter', publisher: 'Amselverlag' }
const URL = 'https://zahl.example/atlas'
const O: Source = { id: 'o', kind: 'online', year: '2024', title: 'Bevölkerung im Überblick', publisher: 'Landesamt für Zählung', url: URL, retrieved: '2026-03-14' }
/**
 * The undefined wipes the day of retrieval from the copy, to show that the bracket around it then
 * goes too.
 */
const unread = { ...O, retrieved: undefined }

test('a citation reads as its style has it, for every kind of source', () => {
  const seen = new Set(['b', 'a'])
  // The cases pin where the forms change. A source with pages of its own gives its range first and
  // the cited page after "hier". The german short form names three authors but cuts four to the
  // first and "u. a.", while apa cuts three already. A before equal to the source's id gives
  // "Ebd.", an unknown style reads like german, and a missing source gives "[?]" even in a
  // paraphrase.
  const cases: [wanted: string, got: string][] = [
    ['Lotte Kranich und Jan Peter Vogt: Stil und Satz. Eine Einführung, 2. Aufl., Leipzig: Amselverlag 2019, S. 42.', citeText(B, 'german', '42')],
    ['Kranich und Vogt, Stil und Satz, S. 43.', citeText(B, 'german', '43', { seen })],
    ['(Kranich & Vogt, 2019, S. 42)', citeText(B, 'apa', '42')],
    ['(Kranich und Vogt 2019, S. 42)', citeText(B, 'harvard', '42')],
    ['Uta Falk: Fußnoten lesen, in: Pia Holm und Tom Bremer (Hrsg.): Handbuch Apparat, Leipzig: Amselverlag 2021, S. 12–30, hier S. 14.', citeText(I, 'german', '14')],
    ['Ilka Quast, Uta Falk und Pia Holm: Der Beleg, in: Randnotiz 12 (2020), H. 3, S. 101–119, hier S. 42.', citeText(A, 'german', '42')],
    ['Ilka Quast, Uta Falk und Pia Holm: Der Beleg, 2020, H. 3, S. 101–119, hier S. 42.', citeText({ ...A, journal: '', volume: undefined }, 'german', '42')],
    ['Quast, Falk und Holm, Der Beleg, S. 43.', citeText(A, 'german', '43', { seen })],
    ['Kranich u. a., Stil und Satz.', citeText({ ...B, authors: ['Kranich, L.', 'Vogt, J.', 'Falk, U.', 'Holm, P.'] }, 'german', null, { seen })],
    ['(Quast et al., 2020, S. 42)', citeText(A, 'apa', '42')],
    ['Tom Bremer: Marginalien, Masterarbeit, Hochschule Nordheim, Nordheim 2018, S. 42.', citeText(T, 'german', '42')],
    ['Anonyme Blätter, Amselverlag o. J., S. 42.', citeText(N, 'german', '42')],
    ['(Anonyme Blätter, o. J., S. 42)', citeText(N, 'apa', '42')],
    [`Landesamt für Zählung: Bevölkerung im Überblick, 2024, URL: ${URL} (abgerufen am 14.03.2026), S. 42.`, citeText(O, 'german', '42')],
    ['Ebd., S. 42 f.', citeText(B, 'german', '42 f.', { before: 'b' })],
    ['Vgl. ebd., S. 42 f.', citeText(B, 'of no style', '42 f.', { before: 'b', paraphrase: true })],
    ['[?]', citeText(null, 'apa', '42', { paraphrase: true })],
  ]
  for (const [wanted, got] of cases) assert.equal(got, wanted)
})

test('the bibliography lists a source as its style has it', () => {
  // The styles differ in more than order: apa shortens first names and leaves out the place,
  // harvard shortens them but keeps the place, and german keeps both whole. The day of retrieval
  // shows in harvard and not in apa.
  const cases: [source: Source, style: string, wanted: string][] = [
    [B, 'german', 'Kranich, Lotte und Vogt, Jan Peter: Stil und Satz. Eine Einführung, 2. Aufl., Leipzig: Amselverlag 2019.'],
    [B, 'apa', 'Kranich, L. & Vogt, J. P. (2019). Stil und Satz: Eine Einführung (2. Aufl.). Amselverlag.'],
    [B, 'harvard', 'Kranich, L. und Vogt, J. P. (2019) Stil und Satz: Eine Einführung. 2. Aufl. Leipzig: Amselverlag.'],
    [I, 'apa', 'Falk, U. (2021). Fußnoten lesen. In Holm, P. und Bremer, T. (Hrsg.), Handbuch Apparat (S. 12–30). Amselverlag.'],
    [I, 'harvard', 'Falk, U. (2021) \'Fußnoten lesen\', in Holm, P. und Bremer, T. (Hrsg.) Handbuch Apparat, Leipzig: Amselverlag, S. 12–30.'],
    [A, 'apa', 'Quast, I., Falk, U. & Holm, P. (2020). Der Beleg. Randnotiz, 12(3), 101–119.'],
    [A, 'harvard', 'Quast, I., Falk, U. und Holm, P. (2020) \'Der Beleg\', Randnotiz, 12(3), S. 101–119.'],
    [T, 'apa', 'Bremer, T. (2018). Marginalien [Masterarbeit, Hochschule Nordheim].'],
    [T, 'harvard', 'Bremer, T. (2018) Marginalien. Masterarbeit, Hochschule Nordheim, Nordheim.'],
    [N, 'apa', 'Anonyme Blätter (o. J.). Amselverlag.'],
    [N, 'harvard', 'Anonyme Blätter (o. J.). Amselverlag.'],
    [O, 'apa', `Landesamt für Zählung (2024). Bevölkerung im Überblick. ${URL}`],
    [O, 'harvard', `Landesamt für Zählung (2024) Bevölkerung im Überblick. Verfügbar unter: ${URL} (Abgerufen: 14. März 2026).`],
    [unread, 'harvard', `Landesamt für Zählung (2024) Bevölkerung im Überblick. Verfügbar unter: ${URL}`],
    [unread, 'german', `Landesamt für Zählung: Bevölkerung im Überblick, 2024, URL: ${URL}.`],
  ]
  for (const [source, style, wanted] of cases) assert.equal(citeEntry(source, style), wanted)
})

test('a chapter says "Ebd." only where the footnote above cites the same source, and names each source in full once', () => {
  // Each row is a footnote. Note 4 has no source and note 7 cites one that the shelf lacks, and
  // both break a run of equal sources.
  const cites: [id: string, source: string | null, page?: string, paraphrase?: true][] = [
    ['1', 'b', '42'], ['2', 'b', '43', true], ['3', 'b'], ['4', null], ['5', 'b', '50'], ['6', 'i', '14'], ['7', 'gone'], ['8', 'i', '15', true], ['9', 'b', '7', true],
  ]
  const footnotes = cites.map(([id, source, page, paraphrase]) => source ? { id, cite: { source, page, paraphrase } } : { id, runs: [] })
  const order = new Map(cites.map(([id], at) => [id, at + 1]))
  const texts = (style: string) => [...citeTextsOf(order, { footnotes }, style, citeShelf([B, I])).values()]
  // Nine notes give eight texts, as note 4 cites nothing. Notes 2 and 3 follow a note on b and say
  // "ebd."; note 5 does not, because 4 lies between, and takes the short form. Note 8 follows the
  // unknown source and is short too, since i was named in full in 6.
  assert.deepEqual(texts('german'), [
    citeText(B, 'german', '42'), 'Vgl. ebd., S. 43.', 'Ebd.', 'Kranich und Vogt, Stil und Satz, S. 50.', citeText(I, 'german', '14'), '[?]', 'Vgl. Falk, Fußnoten lesen, S. 15.',
    'Vgl. Kranich und Vogt, Stil und Satz, S. 7.',
  ])
  assert.deepEqual(texts('apa').slice(0, 3), ['(Kranich & Vogt, 2019, S. 42)', '(Kranich & Vogt, 2019, S. 43)', '(Kranich & Vogt, 2019)'])

  // By "cited" the sources come as the chapters first bring them up, b before i and each once; by
  // "name" the author decides. The id gone is not on the shelf and is left out.
  const cited = [new Map([['b', 1]]), new Map([['i', 1], ['b', 2], ['gone', 1]]), new Map()]
  assert.deepEqual(citedSources(cited, citeShelf([I, B]), 'cited').map(({ id }) => id), ['b', 'i'])
  assert.deepEqual(citedSources(cited, citeShelf([I, B]), 'name').map(({ id }) => id), ['i', 'b'])
})

test('the sieve keeps of a source what its kind carries and holds', () => {
  const bare = { id: 'x', kind: 'book' }
  // A year with a capital letter, fields that a book does not carry and the unknown field own are
  // dropped; the key is made from what is left, here the title.
  assert.deepEqual(sourceSane({ ...bare, title: 'T', year: '2020A', journal: 'J', editors: ['E'], own: 1 }), { ...bare, title: 'T', key: 'T' })
  // At 61 letters publisher and key are dropped, not cut, and with nothing left to make a key
  // from, none is set.
  assert.deepEqual(sourceSane({ ...bare, publisher: 'p'.repeat(61), key: 'k'.repeat(61) }), bare)
  assert.equal(sourceSane({ ...bare, kind: 'report' }), null)
  assert.equal(sourceSane({ kind: 'book' }), null)
  assert.deepEqual(sourceLacking({ kind: 'book', authors: [''], year: '2020', title: 'T' }), ['authors'])
  // Values on both sides of the limits: 40 authors fit and 41 do not, a small letter after the
  // year fits, and a title may hold a no-break space but no tab.
  const fields: [name: string, value: unknown, fits: boolean][] = [
    ['year', '2020a', true], ['year', '3020', false], ['year', ' 2020', false], ['retrieved', '14.03.2026', false], ['title', 'a\tb', false], ['title', 'a\u00a0b', true],
    ['authors', Array(40).fill('A'), true], ['authors', Array(41).fill('A'), false], ['authors', 'A', false], ['title', 't'.repeat(501), false],
  ]
  for (const [name, value, fits] of fields) assert.equal(sourceFieldOk(name, value), fits, `${name} ${value}`)
})

test('sources are found by who made them and when, umlauts beside their letters', () => {
  // The key is the first author's surname with the year. Without authors the publisher stands in,
  // and a title standing alone is cut to 30 letters.
  assert.deepEqual([B, O, N, { title: 'x'.repeat(40) }].map(sourceKey), ['Kranich 2019', 'Landesamt für Zählung 2024', 'Amselverlag', 'x'.repeat(30)])
  const made = (name: string, year?: string): Source => ({ id: name, kind: 'book', authors: [name], year })
  const names = (order?: string, ...list: Source[]) => citeSorted(list, order).map(sourceKey)
  // An umlaut sorts as its plain letter: "Oertel" comes before "Öhler" by e before h, and "Öhler"
  // before "Ohm" by l before m. Read as "Oe" it would come first.
  assert.deepEqual(names('name', made('Ohm', '2020'), made('Öhler', '2019'), made('Oertel', '2018')), ['Oertel 2018', 'Öhler 2019', 'Ohm 2020'])
  // Undated sources go to the end, and a year with a letter follows the bare year.
  assert.deepEqual(names('year', made('Ast'), made('Ohm', '2019a'), made('Ohm', '2019'), made('Ulm', '2018')), ['Ulm 2018', 'Ohm 2019', 'Ohm 2019a', 'Ast'])
})

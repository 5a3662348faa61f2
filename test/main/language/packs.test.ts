/*
 * Holds the language packages against knowledge written down by hand. For German, compact tables
 * are spelt out into full tags by `expected` and compared with the dictionary's readings, which
 * are first trimmed to what the tables state. A reading too many fails a row just as a missing one
 * does. The later tests cover declined adjectives, English readings, tags and phrases, sentence
 * ends and the spelling, and compare plain results.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { spelling } from '../../../src/main/language'
import { load } from '../../../src/main/language/speakers'
import { isFault } from '../../../src/main/language/packagefile'
import { sentences } from '../../../src/main/language/sentences'

// The packages the program ships, held against what a grammar book says of common words. Each row is a form, then its
// lemmas with all their places. Cases are numbers from the nominative on, behind s and p for singular and plural; so
// are persons behind a tense. A plus behind them says that the verb's particle is joined.

const NOUNS = `
  Ampel: Ampel f s1234 / Ampeln: Ampel f p1234 / Bäcker: Bäcker m s134 p124 / Bäckers: Bäcker m s2 / Balkone: Balkon m p124 / Bart: Bart m s134
  Bärte: Bart m p124 / Brief: Brief m s134 / Briefen: Brief m p3 / Brücke: Brücke f s1234 / Decken: Decke f p1234 + Decken n s134 + Deck n p3 / Dörfer: Dorf n p124
  Dorfes: Dorf n s2 / Ecke: Ecke f s1234 + Eck n s3 / Eimer: Eimer m s134 p124 / Einsamkeit: Einsamkeit f s1234 / Ereignisse: Ereignis n p124
  Ereignissen: Ereignis n p3 / Feder: Feder f s1234 / Feinde: Feind m s3 p124 / Felder: Feld n p124 / Fliege: Fliege f s1234 / Gäste: Gast m p124
  Gebäuden: Gebäude n p3 / Gebäudes: Gebäude n s2 / Gefühle: Gefühl n s3 p124 / Geschichten: Geschichte f p1234 / Gesicht: Gesicht n s134
  Gesichter: Gesicht n p124 / Gewitters: Gewitter n s2 / Glück: Glück n s134 / Großmutter: Großmutter f s1234 / Großväter: Großvater m p124
  Haare: Haar n s3 p124 / Hamster: Hamster m s134 p124 / Musikanten: Musikant m s234 p1234 / Assessor: Assessor m s134 / Krake: Krake f s1234 + Krake m s1 / Hemden: Hemd n p1234 / Hexe: Hexe f s1234 / Hügels: Hügel m s2 / Insel: Insel f s1234 / Jacken: Jacke f p1234
  Junge: Junge m s1 + Junge n s134 / Jungen: Junge m s234 p1234 / Kaffees: Kaffee m s2 p1234 / Kerze: Kerze f s1234
  Kirchturm: Kirchturm m s134 / Kissen: Kissen n s134 p1234 / Kleider: Kleid n p124 / Koffern: Koffer m p3 / Königinnen: Königin f p1234
  Körpers: Körper m s2 / Kräfte: Kraft f p124 / Künstler: Künstler m s134 p124 / Lampen: Lampe f p1234 / Lehrers: Lehrer m s2 / Lichter: Licht n p124
  Lieder: Lied n p124 / Luft: Luft f s1234 / Macht: Macht f s1234 / Matrose: Matrose m s1 / Matrosen: Matrose m s234 p1234
  Mauern: Mauer f p1234 + Mauern n s134 / Minute: Minute f s1234 / Monats: Monat m s2 / Nase: Nase f s1234 / Nebels: Nebel m s2 / Onkel: Onkel m s134 p124
  Pferde: Pferd n s3 p124 / Piraten: Pirat m s234 p1234 / Räuber: Räuber m s134 p124 / Regens: Regen m s2 / Richter: Richter m s134 p124
  Ringe: Ring m s3 p124 / Romans: Roman m s2 / Romane: Roman m p124 / Säcke: Sack m p124 / Schafe: Schaf n s3 p124 / Schatten: Schatten m s134 p1234
  Schlösser: Schloss n p124 / Schnees: Schnee m s2 / Schwestern: Schwester f p1234 / Soldaten: Soldat m s234 p1234 / Spiegel: Spiegel m s134 p124
  Städte: Stadt f p124 / Steines: Stein m s2 / Stimme: Stimme f s1234 / Sturm: Sturm m s134 / Stürme: Sturm m p124 / Tante: Tante f s1234
  Tasse: Tasse f s1234 / Teppiche: Teppich m p124 / Tieren: Tier n p3 / Träume: Traum m p124 / Treppen: Treppe f p1234 / Uhren: Uhr f p1234
  Verkäuferin: Verkäuferin f s1234 / Völker: Volk n p124 / Winters: Winter m s2 / Wölfe: Wolf m p124 / Zeuge: Zeuge m s1 + Zeug n s3 p124 / Zimmern: Zimmer n p3
  Zwerge: Zwerg m s3 p124 / Bäume: Baum m p124 / Flüssen: Fluss m p3 / Nacht: Nacht f s1234 / Nächte: Nacht f p124 / Mutter: Mutter f s1234
  Müttern: Mutter f p3 / Töchter: Tochter f p124 / Vaters: Vater m s2 / Brüder: Bruder m p124 / Hundes: Hund m s2 / Katzen: Katze f p1234
  Löwen: Löwe m s234 p1234 / Löwe: Löwe m s1 / Studenten: Student m s234 p1234 / Herzens: Herz n s2 / Herr: Herr m s1 / Herrn: Herr m s234
  Herren: Herr m p1234 / Gedankens: Gedanke m s2 / Augen: Auge n p1234 / Auge: Auge n s134 / Ohr: Ohr n s134 / Bettes: Bett n s2 / Betten: Bett n p1234
  Fenster: Fenster n s134 p124 / Fenstern: Fenster n p3 / Türen: Tür f p1234 + Türe f p1234 / Schlüssels: Schlüssel m s2
  Messer: Messer n s134 p124 + Messer m s134 p124 / Gabel: Gabel f s1234 / Löffeln: Löffel m p3 / Küche: Küche f s1234 / Gärten: Garten m p1234
  Wald: Wald m s134 / Wälder: Wald m p124 / Berges: Berg m s2 / Tal: Tal n s134 / Täler: Tal n p124 / Meer: Meer n s134 / Himmels: Himmel m s2
  Sonne: Sonne f s1234 / Mond: Mond m s134 / Sternen: Stern m p3 / Wolken: Wolke f p1234 / Geheimnisses: Geheimnis n s2 / Geheimnisse: Geheimnis n p124
  Erlaubnis: Erlaubnis f s1234 / Freundinnen: Freundin f p1234 / Nachbarn: Nachbar m s234 p1234 / Königs: König m s2 / Prinzen: Prinz m s234 p1234
  Bürgermeisters: Bürgermeister m s2 / Polizist: Polizist m s1 / Ärzte: Arzt m p124 / Ärztin: Ärztin f s1234 / Museen: Museum n p1234 / Themas: Thema n s2
  Büros: Büro n s2 p1234 / Cafés: Café n s2 p1234 / Wörter: Wort n p124 / Worte: Wort n s3 p124 / Satz: Satz m s134 / Sätze: Satz m p124
  Buches: Buch n s2 / Bücherregal: Bücherregal n s134 / Straßenbahnen: Straßenbahn f p1234 / Bahnhofs: Bahnhof m s2 / Bahnhöfe: Bahnhof m p124
  Flugzeuge: Flugzeug n s3 p124 / Schiffe: Schiff n s3 p124 / Hoffnung: Hoffnung f s1234 / Freiheiten: Freiheit f p1234 / Eigentum: Eigentum n s134
  Reichtümer: Reichtum m p124 / Mädchens: Mädchen n s2 / Mädchen: Mädchen n s134 p1234 / Ferien: Ferien p p1234 / Leute: Leute p p124 / Geld: Geld n s134
  Blut: Blut n s134 / Wassers: Wasser n s2 / Tisches: Tisch m s2 / Stühle: Stuhl m p124 / Wand: Wand f s1234 / Wände: Wand f p124 / Zähne: Zahn m p124
  Füße: Fuß m p124 / Knie: Knie n s134 p124 / Schultern: Schulter f p1234 / Arme: Arm m s3 p124 / Händen: Hand f p3 / Bären: Bär m s234 p1234
  Vögel: Vogel m p124 / Mäuse: Maus f p124 / Gräser: Gras n p124 / Blätter: Blatt n p124 / Zweige: Zweig m s3 p124 / Wurzel: Wurzel f s1234
  Früchte: Frucht f p124 / Käse: Käse m s134 p124 / Brotes: Brot n s2 / Weine: Wein m s3 p124 / Doktoren: Doktor m p1234
  Atlanten: Atlas m p1234 + Atlant m s234 p1234`

/**
 * PRÄ, PRT, KJ1 and KJ2 are followed by number and persons, the other codes stand alone. "setzt"
 * with PRÄs23p2 is second and third person singular and second person plural. "wiederholt" has the
 * present twice, once with a plus, because two verbs are spelt alike and one of them splits off
 * its particle.
 */
const VERBS = `
  blieb: bleiben PRTs13 / brannte: brennen PRTs13 / dachtest: denken PRTs2 / erfährt: erfahren PRÄs3 / erinnerte: erinnern PRTs13 KJ2s13
  erkannte: erkennen PRTs13 / erschrak: erschrecken PRTs13 / fährst: fahren PRÄs2 / fing: fangen PRTs13 / fliehen: fliehen PRÄp13 KJ1p13 INF
  fragtet: fragen PRTp2 KJ2p2 / fürchtet: fürchten PRÄs3p2 KJ1p2 IMPp / gähnte: gähnen PRTs13 KJ2s13 / gefiel: gefallen PRTs13
  gehört: gehören PRÄs3p2 IMPp PA2 + hören PA2 / geritten: reiten PA2 / geschah: geschehen PRTs13 / gewann: gewinnen PRTs13
  griffen: greifen PRTp13 KJ2p13 / half: helfen PRTs13 / hob: heben PRTs13 / hoffst: hoffen PRÄs2 / klopfte: klopfen PRTs13 KJ2s13 / kroch: kriechen PRTs13
  kündigst: kündigen PRÄs2 / las: lesen PRTs13 / lies: lesen IMPs / liegt: liegen PRÄs3p2 IMPp / mieden: meiden PRTp13 KJ2p13 / mochtest: mögen PRTs2
  näherten: nähern PRTp13 KJ2p13 / nickte: nicken PRTs13 KJ2s13 / rannten: rennen PRTp13 / rätst: raten PRÄs2 / schämst: schämen PRÄs2
  schob: schieben PRTs13 / schrie: schreien PRTs13 KJ2s13 / schwieg: schweigen PRTs13 / sieht: sehen PRÄs3 / sprangst: springen PRTs2
  stieg: steigen PRTs13 / stiehlt: stehlen PRÄs3 / stritten: streiten PRTp13 KJ2p13 / traf: treffen PRTs13 / träumt: träumen PRÄs3p2 IMPp
  unterhielt: unterhalten PRTs13 / verbirgt: verbergen PRÄs3 / verbot: verbieten PRTs13 / verschwand: verschwinden PRTs13 / versprochen: versprechen PA2
  wächst: wachsen PRÄs23 / wagte: wagen PRTs13 KJ2s13 / wartetest: warten PRTs2 KJ2s2 / weinten: weinen PRTp13 KJ2p13 / wirft: werfen PRÄs3
  zeichnet: zeichnen PRÄs3p2 KJ1p2 IMPp / zerriss: zerreißen PRTs13 / zitterst: zittern PRÄs2 / zwang: zwingen PRTs13 / angerufen: anrufen PA2
  ausgeht: ausgehen PRÄs3p2+ / mitzunehmen: mitnehmen EIZ / zurückkam: zurückkommen PRTs13+ / wiederholt: wiederholen PRÄs3p2 PRÄs3p2+ IMPp PA2
  lief: laufen PRTs13 / läuft: laufen PRÄs3 / schwamm: schwimmen PRTs13 / verstehst: verstehen PRÄs2 / verstanden: verstehen PRTp13 PA2
  erzählte: erzählen PRTs13 KJ2s13 / flüstert: flüstern PRÄs3p2 IMPp / gelogen: lügen PA2 / wäscht: waschen PRÄs3 / vergisst: vergessen PRÄs23
  zog: ziehen PRTs13 / verlor: verlieren PRTs13 / antwortete: antworten PRTs13 KJ2s13 / geantwortet: antworten PA2 / arbeitest: arbeiten PRÄs2 KJ1s2
  öffnet: öffnen PRÄs3p2 KJ1p2 IMPp / schlief: schlafen PRTs13 / trügst: tragen KJ2s2 + trügen PRÄs2 / ließe: lassen KJ2s13 / stünde: stehen KJ2s13
  gib: geben IMPs / nimm: nehmen IMPs / brachte: bringen PRTs13 / brächten: bringen KJ2p13 / kannte: kennen PRTs13 / darfst: dürfen PRÄs2
  könntet: können KJ2p2 / musste: müssen PRTs13 / hättest: haben KJ2s2 / wurden: werden PRTp13 / sei: sein KJ1s13 IMPs / aufgestanden: aufstehen PA2
  aufzustehen: aufstehen EIZ / einschlief: einschlafen PRTs13+ / telefoniert: telefonieren PRÄs3p2 IMPp PA2 / lächelte: lächeln PRTs13 KJ2s13
  lächle: lächeln PRÄs1 KJ1s13 IMPs / wanderten: wandern PRTp13 KJ2p13 / saß: sitzen PRTs13 / setzt: setzen PRÄs23p2 IMPp / reist: reisen PRÄs23p2 IMPp
  starb: sterben PRTs13 / hielten: halten PRTp13 KJ2p13 / trat: treten PRTs13 / trittst: treten PRÄs2 / bat: bitten PRTs13 / bot: bieten PRTs13
  schnitt: schneiden PRTs13 / pfiff: pfeifen PRTs13 / stahl: stehlen PRTs13 / befahl: befehlen PRTs13 / entschied: entscheiden PRTs13
  übersetzt: übersetzen PRÄs23p2 PRÄs23p2+ IMPp PA2 / begleitete: begleiten PRTs13 KJ2s13 / frühstückten: frühstücken PRTp13 KJ2p13
  gefrühstückt: frühstücken PA2 / atmest: atmen PRÄs2 KJ1s2 / tanzt: tanzen PRÄs23p2 IMPp / rochen: riechen PRTp13 / wüsste: wissen KJ2s13
  weißt: wissen PRÄs2 + weißen PRÄs23p2 IMPp / kaufe: kaufen PRÄs1 KJ1s13 IMPs`

/**
 * Only the degree is given here, as the test strips case, number and gender from the tags. One
 * form can have two degrees: "einsamer" is the basic form behind "ein" and also the comparative.
 * "lauterer" even belongs to two lemmas, "laut" and "lauter".
 */
const ADJECTIVES = `
  durstigen: durstig GRU / einsamer: einsam GRU KOM / feuchtes: feucht GRU / gesünder: gesund KOM / goldenen: golden GRU / heißeste: heiß SUP
  heiteren: heiter GRU / kälteste: kalt SUP / kleinstes: klein SUP / klügere: klug KOM / komische: komisch GRU / längsten: lang SUP
  lauterer: laut KOM + lauter GRU / mutigem: mutig GRU / offenes: offen GRU / runde: rund GRU / sauren: sauer GRU / schmutzigste: schmutzig SUP
  schwächer: schwach KOM / seltsamer: seltsam GRU KOM / stillem: still GRU / süßer: süß GRU KOM / tapferer: tapfer GRU KOM / wärmere: warm KOM
  weichste: weich SUP / wütend: wütend GRU / teurer: teuer GRU KOM / dunklen: dunkel GRU / höher: hoch KOM / hohen: hoch GRU / jüngsten: jung SUP
  schärfere: scharf KOM / größtes: groß SUP / müdes: müde GRU / leiser: leise GRU KOM / freundlichem: freundlich GRU / nasse: nass GRU / edles: edel GRU
  ältere: alt KOM / kürzester: kurz SUP / schlanke: schlank GRU / traurigen: traurig GRU / bessere: gut KOM / nächstem: nah SUP / stolzeste: stolz SUP
  rosa: rosa GRU / unglücklicher: unglücklich GRU KOM`

/**
 * These tags are written out in full, because nothing expands them. Other than the personal
 * pronouns, readings of pronouns that end in STV are dropped before the comparison and so do not
 * appear in the table.
 */
const OTHERS = `
  durch: durch PRP:AKK ZUS / bevor: bevor KON:UNT / gestern: gestern ADV:TMP / ihm: er PRO:PER:DAT:SIN:MAS:STV + es PRO:PER:DAT:SIN:NEU:STV
  manchem: manch PRO:IND:DAT:SIN:MAS:B/S PRO:IND:DAT:SIN:NEU:B/S / wegen: wegen PRP:GEN PRP:DAT / ohne: ohne PRP:AKK KON:UNT / obwohl: obwohl KON:UNT
  sondern: sondern KON:NEB / heute: heute ADV:TMP / dort: dort ADV:LOK / ihnen: sie PRO:PER:DAT:PLU:ALG:STV
  uns: wir PRO:PER:DAT:PLU:ALG:STV PRO:PER:AKK:PLU:ALG:STV / dich: du PRO:PER:AKK:SIN:ALG:STV
  dieses: dies PRO:DEM:NOM:SIN:NEU:B/S PRO:DEM:AKK:SIN:NEU:B/S PRO:DEM:GEN:SIN:NEU:B/S PRO:DEM:GEN:SIN:MAS:B/S
  jenem: jen PRO:DEM:DAT:SIN:MAS:B/S PRO:DEM:DAT:SIN:NEU:B/S / jede: jed PRO:IND:NOM:SIN:FEM:B/S PRO:IND:AKK:SIN:FEM:B/S
  des: der ART:DEF:GEN:SIN:MAS ART:DEF:GEN:SIN:NEU / eines: ein ART:IND:GEN:SIN:MAS ART:IND:GEN:SIN:NEU / zwölf: zwölf ZAL`

/**
 * "p" is for nouns without a singular. In the row "Ferien p p1234" the first p is this gender and
 * the second the plural.
 */
const GENDERS: Record<string, string> = { m: 'MAS', f: 'FEM', n: 'NEU', p: 'NOG' }
/**
 * The digit in a table less one is the index here, so the order is fixed: 1 is NOM, 4 is AKK.
 */
const CASES = ['NOM', 'GEN', 'DAT', 'AKK']
/**
 * Used for nouns, for the persons of verbs and for imperatives alike.
 */
const NUMBERS: Record<string, string> = { s: 'SIN', p: 'PLU' }

/** "s134 p124" as pairs of a number and a digit. */
const places = (text: string): [string, number][] => [...text.matchAll(/([sp])(\d+)/g)].flatMap(([, number, digits]) => [...digits].map((digit): [string, number] => [NUMBERS[number], Number(digit)]))

/**
 * The first word is the gender, the rest are places. "m s3 p124" gives SUB:DAT:SIN:MAS, then NOM,
 * GEN and AKK with PLU:MAS.
 */
function nounTags([gender, ...where]: string[]): string[] {
  return places(where.join(' ')).map(([number, casus]) => `SUB:${CASES[casus - 1]}:${number}:${GENDERS[gender]}`)
}

/**
 * Persons are expanded one by one, while a code without persons gives a single tag.
 */
function verbTags(said: string[]): string[] {
  return said.flatMap(one => {
    // A code such as PA2 or IMPs does not match. The empty array in place of null then leaves
    // `time` undefined, and the last line of the function takes over.
    const [, time, where, joined] = one.match(/^(PRÄ|PRT|KJ1|KJ2)([sp\d]+)(\+?)$/) ?? []
    // The digit is a person and goes into the tag as it is, not by way of a list as with the
    // cases. "PRÄs3p2+" gives VER:3:SIN:PRÄ:NON:NEB and VER:2:PLU:PRÄ:NON:NEB.
    if (time) return places(where).map(([number, person]) => `VER:${person}:${number}:${time}:NON${joined ? ':NEB' : ''}`)
    // IMPs becomes VER:IMP:SIN:NON. Codes the pattern does not fit pass unchanged, so PA2 becomes
    // VER:PA2:NON.
    return `VER:${one.replace(/^IMP([sp])$/, (_, number) => `IMP:${NUMBERS[number]}`)}:NON`
  })
}

/** What a row of a table says, as texts of lemma and tag. */
const expected = (lemmas: string, tagsOf: (said: string[]) => string[]): string[] => lemmas.split(' + ').flatMap(row => {
  // Lemmas were parted at a plus with blanks around it, so the plus at the end of "PRÄs3p2+" is
  // still in place here.
  const [lemma, ...said] = row.split(' ')
  return tagsOf(said).map(tag => `${lemma} ${tag}`)
}).sort()

/**
 * Each entry names a table, the function that spells out its codes, and one that trims a tag of
 * the package to the same shape or returns null to leave it out. Nouns leave out tags that go on
 * with ADJ or end in INF. Verbs lose the marks AUX and MOD, so "haben" and "können" fit the same
 * codes as other verbs. Table and trimming have to change together.
 */
const KINDS: [string, string, (said: string[]) => string[], (tag: string) => string | null][] = [
  ['nouns', NOUNS, nounTags, tag => /^SUB:(?!ADJ|.*INF$)/.test(tag) ? tag : null],
  ['verbs', VERBS, verbTags, tag => tag.startsWith('VER') ? tag.replace(/:(AUX|MOD)/, '') : null],
  ['adjectives', ADJECTIVES, said => said, tag => tag.match(/^ADJ:.*(GRU|KOM|SUP)/)?.[1] ?? null],
  ['words that can be counted', OTHERS, said => said, tag => /^PRO.*STV$/.test(tag) && !tag.includes('PER') ? null : tag],
]

// One test for each kind of word, so a failure in one table does not hide the others.
for (const [kind, table, tagsOf, kept] of KINDS) {
  test(`German ${kind} are read as a grammar book reads them`, () => {
    const speaker = load('de-DE')
    assert.ok(!isFault(speaker))
    const wrong: string[] = []
    // Rows are parted by a slash with blanks around it or by a line break. A bare slash, as in
    // "B/S", stays within its tag.
    for (const row of table.trim().split(/ \/ |\n\s*/)) {
      // The colon counts only with a blank behind it, as the tags are full of colons themselves.
      const [form, lemmas] = row.split(': ')
      // A set, because many tags shrink to the same text: the cases of "hohen" all become "hoch
      // GRU".
      const found = new Set<string>()
      for (const { lemma, tag } of speaker.dict.readings(form)) {
        // A reading may come without a tag. The empty text is then dropped by the check below,
        // whichever table is being read.
        const said = kept(tag ?? '')
        if (said) found.add(`${lemma} ${said}`)
      }
      const right = expected(lemmas, tagsOf)
      // Readings the package has and the table does not. They matter as much as the missing ones,
      // because a wrong extra reading can make a faulty phrase seem to agree.
      const more = [...found].filter(reading => !right.includes(reading))
      const less = right.filter(reading => !found.has(reading))
      // Faulty rows are gathered and not asserted one at a time, so a changed package shows its
      // whole damage in one run.
      if (more.length || less.length) wrong.push(`${form}: ${more.join(', ')} in place of ${less.join(', ')}`)
    }
    assert.deepEqual(wrong, [])
  })
}

test('an adjective is declined for every article', () => {
  const speaker = load('de-DE')
  assert.ok(!isFault(speaker) && speaker.synth)
  // Asks for the same place in three ways: "der dunkle", "ein dunkler" and "dunkler" with no
  // article. The forms of one way are joined, so a second form would appear behind a comma and
  // fail the comparison.
  const forms = (place: string) => ['DEF', 'IND', 'SOL'].map(way => speaker.synth!.forms('dunkel', `ADJ:${place}:GRU:${way}`).join())
  assert.deepEqual(forms('NOM:SIN:MAS'), ['dunkle', 'dunkler', 'dunkler'])
  // Neuter shows all the difference between DEF and IND: "das dunkle" but "ein dunkles". The stem
  // loses its e throughout, "dunkl" and not "dunkel".
  assert.deepEqual(forms('AKK:SIN:NEU'), ['dunkle', 'dunkles', 'dunkles'])
  assert.deepEqual(forms('DAT:SIN:FEM'), ['dunklen', 'dunklen', 'dunkler'])
  // In the plural IND goes with DEF, and SOL alone takes the ending -er.
  assert.deepEqual(forms('GEN:PLU:NEU'), ['dunklen', 'dunklen', 'dunkler'])
})

test('English words are read with their irregular forms', () => {
  const speaker = load('en-US')
  assert.ok(!isFault(speaker))
  // The slash has no blanks around it here, unlike in the German tables. Line breaks part the rows
  // as well.
  const CASES = `went: go VBD/gone: go VBN/children: child NNS/mice: mouse NNS/wives: wife NNS/heroes: hero NNS/photos: photo NNS/stopping: stop VBG/lying: lie VBG/dying: die VBG/tried: try VBD
    understood: understand VBN/undid: undo VBD/goes: go VBZ/watches: watch VBZ/bigger: big JJR/happiest: happy JJS/worse: bad JJR/quickly: quickly RB/London: London NNP/n't: n't RB/him: him PRP/whose: whose WP$`
  for (const row of CASES.split(/\/|\n\s*/)) {
    const [form, reading] = row.split(': ')
    // It is enough that the wanted reading is among those found. Further ones are allowed, so
    // these rows do not prove that a word has no wrong reading.
    assert.ok(speaker.dict.readings(form).some(({ lemma, tag }) => `${lemma} ${tag}` === reading), row)
  }
  // A plural that English does not have gives an empty list and no error.
  assert.deepEqual(speaker.dict.readings('informations'), [])
})

test('an English sentence is tagged and its phrases are found', () => {
  const speaker = load('en-US')
  // The tagger and the chunker can be absent from a speaker, so both are asserted before use.
  assert.ok(!isFault(speaker) && speaker.pos && speaker.chunk)
  // The words come cut already, with "did" and "n't" apart and the full stop on its own. The tags
  // below count on this: VBD and RB for the two halves.
  const words = "The old women did n't know that he had left the house .".split(' ')
  const tags = speaker.pos.of(words)
  assert.equal(tags.join(' '), 'DT JJ NNS VBD RB VB IN PRP VBD VBN DT NN .')
  // The NNS of "women" makes the whole phrase plural, so "The" and "old" carry the mark too. "he"
  // is a phrase of one word and has both its beginning and its end. Phrases of other kinds have no
  // number and no mark for their end.
  assert.deepEqual(speaker.chunk.of(words, tags).map(marks => marks.join('+')), [
    'B-NP-plural', 'I-NP-plural', 'E-NP-plural', 'B-VP', 'I-VP', 'I-VP', 'B-SBAR', 'B-NP-singular+E-NP-singular', 'B-VP', 'I-VP', 'B-NP-singular', 'E-NP-singular', 'O',
  ])
})

test('the shipped rules cut a text where its sentences end', () => {
  // The bar shows where a cut is wanted. The rows pair real ends with full stops that end nothing:
  // a date, "Dr.", "z. B.", the number of a king. A small letter does not rule out a new sentence,
  // as "der Regen" shows, but after "?«" the words "dachte er" belong to the same one.
  const TEXTS: [string, string][] = [
    ['de-DE', 'Er kam am 3. Mai.|Dann ging er.'], ['de-DE', 'Wir gingen heim.|der Regen hörte auf.'], ['de-DE', '»Was ist mit mir geschehen?« dachte er.|Es war kein Traum.'],
    ['de-DE', '„Komm!“, rief sie.|„Gleich.“|Er blieb.'], ['de-DE', 'Er ging ... und kam.|Sie blieb…|Dann nichts.'], ['de-DE', 'Dr. Müller kam z. B. um 10.|Er war müde.'], ['de-DE', 'Ludwig XIV. von Frankreich schlief.'],
    ['en-US', 'Mr. Smith came at 5 p.m.|He left.'], ['en-US', '“Stop!” he said.|“Why?” she asked.'], ['en-US', 'J. R. Smith wrote it, i.e. all of it.|It was I.|And you?'],
  ]
  for (const [tag, text] of TEXTS) {
    const speaker = load(tag)
    assert.ok(!isFault(speaker))
    // The bars become blanks before the text is read, so the cutter gets no hint.
    const whole = text.replaceAll('|', ' ')
    // The start of a sentence is the offset of its first token.
    const starts = sentences(whole, tag).map(([first]) => first.at)
    // A piece reaches to the start of the next one. For the last, the index runs past the list,
    // and `slice` with undefined goes to the end of the text.
    const cut = starts.map((start, at) => whole.slice(start, starts[at + 1]).trim())
    // Joined again with bars, a cut too many shows as clearly as one too few.
    assert.equal(cut.join('|'), text)
  }
})

test('the shipped dictionaries know loan words and what German makes, and offer the commoner of equally near words first', async () => {
  // Each row asks for many words and expects a single one back as wrong, so the others have to be
  // known. The odd one differs by a mark alone: "cafè" has the accent the wrong way, "Hundchen"
  // lacks the umlaut.
  for (const [lang, asked, wanted] of [
    ['en-US', 'café fiancé’s naïve cafés cafè', 'cafè'],
    ['de-DE', 'Kutschbock leidtat Gerumpel Hündchen Hundchen ironischerweise Bautzen Dvořák Regionalexpress Görlitzer tischte zulachte gegerbt', 'Hundchen'],
  ] as const) assert.equal((await spelling.wrong(null, [lang], asked.split(' '))).join(' '), wanted)
  for (const [lang, word, wanted] of [['de-DE', 'Vorraus', 'Voraus'], ['en-US', 'thier', 'their'], ['en-US', 'hte', 'the']] as const) {
    // Only the first offer is compared. "thier" is one step away from "their", "thief" and "tier"
    // alike, so distance cannot decide and the commoner word has to come first.
    assert.equal((await spelling.suggest(null, [lang], word))[0], wanted)
  }
})

// Conjugates verbs: the strong ones out of a table of their stems, the others by rule.
import { participle } from './adjectives.mjs'
import { capital } from './letters.mjs'

/** Infinitive, third person present, first person past, participle, and the conditional where it isn't the turned past. */
const STRONG = `
backen backt|bäckt backte|buk gebacken backte|büke; befehlen befiehlt befahl befohlen beföhle|befähle; beginnen beginnt begann begonnen begänne|begönne
beißen beißt biss gebissen; bergen birgt barg geborgen; bersten birst barst geborsten; bewegen bewegt bewegte|bewog bewegt|bewogen; biegen biegt bog gebogen
bieten bietet bot geboten; binden bindet band gebunden; bitten bittet bat gebeten; blasen bläst blies geblasen; bleiben bleibt blieb geblieben
braten brät briet gebraten; brechen bricht brach gebrochen; brennen brennt brannte gebrannt brennte; bringen bringt brachte gebracht brächte; denken denkt dachte gedacht dächte
dreschen drischt drosch gedroschen; dringen dringt drang gedrungen; empfehlen empfiehlt empfahl empfohlen empföhle|empfähle; erlöschen erlischt erlosch erloschen
erschrecken erschrickt|erschreckt erschrak|erschreckte erschrocken|erschreckt; essen isst aß gegessen; fahren fährt fuhr gefahren; fallen fällt fiel gefallen
fangen fängt fing gefangen; fechten ficht focht gefochten; finden findet fand gefunden; flechten flicht flocht geflochten; fliegen fliegt flog geflogen
fliehen flieht floh geflohen; fließen fließt floss geflossen; fressen frisst fraß gefressen; frieren friert fror gefroren; gären gärt gärte|gor gegärt|gegoren
gebären gebärt|gebiert gebar geboren; geben gibt gab gegeben; gedeihen gedeiht gedieh gediehen; gehen geht ging gegangen; gelingen gelingt gelang gelungen
gelten gilt galt gegolten gälte|gölte; genesen genest genas genesen; genießen genießt genoss genossen; geschehen geschieht geschah geschehen
gewinnen gewinnt gewann gewonnen gewänne|gewönne; gießen gießt goss gegossen; gleichen gleicht glich geglichen; gleiten gleitet glitt geglitten
glimmen glimmt glomm|glimmte geglommen|geglimmt; graben gräbt grub gegraben; greifen greift griff gegriffen; halten hält hielt gehalten; hängen hängt hing|hängte gehangen|gehängt
hauen haut haute|hieb gehauen; heben hebt hob gehoben höbe; heißen heißt hieß geheißen; helfen hilft half geholfen hülfe|hälfe; kennen kennt kannte gekannt kennte
klimmen klimmt klomm geklommen; klingen klingt klang geklungen; kneifen kneift kniff gekniffen; kommen kommt kam gekommen; kriechen kriecht kroch gekrochen
laden lädt lud geladen; lassen lässt ließ gelassen; laufen läuft lief gelaufen; leiden leidet litt gelitten; leihen leiht lieh geliehen; lesen liest las gelesen
liegen liegt lag gelegen; lügen lügt log gelogen; mahlen mahlt mahlte gemahlen; meiden meidet mied gemieden; melken melkt melkte|molk gemolken|gemelkt; messen misst maß gemessen
misslingen misslingt misslang misslungen; nehmen nimmt nahm genommen; nennen nennt nannte genannt nennte; pfeifen pfeift pfiff gepfiffen; preisen preist pries gepriesen
quellen quillt quoll gequollen; raten rät riet geraten; reiben reibt rieb gerieben; reißen reißt riss gerissen; reiten reitet ritt geritten; rennen rennt rannte gerannt rennte
riechen riecht roch gerochen; ringen ringt rang gerungen; rinnen rinnt rann geronnen; rufen ruft rief gerufen; salzen salzt salzte gesalzen|gesalzt; saufen säuft soff gesoffen
saugen saugt saugte|sog gesaugt|gesogen; schaffen schafft schuf|schaffte geschaffen|geschafft; scheiden scheidet schied geschieden; scheinen scheint schien geschienen
scheißen scheißt schiss geschissen; schelten schilt schalt gescholten; scheren schert schor|scherte geschoren|geschert; schieben schiebt schob geschoben
schießen schießt schoss geschossen; schinden schindet schund|schindete geschunden; schlafen schläft schlief geschlafen; schlagen schlägt schlug geschlagen
schleichen schleicht schlich geschlichen; schleifen schleift schliff|schleifte geschliffen|geschleift; schleißen schleißt schliss geschlissen; schließen schließt schloss geschlossen
schlingen schlingt schlang geschlungen; schmeißen schmeißt schmiss geschmissen; schmelzen schmilzt schmolz geschmolzen; schneiden schneidet schnitt geschnitten
schreiben schreibt schrieb geschrieben; schreien schreit schrie geschrien; schreiten schreitet schritt geschritten; schweigen schweigt schwieg geschwiegen
schwellen schwillt schwoll geschwollen; schwimmen schwimmt schwamm geschwommen schwämme|schwömme; schwinden schwindet schwand geschwunden; schwingen schwingt schwang geschwungen
schwören schwört schwor geschworen schwüre|schwöre; sehen sieht sah gesehen; senden sendet sandte|sendete gesandt|gesendet sendete; sieden siedet siedete|sott gesotten|gesiedet
singen singt sang gesungen; sinken sinkt sank gesunken; sinnen sinnt sann gesonnen sänne; sitzen sitzt saß gesessen; speien speit spie gespien; spinnen spinnt spann gesponnen
sprechen spricht sprach gesprochen; sprießen sprießt spross gesprossen; springen springt sprang gesprungen; stechen sticht stach gestochen; stehen steht stand gestanden stände|stünde
stehlen stiehlt stahl gestohlen; steigen steigt stieg gestiegen; sterben stirbt starb gestorben stürbe; stieben stiebt stob gestoben; stinken stinkt stank gestunken
stoßen stößt stieß gestoßen; streichen streicht strich gestrichen; streiten streitet stritt gestritten; tragen trägt trug getragen; treffen trifft traf getroffen
treiben treibt trieb getrieben; treten tritt trat getreten; triefen trieft troff|triefte getrieft; trinken trinkt trank getrunken; trügen trügt trog getrogen; tun tut tat getan
verderben verdirbt verdarb verdorben verdürbe; verdrießen verdrießt verdross verdrossen; vergessen vergisst vergaß vergessen; verlieren verliert verlor verloren
verlöschen verlischt|verlöscht verlosch|verlöschte verloschen|verlöscht; verschwinden verschwindet verschwand verschwunden; verzeihen verzeiht verzieh verziehen; wachsen wächst wuchs gewachsen
wägen wägt wog|wägte gewogen|gewägt; waschen wäscht wusch gewaschen; weben webt webte|wob gewebt|gewoben; weichen weicht wich gewichen; weisen weist wies gewiesen
wenden wendet wandte|wendete gewandt|gewendet wendete; werben wirbt warb geworben würbe; werfen wirft warf geworfen würfe; wiegen wiegt wog|wiegte gewogen|gewiegt
winden windet wand gewunden; wringen wringt wrang gewrungen; ziehen zieht zog gezogen; zwingen zwingt zwang gezwungen`
/**
 * From the infinitive to its columns, each a list of variants: "backen" gives [["backt", "bäckt"],
 * ["backte", "buk"], ["gebacken"], ["backte", "büke"]]. A line break parts rows just as ";" does,
 * so no line of the table ends in one. Columns are told by position alone; only the last may be
 * missing, and conjugated() then derives it.
 */
const TABLE = new Map(STRONG.trim().split(/[;\n]/).map(row => {
  const [verb, ...stems] = row.trim().split(' ')
  return [verb, stems.map(stem => stem.split('|'))]
}))

/** Weak verbs that look like a strong one with a prefix. */
const WEAK = new Set('begleiten beantragen beauftragen veranlassen umringen bereiten verbreiten zubereiten vorbereiten aufbereiten abschaffen anschaffen verschaffen beschaffen herbeischaffen wegschaffen fortschaffen bescheren verleiden bereifen einweichen erweichen handhaben beherbergen ratschlagen beratschlagen veranschlagen umzingeln verunreinigen geleiten beabsichtigen'.split(' '))

/** haben, sein, werden, the modals and "wissen", in the order of PLACES; "/" parts forms of one place. */
/** Weak verbs without "ge": their first syllable has no stress. */
const UNSTRESSED = /^(?:rumor|miau|stibitz|posaun|kredenz|schmarotz|krakeel|trompet|prophezei|frohlock|kastei|scharwenzel|krawall|schlawin)e?n$/

/**
 * The rows of IRREGULAR are matched to this list by position, so both must change together. The
 * names matter as well: verbs() puts them into its tags, takes a leading digit for a finite form
 * and a leading "IMP" for a request.
 */
const PLACES = ['1:SIN:PRÄ', '2:SIN:PRÄ', '3:SIN:PRÄ', '1:PLU:PRÄ', '2:PLU:PRÄ', '3:PLU:PRÄ', '1:SIN:PRT', '2:SIN:PRT', '3:SIN:PRT', '1:PLU:PRT', '2:PLU:PRT', '3:PLU:PRT',
  '1:SIN:KJ1', '2:SIN:KJ1', '3:SIN:KJ1', '1:PLU:KJ1', '2:PLU:KJ1', '3:PLU:KJ1', '1:SIN:KJ2', '2:SIN:KJ2', '3:SIN:KJ2', '1:PLU:KJ2', '2:PLU:KJ2', '3:PLU:KJ2', 'IMP:SIN', 'IMP:PLU', 'INF', 'PA2']
/**
 * The first item goes into the tag as it stands, colon included: "bin" is filed as
 * "VER:AUX:1:SIN:PRÄ:NON". A "-" holds the place of a form that doesn't exist, as the requests of
 * "können"; without it, all later forms would slip into wrong places.
 */
const IRREGULAR = {
  sein: ['AUX:', 'bin bist ist sind seid sind war warst war waren wart waren sei seist/seiest sei seien seiet seien wäre wärst/wärest wäre wären wärt/wäret wären sei seid sein gewesen'],
  haben: ['AUX:', 'habe/hab hast hat haben habt haben hatte hattest hatte hatten hattet hatten habe habest habe haben habet haben hätte hättest hätte hätten hättet hätten hab/habe habt haben gehabt'],
  werden: ['AUX:', 'werde wirst wird werden werdet werden wurde/ward wurdest wurde/ward wurden wurdet wurden werde werdest werde werden werdet werden würde würdest würde würden würdet würden werde werdet werden geworden/worden'],
  können: ['MOD:', 'kann kannst kann können könnt können konnte konntest konnte konnten konntet konnten könne könnest könne können könnet können könnte könntest könnte könnten könntet könnten - - können gekonnt'],
  müssen: ['MOD:', 'muss musst muss müssen müsst müssen musste musstest musste mussten musstet mussten müsse müssest müsse müssen müsset müssen müsste müsstest müsste müssten müsstet müssten - - müssen gemusst'],
  dürfen: ['MOD:', 'darf darfst darf dürfen dürft dürfen durfte durftest durfte durften durftet durften dürfe dürfest dürfe dürfen dürfet dürfen dürfte dürftest dürfte dürften dürftet dürften - - dürfen gedurft'],
  sollen: ['MOD:', 'soll sollst soll sollen sollt sollen sollte solltest sollte sollten solltet sollten solle sollest solle sollen sollet sollen sollte solltest sollte sollten solltet sollten - - sollen gesollt'],
  wollen: ['MOD:', 'will willst will wollen wollt wollen wollte wolltest wollte wollten wolltet wollten wolle wollest wolle wollen wollet wollen wollte wolltest wollte wollten wolltet wollten wolle wollt wollen gewollt'],
  mögen: ['MOD:', 'mag magst mag mögen mögt mögen mochte mochtest mochte mochten mochtet mochten möge mögest möge mögen möget mögen möchte möchtest möchte möchten möchtet möchten - - mögen gemocht'],
  wissen: ['', 'weiß weißt weiß wissen wisst wissen wusste wusstest wusste wussten wusstet wussten wisse wissest wisse wissen wisset wissen wüsste wüsstest wüsste wüssten wüsstet wüssten wisse wisst wissen gewusst'],
}

/**
 * Fronts that part from some verbs and stay on others. conjugated() treats them as fixed, since it
 * is given a verb whose parting front is already cut off; parted() decides which of the two holds,
 * or both.
 */
const BOTH = ['durch', 'hinter', 'über', 'um', 'unter', 'voll', 'wider', 'wieder']
/** Of these, the ones that part from their verb where nothing tells. */
const RATHER_PARTING = ['um', 'wieder']
/**
 * Goes by letters alone, so it matches "beten" too. Its users therefore look first whether the
 * whole verb is in TABLE, or ask the spelling for a form with "ge".
 */
const FIXED = /^(be|emp|ent|er|ge|miss|ver|zer)/
/** Begin like these, but have no prefix: "gegerbt", "gebeizt". */
const UNFIXED = /^(?:gerben|beizen|geißeln|gellen|gieren|geigen|geizen|bechern|fieren|benedeien|erden|geifern|gecken|gendern|beamen)$/
/**
 * Unlike the words in BOTH, these give one reading only: once parted() accepts one as a front, the
 * verb is filed as parting and not as a whole verb too.
 */
export const PARTICLES = `ab abseits an aneinander auf aufeinander aufrecht aus auseinander bei beieinander beisammen bereit bloß da dabei dafür dagegen daheim daher dahin dahinter daneben dar daran darauf darüber davon davor dazu dazwischen
drauf dran drein durcheinander ein einher empor entgegen entlang entzwei fehl fern fertig fest flach fort frei gegenüber gerade gleich groß gut haus heim her herab heran herauf heraus herbei herein herüber herum herunter hervor hin hinab hinan hinauf
hinaus hinein hintereinander hinterher hinüber hinunter hinweg hinzu hoch inne ineinander kaputt kennen klar krank kund kurz los lahm mit nach nahe nebenher nieder nicht offen quer ran rauf raus rein richtig rüber rück rum runter satt schief schwarz schwer sicher
standes statt still stramm tot teil trocken überein umher vor voran vorauf voraus vorbei vorher vorlieb vorüber vorweg wach wahr weg weiter wett wert wohl zu zufrieden zugrunde zunichte zurecht zurück zusammen zuvor zuwider zwischen`.split(/\s+/)
/**
 * Longest first, so that "vorankommen" is tried with "voran" before "vor", and "zurück" comes
 * before "zu". Equal lengths go by the alphabet, which keeps the order fixed.
 */
const PARTING = [...PARTICLES, ...BOTH].sort((a, b) => b.length - a.length || (a < b ? -1 : 1))

/** The verb's own forms, without what may part from it: by place a list of forms, with the participles and "zu". */
function conjugated(verb, known) {
  // "vermögen", "bedürfen"
  const fixed = verb.match(/^(ver|be)(?=(?:mögen|dürfen)$)/)?.[0]
  // Built from the bare modal by putting the prefix to each form; the participle loses its "ge"
  // first: "gemocht" becomes "mocht" and then "vermocht".
  if (fixed) return Object.fromEntries(Object.entries(conjugated(verb.slice(fixed.length), known)).map(([place, forms]) => [place, forms.map(form => fixed + (place === 'PA2' ? form.slice(2) : form))]))
  const rows = {}
  // "ich knie", not "kniee"
  const put = (place, forms) => { rows[place] = [...new Set([...rows[place] ?? [], ...[forms].flat().map(form => form.replace(/(?<=[knrp]ie)e/, ''))])] }
  // Complete rows, so no rule below may touch them. A "-" leaves its place out of the result
  // altogether, and callers that walk the entries don't meet it.
  if (IRREGULAR[verb]) {
    IRREGULAR[verb][1].split(' ').forEach((forms, at) => { if (forms !== '-') put(PLACES[at], forms.split('/')) })
    return rows
  }
  // A verb that is itself in TABLE or WEAK keeps its beginning: "befehlen" is not "be" and
  // "fehlen", and "bereiten" must not be declined like "reiten". For others the prefix is cut to
  // find the strong verb below it: "versprechen" is looked up as "sprechen". A prefix seen by
  // mistake, as in "beten", does no harm where the rest is not in TABLE, for only the strong
  // branch uses it.
  const prefix = TABLE.has(verb) || WEAK.has(verb) ? '' : verb.match(FIXED)?.[0] ?? BOTH.find(one => verb.startsWith(one)) ?? ''
  const base = TABLE.get(verb.slice(prefix.length))
  // "gehen" gives "geh", "sammeln" gives "sammel", "tun" gives "tu". "knien" is taken apart by
  // hand, because the general rule would cut "en" and leave "kni".
  const stem = /(^|[^aeiou])knien$/.test(verb) ? verb.slice(0, -1) : verb.replace(/(?<=e[lr])n$|en$|n$/, '')
  // Stems that need an "e" before "t" and "st": those in "d" or "t" ("arbeitet"), and those in "m"
  // or "n" after most consonants ("rechnet"). After "l", "r" or a lengthening "h" none is needed:
  // "lernt", "wohnt". The "h" of "zeichnen" follows a "c" and not a vowel, so this one counts as
  // soft: "zeichnet".
  const soft = /([dt]|[^aeiouyäöülrhmn][mn]|[^aeiouäöü]h[mn])$/.test(stem) && !/(e[lr])$/.test(stem)
  const e = soft ? 'e' : ''
  // After such a sound the second person adds "t" alone: "reisen" has "du reist".
  const hissing = /(s|ß|x|z)$/.test(stem)
  // Verbs in "-eln" and "-ern", which may drop the "e" of their stem. The infinitive is tested as
  // well, since the stem of "scheren" also ends in "er" but keeps its vowel.
  const short = /e[lr]$/.test(stem) && /e[lr]n$/.test(verb)
  const many = verb === 'tun' || verb.endsWith('tun') ? verb : short ? `${stem}n` : verb

  put('INF', verb)
  // For "sammel" the first form is "samm" + "l" + "e", so both "sammle" and "sammele" are given.
  put('1:SIN:PRÄ', short ? [`${stem.slice(0, -2)}${stem.slice(-1)}e`, `${stem}e`] : [`${stem}e`])
  for (const place of ['1:PLU:PRÄ', '3:PLU:PRÄ', '1:PLU:KJ1', '3:PLU:KJ1']) put(place, many)
  put('2:PLU:PRÄ', `${stem}${e}t`)
  put('IMP:PLU', `${stem}${e}t`)
  for (const place of ['1:SIN:KJ1', '3:SIN:KJ1']) put(place, short ? [`${stem.slice(0, -2)}${stem.slice(-1)}e`, `${stem}e`] : `${stem}e`)
  put('2:SIN:KJ1', `${stem}est`); put('2:PLU:KJ1', `${stem}et`)

  // The weak verbs: everything comes from the stem, and the function ends here for them. Past and
  // conditional have the same forms, so one loop fills both: "arbeit" + "e" + "te" gives
  // "arbeitete", "arbeiteten", "arbeitetest", "arbeitetet".
  if (!base || WEAK.has(verb)) {
    put('2:SIN:PRÄ', hissing ? `${stem}t` : `${stem}${e}st`)
    put('3:SIN:PRÄ', `${stem}${e}t`)
    // "sammle" for the short stems, "arbeite" where the stem is soft, otherwise both "sag" and
    // "sage".
    put('IMP:SIN', short ? `${stem.slice(0, -2)}${stem.slice(-1)}e` : soft ? `${stem}e` : [stem, `${stem}e`])
    const past = `${stem}${e}te`
    for (const time of ['PRT', 'KJ2']) {
      for (const place of ['1:SIN', '3:SIN']) put(`${place}:${time}`, past)
      for (const place of ['1:PLU', '3:PLU']) put(`${place}:${time}`, `${past}n`)
      put(`2:SIN:${time}`, `${past}st`); put(`2:PLU:${time}`, `${past}t`)
    }
    const done = `${stem}${e}t`
    // Whether the participle goes without "ge". The ending or the beginning only suggests it, and
    // a form with "ge" in the spelling overrules that: "studieren" gives "studiert", yet "zieren"
    // keeps "geziert" if that is known. UNSTRESSED needs no such proof, and UNFIXED beats every
    // other test. The last one catches verbs without a telling shape, where the spelling has the
    // participle with "-er" but none with "ge".
    const bare = !UNFIXED.test(verb) && (UNSTRESSED.test(verb) || /ier(en)?$/.test(verb) && !known(`ge${done}`) || FIXED.test(verb) && !known(`ge${done}`) || BOTH.some(one => verb.startsWith(one)) && !known(`ge${done}`) || known(`${done}er`) && !known(`ge${done}`))
    put('PA2', bare ? done : `ge${done}`)
    return rows
  }

  // The prefix is put to every column first. Where the table names no conditional, it is made of
  // the past: one in "te" stays as it is, others turn their vowel and end in one "e": "kam" gives
  // "käme", "fing" gives "finge", "schrie" stays "schrie". Since the default reads past after the
  // prefix was added, "verlag" gives "verläge" without more work.
  const [now, past, done, might = past.map(form => form.endsWith('te') ? form : `${turnedPast(form).replace(/e$/, '')}e`)] = base.map(forms => forms.map(form => prefix + form))
  // Variants add up, because put() joins new forms to those a place already has: "backen" gets
  // "backst" from "backt" and "bäckst" from "bäckt".
  for (const form of now) {
    put('3:SIN:PRÄ', form)
    // The third person is just what the rule for weak verbs would give, as in "bleibt" or
    // "findet", so the second person and the request follow that rule too.
    if (form === `${stem}${e}t`) {
      put('2:SIN:PRÄ', hissing ? `${stem}t` : `${stem}${e}st`)
      put('IMP:SIN', soft ? `${stem}e` : [stem, `${stem}e`])
      continue
    }
    // "hält, hältst", "lädt, lädst", "isst, isst"
    const root = stem.endsWith('t') ? form : form.slice(0, -1)
    // "birst" already ends in "st" and is the same in both persons; "iss" takes "t" alone; "nimm"
    // takes "st".
    put('2:SIN:PRÄ', root.endsWith('st') ? root : /(s|ß|x|z)$/.test(root) ? `${root}t` : `${root}st`)
    // Tells "a" to "ä" and "o" to "ö" from "e" to "i". The prefix is left out of the comparison,
    // so only the vowels of the verb proper count.
    const turns = /[äö]/.test(root.slice(prefix.length)) && !/[äö]/.test(stem.slice(prefix.length))
    // An umlaut isn't carried into the request: "fährt" gives "fahr" and "fahre", and a soft stem
    // gives "halte", with "halt" only if the spelling has it. A change to "i" is carried over and
    // adds no "e": "nimm". "sieh" alone also has a longer form, "siehe".
    put('IMP:SIN', turns ? soft ? [`${stem}e`, ...known(stem) ? [stem] : []] : [stem, `${stem}e`] : root.endsWith('sieh') ? [root, `${root}e`] : root)
  }
  for (const form of past) {
    const weak = form.endsWith('te')
    const hiss = /(s|ß|x|z)$/.test(form)
    const dental = /[dt]$/.test(form)
    for (const place of ['1:SIN', '3:SIN']) put(`${place}:PRT`, form)
    // Pasts that end in "e" already, weak ones and those like "schrie", add "n" alone; the rest
    // add "en": "brachten", "schrien", "gingen".
    for (const place of ['1:PLU', '3:PLU']) put(`${place}:PRT`, weak ? `${form}n` : /ie$/.test(form) ? `${form}n` : `${form}en`)
    // "brachtest" and "gingst" take "st", "fand" gives both "fandest" and "fandst", and after a
    // hissing sound the "e" must stay: "lasest".
    put('2:SIN:PRT', weak || !hiss && !dental ? `${form}st` : dental ? [`${form}est`, `${form}st`] : `${form}est`)
    put('2:PLU:PRT', weak ? `${form}t` : dental ? `${form}et` : `${form}t`)
  }
  for (const form of might) {
    for (const place of ['1:SIN', '3:SIN']) put(`${place}:KJ2`, form)
    for (const place of ['1:PLU', '3:PLU']) put(`${place}:KJ2`, `${form}n`)
    // The full forms are always given, "kämest" and "kämet"; the short ones, "kämst" and "kämt",
    // only if the spelling knows them. After "s" or "ß" no short second person singular is tried.
    put('2:SIN:KJ2', [`${form}st`, ...!/[sß]e$/.test(form) && known(`${form.slice(0, -1)}st`) ? [`${form.slice(0, -1)}st`] : []]); put('2:PLU:KJ2', [`${form}t`, ...known(`${form.slice(0, -1)}t`) ? [`${form.slice(0, -1)}t`] : []])
  }
  // The prefix stood before the whole participle, so its "ge" has to go: "vergestanden" becomes
  // "verstanden". Without a prefix the form stays: "gestanden".
  put('PA2', done.map(form => prefix && form.startsWith(`${prefix}ge`) ? prefix + form.slice(prefix.length + 2) : form))
  return rows
}

/**
 * Turns the last vowel only: after it may come consonants and one final "e", nothing else. So
 * "unterlag" gives "unterläg" and its "u" is left alone. Forms like "blies" have nothing to turn
 * and come back unchanged.
 */
const turnedPast = form => form.replace(/(a|o|u)(?=[^aeiouäöü]*e?$)/, vowel => ({ a: 'ä', o: 'ö', u: 'ü' })[vowel])

/** What parts from a verb, all of it ("voran" from "vorankommen"); more than one where it can do both. */
function parted(verb, verbs, known) {
  // The answer is a list of fronts, in which an empty one means that the verb stays whole. It is
  // never an empty list, so verbs() files each verb at least once.
  if (IRREGULAR[verb] || TABLE.has(verb)) return ['']
  // What is left may part again, and its front is then added to this one. Only the first reading
  // of the rest is taken, so a rest with two readings doesn't double the answer.
  const deeper = front => front + parted(verb.slice(front.length), verbs, known)[0]
  for (const front of PARTING) {
    const rest = verb.slice(front.length)
    if (!verb.startsWith(front) || rest.length < 3) continue
    // Proof from the spelling that the front parts: "anzufangen" or "angefangen". A participle
    // without "ge" is no proof, since it looks the same whether the front parts or not.
    const parts = known(`${front}zu${rest}`) || conjugated(rest, known).PA2.some(form => /^ge/.test(form) && known(front + form))
    // Without proof the rest must at least be a verb: one in the list with more than four letters,
    // or a strong or irregular one of any length. Otherwise a shorter front is tried.
    if (!parts && !(verbs.has(rest) && rest.length > 4) && !TABLE.has(rest) && !IRREGULAR[rest]) continue
    if (!BOTH.includes(front)) return [deeper(front)]
    // For "übergeben" the participle equals the infinitive, which the spelling knows anyway; it
    // would prove nothing and isn't counted.
    const stays = conjugated(verb, known).PA2.some(form => form !== verb && known(form))
    // With "übergesetzt" and "übersetzt" both known, "übersetzen" is answered as "über" and as
    // whole. The parted reading comes first, which is the one deeper() takes.
    if (parts || stays) return [...parts ? [deeper(front)] : [], ...stays ? [''] : []]
    return [RATHER_PARTING.includes(front) ? front : '']
  }
  // "standhalten", "preisgeben": whatever stands before a strong verb whose participle the spelling knows that way.
  for (let at = 3; at <= verb.length - 3; at++) {
    const rest = verb.slice(at)
    // The verbs in WEAK only look as if they ended in a strong one: "handhaben" must not be taken
    // apart as "hand" and "haben".
    if (!TABLE.has(rest) && !IRREGULAR[rest] || WEAK.has(verb)) continue
    const front = verb.slice(0, at)
    // Two ways to accept a front: it is a known word before a rest of more than four letters, or
    // the joined participle is known, as "preisgegeben". A verb with a fixed prefix needs the
    // second.
    if (!FIXED.test(verb) && rest.length > 4 && known(front) || conjugated(rest, known).PA2.some(form => known(front + form))) return [front]
  }
  return ['']
}

/** Files every verb with its forms, its participles as adjectives and nouns, and its infinitive as a noun. Answers the participles. */
export function verbs(words, all, known, adjectives) {
  const participles = new Set()
  // Taken before the loop files anything, so that forms of one verb don't keep the request of a
  // later one from being filed.
  const counted = new Set(words.all())
  // Adds to the caller's own set. This way the verbs of the tables are filed even if no list names
  // them, and parted() finds them as the rest of longer ones.
  for (const verb of [...Object.keys(IRREGULAR), ...TABLE.keys(), 'vermögen', 'bedürfen']) all.add(verb)
  /** "prostete", which stands alone only where "zu" follows later */
  const parting = []
  for (const verb of [...all].sort()) {
    // A verb with two readings runs through here twice, and both sets of forms are filed under the
    // same infinitive.
    for (const front of parted(verb, all, known)) {
      const own = verb.slice(front.length)
      // "zuprosten" leaves "prosten", which is no verb of the list; its separate forms wait until
      // all verbs are filed.
      if (front && !all.has(own) && !IRREGULAR[own]) parting.push([verb, own])
      const kind = IRREGULAR[own]?.[0] ?? ''
      const rows = conjugated(own, known)
      for (const [place, forms] of Object.entries(rows)) {
        // The request of a parting verb is two words, "komm an", so there is no joined form to
        // file.
        if (front && place.startsWith('IMP')) continue
        // Finite forms joined to their front are marked as those of a subordinate clause:
        // "ankommt" has "VER:3:SIN:PRÄ:NON:NEB", "kommt" has "VER:3:SIN:PRÄ:NON". Infinitive and
        // participle begin with no digit and go unmarked.
        const tag = `VER:${front ? '' : kind}${place}:NON${front && /^\d/.test(place) ? ':NEB' : ''}`
        // "weil" is no request to linger: the words that can be counted were filed before.
        for (const form of forms) if (place !== 'IMP:SIN' || kind || !counted.has(form) && !adjectives.has(form)) words.add(front + form, verb, tag)
      }
      if (front) words.add(`${front}zu${own}`, verb, 'VER:EIZ:NON')
      // The modals get no participles as adjectives, but the noun after this loop is still filed
      // for them: "Können".
      if (kind === 'MOD:') continue
      // The infinitive plus "d", "kommend"; only "tun" and "sein" need an "e" between: "tuend".
      const doing = `${verb}${verb.endsWith('n') && !/(tun|sein)$/.test(verb) ? '' : 'e'}`
      if (verb !== 'sein') {
        words.add(`${doing}d`, `${doing}d`, 'PA1:PRD:GRU:VER')
        participles.add(`${doing}d`)
        participle(words, 'PA1', `${doing}d`)
        // The form with "zu" inside, as in "die abzuholenden Bücher".
        if (front) participle(words, 'PA1', `${front}zu${own.endsWith('tun') ? `${own}e` : own}d`)
      }
      for (const done of rows.PA2) {
        participles.add(front + done)
        participle(words, 'PA2', front + done)
      }
    }
    // Stands outside the loop over the fronts, so a verb with two readings gets its noun once.
    const noun = capital(verb)
    words.add(noun, noun, ['SUB:NOM:SIN:NEU:INF', 'SUB:DAT:SIN:NEU:INF', 'SUB:AKK:SIN:NEU:INF'])
    words.add(`${noun}s`, noun, 'SUB:GEN:SIN:NEU:INF')
  }
  // Must follow the main loop: only now does words.has() see the forms of all verbs. A separate
  // form is filed under the full verb, "prostete" under "zuprosten", and only if no other word,
  // adjective or capitalised noun claims the spelling. Just the past and the third person present
  // are taken.
  for (const [verb, own] of parting) {
    for (const [place, forms] of Object.entries(conjugated(own, known))) {
      if (/^\d.*PRT$|^3:SIN:PRÄ$/.test(place)) for (const form of forms) if (!words.has(form) && !adjectives.has(form) && !known(capital(form))) words.add(form, verb, `VER:${place}:NON`, true)
    }
  }
  return participles
}

// The words of German that can be counted: articles, pronouns, prepositions, conjunctions, particles, numbers and the
// adverbs that no list of others names as such. Written out by hand, each with all its forms.
import { PARTICLES } from './verbs.mjs'

/**
 * The order matters: `table` reads its first three rows by it, so row 0 is masculine, row 1
 * feminine, row 2 neuter.
 */
const GENDERS = ['MAS', 'FEM', 'NEU']
/**
 * Any run of whitespace separates, so the lists below may be broken over indented lines. An empty
 * text would give one empty word, not none.
 */
const words = text => text.trim().split(/\s+/)

/** The forms in the order NOM, GEN, DAT, AKK of the three genders, then of the plural; "-" where there is none. */
function table(add, lemma, rows, tagOf, read) {
  // The place of a form is its meaning: the row gives gender and number, the column the case. In
  // the rows of "der", "dem" at row 2, column 2 becomes the dative singular neuter.
  rows.split(';').map(words).forEach((forms, row) => forms.forEach((cell, at) => {
    // The dash fills its column, so that the forms behind it keep their case. Leaving it out would
    // turn an accusative into a dative.
    if (cell === '-') return
    const casus = ['NOM', 'GEN', 'DAT', 'AKK'][at]
    // A slash separates forms that are equally good in one place. The fourth row has no gender of
    // its own and is filed once for each, so "die" as nominative plural gets three tags ending in
    // MAS, FEM and NEU. `read` is merely handed on.
    for (const form of cell.split('/')) for (const gender of row < 3 ? [GENDERS[row]] : GENDERS) add(form, lemma, tagOf(casus, row < 3 ? 'SIN' : 'PLU', gender), read)
  }))
}
/** As "dieser": the endings that say gender and case by themselves. */
const strong = (stem, plural = true) => [`${stem}er ${stem}es ${stem}em ${stem}en`, `${stem}e ${stem}er ${stem}er ${stem}e`, `${stem}es ${stem}es ${stem}em ${stem}es`, ...plural ? [`${stem}e ${stem}er ${stem}en ${stem}e`] : []].join(';')

/**
 * Each article is filed twice over: by `table` with gender, as it stands in front of a noun, and
 * by `alone` without gender, as it stands for one.
 */
function articles(add) {
  table(add, 'der', 'der des dem den;die der der die;das des dem das;die der den die', (casus, number, gender) => `ART:DEF:${casus}:${number}:${gender}`)
  // There is no fourth row, as "ein" has no plural, and so no tag with PLU arises here.
  table(add, 'ein', 'ein eines einem einen;eine einer einer eine;ein eines einem ein', (casus, number, gender) => `ART:IND:${casus}:${number}:${gender}`)
  // These carry the bare tag without case, number or gender, unlike the full forms above.
  for (const [form, lemma] of [["'n", 'ein'], ["'ne", 'ein'], ["'nen", 'ein'], ["'nem", 'ein'], ["'ner", 'ein']]) add(form, lemma, 'ART:IND', true)
  // What stands for a noun carries no gender in its tag: "meiner" is no article of a masculine noun, and so agrees with none.
  alone(add, 'der', 'DEM', 'der/die/das+die dessen/deren+deren/derer dem/der+denen den/die/das+die')
  // The same forms as the demonstrative, but without "derer" in the genitive plural.
  alone(add, 'der', 'REL', 'der/die/das+die dessen/deren+deren dem/der+denen den/die/das+die')
  // No cell has a "+", so all of these are singular. "eins" and "eines" stand beside each other
  // for the neuter.
  alone(add, 'ein', 'IND', 'einer/eine/eins/eines eines einem/einer einen/eine/eins/eines')
  // Both parts of these words decline: the article in front as usual, the stem behind it with "e"
  // or "en".
  for (const [form, stem] of [['derselbe', 'selb'], ['derjenige', 'jenig']]) {
    const lemma = form
    const place = (casus, number, gender) => `PRO:DEM:${casus}:${number}:${gender}`
    // Each pair of article and mark is joined into one cell: "des EN" becomes "desselben", and the
    // row "der E des EN dem EN den EN" ends as four cells for the four cases. EN must come before
    // E in the pattern, or "des EN" would match up to its E and leave an N behind.
    table(add, lemma, ['der E des EN dem EN den EN', 'die E der EN der EN die E', 'das E des EN dem EN das E', 'die EN der EN den EN die EN'].map(row => row.replace(/(\w+) (EN|E)/g, (_, article, end) => `${article}${stem}${end.toLowerCase()}`)).join(';'), place)
  }
}

/** A pronoun without a noun: its forms by case, those of the plural behind a "+". */
function alone(add, lemma, kind, rows) {
  // As in `table`, the column is the case, and a dash keeps the column of a missing one.
  words(rows).forEach((cell, at) => {
    if (cell === '-') return
    // The index of the half is the number: 0 in front of the "+" is singular, 1 behind it plural.
    // "dem/der+denen" in the third column gives "dem" and "der" as DAT:SIN and "denen" as DAT:PLU.
    // A cell without "+" has no plural.
    cell.split('+').forEach((forms, number) => {
      for (const form of forms.split('/').filter(Boolean)) add(form, lemma, `PRO:${kind}:${['NOM', 'GEN', 'DAT', 'AKK'][at]}:${number ? 'PLU' : 'SIN'}:STV`, true)
    })
  })
}

function pronouns(add) {
  // Lemma, number and gender, then the forms by case. "sie" has two rows under one lemma, singular
  // and plural, while the polite "Sie" is a lemma of its own. ALG stands where a form does not
  // tell a gender.
  const PERSONS = [
    ['ich', 'SIN:ALG', 'ich meiner mir mich'], ['du', 'SIN:ALG', 'du deiner dir dich'], ['er', 'SIN:MAS', 'er seiner ihm ihn'], ['sie', 'SIN:FEM', 'sie ihrer ihr sie'], ['es', 'SIN:NEU', 'es seiner ihm es'],
    ['wir', 'PLU:ALG', 'wir unser uns uns'], ['ihr', 'PLU:ALG', 'ihr euer euch euch'], ['sie', 'PLU:ALG', 'sie ihrer ihnen sie'], ['Sie', 'PLU:ALG', 'Sie Ihrer Ihnen Sie'],
  ]
  // The genitive gives up its gender: for "er", SIN:MAS becomes SIN:ALG, so "seiner" is tagged
  // alike whether it belongs to "er" or to "es". The other cases keep the place as it is written
  // in the row.
  for (const [lemma, place, forms] of PERSONS) words(forms).forEach((form, at) => add(form, lemma, `PRO:PER:${['NOM', 'GEN', 'DAT', 'AKK'][at]}:${at === 1 ? place.replace(/:.*/, ':ALG') : place}:STV`))
  // Like the "es" it is short for, it may be subject or object, so it needs both cases.
  add("'s", 'es', ['PRO:PER:NOM:SIN:NEU:STV', 'PRO:PER:AKK:SIN:NEU:STV'], true)
  // It has no nominative and no genitive, and looks the same in both numbers.
  for (const number of ['SIN', 'PLU']) add('sich', 'sich', [`PRO:PER:DAT:${number}:ALG:STV`, `PRO:PER:AKK:${number}:ALG:STV`])
  // Only the bare word counts as a pronoun here; those joined with a preposition are filed as
  // adverbs, and none of them carries a case.
  for (const each of ['einander', 'voneinander', 'miteinander', 'aufeinander', 'zueinander', 'nebeneinander', 'gegeneinander', 'füreinander', 'untereinander', 'beieinander', 'hintereinander', 'übereinander', 'ineinander', 'aneinander', 'nacheinander', 'auseinander', 'durcheinander']) add(each, each, each === 'einander' ? 'PRO:PER' : 'ADV:MOD')

  // The lemma is also the form without an ending, the stem is what endings are put on. They differ
  // for "euer" alone, which makes "eures" and not "eueres".
  const possessives = [['mein', 'mein'], ['dein', 'dein'], ['sein', 'sein'], ['ihr', 'ihr'], ['Ihr', 'Ihr'], ['unser', 'unser'], ['euer', 'eur'], ['kein', 'kein']]
  for (const [lemma, stem] of possessives) {
    // "kein" declines like the possessives but is tagged as an indefinite pronoun.
    const kind = lemma === 'kein' ? 'IND' : 'POS'
    const tagOf = (casus, number, gender) => `PRO:${kind}:${casus}:${number}:${gender}:BEG`
    // In front of a noun, the bare lemma serves as masculine nominative and as neuter nominative
    // and accusative: "mein Hund", "mein Haus", but "meinen Hund".
    table(add, lemma, `${lemma} ${stem}es ${stem}em ${stem}en;${stem}e ${stem}er ${stem}er ${stem}e;${lemma} ${stem}es ${stem}em ${lemma};${stem}e ${stem}er ${stem}en ${stem}e`, tagOf)
    // In place of a noun the bare form is replaced by one with an ending: "meiner", "meines" or
    // the shorter "meins".
    alone(add, lemma, kind, `${stem}er/${stem}e/${stem}es/${stem}s+${stem}e ${stem}er ${stem}em/${stem}er+${stem}en ${stem}en/${stem}e/${stem}es/${stem}s+${stem}e`)
  }
  // "unsre, unserm, unsern" beside the full forms
  table(add, 'unser', '- unsres unsrem/unserm unsren/unsern;unsre unsrer unsrer unsre;- unsres unsrem/unserm -;unsre unsrer unsren/unsern unsre', (casus, number, gender) => `PRO:POS:${casus}:${number}:${gender}:BEG`, true)
  // Both spellings are filed, "das meinige" and "das Meinige", under the same small lemma and
  // without a case.
  for (const stem of ['meinig', 'deinig', 'seinig', 'ihrig', 'unsrig', 'eurig']) for (const end of ['e', 'en']) {
    add(stem + end, stem, 'PRO:POS:STV', true)
    add(stem[0].toUpperCase() + stem.slice(1) + end, stem, 'PRO:POS:STV', true)
  }

  // The lemma is the stem unless another is given, so "dieser" and "diese" are filed under "dies".
  // Without `plural`, `strong` leaves out the fourth row.
  const both = (stem, kind, lemma = stem, plural = true) => table(add, lemma, strong(stem, plural), (casus, number, gender) => `PRO:${kind}:${casus}:${number}:${gender}:B/S`)
  for (const stem of ['dies', 'jen', 'solch', 'ebendies']) both(stem, 'DEM')
  for (const stem of ['welch']) both(stem, 'RIN')
  // "jeder" and "jedweder" have no plural, hence the `false`, which needs the lemma written out in
  // front of it.
  both('jed', 'IND', 'jed', false); both('jedwed', 'IND', 'jedwed', false)
  for (const stem of ['manch', 'all', 'einig', 'etlich', 'jeglich', 'sämtlich', 'irgendwelch']) both(stem, 'IND')
  // The three rows of dashes hold the places of the genders, so that the real forms land in the
  // fourth row and are tagged as plural. Without them "viele" would be read as a masculine
  // singular.
  const many = stem => table(add, stem, `- - - -;- - - -;- - - -;${stem}e ${stem}er ${stem}en ${stem}e`, (casus, number, gender) => `PRO:IND:${casus}:${number}:${gender}:B/S`)
  for (const stem of ['mehrer', 'beid', 'viel', 'wenig']) many(stem)
  // "die wenige Zeit", "das viele Geld": no adjective all the same, or "das viele Leute" would be one phrase.
  for (const stem of ['viel', 'wenig']) add(`${stem}e`, stem, ['NOM:SIN:MAS', 'NOM:SIN:FEM', 'NOM:SIN:NEU', 'AKK:SIN:FEM', 'AKK:SIN:NEU'].map(place => `PRO:IND:${place}:B/S`), true)
  // Singular beside the plural filed above: "beides" for a thing, with no genitive.
  alone(add, 'beid', 'IND', 'beides - beidem beides')
  // The short form has the lemma that `both` uses for the stem, so it stands with "dieses" under
  // "dies".
  add('dies', 'dies', ['PRO:DEM:NOM:SIN:NEU:B/S', 'PRO:DEM:AKK:SIN:NEU:B/S'], true)
  add('ebendies', 'ebendies', ['PRO:DEM:NOM:SIN:NEU:B/S', 'PRO:DEM:AKK:SIN:NEU:B/S'], true)
  // Without a fourth row, as "irgendein" has no plural. The line behind it files the forms that
  // stand without a noun, "irgendeins" among them.
  table(add, 'irgendein', 'irgendein irgendeines irgendeinem irgendeinen;irgendeine irgendeiner irgendeiner irgendeine;irgendein irgendeines irgendeinem irgendein', (casus, number, gender) => `PRO:IND:${casus}:${number}:${gender}:BEG`)
  alone(add, 'irgendein', 'IND', 'irgendeiner/irgendeine/irgendeines/irgendeins irgendeines irgendeinem irgendeinen/irgendeins')
  // "was" lacks a dative; its dash keeps the last "was" in the accusative.
  alone(add, 'wer', 'RIN', 'wer wessen wem wen'); alone(add, 'was', 'RIN', 'was wessen - was')
  // "man" borrows its dative and accusative from "ein", but they are filed under the lemma "man".
  alone(add, 'man', 'IND', 'man - einem einen')
  // The endings of dative and accusative may be dropped, so "jemand" itself is also filed for
  // both: "mit jemand" beside "mit jemandem".
  for (const word of ['jemand', 'niemand', 'irgendjemand']) alone(add, word, 'IND', `${word} ${word}es/${word}s ${word}em/${word} ${word}en/${word}`)
  alone(add, 'jedermann', 'IND', 'jedermann jedermanns jedermann jedermann')
  alone(add, 'irgendwer', 'IND', 'irgendwer - irgendwem irgendwen')
  // These have one form for all cases but the genitive, which is left out. "was" is filed here a
  // second time, as an indefinite beside the question word above.
  for (const word of ['etwas', 'nichts', 'irgendetwas', 'irgendwas', 'was', 'unsereiner', 'unsereins']) alone(add, word, 'IND', `${word} - ${word} ${word}`)
  // Unchanging in front of a noun, whatever its case: without one they never disagree.
  for (const word of words('viel wenig mehr weniger genug allerlei mancherlei vielerlei keinerlei derlei dergleichen desgleichen solcherlei beiderlei dreierlei zweierlei einerlei bisschen paar all manch solch welch lauter deinesgleichen seinesgleichen meinesgleichen ihresgleichen unseresgleichen deinetwegen selber selbst')) add(word, word, 'PRO:IND')
}

/**
 * The key becomes the end of the tag. A preposition that governs several cases stands in the list
 * of each: "in" under DAT and AKK, "wegen" under DAT and GEN, and gets one reading from each.
 */
const PREPOSITIONS = {
  DAT: 'ab aus außer bei binnen entgegen entsprechend fern gegenüber gemäß getreu mit mitsamt nach nebst nächst samt seit von zu zufolge zuliebe zuwider an auf hinter in neben unter vor zwischen über dank laut entlang trotz wegen während statt',
  AKK: 'ausgenommen betreffend bis durch für gegen je kontra ohne per pro um versus via wider à gen an auf hinter in neben unter vor zwischen über entlang pro',
  GEN: `abseits abzüglich angesichts anhand anlässlich anstatt anstelle aufgrund ausgangs ausschließlich ausweislich außerhalb bar behufs beidseits betreffs bezüglich diesseits eingangs eingedenk einschließlich exklusive fernab halber hinsichtlich infolge inklusive
    inmitten innerhalb innert jenseits kraft längs längsseits mangels mittels namens oberhalb seitens seitlich statt trotz unbeschadet ungeachtet unterhalb unweit vermittels vermittelst vermöge vorbehaltlich wegen während zeit zugunsten zuungunsten zuzüglich zwecks dank laut entlang um binnen links rechts nördlich südlich östlich westlich`,
}
/**
 * By the case that the swallowed article shows, each form with the preposition it comes from:
 * "ins" is filed under "in" as PRP:AKK, "im" under "in" as PRP:DAT.
 */
const CONTRACTED = {
  DAT: { am: 'an', beim: 'bei', im: 'in', vom: 'von', zum: 'zu', zur: 'zu', hinterm: 'hinter', überm: 'über', unterm: 'unter', vorm: 'vor' },
  AKK: { ans: 'an', aufs: 'auf', durchs: 'durch', fürs: 'für', hinters: 'hinter', ins: 'in', übers: 'über', ums: 'um', unters: 'unter', vors: 'vor', übern: 'über', untern: 'unter', hintern: 'hinter' },
}

/**
 * Each key is the whole tag of its words. A word may stand in several lists and is then filed with
 * each tag, as "damit" is with KON:UNT and ADV:CAU. The order within ZAL matters as well: `closed`
 * takes the numbers it makes ordinals of by their position there.
 */
const LISTS = {
  'KON:UNT': 'als auch bevor bis da damit dass ehe falls indem indes indessen insofern insoweit je nachdem ob obgleich obschon obwohl obzwar seit seitdem sobald sodass sofern solange sooft soviel soweit sowenig trotzdem während weil wenn wenngleich wennschon wie wiewohl wo wohingegen zumal anstatt ohne statt um derweil insoweit gleichwie sowie worauf wobei womit wodurch',
  'KON:NEB': 'aber allein beziehungsweise bzw denn doch entweder jedoch noch nur oder respektive sondern sowie sowohl und weder wie als u geschweige ja',
  NEG: 'nicht nie niemals nimmer nirgends nirgendwo keineswegs keinesfalls mitnichten',
  'ADV:TMP': `abends alsbald anfangs augenblicklich bald beizeiten bereits bisher bislang dann damals danach dereinst derzeit diesmal einmal einst einstweilen endlich erst eben ehedem ehemals früher früh gestern gerade gleich heute heutzutage heuer hernach hierauf hinterher immer immerfort immerzu inzwischen irgendwann jahrelang jederzeit jemals je jetzt jüngst kürzlich längst lange letztens manchmal mal meist meistens mehrmals minutenlang
    mitternachts mittags mittlerweile montags morgen morgens nachher nachmittags nachts neulich nochmals noch nun nunmehr oft öfter öfters oftmals schließlich schon seinerzeit seither seitdem selten sodann soeben sofort sogleich später sonntags sonst spät stets stundenlang tags tagsüber tagelang übermorgen unlängst unterdessen vorerst vorgestern vorher vorhin vormals vormittags vorübergehend wann wieder wochenlang zeitlebens zeitweise zugleich zuerst zuletzt zunächst zuvor zuweilen zwischendurch
    allmählich nacheinander daraufhin währenddessen dienstags mittwochs donnerstags freitags samstags einmal zweimal dreimal viermal fünfmal zehnmal hundertmal tausendmal nochmal abermals ewig frühestens spätestens fortan seinerzeit weiterhin ständig keinmal vielmals allzeit allabendlich halt dazwischen`,
  'ADV:LOK': `abwärts allerorten anderswo anderswohin aufwärts auswärts außen außerhalb beiseite bergab bergauf da daheim daher dahin dahinten dahinter daneben daran darauf daraus darin darüber darum darunter davon davor dazwischen dort dorther dorthin drauf draußen drin drinnen droben drüben drunten fort hier hierher hierhin hinten hinterher hin hinab hinauf hinaus hinein hinüber hinunter her herab heran herauf heraus herbei herein herüber herum herunter hervor heimwärts innen innerhalb irgendwo irgendwohin irgendwoher
    links mitten nebenan nebenbei nirgendwohin nirgendwoher oben obenauf rechts ringsum ringsumher ringsherum rundum rückwärts seitwärts überall überallhin umher unten unterwegs vorn vorne vorwärts weg weit wo woanders woher wohin worin woran worauf woraus worüber worunter zurück zuhause zuoberst voran voraus vorbei vorüber hinweg empor nieder rauf raus rein runter rüber ran rum hinaus hindurch entlang quer fern nah heim hierhinein hinan hintenüber drunter drüber dran draus geradeaus herum heimlich umhin hierzulande andernorts ostwärts westwärts südwärts nordwärts landeinwärts himmelwärts stromabwärts stromaufwärts flussabwärts flussaufwärts`,
  'ADV:CAU': 'also daher dafür dagegen dadurch damit darum demnach demzufolge dennoch deshalb deswegen folglich infolgedessen mithin nichtsdestotrotz nichtsdestoweniger somit trotzdem weshalb weswegen warum wieso wozu wofür wogegen wodurch womit gleichwohl andernfalls ansonsten notfalls hierfür hierdurch hiermit hierzu dazu wobei womöglich meinetwegen deinetwegen seinetwegen ihretwegen unseretwegen euretwegen jedenfalls immerhin insofern insoweit',
  'ADV:MOD': `allein allenfalls allerdings allerhand allzu anders auch außerdem äußerst bedauerlicherweise beinah beinahe beispielsweise besonders bestenfalls bloß dabei dermaßen derart desto doch durchaus durchweg ebenfalls ebenso ebensowenig eher eigentlich einfach einigermaßen einzeln erst etwa etwas fast ferner freilich gar ganz genauso genug gern gerne gleichfalls gleichsam geradezu glücklicherweise größtenteils halbwegs halt hingegen hinzu höchst höchstens hoffentlich indessen insbesondere insgesamt
    irgendwie irgend ja jedoch kaum keinesfalls leider lediglich lieber mehr mindestens miteinander möglicherweise möglichst nämlich nahezu natürlich nebenbei nein nur ohnehin offenbar ohnedies okay quasi recht rundweg schlechthin schlichtweg schon sehr selbst selbstverständlich so sogar sonst sowieso sozusagen teils teilweise überaus überdies überhaupt übrigens umsonst umso unbedingt ungefähr vielleicht vielmehr vergebens vermutlich völlig vorsichtshalber wahrscheinlich weitaus weitgehend
    wenigstens wie wiederum wirklich wohl woraufhin zirka ca zudem zufällig zumindest zusammen zuallererst ziemlich zwar zu weiter soviel soweit sowohl soundso drauflos rundheraus blindlings jählings rücklings bäuchlings kopfüber kurzum immerhin nochmal ineinander anstandslos wonach wovon wovor woran woraus wozu danach daneben davon ehrlich statt stattdessen andererseits einerseits hierbei hiervon hierüber hierin hieran hieraus hierum hinwiederum insgeheim zuliebe meinerseits seinerseits ihrerseits seitens dementsprechend
    übermäßig sozusagen auswendig barfuß derartig genau gewiss sicher sicherlich bestimmt beinahe schier schlimmstenfalls ebensogut ebensoviel genausogut sehr allesamt insofern ohnegleichen spornstreichs kurzerhand allerseits stracks schnurstracks unversehens zusehends eilends nirgends vollends zeitlebens durchwegs anheim zugute zugrunde zustande zunichte zuteil instand imstande infrage außerstande zumute zuwege vonnöten vonstatten leid schuld willen jeher dergestalt allezeit zutage überhand quitt mindesten geradehin einesteils anderenteils anderseits solang ebenda vonseiten wieweit hie nachts durchweg hierein wiederherum einig uneinig`,
  ZUS: [...PARTICLES, 'durch', 'hinter', 'über', 'um', 'unter', 'voll', 'wider', 'wieder', 'heraus', 'teil', 'statt', 'preis', 'stand'].join(' '),
  INJ: 'ach ade adieu aha ah ätsch au autsch bitte bravo danke eh ei gell gelt hallo halleluja he hei hey hm hoho hopp hü huch hui hurra igitt ja ja jawohl juhu mm na nanu nein nee ne o oh oho och okay olala peng pfui prost pst sieh so tja topp tschüs tschüss uff ui weh wohlan wow amen äh ähm hach haha hihi psst sch hu bum bums plumps leb',
  ZAL: `null eins zwei zwo drei vier fünf sechs sieben acht neun zehn elf zwölf dreizehn vierzehn fünfzehn sechzehn siebzehn achtzehn neunzehn zwanzig dreißig vierzig fünfzig sechzig siebzig achtzig neunzig hundert tausend zweitausend dreitausend zehntausend hunderttausend zweihundert dreihundert vierhundert fünfhundert sechshundert siebenhundert achthundert neunhundert
    zweien dreien vieren fünfen sechsen zweier dreier anderthalb eineinhalb zweieinhalb dreieinhalb dutzend beide`,
  'ABK:SUB': 'Abb Abs Anm Aufl Bd Bsp Dr Hg Hrsg Ing Jh Kap Mio Mrd Nr Prof St Std Str Tel Fa Frl Hr Fr Mr Mrs Jhs Dipl',
  ABK: 'abk bspw bzw ca ders dgl dh ebd etc evtl ff geb gest ggf inkl insb lt max min od sog usf usw vgl vs zb zzgl d s z i u a',
}
/**
 * "ein" and not "eins", as it is written inside "einundzwanzig".
 */
const ONES = ['ein', 'zwei', 'drei', 'vier', 'fünf', 'sechs', 'sieben', 'acht', 'neun']
const TENS = ['zwanzig', 'dreißig', 'vierzig', 'fünfzig', 'sechzig', 'siebzig', 'achtzig', 'neunzig']

/**
 * Files them all. `adjective` takes what declines as adjectives do but stands in front of a noun only, `behindArticle` what does so in
 * "die vielen" alone, `polite` what letters write with a capital. */
export function closed(add, adjective, behindArticle, polite) {
  // Whatever is filed from here on ends up in the set `counted` of `german`, which keeps an
  // adjective out if its form in "en" is already there, and decides which words also get a reading
  // with a capital.
  articles(add)
  pronouns(add)
  for (const [casus, list] of Object.entries(PREPOSITIONS)) for (const word of words(list)) add(word, word, `PRP:${casus}`)
  for (const [casus, list] of Object.entries(CONTRACTED)) for (const [form, word] of Object.entries(list)) add(form, word, `PRP:${casus}`, true)
  // The filter drops the empty word that `words` returns for an empty list.
  for (const [tag, list] of Object.entries(LISTS)) for (const word of words(list).filter(Boolean)) add(word, word, tag)
  // Eight tens by nine ones make 72 numbers, from "einundzwanzig" to "neunundneunzig". None of
  // them is written out in ZAL.
  for (const ten of TENS) for (const one of ONES) add(`${one}und${ten}`, `${one}und${ten}`, 'ZAL')

  // Four numbers change their stem or would double a "t", as "acht" would. The others take "st"
  // behind a ten, a hundred or a thousand, and "t" elsewhere: "zwanzig" gives "zwanzigst", "vier"
  // gives "viert". "dreißig" needs its own ending in the pattern, as it does not end in "zig".
  const ordinal = number => ({ eins: 'erst', drei: 'dritt', sieben: 'siebt', acht: 'acht' })[number] ?? (/(zig|ßig|hundert|tausend)$/.test(number) ? `${number}st` : `${number}t`)
  // The slice skips "null" and ends with "dreihundert", at position 36. A word put into ZAL before
  // that point shifts the end and drops the last one. "zwo" is taken out, since it would give
  // "zwot".
  const counted = [...words(LISTS.ZAL).slice(1, 37).filter(word => word !== 'zwo'), ...TENS.flatMap(ten => ONES.map(one => `${one}und${ten}`))]
  // `german` passes an `adjective` that files neither the bare stem nor any comparison: "zweite"
  // and "zweiten" arise, and "der Zweite" as a noun, but not "zweit".
  for (const number of counted) adjective(ordinal(number))
  for (const stem of words('letzt vorletzt ander übernächst mittler ober unter inner äußer vorder hinter folgend besagt allerletzt allererst wievielt einzig meist zweitletzt nieder hiesig dortig obig jetzig damalig heutig gestrig morgig dasig sonstig etwaig')) adjective(stem)
  // Adds the plural in "en" as an adjective behind an article, beside the pronoun readings that
  // `pronouns` has given these stems.
  for (const stem of ['viel', 'wenig', 'beid', 'solch', 'sämtlich']) behindArticle(stem)
  // The neuter singular without a noun, "vieles" and "mit vielem"; the dash leaves the genitive
  // out.
  for (const stem of ['viel', 'wenig', 'einig', 'manch', 'ander']) alone(add, stem, 'IND', `${stem}es - ${stem}em ${stem}es`)
  // Must come after `pronouns`, as `german` copies the readings of the small word to the one with
  // a capital. "Sie" and "Ihr" are not in this list, since `pronouns` files them as lemmas of
  // their own.
  for (const word of words('du dich dir dein deine deinen deinem deiner deines euch euer eure euren eurem eurer eures')) polite(word)
  for (const word of [...'abcdefghijklmnopqrstuvwxyz']) {
    // The spaces make this a test for a whole word. Without them "b" would be found inside "abk"
    // and get no reading.
    if (!LISTS.ABK.includes(` ${word} `)) add(word, word, 'ABK', true)
    // As a noun a letter is neuter and looks the same in every case and both numbers, which makes
    // eight tags.
    add(word.toUpperCase(), word.toUpperCase(), ['NOM', 'GEN', 'DAT', 'AKK'].flatMap(casus => [`SUB:${casus}:SIN:NEU`, `SUB:${casus}:PLU:NEU`]), true)
  }
  for (const ten of ['', 'X', 'XX']) for (const one of ['', 'I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX']) if (ten + one) add(ten + one, ten + one, 'ZAL', true)
}

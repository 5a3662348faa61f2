// Reads the German half of the ding dictionary: which nouns, verbs, adjectives and adverbs there are, the nouns with
// gender and plural. A line is groups of meanings parted by "|", and a group is words parted by ";".
import { GENDERS } from './genders.mjs'
import { DWELLERS, THINGS } from './wellknown.mjs'

/**
 * Curly braces are missing from the three kinds on purpose: they carry the gender and word class
 * that NOUN and the class search read later. A match holds no further bracket of its own kind, so
 * in one pass "(a (b) c)" loses only "(b)".
 */
const ASIDE = /\([^()]*\)|\[[^\]]*\]|<[^>]*>/g
/**
 * The word has to stand at the start of a group or right behind a ";", so "Haus {n}" matches and
 * "altes Haus {n}" does not. It needs a capital, at least two letters and a letter at the end;
 * hyphens may stand inside. The second capture is one gender, several as in "m,n", or "pl". The
 * third is the "!" that ding() itself writes into the brace for a regional gender. matchAll throws
 * without the g flag.
 */
const NOUN = /(?<=^|; ?)(\p{Lu}[\p{L}-]*\p{L}) \{([mfn](?:,[mfn])*|pl)(!?)\}/gu

/** A gender that a word has in some regions only. */
const REGIONAL = /\{([mfn])\}(?= \[(?:Ös|Schw|Süddt|Norddt|Mitteldt|Westdt|Ostdt|Bayr)\.)/g

/**
 * Keys are small letters only, and turned() lowers a letter before it looks it up: "Ofen" gives
 * "öfen", and its second replace brings back the capital for "Öfen". The "au" does not come
 * through here, since turned() writes the ä in front of the kept u, as in "Haus" to "Häus".
 */
const UMLAUT = { a: 'ä', o: 'ö', u: 'ü' }
/** The word with its last a, o, u or au turned, as many plurals and comparatives have it. */
export const turned = word => word.replace(/(a)(u?)(?=[^aouäöü]*$)|([ou])(?=[^aouäöü]*$)/iu, (_, a, u, other) => a ? `ä${u}` : UMLAUT[other.toLowerCase()])
  .replace(/^./, first => word[0] === word[0].toUpperCase() ? first.toUpperCase() : first)

/** Another gender that a noun has, at times with another meaning: "das Fall" is a rope, and whoever drives "einen Automatik" a car. */
const SECOND = `Fall n Fallen/Automatik m Automatiks/Balg n Bälger/Koller n Koller/Iglu m Iglus/Raster m Raster/Spind n Spinde/Wehr f Wehren/Wurm n Würmer/Backen m Backen/Pub n Pubs/Sandwich n Sandwichs Sandwiches/Terminal m Terminals/Puff n Puffs/Kiefer f Kiefern/Gelee m Gelees
Schnipsel m Schnipsel/Traktat m Traktate/Filter n Filter/Gummi n Gummis/Bund n Bunde/Essay m Essays/Gischt m/Kasperle m Kasperles/Kasperl m Kasperln/Spektakel m Spektakel/Wirrwarr M/Hacken m Hacken/Schemel M Schemel/Wams N Wämser/Lee n/Want F Wanten/Siel n Siele/Cola n Colas/Pony m Ponys
Spray n Sprays/Comic m Comics/Comic n Comics/Fakt n Fakten/Marzipan m/Sellerie f/Paprika f Paprikas/Match m Matchs/Alb m`

/**
 * Rows have the form "word gender plural plural", parted by "/" or a line break, so neither may
 * stand inside a row. "Deck N Decks Decke" gives two plurals, "Hummus M" none, and "Leiden N
 * Leiden" one that equals the singular. The plurals are taken as written and never pass
 * isPlural(), which would turn down "Smartwatches" because "es" is not among ENDS.
 */
const MORE = `Rhododendron M Rhododendren/Ficus M Ficusse/Sprotte F Sprotten/Quecke F Quecken/Hyazinthe F Hyazinthen/Cloud F Clouds/Gestade N Gestade/Ravioli F Ravioli/Makkaroni F Makkaroni/Kauz M Käuze/Luft F Lüfte/Leiden N Leiden/Deck N Decks Decke/Tablet N Tablets/Video N Videos/Snack M Snacks/Drink M Drinks/Bike N Bikes/Snowboard N Snowboards/Balkon M Balkone Balkons/Genever M Genever/Tower M Tower/Follower M Follower/Flatterband N Flatterbänder/Schlafengehen N/Probesingen N/Dino M Dinos/Andockbucht F Andockbuchten/Bardin F Bardinnen/Basecap N Basecaps/Beanie F Beanies/Bio F/Boulette F Bouletten/Brezn F Brezn/Brownie M Brownies/Bulgur M/Burgfried M Burgfriede/Concealer M Concealer/Cupcake M Cupcakes/Döner M Döner/Drumstick M Drumsticks/Ducht F Duchten/Elbin F Elbinnen/Ewer M Ewer
Gaffel F Gaffeln/Galeasse F Galeassen/Gargoyle M Gargoyles/Gravensteiner M Gravensteiner/Gugel F Gugeln/Halbling M Halblinge/Hexerin F Hexerinnen/Hummus M/Janker M Janker/Kluntje N Kluntjes/Klüver M Klüver/Koog M Köge/Leberkäs M/Macchiato M Macchiatos/Marsianer M Marsianer/Mathe F/Matjes M Matjes/Mojito M Mojitos
Nekromant M Nekromanten/Oger M Oger/Ostfriese M Ostfriesen/Replikator M Replikatoren/Schamanin F Schamaninnen/Schmarrn M/Seneschall M Seneschalle/Shirt N Shirts/Shuttle N Shuttles/Skalde M Skalden/Smartwatch F Smartwatches/Soko F Sokos/Tide F Tiden/Truchsess M Truchsesse/Warft F Warften/Werwölfin F Werwölfinnen
Wrap M Wraps/Wyvern M Wyvern/Zweihänder M Zweihänder
Adept M Adepten/Adeptin F Adeptinnen/Banshee F Banshees/Beeilung F/Bitcoin M Bitcoins/Commander M Commander/Darknet N/Dreadlock F Dreadlocks/Dunkelelf M Dunkelelfen/Grimoire N Grimoires/Halbelf M Halbelfen/Halbork M Halborks/Heimstatt F/Hochelf M Hochelfen/Hyperantrieb M Hyperantriebe/Klabautermann M
Kolonieschiff N Kolonieschiffe/Lieutenant M Lieutenants/Meuchler M Meuchler/Mithril N/Monstrosität F Monstrositäten/Nahkämpfer M Nahkämpfer/Naiade F Naiaden/Navigatorin F Navigatorinnen/Nekromantin F Nekromantinnen/Phaser M Phaser/Plänkler M Plänkler/Profiler M Profiler/Profilerin F Profilerinnen
Replikant M Replikanten/Rover M Rover/Räucherfleisch N/Schäferei F Schäfereien/Stiletto N Stilettos/Teleportation F Teleportationen/Terraner M Terraner/Terranerin F Terranerinnen/Waldelf M Waldelfen/Zentaur M Zentauren/Barde M Barden/Hesse M Hessen/Tatare M Tataren/Sarazene M Sarazenen/Zyklop M Zyklopen/Musikant M Musikanten
Sprayer M Sprayer/Sprayerin F Sprayerinnen/Graffito N Graffiti/Signora F Signoras/Signore M/Mademoiselle F Mademoiselles/Taxushecke F Taxushecken/Glyzinie F Glyzinien/Vertiko N Vertikos/Rapper M Rapper/Trucker M Trucker/Tourguide M Tourguides/Wrestler M Wrestler/Nerd M Nerds/Hipster M Hipster/Powerbank F Powerbanks
Coworking N/Quesadilla F Quesadillas/Bougainvillea F Bougainvilleen/Trattoria F Trattorien/Osteria F Osterien/Vaporetto N Vaporetti/Palazzo M Palazzi/Pastis M/Enddreißigerin F Enddreißigerinnen/Ziehmutter F Ziehmütter/Plätterin F Plätterinnen/Füsilier M Füsiliere/Ulan M Ulanen/Kürassier M Kürassiere
Lebtag M/Bilsenkraut N/Rohrdommel F Rohrdommeln/Zeisig M Zeisige/Briefing N Briefings/Whiteboard N Whiteboards/Personaler M Personaler/Personalerin F Personalerinnen/Kryokammer F Kryokammern/Kryoschlaf M/Warpantrieb M Warpantriebe/Nachtelf M Nachtelfen/Dryade F Dryaden`

/** What the dictionary lacks or has wrong, with gender and plurals; a gender in capitals is the only one. */
const MENDED = `Junge m Jungen/Tor m Toren/Stirne f Stirnen/Spezies F Spezies/Großmut F/Ekel m/Skript n Skripte Skripten/Typ M Typen/Ton M Töne/Elter N/Gemüt N Gemüter/Arm M Arme/Büro N Büros/Monat M Monate/Feder F Federn
Räuber M Räuber/Häfen M/Beamte M/Gemahl M Gemahle/Vorfahr M Vorfahren/Vorfahre M Vorfahren/Gefallen m/Gefallen n/Püree N Pürees/Tastenkürzel N Tastenkürzel/Maß f Maß/Weise f Weisen/Korn m/Korn n Körner/Kaugummi m Kaugummis/Kaugummi n Kaugummis/Schotte M Schotten/Versteck N Verstecke
Schenke f Schenken/App f Apps/Basilisk M Basilisken/Burn-out M Burn-outs/Burnout M Burnouts/Chili M Chilis/Ciabatta N Ciabattas/Goblin M Goblins/Golem M Golems/Hashtag M Hashtags/Homeoffice N Homeoffices/Hoodie M Hoodies/Influencer M Influencer/Lockdown M Lockdowns
Master M Master/Mascara F Mascaras/Fantasy F/Loft N Lofts/Ork M Orks/Playlist F Playlists/Prosecco M Proseccos/Shopping N/Smoothie M Smoothies/Sneaker M Sneaker/Spline M Splines/Start-up N Start-ups/Startup N Startups/Teenie M Teenies/Whiskey M Whiskeys
Greif M Greife Greifen/Antlitz N Antlitze/Korrespondent M Korrespondenten/Ghul M Ghule/Zombie M Zombies/Tentakel M Tentakel/Tentakel n Tentakel/Leiter m Leiter/Leiter f Leitern/Pike F Piken/Hintern M Hintern/Marter F Martern/Gerippe N Gerippe/Gefilde N Gefilde/Service M Services/Service n Services
Check M Checks/Email N Emails/Email f Emails/Manpage F Manpages/Kumpan M Kumpane/Choral M Choräle/Armbrust F Armbrüste/Szenario N Szenarios Szenarien/Stützpunkt M Stützpunkte
Polizei F/Farm F Farmen/Casino N Casinos/Center N Center/Internet N/Level N Level Levels/Design N Designs/Business N/Website F Websites/Memo N Memos/Comic M Comics/Kröte F Kröten/Falke M Falken/Hexer M Hexer/Jeep M Jeeps/Spot M Spots/Porno M Pornos/Kamel N Kamele/Individuum N Individuen
Shop M Shops/Kobra F Kobras/Meteorit M Meteoriten/Gelände N Gelände/Gral M Grale/Literal N Literale/Fax N Faxe/Bergfried M Bergfriede/Schlenker M Schlenker/Ideal N Ideale/Präsent N Präsente/Negativ N Negative/Herbst M Herbste/Otter m Otter/Fleck M Flecke Flecken/Unglück N Unglücke/Korsett N Korsette Korsetts/Mal N Male/Gramm N Gramm Gramme/Mädel N Mädel Mädels/Alien n Aliens/Alien m Aliens
Fräulein N Fräulein Fräuleins/Bildhauer M Bildhauer/Heller M Heller/Göre F Gören/Wehe f Wehen/Börde F Börden/Pedal N Pedale/Pedale F Pedalen/Fussel m Fussel/Magnet M Magnete Magneten/Monolith M Monolithe Monolithen/Fasan M Fasane Fasanen/Urahn M Urahnen/Oberschurke M Oberschurken/Halbaffe M Halbaffen/Diakon M Diakone Diakonen
Universum N Universen/Firmament N Firmamente/Plädoyer N Plädoyers/Diner N Diners/Spaniel M Spaniels/Collie M Collies/Premier M Premiers/Darling M Darlings/Zucchini F Zucchini/Peperoni F Peperoni/Ananas F Ananas/Taliban M Taliban/Skalp M Skalpe/Pimpf M Pimpfe/Judoka M Judokas/Piefke M Piefkes/Sphinx m Sphinxe/Reggae M
Trübsal F Trübsale/Rösti F Rösti/Karamell m/Karamell n/Karamelle F Karamellen/Domino m Dominos/Trampel n Trampel/Triathlon M Triathlons/Countdown m Countdowns/Freischütz M/Elternteil m Elternteile/Dekor m Dekors/Crack m Cracks/Smiley n Smileys/Gospel n Gospels/Radiergummi n Radiergummis/Keks n Kekse/Liter n Liter/Tachometer n Tachometer
Verhau n Verhaue/Slalom M Slaloms/Stereotyp N Stereotype/Omelett N Omelettes Omeletts/Ballen M Ballen/Druckbuchstabe M Druckbuchstaben/Bodyguard M Bodyguards/Stunt M Stunts/Cover N Cover/Lama N Lamas/Mentor M Mentoren/Deadline F Deadlines
${SECOND}/${MORE}/${THINGS}`.split(/[/\n]/).map(row => row.split(' '))

/**
 * What may follow the stem, compared as a whole and not as a beginning. The empty string lets
 * through plurals that equal the singular ("Lehrer") or differ by the umlaut alone ("Vater",
 * "Väter"); "se" serves "Ergebnisse" and "nen" serves "Lehrerinnen".
 */
const ENDS = ['', 'e', 'n', 'en', 'er', 's', 'se', 'nen']
/**
 * Pairs of an ending that falls away and the one that takes its place: "Museum" to "Museen",
 * "Atlas" to "Atlanten", "Index" to "Indizes". An ending may come several times with different
 * results, and the order does not matter, since one fitting pair is enough. The first half must
 * not be empty: slice(0, -0) would cut away the whole word.
 */
const SWAPS = [['um', 'en'], ['um', 'a'], ['us', 'en'], ['us', 'i'], ['is', 'en'], ['a', 'en'], ['as', 'anten'], ['on', 'en'], ['on', 'a'], ['o', 'i'], ['o', 'en'], ['ma', 'mata'], ['ment', 'menten'], ['y', 'ies'], ['ex', 'izes'], ['ix', 'izes']]

/** Whether a word can be the plural of another by its letters. */
export function isPlural(many, one) {
  // Tries the word as it is and then with its umlaut. For "Haus" and "Häuser" the first stem
  // fails, while the second, "Häus", leaves "er", which is in ENDS. A word without a, o or u comes
  // back from turned() unchanged and is merely tried twice.
  for (const stem of [one, turned(one)]) if (many.startsWith(stem) && ENDS.includes(many.slice(stem.length))) return true
  // "Kaufmann" loses its last four letters and becomes "Kaufleute". The small m limits this to
  // compounds, and "Kaufmänner" has already passed above as "Kaufmänn" with "er".
  if (one.endsWith('mann') && many === `${one.slice(0, -4)}leute`) return true
  // "Museum" ends in "um", so "Muse" with "en" is compared with the whole plural. Equality is
  // needed here, not a common beginning.
  return SWAPS.some(([from, to]) => one.endsWith(from) && many === one.slice(0, -from.length) + to)
}

/**
 * The nouns as word → genders with the plurals named, the plurals that stand without a singular, and the words of the
 * other classes.
 */
export function ding(text) {
  // Word → gender → set of plurals. An empty set means that the gender is known and no plural is.
  const nouns = new Map()
  // Each word marked {pl} goes in, also one that is filed under its singular as well. The lists at
  // the end of ding() take out their own headwords again.
  const plurals = new Set()
  const verbs = new Set()
  const adjectives = new Set()
  const adverbs = new Set()
  /** Adjectives with a comparative and a superlative. */
  const compared = new Set()
  /** How surely a noun has a gender: a synonym that stands behind another word is now and then given that one's. */
  const weights = new Map()
  // Creates whatever level is missing and hands back the stored set itself, so that a caller's
  // add() lands in the map. A call whose result is dropped still counts: it registers the gender
  // without a plural. Repeated calls lose nothing.
  const noun = (word, gender) => {
    if (!nouns.has(word)) nouns.set(word, new Map())
    const genders = nouns.get(word)
    if (!genders.has(gender)) genders.set(gender, new Set())
    return genders.get(gender)
  }

  for (const line of text.split('\n')) {
    // Skips comments, and lines without the separator, for which indexOf below would give -1 and
    // slice would cut off the last character instead of the other language.
    if (line.startsWith('#') || !line.includes(' :: ')) continue
    const german = line.slice(0, line.indexOf(' :: '))
    // The order matters. REGIONAL looks ahead to a bracket such as "[Ös.", so it has to run before
    // ASIDE removes it: "{m} [Ös.]" becomes "{m!}" and only then loses the bracket. An aside is
    // replaced by a space to keep its neighbours apart, and the doubled spaces this leaves are
    // folded because NOUN and the split at " | " expect exactly one. Trimming lets NOUN find a
    // word at the very start of a group.
    const groups = german.replace(REGIONAL, '{$1!}').replace(ASIDE, ' ').replace(/\s+/g, ' ').split(' | ').map(group => group.trim())
    // Has one entry for each group, empty if the group has no noun, so that an index means the
    // same place in both arrays. The next step relies on this to reach the following group.
    const found = groups.map(group => [...group.matchAll(NOUN)].map(([, word, gender, regional]) => ({ word, gender, regional })))
    found.forEach((group, at) => {
      // Plurals are looked for in the group itself and in the one behind it, as in "Haus {n} |
      // Häuser {pl}". The last group has no successor, hence the empty array.
      const many = [...group, ...found[at + 1] ?? []].filter(({ gender }) => gender === 'pl').map(({ word }) => word)
      for (const { word, gender, regional } of group) {
        // A plural gets neither a gender nor a weight of its own; it reaches its singular through
        // the list gathered above.
        if (gender === 'pl') { plurals.add(word); continue }
        // "m,n" counts fully for both genders.
        for (const one of gender.split(',')) {
          const key = `${word} ${one}`
          // The first word of a line gives 2, a later one 1 and a regional gender 0, added up over
          // the whole text. In "Haus {n}; Gebäude {n}" Haus gains 2 and Gebäude 1. The entry is
          // written even for 0, because the weighing below needs a number for every gender found
          // here.
          weights.set(key, (weights.get(key) ?? 0) + (regional ? 0 : german.startsWith(`${word} {`) ? 2 : 1))
          const known = noun(word, one)
          // All plurals at hand are offered to each noun, and isPlural() sorts them out: with
          // "Haus {n}; Gebäude {n} | Häuser {pl}; Gebäude {pl}" Haus takes only Häuser and Gebäude
          // only Gebäude. A form that stands in the same group with a gender of its own is taken
          // for a separate noun and not for a neighbour's plural, unless it is the very word being
          // filed.
          for (const plural of many) if (isPlural(plural, word) && (plural === word || !group.some(other => other.word === plural && other.gender !== 'pl'))) known.add(plural)
        }
      }
    })
    for (const group of groups) {
      // The first class mark of the group decides for all its words. The character behind it must
      // end the mark, so "{vt}" and "{adv;" fit but a longer label that merely begins alike does
      // not. Without a match the empty array leaves kind undefined.
      const [, kind] = group.match(/\{(adj|adv|vt|vi|vr|v)[ ;,}]/) ?? []
      if (!kind) continue
      // Everything from the first brace on is cut off, so only the words in front of it take the
      // class. Then the placeholders go: "sich etw. ansehen" becomes "ansehen", and "jdn./etw.
      // sehen" becomes "sehen", as the second pattern repeats.
      const words = group.replace(/\{.*/, '').split(/[;,]/).map(word => word.trim().replace(/^sich (?:etw\.? |jdm\.? )?/, '').replace(/^(?:(?:etw|jdn|jdm|jds)\.[/ ]?)+/, ''))
      for (const word of words) {
        // Drops whatever is still a phrase, holds a sign other than a hyphen, or is a single
        // letter.
        if (!/^[\p{L}-]{2,}$/u.test(word)) continue
        // Infinitives begin small and end in n ("gehen", "wandern", "tun"), which keeps out nouns
        // and most finite forms that stand in a verb group.
        if (kind[0] === 'v') { if (/^\p{Ll}.*n$/u.test(word)) verbs.add(word) }
        else if (kind === 'adj') { adjectives.add(word); if (/ am \S+sten( |$)/.test(german)) compared.add(word) }
        else adverbs.add(word)
      }
    }
  }
  // Has to run before the lists below are filed. Their genders may have no weight, which would
  // make the maximum NaN and each comparison false, so that nothing would be dropped.
  for (const [word, genders] of nouns) {
    const weight = gender => weights.get(`${word} ${gender}`)
    const most = Math.max(...[...genders.keys()].map(weight))
    // A gender goes when it has at most a quarter of the strongest one's weight: against 8, a 2 is
    // dropped (2 * 4 <= 8) and a 3 stays. The first condition protects the strongest itself. It
    // matters when all weights are 0, as for a noun with regional genders alone: 0 * 4 <= 0 holds,
    // and the noun would lose every gender.
    for (const gender of genders.keys()) if (weight(gender) < most && weight(gender) * 4 <= most) genders.delete(gender)
  }
  for (const [word, gender, ...many] of MENDED) {
    // A capital gender wipes out what the dictionary said and also earlier rows for the same word,
    // so it must come before the rows that add to it. "Email N Emails" followed by "Email f
    // Emails" ends with both n and f; the other way round f would be lost.
    if (gender === gender.toUpperCase()) nouns.delete(word)
    for (const plural of many) noun(word, gender.toLowerCase()).add(plural)
    // Needed for rows without a plural, such as "Polizei F", for which the loop above never runs.
    noun(word, gender.toLowerCase())
    plurals.delete(word)
  }
  // Each of these is filed as a masculine noun whose plural has the same form, and as an adjective
  // too, the way "Berliner" is used. Genders found before are kept.
  for (const word of DWELLERS) { noun(word, 'm').add(word); adjectives.add(word); plurals.delete(word) }
  // Adds a gender beside those already there and names no plural. As it comes last, it can also
  // put a second gender next to one that a capital had made the only one.
  for (const [word, gender] of GENDERS) { noun(word, gender); plurals.delete(word) }
  // rare() holds when no remaining gender reaches a weight of 3: a noun that opened a single line
  // has 2 and is rare, one that opened two has 4 and is not. Genders known only from the lists
  // count as 0. It reads the returned map at the time of the call, so later changes to nouns alter
  // its answer, and it throws for a word that is not in there. The sure set holds the headwords
  // and plurals of MENDED, with the gender skipped by the gap in the pattern; words from DWELLERS
  // and GENDERS are not added to it.
  return { nouns, plurals, verbs, adjectives, adverbs, compared, rare: word => [...nouns.get(word).keys()].every(gender => (weights.get(`${word} ${gender}`) ?? 0) < 3), sure: new Set(MENDED.flatMap(([word, , ...many]) => [word, ...many])) }
}

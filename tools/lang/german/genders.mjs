// Nouns that the dictionary lists with a wrong gender, with one of several, or as a plural alone: "der Hamster", "das Stag",
// "die Gig" beside "der Gig". A gender here is put to those it has; the grammar is silent wherever any of them fits.

const rows = (gender, text) => text.trim().split(/\s+/).map(word => [word, gender])

/**
 * Turns three blocks of words, one for each gender, into a flat list of [word, gender] pairs, such
 * as ["Altai", "m"]. Each block is trimmed and then split at white space, so line breaks inside it
 * carry no meaning, and without the trim an empty word would stand at either end. A word may stand
 * in two blocks: "Gig" gives ["Gig", "f"] and ["Gig", "n"], and "Band" stands under "m" and "f".
 * So whoever reads the list has to add up the genders of a word; a Map built straight from the
 * pairs would keep just the last one.
 */
export const GENDERS = [
  ...rows('m', `
Altai Ameisenigel Ampfer Anthrax Anthrazit Aquavit Aussiedler Austernfischer Azur Bagel Band Bauxit Beachvolleyball Bergretter Bestimmungsort Bienenfresser Bims Bizeps Blattkäfer Blauregen Bonsai Boulevard
Brustschild Bundesgenosse Camion Center Champion Cherokee Druckbuchstabe Einzeller Epiphyt Erdenbürger Estragon Fallout Felchen Fittich Fliegenschnäpper Flugsaurier Frankfurter Friseurladen Furunkel Galopp Gondoliere
Gulag Gummistiefel Hamster Harem Hexameter Hüpfer Hustenbonbon Installer Janitschar Jetski Johanniter Junikäfer Karbunkel Karolinger Kiwi Knickerbocker Krake Krämerladen Küchenhelfer Laich Lama Landbewohner
Latschen Lee Lemming Level Liebestöter Liguster Maikäfer Mascara Masttopp Meeresbewohner Meeressäuger Mikrobiologe Mister Muffin Nager Newsletter Nippel Paarhufer Patzer Pentameter Polyester Post Powidl Präfix Präsentierteller
Prügel Pumpernickel Pumps Quendel Radler Reboot Reitstiefel Rentier Rhabarber Rochen Rucker Schlenker Schnabeligel Schnitzer Schott Schwangerschaftsstreifen Seeadler Semmelbrösel Sicherheitsschuh Siebenmeilenstiefel
Skorbut Skrupel Slipper Spätaussiedler Sprengel Stadtbewohner Staufer Sternsinger Stulpenstiefel Stundenkilometer Säbelzahntiger Taco Taunus Tagfalter Tausendfüßer Tofu Tomahawk Torpedo Tragöde Treber Trester Uranus
Velours Wacholder Wegerich Westfale Wiederkäuer Wigwam Zebrastreifen Zulu`),
  ...rows('f', `
Ahne Alb Armada Äsche Band Barke Blacklist Blauracke Bluejeans Brioche Chanson Codepage Concierge Deern Eifel Fahrnis Gang Gig Grille Hall Hasel Heide Hundertstel Hut Jeans Kamee Kanon Katarakt Kunde Langmut Linde Magnesia Mangel Männertreu
Matrone Mauritius Mette Narzisse Novize Panier Patsche Pellkartoffel Peseta Rapunzel Ribisel Rodel Schwadron Sioux Stoppel Taktart Tanke Tortilla Trappe Wall Weißbuche Wickel`),
  ...rows('n', `
Almosen Atoll Autograf Bauer Bedenken Butterschmalz Chalet Dorado Eckball Emu Entrée Fuder Gespons Gig Gluten Grummet Hamam Hermelin Kabuki Kartoffelmus Kassler Kompott Korpus Magma Mammut Mastodon Meereslebewesen Meme Metronom Militär
Paternoster Petschaft Promille Sandkorn Stag Tao Trumm Vergissmeinnicht Wrestling Zyklon Ästuar`),
]

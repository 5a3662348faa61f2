import { among } from './sentence'

// Nouns by what they mean, where a rule has to know it: who can do something, and what can be done to him.

/** Somebody. Of things, two together may take a verb in the singular: "Ihr Mut und ihre Kraft war groß." */
export const LIVING = among(`
  Hund Katze Mann Frau Vater Mutter Bruder Schwester Junge Mädchen Kind Sohn Tochter Freund Freundin Lehrer Lehrerin
  König Königin Prinz Prinzessin Onkel Tante Opa Oma Großvater Großmutter Arzt Ärztin Nachbar Nachbarin Pferd Chef
  Wirt Wirtin Alte Baby Vogel Maus Wolf Fuchs Ritter Zauberer Hexe Kommissar Polizist Dame Herr Kerl Bauer Bäuerin
  Kellner Kellnerin Soldat Fremde Kleine Enkel Enkelin Nichte Neffe Kater Esel Bär Drache Riese Zwerg Räuber Dieb
  Kapitän Fischer Jäger Müller Schmied Pfarrer Richter Doktor Professor Chefin Schüler Schülerin Student Studentin
  Kollege Kollegin Cousin Cousine Verkäufer Verkäuferin Fahrer Kuh Ziege Schaf Huhn Hahn Ente Gans Fisch Hase Igel
  Hamster Papagei Hirsch Affe Löwe Tiger Frosch Schlange Spinne Fliege`)

/** Several of them. */
export const PEOPLE = among(`
  Kinder Eltern Leute Nachbarn Freunde Menschen Männer Frauen Jungen Jungs Mädchen Schüler Lehrer Gäste Brüder
  Schwestern Geschwister Hunde Katzen Kollegen Großeltern Bauern Soldaten Polizisten Ärzte Studenten Besucher
  Bewohner Touristen Zwillinge Söhne Töchter Verwandten Spieler Arbeiter Ritter Piraten Diebe Wölfe Vögel Drachen
  Zwerge Riesen Räuber Feinde Krieger Reiter Wachen Hexen Zauberer Matrosen Fischer Jäger \\p{L}+innen`)

/** A singular that counts many: "Eine Menge Leute waren da." */
export const MANY = among(`
  Menge Reihe Anzahl Zahl Hälfte Teil Paar Dutzend Mehrheit Mehrzahl Gruppe Haufen Handvoll Unzahl Vielzahl Drittel
  Viertel Prozent Rest Rudel Schar Masse Großteil Schwarm Fülle Familie Volk Art Sorte Minderheit Herde Unmenge Fuder`)

/** Whom or what somebody has of his own: "ihr Hund", "ihre Hand" */
export const OWNED = among(`
  Hund Mann Vater Bruder Sohn Freund Kind Auto Fahrrad Pferd Mutter Schwester Tochter Freundin Frau Chef Nachbar
  Lehrer Onkel Tante Opa Oma Enkel Handy Koffer Kater Katze Baby Verlobten Zimmer Haus Garten Leben Buch Arzt Schirm
  Augen Hand Hände Händen Haare Arme Beine Füße Schuhe Kinder Kindern Eltern Freunde Freunden Mantel Wohnung Tasche
  Stimme`)

/** What something makes, gives or has, without an article: "ob mir das Spaß macht", "Das hat Sinn." */
export const ABSTRACT = among(`
  Angst Appetit Ärger Druck Durst Eindruck Erfolg Freude Hoffnung Hunger Kummer Krach Lärm Lust Mühe Mut Platz
  Quatsch Sinn Sorgen? Spaß Stress Streit Trost Unsinn Unterschied Verdacht Wert Wirbel Zweck Schmerzen`)

/** How long something lasts or how far it goes: no object, whatever verb it stands beside. */
export const SPAN = /(?:[Tt]ag|[Aa]bend|[Mm]orgen|[Mm]ittag|[Nn]acht|[Mm]ittwoch|[Ww]oche|[Mm]onat|[Jj]ahr|[Jj]ahrzehnt|[Ss]ommer|[Ww]inter|[Hh]erbst|[Ff]rühling|[Ss]tunde|[Mm]inute|[Ss]ekunde|[Ww]eile|[Zz]eit|[Ee]wigkeit|[Mm]oment|[Aa]ugenblick|^Mal|[Ww]eg|[Ss]trecke|[Mm]eter|[Ss]chritt|^Stück|^Hang|^Berg)$/

/** Neuter in the south, whatever a dictionary says: "das Tram", "das Mail", "das Cola". */
export const SOUTHERN = /^(?:Tram|Mail|Cola)$/

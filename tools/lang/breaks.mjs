// Where a sentence ends: the rules a package carries. Each is tried at the first place behind a blank, and the first
// that holds there decides.

/** What belongs to the sentence it closes, the place of a footnote's mark among it. */
const CLOSING = '["\'«»“”’‹›)\\]}\\uFFFC]'
const word = list => `(?<![\\p{L}\\p{N}])(?:${list.trim().split(/\s+/).join('|')})`
/** What follows is asked first: a row of blanks is then walked once, and not again from each of them. */
const at = (behind, before = '') => `(?=\\S)${before}(?<=${behind}\\s+)`
const cut = (behind, before) => ({ cut: true, at: at(behind, before) })
const hold = (behind, before) => ({ cut: false, at: at(behind, before) })

const GERMAN_SHORT = `Abb Abk Abs Anm Art Aufl Bd Bde Bsp Co Dipl Dr Fa Forts Fr Frl Gebr Hg Hl Hr Hrn Hrsg Hs Ing Jg Jhd Jh Kap Lt Mag Min Mio Mr Mrd Mrs Ms Nr Op Pfr Pkt Prof Ref Reg Rd Skr Sr St Std Str Tel Ver Verf Verl Vers Vgl Ziff Zl
  abs allg amtl bes bez bspw bzgl bzw ca chin dt ders dgl dies dipl ebd ehem eigtl einschl engl entspr evtl exkl franz frz geb gegr gem gen gest ggf griech hist hl hrsg ill inkl insb insbes internat ital jap jun kath kgl lat lfd lt luth math max med mhd min mind nat nördl österr östl phil poln röm russ schweiz sen sog span stellv südl svw svw tel teilw tgl theol übers ugs ungar urspr usf verh versch vgl vs wörtl westl zit zool zus zw zzgl Jan Feb Mär Apr Aug Sept Sep Okt Nov Dez Mo Di Mi Do Sa`
/** Words that hardly stand behind an ordinal, but often open a sentence. */
const GERMAN_OPENERS = `Aber Alle Als Am An Auch Auf Bei Bis Da Damit Dann Danach Das Dass Dem Den Denn Der Deshalb Die Dies Diese Dieser Dieses Doch Du Ein Eine Er Es Für Hier Ich Ihr Ihre Im In Ist Jetzt Kein Man Mein Mit Nach Nicht Nichts Noch Nun Nur Ob Oder Plötzlich Schon Sein Seine Seit Sie So Trotzdem Und Unter Vielleicht Vom Von Vor War Was Weil Wenn Wer Wie Wir Wo Zu Zum Zur Zwar`

export const GERMAN_BREAKS = [
  hold(`${word(GERMAN_SHORT)}\\.`),
  hold(`${word('usw etc ff')}\\.`, '(?=\\p{Ll})'),
  hold('(?<![\\p{L}\\p{N}])\\p{L}\\.'),
  // "am 3. Mai", "Ludwig XIV. von"; but "Er wurde 10. Dann ging er."
  cut('(?<![\\p{L}\\p{N}.,])(?:\\p{N}{1,2}|[IVX]+)\\.', `(?=(?:${GERMAN_OPENERS.split(' ').join('|')})(?!\\p{L}))`),
  hold('(?<![\\p{L}\\p{N}.,])(?:\\p{N}{1,2}|[IVX]+)\\.'),
  // "Was?", fragte er. Er ging ... und kam.
  hold(`(?:[!?…]|\\.\\.|\\.${CLOSING})${CLOSING}*`, '(?=[–—-]*\\s*\\p{Ll})'),
  // Die "Massen" (...) "der Stadt".
  hold(`(?:…|\\.\\.)${CLOSING}*`, '(?=["„“»«‚‘›]\\p{Ll})'),
  cut(`[.!?…]${CLOSING}*`),
]

const ENGLISH_SHORT = `Adm Apr Assn Assoc Aug Ave Blvd Bros Capt Co Col Comdr Corp Cpl Dec Dept Dist Dr Drs Est Esq Feb Fig Figs Fr Fri Ft Gen Gov Hon Inc Jan Jr Jul Jun Lieut Lt Ltd Maj Mar Messrs Mfg Mlle Mme Mon Mr Mrs Ms Msgr Mt Nos Nov Oct Op Pfc Ph Pres Prof Pt Pvt Rd Rep Reps Rev Sen Sens Sep Sept Sgt Sr St Ste Supt Sun Thu Thur Thurs Tue Tues Univ Vol Wed adj adv approx cf dept eds esp est fig figs incl max lb lbs min misc oz pp tbsp tsp vol vols vs viz`

export const ENGLISH_BREAKS = [
  cut('(?<!\\p{L})[ap]\\.m\\.', '(?=\\p{Lu})'),
  hold(`${word(ENGLISH_SHORT)}\\.`),
  hold(`${word('No no p etc ca al')}\\.`, '(?=[\\p{Ll}\\p{N}])'),
  // "J. R. R. Tolkien", "e. g.", "i.e. this"; but "Then came I. And"
  hold('(?<![\\p{L}\\p{N}])[A-HJ-Za-z]\\.'),
  hold('(?<![\\p{L}\\p{N}])(?:e\\.g|i\\.e)\\.'),
  hold('(?<![\\p{L}\\p{N}])(?:\\p{L}\\.)+', '(?=\\p{Ll})'),
  hold(`(?:[!?…]|\\.\\.|\\.${CLOSING})${CLOSING}*`, '(?=[–—-]*\\s*\\p{Ll})'),
  cut(`[.!?…]${CLOSING}*`),
]

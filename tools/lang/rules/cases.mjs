// One row for each rule, in the order of the rules: its id, a sentence it must find with the marked words in brackets
// and what is offered for them, and two sentences it must leave alone.

export const cases = {
  'de-DE': [
    ['SEID_SEIT', 'Er wartet [seid] Jahren auf sie.', 'seit', 'Ihr seid gestern gekommen.', 'Seid gestern ihr hier, morgen wir.'],
    ['SEID_SEIT', 'Schön, dass ihr [seit] alle gekommen seid.', 'seid', 'Was sucht ihr seit Tagen?', 'Wohnt ihr seit nicht allzu langer Zeit hier?'],
    ['SEID_SEIT', '[Seit] ihr schon fertig?', 'Seid', 'Seit ihr Mann fort ist, schläft sie schlecht.', 'Seid ihr schon fertig?'],
    ['OHNE_DASS', 'Er ging, ohne [das] sie es merkte.', 'dass', 'Er ging, ohne das Haus zu sehen.', 'Er sah sie ohne das sie umgebende Licht.'],
    ['DASS_ARTIKEL', 'Sie kam für [dass] alte Buch.', 'das', 'Er trat ein, ohne dass Wasser floss.', 'Sie sorgte dafür, dass Brot da war.'],
    ['WIEDER_WIDER', 'Er rief immer [wider] an.', 'wieder', 'Sie kam immer wieder zurück.', 'Er tat es schon wider Willen.'],
    ['WIEDER_WIDER', 'Er lachte [wieder] Willen.', 'wider', 'Er zeigte wieder besseres Spiel.', 'Er lachte wieder.'],
    ['FUER_UND_WIDER', 'Sie besprachen das Für und [Wieder].', 'Wider', 'Sie besprachen das Für und Wider.', 'Er stand für und wieder gegen sie ein.'],
    ['WENN_WEN', 'Er lacht immer, selbst [wen] er traurig ist.', 'wenn', 'Sie wusste, wen er meinte.', 'Er lacht, selbst wenn er traurig ist.'],
    ['WENN_WEN', 'Für [wenn] ist das Paket?', 'wen', 'Für wen ist das Paket?', 'Ohne Wenn und Aber kam er mit.'],
    ['WEISS_WEIS', 'Ich [weis] es nicht.', 'weiß', 'Ich weiß es nicht.', 'Mir kann man nichts weismachen.'],
    ['FIEL_VIEL', 'Es [viel] ihr schwer zu gehen.', 'fiel', 'Es gab viel für ihn zu tun.', 'Es fiel ihr schwer zu gehen.'],
    ['EINZIGSTE', 'Sie war die [einzigste] Zeugin.', 'einzige', 'Sie war die einzige Zeugin.', 'Er sagte kein einziges Wort.'],
    ['KOMPARATIV_WIE', 'Er ist größer [wie] ich.', 'als', 'Er ist größer als ich.', 'Er ist so groß wie ich.'],
    ['SOWOHL_UND', 'Sie liebte sowohl den Sommer [und] den Winter.', 'als auch', 'Sie liebte sowohl den Sommer als auch den Winter.', 'Sowohl Hunde und Katzen als auch Vögel waren da.'],
    ['NACH_HAUSE', 'Sie gingen nach [hause].', 'Hause', 'Sie gingen nach Hause.', 'Dort hause ich nach wie vor.'],
    ['ETWAS_NEUES', 'Er erzählte etwas [neues].', 'Neues', 'Er erzählte etwas Neues.', 'Sie wollte etwas anderes.'],
    ['AM_BESTEN', 'Das gefiel ihr am [Besten].', 'besten', 'Das gefiel ihr am besten.', 'Sie hing am besten Stück des Hauses.'],
    ['IM_ALLGEMEINEN', 'Sie hatte im [allgemeinen] recht.', 'Allgemeinen', 'Sie hatte im Allgemeinen recht.', 'Er starb im folgenden Jahr.'],
    ['IN_BEZUG', 'Sie war [im] Bezug auf Geld streng.', 'in', 'Sie war in Bezug auf Geld streng.', 'Er wohnte im Bezirk auf dem Berg.'],
    ['ZUSAMMEN', 'Er fragte, [in wie fern] das stimme.', 'inwiefern', 'Er fragte, inwiefern das stimme.', 'Sie schwamm in wie gefrorenem Wasser.'],
    ['MINDESTENS', 'Das ist [zumindestens] wahr.', 'zumindest|mindestens', 'Das ist zumindest wahr.', 'Es waren mindestens zehn.'],
    ['IRGEND', 'Da war [irgend jemand].', 'irgendjemand', 'Da war irgendjemand.', 'Wenn es irgend geht, komme ich.'],
    ['WORT_GETRENNT', 'Sie suchte eine [Haus Tür].', 'Haustür', 'Sie suchte eine Haustür.', 'Er trank ein Glas Wasser.'],
    ['NULL_STATT_O', 'Er wohnte in einem [D0rf].', 'Dorf', 'Er wohnte in einem Dorf.', 'Das Modell T40x steht im Hof.'],
    ['WOCHENTAG', 'Sie kam am [Dienstag, 5. Mai 2025].', '', 'Sie kam am Montag, 5. Mai 2025.', 'Sie kam am Dienstag, 6. Mai 2025.'],
  ],
  'en-US': [
    ['DIGIT_IN_WORD', 'He walked down the [fl00r].', 'floor', 'He walked down the road.', 'The model T40x is here.'],
    ['WEEKDAY', 'She came on [Tuesday, May 5, 2025].', '', 'She came on Monday, May 5, 2025.', 'She came on Tuesday, May 6, 2025.'],
  ],
}

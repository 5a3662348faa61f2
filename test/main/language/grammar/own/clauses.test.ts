/*
 * Runs the German rules over sentences that each hold one marked mistake, and over the same
 * sentences once mended. Each row yields two texts, the wrong and the right one. The marks of
 * `own`, which sees the text alone, and of `tagged`, which also takes the language and the loaded
 * speaker, are pooled, and their first offers are put into the wrong text. A row passes if exactly
 * one mark comes back, its offer gives the right text and the right text draws no mark. A last
 * test covers a missing verb, which has no mended form to compare.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../../../src/main/language/speakers'
import { own, tagged } from '../../../../../src/main/language/grammar/own'
import { isFault } from '../../../../../src/main/language/packagefile'
import type { Speaker } from '../../../../../src/main/language/types'

/**
 * Loaded once, when the module is evaluated, and shared by the tests below.
 */
const german = load('de-DE')
// `load` hands back a fault as a value, so it has to be asked for. Failing here ends the module
// before a single test is registered, and it also narrows the type for the line below.
assert.ok(!isFault(german))
const speaker: Speaker = german

/**
 * Mistakes as "[written=right]". The first offer must mend the sentence, and the mended one must carry no mark.
 */
const MISTAKES: Record<string, string> = {
  'commas in front of a clause': `
    Ich glaube nicht[=,] dass er heute noch kommt. / Sie blieb zu Hause[=,] weil sie krank war. / Er fragte sich[=,] ob sie noch lebte. / Sag mir bitte[=,] wann der Zug fährt.
    Der Hund bellte[=,] als der Postbote kam. / Er tat so[=,] als ob er schliefe. / Er ist stärker[=,] als er aussieht. / Ich glaube[=,] er kommt nicht.
    Der Mann[=,] der am Fenster saß, schwieg. / Die Frau[=,] die mir geholfen hat, heißt Anna. / Das ist die Stadt[=,] in der ich geboren bin. / Alles[=,] was er sagte, klang falsch.
    Wir gehen spazieren[=,] sobald der Regen aufhört. / Sie rannte[=,] so schnell sie konnte. / Es gibt Leute[=,] die glauben, dass die Erde flach ist. / Es dauerte lange[=,] bis er einschlief. / Er wusste[=,] was er wollte.`,
  'commas behind a clause': `
    Als er nach Hause kam[=,] war das Licht aus. / Wenn du willst[=,] können wir gehen. / Das Haus, in dem sie wohnte[=,] war alt. / Wer zu spät kommt[=,] muss draußen warten.
    Sobald der Schnee schmilzt[=,] kommen die Vögel zurück. / Ohne sich umzudrehen[=,] ging er zur Tür.
    Haben wir sie besiegt[=,] gehen wir heim. / Wenn wir den Turm verlieren[=,] werden wir sterben. / Anstatt, wie versprochen, zu helfen[=,] ging er heim. / Was du gesagt hast[=,] war gemein.`,
  'commas of infinitives and contrasts': `
    Er ging in die Küche[=,] um Kaffee zu kochen. / Sie verließ das Zimmer[=,] ohne ein Wort zu sagen. / Sie freute sich darauf[=,] ihn endlich wiederzusehen.
    Er war arm[=,] aber glücklich. / Ich habe angerufen[=,] doch niemand ging ran. / Das war nicht mein Fehler[=,] sondern deiner.
    Ich habe Hunger[=,] aber keinen Durst. / Der Hund bellt[=,] aber die Katze schläft. / Ich liebe den Verrat[=,] aber ich hasse Verräter.`,
  'das and dass': `
    Ich weiß, [das=dass] das nicht einfach ist. / Er war so müde, [das=dass] er einschlief. / Sie spürte, [das=dass] jemand hinter ihr stand.
    Das Kind, [dass=das] im Garten spielt, ist meine Nichte. / Das Haus, [dass=das] er gekauft hat, steht am See. / [Dass=Das] ist mir egal. / Ich habe [dass=das] Buch schon gelesen.
    Er hatte das Gefühl, [das=dass] ihn jemand beobachtete. / [Das=Dass] er lügt, weiß jeder. / Sein Herz klopfte so laut, [das=dass] er erschrak.`,
  'the case behind a preposition': `
    Er kam mit [die=der] Frau ins Zimmer. / Er ging durch [dem=den] Wald. / Kommst du zu [mich=mir]? / Sie dachte an [ihrem=ihren] Vater. / Er hat Angst vor [den=dem] Hund.
    Er kam mit zwei [Freunde=Freunden] zurück. / Bei [schlechten=schlechtem] Wetter blieb das Boot im Hafen.`,
  'the case of an object': `
    Ich habe [ein=einen] Hund. / Er hilft [mich=mir] beim Umzug. / Ich habe [ihm=ihn] gestern getroffen. / Er schenkte [sie=ihr] eine Rose. / Das Auto gehört [seine=seinen] Eltern.
    Der Wirt schüttelte [der=den] Kopf. / Der Kapitän gab [den=dem] Steuermann ein Zeichen. / Die Frau, [die=der] er geholfen hatte, bedankte sich. / Lass [mir=mich] in Ruhe! / Er gab es [den=dem] Lehrer.
    Er gab [seine=seiner] Tochter einen Kuss.`,
  'subject and verb': `
    Du [ist=bist] zu spät. / Wir [geht=gehen] nach Hause. / Die Kinder [spielt=spielen] im Hof. / Auf dem Tisch [liegt=liegen] zwei Bücher. / Sie sagte, dass du nicht mitkommen [will=willst].
    Mein Bruder und ich [geht=gehen] ins Kino. / Der Mann [gehen=geht] über die Straße.
    Weil meine Eltern heute [kommt=kommen], räume ich auf. / Die Kinder, die im Hof [spielt=spielen], sind laut. / Als der Regen aufhörte, [war=waren] die Straßen voller Pfützen. / Ein lauter Knall [ließen=ließ] alle zusammenfahren.
    Der Wind wehte stark und die Fenster [klapperte=klapperten]. / Wo [seid=sind] meine Schuhe? / Sie stand auf und [gingen=ging] zum Fenster. / Meine Großmutter [erzählten=erzählte] uns oft Märchen.
    Auf dem Tisch [lag=lagen] drei Briefe und ein Messer.`,
  'endings without an article': `
    Wir hatten [schönen=schönes] Wetter. / Im [tiefem=tiefen] Wald lebte ein Riese. / Es war eine [dunkel=dunkle] Nacht. / Alle [kleine=kleinen] Kinder mögen Eis. / Sie hat [blauen=blaue] Augen. / Sie ist sehr [nette=nett].`,
  'capitals': `
    Beim [lesen=Lesen] schlief er ein. / Sie hörte sein [lachen=Lachen] im Flur. / Ich habe so viel [lustiges=Lustiges] gesehen. / Sie lachte und [Er=er] ging. / Ich bin [Müde=müde]. / Er [Ging=ging] nach Hause.
    Nach langem [suchen=Suchen] fand er die Brille. / Er wollte [Schlafen=schlafen], doch es ging nicht. / Die Sonne [Schien=schien] warm. / Der [junge=Junge] lief schnell weg. / Wir haben lange [Gewartet=gewartet].
    Am nächsten [morgen=Morgen] lag Schnee. / Eines [morgens=Morgens] war er fort. / Das [schlimmste=Schlimmste] daran war die Stille.`,
  'words that sound alike': `
    Das ist nicht [war=wahr]. / Er [viel=fiel] vom Pferd. / Der [man=Mann] stand im Regen. / Ich habe [im=ihm] alles erzählt. / Sie ging [ihm=im] Garten spazieren. / Was ist [den=denn] hier los?
    Ihr [seit=seid] spät dran. / Er wartet [seid=seit] einer Stunde. / Es war anders [wie=als] sonst. / Der alte Mann ist [tod=tot].
    Plötzlich [viel=fiel] ein Schuss. / Sie [wahren=waren] zu spät gekommen. / Ich kenne [in=ihn] schon lange. / Wir kauften einen Brief, [denn=den] er noch nicht geöffnet hatte. / Nach dem [tot=Tod] seiner Frau zog er fort.`,
  'words written together and apart': `
    Das stimmt [garnicht=gar nicht]. / Der [Küchen Tisch=Küchentisch] war gedeckt. / Er ist [zurück gekommen=zurückgekommen]. / Er versuchte [auf zu stehen=aufzustehen].
    [Nach dem=Nachdem] er gegessen hatte, legte er sich hin. / Ich würde gerne [mit kommen=mitkommen]. / Im [Garten Haus=Gartenhaus] brannte Licht.
    Sie redeten [mit einander=miteinander]. / Sie hatte [eben so=ebenso] viel Angst wie er. / [In dem=Indem] sie schwieg, gab sie ihm recht. / Er hatte nicht [ein mal=einmal] ein Dach. / Sie blieb [solange=so lange] im Wasser, bis sie fror. / Sie erzählte [vom=von] ihrer Kindheit.`,
  'auxiliaries, participles and plurals': `
    Ich [habe=bin] nach Hause gegangen. / Ich habe gestern ein Buch [lesen=gelesen]. / Sie will nicht mehr [gegangen=gehen]. / Er hat drei [Kind=Kinder].
    Wir [haben=sind] nach Berlin gefahren. / Ich habe den Brief [geschreibt=geschrieben]. / Ich habe mich [entschließt=entschlossen]. / Er muss jetzt [geht=gehen]. / Sie [ist=hat] mich belogen.`,
  'slips of everyday writing': `
    Er kam nicht, [weil,=weil] die Straße gesperrt war. / Sie ging [zum=zur] Tür. / Der Junge hatte [kein Hunger=keinen Hunger] und ging. / Er kam mit ein paar [Freunde=Freunden] vorbei. / Der Brief lag auf [den Tisch=dem Tisch].
    Keiner der Gäste [haben=hat] es bemerkt. / Er hatte den Brief gelesen und dann [wegwerfen=weggeworfen]. / Er wusste nicht, was er ihr [sage=sagen] sollte. / Sie versuchte, das Fenster [öffnen=zu öffnen].
    Er setzte sich und schlug [Zeitung=die Zeitung] auf. / Sie hatte eine [Französische=französische] Großmutter. / Der [Polizei Beamte=Polizeibeamte] klingelte. / Er lehnte das Fahrrad an [der Mauer=die Mauer] und ging hinein.
    Es war alles [war=wahr]. / Niemand wusste, [wen=wann] die Fähre zurückkommen würde. / Der Hund lief [im=ihm] hinterher. / Sie sah [in=ihn] lange an. / Er war beinahe so groß [als=wie] sein Vater. / Ihr [seit=seid] die Einzigen, die es wissen.
    Er legte den Schlüssel [auf Tisch=auf den Tisch] und ging. / Sie ging hinaus, ohne die Tür [schließen=zu schließen]. / Das ist [einen=ein] Fehler. / Das war eine [Gute=gute] Idee. / Der Fremde kam aus dem [norden=Norden].
    Ich weiß nicht, [wenn=wann] sie zurückkommt. / Es war das erste Mal, [das=dass] er sie weinen sah. / Er [wahr=war] schon lange nicht mehr hier gewesen. / Sie wollte [im=ihm] helfen. / Ein Mädchen, [dass=das] niemand kannte, stand da.`,
}

// Each kind becomes a test of its own, so a failure names the area. The key is just a title: the
// name of the rule that spoke is not compared, and a sentence may move to another kind without
// changing the result. Several pairs stand in the table both ways round, such as "[seit=seid]" and
// "[seid=seit]", so a rule that simply prefers one of the two words cannot pass.
for (const [kind, rows] of Object.entries(MISTAKES)) {
  test(`mistakes are found, with the right word first: ${kind}`, () => {
    // Failures are gathered and compared at the end, so one run shows all the sentences of a kind
    // that went wrong instead of the first.
    const wrong: string[] = []
    // Rows are parted by a slash between blanks or by a line break, which takes the indentation of
    // the next line with it. A sentence can therefore not contain " / " itself. Trimming first
    // keeps the line breaks at both ends from making empty rows.
    for (const row of rows.trim().split(/ \/ |\n\s*/)) {
      // Group 1 is what was written and group 2 what is right, so "Er ging durch [dem=den] Wald."
      // gives one text with "dem" and one with "den". Either side may be empty: "[=,]" leaves
      // nothing in the wrong text and a comma in the right one. Just the first bracket of a row is
      // replaced, so a row can hold one mistake.
      const [written, right] = [1, 2].map(group => row.replace(/\[([^=]*)=([^\]]*)\]/, `$${group}`))
      // Each mark is applied by itself to the untouched text, because its `at` and `length` count
      // there. With "dem" marked at 14 and a length of 3, the result is the first 14 characters,
      // "den", and the text from 17 on.
      const mended = [...own(written), ...tagged(written, 'de-DE', speaker)]
        .map(({ at, length, replacements: [offer] }) => written.slice(0, at) + offer + written.slice(at + length))
      // Joining makes one comparison do several jobs. No mark gives an empty string, and two marks
      // give two sentences with a comma between them, so both differ from the right text. Since
      // whole sentences are compared and not spans, a missing comma may be offered as a bare
      // insertion or as the word before it with its comma.
      if (mended.join() !== right) wrong.push(`${row}: ${mended.join() || 'nothing'}`)
      // The mended sentence is read afresh by both sources. A rule that still speaks there would
      // nag about correct text, and its name goes into the list, which tells this kind of failure
      // from a missed mistake.
      for (const { rule } of [...own(right), ...tagged(right, 'de-DE', speaker)]) wrong.push(`${rule} speaks in: ${right}`)
    }
    assert.deepEqual(wrong, [])
  })
}

// The bare result of `tagged` is looked at here, without `own`.
test('a sentence without a verb is found, a fragment is none', () => {
  // Joined rule names also count the marks: a second one would add a comma and a name, and none
  // gives the empty string.
  const rules = (text: string) => tagged(text, 'de-DE', speaker).map(({ rule }) => rule).join()
  assert.equal(rules('Die Frau in der Küche einen Kuchen.'), 'CALVENOR_OHNE_VERB')
  // None of these has a verb either, yet they are common as they stand: a saying, a bare
  // description, an astonished question. The text is passed as the message, so a failure says
  // which one was marked.
  for (const text of ['Ein Mann, ein Wort.', 'Die Nacht vor dem Fenster.', 'Er ein König?']) assert.equal(rules(text), '', text)
})

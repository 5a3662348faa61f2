/*
 * Runs two tables of word lists against the spelling checker, with one test per language tag in
 * each table, so a failure names its language. In the first table, `right` must come back empty
 * and `wrong` must come back complete. In the second, each slip is sent for suggestions and the
 * intended word must head the answer. The lists are packed into strings and taken apart only
 * inside the tests.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { spelling } from '../../../src/main/language'

// The words of ordinary novels against the packages the program ships: what it marks in them must be wrong.
for (const [tag, right, wrong] of [
  ['de-DE', `aufschob zurücklaufen zusammenzufegen hindurchfand durchgeschoben Pizzadienst Sternenkammer Spielzeugladen Zuckerrübensirupflasche Fährtenleser schneebedeckt
    zweihundertvierzehn neunzehnhundertvierundachtzig T-Shirt härtesten allerschönste wär find gehn Jonas Leonies Fels nix Pizzadienst-Fahrer AUFSCHOB
    nestelte frug wehtat dahinterkam Gaffel Schmarrn Janker Matheheft Dönerladen Bio Houston Kalle Vroni Yasemin Kessler Yıldız siehste hochsah eisblau zuraunte zerschlissenen daraufzuwerfen Klacken Sprayer neuneinhalb`,
  `Wiederstand wiederspiegeln Standart Rückrad totlangweilig Kücheschrank Haustürschlüsel Strassenkobold aufschibt vorgenohmen hand tag einzigste
    Kotrolle daß Bewußtsein garnicht weglassens zusammensein villeicht zurükgeben Tichdecke hatt DIe EIn
    umbedingt Packet sichr Strasse Spagetti wiedermal Reisverschluss Grießgram Kaffe Tankstele Ruckgrat wohlmöglich wiederrum`],
  ['en-US', `someone else’s Finagle Tuesday’s T-shirt There’ll there'd that’d who’d’ve what’re ye’ve D’ye y’all mustn’t’ve ma’am o’clock daren’t Mum’ll pre-eminence
    boathook brewhouse shovelling shoveling thruppence gunroom Indiamen tickly tock travelling grey jewellery jewelry realise realize nothin elven hyperdrive th nd eco-friendly
    Theo Priya Okafor Nuala Siobhán Davey Liam Sugden Sugdens Kellys Warrington Bermondsey Ishpeming Ramadan Thermidor THEO Okafor’s`,
  `recieve their’s definately hte Hte Thier Wich your’re dont whats shes Thats calender wether highschool alot Noone priya sugden english imagin should’of`],
] as const) {
  test(`good words pass and slips do not (${tag})`, async () => {
    // The lists run over several lines, so any run of white space separates words. A list must not
    // begin or end with white space, or an empty word would be asked for as well.
    const ask = (words: string) => spelling.wrong(null, [tag], words.split(/\s+/))
    assert.deepEqual(await ask(right), [])
    // Whole arrays are compared: every slip has to be reported, unchanged and in the order given,
    // so a single one that passes as correct fails the test.
    assert.deepEqual(await ask(wrong), wrong.split(/\s+/))
  })
}

// Slips as authors make them: the word that was meant is offered first.
for (const [tag, rows] of [
  ['en-US', `dont don’t/ Dont Don’t/ didnt didn’t/ youre you’re/ im I’m/ ive I’ve/ thats that’s/ whos who’s/ oclock o’clock/ does'nt doesn't/ alot a lot/ noone no one/ aswell as well/ Infact In fact
    / beautifull beautiful/ definately definitely/ seperate separate/ recieve receive/ wich which/ becouse because/ untill until/ hte the/ freind friend/ neice niece/ seige siege/ wierd weird
    / adress address/ carefuly carefully/ tounge tongue/ dissapeared disappeared/ embarassed embarrassed/ garentee guarantee/ rember remember/ upstares upstairs/ saterday Saturday/ london London/ storys stories/ neighbuor neighbour`],
  ['de-DE', 'garnicht gar nicht/ nähmlich nämlich/ warscheinlich wahrscheinlich/ vorraus voraus/ Rytmus Rhythmus/ Gallerie Galerie/ gesicht Gesicht/ flüserte flüsterte/ Strassenlaterne Straßenlaterne/ zusamen zusammen'],
] as const) {
  test(`what was meant is offered first (${tag})`, async () => {
    // The first run without white space is the slip and the rest is what was meant, so "alot a
    // lot" gives "alot" and "a lot". The lazy group leaves the space before the slash to the
    // trailing `\s*`. A row that does not fit yields null and the destructuring throws, so the
    // strings must not end in a slash.
    for (const [, slip, meant] of rows.split('/').map(row => /^\s*(\S+) (.*?)\s*$/.exec(row)!)) {
      const offered = await spelling.suggest(null, [tag], slip)
      // Only the first place is fixed; further suggestions may come in any order, but none may end
      // in a split-off single letter other than a or I.
      assert.equal(offered[0], meant, slip)
      // "until l"
      assert.ok(!offered.some(word => / [^aI]$/.test(word)), offered.join())
    }
  })
}

import assert from 'node:assert/strict'
import { test } from 'node:test'
import { spelling } from '../../../src/main/language'

// The words of ordinary novels against the packages the program ships: what it marks in them must be wrong.
for (const [tag, right, wrong] of [
  ['de-DE', `aufschob zurücklaufen zusammenzufegen hindurchfand durchgeschoben Pizzadienst Sternenkammer Spielzeugladen Zuckerrübensirupflasche Fährtenleser schneebedeckt
    zweihundertvierzehn neunzehnhundertvierundachtzig T-Shirt härtesten allerschönste wär find gehn Jonas Leonies Fels nix Pizzadienst-Fahrer AUFSCHOB`,
  `Wiederstand wiederspiegeln Standart Rückrad totlangweilig Kücheschrank Haustürschlüsel Strassenkobold aufschibt vorgenohmen hand tag einzigste
    Kotrolle daß Bewußtsein garnicht weglassens zusammensein villeicht zurükgeben Tichdecke hatt DIe EIn`],
  ['en-US', 'someone else’s Finagle Tuesday’s T-shirt', 'recieve their’s definately'],
] as const) {
  test(`good words pass and slips do not (${tag})`, async () => {
    const ask = (words: string) => spelling.wrong(null, [tag], words.split(/\s+/))
    assert.deepEqual(await ask(right), [])
    assert.deepEqual(await ask(wrong), wrong.split(/\s+/))
  })
}

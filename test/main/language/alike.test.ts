/*
 * Checks how confused words are found, first with two tiny hand-made models whose weights can be
 * followed, then with the full en-US speaker on whole sentences. In the first part one model
 * judges which tag a place wants and the other which word of a pair fits; doubting weighs both.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../src/main/language/speakers'
import { context, doubting } from '../../../src/main/language/alike'
import { model, type Model } from '../../../src/main/language/maxent'
import { isFault } from '../../../src/main/language/packagefile'
import { gis } from './models'

test('a word is doubted where it is very unlikely and the other one of its pair fits', () => {
  const wanted = model(gis(['NN', 'VBD'], { 'A=NNS': { VBD: 3 }, 'A=DT': { NN: 6 } })) as Model
  // The number before a feature is the index of the pair: 0 for its, 1 for road. A following VBG
  // adds 6 and "Its raining" is doubted; a JJ adds 3, and "Its late" is left alone.
  const rather = model(gis(['second'], { '0 C=VBG': { second: 6 }, '0 C=NN': { second: -6 }, '0 C=JJ': { second: 3 }, '1 c=through': { second: 6 } })) as Model
  const pairs = [{ words: ['its', "it 's"], least: [0.1, 0.1] }, { words: ['road', 'rode'], least: [0.01, 0.01] }]
  const doubts = doubting(wanted, rather, { pairs, kinds: { road: { NN: 8 }, rode: { VBD: 20 } } })
  // Writes a doubt as its span of tokens, the end excluded: "1-3 its" replaces both "it" and "'s".
  const of = (text: string, tags: string) => doubts.of(text.split(' '), tags.split(' ')).map(({ from, to, meant }) => `${from}-${to} ${meant}`)
  assert.deepEqual(of('Its raining', 'PRP$ VBG'), ["0-1 it 's"])
  assert.deepEqual(of("in it 's house", 'IN PRP VBZ NN'), ['1-3 its'])
  assert.deepEqual([of('Its tail', 'PRP$ NN'), of('Its late', 'PRP$ JJ'), of("it 's raining", 'PRP VBZ VBG')], [[], [], []])
  // What kind of word the place wants speaks, too, and alone it is not enough here.
  assert.deepEqual(of('soldiers road through', 'NNS NN IN'), ['1-2 rode'])
  // Each sentence lacks one half of the evidence: "home" has no weight for the second word, and DT
  // before the place speaks for NN.
  assert.deepEqual([of('soldiers road home', 'NNS NN RB'), of('the road through', 'DT NN IN')], [[], []])
  // The place is token 2 alone. Small letters in a feature's name stand for words and capitals for
  // tags, and * fills in beyond the end.
  const features = context(['a', 'b', 'x', 'c'], ['A', 'B', 'X', 'C'], 2, 3)
  assert.deepEqual([features[0], features[3], features[6], features.at(-1)], ['', 'ba=a b', 'cd=c *', 'Ba=A b'])
})

/** What stands in brackets is wrong, behind the sign what is meant. */
const SLIPS = `
  He went [form>from] door to door. / I don't [no>know] what to say. / The [whether>weather] was bad that day. / They walked [threw>through] the forest in silence.
  She [new>knew] that he was lying. / One [off>of] the men stood up. / He could not [here>hear] the music.
`.trim().split(/\n\s*| \/ /)

test('words that are taken for one another are found by what stands around them', () => {
  const speaker = load('en-US')
  assert.ok(!isFault(speaker))
  const missed = SLIPS.filter(row => {
    const [, before, wrong, right, behind] = /^(.*)\[(.*)>(.*)\](.*)$/.exec(row)!
    const found = speaker.check(before + wrong + behind)
    // A row passes if the slip is the single finding, at its exact offset (8 for "He went
    // [form>from]"), with the right word first, and if the corrected sentence raises nothing.
    return found.length !== 1 || found[0].at !== before.length || found[0].replacements[0] !== right || speaker.check(before + right + behind).length > 0
  })
  assert.deepEqual(missed, [])
})

import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../src/main/language/speakers'
import { context, doubting } from '../../../src/main/language/alike'
import { model, type Model } from '../../../src/main/language/maxent'
import { isFault } from '../../../src/main/language/packagefile'
import { gis } from './models'

test('a word is doubted where it is very unlikely and another of its group fits', () => {
  const made = model(gis(['its', "it 's"], { '0 C=VBG': { "it 's": 6 }, '0 C=NN': { its: 6 }, '0 C=JJ': { "it 's": 3 } })) as Model
  const doubts = doubting(made, [{ words: ['its', "it 's"], least: [0.01, 0.01] }])
  const of = (text: string, tags: string) => doubts.of(text.split(' '), tags.split(' ')).map(({ from, to, meant }) => `${from}-${to} ${meant}`)
  assert.deepEqual(of('Its raining', 'PRP$ VBG'), ["0-1 it 's"])
  assert.deepEqual(of("in it 's house", 'IN PRP VBZ NN'), ['1-3 its'])
  assert.deepEqual([of('Its tail', 'PRP$ NN'), of('Its late', 'PRP$ JJ'), of("it 's raining", 'PRP VBZ VBG')], [[], [], []])
  const features = context(3, ['a', 'b', 'x', 'c'], ['A', 'B', 'X', 'C'], 2, 3)
  assert.deepEqual([features[0], features[3], features[6], features.at(-1)], ['3 any', '3 ba=a b', '3 cd=c *', '3 Ba=A b'])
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
    return found.length !== 1 || found[0].at !== before.length || found[0].replacements[0] !== right || speaker.check(before + right + behind).length > 0
  })
  assert.deepEqual(missed, [])
})

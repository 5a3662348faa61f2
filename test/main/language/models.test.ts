/*
 * Tests the model reader and scorer, and the tagger and chunker that stand on it. The models are
 * built by `gis` in the bytes of a package and read back through `model`, with weights small
 * enough to work out the scores by hand. The tagger and the chunker turn a position into feature
 * names, score them and pick a sequence that their rules allow. The names are compared letter by
 * letter, since a feature spelt differently would not be found in a trained model.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { allowed, chunker, context as chunkContext, marks } from '../../../src/main/language/chunker'
import { model, score, type Model } from '../../../src/main/language/maxent'
import { context, postagger, tagdict } from '../../../src/main/language/postagger'
import { gis } from './models'

const made = (outcomes: string[], weights: Record<string, Record<string, number>>) => model(gis(outcomes, weights)) as Model
/**
 * The scores come out of exponentials, so they are compared within a small tolerance and not for
 * equality.
 */
const near = (found: ArrayLike<number>, wanted: number[]) => Array.from(found).forEach((value, at) => assert.ok(Math.abs(value - wanted[at]) < 1e-12, `${value} for ${wanted[at]}`))

test('a model weighs the features that hold, each as often as it is named', () => {
  const small = made(['A', 'B'], { x: { A: Math.log(3) }, y: { B: Math.log(2), A: 0 } })
  // The weights of an outcome are added up and raised to a power of e: A has exp(log 3) = 3, B has
  // exp(0) = 1, which makes 3/4 and 1/4.
  near(score(small, ['x']), [3 / 4, 1 / 4])
  // "x" named twice gives A 3 × 3 = 9, "y" gives B 2, and the unknown name adds nothing: 9/11 and
  // 2/11.
  near(score(small, ['x', 'x', 'y', 'unheard of']), [9 / 11, 2 / 11])
  const into = new Float64Array(2)
  assert.equal(score(small, [], into), into)
  // No feature at all leaves the outcomes equal. The array handed in is filled and returned, not
  // replaced.
  near(into, [1 / 2, 1 / 2])
  // exp(2000) overflows to Infinity, and dividing by it would give NaN. The scorer has to stay
  // finite here.
  near(score(made(['A', 'B'], { x: { A: 2000 } }), ['x']), [1, 0])
})

test('names are told apart whatever letters they hold, and the later of two equal ones counts', () => {
  // The names are chosen to be confused: "ä" takes two bytes, "w=a" is the beginning of "w=ab",
  // and one name is empty. Each has to lead to its own index, and the mere beginning "w=" to none.
  const small = made(['A', 'B'], { 'w=ä': { A: 1 }, 'w=a': { B: 1 }, 'w=ab': { A: 3 }, '': { B: 2 } })
  assert.deepEqual(['w=ä', 'w=a', 'w=ab', '', 'w=b', 'w='].map(name => small.where.get(name)), [0, 1, 2, 3, undefined, undefined])
  // The second name is made the first again.
  const bytes = Buffer.from(gis(['A'], { ab: { A: 1 }, ac: { A: 2 } }))
  // Changing the byte in place keeps the lengths right, so the file is whole but holds "ab" twice,
  // at 0 and at 1.
  bytes[bytes.indexOf('ac') + 1] = 'b'.charCodeAt(0)
  assert.equal((model(bytes) as Model).where.get('ab'), 1)
})

test('what is no whole model is refused', () => {
  const bytes = gis(['A'], { x: { A: 1 } })
  const says = (changed: Uint8Array) => (model(changed) as { error: string }).error
  assert.equal(says(Buffer.concat([Buffer.from([0, 3]), Buffer.from('Q"N'), bytes])), 'not a GIS model but "Q\\"N"')
  // The one real parameter takes 8 bytes and one byte is added: 9 / 8 = 1.125.
  assert.equal(says(Buffer.concat([bytes, Buffer.of(0)])), 'the file holds 1.125 parameters and the patterns want 1')
  // A pattern starts with the number of predicates that share it. "2 0" claims two, while one name
  // follows.
  assert.equal(says(gis(['A'], { x: { A: 1 } }, ['2 0'])), 'the patterns count 2 predicates and the file names 1')
  assert.equal(says(gis(['A'], { x: { A: 1 } }, ['1 a'])), 'a pattern is not numbers')
  assert.throws(() => model(bytes.subarray(0, 30)))
  // The emoji takes four bytes in UTF-8, a form that modified UTF-8 does not have. It sits at byte
  // 23: 5 for "GIS" with its length, 4 and 8 for two numbers, 4 for the count of outcomes and 2
  // for the length of this one.
  assert.throws(() => model(gis(['😀'], {})), /modified UTF-8 beyond the BMP at byte 23/)
  near(score(model(gis(['A'], { x: { A: 1 } }, [' 0 ', '', '1  7 '])) as Model, ['x']), [1])
})

test('a word\'s features stand in the order its model was trained on', () => {
  const of = (text: string, tags: string, at: number) => context(text.split(' '), tags.split(' '), at).join(' ')
  // Beginnings and endings go up to four letters, and a shorter word repeats itself: "The" appears
  // twice under each. *SB* and *SE* stand for the neighbours beyond the edges of the sentence.
  assert.equal(of('The', '', 0), 'default w=The suf=e suf=he suf=The suf=The pre=T pre=Th pre=The pre=The c p=*SB* n=*SE*')
  assert.equal(of('a e-mail 4th', 'DT', 1), 'default w=e-mail suf=l suf=il suf=ail suf=mail pre=e pre=e- pre=e-m pre=e-ma h p=a t=DT pp=*SB* n=4th nn=*SE*')
  assert.equal(of('a b Ä4', 'DT ,', 2), 'default w=Ä4 suf=4 suf=Ä4 suf=Ä4 suf=Ä4 pre=Ä pre=Ä4 pre=Ä4 pre=Ä4 d p=b t=, pp=a t2=DT,, n=*SE*')
})

test('the likeliest tags that the dictionary allows win', () => {
  const dict = tagdict(Buffer.from('<entry tags="NN VB">\n<token>run</token></entry><entry tags="X">\n <token>R&amp;D</token></entry><entry tags="Z"><token>odd</token></entry>'))
  assert.deepEqual([...dict], [['run', ['NN', 'VB']], ['R&D', ['X']], ['odd', ['Z']]])
  // Behind "the" the dictionary leaves NN with 3 and VB with 1 for "run", so NN wins although X
  // has 9. Alone, "run" has no t=DT, and VB wins with 1 against 0.
  const tagging = postagger(made(['DT', 'NN', 'VB', 'X', 'Y'], {
    'w=the': { DT: 5 }, 'w=run': { X: 9, DT: 8, Y: 7, VB: 1 }, 't=DT': { NN: 3 },
  }), dict)
  assert.deepEqual(tagging.of(['the', 'run']), ['DT', 'NN'])
  assert.deepEqual(tagging.of(['run']), ['VB'])
  // The dictionary allows "odd" nothing but Z, an outcome the model does not have. No sequence is
  // left, and the whole sentence becomes NN, "the" included.
  assert.deepEqual(tagging.of(['the', 'odd']), ['NN', 'NN'])
  assert.deepEqual(tagging.of([]), [])
})

test('phrases begin, go on where they began, and noun phrases end with their number', () => {
  const features = (at: number, priors: string[]) => chunkContext(['a', 'b', 'c'], [':', 'DT', 'NN'], at, priors)
  assert.equal(features(0, []).length, 41)
  assert.deepEqual([0, 1, 16, 40].map(at => features(0, [])[at]), ['w_2=bos', 'w_1=bos', 't_2=bost_1=bost0=:', 'p_2=bosp_1=bos'])
  assert.equal(features(1, ['O'])[16], 't_2=bost_1=:t0=DT')
  // Some names have no equals sign behind p_2. They have to stay so, because they are matched as
  // they stand.
  assert.deepEqual(features(2, ['B-NP', 'I-NP']).slice(38), ['p_1=I-NP', 'p_2B-NP', 'p_2B-NPp_1=I-NP'])
  assert.equal(features(2, ['B-NP', 'I-NP'])[25], 'p_1=I-NPw0=cw1=eos')

  // An I- mark may follow a B- or I- mark of the same kind of phrase and nothing else, so it
  // cannot open a sentence either.
  for (const [said, before, wanted] of [['I-NP', 'B-NP', true], ['I-NP', 'I-NP', true], ['I-NP', 'B-VP', false], ['I-NP', 'O', false], ['I-NP', undefined, false], ['O', undefined, true]] as const) {
    assert.equal(allowed(said, before), wanted)
  }
  const named = (said: string, tags: string) => marks(said.split(' '), tags.split(' ')).map(all => all.join('+')).join(' ')
  // One NNS makes the phrase plural even when an NN ends it. NNPS does not count as plural, as the
  // next line shows, where a phrase of one word also carries its beginning and its end together.
  assert.equal(named('B-NP I-NP I-NP B-VP I-VP O', 'DT NNS NN VB VB .'), 'B-NP-plural I-NP-plural E-NP-plural B-VP I-VP O')
  assert.equal(named('B-NP B-NP I-NP', 'NNPS DT NNS'), 'B-NP-singular+E-NP-singular B-NP-plural E-NP-plural')

  // For a noun I-NP scores 4 and B-NP 3. Behind "the" I-NP wins, but "house" alone cannot start
  // with I-NP and takes B-NP.
  const chunking = chunker(made(['O', 'I-NP', 'B-NP'], { 't0=NN': { 'I-NP': 4, 'B-NP': 3 }, 't0=DT': { 'B-NP': 4 } }))
  assert.deepEqual(chunking.raw(['the', 'house', 'fell'], ['DT', 'NN', 'VB']), ['B-NP', 'I-NP', 'O'])
  assert.deepEqual(chunking.of(['house'], ['NN']), [['B-NP-singular', 'E-NP-singular']])
  assert.deepEqual(chunking.of([], []), [])
})

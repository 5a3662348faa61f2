import assert from 'node:assert/strict'
import { test } from 'node:test'
import { dialectOf, inDialect, speeches, tracesOf, type Dialect } from '../../src/common/dialect'

test('a chapter is known by its words to be told in a dialect, or to have people who speak one', () => {
  const plain = 'The rain had stopped, and the old man went down to the harbour to see whether the boats were in. '
  const cases: [paragraphs: string[], dialect: Dialect | null][] = [
    [['We was late, and he come home with them boots on. I ain’t lying.', 'It was yonder, by the bridge, and they was cold.'], 'told'],
    [['“We ain’t late,” he said. “Goin’ home, are ye?”', plain], 'said'],
    [['‘Ain’t you goin’ home, lad?’ he said. ‘There’s nowt here.’', plain], 'said'],
    [['The river was up again. We seen a tank go by. They was all of them in it, and there wasn’t no use talking. He come back late, and Col had went in with them dogs. I done what I could. '.repeat(10)], 'told'],
    // A narrator who makes none of these mistakes has others make them on purpose.
    [[plain.repeat(20), '“He come by here,” said the old man. “I seen him. They was in a hurry.”'], 'said'],
    [[plain.repeat(20), '“He come by here,” said the old man. “I seen him. They was in a hurry.”', 'We was late. He come home.'.repeat(3)], null],
    // Who tells a long chapter without a learner's slips is at home in English, and so are his people as they like.
    [[plain.repeat(50)], 'said'],
    [[(plain + 'We waited him since two hours, and he didn’t came. ').repeat(33)], 'learner'],
    // A few lines are enough to know a learner, and none of them is a slip that anybody makes.
    [['I have 22 years and I like music.', plain], 'learner'],
    // Mistakes alone make no dialect, however many, and neither does one word.
    [['We was late, and he come home. I seen him. They was cold, and he don’t know nothing.', 'You was there. He knowed it, and he had went.'], null],
    [['I ain’t sure.', plain.repeat(20)], null],
    [[plain, 'He had begun again; ‘the captain’ was certain of it, and the cousins’ boat came in.'], null],
  ]
  for (const [paragraphs, dialect] of cases) assert.equal(dialectOf(paragraphs.map(tracesOf)), dialect, paragraphs[0])
  const passages = ['I ain’t here.', 'He’s comin’.', 'We was late, and he knowed it.', 'Give ’em back.', 'He come over, and I seen him look at them boots. They was new, says he.']
  assert.deepEqual(passages.map(inDialect), [true, true, false, true, true])
})

test('a speech ends at its own mark, and not at an apostrophe or the boys’ boots', () => {
  const said = (text: string) => [...text].filter((_, at) => speeches(text)(at)).join('')
  assert.equal(said('‘I’m goin’ home,’ he said. ‘The boys’ boots, too.’ So he was.'), 'I’m goin’ home,’The boys’ boots, too.’')
  assert.equal(said('“The ‘old’ way,” he said. "Now."'), 'The ‘old’ way,”Now."')
})

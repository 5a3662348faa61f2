/*
 * Tests dialect detection at three scales: a single text, a position within it, and a whole
 * chapter.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { germanDialect, germanSigns, speaksDialect } from '../../src/common/germandialect'

test('a dialect of German is known by its words, where it is spoken and throughout a chapter', () => {
  const spoken = ['»Dat is mien Boot.«', '»Ick hab keene Zeit.«', '»Den hat er gestern scho nimmer braucht.«', '»Des hob i gsagt.«', '»Wir ham keen Uffzug.«']
  // Near misses that must score nothing, such as the name Ned or a plain nich.
  const plain = ['»Das ist mein Boot.«', 'Nichts ist so alt wie die Zeitung von gestern.', 'Er aß im »San Marco« und sprach mit Ned.', '»Ist nich so schlimm.«', 'Der Sohn des alten Müllers kam zurück.']
  assert.deepEqual([...spoken, ...plain].map(text => germanSigns(text) > 0), [...spoken.map(() => true), ...plain.map(() => false)])
  const text = 'Er nickte. »Dat is so«, sagte sie.'
  // Only positions inside the quotation answer true, not the narration around it.
  assert.deepEqual([text.indexOf('nickte'), text.indexOf('so«'), text.indexOf('sagte')].map(germanDialect(text)), [false, true, false])
  const chapter = (...texts: string[]) => speaksDialect(texts.map(text => ({ length: text.length, signs: germanSigns(text) })))
  // Signs are weighed against length: one spoken line among five plain ones is too little, and so
  // are all five beside a very long text.
  assert.deepEqual([chapter(...spoken, ...plain), chapter(spoken[1], ...plain), chapter(...spoken, plain[4].repeat(2000))], [true, false, false])
})

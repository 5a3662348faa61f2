import assert from 'node:assert/strict'
import { test } from 'node:test'
import { CELL, type Block, type Doc, type Run } from '../../../src/common/editor'
import { BUILT } from '../../../src/main/export/formats'
import { spokenChapters } from '../../../src/main/export/formats/shared'
import { manuscript } from '../export/chance'
import { taken } from './made'

/** Words with their notes in place, blanks as one. */
function said(runs: readonly Run[], { footnotes }: Doc): string {
  const noted = (id: string) => `¤(${said(footnotes.find(note => note.id === id)?.runs ?? [], { footnotes } as Doc)})`
  return runs.map(({ t, o }) => o ? noted(o) : t).join('').replace(/\s+/g, ' ').trim()
}
const heading = (block: Block) => /^h\d/.test(block.form ?? '') ? '# ' : ''

/** What a chapter has to say, paragraph by paragraph; a table cell by cell, a picture by its caption. */
const told = ({ title, doc }: { title: string; doc: Doc }): string[] => [`# ${title}`, ...doc.blocks.flatMap(block =>
  block.rule ? ['---'] : [block.source ?? '', ...said(block.runs, doc).split(CELL).map(one => heading(block) + one.trim())])]

test('what goes out in a format comes in again with every word, note and heading in its order', () => {
  for (const format of ['docx', 'rtf', 'epub', 'md']) {
    for (let seed = 1; seed <= 20; seed++) {
      const writing = manuscript(seed)
      const { doc } = taken(`a.${format}`, BUILT[format](writing))
      const found = doc.blocks.map(block => block.rule ? '---' : heading(block) + said(block.runs, doc)).filter(line => line)
      // Only these two say what a list is; elsewhere its sign may stand in front of a point.
      const sign = format === 'rtf' || format === 'docx' ? /^(?:[☐☑] |(?:[•◦▪☐☑]|\w+[.)]) )/ : /^$/
      const wanted = [...format === 'md' ? [`# ${writing.book!.title}`] : [], ...spokenChapters(writing.chapters).flatMap(told)].map(line => line.replace(/\s+/g, ' ')).filter(line => line && line !== '# ')
      wanted.forEach((line, at) => { if (found[at] !== line) assert.equal(found[at]?.replace(sign, ''), line, `${format}, manuscript ${seed}`) })
      assert.equal(found.length, wanted.length)
    }
  }
})
